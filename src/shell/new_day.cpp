#include "shell/new_day.h"

#include "core/daily_copy.h"
#include "core/register_put_back.h"
#include "core/report_error.h"
#include "core/setting_names.h"
#include "core/temporary_files.h"
#include "core/unattended.h"
#include "platform/values/long_work.h"

NuovoGiorno::NuovoGiorno(const Sessione &sessione, std::chrono::milliseconds ogni) : m_sessione(sessione), m_ogni(ogni)
{
    m_orologio.callOnTimeout([this] { guarda(); });
    guarda();
}

void NuovoGiorno::guarda()
{
    m_orologio.stop(); // the day's work may ask the user
    const QDate oggi = m_sessione.dialogo.oggi();
    std::vector<std::exception_ptr> guasti;
    if (oggi != m_fatto && !m_sessione.db.inTransazione()) {
        try {
            if (oggi != m_conservato)
                guasti = conserva();
            m_conservato = oggi;
            aggiorna(oggi);
        } catch (const std::exception &errore) {
            const bool rifiutato = dynamic_cast<const Rifiuto *>(&errore) && !dynamic_cast<const Interrotto *>(&errore);
            if (rifiutato) // he would be asked again
                m_fatto = oggi;
            if (std::exchange(m_segnalato, oggi) != oggi)
                guasti.push_back(std::current_exception());
        }
    }
    m_orologio.start(m_ogni); // a box may stand until the morning
    for (const std::exception_ptr &guasto : guasti)
        segnala(guasto);
}

std::vector<std::exception_ptr> NuovoGiorno::conserva() const
{
    eliminaVecchiTemporanei(Cartelle::temporanea(), m_sessione.dialogo.adesso());
    std::vector<std::exception_ptr> guasti;
    try {
        copiaDelGiorno(m_sessione);
    } catch (const std::exception &) {
        guasti.push_back(std::current_exception()); // the rest can do without it
    }
    RegistroRimesso::controlla(m_sessione); // fails where the server is silent
    return guasti;
}

void NuovoGiorno::aggiorna(QDate oggi)
{
    // The programs that serve one purpose don't know which edition's rules hold.
    if (!Edizione::soloUnaFunzione(m_sessione.edizione.codice)) {
        svolgiNuovoGiorno(m_sessione);
        if (m_sessione.impostazioni(Impostazioni::UltimoGiorno) != oggi)
            return; // the file server's day is still the old one
    }
    m_fatto = oggi;
}

void NuovoGiorno::segnala(const std::exception_ptr &guasto) const
{
    try {
        std::rethrow_exception(guasto);
    } catch (const std::exception &errore) {
        segnalaErrore(m_sessione.dialogo, errore, u"NuovoGiorno"_s);
    }
}
