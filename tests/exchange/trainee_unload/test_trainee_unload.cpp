/*
 * Exercises the unload of trainees to a file, both through the search and unload windows and by
 * calling the unload directly. A selection of trainee keys is stored first, the unload turns it
 * into one row per trainee, and the test reads the file back to compare columns and values. The
 * set and order of columns depend on the edition, so the edition code is part of most cases. Other
 * tests cover saved column choices, whose trainees are exported, and editions that refuse the
 * unload.
 */
#include "exchange/trainee_unload/trainee_unload.h"
#include "platform/sheets/sheet_reader.h"
#include "registers/lists/selection.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

using namespace Scarico::Prat;

// QtTest feeds each slot from the slot of the same name ending in _data, once per row; the others
// run once.
class TestScaricoPraticanti : public QObject
{
    Q_OBJECT

private slots:
    void dallaRicercaAlFile_data();
    void dallaRicercaAlFile();
    void valori_data();
    void valori();
    void soloIPropri();
    void prospetti();
    void rifiuti();
    void offertoDoveEsiste();
};

namespace {

// Trainee 1 has the key of a member, and is this workstation's whole selection.
struct Prova : RegistroProva
{
    using RegistroProva::RegistroProva;

    // Key 1 is used on purpose in three tables: member DOMINI, the outsider FUORI and trainee
    // ZANI. The address row has class C, so it belongs to the member. A query that joins on the
    // number and forgets the class will therefore pick up the wrong person's data. DOMINI is also
    // the trainee's professional, through cd_classe_prof and cd_matr_prof.
    void unPraticante()
    {
        iscritto(u"DOMINI"_s, u"UGO"_s, {{u"ds_internet"_s, u"ugo@studio.example"_s}, {u"cd_titolo"_s, 90}});
        db.eseguiTutti(
            u"REPLACE INTO titolo (cd_titolo, titolo) VALUES (90, 'Cav.');"
            "INSERT INTO simpatizzante (cd_matr, ds_cognome, cd_fiscale) VALUES (1, 'FUORI', 'ESTERNO');"
            "INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_stato_corr, cd_nr_collegio, cd_nr_albo, "
            "cd_classe_prof, cd_matr_prof, ds_dom, cd_cap_res, dt_nascita) "
            "VALUES (1, 'ZANI', 'EVA', 'IS', 101, 1, 'C', 1, 'VIA PO 3', '00100', '2001-03-07');"
            "INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_indirizzo, flg_invio_corr) "
            "VALUES ('C', 1, 9, 'DEL SOCIO', 1)"_s);
        Selezione::scriviPraticanti(sessione, {1});
    }
    // The apostrophe in the default name checks that the path survives any quoting on its way to
    // the file.
    QString file(const QString &nome = u"l'elenco.mdb"_s) const { return cartella.filePath(nome); }
    // Opened read-only, so that checking cannot alter the result; rowid order is the order in
    // which the rows were inserted.
    std::vector<Record> scaricate() const
    {
        return Database(file(), Database::SolaLettura).tutte(u"SELECT * FROM Praticanti ORDER BY rowid"_s);
    }

    QTemporaryDir cartella;
};

} // namespace

