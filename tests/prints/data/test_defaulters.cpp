/*
 * Checks the queries behind the list of defaulters. Each test fills a register of its own with
 * dues and payments, runs a query and compares chosen columns, joined into one text. Amounts are
 * passed to the helpers in euros and stored and compared in hundredths, so a due of 120 appears as
 * 12000. Expected values are worked out from the rows written just before them, and later steps of
 * a test build on the earlier ones.
 */
#include "prints/data/defaulters.h"
#include "prints/data/query_text.h"
#include "support/test_main.h"
#include "support/test_register.h"

namespace {

struct Prova : RegistroProva
{
    // The due expires on 31 March of its year unless "altro" says otherwise; versata dates its
    // payments 1 June in the same way.
    void dovuta(int chiave, int anno, int euro, const QVariantMap &altro = {}, const QString &classe = u"C"_s)
    {
        scrivi(u"quote_dovute"_s, classe, chiave, anno,
               {{u"ip_quotaEuro"_s, euro * 100}, {u"dt_scadenza"_s, QDate(anno, 3, 31)}}, altro);
    }
    void versata(int chiave, int anno, int euro, const QVariantMap &altro = {}, const QString &classe = u"C"_s)
    {
        scrivi(u"quote_pagate"_s, classe, chiave, anno,
               {{u"ip_versatoEuro"_s, euro * 100}, {u"dt_versamento"_s, QDate(anno, 6, 1)}}, altro);
    }
    QString morosi(const SceltaMorosi &scelta, const QString &colonne = u"cd_matr ImportoDaVersare"_s)
    {
        return righeDi(db, Stampe::SQLStampaMorosi(sessione, scelta), colonne);
    }

private:
    void scrivi(const QString &tabella, const QString &classe, int chiave, int anno, QVariantMap valori,
                const QVariantMap &altro)
    {
        // Values in "altro" replace the defaults with the same key. Class, number and year are
        // inserted after them and so cannot be replaced.
        valori.insert(altro);
        valori.insert(
            {{u"cd_tip_collegio"_s, classe}, {u"cd_matr"_s, chiave}, {u"cd_ann_comp"_s, QString::number(anno)}});
        db.inserisci(tabella, valori);
    }
};

} // namespace

class TestMorosi : public QObject
{
    Q_OBJECT

private slots:
    void unaRigaPerAnno();
    void allaData();
    void perCanale();
    void qualiIscritti();
};

void TestMorosi::unaRigaPerAnno()
{
    Prova prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    // A late fee had a state of its own until the next reminder, and registers of then still say so.
    prova.dovuta(1, 2024, 120, {{u"stato"_s, u"2"_s}});
    prova.dovuta(1, 2024, 50, {{u"stato"_s, u"1"_s}});
    prova.dovuta(1, 2024, 30);
    prova.dovuta(1, 2025, 50);
    prova.versata(1, 2024, 100);
    prova.versata(1, 2024, 999, {}, u"P"_s); // a trainee with her key
    prova.versata(1, 2023, 999); // a year without dues
    const QString colonne = u"stato ImportoVersato ImportoDaVersare"_s;
    // The three dues of 2024 make one row: 120 + 50 + 30 = 200, less 100 paid, leaves 100. Of the
    // states 2, 1 and none it shows 2. Neither payment of 999 is counted.
    QCOMPARE(prova.morosi({.allAnno = 2024}, colonne), u"2|10000|10000"_s);
    // 2024 has a payment and drops out; 2025 has none, and its missing state is written as "-".
    QCOMPARE(prova.morosi({.senzaVersamenti = true}, u"cd_ann_comp stato"_s), u"2025|-"_s);
    // Grouped, the years become one row for the person: 100 left from 2024 and 50 from 2025 make
    // 150.
    QCOMPARE(righeDi(prova.db, Stampe::SQLStampaMorosiRaggruppati(prova.sessione, {.soloMorosi = true}),
                     u"ds_cognome anno_ini anno_fin ImportoDaVersare"_s),
             u"ROSSI|2024|2025|15000"_s);

    prova.versata(1, 2024, 130);
    // Now 230 are paid against 200: the surplus shows as a negative amount, and soloMorosi leaves
    // that year out.
    QCOMPARE(prova.morosi({.allAnno = 2024}, colonne), u"2|23000|-3000"_s);
    QCOMPARE(prova.morosi({.soloMorosi = true}, u"cd_ann_comp"_s), u"2025"_s);
}

