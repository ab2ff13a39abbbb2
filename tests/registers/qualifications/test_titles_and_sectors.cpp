#include "qualifications_fixture.h"
#include "registers/qualifications/sectors/sectors.h"
#include "registers/qualifications/titles/person_titles.h"

class TestTitoliESettori : public QObject
{
    Q_OBJECT

private slots:
    void ilSettoreSegueIlSuoTitolo();
    void ilPraticanteNonEIlSuoOmonimo();
    void laLaureaSenzaTipo();
    void settoriRifiutati();
    void ilNumeroSegueLaSezione();
    void ilSecondoRegistro();
    void ilRiconoscimento();
};

namespace {

void conTitoli(RegistroProva &prova)
{
    prova.db.esegui(
        u"INSERT INTO titolo_studio (cd_titolo, tipo_studio, ds_titolo, codice_classe, ds_specializzazione) "
        "VALUES (1, 'D', 'Geometra', NULL, NULL), (2, 'L', 'Fisica', 'L-30', NULL), "
        "(3, 'M', 'Acustica', NULL, NULL), (4, 'D', 'Perito', NULL, 'Tessile'), (5, 'D', 'Perito', NULL, 'Edile')"_s);
}

void inserisci(Pilota &titoli, QStringView tipo, QStringView titolo)
{
    titoli.premi(u"cmdInserisci");
    titoli.scegli(u"optStudio", tipo);
    titoli.scegli(u"diplomi", titolo);
    titoli.scrivi(u"citta", u"L'Aquila");
    titoli.premi(u"cmdConferma");
}

} // namespace

