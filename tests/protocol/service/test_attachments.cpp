#include "core/setting_names.h"
#include "platform/mail/message.h"
#include "platform/values/files.h"
#include "protocol/service/attachments.h"
#include "protocol/service/fingerprint.h"
#include "protocol/service/folders.h"
#include "protocol/service/invoice_view.h"
#include "protocol/service/message_stamp.h"
#include "protocol/service/page_images.h"
#include "protocol/service/scanning.h"
#include "support/sample_pdf.h"
#include "support/signed_content.h"
#include "support/stand_in.h"
#include "support/test_entries.h"
#include "support/test_main.h"

using namespace Protocollo;

namespace {

const Chiave voce42{2026, 0, 42, u"IN"_s};
const QDate giorno(2026, 3, 16);
const QString timbro42 = u"Cod.IPA: ord_bo - Cod.Registro: IN - Prot.N. 0000042 del 16/03/2026"_s;

struct Ufficio : RegistroProva
{
    explicit Ufficio(const QString &segnatura = u"T|6|8|N|0|"_s, const QString &cliente = {})
        : RegistroProva(u"TESSAVORNE"_s, cliente)
    {
        sessione.collegio.codiceIpa = u"ord_bo"_s;
        impostazioni.imposta(Impostazioni::ProtocolloInformatico, 1);
        impostazioni.ScriviByNome(u"ProtocolloSegnatura"_s, segnatura, u"<DatiAgg>Copia conforme<Altro>"_s);
    }
    QString percorso(const QString &nome) const { return sessione.cartelle.scan() + u"IN-OUT/2026/2026-42/"_s + nome; }
    QString testoDi(const QString &nome) const { return testoDelPdf(leggiFile(percorso(nome))).simplified(); }
    QStringList inCartella() const
    {
        return QDir(percorso({})).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
    }
    bool sigillato(const QString &nome) const
    {
        return leggiFile(percorso(nome + u".sha256"_s))
               == QCryptographicHash::hash(leggiFile(percorso(nome)), QCryptographicHash::Sha256).toHex().toUpper()
                      + "\r\n";
    }
};

void salva(cDocumento &documento, const Classificazione &classificazione = {})
{
    Deposito deposito = documento.SalvaAllegati(classificazione);
    deposito.metti();
    deposito.conferma();
    documento.EliminaTemp();
}

// Presses "Interrompi" as soon as the bar of the third page moves.
struct FermaAllaTerza : QObject
{
    bool eventFilter(QObject *oggetto, QEvent *evento) override
    {
        auto *avanzamento = qobject_cast<QProgressDialog *>(oggetto);
        auto *barra =
            avanzamento && evento->type() == QEvent::ChildAdded ? avanzamento->findChild<QProgressBar *>() : nullptr;
        if (barra && avanzamento->labelText().endsWith(u" 3"))
            connect(barra, &QProgressBar::valueChanged, avanzamento, &QProgressDialog::cancel, Qt::UniqueConnection);
        return false;
    }
};

} // namespace

class TestAttachments : public QObject
{
    Q_OBJECT

private slots:
    void aNewEntryGetsItsFilesStampedAndSealed()
    {
        Ufficio ufficio;
        cDocumento documento(ufficio.sessione, {2026, 0, 0, u"IN"_s}, {}, true);
        const QString copia = documento.NuovoAllegato(u"lettera.pdf"_s, pdfDiProva()).FullPathName;
        documento.NuovoAllegato(u"rotto.PDF"_s, "%PDF-1.4 e poi niente");
        documento.NuovoAllegato(u"Segnatura_1.xml"_s, {});
        QCOMPARE(rifiutoDi([&] { documento.NuovoAllegato(u"LETTERA.pdf"_s, "x"); }),
                 u"Esiste già un allegato con lo stesso nome!"_s);
        QVERIFY(!rifiutoDi([&] { documento.NuovoAllegato(u"../fuori.txt"_s, "x"); }).isEmpty());
        QVERIFY(rifiutoDi([&] { documento.NuovoAllegato(u"/non/esiste.pdf"_s); }).contains(u"esiste.pdf"));
        QCOMPARE(documento.TrovaAllegati(), 3);
        QVERIFY(documento.Modifiche().startsWith(u"Inserito allegato [lettera.pdf]\r\nInserito"));

        documento.numera(voce42, giorno);
        salva(documento);
        QCOMPARE(ufficio.dialogo.detti(),
                 QStringList{u"L'allegato 'rotto.PDF' viene archiviato senza segnatura: il file è danneggiato."_s});
        QCOMPARE(ufficio.testoDi(u"lettera.pdf"_s), u"Gentile collega "_s + timbro42);
        QCOMPARE(leggiFile(ufficio.percorso(u"rotto.PDF"_s)), "%PDF-1.4 e poi niente");
        QCOMPARE(documento.nomi(), QStringList({u"lettera.pdf"_s, u"rotto.PDF"_s, u"Segnatura_1.xml"_s}));
        QVERIFY(std::ranges::all_of(documento.nomi(), [&](const QString &nome) { return ufficio.sigillato(nome); }));
        QCOMPARE(ufficio.inCartella().size(), 6);
        QVERIFY(documento.flSegnatura() && !QFile::exists(copia));
        documento.TrovaAllegati(true);
        QCOMPARE(documento.allegati()[0].Impronta, improntaArchiviata(ufficio.percorso(u"lettera.pdf"_s)));
    }