void TestScaricoPraticanti::dallaRicercaAlFile_data()
{
    // The row name doubles as the edition code. The first 34 columns are common to all four
    // editions and are written in the test itself; only the rest is listed here. For TESSAVORNE,
    // 34 + 34 gives 68.
    QTest::addColumn<int>("quante");
    QTest::addColumn<QString>("dalloStudio");
    QTest::newRow("TESSAVORNE")
        << 68
        << u"Presso Azienda/Ente;Cognome Prof;Nome Prof;Indirizzo Prof;Comune Prof;Prov Prof;CAP Prof;"
           "Collegio Prof;Num Iscr Prof;Cambi Studio;Titoli di Studio;TitoliStudio;DataTitoliStudio;"
           "CittaTitoliStudio;IstitutoTitoliStudio;VotoTitoliStudio;Num Iscrizione;Stato;Data Iscrizione;"
           "Data Interruzione;Data Cancellazione;Data Inizio Pratica;Data Fine Pratica;Note;Numero Libretto;"
           "Data Consegna Libretto;Data Restituzione Libretto;Data Certificato Fine Pratica;"
           "Numero Protocollo;Data Consegna Certificato Fine Pratica;Status;Controllo Svolgimento Pratica;"
           "Tesserino;Password"_s;
    // Here 34 + 38 gives 72: this edition adds the professional's tax code and the two columns on
    // completed training and passed exam.
    QTest::newRow("MERIDANT")
        << 72
        << u"Cognome Prof;Nome Prof;CodFiscale Prof;Indirizzo Prof;Comune Prof;Prov Prof;CAP Prof;Email Prof;"
           "Prof Esterno;Ordine Prof;Data Iscr Prof;Num Iscr Prof;Part-Time;Cambi Studio;Titoli di Studio;"
           "TitoliStudio;DataTitoliStudio;CittaTitoliStudio;IstitutoTitoliStudio;VotoTitoliStudio;"
           "Num Iscrizione;Stato;TirocinioTerminato;EsameSuperato;Data Iscrizione;Data Interruzione;"
           "Data Cancellazione;Data Inizio Pratica;Data Fine Pratica;Note;Numero Libretto;"
           "Data Consegna Libretto;Data Certificato Fine Pratica;Data Consegna Certificato Fine Pratica;"
           "Status;Controllo Svolgimento Pratica;Tesserino;Password"_s;
    // The section columns appear only in this edition, and the two dates of the passage between
    // sections close the list, after Password.
    QTest::newRow("DORVALIS")
        << 75
        << u"Cognome Prof;Nome Prof;Indirizzo Prof;Comune Prof;Prov Prof;CAP Prof;Email Prof;Prof Esterno;"
           "Ordine Prof;Data Iscr Prof;Num Iscr Prof;Sezione Prof;Part-Time;Cambi Studio;Titoli di Studio;"
           "TitoliStudio;DataTitoliStudio;CittaTitoliStudio;IstitutoTitoliStudio;VotoTitoliStudio;"
           "Num Iscrizione;Sezione;Num Ravi;Stato;Data Iscrizione;Data Delibera Iscrizione;"
           "Data Interruzione;Data Cancellazione;Data Inizio Pratica;Data Fine Pratica;Note;"
           "Data Consegna Libretto;Data Certificato Fine Pratica;Iscritto sez A ante laurea;"
           "Iscritto sez B ante laurea;Status;Controllo Svolgimento Pratica;Tesserino;Password;"
           "Data PassaggioBADelibera;Data PassaggioBADecorrenza"_s;
    // The longest list, 34 + 50 = 84: pension fund data, Dati Informativi and, after Password, the
    // exam columns.
    QTest::newRow("LUMERADO")
        << 84
        << u"Presso Azienda/Ente;Codice Titolo Prof;Titolo Prof;Cognome Prof;Nome Prof;Indirizzo Prof;"
           "Comune Prof;Prov Prof;CAP Prof;Email Prof;PEC Prof;Collegio Prof;Num Iscr Prof;Data Iscr Prof;"
           "Prof Esterno;Cambi Studio;Titoli di Studio;TitoliStudio;DataTitoliStudio;CittaTitoliStudio;"
           "IstitutoTitoliStudio;VotoTitoliStudio;Num Iscrizione;Stato;Data Iscrizione;Data Interruzione;"
           "Data Cancellazione;Data Inizio Pratica;Data Fine Pratica;Matricola Cassa Prev;Stato Cassa Prev;"
           "Data Iscrizione Cassa Prev;Note;Numero Libretto;Data Consegna Libretto;"
           "Data Restituzione Libretto;Data Certificato Fine Pratica;Numero Protocollo;"
           "Data Consegna Certificato Fine Pratica;Dati Informativi;Status;Controllo Svolgimento Pratica;"
           "Tesserino;Password;EsameSuperato;Sessione;Luogo;Istituto;DataEsame;VotoEsame"_s;
}

