/*
 * Runs SQL on SQLite behind the Connessione and Istruzione interfaces, and turns refused calls
 * into exceptions whose type tells the caller what can be done. A statement is bound by avvia,
 * stepped by avanti and reset by ferma before it can start again. Errors are read back from the
 * connection's handle, so segnalaErrore has to come right after the call that failed. While the
 * engine waits for a lock or works for long, its two callbacks ask AttesaLunga whether to go on.
 */
#include "platform/database/sqlite_statement.h"

#include "platform/database/joined_files.h"
#include "platform/database/long_wait.h"
#include "platform/values/long_work.h"

#include <QThread>

#include <sqlite3.h>

namespace {

// Counted from the first refusal of a lock, not per attempt.
constexpr int attesaMassimaMs = 15000;
// Steps of the engine's virtual machine between two calls of the progress handler. Fewer would
// make an interruption quicker, at the price of more calls.
constexpr int passiTraDueSguardi = 1000;

// The savepoint of a nested transaction: level 2 gives "livello2". Begin, commit and rollback must
// arrive at the same name.
QByteArray punto(int livello)
{
    return "livello" + QByteArray::number(livello);
}

// Of a column that isn't Null.
QString leggiTesto(sqlite3_stmt *istruzione, int colonna)
{
    // The text comes first and its length after: this call may convert the value to UTF-8, and the
    // byte count has to be that of the converted form.
    const auto *testo = reinterpret_cast<const char *>(sqlite3_column_text(istruzione, colonna));
    if (!testo) // no memory was left for it
        segnalaErrore(sqlite3_db_handle(istruzione));
    return QString::fromUtf8(testo, sqlite3_column_bytes(istruzione, colonna));
}

// For an unknown outcome: repeating a write that did go through would do it twice.
const QString controllare = u"L'operazione può essere già stata eseguita: controllare prima di ripeterla"_s;

QString consiglio()
{
    return AttesaLunga::giaCompiuto() ? controllare : u"Attendere qualche istante e riprovare"_s;
}

QString fileDi(sqlite3 *motore, const char *database)
{
    return QString::fromUtf8(sqlite3_db_filename(motore, database));
}

// Of the files of this connection, the one that the error is about.
QString colpevole(sqlite3 *motore, int codice)
{
    // The low byte is the general kind of an extended code: SQLITE_READONLY_DBMOVED is 1032, and
    // 1032 & 0xFF is 8, SQLITE_READONLY.
    const int genere = codice & 0xFF;
    // Only a read-only error can be traced by asking each attached database. For other kinds the
    // name is null at once and the loop doesn't run; otherwise it ends after the last database.
    for (int i = 0; const char *database = genere == SQLITE_READONLY ? sqlite3_db_name(motore, i) : nullptr; ++i) {
        int spostato = 0;
        sqlite3_file_control(motore, database, SQLITE_FCNTL_HAS_MOVED, &spostato);
        // The engine answers 1 for read-only, 0 for writable and -1 for an unknown name, hence the
        // comparison with 1.
        if (codice == SQLITE_READONLY_DBMOVED ? spostato : sqlite3_db_readonly(motore, database) == 1)
            return fileDi(motore, database);
    }
    // Damage shows in what was read, other trouble in what failed; the main file stands in when
    // neither is known.
    const QString file = genere == SQLITE_NOTADB || genere == SQLITE_CORRUPT ? ultimoLetto() : ultimoGuasto();
    return file.isEmpty() ? fileDi(motore, "main") : file;
}

// Trouble with the file and not with the statement: the user can do something about it.
void segnalaGuasto(sqlite3 *motore, int codice)
{
    // Returns without throwing when the code is none of those below; segnalaErrore relies on that
    // to go on with its own cases.
    const QString percorso = colpevole(motore, codice);
    const QString file = QDir::toNativeSeparators(percorso);
    // Has to precede the switch, where the low byte would make it a plain SQLITE_READONLY and
    // blame the permissions.
    if (codice == SQLITE_READONLY_DBMOVED) {
        throw ErroreDatabase(3024, u"Il file %1 è stato spostato, sostituito o eliminato mentre era in uso.\n"
                                   "Chiudere il programma e riavviarlo"_s.arg(file));
    }
    // With a rollback journal, deleting it is what completes the commit. A failure there leaves
    // open whether the data were saved, so this can't be reported as an ordinary I/O error.
    if (codice == SQLITE_IOERR_DELETE) // of the journal
        throw EsitoIncerto(u"Il file %1 non risponde.\n"_s.arg(file) + controllare);
    switch (codice & 0xFF) {
    case SQLITE_BUSY: throw DatabaseOccupato(u"Il database è occupato da un'altra postazione.\n"_s + consiglio());
    case SQLITE_FULL:
        throw ErroreDatabase(3026, u"Lo spazio sul disco è esaurito: i dati non sono stati salvati in %1.\n"
                                   "Liberare spazio e riprovare"_s.arg(file));
    case SQLITE_IOERR:
    case SQLITE_CANTOPEN:
        throw ErroreDatabase(3043,
                             u"Il file %1 non risponde.\n"
                             "Controllare il collegamento di rete e lo spazio sul disco, poi riprovare"_s.arg(file));
    case SQLITE_NOTADB:
    case SQLITE_CORRUPT:
        // Compares the path as the engine gives it, since the native separators in "file" may
        // differ.
        if (percorso == fileDi(motore, "locale") || percorso == fileDi(motore, "coda"))
            throw DatabaseDanneggiato(u"Il file di lavoro %1 è danneggiato.\n"
                                      "Chiudere il programma e riavviarlo: viene rifatto"_s.arg(file));
        throw DatabaseDanneggiato(u"Il file %1 non è un database, oppure è danneggiato.\n"
                                  "Riprovare tra un minuto. Se il messaggio ritorna, ripristinare una copia di "
                                  "sicurezza o avvisare l'assistenza"_s.arg(file));
    case SQLITE_READONLY:
        throw ErroreDatabase(3027, u"Il file %1 è in sola lettura.\n"
                                   "Chiedere all'amministratore di rete il permesso di scrivere"_s.arg(file));
    case SQLITE_NOMEM:
        throw ErroreDatabase(SQLITE_NOMEM, u"La memoria è esaurita.\nChiudere altri programmi e riprovare"_s);
    default: break;
    }
}

} // namespace

