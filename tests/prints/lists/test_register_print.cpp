#include "platform/sheets/sheet_reader.h"
#include "prints/data/user_report.h"
#include "prints/lists/printed_pages.h"
#include "prints/lists/register_print.h"
#include "registers/common/people/consents.h"
#include "registers/lists/requests.h"
#include "registers/lists/selection.h"
#include "support/test_main.h"

namespace {

struct Prova : RegistroConStampe
{
    explicit Prova(const QString &edizione = u"TESSAVORNE"_s) : RegistroConStampe(edizione)
    {
        iscritto(u"ROSSI"_s, u"MARIO"_s,
                 {{u"ds_internet"_s, u"rossi@esempio.it"_s},
                  {u"cd_fiscale"_s, u"RSSMRA70A01A944X"_s},
                  {u"ds_ind_res"_s, u"VIA DI CASA 1"_s},
                  {u"ds_ind_studio"_s, u"VIA DELLO STUDIO 2"_s},
                  {u"fl_recapito"_s, u"1"_s},
                  {u"nr_sezione"_s, 1},
                  {u"Set"_s, u"A"_s}});
        iscritto(u"BIANCHI"_s, u"ANNA"_s, {{u"ds_internet"_s, u"bianchi@esempio.it"_s}, {u"nr_sezione"_s, 2}});
        db.eseguiTutti(u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento, "
                       "dt_dec_canc) VALUES (1, 'AL', 'CA', 'TR', '2024-06-30', '2024-06-30');"
                       "INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_indirizzo, cd_cap, "
                       "ds_localita, cd_provincia) VALUES ('C', 1, 1, 'VIA AL MARE 3', '47900', 'RIMINI', 'RN');"
                       "INSERT INTO tb_privacy VALUES (1, 'Albo in rete');"
                       "INSERT INTO privacy (id, classe, cd_matr, aut_email) VALUES (1, 'C', 2, 1)"_s);
    }
    QString pagina(Pilota &finestra)
    {
        finestra.premi(u"cmdAnteprima");
        return anteprima(finestra);
    }
};

} // namespace

class TestStampaAlbo : public QObject
{
    Q_OBJECT

private slots:
    void allaData();
    void senzaConsenso();
    void foglioSecondoIConsensi();
    void comandiEIntestazione();
    void ogniEdizione();
    void ogniSezione();
    void conFoto();
    void stampeUtente();
};

void TestStampaAlbo::allaData()
{
    Prova prova;
    Pilota finestra(prova.sessione, u"frmStampa3");
    finestra.scrivi(u"mskData", u"31/12/2023");
    finestra.scegli(u"cmbPrivacy", u"(stampa tutti i dati)");
    QCOMPARE(mancanti(prova.pagina(finestra),
                      {u"Elenco dei professionisti iscritti all'Ravi", u"Situazione al 31/12/2023", u"ROSSI MARIO",
                       u"rossi@esempio.it", u"RSSMRA70A01A944X", u"VIA DELLO STUDIO 2"}),
             QString());
    finestra.scegli(u"OpIndirizzi", u"Tutti gli indirizzi");
    QCOMPARE(mancanti(prova.pagina(finestra), {u"VIA DI CASA 1", u"VIA DELLO STUDIO 2", u"VIA AL MARE 3"}), QString());

    finestra.scrivi(u"mskData", u"31/12/2024");
    const QString dopo = prova.pagina(finestra);
    QVERIFY2(dopo.contains(u"BIANCHI ANNA") && !dopo.contains(u"ROSSI"), qPrintable(dopo));
}

