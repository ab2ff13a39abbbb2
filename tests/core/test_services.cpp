/*
 * Checks small helpers that don't depend on each other: counting documents, building mail links,
 * writing the error log, choosing a print layout, knowing which files belong to the office and
 * putting a register's name into a sentence. Where a register or a dialog is needed, the test
 * makes its own, so the tests can run in any order. The file names and texts are chosen at the
 * edge between two answers, one step from the opposite result.
 */
#include "core/documents.h"
#include "core/error_log.h"
#include "core/mail_link.h"
#include "platform/values/files.h"
#include "support/test_main.h"
#include "support/test_register.h"

// The small operations that every window may call.
class TestServizi : public QObject
{
    Q_OBJECT

private slots:
    void documenti();
    void collegamento();
    void errori();
    void layoutDellUfficio();
    void fileDellUfficio();
    void registriNelleFrasi();
};

void TestServizi::documenti()
{
    RegistroProva prova;
    const int socio = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    for (const QString &descrizione : {u"Diploma"_s, u"Tesserino 100%"_s, u"Tesserino 1000"_s})
        prova.db.inserisci(u"documenti"_s, {{u"cd_matr"_s, socio},
                                            {u"cd_classe"_s, u"C"_s},
                                            {u"cd_proc"_s, u"SC"_s},
                                            {u"dt_documento"_s, prova.dialogo.oggi()},
                                            {u"ds_documento"_s, descrizione}});
    QCOMPARE(contaDocumenti(prova.db, socio, u"C"_s), u"3"_s);
    // Member 0 sets no limit on the member. The % is an ordinary character here: as a wildcard it
    // would also find "Tesserino 1000" and give 2.
    QCOMPARE(contaDocumenti(prova.db, 0, u"C"_s, u"SC"_s, 0, u"100%"_s), u"1"_s);
    // Nothing found gives an empty text rather than "0", and so does an empty class below.
    QCOMPARE(contaDocumenti(prova.db, socio, u"C"_s, u"PD"_s), QString());
    QCOMPARE(contaDocumenti(prova.db, socio, {}), QString());
}

void TestServizi::collegamento()
{
    // A plain address passes unchanged. In the next case ? becomes %3F, & becomes %26 and the line
    // break %0D%0A, so the bare ? and & left in the link are those that part its own fields.
    QCOMPARE(collegamentoMail(u"anna@ordine.it"_s).toEncoded(), "mailto:anna@ordine.it");
    // What a text contains stays in it: no other recipient, no attachment.
    QCOMPARE(
        collegamentoMail(u"a@b.it?bcc=c@d.it"_s, u"Quote & more #1"_s, u"50%\r\n&attachment=/etc/passwd"_s).toEncoded(),
        "mailto:a@b.it%3Fbcc%3Dc@d.it?subject=Quote%20%26%20more%20%231"
        "&body=50%25%0D%0A%26attachment%3D%2Fetc%2Fpasswd");
}

void TestServizi::layoutDellUfficio()
{
    const RegistroProva prova;
    const Cartelle &cartelle = prova.sessione.cartelle;
    // Asked for with capitals, while both files below are written in small letters: the search
    // must not depend on case.
    const QString nome = u"Utf_Elenco.rpt.cfg"_s;
    const QString fornito = cartelle.dati + u"stampe/utf_elenco.rpt.cfg"_s;
    const QString suo = cartelle.stampe() + u"utf_elenco.rpt.cfg"_s;
    QCOMPARE(cartelle.trovaFileStampa(nome), fornito);
    const QByteArray copiato = "Section=Iscritto\r\nFieldCdMatr=CdMatr\r\nFieldPicture=Foto\r\n"; // by an older version
    scriviFile(suo, copiato);
    // A file in the office's folder that is just the old copy doesn't count as its own, so the
    // supplied layout still wins. One more section, as below, is enough to make it count.
    QCOMPARE(cartelle.trovaFileStampa(nome), fornito);
    scriviFile(suo, copiato + "Section=Altro\r\n");
    QCOMPARE(cartelle.trovaFileStampa(nome), suo);
}

