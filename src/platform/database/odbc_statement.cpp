#include "platform/database/odbc_statement.h"

#include "platform/database/errors.h"
#include "platform/database/odbc_line.h"

#include <QSqlDriver>
#include <QSqlError>
#include <QSqlQuery>
#include <QSqlRecord>

namespace {

constexpr int attesePerRisposta = 8;
constexpr qsizetype righePerLotto = 500;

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

// Days read as they do from our own files.
QVariant dalServer(const QVariant &letto)
{
    if (letto.isNull())
        return {};
    if (letto.typeId() == QMetaType::QDateTime)
        return letto.toDateTime().toString(u"yyyy-MM-dd HH:mm:ss"_s);
    return letto.typeId() == QMetaType::QDate ? letto.toString() : letto;
}

// What crosses from the line's thread at one time.
struct Lotto
{
    QStringList nomi;
    QList<QVariantList> righe;
    int cambiate = 0;
    bool ultimo = true;
};

// The driver's side of a statement; only the line's thread touches it.
class Cursore
{
public:
    explicit Cursore(const QString &sql) : m_sql(sql) { }

    Lotto avvia(const QSqlDatabase &connessione, const QVariantList &valori)
    {
        if (!m_query)
            prepara(connessione);
        int posto = 0;
        for (const QVariant &valore : valori)
            m_query->bindValue(posto++, perIlServer(valore));
        if (!m_query->exec())
            segnala(m_query->lastError(), m_query->lastQuery());
        return leggi();
    }

    Lotto leggi()
    {
        Lotto lotto{.nomi = {}, .righe = {}, .cambiate = m_query->numRowsAffected()};
        const QSqlRecord forma = m_query->record();
        for (int i = 0; i < forma.count(); ++i)
            lotto.nomi << forma.fieldName(i);
        while (lotto.righe.size() < righePerLotto && m_query->next()) {
            QVariantList &riga = lotto.righe.emplace_back();
            for (int i = 0; i < forma.count(); ++i)
                riga << dalServer(m_query->value(i));
        }
        if (m_query->lastError().isValid())
            segnala(m_query->lastError(), m_query->lastQuery());
        lotto.ultimo = lotto.righe.size() < righePerLotto;
        if (lotto.ultimo)
            ferma();
        return lotto;
    }

    void ferma() { m_query->finish(); }
    void chiudi() { m_query.reset(); }

private:
    void prepara(const QSqlDatabase &connessione)
    {
        QSqlQuery query(connessione);
        query.setForwardOnly(true);
        if (!query.prepare(m_sql))
            segnala(query.lastError(), m_sql);
        m_query = std::move(query);
    }

    const QString m_sql;
    std::optional<QSqlQuery> m_query;
};

// Each wait for the line's thread is dear on a busy machine: one covers preparing, running and the first rows. Inside a
// transaction a write is held back until somebody asks for its outcome, and goes without any wait if nobody does.
class IstruzioneOdbc : public Istruzione
{
public:
    IstruzioneOdbc(std::shared_ptr<LineaOdbc> linea, const QString &sql)
        : Istruzione(sql), m_linea(std::move(linea)) { }
    ~IstruzioneOdbc() override
    {
        m_linea->affida([cursore = m_cursore](QSqlDatabase &) { cursore->chiudi(); });
    }

    void avvia(std::span<const QVariant> valori) override
    {
        m_daFare = [cursore = m_cursore, copia = QVariantList(valori.begin(), valori.end())](
                       QSqlDatabase &connessione) { return cursore->avvia(connessione, copia); };
        m_riga = -1;
        if (!m_linea->inTransazione || !m_scrive)
            attendi();
    }

    bool avanti() override
    {
        attendi();
        if (++m_riga == m_lotto.righe.size() && !m_lotto.ultimo) {
            m_lotto = m_linea->chiedi([cursore = m_cursore](QSqlDatabase &) { return cursore->leggi(); });
            m_riga = 0;
        }
        return m_riga < m_lotto.righe.size();
    }

