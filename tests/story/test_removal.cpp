/*
 * Tries to delete a person or a code while other rows still name it, and checks that the window
 * refuses and the row stays. Once those rows are gone the same deletion has to succeed. The first
 * test walks a table of windows that says how to put somebody in, how to delete him and where he
 * can be named; the second gives the code tables window a code and an SQL statement that uses it.
 * Both work on a register made for the data row and open the window anew for an attempt.
 */
#include "registers/procedures/applications.h"
#include "registers/reference/code_tables.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

// Who or what is named somewhere stays, and the user is told where.
class TestEliminazioni : public QObject
{
    Q_OBJECT

private slots:
    // Qt Test runs a slot once for each row that the slot of the same name ending in _data has
    // added.
    void chiENominatoResta_data();
    void chiENominatoResta();
    void iCodiciInUsoRestano_data();
    void iCodiciInUsoRestano();
};

namespace {

// A window that deletes people, with somebody in it.
struct Anagrafe
{
    QString finestra;
    QString operazione;
    // Empty where no row has to be opened first; the button is then pressed straight away.
    QString griglia;
    QString elimina;
    QString persona; // his table, with his key
    QString inLista; // his letter in the protocol; empty where it knows nobody of his kind
    QString conQuote; // ... among the dues
    // A plain function pointer will do because the lambdas capture nothing and get the register as
    // an argument.
    void (*inserisci)(RegistroProva &);
};

// A letter that is filled in switches a check on, an empty one skips it: enti has no list letter
// and is tried against the dues alone, while selpistr, with P and P, is tried against both.
const Anagrafe anagrafi[]{
    {u"frmSimp"_s,
     {},
     u"dbgRicerca"_s,
     u"cmdElimina"_s,
     u"simpatizzante.cd_matr"_s,
     u"S"_s,
     {},
     [](RegistroProva &prova) {
         prova.db.esegui(u"INSERT INTO simpatizzante (cd_matr, cd_classe, ds_cognome, ds_nome, cd_titolo, "
                         "fl_spedizione) VALUES (1, 'S', 'NERI', 'EVA', 1, '2')"_s);
     }},
    {u"enti"_s,
     {},
     u"dbgRicerca"_s,
     u"cmdCancella"_s,
     u"enti.cd_ente"_s,
     {},
     u"E"_s,
     [](RegistroProva &prova) { prova.db.esegui(u"INSERT INTO enti (cd_ente, ds_ente) VALUES (1, 'COMUNE')"_s); }},
    {u"frmAssociati"_s,
     {},
     u"dbgRicerca"_s,
     u"ButCancella"_s,
     u"associati.cd_gruppo"_s,
     {},
     u"A"_s,
     [](RegistroProva &prova) {
         prova.db.esegui(u"INSERT INTO associati (cd_gruppo, ds_descrizione) VALUES (1, 'ALFA')"_s);
     }},
    {u"frmDomandeAlbo"_s,
     u"CP"_s,
     {},
     u"cmdScegli"_s,
     u"ragioniere.cd_matr"_s,
     u"A"_s,
     u"C"_s,
     [](RegistroProva &prova) {
         // This one comes in through an application and not a bare INSERT, so his key is whatever
         // registra gives him; the test reads it back and doesn't count on 1.
         Domande::registra(prova.db, {.persona = {{u"ds_cognome"_s, u"NERI"_s},
                                                  {u"ds_nome"_s, u"EVA"_s},
                                                  {u"dt_nascita"_s, QDate(1980, 1, 1)},
                                                  {u"ds_luogo_nascita"_s, u"IMOLA"_s},
                                                  {u"cd_sg_prov_nascita"_s, u"BO"_s},
                                                  {u"cd_sta_nascita"_s, u"ITA"_s},
                                                  {u"cd_fiscale"_s, u"NREVEA80A41E289X"_s},
                                                  {u"ds_ind_res"_s, u"VIA EMILIA 1"_s},
                                                  {u"ds_comune_res"_s, u"IMOLA"_s},
                                                  {u"cd_cap_res"_s, u"40026"_s},
                                                  {u"cd_sg_prov_res"_s, u"BO"_s},
                                                  {u"codice_trib"_s, 1}},
                                      .dati = {{u"nr_protocollo"_s, u"1"_s},
                                               {u"dt_protocollo"_s, QDate(2026, 1, 7)},
                                               {u"cd_data_pres"_s, QDate(2026, 1, 7)},
                                               {u"cd_mot_evento"_s, u"IS"_s}}});
     }},
    {u"selpistr"_s,
     u"CP"_s,
     {},
     u"cmdScegli"_s,
     u"praticante.cd_matr"_s,
     u"P"_s,
     u"P"_s,
     [](RegistroProva &prova) {
         DomandePrat::SalvaDomandaIscrizione(
             prova.db,
             {{{u"ds_cognome"_s, u"NERI"_s}}, {{u"nr_protocollo"_s, u"1"_s}, {u"cd_data_pres"_s, QDate(2026, 1, 7)}}},
             false);
     }},
    {u"frmProtCorrispondenti"_s,
     {},
     {},
     u"cmdCancella"_s,
     u"prot_corrispondenti.id"_s,
     u"C"_s,
     {},
     [](RegistroProva &prova) {
         prova.db.esegui(u"INSERT INTO prot_corrispondenti (id, denominazione) VALUES (1, 'DITTA')"_s);
     }},
};

} // namespace

