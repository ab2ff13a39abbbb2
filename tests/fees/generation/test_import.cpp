#include "fee_register.h"
#include "fees/generation/import/dues_import.h"
#include "support/impatient_user.h"
#include "ui/grid.h"

using namespace Quote;

class TestImporta : public QObject
{
    Q_OBJECT

private slots:
    void fileRifiutati_data();
    void fileRifiutati();
    void righe_data();
    void righe();
    void tuttiIDecimali();
    void importaDueVolte();
    void giaPagate();
    void fermata();
};

namespace {

const QString intestazione = u"CodiceFiscale;Anno;Importo;DataScadenza;Causale\n"_s;

struct Prova : RegistroQuote
{
    Prova()
    {
        iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_fiscale"_s, u"RSSMRA85T10A562S"_s}});
        iscritto(u"BIANCHI"_s, u"UGO"_s, {{u"cd_fiscale"_s, u"MRTMTT91D08F205J"_s}});
        iscritto(u"BIANCHI"_s, u"UGO"_s,
                 {{u"cd_fiscale"_s, u"MRTMTT91D08F205J"_s},
                  {u"dt_iscrizione"_s, QDate(2020, 1, 1)},
                  {u"cd_stato_attuale"_s, u"CA"_s}});
    }
    QString file(const QString &contenuto)
    {
        QFile scritto(cartella.filePath(u"quote.csv"_s));
        scritto.open(QIODevice::WriteOnly);
        scritto.write(contenuto.toUtf8());
        return scritto.fileName();
    }
    QTemporaryDir cartella;
};

} // namespace

void TestImporta::fileRifiutati_data()
{
    QTest::addColumn<QString>("contenuto");
    QTest::addColumn<QString>("fine");
    QTest::newRow("columns missing") << u"Codice Fiscale;ANNO;importo\nx;1;1"_s
                                     << u"formato richiesto!\nManca il campo DataScadenza\nManca il campo Causale"_s;
    QTest::newRow("unknown column, declined") << u"Note;"_s + intestazione << u"Campo [Note] non riconosciuto!"_s;
    QTest::newRow("no lines") << intestazione << u"] non esistono righe da elaborare!"_s;
}

void TestImporta::fileRifiutati()
{
    QFETCH(QString, contenuto);
    QFETCH(QString, fine);
    Prova prova;
    prova.dialogo.rispondi(Risposta::No);
    QCOMPARE(rifiuto([&] { LeggiFileContributi(prova.sessione, prova.file(contenuto)); }).right(fine.size()), fine);
}

void TestImporta::righe_data()
{
    QTest::addColumn<QString>("riga");
    QTest::addColumn<QString>("errori");
    QTest::newRow("good") << u"rssmra85t10a562s;2027;1.200,50;1/3/27;"_s << QString();
    QTest::newRow("three errors") << u"RSSMRA85T10A562S ;2027;0;31/02/2027;"_s
                                  << u"Codice fiscale non valido!|Data scadenza non valida!|Importo non valido!"_s;
    for (const char *anno : {"", "0", "26"}) {
        QTest::addRow("year '%s'", anno) << u"rssmra85t10a562s;%1;10;1/3/27;"_s.arg(QLatin1String(anno))
                                         << u"Anno non valido!"_s;
    }
    QTest::newRow("less than nothing") << u"rssmra85t10a562s;2027;-10;1/3/27;"_s << u"Importo non valido!"_s;
    QTest::newRow("unknown") << u"MLLSNT82P65Z404U;2027;dieci;2027-03-01;"_s
                             << u"Codice fiscale non trovato sull'Ravi!|Importo non valido!"_s;
    QTest::newRow("the latest registration counts")
        << u"MRTMTT91D08F205J;2027;10;01/03/2027;"_s
        << u"Il professionista non risulta attualmente iscritto all'Ravi!"_s;
}

void TestImporta::righe()
{
    QFETCH(QString, riga);
    Prova prova;
    QTEST(LeggiFileContributi(prova.sessione, prova.file(intestazione + riga)).at(0).errori.join(u'|'), "errori");
}

// As a spreadsheet saves what it has computed.
void TestImporta::tuttiIDecimali()
{
    Prova prova;
    const QString file = prova.file(u"ImportoCN;"_s + intestazione
                                    + u"27,3333333333;RSSMRA85T10A562S;2027;333,3333333333;31/03/2027;\n"
                                      "27,125;RSSMRA85T10A562S;2027;542,5;31/03/2027;\n"
                                      "27;RSSMRA85T10A562S;2027;1,200;31/03/2027;"_s);
    QStringList lette;
    for (const Contributo &riga : LeggiFileContributi(prova.sessione, file))
        lette << riga.importo.testo() + u' ' + riga.nazionale->testo() + riga.errori.join(u'|');
    QCOMPARE(lette, QStringList({u"333,33 27,33"_s, u"542,50 27,13"_s, u"0,00 27,00Importo non valido!"_s}));
}

