/*
 * Runs Dovecot in the foreground as an IMAP server whose mailbox is a maildir. The constructor
 * writes the configuration and points OpenSSL at the server's certificate; accesso() and account()
 * describe the same login in two forms. consegna() goes round the protocol and puts messages
 * straight into the maildir, and letti() counts the read ones by their file names.
 */
#include "support/imap_server.h"

#include "platform/values/files.h"

ServerImap::ServerImap(Posta::Cifratura cifratura) : m_cifratura(cifratura)
{
    const bool implicita = cifratura == Posta::Cifratura::Implicita;
    const auto [certificato, chiave] = m_server.certificato();
    // Port 0 switches a listener off. With implicit TLS imaps gets the real port and imap 0,
    // otherwise the reverse.
    const QString regole = uR"(
base_dir = %1/run
state_dir = %1/state
log_path = /dev/stderr
protocols = imap
listen = 127.0.0.1
ssl = required
ssl_cert = <%2
ssl_key = <%3
default_login_user = %4
default_internal_user = %4
default_internal_group = %5
first_valid_uid = 1
auth_failure_delay = 0
mail_location = maildir:%1/posta
passdb {
  driver = static
  args = password=segreta nodelay=y
}
userdb {
  driver = static
  args = uid=%4 gid=%5 home=%1
}
service anvil {
  chroot =
}
service imap-login {
  chroot =
  inet_listener imap {
    port = %7
  }
  inet_listener imaps {
    port = %6
  }
}
)"_s.arg(m_server.percorso(), certificato, chiave, m_server.utente(), m_server.gruppo(),
         QString::number(implicita ? m_server.porta() : 0), QString::number(implicita ? 0 : m_server.porta()));
    m_server.avvia(u"dovecot"_s, {u"-F"_s, u"-c"_s, m_server.scrivi(u"dovecot.conf"_s, regole)});
    qputenv("SSL_CERT_FILE", QFile::encodeName(certificato));
}

Posta::Server ServerImap::accesso() const
{
    return {u"localhost"_s, m_server.porta(), u"segreteria"_s, u"segreta"_s, m_cifratura};
}

Protocollo::AccountImap ServerImap::account() const
{
    const Posta::Server server = accesso();
    return {u"Segreteria"_s, {}, server.host, server.porta, true, server.utente, server.password};
}

void ServerImap::consegna(const QByteArray &eml, const QDateTime &ricevuto, const QString &cartella)
{
    // In a maildir a folder is a subdirectory with a leading dot: "Archivio" becomes
    // posta/.Archivio.
    const QString base = cartella.isEmpty() ? u"posta"_s : u"posta/."_s + cartella;
    for (const QString &parte : {u"posta"_s, base, base + u"/cur"_s, base + u"/new"_s, base + u"/tmp"_s}) {
        creaCartella(m_server.percorso(parte));
        QFile::setPermissions(m_server.percorso(parte), QFile::Permissions(0x7777)); // the server is somebody else
    }
    QFile file(m_server.percorso(u"%1/new/%2.prova"_s.arg(base).arg(1000 + ++m_consegnati)));
    scriviFile(file.fileName(), eml);
    file.open(QIODevice::Append);
    // Dovecot takes the date of receipt from the file's modification time, so it is set after the
    // content is written.
    file.setFileTime(ricevuto, QFile::FileModificationTime);
}

int ServerImap::letti() const
{
    // The flags follow ":2," in the name, and S means seen.
    return int(QDir(m_server.percorso(u"posta/cur"_s)).entryList({u"*:2,*S*"_s}).size());
}
