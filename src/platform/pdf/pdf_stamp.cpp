#include "platform/pdf/pdf_stamp.h"

#include "platform/pdf/helvetica.h"

#define POINTERHOLDER_TRANSITION 4 // only the library's standard pointers
// The library's JSON header is not valid C++20, and nothing here needs more than the name of its class.
#define JSON_HH
class JSON;

#include <qpdf/QPDF.hh>
#include <qpdf/QPDFAcroFormDocumentHelper.hh>
#include <qpdf/QPDFPageDocumentHelper.hh>
#include <qpdf/QPDFWriter.hh>

namespace {

using namespace Pdf;
using Oggetto = QPDFObjectHandle;
using Pagina = QPDFPageObjectHelper;

constexpr double puntiPerCentimetro = 72 / 2.54;
constexpr double margine = 14;
const std::string carattere = "/FSegnatura";
const std::string contrassegno = "/Segnatura"; // in the dictionary of the streams that are ours

// "1 0 0 1 20 30 cm"
QByteArray comando(std::initializer_list<double> numeri, const char *operatore)
{
    QByteArray testo;
    for (const double numero : numeri)
        testo += QByteArray::number(numero, 'f', 3) + ' ';
    return testo + operatore + '\n';
}

QByteArray comando(const QTransform &m, const char *operatore)
{
    return comando({m.m11(), m.m12(), m.m21(), m.m22(), m.dx(), m.dy()}, operatore);
}

Oggetto numeri(std::initializer_list<double> valori)
{
    Oggetto elenco = Oggetto::newArray();
    for (const double valore : valori)
        elenco.appendItem(Oggetto::newReal(valore, 3));
    return elenco;
}

// The page as it is seen, with the origin at its lower left corner.
struct Vista
{
    QSizeF misura;
    QTransform nellaPagina;
};

Vista vistaDi(Pagina &pagina)
{
    // Some files want more shown than the sheet that they have: readers end where it does.
    const Oggetto::Rectangle foglio = pagina.getMediaBox().getArrayAsRectangle();
    const Oggetto::Rectangle taglio = pagina.getCropBox().getArrayAsRectangle();
    const Oggetto::Rectangle r(std::max(foglio.llx, taglio.llx), std::max(foglio.lly, taglio.lly),
                               std::min(foglio.urx, taglio.urx), std::min(foglio.ury, taglio.ury));
    const QSizeF misura(r.urx - r.llx, r.ury - r.lly);
    if (misura.isEmpty())
        throw NonModificabile(u"il file è danneggiato"_s);
    Oggetto rotazione = pagina.getAttribute("/Rotate", false);
    switch (rotazione.isInteger() ? (rotazione.getIntValue() % 360 + 360) % 360 : 0) {
    case 90: return {misura.transposed(), {0, 1, -1, 0, r.urx, r.lly}};
    case 180: return {misura, {-1, 0, 0, -1, r.urx, r.ury}};
    case 270: return {misura.transposed(), {0, -1, 1, 0, r.llx, r.ury}};
    default: return {misura, {1, 0, 0, 1, r.llx, r.lly}};
    }
}

bool laterale(Posizione posizione)
{
    using enum Posizione;
    return posizione == DxCentrato || posizione == DxBasso || posizione == SxCentrato || posizione == SxAlto;
}

// Where the line begins and which way it runs: up the left edge, down the right one.
QTransform partenza(Posizione posizione, QSizeF pagina, double lunghezza, double corpo)
{
    const double larga = pagina.width();
    const double alta = pagina.height();
    switch (posizione) {
    case Posizione::AltoSx: return {1, 0, 0, 1, margine, alta - margine - corpo};
    case Posizione::AltoCentrato: return {1, 0, 0, 1, (larga - lunghezza) / 2, alta - margine - corpo};
    case Posizione::DxCentrato: return {0, -1, 1, 0, larga - margine - corpo, (alta + lunghezza) / 2};
    case Posizione::DxBasso: return {0, -1, 1, 0, larga - margine - corpo, margine + lunghezza};
    case Posizione::FondoCentrato: return {1, 0, 0, 1, (larga - lunghezza) / 2, margine};
    case Posizione::FondoSx: return {1, 0, 0, 1, margine, margine};
    case Posizione::SxCentrato: return {0, 1, -1, 0, margine + corpo, (alta - lunghezza) / 2};
    case Posizione::SxAlto: return {0, 1, -1, 0, margine + corpo, alta - margine - lunghezza};
    default: return {1, 0, 0, 1, (larga - lunghezza) / 2, (alta - corpo) / 2};
    }
}

QByteArray disegno(const Timbro &timbro, const Vista &vista)
{
    const double spazio = (laterale(timbro.posizione) ? vista.misura.height() : vista.misura.width()) - 2 * margine;
    // A line that is too long loses its filling of blanks before its letters get smaller.
    QString testo = timbro.testo;
    while (Helvetica::larghezza(testo) * timbro.corpo > spazio && testo.contains(u"  "))
        testo.remove(testo.lastIndexOf(u"  "), 1);
    const double corpo = std::max(1.0, std::min<double>(timbro.corpo, spazio / Helvetica::larghezza(testo)));
    const double lunghezza = Helvetica::larghezza(testo) * corpo;

    QByteArray flusso =
        "\nQ q\n" + comando(partenza(timbro.posizione, vista.misura, lunghezza, corpo) * vista.nellaPagina, "cm");
    if (timbro.sovrascrivi)
        flusso += "1 g\n" + comando({-1, -0.3 * corpo, lunghezza + 2, 1.3 * corpo}, "re f");
    return flusso + "0 g BT " + carattere.c_str() + ' ' + comando({corpo}, "Tf") + Helvetica::stringa(testo)
           + " Tj ET Q\n";
}

// The dictionary under a key, made when it is missing.
Oggetto sezione(Oggetto dizionario, const std::string &chiave)
{
    if (!dizionario.getKey(chiave).isDictionary())
        dizionario.replaceKey(chiave, Oggetto::newDictionary());
    return dizionario.getKey(chiave);
}

Oggetto nostroFlusso(QPDF &pdf, const QByteArray &contenuto)
{
    Oggetto flusso = Oggetto::newStream(&pdf, contenuto.toStdString());
    flusso.getDict().replaceKey(contrassegno, Oggetto::newBool(true));
    return flusso;
}

// The page's own content goes between q and Q: whatever state it leaves behind doesn't move the stamp.
void timbraPagina(QPDF &pdf, Pagina &pagina, const Timbro &timbro, const Oggetto &helvetica)
{
    std::vector<Oggetto> flussi = pagina.getPageContents();
    if (timbro.sovrascrivi)
        std::erase_if(flussi, [](Oggetto flusso) { return flusso.getDict().hasKey(contrassegno); });
    flussi.insert(flussi.begin(), nostroFlusso(pdf, "q\n"));
    flussi.push_back(nostroFlusso(pdf, disegno(timbro, vistaDi(pagina))));
    pagina.getObjectHandle().replaceKey("/Contents", Oggetto::newArray(flussi));
    pagina.getAttribute("/Resources", true); // inherited ones become the page's own
    sezione(sezione(pagina.getObjectHandle(), "/Resources"), "/Font").replaceKey(carattere, helvetica);
}

constexpr double corpoNota = 8;
constexpr double interlinea = 10;
constexpr double bordo = 4;

// Readers show this drawing, and not one of their own making.
Oggetto aspetto(QPDF &pdf, const Nota &nota, const QStringList &righe, QSizeF misura, const QTransform &verso)
{
    const auto colore = {double(nota.colore.redF()), double(nota.colore.greenF()), double(nota.colore.blueF())};
    QByteArray flusso = "q /Velo gs\n" + comando(colore, "RG")
                        + comando({0.5, 0.5, misura.width() - 1, misura.height() - 1}, "re S Q") + comando(colore, "rg")
                        + "BT " + carattere.c_str() + ' ' + comando({corpoNota}, "Tf") + comando({interlinea}, "TL")
                        + comando({bordo, misura.height() - bordo + (interlinea - corpoNota)}, "Td");
    for (const QString &riga : righe)
        flusso += Helvetica::stringa(riga) + " '\n";

    Oggetto modulo = Oggetto::newStream(&pdf, (flusso + "ET").toStdString());
    Oggetto voci = modulo.getDict();
    voci.replaceKey("/Subtype", Oggetto::newName("/Form"));
    voci.replaceKey("/BBox", numeri({0, 0, misura.width(), misura.height()}));
    voci.replaceKey("/Matrix", numeri({verso.m11(), verso.m12(), verso.m21(), verso.m22(), 0, 0}));
    Oggetto risorse = sezione(voci, "/Resources");
    sezione(risorse, "/Font").replaceKey(carattere, Oggetto::parse(Helvetica::dizionario));
    sezione(sezione(risorse, "/ExtGState"), "/Velo").replaceKey("/CA", Oggetto::newReal(nota.opacita, 2));
    return modulo;
}

Oggetto annotazione(QPDF &pdf, const Nota &nota, const Vista &vista)
{
    QStringList righe;
    QSizeF misura(0, 2 * bordo);
    for (const QString &riga : nota.testo.split(u'\n')) {
        righe << riga.trimmed();
        misura.setWidth(std::max(misura.width(), Helvetica::larghezza(righe.last()) * corpoNota + 2 * bordo));
        misura.rheight() += interlinea;
    }
    const QSizeF libero = (vista.misura - misura).expandedTo({0, 0});
    const QPointF angolo(std::clamp(nota.daSinistra * puntiPerCentimetro, 0.0, libero.width()),
                         std::clamp(libero.height() - nota.dallAlto * puntiPerCentimetro, 0.0, libero.height()));
    const QRectF posto = vista.nellaPagina.mapRect(QRectF(angolo, misura));

    Oggetto nuova = Oggetto::parse("<< /Type /Annot /Subtype /FreeText /F 4 /DA (/Helv 8 Tf) >>"); // F 4: printed
    nuova.replaceKey("/Rect", numeri({posto.left(), posto.top(), posto.right(), posto.bottom()}));
    nuova.replaceKey("/T", Oggetto::newUnicodeString(nota.titolo.toStdString()));
    nuova.replaceKey("/Contents", Oggetto::newUnicodeString(righe.join(u'\r').toStdString()));
    sezione(nuova, "/AP").replaceKey("/N", aspetto(pdf, nota, righe, misura, vista.nellaPagina));
    return pdf.makeIndirectObject(nuova);
}

bool firmato(QPDF &pdf)
{
    return std::ranges::any_of(QPDFAcroFormDocumentHelper(pdf).getFormFields(), [](QPDFFormFieldObjectHelper campo) {
        return campo.getFieldType() == "/Sig" && !campo.getValue().isNull();
    });
}

// The library calls itself for each level of the page tree, and keeps each page: a file made to that end would exhaust
// the stack or the memory.
bool sfogliabile(QPDF &pdf)
{
    constexpr int livelliMassimi = 500;
    constexpr int nodiMassimi = 200'000;
    std::vector<std::pair<Oggetto, int>> daVedere{{pdf.getRoot().getKey("/Pages"), 0}};
    if (daVedere.front().first.isDictionary() && daVedere.front().first.hasKey("/Parent")) // it would begin up there
        return false;
    for (int nodi = 1; !daVedere.empty();) {
        auto [nodo, livello] = daVedere.back();
        daVedere.pop_back();
        Oggetto figli = nodo.isDictionary() ? nodo.getKey("/Kids") : nodo;
        if (!figli.isArray())
            continue;
        nodi += figli.getArrayNItems();
        if (livello == livelliMassimi || nodi > nodiMassimi)
            return false;
        for (int i = 0; i < figli.getArrayNItems(); ++i)
            daVedere.emplace_back(figli.getArrayItem(i), livello + 1);
    }
    return true;
}

// What the library had to guess may not be what the file said. An empty place in the file's table, as macOS leaves it,
// is no guess, unless its object stands in the file all the same: readers find it there. Nor is a # in a name, which it
// leaves as it is.
bool indovinato(QPDF &pdf, const QByteArray &file)
{
    QSet<QString> vuoti;
    for (const QPDFExc &avviso : pdf.getWarnings()) {
        const std::string &motivo = avviso.getMessageDetail();
        if (motivo.starts_with("name with stray #"))
            continue;
        if (motivo != "object has offset 0")
            return true;
        vuoti << QString::fromStdString(avviso.getObject()); // "object 12 0"
    }
    if (vuoti.isEmpty())
        return false;
    static const QRegularExpression oggetto(u"\\b\\d{1,10} \\d{1,5}(?= obj)"_s);
    for (const QRegularExpressionMatch &trovato : oggetto.globalMatch(QString::fromLatin1(file))) {
        if (vuoti.contains(u"object "_s + trovato.captured()))
            return true;
    }
    return false;
}

QByteArray scrivi(QPDF &pdf, qpdf_stream_data_e flussi = qpdf_s_preserve)
{
    QPDFWriter scrittore(pdf);
    scrittore.setOutputMemory();
    scrittore.setDeterministicID(true); // the same stamp again gives the same bytes
    scrittore.setStreamDataMode(flussi);
    scrittore.setPreserveEncryption(false);
    scrittore.write();
    const std::shared_ptr<Buffer> scritto = scrittore.getBufferSharedPointer();
    return {reinterpret_cast<const char *>(scritto->getBuffer()), qsizetype(scritto->getSize())};
}

QByteArray modifica(const QByteArray &originale, const std::function<void(QPDF &, std::vector<Pagina> &)> &lavoro)
{
    const NonModificabile danneggiato(u"il file è danneggiato"_s);
    const NonModificabile cifrato(u"il file è protetto da password"_s);
    try {
        QPDF pdf;
        pdf.setSuppressWarnings(true);
        pdf.processMemoryFile("", originale.constData(), size_t(originale.size()));
        if (pdf.isEncrypted())
            throw cifrato;
        if (!sfogliabile(pdf))
            throw danneggiato;
        if (firmato(pdf))
            throw NonModificabile(u"la firma digitale del file non sarebbe più valida"_s);
        std::vector<Pagina> pagine = QPDFPageDocumentHelper(pdf).getAllPages();
        if (pagine.empty())
            throw danneggiato;
        lavoro(pdf, pagine);
        const QByteArray risultato = scrivi(pdf);
        if (indovinato(pdf, originale))
            throw danneggiato;
        return risultato;
    } catch (const NonModificabile &) {
        throw;
    } catch (const QPDFExc &errore) {
        throw errore.getErrorCode() == qpdf_e_password ? cifrato : danneggiato;
    } catch (const std::exception &) {
        throw danneggiato;
    }
}

} // namespace