    void ferma() override
    {
        if (m_daFare)
            m_linea->anticipa(std::exchange(m_daFare, {}));
        m_lotto.righe.clear();
        if (!std::exchange(m_lotto.ultimo, true))
            m_linea->affida([cursore = m_cursore](QSqlDatabase &) { cursore->ferma(); });
    }

    int cambiate() const override { return m_lotto.cambiate; }
    QVariant valore(int colonna) const override { return m_lotto.righe.value(m_riga).value(colonna); }
    bool importiInEuro() const override { return true; }

protected:
    QStringList nomi() const override { return m_lotto.nomi; }

private:
    void attendi()
    {
        if (m_daFare)
            m_lotto = m_linea->chiedi(std::exchange(m_daFare, {}));
    }

    const std::shared_ptr<LineaOdbc> m_linea;
    const std::shared_ptr<Cursore> m_cursore = std::make_shared<Cursore>(sql());
    const bool m_scrive = sql().startsWith(u"INSERT") || sql().startsWith(u"UPDATE") || sql().startsWith(u"DELETE");
    std::function<Lotto(QSqlDatabase &)> m_daFare;
    Lotto m_lotto;
    qsizetype m_riga = -1;
};

QSqlDriver::DbmsType apri(QSqlDatabase &connessione, const QString &descrizione, std::chrono::seconds attesa)
{
    connessione.setDatabaseName(descrizione);
    connessione.setConnectOptions(u"SQL_ATTR_LOGIN_TIMEOUT=%1"_s.arg(attesa.count()));
    if (!connessione.open()) // never with its password
        throw ErroreDatabase(3051,
                             u"Impossibile aprire il collegamento al server: "_s + connessione.lastError().text());
    // Whatever the server's and the login's defaults: days are year-month-day even in Italian, a name may stand in
    // quotes, and an UPDATE says how many rows it has found.
    if (connessione.driver()->dbmsType() == QSqlDriver::MSSqlServer)
        QSqlQuery(connessione).exec(u"SET DATEFORMAT ymd; SET QUOTED_IDENTIFIER ON; SET NOCOUNT OFF"_s);
    return connessione.driver()->dbmsType();
}

} // namespace

ConnessioneOdbc::ConnessioneOdbc(const QString &descrizione, std::chrono::seconds attesa)
    : m_linea(std::make_shared<LineaOdbc>(attesa * attesePerRisposta))
{
    // FreeTDS never gives up on a mute server; the margin lets the drivers that do give their reason.
    const auto entra = [=](QSqlDatabase &connessione) { return apri(connessione, descrizione, attesa); };
    m_postgres = m_linea->chiedi(entra, attesa + std::chrono::milliseconds(500)) == QSqlDriver::PostgreSQL;
}

std::unique_ptr<Istruzione> ConnessioneOdbc::prepara(const QString &sql)
{
    return std::make_unique<IstruzioneOdbc>(m_linea, sql);
}

qint64 ConnessioneOdbc::ultimaChiave() const
{
    IstruzioneOdbc istruzione(m_linea, m_postgres ? u"SELECT lastval()"_s : u"SELECT @@IDENTITY"_s);
    istruzione.avvia({});
    return istruzione.avanti() ? istruzione.intero(0) : 0;
}

// Servers name their savepoints each in their own way, and nobody needs them there: inner transactions belong to the
// outer one.
void ConnessioneOdbc::inizia(int livello)
{
    if (livello > 0)
        return;
    m_linea->inTransazione = true;
    m_linea->anticipa([](QSqlDatabase &connessione) {
        if (!connessione.transaction())
            segnala(connessione.lastError(), u"BEGIN"_s);
    });
}

void ConnessioneOdbc::conferma(int livello)
{
    if (livello > 0)
        return;
    m_linea->chiedi([](QSqlDatabase &connessione) {
        if (!connessione.commit())
            segnala(connessione.lastError(), u"COMMIT"_s);
    });
    m_linea->inTransazione = false;
}

// Nobody waits for it: whatever is asked next comes after it.
void ConnessioneOdbc::annulla(int livello) noexcept
{
    if (livello > 0)
        return;
    m_linea->inTransazione = false;
    m_linea->annulla();
}
