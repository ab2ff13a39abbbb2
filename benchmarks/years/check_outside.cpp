/*
 * Checks what leaves the office: the quarterly survey, the national indexes and the online
 * service. The survey is computed here and its totals are weighed against the people present; for
 * the other two, the notebook's copies of the national registers and the service's own database
 * are searched for each person. Each comparison works in both directions, so somebody missing
 * outside and somebody kept there too long are both reported. A check ends early, or leaves out a
 * comparison, when its counterpart is absent or does not apply.
 */
#include "checks.h"

#include "exchange/online/publish/staged_change.h"
#include "national/communications/survey.h"

namespace Anni {

// The quarterly survey: who was there, came and left makes who is there.
void Controlli::rilevazione()
{
    if (m_giorno.month() % 3 != 0 || m_ufficio.usa(u"second")) // of several registers it takes the preselected one
        return;
    using namespace Rilevazione;
    // The period always starts on 1 January, so the September survey covers nine months and not
    // three. The result lands in tmpRSO, which the queries below read.
    Rilevazione::elabora(m_ufficio.sessione, {.dal = QDate(m_giorno.year(), 1, 1), .al = m_giorno});
    // Rows in state 0 carry the complaints about a person's events. A sigla is given only when the
    // type is empty, which here means a member.
    for (const Record &riga : m_db.tutte(u"SELECT CdMatr, Tipo, Note FROM tmpRSO WHERE Stato = 0 AND CdMatr > 0"_s))
        guasto(u"survey-errors"_s, riga.testo(1).isEmpty() ? sigla(riga.intero(0)) : QString(),
               u"i suoi eventi sono detti errati: "_s + riga.testo(2).simplified());
    const auto confronta = [this](const QString &tipo, const std::vector<Persona *> &presenti) {
        std::map<int, int> contati;
        // Each person's share is spread over five columns, and a single null would make the whole
        // sum null, hence the COALESCE on each.
        for (const Record &riga :
             m_db.tutte(u"SELECT Stato, SUM(COALESCE(SezioneA, 0) + COALESCE(SezioneB, 0) + COALESCE(Elenco, 0) + "
                        "COALESCE(RegistroA, 0) + COALESCE(RegistroB, 0)) FROM tmpRSO WHERE COALESCE(Tipo, '') = ? "
                        "AND CdMatr > 0 GROUP BY 1"_s,
                        tipo))
            contati[riga.intero(0)] = riga.intero(1);
        // States without rows count as 0. With 50 at the start, 3 registered, 1 transferred in, 2
        // cancelled and 1 transferred out, the survey must have 51 present.
        const int somma =
            contati[Iniziali] + contati[Iscrizioni] + contati[InEntrata] - contati[Cancellazioni] - contati[InUscita];
        if (somma != int(presenti.size()))
            guasto(u"survey"_s, {},
                   u"presenti %1 (%2); all'inizio %3, entrati %4 e %5, usciti %6 e %7"_s.arg(presenti.size())
                       .arg(tipo.isEmpty() ? u"iscritti"_s : u"praticanti"_s)
                       .arg(contati[Iniziali])
                       .arg(contati[Iscrizioni])
                       .arg(contati[InEntrata])
                       .arg(contati[Cancellazioni])
                       .arg(contati[InUscita]));
    };
    confronta(u""_s,
              m_ufficio.taccuino.tutte([&](const Persona &una) { return una.iscritto() && una.attivo(m_giorno); }));
    // Trainees in state FP or CA are no longer present, and one without a state is not counted
    // yet.
    confronta(u"P"_s, m_ufficio.taccuino.tutte([](const Persona &una) {
        return una.praticante() && !una.corso.isEmpty() && una.corso != u"FP" && una.corso != u"CA";
    }));
}

// After its monthly message each national register knows who is on ours, and nobody else.
void Controlli::indice()
{
    for (const Persona *persona : iscritti()) {
        const bool presente = persona->attivo(m_giorno);
        const auto voce = m_ufficio.taccuino.indice.find(persona->codiceFiscale);
        const bool noto = voce != m_ufficio.taccuino.indice.end();
        // An empty index has nothing to be judged by. Otherwise a person must be in it exactly
        // when he is active and has a certified address, and the address itself is compared only
        // if that first test passes.
        if (!m_ufficio.taccuino.indice.empty() && noto != (presente && !persona->pec.isEmpty()))
            guasto(noto ? u"index-keeps"_s : u"index-misses"_s, persona->sigla,
                   noto ? u"non c'è più, o è senza indirizzo, ed è nell'indice nazionale"_s
                        : u"non è nell'indice nazionale"_s);
        else if (noto && voce->second != persona->pec)
            guasto(u"index-address"_s, persona->sigla,
                   u"ha %1, l'indice nazionale %2"_s.arg(persona->pec, voce->second));
        const auto ministero = m_ufficio.taccuino.ministero.find(persona->codiceFiscale);
        const bool attivo = ministero != m_ufficio.taccuino.ministero.end();
        // Unlike the index, the ministry does not depend on the certified address. The comparison
        // is left out with a second register and while the ministry's list is empty.
        if (!m_ufficio.usa(u"second") && !m_ufficio.taccuino.ministero.empty() && attivo != presente)
            guasto(attivo ? u"ministry-keeps"_s : u"ministry-misses"_s, persona->sigla,
                   u"è %1 al Ministero"_s.arg(attivo ? ministero->second : u"ignoto"_s));
    }
}

// The service shows who is on the register, where he lives, whether he is suspended, and what he owes.
void Controlli::inLinea()
{
    if (!m_ufficio.inLinea)
        return;
    std::map<int, Record> mostrati;
    for (
        const Record &riga : m_ufficio.inLinea->db->tutte(
            u"SELECT CdMatr, flgSospeso, Cognome, IDAnagrafica, NumeroIscrizione FROM Anagrafica WHERE flgRadiato = 0"_s))
        mostrati.emplace(riga.intero(0), riga);
    // Addresses, like the dues further down, hang on IDAnagrafica and not on the member's key, so
    // they are reached through the person's row.
    std::map<int, QString> abitazioni;
    for (const Record &riga :
         m_ufficio.inLinea->db->tutte(u"SELECT IDAnagrafica, Indirizzo FROM Indirizzo WHERE CodTipoIndirizzo = 'R'"_s))
        abitazioni[riga.intero(0)] = riga.testo(1);
    const QSet<int> inAttesa = Sorvane::inAttesaDiRevisione(m_db); // also of days that a restore has lost
    for (const Persona *persona : iscritti()) {
        const auto riga = mostrati.find(persona->chiave);
        const bool presente = persona->attivo(m_giorno);
        if (presente != (riga != mostrati.end())) {
            guasto(presente ? u"online-misses"_s : u"online-keeps"_s, persona->sigla,
                   presente ? u"non si vede in linea"_s : u"non c'è più e si vede in linea"_s);
            continue;
        }
        // Absent on both sides is correct, and there is no row to read below.
        if (!presente)
            continue;
        if (riga->second.vero(1)
            != (persona->stato(false, m_giorno) == u"SO" || persona->stato(true, m_giorno) == u"SO"))
            guasto(u"online-suspended"_s, persona->sigla,
                   riga->second.vero(1) ? u"si vede come sospeso"_s : u"non si vede come sospeso"_s);
        if (riga->second.testo(2) != persona->cognome)
            guasto(u"online-name"_s, persona->sigla, u"si vede come "_s + riga->second.testo(2));
        // Whoever gave his address online, or has a change awaiting revision, may rightly differ
        // from the notebook, so his address is not compared.
        const bool dettoInLinea = !persona->viaInLinea.isEmpty() || inAttesa.contains(persona->chiave);
        if (const QString abita = abitazioni[riga->second.intero(3)];
            !dettoInLinea && !persona->via.isEmpty() && abita != persona->via)
            guasto(u"online-address"_s, persona->sigla, u"abita in %1, in linea in %2"_s.arg(persona->via, abita));
        // A year paid in excess counts as 0 and does not lower the others: 5000 owed for one year
        // and 2000 in credit for another make 5000, not 3000. The query does the same with
        // GREATEST.
        qint64 deve = 0;
        for (const int anno : persona->anni())
            deve += std::max<qint64>(persona->deve(anno), 0);
        // The service keeps amounts with decimals, the notebook whole cents. Rounding is needed
        // because 0.29 times 100 falls just short of 29 in floating point. Somebody without dues
        // gives a null sum, which reads as 0.
        const qint64 scoperto = qRound64(
            m_ufficio.inLinea->db
                ->valore(u"SELECT SUM(GREATEST(ImportoScoperto, 0)) FROM AnagraficaQuota WHERE IdAnagrafica = ? "
                         "AND flgEliminata = 0 AND flgDaEliminare = 0"_s,
                         riga->second.intero(3))
                .toDouble()
            * 100);
        if (deve != scoperto)
            guasto(u"online-dues"_s, persona->sigla, u"deve %1 centesimi, in linea %2"_s.arg(deve).arg(scoperto));
    }
    std::set<int> praticanti;
    for (const Record &riga : m_ufficio.inLinea->db->tutte(u"SELECT CdMatr FROM Praticante"_s))
        praticanti.insert(riga.intero(0));
    // Only trainees in state IS belong online, so one in another state who is shown is as wrong as
    // one in IS who is not.
    for (const Persona *persona :
         m_ufficio.taccuino.tutte([](const Persona &una) { return una.praticante() && una.chiave > 0; }))
        if (praticanti.contains(persona->chiave) != (persona->corso == u"IS"))
            guasto(u"online-trainee"_s, persona->sigla,
                   persona->corso + u", in linea "_s + (praticanti.contains(persona->chiave) ? u"sì"_s : u"no"_s));
}

} // namespace Anni
