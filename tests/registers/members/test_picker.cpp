#include "registers/common/status/status_engine.h"
#include "registers/lists/requests.h"
#include "registers/members/search/criteria_more.h"
#include "registers/members/search/picker.h"
#include "support/driver.h"
#include "support/flashes.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestScelta : public QObject
{
    Q_OBJECT

private slots:
    void chiSiTrova_data();
    void chiSiTrova();
    void inOrdineAlfabetico();
    void ilNumeroDelleCarte();
    void restituisceIlMembro();
    void senzaSceltaNonRestituisceNulla();
    void selezioneAvanzataTogliePersone();
    void altriCriteri_data();
    void altriCriteri();
    void finestraAltriCriteri();
    void nonIscrittiAllaCassa();
    void caratteriJolly();
    void bastaIlDirittoDiChiLaApre();
    void elencoSpecialeSenzaRegistri();
    void ilSorteggioArrivaAllaStampa();
    void senzaScarico();
};

namespace {

struct Prova : RegistroProva
{
    Prova()
    {
        anna = iscritto(u"ROSSI"_s, u"ANNA"_s);
        const int ugo = iscritto(u"VERDI"_s, u"UGO"_s);
        const int ida = iscritto(u"NERI"_s, u"IDA"_s);
        for (const auto &[membro, tipo, motivo] :
             {std::tuple(ugo, u"IS"_s, u"SO"_s), std::tuple(ida, u"CA"_s, u"RI"_s)})
            db.inserisci(u"status_ragioniere"_s, {{u"cd_matr"_s, membro},
                                                  {u"cd_evento"_s, u"AL"_s},
                                                  {u"cd_tip_evento"_s, tipo},
                                                  {u"cd_mot_evento"_s, motivo},
                                                  {u"dt_evento"_s, u"2020-01-01"_s},
                                                  {u"dt_dec_canc"_s, u"2020-02-02"_s},
                                                  {u"nr_albo"_s, 1},
                                                  {u"nr_collegio"_s, membro + 100}});
        clsStatus(sessione).ricostruisci();
        db.eseguiTutti(u"INSERT INTO lingue_rag VALUES (1, 1, 1, 1), (1, 2, 2, 1)"_s); // two languages, one row
    }
    QString trovati(const RicercaPersona &ricerca)
    {
        const Condizione sql = ricerca.istruzione(sessione.edizione);
        QStringList nomi;
        for (const Riga &riga : db.righe(sql.testo, sql.valori))
            nomi << riga.testo(u"ds_nome");
        return nomi.join(u' ');
    }
    int anna;
};

} // namespace

void TestScelta::chiSiTrova_data()
{
    QTest::addColumn<QString>("operazione");
    QTest::addColumn<QString>("stato");
    QTest::addColumn<QString>("attesi");
    QTest::newRow("a scelta") << u"GP"_s << u"IS"_s << u"ANNA"_s;
    QTest::newRow("tutti") << u"GP"_s << u""_s << u"IDA ANNA UGO"_s;
    QTest::newRow("iscritti e sospesi") << u"GP"_s << u"I+S"_s << u"ANNA UGO"_s;
    QTest::newRow("reiscrizione") << u"RE"_s << u"IS"_s << u"IDA"_s;
    QTest::newRow("cancellazione") << u"CA"_s << u"CA"_s << u"ANNA UGO"_s;
    QTest::newRow("revoca") << u"RS"_s << u"IS"_s << u"UGO"_s;
}

void TestScelta::chiSiTrova()
{
    QFETCH(QString, operazione);
    QFETCH(QString, stato);
    Prova prova;
    QTEST(prova.trovati({.operazione = operazione, .stato = stato}), "attesi");
    QCOMPARE(prova.trovati({.elencoSpeciale = true, .operazione = operazione, .stato = stato}), QString());
}

