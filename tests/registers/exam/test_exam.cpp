#include "platform/sheets/sheet_reader.h"
#include "platform/values/files.h"
#include "prints/data/report_printing.h"
#include "registers/exam/exams.h"
#include "registers/exam/participants.h"
#include "registers/lists/requests.h"
#include "registers/trainees/trainee_fixture.h"
#include "support/driver.h"
#include "support/sample_pdf.h"
#include "support/stand_in.h"
#include "support/test_main.h"

class TestEsame : public QObject
{
    Q_OBJECT

private slots:
    void dallEsameAllEsito();
    void chiVieneProposto();
    void lEsitoETuttoONiente();
    void esconoSoloLeRichieste();
    void ilModoDelRicalcolo();
    void gliAmmessi();
    void iRequisiti();
};

namespace {

const QString iscritti =
    u"SELECT cd_matr FROM esami_abilitazione_praticanti WHERE ID_esami_abilitazione > 1 ORDER BY 1"_s;

// Exam 1 is past: 3 passed it, 2 did not.
struct Prova : RegistroPraticanti
{
    Prova()
    {
        const auto finisce = [](const char *data) { return QVariantMap{{u"dt_fine_pratica"_s, giorno(data)}}; };
        praticante(1, u"D'AMICO"_s, finisce("01/01/2026"));
        praticante(2, u"BINI"_s, finisce("30/09/2026"));
        praticante(3, u"CORSI"_s, finisce("01/02/2026"));
        praticante(4, u"TARDI"_s, finisce("01/10/2026"));
        praticante(-1, u"ESTE"_s, {{u"cd_stato_corr"_s, u"NI"_s}, {u"dt_fine_pratica"_s, giorno("01/03/2026")}});
        db.eseguiTutti(u"INSERT INTO istituti (istituto, citta) VALUES ('ITI', 'IMOLA');"
                       "INSERT INTO esami_abilitazione (ID, DataEsame) VALUES (1, '2025-10-15');"
                       "INSERT INTO esami_abilitazione_praticanti (ID_esami_abilitazione, cd_matr, cd_promosso) "
                       "VALUES (1, 3, 'S'), (1, 2, 'N')"_s);
    }

    QString esito(int chiave)
    {
        return db
            .valore(u"SELECT printf('%d|%d|%s|%s|%s|%s|%s', fl_esito_esame, cd_abilitazione, voto_esame, "
                    "ds_sessione_esame, dt_esame, ds_istituto_esame, ds_prov_abil) FROM praticante WHERE cd_matr = ?"_s,
                    chiave)
            .toString();
    }
    QString stampato(const Report &report)
    {
        Stampe::stampa(sessione, report, {}, false, nullptr);
        return testoDelPdf(leggiFile(dialogo.stampati().at(0).pdf));
    }
    void conferma(Pilota &finestra, const Pilota::Nome &pulsante = u"cmdConferma")
    {
        dialogo.rispondi(Risposta::Si);
        finestra.premi(pulsante);
    }
};

} // namespace

