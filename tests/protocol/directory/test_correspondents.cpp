/*
 * Drives the correspondents' address book, its picker window, the copying from other registers and
 * the import from the accounting database, through a fake user and a test database. Tests press
 * buttons, read grids and compare the messages shown; the answers to questions are queued
 * beforehand, since a question comes up while the button is being pressed. Most tests start from
 * the same four correspondents, with the accounting ones building their own register. What a
 * picker returns is a type letter and a key, because the same key can belong to a member and to a
 * correspondent.
 */
#include "core/secrets.h"
#include "core/setting_names.h"
#include "protocol/directory/correspondents/copying.h"
#include "protocol/directory/correspondents/correspondents.h"
#include "protocol/directory/menu/address_book_import.h"
#include "protocol/service/pickers.h"
#include "support/driver.h"
#include "support/test_entries.h"
#include "support/test_main.h"

using namespace Protocollo;

namespace {

QVariantMap di(int corrispondente)
{
    return {{u"tipo_corrispondente"_s, u"C"_s}, {u"id_corrispondente"_s, corrispondente}};
}

// Between them the rows cover the cases the tests need: COMUNE and TRIBUNALE are used by an entry,
// DELL'ORO 100% by none, EX DITTA has ceased. Keys 1 to 4 are taken, so the next correspondent
// made gets 5. Changing a row here shifts the counts expected below.
struct Ufficio : RegistroProva
{
    Ufficio()
    {
        // The second name holds both a quote and a percent sign on purpose, as both have a meaning
        // in SQL.
        db.esegui(u"INSERT INTO prot_corrispondenti (id, denominazione, cd_partita_iva, dt_cessazione) VALUES "
                  "(1, 'COMUNE', NULL, NULL), (2, 'DELL''ORO 100%', '12345678903', NULL), "
                  "(3, 'EX DITTA', NULL, '2020-01-01'), (4, 'TRIBUNALE', NULL, NULL)"_s);
        registra(*this, {2026, 0, 1, u"IN"_s}, di(1));
        registra(*this, {2026, 0, 9, u"INT"_s}, di(4));
    }
};

} // namespace

class TestCorrespondents : public QObject
{
    Q_OBJECT

private slots:
    void aNewOneIsCheckedAndPicked()
    {
        Ufficio prova;
        Pilota ricerca(prova.sessione, u"frmProtRicCorrispondente", {.operazione = u"RC"_s});
        // Four rows less EX DITTA, which has ceased.
        QCOMPARE(ricerca.righe(u"grdRicerca"), 3);
        // Taken as a wildcard, the percent sign would find all three rows, and a quote put
        // unescaped into the statement would break it. Each must find the one name that contains
        // it.
        for (const QStringView cercato : {u"%", u"'"}) {
            ricerca.scrivi(u"txtRicerca", cercato);
            QCOMPARE(ricerca.colonna(u"grdRicerca", u"DenominazioneCalc"), QStringList{u"DELL'ORO 100%"_s});
        }
        // Has to be set before cmdNuovo is pressed, because the window opens and closes within
        // that press. The first confirmation meets COMUNE despite the small letters and is
        // answered No, so the window stays open for another name. The second passes the name, then
        // asks about the VAT number of correspondent 2 and about the tax code, and both are
        // accepted.
        ricerca.quandoSiApre(u"frmProtCorrispondenti", [&](Pilota &rubrica) {
            rubrica.scrivi(u"denominazione", u"comune");
            prova.dialogo.rispondi(Risposta::No);
            rubrica.premi(u"cmdConferma");
            rubrica.scrivi(u"denominazione", u"ORAFI");
            rubrica.scrivi(u"attenzione", u"Sig. Neri");
            rubrica.scrivi(u"cd_partita_iva", u"12345678903");
            rubrica.scrivi(u"cd_fiscale", u"ABC");
            prova.dialogo.rispondi(Risposta::Si);
            prova.dialogo.rispondi(Risposta::Si);
            rubrica.premi(u"cmdConferma");
        });
        ricerca.premi(u"cmdNuovo");
        QCOMPARE(prova.dialogo.detti(),
                 QStringList({u"Esiste già un corrispondente con questa denominazione, vuoi inserire ugualmente?"_s,
                              u"Esiste già un corrispondente con questa partita iva, vuoi inserire ugualmente?"_s,
                              u"Il codice fiscale è errato, continuo?"_s}));
        const auto scelto = ricerca.esito().dati.come<CorrispondenteScelto>();
        // Confirming the new correspondent also confirms and closes the picker, without a further
        // choice in its grid.
        QVERIFY(ricerca.esito().confermato && !ricerca.aperta());
        QCOMPARE(scelto.corrispondente, (Corrispondente{u"C"_s, 5}));
        QCOMPARE(scelto.CAttenzione, u"Sig. Neri"_s);
    }