    void aSaveThatFailsLeavesTheFolderAsItWas()
    {
        Ufficio ufficio(u"T|6|8|N|1|"_s);
        cDocumento documento(ufficio.sessione, voce42, giorno, true);
        documento.NuovoAllegato(u"lettera.pdf"_s, pdfDiProva());
        documento.SalvaAllegati().metti();
        QVERIFY(!QFile::exists(ufficio.percorso({})));

        salva(documento);
        const QByteArray prima = leggiFile(ufficio.percorso(u"lettera.pdf"_s));
        documento.NuovoAllegato(u"altro.txt"_s, "x");
        documento.numera(voce42, giorno.addDays(1));
        documento.SalvaAllegati().metti();
        QCOMPARE(ufficio.inCartella(), QStringList({u"lettera.pdf"_s, u"lettera.pdf.sha256"_s}));
        QVERIFY(leggiFile(ufficio.percorso(u"lettera.pdf"_s)) == prima && ufficio.sigillato(u"lettera.pdf"_s));

        documento.numera(voce42, giorno);
        salva(documento); // the register has printed its fingerprint
        QCOMPARE(leggiFile(ufficio.percorso(u"lettera.pdf"_s)), prima);
        documento.numera(voce42, giorno.addDays(1));
        salva(documento);
        QCOMPARE(ufficio.testoDi(u"lettera.pdf"_s),
                 u"Gentile collega "_s + QString(timbro42).replace(u"16/"_s, u"17/"_s) + u" ."_s);
        QVERIFY(ufficio.sigillato(u"lettera.pdf"_s));
    }

    void aSavedFileIsRemovedAndLoggedAtOnce()
    {
        Ufficio ufficio;
        cDocumento documento(ufficio.sessione, voce42, giorno);
        documento.NuovoAllegato(u"lettera.pdf"_s, pdfDiProva());
        salva(documento);
        salva(documento);
        QCOMPARE(ufficio.testoDi(u"lettera.pdf"_s).count(timbro42), 1);

        documento.NuovoAllegato(u"nota.txt"_s, "x");
        documento.RimuoviAllegato(u"lettera.pdf"_s);
        documento.RimuoviAllegato(u"nota.txt"_s);
        QCOMPARE(ufficio.inCartella(), QStringList());
        QCOMPARE(colonnaDi(ufficio.db, u"SELECT modifica FROM prot_reg_mod WHERE id_prot = 42"_s),
                 QStringList{u"ALLEGATI:\r\nRimosso allegato [lettera.pdf]\r\n"_s});
        QCOMPARE(documento.Modifiche(), u"Inserito allegato [nota.txt]\r\nRimosso allegato [nota.txt]\r\n"_s);
    }