void TestEsame::dallEsameAllEsito()
{
    Prova prova;
    const Controfigura scelta(u"RicPrat", Passaggio{.classe = u"P"_s, .cdMatr = -1, .confermato = true});
    Pilota esami(prova.sessione, u"frmEsami_Abilitazione");
    esami.premi(u"cmdNuovo");
    esami.scrivi(u"DataOrdinanza", u"02/05/2026");
    esami.premi(u"cmdConferma");
    QCOMPARE(prova.dialogo.detti(), {u"Indicare la data dell'Esame!"_s});
    esami.scrivi(u"DataEsame", u"15/10/2026");
    esami.scegli(u"Istituto1", u"ITI");
    prova.conferma(esami);
    esami.scrivi(u"txtFinePraticaDal", u"01/01/2026");
    esami.scrivi(u"txtFinePraticaAl", u"30/09/2026");
    prova.conferma(esami, u"cmdElabora");
    QCOMPARE(prova.testi(iscritti).join(u' '), u"1 2");
    QVERIFY(!esami.visibile(u"cmdElabora"));

    esami.premi(u"cmdAggiungi");
    esami.premi(u"cmdAggiungi");
    QVERIFY(prova.dialogo.detti().last().contains(u"è già candidato"));
    QCOMPARE(esami.colonna(u"dbgIscrittiEsame", u"NumIscrizione").join(u' '), u"2 1 Esterno");
    prova.conferma(esami, u"cmdTogli");
    QCOMPARE(prova.testi(iscritti).join(u' '), u"1 2");

    esami.apriRiga(u"dbgIscrittiEsame", 1);
    QCOMPARE(esami.testo(u"txtIscritto"), u"D'AMICO MARIO (1)");
    esami.premi(u"cmdModificaScheda");
    esami.scrivi(u"votazione", u"88");
    esami.scegli(u"cd_promosso", u"Promosso");
    prova.conferma(esami);
    QCOMPARE(prova.esito(1), u"1|1|88|2026|2026-10-15|ITI|IMOLA");

    Pilota suoi(prova.sessione, u"frmEsami_Abilitazione", {.classe = u"P"_s, .cdMatr = 1});
    QCOMPARE(suoi.righe(u"dbgRicerca"), 1);
    suoi.premi(u"cmdModificaScheda");
    suoi.scegli(u"cd_promosso", u" ");
    prova.conferma(suoi);
    QCOMPARE(prova.esito(1), u"0|0|||||");

    prova.conferma(esami, u"cmdElimina");
    QCOMPARE(prova.testi(iscritti), QStringList());
    QCOMPARE(esami.righe(u"dbgIscrittiEsame"), 2); // those of the other exam
}

void TestEsame::chiVieneProposto()
{
    Prova prova;
    prova.db.eseguiTutti(u"UPDATE praticante SET dt_inizio_pratica = NULL, dt_iscrizione = NULL WHERE cd_matr = -1;"
                         "UPDATE praticante SET dt_inizio_pratica = '2012-08-15', fl_relaz2 = 1 WHERE cd_matr = 1;"
                         "UPDATE praticante SET dt_inizio_pratica = '2012-08-16' WHERE cd_matr = 2"_s);
    const QDate dal(2026, 1, 1);
    const QDate al(2026, 9, 30);
    const std::pair<Esami::Criteri, QString> casi[]{{{dal, al, true}, u"-1 1 2"_s},
                                                    {{dal, al, false, {2}}, u"1"_s},
                                                    {{dal, al, false, {}, dal}, u"1 2"_s},
                                                    {{dal, al, true, {}, dal, al}, u"-1 1"_s}};
    for (const auto &[criteri, attesi] : casi) {
        QStringList chiavi = QVariant(Esami::ammissibili(prova.db, 2, criteri)).toStringList();
        chiavi.sort();
        QCOMPARE(chiavi.join(u' '), attesi);
    }
    prova.db.esegui(u"UPDATE praticante SET cd_fiscale = 'BNIMRA' WHERE cd_matr = 2"_s);
    prova.iscritto(u"BINI"_s, u"MARIO"_s, {{u"cd_fiscale"_s, u"BNIMRA"_s}, {u"Set"_s, u"B"_s}});
    QCOMPARE(Esami::ammissibili(prova.db, 2, {dal, al}), QVariantList({1, 2}));
    prova.db.esegui(u"UPDATE ragioniere SET \"Set\" = 'A'"_s);
    QCOMPARE(Esami::ammissibili(prova.db, 2, {dal, al}), QVariantList{1});
    prova.db.esegui(u"UPDATE esami_abilitazione SET Istituto1 = 'ITI', Istituto3 = 'ITG'"_s);
    QCOMPARE(Esami::iscrivi(prova.db, 1, {1, 2}), 1);
    QCOMPARE(prova.testi(u"SELECT COUNT(istituto) FROM esami_abilitazione_praticanti"_s), {u"0"_s});
}

