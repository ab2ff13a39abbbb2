#include "core/new_register.h"
#include "exchange/unload/unload_fixture.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/sheets/sheet_writer.h"
#include "platform/values/files.h"
#include "support/driver.h"
#include "support/test_main.h"

#include <fcntl.h>

class TestFinestraScarico : public QObject
{
    Q_OBJECT

private slots:
    void dalProspettoAlFile();
    void prospetti();
    void nomiRifiutati();
    void unVecchioDatabase();
    void senzaCartella();
    void ogniEdizioneHaLeSueColonne();
};

void TestFinestraScarico::dalProspettoAlFile()
{
    ProvaScarico prova;
    const QVariantMap casa{
        {u"ds_ind_res"_s, u"VIA \"PO\" 1"_s}, {u"cd_cap_res"_s, u"00100"_s}, {u"ds_internet"_s, u"a@b.example"_s}};
    Selezione::scrivi(prova.sessione,
                      {prova.iscritto(u"ZANI"_s, u"UGO"_s, casa), prova.iscritto(u"D'ADDA"_s, u"EVA"_s, casa),
                       prova.iscritto(u"NERI"_s, u"IDA"_s, casa)});
    prova.db.esegui(u"INSERT INTO tmp_rag (UserName, cd_matr) VALUES ('ALTRA', ?)"_s,
                    prova.iscritto(u"ALTRUI"_s, u"LIA"_s));
    prova.db.eseguiTutti(
        u"REPLACE INTO tb_lingue VALUES (1, 'Inglese'), (2, 'Russo');"
        "REPLACE INTO tb_conoscenza_lingue VALUES (1, 'Ottimo'), (2, 'Scarso');"
        "INSERT INTO lingue_rag VALUES (2, 1, 1, 1), (2, 2, 2, 2); REPLACE INTO tb_privacy VALUES (1, 'Rete');"
        "INSERT INTO privacy (id, classe, cd_matr, aut_res, aut_email) VALUES (1, 'C', 1, 1, 0), (1, 'P', 2, 1, 1)"_s);
    prova.impostazioni.ScriviByNome(u"AggiungiProfiloPrivacyResidenza"_s, u"1"_s);
    Pilota finestra(prova.sessione, u"frmUnloadData");
    QVERIFY(!finestra.attivo(u"cmdAvvio") && !finestra.attivo(u"chkSelezione48"));
    for (const int casella : {0, 7, 8, 34})
        finestra.spunta(u"chkSelezione%1"_s.arg(casella));
    prova.dialogo.scrivi(u"Posta"_s);
    finestra.premi(u"cmdSalva");
    finestra.premi(u"optFile0");
    finestra.scrivi(u"txtNomeFile", prova.file());
    finestra.premi(u"cmdAvvio");
    const QString fine = prova.dialogo.detti().last();
    QVERIFY2(fine.startsWith(u"Scarico dati completato !") && fine.contains(prova.file()) && fine.contains(u"SQLite"),
             qPrintable(fine));
    QCOMPARE(Database(prova.file()).valore(u"SELECT group_concat(name) FROM sqlite_master"_s).toString(),
             u"Periti Industriali"_s);
    const auto righe = prova.scaricate();
    QCOMPARE(righe.size(), 3u);
    QCOMPARE(righe[0].colonne().nomi().join(u' '), u"Cognome Nome Indirizzo Comune Prov CAP EMail PEC Lingue"_s);
    QCOMPARE(righe[0].testo(u"Lingue"), u"Inglese - Ottimo; Russo - Scarso"_s);
    QCOMPARE(righe[2].testo(u"Cognome"), u"ZANI"_s);
    QVERIFY(righe[2].nullo(u"Lingue"));

    finestra.scegli(u"cmbPrivacy", u"Rete (Residenza obbligatoria)");
    finestra.premi(u"cmdAvvio");
    QCOMPARE(prova.scaricate()[0].testo(u"CAP"), u"00100"_s);
    QVERIFY(prova.scaricate()[0].nullo(u"EMail"));

    finestra.scegli(u"cmbNomeProspetto", u"");
    finestra.scegli(u"cmbNomeProspetto", u"Posta");
    finestra.spunta(u"chkSelezione22");
    finestra.scegli(u"cmbPrivacy", u"Rete");
    finestra.premi(u"optFile1");
    QVERIFY(!finestra.attivo(u"cmdAvvio"));
    prova.dialogo.scrivi(prova.file(u"l'elenco"_s));
    finestra.premi(u"cmdSfoglia");
    finestra.premi(u"cmdAvvio");
    const Foglio foglio = Foglio::leggi(prova.file(u"l'elenco.xls"_s));
    QCOMPARE(foglio.testo(0, 0), u"D'ADDA"_s);
    QCOMPARE(foglio.testo(0, foglio.colonna(u"Indirizzo")), QString()); // the consent is a trainee's
    QCOMPARE(foglio.testo(2, foglio.colonna(u"CAP")), u"00100"_s);
    QCOMPARE(foglio.righe[2][foglio.colonna(u"Data Iscrizione")], QVariant(QDate(2010, 5, 12)));
    QCOMPARE(QDir(prova.cartella.path()).entryList(QDir::Files | QDir::Hidden).size(), 2);
}