void TestEliminazioni::chiENominatoResta_data()
{
    QTest::addColumn<int>("quale");
    // The index travels in the data row because a column of Anagrafe would need its type declared
    // to Qt's meta-object system.
    for (int i = 0; i < int(std::size(anagrafi)); ++i)
        QTest::newRow(qPrintable(anagrafi[i].finestra)) << i;
}

// The person is named in one place at a time and must survive, then in none and must go. That last
// step shows that the mention held him, and not a window that can't delete at all.
void TestEliminazioni::chiENominatoResta()
{
    QFETCH(int, quale);
    const Anagrafe &anagrafe = anagrafi[quale];
    RegistroProva prova;
    anagrafe.inserisci(prova);
    // "enti.cd_ente" gives the table enti and the column cd_ente.
    const QString tabella = anagrafe.persona.section(u'.', 0, 0);
    const QString colonna = anagrafe.persona.section(u'.', 1);
    // There is no WHERE, here or in the checks below: they count on the table holding nobody but
    // the person just put in.
    const QVariant chiave = prova.db.valore(u"SELECT %1 FROM %2"_s.arg(colonna, tabella));
    const auto elimina = [&] {
        Pilota finestra(prova.sessione, anagrafe.finestra, {.operazione = anagrafe.operazione});
        if (!anagrafe.griglia.isEmpty())
            finestra.apriRiga(anagrafe.griglia, 0);
        if (prova.dialogo.finito()) // some refuse before they ask
            prova.dialogo.rispondi(Risposta::Si);
        // Reading the messages also empties them, so what is returned below was said by the press
        // of the button and not while the window was opening.
        prova.dialogo.detti();
        finestra.premi(anagrafe.elimina);
        return prova.dialogo.detti().join(u'|');
    };
    // Takes the text that the refusal must contain, such as the name of the list, and also looks
    // at the table, since a message alone wouldn't prove that the row is still there.
    const auto resta = [&](const QString &dove) {
        const QString detto = elimina();
        QVERIFY2(detto.contains(dove), qPrintable(detto));
        QVERIFY(prova.db.esiste(u"SELECT 1 FROM "_s + tabella));
    };
    if (!anagrafe.inLista.isEmpty()) {
        prova.db.esegui(u"INSERT INTO prot_liste (id, descr) VALUES (1, 'Consiglio')"_s);
        prova.db.esegui(u"INSERT INTO prot_lista_componenti (id, id_componente, tipo_componente) VALUES (1, ?, ?)"_s,
                        chiave, anagrafe.inLista);
        resta(u"Lista di Corrispondenti: Consiglio"_s);
        // The mention goes before the next check, or a refusal there could still be owed to the
        // list.
        prova.db.esegui(u"DELETE FROM prot_lista_componenti"_s);
    }
    // Dues owed and dues paid must each hold him by themselves, so one table is emptied before the
    // other is filled. The year 2025 is what the refusal has to name.
    for (const QString &quote : {u"quote_dovute"_s, u"quote_pagate"_s}) {
        if (anagrafe.conQuote.isEmpty())
            break;
        prova.db.esegui(u"INSERT INTO %1 (cd_tip_collegio, cd_matr, cd_ann_comp) VALUES (?, ?, '2025')"_s.arg(quote),
                        anagrafe.conQuote, chiave);
        resta(u"2025"_s);
        prova.db.esegui(u"DELETE FROM "_s + quote);
    }
    elimina();
    QVERIFY(!prova.db.esiste(u"SELECT 1 FROM "_s + tabella));
}

