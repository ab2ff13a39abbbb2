/*
 * Starts an SMTP server written in Python with aiosmtpd and reads back what it was sent. The
 * script saves each message in a numbered file, with the accepted recipients on the first line and
 * the mail as it came after it. ricevuti() goes through those files in the same order, so the two
 * sides share nothing but the folder and the numbering from 0. account() describes the server as a
 * row of settings that matches the chosen encryption.
 */
#include "support/mail_server.h"

// A refused recipient is not added to the envelope and so is missing from the saved line. A
// message for muto.example is saved before the connection is cut, so ricevuti() reports it
// although the client got no reply.
static const QString programma = uR"py(
import asyncio, itertools, ssl, sys
from aiosmtpd.smtp import SMTP, AuthResult

port, mode, certificate, key, folder = sys.argv[1:]
tls = ssl.create_default_context(ssl.Purpose.CLIENT_AUTH)
tls.load_cert_chain(certificate, key)
numbers = itertools.count()
refusals = {"rifiutato.example": "550 5.1.2 dominio non valido", "occupato.example": "451 4.3.0 try later",
            "pieno.example": "452 4.2.2 The email account is over quota", "altrove.example": "550 relay not permitted",
            "xn--rifiutto-4ya.example": "550 5.1.2 dominio ignoto"}

class Handler:
    async def handle_RCPT(self, server, session, envelope, address, options):
        if refusal := refusals.get(address.partition("@")[2]):
            return refusal
        envelope.rcpt_tos.append(address)
        return "250 OK"

    async def handle_DATA(self, server, session, envelope):
        with open(f"{folder}/{next(numbers)}.eml", "wb") as file:
            file.write(" ".join(envelope.rcpt_tos).encode() + b"\n" + envelope.original_content)
        if any(address.endswith("@muto.example") for address in envelope.rcpt_tos):
            server.transport.abort()
        return "250 OK"

def login(server, session, envelope, mechanism, data):
    return AuthResult(success=(data.login, data.password) == (b"ordine", b"segreta"), handled=False)

def session():
    starttls = mode == "1"
    return SMTP(Handler(), hostname="localhost", authenticator=login, auth_required=True, auth_require_tls=starttls,
                tls_context=tls if starttls else None, require_starttls=starttls)

async def main():
    loop = asyncio.get_running_loop()
    server = await loop.create_server(session, "127.0.0.1", int(port), ssl=tls if mode == "2" else None)
    await server.serve_forever()

asyncio.run(main())
)py"_s;

ServerSmtp::ServerSmtp(Cifratura cifratura) : m_cifratura(cifratura)
{
    // Needed for InChiaro too, because the script loads the certificate before it looks at the
    // mode.
    const auto [certificato, chiave] = m_server.certificato();
    qputenv("SSL_CERT_FILE", QFile::encodeName(certificato));
    m_server.avvia(u"/usr/bin/python3"_s, {m_server.scrivi(u"server.py"_s, programma), QString::number(porta()),
                                           QString::number(cifratura), certificato, chiave, m_server.percorso()});
}

QVariantMap ServerSmtp::account() const
{
    // SmtpSSL and SmtpTLS are never both true, and with InChiaro both are false.
    return {{u"Account"_s, u"Ordine di prova"_s},
            {u"AccountEmail"_s, u"ordine@esempio.it"_s},
            {u"flPec"_s, m_cifratura == Implicita},
            {u"SmtpHost"_s, u"127.0.0.1"_s},
            {u"SmtpPort"_s, porta()},
            {u"SmtpUsername"_s, u"ordine"_s},
            {u"SmtpPassword"_s, u"segreta"_s},
            {u"SmtpSSL"_s, m_cifratura == Implicita},
            {u"SmtpTLS"_s, m_cifratura == StartTls},
            {u"MaxDest"_s, 50}};
}

QList<ServerSmtp::Ricevuto> ServerSmtp::ricevuti()
{
    QList<Ricevuto> nuovi;
    // m_letti moves on only after a file has been read. With 0.eml and 1.eml there, the call stops
    // at the missing 2.eml and the next one begins from it.
    for (;; ++m_letti) {
        QFile file(m_server.percorso(u"%1.eml"_s.arg(m_letti)));
        if (!file.open(QIODevice::ReadOnly))
            return nuovi;
        // Takes the script's own line away, so that readAll() gives the mail alone.
        const QStringList destinatari = QString::fromUtf8(file.readLine()).trimmed().split(u' ');
        nuovi << Ricevuto{destinatari, file.readAll()};
    }
}
