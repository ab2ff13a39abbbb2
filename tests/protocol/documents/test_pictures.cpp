#include "platform/process/program.h"
#include "platform/values/files.h"
#include "protocol/documents/picture_view.h"
#include "protocol/service/page_images.h"
#include "protocol/service/scanning.h"
#include "registers/common/people/photos.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

#include <QColorSpace>

using namespace Protocollo;

namespace {

struct Ufficio : RegistroProva
{
    const int membro = iscritto(u"ROSSI"_s, u"ANNA"_s);
    const QString base = sessione.cartelle.tesserini() + u"C%1"_s.arg(membro);

    // 80 by 40, with its left half black; the next file dialog chooses it.
    void scegliImmagine()
    {
        QImage immagine(80, 40, QImage::Format_RGB32);
        immagine.fill(Qt::white);
        QPainter(&immagine).fillRect(0, 0, 40, 40, Qt::black);
        immagine.save(sessione.cartelle.padre() + u"scelta.bmp"_s);
        dialogo.scrivi(sessione.cartelle.padre() + u"scelta.bmp"_s);
    }
    QImage foto() const { return QImage(base + u".jpg"_s); }
};

} // namespace

class TestPictures : public QObject
{
    Q_OBJECT

private slots:
    void aPhotoIsLoadedTurnedAndRemoved()
    {
        Ufficio ufficio;
        QLabel riquadro;
        riquadro.resize(100, 100);
        Pilota scheda(&riquadro);
        const auto cambia = [&](const std::function<void(Pilota &)> &azioni) {
            bool cambiata = false;
            ufficio.db.esegui(u"UPDATE ragioniere SET fl_web = 0"_s);
            scheda.quandoSiApre(u"frmScan", azioni);
            scheda.agisci(u"foto", [&] { cambiata = Foto::cambia(ufficio.sessione, u"C", ufficio.membro, &riquadro); });
            riquadro.clear();
            Foto::mostra(ufficio.sessione, u"C", ufficio.membro, &riquadro);
            return cambiata && ufficio.db.esiste(u"SELECT 1 FROM ragioniere WHERE fl_web"_s);
        };
        QVERIFY(cambia([&](Pilota &immagine) {
            QVERIFY(immagine.testo(u"lblPagine") == u"Documento vuoto" && !immagine.attivo(u"mnuStampa"));
            ufficio.scegliImmagine();
            immagine.premi(u"mnuCarica");
            immagine.premi(u"mnuDestra");
            for (const Risposta risposta : {Risposta::Annulla, Risposta::Si}) {
                QVERIFY(immagine.aperta() && ufficio.foto().isNull());
                ufficio.dialogo.rispondi(risposta);
                immagine.premi(u"mnuEsci");
            }
        }));
        QCOMPARE(riquadro.pixmap().size(), QSize(50, 100));
        QVERIFY(qGray(ufficio.foto().pixel(20, 10)) < 50); // what was left is on top

        QVERIFY(!cambia([&](Pilota &immagine) {
            scriviFile(ufficio.base + u".txt"_s, "niente");
            ufficio.dialogo.scrivi(ufficio.base + u".txt"_s);
            immagine.premi(u"mnuCarica");
            QCOMPARE(ufficio.dialogo.detti().last(), u"Errore di caricamento immagine"_s);
            immagine.premi(u"mnuSinistra");
            ufficio.dialogo.rispondi(Risposta::No);
            immagine.chiudi();
        }));
        QCOMPARE(ufficio.foto().size(), QSize(40, 80));

        QVERIFY(cambia([&](Pilota &immagine) { immagine.premi(u"mnuRimuovi"); }));
        QVERIFY(ufficio.foto().isNull() && riquadro.pixmap().isNull());
    }

    void aPhotoStandsAsItsCameraWasHeld()
    {
        Ufficio ufficio;
        QImage coricata(80, 40, QImage::Format_RGB32);
        coricata.fill(Qt::white);
        QByteArray foto = comeJpeg(coricata, 85);
        foto.insert(2, QByteArray::fromHex("ffe10022457869660000" // upright, as a telephone says it
                                           "49492a00080000000100120103000100000006000000"
                                           "00000000"));
        scriviFile(ufficio.base + u".jpg"_s, foto);
        QLabel riquadro;
        riquadro.resize(100, 100);
        Foto::mostra(ufficio.sessione, u"C", ufficio.membro, &riquadro);
        QCOMPARE(riquadro.pixmap().size(), QSize(50, 100));
    }

