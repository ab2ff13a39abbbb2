#include "core/setting_names.h"
#include "prints/data/print_table.h"
#include "prints/data/query_text.h"
#include "prints/data/status_at_date.h"
#include "support/member_life.h"
#include "support/test_main.h"
#include "support/test_register.h"

namespace {

const clsStatus::Situazione fine2023{u"IS"_s, {2023, 12, 31}};

QString stampa(RegistroProva &prova, const SceltaStampa &scelta, const QString &colonne = u"CognomeProf"_s)
{
    Stampe::creaQStampa(prova.sessione, scelta);
    return righeDi(prova.db, {u"SELECT * FROM qStampa ORDER BY ProgressivoStampa"_s}, colonne);
}

} // namespace

class TestTabellaStampa : public QObject
{
    Q_OBJECT

private slots:
    void ogniEdizioneInOgniOrdine();
    void chiCera();
    void inDueSezioni();
    void comeEranoAllora();
    void oscuramento();
    void oscuramentoFallito();
    void settoriEStudi();
    void specializzazione();
    void sceltiDaUnaLista();
};

void TestTabellaStampa::ogniEdizioneInOgniOrdine()
{
    for (const Edizione &edizione : Edizione::tutte()) {
        RegistroProva prova(edizione.codice);
        prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
        prova.iscritto(u"bianchi"_s, u"UGO"_s);
        for (const Logica &impostazione :
             {Impostazioni::GestioneAnzianita, Impostazioni::EscludiProfessori, Impostazioni::DatiProfAbbreviati})
            prova.impostazioni.imposta(impostazione, true);
        for (int ordine = 0; ordine <= SceltaStampa::PerAnzianita; ++ordine) {
            const bool perNome = ordine == SceltaStampa::PerCognome || ordine == SceltaStampa::PerAnzianita;
            QCOMPARE(stampa(prova, {.situazione = fine2023, .ordine = SceltaStampa::Ordine(ordine)}),
                     perNome ? u"bianchi; ROSSI"_s : u"ROSSI; bianchi"_s);
        }
        QVERIFY2(prova.db.colonne(u"qStampa"_s).filter(u":"_s).isEmpty(), "a name stands twice");
    }
}

void TestTabellaStampa::chiCera()
{
    RegistroProva prova(u"FALCORIN"_s);
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"Set"_s, u"A"_s}});
    prova.iscritto(u"BIANCHI"_s, u"UGO"_s, {{u"fl_prof_tempo_pieno"_s, true}});
    prova.db.esegui(u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, "
                    "dt_dec_canc) VALUES (1, 'AL', 'CA', 'TR', '2024-07-10', '2024-06-30')"_s);
    const clsStatus::Situazione cancellati{.stati = u"CA"_s, .cancellatiDal = {2024, 7, 1}};
    const std::pair<SceltaStampa, QStringView> casi[]{
        {{.situazione = fine2023}, u"BIANCHI; ROSSI"},
        {{.situazione = {u"IS"_s, {2024, 6, 30}}}, u"BIANCHI"},
        {{.situazione = {u"IS"_s, {2023, 12, 31}, true}}, u""},
        {{.situazione = cancellati}, u""},
        {{.situazione = cancellati, .cancellatiPerDelibera = true}, u"ROSSI"},
        {{.situazione = fine2023, .nrAlbo = 2}, u"BIANCHI; ROSSI"},
        {{.situazione = fine2023, .dallaLettera = u"c"_s, .allaLettera = u"R"_s}, u"ROSSI"},
        {{.situazione = fine2023, .sezione = u"A"_s}, u"ROSSI"},
        {{.situazione = fine2023, .sezione = QString()}, u"BIANCHI"},
    };
    for (const auto &[scelta, attesi] : casi)
        QCOMPARE(stampa(prova, scelta), attesi);
    prova.impostazioni.imposta(Impostazioni::EscludiProfessori, true);
    QCOMPARE(stampa(prova, {.situazione = fine2023}), u"ROSSI"_s);

    Stampe::SQLIscrittiInData(prova.sessione, {.stati = u"IS-SO"_s, .giorno = {2024, 7, 5}, .perDelibera = true});
    QCOMPARE(righeDi(prova.db, {u"SELECT * FROM qIscrittiInData ORDER BY 1"_s}, u"cd_matr"_s), u"1; 2"_s);
}

