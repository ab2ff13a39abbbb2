#include "card_office.h"
#include "core/empty_register.h"
#include "core/setting_names.h"
#include "mail/cards/card_page.h"
#include "mail/cards/card_view.h"
#include "mail/cards/printing.h"
#include "platform/values/files.h"
#include "support/driver.h"
#include "support/pdf_pages.h"
#include "support/print_server.h"
#include "support/test_entries.h"
#include "support/test_main.h"

using namespace Tesserini;

class TestStampaTesserini : public QObject
{
    Q_OBJECT

private slots:
    void init() { QSettings().clear(); }
    void dalProgettoAllaStampante();
    void ilTesserinoFornitoStaTuttoSullaCarta();
    void comandiDelProgettista();
    void soloChiAmministraProgetta();
    void lavoriPerStampante();
    void bandaSoloSuiTesserini();
    void selezioni();
    void interruzione();
    void rifiuti();
};

namespace {

const Passaggio il57{.classe = u"C"_s, .riga = 57};
const QString traccia2 = u"000057 0324 0503701 01 001234 000000 000000"_s.remove(u' ');

// Twice as high as wide.
void fotoRossa(RegistroProva &prova, int chiave)
{
    QImage foto(100, 200, QImage::Format_RGB32);
    foto.fill(Qt::red);
    foto.save(prova.sessione.cartelle.tesserini() + u"C%1.jpg"_s.arg(chiave));
}

void trascina(Pilota &finestra, QPointF da, QPointF a)
{
    auto *vista = finestra.trova<VistaTesserino>(u"carta");
    QTest::mousePress(vista, Qt::LeftButton, {}, vista->sulloSchermo(da));
    QTest::mouseMove(vista, vista->sulloSchermo(a));
    QTest::mouseRelease(vista, Qt::LeftButton, {}, vista->sulloSchermo(a));
}

void dalMenu(Pilota &finestra, QPointF dove, const Pilota::Nome &comando)
{
    auto *vista = finestra.trova<VistaTesserino>(u"carta");
    QContextMenuEvent evento(QContextMenuEvent::Mouse, vista->sulloSchermo(dove), {});
    QCoreApplication::sendEvent(vista, &evento);
    finestra.trova<QMenu>(u"mnuContesto")->hide();
    finestra.premi(comando);
}

QString progetto(RegistroProva &prova, const QString &colonne, const QString &classe = u"C"_s)
{
    return colonnaDi(prova.db, u"SELECT %1 FROM tb_tesserini_setup WHERE Classe = ? ORDER BY Tipo"_s.arg(colonne),
                     {classe})
        .join(u'|');
}

} // namespace

void TestStampaTesserini::dalProgettoAllaStampante()
{
    ServerStampa server({u"Carte"_s});
    DialogoConStampanti dialogo;
    RegistroProva prova(u"TESSAVORNE"_s, {}, {}, &dialogo);
    fotoRossa(prova, conTesserino(prova));
    {
        Pilota finestra(prova.sessione, u"frmTesserino", il57);
        finestra.premi(u"mnuModificaLayout");
        finestra.premi(u"fldCognomeNome");
        trascina(finestra, {3, 2}, {12, 41});
        dialogo.rispondi(Risposta::Si);
        finestra.chiudi();
    }
    Pilota finestra(prova.sessione, u"frmTesserino", il57);
    QCOMPARE(dialogo.detti(), {u"Vuoi registrare le modifiche apportate?"_s});
    finestra.premi(u"mnuStampa");
    QCOMPARE(dialogo.detti(), {u"Attenzione, selezionare la stampante!"_s});
    finestra.scegli(u"cmbStampanti", u"Carte"); // the list is there now
    finestra.premi(u"mnuStampa");

    const QByteArray pdf = server.lavori().at(0).pdf;
    const std::vector<PaginaPdf> pagine = pagineDelPdf(pdf);
    QCOMPARE(pagine.size(), 1U);
    QVERIFY(pagine[0].misura(85, 54));
    QVERIFY(!pagine[0].dove(QString(u"~2"_s + traccia2)).isEmpty());
    QCOMPARE(pagine[0].testoIn({9.5, 39, 40, 5}), u"DE ROSSI ANNA");
    QVERIFY(pagine[0].dove(u"DE").left() < 10.5);
    // At ten dots to the millimetre: the photo is there, cut at the bottom of its box.
    const QImage carta =
        QImage::fromData(Programma{u"pdftoppm"_s, {u"-r"_s, u"254"_s, u"-png"_s, u"-"_s}, pdf}.leggi());
    QVERIFY(carta.pixelColor(790, 310).green() < 20 && carta.pixelColor(510, 310).green() < 20);
    QCOMPARE(carta.pixelColor(650, 330), Qt::white);

    dialogo.rispondi(Risposta::Si);
    prova.db.esegui(u"UPDATE ragioniere SET fl_web = 0"_s);
    finestra.premi(u"mnuElimina");
    QVERIFY(QDir(prova.sessione.cartelle.tesserini()).isEmpty());
    QCOMPARE(prova.db.valore(u"SELECT fl_web FROM ragioniere"_s), 1);
}

