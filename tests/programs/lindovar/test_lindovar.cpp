/*
 * Runs the report printer as its caller does: a variables file is written, StampaDaVariabili reads
 * it, and the result is a PDF, a document shown on screen or a message. Prova does this for each
 * test, collecting the messages from the scripted dialogue and the shown documents in mostrati.
 * The tests go from the parsing of single lines, through refused starts and the sequence checks of
 * the daily register, to what is printed on the page. A PDF is there at the end only if the run
 * went well, because the caller judges by that.
 */
#include "platform/values/files.h"
#include "prints/data/print_data.h"
#include "prints/data/print_table.h"
#include "programs/lindovar/report_printer.h"
#include "support/impatient_user.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestLindovar : public QObject
{
    Q_OBJECT

private slots:
    void sostituisceSoloUnPdf();
    void variabili();
    void valoriErrati_data();
    void valoriErrati();
    void avvioRifiutato_data();
    void avvioRifiutato();
    void registro_data();
    void registro();
    void registroSuSchermo();
    void registroFermato();
    void reportUtente();
    void elencoFoto();
    void elencoOggetti();
};

namespace {

using Protocolli = std::vector<std::pair<int, QString>>; // number and day

struct Prova : RegistroProva
{
    Prova() { pdf = sessione.cartelle.padre() + u"uscita.pdf"_s; }

    QString report(const QString &nome) const { return sessione.cartelle.trovaFileStampa(nome); }

    // Runs the program's work on a variables file with these lines and returns what the user was told.
    QStringList esegui(const QStringList &righe, const QString &dopoIlPercorso = {})
    {
        // The blanks in the name are deliberate: the path is passed on as one string, with
        // whatever follows it.
        const QString ini = sessione.cartelle.padre() + u"stampa di prova.ini"_s;
        QFile file(ini);
        if (!file.open(QIODevice::WriteOnly))
            return {file.errorString()};
        // CRLF line ends and the local 8-bit encoding, so the reader has to deal with both.
        file.write(righe.join(u"\r\n"_s).toLocal8Bit() + "\r\n");
        file.close();
        // Emptied at each run, so the sizes checked by the tests count the documents of the last
        // run alone.
        mostrati.clear();
        // Called with the finished document when no PDF was asked for. It is moved into mostrati
        // so that its pages can be examined.
        StampaDaVariabili(dialogo, [this](DocumentoStampa documento) {
            mostrati.push_back(std::move(documento));
        }).esegui(ini + dopoIlPercorso);
        return dialogo.detti();
    }

    // The daily register of 9 March 2024 with these numbers, on their days.
    QStringList registro(const Protocolli &protocolli, int modifiche, const QStringList &altro)
    {
        // Made anew at each call, so that a second register in the same test does not find the
        // rows of the first.
        Stampe::creaTabella(sessione, u"ProtGG"_s);
        for (const auto &[numero, giorno] : protocolli) {
            db.inserisci(u"ProtGG"_s, {{u"flag"_s, u"P"_s},
                                       {u"anno"_s, 2024},
                                       {u"id_prot"_s, numero > 0 ? QVariant(numero) : QVariant()},
                                       {u"tipo"_s, u"IN"_s},
                                       {u"dt_protocollo"_s, giorno},
                                       {u"Note"_s, u"Oggetto "_s + QString::number(numero)},
                                       {u"allegatiE"_s, u"lettera.pdf [Impronta:AB12]\r\nallegato.pdf"_s}});
        }
        for (int i = 1; i <= modifiche; ++i) {
            db.inserisci(u"ProtGG"_s, {{u"flag"_s, u"M"_s},
                                       {u"anno"_s, 2024},
                                       {u"id_prot"_s, i},
                                       {u"tipo"_s, u"OUT"_s},
                                       {u"dt_protocollo"_s, u"2024-03-09 10:0%1:00"_s.arg(i)},
                                       {u"allegatiE"_s, u"Modifica "_s + QString::number(i)}});
        }
        return esegui(QStringList{u"ReportPathName="_s + report(u"prot_rgp.rpt"_s),
                                  u"DbPathName="_s + DatabaseLocale::percorso(db), u"Section=Section9"_s,
                                  u"FieldProt=Field5"_s, u"FieldData=Field7"_s, u"SectionSubReport=Section2"_s,
                                  u"FieldNumRec=Field1"_s, u"DataRegIni=09/03/2024"_s, u"DataRegFin=09/03/2024"_s,
                                  u"Intestazione=\"ORDINE \"\"D'ESTE\"\"\""_s}
                      + altro);
    }
    QString testoPdf() const
    {
        QProcess lettore;
        // The dash sends the text to standard output, and -layout keeps words of one printed line
        // together. Without pdftotext the result is empty, and the checks on the text fail.
        lettore.start(u"pdftotext"_s, {u"-layout"_s, pdf, u"-"_s});
        lettore.waitForFinished();
        return QString::fromUtf8(lettore.readAllStandardOutput());
    }