    void theSettingChoosesTheStamp_data()
    {
        QTest::addColumn<QString>("segnatura");
        QTest::addColumn<QString>("cliente");
        QTest::addColumn<QString>("testo");
        QTest::addColumn<QString>("detto");
        const auto caso = [](const QString &segnatura, const QString &testo, const QString &detto = {},
                             const QString &cliente = {}) {
            QTest::newRow(qPrintable(u'=' + segnatura + cliente)) << segnatura << cliente << testo << detto;
        };
        const QString riga = QString(timbro42).replace(u"42 "_s, u"42/E "_s);
        caso({}, {});
        caso(u" | | |N|0|"_s, {});
        caso(u"M| | |N|0|"_s, {});
        caso(u"T|1|8|N|0|A"_s, riga + u" - Città - Quote"_s);
        caso(u"T|1|8|N|0|U"_s, riga + u" - Segreteria"_s);
        caso(u"T|1|8|N|0|D"_s, riga + u" Copia conforme"_s);
        caso(u"T|1|8|N|0|"_s, riga + u" - Area: X Y -"_s, {}, u"QZA-26"_s);
        caso(u"N|2,5|1|N|0|A"_s,
             u"ORDINE Cod.Amministrazione: ord_bo Cod.Registro: IN Prot.N. 0000042/E del 16/03/2026"_s);
        caso(u"T|1|8|N|0|Z"_s, {}, u"Segnatura: parametro dati aggiuntivi non previsto! Z"_s);
        caso(u"Q|1|8|N"_s, {},
             u"Attenzione, parametri errati sulla assegnazione automatica della segnatura su file PDF!"_s);
    }
    void theSettingChoosesTheStamp()
    {
        QFETCH(QString, segnatura);
        QFETCH(QString, cliente);
        Ufficio ufficio(segnatura, cliente);
        ufficio.sessione.collegio.nome = u"ORDINE"_s;
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloSigla, u"/E"_s);
        ufficio.db.eseguiTutti(u"INSERT INTO prot_uo (id_uo, descrizione) VALUES (3, 'Segreteria');"
                               "INSERT INTO prot_workflow (id_workflow, ds_sigla) VALUES (1, 'Y'), (2, 'X');"
                               "INSERT INTO prot_contenuti (id, descr, id_workflow) "
                               "VALUES (1, 'Quote', 1), (2, 'Città', 2), (3, 'Quote', 1), (4, 'Altro', NULL)"_s);
        cDocumento documento(ufficio.sessione, voce42, giorno);
        documento.NuovoAllegato(u"a.pdf"_s, pdfDiProva({{}}));
        salva(documento, {{1, 2, 3}, 3});
        QTEST(ufficio.testoDi(u"a.pdf"_s), "testo");
        QTEST(ufficio.dialogo.detti().join(u'|'), "detto");
    }

    void aMessageGetsOneBoxBeforeItsText()
    {
        Ufficio ufficio(u" | | |S|0|"_s);
        cDocumento documento(ufficio.sessione, voce42, giorno);
        documento.NuovoAllegato(u"m.eml"_s, Posta::Messaggio{.oggetto = u"Già"_s,
                                                             .testo = u"a <b> è\nc"_s,
                                                             .allegati = {{u"x.pdf"_s, u"application/pdf"_s, "%PDF\0"}}}
                                                .eml());
        salva(documento);
        const QByteArray eml = leggiFile(ufficio.percorso(u"m.eml"_s));
        const Posta::Messaggio letto = Posta::Messaggio::leggi(eml);
        QVERIFY2(letto.html.contains(u"<protocollo>"_s + timbro42 + u"</protocollo>"_s)
                     && letto.html.endsWith(u"a &lt;b&gt; è<br>c"),
                 qPrintable(letto.html));
        QCOMPARE(letto.oggetto + letto.testo + letto.allegati.value(0).nome, u"Giàa <b> è\ncx.pdf"_s);

        QCOMPARE(*SegnaturaEml(eml, timbro42), eml);
        const QString rifatto = Posta::Messaggio::leggi(*SegnaturaEml(eml, u"A & B"_s)).html;
        QCOMPARE(rifatto, QString(letto.html).replace(timbro42, u"A &amp; B"_s));
        const QByteArray guasto = Posta::Messaggio{.html = QString(rifatto).remove(u"</protocollo>"_s)}.eml();
        QVERIFY(!SegnaturaEml({}, u"C"_s));
        cDocumento seguente(ufficio.sessione, {2026, 0, 43, u"IN"_s}, giorno, true);
        seguente.NuovoAllegato(u"g.eml"_s, guasto);
        ufficio.dialogo.rispondi(Risposta::No);
        seguente.chiediSegnature();
        salva(seguente);
        QCOMPARE(leggiFile(seguente.allegato(u"g.eml"_s).FullPathName), guasto);
    }

    void whatASignatureCoversIsNotTouched()
    {
        const QByteArray firmato = "--f\r\nContent-Type: text/html\r\n\r\n<p>Certificato</p>\r\n"
                                   "--f\r\nContent-Type: application/pkcs7-signature\r\n\r\nfirma\r\n--f--\r\n";
        QByteArray eml = "Subject: PEC\r\nContent-Type: multipart/signed; boundary=f\r\n\r\n" + firmato;
        for (const QString &testo : {u"Primo"_s, u"Secondo"_s})
            eml = *SegnaturaEml(eml, testo);
        QVERIFY2(eml.contains(firmato) && eml.contains("multipart/signed"), eml.constData());
        const QString html = Posta::Messaggio::leggi(eml).html;
        QVERIFY(html.contains(u"Secondo") && !html.contains(u"Primo"));
    }

    void theStampingScannerFilesWhatItScans()
    {
        Ufficio ufficio(u"M| | |N|0|"_s);
        cDocumento documento(ufficio.sessione, voce42, giorno, true);
        QVERIFY(documento.flMicroREI() && documento.AttivaProtocollazione());
        documento.NuovoAllegato(u"a.pdf"_s, pdfDiProva());
        salva(documento);
        const QString timbro = u"Cod.Ente: ord_bo - IN - Prot.N. 0000042 del 16/03/2026"_s;
        QCOMPARE(ufficio.testoDi(u"Prot.42-2026.pdf"_s).count(timbro), 10);

        QVERIFY(documento.AttivaProtocollazione(u"a.pdf"_s));
        QVERIFY(ufficio.testoDi(u"a.pdf"_s).startsWith(u"Gentile collega") && ufficio.sigillato(u"a.pdf"_s));
        QCOMPARE(ufficio.testoDi(u"a.pdf"_s).count(timbro), 10);
        QVERIFY(ufficio.db.esiste(u"SELECT 1 FROM prot_reg_mod WHERE modifica LIKE '%Aggiornato allegato [a.pdf]%'"_s));

        // Neither a colleague's paper nor a file that can't take more pages gives way to the next one.
        cDocumento delCollega(ufficio.sessione, voce42, giorno);
        delCollega.aggiungiScansione(pdfDiProva());
        const QByteArray firmato = "0\x80 firma " + pdfDiProva(); // its pages can be read, but not changed
        scriviFile(ufficio.percorso(u"a.pdf.p7m"_s), firmato);
        scriviFile(ufficio.percorso(u"a.pdf"_s), "guasto");
        for (const QString &nome : {u"a.pdf"_s, u"a.pdf.p7m"_s})
            documento.aggiungiScansione(pdfDiProva(), nome);
        const QString detti = ufficio.dialogo.detti().join(u' ');
        QVERIFY2(detti.contains(u"a parte. Allegato 'a.pdf': il file è danneggiato")
                     && detti.contains(u"a parte. Allegato 'a.pdf.p7m': il file non è un PDF"),
                 qPrintable(detti));
        QCOMPARE(documento.nomi().filter(u"Prot.42-2026"_s).size(), 4);
        QCOMPARE(leggiFile(ufficio.percorso(u"a.pdf"_s)), "guasto");
        QCOMPARE(leggiFile(ufficio.percorso(u"a.pdf.p7m"_s)), firmato);
    }

    void aScanThatIsStoppedReplacesNothing()
    {
        Ufficio ufficio(u"M| | |N|0|"_s);
        cDocumento documento(ufficio.sessione, voce42, giorno, true);
        documento.NuovoAllegato(u"a.pdf"_s, pdfDiProva());
        salva(documento);
        FermaAllaTerza mano;
        qApp->installEventFilter(&mano);
        QVERIFY(!documento.AttivaProtocollazione(u"a.pdf"_s));
        QVERIFY(ufficio.testoDi(u"a.pdf"_s).startsWith(u"Gentile collega"));
    }

    void anInstalledScanningToolIsUsedInstead()
    {
        RegistroProva prova;
        const QTemporaryDir cartella(QDir::tempPath() + u"/con spazi XXXXXX"_s);
        prova.sessione.cartelle.programma = cartella.path() + u'/';
        prova.impostazioni.imposta(Impostazioni::ProtocolloScanner, 2);
        const Controfigura pannello(u"frmScanner", Passaggio{.dati = Scanner::Opzioni{}, .confermato = true});
        for (const Risposta risposta : {Risposta::Si, Risposta::Si, Risposta::No}) // scan; one more sheet; no more
            prova.dialogo.rispondi(risposta);
        QCOMPARE(testoDelPdf(leggiFile(scansionaDocumento(prova.sessione, cartella.path()))).count(u'\f'), 2);

        QCOMPARE(pannello.aperture(), 1);

        const QString strumento = cartella.filePath(u"VekScanNet/VekScanNet.exe"_s);
        creaCartella(QFileInfo(strumento).path());
        scriviFile(strumento, "#!/bin/sh\necho \"$1 $2 $3\" > \"${4#/path=}/${5#/filename=}\"\n");
        QFile::setPermissions(strumento, QFile::ReadOwner | QFile::ExeOwner);
        prova.dialogo.rispondi(Risposta::Si);
        const QString fatto = scansionaDocumento(prova.sessione, cartella.path());
        QCOMPARE(fatto, cartella.filePath(u"Doc20260316103000.pdf"_s));
        QCOMPARE(leggiFile(fatto), "/src=1 /showimg=true /askfilename=false\n");
    }

    void pagesBelongToOneEntryOnly()
    {
        RegistroProva prova;
        const Chiave dodici{2026, 0, 12, u"IN"_s};
        cVekscan altre(prova.sessione, {2026, 0, 125, u"IN"_s});
        cVekscan nuove(prova.sessione);
        for (const int larga : {10, 20, 30})
            nuove.aggiungi(QImage(larga, 10, QImage::Format_RGB32));
        altre.aggiungi(QImage(5, 5, QImage::Format_RGB32));
        cVekscan sue(prova.sessione, dodici);
        nuove.Salva(dodici).metti();
        QCOMPARE(sue.NumPagine(), 0);

        Deposito deposito = nuove.Salva(dodici);
        deposito.metti();
        deposito.conferma();
        sue.togli(1);
        QCOMPARE(sue.pagine().last(), prova.sessione.cartelle.scan() + u"2026-00-12-002.pic"_s);
        QCOMPARE(QImage::fromData(leggiFile(sue.pagine().last())).width(), 30);
        scriviFile(prova.sessione.cartelle.scan() + u"2026-00-12-070.pic"_s, {});
        sue.Elimina();
        QCOMPARE(QDir(prova.sessione.cartelle.scan()).entryList(QDir::Files), QStringList{u"2026-00-125-001.pic"_s});
    }

    void anInvoiceIsShownByThePublishedSheetOrByOurs()
    {
        RegistroProva prova;
        const QString file = prova.sessione.cartelle.scan() + u"fattura.XML"_s;
        const auto mostra = [&](const QByteArray &formato, const QByteArray &prologo = {}) {
            scriviFile(file,
                       prologo
                           + "<p:FatturaElettronica xmlns:p='urn:f'><FatturaElettronicaHeader><DatiTrasmissione>"
                             "<FormatoTrasmissione>"
                           + formato
                           + "</FormatoTrasmissione></DatiTrasmissione><CedentePrestatore>"
                             "<DatiAnagrafici><Anagrafica><Denominazione>A "
                             "&lt;b&gt;</Denominazione></Anagrafica></DatiAnagrafici>"
                             "</CedentePrestatore></FatturaElettronicaHeader><FatturaElettronicaBody><DatiGenerali>"
                             "<DatiGeneraliDocumento><Data>2026-03-01</Data><ImportoTotaleDocumento>1234.50</"
                             "ImportoTotaleDocumento>"
                             "</DatiGeneraliDocumento></DatiGenerali></FatturaElettronicaBody></p:FatturaElettronica>");
            const QString pagina = AllegatoFatturaPA(prova.sessione, file);
            return pagina.isEmpty() ? QByteArray() : leggiFile(pagina);
        };
        const QByteArray nostra = mostra("FPR12");
        QVERIFY2(nostra.contains("A &lt;b&gt;") && nostra.contains("01/03/2026") && nostra.contains("1.234,50"),
                 nostra.constData());
        scriviFile(prova.sessione.cartelle.database + u"FE16_fatturaordinaria_v1.2.1.xsl"_s,
                   "<p xsl:version='1.0' xmlns:xsl='http://www.w3.org/1999/XSL/Transform'>Ufficiale</p>");
        QVERIFY(mostra("FPR12").contains("Ufficiale"));
        const QByteArray fattura = leggiFile(file);
        scriviFile(file + u".p7m"_s, firmato(fattura));
        QVERIFY(leggiFile(AllegatoFatturaPA(prova.sessione, file + u".p7m"_s)).contains("Ufficiale"));
        scriviFile(file + u".p7m"_s, fattura);
        QCOMPARE(AllegatoFatturaPA(prova.sessione, file + u".p7m"_s), QString());
        QVERIFY(mostra("FPR12", "<!DOCTYPE f [<!ELEMENT a ANY>]>").contains("Ufficiale"));
        for (const char *entita : {"<!DOCTYPE f [<!ENTITY a 'aaa'>]>", "<!DOCTYPE f [<!ENTITY % a 'aaa'>]>"})
            QVERIFY2(mostra("FPR12", entita).isEmpty(), entita);
        QVERIFY(mostra("<").isEmpty() && prova.dialogo.detti().isEmpty());
        QVERIFY(mostra("FSM10").isEmpty());
        QCOMPARE(prova.dialogo.detti(), QStringList{u"Formato della fattura non previsto!"_s});
    }
};

PROVA(TestAttachments)
#include "test_attachments.moc"
