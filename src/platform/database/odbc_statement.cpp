#include "platform/database/odbc_statement.h"

#include "platform/database/errors.h"

#include <QSqlDriver>
#include <QSqlError>
#include <QSqlRecord>
#include <QUuid>

namespace {

[[noreturn]] void segnala(const QSqlError &errore, const QString &dove)
{
    throw ErroreDatabase(errore.nativeErrorCode().toInt(), errore.text() + u" ["_s + dove.left(200) + u']');
}

QVariant perIlServer(const QVariant &valore)
{
    if (valore.typeId() == qMetaTypeId<Euro>())
        return valore.value<Euro>().importo();
    // A Null without a type would go as bytes, which only some columns take.
    return valore.isNull() ? QVariant(QMetaType::fromType<QString>()) : valore;
}

} // namespace

ConnessioneOdbc::ConnessioneOdbc(const QString &descrizione, std::chrono::seconds attesa)
    : m_nome(QUuid::createUuid().toString()), m_connessione(QSqlDatabase::addDatabase(u"QODBC"_s, m_nome))
{
    m_connessione.setDatabaseName(descrizione);
    m_connessione.setConnectOptions(u"SQL_ATTR_LOGIN_TIMEOUT=%1"_s.arg(attesa.count()));
    if (m_connessione.open()) {
        // For a login whose language is Italian, SQL Server would read our days as year-day-month.
        if (m_connessione.driver()->dbmsType() == QSqlDriver::MSSqlServer)
            QSqlQuery(m_connessione).exec(u"SET DATEFORMAT ymd"_s);
        return;
    }
    const QString motivo = m_connessione.lastError().text();
    m_connessione = {};
    QSqlDatabase::removeDatabase(m_nome);
    throw ErroreDatabase(3051, u"Impossibile aprire il collegamento al server: "_s + motivo); // never with its password
}

ConnessioneOdbc::~ConnessioneOdbc()
{
    m_connessione.close();
    m_connessione = {};
    QSqlDatabase::removeDatabase(m_nome);
}

std::unique_ptr<Istruzione> ConnessioneOdbc::prepara(const QString &sql)
{
    return std::make_unique<IstruzioneOdbc>(m_connessione, sql);
}

qint64 ConnessioneOdbc::ultimaChiave() const
{
    const bool postgres = m_connessione.driver()->dbmsType() == QSqlDriver::PostgreSQL;
    IstruzioneOdbc istruzione(m_connessione, postgres ? u"SELECT lastval()"_s : u"SELECT @@IDENTITY"_s);
    istruzione.avvia({});
    return istruzione.avanti() ? istruzione.intero(0) : 0;
}

// Servers name their savepoints each in their own way, and nobody needs them there: inner transactions belong to the
// outer one.
void ConnessioneOdbc::inizia(int livello)
{
    if (livello == 0 && !m_connessione.transaction())
        segnala(m_connessione.lastError(), u"BEGIN"_s);
}

void ConnessioneOdbc::conferma(int livello)
{
    if (livello == 0 && !m_connessione.commit())
        segnala(m_connessione.lastError(), u"COMMIT"_s);
}

void ConnessioneOdbc::annulla(int livello) noexcept
{
    if (livello == 0)
        m_connessione.rollback();
}

IstruzioneOdbc::IstruzioneOdbc(const QSqlDatabase &connessione, const QString &sql)
    : Istruzione(sql), m_query(connessione)
{
    m_query.setForwardOnly(true);
    if (!m_query.prepare(sql))
        segnala(m_query.lastError(), sql);
}

void IstruzioneOdbc::avvia(std::span<const QVariant> valori)
{
    int posto = 0;
    for (const QVariant &valore : valori)
        m_query.bindValue(posto++, perIlServer(valore));
    if (!m_query.exec())
        segnala(m_query.lastError(), this->sql());
}

bool IstruzioneOdbc::avanti()
{
    if (m_query.next())
        return true;
    if (m_query.lastError().isValid())
        segnala(m_query.lastError(), this->sql());
    return false;
}

// Days read as they do from our own files.
QVariant IstruzioneOdbc::valore(int colonna) const
{
    const QVariant letto = m_query.value(colonna);
    if (letto.isNull())
        return {};
    if (letto.typeId() == QMetaType::QDateTime)
        return letto.toDateTime().toString(u"yyyy-MM-dd HH:mm:ss"_s);
    return letto.typeId() == QMetaType::QDate ? letto.toString() : letto;
}

QStringList IstruzioneOdbc::nomi() const
{
    const QSqlRecord forma = m_query.record();
    QStringList nomi;
    for (int i = 0; i < forma.count(); ++i)
        nomi << forma.fieldName(i);
    return nomi;
}
