/*
 * Builds the rows of tmpAnaTri in memory and writes the table once they are complete. Members come
 * first, then companies, through the same steps: a Candidato is made from the record, its state at
 * the end of the year is worked out, ammetti notes faults and turns repeats away, and scrivi makes
 * the row. Both queries sort by tax code, since a repeat is found only by comparing a candidate
 * with the one before it, kept in m_precedente. At last the table is searched for tax codes that
 * stand in several rows without a cancellation.
 */
#include "national/tax_registry/selection.h"

#include "national/tax_registry/membership.h"
#include "platform/values/format.h"
#include "prints/data/work_rows.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/people/tax_code.h"

using namespace AnagrafeTributaria;

namespace {

const QString aCapo = u"\r\n"_s;

// Holds what the two passes share. It keeps references to the session and the options, which must
// outlive it.
class Selezione
{
public:
    Selezione(const Sessione &sessione, const Opzioni &opzioni)
        : m_sessione(sessione), m_opzioni(opzioni), m_esercizio(sessione, opzioni)
    {
    }

    void membri(const Avanza &avanza);
    void societa();

    std::vector<QVariantMap> righe;
    Segnalazioni segnalazioni;

private:
    Candidato daScheda(const Record &membro, const Storia &storia) const;
    void membro(const Record &riga, const Storia &storia);
    void societaAFineAnno(Candidato &candidato, const std::vector<Record> &eventi) const;
    bool ammetti(Candidato &candidato);
    bool doppione(const Candidato &candidato);
    void scrivi(const Candidato &candidato, const std::vector<Disciplina::Periodo> &sospensioni);