void TestMorosi::allaData()
{
    Prova prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.dovuta(1, 2025, 100, {{u"ip_abbuonoEuro"_s, 1000}, {u"dt_abbuono"_s, QDate(2025, 9, 1)}});
    prova.dovuta(1, 2025, 20,
                 {{u"fl_m"_s, true}, {u"dt_scadenza"_s, QDate(2026, 12, 1)}, {u"quota_pagataEuro"_s, 500}});
    prova.versata(1, 2025, 30);
    const QString colonne =
        u"ImportoDovuto ImportoScaduto MoraDovuta MoraScaduta MoraDaPagare ImportoVersato DeltaPV"_s;
    // Due are 100 - 10 written off + 20 of late fee = 110. The late fee expires on 1 December
    // 2026, so only 90 have expired. Of the fee 5 are already paid, which leaves 15, and 30 paid
    // less those 5 give the 25 of the last column.
    QCOMPARE(prova.morosi({}, colonne), u"11000|9000|2000|0|1500|3000|2500"_s);
    // On 1 May 2025 neither the payment of June nor the write-off of September had happened, and
    // the late fee does not count yet: the full 100 are due.
    QCOMPARE(prova.morosi({.situazione = {2025, 5, 1}}, colonne), u"10000|10000|0|0|0|0|0"_s);
    // This limits the dues by expiry but keeps later payments and write-offs: 100 - 10 - 30 = 60.
    QCOMPARE(prova.morosi({.scadenzaEntro = {2025, 5, 1}}), u"1|6000"_s);

    // A write-off without a date belongs to no past situation.
    prova.db.esegui(u"UPDATE quote_dovute SET dt_abbuono = NULL"_s);
    QCOMPARE(prova.morosi({}, u"ImportoDovuto"_s), u"11000"_s);
    // For a past day the undated write-off is not deducted, and the late fee has expired by then:
    // 100 + 20.
    QCOMPARE(prova.morosi({.situazione = {2026, 12, 31}}, u"ImportoDovuto"_s), u"12000"_s);

    // Who has paid since was a defaulter until then.
    prova.versata(1, 2025, 90, {{u"dt_versamento"_s, QDate(2026, 2, 1)}});
    // The day before the second payment 100 - 30 = 70 are missing. On 1 February itself the 90
    // count already, so the list is empty.
    QCOMPARE(prova.morosi({.soloMorosi = true, .situazione = {2026, 1, 31}}), u"1|7000"_s);
    QCOMPARE(prova.morosi({.soloMorosi = true, .situazione = {2026, 2, 1}}), QString());
}

void TestMorosi::perCanale()
{
    Prova prova;
    prova.db.eseguiTutti(
        u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_stato_corr) VALUES (1, 'NERI', 'EVA', 'PD');"
        "INSERT INTO associati (cd_gruppo, ds_descrizione) VALUES (1, 'UNO');"
        "INSERT INTO tb_tip_versamento VALUES ('C2', 'Altre', NULL), ('C3', 'Come le normali', 'C1')"_s);
    const auto canale = [](QStringView codice) { return QVariantMap{{u"cd_tip_versamento"_s, codice.toString()}}; };
    // The payment by C3, a channel that none of these dues has, counts for C1: 100 - 40 = 60. C2
    // keeps its own balance, 50 - 45 = 5. Both classes must give the same result.
    for (const QString &classe : {u"P"_s, u"A"_s}) {
        prova.dovuta(1, 2025, 100, canale(u"C1"), classe);
        prova.dovuta(1, 2025, 50, canale(u"C2"), classe);
        prova.versata(1, 2025, 40, canale(u"C3"), classe);
        prova.versata(1, 2025, 45, canale(u"C2"), classe);
        QCOMPARE(prova.morosi({.classe = classe, .perVersamento = true}, u"cd_tip_versamento ImportoDaVersare"_s),
                 u"C1|6000; C2|500"_s);
    }
    // A fee and a late fee paid in one sum: what is tied counts for its due, whatever it was paid by.
    prova.dovuta(1, 2026, 100, canale(u"C1"));
    prova.dovuta(1, 2026, 15, canale(u"C3"));
    // 5 and 6 are the keys of the two dues just written, since the loop above has written four.
    // Another due added before them would shift these numbers.
    for (const auto &[quota, euro] : {std::pair(5, 100), {6, 15}}) {
        prova.versata(1, 2026, euro, {{u"cd_tip_versamento"_s, u"C2"_s}, {u"link_dovuto"_s, quota}});
    }
    QCOMPARE(prova.morosi({.perVersamento = true}, u"cd_tip_versamento ImportoDaVersare"_s), u"C1|0; C3|0"_s);
    // Without the split by channel the same rows make one sum: 150 due less 85 paid.
    QCOMPARE(prova.morosi({.classe = u"P"_s, .stato = SceltaMorosi::Sospesi}), u"1|6500"_s);
    QCOMPARE(prova.morosi({.classe = u"P"_s, .stato = SceltaMorosi::Iscritti}), QString());
}

