#include "core/setting_names.h"
#include "prints/data/address_queries.h"
#include "prints/data/declared_queries.h"
#include "prints/data/member_row.h"
#include "prints/data/query_text.h"
#include "prints/data/study_queries.h"
#include "prints/data/trainee_row.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestRigheStampa : public QObject
{
    Q_OBJECT

private slots:
    void rigaIscritto_data();
    void rigaIscritto();
    void datiDichiarati();
    void recapiti();
    void titoli();
    void studioAssociato();
};

void TestRigheStampa::rigaIscritto_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("modifica");
    QTest::addColumn<QString>("colonne");
    QTest::addColumn<QString>("atteso");
    const auto caso = [](const char *nome, QStringView edizione, QStringView modifica, QStringView colonne,
                         QStringView atteso) {
        QTest::newRow(nome) << edizione.toString() << modifica.toString() << colonne.toString() << atteso.toString();
    };
    caso("nascita", u"COLLEGIO", u"dt_nascita = '1970-08-09', ds_luogo_nascita = 'CENTO', cd_sg_prov_nascita = 'FE'",
         u"CognomeNomeProf StatoProf DatXNascitaProf DataLuogoNascProf ProvNascitaProf",
         u"ROSSI ANNA|Iscritto Ravi|09-ago-1970|09/08/1970 CENTO|(FE)");
    caso("parti mancanti", u"COLLEGIO", u"dt_nascita = '1970-08-09', ds_prov_abil = 'BO', cd_stato_attuale = 'XX'",
         u"DataLuogoNascProf ProvNascitaProf EsameStato AnnoPrimaIscrProf StatoProf", u"-|-|BO||-");
    caso("esame", u"COLLEGIO", u"ds_prov_abil = 'BO', ds_sessione_esame = '03/11/1999'",
         u"EsameStato AnnoEsameStatoSessione", u"BO - 03/11/1999|1999");
    caso("elenco", u"COLLEGIO", u"fl_iscritto_elenco = 1, nr_elenco = 7, dt_iscrizione_elenco = '2020-01-02'",
         u"StatoProf NumIscrizione DataIscrProf", u"In Attesa Iscrizione Elenco|7|2020-01-02");
    caso("cancellato dall'elenco", u"COLLEGIO",
         u"cd_stato_attuale = NULL, cd_stato_elenco = 'CA', nr_elenco = 7, dt_iscrizione_elenco = '2020-01-02'",
         u"StatoProf NumIscrizione DataIscrProf", u"Cancellato Elenco Speciale|7|2020-01-02");
    caso("sezione A", u"FALCORIN", u"\"Set\" = 'A', nr_sezione = 123, controllo_qza01 = 'X', Nr_SezioneB = 7",
         u"NumeroIscrizioneQza01 NumeroIscrizioneQza13 NumeroIscrizioneQza03 NumSezioneBSt AlboPrimaIscrProfCal",
         u"00123 X|123|A123|B    7|-");
    caso("sezione B", u"RUSTAVEN", u"\"Set\" = 'B', nr_sezione = 45, fl_old_ordinamento = 1",
         u"NumeroIscrizioneQza01 NumeroIscrizioneQza13 NumeroIscrizioneQza03 NumSezioneBSt", u"B45|B0045| 45|-");
    caso("revisore", u"DORVALIS",
         u"nr_sezione = 9, nr_gazzetta_rev = '31', dt_decreto_rev = '1995-04-12', iscr_cassa_prev = '4'",
         u"NumIscrizione IscrRevContabile StatoCassaPrev DottCommAbilitaz",
         u"9|D.M. 12/04/1995 in G.U. n.31 del |Pens.In attività|");
    caso("cassa", u"SOLVARIS", u"iscr_cassa_prev = '4'", u"StatoCassaPrev", u"Sconosciuto");
    caso("cassa, niente", u"SOLVARIS", u"iscr_eppi = NULL", u"StatoCassaPrev", u"Non iscritto");
    caso("posizione, niente", u"LUMERADO", u"iscr_eppi = NULL", u"AlboCassa PosizioneCassa", u"1|Non Iscritto");
    caso("posizione", u"LUMERADO", u"iscr_eppi = 1", u"AlboCassa PosizioneCassa", u"1|Non Iscritto");
    caso("psicoterapia", u"ZORVANTE",
         u"fl_psicoterapia = 3, dt_annotazione = '2001-02-03', dt_annotazione_art35 = '2002-03-04'",
         u"Psicoterapia DtAnnotazione", u"Artt. 3 e 35|03/02/2001 - 04/03/2002");
    caso("due sezioni", u"CARVENTI", u"\"Set\" = 'M', nr_sezione = 5, SetBis = 'O', nr_sezioneBis = 6",
         u"Sezione NumIscrizione SezioneBis NumIscrizioneBis", u"M|5|O|6");
}