    QString pdf;
    std::vector<DocumentoStampa> mostrati;
};

} // namespace

// Shows how forgiving the reader is with lines that are odd but usable; valoriErrati has those
// that it refuses.
void TestLindovar::variabili()
{
    Variabili v;
    for (const QString &riga :
         {u"; un commento"_s, u"reportpathname=altro.rpt"_s, u" ReportPathName = /una cartella/a=b.rpt "_s,
          u"Intestazione=\"COLLEGIO\""_s, u"ProtIni="_s, u"ProtFin=12abc"_s, u"NumRec=molte"_s, u"CdMatr=2.5"_s,
          u"StampaImmediata=True"_s, u"Debug=0"_s, u"DataRegIni=9/3/2024"_s, u"Section=A"_s, u"Section=B"_s}) {
        v.ImpostaVariabile(riga);
    }
    // The line is split at the first equals sign and both halves are trimmed, so a later one stays
    // in the path.
    QCOMPARE(v.ReportPathName, u"/una cartella/a=b.rpt"_s);
    // The quotes are still there at this stage; they are taken off when the heading is printed.
    QCOMPARE(v.Intestazione, u"\"COLLEGIO\""_s);
    // Numbers are read as far as the digits go: 12abc gives 12, 2.5 gives 2, and nothing or a word
    // gives 0.
    QCOMPARE(v.ProtIni, 0);
    QCOMPARE(v.ProtFin, 12);
    QCOMPARE(v.NumRec, 0);
    QCOMPARE(v.CdMatr, 2);
    QVERIFY(v.StampaImmediata && !v.Debug);
    // Day and month need no leading zero.
    QCOMPARE(v.DataRegIni, QDate(2024, 3, 9));
    // Of two lines with the same name the later one counts.
    QCOMPARE(v.Section, u"B"_s);
}

void TestLindovar::valoriErrati_data()
{
    QTest::addColumn<QString>("riga");
    // Unlike an empty number, an empty date is an error. The others are a day that does not exist,
    // a word that is neither true nor false, and a number too large for an int.
    for (const char *riga : {"DataRegIni=31/02/2024", "DataRegFin=", "StampaImmediata=forse", "CdMatr=99999999999"})
        QTest::newRow(riga) << riga;
}

void TestLindovar::valoriErrati()
{
    QFETCH(QString, riga);
    Variabili v;
    QVERIFY_THROWS_EXCEPTION(Errore, v.ImpostaVariabile(riga));
}

void TestLindovar::avvioRifiutato_data()
{
    QTest::addColumn<QStringList>("righe");
    QTest::addColumn<QStringList>("attesi"); // how each message begins
    const QString mancanti = u"Parametri mancanti o errati!"_s;
    // Variable names are matched with their capitals: written in small letters, this one leaves
    // ReportPathName empty.
    QTest::newRow("report senza nome") << QStringList{u"reportpathname=/x/prot_rgp.rpt"_s}
                                       << QStringList{u"Report [] non definito nel file delle variabili!\r\n"
                                                      "[ReportPathName=]"_s};
    // The message gives the file name alone, so a path with backslashes must be cut correctly on
    // this platform too.
    QTest::newRow("altro report") << QStringList{u"ReportPathName=C:\\Stampe\\elenco.rpt"_s}
                                  << QStringList{u"Report [elenco.rpt] non definito"_s};
    // The report's own name is recognised in capitals as well, so the run gets as far as missing
    // the dates.
    QTest::newRow("registro senza date") << QStringList{u"ReportPathName=/x/PROT_RGP.RPT"_s} << QStringList{mancanti};
    // The faulty line is reported, and then the date that it failed to set is missing, hence two
    // messages.
    QTest::newRow("registro con una data errata")
        << QStringList{u"ReportPathName=/x/prot_rgp.rpt"_s, u"DataRegIni=ieri"_s}
        << QStringList{u"Errore sul file "_s, mancanti};
    // No section or field is named here, and still the run gets as far as opening the report,
    // because this one has default values for them.
    QTest::newRow("foto con la configurazione fornita")
        << QStringList{u"ReportPathName=/x/utf_elenco.rpt"_s}
        << QStringList{u"Errore: Impossibile leggere il report /x/utf_elenco.rpt"_s};
    // Its values after the fault are missing: better no sheet than a wrong one.
    QTest::newRow("report utente con un valore errato")
        << QStringList{u"ReportPathName=/x/duv_c.rpt"_s, u"CdMatr=99999999999"_s} << QStringList{u"Errore sul file "_s};
    QTest::newRow("report che non c'è") << QStringList{u"ReportPathName=/x/duv_c.rpt"_s}
                                        << QStringList{u"Errore: Impossibile leggere il report /x/duv_c.rpt"_s};
}