void TestStampaTesserini::ilTesserinoFornitoStaTuttoSullaCarta()
{
    RegistroProva prova;
    conTesserino(prova, u"DELLA ROVERE-MONTEFELTRO DI SAN LEO"_s);
    prova.sessione.collegio.nome = u"COLLEGIO DEI PERITI INDUSTRIALI DI MONZA E DELLA BRIANZA"_s;
    disegnaTesserini(prova.db);
    const Impaginazione fornita(prova.db, u"C"_s);
    const QRectF foto = Impaginazione(fornita).foto()->area;
    QString testo;
    for (const Segno &segno :
         Compositore(prova.sessione, fornita).componi(Tesserino::leggi(prova.db, u"C"_s, 57)).segni) {
        if (segno.tipo != Segno::Testo)
            continue;
        testo += segno.testo + u' ';
        QVERIFY2(QRectF({}, fornita.dimensioni()).contains(segno.area) && !segno.area.intersects(foto),
                 qPrintable(segno.testo));
    }
    for (const QString &dato : {prova.sessione.collegio.nome, u"Perito Industriale"_s, u"al nr. 1234"_s})
        QVERIFY2(testo.simplified().contains(dato), qPrintable(testo));
}

void TestStampaTesserini::comandiDelProgettista()
{
    RegistroProva prova;
    conTesserino(prova);
    prova.db.esegui(u"DELETE FROM tb_tesserini_setup WHERE Classe = 'C'"_s);
    const QString misure = u"format('%s %.0f %.0f %.0f %.0f', Tipo, MargineSin, MargineSup, Larghezza, Altezza)"_s;
    const QString praticanti = progetto(prova, misure, u"P"_s);
    const auto progetta = [&](Risposta registra, const std::function<void(Pilota &)> &azioni) {
        Pilota finestra(prova.sessione, u"frmTesserino", il57);
        finestra.premi(u"mnuModificaLayout");
        azioni(finestra);
        prova.dialogo.rispondi(registra);
        finestra.chiudi();
    };
    progetta(Risposta::Si, [&](Pilota &finestra) {
        for (const QString &risposta :
             {u"Ordine"_s, u"Collegio"_s, u"#102030"_s, u"Carlito,9.5"_s, u"ordine"_s, u"logo"_s})
            prova.dialogo.scrivi(risposta);
        dalMenu(finestra, {30, 45}, u"mnuNuovaDescrizione");
        for (const char16_t *comando : {u"mnuModifica", u"mnuColore", u"mnuCarattere", u"mnuNuovaDescrizione"})
            dalMenu(finestra, {3, 3}, comando);
        QVERIFY(prova.dialogo.detti().last().contains(u"già presente"));
        trascina(finestra, {3, 3}, {31, 41});
        dalMenu(finestra, {20, 20}, u"mnuNuovoSfondo");
        trascina(finestra, {11.5, 11.5}, {21.5, 31.5});
        dalMenu(finestra, {10, 20}, u"mnuCambiaSfondo");
        QVERIFY(!finestra.visibile(u"mnuCarattere"));
        QCOMPARE(prova.dialogo.documenti(), QStringList{prova.sessione.cartelle.tesserini() + u"logo.bmp"_s});
        finestra.premi(u"mnuBordoFoto");
    });
    QCOMPARE(progetto(prova, misure), u"Descrizione 30 40 0 0|Form 0 0 85 54|Foto 50 2 30 30|Sfondo 2 2 20 30");
    QCOMPARE(progetto(prova, u"format('%s,%s,%s,%d,%x', NomeCampo, Descrizione, FontName, FontSize, ForeColor)"_s),
             u"Ordine,Collegio,Carlito,10,302010|,,,0,0|foto,,,1,0|logo,,,0,0");

    for (const Risposta registra : {Risposta::No, Risposta::Si}) {
        progetta(registra, [](Pilota &finestra) {
            QVERIFY(!finestra.spuntato(u"fldNome"));
            finestra.premi(u"fldNome");
            finestra.premi(u"fldNome");
            dalMenu(finestra, {10, 20}, u"mnuCancella");
        });
        QCOMPARE(progetto(prova, u"Tipo || Visualizza"_s).remove(u"|Descrizione1|Form1|Foto1"_s),
                 registra == Risposta::No ? u"Campo0|Sfondo1"_s : u"Campo0"_s);
    }
    QCOMPARE(progetto(prova, misure, u"P"_s), praticanti);
}

