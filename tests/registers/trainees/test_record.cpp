#include "platform/database/locks.h"
#include "platform/values/files.h"
#include "registers/trainees/record/record.h"
#include "registers/trainees/supervisor/supervisor.h"
#include "support/driver.h"
#include "support/sample_pdf.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "trainee_fixture.h"

class TestSchedaPraticante : public QObject
{
    Q_OBJECT

private slots:
    void nuovoInizio();
    void chiGuardaNonScrive();
    void iscrittoDueVolte();
    void nuovoProfessionista();
    void loStudioRestaIntero();
    void esternoEDitta();
    void rifiutiInOrdine();
    void sessoSenzaLasciareLaCasella();
    void controlloDelCodice();
    void salvaTuttoONiente();
    void situazioni();
    void unaPostazioneAllaVolta();
    void recapiti();
    void permanenze();
    void ilPrimoStudioNelloStorico();
    void datiInformativi();
    void calcolatrice();
};

namespace {

const QString eseguita = u"Operazione correttamente eseguita"_s;
const QString traccia = u"E' stato cambiato un campo relativo allo studio del professionista. Si desidera lasciar "
                        "traccia di questa variazione?"_s;
const Passaggio rossi{.operazione = u"I"_s, .classe = u"P"_s, .cdMatr = 1};

struct Registro : RegistroPraticanti
{
    explicit Registro(const QString &edizione = u"TESSAVORNE"_s) : RegistroPraticanti(edizione)
    {
        praticante(1, u"ROSSI"_s,
                   {{u"cd_sesso"_s, u"M"_s},
                    {u"dt_nascita"_s, giorno("01/01/1980")},
                    {u"ds_luogo_nascita"_s, u"ROMA"_s},
                    {u"cd_prov_nascita"_s, u"RM"_s},
                    {u"cd_sta_nascita"_s, u"ITA"_s},
                    {u"cd_fiscale"_s, u"RSSMRA80A01H501U"_s},
                    {u"dt_fine_pratica"_s, giorno("16/07/2021")},
                    {u"cd_stato_civ"_s, 99},
                    {u"studio_prof"_s, true}});
    }
    QString valore(const QString &sql) { return testi(sql).join(u'|'); }
};

} // namespace

void TestSchedaPraticante::nuovoInizio()
{
    Registro prova;
    const QVariantList prima = prova.riga(1).valori();
    Pilota ricerca(prova.sessione, u"RicPrat", {.operazione = u"I"_s});
    ricerca.premi(u"C3DRicerca");
    ricerca.quandoSiApre(u"frm12", [&](Pilota &scheda) {
        scheda.premi(u"modifica");
        scheda.premi(u"conferma");
        QCOMPARE(prova.riga(1).valori(), prima);

        scheda.premi(u"modifica");
        QVERIFY(!scheda.attivo(u"mskFinePratica") && !scheda.visibile(u"cmdrecapiti"));
        scheda.scrivi(u"mskInizPratica", u"10/02/2024");
        scheda.scrivi(u"dtiscr", u"01/02/2024");
        scheda.scrivi(u"nome", u"mauro");
        scheda.premi(u"conferma");
        QCOMPARE(scheda.testo(u"mskFinePratica"), u"11/08/2025"_s);
    });
    ricerca.apriRiga(u"GrdPrat", 0);
    QCOMPARE(prova.dialogo.detti(), QStringList({eseguita, eseguita}));
    QCOMPARE(prova.dialogo.avvisi().size(), 1);
    QVERIFY(prova.dialogo.avvisi().front().endsWith(u"sostituito [16/07/2021] con [11/08/2025]"));
    QCOMPARE(ricerca.cella(u"GrdPrat", 0, u"nominativo"), u"ROSSI MAURO"_s);
    QCOMPARE(prova.valore(u"SELECT dt_scadenza_relazione || fl_web || cd_stato_civ FROM praticante"_s),
             u"2024-06-30199"_s);
    // The deliberation keeps its own day.
    QCOMPARE(prova.valore(u"SELECT dt_evento || ' ' || dt_finale FROM status_praticante"_s),
             u"2020-01-10 2024-02-01"_s);
    QCOMPARE(prova.valore(u"SELECT dt_evento FROM stato_attuale_prat"_s), u"2024-02-01"_s);
}

