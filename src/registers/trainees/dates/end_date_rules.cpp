/*
 * Computes when a traineeship ends by replaying its events in order of day. Reports, recognised
 * days and credited months are added up first, then the pauses; only afterwards is the nominal
 * length laid from the start and corrected by them. A cancellation or a recorded end stops the
 * walk and fixes the result. Conteggio holds the choices of the order, whether to count in days,
 * in thirty-day months or in whole years, and can serve many trainees. A Calcolo keeps running
 * totals, so each one is good for a single run.
 */
#include "registers/trainees/dates/end_date_rules.h"

#include "core/setting_names.h"
#include "platform/values/rounding.h"
#include "registers/trainees/dates/day_counts.h"

using namespace Tirocinio;

namespace {

// One walk through a trainee's events, and what follows from it.
class Calcolo
{
public:
    Calcolo(const DatiFinePratica &dati, const Conteggio &conteggio);
    std::optional<Fine> esegui();

private:
    std::vector<Evento> inOrdine() const;
    bool segui(const Evento &evento);
    void iscrizione(const Evento &evento);
    void relazione(const Evento &evento);
    void scegliTipo();
    void interruzione(const Pausa &pausa);
    void durata();
    void sconti();
    void lauree();

    int giorni(QDate dal, QDate al);
    int lunghezza(QDate dal, QDate al);
    void aggiungi(int giorni);
    int inProporzione(int giorni) const;

    const DatiFinePratica &m_dati;
    const Conteggio &m_conteggio;
    const bool m_daSezioneB; // registered in section A after section B
    // These two are initialised from m_dati, which must therefore stay declared before them. The
    // stored end is the starting value, and it survives whenever the end is fixed without a new
    // date.
    const QDate m_inizio = m_dati.inizio;
    QDate m_fine = m_dati.fine;
    QString m_tipo = u" "_s;
    QString m_termine; // the event that ended it: FP or CA
    bool m_fissata = false; // the end is no longer computed
    bool m_incompleto = false;
    bool m_interrotta = false; // still