void TestStampaTesserini::soloChiAmministraProgetta()
{
    RegistroProva prova;
    conTesserino(prova);
    Utente &utente = prova.sessione.utente;
    for (const auto &[livello, diritti] : {std::pair(u"2"_s, Aprire | Modificare), {u"1"_s, int(Aprire)}}) {
        utente.livello = livello;
        utente.diritti[Area::Albo] = diritti;
        Pilota finestra(prova.sessione, u"frmTesserino", il57);
        QVERIFY(!finestra.visibile(u"mnuModificaLayout") && !finestra.visibile(u"fldNome"));
        trascina(finestra, {60, 10}, {10, 10});
        finestra.chiudi();
        QCOMPARE(prova.dialogo.detti(), QStringList());
    }
}

void TestStampaTesserini::lavoriPerStampante()
{
    ServerStampa server({u"Carte"_s, u"Xid8300"_s, u"Cups-PDF"_s});
    DialogoConStampanti dialogo;
    RegistroProva prova(u"TESSAVORNE"_s, {}, {}, &dialogo);
    conTesserino(prova);
    const int errato = conTesserino(prova, u"ERRATO"_s, 58);
    conTesserino(prova, u"BIANCHI"_s, 59);
    conTesserino(prova, QString(36, u'W'), 60);
    prova.db.esegui(u"UPDATE ragioniere SET cd_fiscale = 'dRSNNA80A41A944X' WHERE cd_matr = ?"_s, errato);
    Pilota finestra(prova.sessione, u"frmTesseriniStampa");
    finestra.scrivi(u"mskA", u"60");
    const auto su = [&](QStringView stampante) {
        finestra.scegli(u"cmbStampanti", stampante);
        finestra.premi(u"cmdStampa");
        return server.lavori();
    };

    const auto insieme = su(u"Carte");
    QCOMPARE(dialogo.detti(), QStringList{u"Attenzione, Codice Fiscale errato o mancante! (ERRATO,ANNA)"_s});
    QCOMPARE(insieme.size(), 1U);
    QCOMPARE(pagineDelPdf(insieme[0].pdf).size(), 3U);

    const auto singoli = su(u"Xid8300");
    QCOMPARE(singoli.size(), 3U);
    QCOMPARE(singoli[0].stampante, u"Xid8300");
    QCOMPARE(testoDelPdf(singoli[0].pdf).trimmed(),
             u"~1%"_s + traccia2 + u"DE ROSSI,ANNA?\n~2;"_s + traccia2 + u"?\n~3+68828378786556486552496557525288?"_s);
    QVERIFY(testoDelPdf(singoli[2].pdf).contains(QString(36, u'W') + u",AN?"_s));

    const auto senzaBanda = su(u"Cups-PDF");
    QCOMPARE(senzaBanda.size(), 3U);
    QVERIFY(!testoDelPdf(senzaBanda[0].pdf).contains(u'~'));
}

void TestStampaTesserini::bandaSoloSuiTesserini()
{
    RegistroProva prova;
    conTesserino(prova);
    prova.impostazioni.imposta(Impostazioni::StampantiTesserini, {});
    const auto stampa = [&](Resa resa) {
        EseguiStampa(prova.sessione, {.numtess = 57}, resa);
        return testoDelPdf(leggiFile(prova.dialogo.stampati().at(0).pdf)).contains(u'~');
    };
    prova.dialogo.rispondi(Risposta::No);
    QVERIFY(!stampa(Resa::Intero));
    QVERIFY(prova.dialogo.detti().value(0).contains(u"«Laser»"));
    QVERIFY(!stampa(Resa::Intero)); // it is asked once
    prova.dialogo.rispondi(Risposta::No);
    QVERIFY(rifiutoDi([&] { stampa(Resa::SoloBanda); }).contains(u"stampante dei tesserini"));
    prova.dialogo.rispondi(Risposta::Si);
    QVERIFY(stampa(Resa::SoloBanda)); // so the first answer was wrong
    QVERIFY(stampa(Resa::Intero));

    scegliStampante(u"Tesserini"_s);
    prova.dialogo.rispondi(Risposta::Si);
    QVERIFY(stampa(Resa::Intero));
    QVERIFY(stampa(Resa::SoloBanda));
}

