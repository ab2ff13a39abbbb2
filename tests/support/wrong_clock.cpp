/*
 * Defines the C library's clock functions anew, adding to the wall clock an offset that can change
 * while the program runs.
 */
#include "support/wrong_clock.h"

#include <atomic>
#include <sys/syscall.h>
#include <sys/time.h>
#include <unistd.h>

static std::atomic<time_t> scartoOrologio = 0;

void spostaOrologio(std::chrono::seconds scarto)
{
    scartoOrologio = scarto.count();
}

// The libraries find these before those of the system.
extern "C" {

int clock_gettime(clockid_t quale, timespec *ora) noexcept
{
    const int esito = int(::syscall(SYS_clock_gettime, quale, ora));
    // Other clocks, such as the monotonic one, stay right, so measured intervals don't jump.
    if (quale == CLOCK_REALTIME)
        ora->tv_sec += scartoOrologio;
    return esito;
}

int gettimeofday(timeval *ora, void *) noexcept
{
    timespec esatta;
    const int esito = clock_gettime(CLOCK_REALTIME, &esatta);
    *ora = {esatta.tv_sec, esatta.tv_nsec / 1000};
    return esito;
}

} // extern "C"