void TestStampaAlbo::senzaConsenso()
{
    Prova prova;
    Pilota finestra(prova.sessione, u"frmStampa3");
    finestra.scrivi(u"mskData", u"31/12/2023");
    // What must be shown is the residence, although his mail goes to the office.
    const QString obbligatori = prova.pagina(finestra);
    QVERIFY2(obbligatori.contains(u"VIA DI CASA") && !obbligatori.contains(u"DELLO STUDIO"), qPrintable(obbligatori));

    finestra.scegli(u"cmbPrivacy", u"Albo in rete");
    for (QStringView indirizzi : {u"Indirizzi predefiniti", u"Tutti gli indirizzi"}) {
        finestra.scegli(u"OpIndirizzi", indirizzi);
        const QString pagina = prova.pagina(finestra);
        QCOMPARE(mancanti(pagina, {u"ROSSI MARIO", u"bianchi@esempio.it"}), QString());
        QVERIFY2(!pagina.contains(QRegularExpression(u"rossi@|RSSMRA|VIA "_s)), qPrintable(pagina));
    }

    const QString percorso = prova.sessione.cartelle.padre() + u"albo.xls"_s;
    prova.dialogo.scrivi(percorso);
    finestra.premi(u"cmdExcel");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Esportazione completata! (%1)"_s.arg(percorso)});
    const Foglio foglio = Foglio::leggi(percorso);
    const auto cella = [&](size_t riga, QStringView nome) { return foglio.testo(riga, foglio.colonna(nome)); };
    QCOMPARE(cella(0, u"EMailProf") + u' ' + cella(0, u"DataIscrProf"), u"bianchi@esempio.it 12/05/2010"_s);
    QCOMPARE(cella(1, u"CognomeProf") + cella(1, u"EMailProf") + cella(1, u"CodiceFiscale"), u"ROSSI"_s);

    prova.db.esegui(u"DROP TABLE privacy"_s);
    finestra.premi(u"cmdAnteprima");
    QVERIFY(!finestra.finestra()->findChild<AnteprimaReport *>());
    QVERIFY(prova.dialogo.detti().join(u' ').contains(u"Impossibile oscurare"));
}

// Every cell is searched: no column may repeat what another one withholds.
void TestStampaAlbo::foglioSecondoIConsensi()
{
    Prova prova(u"FALCORIN"_s);
    prova.db.eseguiTutti(
        u"UPDATE ragioniere SET ds_ind_res = '#casa', ds_comune_res = '#casa', ds_localita_res = '#casa', "
        "ds_ind_studio = '#studio', ds_localita_studio = '#studio', ds_presso_studio = '#studio', nr_tl_res = '#tel', "
        "nr_tl_studio = '#tel', nr_tl_studio2 = '#tel2', nr_tl_studio3 = '#tel', nr_fax_res = '#fax', "
        "nr_fax_studio = '#fax', ds_internet2 = '#email', ds_legalmail2 = '#pec' WHERE cd_matr = 1;"
        "UPDATE altri_recapiti SET ds_indirizzo = '#altro', nr_telefono = '#tel', nr_fax = '#fax', flg_invio_corr = 1;"
        "INSERT INTO privacy (id, classe, cd_matr, aut_studio, aut_email, aut_tel_studio2) "
        "VALUES (2, 'C', 1, 1, 1, 1)"_s);
    const std::pair<int, QString> casi[]{{1, {}},
                                         {1 + Consensi::ResidenzaObbligatoria, u"#casa"_s},
                                         {Consensi::SoloObbligatori, u"#casa"_s},
                                         {2, u"#email #studio #tel2"_s},
                                         {Consensi::TuttiIDati, u"#altro #casa #email #fax #pec #studio #tel #tel2"_s}};
    const QString percorso = prova.sessione.cartelle.padre() + u"albo.xlsx"_s;
    for (const QString &recapito : {u"0"_s, u"1"_s, u"2"_s}) {
        prova.db.esegui(u"UPDATE ragioniere SET fl_recapito = ?"_s, recapito);
        for (const auto &[profilo, attesi] : casi) {
            Stampe::creaQStampa(prova.sessione,
                                {.situazione = {.stati = u"IS"_s, .giorno = QDate(2023, 12, 31)}, .profilo = profilo});
            StampaAlbo::esporta(prova.db, percorso);
            const Foglio foglio = Foglio::leggi(percorso);
            QStringList trovati;
            for (const QString &colonna : prova.db.colonne(u"qStampa"_s)) {
                const QString cella = foglio.testo(1, foglio.colonna(colonna));
                if (cella.startsWith(u'#'))
                    trovati << cella.section(u' ', 0, 0);
            }
            trovati.removeDuplicates();
            trovati.sort();
            QCOMPARE(trovati.join(u' '), attesi);
        }
    }
}

