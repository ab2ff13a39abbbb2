#pragma once

// Whether a folder on the network can hold a register. Two workstations raise one counter in it, in turns and under the
// engine's lock: where one of them is shown what it read a while ago, it writes that back, and steps of the other are
// lost. And each must soon see a file that it has looked for in vain: one that misses the journal of a killed program
// takes the register for damaged, and damages it by saving.
struct ProvaCondivisione
{
    static constexpr int passi = 300; // of each
    static constexpr std::chrono::seconds ritardoMassimo{2}; // Windows shares may remember for one

    int persi = 0; // of the passi of both
    bool tardiva = false; // one of them didn't see the other's new file
    bool danneggiato = false; // the counter could not even be read or written all the time
};

// Returns when both have finished; throws when the other does not begin in time.
ProvaCondivisione provaCondivisione(const QString &cartella, std::chrono::seconds pazienza = std::chrono::minutes(3));