void TestMorosi::qualiIscritti()
{
    Prova prova;
    // The keys follow the order of insertion: ZETA is 1, BETA 2, GAMMA 3 and ALFA 4. The expected
    // lists below are made of these numbers.
    prova.iscritto(u"ZETA"_s, u"A"_s, {{u"ds_ind_res"_s, u"CASA"_s}, {u"ds_ind_studio"_s, u"STUDIO"_s}});
    prova.iscritto(u"BETA"_s, u"A"_s, {{u"cd_stato_attuale"_s, u"CA"_s}, {u"fl_decesso"_s, u"s"_s}});
    prova.iscritto(u"GAMMA"_s, u"A"_s,
                   {{u"fl_iscritto_elenco"_s, true},
                    {u"cd_stato_elenco"_s, u"SO"_s},
                    {u"dt_iscrizione_elenco"_s, QDate(2020, 1, 1)}});
    prova.iscritto(u"ALFA"_s, u"A"_s, {{u"cd_stato_attuale"_s, QVariant()}, {u"cd_stato_elenco"_s, u"CA"_s}});
    prova.db.eseguiTutti(
        u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, dt_dec_canc) "
        "VALUES (2, 'AL', 'CA', 'DE', '2020-05-01', '2019-12-31');"
        "INSERT INTO dati_professionali VALUES ('Ingegnere d''azienda');"
        "INSERT INTO dati_professionali_dich (cd_matr, DatiProf) VALUES (1, 'Ingegnere d''azienda')"_s);
    // Everybody gets the same due, so what differs between the lists comes from the choice alone.
    for (int chiave = 1; chiave <= 4; ++chiave)
        prova.dovuta(chiave, 2025, 10);
    using enum SceltaMorosi::Evento;
    const QDate dal(2020, 1, 1);
    const QDate al(2020, 12, 31);
    // The first case shows the order by name: ALFA, BETA, GAMMA, ZETA. For BETA the cancellation
    // was decided on 1 May 2020, inside the period, but took effect on 31 December 2019, one day
    // before it; so the one event finds her and the other nobody. The apostrophe in the
    // professional data must reach the query intact.
    const std::pair<SceltaMorosi, QStringView> casi[]{
        {{}, u"4; 2; 3; 1"},
        {{.ordine = SceltaMorosi::PerNumero}, u"1; 2; 3; 4"},
        {{.stato = SceltaMorosi::IscrittiESospesi}, u"3; 1"},
        {{.stato = SceltaMorosi::Cancellati}, u"4; 2"},
        {{.registro = SceltaMorosi::ElencoSpeciale}, u"3"},
        {{.senzaDeceduti = true}, u"4; 3; 1"},
        {{.evento = Iscrizione, .eventoDal = dal, .eventoAl = al}, u"3"},
        {{.evento = DeliberaCancellazione, .eventoDal = dal, .eventoAl = al}, u"2"},
        {{.evento = DecorrenzaCancellazione, .eventoDal = dal, .eventoAl = al}, u""},
        {{.datiProfessionali = u"Ingegnere d'azienda"_s}, u"1"},
    };
    for (const auto &[scelta, attesi] : casi)
        QCOMPARE(prova.morosi(scelta, u"cd_matr"_s), attesi);
    const Condizione anniSommati =
        Stampe::SQLStampaMorosiRaggruppati(prova.sessione, {.stato = SceltaMorosi::Cancellati});
    QCOMPARE(righeDi(prova.db, anniSommati, u"cd_matr"_s), u"4; 2"_s);
    // Only ZETA is left by this choice, so the text is a single address; the flag changed below
    // switches it from home to office.
    QCOMPARE(prova.morosi({.stato = SceltaMorosi::Iscritti}, u"Indirizzo"_s), u"CASA"_s);
    prova.db.esegui(u"UPDATE ragioniere SET fl_recapito = '0'"_s);
    QCOMPARE(prova.morosi({.stato = SceltaMorosi::Iscritti}, u"Indirizzo"_s), u"STUDIO"_s);
}

PROVA(TestMorosi)
#include "test_defaulters.moc"
