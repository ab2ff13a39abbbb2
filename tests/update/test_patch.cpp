#include "core/open_register.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_signer.h"
#include "update/old_register.h"
#include "update/patch/installer.h"
#include "update/update_window.h"

#include <QMimeData>

using namespace Aggiornamento;

// Only what the maker has signed is installed, and only into the folders of the installation.
class TestPatch : public QObject
{
    Q_OBJECT

private slots:
    void dallaFinestra();
    void senzaPermesso();
    void aggiornatoDaUnCollega();
    void databaseSceltoAMano();
    void fileLasciato();
    void lista();
    void rifiutati_data();
    void rifiutati();
    void programmiEDate();
    void annullata();
};

namespace {

struct Ufficio : InstallazioneProva
{
    DialogoProva dialogo;
    const ApplicazioneProva applicazione{u"TESSAVORNE"_s, percorso(u"Db/Kestrova.mdb"_s), percorso(u"TESSAVORNE"_s)};

    Patch patch(const QByteArray &lista)
    {
        firmato(u"patch/PatchList.txt"_s, "Ravi-PRG=tessavorne\r\n" + lista);
        return {percorso(u"patch"_s), dialogo};
    }
    QString installa(const QByteArray &lista)
    {
        QString log;
        patch(lista).StartCopy([&log](const QString &testo) { log += testo; });
        return log;
    }
};

} // namespace

void TestPatch::dallaFinestra()
{
    RegistroVecchio registro;
    const InstallazioneProva casa;
    casa.firmato(u"patch/PatchList.txt"_s, "Ravi-PRG=tessavorne\nTop-LBL=Versione 2\nAlboStampe-AGG=elenco.rpt\n");
    casa.firmato(u"patch/elenco.rpt"_s, "nuovo");
    QFile::copy(registro.riferimento, casa.percorso(u"patch/Brunnak.mdb"_s));

    // A workstation that knows the register from PROTOCOLLO alone.
    const Installata affidata{u"TESSAVORNE"_s, registro.percorso, casa.percorso(u"PROTOCOLLO"_s)};
    frmAggMain finestra(registro.dialogo, affidata, casa.percorso(u"patch"_s));
    Pilota pilota(&finestra);
    QCOMPARE(pilota.testo(u"lstDatabase"), u"TESSAVORNE "_s);
    QVERIFY(!pilota.visibile(u"chkAltroDatabase"));
    pilota.premi(u"cmdAggiorna");
    QVERIFY(pilota.testo(u"txtRiepilogo").trimmed().endsWith(u"puoi uscire."));
    const QString log =
        casa.percorso(QFileInfo(QCoreApplication::applicationFilePath()).fileName() + u"260316103000 .log"_s);
    QVERIFY(leggiFile(log).startsWith("Aggiornamento in data 16/03/2026 10:30:00\n"));

    pilota.quandoSiApre(u"frmPatch", [](Pilota &patch) {
        QCOMPARE(patch.testo(u"lblTop"), u"Versione 2"_s);
        patch.premi(u"cmd");
        QVERIFY(patch.testo(u"txt").endsWith(u"File Aggiornati 1\nAggiornamento terminato, puoi uscire."));
        patch.premi(u"cmdEsci");
    });
    pilota.premi(u"cmdEsci");
    QCOMPARE(leggiFile(registro.cartella.filePath(u"Stampe/elenco.rpt"_s)), "nuovo");
}

// An updated register would be refused by the old programs.
void TestPatch::senzaPermesso()
{
    RegistroVecchio registro;
    const InstallazioneProva casa;
    casa.firmato(u"patch/PatchList.txt"_s, "Ravi-PRG=tessavorne\nAlboEXE-SOST=occupata/nuovo.rpt\n");
    QFile::copy(registro.riferimento, casa.percorso(u"patch/Brunnak.mdb"_s));
    scriviFile(casa.percorso(u"occupata"_s), "nobody can write into a file as into a folder, not even root");
    const QByteArray prima = leggiFile(registro.percorso);
    frmAggMain finestra(registro.dialogo,
                        Installata{u"TESSAVORNE"_s, registro.percorso, casa.percorso(u"TESSAVORNE"_s)},
                        casa.percorso(u"patch"_s));
    Pilota pilota(&finestra);
    pilota.premi(u"cmdAggiorna");
    const QString detto = registro.dialogo.detti().join(u'\n');
    QVERIFY2(detto.startsWith(u"Impossibile scrivere in "_s + casa.percorso(u"occupata"_s)), qPrintable(detto));
    QVERIFY(leggiFile(registro.percorso) == prima);
}

// Both were refused the older register, and the first is at work again.
void TestPatch::aggiornatoDaUnCollega()
{
    RegistroVecchio registro;
    const InstallazioneProva casa;
    frmAggMain finestra(registro.dialogo,
                        Installata{u"TESSAVORNE"_s, registro.percorso, casa.percorso(u"TESSAVORNE"_s)},
                        registro.cartella.path());
    QCOMPARE(registro.aggiorna(), Esito::Completato);
    const auto collega = RegistroAperto::apri(registro.percorso, u"TESSAVORNE"_s, registro.dialogo);
    Pilota pilota(&finestra);
    pilota.premi(u"cmdAggiorna");
    QVERIFY(pilota.testo(u"txtRiepilogo").contains(u"già stato aggiornato"));
    QCOMPARE(registro.dialogo.detti(), QStringList());
}