    void thePickerWaitsWhenToldTo()
    {
        Ufficio prova;
        prova.iscritto(u"ROSSI"_s, u"LUCA"_s);
        // With 0 the grid stays empty until a search is asked for; the first test, which leaves
        // the setting alone, finds it already filled.
        prova.impostazioni.imposta(Impostazioni::ProtocolloCaricaCorrispondenti, 0);
        Pilota ricerca(prova.sessione, u"frmProtRicCorrispondente", {.operazione = u"SL"_s});
        ricerca.premi(u"cmdRicerca");
        QCOMPARE(ricerca.righe(u"grdRicerca"), 0); // never the hand-made list
        ricerca.premi(u"mnuRicercaA");
        // The text spans the end of the surname and the start of the name, ROSSI LUCA, so the
        // search has to run on the two joined by a space. Typing alone still finds nothing here;
        // the button does.
        ricerca.scrivi(u"txtRicerca", u"si lu");
        QCOMPARE(ricerca.righe(u"grdRicerca"), 0);
        ricerca.premi(u"cmdRicerca");
        ricerca.apriRiga(u"grdRicerca", 0);
        QCOMPARE(ricerca.esito().dati.come<CorrispondenteScelto>().corrispondente, (Corrispondente{u"A"_s, 1}));
    }

    void theAccountingInstallationSearchesByTownAndTypesNobodyIn()
    {
        RegistroProva prova(u"PROTOCOLLO"_s, u"VEK"_s);
        // BETA can be found by its town and IMOLESE by its name, so a search for "imol" gives 2
        // rows when both columns are looked at and 1 when either is left out.
        prova.db.esegui(u"INSERT INTO prot_corrispondenti (id, denominazione, citta, provincia) VALUES "
                        "(1, 'ALFA', 'LUGO', 'RA'), (2, 'BETA', 'IMOLA', 'BO'), (3, 'IMOLESE', NULL, NULL)"_s);
        Pilota rubrica(prova.sessione, u"frmProtCorrispondenti");
        QVERIFY(!rubrica.visibile(u"cmdInserisce") && !rubrica.visibile(u"cmdModifica"));
        rubrica.scrivi(u"txtRicerca", u"imol");
        rubrica.premi(u"cmdRicerca");
        QCOMPARE(rubrica.righe(u"grdCorrispondenti"), 2);

        Pilota ricerca(prova.sessione, u"frmProtRicCorrispondente", {.operazione = u"RC"_s});
        // With two rows found, Return does not choose: it shows the count and leaves the choice to
        // the arrows. Two presses of Down end on the second row, key 3, and then Return takes it.
        ricerca.digita(u"txtRicerca", u"imol");
        QCOMPARE(ricerca.cella(u"grdRicerca", 0, u"DenominazioneCalc"), u"BETA - IMOLA (BO)"_s);
        ricerca.tasto(Qt::Key_Return);
        QCOMPARE(prova.dialogo.detti(),
                 {u"I nominativi trovati sono 2: sceglierne uno con le frecce o con il mouse."_s});
        ricerca.tasto(Qt::Key_Down);
        ricerca.tasto(Qt::Key_Down);
        ricerca.tasto(Qt::Key_Return);
        QCOMPARE(ricerca.esito().dati.come<CorrispondenteScelto>().corrispondente, (Corrispondente{u"C"_s, 3}));

        // A single row found is taken by Return at once, with no arrows and no message.
        Pilota unoSolo(prova.sessione, u"frmProtRicCorrispondente", {.operazione = u"RC"_s});
        unoSolo.digita(u"txtRicerca", u"alf");
        unoSolo.tasto(Qt::Key_Return);
        QCOMPARE(unoSolo.esito().dati.come<CorrispondenteScelto>().corrispondente, (Corrispondente{u"C"_s, 1}));
    }

