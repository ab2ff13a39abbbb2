#include "platform/database/database.h"

#include "platform/database/sql_functions.h"

#include <sqlite3.h>

namespace {

constexpr int attesaMassimaMs = 15000;
constexpr size_t istruzioniPronte = 300;

// Only these are worth keeping prepared; the others change the schema under the rest.
bool riutilizzabile(const QString &sql)
{
    static const QRegularExpression inizio(u"^\\s*(SELECT|INSERT|UPDATE|DELETE|REPLACE|WITH)\\b"_s,
                                           QRegularExpression::CaseInsensitiveOption);
    return inizio.match(sql).hasMatch();
}

[[noreturn]] void lancia(int codice, const QString &descrizione)
{
    switch (codice & 0xFF) {
    case SQLITE_BUSY:
    case SQLITE_LOCKED: throw DatabaseOccupato(descrizione);
    case SQLITE_CONSTRAINT:
        if (codice == SQLITE_CONSTRAINT_UNIQUE || codice == SQLITE_CONSTRAINT_PRIMARYKEY
            || codice == SQLITE_CONSTRAINT_ROWID)
            throw ChiaveDuplicata(descrizione);
        if (codice == SQLITE_CONSTRAINT_FOREIGNKEY || codice == SQLITE_CONSTRAINT_TRIGGER)
            throw RecordCollegato(descrizione);
        break;
    case SQLITE_NOTADB:
    case SQLITE_CORRUPT: throw ErroreDatabase(3343, u"Formato di database non riconosciuto: "_s + descrizione);
    case SQLITE_READONLY: throw ErroreDatabase(3027, u"Database in sola lettura: "_s + descrizione);
    default: break;
    }
    throw ErroreDatabase(codice, descrizione);
}

} // namespace

void Parametri::aggiungi(const QVariant &valore)
{
    switch (valore.typeId()) {
    case QMetaType::Bool: return aggiungi(valore.toBool());
    case QMetaType::QDate: return aggiungi(valore.toDate());
    case QMetaType::QDateTime: return aggiungi(valore.toDateTime());
    default:
        if (valore.typeId() == qMetaTypeId<Euro>())
            return aggiungi(valore.value<Euro>());
        m_valori << valore;
    }
}

Righe::Righe(Database &db, QString sql, QSqlQuery query)
    : m_db(db),
      m_sql(std::move(sql)),
      m_query(std::move(query)),
      m_colonne(m_query.record()),
      m_riga(m_query, m_colonne)
{
}

Righe::~Righe()
{
    m_db.riponi(m_sql, std::move(m_query));
}

bool Righe::avanti()
{
    if (m_query.next())
        return true;
    if (m_query.lastError().isValid())
        m_db.segnala(m_query.lastError(), m_sql);
    return false;
}

Database::Database(const QString &percorso, Apertura apertura) : m_percorso(percorso)
{
    if (apertura != CreaSeManca && !QFileInfo(percorso).isFile())
        throw ErroreDatabase(3024, u"Impossibile trovare il file '"_s + QDir::toNativeSeparators(percorso) + u"'."_s);
    apri(u"QSQLITE"_s, percorso,
         u"QSQLITE_BUSY_TIMEOUT="_s + QString::number(attesaMassimaMs)
             + (apertura == SolaLettura ? u";QSQLITE_OPEN_READONLY"_s : QString()));
    registraFunzioniSql(maniglia());
    // The file lies on a network share: rollback journal and full sync, never shared memory.
    eseguiTutti(u"PRAGMA foreign_keys = ON; PRAGMA synchronous = FULL; PRAGMA temp_store = MEMORY;"
                "PRAGMA cache_size = -65536; SELECT count(*) FROM sqlite_master;"_s);
}

std::unique_ptr<Database> Database::odbc(const QString &connessione)
{
    std::unique_ptr<Database> db(new Database);
    db->apri(u"QODBC"_s, connessione, {});
    return db;
}

Database::~Database()
{
    m_pronte.clear();
    m_connessione.close();
    m_connessione = {};
    QSqlDatabase::removeDatabase(m_nomeConnessione);
}

void Database::apri(const QString &driver, const QString &nome, const QString &opzioni)
{
    static std::atomic_int numero = 0;
    m_nomeConnessione = u"connessione "_s + QString::number(++numero);
    m_connessione = QSqlDatabase::addDatabase(driver, m_nomeConnessione);
    m_connessione.setDatabaseName(nome);
    m_connessione.setConnectOptions(opzioni);
    if (m_connessione.open())
        return;
    const QString descrizione = m_connessione.lastError().text();
    m_connessione = {};
    QSqlDatabase::removeDatabase(m_nomeConnessione);
    throw ErroreDatabase(3051, u"Impossibile aprire '"_s + QDir::toNativeSeparators(nome) + u"': "_s + descrizione);
}

sqlite3 *Database::maniglia() const
{
    const QVariant maniglia = m_connessione.driver()->handle();
    return qstrcmp(maniglia.typeName(), "sqlite3*") == 0 ? *static_cast<sqlite3 *const *>(maniglia.data()) : nullptr;
}