void TestPatch::databaseSceltoAMano()
{
    RegistroVecchio registro;
    frmAggMain finestra(registro.dialogo, {}, registro.cartella.path());
    Pilota pilota(&finestra);
    registro.dialogo.scrivi(registro.percorso);
    pilota.premi(u"cmdSelezionaDB");
    registro.sql(u"REPLACE INTO VekGenerali (Nome, Valore) VALUES ('AppName', 'tessavorne')"_s);
    for (const QString &nome : {u"tesavorne"_s, u"falcorin"_s, u""_s})
        registro.dialogo.scrivi(nome);
    registro.dialogo.rispondi(Risposta::No); // it isn't FALCORIN's
    pilota.premi(u"cmdAggiorna");
    QCOMPARE(pilota.testo(u"txtRiepilogo"), QString());
    const QString detto = registro.dialogo.detti().join(u'\n');
    QVERIFY2(detto.contains(u"\"tesavorne\" non esiste") && detto.contains(u"Aggiornarlo come \"falcorin\"?"),
             qPrintable(detto));
    pilota.premi(u"cmdEsci");
    QVERIFY(registro.dialogo.detti().back().endsWith(u"Operazione annullata!"));

    QVERIFY(!brunnakVietato(registro.percorso));
    scriviFile(registro.cartella.filePath(u"NoBrunnak.txt"_s), {});
    QVERIFY(brunnakVietato(registro.percorso));
}

void TestPatch::fileLasciato()
{
    RegistroVecchio registro;
    frmAggMain finestra(registro.dialogo, {}, registro.cartella.path());
    Pilota pilota(&finestra);
    QWidget *casella = pilota.trova<QLineEdit>(u"txtAltroDB");
    QVERIFY(casella->acceptDrops());
    for (const QString &file : {registro.percorso, u"/x.accdb"_s}) {
        QMimeData dati;
        dati.setUrls({QUrl::fromLocalFile(file)});
        QDragEnterEvent entra({5, 5}, Qt::CopyAction, &dati, Qt::LeftButton, {});
        QDropEvent lascia({5, 5}, Qt::CopyAction, &dati, Qt::LeftButton, {});
        QApplication::sendEvent(casella, &entra);
        QVERIFY(entra.isAccepted());
        QApplication::sendEvent(casella, &lascia);
        QCOMPARE(pilota.testo(u"txtAltroDB"), file == registro.percorso ? file : QString());
        QCOMPARE(pilota.attivo(u"cmdAggiorna"), file == registro.percorso);
    }
}

void TestPatch::lista()
{
    const auto voci =
        GetKeys("' nota\r\n\r\nsenza uguale\nsenza=trattino-prima\na-b=\n  top - lbl = x-y=z  ' fine\r\n");
    QCOMPARE(voci.size(), 1);
    QCOMPARE(valoreDi(voci, u"Top", u"LBL"), u"x-y=z"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, GetKeys(QByteArray("a-b=c\n").repeated(301)));

    Ufficio ufficio;
    ufficio.patch({});
    scriviFile(ufficio.percorso(u"patch/PatchList.txt"_s), "AlboEXE-SOST=altro");
    QVERIFY_THROWS_EXCEPTION(Errore, Patch(ufficio.percorso(u"patch"_s), ufficio.dialogo));
}

void TestPatch::rifiutati_data()
{
    QTest::addColumn<QByteArray>("voce");
    for (const char *voce :
         {"AlboStampe-SOST=alterato.rpt", "AlboStampe-RegS=..\\patch\\buono.rpt", "Ignota-SOST=buono.rpt",
          "WinSys-SOST=buono.rpt", "AlboStampe-SOST=/buono.rpt", "AlboEXE-AGG=manca.rpt"})
        QTest::newRow(voce) << QByteArray(voce);
}

void TestPatch::rifiutati()
{
    QFETCH(QByteArray, voce);
    Ufficio ufficio;
    ufficio.firmato(u"patch/buono.rpt"_s, "buono");
    scriviFile(ufficio.firmato(u"patch/alterato.rpt"_s, "buono"), "cattivo");
    QVERIFY(ufficio.installa(voce).contains(u"ERRORE!!!\n\nERRORI 1\n"));
    QCOMPARE(QDir(ufficio.percorso({})).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot),
             (QStringList{u"chiave.pem"_s, u"data"_s, u"patch"_s}));
}

void TestPatch::programmiEDate()
{
    Ufficio ufficio;
    const QDateTime ieri(QDate(2020, 5, 6), QTime(7, 8));
    QFile nuovo(ufficio.firmato(u"patch/Lindovar"_s, "#!/bin/sh\n"));
    QVERIFY(nuovo.open(QIODevice::ReadOnly) && nuovo.setFileTime(ieri, QFile::FileModificationTime));
    scriviFile(ufficio.percorso(u"Lindovar"_s), "recente");

    QVERIFY(ufficio.installa("AlboEXE-AGG=Lindovar").contains(u"non necessario.\n\nFile NON Aggiornati 1"));
    QVERIFY(ufficio.installa("alboexe-regs=Lindovar").contains(u"File Sostituiti 1"));
    const QFileInfo installato(ufficio.percorso(u"Lindovar"_s));
    QVERIFY(installato.isExecutable());
    QCOMPARE(installato.lastModified(), ieri);
    QVERIFY(ufficio.installa("AlboEXE-AGG=Lindovar").contains(u"File Aggiornati 1")); // an equal date copies
}

void TestPatch::annullata()
{
    Ufficio ufficio;
    ufficio.firmato(u"patch/a.rpt"_s, "a");
    Patch patch = ufficio.patch(QByteArray("AlboStampe-SOST=a.rpt\n").repeated(4));
    QString log;
    patch.StartCopy([&](const QString &testo) {
        log += testo;
        patch.annulla();
    });
    QVERIFY(log.endsWith(u"File Sostituiti 1\nFile saltati 3\nEsecuzione terminata dall'utente. \n"));
}

PROVA(TestPatch)
#include "test_patch.moc"