    void oneInUseKeepsHisNameAndHisRow()
    {
        Ufficio prova;
        Pilota rubrica(prova.sessione, u"frmProtCorrispondenti");
        // Gives back the name in the first row after the attempt, so a refused change shows as the
        // old name. COMUNE and BORGO both sort first, which keeps row 0 the same correspondent
        // throughout.
        const auto rinomina = [&](QStringView nome) {
            rubrica.premi(u"cmdModifica");
            rubrica.scrivi(u"denominazione", nome);
            rubrica.premi(u"cmdConferma");
            return rubrica.cella(u"grdCorrispondenti", 0, u"denominazione");
        };
        prova.dialogo.rispondi(Risposta::No);
        QCOMPARE(rinomina(u"BORGO"), u"COMUNE"_s);
        prova.dialogo.rispondi(Risposta::Si);
        QCOMPARE(rinomina(u"BORGO"), u"BORGO"_s);
        // With this setting on, the name of a correspondent in use cannot be changed at all: no
        // answer is queued, and BORGO stays.
        prova.impostazioni.imposta(Impostazioni::ProtocolloInformatico, 1);
        QCOMPARE(rinomina(u"CITTA"), u"BORGO"_s);
        QVERIFY(prova.dialogo.detti().back().startsWith(u"Attenzione, modifica della denominazione"));

        // Row 2 is TRIBUNALE, used by entry 9. The Yes accepts the deletion, and the check on use
        // still stops it afterwards.
        rubrica.vaiA(u"grdCorrispondenti", 2);
        prova.dialogo.rispondi(Risposta::Si);
        rubrica.premi(u"cmdCancella");
        QCOMPARE(prova.dialogo.detti().back(), u"Il corrispondente è utilizzato nei protocolli !"_s);
        QCOMPARE(rubrica.righe(u"grdCorrispondenti"), 3);
    }

    void statisticsCountEachEntryOnce()
    {
        Ufficio prova;
        registra(prova, {2025, 0, 4, u"OUT"_s}, {{u"dt_protocollo"_s, QDate(2025, 2, 3)}});
        registra(prova, {2026, 0, 2, u"IN"_s}, {{u"tipo_corrispondente"_s, u"A"_s}, {u"id_corrispondente"_s, 2}});
        // Entry 4 of 2025 reaches COMUNE through two lists, and entry 1 of 2026 both directly and
        // through a list. That is four links but 2 entries, the total expected. The entry for
        // member 2 must not be counted for correspondent 2, whose total stays empty.
        prova.db.esegui(
            u"INSERT INTO prot_sviluppo_liste (anno, mese, id_prot, id_lista, tipo_componente, id_componente) "
            "VALUES (2025, 0, 4, 1, 'C', 1), (2025, 0, 4, 2, 'C', 1), (2026, 0, 1, 1, 'C', 1)"_s);
        Pilota rubrica(prova.sessione, u"frmProtCorrispondenti");
        prova.dialogo.rispondi(Risposta::Si);
        rubrica.premi(u"mnuStatistica");
        QCOMPARE(rubrica.colonna(u"grdCorrispondenti", u"TotProt"), QStringList({u"2"_s, {}, u"1"_s}));
        QCOMPARE(rubrica.cella(u"grdCorrispondenti", 0, u"MinDtProtocollo"), u"03/02/2025"_s);
        QVERIFY(!rubrica.visibile(u"cmdModifica"));
        rubrica.premi(u"mnuNonMovimentati");
        QCOMPARE(rubrica.colonna(u"grdCorrispondenti", u"denominazione"), QStringList{u"DELL'ORO 100%"_s});
        // Ticking the ceased ones also drops the filter on the unused: all four rows come back,
        // where the filter would have left DELL'ORO and EX DITTA.
        rubrica.spunta(u"chkCessati");
        QCOMPARE(rubrica.righe(u"grdCorrispondenti"), 4);

        const TabellaFoglio foglio =
            Corrispondenti::Elenco{.vista = Corrispondenti::Elenco::Statistica}.foglio(prova.sessione);
        QCOMPARE(foglio.colonne.back().titolo, u"MaxDtProtocollo"_s);
        // The sheet carries the date in ISO form, unlike the grid, which shows day/month/year.
        QCOMPARE(foglio.righe.front().back().toString(), u"2026-03-16"_s);
    }

