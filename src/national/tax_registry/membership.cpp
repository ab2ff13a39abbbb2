#include "national/tax_registry/membership.h"

#include "platform/values/format.h"

using namespace AnagrafeTributaria;

namespace {

// A suspension and its end are kept as registrations, but begin no membership.
bool sospensione(const Evento &evento)
{
    return !evento.cancellazione && (evento.motivo == u"SO" || evento.motivo == u"RS");
}

bool passaggio(const Evento &evento)
{
    return evento.cancellazione && (evento.motivo == u"TA" || evento.motivo == u"TE");
}

} // namespace

void Appartenenza::aFineAnno(Candidato &candidato) const
{
    const auto ultimo = std::ranges::find_if(
        m_eventi, [&](const Evento &evento) { return evento.data.isValid() && evento.data <= m_opzioni.fine(); });
    if (ultimo == m_eventi.end())
        return;
    const auto prima = std::find_if_not(ultimo + 1, m_eventi.end(), sospensione);
    const bool conPrima = prima != m_eventi.end();
    if (!ultimo->cancellazione || (passaggio(*ultimo) && conPrima && prima->giorno == ultimo->giorno)) {
        candidato.incluso = true;
        return;
    }
    candidato.cancellato = true;
    candidato.DataCancellazione = ultimo->data;
    if (ultimo->data < m_opzioni.inizio())
        return;
    candidato.incluso = true;
    cancella(candidato, *ultimo, ultimo->data);
    if (candidato.societa || candidato.DataIscrizione <= m_opzioni.fine())
        return;
    if (conPrima)
        candidato.DataIscrizione = prima->data;
    else
        inatteso(candidato, *ultimo, u"ISCRIZIONE");
}

void Appartenenza::iscrizioneDellAnno(Candidato &candidato) const
{
    if (candidato.DataIscrizione <= m_opzioni.fine())
        return;
    const auto sua = std::ranges::find_if(m_eventi, [&](const Evento &evento) {
        return !evento.cancellazione && evento.data <= m_opzioni.fine()
               && (evento.motivo == u"IS" || evento.motivo == u"TR" || evento.motivo == u"RE");
    });
    if (sua != m_eventi.end())
        candidato.DataIscrizione = sua->giorno;
}

Eventi Appartenenza::prima(QDate iscrizione, bool ancheQuelGiorno) const
{
    Eventi trovati;
    std::ranges::copy_if(m_eventi, std::back_inserter(trovati), [&](const Evento &evento) {
        if (sospensione(evento) || !evento.data.isValid())
            return false;
        if (evento.cancellazione)
            return evento.data < iscrizione || (ancheQuelGiorno && evento.data == iscrizione);
        return evento.data < iscrizione && evento.giorno != iscrizione;
    });
    return trovati;
}

bool Appartenenza::precedente(Candidato &candidato) const
{
    if (candidato.DataIscrizione.year() != m_opzioni.anno)
        return false;
    Eventi eventi = prima(candidato.DataIscrizione, false);
    if (eventi.empty())
        return false;
    if (!eventi[0].cancellazione)
        eventi = prima(candidato.DataIscrizione, true);
    const Evento &uscita = eventi[0];
    if (!uscita.cancellazione) {
        inatteso(candidato, uscita, u"CANCELLAZIONE");
        return false;
    }
    if (uscita.data < m_opzioni.inizio())
        return false;
    cancella(candidato, uscita, uscita.giorno);
    const Evento &entrata = eventi.size() > 1 ? eventi[1] : uscita;
    if (entrata.cancellazione) {
        inatteso(candidato, entrata, u"ISCRIZIONE");
        return false;
    }
    candidato.DataIscrizione = entrata.data;
    if (!entrata.numero.isNull())
        candidato.NumIscrizione = entrata.numero;
    if (m_opzioni.sezione != SezioneSpeciale::Nessuna)
        candidato.FlagSS = entrata.elencoSpeciale ? u'1' : u'0';
    return true;
}

void Appartenenza::cancella(Candidato &candidato, const Evento &evento, QDate giorno) const
{
    candidato.DataCancellazione = giorno;
    if (m_opzioni.incompatibilita)
        candidato.FlagCPI = evento.perIncompatibilita ? u'1' : u'0';
}

void Appartenenza::inatteso(const Candidato &candidato, const Evento &trovato, QStringView atteso) const
{
    m_avvisa(u"Attenzione, evento non previsto per l'anagrafica %1 (%2) in data %3\r\nAtteso %4"_s.arg(
        candidato.nome(), trovato.cancellazione ? u"CA"_s : u"IS"_s, testoData(trovato.giorno), atteso));
}
