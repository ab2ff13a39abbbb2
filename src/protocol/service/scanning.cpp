/*
 * Gets paper into images, one PDF or a file in a folder. The page loop in scansiona feeds the PDF
 * builder, and scansionaDocumento either starts the external tool or takes that same path itself.
 * A page comes back as a picture with a flag, and the pair tells the end of the paper from a stop
 * by the user. The chosen scanner is only a name in QSettings, looked up again whenever a scan
 * opens.
 */
#include "protocol/service/scanning.h"

#include "core/catalogue.h"
#include "core/setting_names.h"
#include "platform/pdf/picture_pdf.h"
#include "platform/process/program.h"
#include "platform/values/files.h"
#include "ui/progress.h"

namespace Protocollo {

namespace {

const QString scannerScelto = u"DU/Scanner"_s;
const QString vekScanNet = u"VekScanNet.exe"_s;

Scanner apriScanner(const Scanner::Opzioni &opzioni)
{
    // Looked up at each opening, so a newly chosen scanner counts from the next scan on. The check
    // must stay before the dereference below.
    const auto dispositivo = scannerCorrente();
    esigi(dispositivo.has_value(), u"Scanner assente"_s);
    return {dispositivo->nome, opzioni};
}

struct Acquisito
{
    std::optional<QImage> immagine;
    bool interrotto = false; // by the user; else one without a picture is the end of the paper
};

Acquisito acquisisci(Scanner &scanner, int numero)
{
    Avanzamento avanzamento(u"Scansione della pagina %1"_s.arg(numero), 100);
    // The callback hands the scanner the answer of the progress window. The window lives for one
    // page only, so its flag is read before it goes.
    const auto immagine = scanner.pagina([&](int centesimi) { return avanzamento.vaiA(centesimi); });
    return {immagine, avanzamento.interrotto()};
}

} // namespace

std::optional<Scanner::Dispositivo> scannerCorrente()
{
    const std::vector<Scanner::Dispositivo> collegati = Scanner::dispositivi();
    if (collegati.empty())
        return std::nullopt;
    // A stored name that no connected device bears falls back to the first one. The setting stays
    // as it is, so the chosen scanner counts again once it is back.
    const auto scelto =
        std::ranges::find(collegati, QSettings().value(scannerScelto).toString(), &Scanner::Dispositivo::nome);
    return scelto == collegati.end() ? collegati.front() : *scelto;
}

void scegliScanner(const QString &nome)
{
    QSettings().setValue(scannerScelto, nome);
}

Scanner::Opzioni chiediOpzioni(const Sessione &sessione, const Scanner::Opzioni &proposte, QWidget *padre)
{
    const Passaggio scelta = Catalogo::apri(sessione, u"frmScanner"_s, {.dati = proposte}, padre);
    proseguiSe(scelta.confermato);
    return scelta.dati.come<Scanner::Opzioni>();
}

std::optional<QImage> scansionaPagina(const Scanner::Opzioni &opzioni)
{
    Scanner scanner = apriScanner(opzioni);
    return acquisisci(scanner, 1).immagine;
}

bool scansiona(const Sessione &sessione, const Scanner::Opzioni &opzioni,
               const std::function<void(const QImage &)> &pagina)
{
    Scanner scanner = apriScanner(opzioni);
    for (int numero = 1;; ++numero) {
        const auto [immagine, interrotto] = acquisisci(scanner, numero);
        // Only on page 1 is a missing picture worth a warning; later it is the normal end of the
        // feeder.
        if (!immagine && !interrotto && numero == 1)
            sessione.dialogo.mostra(u"Lo scanner non ha acquisito nessuna pagina."_s, Icona::Avviso);
        if (!immagine)
            return !interrotto;
        pagina(*immagine);
        // The feeder is never asked about: it runs until a page brings no picture. From the glass,
        // a "no" ends the document as complete, hence true.
        if (!scanner.usaAlimentatore() && !sessione.dialogo.conferma(u"Vuoi acquisire un'altra pagina?"_s))
            return true;
    }
}

QByteArray scansionaPdf(const Sessione &sessione, const Scanner::Opzioni &opzioni)
{
    Pdf::DaImmagini pdf;
    const bool intero = scansiona(sessione, opzioni, [&](const QImage &pagina) { pdf.aggiungi(pagina); });
    const QByteArray contenuto = pdf.concludi();
    return intero ? contenuto : QByteArray();
}

QByteArray comeJpeg(const QImage &immagine, int qualita)
{
    QBuffer file;
    if (!immagine.save(&file, "JPG", qualita))
        throw Errore(u"Impossibile salvare l'immagine."_s);
    return file.data();
}

bool ControllaVekScanNet(const QString &PathDir)
{
    return QDir(PathDir).exists(vekScanNet);
}

QString scansionaDocumento(const Sessione &sessione, const QString &cartella, QWidget *padre)
{
    if (!sessione.dialogo.conferma(u"Vuoi attivare la scansione di un nuovo documento?"_s))
        return {};
    // The value 2 opens the scanner's panel first; with any other the built-in scan takes its
    // default options, with the feeder.
    const bool automatica = sessione.impostazioni(Impostazioni::ProtocolloScanner) != 2;
    const QString nome = u"Doc"_s + sessione.dialogo.adesso().toString(u"yyyyMMddHHmmss") + u".pdf"_s;
    const QString percorso = QDir(cartella).filePath(nome);
    const QString strumento = sessione.cartelle.programma + u"VekScanNet/"_s;
    if (ControllaVekScanNet(strumento)) {
        Programma{strumento + vekScanNet,
                  {automatica ? u"/src=0"_s : u"/src=1"_s, u"/showimg=true"_s, u"/askfilename=false"_s,
                   u"/path="_s + QDir::toNativeSeparators(cartella), u"/filename="_s + nome},
                  {},
                  std::chrono::hours(2)}
            .esegui();
    } else {
        const QByteArray pdf =
            automatica ? scansionaPdf(sessione) : scansionaPdf(sessione, chiediOpzioni(sessione, {}, padre));
        if (!pdf.isEmpty())
            scriviFile(percorso, pdf);
    }
    // Both ways aim at the same path, so the file itself tells the outcome: without pages nothing
    // was written, and the result is empty.
    return QFileInfo::exists(percorso) ? percorso : QString();
}

} // namespace Protocollo