void TestEsame::lEsitoETuttoONiente()
{
    Prova prova;
    prova.db.eseguiTutti(
        u"CREATE TEMP TRIGGER guasto BEFORE UPDATE ON praticante BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
    Record scheda = *Esami::candidati(1).leggi(prova.db, 2);
    QVERIFY_THROWS_EXCEPTION(Errore, Esami::salvaScheda(prova.db, scheda, {{u"cd_promosso"_s, u"S"_s}}));
    QCOMPARE(Esami::candidati(1).leggi(prova.db, 2)->testo(u"cd_promosso"), u"N");
    Esami::salvaScheda(prova.db, scheda, {{u"votazione"_s, u"40"_s}}); // a mark alone doesn't reach the trainee
    prova.db.eseguiTutti(u"DROP TRIGGER guasto; UPDATE praticante SET cd_abilitazione = 3, dt_esame = '2020-11-05'"_s);
    Esami::salvaScheda(prova.db, scheda, {{u"cd_promosso"_s, u"X"_s}}); // he is qualified from elsewhere
    QCOMPARE(prova.riga(2).data(u"dt_esame"), QDate(2020, 11, 5));
}

void TestEsame::esconoSoloLeRichieste()
{
    Prova prova;
    const QString file = prova.sessione.cartelle.database + u"l'esame.XLS"_s;
    scriviFile(file, "vecchio");
    QVERIFY_THROWS_EXCEPTION(Rifiuto, Esami::EsportaEsamePartecipanti(prova.db, 1, file));
    QCOMPARE(leggiFile(file), "vecchio");

    Esami::iscrivi(prova.db, 1, {-1});
    prova.db.esegui(u"UPDATE esami_abilitazione_praticanti SET dt_invio_richiesta = '2026-06-01', "
                    "commissione = IIF(cd_matr = 2, 'L''A', 'B') WHERE cd_matr <> 3"_s);
    Pilota esporta(prova.sessione, u"frmExportEsami", {.riga = 1});
    esporta.scrivi(u"txtFile", u"esame.xlsx");
    esporta.premi(u"cmdAvvio");
    QCOMPARE(prova.dialogo.detti(), {u"Il nome del file non è corretto!"_s});
    esporta.scrivi(u"txtFile", file);
    esporta.premi(u"cmdAvvio");
    QVERIFY(!esporta.attivo(u"cmdAvvio"));
    const Foglio foglio = Foglio::leggi(file);
    QCOMPARE(foglio.colonne.size(), 19);
    QCOMPARE(foglio.righe.size(), 2u);
    QCOMPARE(foglio.testo(0, foglio.colonna(u"Tipo")), u"Requisito in corso di maturazione");
    QCOMPARE(foglio.testo(0, foglio.colonna(u"Esito")), u"Non promosso");
    QCOMPARE(foglio.data(1, foglio.colonna(u"Data Fine Pratica")), QDate(2026, 3, 1));
    QCOMPARE(foglio.testo(1, foglio.colonna(u"NumIscrizione")), u"Esterno");

    const QString tutti = prova.stampato(Esami::perMinistero(prova.sessione, 1, {}));
    QVERIFY2(tutti.contains(u"BINI") && tutti.contains(u"ESTE") && !tutti.contains(u"CORSI"), qPrintable(tutti));
    const QString una = prova.stampato(Esami::perMinistero(prova.sessione, 1, u"L'A"_s));
    QVERIFY2(una.contains(u"Commissione L'A") && una.contains(u"BINI") && !una.contains(u"ESTE"), qPrintable(una));
    QVERIFY2(una.contains(u"Esame del 15/10/2025") && !una.contains(u"- Esame"), qPrintable(una));
    const QString nessuno = prova.stampato(Esami::perMinistero(prova.sessione, 1, u"Z"_s));
    QVERIFY2(nessuno.contains(u"Nessuna richiesta") && !nessuno.contains(u"Ordinanza"), qPrintable(nessuno));
}

void TestEsame::ilModoDelRicalcolo()
{
    Prova prova;
    Pilota esami(prova.sessione, u"frmEsami_Abilitazione");
    esami.premi(u"mnuRicalcolo");
    QCOMPARE(esami.testo(u"optCalcolo"), u"Calcolo in giorni"); // as the edition counts
    esami.scegli(u"optCalcolo", u"Calcolo in mesi");
    prova.conferma(esami, u"cmdRicalcola");
    const QString scritte = u"SELECT Valore FROM VekGenerali WHERE Nome LIKE 'CalcoloIn%Pratica' ORDER BY Nome"_s;
    QCOMPARE(prova.testi(scritte).join(u' '), u"0 1");
    QCOMPARE(prova.riga(1).data(u"dt_fine_pratica").year(), 2021);
    Esami::ricalcolaScadenze(prova.sessione, u"G"_s);
    QCOMPARE(prova.testi(scritte), {u"1"_s});
    esami.premi(u"mnuRicalcolo");
    QCOMPARE(esami.testo(u"optCalcolo"), u"Calcolo in giorni");

    prova.db.eseguiTutti(u"UPDATE praticante SET dt_fine_pratica = NULL;"
                         "CREATE TEMP TRIGGER guasto BEFORE UPDATE OF dt_fine_pratica ON praticante "
                         "BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
    prova.dialogo.detti();
    esami.scegli(u"optCalcolo", u"Calcolo in mesi");
    prova.conferma(esami, u"cmdRicalcola");
    const QString detto = prova.dialogo.detti().join(u' ');
    QVERIFY2(detto.contains(u"guasto") && !detto.contains(u"terminata"), qPrintable(detto));
    QCOMPARE(prova.testi(scritte), {u"1"_s});
}

void TestEsame::gliAmmessi()
{
    Prova prova;
    prova.db.eseguiTutti(u"UPDATE praticante SET fl_compiuto_tirocinio = 1;" // their dates stay as they are
                         "UPDATE praticante SET cd_abilitazione = 1 WHERE cd_matr = 3"_s);
    const int gia = prova.praticante(5, u"FATTI"_s, {{u"dt_fine_pratica"_s, giorno("01/03/2026")}});
    prova.iscritto(u"FATTI"_s, u"MARIO"_s, {{u"cd_fiscale"_s, u"FTTMRA"_s}});
    prova.db.esegui(u"UPDATE praticante SET cd_fiscale = 'FTTMRA', fl_compiuto_tirocinio = 1 WHERE cd_matr = ?"_s, gia);
    const Controfigura etichette(u"frmetic");
    Pilota ammessi(prova.sessione, u"frmStatEsamiAbilit");
    ammessi.scrivi(u"mskDataEsame", u"01/10/2026");
    ammessi.premi(u"optNome");
    ammessi.premi(u"cmdTrova");
    ammessi.premi(u"cmdEtichette");
    QCOMPARE(etichette.ricevuto().dati.come<RichiestaEtichette>().chiavi, QList({2, 1, -1}));
    const QString pagina = prova.stampato(Stampe::apriElenco(prova.sessione, u"elprat_abil.rpt"_s, u"P"));
    QVERIFY2(pagina.contains(QRegularExpression(u"(?s)01/10/2026.*BINI.*D'AMICO.*ESTE"_s)), qPrintable(pagina));
    ammessi.scrivi(u"mskDataInizio", u"01/03/2026");
    ammessi.premi(u"cmdTrova");
    QCOMPARE(ammessi.testo(u"lblNumAmmessi"), u"Praticanti ammessi: 2");
    prova.db.esegui(u"UPDATE ragioniere SET \"Set\" = 'B'"_s);
    ammessi.premi(u"cmdTrova");
    QCOMPARE(ammessi.testo(u"lblNumAmmessi"), u"Praticanti ammessi: 3");
}

void TestEsame::iRequisiti()
{
    Prova prova;
    Pilota requisiti(prova.sessione, u"frmRequisitiPrat");
    for (const auto *testo : {u"Corso", u" Corso "}) {
        requisiti.premi(u"cmdInserisce");
        requisiti.scrivi(u"txtDescrizione", testo);
        requisiti.premi(u"cmdConferma");
    }
    requisiti.premi(u"cmdAnnulla");
    prova.db.esegui(u"UPDATE praticante SET cd_requisito = 1 WHERE cd_matr = -1"_s);
    requisiti.premi(u"cmdCancella");
    QCOMPARE(prova.dialogo.detti(), QStringList({u"Il requisito è già presente in archivio!"_s,
                                                 u"Il requisito è utilizzato. Cancellazione annullata."_s}));
}

PROVA(TestEsame)
#include "test_exam.moc"
