#include "core/setting_names.h"
#include "mail/labels/booking/bookings.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_entries.h"
#include "support/test_main.h"

using namespace Etichette;
using Spedizione::Coda;

class TestPrenotazioni : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void gruppiEStudi();
    void canaliPossibili();
    void allaFinestraDiInvio();
    void dallaCoda();
    void cancellazioni();
    void costi();

private:
    QString righe(const QString &sql) { return colonnaDi(m_prova->db, sql).join(u' '); }
    QString prenotate()
    {
        return righe(
            u"SELECT progressivo || classe || cd_matr || tipo_posta FROM etichette_prenotate ORDER BY progressivo"_s);
    }
    void prenota(const QString &classe, const RichiestaEtichette &richiesta, QStringView opzione);

    std::unique_ptr<RegistroProva> m_prova;
};

void TestPrenotazioni::init()
{
    m_prova = std::make_unique<RegistroProva>();
    for (const QString &cognome : {u"Verdi"_s, u"Bianchi"_s, u"Neri"_s})
        m_prova->iscritto(cognome, u"Anna"_s);
    m_prova->db.eseguiTutti(u"INSERT INTO enti (cd_ente, ds_ente) VALUES (1, 'Comune');"
                            "INSERT INTO gruppi (cd_gruppo, ds_descrizione) VALUES (1, 'Catasto');"
                            "INSERT INTO componenti (cd_gruppo, cd_classe, cd_matr) VALUES (1, 'C', 1), (1, 'E', 1);"
                            "INSERT INTO associati (cd_gruppo, ds_descrizione) VALUES (1, 'Studio Tre');"
                            "INSERT INTO componenti_associati (cd_gruppo, cd_classe, cd_matr, dt_cessazione) "
                            "VALUES (1, 'C', 1, NULL), (1, 'C', 2, NULL), (1, 'C', 3, '2020-01-01')"_s);
    m_prova->impostazioni.ScriviByNome(u"VekMailFaxDB"_s, u"1"_s, u"posta.mdb"_s);
}

void TestPrenotazioni::prenota(const QString &classe, const RichiestaEtichette &richiesta, QStringView opzione)
{
    Pilota finestra(m_prova->sessione, u"frmetic", {.classe = classe, .dati = richiesta});
    QVERIFY(!finestra.attivo(u"butConferma"));
    finestra.scegli(u"optTipoSpedizione", opzione);
    finestra.premi(u"butConferma");
}

void TestPrenotazioni::gruppiEStudi()
{
    prenota(u"G"_s, {.chiavi = {1}}, u"Etichette Raccomandata");
    prenota(u"A"_s, {.chiavi = {1}, .associati = RichiestaEtichette::SoloComponenti}, u"Etichette Assicurata");
    prenota(u"A"_s, {.chiavi = {1, 9}, .associati = RichiestaEtichette::SoloStudi}, u"Etichette Posta prioritaria");
    QCOMPARE(prenotate(), u"1G1R 2C1R 3E1R 4C2A 5C1A 6A1OR");
    QCOMPARE(m_prova->dialogo.detti().at(1),
             u"Etichette prenotate: 2.\nIn attesa di stampa, con il pulsante \"Etichette\": 5.");
    QCOMPARE(righe(u"SELECT DISTINCT costo || '/' || data_sped FROM etichette_prenotate"_s),
             u"560/2026-03-16 580/2026-03-16 60/2026-03-16");

    // Who is in two groups is written to once, and the dead are not.
    m_prova->db.eseguiTutti(
        u"DELETE FROM etichette_prenotate; UPDATE ragioniere SET fl_decesso = 'S' WHERE cd_matr = 2;"
        "INSERT INTO gruppi (cd_gruppo, ds_descrizione) VALUES (2, 'Giovani');"
        "INSERT INTO componenti (cd_gruppo, cd_classe, cd_matr) VALUES (2, 'C', 2), (2, 'C', 1)"_s);
    prenota(u"G"_s, {.chiavi = {1, 2}}, u"Etichette Raccomandata");
    QCOMPARE(prenotate(), u"1G1R 2C1R 3E1R 4G2R");
    const QString escluso = u"Non si scrive a chi è deceduto:\nBianchi Anna"_s;
    QCOMPARE(m_prova->dialogo.detti().value(0), escluso);
    prenota(u"C"_s, {.chiavi = {3, 2, 3}}, u"Etichette Raccomandata"); // whose reminders are two letters
    QCOMPARE(prenotate(), u"1G1R 2C1R 3E1R 4G2R 5C3R 6C3R");
    QCOMPARE(m_prova->dialogo.detti().value(0), escluso);
    prenota(u"C"_s, {.chiavi = {2}}, u"Etichette Raccomandata"); // to his heirs
    QVERIFY(prenotate().endsWith(u"7C2R") && !m_prova->dialogo.detti().contains(escluso));

    prenota(u"Z"_s, {.chiavi = {1}}, u"Posta Elettronica");
    QCOMPARE(m_prova->dialogo.detti(), QStringList{u"Attenzione: codice di elaborazione non impostato!"_s});
}

