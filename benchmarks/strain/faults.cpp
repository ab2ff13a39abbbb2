/*
 * Stands in for unlink, write and pwrite64 of the C library, to make them fail at random or to
 * kill the process. The genuine work goes through syscall, since a call by name would come back
 * here. Nothing is played until giocaGuasti or muoriSalvando is called, and every played error
 * sets incontrato, which guastoIncontrato reads and clears in one step.
 */
#include "faults.h"

#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstring>
#include <random>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace {

std::atomic<bool> giocano = false;
std::atomic<bool> incontrato = false;
std::atomic<int> scrittureSenzaSpazio = 0;
std::atomic<int> scrittureDaVivere = 0; // 0 for any number

bool unaVoltaSu(unsigned quante)
{
    // One generator for each thread needs no lock, and its random seed gives each process other
    // faults.
    thread_local std::minstd_rand caso{std::random_device{}()};
    return giocano && caso() % quante == 0;
}

ssize_t errore(int quale)
{
    incontrato = true;
    errno = quale;
    return -1;
}

void forseMuori(int file)
{
    // Counts only writes to the register: from 3, two are let through and the third kills the
    // process before it is written.
    if (scrittureDaVivere > 0 && QFile::symLinkTarget(u"/proc/self/fd/%1"_s.arg(file)).endsWith(u"/Kestrova.mdb")
        && --scrittureDaVivere == 0)
        ::kill(::getpid(), SIGKILL);
}

// The diary that this program writes is none of the share's.
bool pieno(int file)
{
    struct stat dati;
    if (!giocano || file <= STDERR_FILENO || ::fstat(file, &dati) != 0 || !S_ISREG(dati.st_mode))
        return false;
    if (scrittureSenzaSpazio > 0)
        return --scrittureSenzaSpazio >= 0;
    // This write still succeeds; the next ten fail.
    if (unaVoltaSu(1000))
        scrittureSenzaSpazio = 10;
    return false;
}

} // namespace

void Sforzo::giocaGuasti()
{
    giocano = true;
}

void Sforzo::muoriSalvando()
{
    scrittureDaVivere = 3;
}

bool Sforzo::guastoIncontrato()
{
    return incontrato.exchange(false);
}

extern "C" {

int unlink(const char *nome) noexcept
{
    const bool giornale = std::strstr(nome, "-journal") != nullptr;
    if (giornale && unaVoltaSu(40)) // refused
        return int(errore(EIO));
    const int esito = int(::syscall(SYS_unlink, nome));
    return giornale && unaVoltaSu(20) ? int(errore(EIO)) : esito; // done, but nobody hears of it
}

ssize_t write(int file, const void *dati, size_t quanti)
{
    return pieno(file) ? errore(ENOSPC) : ::syscall(SYS_write, file, dati, quanti);
}

ssize_t pwrite64(int file, const void *dati, size_t quanti, off64_t dove)
{
    forseMuori(file);
    return pieno(file) ? errore(ENOSPC) : ::syscall(SYS_pwrite64, file, dati, quanti, dove);
}

} // extern "C"
