#include "platform/database/joined_files.h"

#include <QDeadlineTimer>
#include <QThread>

#include <sqlite3.h>

#include <cstring>
#include <fcntl.h>
#include <unistd.h>

namespace {

using Posto = sqlite3_int64;

constexpr Posto letturaMassima = 1024 * 1024;
constexpr size_t pezziMassimi = 64;
constexpr int richiesteSparse = 8; // more than these take as long as the whole stretch around them in one go
constexpr Posto scritturaMassima = 0x1ffff; // the engine cuts off what is longer
constexpr int minimoPagina = 512; // what is shorter is no page, but a look at the file's head
constexpr size_t postoDelSegno = 68; // in that head, four bytes that the engine leaves to the program
constexpr std::chrono::seconds pazienza(5); // with a share that doesn't say what it has done

sqlite3_vfs *vero = nullptr;

// What has been read together.
struct Pezzo
{
    Posto inizio = 0;
    QByteArray dati;
    int uso = 0;

    Posto fine() const { return inizio + dati.size(); }
    bool contiene(Posto da, int quanti) const { return da >= inizio && da + quanti <= fine(); }
    bool tocca(Posto da, int quanti) const { return da < fine() && da + quanti > inizio; }
};

// Where pages are read one after the other.
struct Corrente
{
    Posto prossima = -1;
    Posto insieme = 0; // twice as much each time
    int uso = 0;
};

// What is known of a database for as long as its lock keeps others from writing into it.
struct Blocco
{
    Posto lunghezza = 0; // once the engine has asked for it
    std::vector<Pezzo> pezzi;
    std::array<Corrente, 4> correnti; // a query walks through several tables at a time
    std::array<Posto, 64> fini{}; // where the last pages ended that followed no other
    std::unordered_map<Posto, int> richieste; // for each stretch of the file
    int letture = 0;
};

using Testa = std::array<char, 100>;

struct Giornale
{
    const char *nome = nullptr;
    struct File *database = nullptr;
};

// The engine's own file lies behind it in memory.
struct File
{
    sqlite3_file comune{};
    QByteArray nome{}; // of the database, also for its journal
    bool principale = false; // a database
    Giornale giornale{}; // or the journal of one
    std::optional<Testa> scritta{}; // under the present lock
    bool condiviso = false; // through shared memory: then its lock says nothing
    std::optional<Blocco> bloccato{};
    // One of its writes has failed after the engine took it for done. Till it is closed or its lock is released the
    // file refuses everything, as one whose cable was pulled: the engine then trusts nothing that it remembers of it,
    // and puts it right from the journal. A rollback that read a journal with a gap would keep half a transaction.
    int guasto = SQLITE_OK;

    sqlite3_file *proprio() { return reinterpret_cast<sqlite3_file *>(this + 1); }
    static File &di(sqlite3_file *file) { return *reinterpret_cast<File *>(file); }
};
static_assert(sizeof(File) % 8 == 0 && alignof(File) <= 8); // as the engine keeps its own

thread_local QByteArray inDifetto;
thread_local QByteArray letto;

int annota(const QByteArray &nome, int esito)
{
    const int genere = esito & 0xFF;
    if (esito != SQLITE_IOERR_SHORT_READ
        && (genere == SQLITE_IOERR || genere == SQLITE_FULL || genere == SQLITE_CANTOPEN))
        inDifetto = nome;
    return esito;
}

template<auto metodo, class... A> int inoltra(File &file, A... argomenti)
{
    return annota(file.nome, (file.proprio()->pMethods->*metodo)(file.proprio(), argomenti...));
}

// What this thread has written last. A connection belongs to one thread, and all that somebody could see of it, or that
// a crash could part from this, comes after it.
struct Scrittura
{
    File *file = nullptr;
    Posto inizio = 0;
    QByteArray dati;