void TestScelta::inOrdineAlfabetico()
{
    Prova prova;
    prova.db.eseguiTutti(u"UPDATE ragioniere SET ds_cognome = 'CALÒ' WHERE ds_nome = 'UGO';"
                         "UPDATE ragioniere SET ds_cognome = 'CALZOLARI' WHERE ds_nome = 'IDA'"_s);
    QCOMPARE(prova.trovati({.stato = QString()}), u"UGO IDA ANNA"_s);
    QCOMPARE(prova.trovati({.stato = QString(), .discendente = true}), u"ANNA IDA UGO"_s);
}

void TestScelta::ilNumeroDelleCarte()
{
    RegistroProva prova(u"CARVENTI"_s);
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s,
                   {{u"Set"_s, u"A"_s}, {u"nr_sezione"_s, 12}, {u"SetBis"_s, u"B"_s}, {u"nr_sezioneBis"_s, 5}});
    for (const auto &[numero, trovati] : {std::pair(12, 1), {5, 1}, {101, 0}}) {
        const Condizione sql = RicercaPersona{.numero = numero}.istruzione(prova.sessione.edizione);
        const auto righe = prova.db.tutte(sql.testo, sql.valori);
        QCOMPARE(int(righe.size()), trovati);
        QVERIFY(righe.empty() || righe[0].intero(u"numero") == 12);
    }
}

void TestScelta::restituisceIlMembro()
{
    Prova prova;
    Pilota finestra(prova.sessione, u"frm00", {.operazione = u"GP"_s});
    finestra.premi(u"cmdRicerca");
    finestra.tasto(Qt::Key_Return);
    QVERIFY(!finestra.aperta());
    const Passaggio &scelto = finestra.esito();
    QVERIFY(scelto.confermato);
    QCOMPARE(scelto.classe, u"C"_s);
    QCOMPARE(scelto.cdMatr, prova.anna);
    QCOMPARE(scelto.numero, prova.anna + 100);
    QCOMPARE(scelto.nrAlbo, 1);
}

void TestScelta::senzaSceltaNonRestituisceNulla()
{
    Prova prova;
    Pilota finestra(prova.sessione, u"frm00", {.operazione = u"PD"_s});
    finestra.premi(u"cmdRicerca");
    finestra.chiudi();
    QVERIFY(!finestra.esito().confermato);
    QCOMPARE(finestra.esito().cdMatr, 0);

    Pilota sconosciuta(prova.sessione, u"frm00", {.operazione = u"??"_s});
    sconosciuta.premi(u"cmdRicerca");
    sconosciuta.apriRiga(u"GrTable", 0);
    QVERIFY(sconosciuta.aperta());
}

void TestScelta::selezioneAvanzataTogliePersone()
{
    Prova prova;
    Pilota finestra(prova.sessione, u"frm00", {.operazione = u"GP"_s});
    finestra.premi(u"cmdRicerca");
    finestra.premi(u"optZ3");
    finestra.premi(u"cmdRicerca");
    QCOMPARE(finestra.righe(u"GrTable"), 3);
    finestra.quandoSiApre(u"frmSelezioneAvanzata", [](Pilota &selezione) {
        QCOMPARE(selezione.cella(u"lstElenco", 1, u"persona"), u"ROSSI ANNA - 101"_s);
        selezione.segna(u"lstElenco", 1, false);
        selezione.premi(u"cmdPulsanti3");
    });
    finestra.premi(u"cmdSelezioneAvanzata");
    QCOMPARE(finestra.righe(u"GrTable"), 2);
    QVERIFY(!finestra.colonna(u"GrTable", u"cognome_nome").contains(u"ROSSI ANNA"));

    prova.db.esegui(u"UPDATE ragioniere SET ds_nome = NULL"_s); // one name alone
    finestra.premi(u"cmdRicerca");
    QVERIFY(finestra.cella(u"GrTable", 0, u"cognome_nome").startsWith(u"NERI"));
}