void TestStampaAlbo::comandiEIntestazione()
{
    Prova prova(u"DORVALIS"_s);
    Pilota finestra(prova.sessione, u"frmStampa3");
    finestra.scrivi(u"mskData", u"31/02/2024");
    QVERIFY(!finestra.attivo(u"cmdStampa") && !finestra.visibile(u"mskCancDal"));
    finestra.scrivi(u"mskData", u"");
    finestra.spunta(u"chkStato0", false);
    QVERIFY(!finestra.attivo(u"cmdExcel"));
    finestra.spunta(u"chkStato2");
    finestra.scegli(u"cmbSezioni", u"Sezione A Commercialisti");
    finestra.spunta(u"chkElenco");
    QCOMPARE(
        mancanti(prova.pagina(finestra), {u"Elenco dei professionisti cancellati dell'Ravi - Sezione A Commercialisti",
                                          u"ROSSI MARIO", u"Nominativi in elenco: 1"}),
        QString());
    QCOMPARE(mancanti(prova.anteprima(finestra), {u"Nato il", u"ROSSI MARIO"}), QString());

    finestra.spunta(u"ckIntestazione", false);
    finestra.scrivi(u"txtIntestazione", u"L'albo \"storico\" {@x}");
    finestra.scrivi(u"mskCancDal", u"01/07/2024");
    QCOMPARE(mancanti(prova.pagina(finestra), {u"L'albo \"storico\" {@x}", u"Nominativi in elenco: 0"}), QString());
}

void TestStampaAlbo::ogniEdizione()
{
    for (const Edizione &edizione : Edizione::tutte()) {
        Prova prova(edizione.codice);
        Pilota finestra(prova.sessione, u"frmStampa3");
        if (finestra.visibile(u"chkElenco")) {
            finestra.spunta(u"chkElenco");
            finestra.scegli(u"optOrdinaElenco", u"Numero Iscrizione");
        }
        if (finestra.visibile(u"cmbSettori"))
            finestra.scegli(u"cmbSettori", u"B - b  Pianificazione");
        finestra.premi(u"cmdStampa");
        QCOMPARE(prova.dialogo.detti(), QStringList());
        QVERIFY(prova.db.colonne(u"qStampa"_s).size() <= 256); // an .xls sheet would drop the others
        if (edizione.e({u"SOLVARIS"}))
            QCOMPARE(mancanti(prova.anteprima(finestra), {u"all'Ravi - Sezione B Pianificazione", u"elenco: 0"}),
                     QString());
    }
}

void TestStampaAlbo::ogniSezione()
{
    Prova prova(u"NEBROVA"_s);
    prova.iscritto(u"SMITH"_s, u"EVE"_s, {{u"Set"_s, u"D"_s}, {u"nr_sezione"_s, 1}});
    Pilota finestra(prova.sessione, u"frmStampa3");
    finestra.scegli(u"cmbSezioni", u"Sezione D");
    const QString pagina = prova.pagina(finestra);
    QVERIFY2(pagina.contains(u"SMITH EVE") && !pagina.contains(u"ROSSI"), qPrintable(pagina));
}