void TestTitoliESettori::ilSettoreSegueIlSuoTitolo()
{
    RegistroQualifiche prova(u"FALCORIN"_s);
    conTitoli(prova);
    Pilota titoli(prova.sessione, u"titolo", prova.lui());
    inserisci(titoli, u"Diploma", u"Geometra");
    inserisci(titoli, u"Laurea", u"Fisica (L-30)");
    inserisci(titoli, u"Master", u"Acustica");
    titoli.quandoSiApre(u"frmSettore", [](Pilota &settori) {
        for (const auto &[settore, titolo] :
             {std::pair(u"A - b  Industriale", u"Acustica"), std::pair(u"B - b  Industriale", u"Laurea in Fisica")}) {
            settori.scegli(u"cmb", settore);
            settori.premi(u"cmdAdd");
            settori.premi(u"cmdModifica");
            settori.scegli(u"cmbTitoloStudio", titolo);
            settori.premi(u"cmdSalva");
        }
    });
    titoli.premi(u"cmdSettore");
    QCOMPARE(prova.righe(u"SELECT \"Set\", Settori, fl_web FROM ragioniere"_s),
             u"A|A - b ingegnere industriale, B - b ingegnere industriale iunior|1");

    prova.db.eseguiTutti(u"UPDATE ragioniere SET fl_web = 0; CREATE TEMP TRIGGER guasto BEFORE UPDATE ON "
                         "titolo_studio_rag BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
    const Record secondo = *TitoliPersona::tabella(prova.sessione, u"C"_s, prova.membro).leggi(prova.db, 2);
    QVERIFY_THROWS_EXCEPTION(Errore, TitoliPersona::elimina(prova.sessione, u"C"_s, secondo));
    QCOMPARE(prova.righe(u"SELECT ProgressivoTS FROM Settori_Rag ORDER BY Sezione"_s), u"3 2");
    prova.db.eseguiTutti(u"DROP TRIGGER guasto"_s);

    titoli.vaiA(u"Grid1", 1);
    prova.dialogo.rispondi(Risposta::Si);
    titoli.premi(u"cmdCancella");
    QCOMPARE(titoli.colonna(u"Grid1", u"titolo"), QStringList({u"Diploma di: Geometra"_s, u"Master in: Acustica"_s}));
    QCOMPARE(prova.righe(u"SELECT progressivo, tipo_studio, ds_citta FROM titolo_studio_rag"_s),
             u"1|D|L'Aquila 2|M|L'Aquila");
    QCOMPARE(prova.righe(u"SELECT ProgressivoTS FROM Settori_Rag ORDER BY Sezione"_s), u"2 0");
    QCOMPARE(prova.righe(u"SELECT fl_web FROM ragioniere"_s), u"1");
}

void TestTitoliESettori::ilPraticanteNonEIlSuoOmonimo()
{
    RegistroQualifiche prova(u"TESSAVORNE"_s);
    conTitoli(prova);
    prova.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome) VALUES (?, 'NERI')"_s, prova.membro);
    Pilota titoli(prova.sessione, u"titolo", {.classe = u"P"_s, .cdMatr = prova.membro});
    QVERIFY_THROWS_EXCEPTION(Pilota::Impossibile, titoli.premi(u"cmdAttFreq"));
    inserisci(titoli, u"Diploma", u"Perito - Tessile");
    QCOMPARE(titoli.colonna(u"Grid1", u"titolo"), {u"Diploma di: Perito - Tessile"_s});
    prova.dialogo.detti();
    titoli.quandoSiApre(u"frmAbilitazione", [](Pilota &esame) {
        esame.premi(u"cmdModifica");
        esame.scegli(u"so_cmbEsame", u"Esame di Stato");
        esame.scrivi(u"so_mskLuogo", u"imola");
        esame.premi(u"cmdConferma");
        esame.scrivi(u"so_mskSessione", u"2025");
        esame.premi(u"cmdConferma");
    });
    titoli.premi(u"cmdAbilita");
    QCOMPARE(prova.dialogo.detti(), {u"Inserire la sessione di abilitazione."_s});
    QCOMPARE(prova.righe(u"SELECT progressivo, cd_abilitazione, ds_prov_abil, fl_web FROM praticante "
                         "JOIN titolo_studio_prat USING (cd_matr)"_s),
             u"1|1|IMOLA|1");
    QCOMPARE(prova.righe(u"SELECT ds_prov_abil, fl_web, (SELECT COUNT(*) FROM titolo_studio_rag) FROM ragioniere"_s),
             u"|0|0");

    titoli.quandoSiApre(u"frmAbilitazione", [](Pilota &esame) { // it was another one's
        esame.premi(u"cmdModifica");
        esame.scegli(u"so_cmbEsame", u"");
        esame.premi(u"cmdConferma");
    });
    titoli.premi(u"cmdAbilita");
    QCOMPARE(prova.righe(u"SELECT cd_abilitazione, ds_prov_abil, ds_sessione_esame FROM praticante"_s), u"||");
}

void TestTitoliESettori::laLaureaSenzaTipo()
{
    RegistroQualifiche prova(u"MERIDANT"_s);
    conTitoli(prova);
    Pilota titoli(prova.sessione, u"titolo", prova.lui());
    inserisci(titoli, u"Laurea", u"Fisica (L-30)");
    QVERIFY(prova.dialogo.detti().value(0).startsWith(u"Attenzione: manca la definizione del tipo di laurea!"));
    QVERIFY(titoli.visibile(u"imgWarning"));
    QCOMPARE(titoli.righe(u"Grid1"), 0);
    prova.db.esegui(u"UPDATE titolo_studio SET tipo_laurea = 'B'"_s);
    titoli.premi(u"cmdConferma");
    QCOMPARE(titoli.righe(u"Grid1"), 1);
}

void TestTitoliESettori::settoriRifiutati()
{
    const std::array<QString, 4> casi[]{
        {u"FALCORIN"_s, u"Aa"_s, u"Aa"_s, u"Settore già presente"_s},
        {u"DORVALIS"_s, u"Ab"_s, u"Ab"_s, u"Sezione già presente"_s},
        {u"QUINTAVE"_s, u"Aa"_s, u"Ba"_s, u"Non è possibile inserire più settori"_s},
        {u"CARVENTI"_s, {}, u"B-"_s, u"Il registro non è congruente con i dati dell'iscrizione!"_s}};
    for (const auto &[edizione, primo, secondo, atteso] : casi) {
        RegistroQualifiche prova(edizione, {{u"Set"_s, u"A"_s}});
        if (!primo.isEmpty())
            Settori::aggiungi(prova.sessione, prova.membro, primo);
        try {
            Settori::aggiungi(prova.sessione, prova.membro, secondo);
            QFAIL(qPrintable(edizione));
        } catch (const Rifiuto &rifiuto) {
            QCOMPARE(rifiuto.testo, atteso);
        }
    }
}

