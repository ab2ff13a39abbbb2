/*
 * Checks the export of members' photos under their tax codes: which are copied, which are counted
 * as missing, and what happens when the export fails or is interrupted. The later steps reuse the
 * folder filled by the first export.
 */
#include "platform/values/files.h"
#include "registers/common/people/photos.h"
#include "support/full_disk.h"
#include "support/impatient_user.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestFoto : public QObject
{
    Q_OBJECT

private slots:
    void esportaPerCodiceFiscale();
};

// Nobody's photo lands on another's: without a code, or with a code already written, it counts as missing.
void TestFoto::esportaPerCodiceFiscale()
{
    RegistroProva prova;
    const QTemporaryDir uscita;
    // The first two codes give the same file name, RSSANN.jpg, so the second is missing. The third
    // has no code and the fourth no photo: one copied, three missing.
    for (const QString &codice : {u"rss/ann"_s, u"RSSANN"_s, QString(), u"VRDUGO"_s}) {
        const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_fiscale"_s, codice}});
        if (codice != u"VRDUGO")
            scriviFile(prova.sessione.cartelle.tesserini() + u"C%1.jpg"_s.arg(membro), "foto");
    }
    // The order matters: membri[0] must be the member whose photo was exported.
    const auto membri = prova.db.tutte(u"SELECT cd_matr, cd_fiscale FROM ragioniere ORDER BY cd_matr"_s);
    const Foto::Esportate esito = Foto::esporta(prova.sessione, uscita.path(), membri);
    QCOMPARE(esito.copiate, 1);
    QCOMPARE(esito.mancanti, 3);
    QCOMPARE(QDir(uscita.path()).entryList(QDir::Files), QStringList{u"RSSANN.jpg"_s});

    scriviFile(Foto::percorso(prova.sessione, u"C", membri[0].intero(u"cd_matr")), QByteArray(5000, 'x'));
    {
        // The block ends the simulated full disk before the file is read back. The failed export
        // must leave the earlier photo whole.
        const DiscoPieno pieno(1000);
        QVERIFY_THROWS_EXCEPTION(Errore, Foto::esporta(prova.sessione, uscita.path(), membri));
    }
    QCOMPARE(leggiFile(uscita.filePath(u"RSSANN.jpg"_s)), "foto");

    const UtenteImpaziente impaziente; // half an export is not reported as a whole one
    QVERIFY_THROWS_EXCEPTION(Interrotto, Foto::esporta(prova.sessione, uscita.path(), membri));
}

PROVA(TestFoto)
#include "test_photos.moc"
