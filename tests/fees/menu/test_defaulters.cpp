#include "fees/accounts.h"
#include "fees/reminders/defaulters_list.h"
#include "fees/reminders/file_check.h"
#include "fees/reminders/reminder_data.h"
#include "platform/documents/word_document.h"
#include "platform/sheets/sheet_reader.h"
#include "registers/lists/defaulter_procedures.h"
#include "registers/lists/requests.h"
#include "support/stand_in.h"

class TestMorosi : public QObject
{
    Q_OBJECT

private slots:
    void stampaUnione();
    void sollecitiEMora();
    void filtriEConsegne();
    void pagatoNelFrattempo();
    void nessunSollecitoPerNulla();
    void senzaDirittoDiStampa();
    void titoliDiStudio();
    void lettera();
    void soloLoScaduto();
    void datiCollegati();
    void controlloDaFile();
};

namespace {

const QString stati = u"SELECT stato FROM quote_dovute ORDER BY progressivo"_s;

// Three members who owe 100,00 each, of which the first has paid 30,00; the trainee and the company owe too.
struct TreMorosi : RegistroConti
{
    TreMorosi()
    {
        paga(deve(1, 2025, 100), 30);
        deve(iscritto(u"NERI"_s, u"UGO"_s), 2025, 100);
        deve(iscritto(u"VERDI"_s, u"EVA"_s), 2025, 100);
        deve(1, 2025, 7, u"P"_s);
        deve(1, 2025, 9, u"A"_s);
    }
};

} // namespace

void TestMorosi::stampaUnione()
{
    TreMorosi prova;
    Pilota menu(prova.sessione, u"frmQuoteMain");
    menu.premi(u"ButRagMorosi");
    QCOMPARE(menu.colonna(u"grdMorosi", u"ImportoDaVersare"), QStringList({u"70,00"_s, u"100,00"_s, u"100,00"_s}));
    QVERIFY(!menu.attivo(u"mnuStrumentiStampaUnione0"));
    menu.premi(u"cmdSeleziona1");
    menu.scrivi(u"txtNrDocumento", u"120");

    const QString guasto = prova.sessione.cartelle.stampe() + u"SU_Sollecito1.docx"_s;
    scriviFile(guasto, "non un documento");
    menu.premi(u"mnuStrumentiStampaUnione1");
    CONTIENE(prova.dialogo.detti().join(u' '), u"SU_Sollecito1");
    QCOMPARE(prova.righe(stati).trimmed(), QString());

    prova.dialogo.rispondi(Risposta::Si);
    menu.premi(u"mnuStrumentiStampaUnione0");
    const QString lettere = DocumentoWord(prova.dialogo.documenti().at(0)).testo();
    CONTIENE(lettere, u"la somma di €\u00a070,00.");
    CONTIENE(lettere.simplified(),
             QRegularExpression(u"D'AMICO.*Lettera n. 120.*€ 70,00.*NERI.*n. 121.*VERDI.*n. 122"_s));
    QCOMPARE(prova.righe(stati), u"1 1 1  "_s);
    QCOMPARE(menu.cella(u"grdMorosi", 2, u"sollecito"), u"Sollecito provvisorio"_s);

    menu.quandoSiApre(u"frmStampaMorosi", [](Pilota &stampa) {
        stampa.scrivi(u"txtAnnoIni", u"2020");
        stampa.premi(u"cmdStampa1");
    });
    menu.premi(u"StmRagMorosi");
    const QString elenco = prova.stampato();
    CONTIENE(elenco, u"Elenco Morosi dal 2020 al 2026");
    CONTIENE(elenco, u"101 D'AMICO ANNA 2025 100,00 30,00 70,00");
    CONTIENE(elenco, u"Totale generale 300,00 30,00 270,00");
}

