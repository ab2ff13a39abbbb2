/*
 * Works out when a trainee's next report is due and stores it. Scadenzario finds the day up to
 * which he is covered, by his start or by his last report, moves one period ahead and then allows
 * for the pauses that follow. The edition decides whether periods close at fixed half-years and
 * whether a pause restarts the count or only postpones it. The public functions apply this to one
 * trainee or, through aggiornaSuperati, to many.
 */
#include "registers/trainees/dates/report_due.h"

#include "core/error_log.h"
#include "core/setting_names.h"
#include "registers/common/people/web_flag.h"
#include "registers/common/status/traineeship.h"
#include "registers/trainees/dates/course.h"
#include "registers/trainees/dates/day_counts.h"

using namespace Tirocinio;

namespace {

class Scadenzario
{
public:
    explicit Scadenzario(const Sessione &sessione)
        : m_aSemestri(sessione.edizione.e({u"DORVALIS", u"TESSAVORNE"})),
          m_daCapo(m_aSemestri || sessione.edizione.e({u"SOLVARIS"})),
          m_mesi(sessione.impostazioni(Impostazioni::ScadRelazPratAnnuale) ? 12 : 6)
    {
    }

    QDate di(const DatiFinePratica &dati) const;
    std::vector<QDate> delBiennio(QDate inizio) const;

private:
    QDate dopo(QDate giorno, int periodi = 1) const;

    const bool m_aSemestri; // due on 30 June and 31 December
    const bool m_daCapo; // counted anew after a pause, not put off by its days
    const int m_mesi;
};

QDate Scadenzario::dopo(QDate giorno, int periodi) const
{
    if (!m_aSemestri || !giorno.isValid())
        return giorno.addMonths(m_mesi * periodi);
    // The given day is the last one covered, so the count starts on the next. A report up to 30
    // June 2025 leads to 31 December 2025, and two periods lead to 30 June 2026.
    const QDate seguente = giorno.addDays(1).addMonths(6 * (periodi - 1));
    return seguente.month() <= 6 ? QDate(seguente.year(), 6, 30) : QDate(seguente.year(), 12, 31);
}

// The last period closes on the day before the end, which may have been put off to a working day.
bool raggiunge(QDate giorno, QDate fine)
{
    // With an end on Monday 29/12/2025, a report up to Saturday the 27th reaches it, since only a
    // Sunday lies between. Without a valid end the loop runs once and the answer is false.
    do
        giorno = giorno.addDays(1);
    while (giorno < fine && !VerificaFestivo(giorno).isEmpty());
    return fine.isValid() && giorno >= fine;
}

QDate Scadenzario::di(const DatiFinePratica &dati) const
{
    if (dati.stato == u"CA" || dati.stato == u"FP") // old cancellations have no end to be sorted by
        return {};
    std::vector<Evento> eventi = dati.eventi;
    std::ranges::stable_sort(eventi, {}, &Evento::finale); // those without an end first
    QDate coperto; // he owes a report from here on
    bool attestato = false;
    // The last event that matters wins: one that closes the traineeship clears the day, and a
    // later registration or report sets it again. Other events leave both variables untouched.
    for (const Evento &evento : eventi) {
        if (evento.tipo == u"CA" || evento.tipo == u"ES" || evento.tipo == u"FP")
            coperto = {};
        else if (evento.e(u"IS", u"IS") || evento.e(u"IS", u"TR"))
            coperto = dati.inizioQui;
        else if (evento.tipo == u"RE" && evento.finale.isValid()) // a reminder has no period
            coperto = evento.finale;
        else
            continue;
        attestato = evento.tipo == u"RE";
    }
    // Nothing is due without a covered day, or when the last report already reaches the end.
    if (!coperto.isValid() || (attestato && raggiunge(coperto, dati.fine)))
        return {};
    QDate scadenza = dopo(coperto);
    // After a report the pauses are sought from the day following its period; after a
    // registration, from the start itself.
    for (const Pausa &pausa : pause(dati.eventi, attestato ? coperto.addDays(1) : coperto)) {
        if (!pausa.al.isValid()) // until he resumes it stays as it is
            break;
        // The day before the return acts as the last one covered, so returning on 1 July 2025 in a
        // half-year edition makes 31 December due. Otherwise a pause of 30 days moves a due date
        // of 1 June to 1 July.
        scadenza = m_daCapo ? dopo(pausa.al.addDays(-1)) : scadenza.addDays(pausa.dal.daysTo(pausa.al));
    }
    // The end is a limit only once a report has been made; the first due date isn't cut.
    return attestato && dati.fine.isValid() ? std::min(scadenza, dati.fine) : scadenza;
}

std::vector<QDate> Scadenzario::delBiennio(QDate inizio) const
{
    std::vector<QDate> giorni;
    // Four half-years, or as many periods as fit in 24 months: two of twelve or four of six.
    for (int periodo = 1; periodo <= (m_aSemestri ? 4 : 24 / m_mesi); ++periodo)
        giorni.push_back(dopo(inizio, periodo));
    return giorni;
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

std::vector<QDate> Tirocinio::scadenzeDelBiennio(const Sessione &sessione, int cdMatr)
{
    return Scadenzario(sessione).delBiennio(inizioQui(sessione.db, cdMatr));
}

void Tirocinio::AggiornaScadenzaRelazionePrat(const Sessione &sessione, int cdMatr)
{
    // The date and the publication mark are stored together. For an unknown key the exception
    // comes before anything is written.
    Transazione transazione(sessione.db);
    scrivi(sessione.db, cdMatr, ScadenzaRelazionePraticante(sessione, cdMatr));
    FlagWeb::impostaClasse(sessione, u"P", cdMatr);
    transazione.conferma();
}

void Tirocinio::ricalcolaScadenze(const Sessione &sessione)
{
    Condizione inPratica{u"NOT cd_domanda AND NOT fl_esito_esame"_s, {}};
    // In DORVALIS and MERIDANT those who already have a qualification are recalculated too.
    if (!sessione.edizione.e({u"DORVALIS", u"MERIDANT"}))
        inPratica.testo += u" AND COALESCE(cd_abilitazione, 0) = 0"_s;
    const Scadenzario scadenze(sessione);
    // The due date is computed twice for those who need it: first to compare, then from the data
    // read again for writing.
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
