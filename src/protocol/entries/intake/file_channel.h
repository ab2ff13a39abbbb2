#pragma once

#include <QLocalServer>

namespace Protocollo {

// Where another program of this user hands the entry window the path of a file. A message is the number 1 in four
// bytes, the lowest first, then the path and a NUL. Only the window that was opened last listens.
class CanaleFile
{
public:
    explicit CanaleFile(const std::function<void(const QString &)> &ricevi);
    static QString indirizzo();

private:
    QLocalServer m_server;
};

} // namespace Protocollo