// Two members would be "A 12".
void TestTitoliESettori::ilNumeroSegueLaSezione()
{
    RegistroQualifiche prova(u"FALCORIN"_s, {{u"Set"_s, u"B"_s}, {u"nr_sezione"_s, 12}});
    prova.iscritto(u"NERI"_s, u"EVA"_s, {{u"Set"_s, u"A"_s}, {u"nr_sezione"_s, 12}});
    prova.iscritto(u"BINI"_s, u"IDA"_s, {{u"Set"_s, u"B"_s}, {u"nr_sezione"_s, 13}});
    prova.db.esegui(u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, "
                    "\"Set\", nr_sezione) VALUES (?, 'AL', 'IS', 'IS', '2020-01-01', 'B', 12)"_s,
                    prova.membro);
    const QString suo = u"SELECT \"Set\", nr_sezione FROM ragioniere WHERE cd_matr = 1"_s;
    Pilota settori(prova.sessione, u"frmSettore", prova.lui());
    QVERIFY(settori.testo(u"cmb").startsWith(u"B - a")); // one of section A would take him there
    settori.scegli(u"cmb", u"B - b  Industriale");
    settori.premi(u"cmdAdd");
    QCOMPARE(prova.dialogo.detti(), QStringList());
    QCOMPARE(settori.testo(u"txtDataIscr"), QString());
    settori.scegli(u"cmb", u"A - b  Industriale");
    prova.dialogo.scrivi({}); // the day is not typed
    settori.premi(u"cmdAdd");
    QCOMPARE(prova.dialogo.detti(), {u"Inserisci la data di iscrizione:"_s});
    QCOMPARE(settori.righe(u"lst"), 1);
    prova.dialogo.scrivi(u"02/03/2026"_s);
    settori.premi(u"cmdAdd");
    QCOMPARE(prova.dialogo.detti(), QStringList({u"Inserisci la data di iscrizione:"_s,
                                                 u"Con la sezione è cambiato il numero di iscrizione: ora è A 13."_s}));
    QCOMPARE(prova.righe(suo), u"A|13");
    QCOMPARE(settori.testo(u"txtDataIscr"), u"02/03/2026");

    settori.vaiA(u"lst", 0); // it was a mistake
    settori.premi(u"cmdElimina");
    QCOMPARE(prova.righe(suo), u"B|12");

    // Where there is room for one sector, that of B goes first.
    RegistroQualifiche uno(u"ZORVANTE"_s, {{u"Set"_s, u"B"_s}, {u"nr_sezione"_s, 12}});
    QVERIFY(Settori::controllaNuovo(uno.sessione, uno.membro, u"Aa"_s));
}

