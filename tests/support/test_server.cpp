/*
 * Runs a real server as a child process in a process group of its own, with its files and log in a
 * temporary folder. The constructor only configures the process; scrivi and certificato then put
 * files in place, prepara may run setup programs to their end, and avvia starts the server and
 * waits for its port. Both go through lancia and the same QProcess, so one program runs at a time.
 * ferma ends the whole group, and a failed program is reported by an exception that carries the
 * log.
 */
#include "support/test_server.h"

#include "platform/process/program.h"

#include <QDeadlineTimer>
#include <QDirIterator>
#include <QTcpServer>
#include <QTcpSocket>

#include <csignal>
#include <grp.h>
#include <pwd.h>
#include <sys/prctl.h>
#include <unistd.h>

namespace {

constexpr int pazienza = 60000; // milliseconds; the machine may be busy building
const QString nomeDiario = u"diario.log"_s;

// A single attempt of at most one second; the socket's destructor drops the connection again.
bool risponde(quint16 porta)
{
    QTcpSocket presa;
    presa.connectToHost(QHostAddress::LocalHost, porta);
    return presa.waitForConnected(1000);
}

// Servers are installed outside an ordinary user's path.
QString percorsoDi(const QString &programma)
{
    // The plain name comes first; for "dovecot" the second try is /usr/sbin/dovecot.
    for (const QString &nome : {programma, u"/usr/sbin/"_s + programma}) {
        if (const QString trovato = Programma::cerca(nome); !trovato.isEmpty())
            return trovato;
    }
    throw ProgrammaMancante(programma);
}

// lchown changes a symbolic link itself and not its target. The filter leaves out ".." but not
// ".", so the folder itself changes hands too.
void cedi(const QString &cartella, uid_t utente, gid_t gruppo)
{
    for (QDirIterator voci(cartella, QDir::AllEntries | QDir::Hidden | QDir::NoDotDot, QDirIterator::Subdirectories);
         voci.hasNext();) {
        if (::lchown(QFile::encodeName(voci.next()).constData(), utente, gruppo) != 0)
            throw Errore(u"Impossibile cedere al server "_s + voci.filePath());
    }
}

} // namespace

// The account changes only when the tests run as root and the caller asks for it; otherwise the
// server keeps theirs.
ServerProva::ServerProva(Diritti diritti) : m_utente(::geteuid()), m_gruppo(::getegid())
{
    if (diritti == SenzaPrivilegi && m_utente == 0) {
        const passwd *nessuno = ::getpwnam("nobody");
        m_utente = nessuno->pw_uid;
        m_gruppo = nessuno->pw_gid;
    }
    m_processo.setWorkingDirectory(m_cartella.path());
    m_processo.setProcessChannelMode(QProcess::MergedChannels);
    // A program that reads its input meets the end of file at once instead of waiting for somebody
    // to type.
    m_processo.setStandardInputFile(QProcess::nullDevice());
    // Appending keeps the output of the setup programs in the same log as that of the server.
    m_processo.setStandardOutputFile(percorso(nomeDiario), QIODevice::Append);
    // This runs in the child between fork and exec. The new group bears the child's process id,
    // which is what ferma relies on.
    m_processo.setChildProcessModifier([utente = m_utente, gruppo = m_gruppo] {
        ::setpgid(0, 0);
        // Groups go before the user: once the process has stopped being root it may no longer
        // change them. A failure ends the child before the program starts.
        if (utente != ::geteuid() && (::setgroups(0, nullptr) != 0 || ::setgid(gruppo) != 0 || ::setuid(utente) != 0))
            ::_exit(126);
        ::prctl(PR_SET_PDEATHSIG, SIGTERM); // last: a change of user would clear it
    });
}

quint16 ServerProva::portaLibera()
{
    // Below the ports that the system hands to clients: none of them can take it before the server is up.
    for (;;) {
        QTcpServer prova;
        // Draws from 10000 to 31999. A port in use leads to another draw, while any other error
        // would come back each time and is thrown. The probe closes on return, which frees the
        // port for the server.
        if (prova.listen(QHostAddress::LocalHost, quint16(QRandomGenerator::system()->bounded(10000, 32000))))
            return prova.serverPort();
        if (prova.serverError() != QAbstractSocket::AddressInUseError)
            throw Errore(u"Nessuna porta libera: "_s + prova.errorString());
    }
}

