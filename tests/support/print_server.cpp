/*
 * Starts a cupsd of its own on a local port, points this process at it and adds the wanted queues,
 * which accept jobs without printing them. Each job therefore stays in the spool folder, where
 * lavori finds its file by the job's number. The destructor takes the server setting back.
 */
#include "support/print_server.h"

#include "platform/process/program.h"
#include "platform/values/files.h"

#include <QLibrary>
#include <QPrinter>
#include <QPrinterInfo>

namespace {

// A printer that takes PDF, on A4, on labels of 100 x 40 mm, or on any smaller paper.
const QString descrizione = uR"(*PPD-Adobe: "4.3"
*FormatVersion: "4.3"
*LanguageVersion: English
*LanguageEncoding: ISOLatin1
*ModelName: "Prova"
*NickName: "Prova"
*ColorDevice: True
*cupsFilter2: "application/pdf application/pdf 0 -"
*OpenUI *PageSize: PickOne
*DefaultPageSize: A4
*PageSize A4: ""
*PageSize Rotolo: ""
*CloseUI: *PageSize
*ImageableArea A4: "0 0 595 842"
*PaperDimension A4: "595 842"
*ImageableArea Rotolo: "0 0 283 113"
*PaperDimension Rotolo: "283 113"
*MaxMediaWidth: "612"
*MaxMediaHeight: "1008"
*HWMargins: 0 0 0 0
*CustomPageSize True: ""
*ParamCustomPageSize Width: 1 points 36 612
*ParamCustomPageSize Height: 2 points 36 1008
)"_s;

// The library reads the environment only once.
void rivolgitiA(const QByteArray &server)
{
    server.isEmpty() ? qunsetenv("CUPS_SERVER") : qputenv("CUPS_SERVER", server);
    // Resolved at run time, so the tests need no link to CUPS; without the library just the
    // environment changes. A null name makes CUPS return to its default server.
    if (const auto imposta = reinterpret_cast<void (*)(const char *)>(QLibrary::resolve(u"cups"_s, 2, "cupsSetServer")))
        imposta(server.isEmpty() ? nullptr : server.constData());
}

} // namespace

ServerStampa::ServerStampa(const QStringList &stampanti)
{
    const QString regole =
        m_server.scrivi(u"cupsd.conf"_s, u"Listen 127.0.0.1:%1\nBrowsing Off\nDefaultAuthType None\n"
                                         "<Policy default>\n<Limit All>\nOrder deny,allow\n</Limit>\n"
                                         "</Policy>\n"_s.arg(m_server.porta()));
    // FileDevice lets a queue have a file: address, which lpadmin uses below. Each %1 becomes the
    // same folder, so nothing is kept in the system's own.
    const QString cartelle = m_server.scrivi(
        u"cups-files.conf"_s, u"ServerRoot %1\nRequestRoot %1/coda\nTempDir %1/coda/tmp\nCacheDir %1/cache\n"
                              "StateDir %1/stato\nErrorLog stderr\nAccessLog stderr\nPageLog stderr\n"
                              "Printcap %1/printcap\nFileDevice Yes\n"_s.arg(m_server.percorso(u"."_s)));
    const QString modello = m_server.scrivi(u"prova.ppd"_s, descrizione);
    creaCartella(m_server.percorso(u"coda/tmp"_s));
    m_server.avvia(u"cupsd"_s, {u"-f"_s, u"-c"_s, regole, u"-s"_s, cartelle});
    // This goes before the loop because lpadmin and cupsaccept are given no server in their
    // arguments.
    rivolgitiA("127.0.0.1:" + QByteArray::number(m_server.porta()));
    for (const QString &nome : stampanti) {
        Programma{u"/usr/sbin/lpadmin"_s, {u"-p"_s, nome, u"-v"_s, u"file:///dev/null"_s, u"-P"_s, modello}}.leggi();
        Programma{u"/usr/sbin/cupsaccept"_s, {nome}}.leggi(); // but it stays stopped
    }
}

ServerStampa::~ServerStampa()
{
    rivolgitiA({});
}

std::vector<ServerStampa::Lavoro> ServerStampa::lavori()
{
    const QString elenco = QString::fromUtf8(Programma{u"lpstat"_s, {u"-o"_s}}.leggi());
    std::vector<Lavoro> nuovi;
    // Jobs are numbered from 1 without gaps, so m_letti is both the count of jobs read and the
    // last number. The first number that is not listed ends the search, and the next call resumes
    // there.
    for (;; ++m_letti) {
        // The space after the number keeps job 1 from matching "Laser-10".
        const QRegularExpression riga(uR"(^(\S+)-%1\s)"_s.arg(m_letti + 1), QRegularExpression::MultilineOption);
        const QRegularExpressionMatch trovata = riga.match(elenco);
        if (!trovata.hasMatch())
            return nuovi;
        // The number is padded to five digits: job 12 lies in coda/d00012-001.
        const QString file = u"coda/d%1-001"_s.arg(m_letti + 1, 5, 10, QChar(u'0'));
        nuovi.push_back({trovata.captured(1), leggiFile(m_server.percorso(file))});
    }
}

std::unique_ptr<QPrinter> DialogoConStampanti::collegaStampante(const QString &nome)
{
    return std::make_unique<QPrinter>(QPrinterInfo::printerInfo(nome), QPrinter::HighResolution);
}