QByteArray Pdf::timbra(const QByteArray &pdf, const Timbro &timbro)
{
    return modifica(pdf, [&](QPDF &aperto, std::vector<Pagina> &pagine) {
        const Oggetto helvetica = aperto.makeIndirectObject(Oggetto::parse(Helvetica::dizionario));
        for (Pagina &pagina : pagine)
            timbraPagina(aperto, pagina, timbro, helvetica);
    });
}

QByteArray Pdf::annota(const QByteArray &pdf, const Nota &nota)
{
    return modifica(pdf, [&](QPDF &aperto, std::vector<Pagina> &pagine) {
        Oggetto prima = pagine.front().getObjectHandle();
        std::vector<Oggetto> note;
        if (prima.getKey("/Annots").isArray())
            note = prima.getKey("/Annots").getArrayAsVector();
        std::erase_if(note, [&](Oggetto presente) {
            return presente.isDictionary() && presente.getKey("/Subtype").isNameAndEquals("/FreeText")
                   && presente.getKey("/T").isString()
                   && presente.getKey("/T").getUTF8Value() == nota.titolo.toStdString();
        });
        note.push_back(annotazione(aperto, nota, vistaDi(pagine.front())));
        prima.replaceKey("/Annots", Oggetto::newArray(note));
    });
}

