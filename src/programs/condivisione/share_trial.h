#pragma once

// Whether a folder on the network can hold a register: two workstations raise one counter in it, in turns and under the
// engine's lock. Where one of them is shown what it read a while ago, it writes that back, and steps of the other are
// lost.
struct ProvaCondivisione
{
    static constexpr int passi = 300; // of each

    int persi = 0; // of the passi of both
    bool danneggiato = false; // the counter could not even be read or written all the time
};

// Returns when both have finished; throws when the other does not begin in time.
ProvaCondivisione provaCondivisione(const QString &cartella, std::chrono::seconds pazienza = std::chrono::minutes(3));
