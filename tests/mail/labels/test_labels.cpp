#include "core/setting_names.h"
#include "mail/labels/booking/bookings.h"
#include "mail/labels/output/protocol_labels.h"
#include "platform/documents/libreoffice.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/values/files.h"
#include "support/driver.h"
#include "support/pdf_pages.h"
#include "support/print_server.h"
#include "support/test_entries.h"
#include "support/test_main.h"
#include "ui/report_preview.h"

using namespace Etichette;

class TestEtichette : public QObject
{
    Q_OBJECT

private slots:
    void init() { QSettings().clear(); }
    void unaSpedizione();
    void foglioConIntervalli();
    void documentiCollegati();
    void formati();
    void unClicSceglieTutto();
    void protocollo();
    void rigaDelCliente_data();
    void rigaDelCliente();
    void protocolloSullaStampante();
};

namespace {

// The first one has the highest postcode.
RichiestaEtichette iscritti(RegistroProva &prova, int quanti)
{
    RichiestaEtichette tutti;
    for (int i = 1; i <= quanti; ++i) {
        tutti.chiavi << prova.iscritto(u"SOCIO%1"_s.arg(i), u"MARIA FRANCESCA"_s,
                                       {{u"fl_recapito"_s, u"1"_s},
                                        {u"ds_presso_studio"_s, u"STUDIO TECNICO ASSOCIATO"_s},
                                        {u"ds_ind_studio"_s, u"VIALE DEI MARTIRI DELLA LIBERTA E DELLA PACE 128"_s},
                                        {u"cd_cap_studio"_s, 40200 - i},
                                        {u"ds_comune_studio"_s, u"BOLOGNA"_s},
                                        {u"cd_sg_prov_studio"_s, u"BO"_s}});
    }
    return tutti;
}

std::vector<PaginaPdf> pagineMostrate(RegistroProva &prova)
{
    const QTemporaryDir cartella;
    LibreOffice::converti(prova.dialogo.documenti().value(0), cartella.filePath(u"a.pdf"_s));
    return pagineDelPdf(leggiFile(cartella.filePath(u"a.pdf"_s)));
}

bool indirizzoIntero(const PaginaPdf &pagina, const QRectF &etichetta, int socio)
{
    const QString testo = pagina.testoIn(etichetta.adjusted(4.5, 0, -4.5, 0));
    return testo.contains(u"SOCIO%1 MARIA FRANCESCA"_s.arg(socio)) && testo.contains(u"PACE 128")
           && testo.contains(u"%1 BOLOGNA (BO)"_s.arg(40200 - socio));
}

Protocollo::EtichetteProtocollo voce42(RegistroProva &prova, int posto, const QVariantMap &altro = {})
{
    registra(prova, {.anno = 2026, .mese = 0, .numero = 42, .tipo = u"IN"_s}, altro);
    return {{prova.dialogo.oggi(), prova.dialogo.oggi(), 42, 42}, posto};
}

} // namespace

void TestEtichette::unaSpedizione()
{
    RegistroProva prova;
    PrenotaDaElenco(prova.sessione, u"C"_s, iscritti(prova, 25), u"R"_s);
    QCOMPARE(Pilota(prova.sessione, u"frmetch4").testo(u"lcosti4"), u"140,00");
    PrenotaDaElenco(prova.sessione, u"C"_s, {.chiavi = {1}}, u"OR"_s);

    Pilota menu(prova.sessione, u"frmetch");
    menu.scegli(u"Option3D1", u"Raccomandata");
    menu.quandoSiApre(u"frmetch2", [](Pilota &ordine) {
        ordine.apriRiga(u"List1", 0);
        ordine.scegli(u"List1", u"COMUNE");
        ordine.premi(u"somma");
        ordine.premi(u"cmdconferma");
    });
    menu.premi(u"cmdordina");
    QCOMPARE(menu.testo(u"ordinamento"), u"Stampa ordinata per : CAP, COMUNE");
    QCOMPARE(QSettings().value(u"etichette/tsort"_s), u"02"_s);

    const QTemporaryDir cartella;
    menu.quandoSiApre(u"frmetch1", [&](Pilota &formato) {
        formato.scegli(u"ListEtichette", u"A4 - 24 etichette 70 x 37 mm");
        formato.premi(u"cmdStampa0");
        prova.dialogo.scrivi(cartella.filePath(u"lista.ind"_s));
        formato.premi(u"cmdPostel");
    });
    menu.premi(u"cmdstampa");
    QVERIFY(leggiFile(cartella.filePath(u"lista.IND"_s)).endsWith("\r\n@E25\r\n"));
    const std::vector<PaginaPdf> pagine = pagineMostrate(prova);
    QCOMPARE(pagine.size(), 2U);
    QVERIFY(pagine[0].misura(210, 297));
    for (int posto = 0; posto < 25; ++posto) {
        const QRectF etichetta(posto % 3 * 70, int(posto % 24 / 3) * 37, 70, 37);
        QVERIFY2(indirizzoIntero(pagine[size_t(posto / 24)], etichetta, 25 - posto),
                 qPrintable(QString::number(posto)));
    }
    QCOMPARE(pagine[1].testoIn({0, 0, 210, 297}), pagine[1].testoIn({0, 0, 70, 37}));
    menu.chiudi();

    Pilota distinta(prova.sessione, u"frmStampaDistinta");
    distinta.premi(u"cmdStampa");
    auto *anteprima = dynamic_cast<AnteprimaReport *>(distinta.finestra()->findChild<QDialog *>());
    prova.dialogo.scrivi(cartella.filePath(u"distinta.pdf"_s));
    Pilota(anteprima).premi(u"cmdSalva");
    const QString testo = testoDelPdf(leggiFile(cartella.filePath(u"distinta.pdf"_s)));
    QCOMPARE(testo.count(u"SOCIO"), 25);
    QVERIFY(testo.contains(u"\n1 SOCIO25") && testo.contains(u"\n25 SOCIO1 ") && testo.contains(u"140,00"));
}

