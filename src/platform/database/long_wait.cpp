#include "platform/database/long_wait.h"

#include <sqlite3.h>

namespace {

constexpr std::chrono::milliseconds traDueSguardi{50};

thread_local AttesaLunga::Accendi accendiSpia;
thread_local std::chrono::milliseconds ritardo;
thread_local AttesaLunga *inCorso = nullptr;
thread_local bool daConfermare = false; // the open transaction has changed what counts
thread_local bool compiuto = false;
thread_local bool senzaAspettare = false;

// A stop must leave nothing half written. A write that is stopped takes its whole transaction back; outside one it may
// be the second of two, which matters in the main file and not in a table of work.
bool fermabile(sqlite3_stmt *istruzione)
{
    if (!istruzione)
        return false;
    sqlite3 *motore = sqlite3_db_handle(istruzione);
    return !sqlite3_get_autocommit(motore) || sqlite3_txn_state(motore, "main") != SQLITE_TXN_WRITE;
}

} // namespace

void AttesaLunga::mostraCon(Accendi accendi, std::chrono::milliseconds dopo)
{
    accendiSpia = std::move(accendi);
    ritardo = dopo;
}

void AttesaLunga::nuovaAzione()
{
    compiuto = false;
}

void AttesaLunga::daPortareAFine()
{
    compiuto = true;
}

bool AttesaLunga::giaCompiuto()
{
    return compiuto;
}

void AttesaLunga::sorveglia(sqlite3 *motore, Conta conta)
{
    const auto scritta = [](void *conta, int, const char *file, const char *tabella, sqlite3_int64) {
        daConfermare = daConfermare || reinterpret_cast<Conta>(conta)(file, tabella);
    };
    const auto confermata = [](void *) {
        compiuto |= std::exchange(daConfermare, false);
        return 0;
    };
    const auto annullata = [](void *) { daConfermare = false; };
    sqlite3_update_hook(motore, scritta, reinterpret_cast<void *>(conta));
    sqlite3_commit_hook(motore, confermata, nullptr);
    sqlite3_rollback_hook(motore, annullata, nullptr);
}

AttesaLunga::AttesaLunga(sqlite3_stmt *istruzione) : m_istruzione(istruzione), m_esterna(std::exchange(inCorso, this))
{
}

AttesaLunga::~AttesaLunga()
{
    inCorso = m_esterna;
}

bool AttesaLunga::lavoraAncora()
{
    return !inCorso || !fermabile(inCorso->m_istruzione) || inCorso->prosegue(u"Elaborazione in corso...");
}

bool AttesaLunga::aspettaAncora()
{
    return !senzaAspettare
           && (!inCorso || inCorso->prosegue(u"Il database è occupato da un'altra postazione. Attendere..."));
}

SenzaAspettare::SenzaAspettare()
{
    senzaAspettare = true;
}

SenzaAspettare::~SenzaAspettare()
{
    senzaAspettare = false;
}

bool AttesaLunga::prosegue(QStringView motivo) noexcept
{
    if (!accendiSpia)
        return true;
    if (!m_sguardo)
        m_sguardo.emplace(ritardo);
    if (!m_sguardo->hasExpired())
        return true;
    const bool aScelta = !compiuto && std::uncaught_exceptions() == 0; // a destructor that tidies up must not throw
    if (!m_spia)
        m_spia = accendiSpia(motivo.toString(), aScelta);
    if (!m_spia() && aScelta)
        return false;
    m_sguardo->setRemainingTime(std::min(ritardo, traDueSguardi));
    return true;
}
