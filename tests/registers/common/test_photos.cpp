#include "registers/common/photos.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestFoto : public QObject
{
    Q_OBJECT

private slots:
    void cambia();
    void nonImmagineLasciaLaVecchia();
};

namespace {

QString immagine(const QTemporaryDir &cartella, int larghezza)
{
    const QString percorso = cartella.filePath(u"scelta.png"_s);
    QImage foto(larghezza, 40, QImage::Format_RGB32);
    foto.fill(Qt::red);
    foto.save(percorso);
    return percorso;
}

} // namespace

void TestFoto::cambia()
{
    RegistroProva prova;
    const QTemporaryDir cartella;
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    QLabel riquadro;
    riquadro.resize(100, 100);
    QCOMPARE(Foto::percorso(prova.sessione, u"C", membro), QString());
    prova.dialogo.scrivi({});
    QVERIFY(!Foto::cambia(prova.sessione, u"C", membro, &riquadro));

    prova.dialogo.scrivi(immagine(cartella, 80));
    QVERIFY(Foto::cambia(prova.sessione, u"C", membro, &riquadro));
    QCOMPARE(riquadro.pixmap().size(), QSize(100, 50));
    QVERIFY(Foto::percorso(prova.sessione, u"C", membro).endsWith(u"Tesserini/C%1.jpg"_s.arg(membro)));
    QVERIFY(prova.db.esiste(u"SELECT 1 FROM ragioniere WHERE fl_web"_s));
}

void TestFoto::nonImmagineLasciaLaVecchia()
{
    RegistroProva prova;
    const QTemporaryDir cartella;
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    QLabel riquadro;
    prova.dialogo.scrivi(immagine(cartella, 80));
    QVERIFY(Foto::cambia(prova.sessione, u"C", membro, &riquadro));
    QFile testo(cartella.filePath(u"testo.jpg"_s));
    QVERIFY(testo.open(QIODevice::WriteOnly) && testo.write("niente") > 0);
    testo.close();
    prova.dialogo.scrivi(testo.fileName());
    QVERIFY_THROWS_EXCEPTION(Errore, Foto::cambia(prova.sessione, u"C", membro, &riquadro));
    QVERIFY(!QImage(Foto::percorso(prova.sessione, u"C", membro)).isNull());
}

PROVA(TestFoto)
#include "test_photos.moc"