void TestTabellaStampa::inDueSezioni()
{
    RegistroProva prova(u"CARVENTI"_s);
    const QVariantMap medico{{u"Set"_s, u"A"_s}, {u"nr_sezione"_s, 12}};
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s, medico);
    const int anche = prova.iscritto(u"BIANCHI"_s, u"UGO"_s, medico);
    prova.db.esegui(u"UPDATE ragioniere SET SetBis = 'B', nr_sezioneBis = 5 WHERE cd_matr = ?"_s, anche);
    const QString numero = u"CognomeProf NumeroRegistro"_s;
    QCOMPARE(stampa(prova, {.situazione = fine2023, .sezione = u"A"_s}, numero), u"BIANCHI|A 12, B 5; ROSSI|A 12"_s);
    QCOMPARE(stampa(prova, {.situazione = fine2023, .sezione = u"B"_s}, numero), u"BIANCHI|B 5, A 12"_s);
    QCOMPARE(stampa(prova, {.situazione = fine2023, .sezione = QString()}), QString());
}

// Each with the number, section and date of the register and day that are printed, and in their order.
void TestTabellaStampa::comeEranoAllora()
{
    const auto scheda = [](RegistroProva &prova, const QString &cognome, const QStringList &eventi,
                           const QString &oggi) {
        const int lui = prova.iscritto(cognome, u"X"_s);
        prova.db.esegui(u"DELETE FROM status_ragioniere WHERE cd_matr = ?"_s, lui);
        for (const QString &evento : eventi)
            scriviEvento(prova.db, lui, evento);
        prova.db.esegui(u"UPDATE ragioniere SET %1 WHERE cd_matr = ?"_s.arg(oggi), lui);
        return lui;
    };
    const QString colonne = u"CognomeProf NumeroRegistro DataRegistro NumIscrizione StatoProf"_s;
    const auto al = [](QDate giorno, bool elenco = false, const QString &stati = u"IS"_s) {
        return SceltaStampa{.situazione = {stati, giorno, elenco}, .ordine = SceltaStampa::PerNumero};
    };
    RegistroProva prova;
    scheda(prova, u"PASSATO"_s,
           {u"AL IS IS 2010-02-01 - - - 7"_s, u"AL CA TE 2026-01-01 2026-01-01 - - 7"_s,
            u"EL IS TA 2026-01-01 - - - 90"_s},
           u"nr_collegio = 90, nr_elenco = 90, dt_iscrizione = '2010-02-01', dt_iscrizione_elenco = '2026-01-01', "
           "fl_iscritto_elenco = 1, cd_stato_attuale = 'CA', cd_stato_elenco = 'IS'"_s);
    scheda(prova, u"TORNATO"_s,
           {u"AL IS IS 2011-02-01 - - - 8"_s, u"AL CA RI 2026-01-31 2026-01-31 - - 8"_s,
            u"AL IS RE 2026-02-10 - - - 95"_s},
           u"nr_collegio = 95, dt_iscrizione = '2026-02-10'"_s);
    QCOMPARE(stampa(prova, al({2025, 12, 31}), colonne),
             u"PASSATO|7|2010-02-01|7|Iscritto Ravi; TORNATO|8|2011-02-01|8|Iscritto Ravi"_s);
    QCOMPARE(stampa(prova, al({2026, 3, 1}, false, u"IS-CA"_s), colonne),
             u"PASSATO|7|2010-02-01|7|Cancellato Ravi; TORNATO|95|2026-02-10|95|Iscritto Ravi"_s);
    QCOMPARE(stampa(prova, al({2026, 3, 1}, true), colonne), u"PASSATO|90|2026-01-01|90|Iscritto Elenco Speciale"_s);

    RegistroProva medici(u"CARVENTI"_s);
    const auto medico = [&](const QString &cognome, const QString &numero, const QString &altro, QDate anche) {
        const int lui = scheda(medici, cognome, {u"AL IS IS 2010-02-01 - - - 1 A "_s + numero},
                               u"dt_iscrizione = '2010-02-01', \"Set\" = 'A', nr_sezione = %1, SetBis = 'B', "
                               "nr_sezioneBis = %2"_s.arg(numero, altro));
        medici.db.esegui(u"INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, DataIscr) VALUES (?, 'B', '-', ?)"_s,
                         lui, anche);
    };
    medico(u"ALFA"_s, u"1"_s, u"50"_s, {2020, 1, 1});
    medico(u"BETA"_s, u"2"_s, u"40"_s, {2021, 1, 1});
    SceltaStampa dentisti = al({2020, 12, 31});
    dentisti.sezione = u"B"_s;
    const QString numeri = u"CognomeProf NumeroRegistro DataRegistro"_s;
    QCOMPARE(stampa(medici, dentisti, numeri), u"ALFA|B 50, A 1|2020-01-01"_s);
    dentisti.situazione.giorno = {2021, 12, 31};
    QCOMPARE(stampa(medici, dentisti, numeri), u"BETA|B 40, A 2|2021-01-01; ALFA|B 50, A 1|2020-01-01"_s);
    QCOMPARE(stampa(medici, al({2020, 12, 31}), numeri), u"ALFA|A 1, B 50|2010-02-01; BETA|A 2|2010-02-01"_s);

    // A doctor who came back as a dentist wasn't one then.
    RegistroProva dentista(u"CARVENTI"_s);
    scheda(dentista, u"TORNATO"_s,
           {u"AL IS IS 2010-02-01 - - - 1 A 3"_s, u"AL CA RI 2021-01-31 2021-01-31 - - 1 A 3"_s,
            u"AL IS RE 2022-02-10 - - - 2 B 9"_s},
           u"nr_collegio = 2, dt_iscrizione = '2022-02-10', \"Set\" = 'B', nr_sezione = 9"_s);
    dentista.db.esegui(u"INSERT INTO Settori_Rag (cd_matr, Sezione, Settore) VALUES (1, 'B', '-')"_s);
    const QString titolo = u"NumeroRegistro DescrizioneSettori"_s;
    QCOMPARE(stampa(dentista, al({2020, 12, 31}), titolo), u"A 3|"_s);
    QCOMPARE(stampa(dentista, al({2022, 12, 31}), titolo), u"B 9|Odontoiatra"_s);
}

