#include "core/setting_names.h"
#include "platform/database/locks.h"
#include "platform/documents/package.h"
#include "platform/documents/word_document.h"
#include "platform/values/files.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

namespace {

struct Ufficio : RegistroProva
{
    Ufficio()
    {
        db.eseguiTutti(
            u"UPDATE collegio_provinciale SET cd_matr_pres = 99, ds_nome_pres = 'Ugo', ds_cognome_pres = 'Re';"
            "INSERT INTO comuni (comune, indirizzo, cap) VALUES ('IMOLA', 'VIA MAZZINI, 4', '40026');"
            "INSERT INTO istituti (istituto, citta, id) VALUES ('POLITECNICO', 'TORINO', 7);"
            "INSERT INTO casellari_giudiziali (tribunale, ca, indirizzo, cap) "
            "VALUES ('BOLOGNA', 'UFFICIO UNO', 'VIA FARINI, 1', '40124')"_s);
    }

    // A woman who waits for the municipality's notice.
    Passaggio inAttesa(const QString &cognome, const QString &comune, QVariantMap altro = {})
    {
        const int chiave = iscritto(cognome, u"ANNA"_s, {{u"ds_comune_res"_s, comune}, {u"cd_sesso"_s, u"F"_s}});
        altro.insert({{u"cd_matr"_s, chiave}, {u"allegato_0"_s, 1}});
        db.inserisci(u"allegati_albo"_s, altro);
        return {.cdMatr = chiave, .riga = db.ultimaChiave()};
    }

    QString stato(const QString &colonne, const QString &tabella = u"allegati_albo"_s)
    {
        return db.valore(u"SELECT group_concat(%1, ' ') FROM %2"_s.arg(colonne, tabella)).toString();
    }
};

} // namespace

class TestAutocertificazioni : public QObject
{
    Q_OBJECT

private slots:
    void notificaAlComune();
    void chiArrivaDopoNonEDatato();
    void dateEStati();
    void modelloGuastoNonData();
    void praticanteAlCasellario();
    void soloVisione();
    void inUsoAltrove();
    void ricerca();
    void tirociniScaduti();
    void destinatari();
};

void TestAutocertificazioni::notificaAlComune()
{
    Ufficio prova;
    prova.inAttesa(u"ROSSI"_s, u"IMOLA"_s);
    prova.inAttesa(u"D'AMICO"_s, u"Imola"_s);
    prova.inAttesa(u"VERDI"_s, u"LUGO"_s);
    Pilota stampa(prova.sessione, u"frmStampaAutocertAlbo", {.operazione = u"0"_s});
    QCOMPARE(stampa.voci(u"cmbEnte"), QStringList({u"IMOLA"_s, u"LUGO"_s}));
    prova.dialogo.rispondi(Risposta::Si);
    prova.dialogo.rispondi(Risposta::Si);
    stampa.premi(u"cmdStampa");

    const QString file = prova.dialogo.documenti().value(0);
    const QString testo = DocumentoWord(file).testo();
    const QString elenco = testo.section(u"i seguenti iscritti"_s, 1);
    QVERIFY2(elenco.contains(u"ROSSI ANNA nata a ") && elenco.contains(u"D'AMICO") && !testo.contains(u"VERDI"),
             qPrintable(testo));
    QVERIFY(testo.contains(u"Comune di IMOLA\nVIA MAZZINI, 4\n40026  IMOLA") && testo.contains(u"(UGO RE)"));
    QVERIFY(QString::fromUtf8(Pacchetto(file).leggi(u"word/document.xml"_s))
                .contains(QRegularExpression(u"<w:b( w:val=\"1\")? ?/>((?!</w:r>).)*ROSSI ANNA"_s)));
    QCOMPARE(prova.stato(u"COALESCE(dt_notifica_0, '-') || '/' || notifiche_inviate"_s),
             u"2026-03-16/1 2026-03-16/1 -/0"_s);

    prova.dialogo.detti();
    stampa.premi(u"cmdStampa");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Non ci sono notifiche da inviare !"_s});
    Pilota stato(prova.sessione, u"frmStatoAutocert");
    QCOMPARE(stato.testo(u"lblAlboNotifiche"), u"1 iscritto con notifiche da inviare"_s);
    QCOMPARE(stato.testo(u"lblAlboGestione"), u"3 iscritti con gestione allegati in corso"_s);
    QCOMPARE(stato.colonna(u"grdAlbo", u"cognome"), QStringList{u"VERDI"_s});
    QCOMPARE(stato.testo(u"lblElSpecScadenze"), QString());
}