// The late fee is charged between two reminders: the year stays one row, and one letter asks for both.
void TestMorosi::sollecitiEMora()
{
    RegistroConti prova;
    prova.deve(1, 2025, 260);
    Pilota menu(prova.sessione, u"frmQuoteMain");
    const auto sollecita = [&](const QString &comando) {
        menu.premi(u"ButRagMorosi");
        menu.segna(u"grdMorosi", 0);
        if (!comando.contains(u"Assegna"))
            prova.dialogo.rispondi(Risposta::Si);
        menu.premi(comando);
        return menu.colonna(u"grdMorosi", u"sollecito");
    };
    QCOMPARE(sollecita(u"mnuStrumentiStampaUnione0"_s), QStringList{u"Sollecito provvisorio"_s});
    prova.db.esegui(u"UPDATE quote_dovute SET fl_m = 1 WHERE progressivo = ?"_s, prova.deve(1, 2025, 15));
    prova.dialogo.documenti();
    QCOMPARE(sollecita(u"mnuStrumentiStampaUnione1"_s), QStringList{u"Sollecito definitivo"_s});
    const QStringList lettere =
        DocumentoWord(prova.dialogo.documenti().at(0)).testo().split(u"Oggetto: ultimo avviso"_s);
    QCOMPARE(lettere.size(), 2);
    CONTIENE(lettere.at(1).simplified(), QRegularExpression(u"Quota € 260,00 Mora € 15,00 .*la somma di € 275,00"_s));

    // Only who says so takes a reminder back.
    prova.deve(1, 2025, 5);
    for (const QString &primo : {u"solleciti_prov"_s, u"mnuStrumentiStampaUnione0"_s}) {
        QCOMPARE(sollecita(primo), QStringList{u"Sollecito definitivo"_s});
        QCOMPARE(prova.righe(stati), u"2 2 2"_s);
    }
    QCOMPARE(sollecita(u"mnuStrumentiAssegna1"_s), QStringList{u"Sollecito provvisorio"_s});
    QCOMPARE(prova.righe(stati), u"1 1 1"_s);
    QCOMPARE(sollecita(u"mnuStrumentiAssegna0"_s), QStringList{u"Nessun sollecito"_s});
    QCOMPARE(prova.righe(stati).trimmed(), QString());
}

void TestMorosi::filtriEConsegne()
{
    TreMorosi prova;
    prova.deve(1, 2024, 50);
    prova.db.esegui(u"UPDATE quote_dovute SET dt_scadenza = '2030-01-01' WHERE cd_matr = 3"_s);
    const Controfigura etichette(u"frmetic"), disciplinare(u"frmDisciplinare"), conto(u"frmQuoteEC");
    Pilota menu(prova.sessione, u"frmQuoteMain");
    const auto elenca = [&] {
        menu.premi(u"ButRagMorosi");
        return menu.colonna(u"grdMorosi", u"anni").join(u' ');
    };
    QCOMPARE(elenca(), u"2024 2025 2025"_s);
    menu.segna(u"grdMorosi", 0);
    menu.premi(u"mnuStrumentiAssegna2");
    QVERIFY(!menu.attivo(u"mnuStrumentiDisciplinare"));
    menu.scegli(u"cmbStato", u"Nessun sollecito");
    QCOMPARE(menu.righe(u"grdMorosi"), 0);
    QCOMPARE(elenca(), u"2025 2025"_s);
    menu.spunta(u"chkScoperto");
    menu.spunta(u"chkRaggruppaAnni");
    QCOMPARE(elenca(), u"2024-2025 2025 2025"_s);

    menu.segna(u"grdMorosi", 0);
    QVERIFY(!menu.attivo(u"mnuStrumentiAssegna1") && menu.attivo(u"mnuStrumentiStampaUnione4"));
    prova.dialogo.rispondi(Risposta::Si);
    menu.premi(u"mnuStrumentiDisciplinare");
    QCOMPARE(disciplinare.ricevuto().dati.come<ProcedimentoMorosi>().morosi.at(0).anni, u"2024-2025"_s);
    menu.premi(u"ButEticTot");
    QCOMPARE(etichette.ricevuto().dati.come<RichiestaEtichette>().chiavi, QList({1, 2, 3}));
    menu.premi(u"ButStpMorose");
    menu.apriCella(u"grdMorosi", 0, u"debitore");
    QVERIFY(conto.ricevuto().classe == u"A" && conto.ricevuto().cdMatr == 1);
}