void segnalaErrore(sqlite3 *motore, const QString &sql)
{
    // Code and message are taken before segnalaGuasto, whose own calls on this handle may replace
    // them.
    const int codice = sqlite3_extended_errcode(motore);
    const QString descrizione = QString::fromUtf8(sqlite3_errmsg(motore));
    segnalaGuasto(motore, codice);
    switch (codice & 0xFF) {
    case SQLITE_INTERRUPT: throw Interrotto();
    // A conflict inside this connection, for which the busy handler isn't called: waiting wouldn't
    // end it.
    case SQLITE_LOCKED: throw DatabaseOccupato(descrizione);
    case SQLITE_CONSTRAINT:
        if (codice == SQLITE_CONSTRAINT_UNIQUE || codice == SQLITE_CONSTRAINT_PRIMARYKEY
            || codice == SQLITE_CONSTRAINT_ROWID)
            throw ChiaveDuplicata(descrizione);
        // A trigger that raises an error counts as a linked record too. Other constraints, such as
        // NOT NULL, end in the general error below.
        if (codice == SQLITE_CONSTRAINT_FOREIGNKEY || codice == SQLITE_CONSTRAINT_TRIGGER)
            throw RecordCollegato(descrizione);
        break;
    default: break;
    }
    throw ErroreDatabase(codice, sql.isEmpty() ? descrizione : descrizione + u" ["_s + sql.left(200) + u']');
}

void eseguiSqlite(sqlite3 *motore, const QByteArray &sql)
{
    // Held during the whole call, in which the engine may call back to wait or to ask whether to
    // stop. With several statements, the first that fails ends the run; those before it stay done
    // unless a transaction is undone.
    const AttesaLunga attesa;
    if (sqlite3_exec(motore, sql.constData(), nullptr, nullptr, nullptr) != SQLITE_OK)
        segnalaErrore(motore);
}

