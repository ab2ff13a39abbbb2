#include "platform/ftp/ftp_client.h"

#include "platform/ftp/connection.h"
#include "platform/values/files.h"

cFtpDotNet::cFtpDotNet() = default;
cFtpDotNet::~cFtpDotNet() = default;

bool cFtpDotNet::tenta(const std::function<void()> &operazione, const QString &premessa)
{
    try {
        operazione();
        return true;
    } catch (const Errore &errore) {
        UltimoErrore = premessa + QString::fromUtf8(errore.what());
        return false;
    }
}

bool cFtpDotNet::attiva(const QString &operazione)
{
    if (!Connected())
        UltimoErrore = operazione + u": la connessione FTP non è attiva!"_s;
    return Connected();
}

bool cFtpDotNet::InitFtp(const AccessoFtp &accesso)
{
    if (Connected() && m_server.compare(accesso.ServerFTP, Qt::CaseInsensitive) == 0)
        return true;
    Disconnect();
    m_server = accesso.ServerFTP;
    using enum ConnessioneFtp::Cifratura;
    const auto cifratura = flSsl ? Implicita : flTls ? Esplicita : Nessuna;
    return tenta([&] { m_connessione = std::make_unique<ConnessioneFtp>(accesso, cifratura, attesa); });
}

bool cFtpDotNet::Connected() const
{
    return m_connessione && !m_connessione->caduta();
}

void cFtpDotNet::Disconnect()
{
    m_connessione.reset();
    RemoteDir.clear();
}

bool cFtpDotNet::DownloadFile(const QString &LocalFilePath, const QString &RemoteFilePath)
{
    return attiva(u"DownloadFile"_s)
           && tenta([&] { scriviFile(LocalFilePath, m_connessione->ricevi(RemoteFilePath)); });
}

bool cFtpDotNet::DeleteFile(const QString &RemoteFile)
{
    return attiva(u"DeleteFile"_s) && tenta([&] { m_connessione->elimina(RemoteFile); });
}

cFtpDotNet::Esito cFtpDotNet::SincronizzaRemoto(const QString &LocalFilePath, const QString &RemotePath,
                                                const QString &RemoteFile)
{
    std::optional<qint64> remoto;
    const auto guarda = [&] {
        m_connessione->entra(RemotePath);
        remoto = m_connessione->dimensione(RemoteFile);
    };
    if (!attiva(u"UploadFile"_s) || !tenta(guarda, u"Errore nella cartella remota: "_s))
        return Esito::Fallito;

    const QFileInfo locale(LocalFilePath);
    if (locale.exists() ? remoto == locale.size() : !remoto)
        return Esito::Invariato;
    if (locale.exists()) {
        const auto invia = [&] { m_connessione->invia(leggiFile(LocalFilePath), RemoteFile); };
        return tenta(invia, u"Errore in invio file: "_s) ? Esito::Inviato : Esito::Fallito;
    }
    const auto elimina = [&] { m_connessione->elimina(RemoteFile); };
    return tenta(elimina, u"Errore in cancellazione del file: "_s) ? Esito::Eliminato : Esito::Fallito;
}

bool cFtpDotNet::UploadFile(const AccessoFtp &accesso, const QString &LocalFile, const QString &RemoteFile)
{
    return InitFtp(accesso) && tenta([&] { m_connessione->invia(leggiFile(LocalFile), RemoteFile); });
}

bool cFtpDotNet::RenameFile(const AccessoFtp &accesso, const QString &RemoteFile, const QString &RemoteFileRenamed)
{
    return InitFtp(accesso) && tenta([&] { m_connessione->rinomina(RemoteFile, RemoteFileRenamed); });
}

bool cFtpDotNet::CheckDir(const AccessoFtp &accesso, const QString &Directory)
{
    return InitFtp(accesso) && tenta([&] {
               m_connessione->entra(Directory);
               RemoteDir = Directory;
           });
}

bool cFtpDotNet::MkDir(const AccessoFtp &accesso, const QString &Directory)
{
    return InitFtp(accesso) && tenta([&] { m_connessione->creaCartella(Directory); });
}

bool cFtpDotNet::CheckAndChangeDir(const AccessoFtp &accesso, const QString &Directory)
{
    QStringList nomi;
    return FindFiles(accesso, u"*"_s, nomi) && (nomi.contains(Directory) || MkDir(accesso, Directory))
           && CheckDir(accesso, Directory);
}

bool cFtpDotNet::FindFiles(const AccessoFtp &accesso, const QString &ListPattern, QStringList &ListFiles)
{
    const auto cerca = [&] {
        const QStringList trovati = m_connessione->elenca().filter(QRegularExpression::fromWildcard(ListPattern));
        if (!trovati.isEmpty())
            ListFiles = trovati;
    };
    return InitFtp(accesso) && tenta(cerca);
}