void TestFinestraScarico::prospetti()
{
    ProvaScarico prova(u"SOLVARIS"_s);
    prova.impostazioni.ScriviByNome(u"Questionario2K"_s, u"1"_s);
    Pilota finestra(prova.sessione, u"frmUnloadData");
    finestra.premi(u"cmdSelezionaTutto1");
    QVERIFY(finestra.spuntato(u"chkSelezione49") && !finestra.spuntato(u"chkSelezione38"));
    prova.dialogo.scrivi(u"Tutto"_s);
    finestra.premi(u"cmdSalva");
    finestra.spunta(u"chkSelezione38");
    QVERIFY(!finestra.spuntato(u"chkSelezione49"));
    prova.dialogo.detti();
    prova.dialogo.scrivi(u"TUTTO"_s);
    prova.dialogo.scrivi(u"Altro"_s);
    finestra.premi(u"cmdSalva");
    QVERIFY(prova.dialogo.detti().contains(u"Nome già utilizzato"_s));
    finestra.premi(u"cmdSalva");
    QVERIFY(prova.dialogo.detti().isEmpty());
    finestra.scegli(u"cmbNomeProspetto", u"Tutto");
    QVERIFY(finestra.spuntato(u"chkSelezione49") && finestra.spuntato(u"chkSelezione52"));
    finestra.premi(u"cmdDelete");
    QCOMPARE(finestra.voci(u"cmbNomeProspetto"), (QStringList{{}, u"Altro"_s}));
    QVERIFY(!finestra.spuntato(u"chkSelezione52") && !finestra.attivo(u"cmdDelete"));
}

void TestFinestraScarico::nomiRifiutati()
{
    ProvaScarico prova;
    QVERIFY(QFile::link(prova.db.percorso(), prova.file(u"legame.mdb"_s)));
    // A lock of this kind stands against its own process too, as another program's would.
    QFile altro(prova.file(u"altro.mdb"_s));
    struct flock blocco = {};
    blocco.l_type = F_WRLCK;
    QVERIFY(altro.open(QIODevice::WriteOnly) && ::fcntl(altro.handle(), F_OFD_SETLK, &blocco) == 0);
    const QString posta = prova.sessione.cartelle.database + nomeDatabasePosta; // nobody has it open
    QVERIFY(QFile::link(posta, prova.file(u"posta.mdb"_s)));
    const QByteArray archivio = leggiFile(posta);
    const QString allegato = prova.sessione.cartelle.scan() + u"elenco.mdb"_s; // of a registered message
    creaCartella(prova.sessione.cartelle.scan());
    scriviFile(allegato, "x");
    QVERIFY(QFile::link(allegato, prova.file(u"allegato.mdb"_s)));
    Pilota finestra(prova.sessione, u"frmUnloadData");
    finestra.spunta(u"chkSelezione0");
    finestra.premi(u"optFile0");
    const std::pair<QString, QString> casi[]{{u"miaKESTROVA.MDB"_s, u"non è ammesso"_s},
                                             {u"a.accdb"_s, u"non è corretto"_s},
                                             {u"a.xls"_s, u"non è corretto"_s},
                                             {u"altro.mdb"_s, u"aperto da un altro programma"_s},
                                             {u"legame.mdb"_s, u"database in uso"_s},
                                             {u"posta.mdb"_s, u"database dell'ufficio"_s},
                                             {u"allegato.mdb"_s, u"conservato dall'ufficio"_s}};
    for (const auto &[nome, messaggio] : casi) {
        finestra.scrivi(u"txtNomeFile", prova.file(nome));
        finestra.premi(u"cmdAvvio");
        QVERIFY2(prova.dialogo.detti().join(u' ').contains(messaggio), qPrintable(nome));
    }
    QCOMPARE(leggiFile(posta), archivio);
    finestra.scrivi(u"txtNomeFile", prova.file(u"manca/a.mdb"_s));
    QVERIFY(!finestra.attivo(u"cmdAvvio"));

    scriviFile(prova.file(u"aperto.xls"_s), "vecchio");
    scriviFile(prova.file(u".~lock.aperto.xls#"_s), "LibreOffice");
    finestra.premi(u"optFile1");
    finestra.scrivi(u"txtNomeFile", prova.file(u"aperto.xls"_s));
    finestra.premi(u"cmdAvvio");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Il file potrebbe essere aperto da un altro programma!"_s});

    // A workbook gives way to the new one, whatever it holds.
    ScrittoreFogli vecchio(prova.file(u"elenco.xls"_s));
    vecchio.foglio(u"Bilancio"_s, {{u"Cognome"_s}});
    vecchio.concludi();
    finestra.scrivi(u"txtNomeFile", prova.file(u"elenco.xls"_s));
    finestra.premi(u"cmdAvvio");
    const QString detto = prova.dialogo.detti().join(u' ');
    QVERIFY2(detto.startsWith(u"Scarico dati completato"), qPrintable(detto));
    QCOMPARE(nomiFogli(prova.file(u"elenco.xls"_s)), QStringList{prova.sessione.edizione.professionisti});
}