void TestMorosi::pagatoNelFrattempo()
{
    TreMorosi prova;
    Pilota menu(prova.sessione, u"frmQuoteMain");
    menu.premi(u"ButRagMorosi");
    menu.premi(u"cmdSeleziona1");
    prova.paga(2, 100);
    prova.paga(3, 45);
    menu.premi(u"mnuStrumentiStampaUnione0");
    CONTIENE(prova.dialogo.detti().join(u' '), u"sono cambiate");
    QCOMPARE(menu.colonna(u"grdMorosi", u"ImportoDaVersare"), QStringList({u"70,00"_s, u"55,00"_s}));

    prova.dialogo.rispondi(Risposta::Si);
    menu.premi(u"mnuStrumentiStampaUnione0");
    const QString lettere = DocumentoWord(prova.dialogo.documenti().at(0)).testo().simplified();
    CONTIENE(lettere, QRegularExpression(u"D'AMICO.*€ 70,00.*VERDI.*€ 55,00"_s));
    QVERIFY(!lettere.contains(u"NERI"));
    QCOMPARE(prova.righe(stati), u"1  1  "_s);
}

void TestMorosi::nessunSollecitoPerNulla()
{
    TreMorosi prova;
    Controfigura riscossioni(u"frmQuoteMultiple");
    riscossioni.mentreAperta = [&](const Passaggio &) { prova.paga(2, 100); };
    Pilota menu(prova.sessione, u"frmQuoteMain");
    menu.premi(u"ButRagMorosi");
    menu.premi(u"esattoria");
    QCOMPARE(menu.colonna(u"grdMorosi", u"ImportoDaVersare"), QStringList({u"70,00"_s, u"100,00"_s}));

    menu.premi(u"cmdSeleziona1");
    menu.vaiA(u"grdMorosi", 1);
    prova.paga(3, 100); // at another desk
    menu.premi(u"solleciti_prov");
    QCOMPARE(prova.dialogo.detti(), {u"VERDI EVA non ha nulla da pagare: nessun sollecito."_s});
    QCOMPARE(menu.colonna(u"grdMorosi", u"ImportoDaVersare"), QStringList{u"70,00"_s});
    menu.premi(u"solleciti_prov"); // the current row went with her
    QCOMPARE(prova.dialogo.detti(), {u"Non è stato selezionato alcun moroso!"_s});

    menu.spunta(u"chkSoloMorosi", false);
    menu.premi(u"ButRagMorosi");
    menu.premi(u"cmdSeleziona1");
    prova.dialogo.rispondi(Risposta::Si);
    menu.premi(u"mnuStrumentiStampaUnione0");
    CONTIENE(prova.dialogo.detti().value(0), u"tolte dalla selezione: 2");
    const QStringList lettere = prova.dialogo.documenti();
    QCOMPARE(lettere.size(), 1);
    QVERIFY(!DocumentoWord(lettere.at(0)).testo().contains(u"VERDI"));
    QCOMPARE(prova.righe(stati), u"1    "_s);
}

void TestMorosi::senzaDirittoDiStampa()
{
    TreMorosi prova;
    prova.sessione.utente.diritti[Area::Quote] = Aprire | Modificare;
    Pilota menu(prova.sessione, u"frmQuoteMain");
    menu.premi(u"ButRagMorosi");
    menu.premi(u"cmdSeleziona1");
    QVERIFY(menu.attivo(u"mnuStrumentiAssegna1"));
    for (const char16_t *voce :
         {u"solleciti_prov", u"mnuStampaRicevute", u"StmRagMorosi", u"StmQuotePagate", u"mnuStrumentiStampaUnione0"})
        QVERIFY(!menu.attivo(voce));
}

