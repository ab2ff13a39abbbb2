/*
 * Checks which trainees a list picks and in what order, first on ElencoPraticanti directly, then
 * through the windows and their printed pages. Prova supplies seven rows that differ in state,
 * dates, professional and exam result, so that each filter leaves out somebody for a known reason.
 * A list that finds nobody is refused: prepara throws Rifiuto, and the window turns that into a
 * message.
 */
#include "platform/values/refusal.h"
#include "prints/lists/printed_pages.h"
#include "prints/lists/trainee_list.h"
#include "support/test_main.h"

namespace {

struct Prova : RegistroConStampe
{
    Prova()
    {
        // The names run against the numbers (1 is DINI, 4 is AINI), so that an order by number
        // cannot pass for one by name. Row -1 has no state and must stay out of the lists.
        db.eseguiTutti(
            u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_stato_corr, dt_iscrizione, ds_cognome_prof, "
            "dt_scadenza_relazione, fl_esito_esame) VALUES (1, 'DINI', 'A', 'IS', '2024-01-01', 'ROSSI', '2026-03-15', "
            "0), "
            "(2, 'CINI', 'A', 'IS', '2024-02-01', 'ROSSI', '2026-03-16', 0), (3, 'BINI', 'A', 'IS', '2025-01-01', "
            "'ROSSI', NULL, 0), "
            "(4, 'AINI', 'A', 'IS', '2023-01-01', 'ROSSI', '2020-01-01', 1), (5, 'EINI', 'A', 'IS', '2023-01-01', "
            "'NERI', NULL, 0), "
            "(6, 'FINI', 'A', 'PD', '2023-01-01', 'NERI', '2020-01-01', 0), (-1, 'DOMANDA', 'A', NULL, NULL, NULL, "
            "NULL, 0);"
            "INSERT INTO stato_attuale_prat (cd_matr, dt_evento) VALUES (6, '2024-06-01');"
            "INSERT INTO status_praticante (cd_matr, cd_prg, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento) "
            "VALUES (6, 1, 'PR', 'PD', 'PD', '2024-06-01')"_s);
    }
};

} // namespace

class TestElencoPraticanti : public QObject
{
    Q_OBJECT

private slots:
    void chiSiTrova();
    void perIlNumeroCheStampa();
    void professionistiDistinti();
    void finestra();
    void daSollecitareEScheda();
};

void TestElencoPraticanti::chiSiTrova()
{
    Prova prova;
    const PeriodoLista anno{{2024, 1, 1}, {2024, 12, 31}};
    // Without a state the period does not filter: the first case finds all six, even those of 2023
    // and 2025. With PD the date of the event counts, so FINI is found in 2024 though registered
    // in 2023. A period without an end is not open towards today: from 1 June 2023 it finds the
    // two registered on 1 January 2023 and not DINI of 2024. By professional, NERI comes before
    // ROSSI, and surnames are sorted within each.
    const std::pair<ElencoPraticanti, QStringView> casi[]{
        {{.periodo = anno}, u"DINI CINI BINI AINI EINI FINI"},
        {{.periodo = anno, .iniziali = {u"B"_s, u"D"_s}, .ordine = ElencoPraticanti::PerCognome}, u"BINI CINI DINI"},
        {{.stato = u"IS"_s, .periodo = anno}, u"DINI CINI"},
        {{.stato = u"IS"_s, .periodo = {{2023, 6, 1}, {}}}, u"AINI EINI"},
        {{.stato = u"PD"_s, .periodo = anno}, u"FINI"},
        {{.periodo = anno, .ordine = ElencoPraticanti::PerProfessionista}, u"EINI FINI AINI BINI CINI DINI"},
    };
    for (const auto &[elenco, attesi] : casi)
        QCOMPARE(prova.nomi(elenco.prepara(prova.sessione)), attesi);
    QVERIFY_THROWS_EXCEPTION(Rifiuto, (ElencoPraticanti{.stato = u"FP"_s, .periodo = anno}.prepara(prova.sessione)));
}