    void thePhotoOfAPrintShopLosesTheProfileOfItsInks()
    {
        const Ufficio ufficio;
        QImage foto(80, 40, QImage::Format_RGB32);
        foto.fill(Qt::white);
        foto.setColorSpace(QColorSpace::fromIccProfile(QByteArray(16, 'x') + "CMYK" + QByteArray(180, 'x')));
        foto.save(ufficio.base + u".jpg"_s);
        QVERIFY(!ufficio.foto().colorSpace().iccProfile().isEmpty());
        QVERIFY(leggiImmagine(ufficio.base + u".jpg"_s).colorSpace().iccProfile().isEmpty());
    }

    void aPhotoIsScannedZoomedAndPrinted()
    {
        Ufficio ufficio;
        Pilota immagine(ufficio.sessione, u"frmScan", {.dati = ImmagineDaGestire{ufficio.base}});
        immagine.quandoSiApre(u"frmScanner", [](Pilota &scanner) {
            scanner.scegli(u"cmbRisoluzione", u"100 dpi");
            scanner.premi(u"cmdConferma");
        });
        immagine.premi(u"btnScanner");
        QCOMPARE(ufficio.foto().size(), QSize(787, 787));
        immagine.premi(u"mnuInterfaccia");
        immagine.premi(u"mnuQualita");
        immagine.premi(u"mnuScansione");
        immagine.premi(u"mnuProprieta");
        QCOMPARE(ufficio.dialogo.detti(), QStringList{u"Larghezza = 2362 pixel\nAltezza = 2362 pixel"_s});

        immagine.premi(u"mnuZoom75");
        immagine.premi(u"mnuZoomAvanti");
        QCOMPARE(immagine.testo(u"cmbZoom"), u"150,00"_s);
        for (const QString &digitato : {u"33,5"_s, u"tanto"_s}) {
            immagine.scrivi(u"cmbZoom", digitato);
            QCOMPARE(immagine.testo(u"cmbZoom"), u"33,50"_s);
        }

        immagine.premi(u"mnuStampa");
        const QByteArray stampate =
            Programma{u"pdfimages"_s, {u"-list"_s, ufficio.dialogo.stampati().at(0).pdf}}.leggi();
        QVERIFY2(stampate.simplified().contains("image 2362 2362"), stampate.constData());
    }

    void anEntrysPagesAreScannedViewedAndDeleted()
    {
        RegistroProva prova;
        cVekscan pagine(prova.sessione, {2026, 0, 12, u"IN"_s});
        Pilota finestra(prova.sessione, u"frmPagine", {.dati = PagineDaMostrare{&pagine, false}});
        finestra.quandoSiApre(u"frmScanner", [](Pilota &scanner) { scanner.premi(u"cmdConferma"); });
        finestra.premi(u"cmdScansiona");
        finestra.premi(u"cmdSuccessiva");
        prova.dialogo.rispondi(Risposta::Si);
        finestra.premi(u"cmdElimina");
        QCOMPARE(finestra.testo(u"lblPagina"), u"Pagina 2 di 9"_s);
        QCOMPARE(pagine.NumPagine(), 9);

        Pilota lettura(prova.sessione, u"frmPagine", {.dati = PagineDaMostrare{&pagine}});
        QVERIFY(!lettura.attivo(u"cmdScansiona") && !lettura.attivo(u"cmdElimina") && lettura.attivo(u"cmdSuccessiva"));
    }

    void aSheetScannedAt600DpiIsViewed()
    {
        RegistroProva prova;
        cVekscan pagine(prova.sessione, {2026, 0, 12, u"IN"_s});
        QImage foglio(4961, 7016, QImage::Format_RGB888);
        foglio.fill(Qt::white);
        pagine.aggiungi(foglio);
        Pilota finestra(prova.sessione, u"frmPagine", {.dati = PagineDaMostrare{&pagine}});
        QCOMPARE(finestra.trova<VistaImmagine>(u"imgPagina")->immagine().size(), foglio.size());
    }
};

PROVA(TestPictures)
#include "test_pictures.moc"
