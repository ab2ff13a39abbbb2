/*
 * Starts an FTP server written in Python with pyftpdlib, which speaks in clear, with explicit TLS
 * or with implicit TLS. The constructor saves the script and hands it port, encryption,
 * certificate, key and root folder; the encryption travels as the number of the enum, so the
 * script's "0", "1" and "2" follow the order of Cifratura. The script adds one byte to a file at
 * each login, and accessi() reads the count from its size. ospita() points a session's settings at
 * the server.
 */
#include "support/ftp_server.h"

#include "core/setting_names.h"
#include "platform/values/files.h"

// weary belongs to the class and not to the connection, so attesa.jpg meets the timeout once in
// the server's life and a client that connects again gets an answer.
static const QString programma = uR"py(
import logging, sys
from pyftpdlib import authorizers, handlers, servers

port, tls, certificate, key, folder = sys.argv[1:]

class Data(handlers.TLS_DTPHandler):
    def readable(self):  # libcurl shakes hands before it says what the channel is for, and this server would hang up
        return self._ssl_accepting or (self.receive or self._initialized) and super().readable()

class Handler(handlers.TLS_FTPHandler if tls != "0" else handlers.FTPHandler):
    dtp_handler = Data if tls != "0" else handlers.DTPHandler
    certfile, keyfile = certificate, key
    tls_control_required = tls_data_required = True
    auth_failed_timeout = 0.01
    weary = True
    authorizer = authorizers.DummyAuthorizer()

    def handle(self):
        if tls == "2":
            self.secure_connection(self.ssl_context)
        else:
            super().handle()

    def handle_ssl_established(self):
        if tls == "2":  # the greeting waits for the handshake
            super().handle()

    def on_login(self, user):
        with open(folder + ".accessi", "a") as file:
            file.write("x")

    def ftp_RETR(self, file):
        if not file.endswith("rotta.jpg"):
            return super().ftp_RETR(file)
        self.push_dtp_data(b"half", cmd="RETR")

    def ftp_SIZE(self, file):
        if not (Handler.weary and file.endswith("attesa.jpg")):
            return super().ftp_SIZE(file)
        Handler.weary = False
        self.handle_timeout()

Handler.authorizer.add_user("ordine", "segreta", folder, perm="elradfmw")
logging.basicConfig(level=logging.ERROR)
servers.FTPServer(("127.0.0.1", int(port)), Handler).serve_forever()
)py"_s;

ServerFtp::ServerFtp(Cifratura cifratura)
{
    // Stays empty without TLS, but both paths are passed all the same, since the script unpacks
    // exactly five arguments.
    ServerProva::Certificato chiavi;
    if (cifratura != Nessuna) {
        chiavi = m_server.certificato();
        qputenv("SSL_CERT_FILE", QFile::encodeName(chiavi.certificato));
    }
    // Must come before the start, because add_user() refuses a home folder that does not exist.
    creaCartella(percorso({}));
    m_server.avvia(u"/usr/bin/python3"_s,
                   {m_server.scrivi(u"server.py"_s, programma), QString::number(porta()), QString::number(cifratura),
                    chiavi.certificato, chiavi.chiave, percorso({})});
}

int ServerFtp::accessi() const
{
    // Before the first login there is no such file, and QFileInfo then gives size 0.
    return int(QFileInfo(percorso(u".accessi"_s)).size());
}

void ServerFtp::ospita(const Sessione &sessione) const
{
    creaCartella(percorso(u"/UploadTemp"_s));
    creaCartella(percorso(u"/Foto/"_s + sessione.collegio.codiceCliente));
    sessione.impostazioni.imposta(Impostazioni::SorvaneFtpHost, u"127.0.0.1"_s);
    sessione.impostazioni.imposta(Impostazioni::SorvaneFtpPorta, porta());
    sessione.impostazioni.imposta(Impostazioni::SorvaneFtpUtente, u"ordine"_s);
    sessione.impostazioni.imposta(Impostazioni::SorvaneFtpPassword, u"segreta"_s);
}