void TestTitoliESettori::ilSecondoRegistro()
{
    RegistroQualifiche prova(u"CARVENTI"_s, {{u"Set"_s, u"A"_s}, {u"nr_sezione"_s, 90}});
    prova.iscritto(u"NERI"_s, u"EVA"_s, {{u"Set"_s, u"B"_s}, {u"nr_sezione"_s, 7}});
    prova.iscritto(u"BINI"_s, u"IDA"_s,
                   {{u"Set"_s, u"A"_s}, {u"nr_sezione"_s, 91}, {u"SetBis"_s, u"B"_s}, {u"nr_sezioneBis"_s, 9}});
    const int tornato = prova.iscritto(u"RIVA"_s, u"UGO"_s, {{u"Set"_s, u"A"_s}, {u"nr_sezione"_s, 92}});
    prova.db.esegui(u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, "
                    "nr_albo, \"Set\", nr_sezione) VALUES (?, 'AL', 'IS', 'IS', '2020-01-01', 1, 'B', 10)"_s,
                    tornato); // that number stays his
    const QString suo = u"SELECT \"Set\", SetBis, nr_sezioneBis FROM ragioniere WHERE cd_matr = 1"_s;
    Pilota settori(prova.sessione, u"frmSettore", prova.lui());
    settori.premi(u"cmdAdd");
    QVERIFY(!settori.visibile(u"txtNrIscrizioneBis"));
    settori.premi(u"cmdElimina");
    QCOMPARE(prova.dialogo.detti(), {u"Operazione non consentita!"_s});

    settori.scegli(u"cmb", u"B  Odontoiatri");
    prova.dialogo.rispondi(Risposta::Si);
    prova.dialogo.scrivi(u"02/03/2026"_s);
    settori.premi(u"cmdAdd");
    QCOMPARE(settori.testo(u"txtDataIscr"), u"02/03/2026");
    QCOMPARE(prova.righe(suo), u"A|B|11");

    settori.premi(u"cmdModifica");
    for (const auto *preso : {u"7", u"9"}) {
        settori.scrivi(u"txtNrIscrizioneBis", preso);
        settori.premi(u"cmdSalva");
        QVERIFY(prova.dialogo.detti().contains(u"Attenzione, numero di iscrizione già assegnato ad altra persona!"));
    }
    settori.scrivi(u"txtNrIscrizioneBis", u"91");
    settori.premi(u"cmdSalva");
    QCOMPARE(prova.righe(suo), u"A|B|91");
    prova.dialogo.rispondi(Risposta::Si);
    settori.premi(u"cmdElimina");
    QCOMPARE(prova.righe(suo), u"A||0");

    // The first one stays also with a second beside it.
    settori.scegli(u"cmb", u"B  Odontoiatri");
    prova.dialogo.rispondi(Risposta::Si);
    prova.dialogo.scrivi(u"02/03/2026"_s);
    settori.premi(u"cmdAdd");
    prova.dialogo.detti();
    settori.vaiA(u"lst", 0);
    settori.premi(u"cmdElimina");
    QCOMPARE(prova.dialogo.detti(), {u"Operazione non consentita!"_s});
    QCOMPARE(prova.righe(suo), u"A|B|11");
}

void TestTitoliESettori::ilRiconoscimento()
{
    RegistroQualifiche prova(u"CARVENTI"_s, {{u"Set"_s, u"A"_s}, {u"cd_abilitazione"_s, 2}});
    Settori::aggiungi(prova.sessione, prova.membro, u"A-"_s);
    Pilota settori(prova.sessione, u"frmSettore", prova.lui());
    QVERIFY(prova.dialogo.detti().value(0).contains(u"non formattato correttamente"));
    settori.premi(u"cmdModifica");
    settori.scrivi(u"txtDataR", u"12/03/2020");
    settori.scegli(u"cmbCausaleRR", u"13 M - professionista extracomunitario con laurea conseguita nell'UE");
    settori.premi(u"cmdConvalida");
    QVERIFY(prova.dialogo.detti().value(0).contains(u"tutti i parametri richiesti"));
    for (const auto *spunta : {u"chkLaureaAbilitante", u"chkLaureaNonUE", u"chkLaureaNonUE", u"chkLaureaRiconosciuta"})
        settori.premi(spunta);
    settori.premi(u"cmdConvalida");
    settori.premi(u"cmdSalva");
    QCOMPARE(prova.righe(u"SELECT SessioneAbil FROM Settori_Rag"_s),
             u"12/03/2020-13-S-N-S-RICONOSCIMENTO MINISTERIALE");

    Pilota riletta(prova.sessione, u"frmSettore", prova.lui());
    QCOMPARE(prova.dialogo.detti(), QStringList());
    QVERIFY(riletta.testo(u"cmbCausaleRR").startsWith(u"13 M"));
    QVERIFY(riletta.spuntato(u"chkLaureaRiconosciuta") && !riletta.spuntato(u"chkLaureaNonUE"));
}

PROVA(TestTitoliESettori)
#include "test_titles_and_sectors.moc"