void TestAutocertificazioni::chiArrivaDopoNonEDatato()
{
    struct Lento : DialogoProva
    {
        std::function<void()> intanto;
        void mostraDocumento(const QString &) override { intanto(); }
    } utente;
    RegistroProva prova(u"TESSAVORNE"_s, {}, {}, &utente);
    utente.intanto = [&prova] {
        const int chiave = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"ds_comune_res"_s, u"IMOLA"_s}});
        prova.db.inserisci(u"allegati_albo"_s, {{u"cd_matr"_s, chiave}, {u"allegato_0"_s, 1}});
    };
    utente.intanto();
    Pilota stampa(prova.sessione, u"frmStampaAutocertAlbo", {.operazione = u"0"_s});
    stampa.spunta(u"chkFirma", false);
    utente.rispondi(Risposta::Si);
    utente.rispondi(Risposta::Si);
    stampa.premi(u"cmdStampa");
    QCOMPARE(prova.db.valore(u"SELECT group_concat(dt_notifica_0 IS NULL) FROM allegati_albo"_s).toString(), u"0,1"_s);
}

void TestAutocertificazioni::dateEStati()
{
    Ufficio prova;
    const QString stati = u"notifiche_inviate || fine_gestione"_s;
    Pilota scheda(prova.sessione, u"frmGestAutocertAlbo", prova.inAttesa(u"ROSSI"_s, u"IMOLA"_s));
    scheda.premi(u"cmdModifica");
    QVERIFY(!scheda.attivo(u"s_mskDataNotifica1"));
    scheda.scrivi(u"s_mskDataNotifica0", u"01/02/2021");
    scheda.scrivi(u"s_mskDataConsegna0", u"31/02/2021");
    scheda.premi(u"cmdConferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Data non valida !"_s});
    QCOMPARE(prova.stato(u"dt_notifica_0"_s), QString());

    scheda.scrivi(u"s_mskDataConsegna0", u"");
    scheda.premi(u"cmdConferma");
    QCOMPARE(prova.stato(stati), u"10"_s);
    prova.dialogo.rispondi(Risposta::Si);
    scheda.premi(u"cmdFineGestione");
    QCOMPARE(prova.stato(stati), u"11"_s);
    scheda.premi(u"cmdModifica");
    scheda.scrivi(u"s_mskDataNotifica0", u"");
    scheda.premi(u"cmdConferma");
    QCOMPARE(prova.stato(stati), u"00"_s);
}

void TestAutocertificazioni::modelloGuastoNonData()
{
    Ufficio prova;
    scriviFile(prova.sessione.cartelle.stampe() + u"autocert_abil.docx"_s, "guasto");
    Pilota scheda(
        prova.sessione, u"frmGestAutocertAlbo",
        prova.inAttesa(u"ROSSI"_s, u"IMOLA"_s,
                       {{u"allegato_1"_s, 1}, {u"allegato_2"_s, 1}, {u"dt_notifica_2"_s, QDate(2025, 1, 2)}}));
    QVERIFY(!scheda.spuntato(u"chkSelezNotifica2"));
    scheda.spunta(u"chkSelezNotifica2");
    prova.dialogo.rispondi(Risposta::Si);
    scheda.premi(u"cmdStampa");
    QVERIFY(prova.dialogo.detti().value(0).contains(u"autocert_abil"));
    const QStringList lettere = prova.dialogo.documenti();
    QCOMPARE(lettere.size(), 2);
    QVERIFY(DocumentoWord(lettere[0]).testo().contains(u"la seguente iscritta"));
    QCOMPARE(prova.stato(u"printf('%s|%s|%s|%d', dt_notifica_0, dt_notifica_1, dt_notifica_2, notifiche_inviate)"_s),
             u"2026-03-16||2025-01-02|0"_s);
}