// His end as it would be counted today is in sight, and stored with the next save.
void TestSchedaPraticante::chiGuardaNonScrive()
{
    Registro prova;
    prova.db.esegui(u"UPDATE praticante SET dt_fine_pratica = '2021-01-01'"_s);
    const QVariantList prima = prova.riga(1).valori();
    Pilota scheda(prova.sessione, u"frm12", rossi);
    QCOMPARE(scheda.testo(u"mskFinePratica"), u"16/07/2021"_s);
    QCOMPARE(prova.riga(1).valori(), prima);
    scheda.premi(u"modifica");
    scheda.scrivi(u"note", u"Visto");
    scheda.premi(u"conferma");
    QCOMPARE(prova.riga(1).data(u"dt_fine_pratica"), giorno("16/07/2021"));
}

void TestSchedaPraticante::iscrittoDueVolte()
{
    Registro prova;
    prova.evento(1, {u"CA"_s, u"00"_s, giorno("01/02/2021"), giorno("01/02/2021")});
    prova.evento(1, {u"IS"_s, u"IS"_s, giorno("01/03/2022"), giorno("01/03/2022")});
    prova.db.eseguiTutti(u"UPDATE praticante SET dt_iscrizione = '2022-03-01';"
                         "UPDATE stato_attuale_prat SET dt_evento = '2022-03-01'"_s);
    Record scheda = prova.riga(1);
    Praticanti::salvaScheda(prova.sessione, scheda, {{u"dt_iscrizione"_s, giorno("15/03/2022")}});
    QCOMPARE(prova.valore(u"SELECT dt_evento || ' ' || dt_finale FROM status_praticante ORDER BY cd_prg"_s),
             u"2020-01-10 2020-01-15|2021-02-01 2021-02-01|2022-03-15 2022-03-15"_s);
    QCOMPARE(prova.valore(u"SELECT dt_evento FROM stato_attuale_prat"_s), u"2022-03-15"_s);
}

