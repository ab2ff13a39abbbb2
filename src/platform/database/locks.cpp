#include "platform/database/locks.h"

#include "platform/database/file_owner.h"
#include "platform/database/lock_file.h"
#include "platform/database/presence.h"
#include "platform/database/reading.h"
#include "platform/database/sqlite_statement.h"

#include <QDeadlineTimer>

#include <csignal>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

// So often a program shows that it is alive; after such a silence its locks are free again.
constexpr std::chrono::seconds battito(5);
constexpr qint64 silenzioMassimoMs = 20000;

constexpr std::chrono::seconds pazienza(3); // with a file that is not what it was
const QList<int> mancato{3024, 3043, 3051}; // a file that was moved, does not answer, cannot be opened

const QString suo = u" WHERE tabella = ? AND chiave = ? AND programma = ?"_s;

const QString riaprire =
    u"un altro utente ha aperto gli stessi dati. Chiudere la finestra e riaprirla prima di modificarli"_s;
const QString riavviare = u"il database è passato per la manutenzione. Chiudere il programma e riavviarlo"_s;

// The same only for programs that see one another's process numbers: one machine, one start of it, one container.
const QString &sistema()
{
    static const QString questo =
        QString::fromLatin1(QSysInfo::bootUniqueId()) + QFile::symLinkTarget(u"/proc/self/ns/pid"_s);
    return questo;
}

bool vivo(const Record &altro, qint64 adesso)
{
    if (adesso - altro.lungo(u"visto") > silenzioMassimoMs)
        return false;
    return altro.testo(u"sistema") != sistema() || kill(altro.intero(u"processo"), 0) == 0 || errno == EPERM;
}

[[noreturn]] void rifiuta(const Record &altro)
{
    const QString utente = altro.testo(u"utente");
    const QString macchina = altro.testo(u"macchina");
    if (altro.testo(u"tabella") == Blocchi::programmi)
        throw DatabaseAperto(utente, macchina);
    if (altro.testo(u"chiave").isEmpty())
        throw TabellaInUso(utente, macchina);
    throw RecordInUso(utente, macchina);
}

// The locks that stand in the way of this one.
Condizione rivali(const Blocchi::Nome &nome)
{
    if (nome.first != Blocchi::programmi)
        return {u"tabella = ? AND chiave = ?"_s, {nome.first, nome.second}};
    return {nome.second.isEmpty() ? u"tabella = ?"_s : u"tabella = ? AND chiave = ''"_s, {nome.first}};
}

// A file that is made anew gets another number.
int generazione(Database &file)
{
    return file.valore(u"PRAGMA user_version"_s).toInt();
}

// Its name leads to another file by now, or to none: what we wrote there nobody would see.
bool sostituito(const Database &file)
{
    int sostituito = 0;
    sqlite3_file_control(file.maniglia(), "main", SQLITE_FCNTL_HAS_MOVED, &sostituito);
    return sostituito != 0;
}

} // namespace

qint64 adessoSulServer(const QString &accanto)
{
    QTemporaryFile file(accanto + u".XXXXXX"_s);
    if (!file.open())
        throw ErroreDatabase(3051, u"Impossibile scrivere accanto a '%1': %2"_s.arg(accanto, file.errorString()));
    return file.fileTime(QFileDevice::FileModificationTime).toMSecsSinceEpoch();
}

Blocchi::Blocchi(const QString &registro)
    : m_registro(registro),
      m_percorso((QFileInfo::exists(registro) ? QFileInfo(registro).canonicalFilePath() : registro) + u".blocchi"_s),
      m_cuore([this](std::stop_token fine) { batti(std::move(fine)); })
{
}

qint64 Blocchi::oraDelServer()
{
    const qint64 server = adessoSulServer(m_percorso);
    m_scarto = server - QDateTime::currentMSecsSinceEpoch();
    return server;
}

// The file holds nothing that the running programs don't know: when it is damaged or gone it is made anew, and each
// enters its locks there again.
void Blocchi::conIlFile(const std::function<bool(Database &)> &azione)
{
    bool rovinato = false;
    for (const QDeadlineTimer scadenza(pazienza);; std::this_thread::sleep_for(std::chrono::milliseconds(5))) {
        try {
            if (std::exchange(rovinato, false))
                ConnessioneSqlite::azzera(m_percorso);
            if (m_file && sostituito(*m_file))
                m_file.reset();
            if (!m_file) {
                m_file = std::make_unique<Database>(m_percorso, Database::CreaSeManca);
                m_file->eseguiTutti(u"PRAGMA synchronous = FULL"_s); // no power cut takes back what matters here
            }
            while (!azione(*m_file))
                rientra(*m_file);
            return;
        } catch (const DatabaseDanneggiato &) {
            if (scadenza.hasExpired())
                throw;
            rovinato = true;
        } catch (const ErroreDatabase &errore) {
            // Somebody may have deleted it meanwhile, even while it was being opened.
            if (scadenza.hasExpired() || (!mancato.contains(errore.numero()) && !(m_file && sostituito(*m_file))))
                throw;
        }
        m_file.reset();
    }
}