void TestScaricoPraticanti::dallaRicercaAlFile()
{
    QFETCH(int, quante);
    QFETCH(QString, dalloStudio);
    Prova prova(QString::fromLatin1(QTest::currentDataTag()));
    prova.popola();
    Pilota ricerca(prova.sessione, u"RicPrat");
    ricerca.premi(u"C3DRicerca");
    // The steps must be registered before cmdUnloadData is pressed, because the unload window
    // opens during that press and is operated from inside it.
    ricerca.quandoSiApre(u"frmUnloadDataPrat", [&](Pilota &scarico) {
        scarico.premi(u"cmdSelezionaTutto1");
        scarico.premi(u"optFile0");
        scarico.scrivi(u"txtNomeFile", prova.file());
        scarico.premi(u"cmdAvvio");
    });
    ricerca.premi(u"cmdUnloadData");
    // value(0) gives an empty string when nothing was said, so a silent failure ends in a failed
    // check and not in an out-of-range access.
    QVERIFY(prova.dialogo.detti().value(0).startsWith(u"Scarico dati completato !"));
    const auto righe = prova.scaricate();
    QCOMPARE(int(righe.size()), ricerca.righe(u"GrdPrat"));
    const QStringList colonne = righe.at(0).colonne().nomi();
    QCOMPARE(colonne.size(), quante);
    QCOMPARE(colonne.join(u';'),
             u"Cognome;Nome;Data Nascita;Luogo Nascita;Prov Nascita;Stato Nascita;Sesso;Stato Civile;"
             "Presso Recapito;Indirizzo Recapito;Comune Recapito;Prov Recapito;CAP Recapito;Presso;Indirizzo1;"
             "Località1;Prov1;CAP1;Telefono1;Fax1;Indirizzo Domicilio;Comune Domicilio;Prov Domicilio;"
             "CAP Domicilio;Telefono Domicilio;Indirizzo;Comune;Prov;CAP;Telefono;Telefono2;EMail;PEC;"
             "Codice Fiscale;"_s
                 + dalloStudio);
}

