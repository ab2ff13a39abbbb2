#include "platform/database/long_wait.h"

#include <sqlite3.h>

namespace {

constexpr std::chrono::milliseconds traDueSguardi{50};

thread_local AttesaLunga::Accendi accendiSpia;
thread_local std::chrono::milliseconds ritardo;
thread_local AttesaLunga *inCorso = nullptr;

// A stop must leave nothing half written. A write that is stopped takes its whole transaction back; outside one it may
// be the second of two, unless it only reads a query into a new table.
bool fermabile(sqlite3_stmt *istruzione)
{
    if (!istruzione)
        return false;
    if (sqlite3_stmt_readonly(istruzione) || !sqlite3_get_autocommit(sqlite3_db_handle(istruzione)))
        return true;
    const std::string_view sql(sqlite3_sql(istruzione));
    return sql.starts_with("CREATE TEMP TABLE ") || sql.starts_with("CREATE TABLE ");
}

} // namespace

void AttesaLunga::mostraCon(Accendi accendi, std::chrono::milliseconds dopo)
{
    accendiSpia = std::move(accendi);
    ritardo = dopo;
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
    return !inCorso || inCorso->prosegue(u"Il database è occupato da un'altra postazione. Attendere...");
}

bool AttesaLunga::prosegue(QStringView motivo) noexcept
{
    if (!accendiSpia)
        return true;
    if (!m_sguardo)
        m_sguardo.emplace(ritardo);
    if (!m_sguardo->hasExpired())
        return true;
    if (!m_spia)
        m_spia = accendiSpia(motivo.toString());
    if (!m_spia())
        return false;
    m_sguardo->setRemainingTime(std::min(ritardo, traDueSguardi));
    return true;
}
