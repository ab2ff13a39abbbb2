#include "platform/database/odbc_statement.h"

#include "platform/database/errors.h"

#include <QSqlError>
#include <QSqlRecord>
#include <QUuid>

namespace {

[[noreturn]] void segnala(const QSqlError &errore, const QString &dove)
{
    throw ErroreDatabase(errore.nativeErrorCode().toInt(), errore.text() + u" ["_s + dove.left(200) + u']');
}

} // namespace

ConnessioneOdbc::ConnessioneOdbc(const QString &descrizione)
    : m_nome(QUuid::createUuid().toString()), m_connessione(QSqlDatabase::addDatabase(u"QODBC"_s, m_nome))
{
    m_connessione.setDatabaseName(descrizione);
    if (m_connessione.open())
        return;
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
        m_query.bindValue(posto++, valore);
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

QStringList IstruzioneOdbc::nomi() const
{
    const QSqlRecord forma = m_query.record();
    QStringList nomi;
    for (int i = 0; i < forma.count(); ++i)
        nomi << forma.fieldName(i);
    return nomi;
}