void TestEtichette::foglioConIntervalli()
{
    RegistroProva prova;
    PrenotaDaElenco(prova.sessione, u"C"_s, iscritti(prova, 16), u"R"_s);
    Pilota finestra(prova.sessione, u"frmetch1");
    finestra.scegli(u"ListEtichette", u"A4 - 14 etichette 99,1 x 38,1 mm");
    finestra.scrivi(u"dm_etichetta4", u"2,7");
    finestra.premi(u"cmdStampa0");
    const std::vector<PaginaPdf> pagine = pagineMostrate(prova);
    QCOMPARE(pagine.size(), 2U);
    for (int posto = 0; posto < 16; ++posto) {
        const QRectF etichetta(4.7 + posto % 2 * 101.6, 15.1 + int(posto % 14 / 2) * 38.1, 99.1, 27);
        QVERIFY2(indirizzoIntero(pagine[size_t(posto / 14)], etichetta, posto + 1), qPrintable(QString::number(posto)));
    }
}

void TestEtichette::documentiCollegati()
{
    RegistroProva prova;
    const QTemporaryDir lavoro;
    prova.impostazioni.imposta(Impostazioni::TempAlternativa, lavoro.path());
    PrenotaDaElenco(prova.sessione, u"C"_s, iscritti(prova, 2), u"R"_s);
    PrenotaDaElenco(prova.sessione, u"C"_s, {.chiavi = {prova.iscritto(u"ALTRO"_s, u"UGO"_s)}}, u"OR"_s);
    prova.db.esegui(u"UPDATE ragioniere SET dt_prima_iscrizione = '2003-02-01'"_s);
    // The kind of main document, and what its data file holds.
    const auto collegato = [&prova] {
        const Pacchetto principale(prova.dialogo.documenti().value(0));
        const auto dove = QRegularExpression(u"Target=\"(file:.*?)\""_s)
                              .match(QString::fromUtf8(principale.leggi(u"word/_rels/settings.xml.rels"_s)));
        const auto tipo = QRegularExpression(u"mainDocumentType w:val=\"(\\w+)"_s)
                              .match(QString::fromUtf8(principale.leggi(u"word/settings.xml"_s)));
        const Foglio foglio = Foglio::leggi(QUrl(dove.captured(1)).toLocalFile());
        QString dati = foglio.colonne.join(u' ');
        for (const QVariantList &riga : foglio.righe)
            dati += QVariant(riga).toStringList().join(u' ');
        return std::pair(tipo.captured(1), dati);
    };

    Pilota finestra(prova.sessione, u"frmetch1", {.operazione = u"R"_s});
    finestra.scegli(u"optStampa", u"Manuale ");
    finestra.premi(u"cmdStampa0");
    const auto [tipo, dati] = collegato();
    QCOMPARE(tipo, u"mailingLabels");
    QVERIFY(dati.startsWith(u"N_ISCRIZIONE") && dati.contains(u"SOCIO2") && !dati.contains(u"ALTRO"));
    QVERIFY(dati.contains(u"TITOLO_PROFESSIONALE_24") && !dati.contains(u"_25"));
    finestra.premi(u"cmdStampa1");
    const auto [catalogo, righe] = collegato();
    QCOMPARE(catalogo, u"catalog");
    QVERIFY(righe.contains(u"PACE 128, 40199 BOLOGNA (BO)")); // LibreOffice would leave the commas of empty fields

    QVERIFY(!finestra.attivo(u"cmdcircola"));
    finestra.premi(u"optcircola");
    finestra.premi(u"cmdcircola");
    QCOMPARE(collegato(), std::pair(u"formLetters"_s, righe));
    finestra.premi(u"optCollaudi");
    prova.dialogo.scrivi(lavoro.filePath(u"manca.doc"_s));
    finestra.premi(u"cmdcircola");
    QVERIFY(prova.dialogo.documenti().isEmpty());
    prova.dialogo.scrivi(prova.sessione.cartelle.dati + u"modelli/circol.docx"_s);
    finestra.premi(u"cmdcircola");
    const QString ricchi = collegato().second;
    QVERIFY(ricchi.contains(u"ALTRO") && ricchi.contains(u"SEGR") && ricchi.contains(u"01/02/2003"));
    QCOMPARE(QDir(lavoro.path()).entryList({u"Dati*.txt"_s}).size(), 4);
}