QByteArray Pdf::accoda(const QByteArray &pdf, const QByteArray &altro)
{
    QPDF altre; // its pages are only copied while the file is written
    altre.processMemoryFile("", altro.constData(), size_t(altro.size()));
    return modifica(pdf, [&](QPDF &aperto, std::vector<Pagina> &) {
        for (const Pagina &pagina : QPDFPageDocumentHelper(altre).getAllPages())
            QPDFPageDocumentHelper(aperto).addPage(pagina, false);
    });
}

QByteArray Pdf::daStampare(const QByteArray &pdf)
try {
    QPDF originale;
    originale.setSuppressWarnings(true);
    originale.processMemoryFile("", pdf.constData(), size_t(pdf.size()));
    if (!sfogliabile(originale) || QPDFPageDocumentHelper(originale).getAllPages().empty())
        return {};
    Oggetto radice = originale.getRoot();
    if (!originale.isEncrypted() && !radice.hasKey("/AcroForm"))
        return pdf;
    QPDFAcroFormDocumentHelper(originale).generateAppearancesIfNeeded();
    radice.removeKey("/AcroForm"); // a signature is a field, too
    radice.removeKey("/Perms");
    return scrivi(originale, qpdf_s_compress); // the other mode leaves out what was just drawn
} catch (const std::exception &) {
    return {};
}
