/*
 * Checks the mailing lists: making one by hand, filling it from the registers or from a group,
 * printing it and deleting it. A component is a type letter and a key, and the tests compare the
 * whole content of a list as text such as "A2 A3 C1". Keys repeat between types on purpose, so
 * code that looks at the key alone fails. Filling adds to what the list already holds, without
 * doubling it.
 */
#include "printed.h"
#include "protocol/directory/lists/generation.h"
#include "protocol/directory/lists/lists.h"
#include "support/test_entries.h"
#include "support/test_main.h"

namespace {

// Members get keys 1 to 4 in this order, which the expected texts rely on. ROSSI and VERDI both
// have an office in ZZ, but only ROSSI receives post there, through fl_recapito 1. ZANNI is the
// one struck off.
struct Ufficio : RegistroProva
{
    Ufficio()
    {
        iscritto(u"D'AMICO"_s, u"ANNA"_s, {{u"cd_sesso"_s, u"F"_s}, {u"dt_nascita"_s, QDate(1980, 5, 1)}});
        iscritto(u"ROSSI"_s, u"LUCA"_s,
                 {{u"cd_sesso"_s, u"M"_s},
                  {u"fl_recapito"_s, u"1"_s},
                  {u"ds_ind_studio"_s, u"VIA PO"_s},
                  {u"cd_cap_studio"_s, u"99100"_s},
                  {u"cd_sg_prov_studio"_s, u"ZZ"_s}});
        iscritto(u"VERDI"_s, u"UGO"_s,
                 {{u"cd_sesso"_s, u"M"_s}, {u"fl_recapito"_s, u"2"_s}, {u"cd_sg_prov_studio"_s, u"ZZ"_s}});
        iscritto(u"ZANNI"_s, u"IVO"_s, {{u"cd_sesso"_s, u"M"_s}, {u"cd_stato_attuale"_s, u"CA"_s}});
    }
    // Reads the components of every list together, so it suits tests that have a single list.
    QString componenti()
    {
        return colonnaDi(db, u"SELECT tipo_componente || id_componente FROM prot_lista_componenti ORDER BY 1"_s)
            .join(u' ');
    }
};

} // namespace

class TestLists : public QObject
{
    Q_OBJECT

private slots:
    void aListIsMadeFilledAndPrinted()
    {
        Ufficio prova;
        prova.db.esegui(u"INSERT INTO prot_corrispondenti (id, denominazione) VALUES (1, 'COMUNE')"_s);
        Pilota liste(prova.sessione, u"frmProtListe");
        QVERIFY(!liste.attivo(u"cmdLista"));
        liste.premi(u"cmdInserisce");
        liste.scrivi(u"so_mskLista", u"Consiglio");
        liste.premi(u"cmdConferma");
        QCOMPARE(prova.db.valore(u"SELECT id FROM prot_liste WHERE descr = 'Consiglio'"_s).toInt(), 1);

        // Runs inside the press of cmdLista further down, so its checks are over before the
        // components are read.
        liste.quandoSiApre(u"frmProtListaComponenti", [&](Pilota &lista) {
            lista.quandoSiApre(u"frmProtListaGenerazione", [&](Pilota &generazione) {
                generazione.scegli(u"optStato", u"Iscritti");
                generazione.premi(u"cmdAvvia");
                // The list must show the new rows while the generation window is still open. The
                // second run then adds 0, as the three members are already in.
                QCOMPARE(lista.righe(u"grdComponenti"), 3);
                generazione.premi(u"cmdAvvia");
            });
            lista.premi(u"cmdGenera");
            QCOMPARE(prova.dialogo.detti(),
                     QStringList({u"3 componenti aggiunti alla lista."_s, u"0 componenti aggiunti alla lista."_s}));
            lista.quandoSiApre(u"frmProtRicComponenti", [](Pilota &ricerca) {
                ricerca.premi(u"cmdAggiungi");
                // A correspondent just added is no longer offered, so it cannot be added twice.
                QCOMPARE(ricerca.righe(u"grdRicerca"), 0);
            });
            lista.premi(u"cmdAggiungiC");
            QCOMPARE(lista.righe(u"grdComponenti"), 4);
            lista.premi(u"cmdStampa");
            const QString foglio = stampato(prova, lista);
            for (const QString &nome :
                 {u"COMUNE"_s, u"D'AMICO ANNA (101)"_s, u"ROSSI LUCA (102)"_s, u"VERDI UGO (103)"_s})
                QVERIFY2(foglio.contains(nome), qPrintable(foglio));
            QVERIFY(!foglio.contains(u"ZANNI"));

            prova.dialogo.rispondi(Risposta::Si);
            // Sorted by name, COMUNE is row 0 and D'AMICO row 1, and both have key 1. A deletion
            // by key alone would take C1 away with A1.
            lista.vaiA(u"grdComponenti", 1); // the member who has the correspondent's key
            lista.premi(u"cmdCancella");
        });
        liste.premi(u"cmdLista");
        QCOMPARE(prova.componenti(), u"A2 A3 C1"_s);

        prova.dialogo.detti();
        Pilota rubrica(prova.sessione, u"frmProtCorrispondenti");
        rubrica.premi(u"cmdCancella");
        // Being in a list counts as use even with no entry at all, and the refusal names the list.
        QVERIFY(prova.dialogo.detti().join(u' ').contains(u"movimentato:\nLista di Corrispondenti: Consiglio"));
    }