void TestEtichette::formati()
{
    RegistroProva prova;
    Pilota finestra(prova.sessione, u"frmetch1");
    QVERIFY(!finestra.attivo(u"cmdconferma"));
    finestra.premi(u"cmdnuovo");
    QVERIFY(!finestra.attivo(u"cmdStampa0"));
    finestra.scrivi(u"dm_etichetta4", u"3,8");
    QCOMPARE(finestra.trova<QAbstractSpinBox>(u"dm_etichetta2")->text(), u"3,8 cm");
    finestra.premi(u"cmdconferma");
    QVERIFY(prova.dialogo.detti().value(0).contains(u"foglio A4"));
    finestra.scrivi(u"dm_etichetta5", u"x");
    finestra.premi(u"cmdconferma");
    QVERIFY(prova.dialogo.detti().value(0).startsWith(u"La larghezza dell'etichetta"));
    QCOMPARE(finestra.fuoco(), u"dm_etichetta5");

    finestra.scegli(u"TipoStampa", u"Ad aghi");
    QVERIFY(finestra.righe(u"ListEtichette") == 0 && !finestra.attivo(u"cmdStampa0") && !finestra.attivo(u"alimenta"));
    finestra.premi(u"cmdnuovo");
    finestra.scegli(u"unita", u"Pollici");
    finestra.scrivi(u"dm_etichetta4", u"1.5");
    finestra.scrivi(u"dm_etichetta5", u"4");
    finestra.scrivi(u"numero1", u"7");
    finestra.trova<QAbstractSpinBox>(u"numero1")->stepUp();
    QVERIFY(finestra.attivo(u"dm_etichetta2") && !finestra.attivo(u"dm_etichetta3"));
    prova.dialogo.scrivi(u"A4 - 24 etichette 70 x 37 mm"_s);
    prova.dialogo.scrivi(u"L'aghi"_s);
    finestra.premi(u"cmdconferma");
    QVERIFY(prova.dialogo.detti().contains(u"Esiste già in archivio un formato con questo nome!"));
    const FormatoFoglio salvato = Etichette::formati(prova.db, false).at(0);
    QCOMPARE(std::tuple(salvato.nome, salvato.codice, salvato.righe), std::tuple(u"L'aghi"_s, 5, 8));
    QCOMPARE(salvato.foglio().passo, QSizeF(101.6, 38.1));

    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdcancella");
    QVERIFY(Etichette::formati(prova.db, false).empty());
}

void TestEtichette::unClicSceglieTutto()
{
    RegistroProva prova;
    prova.impostazioni.imposta(Impostazioni::EDEtichetteDirette, true);
    Pilota finestra(prova.sessione, u"frmetch1");
    finestra.premi(u"cmdnuovo");
    finestra.scegli(u"cmbFiltro", u"Dal Cap al Cap ...");
    finestra.scrivi(u"txtCap1", u"40026");
    for (const char16_t *nome : {u"dm_etichetta4", u"numero0", u"txtCap1"}) {
        finestra.trova(u"ListEtichette")->setFocus();
        auto *casella = finestra.trova(nome);
        auto *testo = qobject_cast<QLineEdit *>(casella);
        if (!testo)
            testo = casella->findChild<QLineEdit *>();
        QTest::mouseClick(testo, Qt::LeftButton, {}, {8, testo->height() / 2});
        QTRY_COMPARE(testo->selectedText(), testo->text());
    }
}

