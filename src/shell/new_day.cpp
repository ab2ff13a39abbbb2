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
    m_orologio.stop(); // an error's box may stand until the morning
    const QDate oggi = m_sessione.dialogo.oggi();
    if (oggi != m_fatto && !m_sessione.db.inTransazione()) {
        std::exception_ptr senzaCopia;
        try {
            if (oggi != m_conservato)
                senzaCopia = conserva();
            m_conservato = oggi;
            aggiorna(oggi);
        } catch (const std::exception &errore) {
            const bool rifiutato = dynamic_cast<const Rifiuto *>(&errore) && !dynamic_cast<const Interrotto *>(&errore);
            if (rifiutato) // he would be asked again
                m_fatto = oggi;
            if (std::exchange(m_segnalato, oggi) != oggi)
                segnala(errore);
        }
        try {
            if (senzaCopia)
                std::rethrow_exception(senzaCopia);
        } catch (const std::exception &errore) {
            segnala(errore);
        }
    }
    m_orologio.start(m_ogni);
}

std::exception_ptr NuovoGiorno::conserva() const
{
    eliminaVecchiTemporanei(Cartelle::temporanea(), m_sessione.dialogo.adesso());
    std::exception_ptr senzaCopia;
    try {
        copiaDelGiorno(m_sessione);
    } catch (const std::exception &) {
        senzaCopia = std::current_exception(); // the rest can do without it
    }
    RegistroRimesso::controlla(m_sessione); // fails where the server is silent
    return senzaCopia;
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

void NuovoGiorno::segnala(const std::exception &errore) const
{
    segnalaErrore(m_sessione.dialogo, errore, u"NuovoGiorno"_s);
}