ConnessioneSqlite::ConnessioneSqlite(const QString &percorso, int modo)
{
    // A connection belongs to one thread, so the engine needs no locks of its own between threads.
    if (sqlite3_open_v2(percorso.toUtf8().constData(), &m_motore, modo | SQLITE_OPEN_NOMUTEX, accessoUnito())
        != SQLITE_OK) {
        // Even a failed opening usually leaves a handle to release, and the destructor doesn't run
        // for a constructor that throws.
        sqlite3_close_v2(m_motore);
        throw ErroreDatabase(3051, u"Impossibile aprire il file %1.\n"
                                   "Controllare il collegamento di rete e i permessi della cartella"_s.arg(
                                       QDir::toNativeSeparators(percorso)));
    }
    // The engine keeps this pointer for attendi, so the object must stay at its address while the
    // connection is open.
    sqlite3_busy_handler(m_motore, attendi, this);
    // A result other than 0 stops the running statement with SQLITE_INTERRUPT, which segnalaErrore
    // throws as Interrotto.
    sqlite3_progress_handler(
        m_motore, passiTraDueSguardi, [](void *) { return int(!AttesaLunga::lavoraAncora()); }, nullptr);
    // Else a misspelt "name" would pass for a text.
    sqlite3_db_config(m_motore, SQLITE_DBCONFIG_DQS_DML, 0, nullptr);
    sqlite3_db_config(m_motore, SQLITE_DBCONFIG_DQS_DDL, 0, nullptr);
}

void ConnessioneSqlite::azzera(const QString &percorso)
{
    // Opened without SQLITE_OPEN_CREATE: a missing file is an error and isn't made here.
    const ConnessioneSqlite connessione(percorso, SQLITE_OPEN_READWRITE);
    // With this flag on, VACUUM writes an empty database instead of copying the old content, so it
    // must be set first. It ends with this connection.
    sqlite3_db_config(connessione.m_motore, SQLITE_DBCONFIG_RESET_DATABASE, 1, nullptr);
    eseguiSqlite(connessione.m_motore, "VACUUM");
}

// Another program writes. Short waits of uneven length: the engine's own grow so long that they miss every pause.
int ConnessioneSqlite::attendi(void *connessione, int tentativo)
{
    // The clock belongs to the connection and restarts at attempt 0, the first for a given lock;
    // later attempts add up on it. Returning false makes the engine give up with SQLITE_BUSY.
    QElapsedTimer &attesa = static_cast<ConnessioneSqlite *>(connessione)->m_attesa;
    if (tentativo == 0)
        attesa.start();
    if (attesa.hasExpired(attesaMassimaMs) || !AttesaLunga::aspettaAncora())
        return false;
    // At random from 1 to just under 9 ms, so that workstations waiting together don't all try
    // again at once.
    QThread::usleep(QRandomGenerator::system()->bounded(1000u, 9000u));
    return true;
}

ConnessioneSqlite::~ConnessioneSqlite()
{
    // Accepts statements that are not yet finalized: the handle is then freed with the last of
    // them.
    sqlite3_close_v2(m_motore);
}

std::unique_ptr<Istruzione> ConnessioneSqlite::prepara(const QString &sql)
{
    return std::make_unique<IstruzioneSqlite>(m_motore, sql);
}

qint64 ConnessioneSqlite::ultimaChiave() const
{
    // Of the last insert on this connection, whichever statement made it: read it before anything
    // else inserts.
    return sqlite3_last_insert_rowid(motore());
}

void ConnessioneSqlite::inizia(int livello)
{
    // Whoever writes one transaction after another leaves the door open now and then, or nobody else would get in.
    if (livello == 0 && m_dallaConferma.isValid() && !m_dallaConferma.hasExpired(5) && m_dallaPausa.hasExpired(50)) {
        // Reached within 5 ms of the last commit when the last pause is more than 50 ms old.
        // Commits 3 ms apart thus cost one pause in some 50 ms, not one each.
        QThread::msleep(2);
        m_dallaPausa.start();
    }
    // IMMEDIATE takes the write lock here, where waiting is harmless. A transaction that began by
    // reading could be refused at its first write, with work already done. BEGIN can't be nested,
    // hence the savepoints.
    eseguiSqlite(m_motore, livello == 0 ? "BEGIN IMMEDIATE" : "SAVEPOINT " + punto(livello));
}