void TestStampaAlbo::conFoto()
{
    Prova prova;
    // In the report printer's place, a program that keeps what it is given.
    const QString cartella = prova.sessione.cartelle.programma = prova.sessione.cartelle.padre();
    QFile finto(cartella + u"Lindovar"_s);
    QVERIFY(finto.open(QIODevice::WriteOnly));
    finto.write("#!/bin/sh\ncp \"$1\" \"$0.tmp\" && mv \"$0.tmp\" \"$0.visto\"\n");
    finto.close();
    finto.setPermissions(QFile::ReadOwner | QFile::ExeOwner);

    Pilota finestra(prova.sessione, u"frmStampa3");
    finestra.spunta(u"chkFoto");
    finestra.premi(u"cmdStampa");
    QFile visto(cartella + u"Lindovar.visto"_s);
    QTRY_VERIFY(visto.exists());
    QVERIFY(visto.open(QIODevice::ReadOnly));
    QCOMPARE(mancanti(QString::fromLocal8Bit(visto.readAll()),
                      {u"utf_elenco.rpt", DatabaseLocale::percorso(prova.db), u"Intestazione=\"COLLEGIO DI PROVA"}),
             QString());
    QVERIFY(Database(DatabaseLocale::percorso(prova.db), Database::SolaLettura)
                .esiste(u"SELECT assocCodiceM FROM qStampa"_s));
}

void TestStampaAlbo::stampeUtente()
{
    Prova prova;
    prova.sessione.collegio.codiceCliente = u"QZA-04"_s;
    prova.db.eseguiTutti(u"INSERT INTO sorteggi (id, dt_sorteggio) VALUES (1, '2025-01-02'), (2, '2025-03-04'), "
                         "(3, '2025-05-06'); INSERT INTO componenti_sorteggio (cd_matr, id_sorteggio, escluso) "
                         "VALUES (1, 1, 0), (1, 2, 0), (1, 3, 1)"_s);
    Selezione::scrivi(prova.sessione, {1});
    const QString ricerca = u"Data del sorteggio: 16/03/2026\r\n\r\nCriterio di selezione: BOLOGNA"_s;
    Pilota iscritti(prova.sessione, u"frmStampeUtenteElenco", {.classe = u"C"_s, .dati = ElencoScelto{ricerca}});
    QCOMPARE(iscritti.voci(u"lstStampe").join(u'|'), u"Ute_Elenco indice.rpt|Ute_Elenco.rpt|Ute_ElencoIndMul.rpt"_s);
    iscritti.vaiA(u"lstStampe", 1);
    iscritti.premi(u"cmdStampa");
    QCOMPARE(mancanti(prova.anteprima(iscritti), {u"Data del sorteggio: 16/03/2026", u"selezione: BOLOGNA",
                                                  u"ROSSI MARIO", u"Nominativi in elenco: 1"}),
             QString());
    // One order has layouts that read it from the selection.
    const Record scelto = prova.db.primaRiga(u"SELECT * FROM tmp_rag"_s).value();
    QCOMPARE(scelto.testo(u"dt_ultimo_sorteggio") + scelto.testo(u"intestazione"), u"2025-03-04"_s + ricerca);

    Pilota praticanti(prova.sessione, u"frmStampeUtenteElenco", {.classe = u"P"_s});
    praticanti.premi(u"cmdStampa");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Non ci sono praticanti da stampare!"_s});
    prova.db.eseguiTutti(u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome) VALUES (1, 'NERI', 'EVA');"
                         "INSERT INTO tmp_prat (username, matricola) VALUES ('BANCO', 1)"_s);
    praticanti.premi(u"cmdStampa");
    QCOMPARE(mancanti(prova.anteprima(praticanti), {u"NERI EVA"}), QString());

    Pilota allegati(prova.sessione, u"frmStampeUtenteElenco", {.operazione = u"DUV_P"_s});
    allegati.premi(u"cmdConferma");
    QCOMPARE(allegati.esito().dati.come<ReportUtente>().NomeFile, u"DUV_P_Dati.rpt"_s);
}

PROVA(TestStampaAlbo)
#include "test_register_print.moc"
