#include "registers/trainees/dates/report_due.h"

#include "core/error_log.h"
#include "core/setting_names.h"
#include "registers/common/people/web_flag.h"
#include "registers/trainees/dates/course.h"
#include "registers/trainees/dates/day_counts.h"

using namespace Tirocinio;

namespace {

class Scadenzario
{
public:
    explicit Scadenzario(const Sessione &sessione)
        : m_edizione(sessione.edizione),
          m_aSemestri(m_edizione.e({u"DORVALIS", u"TESSAVORNE"})),
          m_mesi(sessione.impostazioni(Impostazioni::ScadRelazPratAnnuale) ? 12 : 6)
    {
    }

    QDate dopo(QDate giorno) const;
    QDate di(const DatiFinePratica &dati) const;

private:
    QDate segui(QDate scadenza, const Evento &evento, const DatiFinePratica &dati) const;

    const Edizione &m_edizione;
    const bool m_aSemestri; // due on 30 June and 31 December
    const int m_mesi;
};

QDate Scadenzario::dopo(QDate giorno) const
{
    if (!m_aSemestri || !giorno.isValid())
        return giorno.addMonths(m_mesi);
    const QDate seguente = giorno.addDays(1);
    return seguente.month() <= 6 ? QDate(seguente.year(), 6, 30) : QDate(seguente.year(), 12, 31);
}

QDate Scadenzario::di(const DatiFinePratica &dati) const
{
    if (dati.stato == u"CA" || dati.stato == u"FP") // old cancellations have no end to be sorted by
        return {};
    std::vector<Evento> eventi = dati.eventi;
    std::ranges::stable_sort(eventi, {}, &Evento::finale); // those without an end first
    QDate scadenza;
    for (const Evento &evento : eventi)
        scadenza = segui(scadenza, evento, dati);
    return scadenza;
}

// The last period closes on the day before the end, which may have been put off to a working day.
bool raggiunge(QDate giorno, QDate fine)
{
    do
        giorno = giorno.addDays(1);
    while (giorno < fine && !VerificaFestivo(giorno).isEmpty());
    return fine.isValid() && giorno >= fine;
}

QDate Scadenzario::segui(QDate scadenza, const Evento &evento, const DatiFinePratica &dati) const
{
    if (evento.tipo == u"CA" || evento.tipo == u"ES" || evento.tipo == u"FP")
        return {};
    if (evento.tipo == u"IN" || evento.tipo == u"PD") {
        if (m_aSemestri || m_edizione.e({u"SOLVARIS"}) || !evento.finale.isValid())
            return dopo(evento.finale);
        return scadenza.addDays(evento.evento.daysTo(evento.finale) + 1);
    }
    if (evento.e(u"IS", u"IS") || evento.e(u"IS", u"TR"))
        return dopo(dati.inizio);
    if (evento.e(u"IS", u"RI") && m_aSemestri)
        return dopo(evento.evento.addDays(-1));
    if (evento.tipo != u"RE" || !evento.finale.isValid()) // a reminder has no period
        return scadenza;
    if (raggiunge(evento.finale, dati.fine))
        return {};
    return dati.fine.isValid() ? std::min(dopo(evento.finale), dati.fine) : dopo(evento.finale);
}

void scrivi(Database &db, int cdMatr, QDate scadenza)
{
    db.esegui(u"UPDATE praticante SET dt_scadenza_relazione = ? WHERE cd_matr = ?"_s, scadenza, cdMatr);
}

} // namespace

QDate Tirocinio::ScadenzaRelazionePraticante(const Sessione &sessione, int cdMatr)
{
    const auto dati = LeggiDatiFinePratica(sessione, cdMatr);
    if (!dati)
        throw Errore(u"Il praticante %1 non è in archivio."_s.arg(cdMatr));
    return Scadenzario(sessione).di(*dati);
}

void Tirocinio::AggiornaScadenzaRelazionePrat(const Sessione &sessione, int cdMatr)
{
    Transazione transazione(sessione.db);
    scrivi(sessione.db, cdMatr, ScadenzaRelazionePraticante(sessione, cdMatr));
    FlagWeb::impostaClasse(sessione, u"P", cdMatr);
    transazione.conferma();
}

void Tirocinio::ricalcolaScadenze(const Sessione &sessione)
{
    Condizione inPratica{u"NOT cd_domanda AND NOT fl_esito_esame"_s, {}};
    if (!sessione.edizione.e({u"DORVALIS", u"MERIDANT"}))
        inPratica.testo += u" AND COALESCE(cd_abilitazione, 0) = 0"_s;
    const Scadenzario scadenze(sessione);
    aggiornaSuperati(
        sessione, inPratica, [&](const DatiFinePratica &dati) { return scadenze.di(dati) != dati.scadenza; },
        [&](const DatiFinePratica &dati) { scrivi(sessione.db, dati.cdMatr, scadenze.di(dati)); });
}

void Tirocinio::CalcolaScadenzaRelazione(const Sessione &sessione)
{
    if (sessione.edizione.e({u"LUMERADO"}))
        return;
    try {
        ricalcolaScadenze(sessione);
    } catch (const Errore &errore) {
        scriviErrorLog(sessione.dialogo, u"CalcolaScadenzaRelazione"_s, errore);
    }
}