// The next unload takes the last one's place; an old register does so only when the user says so.
void TestFinestraScarico::unVecchioDatabase()
{
    ProvaScarico prova;
    prova.iscritto(u"ROSSI"_s, u"UGO"_s);
    prova.scegliTutti();
    Database(prova.file(), Database::CreaSeManca).esegui(u"CREATE TABLE ragioniere (cd_matr)"_s);
    const QByteArray registro = leggiFile(prova.file());
    Pilota finestra(prova.sessione, u"frmUnloadData");
    finestra.spunta(u"chkSelezione0");
    finestra.premi(u"optFile0");
    finestra.scrivi(u"txtNomeFile", prova.file());
    prova.dialogo.rispondi(Risposta::No);
    finestra.premi(u"cmdAvvio");
    QCOMPARE(prova.dialogo.predefinita(), Risposta::No);
    QCOMPARE(leggiFile(prova.file()), registro);
    prova.dialogo.rispondi(Risposta::Si);
    for (int volte = 0; volte < 2; ++volte) {
        finestra.premi(u"cmdAvvio");
        QVERIFY(prova.dialogo.detti().last().startsWith(u"Scarico dati completato"));
    }
}

void TestFinestraScarico::senzaCartella()
{
    ProvaScarico prova;
    const QByteArray casa = qgetenv("HOME");
    const auto allaFine = qScopeGuard([&] { qputenv("HOME", casa); });
    qputenv("HOME", QFile::encodeName(prova.cartella.path()));
    QVERIFY(QDir(prova.cartella.path()).mkdir(u"Documents"_s));
    prova.iscritto(u"ROSSI"_s, u"UGO"_s);
    prova.scegliTutti();
    Pilota finestra(prova.sessione, u"frmUnloadData");
    for (const int casella : {0, 14, 50, 55})
        finestra.spunta(u"chkSelezione%1"_s.arg(casella));
    finestra.premi(u"optFile0");
    finestra.scrivi(u"txtNomeFile", u"elenco.mdb");
    finestra.premi(u"cmdAvvio");
    const QString fine = prova.dialogo.detti().last();
    QVERIFY2(fine.contains(prova.file(u"Documents/elenco.mdb"_s)) && fine.endsWith(u"serve il file di Excel."),
             qPrintable(fine));
    QVERIFY(QFile::exists(prova.file(u"Documents/elenco.mdb"_s)));
}

void TestFinestraScarico::ogniEdizioneHaLeSueColonne()
{
    const QString elenco = QCoreApplication::applicationDirPath() + u"/unload_columns.txt"_s;
    const QStringList righe = QString::fromUtf8(leggiFile(elenco)).split(u'\n', Qt::SkipEmptyParts);
    for (const QString &riga : righe.mid(1)) {
        QStringList attese = riga.split(u';');
        for (const QString &edizione : attese.takeFirst().split(u' ')) {
            ProvaScarico prova(edizione);
            prova.popola();
            prova.db.esegui(u"DELETE FROM VekGenerali WHERE Nome LIKE 'AttivitaAggiuntiva_'"_s);
            prova.scegliTutti();
            Pilota finestra(prova.sessione, u"frmUnloadData");
            finestra.premi(u"cmdSelezionaTutto1");
            finestra.premi(u"optFile0");
            finestra.scrivi(u"txtNomeFile", prova.file());
            finestra.premi(u"cmdAvvio");
            const QStringList detti = prova.dialogo.detti();
            QVERIFY2(detti.size() == 1 && detti[0].startsWith(u"Scarico dati completato !"),
                     qPrintable(detti.join(u' ')));
            const QStringList colonne = prova.scaricate().at(0).colonne().nomi();
            QCOMPARE(QStringList{edizione} + colonne.mid(0, attese.size()), QStringList{edizione} + attese);
            for (const QString &spunta : colonne.mid(attese.size()))
                QCOMPARE(spunta, spunta.toUpper());
        }
    }
}

PROVA(TestFinestraScarico)
#include "test_unload_window.moc"