QString ServerProva::utente() const
{
    return QString::fromLocal8Bit(::getpwuid(m_utente)->pw_name);
}

QString ServerProva::gruppo() const
{
    return QString::fromLocal8Bit(::getgrgid(m_gruppo)->gr_name);
}

QString ServerProva::scrivi(const QString &nome, const QString &contenuto) const
{
    QFile file(percorso(nome));
    // Makes the file's folder, so the name may contain subfolders.
    QFileInfo(file).dir().mkpath(u"."_s);
    if (!file.open(QIODevice::WriteOnly) || file.write(contenuto.toUtf8()) < 0)
        throw Errore(u"Impossibile scrivere "_s + file.fileName());
    return file.fileName();
}

ServerProva::Certificato ServerProva::certificato() const
{
    const Certificato file{percorso(u"certificato.pem"_s), percorso(u"chiave.pem"_s)};
    // Later calls find the file and return the same pair, so server and client can each ask for
    // it.
    if (!QFileInfo::exists(file.certificato)) {
        const QString richiesta = u"req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 2 "
                                  "-subj /CN=localhost -addext subjectAltName=DNS:localhost,IP:127.0.0.1"_s;
        // The paths are added after the split, since a blank in one of them would tear it apart.
        Programma{u"openssl"_s, richiesta.split(u' ') << u"-out"_s << file.certificato << u"-keyout"_s << file.chiave}
            .leggi();
    }
    return file;
}

void ServerProva::lancia(const QString &programma, const QStringList &argomenti)
{
    // Repeated before each start, because files written since the last one belong to the account
    // of the tests.
    if (m_utente != ::geteuid())
        cedi(m_cartella.path(), m_utente, m_gruppo);
    m_processo.start(percorsoDi(programma), argomenti);
    if (!m_processo.waitForStarted())
        segnala(u"non si avvia"_s);
}

void ServerProva::prepara(const QString &programma, const QStringList &argomenti)
{
    lancia(programma, argomenti);
    if (!m_processo.waitForFinished(pazienza) || m_processo.exitStatus() != QProcess::NormalExit
        || m_processo.exitCode() != 0)
        segnala(u"non è riuscito"_s);
}

void ServerProva::avvia(const QString &programma, const QStringList &argomenti)
{
    lancia(programma, argomenti);
    // Each round tries the port, then waits up to 20 ms for the process to end: that is both the
    // pause between attempts and the check for a server that has died.
    for (const QDeadlineTimer scadenza(pazienza); !risponde(m_porta);) {
        if (m_processo.waitForFinished(20))
            segnala(u"è terminato subito"_s);
        if (scadenza.hasExpired())
            segnala(u"non risponde sulla porta %1"_s.arg(m_porta));
    }
}

void ServerProva::ferma()
{
    // With no process the id would be 0, and the signals below would reach the test program's own
    // group.
    if (m_processo.state() == QProcess::NotRunning)
        return;
    // A negative number addresses a group: process 4321 is signalled as -4321, together with its
    // descendants in that group.
    const pid_t gruppo = -pid_t(m_processo.processId());
    ::kill(gruppo, SIGTERM);
    // Two seconds to finish in good order before the group is killed.
    m_processo.waitForFinished(2000);
    ::kill(gruppo, SIGKILL); // what it has left behind as well
    m_processo.waitForFinished();
}

QString ServerProva::diario() const
{
    QFile file(percorso(nomeDiario));
    return file.open(QIODevice::ReadOnly) ? QString::fromLocal8Bit(file.readAll()) : QString();
}

void ServerProva::segnala(const QString &accaduto) const
{
    throw Errore(u"%1 %2:\n%3"_s.arg(m_processo.program(), accaduto, diario()));
}