void Blocchi::leggi(const Azione &azione)
{
    conIlFile([&](Database &file) {
        const Lettura insieme(file);
        const bool nostro = m_generazione != 0 && generazione(file) == m_generazione;
        if (nostro)
            azione(file);
        return nostro;
    });
}

void Blocchi::scrivi(const Azione &azione)
{
    conIlFile([&](Database &file) {
        Transazione transazione(file);
        if (m_generazione == 0 || generazione(file) != m_generazione)
            return false;
        azione(file);
        transazione.conferma();
        return true;
    });
}

void Blocchi::rientra(Database &file)
{
    stessiPermessi(m_percorso, m_registro, 0600); // who may write the register must be able to lock
    Transazione transazione(file);
    if (generazione(file) == 0) {
        file.eseguiTutti(
            u"CREATE TABLE IF NOT EXISTS blocchi (tabella TEXT, chiave TEXT, utente TEXT, macchina TEXT, "
            "programma TEXT, sistema TEXT, processo INTEGER, visto INTEGER, PRIMARY KEY (tabella, chiave)) "
            "WITHOUT ROWID;"
            "PRAGMA user_version = %1"_s.arg(QRandomGenerator::system()->bounded(1, INT_MAX)));
    }
    for (const auto &[nome, preso] : m_presi) {
        const Condizione dove = rivali(nome);
        if (!file.esiste(u"SELECT 1 FROM blocchi WHERE "_s + dove.testo, dove.valori))
            iscrivi(file, nome, preso.chi, oraDelServer());
    }
    const int attuale = generazione(file);
    transazione.conferma();
    m_generazione = attuale;
}

void Blocchi::iscrivi(Database &file, const Nome &nome, const Postazione &chi, qint64 adesso) const
{
    file.esegui(u"INSERT INTO blocchi VALUES (?, ?, ?, ?, ?, ?, ?, ?)"_s, nome.first, nome.second, chi.utente,
                chi.macchina, m_io, sistema(), QCoreApplication::applicationPid(), adesso);
}

void Blocchi::prendi(const Nome &nome, const Postazione &io)
{
    const std::scoped_lock chiusa(m_chiusa);
    if (const auto preso = m_presi.find(nome); preso != m_presi.end()) {
        ++preso->second.volte;
        return;
    }
    scrivi([&](Database &file) {
        const qint64 adesso = oraDelServer();
        const Condizione dove = rivali(nome);
        for (const Record &altro : file.tutte(u"SELECT * FROM blocchi WHERE "_s + dove.testo, dove.valori)) {
            // One of our own was not taken off when the line was down.
            if (altro.testo(u"programma") != m_io && vivo(altro, adesso))
                rifiuta(altro);
        }
        file.esegui(u"DELETE FROM blocchi WHERE "_s + dove.testo, dove.valori);
        iscrivi(file, nome, io, adesso);
    });
    m_presi.emplace(nome, Preso{io});
}

void Blocchi::lascia(const Nome &nome)
{
    const std::scoped_lock chiusa(m_chiusa);
    const auto preso = m_presi.find(nome);
    if (--preso->second.volte > 0)
        return;
    m_presi.erase(preso);
    try {
        scrivi([&](Database &file) { file.esegui(u"DELETE FROM blocchi"_s + suo, nome.first, nome.second, m_io); });
    } catch (const ErroreDatabase &errore) {
        qWarning("Blocco non tolto: %s", errore.what()); // it no longer beats, so it ends by itself
    }
}

void Blocchi::verifica()
{
    const std::scoped_lock chiusa(m_chiusa);
    if (m_presi.empty())
        return;
    leggi([this](Database &file) {
        for (const auto &[nome, preso] : m_presi) {
            if (file.esiste(u"SELECT 1 FROM blocchi"_s + suo, nome.first, nome.second, m_io))
                continue;
            throw ErroreDatabase(3197, u"Questa postazione è rimasta scollegata e nel frattempo "_s
                                           + (nome.first == programmi ? riavviare : riaprire));
        }
    });
}

void Blocchi::batti(std::stop_token fine)
{
    std::unique_lock chiusa(m_chiusa);
    while (!m_sveglia.wait_for(chiusa, fine, battito, [&fine] { return fine.stop_requested(); })) {
        if (m_presi.empty())
            continue;
        try {
            scrivi([this](Database &file) {
                const qint64 adesso = oraDelServer();
                for (const auto &[nome, preso] : m_presi)
                    file.esegui(u"UPDATE blocchi SET visto = ?"_s + suo, adesso, nome.first, nome.second, m_io);
            });
        } catch (const ErroreDatabase &errore) {
            qWarning("Il file dei blocchi non risponde: %s", errore.what()); // the next beat tries again
        }
    }
}

BloccoRecord::BloccoRecord(Database &db, const QString &tabella, const QVariant &chiave)
    : m_blocchi(db.blocchi()), m_nome(tabella.toLower(), chiave.toString())
{
    m_blocchi->prendi(m_nome, db.postazione());
}

BloccoRecord::~BloccoRecord()
{
    m_blocchi->lascia(m_nome);
}
