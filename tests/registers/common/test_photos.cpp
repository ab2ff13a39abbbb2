#include "registers/common/people/photos.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestFoto : public QObject
{
    Q_OBJECT

private slots:
    void cambia();
    void nonImmagineLasciaLaVecchia();
    void esportaPerCodiceFiscale();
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

// Nobody's photo lands on another's: without a code, or with a code already written, it counts as missing.
void TestFoto::esportaPerCodiceFiscale()
{
    RegistroProva prova;
    const QTemporaryDir cartella;
    const QTemporaryDir uscita;
    for (const QString &codice : {u"rss/ann"_s, u"RSSANN"_s, QString(), u"VRDUGO"_s}) {
        const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_fiscale"_s, codice}});
        QLabel riquadro;
        prova.dialogo.scrivi(immagine(cartella, 80));
        if (codice != u"VRDUGO")
            Foto::cambia(prova.sessione, u"C", membro, &riquadro);
    }
    const auto membri = prova.db.tutte(u"SELECT cd_matr, cd_fiscale FROM ragioniere ORDER BY cd_matr"_s);
    const Foto::Esportate esito = Foto::esporta(prova.sessione, uscita.path(), membri);
    QCOMPARE(esito.copiate, 1);
    QCOMPARE(esito.mancanti, 3);
    QCOMPARE(QDir(uscita.path()).entryList(QDir::Files), QStringList{u"RSSANN.jpg"_s});
}

PROVA(TestFoto)
#include "test_photos.moc"
