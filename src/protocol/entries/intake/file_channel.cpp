/*
 * Listens on a local socket and passes on the path that a connection sends. Bytes are peeked until
 * a NUL ends the message or the limit is reached; then the connection is dropped, and a
 * well-formed path reaches ricevi from the event loop.
 */
#include "protocol/entries/intake/file_channel.h"

#include "platform/values/ansi.h"

#include <QLocalSocket>

namespace Protocollo {

QString CanaleFile::indirizzo()
{
    const QDir sessione(QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation));
    sessione.mkpath(u"Tessavorne"_s);
    return sessione.filePath(u"Tessavorne/Protocollo.sock"_s);
}

CanaleFile::CanaleFile(const std::function<void(const QString &)> &ricevi)
{
    static constexpr QByteArrayView identificativo("\1\0\0\0", 4);
    static constexpr int massimo = 8192;
    QObject::connect(&m_server, &QLocalServer::newConnection, &m_server, [this, ricevi] {
        QLocalSocket *mittente = m_server.nextPendingConnection();
        mittente->setReadBufferSize(massimo);
        QObject::connect(mittente, &QLocalSocket::disconnected, mittente, &QObject::deleteLater);
        QObject::connect(mittente, &QLocalSocket::readyRead, mittente, [this, mittente, ricevi] {
            const QByteArray messaggio = mittente->peek(massimo);
            // The search skips the header, which holds NULs itself. With /a as the path, the NUL
            // is found at 6 and bytes 4 and 5 are the path.
            const qsizetype fine = messaggio.indexOf('\0', identificativo.size());
            // Nothing was consumed, so the next readyRead sees the message from its start.
            if (fine < 0 && messaggio.size() < massimo)
                return;
            mittente->abort();
            if (fine < 0 || !messaggio.startsWith(identificativo))
                return;
            // Not from here: the window may ask, and the socket is gone before the user has answered.
            const QString percorso = daUtf8OAnsi(messaggio.first(fine).sliced(identificativo.size()));
            QTimer::singleShot(0, &m_server, [ricevi, percorso] { ricevi(percorso); });
        });
    });
    m_server.setSocketOptions(QLocalServer::UserAccessOption);
    // On Unix a socket file left by a crashed process would make listen fail.
    QLocalServer::removeServer(indirizzo());
    if (!m_server.listen(indirizzo())) // the window serves without it
        qWarning().noquote() << "protocollo:" << m_server.errorString();
}

} // namespace Protocollo