void TestScaricoPraticanti::valori_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("prima");
    QTest::addColumn<QStringList>("attesi"); // "column=value", or the column alone for Null
    // Packs a case into one line: the expected entries are separated by a bar, so no expected
    // value may contain one.
    const auto caso = [](const char *nome, QStringView edizione, QStringView prima, QStringView attesi) {
        QTest::newRow(nome) << edizione.toString() << prima.toString() << attesi.toString().split(u'|');
    };
    // The address and the card here are class C, the member's, so Indirizzo1 and Tesserino stay
    // Null and the mailing address falls back to the trainee's domicile. Matricola Cassa Prev
    // holds one blank, which is not Null.
    caso("niente del socio", u"TESSAVORNE",
         u"INSERT INTO tb_tesserini (numero, cd_classe, cd_matr, dt_tesserino) VALUES (1, 'C', 1, '2020-01-01')",
         u"Indirizzo Recapito=VIA PO 3|Indirizzo1|Tesserino|Status|CAP=00100|Data Nascita=2001-03-07|Matricola Cassa "
         u"Prev= ");
    // Code 3 with no address of class P to use: the mailing address is still the domicile.
    caso("posta al domicilio", u"TESSAVORNE", u"UPDATE praticante SET fl_recapito_pr = '3'",
         u"Indirizzo Recapito=VIA PO 3|Presso Recapito");
    // With the same code 3, a class P address flagged for mail takes over, and it fills Indirizzo1
    // as well.
    caso("posta altrove", u"TESSAVORNE",
         u"UPDATE praticante SET fl_recapito_pr = '3'; INSERT INTO altri_recapiti (cd_classe, cd_matr, "
         "progressivo_recapito, ds_presso, ds_indirizzo, flg_invio_corr) VALUES ('P', 1, 1, 'ZIA', 'VIA ALTA', 1)",
         u"Indirizzo Recapito=VIA ALTA|Presso Recapito=ZIA|Indirizzo1=VIA ALTA");
    // Lines follow the date, not Progressivo: number 2 of 2024 comes before number 1 of 2025. A
    // Null note leaves no trailing blanks.
    caso("controllo senza nota", u"TESSAVORNE",
         u"INSERT INTO controlli_prat (cd_matr, Progressivo, data_controllo, note) "
         "VALUES (1, 2, '2024-02-01', 'bene'), (1, 1, '2025-03-05', NULL)",
         u"Controllo Svolgimento Pratica=01/02/2024  bene\r\n05/03/2025");
    // The first change has every part; the second shows that missing parts take their dashes and
    // brackets with them, for a Null as for an empty province.
    caso("cambi di studio", u"TESSAVORNE",
         u"INSERT INTO status_prof_praticante (cd_matr, progressivo, data_cambio, cognome, nome, indirizzo, cap, "
         u"comune, "
         "provincia) VALUES (1, 1, '2024-02-01', 'NERI', 'IDA', 'VIA PO', '40100', 'BOLOGNA', 'BO'), "
         "(1, 2, '2025-02-01', NULL, 'ACME', NULL, NULL, 'IMOLA', '')",
         u"Cambi Studio=01/02/2024  NERI IDA - VIA PO - 40100 BOLOGNA (BO)\r\n01/02/2025  ACME - IMOLA");
    // Card 4 is cancelled, so card 5 is the one described. Password stays Null although both cards
    // hold a value.
    caso("tesserini", u"TESSAVORNE",
         u"INSERT INTO tb_tesserini (numero, cd_classe, cd_matr, dt_tesserino, fl_annullato, Password) "
         "VALUES (4, 'P', 1, '2020-01-02', 1, 'x'), (5, 'P', 1, '2021-01-02', 0, 'y')",
         u"Tesserino=Tesserino nr. 5 del 02/01/2021|Password");
    // The type chooses the wording, D for Diploma and L for Laurea. Missing parts are skipped, so
    // PISA stands alone among the cities. The bare year 2019 appears in the long text, while
    // DataTitoliStudio is Null.
    caso("titoli", u"TESSAVORNE",
         u"INSERT INTO titolo_studio (cd_titolo, tipo_studio, ds_titolo) VALUES (901, 'D', 'PERITO'), (902, 'L', "
         u"'FISICA');"
         "INSERT INTO titolo_studio_prat (cd_matr, progressivo, cd_titolo, data_titolo_studio, ds_citta) "
         "VALUES (1, 1, 901, '2019', NULL), (1, 2, 902, NULL, 'PISA')",
         u"Titoli di Studio=Diploma di: PERITO in data 2019; Laurea in: FISICA Città: PISA|TitoliStudio=PERITO, FISICA|"
         "CittaTitoliStudio=PISA|DataTitoliStudio");
    // The single event date goes to the column that matches the state: IN fills Data Interruzione
    // and leaves Data Cancellazione Null. The enrolment date does not stand in for Data Inizio
    // Pratica.
    caso("interrotta", u"TESSAVORNE",
         u"UPDATE praticante SET cd_stato_corr = 'IN', dt_iscrizione = '2024-05-01'; REPLACE INTO stato_attuale_prat "
         u"(cd_matr, cd_tip_evento, "
         u"dt_evento) "
         "VALUES (1, 'IN', '2025-06-30')",
         u"Stato=Data: 30/06/2025; Pratica interrotta|Data Interruzione=2025-06-30|Data Cancellazione|"
         "Data Inizio Pratica");
    // Without an event date the text starts directly with the state, and the reason RI is spelled
    // out at its end.
    caso("iscritto senza data", u"TESSAVORNE",
         u"REPLACE INTO stato_attuale_prat (cd_matr, cd_tip_evento, cd_mot_evento) VALUES (1, 'IS', 'RI')",
         u"Stato=Iscritto al 'Registro Praticanti - Ripresa pratica");
    // Class C takes the professional from the members, hence DOMINI's email. In this edition Num
    // Iscrizione comes from nr_sezione, 44, and not from cd_nr_albo, 1.
    caso("dominus iscritto", u"MERIDANT", u"UPDATE praticante SET nr_sezione = 44",
         u"Email Prof=ugo@studio.example|CodFiscale Prof|Prof Esterno=No|Num Iscrizione=44");
    // The history holds FP followed by CA: training once completed still counts after a later
    // cancellation.
    caso("pratica compiuta", u"MERIDANT",
         u"UPDATE praticante SET cd_stato_corr = 'CA'; INSERT INTO status_praticante (cd_matr, cd_prg, cd_evento, "
         "cd_tip_evento) VALUES (1, 1, 'PR', 'FP'), (1, 2, 'PR', 'CA')",
         u"TirocinioTerminato=Sì");
    // Class S takes number 1 from the outsiders instead, so the tax code is that of FUORI and
    // DOMINI's email must not appear.
    caso("dominus esterno", u"MERIDANT", u"UPDATE praticante SET cd_nr_collegio = 0, cd_classe_prof = 'S'",
         u"Email Prof|CodFiscale Prof=ESTERNO|Prof Esterno=Sì");
    // As with the checks, the history follows the dates and not cd_prg. The BA event supplies both
    // passage columns tested: dt_evento gives 2021-03-05, dt_finale gives 2021-04-01.
    caso("passaggio di sezione", u"DORVALIS",
         u"REPLACE INTO motivo_evento VALUES ('PR', 'IS', 'IS', 'Prima'), ('PR', 'IS', 'BA', 'Passaggio');"
         "INSERT INTO status_praticante (cd_matr, cd_prg, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, "
         "dt_finale) "
         "VALUES (1, 2, 'PR', 'IS', 'IS', '2020-02-01', NULL), (1, 1, 'PR', 'IS', 'BA', '2021-03-05', '2021-04-01')",
         u"Data Delibera Iscrizione=2021-03-05|Data PassaggioBADecorrenza=2021-04-01|"
         "Status=01/02/2020   Prima; 05/03/2021   Passaggio");
    // In type DI, item 0 is the heading and the others are its choices, so items 1 and 2 become
    // two "Auto: ..." entries. Type XX is left out. The professional's number, 101, is read from
    // cd_nr_collegio on the trainee.
    caso("cassa e dati informativi", u"LUMERADO",
         u"UPDATE praticante SET iscr_cassa = 1; REPLACE INTO tb_altri_dati_prat VALUES ('DI', 7, 0, 'Auto'), "
         "('DI', 7, 1, 'sua'), ('DI', 7, 2, 'altrui'), ('XX', 7, 0, 'No'), ('XX', 7, 1, 'no');"
         "INSERT INTO altri_dati_prat VALUES (1, 'DI', 7, 1, NULL), (1, 'DI', 7, 2, NULL), (1, 'XX', 7, 1, NULL)",
         u"Stato Cassa Prev=Iscritto Praticante Volontario (IP)|Dati Informativi=Auto: sua; Auto: altrui|"
         "Titolo Prof=Cav.|Num Iscr Prof=101");
}