void TestAutocertificazioni::praticanteAlCasellario()
{
    Ufficio prova;
    const int omonima = prova.inAttesa(u"ROSSI"_s, u"IMOLA"_s).cdMatr;
    prova.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_sesso, cd_fiscale) "
                    "VALUES (?, 'NERI', 'LUCA', 'M', 'NRELCU')"_s,
                    omonima);
    prova.db.esegui(u"INSERT INTO allegati_prat (cd_matr, allegato_2, tribunale) VALUES (?, 1, 'BOLOGNA')"_s, omonima);
    Pilota scheda(prova.sessione, u"frmGestAutocertPrat", {.cdMatr = omonima, .riga = prova.db.ultimaChiave()});
    prova.dialogo.rispondi(Risposta::Si);
    scheda.premi(u"cmdStampa");
    const QString testo = DocumentoWord(prova.dialogo.documenti().value(0)).testo();
    for (const QString &atteso : {u"c/o Tribunale di BOLOGNA\nVIA FARINI, 1  40124  BOLOGNA\nUFFICIO UNO"_s,
                                  u"al registro praticanti"_s, u"NERI LUCA nato a"_s, u"Cod. Fiscale NRELCU"_s})
        QVERIFY2(testo.contains(atteso), qPrintable(atteso + testo));
    QCOMPARE(prova.stato(u"notifiche_inviate"_s, u"allegati_prat"_s), u"1"_s);
    QCOMPARE(prova.stato(u"notifiche_inviate"_s), u"0"_s);
}

void TestAutocertificazioni::soloVisione()
{
    Ufficio prova;
    prova.sessione.utente.livello = u"3"_s;
    Pilota scheda(prova.sessione, u"frmGestAutocertAlbo", prova.inAttesa(u"ROSSI"_s, u"IMOLA"_s));
    QVERIFY(!scheda.attivo(u"cmdModifica") && !scheda.attivo(u"cmdFineGestione"));
    prova.dialogo.rispondi(Risposta::Si);
    scheda.premi(u"cmdStampa");
    Pilota(prova.sessione, u"frmStampaAutocertAlbo", {.operazione = u"0"_s}).premi(u"cmdStampa");
    QCOMPARE(prova.dialogo.documenti().size(), 2);
    QCOMPARE(prova.stato(u"dt_notifica_0"_s), QString());
}

void TestAutocertificazioni::inUsoAltrove()
{
    Ufficio prova;
    const Passaggio controllo = prova.inAttesa(u"ROSSI"_s, u"IMOLA"_s);
    Database altra(prova.db.percorso());
    altra.impostaPostazione({u"MARTA"_s, u"PC2"_s});
    const BloccoRecord suo(altra, u"allegati_albo"_s, controllo.cdMatr);
    Pilota scheda(prova.sessione, u"frmGestAutocertAlbo", controllo);
    for (const QString &comando : {u"cmdModifica"_s, u"cmdFineGestione"_s, u"cmdStampa"_s}) {
        scheda.premi(comando);
        const QString detto = prova.dialogo.detti().join(u' ');
        QVERIFY2(detto.contains(u"MARTA") && detto.contains(u"PC2"), qPrintable(comando));
    }
}

void TestAutocertificazioni::ricerca()
{
    Ufficio prova;
    prova.inAttesa(u"ROSSI"_s, u"IMOLA"_s);
    prova.inAttesa(u"DE ROSSI"_s, u"IMOLA"_s);
    prova.inAttesa(u"ROSSETTI"_s, u"IMOLA"_s, {{u"notifiche_inviate"_s, 1}});
    prova.db.esegui(u"UPDATE ragioniere SET fl_iscritto_elenco = 1 WHERE cd_matr = ?"_s,
                    prova.inAttesa(u"ROSSINI"_s, u"IMOLA"_s).cdMatr);
    Pilota cerca(prova.sessione, u"frmRicAutocertAlbo");
    QVERIFY(!cerca.visibile(u"cmbAlbo"));
    cerca.scrivi(u"txtCognome", u"ross");
    cerca.premi(u"ButRicerca");
    QCOMPARE(cerca.colonna(u"grdAllegati", u"cognome"), QStringList({u"ROSSETTI"_s, u"ROSSI"_s}));

    cerca.scegli(u"optAllegati", u"Notifiche da inviare");
    cerca.premi(u"ButRicerca");
    cerca.quandoSiApre(u"frmGestAutocertAlbo", [](Pilota &scheda) {
        scheda.premi(u"cmdModifica");
        scheda.scrivi(u"s_mskDataNotifica0", u"01/02/2021");
        scheda.premi(u"cmdConferma");
    });
    cerca.apriRiga(u"grdAllegati", 0);
    QCOMPARE(cerca.colonna(u"grdAllegati", u"notifiche_inviate"), QStringList{u"Sì"_s});

    Pilota elenco(prova.sessione, u"frmRicAutocertAlbo", {.elencoSpeciale = true});
    elenco.premi(u"ButRicerca");
    QCOMPARE(elenco.colonna(u"grdAllegati", u"cognome"), QStringList{u"ROSSINI"_s});
}

