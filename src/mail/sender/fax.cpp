/*
 * Sends documents by fax through an external program, whose name and server come from the
 * settings. The caller fills the public fields and calls Spedisci, which runs the program once for
 * each document; Pulisci empties the fields for the next fax.
 */
#include "mail/sender/fax.h"

#include "core/setting_names.h"
#include "platform/process/program.h"

#include <QTcpSocket>

namespace Spedizione {

clsMsFax::clsMsFax(const Sessione &sessione)
    : NomeServer(sessione.impostazioni(Impostazioni::FaxServer)),
      m_programma(sessione.impostazioni(Impostazioni::FaxComando))
{
}

void clsMsFax::Pulisci()
{
    // Server and program stay, as they belong to the settings and not to one fax.
    allegati.clear();
    Soggetto = Destinatario = NumeroFax = Nota = QString();
    Copertina = false;
}

bool clsMsFax::Installato() const
{
    return !Programma::cerca(m_programma).isEmpty();
}

void clsMsFax::Spedisci() const
{
    // The cover goes with the first document alone: three documents make three runs, and only the
    // first has one.
    for (qsizetype i = 0; i < allegati.size(); ++i)
        Programma{m_programma, argomenti(allegati[i], Copertina && i == 0)}.leggi();
}

bool clsMsFax::EsisteServer(const QString &nome) const
{
    if (!Installato())
        return false;
    constexpr int portaUsuale = 4559;
    // The leading "//" makes QUrl read the text as host and port: "ufficio:5000" gives port 5000,
    // "ufficio" alone the usual one.
    const QUrl server(u"//"_s + (nome.isEmpty() ? NomeServer : nome));
    QTcpSocket presa;
    presa.connectToHost(server.host().isEmpty() ? u"localhost"_s : server.host(), quint16(server.port(portaUsuale)));
    // Blocks the caller for up to five seconds when nobody answers.
    return presa.waitForConnected(5'000);
}

QStringList clsMsFax::argomenti(const QString &documento, bool conCopertina) const
{
    QStringList argomenti{u"-i"_s, u"VekMailFax"_s, u"-r"_s, Soggetto.simplified()};
    if (!NomeServer.isEmpty())
        argomenti << u"-h"_s << NomeServer;
    // The note travels on the cover, so without a cover it is not sent.
    if (conCopertina)
        argomenti << u"-C"_s << u"generico"_s << u"-c"_s << Nota;
    else
        argomenti << u"-n"_s;
    // "@" parts the name from the number; an absolute path is never taken for an option.
    return argomenti << u"-d"_s << Destinatario.simplified().remove(u'@') + u'@' + NumeroFax.simplified().remove(u'@')
                     << QFileInfo(documento).absoluteFilePath();
}

} // namespace Spedizione