void TestEliminazioni::iCodiciInUsoRestano_data()
{
    QTest::addColumn<QString>("tabella");
    QTest::addColumn<QString>("riga"); // as it is inserted
    QTest::addColumn<QString>("uso");
    QTest::newRow("section") << u"tb_settori"_s << u"(AppName, Sezione, Settore) VALUES ('TESSAVORNE', 'Z', '-')"_s
                             << u"UPDATE ragioniere SET \"Set\" = 'Z'"_s;
    // Two sectors go in and the use names the second. The key read after the INSERT is that of the
    // last row, so it is 'b' that the test tries to delete.
    QTest::newRow("sector")
        << u"tb_settori"_s << u"(AppName, Sezione, Settore) VALUES ('TESSAVORNE', 'Z', 'a'), ('TESSAVORNE', 'Z', 'b')"_s
        << u"INSERT INTO Settori_Rag (cd_matr, Sezione, Settore) VALUES (1, 'Z', 'b')"_s;
    QTest::newRow("office")
        << u"tb_cariche"_s << u"(cd_tip_evento, ds_tip_evento) VALUES ('ZZ', 'Revisore')"_s
        << u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento) VALUES (1, 'CS', 'ZZ')"_s;
    // The member's row has detail 4 where the code has 0: the base 9 alone is enough to make the
    // code used.
    QTest::newRow("declared")
        << u"tb_altri_dati"_s << u"(tipo, cd_base, cd_dettaglio, descr) VALUES ('ZZ', 9, 0, 'Voce')"_s
        << u"INSERT INTO altri_dati (cd_matr, tipo, cd_base, cd_dettaglio) VALUES (1, 'ZZ', 9, 4)"_s;
    // Here the base is 0 and the member's row has 9, so what they share is the type ZZ; a heading
    // is held by an entry of its type.
    QTest::newRow("heading of declared")
        << u"tb_altri_dati"_s << u"(tipo, cd_base, cd_dettaglio, descr) VALUES ('ZZ', 0, 0, 'Titolo')"_s
        << u"INSERT INTO altri_dati (cd_matr, tipo, cd_base, cd_dettaglio) VALUES (1, 'ZZ', 9, 4)"_s;
    QTest::newRow("degree") << u"tb_lauree"_s << u"(IdLaurea, codice, NomeClasse) VALUES (9999, 'ZZ-9', 'Classe')"_s
                            << u"INSERT INTO titolo_studio (cd_titolo, codice_classe) VALUES (9999, 'ZZ-9')"_s;
}

void TestEliminazioni::iCodiciInUsoRestano()
{
    QFETCH(QString, tabella);
    QFETCH(QString, riga);
    QFETCH(QString, uso);
    RegistroProva prova;
    // The uses need a member: one of them updates ragioniere, the others name cd_matr 1.
    prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    prova.db.esegui(u"INSERT INTO %1 %2"_s.arg(tabella, riga));
    const qint64 codice = prova.db.ultimaChiave();
    const auto elimina = [&] {
        Pilota finestra(prova.sessione, u"frmTabelle", {.dati = SolaTabella{tabella}});
        finestra.vaiA(u"elenco", u"riga", codice);
        prova.dialogo.rispondi(Risposta::Si);
        finestra.premi(u"cmdCancella");
        // The list of messages mustn't be empty here, so a deletion that succeeds has to say
        // something too.
        return prova.dialogo.detti().last();
    };
    // Looks for the row by its key, as the code tables may have other rows beside the one under
    // test.
    const auto ceAncora = [&] { return prova.db.esiste(u"SELECT 1 FROM %1 WHERE rowid = ?"_s.arg(tabella), codice); };
    prova.db.esegui(uso);
    QCOMPARE(elimina(), u"Il codice è utilizzato e non può essere cancellato!"_s);
    QVERIFY(ceAncora());
    // Clears the places where any of the data rows may have left its use, so one text serves them
    // all. Set is quoted because it is an SQL keyword.
    prova.db.eseguiTutti(u"UPDATE ragioniere SET \"Set\" = NULL; DELETE FROM Settori_Rag; DELETE FROM altri_dati;"
                         "DELETE FROM status_ragioniere; DELETE FROM titolo_studio"_s);
    elimina();
    QVERIFY(!ceAncora());
}

PROVA(TestEliminazioni)
#include "test_removal.moc"
