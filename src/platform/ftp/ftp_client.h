#pragma once

struct AccessoFtp
{
    QString ServerFTP; // a name, or an address "ftp://name"
    QString Username;
    QString Password;
    int Porta = 0; // 0 or less: the protocol's usual one
};

// A passive FTP client that keeps its connection. Every call blocks; after one that failed, UltimoErrore says why.
// Remote paths have slashes, and those that don't begin with one start at the folder last entered.
class cFtpDotNet
{
public:
    cFtpDotNet();
    ~cFtpDotNet();

    // The server's certificate is checked against the system's authorities, or those that SSL_CERT_FILE names.
    bool flTls = false; // explicit; the connection never goes on in clear
    bool flSsl = false; // implicit
    std::chrono::seconds attesa{30}; // of a silent server
    QString UltimoErrore; // no success clears it
    QString RemoteDir; // as CheckDir was given it

    // An open connection to the same host is kept, whatever the user and the port.
    bool InitFtp(const AccessoFtp &accesso);
    bool Connected() const;
    void Disconnect();

    // These need an open connection.
    bool DownloadFile(const QString &LocalFilePath, const QString &RemoteFilePath); // all of it, or nothing
    bool DeleteFile(const QString &RemoteFile);
    enum class Esito { Eliminato, Inviato, Invariato, Fallito };
    // Brings the remote file in line with the local one, which may be missing. Only their sizes are compared.
    Esito SincronizzaRemoto(const QString &LocalFilePath, const QString &RemotePath, const QString &RemoteFile);

    // These connect first.
    bool UploadFile(const AccessoFtp &accesso, const QString &LocalFile, const QString &RemoteFile);
    bool RenameFile(const AccessoFtp &accesso, const QString &RemoteFile, const QString &RemoteFileRenamed);
    bool CheckDir(const AccessoFtp &accesso, const QString &Directory);
    bool MkDir(const AccessoFtp &accesso, const QString &Directory);
    bool CheckAndChangeDir(const AccessoFtp &accesso, const QString &Directory); // makes it when it is missing
    // The names in the current folder that match; without any, the list stays as it is.
    bool FindFiles(const AccessoFtp &accesso, const QString &ListPattern, QStringList &ListFiles);

private:
    bool tenta(const std::function<void()> &operazione, const QString &premessa = {});
    bool attiva(const QString &operazione);

    std::unique_ptr<class ConnessioneFtp> m_connessione;
    QString m_server;
};