void TestPrenotazioni::canaliPossibili()
{
    const auto possibili = [this](const QString &classe, RichiestaEtichette::Origine origine) {
        Pilota finestra(m_prova->sessione, u"frmetic",
                        {.classe = classe, .dati = RichiestaEtichette{.origine = origine}});
        QString segni;
        for (const QRadioButton *opzione : finestra.finestra()->findChildren<QRadioButton *>())
            segni += opzione->isEnabled() ? u'x' : u'-';
        return segni;
    };
    QCOMPARE(possibili(u"C"_s, RichiestaEtichette::Elenco), u"xxxxxxxx");
    QCOMPARE(possibili(u"P"_s, RichiestaEtichette::Elenco), u"xxxx-xx-");
    QCOMPARE(possibili({}, RichiestaEtichette::Coda), u"xxxx----");
    m_prova->impostazioni.imposta(Impostazioni::VekMailFax, false);
    QCOMPARE(possibili(u"C"_s, RichiestaEtichette::Elenco), u"xxxx----");
}

void TestPrenotazioni::allaFinestraDiInvio()
{
    const Controfigura invio(u"frmVekMailFax");
    const QString report = m_prova->sessione.cartelle.dati + u"stampe/distracc.rpt"_s;
    prenota(u"C"_s, {.chiavi = {3, 99}, .parametri = u"Tipo=P"_s, .generaAllegati = report},
            u"Posta Elettronica Certificata");
    QCOMPARE(invio.ricevuto().operazione, u"C");
    QCOMPARE(invio.ricevuto().dati.come<Spedizione::ReportDaAllegare>().percorso, report);
    prenota(u"A"_s, {.chiavi = {1}}, u"Fax");
    QVERIFY(invio.ricevuto().dati.come<Spedizione::ReportDaAllegare>().percorso.isEmpty());
    QCOMPARE(
        righe(u"SELECT elenco || TIPO || tClasse || ds_dest || COALESCE(Parametri, '') FROM tmpMailFax ORDER BY ID"_s),
        u"1CCNeri AnnaTipo=P 2FAStudio Tre 2FCBianchi Anna 2FCVerdi Anna");
    QCOMPARE(prenotate(), u"");
}

void TestPrenotazioni::dallaCoda()
{
    for (const Coda::Tabella tabella : {Coda::tmpMailFax, Coda::tmppf}) {
        Coda coda(m_prova->sessione, tabella);
        coda.consegna({{u"C"_s, 3, {}, u'P'}});
        coda.consegna(
            {{u"C"_s, 1, {}, u'P'}, {u"C"_s, 2, {}, u'E'}, {u"E"_s, 1, {}, u'P'}, {u"C"_s, 3, u"ROSSI UGO"_s, u'P'}});
        const RichiestaEtichette richiesta{.origine = RichiestaEtichette::Coda, .vecchiaCoda = tabella == Coda::tmppf};

        m_prova->db.eseguiTutti(u"DELETE FROM etichette_prenotate; CREATE TEMP TRIGGER guasto BEFORE INSERT ON "
                                "etichette_prenotate WHEN new.classe = 'E' BEGIN SELECT RAISE(ABORT, 'no'); END"_s);
        m_prova->dialogo.detti();
        prenota({}, richiesta, u"Etichette Raccomandata AR");
        QCOMPARE(m_prova->dialogo.detti().size(), 1);
        QCOMPARE(prenotate(), u"");
        QCOMPARE(coda.conta(), 4);

        m_prova->db.eseguiTutti(u"DROP TRIGGER guasto"_s);
        prenota({}, richiesta, u"Etichette Raccomandata AR");
        QCOMPARE(prenotate(), u"1C1AR 2E1AR");
        QVERIFY(m_prova->dialogo.detti().value(0).endsWith(u"ROSSI UGO")); // his key is NERI's by now
        QCOMPARE(coda.conta(), 2);
        QCOMPARE(Coda(m_prova->sessione, tabella, coda.elenco() - 1).conta(), 1);
    }
}

