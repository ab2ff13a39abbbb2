#include "platform/database/database.h"

#include "platform/database/lock_file.h"
#include "platform/database/odbc_statement.h"
#include "platform/database/reading.h"
#include "platform/database/sql_functions.h"
#include "platform/database/sqlite_statement.h"

#include <sqlite3.h>

namespace {

// After a stop or a full disk the engine has undone the whole transaction. Whoever caught that error and went on would
// write the rest without it.
void esigiTransazioneViva(const Database &db)
{
    if (db.inTransazione() && db.maniglia() && sqlite3_get_autocommit(db.maniglia()))
        throw Errore(u"L'operazione è stata annullata: nessuna delle sue modifiche è stata salvata."_s);
}

} // namespace

void Parametri::aggiungi(const QVariant &valore)
{
    switch (valore.typeId()) {
    case QMetaType::Bool: return aggiungi(valore.toBool());
    case QMetaType::QDate: return aggiungi(valore.toDate());
    case QMetaType::QDateTime: return aggiungi(valore.toDateTime());
    default: m_valori << valore;
    }
}

Database::Database(const QString &percorso, Apertura apertura) : m_percorso(percorso)
{
    if (apertura != CreaSeManca && !QFileInfo(percorso).isFile())
        throw ErroreDatabase(3024, u"Impossibile trovare il file '"_s + QDir::toNativeSeparators(percorso) + u"'."_s);
    // The engine would deny other accounts the writing of a file that it makes, whatever the umask allows.
    if (apertura == CreaSeManca && QDir::isAbsolutePath(percorso) && !percorso.startsWith(u':'))
        std::ignore = QFile(percorso).open(QIODevice::NewOnly);
    // Files attached later are opened in the same way, and some of them don't exist yet.
    const int modo = apertura == SolaLettura ? SQLITE_OPEN_READONLY : SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE;
    auto connessione = std::make_unique<ConnessioneSqlite>(percorso, modo);
    m_motore = connessione->motore();
    m_connessione = std::move(connessione);
    registraFunzioniSql(m_motore);
    // The file lies on a network share: rollback journal, never shared memory; and large pages, each of which is a
    // round trip. A file that has smaller ones gets these when it is compacted. A commit waits until the disk knows
    // that the journal is gone: else a power cut takes the last transactions back, and their numbers are given again.
    eseguiTutti(u"PRAGMA page_size = 16384; PRAGMA foreign_keys = ON; PRAGMA synchronous = EXTRA;"
                "PRAGMA temp_store = MEMORY; PRAGMA cache_size = -65536; SELECT count(*) FROM sqlite_master;"_s);
}

Database::Database(std::unique_ptr<Connessione> connessione) : m_connessione(std::move(connessione)) { }

std::unique_ptr<Database> Database::odbc(const QString &connessione, std::chrono::seconds attesa)
{
    return std::unique_ptr<Database>(new Database(std::make_unique<ConnessioneOdbc>(connessione, attesa)));
}

Database::~Database() = default;

IstruzioniPronte::Presa Database::avvia(const QString &sql, const Parametri &parametri)
{
    esigiTransazioneViva(*this);
    Lettura::cedi(m_motore, sql);
    IstruzioniPronte::Presa istruzione = m_pronte.prendi(*m_connessione, sql);
    istruzione->avvia(parametri.suPosto());
    return istruzione;
}

void Database::eseguiTutti(const QString &sql)
{
    esigiTransazioneViva(*this);
    Lettura::sospendi(m_motore);
    eseguiSqlite(m_motore, sql.toUtf8());
}

qint64 Database::ultimaChiave() const
{
    return m_connessione->ultimaChiave();
}

// Some servers read a name without quotes as small letters, and one in quotes as it stands.
QString Database::citato(const QString &nome) const
{
    return identificatore(m_motore ? nome : nome.toLower());
}

void Database::inserisci(const QString &tabella, const QVariantMap &valori)
{
    esegui(inserimento(tabella, valori), valori);
}

const QString &Database::inserimento(const QString &tabella, const QVariantMap &valori)
{
    size_t impronta = qHash(tabella);
    for (auto valore = valori.keyBegin(); valore != valori.keyEnd(); ++valore)
        impronta = qHash(*valore, impronta);
    Inserimento &noto = m_inserimenti[impronta];
    if (noto.tabella != tabella
        || !std::equal(valori.keyBegin(), valori.keyEnd(), noto.colonne.begin(), noto.colonne.end())) {
        noto = {tabella, valori.keys(), {}};
        QStringList nomi;
        for (const QString &nome : noto.colonne)
            nomi << citato(nome);
        noto.sql = u"INSERT INTO "_s + citato(tabella) + u" ("_s + nomi.join(u',') + u") VALUES (?"_s
                   + u",?"_s.repeated(valori.size() - 1) + u')';
    }
    return noto.sql;
}

int Database::aggiorna(const QString &tabella, const QVariantMap &valori, const Condizione &dove)
{
    QStringList nomi;
    for (const QString &nome : valori.keys())
        nomi << citato(nome) + u" = ?"_s;
    return esegui(u"UPDATE "_s + citato(tabella) + u" SET "_s + nomi.join(u", "_s) + u" WHERE "_s + dove.testo,
                  valori.values(), dove.valori);
}

void Database::allega(const QString &nome, const QString &percorso)
{
    Lettura::sospendi(m_motore);
    esegui(u"ATTACH DATABASE ? AS "_s + identificatore(nome), percorso);
}

void Database::stacca(const QString &nome)
{
    Lettura::sospendi(m_motore);
    m_pronte.svuota();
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

const std::shared_ptr<Blocchi> &Database::blocchi()
{
    if (!m_blocchi)
        m_blocchi = std::make_shared<Blocchi>(m_percorso);
    return m_blocchi;
}

Transazione::Transazione(Database &db) : m_db(db), m_livello(db.m_profondita)
{
    Lettura::sospendi(m_db.m_motore);
    if (m_livello == 0 && m_db.m_blocchi)
        m_db.m_blocchi->verifica();
    esigiTransazioneViva(m_db);
    m_db.m_connessione->inizia(m_livello);
    ++m_db.m_profondita;
}

Transazione::~Transazione()
{
    if (!m_aperta)
        return;
    m_db.m_profondita = m_livello;
    m_db.m_connessione->annulla(m_livello);
}

void Transazione::conferma()
{
    esigiTransazioneViva(m_db);
    m_db.m_connessione->conferma(m_livello);
    m_db.m_profondita = m_livello;
    m_aperta = false;
}