void TestRigheStampa::rigaIscritto()
{
    QFETCH(QString, edizione);
    QFETCH(QString, modifica);
    QFETCH(QString, colonne);
    RegistroProva prova(edizione);
    prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
    const int chiave = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.db.esegui(u"UPDATE ragioniere SET "_s + modifica + u" WHERE cd_matr = ?"_s, chiave);
    QTEST(righeDi(prova.db, Stampe::SQLProfessionista(prova.sessione).di(chiave), colonne), "atteso");
}

void TestRigheStampa::datiDichiarati()
{
    RegistroProva prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
    prova.db.eseguiTutti(
        u"INSERT INTO attivita_specifiche VALUES ('Perizie'), ('Collaudi');"
        "INSERT INTO dati_professionali VALUES ('Libero'), ('Docente');"
        "INSERT INTO attivita_specifiche_dichiarate (cd_matr, attspec) VALUES (1, 'Perizie'), (1, 'Collaudi');"
        "INSERT INTO dati_professionali_dich (cd_matr, DatiProf) VALUES (1, 'Libero'), (1, 'Docente');"
        "INSERT INTO occupazioni_dichiarate VALUES (1, 'Altra', 0), (1, 'Preferita', 1)"_s);
    const int scritture = prova.db.valore(u"SELECT total_changes()"_s).toInt();
    QCOMPARE(righeDi(prova.db, {Stampe::SQLProfessionista(prova.sessione).sql() + u" ORDER BY 1"_s},
                     u"AttSpecifica AttSpecTutte DatiProfessionali"_s),
             u"Collaudi|Collaudi, Perizie|Docente, Libero; -|-|-"_s);
    QCOMPARE(prova.db.valore(u"SELECT total_changes()"_s).toInt(), scritture);

    Stampe::CreaTmpOccupazioni(prova.db, u" / ");
    QCOMPARE(righeDi(prova.db, {u"SELECT * FROM tmpOccupazioni"_s}, u"cd_matr Occupazioni"_s),
             u"1|Preferita / Altra"_s);
    Stampe::CreaStatiCassa(prova.db, prova.sessione.edizione);
    QCOMPARE(prova.db.valore(u"SELECT ds_iscr_eppi FROM StatiCassa WHERE iscr_eppi = 2"_s).toString(),
             u"Non iscritto"_s);
    Stampe::CreaStatiCassa(prova.db, Edizione::trova(u"DORVALIS"_s));
    QVERIFY(!prova.db.esisteTabella(u"StatiCassa"_s));
}

