#include "platform/documents/word_document.h"
#include "registers/fee_notes/fee_note_prints.h"
#include "registers/fee_notes/fee_notes.h"
#include "registers/fee_notes/tariff.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestParcelle : public QObject
{
    Q_OBJECT

private slots:
    void tariffa();
    void unaParcella();
    void ricercaEStudio();
    void comeSiNomina();
};

void TestParcelle::tariffa()
{
    RegistroProva prova;
    QVERIFY(!Tariffa::calcola(prova.db, 1, {}));
    const struct
    {
        QVariantMap altro; // than fee 10, 2 % up to 1.000, 1 % up to 5.000
        int importo;
        int onorari;
        bool curatela = false;
    } casi[]{{{}, 3000, 50},
             {{}, 800, 26},
             {{}, 9000, 70},
             {{}, 25, 10},
             {{}, 75, 12},
             {{{u"sca1"_s, 0}}, 3000, 40},
             {{{u"sca2"_s, 0}, {u"sca3"_s, 5000}, {u"per3"_s, 0.01}}, 3000, 60},
             {{{u"sca1"_s, 1025}}, 1075, 30}, // two halves, each to even
             {{{u"min"_s, 25}, {u"max"_s, 20}}, 1, 20},
             {{{u"min"_s, 25}}, 1, 12, true},
             {{{u"min"_s, 35}}, 1, 18, true}};
    for (const auto &caso : casi) {
        QVariantMap voci{{u"sca1"_s, 1000}, {u"per1"_s, 0.02}, {u"sca2"_s, 5000}, {u"per2"_s, 0.01}};
        voci.insert(caso.altro);
        QVariantMap tariffa{{u"ip_onorari"_s, 10}};
        for (const auto &[nome, valore] : voci.asKeyValueRange())
            tariffa[u"ip_onorari_"_s + nome] = valore;
        prova.db.esegui(u"DELETE FROM tb_parcelle"_s);
        Tariffa::salva(prova.db, tariffa);
        QCOMPARE(
            Tariffa::calcola(prova.db, caso.importo, caso.curatela ? u"Curatele fallimentari"_s : QString())->onorari,
            caso.onorari);
    }
}