void TestTabellaStampa::oscuramento()
{
    RegistroProva prova;
    const QVariantMap dati{{u"ds_internet"_s, u"E"_s},
                           {u"ds_legalmail"_s, u"P"_s},
                           {u"ds_ind_res"_s, u"R"_s},
                           {u"cd_fiscale"_s, u"F"_s},
                           {u"nr_tl_res2"_s, u"M"_s}};
    prova.iscritto(u"ALFA"_s, u"ANNA"_s, dati);
    prova.iscritto(u"BETA"_s, u"UGO"_s, dati);
    prova.db.eseguiTutti(u"INSERT INTO tb_privacy (ID, Profilo) VALUES (7, 'Sito'), (8, 'Altro');"
                         "INSERT INTO privacy (id, classe, cd_matr, aut_email, aut_res) VALUES (7, 'C', 1, 1, 1), "
                         "(7, 'P', 2, 1, 1), (8, 'C', 2, 1, 1)"_s);
    const QString colonne =
        u"EMailProf AutPcyEmail LegalMailProf IndResidProf AutPcyIndRes CodiceFiscale CellResProf2"_s;
    const std::pair<int, QStringView> profili[]{{-2, u"E|1|P|R|1|F|M; E|1|P|R|1|F|M"},
                                                {-1, u"-|0|-|R|1|-|-; -|0|-|R|1|-|-"},
                                                {7, u"E|1|-|R|1|-|-; -|0|-|-|0|-|-"},
                                                {1000007, u"E|1|-|R|1|-|-; -|0|-|R|0|-|-"}};
    for (const auto &[profilo, attesi] : profili)
        QCOMPARE(stampa(prova, {.situazione = fine2023, .profilo = profilo}, colonne), attesi);

    RegistroProva dorvalis(u"DORVALIS"_s);
    dorvalis.iscritto(u"ALFA"_s, u"ANNA"_s, dati);
    QCOMPARE(stampa(dorvalis, {.situazione = fine2023, .profilo = -1}, colonne), u"E|1|P|R|1|-|M"_s);
}

void TestTabellaStampa::oscuramentoFallito()
{
    RegistroProva prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.db.esegui(u"DROP TABLE privacy"_s);
    QVERIFY_THROWS_EXCEPTION(Errore, Stampe::creaQStampa(prova.sessione, {.situazione = fine2023, .profilo = 7}));
    QVERIFY(!prova.db.esisteTabella(u"qStampa"_s));
}