void TestScaricoPraticanti::valori()
{
    QFETCH(QString, edizione);
    QFETCH(QString, prima);
    QFETCH(QStringList, attesi);
    Prova prova(edizione);
    prova.unPraticante();
    prova.db.eseguiTutti(prima);
    Caselle tutte;
    for (const Offerta &offerta : offerte())
        tutte.insert(offerta.casella);
    QVERIFY(scaricaPraticanti(prova.sessione, tutte, {prova.file()}));
    const Record riga = prova.scaricate().at(0);
    for (const QString &atteso : attesi) {
        const QString colonna = atteso.section(u'=', 0, 0);
        // Rebuilds the notation of the expected entry: the column alone for Null, otherwise
        // column=value. An empty text would give "column=", so it cannot pass for Null.
        QCOMPARE(riga.nullo(QStringView(colonna)) ? colonna : colonna + u'=' + riga.testo(QStringView(colonna)),
                 atteso);
    }
}

void TestScaricoPraticanti::soloIPropri()
{
    Prova prova;
    prova.unPraticante();
    prova.db.eseguiTutti(u"INSERT INTO praticante (cd_matr, ds_cognome) VALUES (2, 'ALTRUI'), (3, 'BINI');"
                         "INSERT INTO tmp_prat (username, matricola) VALUES ('ALTRA', 2)"_s);
    // The repeated 1 counts once and 77 matches no trainee: 3 distinct keys, 2 rows found, hence
    // "2 su 3". Trainee 2 is in another user's selection and must not be exported.
    Selezione::scriviPraticanti(prova.sessione, {1, 3, 1, 77});
    Database altra(prova.db.percorso());
    const Transazione scrive(altra); // the unload needs no write lock
    const auto avvisi = scaricaPraticanti(prova.sessione, {CognomeNome, Residenza, DataLuogoNascita},
                                          {prova.file(u"p.xls"_s), Scarico::TipoFile::Excel});
    QVERIFY(avvisi.value().value(0).startsWith(u"Nominativi scaricati: 2 su 3"));
    const Foglio foglio = Foglio::leggi(prova.file(u"p.xls"_s));
    QCOMPARE(foglio.righe.size(), 2u);
    // BINI comes before ZANI although key 1 was selected first, so the rows are sorted by name.
    // The leading zeros of the CAP survive as text, and the birth date is a real date cell.
    QCOMPARE(foglio.testo(0, 0), u"BINI"_s);
    QCOMPARE(foglio.testo(1, foglio.colonna(u"CAP")), u"00100"_s);
    QCOMPARE(foglio.righe[1][foglio.colonna(u"Data Nascita")], QVariant(QDate(2001, 3, 7)));
}