void TestElencoPraticanti::perIlNumeroCheStampa()
{
    RegistroConStampe prova(u"DORVALIS"_s);
    // Section first, then the number as a number: A 9, A 10, B 1. Compared as text, 10 would come
    // before 9, and by cd_matr the list would be reversed.
    prova.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, sezione, nr_sezione) VALUES "
                    "(1, 'CINI', 'A', 'B', 1), (2, 'BINI', 'A', 'A', 10), (3, 'AINI', 'A', 'A', 9)"_s);
    QCOMPARE(prova.nomi(ElencoPraticanti{}.prepara(prova.sessione)), u"AINI BINI CINI"_s);
}

// A member and one from outside have the same name; some trainees of the latter have 0 as his number, others nothing.
void TestElencoPraticanti::professionistiDistinti()
{
    Prova prova;
    prova.db.eseguiTutti(u"UPDATE praticante SET cd_nr_collegio = 0 WHERE cd_matr IN (1, 2);"
                         "UPDATE praticante SET ds_cognome_prof = 'ROSSI', cd_nr_collegio = 7 WHERE cd_matr = 5"_s);
    // Trainees 1 and 2 have 0, 3 and 4 have NULL: taken as different professionals they would be
    // two groups of two, and neither would exceed three. EINI's ROSSI has number 7 and one
    // trainee, so he is left out despite the equal name.
    QCOMPARE(prova.nomi(ElencoPraticanti{.stato = u"IS"_s,
                                         .periodo = {{}, {2026, 3, 16}},
                                         .ordine = ElencoPraticanti::PerProfessionista,
                                         .oltreTre = true}
                            .prepara(prova.sessione)),
             u"AINI BINI CINI DINI"_s);
}

void TestElencoPraticanti::finestra()
{
    Prova prova;
    Pilota finestra(prova.sessione, u"frmstampaPP");
    finestra.scegli(u"tipo", u"Fine Pratica");
    finestra.premi(u"Stampa");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Non ci sono praticanti da stampare!"_s});
    finestra.scegli(u"sort01", u"Per professionista");
    // Choosing the order is not enough while the type is still Fine Pratica; the box can be ticked
    // once the type is Iscritti.
    QVERIFY(!finestra.attivo(u"chkControllo2Prat"));
    finestra.scegli(u"tipo", u"Iscritti");
    finestra.spunta(u"chkControllo2Prat");
    finestra.premi(u"Stampa");
    const QString pagina = prova.anteprima(finestra);
    QCOMPARE(mancanti(pagina, {u"ROSSI", u"Praticanti: 4", u"Nominativi in elenco: 4"}), QString());
    // NERI has a single registered trainee, EINI, so the tick removes him and leaves the four of
    // ROSSI.
    QVERIFY(!pagina.contains(u"NERI"));
}

void TestElencoPraticanti::daSollecitareEScheda()
{
    Prova prova;
    prova.iscritto(u"ISCRITTO"_s, u"UGO"_s);
    Pilota solleciti(prova.sessione, u"frmstampa", {.operazione = u"ES"_s});
    solleciti.premi(u"Stampa");
    // DINI alone is due. CINI's date is one day later, AINI has the exam behind him, FINI is
    // suspended, and the others have no date.
    QCOMPARE(mancanti(prova.anteprima(solleciti), {u"DINI A", u"15/03/2026", u"Nominativi in elenco: 1"}), QString());

    Pilota scheda(prova.sessione, u"frmstampa", {.operazione = u"PS"_s, .cdMatr = 6});
    prova.db.esegui(u"UPDATE status_praticante SET nr_protocollo = '153090507'"_s); // made up by the program
    scheda.premi(u"Stampa");
    const QString pagina = prova.anteprima(scheda);
    QCOMPARE(mancanti(pagina, {u"FINI A", u"Inizio della pratica 01/01/2023",
                               u"01/06/2024 Sospeso Provvedimento disciplinare"}),
             QString());
    // The number is in the very row printed as the suspension, so its absence shows that the sheet
    // leaves it out.
    QVERIFY(!pagina.contains(u"153090507"));
}

PROVA(TestElencoPraticanti)
#include "test_trainee_list.moc"