void TestLindovar::avvioRifiutato()
{
    QFETCH(QStringList, righe);
    QFETCH(QStringList, attesi);
    Prova prova;
    QFile vecchio(prova.pdf); // the caller would take it for this run's
    // Opening it creates an empty file. The program must delete it before giving up, or the last
    // check fails.
    QVERIFY(vecchio.open(QIODevice::WriteOnly));
    // Stands first, so that the path is already known when a faulty line ends the reading.
    const QStringList detti = prova.esegui(QStringList{u"PdfPathName="_s + prova.pdf} + righe);
    QCOMPARE(detti.size(), attesi.size());
    for (qsizetype i = 0; i < attesi.size(); ++i)
        QVERIFY2(detti[i].startsWith(attesi[i]), qPrintable(detti[i]));
    QVERIFY(!QFileInfo::exists(prova.pdf));
}

void TestLindovar::registro_data()
{
    QTest::addColumn<Protocolli>("protocolli");
    QTest::addColumn<int>("modifiche");
    QTest::addColumn<QString>("attesi"); // first number, last number, changes
    QTest::addColumn<QString>("errori");
    const QString giorno = u"2024-03-09"_s;

    QTest::newRow("in ordine") << Protocolli{{7, giorno}, {8, giorno}, {9, giorno}} << 2 << u"7 9 2"_s << QString();
    // One row without a number and limits of 0: a day with changes alone is in order.
    QTest::newRow("solo modifiche") << Protocolli{{0, {}}} << 1 << u"0 0 1"_s << QString();
    // The count goes up by one for each row and does not jump to the number found. Row 4 is
    // expected to be 3 and row 5 to be 4, so one gap gives two messages and the count ends at 4
    // instead of 5.
    QTest::newRow("manca il 3") << Protocolli{{1, giorno}, {2, giorno}, {4, giorno}, {5, giorno}} << 0 << u"1 5 0"_s
                                << u"Protocollo nr. 3 non in sequenza\r\nProtocollo nr. 4 non in sequenza\r\n"
                                   "Errore sul controllo del Protocollo\r\n[Progr]=4  [ProtFin]=5\r\n"_s;
    // The numbers follow on, but the second day is outside the period, which is 9 March alone.
    QTest::newRow("un giorno dopo") << Protocolli{{1, giorno}, {2, u"2024-03-10"_s}} << 0 << u"1 2 0"_s
                                    << u"Data del Protocollo nr. 2 non in sequenza\r\n"_s;
    // One change is in the table and three were announced in NumRec.
    QTest::newRow("modifiche mancanti")
        << Protocolli{{1, giorno}} << 1 << u"1 1 3"_s
        << u"Errore sul controllo dei Protocolli modificati\r\n[Progr]=1  [Parametro NumRec]=3\r\n"_s;
    // With no row to read the count stays at -1, which cannot match the last number announced.
    QTest::newRow("nessuna riga") << Protocolli{} << 0 << u"1 1 0"_s
                                  << u"Errore sul controllo del Protocollo\r\n[Progr]=-1  [ProtFin]=1\r\n"_s;
}