void TestTabellaStampa::settoriEStudi()
{
    RegistroProva prova(u"SOLVARIS"_s);
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.iscritto(u"VERDI"_s, u"UGO"_s);
    prova.db.eseguiTutti(
        u"INSERT INTO titolo_studio (cd_titolo, tipo_studio, ds_titolo) VALUES (1, 'L', 'Architettura');"
        "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo, data_titolo_studio) VALUES (1, 1, 1, "
        "'01/07/1999');"
        "INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, DataIscr, ProgressivoTS) VALUES (1, 'A', 'b', "
        "'2012-01-01', 0), "
        "(1, 'B', 'a', '2010-05-12', 1);"
        "INSERT INTO associati (cd_gruppo, ds_descrizione, nr_sezione) VALUES (4, 'UNO', 0), (5, 'DUE', 31);"
        "INSERT INTO componenti_associati (cd_gruppo, cd_classe, cd_matr) VALUES (4, 'C', 1), (5, 'C', 1), "
        "(4, 'C', 2), (5, 'P', 2);"
        "INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, nr_protocollo, "
        "nr_albo, "
        "nr_collegio) VALUES (2, 'AL', 'IS', 'TR', '2015-01-01', '77', 1, 102), (2, 'AL', 'IS', 'SO', '2023-02-01', "
        "NULL, 1, 102);"
        "INSERT INTO tb_domande_rag (nr_protocollo, cd_mot_domanda, cd_tipo_domanda, cd_mot_evento, cd_matr, "
        "cd_sg_prov_collegio) VALUES ('77', 'AL', 'IS', 'TR', 2, 'FE')"_s);
    prova.impostazioni.imposta(Impostazioni::StampaAlboStudiAssociatiSTP, 2);
    prova.impostazioni.imposta(Impostazioni::PubblicazioneDisciplina, 1);
    SceltaStampa scelta{.situazione = {u"IS-SO"_s, {2023, 12, 31}}, .disciplina = true, .studiMultipli = true};
    QCOMPARE(stampa(prova, scelta,
                    u"DescrizioneSettori assocCodiceM assocNrSezioneM ProvPrimaIscrProf SchedaDisciplinare"_s),
             u"Architetto Iunior, Pianificatore Territoriale|4 - 5Stp|4 - 31|-|-; "
             "|4|0|FE|Sospeso a tempo indeterminato dal 01/02/2023"_s);
    QCOMPARE(
        righeDi(
            prova.db, {u"SELECT * FROM qAbilitazioni"_s},
            u"cd_matr Abil1_DescrizioneSettore Abil1_Sessione Abil1_TSanno Abil2_DataIscr Abil2_TSdes Abil3_Sezione"_s),
        u"1|B - Architettura| |1999|01/01/2012|-|-"_s);

    scelta.sezioneDelSettore = u"A"_s;
    QCOMPARE(stampa(prova, scelta), u"ROSSI"_s);
    prova.db.esegui(u"UPDATE ragioniere SET \"Set\" = 'A' WHERE cd_matr = 2"_s); // his sectors are still to be entered
    QCOMPARE(stampa(prova, scelta), u"ROSSI; VERDI"_s);
    scelta.settore = u"a"_s;
    QCOMPARE(stampa(prova, scelta), QString());

    // Who has passed to section A has its title there, and until that day the former one.
    RegistroProva commercialisti(u"DORVALIS"_s);
    commercialisti.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"Set"_s, u"A"_s}});
    commercialisti.db.eseguiTutti(u"UPDATE status_ragioniere SET \"Set\" = 'B';"
                                  "INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, DataIscr) VALUES "
                                  "(1, 'A', 'a', '2023-06-01'), (1, 'B', 'a', NULL)"_s);
    const auto titolo = [&](QDate giorno) {
        return stampa(commercialisti, {.situazione = {u"IS"_s, giorno}}, u"Set DescrizioneSettori"_s);
    };
    QCOMPARE(titolo({2023, 5, 31}), u"B|Esperto Contabile"_s);
    QCOMPARE(titolo({2023, 6, 1}), u"A|Dottore Commercialista"_s);
}

// Another workstation has a choice of its own, and is writing meanwhile.
void TestTabellaStampa::specializzazione()
{
    RegistroProva prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.iscritto(u"VERDI"_s, u"UGO"_s);
    prova.db.eseguiTutti(u"INSERT INTO titolo_studio (cd_titolo, ds_titolo, ds_specializzazione) "
                         "VALUES (901, 'Perito', 'Edilizia');"
                         "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo) VALUES (1, 1, 901)"_s);
    QCOMPARE(stampa(prova, {.situazione = {u"IS"_s}}, u"CognomeProf DescrizioneSettori"_s),
             u"ROSSI|Perito Industriale, specializzazione Edilizia; VERDI|Perito Industriale"_s);
}

void TestTabellaStampa::sceltiDaUnaLista()
{
    RegistroProva prova;
    for (const QString &cognome : {u"ALFA"_s, u"BETA"_s, u"GAMMA"_s})
        prova.iscritto(cognome, u"UGO"_s);
    prova.db.esegui(u"INSERT INTO tmp_rag (UserName, cd_matr) VALUES (?1, 3), ('ALTRA', 2), (?1, 1)"_s,
                    prova.sessione.postazione);
    prova.db.esegui(
        u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome) VALUES (1, 'NERI', 'EVA'), (2, 'BLU', 'IDA')"_s);
    prova.db.esegui(u"INSERT INTO tmp_prat (username, matricola) VALUES (?, 2), ('ALTRA', 1)"_s,
                    prova.sessione.postazione);
    Database altra(prova.db.percorso());
    const Transazione scrive(altra);
    QCOMPARE(stampa(prova, {.profilo = -1}, u"ProgressivoStampa CognomeProf"_s), u"1|GAMMA; 2|ALFA"_s);
    QCOMPARE(Stampe::creaQStampaPraticanti(prova.sessione), 1);
    QCOMPARE(prova.db.valore(u"SELECT CognomePrat FROM qStampa"_s).toString(), u"BLU"_s);
}

PROVA(TestTabellaStampa)
#include "test_print_table.moc"