void TestStampaTesserini::selezioni()
{
    RegistroProva prova;
    int numero = 57;
    for (const QString &cognome :
         {u"ZETA"_s, u"D'AMICO"_s, u"MORI"_s, u"CHIP"_s, u"ANNULLATO"_s, u"USCITO"_s, u"DEFUNTO"_s})
        conTesserino(prova, cognome, numero++);
    fotoRossa(prova, 3);
    prova.db.eseguiTutti(
        u"UPDATE tb_tesserini SET fl_smartcard = numero = 60, fl_annullato = numero = 61, fl_cns = numero = 59;"
        "UPDATE tb_tesserini SET dt_tesserino = '2025-01-01' WHERE numero = 58;"
        "UPDATE ragioniere SET cd_stato_attuale = 'CA' WHERE cd_matr IN (3, 6);"
        "UPDATE ragioniere SET cd_stato_elenco = 'IS' WHERE cd_matr = 3;"
        "UPDATE ragioniere SET fl_decesso = 'S' WHERE cd_matr = 7;" // the council has yet to cancel him
        "INSERT INTO praticante (cd_matr, nr_collegio, cd_stato_corr, ds_cognome, ds_nome) VALUES (1, 3, 'IS', "
        "'PRATICO', 'UGO');"
        "INSERT INTO tb_tesserini (numero, cd_classe, cd_matr, dt_tesserino) VALUES (57, 'P', 1, '2025-11-02')"_s);
    const std::pair<Selezione, QStringView> casi[]{
        {{.alNumero = 99}, u"ZETA D'AMICO MORI"},
        {{.alNumero = 58}, u"ZETA D'AMICO"},
        {{.smartCard = true, .cdMatr = 4}, u"CHIP"},
        {{.cdMatr = 2}, u"D'AMICO"},
        {{.dallaData = QDate(2025, 1, 1)}, u"D'AMICO"},
        {{.ordine = Selezione::Alfabetico, .dalNome = u"d'a"_s, .alNome = u"n"_s}, u"D'AMICO MORI"},
        {{.ordine = Selezione::PerIscrizione, .dallIscrizione = 1235}, u"D'AMICO MORI"},
        {{.soloConFoto = true}, u"MORI"},
        {{.classe = u"P"_s, .numiscr = 1}, u"PRATICO"},
        {{.classe = u"P"_s, .numtess = 57}, u"PRATICO"},
    };
    for (const auto &[selezione, attesi] : casi) {
        QStringList cognomi;
        for (const Record &riga : selezione.tesserini(prova.sessione))
            cognomi << riga.testo(u"ds_cognome");
        QCOMPARE(cognomi.join(u' '), attesi);
    }

    // As the register's search asks for it: no window, and only the stripe.
    QVERIFY(!Pilota(prova.sessione, u"frmTesseriniStampa", {.operazione = u"BadgeSmartCard"_s, .cdMatr = 4}).aperta());
    QVERIFY(testoDelPdf(leggiFile(prova.dialogo.stampati().at(0).pdf)).contains(u"CHIP,ANNA"));
    QCOMPARE(prova.dialogo.detti(), QStringList());
}

void TestStampaTesserini::interruzione()
{
    RegistroProva prova;
    conTesserino(prova);
    Pilota finestra(prova.sessione, u"frmTesseriniStampa");
    finestra.scrivi(u"mskA", u"57");
    for (const Risposta risposta : {Risposta::Si, Risposta::No}) {
        prova.dialogo.rispondi(risposta);
        QCoreApplication::postEvent(finestra.finestra(), new QKeyEvent(QEvent::KeyPress, Qt::Key_Escape, {}));
        finestra.trova<QPushButton>(u"cmdStampa")->click();
        QCOMPARE(prova.dialogo.detti(), QStringList{u"Vuoi interrompere l'operazione di stampa?"_s});
        QCOMPARE(prova.dialogo.stampati().size(), risposta == Risposta::Si ? 0U : 1U);
        QVERIFY(finestra.aperta());
    }
}

void TestStampaTesserini::rifiuti()
{
    RegistroProva prova;
    conTesserino(prova);
    const auto rifiuto = [&](const Selezione &selezione) {
        return rifiutoDi([&] { EseguiStampa(prova.sessione, selezione, Resa::Intero); });
    };
    QCOMPARE(rifiuto({.dalNumero = 1}), u"Selezione di stampa errata!");
    QCOMPARE(rifiuto({.dalNome = u"A"_s}), u"Selezione di stampa errata!");
    scriviFile(prova.sessione.cartelle.tesserini() + u"C1.jpg"_s, "rotta");
    QCOMPARE(rifiuto({.numtess = 57}), u"");
    QVERIFY(prova.dialogo.detti().value(0).startsWith(u"Impossibile leggere l'immagine"));
    scegliStampante(u"Sparita"_s);
    QCOMPARE(rifiuto({.numtess = 57}), u"Attenzione, la stampante configurata non esiste! (Sparita)");
    prova.sessione.collegio.idTipoOrdine = 0;
    QVERIFY(rifiuto({.numtess = 57}).contains(u"l'identificativo del Cliente"));
    QVERIFY(prova.dialogo.stampati().empty());
}

PROVA(TestStampaTesserini)
#include "test_card_printing.moc"