void TestMorosi::titoliDiStudio()
{
    RegistroConti prova(u"TESSAVORNE"_s, u"QZA-01"_s);
    prova.deve(1, 2025, 100);
    prova.deve(1, 2025, 7, u"P"_s);
    prova.db.eseguiTutti(u"INSERT INTO titolo_studio (cd_titolo, ds_titolo) VALUES (901, 'Laurea');"
                         "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo, data_titolo_studio) "
                         "VALUES (1, 1, 901, '1999')"_s);
    for (const auto &[classe, atteso] : {std::pair(u"C"_s, u"Laurea - |1999||"_s), {u"P"_s, u"|||"_s}}) {
        const Condizione sql = Quote::sqlMorosi(prova.sessione, {{.classe = classe}});
        const auto dati = Quote::datiSolleciti(prova.sessione, prova.db.tutte(sql.testo, sql.valori), {});
        QCOMPARE(dati.righe.at(0).mid(dati.colonne.indexOf(u"NrProtocollo") + 1, 4).join(u'|'), atteso);
    }
}

void TestMorosi::lettera()
{
    TreMorosi prova;
    prova.deve(1, 2026, 5, u"P"_s);
    prova.db.esegui(u"UPDATE praticante SET cd_sesso = 'F'"_s);
    Pilota menu(prova.sessione, u"frmQuoteMain");
    menu.premi(u"solleciti_def");
    QCOMPARE(prova.dialogo.detti(), {u"Non è stato selezionato alcun moroso!"_s});
    menu.premi(u"ButPratMorosi");
    prova.dialogo.rispondi(Risposta::Si);
    menu.premi(u"solleciti_def");
    CONTIENE(DocumentoWord(prova.dialogo.documenti().at(0)).testo().simplified(),
             QRegularExpression(u"Gent.ma C TIROCINANTE.*ANNO 2025.*31/01/2025.*€ 7,00"_s));
    QCOMPARE(prova.righe(stati), u"   2  "_s);

    prova.dialogo.detti();
    prova.sessione.utente.livello = u"3"_s;
    prova.sessione.utente.diritti[Area::Quote] = 13;
    menu.premi(u"solleciti_prov");
    const QString vacante = u"Nei dati dell'ente non è indicato il %1: la firma sarà senza nome."_s;
    QCOMPARE(prova.dialogo.detti(), QStringList({u"Sollecito definitivo gia' stampato in precedenza!"_s,
                                                 vacante.arg(u"segretario"), vacante.arg(u"presidente")}));
}

