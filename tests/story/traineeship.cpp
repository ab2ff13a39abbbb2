/*
 * Takes one trainee through three chapters: he applies and is enrolled, starts and ends his
 * training, then sits the exam. The chapters work on the same m_ufficio and need this order, since
 * each looks for rows and dates that the one before left behind. A step sets the day, opens a
 * window with the function that works it, and then gives legge the messages that it expects.
 */
#include "story/story.h"

namespace {

// Works the list of trainees, where he is the only one.
Azioni scegliePraticante(const QString &finestra, const Azioni &azioni)
{
    // Captures by copy, because the function runs when the window opens, after this call has
    // returned.
    return [=](Pilota &ricerca) {
        ricerca.premi(u"C3DRicerca");
        // A second trainee, or none, fails here, so row 0 below can only be him.
        QCOMPARE(ricerca.colonna(u"GrdPrat", u"nominativo"), {u"D'AMICO NICOLÒ"_s});
        ricerca.quandoSiApre(finestra, azioni);
        ricerca.apriRiga(u"GrdPrat", 0);
    };
}

void compilaLaDomanda(Pilota &domanda)
{
    domanda.scegli(u"sesso", u"M");
    domanda.scegli(u"ctribunale", u"BOLOGNA");
    compila(domanda, {{u"icognome", u"d'amico"},
                      {u"inome", u"nicolò"},
                      {u"cittanas", u"BOLOGNA"},
                      {u"provnas", u"BO"},
                      {u"datanascita", u"01/02/2000"},
                      {u"nazione", u"ITA"},
                      {u"viares", u"VIA PO 7"},
                      {u"cittares", u"BUDRIO"},
                      {u"provres", u"BO"},
                      {u"capres", u"40054"},
                      {u"datainvio", u"15/01/2024"},
                      {u"dataprot", u"16/01/2024"},
                      {u"numproto", u"2"}});
    // No line types the tax code that cd_fiscale is later compared with. Such a code depends on
    // names, sex, birth date and birthplace, so a change to these needs another codiceNicolo.
    domanda.premi(u"cmdCalcola");
    domanda.premi(u"conferma");
}

} // namespace

void TestStoria::chiedeDiFarePratica()
{
    Ufficio &ufficio = *m_ufficio;
    ufficio.ilGiorno(u"16/01/2024");
    ufficio.apre(u"PraticheP", u"pratistr", [](Pilota &pratiche) {
        pratiche.quandoSiApre(u"domprat", compilaLaDomanda);
        pratiche.premi(u"domiscr");
    });
    ufficio.legge({eseguita});

    ufficio.ilGiorno(u"05/02/2024");
    ufficio.apre(u"PraticheP", u"pratistr", [](Pilota &pratiche) {
        // Three windows deep: each is announced to the pilot of the window that opens it, since
        // every pilot keeps its own list of expected windows.
        pratiche.quandoSiApre(u"selpistr", [](Pilota &domande) {
            domande.quandoSiApre(u"istrprat", [](Pilota &delibera) {
                compila(delibera, {{u"delibera", u"05/02/2024"}, {u"decorrenza", u"10/02/2024"}});
                delibera.premi(u"conferma");
            });
            domande.apriRiga(u"GrTable", 0);
        });
        pratiche.premi(u"iscralbo");
    });
    ufficio.legge({eseguita});
    // Without a WHERE, the comparison counts on him being the one row of the table, with key 1.
    QCOMPARE(ufficio.dati(u"SELECT cd_matr, cd_stato_corr, cd_fiscale FROM praticante"_s), u"1;IS;"_s + codiceNicolo);
}

void TestStoria::faPratica()
{
    Ufficio &ufficio = *m_ufficio;
    ufficio.ilGiorno(u"12/02/2024");
    const auto comincia = [&](Pilota &scheda) {
        scheda.premi(u"modifica");
        scheda.scrivi(u"mskInizPratica", u"10/02/2024");
        scheda.spunta(u"sscStudioProf");
        scheda.quandoSiApre(u"frm00", sceglieIscritto(u"NERI"));
        scheda.premi(u"cerca");
        // The answer must be ready before the press that raises the question.
        ufficio.dialogo.rispondi(Risposta::No);
        scheda.premi(u"conferma");
        // The test never types this date: it is eighteen months and a day after 10/02/2024.
        QCOMPARE(scheda.testo(u"mskFinePratica"), u"11/08/2025");
    };
    ufficio.apre(u"Praticanti", u"RicPrat", scegliePraticante(u"frm12"_s, comincia));
    ufficio.legge({u"lasciar traccia", eseguita});

    ufficio.ilGiorno(u"01/09/2025");
    const auto finisce = [&](Pilota &delibera) {
        compila(delibera, {{u"datadelibera", u"01/09/2025"}, {u"datada", u"11/08/2025"}});
        delibera.quandoSiApre(u"frm04", [&](Pilota &certificati) {
            certificati.vaiA(u"lista_cert", 1);
            ufficio.conferma(certificati, u"Stampa");
        });
        ufficio.conferma(delibera, u"conferma");
    };
    ufficio.apre(u"PraticheP", u"pratistr", [&](Pilota &pratiche) {
        pratiche.quandoSiApre(u"RicPrat", scegliePraticante(u"delibpra"_s, finisce));
        pratiche.premi(u"cmdfine");
    });
    ufficio.legge({u"Operazione terminata correttamente", u"Vuoi stampare il certificato di fine pratica?",
                   u"Vuoi memorizzare la data"});
    // A dot matches no line break here, so name, start and end must stand in this order on one
    // line.
    CONTIENE(ufficio.documento(), QRegularExpression(u"D'AMICO.*10/02/2024.*11/08/2025"_s));
}

void TestStoria::superaLEsame()
{
    Ufficio &ufficio = *m_ufficio;
    ufficio.ilGiorno(u"15/09/2025");
    ufficio.apre(u"mnuEsamiAbilitazione", u"frmEsami_Abilitazione", [&](Pilota &esami) {
        esami.premi(u"cmdNuovo");
        compila(esami, {{u"DataOrdinanza", u"02/05/2025"}, {u"DataEsame", u"15/10/2025"}});
        ufficio.conferma(esami, u"cmdConferma");
        // The range must take in 11/08/2025, the end of his training, for him to be the one row
        // below.
        compila(esami, {{u"txtFinePraticaDal", u"01/01/2025"}, {u"txtFinePraticaAl", u"30/09/2025"}});
        ufficio.conferma(esami, u"cmdElabora");
        QCOMPARE(esami.righe(u"dbgIscrittiEsame"), 1);
    });
    ufficio.legge({u"Confermi i dati", u"all'esame per 1 praticanti", u"Elaborazione terminata"});

    ufficio.ilGiorno(u"03/11/2025");
    ufficio.apre(u"mnuEsamiAbilitazione", u"frmEsami_Abilitazione", [&](Pilota &esami) {
        esami.apriRiga(u"dbgIscrittiEsame", 0);
        esami.premi(u"cmdModificaScheda");
        esami.scrivi(u"votazione", u"88");
        esami.scegli(u"cd_promosso", u"Promosso");
        ufficio.conferma(esami, u"cmdConferma");
    });
    ufficio.legge({u"Confermi i dati"});
    // The date is the DataEsame of the first visit, not 03/11/2025, when the mark is entered.
    QCOMPARE(ufficio.dati(u"SELECT fl_esito_esame, voto_esame, dt_esame FROM praticante"_s), u"1;88;2025-10-15");
}