void TestScelta::altriCriteri_data()
{
    QTest::addColumn<QString>("prepara");
    QTest::addColumn<AltriCriteri>("criteri");
    const auto riga = [](const char *nome, const QString &prepara, const AltriCriteri &criteri) {
        QTest::newRow(nome) << prepara << criteri;
    };
    const QDate giorno(2020, 6, 1);
    const AltriCriteri::Periodo giugno{giorno, QDate(2020, 6, 30)};
    riga("attività", u"UPDATE ragioniere SET cd_attivita_iva2 = '711210' WHERE cd_matr = 1"_s,
         {.attivita = u"711210"_s});
    riga("lingua", {}, {.uguali = {{u"lingue_rag.cd_lingua"_s, 2}}});
    riga("legge", u"UPDATE ragioniere SET \"legge46/90_2\" = 1 WHERE cd_matr = 1"_s, {.veri = {u"legge46/90_2"_s}});
    riga("818", u"UPDATE ragioniere SET legge818 = 'BO1', dt_delibera818 = '2020-06-30' WHERE cd_matr = 1"_s,
         {.legge818 = true, .sospeso818 = false, .data818 = u"dt_delibera818"_s, .periodo818 = giugno});
    riga("corso per tipo",
         u"INSERT INTO attestati_frequenza (attfreq, tip_attfreq) VALUES ('CORSO', 2); "
         "INSERT INTO attestati_frequenza_dich (cd_matr, attfreq, dt_corso) VALUES (1, 'CORSO', '2020-06-05')"_s,
         {.attestato = {u"Corso"_s, 2, giugno.dal, giugno.al}});
    riga("nascita", u"UPDATE ragioniere SET dt_nascita = '2020-06-01' WHERE cd_matr = 1"_s,
         {.data = AltriCriteri::Nascita, .periodo = {{}, giorno}});
    riga("tesserino",
         u"INSERT INTO tb_tesserini (numero, cd_classe, cd_matr, dt_tesserino, fl_consegnato) VALUES "
         "(1, 'C', 1, '2019-01-01', 0), (2, 'C', 1, '2020-01-01', 1), (3, 'P', 1, '2021-01-01', 0)"_s,
         {.tesserinoConsegnato = true});
}

// Each criterion finds the one member who has been given what it asks for.
void TestScelta::altriCriteri()
{
    QFETCH(QString, prepara);
    QFETCH(AltriCriteri, criteri);
    Prova prova;
    prova.db.eseguiTutti(prepara);
    const Condizione condizione = criteri.condizione(prova.sessione.edizione, false);
    QCOMPARE(prova.trovati({.stato = u""_s, .altriCriteri = condizione}), u"ANNA"_s);
}

void TestScelta::finestraAltriCriteri()
{
    Prova prova;
    prova.db.esegui(u"INSERT INTO attestati_frequenza (attfreq) VALUES ('Deontologia')"_s);
    Pilota finestra(prova.sessione, u"selrag2");
    QVERIFY(finestra.voci(u"ccriterio12").contains(u"Deontologia")); // whatever the type of course
    QVERIFY(!finestra.attivo(u"ricdata0"));
    finestra.premi(u"rdata1"); // cancelled, by effective date
    finestra.premi(u"cmdConferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Data non corretta!\nCampo: Ricerca per date, dal"_s});
    finestra.scrivi(u"ricdata0", u"2/2/2020");
    finestra.premi(u"cmdConferma");
    QVERIFY(finestra.esito().confermato);
    const Condizione condizione = finestra.esito().dati.come<Condizione>();
    QCOMPARE(prova.trovati({.stato = u""_s, .altriCriteri = condizione}), u"IDA"_s);
}

// Found as their records read: one has chosen it, one nothing, one an older state that the record doesn't offer.
void TestScelta::nonIscrittiAllaCassa()
{
    Prova prova;
    prova.db.eseguiTutti(u"UPDATE ragioniere SET iscr_eppi = 2 WHERE ds_nome = 'ANNA';"
                         "UPDATE ragioniere SET iscr_cassa_prev = '8' WHERE ds_nome = 'IDA'"_s);
    Pilota finestra(prova.sessione, u"selrag2");
    finestra.scegli(u"ccriterio11", u"Non iscritto");
    finestra.premi(u"cmdConferma");
    const Condizione condizione = finestra.esito().dati.come<Condizione>();
    QCOMPARE(prova.trovati({.stato = u""_s, .altriCriteri = condizione}), u"ANNA UGO"_s);
}