void TestLindovar::registro()
{
    QFETCH(Protocolli, protocolli);
    QFETCH(int, modifiche);
    QFETCH(QString, attesi);
    QFETCH(QString, errori);
    Prova prova;
    const QStringList numeri = attesi.split(u' ');
    const QStringList detti = prova.registro(protocolli, modifiche,
                                             {u"PdfPathName="_s + prova.pdf, u"ProtIni="_s + numeri[0],
                                              u"ProtFin="_s + numeri[1], u"NumRec="_s + numeri[2]});
    if (!errori.isEmpty()) {
        // The faults are gathered into one message instead of being shown one by one, and no PDF
        // may be left behind.
        QCOMPARE(detti, QStringList{errori + u"\r\nOperazione interrotta"_s});
        QVERIFY(!QFileInfo::exists(prova.pdf));
        return;
    }
    QCOMPARE(detti, QStringList());
    const QString testo = prova.testoPdf();
    QVERIFY2(testo.contains(u"ORDINE \"D'ESTE\""_s) && testo.contains(u"del 09/03/2024"_s), qPrintable(testo));
    // The row without a number is passed over, as it need not appear in the list.
    for (const auto &[numero, giorno] : protocolli)
        QVERIFY(numero == 0 || testo.contains(u"Oggetto "_s + QString::number(numero)));
    for (int i = 1; i <= modifiche; ++i)
        QVERIFY(testo.contains(u"Modifica "_s + QString::number(i)));
}

// Without a file the report is shown, and what is out of line is told beside it.
void TestLindovar::registroSuSchermo()
{
    Prova prova;
    const QStringList numeri{u"ProtIni=1"_s, u"ProtFin=2"_s, u"NumRec=0"_s};
    QCOMPARE(prova.registro({{1, u"2024-03-09"_s}, {2, u"2024-03-09"_s}}, 0, numeri), QStringList());
    QCOMPARE(prova.mostrati.size(), size_t(1));
    // The second row is 3 where 2 is expected. As two rows were counted and ProtFin is 2, the
    // check at the end has nothing to add.
    QCOMPARE(prova.registro({{1, u"2024-03-09"_s}, {3, u"2024-03-09"_s}}, 0, numeri),
             QStringList{u"Protocollo nr. 2 non in sequenza\r\n\r\nOperazione interrotta"_s});
    // This is the second run's document, since esegui emptied the list: on screen a fault does not
    // hold the report back.
    QCOMPARE(prova.mostrati.size(), size_t(1));
}

void TestLindovar::registroFermato()
{
    Prova prova;
    const UtenteImpaziente utente;
    const QStringList numeri{u"PdfPathName="_s + prova.pdf, u"ProtIni=1"_s, u"ProtFin=2"_s, u"NumRec=0"_s};
    // With a full stop this is the notice of a stopped run; the reports of faults end in the same
    // words without it.
    QCOMPARE(prova.registro({{1, u"2024-03-09"_s}, {2, u"2024-03-09"_s}}, 0, numeri),
             QStringList{u"Operazione interrotta."_s});
    QVERIFY(!QFileInfo::exists(prova.pdf));
}

void TestLindovar::reportUtente()
{
    Prova prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    const int membro = prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
    const QStringList righe{u"ReportPathName="_s + prova.report(u"duv_c_dati.rpt"_s),
                            u"DbPathName="_s + prova.db.percorso(),
                            u"PdfPathName="_s + prova.pdf,
                            u"StampaImmediata=False"_s,
                            u"CdMatr="_s + QString::number(membro),
                            u"NrIscrizione=\"A 102\""_s,
                            u"Intestazione=\"COLLEGIO\""_s};
    // What follows the comma after the path must be ignored and not taken as part of the file's
    // name.
    QCOMPARE(prova.esegui(righe, u",altro\taltro"_s), QStringList());
    const QString testo = prova.testoPdf();
    QVERIFY2(testo.contains(u"BIANCHI UGO"_s) && testo.contains(u"N. iscr. A 102"_s), qPrintable(testo));
    // Both members are in the register, so this shows that CdMatr picked one.
    QVERIFY(!testo.contains(u"ROSSI"_s));
}