void ConnessioneSqlite::conferma(int livello)
{
    // RELEASE only hands the changes to the level above; they become permanent with the outer
    // COMMIT.
    eseguiSqlite(m_motore, livello == 0 ? "COMMIT" : "RELEASE " + punto(livello));
    m_dallaConferma.start();
}

// ROLLBACK TO undoes the changes but leaves the savepoint open, so RELEASE has to follow it.
void ConnessioneSqlite::annulla(int livello) noexcept
{
    // The engine has already rolled back after some errors; then there is nothing left to undo.
    const QByteArray sql = livello == 0 ? "ROLLBACK" : "ROLLBACK TO " + punto(livello) + "; RELEASE " + punto(livello);
    sqlite3_exec(m_motore, sql.constData(), nullptr, nullptr, nullptr);
}

IstruzioneSqlite::IstruzioneSqlite(sqlite3 *motore, const QString &sql) : Istruzione(sql), m_motore(motore)
{
    // Must outlive the check below, because "resto" points into it.
    const QByteArray testo = sql.toUtf8();
    const char *resto = nullptr;
    const AttesaLunga attesa;
    if (sqlite3_prepare_v3(motore, testo.constData(), int(testo.size()) + 1, SQLITE_PREPARE_PERSISTENT, &m_istruzione,
                           &resto)
        != SQLITE_OK)
        segnalaErrore(motore, sql);
    // "SELECT 1;" and a line break pass, since only blanks remain. "SELECT 1; SELECT 2" is
    // refused: the engine prepares just the first and would silently ignore the rest.
    if (!QByteArray(resto).trimmed().isEmpty()) {
        sqlite3_finalize(m_istruzione);
        throw std::logic_error("More than one statement: " + sql.toStdString());
    }
}

IstruzioneSqlite::~IstruzioneSqlite()
{
    sqlite3_finalize(m_istruzione);
}

void IstruzioneSqlite::avvia(std::span<const QVariant> valori)
{
    // A parameter left unbound would count as Null without any error, so the numbers must agree
    // before anything is bound.
    const int previsti = sqlite3_bind_parameter_count(m_istruzione);
    if (std::ssize(valori) != previsti)
        throw ErroreDatabase(
            3061, u"Parametri: previsti %1, ricevuti %2. [%3]"_s.arg(previsti).arg(valori.size()).arg(sql().left(200)));
    // Places count from 1, hence the increment before use.
    int posto = 0;
    for (const QVariant &valore : valori) {
        if (lega(++posto, valore) != SQLITE_OK) // it would be written as Null
            segnalaErrore(m_motore, sql());
    }
    // Without this, a second run would end at once with no rows.
    m_finita = false;
}

int IstruzioneSqlite::lega(int posto, const QVariant &valore)
{
    switch (valore.typeId()) {
    case QMetaType::UnknownType:
    case QMetaType::Nullptr: return sqlite3_bind_null(m_istruzione, posto);
    case QMetaType::Int: return sqlite3_bind_int64(m_istruzione, posto, *static_cast<const int *>(valore.constData()));
    case QMetaType::Bool:
    case QMetaType::UInt:
    case QMetaType::Long:
    case QMetaType::LongLong:
    case QMetaType::ULong:
    case QMetaType::ULongLong:
    case QMetaType::Short:
    case QMetaType::UShort: return sqlite3_bind_int64(m_istruzione, posto, valore.toLongLong());
    case QMetaType::Float:
    case QMetaType::Double: return sqlite3_bind_double(m_istruzione, posto, valore.toDouble());
    case QMetaType::QByteArray: {
        // SQLITE_TRANSIENT makes the engine copy the bytes, as the caller's values may be gone
        // before the first step.
        const QByteArray &dati = *static_cast<const QByteArray *>(valore.constData());
        return sqlite3_bind_blob64(m_istruzione, posto, dati.constData(), sqlite3_uint64(dati.size()),
                                   SQLITE_TRANSIENT);
    }
    case QMetaType::QString: return legaTesto(posto, *static_cast<const QString *>(valore.constData()));
    default:
        // Amounts are stored as whole cents: 12.50 becomes 1250. This type's number isn't a
        // constant, so it can't be a case label.
        if (valore.typeId() == qMetaTypeId<Euro>())
            return sqlite3_bind_int64(m_istruzione, posto, static_cast<const Euro *>(valore.constData())->centesimi());
        return legaTesto(posto, valore.toString());
    }
}