void TestEtichette::protocollo()
{
    RegistroProva prova;
    prova.impostazioni.imposta(Impostazioni::ProtocolloEtichetteWord, 3);
    Pilota finestra(prova.sessione, u"frmetch1", {.dati = voce42(prova, 5)});
    QVERIFY(!finestra.visibile(u"cmdPostel") && !finestra.visibile(u"cmbFiltro") && finestra.visibile(u"cmbStampanti"));
    QCOMPARE(finestra.trova<QListWidget>(u"ListEtichette")->currentRow(), 2);
    finestra.scegli(u"ListEtichette", u"A4 - 24 etichette 70 x 37 mm");
    finestra.premi(u"cmdStampa0");
    const std::vector<PaginaPdf> pagine = pagineMostrate(prova);
    QCOMPARE(pagine.size(), 1U);
    QVERIFY(pagine[0].testoIn({70, 37, 70, 37}).contains(u"Prot.N. 0000042 del 16/03/2026"));
    QCOMPARE(pagine[0].testoIn({0, 0, 210, 297}), pagine[0].testoIn({70, 37, 70, 37}));
    QCOMPARE(prova.impostazioni(Impostazioni::ProtocolloEtichetteWord), 1);

    prova.db.esegui(u"DELETE FROM prot_registrazione"_s);
    finestra.premi(u"cmdStampa0");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Nessuna etichetta da stampare!"_s});
}

void TestEtichette::rigaDelCliente_data()
{
    QTest::addColumn<QString>("riga");
    QTest::newRow("QZA-27") << "Dt.Rec.04/03/2026 - Rif. 77";
    QTest::newRow("QZA-26") << "Area: AMM";
    QTest::newRow("QZA-28") << "Argomento: Quote - Corsi";
}

void TestEtichette::rigaDelCliente()
{
    QFETCH(QString, riga);
    RegistroProva prova;
    prova.sessione.collegio.codiceCliente = QString::fromLatin1(QTest::currentDataTag());
    const auto richiesta = voce42(prova, 1, {{u"dt_ricev_sped"_s, QDate(2026, 3, 4)}, {u"custom"_s, u"77"_s}});
    prova.db.eseguiTutti(
        u"INSERT INTO prot_workflow (id_workflow, ds_workflow, ds_sigla) VALUES (1, 'Cassa', 'AMM');"
        "INSERT INTO prot_contenuti (id, descr, id_workflow) VALUES (1, 'Quote', 1), (2, 'Corsi', NULL);"
        "INSERT INTO prot_reg_contenuti (anno, mese, id_prot, tipo, id_contenuti) "
        "VALUES (2026, 0, 42, 'IN', 1), (2026, 0, 42, 'IN', 2)"_s);
    const QString testo =
        UnioneEtichetteProtocollo(prova.sessione, richiesta, Etichette::formati(prova.db, true)[0]).testo();
    QVERIFY2(testo.split(u'\n').contains(riga), qPrintable(testo));
}

void TestEtichette::protocolloSullaStampante()
{
    ServerStampa server({u"Ufficio"_s, u"Rotolo"_s});
    DialogoConStampanti dialogo;
    RegistroProva prova(u"TESSAVORNE"_s, {}, {}, &dialogo);
    prova.impostazioni.imposta(Impostazioni::ProtocolloEtichetteWord,
                               *salvaFormato(prova.db, {.nome = u"Rotolo"_s, .misure = {0, 0, 4, 10, 4, 10}}));
    auto richiesta = voce42(prova, 1);
    registra(prova, {.anno = 2026, .mese = 0, .numero = 43, .tipo = u"OUT"_s});
    richiesta.QryProtocollo.parNumFin = 43;
    Pilota finestra(prova.sessione, u"frmetch1", {.dati = richiesta});
    finestra.scegli(u"cmbStampanti", u"Rotolo");
    finestra.spunta(u"chkStampaDiretta");
    finestra.premi(u"cmdStampa0");
    QCOMPARE(dialogo.detti(), QStringList());

    const auto lavori = server.lavori();
    QCOMPARE(lavori.size(), 1U);
    QCOMPARE(lavori[0].stampante, u"Rotolo");
    const std::vector<PaginaPdf> pagine = pagineDelPdf(lavori[0].pdf);
    QCOMPARE(pagine.size(), 2U);
    QVERIFY(pagine[1].misura(100, 40) && !pagine[1].dove(u"0000043").isEmpty());
}

PROVA(TestEtichette)
#include "test_labels.moc"