void TestScaricoPraticanti::prospetti()
{
    Prova prova;
    prova.unPraticante();
    prova.db.esegui(u"INSERT INTO ScaricoDati (NomeProspetto, Parametri) VALUES ('Cassa', ?)"_s,
                    u"DatiCassaPrevidenza\r\n"_s);
    Pilota finestra(prova.sessione, u"frmUnloadDataPrat");
    finestra.spunta(u"chkSelezione10");
    // Two names are queued because the first is refused: CASSA clashes with the existing Cassa
    // regardless of case, and the window asks again.
    prova.dialogo.scrivi(u"CASSA"_s);
    prova.dialogo.scrivi(u"Dell'ufficio"_s);
    finestra.premi(u"cmdSalva");
    QCOMPARE(prova.dialogo.detti().filter(u"Nome già utilizzato"_s).size(), 1);
    QVERIFY(finestra.spuntato(u"chkSelezione10") && !finestra.spuntato(u"chkSelezione6"));
    finestra.spunta(u"chkSelezione2");
    // Saving again under the name just used replaces that choice without a second complaint. If a
    // row had been added instead, group_concat would show a comma between the two texts.
    prova.dialogo.scrivi(u"Dell'ufficio"_s);
    finestra.premi(u"cmdSalva");
    QCOMPARE(prova.db.valore(u"SELECT group_concat(Parametri) FROM ScaricoDati WHERE cd_classe = 'P'"_s).toString(),
             u"Sesso\r\nTelDomicilio\r\n"_s);

    finestra.scegli(u"cmbNomeProspetto", u"Cassa");
    // The box cannot be changed by hand here, yet the stored choice is still honoured: the unload
    // gives exactly the three pension fund columns.
    QVERIFY(!finestra.attivo(u"chkSelezione25"));
    finestra.premi(u"optFile0");
    finestra.scrivi(u"txtNomeFile", prova.file());
    finestra.premi(u"cmdAvvio");
    QCOMPARE(prova.scaricate().at(0).colonne().nomi().join(u';'),
             u"Matricola Cassa Prev;Stato Cassa Prev;Data Iscrizione Cassa Prev"_s);

    // Deleting the loaded choice also resets the form: the boxes are cleared, and with no choice
    // loaded there is nothing more to delete.
    finestra.premi(u"cmdDelete");
    QCOMPARE(finestra.voci(u"cmbNomeProspetto"), QStringList({QString(), u"Dell'ufficio"_s}));
    QVERIFY(!finestra.spuntato(u"chkSelezione25") && !finestra.attivo(u"cmdDelete"));
}

void TestScaricoPraticanti::rifiuti()
{
    Prova prova(u"FALCORIN"_s);
    Pilota finestra(prova.sessione, u"frmUnloadDataPrat");
    // Discards whatever was said while the window opened, so that the exact comparison below sees
    // only the refusal caused by cmdAvvio.
    prova.dialogo.detti();
    finestra.spunta(u"chkSelezione0");
    finestra.premi(u"optFile0");
    finestra.scrivi(u"txtNomeFile", prova.file());
    finestra.premi(u"cmdAvvio");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Categoria professionale non prevista!"_s});
    // The refusal must come before the file is created, so no empty file is left behind.
    QVERIFY(!QFile::exists(prova.file()));
}

void TestScaricoPraticanti::offertoDoveEsiste()
{
    for (const Edizione &edizione : Edizione::tutte()) {
        Prova prova(edizione.codice);
        prova.unPraticante();
        Pilota ricerca(prova.sessione, u"RicPrat");
        ricerca.premi(u"C3DRicerca");
        const bool offerto = ricerca.visibile(u"cmdUnloadData");
        const Pilota scarico(prova.sessione, u"frmUnloadDataPrat");
        // Both sides must agree for every edition: where the search shows the button, opening the
        // unload window directly raises no message, and where it hides it, the window objects. The
        // edition code is printed on failure, since the loop is a single test.
        QVERIFY2(offerto == prova.dialogo.detti().isEmpty(), qPrintable(edizione.codice));
    }
}

// The .moc include that follows is needed because the Q_OBJECT class is declared in a .cpp file.
PROVA(TestScaricoPraticanti)
#include "test_trainee_unload.moc"