    // On paper that of the register, whatever the section's is.
    void printedNamesHaveTheRegistersNumber()
    {
        RegistroProva prova(u"DORVALIS"_s);
        // The three numbers differ, so the printed one shows where it came from: DE ANGELIS must
        // have 101, not 23, while NERI, on the special list, has its number 7.
        const QVariantMap sezione{{u"Set"_s, u"A"_s}, {u"nr_sezione"_s, 23}, {u"nr_elenco"_s, 7}};
        QVariantMap speciale = sezione;
        speciale.insert({{u"fl_iscritto_elenco"_s, true}, {u"cd_stato_elenco"_s, u"IS"_s}});
        prova.iscritto(u"DE ANGELIS"_s, u"BARBARA"_s, sezione);
        prova.iscritto(u"NERI"_s, u"LIA"_s, speciale);
        // Key -1 under type A leads to the ragioniere table, and a number of -1 is not printed.
        // The trainee has key 1 like the first member, and is printed with 1 rather than the
        // section's 55.
        prova.db.eseguiTutti(u"INSERT INTO ragioniere (cd_matr, nr_collegio, ds_cognome, ds_nome) "
                             "VALUES (-1, -1, 'ROSSI', 'ANNA');"
                             "INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, nr_sezione, sezione) "
                             "VALUES (1, 'VERDI', 'UGO', 55, 'A');"
                             "INSERT INTO prot_liste VALUES (1, 'Consiglio');"
                             "INSERT INTO prot_lista_componenti (id, tipo_componente, id_componente) "
                             "VALUES (1, 'A', 1), (1, 'A', 2), (1, 'A', -1), (1, 'P', 1)"_s);
        QCOMPARE(
            colonnaDi(prova.db, u"SELECT denominazione FROM (%1)"_s.arg(Liste::sqlComponenti(prova.sessione, 1, true))),
            QStringList({u"DE ANGELIS BARBARA (101)"_s, u"NERI LIA (7)"_s, u"ROSSI ANNA"_s, u"VERDI UGO (1)"_s}));
    }