void TestRigheStampa::recapiti()
{
    RegistroProva prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s,
                   {{u"ds_ind_res"_s, u"CASA 1"_s},
                    {u"ds_comune_res"_s, u"CENTO"_s},
                    {u"cd_sg_prov_res"_s, u"FE"_s},
                    {u"ds_ind_studio"_s, u"STUDIO 2"_s}});
    prova.db.eseguiTutti(
        u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, ds_ind_res, ds_dom, ds_ind_studio_prof, cd_stato_corr) "
        "VALUES (1, 'NERI', 'EVA', 'CASA', 'DOMICILIO', 'DOMINUS', 'PD');"
        "INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_indirizzo, cd_cap, ds_localita, "
        "cd_provincia, flg_invio_corr) VALUES ('P', 1, 1, 'DEL PRATICANTE', '1', 'X', 'BO', 1), "
        "('C', 1, 1, 'PRIMO', '1', 'X', 'BO', 0), ('C', 1, 2, 'POSTA', '40100', 'BOLOGNA', 'BO', 1)"_s);
    const std::tuple<QVariant, bool, QStringView, QStringView> scelte[]{
        {{}, false, u"2|CASA 1 - CENTO (FE)", u"CASA"},
        {u"0"_s, false, u"2|CASA 1 - CENTO (FE)", u"CASA"},
        {u"1"_s, true, u"0|POSTA - 40100 BOLOGNA (BO)", u"DEL PRATICANTE"},
        {u"1"_s, false, u"1|STUDIO 2", u"DOMINUS"},
        {u"3"_s, false, u"2|CASA 1 - CENTO (FE)", u"DOMICILIO"}};
    for (const auto &[flag, segnato, iscritto, praticante] : scelte) {
        prova.db.esegui(u"UPDATE altri_recapiti SET flg_invio_corr = ? AND ds_indirizzo <> 'PRIMO'"_s, segnato);
        prova.db.esegui(u"UPDATE ragioniere SET fl_recapito = ?"_s, flag);
        prova.db.esegui(u"UPDATE praticante SET fl_recapito_pr = ?"_s, flag);
        QCOMPARE(righeDi(prova.db, Stampe::SQLCorrProf().di(1), u"FlagRecapitoProf RecapitoCorrispProf"_s), iscritto);
        QCOMPARE(righeDi(prova.db, Stampe::SQLCorrispPraticante().di(1), u"IndCorrispPrat"_s), praticante);
    }
    prova.db.esegui(u"UPDATE ragioniere SET fl_recapito = '1', ds_ind_studio = NULL"_s);
    QCOMPARE(righeDi(prova.db, Stampe::SQLCorrProf().di(1), u"FlagRecapitoProf RecapitoCorrispProf"_s),
             u"2|CASA 1 - CENTO (FE)"_s);
    QCOMPARE(righeDi(prova.db, Stampe::SQLAltroRecapitoPrimo().di(1), u"IndirizzoAltriPrimo"_s), u"PRIMO"_s);
    QCOMPARE(righeDi(prova.db, Stampe::SQLPrat(prova.sessione).di(1), u"CognomeNomePrat StatoPrat"_s),
             u"NERI EVA|Sospeso"_s);
}

void TestRigheStampa::titoli()
{
    RegistroProva prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.db.eseguiTutti(u"INSERT INTO titolo_studio (cd_titolo, tipo_studio, ds_titolo) VALUES (1, 'D', 'Meccanica'), "
                         "(2, 'S', 'Acustica'), (3, 'S', 'Ottica');"
                         "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo, data_titolo_studio) VALUES "
                         "(1, 1, 1, '12/07/1990'), (1, 2, 2, '1995'), (1, 3, 3, NULL)"_s);
    const auto suo = [&](const QueryStampa &query, const QString &colonne) {
        return righeDi(prova.db, query.di(1), colonne);
    };
    QCOMPARE(suo(Stampe::SQLTitoloStudioProf(), u"TitoloStudioA DatXTitoloStudio AnnoTitoloStudio"_s),
             u"Diploma in Meccanica|12-lug-1990|1990"_s);
    QCOMPARE(suo(Stampe::SQLTitoloStudio2Prof(), u"TitoloStudio2 AnnoTitoloStudio2"_s), u"Acustica|1995"_s);
    QCOMPARE(suo(Stampe::SQLUltimoTitoloStudioProf(), u"TitoloStudioUlt"_s), u"Ottica"_s);
    QCOMPARE(suo(Stampe::SQLSpecializzProf(), u"Specializzazioni"_s), u"Acustica, Ottica"_s);
    QCOMPARE(suo(Stampe::SQLProfessionista(prova.sessione), u"TitoliStudio DateTitoliStudio"_s),
             u"Meccanica, Acustica, Ottica|12/07/1990, 1995"_s);
}

void TestRigheStampa::studioAssociato()
{
    RegistroProva prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.db.eseguiTutti(u"INSERT INTO associati (cd_gruppo, ds_descrizione, dt_cessazione) VALUES (1, 'UNO', NULL), "
                         "(2, 'DUE', '2024-01-01'), (3, 'TRE', NULL);"
                         "INSERT INTO componenti_associati (cd_gruppo, cd_classe, cd_matr, dt_cessazione) VALUES "
                         "(1, 'C', 1, NULL), (2, 'C', 1, NULL), (3, 'C', 1, '2020-01-01'), (3, 'P', 1, NULL)"_s);
    const auto studio = [&](QDate giorno) {
        return Stampe::SQLAssociatiProf(prova.sessione, giorno).riga(prova.db, 1);
    };
    QCOMPARE(studio({2023, 12, 31})->testo(u"assocDescrizione"), u"DUE"_s);
    QVERIFY(!studio({2024, 1, 1}));
    prova.impostazioni.imposta(Impostazioni::StudioAssociatoSenzaRecapiti, true);
    QVERIFY(!studio({2023, 12, 31})->contiene(u"assocIndirizzo"));
}

PROVA(TestRigheStampa)
#include "test_print_rows.moc"
