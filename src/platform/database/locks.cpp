#include "platform/database/locks.h"

#include "platform/database/lock_file.h"

#include <csignal>

namespace {

// So often a program shows that it is alive; after such a silence its locks are free again.
constexpr std::chrono::seconds battito(5);
constexpr qint64 silenzioMassimoMs = 20000;

const QString suo = u" WHERE tabella = ? AND chiave = ? AND programma = ?"_s;

// The clocks of the workstations differ; the file server's is the same for all. It dates a file that is made there.
qint64 adessoSulServer(const QString &percorso)
{
    QTemporaryFile file(percorso + u".XXXXXX"_s);
    if (!file.open())
        throw ErroreDatabase(3051, u"Impossibile scrivere accanto a '%1': %2"_s.arg(percorso, file.errorString()));
    return file.fileTime(QFileDevice::FileModificationTime).toMSecsSinceEpoch();
}

// The same only for programs that see one another's process numbers: one machine, one start of it, one container.
QString sistema()
{
    return QString::fromLatin1(QSysInfo::bootUniqueId()) + QFile::symLinkTarget(u"/proc/self/ns/pid"_s);
}

bool vivo(const Record &altro, qint64 adesso)
{
    if (adesso - altro.lungo(u"visto") > silenzioMassimoMs)
        return false;
    return altro.testo(u"sistema") != sistema() || kill(altro.intero(u"processo"), 0) == 0 || errno == EPERM;
}

} // namespace

Blocchi::Blocchi(const QString &registro) : m_file(registro + u".blocchi"_s, Database::CreaSeManca)
{
    m_file.esegui(u"CREATE TABLE IF NOT EXISTS blocchi (tabella TEXT, chiave TEXT, utente TEXT, macchina TEXT, "
                  "programma TEXT, sistema TEXT, processo INTEGER, visto INTEGER, PRIMARY KEY (tabella, chiave))"_s);
    m_cuore = std::jthread([this](std::stop_token fine) { batti(std::move(fine)); });
}

void Blocchi::prendi(const Nome &nome, const Postazione &io)
{
    const std::scoped_lock chiusa(m_chiusa);
    if (const auto preso = m_presi.find(nome); preso != m_presi.end()) {
        ++preso->second;
        return;
    }
    Transazione transazione(m_file);
    const qint64 adesso = adessoSulServer(m_file.percorso());
    const auto altro =
        m_file.primaRiga(u"SELECT * FROM blocchi WHERE tabella = ? AND chiave = ?"_s, nome.first, nome.second);
    if (altro && vivo(*altro, adesso)) {
        if (nome.second.isEmpty())
            throw TabellaInUso(altro->testo(u"utente"), altro->testo(u"macchina"));
        throw RecordInUso(altro->testo(u"utente"), altro->testo(u"macchina"));
    }
    m_file.esegui(u"INSERT OR REPLACE INTO blocchi VALUES (?, ?, ?, ?, ?, ?, ?, ?)"_s, nome.first, nome.second,
                  io.utente, io.macchina, m_io, sistema(), QCoreApplication::applicationPid(), adesso);
    transazione.conferma();
    m_presi.emplace(nome, 1);
}

void Blocchi::lascia(const Nome &nome)
{
    const std::scoped_lock chiusa(m_chiusa);
    const auto preso = m_presi.find(nome);
    if (--preso->second > 0)
        return;
    m_presi.erase(preso);
    try {
        m_file.esegui(u"DELETE FROM blocchi"_s + suo, nome.first, nome.second, m_io);
    } catch (const ErroreDatabase &errore) {
        qWarning("Blocco non tolto: %s", errore.what()); // it no longer beats, so it ends by itself
    }
}

void Blocchi::verifica()
{
    const std::scoped_lock chiusa(m_chiusa);
    for (const auto &[nome, volte] : m_presi) {
        if (!m_file.esiste(u"SELECT 1 FROM blocchi"_s + suo, nome.first, nome.second, m_io))
            throw ErroreDatabase(3197,
                                 u"Questa postazione è rimasta scollegata e nel frattempo un altro utente ha aperto "
                                 "gli stessi dati. Chiudere la finestra e riaprirla prima di modificarli."_s);
    }
}

void Blocchi::batti(std::stop_token fine)
{
    std::unique_lock chiusa(m_chiusa);
    while (!m_sveglia.wait_for(chiusa, fine, battito, [&fine] { return fine.stop_requested(); })) {
        const auto presi = m_presi;
        if (presi.empty())
            continue;
        chiusa.unlock();
        try {
            Database file(m_file.percorso()); // a connection belongs to one thread
            const qint64 adesso = adessoSulServer(file.percorso());
            for (const auto &[nome, volte] : presi)
                file.esegui(u"UPDATE blocchi SET visto = ?"_s + suo, adesso, nome.first, nome.second, m_io);
        } catch (const ErroreDatabase &errore) {
            qWarning("Il file dei blocchi non risponde: %s", errore.what()); // the next beat tries again
        }
        chiusa.lock();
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
