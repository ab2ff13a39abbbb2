/*
 * Puts a layer over SQLite's own file access that counts what is asked of databases in a "Db"
 * folder and can delay each request. Opening a file picks its table of methods; from then on a
 * call goes through the layer, which makes the trip if the file is on the network, and on to the
 * engine's method. The delay holds for all threads, the count for one. On top of this stands a
 * second process that keeps saving and reports its waits through its standard output.
 */
#include "network.h"

#include "platform/database/database.h"

#include <atomic>
#include <poll.h>
#include <sqlite3.h>
#include <thread>
#include <unistd.h>

namespace {

sqlite3_vfs *vero = nullptr;
// Atomic, because it can be set while other threads are reading it. At zero the trips are counted
// but cost no time.
std::atomic<std::chrono::microseconds> durata{};
thread_local qint64 fatte = 0;

void viaggia()
{
    ++fatte;
    if (const std::chrono::microseconds attesa = durata; attesa.count() > 0)
        std::this_thread::sleep_for(attesa);
}

bool inRete(const char *percorso)
{
    // SQLite gives no name to its temporary files, so null counts as local. A journal lies beside
    // its database and is counted with it.
    return percorso && std::string_view(percorso).find("/Db/") != std::string_view::npos;
}

// The engine's own file lies behind it in memory.
struct File
{
    // Must stay first: SQLite knows only this part, and di() turns its address into that of the
    // whole.
    sqlite3_file comune;
    bool inRete;

    // The engine's file begins right after this struct. On a 64-bit machine that is usually 16
    // bytes on, a pointer and a padded bool, and szOsFile is enlarged by the same size to make
    // room.
    static sqlite3_file *proprio(sqlite3_file *file) { return reinterpret_cast<sqlite3_file *>(di(file) + 1); }
    static File *di(sqlite3_file *file) { return reinterpret_cast<File *>(file); }
};

// One function for each method of the table, with the arguments deduced from the field it is
// assigned to. The trip comes before the work, so a call that fails is counted too.
template<auto metodo, class... A> int inoltra(sqlite3_file *file, A... argomenti)
{
    if (File::di(file)->inRete)
        viaggia();
    sqlite3_file *proprio = File::proprio(file);
    return (proprio->pMethods->*metodo)(proprio, argomenti...);
}

// Answered without looking at the file, but for the question whether it is still there.
int controlla(sqlite3_file *file, int domanda, void *risposta)
{
    sqlite3_file *proprio = File::proprio(file);
    return domanda == SQLITE_FCNTL_HAS_MOVED ? inoltra<&sqlite3_io_methods::xFileControl>(file, domanda, risposta)
                                             : proprio->pMethods->xFileControl(proprio, domanda, risposta);
}

// For properties of the device, which cost no trip.
template<auto metodo> int chiedi(sqlite3_file *file)
{
    sqlite3_file *proprio = File::proprio(file);
    return (proprio->pMethods->*metodo)(proprio);
}

// The first version: no shared memory, which a share doesn't have.
const sqlite3_io_methods metodi{.iVersion = 1,
                                .xClose = inoltra<&sqlite3_io_methods::xClose>,
                                .xRead = inoltra<&sqlite3_io_methods::xRead>,
                                .xWrite = inoltra<&sqlite3_io_methods::xWrite>,
                                .xTruncate = inoltra<&sqlite3_io_methods::xTruncate>,
                                .xSync = inoltra<&sqlite3_io_methods::xSync>,
                                .xFileSize = inoltra<&sqlite3_io_methods::xFileSize>,
                                .xLock = inoltra<&sqlite3_io_methods::xLock>,
                                .xUnlock = inoltra<&sqlite3_io_methods::xUnlock>,
                                .xCheckReservedLock = inoltra<&sqlite3_io_methods::xCheckReservedLock>,
                                .xFileControl = controlla,
                                .xSectorSize = chiedi<&sqlite3_io_methods::xSectorSize>,
                                .xDeviceCharacteristics = chiedi<&sqlite3_io_methods::xDeviceCharacteristics>};

// For the program's own files: a mail queue that a killed program has left can't be read without shared memory.
const sqlite3_io_methods metodiDiQui = [] {
    sqlite3_io_methods conMemoria = metodi;
    // Without the higher version SQLite would not look at the fields set below.
    conMemoria.iVersion = 2;
    conMemoria.xShmMap = inoltra<&sqlite3_io_methods::xShmMap>;
    conMemoria.xShmLock = inoltra<&sqlite3_io_methods::xShmLock>;
    conMemoria.xShmUnmap = inoltra<&sqlite3_io_methods::xShmUnmap>;
    // Written out because it returns nothing, while inoltra returns an int.
    conMemoria.xShmBarrier = [](sqlite3_file *file) {
        sqlite3_file *proprio = File::proprio(file);
        proprio->pMethods->xShmBarrier(proprio);
    };
    return conMemoria;
}();

int apri(sqlite3_vfs *, const char *percorso, sqlite3_file *file, int modo, int *avuto)
{
    File::di(file)->inRete = inRete(percorso);
    if (inRete(percorso))
        viaggia();
    sqlite3_file *proprio = File::proprio(file);
    // The engine gets its own vfs and its own part of the file, not this layer's.
    const int esito = vero->xOpen(vero, percorso, proprio, modo, avuto);
    const sqlite3_io_methods *suoi = inRete(percorso) ? &metodi : &metodiDiQui;
    // SQLite closes a file even after a failed opening if it has methods, so a null must be passed
    // on as null.
    file->pMethods = proprio->pMethods ? suoi : nullptr;
    return esito;
}

int elimina(sqlite3_vfs *, const char *percorso, int sulDisco)
{
    if (inRete(percorso))
        viaggia();
    return vero->xDelete(vero, percorso, sulDisco);
}

int esiste(sqlite3_vfs *, const char *percorso, int come, int *risposta)
{
    if (inRete(percorso))
        viaggia();
    return vero->xAccess(vero, percorso, come, risposta);
}

void salva(Database &db)
{
    // Sets the note to itself: the contents stay the same, yet it is a real write with its locks,
    // after which other connections must read again. The row has to exist, or nothing is written.
    db.esegui(u"UPDATE VekGenerali SET note = note WHERE Nome = 'AppName'"_s);
}

} // namespace

