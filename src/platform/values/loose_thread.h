#pragma once

#include <atomic>
#include <thread>

// Threads that nobody can stop or wait for, such as one that waits for a silent server.
namespace ThreadLiberi {

inline std::atomic<int> alLavoro; // and drivers with threads of their own

// The thread may be detached. Its work must own all that it touches.
template<class Lavoro> std::thread avvia(Lavoro lavoro)
{
    ++alLavoro;
    return std::thread([lavoro = std::optional(std::move(lavoro))]() mutable {
        (*lavoro)();
        lavoro.reset();
        --alLavoro;
    });
}

// The last word of a program, while its QApplication still lives. If such a thread is left the program ends here:
// unloading drivers and libraries under its feet would crash it.
inline int concludi(int esito)
{
    if (alLavoro > 0) {
        std::fflush(nullptr);
        std::_Exit(esito);
    }
    return esito;
}

} // namespace ThreadLiberi