void TestScelta::caratteriJolly()
{
    Prova prova;
    for (const auto &[cognome, attesi] : {std::pair(u"*er"_s, u"IDA UGO"_s), std::pair(u"?o"_s, u"ANNA"_s),
                                          std::pair(u"%*"_s, QString()), std::pair(u"_o*"_s, QString())})
        QCOMPARE(prova.trovati({.stato = u""_s, .persona = {.cognome = cognome}}), attesi);
    prova.db.esegui(u"UPDATE ragioniere SET ds_cognome = 'NICOLÒ', ds_nome = 'NOÈ' WHERE cd_matr = ?"_s, prova.anna);
    QCOMPARE(prova.trovati({.persona = {.cognome = u"*colo"_s, .nome = u"n?é"_s}}), u"NOÈ"_s);
}

void TestScelta::bastaIlDirittoDiChiLaApre()
{
    Prova prova;
    prova.sessione.utente.livello = u"3"_s;
    prova.sessione.utente.diritti = {{Area::Praticanti, Aprire}};
    const Controfigura etichette(u"frmetic");
    Pilota finestra(prova.sessione, u"frm00", {.operazione = u"RC"_s});
    finestra.premi(u"cmdRicerca");
    QVERIFY(!finestra.attivo(u"ButEticTot"));
    finestra.premi(u"cmdScegli");
    QCOMPARE(finestra.esito().cdMatr, prova.anna);
    QVERIFY(!OperazioneScelta::trova(u"I"_s).possibile(prova.sessione));
}

void TestScelta::elencoSpecialeSenzaRegistri()
{
    Prova prova;
    prova.sessione.collegio.numeroAlbi = 2;
    for (const QString &tabella : {u"stato_attuale"_s, u"status_ragioniere"_s})
        prova.db.aggiorna(tabella, {{u"fl_iscritto_elenco"_s, 1}}, {u"cd_matr = ?"_s, {prova.anna}});
    QCOMPARE(prova.trovati({.elencoSpeciale = true, .nrAlbo = 2}), u"ANNA"_s);
    QVERIFY(Pilota(prova.sessione, u"frm00").visibile(u"anagrafiche"));
    QVERIFY(!Pilota(prova.sessione, u"frm00", {.elencoSpeciale = true}).visibile(u"anagrafiche"));
}

void TestScelta::ilSorteggioArrivaAllaStampa()
{
    Prova prova;
    prova.impostazioni.ScriviByNome(u"SelezioneSorteggio"_s, u"1"_s);
    const Controfigura stampa(u"frmStampeUtenteElenco");
    Pilota finestra(prova.sessione, u"frm00", {.operazione = u"GP"_s});
    finestra.premi(u"optZ3");
    finestra.premi(u"cmdRicerca");
    prova.dialogo.scrivi(u"2"_s);
    prova.dialogo.rispondi(Risposta::Si);
    finestra.quandoSiApre(u"frmSelezioneAvanzata", [](Pilota &selezione) { selezione.premi(u"cmdPulsanti4"); });
    const Lampi lampi;
    finestra.premi(u"cmdSelezioneAvanzata");
    QCOMPARE(lampi.visti, QStringList());
    finestra.premi(u"StampaUtente");
    QVERIFY(stampa.ricevuto().dati.come<ElencoScelto>().descrizione.endsWith(u"sorteggiati: 2"));
    finestra.premi(u"cmdRicerca");
    finestra.premi(u"StampaUtente");
    QCOMPARE(stampa.ricevuto().dati.come<ElencoScelto>().descrizione, QString());
}

void TestScelta::senzaScarico()
{
    for (const QString &edizione : {u"COLLEGIO"_s, u"VESPARIN"_s}) {
        RegistroProva prova(edizione);
        prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
        Pilota finestra(prova.sessione, u"frm00", {.operazione = u"GP"_s});
        finestra.premi(u"cmdRicerca");
        QVERIFY(finestra.visibile(u"StampaUtente"));
        QCOMPARE(finestra.visibile(u"cmdUnloadData"), edizione == u"COLLEGIO");
    }
}

PROVA(TestScelta)
#include "test_picker.moc"