void TestSchedaPraticante::nuovoProfessionista()
{
    Registro prova;
    const int neri = prova.iscritto(u"NERI"_s, u"ADA"_s, {{u"ds_ind_studio"_s, u"VIA PO 1"_s}, {u"cd_titolo"_s, 2}});
    for (const int chiave : {2, 3, 4})
        prova.praticante(chiave, u"ALTRO"_s, {{u"cd_classe_prof"_s, u"C"_s}, {u"cd_matr_prof"_s, neri}});
    Controfigura iscritti(u"frm00", Passaggio{.classe = u"C"_s, .cdMatr = neri, .numero = 101, .confermato = true});
    Pilota scheda(prova.sessione, u"frm12", rossi);
    scheda.premi(u"modifica");
    scheda.premi(u"cerca");
    prova.dialogo.rispondi(Risposta::No);
    scheda.premi(u"conferma");
    QVERIFY(prova.riga(1).nullo(u"cd_nr_collegio"));

    prova.dialogo.rispondi(Risposta::Si);
    prova.dialogo.rispondi(Risposta::Si);
    scheda.quandoSiApre(u"FrmCambioStudio", [](Pilota &cambio) {
        cambio.scrivi(u"DataCambioStudio", u"01/06/2020");
        cambio.premi(u"conferma");
    });
    scheda.premi(u"conferma");
    const QString tre = u"Il professionista ha già iscritti tre praticanti attualmente iscritti. Confermi? "_s;
    QCOMPARE(prova.dialogo.detti(), QStringList({tre, tre, traccia, eseguita}));
    scheda.quandoSiApre(u"FrmGestCambi", [](Pilota &cambi) {
        QCOMPARE(cambi.colonna(u"Grid1", u"cognome"), QStringList{u"NERI ADA"_s});
        QCOMPARE(cambi.cella(u"Grid1", 0, u"cd_matr_esterno"), u"no"_s);
    });
    scheda.premi(u"GestCambi");
    QCOMPARE(Praticanti::StoricoProfessionistiPraticante(prova.sessione, 4, 1),
             u"- dal 01/06/2020  presso Dott.ssa NERI ADA -  Ordine di "_s + prova.sessione.collegio.citta);
    prova.db.esegui(u"UPDATE praticante SET fl_compiuto_tirocinio = 1 WHERE cd_matr = 2"_s);
    QCOMPARE(Praticanti::ContaPraticantiProfessionista(prova.db, neri, 3), 2);
    prova.db.esegui(u"UPDATE praticante SET cd_matr_prof = 99 WHERE cd_matr > 1"_s);

    prova.db.esegui(u"INSERT INTO tmp_prat (username, matricola, nominativo) VALUES ('ALTRA', 2, 1)"_s);
    Pilota suoi(prova.sessione, u"frm13", {.classe = u"C"_s, .cdMatr = neri});
    suoi.quandoSiApre(u"pratsta", [&](Pilota &stampa) {
        QVERIFY(!stampa.attivo(u"cmdStampa"));
        prova.dialogo.scrivi(u"D'ufficio"_s);
        stampa.premi(u"cmdNuovo");
        stampa.spunta(u"chkCampo0");
        stampa.spunta(u"chkCampo5");
        stampa.premi(u"cmdConferma");
        prova.dialogo.scrivi(u"d'ufficio"_s);
        stampa.premi(u"cmdNuovo");
        stampa.spunta(u"chkAnteprima", false);
        stampa.premi(u"cmdStampa");
        stampa.premi(u"cmdEsci");
    });
    suoi.premi(u"ButStampa");
    QCOMPARE(prova.dialogo.detti(), QStringList(2, u"Indicare il nome con cui si vuole memorizzare la stampa "_s)
                                        << u"Il prospetto d'ufficio esiste già!"_s);
    const QString pagina = testoDelPdf(leggiFile(prova.dialogo.stampati().at(0).pdf));
    QVERIFY2(pagina.contains(u"ROSSI MARIO") && pagina.contains(u"Pagina 1 di 1")
                 && pagina.contains(u"NERI ADA - VIA PO 1"),
             qPrintable(pagina));
    QVERIFY2(!pagina.contains(u"RSSMRA") && !pagina.contains(u"ROMA") && !pagina.contains(u"ALTRO"),
             qPrintable(pagina));
    QCOMPARE(prova.valore(u"SELECT username FROM tmp_prat"_s), u"ALTRA"_s);
}

// The widest address of a member fits, and a new telephone leaves alone what another workstation writes meanwhile.
void TestSchedaPraticante::loStudioRestaIntero()
{
    Registro prova;
    const QVariantMap studio{{u"ds_ind_studio"_s, QString(60, u'V')}, {u"nr_tl_studio"_s, QString(20, u'5')}};
    const int neri = prova.iscritto(u"NERI"_s, u"ADA"_s, studio);
    const Controfigura iscritti(u"frm00", Passaggio{.classe = u"C"_s, .cdMatr = neri, .confermato = true});
    Pilota scheda(prova.sessione, u"frm12", rossi);
    const auto copiato = [&](const QString &colonna) { return prova.riga(1).testo(colonna); };
    scheda.premi(u"modifica");
    scheda.premi(u"cerca");
    prova.dialogo.rispondi(Risposta::No);
    scheda.premi(u"conferma");
    QCOMPARE(copiato(u"ds_ind_studio_prof"_s), studio[u"ds_ind_studio"_s].toString());
    QCOMPARE(copiato(u"ds_tel_prof"_s), studio[u"nr_tl_studio"_s].toString());

    scheda.premi(u"modifica");
    scheda.scrivi(u"telprof", u"051 1");
    prova.db.esegui(u"UPDATE praticante SET ds_ind_studio_prof = 'VIA NUOVA 1'"_s);
    scheda.premi(u"conferma");
    QCOMPARE(copiato(u"ds_ind_studio_prof"_s) + copiato(u"ds_tel_prof"_s), u"VIA NUOVA 1051 1"_s);
}

