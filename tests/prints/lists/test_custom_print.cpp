#include "prints/lists/custom_print.h"
#include "prints/lists/printed_pages.h"
#include "registers/lists/selection.h"
#include "support/test_main.h"

class TestStampaPersonalizzata : public QObject
{
    Q_OBJECT

private slots:
    void prospetti();
    void ogniGruppo();
};

void TestStampaPersonalizzata::prospetti()
{
    RegistroConStampe prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.iscritto(u"VERDI"_s, u"UGO"_s);
    Selezione::scrivi(prova.sessione, {1});
    prova.db.eseguiTutti(u"INSERT INTO tmp_rag (UserName, cd_matr) VALUES ('ALTRA', 2);"
                         "INSERT INTO tb_st_ragioniere (nome_stampa) VALUES ('Vuota')"_s);
    Pilota finestra(prova.sessione, u"ragsta");
    QVERIFY(!finestra.attivo(u"ButStampa") && !finestra.attivo(u"sort01") && !finestra.attivo(u"nominativo"));
    finestra.scegli(u"cmbnome", u"Vuota");
    finestra.premi(u"ButStampa");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Non sono stati selezionati campi per la stampa elenco !"_s});

    prova.dialogo.scrivi(u""_s); // gives up
    finestra.premi(u"ButNuovo");
    QCOMPARE(finestra.testo(u"outnome"), u"Vuota"_s);
    prova.dialogo.scrivi(u"vuota"_s);
    finestra.premi(u"ButNuovo");
    finestra.spunta(u"nominativo");
    finestra.spunta(u"data_iscrizione");
    finestra.premi(u"Butconferma");
    QCOMPARE(prova.dialogo.detti().last(), u"Esiste già un prospetto di stampa con questo nome !"_s);
    finestra.scrivi(u"outnome", u"Per l'assemblea");
    finestra.premi(u"Butconferma");
    QCOMPARE(finestra.testo(u"cmbnome"), u"Per l'assemblea"_s);
    finestra.premi(u"ButStampa");
    QCOMPARE(
        mancanti(prova.anteprima(finestra), {u"Per l'assemblea", u"ROSSI ANNA 12/05/2010", u"Nominativi in elenco: 1"}),
        QString());

    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"Butcancella");
    QCOMPARE(finestra.voci(u"cmbnome"), QStringList{u"Vuota"_s});
    QVERIFY(!finestra.spuntato(u"nominativo") && !finestra.attivo(u"ButStampa"));
    finestra.premi(u"esc");
    QCOMPARE(prova.db.valore(u"SELECT group_concat(UserName) FROM tmp_rag"_s).toString(), u"ALTRA"_s);

    prova.sessione.utente.livello = u"3"_s;
    Pilota chiGuarda(prova.sessione, u"ragsta");
    chiGuarda.scegli(u"cmbnome", u"Vuota");
    QVERIFY(chiGuarda.attivo(u"ButStampa") && !chiGuarda.attivo(u"ButNuovo") && !chiGuarda.attivo(u"Butcancella"));
}

// One more group at a time, so that every layout gets its turn.
void TestStampaPersonalizzata::ogniGruppo()
{
    RegistroConStampe prova;
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s,
                   {{u"ds_luogo_nascita"_s, u"CENTO"_s},
                    {u"cd_sg_prov_nascita"_s, u"FE"_s},
                    {u"cd_stato_civ"_s, 1},
                    {u"cd_partita_iva"_s, u"0123"_s},
                    {u"nr_tl_studio"_s, u"051"_s},
                    {u"ds_ind_res"_s, u"VIA ROMA"_s},
                    {u"cd_attivita_iva2"_s, u"7112"_s},
                    {u"matr_iscr_eppi"_s, u"M1"_s},
                    {u"cd_ordine2"_s, 1},
                    {u"codice_trib"_s, 1},
                    {u"legge818"_s, u"BO1"_s},
                    {u"fl_ct"_s, true}});
    prova.db.eseguiTutti(
        u"INSERT INTO titolo_studio (cd_titolo, ds_titolo) VALUES (1, 'Edile');"
        "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo) VALUES (1, 1, 1);"
        "INSERT INTO attestati_frequenza (attfreq) VALUES ('Corso'); INSERT INTO attivita_specifiche VALUES ('Stime');"
        "INSERT INTO attestati_frequenza_dich (cd_matr, attfreq, dt_corso) VALUES (1, 'Corso', '2020-01-01');"
        "INSERT INTO attivita_specifiche_dichiarate (cd_matr, attspec) VALUES (1, 'Stime');"
        "INSERT INTO lingue_rag VALUES (1, 1, 1, 1);"
        "INSERT INTO quote_dovute (cd_tip_collegio, cd_matr, cd_ann_comp, codice_contribuente) VALUES ('C', 1, '2020', "
        "'77');"
        "INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento) "
        "VALUES (1, 'AL', 'IS', 'SO', '2020-01-02'), (1, 'AL', 'CA', 'RI', '2021-03-04')"_s);
    Selezione::scrivi(prova.sessione, {1});
    QVariantMap spunte;
    for (const auto &gruppo : StampaPersonalizzata::gruppi(prova.sessione)) {
        spunte.insert(gruppo.colonna, true);
        const QString valore = prova.db.valore(u"SELECT "_s + gruppo.valore + u" FROM ragioniere"_s).toString();
        QVERIFY2(!valore.isEmpty(), qPrintable(gruppo.colonna));
        const auto ordine = StampaPersonalizzata::Ordine(spunte.size() % 4);
        const DocumentoStampa pagine =
            StampaPersonalizzata::prepara(prova.sessione, {}, spunte, ordine).componi(prova.db);
        QStringList testi;
        for (const Segno &segno : pagine.segni(0))
            testi << segno.testo;
        QCOMPARE(mancanti(testi.join(u' '), {gruppo.etichetta, valore}), QString());
    }
    QCOMPARE(spunte.size(), prova.db.colonne(u"tb_st_ragioniere"_s).size() - 1);
}

PROVA(TestStampaPersonalizzata)
#include "test_custom_print.moc"