    int compi()
    {
        File *suo = std::exchange(file, nullptr);
        if (!suo)
            return SQLITE_OK;
        suo->guasto = inoltra<&sqlite3_io_methods::xWrite>(*suo, dati.constData(), int(dati.size()), inizio);
        return suo->guasto;
    }
};
thread_local Scrittura inSospeso;

thread_local Giornale chiuso; // the last one of this thread: it is deleted next

// Each transaction writes the head once. A number of its own in it tells afterwards whose has landed.
void segna(File &file, char *testa)
{
    const quint32 segno = QRandomGenerator::system()->generate();
    std::memcpy(testa + postoDelSegno, &segno, sizeof segno);
    std::memcpy(file.scritta.emplace().data(), testa, sizeof(Testa));
}

// A transaction lands when its journal is deleted. That was refused, or only the answer got lost: then it counts if the
// journal is gone and the database has the head that we gave it. False where somebody has been in it since, or nothing
// can be seen.
bool eAndato(File &file, const char *giornale)
{
    for (const QDeadlineTimer scadenza(pazienza); !scadenza.hasExpired(); QThread::msleep(20)) {
        if (const int ancoraLi = ::open(giornale, O_RDONLY | O_CLOEXEC); ancoraLi >= 0) {
            ::close(ancoraLi);
            return false;
        }
        Testa testa;
        if (errno == ENOENT
            && inoltra<&sqlite3_io_methods::xRead>(file, testa.data(), int(testa.size()), 0) == SQLITE_OK)
            return !file.scritta || testa == *file.scritta;
    }
    return false;
}

template<auto metodo, class... A> int dopoLaScrittura(sqlite3_file *aperto, A... argomenti)
{
    const int esito = inSospeso.compi();
    File &file = File::di(aperto);
    if (file.guasto != SQLITE_OK)
        return file.guasto;
    return esito == SQLITE_OK ? inoltra<metodo>(file, argomenti...) : esito;
}

int scrivi(sqlite3_file *aperto, const void *dati, int quanti, Posto da)
{
    File &file = File::di(aperto);
    if (file.guasto != SQLITE_OK)
        return file.guasto;
    if (file.bloccato)
        std::erase_if(file.bloccato->pezzi, [&](const Pezzo &pezzo) { return pezzo.tocca(da, quanti); });
    if (inSospeso.file != &file || da != inSospeso.inizio + inSospeso.dati.size()
        || inSospeso.dati.size() + quanti > scritturaMassima) {
        if (const int esito = inSospeso.compi(); esito != SQLITE_OK)
            return esito;
        inSospeso.file = &file;
        inSospeso.inizio = da;
        inSospeso.dati.resize(0);
    }
    inSospeso.dati.append(static_cast<const char *>(dati), quanti);
    if (file.principale && da == 0 && quanti >= minimoPagina)
        segna(file, inSospeso.dati.data());
    return SQLITE_OK;
}

// Where to read from, and how much, when this page is wanted.
std::pair<Posto, Posto> daLeggere(Blocco &blocco, Posto da, int quanti)
{
    const Posto tratto = da / letturaMassima;
    if (++blocco.richieste[tratto] > richiesteSparse) {
        blocco.richieste.erase(tratto);
        return {tratto * letturaMassima, letturaMassima};
    }
    auto corrente = std::ranges::find(blocco.correnti, da, &Corrente::prossima);
    if (corrente == blocco.correnti.end() && std::ranges::find(blocco.fini, da) != blocco.fini.end()) {
        corrente = std::ranges::min_element(blocco.correnti, {}, &Corrente::uso);
        *corrente = {.insieme = 2 * Posto(quanti)};
    }
    if (corrente == blocco.correnti.end()) {
        blocco.fini[size_t(blocco.letture) % blocco.fini.size()] = da + quanti;
        return {da, quanti};
    }
    const Posto insieme = corrente->insieme;
    *corrente = {da + insieme, std::min(2 * insieme, letturaMassima), blocco.letture};
    return {da, insieme};
}

int leggi(sqlite3_file *aperto, void *dove, int quanti, Posto da)
{
    File &file = File::di(aperto);
    if (inSospeso.file == &file)
        inSospeso.compi();
    if (file.guasto != SQLITE_OK)
        return file.guasto;
    if (!file.giornale.nome)
        letto = file.nome;
    const auto direttamente = [&] { return inoltra<&sqlite3_io_methods::xRead>(file, dove, quanti, da); };
    if (!file.bloccato || file.condiviso || quanti < minimoPagina || quanti >= letturaMassima)
        return direttamente();

    Blocco &blocco = *file.bloccato;
    ++blocco.letture;
    auto pezzo = std::ranges::find_if(blocco.pezzi, [&](const Pezzo &p) { return p.contiene(da, quanti); });
    if (pezzo == blocco.pezzi.end()) {
        const auto [inizio, insieme] = daLeggere(blocco, da, quanti);
        const Posto presenti = std::min(insieme, blocco.lunghezza - inizio);
        if (presenti <= quanti || inizio + presenti < da + quanti)
            return direttamente();
        Pezzo nuovo{inizio, QByteArray(presenti, Qt::Uninitialized)};
        if (inoltra<&sqlite3_io_methods::xRead>(file, nuovo.dati.data(), int(presenti), inizio) != SQLITE_OK)
            return direttamente();
        pezzo = blocco.pezzi.size() < pezziMassimi ? blocco.pezzi.emplace(blocco.pezzi.end())
                                                   : std::ranges::min_element(blocco.pezzi, {}, &Pezzo::uso);
        *pezzo = std::move(nuovo);
    }
    pezzo->uso = blocco.letture;
    if (const auto sua = std::ranges::find(blocco.correnti, pezzo->fine(), &Corrente::prossima);
        sua != blocco.correnti.end())
        sua->uso = blocco.letture;
    std::memcpy(dove, pezzo->dati.constData() + (da - pezzo->inizio), size_t(quanti));
    return SQLITE_OK;
}

int misura(sqlite3_file *file, Posto *lunghezza)
{
    const int esito = dopoLaScrittura<&sqlite3_io_methods::xFileSize>(file, lunghezza);
    if (std::optional<Blocco> &blocco = File::di(file).bloccato; blocco && esito == SQLITE_OK)
        blocco->lunghezza = *lunghezza;
    return esito;
}

int blocca(sqlite3_file *file, int come)
{
    const int esito = dopoLaScrittura<&sqlite3_io_methods::xLock>(file, come);
    if (std::optional<Blocco> &blocco = File::di(file).bloccato; !blocco && esito == SQLITE_OK)
        blocco.emplace();
    return esito;
}

int sblocca(sqlite3_file *file, int come)
{
    const int scritto = inSospeso.compi();
    File &suo = File::di(file);
    if (come == SQLITE_LOCK_NONE) {
        suo.bloccato.reset();
        suo.scritta.reset();
        suo.guasto = SQLITE_OK;
    }
    const int esito = inoltra<&sqlite3_io_methods::xUnlock>(suo, come);
    if (scritto != SQLITE_OK || esito == SQLITE_OK || come == SQLITE_LOCK_NONE)
        return scritto == SQLITE_OK ? esito : scritto;
    // The transaction before it has landed, and must not pass for failed.
    suo.guasto = esito;
    return SQLITE_OK;
}

int tronca(sqlite3_file *file, Posto lunghezza)
{
    if (std::optional<Blocco> &blocco = File::di(file).bloccato)
        blocco.emplace();
    return dopoLaScrittura<&sqlite3_io_methods::xTruncate>(file, lunghezza);
}

int mappa(sqlite3_file *file, int parte, int quanti, int estendi, void volatile **dove)
{
    File::di(file).condiviso = true;
    return dopoLaScrittura<&sqlite3_io_methods::xShmMap>(file, parte, quanti, estendi, dove);
}

void separa(sqlite3_file *file)
{
    File &suo = File::di(file);
    suo.proprio()->pMethods->xShmBarrier(suo.proprio());
}

int chiudi(sqlite3_file *file)
{
    const int scritto = inSospeso.compi();
    const int esito = inoltra<&sqlite3_io_methods::xClose>(File::di(file));
    if (File &suo = File::di(file); suo.giornale.database || chiuso.database == &suo)
        chiuso = suo.giornale;
    File::di(file).~File();
    return scritto == SQLITE_OK ? esito : scritto;
}

template<auto metodo> int chiedi(sqlite3_file *file)
{
    sqlite3_file *proprio = File::di(file).proprio();
    return (proprio->pMethods->*metodo)(proprio);
}

const sqlite3_io_methods metodi{.iVersion = 2,
                                .xClose = chiudi,
                                .xRead = leggi,
                                .xWrite = scrivi,
                                .xTruncate = tronca,
                                .xSync = dopoLaScrittura<&sqlite3_io_methods::xSync>,
                                .xFileSize = misura,
                                .xLock = blocca,
                                .xUnlock = sblocca,
                                .xCheckReservedLock = dopoLaScrittura<&sqlite3_io_methods::xCheckReservedLock>,
                                .xFileControl = dopoLaScrittura<&sqlite3_io_methods::xFileControl>,
                                .xSectorSize = chiedi<&sqlite3_io_methods::xSectorSize>,
                                .xDeviceCharacteristics = chiedi<&sqlite3_io_methods::xDeviceCharacteristics>,
                                .xShmMap = mappa,
                                .xShmLock = dopoLaScrittura<&sqlite3_io_methods::xShmLock>,
                                .xShmBarrier = separa,
                                .xShmUnmap = dopoLaScrittura<&sqlite3_io_methods::xShmUnmap>};

int apri(sqlite3_vfs *, const char *nome, sqlite3_file *posto, int modo, int *avuto)
{
    if (const int esito = inSospeso.compi(); esito != SQLITE_OK) {
        posto->pMethods = nullptr;
        return esito;
    }
    File &file = *new (posto) File;
    if (nome && (modo & (SQLITE_OPEN_MAIN_DB | SQLITE_OPEN_MAIN_JOURNAL | SQLITE_OPEN_WAL)))
        file.nome = sqlite3_filename_database(nome);
    const int esito = annota(file.nome, vero->xOpen(vero, nome, file.proprio(), modo, avuto));
    file.principale = modo & SQLITE_OPEN_MAIN_DB;
    if (modo & SQLITE_OPEN_MAIN_JOURNAL)
        file.giornale = {nome, &File::di(sqlite3_database_file_object(nome))};
    if (file.proprio()->pMethods)
        file.comune.pMethods = &metodi;
    else
        file.~File();
    return esito;
}

int elimina(sqlite3_vfs *, const char *nome, int sulDisco)
{
    if (const int scritto = inSospeso.compi(); scritto != SQLITE_OK)
        return scritto;
    const Giornale giornale = std::exchange(chiuso, {});
    const int esito = vero->xDelete(vero, nome, sulDisco);
    if (esito == SQLITE_OK || giornale.nome != nome)
        return esito;
    return eAndato(*giornale.database, nome) ? SQLITE_OK : annota(giornale.database->nome, SQLITE_IOERR_DELETE);
}

} // namespace

const char *accessoUnito()
{
    static const sqlite3_vfs *const nostro = [] {
        vero = sqlite3_vfs_find(nullptr);
        static sqlite3_vfs unito = *vero;
        unito.zName = "unito";
        unito.szOsFile += int(sizeof(File));
        unito.xOpen = apri;
        unito.xDelete = elimina;
        sqlite3_vfs_register(&unito, false);
        return &unito;
    }();
    return nostro->zName;
}

QString ultimoGuasto()
{
    return QString::fromUtf8(std::exchange(inDifetto, {}));
}

QString ultimoLetto()
{
    return QString::fromUtf8(letto);
}
