/*
 * Reads a candidate's status history to decide whether and how he belongs in the year's
 * communication, and fills in his dates, number and flags. aFineAnno() settles his position at the
 * end of the period. precedente() rewrites the same candidate into an earlier membership that also
 * ended within it, so what he held before must have been used by then. Where the history lacks an
 * event that they need, both report it through m_avvisa.
 */
#include "national/tax_registry/membership.h"

#include "platform/values/format.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/status/status_conditions.h"

using namespace AnagrafeTributaria;

bool Appartenenza::iscritto(bool elencoSpeciale) const
{
    return m_storia.posizione(elencoSpeciale, m_opzioni.fine()).iscritto();
}

bool Appartenenza::sullElenco() const
{
    return iscritto(true) && !iscritto(false);
}

void Appartenenza::aFineAnno(Candidato &candidato) const
{
    const bool presente = iscritto(false) || iscritto(true);
    // Someone present gets his latest event of any kind, someone absent his latest cancellation;
    // if there is none, the candidate is left as he came.
    const Evento *ultimo =
        m_storia.ultimo([presente](const Evento &evento) { return presente || evento.cancella(); }, m_opzioni.fine());
    if (!ultimo)
        return;
    if (!presente) {
        candidato.cancellato = true;
        cancella(candidato, *ultimo);
    }
    // Those absent are included only if they left within the period: if it starts on 1 January
    // 2023, a cancellation of 10 March 2023 counts and one of 5 November 2022 does not.
    candidato.incluso = presente || ultimo->dal >= m_opzioni.inizio();
    if (!candidato.incluso)
        return;
    numero(candidato, *ultimo, m_opzioni.fine());
    if (candidato.DataIscrizione > m_opzioni.fine()) // he has been registered again since: nothing says when before
        inatteso(candidato, *ultimo, u"ISCRIZIONE");
}

bool Appartenenza::precedente(Candidato &candidato) const
{
    const QDate iscrizione = candidato.DataIscrizione;
    if (iscrizione.year() != m_opzioni.anno)
        return false;
    // The last event before the day of registration should be the exit. If it is a registration
    // instead, only a cancellation on that very day can explain the new one.
    const Evento *uscita = m_storia.ultimo([](const Evento &evento) { return evento.cancella() || evento.iscrive(); },
                                           iscrizione.addDays(-1));
    if (!uscita)
        return false;
    if (!uscita->cancella()) { // he came back on the day on which he left
        const Evento *quelGiorno = m_storia.ultimo(&Evento::cancella, iscrizione);
        if (!quelGiorno || quelGiorno->dal != iscrizione) {
            inatteso(candidato, *uscita, u"CANCELLAZIONE");
            return false;
        }
        uscita = quelGiorno;
    }
    if (uscita->dal < m_opzioni.inizio())
        return false;
    cancella(candidato, *uscita);
    const Evento *entrata = inizio(candidato, *uscita);
    if (!entrata)
        return false;
    candidato.DataIscrizione = entrata->dal;
    numero(candidato, *entrata, uscita->dal);
    if (m_opzioni.sezione != SezioneSpeciale::Nessuna)
        candidato.FlagSS = uscita->elencoSpeciale ? u'1' : u'0';
    return true;
}

void Appartenenza::numero(Candidato &candidato, const Evento &evento, QDate giorno) const
{
    // A copy, so that the number can be computed as of that day without altering the candidate's
    // own record.
    Record allora = candidato.scheda;
    Storia::Iscrizione sua = m_storia.iscrizione(evento, giorno);
    sua.seconda = {}; // there is room for one: the other would be cut
    sua.scriviIn(allora, evento.elencoSpeciale);
    candidato.NumIscrizione =
        NumeroIscrizione::testo(m_sessione.db, NumeroIscrizione::espressione(m_sessione, u"C"), allora);
    if (!candidato.Sezione.isEmpty())
        candidato.Sezione = allora.testo(u"Set");
}

// The registration that began the membership which has this event: a passage between the registers only goes on with
// it.
const Storia::Evento *Appartenenza::inizio(const Candidato &candidato, const Evento &suo) const
{
    const Evento *entrata = nullptr;
    const Evento *estraneo = &suo;
    // Walks back from suo, which must be an element of the history itself. A real registration
    // ends the search; one by passage is only kept until an older one turns up. Registered in
    // 2010, passed over in 2018 and cancelled in 2023, he gets 2010; a real cancellation in
    // between stops the walk.
    for (const Evento &evento : std::span(m_storia.eventi().data(), &suo + 1) | std::views::reverse) {
        if (evento.cancella() && !evento.passaggio() && &evento != &suo) {
            estraneo = &evento;
            break;
        }
        if (!evento.iscrive() || evento.dal == candidato.DataIscrizione)
            continue;
        entrata = &evento;
        if (!evento.passaggio())
            break;
    }
    if (!entrata)
        inatteso(candidato, *estraneo, u"ISCRIZIONE");
    return entrata;
}

void Appartenenza::cancella(Candidato &candidato, const Evento &uscita) const
{
    candidato.DataCancellazione = uscita.dal;
    if (!m_opzioni.incompatibilita)
        return;
    const bool incompatibile = m_sessione.db.esiste(
        u"SELECT 1 FROM status_ragioniere JOIN tb_domande_rag ON tb_domande_rag.rowid = "_s + Stato::domanda()
            + u" WHERE status_ragioniere.rowid = ? AND ds_motivo LIKE '%INCOMPATIBILIT%'"_s,
        uscita.riga);
    candidato.FlagCPI = incompatibile ? u'1' : u'0';
}

// Only warns; the callers decide what becomes of the candidate.
void Appartenenza::inatteso(const Candidato &candidato, const Evento &trovato, QStringView atteso) const
{
    m_avvisa(u"Attenzione, evento non previsto per l'anagrafica %1 (%2) in data %3\r\nAtteso %4"_s.arg(
        candidato.nome(), trovato.tipo, testoData(trovato.giorno), atteso));
}