    QDate m_fuoriCorso; // end of the last interruption for a late degree
    int m_interrotti = 0;
    int m_dopoSpecialistica = 0; // days of interruption after each degree
    int m_dopoTriennale = 0;
    int m_inStudio = 0;
    int m_inAzienda = 0;
    int m_riconosciuti = 0;
    int m_mesiScontati = 0;
};

Calcolo::Calcolo(const DatiFinePratica &dati, const Conteggio &conteggio)
    : m_dati(dati),
      m_conteggio(conteggio),
      m_daSezioneB(conteggio.edizione.e({u"DORVALIS"}) && !dati.passatoDaB
                   && std::ranges::any_of(dati.eventi, [](const Evento &evento) { return evento.e(u"IS", u"BA"); }))
{
}

std::optional<Fine> Calcolo::esegui()
{
    // Kept in a variable because the same sorted list is walked here and then handed to pause.
    const std::vector<Evento> eventi = inOrdine();
    for (const Evento &evento : eventi) {
        if (!segui(evento))
            break;
    }
    // Where nobody knows how long it lasts, only the council ends it.
    if (m_termine != u"FP" && FattorePrat(m_conteggio.edizione, u"P") == 0)
        return Fine{m_dati.fine};
    // Must follow the walk, since a change of supervisor overrides the kind that the last report
    // left behind.
    scegliTipo();
    if (m_termine.isEmpty())
        std::ranges::for_each(pause(eventi, m_inizio), [this](const Pausa &pausa) { interruzione(pausa); });
    // A missing start is forgiven only when an event has ended the traineeship; a missing date in
    // a report or a counted pause never is.
    if (m_incompleto || (m_termine.isEmpty() && !m_inizio.isValid()))
        return {};
    // The order matters: month arithmetic clips short months, and the degree rules compare against
    // an end that already includes pauses and discounts. The order's fixed difference comes last,
    // so that those rules can't swallow it.
    if (!m_fissata) {
        durata();
        aggiungi(m_interrotti);
        sconti();
        if (!m_interrotta)
            lauree();
        m_fine = m_fine.addDays(m_conteggio.differenza);
    }
    Fine fine{m_fine, m_inizio};
    // Applies to fixed ends as well. An end on Sunday 28/12/2025 moves to Monday the 29th, and
    // scartato keeps the Sunday. An invalid date has no festivity text, so the loop ends at once.
    for (; m_conteggio.saltaFestivi && !VerificaFestivo(fine.data).isEmpty(); fine.data = fine.data.addDays(1))
        fine.scartato = VerificaFestivo(fine.data);
    return fine;
}

std::vector<Evento> Calcolo::inOrdine() const
{
    std::vector<Evento> eventi = m_dati.eventi;
    // After the passage from section B only section A events count; one without a section is taken
    // as A.
    if (m_daSezioneB)
        std::erase_if(eventi, [](const Evento &evento) { return evento.sezione.value_or(u"A"_s) != u"A"; });
    // Stable, so that events of the same day keep the order in which they were recorded.
    std::ranges::stable_sort(eventi, {}, &Evento::giorno);
    return eventi;
}

// False when nothing after this event matters.
bool Calcolo::segui(const Evento &evento)
{
    // FP takes the recorded end, or the day of the event if there is none. CA clears the end,
    // unless the traineeship was completed: then the stored one stays.
    if (evento.tipo == u"CA" || evento.tipo == u"FP") {
        if (evento.tipo == u"FP")
            m_fine = evento.finale.isValid() ? evento.finale : evento.evento;
        else if (!m_dati.compiuto)
            m_fine = {};
        m_termine = evento.tipo;
        m_fissata = true;
        return false;
    }
    if (evento.interrompe() && evento.motivo == u"04")
        m_fuoriCorso = evento.finale;
    else if (evento.tipo == u"IS")
        iscrizione(evento);
    else if (evento.attesta())
        relazione(evento);
    return true;
}

void Calcolo::iscrizione(const Evento &evento)
{
    // With a completed traineeship or a passed exam, one IS event is enough to freeze the stored
    // end.
    m_fissata |= m_dati.compiuto || m_dati.esameSuperato;
    if (evento.motivo == u"EF")
        m_riconosciuti = int(arrotondaAlPari(m_riconosciuti + evento.giorni));
    else if (evento.motivo == u"RX")
        m_mesiScontati += evento.mesi;
    else if (evento.motivo == u"SE")
        m_mesiScontati -= evento.mesi;
}

void Calcolo::relazione(const Evento &evento)
{
    m_tipo = evento.motivo;
    (m_tipo == u"A" ? m_inAzienda : m_inStudio) += giorni(evento.delibera, evento.finale);
}

// The latest change of supervisor after the start says where he is.
void Calcolo::scegliTipo()
{
    if (m_daSezioneB || m_dati.aDopoB)
        m_tipo = u"B"_s;
    // A change dated on the start day or earlier is skipped. The supervisor's name is compared
    // with that of the firm: equal means A, anything else P.
    QDate ultimo = m_inizio;
    for (const CambioStudio &cambio : m_dati.cambi) {
        if (cambio.dal <= ultimo)
            continue;
        ultimo = cambio.dal;
        m_tipo = m_dati.ditta == cambio.nome ? u"A"_s : u"P"_s;
    }
}

void Calcolo::interruzione(const Pausa &pausa)
{
    m_interrotta |= pausa.inCorso;
    // Without a day of return no end can be foretold, so it is cleared, unless the traineeship was
    // completed.
    if (!pausa.al.isValid()) {
        m_fissata = true;
        if (!m_dati.compiuto)
            m_fine = {};
        return;
    }
    // For who was registered before his degree, only what falls after it counts.
    const bool specialistica = m_dati.specialistica.attesa || m_dati.specialistica.data.isValid();
    const QDate laurea = specialistica ? m_dati.specialistica.data : m_dati.triennale.data;
    // The pause is measured up to its last day and then one is added. In thirty-day months this
    // differs from measuring to the day after: a planned pause from 1 to 31 March counts 31 days,
    // but 30 once he has resumed on 1 April.
    if (pausa.inCorso)
        m_interrotti += lunghezza(pausa.dal, pausa.al.addDays(-1)) + 1; // its last day counts
    else if (!pausa.ripresa || pausa.evento.motivo == u"04" || !laurea.isValid())
        m_interrotti += lunghezza(pausa.dal, pausa.al);
    else if (pausa.al > laurea)
        (specialistica ? m_dopoSpecialistica : m_dopoTriennale) += giorni(std::max(pausa.dal, laurea), pausa.al);
}

void Calcolo::durata()
{
    const double anni = FattorePrat(m_conteggio.edizione, m_tipo);
    // Days are tested first because DORVALIS can have both flags set. Three years are 1095 days
    // here and 1080 commercial days, that is 36 months, in the next branch.
    if (m_conteggio.inGiorni)
        m_fine = m_inizio.addDays(arrotondaAlPari(365 * anni));
    else if (m_conteggio.inMesi)
        m_fine = AggiungiGiorniCommerciali(int(arrotondaAlPari(360 * anni)), m_inizio);
    else
        m_fine = m_inizio.addYears(int(arrotondaAlPari(anni)));
}

// Time spent in the other kind of traineeship, recognised days, credited months.
void Calcolo::sconti()
{
    if (const int altrove = m_tipo == u"P" ? m_inAzienda : m_tipo == u"A" ? m_inStudio : 0; altrove > 0)
        aggiungi(altrove - inProporzione(altrove));
    if (m_riconosciuti > 0)
        aggiungi(-(m_tipo == u"A" ? inProporzione(m_riconosciuti) : m_riconosciuti));
    // A negative balance of months postpones the end.
    m_fine = m_fine.addMonths(-m_mesiScontati);
}

// Since 2008 a year of the traineeship must follow the degree.
void Calcolo::lauree()
{
    const Laurea &attesa = m_dati.specialistica.attesa ? m_dati.specialistica : m_dati.triennale;
    if (attesa.attesa && attesa.data.isValid()) {
        // An interruption for a late degree that ended after the degree itself takes its place as
        // the starting day.
        const QDate laurea = std::max(attesa.data, m_fuoriCorso);
        if (m_inizio.year() < 2008)
            m_fine = laurea;
        else if (m_fine < laurea.addYears(1))
            m_fine = laurea.addYears(1).addDays(1);
    }
    if (m_dati.passatoDaB && m_dati.specialistica.data.isValid())
        m_fine = std::max(m_fine, std::max(m_dati.specialistica.data, m_fuoriCorso).addYears(1));
    m_fine = m_fine.addDays(m_dopoSpecialistica > 0 ? m_dopoSpecialistica : std::max(m_dopoTriennale, 0));
}

int Calcolo::giorni(QDate dal, QDate al)
{
    // daysTo gives 0 for an invalid date, which would pass for no time at all; the flag makes
    // esegui return nothing instead.
    m_incompleto |= !dal.isValid() || !al.isValid();
    return int(dal.daysTo(al));
}

int Calcolo::lunghezza(QDate dal, QDate al)
{
    // Called even when its result isn't used, because it is what notices a missing date.
    const int diCalendario = giorni(dal, al);
    return m_conteggio.inMesi ? GiorniCommerciali(dal, al) : diCalendario;
}

void Calcolo::aggiungi(int giorni)
{
    m_fine = m_conteggio.inMesi ? AggiungiGiorniCommerciali(giorni, m_fine) : m_fine.addDays(giorni);
}

// What days of the other kind are worth in his own.
int Calcolo::inProporzione(int giorni) const
{
    const double altro = FattorePrat(m_conteggio.edizione, m_tipo, false);
    // Without a length for the other kind, as for B, the days are taken at face value.
    return altro > 0 ? int(arrotondaAlPari(giorni * FattorePrat(m_conteggio.edizione, m_tipo) / altro)) : giorni;
}

} // namespace

