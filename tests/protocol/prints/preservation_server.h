/*
 * Stands up an HTTPS service so that tests can send preservation packages and look at what
 * arrived. Once the Python process runs, both sides talk through a folder: risponde() leaves a
 * word there that picks the answer to the next package, and the handler leaves three files that
 * ricevuto(), documento() and indici() read back. Those files are written before the reply goes
 * out, so they are complete once the client has it. A package turned away with 401 or 422 doesn't
 * touch them, so they may still describe an earlier one.
 */
#pragma once

#include "platform/values/files.h"
#include "support/test_server.h"

// A preservation service on loopback, for the user "ordine" with the password "segreta". It unpacks each package,
// checks the file against the manifest's hash, and writes down what it got.
class ServerConservazione
{
public:
    static inline const QString pacchetto = u"PdV-0123456789-ABCDEFGHIJ"_s;

    ServerConservazione()
    {
        const auto [certificato, chiave] = m_server.certificato();
        // OpenSSL takes its trusted authorities from this variable, so clients in this process can
        // accept the server's certificate. It holds for the whole process, not just for this
        // object.
        qputenv("SSL_CERT_FILE", QFile::encodeName(certificato));
        risponde(u"ok"_s);
        // The arguments must keep the order in which the script unpacks sys.argv.
        m_server.avvia(u"/usr/bin/python3"_s,
                       {m_server.scrivi(u"server.py"_s, programma), QString::number(m_server.porta()), certificato,
                        chiave, m_server.percorso(), pacchetto});
    }

    QString indirizzo() const { return u"https://127.0.0.1:%1/sdc"_s.arg(m_server.porta()); }
    // "ok", "presente", "corto", "spento", "vuoto" or "chiude"
    void risponde(const QString &come) const { m_server.scrivi(u"come"_s, come); }
    // The request, the manifest's identifier and the zip's names.
    QString ricevuto() const { return QString::fromUtf8(leggiFile(m_server.percorso(u"ricevuto"_s))); }
    // Of the same package: the file, and what the manifest files it under.
    QByteArray documento() const { return leggiFile(m_server.percorso(u"documento"_s)); }
    QString indici() const { return QString::fromUtf8(leggiFile(m_server.percorso(u"indici"_s))); }

private:
    // Sorting puts the manifest last as long as its name sorts after "Files/". A word with no
    // entry in answers, such as "chiude", gets no reply: the handler just returns and the
    // connection closes, though the package has been recorded by then. "corto" is a 409 like
    // "presente", but names X1 instead of the package.
    static inline const QString programma = uR"py(
import base64, hashlib, http.server, io, json, pathlib, ssl, sys, zipfile
from xml.etree import ElementTree

port, certificate, key, folder, package = sys.argv[1:]
folder = pathlib.Path(folder)
held = "Documento gi\u00e0 presente. Id pacchetto: %s. Id documento: 7"
answers = {"ok": (200, {"id": package}), "presente": (409, {"errore": held % package}),
           "corto": (409, {"errore": held % "X1"}), "spento": (503, {"errore": "manutenzione"}), "vuoto": (200, {})}

class Handler(http.server.BaseHTTPRequestHandler):
    def answer(self, status, body):
        self.send_response(status)
        self.send_header("Content-Length", len(json.dumps(body)))
        self.end_headers()
        self.wfile.write(json.dumps(body).encode())

    def do_GET(self):
        self.answer(200, {"id": self.path})

    def do_POST(self):
        archive = zipfile.ZipFile(io.BytesIO(self.rfile.read(int(self.headers["Content-Length"]))))
        if self.headers["Authorization"] != "Basic " + base64.b64encode(b"ordine:segreta").decode():
            return self.answer(401, {"errore": "accesso negato"})
        names = sorted(archive.namelist())
        manifest = ElementTree.fromstring(archive.read(names[-1]))
        content = archive.read("Files/" + manifest.findtext(".//PathFile"))
        if hashlib.sha256(content).hexdigest().upper() != manifest.findtext(".//Hash/Value"):
            return self.answer(422, {"errore": "impronta errata"})
        (folder / "ricevuto").write_text(" ".join([self.path, manifest.findtext("SelfDescription/ID")] + names))
        (folder / "documento").write_bytes(content)
        (folder / "indici").write_text(";".join(value.text or "" for value in manifest.iterfind(".//File//Index/Value")))
        if answer := answers.get((folder / "come").read_text()):
            self.answer(*answer)

tls = ssl.create_default_context(ssl.Purpose.CLIENT_AUTH)
tls.load_cert_chain(certificate, key)
server = http.server.HTTPServer(("127.0.0.1", int(port)), Handler)
server.socket = tls.wrap_socket(server.socket, server_side=True)
server.serve_forever()
)py"_s;

    ServerProva m_server;
};