void TestAutocertificazioni::tirociniScaduti()
{
    Ufficio prova;
    prova.db.esegui(
        u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_stato_corr, dt_inizio_pratica, "
        "dt_fine_pratica, fl_compiuto_tirocinio) VALUES (1, 'IERI', 'A', 'IS', '2019-01-01', '2026-03-15', 0), "
        "(2, 'CINQUE', 'B', 'FP', '2019-01-01', '2021-03-16', 0), "
        "(3, 'QUASI', 'C', 'FP', '2019-01-01', '2021-03-17', 0), "
        "(4, 'OGGI', 'D', 'IS', '2019-01-01', '2026-03-16', 0), "
        "(5, 'ALL''ESAME', 'E', 'IS', '2019-01-01', '2026-03-15', 0), "
        "(6, 'SENZA INIZIO', 'F', 'IS', NULL, '2021-03-16', 0), "
        "(7, 'DA MESI', 'G', 'IS', '2019-01-01', '2026-01-15', 0)"_s);
    prova.db.eseguiTutti(u"INSERT INTO esami_abilitazione (ID) VALUES (1);"
                         "INSERT INTO esami_abilitazione_praticanti (ID_esami_abilitazione, cd_matr) VALUES (1, 5)"_s);
    const auto daCancellare = [&] {
        Pilota stato(prova.sessione, u"frmStatoAutocert");
        return stato.colonna(u"grdPratScad", u"ds_cognome") + stato.colonna(u"grdPratScad", u"motivo");
    };
    const QStringList scaduto{u"CINQUE"_s, u"Praticantato scaduto"_s};
    QCOMPARE(daCancellare(), scaduto);
    const QString nome = Impostazioni::AvvisoScadenzaPraticantiGG.nome.toString();
    prova.impostazioni.ScriviByNome(nome, u"mai"_s);
    QCOMPARE(daCancellare(), scaduto);
    prova.impostazioni.ScriviByNome(nome, u"0"_s);
    QCOMPARE(daCancellare(), QStringList({u"CINQUE"_s, u"DA MESI"_s, u"IERI"_s, u"Praticantato scaduto"_s,
                                          u"Fine pratica"_s, u"Fine pratica"_s}));
}

void TestAutocertificazioni::destinatari()
{
    Ufficio prova;
    prova.inAttesa(u"ROSSI"_s, u"IMOLA"_s, {{u"titolo_studio"_s, u"POLITECNICO"_s}});
    const auto compila = [](Pilota &finestra, const QString &casella, QStringView nome) {
        finestra.premi(u"cmdInserisce");
        finestra.scrivi(casella, nome);
        finestra.scrivi(u"s_mskIndirizzo", u"via roma");
        finestra.scrivi(u"s_mskCap", u"10100");
    };
    Pilota istituti(prova.sessione, u"frmIstitutiAutocert");
    prova.dialogo.rispondi(Risposta::Si);
    istituti.premi(u"cmdCancella");
    QVERIFY(prova.dialogo.detti().last().startsWith(u"L'istituto è utilizzato"));
    compila(istituti, u"s_mskIstituto"_s, u"politecnico");
    istituti.scrivi(u"s_mskCitta", u"bari");
    istituti.premi(u"cmdConferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"L'istituto è già presente in archivio!"_s});
    istituti.scrivi(u"s_mskIstituto", u"liceo");
    istituti.premi(u"cmdConferma");
    QCOMPARE(prova.db.valore(u"SELECT id FROM istituti WHERE istituto = 'LICEO'"_s).toInt(), 8);

    Pilota comuni(prova.sessione, u"frmComuniAutocert");
    compila(comuni, u"s_mskComune"_s, u"atlantide");
    QVERIFY(!comuni.attivo(u"a_mskPec"));
    comuni.premi(u"cmdConferma");
    QCOMPARE(comuni.fuoco(), u"s_mskCA"_s);
    comuni.scrivi(u"s_mskCA", u"anagrafe");
    prova.dialogo.rispondi(Risposta::Si);
    comuni.premi(u"cmdConferma");
    QVERIFY(prova.dialogo.detti().last().startsWith(u"Comune non trovato"));
    QCOMPARE(comuni.colonna(u"grdComuni", u"comune"), QStringList({u"ATLANTIDE"_s, u"IMOLA"_s}));
}

PROVA(TestAutocertificazioni)
#include "test_checks.moc"