void TestPrenotazioni::cancellazioni()
{
    PrenotaDaElenco(m_prova->sessione, u"C"_s, {.chiavi = {1, 2, 3}}, u"R"_s);
    PrenotaDaElenco(m_prova->sessione, u"G"_s, {.chiavi = {1}}, u"OR"_s);
    Pilota tutte(m_prova->sessione, u"frmetch3", {.operazione = ogniTipo});
    QCOMPARE(tutte.colonna(u"Grid1", u"destinatario").mid(2, 2), QStringList({u"NERI ANNA"_s, u"CATASTO"_s}));
    tutte.seleziona(u"Grid1", {2, 3});
    m_prova->dialogo.rispondi(Risposta::Si);
    tutte.premi(u"cancella");
    QCOMPARE(prenotate(), u"1C1R 2C2R 3C1OR 4E1OR");

    // Another workstation deletes the first one: number 2 now means somebody else.
    elimina(m_prova->db, {{1, u"C"_s, 1, u"R"_s, {}}});
    tutte.seleziona(u"Grid1", {1});
    m_prova->dialogo.rispondi(Risposta::Si);
    tutte.premi(u"cancella");
    QVERIFY(m_prova->dialogo.detti().last().contains(u"da un altro utente"));
    QCOMPARE(prenotate(), u"1C2R 2C1OR 3E1OR");
    QCOMPARE(tutte.righe(u"Grid1"), 3);
    tutte.chiudi();

    Pilota menu(m_prova->sessione, u"frmetch");
    QCOMPARE(menu.testo(u"nrecord"), u"3");
    menu.scegli(u"Option3D1", u"Raccomandata");
    menu.quandoSiApre(u"frmetch3", [this](Pilota &sue) {
        elimina(m_prova->db, {{1, u"C"_s, 2, u"R"_s, {}}}); // a colleague booked the wrong one, and has printed neither
        PrenotaDaElenco(m_prova->sessione, u"C"_s, {.chiavi = {1}}, u"R"_s);
        m_prova->dialogo.rispondi(Risposta::Si);
        sue.premi(u"cancellatutto");
        QVERIFY(m_prova->dialogo.detti().last().contains(u"da un altro utente"));
        QCOMPARE(prenotate(), u"1C1OR 2E1OR 3C1R");
        m_prova->dialogo.rispondi(Risposta::Si);
        sue.premi(u"cancellatutto");
        QVERIFY(!sue.attivo(u"cancella"));
    });
    menu.premi(u"cmdlista");
    QCOMPARE(prenotate(), u"1C1OR 2E1OR");
    QCOMPARE(menu.testo(u"nrecord"), u"0");
    QVERIFY(!menu.attivo(u"cmdstampa"));
}

void TestPrenotazioni::costi()
{
    m_prova->db.esegui(u"DELETE FROM costi_ufficio"_s);
    PrenotaDaElenco(m_prova->sessione, u"C"_s, {.chiavi = {1, 2}}, u"R"_s);
    Pilota elenco(m_prova->sessione, u"frmetch3", {.operazione = ogniTipo});
    elenco.apriCella(u"Grid1", 1, u"cd_matr"); // opens nothing
    elenco.quandoSiApre(u"frmetch4", [](Pilota &costo) {
        QVERIFY(!costo.attivo(u"txtracc0"));
        costo.scrivi(u"costo", u"7,10");
        costo.premi(u"cmdconferma");
        QCOMPARE(costo.testo(u"lcosti4"), u"12,70");
    });
    elenco.apriCella(u"Grid1", 1, u"costo");
    QCOMPARE(elenco.cella(u"Grid1", 1, u"costo"), u"7,10");

    elenco.quandoSiApre(u"frmetch4", [](Pilota &standard) {
        QCOMPARE(standard.testo(u"txtracc1"), u"6,20");
        standard.scrivi(u"txtracc0", u"6");
        standard.premi(u"cmdconferma");
    });
    elenco.premi(u"affranca");
    PrenotaDaElenco(m_prova->sessione, u"C"_s, {.chiavi = {3}}, u"R"_s);
    QCOMPARE(righe(u"SELECT costo FROM etichette_prenotate"_s), u"560 710 600");
}

PROVA(TestPrenotazioni)
#include "test_bookings.moc"
