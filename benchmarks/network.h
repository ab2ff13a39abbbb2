#pragma once

#include <QProcess>

// The office's folder on the network, where each thing that the engine asks of a file is a round trip. A local disk
// hides that, so the operations on the databases in a folder "Db" are counted, and can be made slow.
namespace Rete {

void intercetta(); // before the first connection
qint64 operazioni(); // of this thread, from the start; connections that it opens elsewhere are not counted
void rallenta(std::chrono::microseconds viaggio); // each of them from now on, in every thread

// Another workstation saves once: what this one has read it must read again.
void salvaUnCollega(const QString &registro);

// Another workstation, a program of its own, that saves several times a second on the slow network.
class Collega
{
public:
    explicit Collega(const QString &registro);
    // Ends it, and tells how long it has waited for one save at most: for ever when it was refused one.
    std::chrono::duration<double> attesaMassima();

    // What that program does; returns when this one has finished with it.
    static void lavora(const QString &registro);

private:
    QProcess m_programma;
};

constexpr std::chrono::microseconds viaggio{500};
inline const QString comeCollega = u"--collega"_s;

} // namespace Rete