void TestLindovar::elencoFoto()
{
    Prova prova;
    for (const QString &cognome : {u"ROSSI"_s, u"BIANCHI"_s, u"VERDI"_s})
        prova.iscritto(cognome, u"UGO"_s, {{u"ds_ind_res"_s, u"VIA "_s + cognome}});
    // Member 1 agrees to the photo but not to the address, member 3 to both, and member 2 has no
    // row, which counts as a refusal.
    prova.db.eseguiTutti(
        u"INSERT INTO tb_privacy VALUES (1, 'Albo'); INSERT INTO privacy (id, classe, cd_matr, aut_foto, "
        "aut_res) VALUES (1, 'C', 1, 1, 0), (1, 'C', 3, 1, 1)"_s);
    Stampe::creaQStampa(prova.sessione, {.situazione = {u"IS"_s}, .profilo = 1});
    // Two to three in shape: at a height of 27 mm the width must be 27 * 60 / 90 = 18 mm, the
    // number expected after the file's name.
    QImage foto(60, 90, QImage::Format_RGB32);
    foto.fill(Qt::darkGreen);
    for (const int membro : {1, 2}) // the third has none, the second did not agree to its use
        QVERIFY(foto.save(prova.sessione.cartelle.tesserini() + u"C%1.jpg"_s.arg(membro)));

    const QStringList righe{u"ReportPathName="_s + prova.report(u"Utf_Elenco.rpt"_s),
                            u"DbPathName="_s + DatabaseLocale::percorso(prova.db),
                            u"CartellaFoto="_s + prova.sessione.cartelle.tesserini()};
    QCOMPARE(prova.esegui(righe), QStringList());
    QCOMPARE(prova.mostrati.size(), size_t(1));
    QStringList foto1;
    QStringList indirizzi;
    // Reads the marks drawn on the first page, where an image carries its file's path as text and
    // its area in millimetres.
    for (const Segno &segno : prova.mostrati[0].segni(0)) {
        if (segno.testo.startsWith(u"VIA "))
            indirizzi << segno.testo;
        if (segno.tipo == Segno::Immagine)
            foto1 << QFileInfo(segno.testo).fileName() + u' ' + QString::number(segno.area.width());
    }
    QCOMPARE(foto1, QStringList{u"C1.jpg 18"_s}); // 27 mm high, as the layout says
    // The three addresses are in the register, but VERDI is the one who agreed to have his
    // printed.
    QCOMPARE(indirizzi, QStringList{u"VIA VERDI"_s});

    QCOMPARE(prova.esegui(righe + QStringList{u"Section=Altra"_s, u"Intestazione=\"ORDINE\""_s}),
             QStringList()); // the configuration has the last word
    // The heading is the first mark on the page, and its quotes are gone.
    QCOMPARE(prova.mostrati.back().segni(0).front().testo, u"ORDINE"_s);
}

void TestLindovar::elencoOggetti()
{
    Prova prova;
    // The supplied report is read before the copy is written. The copy differs by a comment line,
    // which the reader must skip.
    scriviFile(prova.sessione.cartelle.stampe() + u"prot_rgp.rpt"_s,
               "# dell'ufficio\n" + leggiFile(prova.report(u"prot_rgp.rpt"_s)));
    prova.registro({{1, u"2024-03-09"_s}}, 0, {u"ProtIni=1"_s, u"ProtFin=1"_s, u"Debug=True"_s});
    // The path is looked up again, because the copy just written may now be the one found, and the
    // listing is written beside the report in use.
    QFile file(prova.report(u"prot_rgp.rpt"_s) + u".debug"_s);
    QVERIFY(file.open(QIODevice::ReadOnly));
    const QString testo = QString::fromLocal8Bit(file.readAll());
    QVERIFY2(testo.contains(u"Sezione: Section9\r\nCampo: Field5 - Tipo: 1\r\n"_s), qPrintable(testo));
    QVERIFY(testo.contains(u"Campo: Subreport1 - Tipo: 5\r\n"_s));
    // The objects of the subreport come after a blank line, under headings of their own.
    QVERIFY(testo.contains(u"\r\n\r\nSezione Subreport: Section1\r\nCampo Subreport: "_s));
}

void TestLindovar::sostituisceSoloUnPdf()
{
    Prova prova;
    // A database lies where the PDF should go, as after a mistyped path. The program has to look
    // at the content before replacing a file, and the table must still be there afterwards.
    Database(prova.pdf, Database::CreaSeManca).esegui(u"CREATE TABLE preziosa (dato TEXT)"_s);
    QVERIFY(prova.esegui({u"PdfPathName="_s + prova.pdf}).join(u' ').contains(u"non è un PDF"_s));
    QVERIFY(Database(prova.pdf).esisteTabella(u"preziosa"_s));
}

PROVA(TestLindovar)
#include "test_lindovar.moc"