void TestParcelle::unaParcella()
{
    RegistroProva prova;
    const int rossi = prova.iscritto(u"ROSSI"_s, u"MARIO"_s, {{u"cd_titolo"_s, {}}});
    prova.db.eseguiTutti(u"INSERT INTO tb_lavori (cd_lavoro, ds_lavoro) VALUES (2, 'Perizie');"
                         "INSERT INTO associati (cd_gruppo, ds_descrizione) VALUES (1, 'ALTRUI');"
                         "INSERT INTO componenti_associati (cd_gruppo, cd_classe, cd_matr) VALUES (1, 'S', 1)"_s);
    QVERIFY(NoteParcella::iscritto(prova.db, rossi)->nullo(u"ds_descrizione"));
    Controfigura iscritti(u"frm00");
    Controfigura scelta(u"scegli", Passaggio{.cdMatr = rossi, .confermato = true});
    Pilota parcelle(prova.sessione, u"Parcelle");
    const auto scrivi = [](Pilota &finestra, const QString &coppie) {
        for (const QString &coppia : coppie.split(u' '))
            finestra.scrivi(coppia.section(u'=', 0, 0), coppia.section(u'=', 1));
    };
    parcelle.quandoSiApre(u"frmonorari", [&](Pilota &tariffa) {
        scrivi(tariffa, u"ip_onorari=10 ip_onorari_sca1=1.000 ip_onorari_sca2=5.000 ip_onorari_per1=2,00 "
                        "ip_onorari_per2=x ip_spese=30 ip_bollo=2"_s);
        tariffa.premi(u"cmdConferma");
        QCOMPARE(prova.dialogo.detti(), {u"Attenzione! Percentuale non corretta!"_s});
        tariffa.scrivi(u"ip_onorari_per2", u"1");
        tariffa.premi(u"cmdConferma");
    });
    parcelle.premi(u"mnuTariffa");

    parcelle.premi(u"CmdTrova");
    const auto compila = [&] {
        parcelle.premi(u"CmdInserisci");
        parcelle.scegli(u"tipologia", u"Curatele fallimentari");
        scrivi(parcelle, u"nr_prot=12/A nr_parcella=7 dt_parcella=01/02/2026 dt_domanda=03/02/2026 ip_parcella=3.000 "
                         "ds_ragsoc=d'amico ds_ind=via ds_loc=imola nr_ricevuta=1 dt_ricevuta=05/02/2026 "
                         "nr_ricevuta2=2 dt_ricevuta2=06/02/2026"_s);
    };
    compila();
    QCOMPARE(parcelle.testo(u"ip_onorari"), u"25");
    // Another kind of work changes what was proposed, not what was typed.
    parcelle.scrivi(u"ip_spese", u"31");
    parcelle.scegli(u"tipologia", u"Perizie");
    QCOMPARE(parcelle.testo(u"ip_onorari"), u"50");
    QCOMPARE(parcelle.testo(u"ip_spese"), u"31");
    parcelle.scegli(u"tipologia", u"Curatele fallimentari");
    parcelle.scrivi(u"ip_spese", u"30");
    const QString rifiuti[][3]{{u"nr_prot"_s, u"A12"_s, u"Il numero di protocollo è obbligatorio!"_s},
                               {u"dt_liquida"_s, u"31/02/2026"_s, u"Data non valida!\nCampo: Data Liquidaz."_s},
                               {u"ip_spese"_s, u"3,0,0"_s, u"Importo non valido!\nCampo: Importo Spese"_s}};
    for (const auto &[campo, errato, detto] : rifiuti) {
        const QString giusto = parcelle.testo(campo);
        parcelle.scrivi(campo, errato);
        parcelle.premi(u"CmdConferma");
        QCOMPARE(prova.dialogo.detti(), {detto});
        QCOMPARE(parcelle.fuoco(), campo);
        parcelle.scrivi(campo, giusto);
    }
    parcelle.premi(u"CmdConferma");
    for (const QString &stampa : {u"mnuRicevuta"_s, u"mnuDoppia"_s, u"mnuLiquidazione"_s})
        parcelle.premi(stampa);
    const QStringList file = prova.dialogo.documenti();
    QCOMPARE(file.size(), 4);
    const QString attesi[]{u"TOTALE\\s*€\\s*57\n"_s, u"TOTALE\\s*€\\s*25\n"_s, u"TOTALE\\s*€\\s*32\n"_s,
                           u"ROSSI MARIO.*D'AMICO.*€.3\\.000.*€.57 "_s};
    for (int i = 0; i < file.size(); ++i) {
        const QString testo = DocumentoWord(file[i]).testo();
        QVERIFY2(testo.contains(QRegularExpression(attesi[i], QRegularExpression::DotMatchesEverythingOption)),
                 qPrintable(testo));
    }

    // Nothing is computed again; an emptied box is stored empty.
    parcelle.premi(u"CmdModifica");
    scrivi(parcelle, u"ip_parcella=9000 nr_ricevuta2="_s);
    parcelle.spunta(u"Check");
    parcelle.premi(u"CmdConferma");
    QCOMPARE(parcelle.testo(u"ip_onorari"), u"12");
    parcelle.premi(u"mnuDoppia");
    QCOMPARE(prova.dialogo.detti().last(), u"Il numero di ricevuta non è stato inserito!");

    compila();
    parcelle.premi(u"CmdConferma");
    QCOMPARE(prova.dialogo.detti(), {u"Attenzione! Esiste già una parcella con lo stesso protocollo!\n"
                                     "Se è di un altro anno, si può scrivere con l'anno, come 12/2027."_s});
}