Conteggio::Conteggio(const Sessione &sessione)
    : edizione(sessione.edizione),
      inGiorni(edizione.e({u"TESSAVORNE"})
               || (edizione.e({u"LUMERADO"}) && sessione.collegio.codiceCliente != u"TAR-VO")),
      differenza(sessione.impostazioni(Impostazioni::DifferenzaInGiorniScadenzaPratica)),
      saltaFestivi(sessione.impostazioni(Impostazioni::ControlloFestivitaScadenzaPratica))
{
    // -1 leaves the edition's own choice standing; any other value replaces it.
    if (const int giorni = sessione.impostazioni(Impostazioni::CalcoloInGiorniScadenzaPratica); giorni != -1)
        inGiorni = giorni != 0;
    const int mesi = sessione.impostazioni(Impostazioni::CalcoloInMesiScadenzaPratica);
    if ((mesi != -1 && mesi != 0) || edizione.e({u"MERIDANT"})) {
        inMesi = true;
        inGiorni = false;
    }
    saltaFestivi |= edizione.e({u"MERIDANT"});
    // Must come after the block above, which would otherwise clear inGiorni: here both flags may
    // hold, days for the length and months for the pauses.
    inMesi |= edizione.e({u"DORVALIS"}); // the length itself may still be in days
}

std::optional<Fine> Tirocinio::calcolaFine(const DatiFinePratica &dati, const Conteggio &conteggio)
{
    // No start is given back, so the check for an end before the start doesn't fire for them.
    if (dati.stato == u"NI" || dati.stato == u"ET") // he has no traineeship here: the date is typed
        return Fine{dati.fine};
    return Calcolo(dati, conteggio).esegui();
}
