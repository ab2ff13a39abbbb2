/*
 * Follows an update from the copy of the old program to the start of the new one, once with the
 * real executable and then in its window. The programs involved are shell scripts which leave a
 * file named after themselves when run, so the tests can tell which of them was started. A new
 * program that fails the check of its signature or version must bring the old one back.
 */
#include "programs/ferrumac/updater_window.h"
#include "support/driver.h"
#include "support/scripted_dialogue.h"
#include "support/test_main.h"
#include "support/test_signer.h"

// The office program is replaced by a signed one alone, and one of the two always starts.
class TestFerrumac : public QObject
{
    Q_OBJECT

private slots:
    void ilProgrammaVero();
    void passi_data();
    void passi();
};

namespace {

// A program that says, when it runs, which one it is.
QByteArray programma(const QByteArray &nome)
{
    return "#!/bin/sh\ntouch \"$0." + nome + "\"\n";
}

struct Ufficio : InstallazioneProva
{
    Ufficio()
    {
        scriviFile(attuale, programma("vecchio"));
        QFile::setPermissions(attuale, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    }
    const QString attuale = percorso(u"TESSAVORNE"_s);
    // The blanks and the comma in the folder's name show whether the path survives the command
    // line in one piece.
    const QString nuovo = firmato(u"in comune, da Eva/TESSAVORNE"_s, programma("recente"));
};

} // namespace

void TestFerrumac::ilProgrammaVero()
{
    const Ufficio ufficio;
    const QString edizione = ufficio.percorso(u"FALCORIN"_s);
    // The program to update is given through a link. The content must change in the file it points
    // to, while the backup and the start use the link's own name.
    QFile::link(ufficio.attuale, edizione);
    Programma{QCoreApplication::applicationDirPath() + u"/../app/Ferrumac"_s, {ufficio.nuovo, edizione, u"2.0"_s}}
        .leggi();
    QTRY_VERIFY_WITH_TIMEOUT(QFileInfo::exists(edizione + u".recente"_s), 60000);
    QCOMPARE(leggiFile(ufficio.attuale), programma("recente"));
    QCOMPARE(leggiFile(edizione + u".BAK"_s), programma("vecchio"));
    // The new file's time is carried over along with its content.
    QCOMPARE(QFileInfo(ufficio.attuale).lastModified(), QFileInfo(ufficio.nuovo).lastModified());
}

void TestFerrumac::passi_data()
{
    QTest::addColumn<bool>("alterato");
    QTest::addColumn<QString>("versione");
    QTest::addColumn<QString>("fine");
    QTest::addColumn<QString>("avviato");
    const QString rifiutato =
        u" ERRORE!\n\nImpossibile aggiornare il  programma !\nRipristino la vecchia versione... fatto!\n"_s;
    QTest::newRow("firmato") << false << u"2.0"_s << u" fatto!\n"_s << u".recente"_s;
    QTest::newRow("alterato") << true << u"2.0"_s << rifiutato << u".vecchio"_s;
    // The same signed file passes as 2.0 in the first row, so asking for 2.1 must fail although
    // not a byte of it has changed.
    QTest::newRow("scambiato con uno precedente") << false << u"2.1"_s << rifiutato << u".vecchio"_s;
}

void TestFerrumac::passi()
{
    QFETCH(bool, alterato);
    QFETCH(QString, versione);
    QFETCH(QString, fine);
    QFETCH(QString, avviato);
    const Ufficio ufficio;
    // Overwritten after signing, so the signature no longer fits the content.
    if (alterato)
        scriviFile(ufficio.nuovo, programma("altro"));
    DialogoProva dialogo;
    frmFerrumac finestra(dialogo);
    finestra.esegui(Sostituzione::GetCommandLine({ufficio.nuovo, ufficio.attuale, versione}));
    QCOMPARE(Pilota(&finestra).testo(u"txtLog"),
             u"Eseguo il backup della versione corrente... fatto!\nAggiorno alla versione %1..."_s.arg(versione)
                 + fine);
    // The script's own file name ends in what it was given as nome, so the suffix tells the old
    // program from the new.
    QTRY_VERIFY_WITH_TIMEOUT(QFileInfo::exists(ufficio.attuale + avviato), 60000);
}

PROVA(TestFerrumac)
#include "test_ferrumac.moc"