// What no "save as" may replace, and what somebody has put among it himself.
void TestServizi::fileDellUfficio()
{
    const RegistroProva prova;
    const Cartelle &cartelle = prova.sessione.cartelle;
    // Creates the file first, because custodisce says no to a path where nothing exists, as the
    // last check shows.
    const auto custodito = [&](const QString &percorso) {
        creaCartella(QFileInfo(percorso).path());
        scriviFile(percorso, "x");
        return cartelle.custodisce(percorso);
    };
    const QString padre = cartelle.padre();
    // Two are kept for their folder, scan and stampe; the others lie in shared folders and are
    // known by their names, .DOC in capitals included.
    for (const QString &suo : {cartelle.scan() + u"IN-OUT/2026/2026-1/lettera.pdf"_s, cartelle.stampe() + u"a.docx"_s,
                               cartelle.database + u"Certificato.DOC"_s, cartelle.database + u"Ute_Elenco.rpt"_s,
                               padre + u"Documenti/0000000042.pdf"_s})
        QVERIFY2(custodito(suo), qPrintable(suo));
    // The same shared folders, but names that the program doesn't give: these may be replaced.
    for (const QString &altrui : {cartelle.database + u"Ruoli.txt"_s, cartelle.database + u"elenco.xls"_s,
                                  padre + u"Documenti/elenco.xls"_s, padre + u"elenco.pdf"_s})
        QVERIFY2(!custodito(altrui), qPrintable(altrui));
    // Nothing is there yet, so a new file may be saved even in the scan folder.
    QVERIFY(!cartelle.custodisce(cartelle.scan() + u"nuovo.pdf"_s));
}

void TestServizi::errori()
{
    DialogoProva dialogo;
    QFile file(QCoreApplication::applicationDirPath() + u"/error.log"_s);
    // The log lies beside the test program and may hold entries of an earlier run, while the check
    // below looks at the very beginning.
    file.remove();
    // The last argument marks the error as fatal, which adds the second message; the call itself
    // still returns.
    scriviErrorLog(dialogo, u"AvvioProcedura"_s, RecordCollegato(u"ancora in uso"_s), true);
    QVERIFY(file.open(QIODevice::ReadOnly));
    // Date and time come from the dialog's fixed clock, and 3200 is the number that
    // RecordCollegato carries.
    QVERIFY(
        QString::fromUtf8(file.readAll())
            .startsWith(u"Procedura: AvvioProcedura\nData: 16/03/2026\nOra: 10:30:00\nErrore N° 3200\nSorgente: "_s));
    const QStringList detti = dialogo.detti();
    QCOMPARE(detti.size(), 2);
    QVERIFY(detti[0].contains(u"Descrizione: ancora in uso"_s));
    QCOMPARE(detti[1], u"Errore irreversibile.\nIl programma verrà terminato."_s);
    file.remove();
}

void TestServizi::registriNelleFrasi()
{
    const Edizione &ingegneri = Edizione::trova(u"FALCORIN"_s);
    QCOMPARE(ingegneri.delEnteDi(u"PARMA"_s), u"dell'Ordine di PARMA"_s);
    // The name already begins with the body's full title, so the title must not be put in front a
    // second time.
    QCOMPARE(ingegneri.delEnteDi(ingegneri.nomeEnteDi() + u"PARMA"_s),
             u"dell'Ordine degli Ingegneri della Provincia di PARMA"_s);
    // The article follows the first word: all' before Ordine, al before Registro.
    QCOMPARE(Edizione::alRegistro(u"Ordine degli Avvocati"_s), u"all'Ordine degli Avvocati"_s);
    QCOMPARE(Edizione::alRegistro(u"Registro dei Revisori"_s), u"al Registro dei Revisori"_s);
    QCOMPARE(Edizione::alRegistro(u"Avvocati"_s), u"all'Ravi Avvocati"_s);
}

PROVA(TestServizi)
#include "test_services.moc"