    void criteriaNarrowTheGeneration()
    {
        Ufficio prova;
        prova.db.esegui(u"INSERT INTO prot_liste VALUES (1, 'Consiglio')"_s);
        const QVariant maschio = u"M"_s;
        prova.iscritto(u"ZENO"_s, u"PIO"_s, {{u"cd_sesso"_s, maschio}, {u"cd_stato_elenco"_s, u"CA"_s}}); // came back
        // Key 6, struck off the ordinary register but enrolled in the special list: the reverse of
        // ZENO, key 5.
        prova.iscritto(u"ZORZI"_s, u"PIO"_s,
                       {{u"cd_sesso"_s, maschio},
                        {u"cd_stato_attuale"_s, u"CA"_s},
                        {u"cd_stato_elenco"_s, u"IS"_s},
                        {u"fl_iscritto_elenco"_s, true}});
        // With no criteria A6 is left out, being on the special list, while A4 is in although
        // struck off. Status CA looks at the ordinary status and gives A4 and A6; on the special
        // list it looks at that list's status and gives A5. Surname and birth limits are
        // inclusive. Postcode and province follow the address for post, so VERDI's office in ZZ
        // does not count. The case of the trainees finds nobody, but its statement must still run.
        const std::vector<std::pair<Liste::Criteri, QString>> casi{
            {{}, u"A1 A2 A3 A4 A5"_s},
            {{.stato = u"CA"_s}, u"A4 A6"_s},
            {{.registro = Liste::ElencoSpeciale}, u"A6"_s},
            {{.registro = Liste::ElencoSpeciale, .stato = u"CA"_s}, u"A5"_s},
            {{.registro = Liste::Praticanti, .capDa = u"0"_s, .provincia = u"BO"_s, .stato = u"IS"_s}, {}},
            {{.nrAlbo = 7}, {}},
            {{.cognomeDa = u"D'AMICO"_s, .cognomeA = u"ROSSI"_s}, u"A1 A2"_s},
            {{.nascitaDa = QDate(1980, 5, 1), .nascitaA = QDate(1980, 5, 1)}, u"A1"_s},
            {{.capDa = u"99000"_s}, u"A2"_s},
            {{.provincia = u"ZZ"_s}, u"A2"_s},
            {{.sesso = u"F"_s}, u"A1"_s}};
        for (const auto &[criteri, attesi] : casi) {
            // Without this the components of the previous case would remain, as generating only
            // adds.
            Liste::svuota(prova.db, 1);
            Liste::genera(prova.sessione, 1, criteri);
            QCOMPARE(prova.componenti(), attesi);
        }
        prova.db.eseguiTutti(u"INSERT INTO gruppi (cd_gruppo) VALUES (5);"
                             "INSERT INTO componenti (cd_gruppo, cd_matr, cd_classe) "
                             "VALUES (5, 1, 'C'), (5, 2, 'C'), (5, 2, 'S'), (5, 3, 'E')"_s);
        // The list still holds A1 from the last case, so of the four rows A1 is not counted again,
        // A2 and S2 are added, and the one of class E brings nothing. Class C becomes type A.
        QCOMPARE(Liste::generaDaGruppo(prova.db, 1, 5), 2);
        QCOMPARE(prova.componenti(), u"A1 A2 S2"_s);
    }

    void aListGoesWholeAndOnlyWhenUnused()
    {
        Ufficio prova;
        prova.db.esegui(u"INSERT INTO prot_liste VALUES (1, 'Consiglio')"_s);
        Liste::genera(prova.sessione, 1, {});
        registra(prova, {2026, 0, 7, u"OUT"_s}, {{u"tipo_corrispondente"_s, u"L"_s}, {u"id_corrispondente"_s, 1}});
        Pilota liste(prova.sessione, u"frmProtListe");
        liste.premi(u"cmdModifica");
        // A list used by an entry cannot even be renamed: the message comes when editing begins,
        // and there is nothing to confirm.
        QVERIFY(!liste.attivo(u"cmdConferma"));
        liste.premi(u"cmdCancella");
        const QString uso = u"Attenzione, Lista movimentata nei seguenti protocolli, non è possibile %1!\n"
                            "7/2026 del 16/03/2026 OUT\r\n"_s;
        QCOMPARE(prova.dialogo.detti(), QStringList({uso.arg(u"modificarla"), uso.arg(u"cancellarla")}));

        // With the entry gone the list may be deleted, but the trigger makes that fail. ABORT
        // undoes the failing statement alone, so components removed before it come back only if
        // the whole deletion is one transaction. A TEMP trigger belongs to one connection, hence
        // the windows must work on this same one.
        prova.db.eseguiTutti(u"DELETE FROM prot_registrazione; CREATE TEMP TRIGGER guasto BEFORE DELETE ON prot_liste "
                             "BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
        // In the first round the deletion fails and the four members must still be there. The
        // trigger is then dropped, and the second round empties the list. Each round queues its
        // own two answers.
        for (const QString &rimasti : {u"A1 A2 A3 A4"_s, QString()}) {
            prova.dialogo.rispondi(Risposta::Si);
            prova.dialogo.rispondi(Risposta::Si);
            liste.premi(u"cmdCancella");
            QCOMPARE(prova.componenti(), rimasti);
            prova.db.esegui(u"DROP TRIGGER IF EXISTS guasto"_s);
        }
        QCOMPARE(liste.righe(u"grdListe"), 0);
    }
};

PROVA(TestLists)
#include "test_lists.moc"