int IstruzioneSqlite::legaTesto(int posto, const QString &testo)
{
    const QByteArray dati = testo.toUtf8();
    // Asks the QString itself: a null one is stored as Null, an empty one as an empty text.
    if (testo.isNull())
        return sqlite3_bind_null(m_istruzione, posto);
    return sqlite3_bind_text(m_istruzione, posto, dati.constData(), int(dati.size()), SQLITE_TRANSIENT);
}

bool IstruzioneSqlite::avanti()
{
    // Stepping again after the end would restart the statement, and a write would be done twice.
    if (m_finita)
        return false;
    const AttesaLunga attesa(m_istruzione);
    const int esito = sqlite3_step(m_istruzione);
    if (esito == SQLITE_ROW) {
        // When the tables have changed, the engine prepares the statement again during the step,
        // and a "SELECT *" may then have other columns. The remembered names are dropped before
        // the row is read.
        if (const int riprese = sqlite3_stmt_status(m_istruzione, SQLITE_STMTSTATUS_REPREPARE, 0);
            riprese != m_riprese) {
            m_riprese = riprese;
            dimenticaColonne();
        }
        return true;
    }
    // Set before the error is thrown, so that a further call returns false and doesn't run the
    // statement again.
    m_finita = true;
    if (esito != SQLITE_DONE)
        segnalaErrore(m_motore, sql());
    return false;
}

void IstruzioneSqlite::ferma()
{
    // Also lets go of the read lock that a statement left halfway through its rows still holds.
    // The bound values stay until avvia replaces them.
    sqlite3_reset(m_istruzione); // its result repeats the error that avanti() has thrown
}

int IstruzioneSqlite::cambiate() const
{
    // Counted per connection: another write before this call would replace the number.
    return sqlite3_changes(m_motore);
}

QVariant IstruzioneSqlite::valore(int colonna) const
{
    // Goes by the type of the value in this row, since SQLite may hold different types in one
    // column.
    switch (sqlite3_column_type(m_istruzione, colonna)) {
    case SQLITE_NULL: return {};
    case SQLITE_INTEGER: return qint64(sqlite3_column_int64(m_istruzione, colonna));
    case SQLITE_FLOAT: return sqlite3_column_double(m_istruzione, colonna);
    case SQLITE_BLOB:
        return QByteArray(static_cast<const char *>(sqlite3_column_blob(m_istruzione, colonna)),
                          sqlite3_column_bytes(m_istruzione, colonna));
    default: return leggiTesto(m_istruzione, colonna);
    }
}

QString IstruzioneSqlite::testo(int colonna) const
{
    // Texts skip the detour through a QVariant; a number is converted, and Null gives an empty
    // string.
    if (sqlite3_column_type(m_istruzione, colonna) != SQLITE_TEXT)
        return valore(colonna).toString();
    return leggiTesto(m_istruzione, colonna);
}

qint64 IstruzioneSqlite::intero(int colonna) const
{
    // The same shortcut for whole numbers: the text "12" gives 12, and Null gives 0.
    if (sqlite3_column_type(m_istruzione, colonna) != SQLITE_INTEGER)
        return valore(colonna).toLongLong();
    return sqlite3_column_int64(m_istruzione, colonna);
}

QStringList IstruzioneSqlite::nomi() const
{
    QStringList nomi;
    for (int i = 0; i < sqlite3_column_count(m_istruzione); ++i)
        nomi << QString::fromUtf8(sqlite3_column_name(m_istruzione, i));
    return nomi;
}