    void otherRegistersAreCopiedOnce()
    {
        Ufficio prova;
        prova.db.eseguiTutti(u"INSERT INTO enti (cd_ente, ds_ente, ds_comune) "
                             "VALUES (7, 'ASL', 'IMOLA'), (8, 'Comune', NULL), (9, 'INPS', NULL);"
                             "INSERT INTO gruppi (cd_gruppo, ds_descrizione) VALUES (7, 'GRUPPO');"
                             "INSERT INTO associati (cd_gruppo, ds_descrizione) VALUES (7, 'STUDIO');"
                             "INSERT INTO simpatizzante (cd_matr, ds_cognome, ds_nome) VALUES (7, 'NERI', 'ADA')"_s);
        Pilota aggiunta(prova.sessione, u"frmProtAggGruppiStAss", {.classe = u"E"_s});
        // The body called Comune is not offered, since COMUNE is already a correspondent and case
        // makes no difference.
        QCOMPARE(aggiunta.colonna(u"lstArchivio", u"nome"), QStringList({u"ASL"_s, u"INPS"_s}));
        aggiunta.seleziona(u"lstArchivio", {0, 1});
        aggiunta.premi(u"cmdOK");
        // Key 7 exists in all four archives, so the letter has to be part of what marks a row as
        // copied. E7 is there already from the window and must not come in twice; the other three
        // are new.
        for (const QString &lettera : {u"E"_s, u"G"_s, u"A"_s, u"S"_s})
            Corrispondenti::Archivio::ParametriArchivio(lettera).copia(prova.db, {7});
        // In SQL joining a NULL gives NULL, so the rows without a town match only if the copy
        // stores empty text for it.
        QCOMPARE(colonnaDi(prova.db, u"SELECT id || travaso || denominazione || citta FROM prot_corrispondenti "
                                     "WHERE id > 4 ORDER BY id"_s)
                     .join(u'|'),
                 u"5E7ASLIMOLA|6E9INPS|7G7GRUPPO|8A7STUDIO|9S7NERI ADA"_s);
    }

    void theAccountingAddressBookIsImported()
    {
        RegistroProva prova(u"PROTOCOLLO"_s, u"VEK"_s);
        const auto importa = [&] { return Corrispondenti::ImportaQuastrelWinTop(prova.sessione); };
        QCOMPARE(rifiutoDi(importa), u"Manca la stringa di connessione al database QuastrelWinTop!"_s);
        prova.impostazioni.imposta(Impostazioni::QuastrelWinTopConn, u"DRIVER=Nessuno;PWD=segreta"_s);
        // The whole message is compared, so nothing of the connection string may appear in it.
        QCOMPARE(rifiutoDi(importa), u"Si è verificato un errore sulla connessione al database QuastrelWinTop!"_s);

        const QTemporaryDir cartella;
        // Key 40 has a postcode and a province that are too long, to be cut to 40100 and BO, and
        // key 41 has no name but still counts as imported.
        Database(cartella.filePath(u"conti.db"_s), Database::CreaSeManca)
            .eseguiTutti(u"CREATE TABLE CliFor (codice INTEGER, RagSoc TEXT, Contatto TEXT, indirizzo TEXT, cap TEXT, "
                         "Localita TEXT, provincia TEXT, nazione TEXT, email TEXT, pec TEXT, codfisc TEXT);"
                         "INSERT INTO CliFor (codice, RagSoc, cap, provincia) "
                         "VALUES (40, 'DELL''ORO', '4010099', 'BOL'), (41, NULL, NULL, NULL)"_s);
        prova.impostazioni.imposta(Impostazioni::QuastrelWinTopConn,
                                   u"DRIVER=SQLite3;Database="_s + cartella.filePath(u"conti.db"_s));
        QVERIFY(importa().contains(u"' 2 anagrafiche, inserite 2, modificate 0."));
        // The import leaves the setting protected, so the second run has to connect from the
        // protected form. It finds the same keys and updates both rows instead of adding them.
        QVERIFY(Segreti::protetto(prova.impostazioni(Impostazioni::QuastrelWinTopConn)));
        QVERIFY(importa().contains(u"inserite 0, modificate 2."));
        QCOMPARE(prova.db.valore(u"SELECT denominazione || cap || provincia FROM prot_corrispondenti WHERE id = 40"_s),
                 QVariant(u"DELL'ORO40100BO"_s));
    }
};

PROVA(TestCorrespondents)
#include "test_correspondents.moc"