    const Sessione &m_sessione;
    const Opzioni &m_opzioni;
    const RegoleEsercizio m_esercizio;
    // Captures this, so a copied or moved Selezione would still show its messages through the
    // first object.
    const Avviso m_avvisa = [this](const QString &testo) { m_sessione.dialogo.mostra(testo, Icona::Errore); };
    // The last row that got as far as a candidate, included or not. It passes over from the last
    // member to the first company.
    Candidato m_precedente;
};

void Selezione::membri(const Avanza &avanza)
{
    std::unordered_map<int, Storia> storie;
    for (Storia &storia :
         Storia::tutte(m_sessione, 0, m_opzioni.perDelibera ? Storia::Conta::DaDelibera : Storia::Conta::DaDecorrenza))
        storie.emplace(storia.cdMatr(), std::move(storia));
    // A register number of 0 in the options takes in each nr_albo. Members with only a state on
    // the elenco come along when a special section is asked for. The order brings equal tax codes
    // together, as doppione needs, with the higher cd_stato_attuale first.
    const std::vector<Record> tutti = m_sessione.db.tutte(
        u"SELECT cd_matr, cd_fiscale, ds_cognome, ds_nome, \"Set\", nr_sezione, SetBis, nr_sezioneBis, nr_collegio, "
        "nr_elenco, fl_old_ordinamento, controllo_qza01, dt_iscrizione, dt_iscrizione_elenco, fl_iscritto_elenco, "
        "fl_prof_tempo_pieno, %1, %2 AS NumeroIscrizione FROM ragioniere "
        "WHERE ? IN (0, nr_albo) AND (cd_stato_attuale <> '' OR (? AND cd_stato_elenco <> '')) "
        "ORDER BY cd_fiscale, cd_stato_attuale DESC, dt_iscrizione"_s.arg(
            RegoleEsercizio::colonne, NumeroIscrizione::espressione(m_sessione, u"C")),
        m_opzioni.nrAlbo, m_opzioni.sezione != SezioneSpeciale::Nessuna);
    for (size_t fatti = 0; fatti < tutti.size(); ++fatti) {
        // Called at row 0 and then every 256 rows: row 512 of 2000 reports 25. If avanza throws,
        // the table has not been written yet.
        if (avanza && fatti % 256 == 0)
            avanza(int(fatti * 100 / tutti.size()));
        membro(tutti[fatti], storie[tutti[fatti].intero(u"cd_matr")]);
    }
}

// FlagSS is blank without a special section, otherwise 0 until a reason for 1 is found, here or in
// membro.
Candidato Selezione::daScheda(const Record &membro, const Storia &storia) const
{
    Candidato candidato{.chiave = membro.intero(u"cd_matr"),
                        .scheda = membro,
                        .Cognome = membro.testo(u"ds_cognome").trimmed(),
                        .Nome = membro.testo(u"ds_nome").trimmed(),
                        .CodiceFiscale = membro.testo(u"cd_fiscale").trimmed().toUpper(),
                        .NumIscrizione = membro.testo(u"NumeroIscrizione"),
                        .DataIscrizione = storia.iscrittoDal(m_opzioni.fine()),
                        .FlagSS = m_opzioni.sezione == SezioneSpeciale::Nessuna ? u' ' : u'0',
                        .esercizio = m_esercizio.di(membro)};
    if (m_sessione.edizione.e(
            {u"QUINTAVE", u"DORVALIS", u"ZORVANTE", u"FALCORIN", u"CARVENTI", u"GALDRONE", u"SOLVARIS", u"NEBROVA"}))
        candidato.Sezione = membro.testo(u"Set").left(1);
    if (m_opzioni.sezione == SezioneSpeciale::DocentiATempoPieno && membro.vero(u"fl_prof_tempo_pieno"))
        candidato.FlagSS = u'1';
    return candidato;
}

void Selezione::membro(const Record &riga, const Storia &storia)
{
    const Appartenenza appartenenza(m_sessione, m_opzioni, storia, m_avvisa);
    const bool sullElenco = appartenenza.sullElenco();
    // Leaves before m_precedente is set, so this row has no part in the search for repeats.
    if (sullElenco && m_opzioni.sezione == SezioneSpeciale::Nessuna)
        return;
    Candidato candidato = daScheda(riga, storia);
    if (sullElenco && m_opzioni.sezione == SezioneSpeciale::ElencoSpeciale)
        candidato.FlagSS = u'1';
    appartenenza.aFineAnno(candidato);
    // A candidate not included still goes on, because an earlier membership may touch the year.
    // One that ammetti turns away loses its earlier memberships too.
    if (!candidato.incluso || ammetti(candidato)) {
        const auto sospensioni = std::ranges::any_of(storia.eventi(), &Storia::Evento::sospende)
                                     ? Disciplina::sospensioni(m_sessione, candidato.chiave, m_opzioni.fine())
                                     : std::vector<Disciplina::Periodo>();
        if (candidato.incluso)
            scrivi(candidato, sospensioni);
        while (appartenenza.precedente(candidato))
            scrivi(candidato, sospensioni);
    }
    // The loop above may have changed candidato, and the next row is compared with what it left.
    m_precedente = candidato;
}

void Selezione::societa()
{
    QHash<int, std::vector<Record>> eventi;
    for (const Riga &riga : m_sessione.db.righe(u"SELECT * FROM associati_status ORDER BY dt_evento, Progressivo"_s))
        eventi[riga.intero(u"cd_gruppo")].emplace_back(riga);
    // The VAT number stands in for a blank tax code, and the rows are sorted by whichever was
    // taken.
    for (const Record &riga :
         m_sessione.db.tutte(u"SELECT *, COALESCE(NULLIF(TRIM(cd_fiscale), ''), TRIM(cd_iva)) AS codice FROM associati "
                             "WHERE TRIM(cd_stato_attuale) <> '' ORDER BY codice"_s)) {
        Candidato candidato{.chiave = riga.intero(u"cd_gruppo"),
                            .societa = true,
                            .Denominazione = riga.testo(u"ds_descrizione").trimmed(),
                            .CodiceFiscale = riga.testo(u"codice").toUpper(),
                            .NumIscrizione = riga.testo(u"nr_sezione"),
                            .DataIscrizione = riga.data(u"dt_iscrizione"),
                            .FlagSS = u'2',
                            .esercizio = m_esercizio.predefinito()};
        // A company without events gets an empty list. The reference holds only until the next
        // lookup, which may insert and move entries.
        const std::vector<Record> &suoi = eventi[candidato.chiave];
        const QString stato = riga.testo(u"cd_stato_attuale");
        candidato.incluso = candidato.DataIscrizione.isValid() && candidato.DataIscrizione <= m_opzioni.fine()
                            && (stato == u"IS" || stato == u"SO");
        if (!candidato.incluso)
            societaAFineAnno(candidato, suoi);
        if (candidato.incluso && ammetti(candidato))
            scrivi(candidato, sospensioniDiSocieta(suoi));
        m_precedente = candidato;
    }
}

// Takes the last IS or CA event up to the end of the year as the state at that day. On equal days
// the later row wins, as only an earlier day is passed over. Without such an event candidato stays
// not included.
void Selezione::societaAFineAnno(Candidato &candidato, const std::vector<Record> &eventi) const
{
    const Record *ultimo = nullptr;
    QDate giorno;
    for (const Record &evento : eventi) {
        const bool delibera = m_opzioni.perDelibera && !evento.nullo(u"dt_delibera");
        const QDate suo = evento.data(delibera ? u"dt_delibera" : u"dt_evento");
        const QString tipo = evento.testo(u"cd_evento");
        if ((tipo != u"IS" && tipo != u"CA") || !suo.isValid() || suo > m_opzioni.fine() || suo < giorno)
            continue;
        ultimo = &evento;
        giorno = suo;
    }
    if (!ultimo)
        return;
    candidato.cancellato = ultimo->testo(u"cd_evento") == u"CA";
    // A cancelled company stays in only if it was cancelled on or after inizio(), since an earlier
    // end leaves nothing in the year.
    candidato.incluso = !candidato.cancellato || giorno >= m_opzioni.inizio();
    if (!candidato.cancellato)
        return;
    candidato.DataCancellazione = giorno;
    // The reason is searched for the stem alone, so the word matches however its last letter is
    // written.
    if (m_opzioni.incompatibilita)
        candidato.FlagCPI = ultimo->testo(u"ds_motivo").toUpper().contains(u"INCOMPATIBILIT") ? u'1' : u'0';
}

// Faults are noted, and only a repeated tax code keeps the row out.
bool Selezione::ammetti(Candidato &candidato)
{
    const QDate ripresa = candidato.esercizio.DataRipresaEA;
    // A null resumption date is lower than any valid one, so a missing one raises no complaint.
    if (candidato.DataIscrizione < candidato.DataCancellazione && ripresa > candidato.DataCancellazione) {
        segnalazioni.errori +=
            u"Date incorenti (Iscrizione: %1 - Cancellazione: %2 - Ripresa attività: %3 ) per %4"_s.arg(
                testoData(candidato.DataIscrizione), testoData(candidato.DataCancellazione), testoData(ripresa),
                candidato.nome())
            + aCapo;
    }
    if (const bool manca = candidato.CodiceFiscale.isEmpty();
        manca || !CodiceFiscale::valido(candidato.CodiceFiscale)) {
        const QString errore = manca ? u"Codice fiscale non inserito"_s : u"Codice fiscale errato"_s;
        candidato.Nota += errore + u'!' + aCapo;
        segnalazioni.errori += errore + u" per "_s + candidato.nome() + aCapo;
    }
    // Comes last, so the faults of a row that is then dropped have already been reported.
    return !doppione(candidato);
}

// A repeat is accepted where the two memberships can follow each other. With the previous row
// registered on 1 June, a candidate cancelled on 10 March passes, while one cancelled on 1
// September is turned away. A candidate not cancelled passes only if the previous one is
// cancelled.
bool Selezione::doppione(const Candidato &candidato)
{
    if (candidato.CodiceFiscale.isEmpty() || candidato.CodiceFiscale != m_precedente.CodiceFiscale
        || !m_precedente.incluso)
        return false;
    if (candidato.cancellato ? candidato.DataCancellazione <= m_precedente.DataIscrizione : m_precedente.cancellato)
        return false;
    segnalazioni.anomalie +=
        u"Il codice fiscale %1 presente più volte con lo stato %2 è stato escluso dall'elenco"_s.arg(
            candidato.CodiceFiscale, candidato.cancellato ? u"'cancellato' e date incoerenti"_s : u"'iscritto'"_s)
        + aCapo;
    return true;
}

void Selezione::scrivi(const Candidato &candidato, const std::vector<Disciplina::Periodo> &sospensioni)
{
    const Esercizio &esercizio = candidato.esercizio;
    QVariantMap riga{{u"Ravi"_s, u"A"_s},
                     {u"Sezione"_s, candidato.Sezione},
                     {u"CodiceFiscale"_s, candidato.CodiceFiscale},
                     {u"Cognome"_s, candidato.Cognome},
                     {u"Nome"_s, candidato.Nome},
                     {u"Denominazione"_s, candidato.Denominazione},
                     {u"NumIscrizione"_s, candidato.NumIscrizione.trimmed().toUpper()},
                     {u"DataIscrizione"_s, candidato.DataIscrizione},
                     {u"DataCancellazione"_s, candidato.DataCancellazione},
                     {u"FlagCPI"_s, QString(candidato.FlagCPI)},
                     {u"FlagSS"_s, QString(candidato.FlagSS)},
                     {u"FlagEA"_s, QString(esercizio.FlagEA)},
                     {u"FlagSO"_s, u"0"_s},
                     {u"Nota"_s, candidato.Nota}};
    // The two dates go into the row only if the later one is not before this registration. With an
    // end in 2019, no resumption and a registration in 2021, the null date loses in max and both
    // stay out.
    if (candidato.DataIscrizione <= std::max(esercizio.DataFineEA, esercizio.DataRipresaEA))
        riga.insert({{u"DataFineEA"_s, esercizio.DataFineEA}, {u"DataRipresaEA"_s, esercizio.DataRipresaEA}});
    int posto = 0;
    for (const auto &[dal, al] : PeriodiSospensione(sospensioni, m_opzioni.anno, candidato.nome(), m_avvisa)) {
        ++posto; // one outside this membership leaves its place empty
        // With a registration on 1 June, periods from 1 March and from 1 September fill only
        // DataInizioSO_2.
        if (dal < candidato.DataIscrizione || dal > candidato.DataCancellazione)
            continue;
        // insert replaces the FlagSO of 0 set above.
        riga.insert({{u"FlagSO"_s, u"1"_s},
                     {u"DataInizioSO_%1"_s.arg(posto), dal},
                     {u"DataFineSO_%1"_s.arg(posto), std::min(al, candidato.DataCancellazione)}});
    }
    righe.push_back(riga);
}

} // namespace

Segnalazioni AnagrafeTributaria::seleziona(const Sessione &sessione, const Opzioni &opzioni, const Avanza &avanza)
{
    if (opzioni.tipo == Tipo::Annullamento) {
        Stampe::creaTabellaCon(sessione, u"tmpAnaTri"_s, {});
        return {};
    }
    Selezione selezione(sessione, opzioni);
    selezione.membri(avanza);
    selezione.societa();
    Stampe::creaTabellaCon(sessione, u"tmpAnaTri"_s, selezione.righe);
    // Needs the table just written. The tax codes found here are reported, but their rows stay.
    for (const Riga &riga : sessione.db.righe(u"SELECT CodiceFiscale FROM locale.tmpAnaTri WHERE DataCancellazione = ? "
                                              "AND CodiceFiscale <> '' GROUP BY CodiceFiscale HAVING COUNT(*) > 1"_s,
                                              maiCancellato))
        selezione.segnalazioni.errori += u"Codice fiscale presente più volte: "_s + riga.testo(0) + aCapo;
    return selezione.segnalazioni;
}