QSqlQuery Database::avvia(const QString &sql, const Parametri &parametri)
{
    QSqlQuery query = [&] {
        if (const auto pronte = m_pronte.find(sql); pronte != m_pronte.end() && !pronte->second.empty()) {
            QSqlQuery pronta = std::move(pronte->second.back());
            pronte->second.pop_back();
            return pronta;
        }
        QSqlQuery nuova(m_connessione);
        nuova.setForwardOnly(true);
        if (!nuova.prepare(sql))
            segnala(nuova.lastError(), sql);
        return nuova;
    }();
    const QVariantList &valori = parametri.valori();
    for (int i = 0; i < valori.size(); ++i)
        query.bindValue(i, valori[i]);
    if (!query.exec())
        segnala(query.lastError(), sql);
    return query;
}

int Database::concludi(const QString &sql, QSqlQuery query)
{
    const int cambiate = query.numRowsAffected();
    riponi(sql, std::move(query));
    return cambiate;
}

void Database::riponi(const QString &sql, QSqlQuery query)
{
    query.finish();
    if (!riutilizzabile(sql))
        return;
    if (m_pronte.size() >= istruzioniPronte)
        m_pronte.clear();
    m_pronte[sql].push_back(std::move(query));
}

void Database::segnala(const QSqlError &errore, const QString &sql) const
{
    const QString descrizione = errore.databaseText().isEmpty() ? errore.text() : errore.databaseText();
    if (sqlite3 *motore = maniglia(); motore && sqlite3_errcode(motore) != SQLITE_OK)
        lancia(sqlite3_extended_errcode(motore), descrizione);
    throw ErroreDatabase(errore.nativeErrorCode().toInt(), descrizione + u" ["_s + sql.left(200) + u']');
}

void Database::eseguiTutti(const QString &sql)
{
    char *messaggio = nullptr;
    if (sqlite3_exec(maniglia(), sql.toUtf8().constData(), nullptr, nullptr, &messaggio) == SQLITE_OK)
        return;
    const QString descrizione = QString::fromUtf8(messaggio);
    sqlite3_free(messaggio);
    lancia(sqlite3_extended_errcode(maniglia()), descrizione);
}

qint64 Database::ultimaChiave() const
{
    return sqlite3_last_insert_rowid(maniglia());
}

void Database::inserisci(const QString &tabella, const QVariantMap &valori)
{
    QStringList nomi;
    for (const QString &nome : valori.keys())
        nomi << identificatore(nome);
    esegui(u"INSERT INTO "_s + identificatore(tabella) + u" ("_s + nomi.join(u',') + u") VALUES (?"_s
               + u",?"_s.repeated(valori.size() - 1) + u')',
           valori.values());
}

int Database::aggiorna(const QString &tabella, const QVariantMap &valori, const Condizione &dove)
{
    QStringList nomi;
    for (const QString &nome : valori.keys())
        nomi << identificatore(nome) + u" = ?"_s;
    return esegui(u"UPDATE "_s + identificatore(tabella) + u" SET "_s + nomi.join(u", "_s) + u" WHERE "_s + dove.testo,
                  valori.values(), dove.valori);
}

void Database::allega(const QString &nome, const QString &percorso)
{
    esegui(u"ATTACH DATABASE ? AS "_s + identificatore(nome), percorso);
}

void Database::stacca(const QString &nome)
{
    m_pronte.clear();
    esegui(u"DETACH DATABASE "_s + identificatore(nome));
}

void Database::creaVista(const QString &nome, const QString &sql)
{
    eliminaVista(nome);
    esegui(u"CREATE TEMP VIEW "_s + identificatore(nome) + u" AS "_s + sql);
}

void Database::eliminaVista(const QString &nome)
{
    esegui(u"DROP VIEW IF EXISTS temp."_s + identificatore(nome));
}

void Database::scarta(const QString &tabella) noexcept
{
    const QByteArray nome = "temp." + identificatore(tabella).toUtf8();
    if (sqlite3_exec(maniglia(), ("DROP TABLE IF EXISTS " + nome).constData(), nullptr, nullptr, nullptr) != SQLITE_OK)
        sqlite3_exec(maniglia(), ("DELETE FROM " + nome).constData(), nullptr, nullptr, nullptr);
}

bool Database::esisteTabella(const QString &nome)
{
    return !colonne(nome).isEmpty();
}

bool Database::esisteColonna(const QString &tabella, const QString &colonna)
{
    return colonne(tabella).contains(colonna, Qt::CaseInsensitive);
}

QStringList Database::colonne(const QString &tabella)
{
    QStringList nomi;
    for (const Riga &riga : righe(u"SELECT name FROM pragma_table_info(?)"_s, tabella))
        nomi << riga.testo(0);
    return nomi;
}

Transazione::Transazione(Database &db) : m_db(db), m_livello(db.m_profondita)
{
    m_db.esegui(m_livello == 0 ? u"BEGIN IMMEDIATE"_s : u"SAVEPOINT livello"_s + QString::number(m_livello));
    ++m_db.m_profondita;
}

Transazione::~Transazione()
{
    if (!m_aperta)
        return;
    m_db.m_profondita = m_livello;
    // The engine has already rolled back after some errors; then there is nothing left to undo.
    const QByteArray annulla = m_livello == 0 ? "ROLLBACK"
                                              : "ROLLBACK TO livello" + QByteArray::number(m_livello)
                                                    + "; RELEASE livello" + QByteArray::number(m_livello);
    sqlite3_exec(m_db.maniglia(), annulla.constData(), nullptr, nullptr, nullptr);
}

void Transazione::conferma()
{
    m_db.esegui(m_livello == 0 ? u"COMMIT"_s : u"RELEASE livello"_s + QString::number(m_livello));
    m_db.m_profondita = m_livello;
    m_aperta = false;
}