// To be called once: a second call would find this layer as the default and make it forward to
// itself without end.
void Rete::intercetta()
{
    vero = sqlite3_vfs_find(nullptr);
    // Static, since SQLite keeps the pointer. What is not replaced below stays the engine's and is
    // not counted.
    static sqlite3_vfs nostro = *vero;
    nostro.zName = "rete";
    nostro.szOsFile += int(sizeof(File));
    nostro.xOpen = apri;
    nostro.xDelete = elimina;
    nostro.xAccess = esiste;
    sqlite3_vfs_register(&nostro, true);
}

qint64 Rete::operazioni()
{
    return fatte;
}

void Rete::rallenta(std::chrono::microseconds viaggio)
{
    durata = viaggio;
}

void Rete::salvaUnCollega(const QString &registro)
{
    Database db(registro);
    salva(db);
}

Rete::Collega::Collega(const QString &registro)
{
    // Errors pass through to this program's own, so that the output holds nothing but the waits.
    m_programma.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    m_programma.start(QCoreApplication::applicationFilePath(), {comeCollega, registro});
    if (!m_programma.waitForReadyRead()) // its first save
        throw Errore(u"Il collega non lavora."_s);
}

std::chrono::duration<double> Rete::Collega::attesaMassima()
{
    // The end of its input is the sign for lavora to stop after the save in hand.
    m_programma.closeWriteChannel();
    m_programma.waitForFinished();
    if (m_programma.exitCode() != 0)
        return std::chrono::duration<double>(HUGE_VAL);
    double massima = 0;
    // The piece after the last line break is empty and reads as 0, which leaves the maximum alone.
    for (const QByteArray &attesa : m_programma.readAllStandardOutput().split('\n'))
        massima = std::max(massima, attesa.toDouble());
    return std::chrono::duration<double>(massima);
}

void Rete::Collega::lavora(const QString &registro)
{
    // The delay has to be set again here, as this is another process.
    rallenta(viaggio);
    Database db(registro);
    pollfd finito{.fd = STDIN_FILENO, .events = POLLIN, .revents = 0};
    // Goes on while poll runs out its 100 ms with nothing on the input; a closed input ends the
    // loop. Each line is a wait in seconds, 250 ms as 0.25, flushed at once because the other side
    // waits for the first.
    do {
        QElapsedTimer orologio;
        orologio.start();
        salva(db);
        QTextStream(stdout) << double(orologio.elapsed()) / 1000 << Qt::endl;
    } while (::poll(&finito, 1, 100) == 0);
}