void TestImporta::importaDueVolte()
{
    using enum Risposta;
    Prova prova;
    const QString file = prova.file(intestazione
                                    + u"RSSMRA85T10A562X;2027;10;31/03/2027;\n"
                                      "RSSMRA85T10A562S;2027;€ 102,50;31/03/2027;Quota\n"_s);
    Pilota finestra(prova.sessione, u"frmQuoteImporta");
    const auto leggi = [&] {
        prova.dialogo.scrivi(file);
        finestra.premi(u"cmdCerca");
    };
    const auto trovato = [&] { return finestra.trova<Griglia>(u"dbgQuote")->modello()->letto(); };
    QVERIFY(!trovato()); // else the list says that there was nothing
    leggi();
    QCOMPARE(finestra.testo(u"lblTotale"), u"N° Contributi: 2 per un totale di € 112,50"_s);
    QCOMPARE(finestra.colonna(u"dbgQuote", u"MsgErr"), QStringList({u"Codice fiscale errato!"_s, {}}));
    finestra.scegli(u"cmb_tip_pagamento", u"MAV");
    finestra.premi(u"cmdCrea");
    QCOMPARE(prova.detto(), u"Occorre selezionare il tipo di versamento!"_s);
    finestra.scegli(u"cmb_tip_versamento", u"Quote normali");
    finestra.apriCella(u"dbgQuote", 1, u"Causale");
    finestra.scrivi(u"cella", u"Quota dell'anno");
    prova.rispondi({Si, Si});
    finestra.premi(u"cmdCrea");
    QCOMPARE(prova.ultimoDetto(), u" 1 quote create correttamente!"_s);
    QVERIFY(!trovato());
    const QString scritta = u"1|2027|10250|1|2027-03-31|4|C1|Quota dell'anno"_s;
    const QString colonne = u"cd_matr, cd_ann_comp, ip_quotaEuro, ip_quota_CN_Euro IS NULL, dt_scadenza, "
                            "cd_tip_pagamento, cd_tip_versamento, Causale"_s;
    QCOMPARE(prova.dovute(colonne), scritta);
    QCOMPARE(prova.righe(u"SELECT cd_matr FROM ragioniere WHERE fl_web"_s), u"1"_s);

    // As if another workstation had imported it after our questions.
    QVERIFY(rifiuto([&] {
                GeneraContributi(prova.sessione, LeggiFileContributi(prova.sessione, file), {}, {}, 0);
            }).endsWith(u"Generazione annullata!"));
    leggi();
    prova.rispondi({Si, Si, No});
    finestra.premi(u"cmdCrea");
    QCOMPARE(prova.ultimoDetto(), u"Generazione annullata!"_s);
    QCOMPARE(prova.dovute(colonne), scritta);
    prova.rispondi({Si, Si, Si, Si});
    finestra.premi(u"cmdCrea");
    QCOMPARE(prova.dovute(u"ip_quotaEuro"_s), u"10250 10250"_s);
}

// Paid in time with too much and then too little, before the dues were there.
void TestImporta::giaPagate()
{
    Prova prova;
    for (const auto &[mese, importo] : {std::pair(3, 110), {6, 90}})
        inserisci(prova.db,
                  Versamento{.cdMatr = 1, .anno = 2027, .data = {2027, mese, 20}, .incassato = euro(importo)});
    GeneraContributi(prova.sessione,
                     LeggiFileContributi(prova.sessione, prova.file(intestazione
                                                                    + u"RSSMRA85T10A562S;2027;100;30/06/2027;\n"
                                                                      "RSSMRA85T10A562S;2027;100;31/03/2027;"_s)),
                     {}, {}, 0);
    QCOMPARE(prova.dovute(u"quota_pagataEuro, data_pagamento"_s), u"10000|2027-06-20 10000|2027-03-20"_s);
}

void TestImporta::fermata()
{
    Prova prova;
    const auto righe = LeggiFileContributi(
        prova.sessione,
        prova.file(intestazione + u"RSSMRA85T10A562S;2027;10;31/03/2027;\nRSSMRA85T10A562S;2028;10;31/03/2028;"_s));
    const UtenteImpaziente utente(1);
    QVERIFY_THROWS_EXCEPTION(Interrotto, GeneraContributi(prova.sessione, righe, {}, {}, 0));
    QCOMPARE(prova.dovute(u"cd_matr"_s), QString());
}

PROVA(TestImporta)
#include "test_import.moc"