void TestSchedaPraticante::esternoEDitta()
{
    Registro prova;
    prova.db.eseguiTutti(u"INSERT INTO simpatizzante (cd_matr, ds_cognome, ds_nome, ds_albo, prov_iscrizione, "
                         "nr_iscrizione) VALUES (5, 'VERDI', 'UGO', 'Ingegneri', 'MO', 77);"
                         "UPDATE praticante SET cd_nr_collegio = 101, cd_nr_albo = 1, nr_sezione_prof = 9"_s);
    const QString luogo =
        u"SELECT printf('%d %d %d %d %d %s,%s,%s', studio_prof, cd_nr_collegio, cd_matr_esterno, "
        "nr_esterno, nr_sezione_prof, ds_cognome_prof, ds_nome_prof, ds_ordine_prof) FROM praticante"_s;
    prova.iscritto(u"NERI"_s, u"ADA"_s, {{u"cd_matr"_s, 5}, {u"nr_sezione"_s, 8}}); // has the same key
    Controfigura esterni(u"frmSimp", Passaggio{.classe = u"S"_s, .cdMatr = 5, .confermato = true});
    Pilota scheda(prova.sessione, u"frm12", rossi);
    scheda.premi(u"modifica");
    scheda.spunta(u"chkProfExt");
    scheda.premi(u"cerca");
    prova.dialogo.rispondi(Risposta::No);
    scheda.premi(u"conferma");
    QCOMPARE(prova.valore(luogo), u"1 0 5 77 0 VERDI,UGO,INGEGNERI DI MODENA"_s);
    QVERIFY(Praticanti::StoricoProfessionistiPraticante(prova.sessione, 1, 1).startsWith(u"VERDI UGO")); // no "P.I."

    scheda.premi(u"modifica");
    scheda.spunta(u"sscStudioProf", false);
    QVERIFY(!scheda.visibile(u"cognoprof"));
    scheda.scrivi(u"nomeprof", u"Acme");
    prova.dialogo.rispondi(Risposta::No);
    scheda.premi(u"conferma");
    QCOMPARE(prova.valore(luogo), u"0 0 0 0 0 ,ACME,"_s);
    QCOMPARE(prova.dialogo.detti(), QStringList({traccia, eseguita, traccia, eseguita}));
}

void TestSchedaPraticante::rifiutiInOrdine()
{
    Registro prova;
    prova.evento(1, {u"FP"_s, u"00"_s, giorno("20/07/2021"), giorno("16/07/2021")});
    const QVariantList prima = prova.riga(1).valori();
    const std::tuple<const char16_t *, QStringView, QString> errori[]{
        {u"cognome", u"", u" Il cognome e' obbligatorio"_s},
        {u"pvn", u"", u" La provincia di nascita è obbligatoria"_s},
        {u"datanasc", u"31/02/1980", u"Data di nascita non corretta"_s},
        {u"stato", u"", u" Lo stato di nascita è obbligatorio"_s},
        {u"dtiscr", u"", u"Data di iscrizione non corretta"_s},
        {u"mskInizPratica", u"99", u"Data di inizio pratica non corretta"_s},
        {u"dt_libretto_res", u"99", u"Data restituzione del libretto non corretta"_s},
        {u"dt_certfineprat", u"15/07/2021",
         u"Data certificato di compiuto tirocinio antecedente la data di fine pratica"_s},
        {u"codicefiscale", u"RSSMRA80A01H501", u" Il codice fiscale deve essere di 16 caratteri"_s},
    };
    Pilota scheda(prova.sessione, u"frm12", rossi);
    scheda.premi(u"modifica");
    for (const auto &[casella, testo, rifiuto] : errori | std::views::reverse) { // each one comes before the last
        scheda.scrivi(casella, testo);
        scheda.premi(u"conferma");
        QCOMPARE(prova.dialogo.detti(), QStringList{rifiuto});
        QCOMPARE(scheda.fuoco(), QString::fromUtf16(casella));
    }
    scheda.scrivi(u"sesso", u"x");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Sesso : valori ammessi F oppure M"_s});
    scheda.premi(u"annulla");

    prova.praticante(2, u"GEMELLO"_s, {{u"cd_fiscale"_s, u"RSSMRA80A01H501U"_s}});
    scheda.premi(u"modifica");
    scheda.spunta(u"chkRivista");
    prova.dialogo.rispondi(Risposta::Annulla);
    scheda.premi(u"conferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Codice fiscale già presente in archivio ! Continuare ?"_s});
    QCOMPARE(prova.riga(1).valori(), prima);
}