void TestParcelle::ricercaEStudio()
{
    RegistroProva prova;
    prova.popola();
    Pilota parcelle(prova.sessione, u"Parcelle");
    const auto richiesto = [&] { return parcelle.trova(u"nr_prot")->accessibleDescription() == u"obbligatorio"; };
    QVERIFY(richiesto());
    parcelle.premi(u"CmdRicerca");
    QVERIFY(!richiesto());
    parcelle.scrivi(u"nr_prot", u"9");
    parcelle.premi(u"CmdConferma");
    QCOMPARE(prova.dialogo.detti(), {u"Ricerca fallita!"_s});
    parcelle.scrivi(u"nr_prot", u"");
    parcelle.scegli(u"tipologia", u"Perizie");
    parcelle.quandoSiApre(u"selparc", [](Pilota &elenco) {
        QCOMPARE(elenco.colonna(u"Grid1", u"ip_parcella"), QStringList({u"1.000"_s, u"3.000"_s, u"5.000"_s}));
        elenco.apriRiga(u"Grid1", 1);
    });
    parcelle.premi(u"CmdConferma");
    QCOMPARE(parcelle.testo(u"ip_parcella"), u"3.000");
    QVERIFY(StampeParcella::doppiaRicevuta(prova.sessione, u"103"_s)[0].testo().contains(
        u" contitolare dello Studio Associato %1\n"_s.arg(parcelle.testo(u"txtassociato"))));

    prova.dialogo.rispondi(Risposta::Si);
    parcelle.premi(u"CmdCancella");
    QCOMPARE(prova.db.valore(u"SELECT group_concat(nr_prot) FROM parcelle"_s), u"101,102,104,105"_s);
}

// Surname, title, name; the single receipt of a note of her own turns them round.
void TestParcelle::comeSiNomina()
{
    RegistroProva prova;
    const int lei = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_sesso"_s, u"F"_s}, {u"cd_titolo"_s, 2}});
    prova.db.eseguiTutti(u"INSERT INTO associati (cd_gruppo, ds_descrizione) VALUES (1, 'STUDIO PO');"
                         "INSERT INTO componenti_associati (cd_gruppo, cd_classe, cd_matr) VALUES (1, 'C', 1)"_s);
    const auto carte = [&](bool associato) {
        prova.db.esegui(u"DELETE FROM parcelle"_s);
        NoteParcella::aggiungi(prova.db, {{u"nr_prot"_s, u"1"_s},
                                          {u"cd_matr"_s, lei},
                                          {u"fl_associato"_s, associato},
                                          {u"nr_ricevuta"_s, u"1"_s},
                                          {u"dt_ricevuta"_s, QDate(2026, 3, 1)}});
        QStringList trovate;
        for (const DocumentoWord &carta : {StampeParcella::ricevutaUnica(prova.sessione, u"1"_s),
                                           StampeParcella::liquidazione(prova.sessione, u"1"_s)})
            trovate << carta.risultato(carta.campo(u"testo1"_s)) + u'|' + carta.risultato(carta.campo(u"ragioniere"_s));
        return trovate;
    };
    QCOMPARE(carte(true), QStringList({u"dalla Sig.ra|ROSSI Dott.ssa ANNA"_s, u"dalla Sig.ra |ROSSI Dott.ssa ANNA"_s}));
    QCOMPARE(carte(false), QStringList({u"dallo Studio|ANNA Dott.ssa ROSSI"_s, u"dallo Studio|ROSSI Dott.ssa ANNA"_s}));
    prova.db.esegui(u"UPDATE ragioniere SET cd_titolo = 0, cd_sesso = 'M'"_s);
    QCOMPARE(carte(true), QStringList({u"dal Sig.|ROSSI ANNA"_s, u"dal Sig. |ROSSI ANNA"_s}));
}

PROVA(TestParcelle)
#include "test_fee_notes.moc"