// In March each has paid, or owes, the first half of the year: letters ask for that alone.
void TestMorosi::soloLoScaduto()
{
    RegistroConti prova;
    prova.paga(prova.deve(1, 2024, 100), 100);
    prova.paga(prova.deve(prova.iscritto(u"NERI"_s, u"UGO"_s), 2026, 50), 50);
    for (const int anno : {2023, 2026, 2027})
        prova.deve(1, anno, 50);
    for (const int chiave : {1, 2}) {
        prova.db.esegui(u"UPDATE quote_dovute SET dt_scadenza = '2026-09-30' WHERE progressivo = ?"_s,
                        prova.deve(chiave, 2026, 50));
    }
    prova.paga(prova.db.valore(u"SELECT MAX(progressivo) FROM quote_dovute WHERE cd_matr = 1"_s).toLongLong(), 10);
    Pilota menu(prova.sessione, u"frmQuoteMain");
    menu.premi(u"ButRagMorosi");
    QCOMPARE(menu.colonna(u"grdMorosi", u"ImportoDaVersare"), QStringList({u"50,00"_s, u"90,00"_s}));
    QCOMPARE(menu.colonna(u"grdMorosi", u"Scoperto"), QStringList({u"50,00"_s, u"40,00"_s}));
    menu.segna(u"grdMorosi", 1);
    prova.dialogo.rispondi(Risposta::No);
    menu.premi(u"mnuStrumentiStampaUnione0");
    CONTIENE(DocumentoWord(prova.dialogo.documenti().at(0)).testo().simplified(),
             QRegularExpression(u"Quota € 50,00 .*Da pagare € 40,00 .*la somma di € 40,00"_s));

    menu.spunta(u"chkRaggruppaAnni");
    menu.premi(u"ButRagMorosi");
    QCOMPARE(menu.colonna(u"grdMorosi", u"ImportoDaVersare"), QStringList{u"140,00"_s});
    prova.dialogo.rispondi(Risposta::Si);
    menu.premi(u"solleciti_prov");
    CONTIENE(DocumentoWord(prova.dialogo.documenti().at(0)).testo().simplified(),
             QRegularExpression(u"ancora dovuto € 140,00 .*la somma di € 90,00"_s));
    QCOMPARE(prova.righe(u"SELECT cd_matr, cd_ann_comp FROM quote_dovute WHERE stato = 1 ORDER BY progressivo"_s),
             u"1|2023 1|2026 1|2026"_s);

    menu.spunta(u"chkScoperto");
    menu.premi(u"ButRagMorosi");
    QCOMPARE(menu.colonna(u"grdMorosi", u"ImportoDaVersare"), QStringList({u"140,00"_s, u"50,00"_s}));

    for (const QString &situazione : {QString(), u"16/03/2026"_s}) {
        menu.quandoSiApre(u"frmStampaMorosi", [&](Pilota &stampa) {
            stampa.scrivi(u"txtAnnoIni", u"2020");
            stampa.scrivi(u"txtDataAl", situazione);
            stampa.premi(u"cmdStampa1");
        });
        menu.premi(u"StmRagMorosi");
        CONTIENE(prova.stampato(), situazione.isEmpty() ? u"Totale generale 250,00 60,00 190,00"_s
                                                        : u"Totale generale 100,00 10,00 90,00"_s);
    }
}

void TestMorosi::datiCollegati()
{
    TreMorosi prova;
    Pilota menu(prova.sessione, u"frmQuoteMain");
    menu.premi(u"ButRagMorosi");
    menu.segna(u"grdMorosi", 0);
    menu.premi(u"mnuStrumentiStampaUnioneAutomatica");
    prova.dialogo.rispondi(Risposta::No);
    menu.premi(u"mnuStrumentiStampaUnione2");
    const QString principale = prova.dialogo.documenti().at(0);
    QVERIFY(Pacchetto(principale).leggi(u"word/settings.xml"_s).contains("Elenco"));
    const Foglio elenco = Foglio::leggi(principale.chopped(4) + u"xls"_s);
    QCOMPARE(elenco.colonne.size(), 70);
    QCOMPARE(elenco.colonna(u"AnnoQuota"), 42);
    QStringList valori;
    for (const QStringView colonna : {u"Cognome", u"EgregioGent", u"NrIscrizione", u"QuotaScaduta", u"DataDocumento"})
        valori << elenco.testo(0, elenco.colonna(colonna));
    QCOMPARE(valori.join(u'|'), u"D'AMICO|Gent.ma|101|€    70,00|16/03/2026"_s);
    QCOMPARE(prova.righe(stati).trimmed(), QString());
}

void TestMorosi::controlloDaFile()
{
    TreMorosi prova;
    prova.deve(1, 2019, 10);
    const QString file = prova.sessione.cartelle.padre() + u"codici.csv"_s;
    scriviFile(file, "CodiceFiscale\nDMCNNA80A41A944X\n");
    QVERIFY_THROWS_EXCEPTION(Rifiuto, Quote::controllaMorosi(prova.sessione, file));
    scriviFile(file, "ZZZZZZ80A41A944X\n");
    QVERIFY(!Quote::controllaMorosi(prova.sessione, file));
    scriviFile(file, "DMCNNA80A41A944X;altro\n");
    const Foglio elenco = Foglio::leggi(Quote::controllaMorosi(prova.sessione, file).value());
    QVERIFY(elenco.testo(0, 3) == u"2019" && elenco.euro(0, 4) == Euro::daCentesimi(8000));
}

PROVA(TestMorosi)
#include "test_defaulters.moc"