void TestSchedaPraticante::sessoSenzaLasciareLaCasella()
{
    Registro prova;
    Pilota scheda(prova.sessione, u"frm12", rossi);
    scheda.premi(u"modifica");
    scheda.digita(u"sesso", u"x");
    scheda.tasto(Qt::Key_C, Qt::AltModifier);
    scheda.attendi([&scheda] { return scheda.testo(u"sesso").isEmpty(); });
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Sesso : valori ammessi F oppure M"_s});
    QCOMPARE(prova.riga(1).testo(u"cd_sesso"), u"M"_s);
}

void TestSchedaPraticante::controlloDelCodice()
{
    Registro prova;
    Controfigura confronto(u"frmFisc2");
    Pilota(prova.sessione, u"frm12", rossi).premi(u"cmdfiscale");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Il codice fiscale corrisponde ai dati anagrafici."_s});
    prova.db.esegui(u"UPDATE praticante SET cd_sesso = 'F'"_s);
    Pilota(prova.sessione, u"frm12", rossi).premi(u"cmdfiscale");
    QCOMPARE(confronto.aperture(), 1);
    QVERIFY(prova.dialogo.detti().isEmpty());
}

void TestSchedaPraticante::salvaTuttoONiente()
{
    Registro prova;
    const QVariantList prima = prova.riga(1).valori();
    prova.db.eseguiTutti(u"CREATE TEMP TRIGGER guasto BEFORE UPDATE OF dt_scadenza_relazione ON praticante "
                         "BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
    Pilota scheda(prova.sessione, u"frm12", rossi);
    scheda.premi(u"modifica");
    scheda.scrivi(u"mskInizPratica", u"10/02/2024");
    scheda.premi(u"conferma");
    QVERIFY(prova.dialogo.detti().join(u' ').contains(u"guasto"));
    QCOMPARE(prova.riga(1).valori(), prima);
    QVERIFY(prova.dialogo.avvisi().isEmpty() && scheda.attivo(u"conferma"));
}

void TestSchedaPraticante::situazioni()
{
    Registro prova(u"LUMERADO"_s);
    prova.praticante(-1, u"DIRETTO"_s, {{u"cd_stato_corr"_s, u"NI"_s}});
    Pilota diretto(prova.sessione, u"frm12", {.cdMatr = -1});
    QCOMPARE(diretto.testo(u"statoc"), u"Accesso diretto all'Esame di Abilitazione"_s);
    QCOMPARE(diretto.testo(u"cmbIscrCassa"), u"Sconosciuto"_s);
    diretto.premi(u"modifica");
    QVERIFY(!diretto.visibile(u"iiscr") && diretto.attivo(u"mskFinePratica") && !diretto.attivo(u"dt_certfineprat"));
    QVERIFY(!diretto.attivo(u"mskMatrIscrCassa"));

    prova.db.esegui(u"DELETE FROM status_praticante WHERE cd_matr = 1"_s);
    Controfigura eventi(u"frm14");
    eventi.mentreAperta = [&prova](const Passaggio &) {
        prova.evento(1, {.tipo = u"IS"_s, .motivo = u"EF"_s, .evento = giorno("01/03/2020"), .giorni = 15});
    };
    Pilota scheda(prova.sessione, u"frm12", rossi);
    QCOMPARE(scheda.testo(u"statoc"), u"Iscritto"_s);
    scheda.premi(u"status");
    QCOMPARE(eventi.ricevuto().titolo, u"Status del Praticante: ROSSI MARIO"_s);
    QCOMPARE(scheda.testo(u"eventi_formativi"), u"Eventi Formativi per 15 giorni"_s);
    QCOMPARE(scheda.testo(u"mskFinePratica"), u"01/07/2021"_s);
}

void TestSchedaPraticante::unaPostazioneAllaVolta()
{
    Registro prova;
    Database altra(prova.db.percorso());
    altra.impostaPostazione({u"LUCIA"_s, u"SPORTELLO"_s});
    Pilota scheda(prova.sessione, u"frm12", rossi);
    Pilota recapiti(prova.sessione, u"pratreca", rossi);
    {
        const BloccoRecord blocco(altra, u"praticante"_s, 1);
        scheda.premi(u"modifica");
        recapiti.premi(u"modifica2");
        QCOMPARE(prova.dialogo.detti().filter(u"LUCIA"_s).filter(u"SPORTELLO"_s).size(), 2);
        QVERIFY(!scheda.attivo(u"cognome") && !recapiti.attivo(u"internet"));
    }
    recapiti.premi(u"modifica0");
    QVERIFY(recapiti.attivo(u"resind") && !recapiti.attivo(u"internet"));
    QVERIFY_THROWS_EXCEPTION(RecordInUso, BloccoRecord(altra, u"praticante"_s, 1));
}

void TestSchedaPraticante::recapiti()
{
    Registro prova;
    Pilota recapiti(prova.sessione, u"pratreca", rossi);
    recapiti.premi(u"modifica1");
    QVERIFY(!recapiti.attivo(u"resind") && !recapiti.attivo(u"modifica0"));
    recapiti.scegli(u"Corri", u"Presso Domicilio");
    recapiti.premi(u"cmdconferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"L'indirizzo del domicilio non è valorizzato!"_s});
    QCOMPARE(recapiti.fuoco(), u"domind"_s);
    recapiti.scrivi(u"domind", u"via emilia 2");
    recapiti.scrivi(u"domcap", u"40026");
    prova.dialogo.rispondi(Risposta::Si); // the collection service doesn't know the place
    recapiti.premi(u"cmdconferma");
    QCOMPARE(prova.dialogo.detti().back(), eseguita);
    QCOMPARE(prova.valore(
                 u"SELECT printf('%s,%s,%s,%s', ds_dom, ds_com_dom, ds_prov_dom, fl_recapito_pr) FROM praticante"_s),
             u"VIA EMILIA 2,IMOLA,BO,3"_s);

    // An address that is empty can't be chosen; where it stands already, all else can still be saved.
    recapiti.premi(u"modifica2");
    recapiti.scegli(u"Corri", u"Presso Professionista");
    recapiti.premi(u"cmdconferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"L'indirizzo del professionista non è valorizzato!"_s});
    prova.db.esegui(u"UPDATE praticante SET ds_dom = NULL"_s);
    recapiti.scegli(u"Corri", u"Presso Domicilio");
    recapiti.scrivi(u"internet", u"mario@esempio.it");
    recapiti.premi(u"cmdconferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{eseguita});

    recapiti.premi(u"modifica0");
    recapiti.scrivi(u"resind", u"VIA PO 1");
    recapiti.premi(u"cmdconferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Il comune della residenza non è valorizzato!"_s});
    recapiti.premi(u"cmdannulla");
    QVERIFY(prova.riga(1).nullo(u"ds_ind_res"));
}

void TestSchedaPraticante::ilPrimoStudioNelloStorico()
{
    Registro prova;
    Pilota scheda(prova.sessione, u"frm12", rossi);
    const auto cambia = [&](const QString &cognome, Risposta traccia, const QString &dal = u"01/06/2020"_s) {
        scheda.premi(u"modifica");
        scheda.scrivi(u"cognoprof", cognome);
        prova.dialogo.rispondi(traccia);
        if (traccia == Risposta::Si) {
            scheda.quandoSiApre(u"FrmCambioStudio", [&dal](Pilota &cambio) {
                cambio.scrivi(u"DataCambioStudio", dal);
                cambio.premi(dal.isEmpty() ? u"annulla" : u"conferma");
            });
        }
        scheda.premi(u"conferma");
        return prova.valore(u"SELECT cognome || ' ' || data_cambio FROM status_prof_praticante ORDER BY progressivo"_s);
    };
    QCOMPARE(cambia(u"BIANCHI"_s, Risposta::No), u"BIANCHI 2020-01-15"_s);
    QCOMPARE(cambia(u"ROSSI"_s, Risposta::No), u"BIANCHI 2020-01-15"_s);
    QCOMPARE(cambia(u"NERI"_s, Risposta::Si), u"BIANCHI 2020-01-15|NERI 2020-06-01"_s);
    QCOMPARE(cambia(u"VERDI"_s, Risposta::Si, {}), u"BIANCHI 2020-01-15|NERI 2020-06-01"_s);

    // Who changed before there was a history.
    prova.db.esegui(u"DELETE FROM status_prof_praticante"_s);
    QCOMPARE(cambia(u"GIALLI"_s, Risposta::Si), u"VERDI 2020-01-15|GIALLI 2020-06-01"_s);

    prova.db.esegui(u"DELETE FROM status_prof_praticante"_s);
    QCOMPARE(cambia(u"ROSSINI"_s, Risposta::Si, {}), u"ROSSINI 2020-01-15"_s);

    // With the stay of a former traineeship, that nobody closed, and then that somebody did.
    prova.evento(1, {u"CA"_s, u"00"_s, giorno("01/02/2021"), giorno("01/02/2021")});
    prova.evento(1, {u"IS"_s, u"IS"_s, giorno("01/03/2022"), giorno("01/03/2022")});
    prova.db.esegui(u"UPDATE praticante SET dt_iscrizione = '2022-03-01', dt_inizio_pratica = NULL"_s);
    QCOMPARE(cambia(u"VERDI"_s, Risposta::No), u"ROSSINI 2020-01-15|VERDI 2022-03-01"_s);
    prova.db.esegui(u"DELETE FROM status_prof_praticante WHERE progressivo = 2"_s);
    prova.db.esegui(u"UPDATE status_prof_praticante SET data_fine = '2021-02-01'"_s);
    QCOMPARE(cambia(u"VERDINI"_s, Risposta::No), u"ROSSINI 2020-01-15|VERDINI 2022-03-01"_s);
}

void TestSchedaPraticante::permanenze()
{
    Registro prova;
    for (const char *dal : {"01/02/2020", "01/03/2020", "01/04/2020", "01/05/2020"})
        Praticanti::registraCambioStudio(prova.db, 1, giorno(dal));
    Pilota cambi(prova.sessione, u"FrmGestCambi", rossi);
    cambi.seleziona(u"Grid1", {0, 2});
    prova.dialogo.rispondi(Risposta::Si);
    cambi.premi(u"Annulla");
    prova.dialogo.detti();
    for (const QString &al : {u"29/02/2020"_s, u"01/03/2020"_s}) {
        prova.dialogo.scrivi(al);
        cambi.premi(u"cmdDataFine");
    }
    QCOMPARE(prova.dialogo.detti().at(1), u"La data non è congruente con quella di inizio!"_s);
    QVERIFY(!cambi.visibile(u"cmdDataFine"));
    QCOMPARE(
        prova.valore(u"SELECT printf('%d %s %s', progressivo, data_cambio, data_fine) FROM status_prof_praticante"_s),
        u"1 2020-03-01 2020-03-01|2 2020-05-01 "_s);

    prova.sessione.utente.diritti[Area::Praticanti] = Aprire;
    Pilota inVista(prova.sessione, u"FrmGestCambi", rossi);
    inVista.vaiA(u"Grid1", 1);
    QVERIFY(!inVista.attivo(u"cmdDataFine") && !inVista.attivo(u"Annulla"));
}

void TestSchedaPraticante::datiInformativi()
{
    Registro prova;
    Pilota tabella(prova.sessione, u"frmDatiPratGest");
    QVERIFY(!tabella.attivo(u"cmdInserisce1"));
    const auto inserisci = [&tabella](const QString &livello, QStringView testo) {
        tabella.premi(u"cmdInserisce"_s + livello);
        tabella.scrivi(u"so_mskDescr"_s + livello, testo);
        tabella.premi(u"cmdConferma");
    };
    inserisci(u"0"_s, u"Lingue");
    inserisci(u"1"_s, u"Inglese");
    inserisci(u"0"_s, u"Altro");
    inserisci(u"1"_s, u"Inglese");
    inserisci(u"1"_s, u"inglese");
    tabella.premi(u"cmdAnnulla");
    QCOMPARE(prova.valore(u"SELECT cd_base || cd_dettaglio FROM tb_altri_dati_prat ORDER BY 1"_s), u"00|10|11|20|21"_s);

    Pilota dati(prova.sessione, u"frmDatiPrat", rossi);
    dati.scegli(u"cmbDescr", u"Altro - Inglese");
    dati.scrivi(u"txtNote", u"B2");
    dati.premi(u"cmdInserisce");
    dati.premi(u"cmdInserisce");
    QCOMPARE(dati.colonna(u"grdDescr", u"ds_note"), QStringList{u"B2"_s});
    tabella.premi(u"cmdCancella0");
    tabella.premi(u"cmdCancella1");
    QCOMPARE(prova.dialogo.detti(), QStringList({u"La descrizione è già presente in archivio !"_s,
                                                 u"Ci sono dettagli per la descrizione base selezionata !"_s,
                                                 u"La descrizione è utilizzata nell'albo!"_s}));
    prova.dialogo.rispondi(Risposta::Si);
    dati.premi(u"cmdCancella");
    QCOMPARE(dati.righe(u"grdDescr"), 0);

    // The number of a deleted entry goes to the next.
    dati.scegli(u"cmbDescr", u"Altro - Inglese");
    prova.db.esegui(u"UPDATE tb_altri_dati_prat SET descr = 'Russo' WHERE cd_base = 2 AND cd_dettaglio = 1"_s);
    prova.dialogo.detti();
    dati.premi(u"cmdInserisce");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"La descrizione è stata modificata da un altro utente."_s});
    QCOMPARE(dati.righe(u"grdDescr"), 0);
    dati.scegli(u"cmbDescr", u"Lingue - Inglese");
    dati.premi(u"cmdInserisce");
    QCOMPARE(dati.righe(u"grdDescr"), 1);
    dati.chiudi();
    QVERIFY(!dati.aperta());
}

void TestSchedaPraticante::calcolatrice()
{
    RegistroProva prova;
    Pilota calcolo(prova.sessione, u"frmCalcola");
    const auto cifre = [&calcolo](int riga) {
        return u"%1 %2 %3"_s.arg(calcolo.testo(u"txtBmm%1"_s.arg(riga)), calcolo.testo(u"txtBgg%1"_s.arg(riga)),
                                 calcolo.testo(u"txtBtot%1"_s.arg(riga)));
    };
    calcolo.scrivi(u"mskBdal0", u"15/01/2023");
    calcolo.scrivi(u"mskBal0", u"14/03/2023");
    calcolo.scrivi(u"mskBdal1", u"01/04/2023");
    calcolo.scrivi(u"mskBal1", u"17/04/2023");
    QCOMPARE(QStringList({cifre(0), cifre(4), cifre(5)}), QStringList({u"1 29 58"_s, u"2 15 74"_s, u"3 22 111"_s}));
    calcolo.scrivi(u"mskBal1", u"30/02/2024");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"La data digitata non è corretta!\nCampo: Al, periodo 2"_s});
    QCOMPARE(cifre(4), u"1 29 58"_s);
}

PROVA(TestSchedaPraticante)
#include "test_record.moc"
