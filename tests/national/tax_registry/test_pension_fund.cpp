/*
 * Drives two windows as a user would and checks what they leave in the database. One test writes a
 * spreadsheet, has it imported and compares the members' columns with its rows; the other deletes
 * a member's changes until none is left. Answers to dialogs are set before the press that asks for
 * them.
 */
#include "national/office.h"
#include "platform/sheets/sheet_writer.h"
#include "support/driver.h"
#include "support/test_main.h"

class TestCassaPrevidenza : public QObject
{
    Q_OBJECT

private slots:
    void fileDellaCassa()
    {
        UfficioInRegola prova(u"LUMERADO"_s);
        prova.membro(u"ROSSI"_s);
        // Same surname, but a null dt_iscrizione: the import is expected to change the first ROSSI
        // and leave this one alone.
        prova.membro(u"ROSSI"_s, {{u"dt_iscrizione"_s, {}}});
        prova.membro(u"VERDI"_s, {{u"fl_non_esercente"_s, true}, {u"dt_fine_attivita"_s, QDate(2020, 1, 1)}});
        prova.membro(u"SENZA"_s, {{u"cd_fiscale"_s, u""_s}});
        ScrittoreFogli fogli(prova.sceglie(u"cassa.xlsx"_s));
        fogli.foglio(u"Dati"_s, {{u"Data ultima cessazione attivita"_s, Formato::Data},
                                 {u"CODICE FISCALE"_s},
                                 {u"Ultima ripresa attività"_s, Formato::Data}});
        const QDate giorno(2025, 4, 1);
        fogli.riga({giorno, prova.codiceDi(u"ROSSI"_s), giorno.addDays(1)});
        // The empty first cell must clear VERDI's 2020-01-01 and put fl_non_esercente back to 0.
        fogli.riga({{}, prova.codiceDi(u"VERDI"_s), giorno});
        // A row without a tax code must not match SENZA, whose stored code is empty too.
        fogli.riga({giorno, {}, {}});
        fogli.riga({giorno, u"IGNOTO"_s, {}});
        fogli.concludi();

        Pilota finestra(prova.sessione, u"frmVarAnagTrib");
        prova.dialogo.rispondi(Risposta::Si);
        finestra.premi(u"mnuImpFileCassa");
        QCOMPARE(prova.dialogo.detti().last(2), QStringList({u"Attenzione, codice fiscale IGNOTO non trovato!"_s,
                                                             u"Aggiornamento completato. 2 anagrafiche aggiornate"_s}));
        // SQLite's printf turns NULL into an empty string, so an untouched member reads as 0,
        // three spaces, 0.
        QCOMPARE(prova.testi(
                     u"SELECT printf('%d %s %s %d', fl_non_esercente, dt_fine_attivita, dt_ripresa_attivita, fl_web) "
                     "FROM ragioniere ORDER BY cd_matr"_s),
                 QStringList({u"1 2025-04-01 2025-04-02 1"_s, u"0   0"_s, u"0  2025-04-01 1"_s, u"0   0"_s}));
        QCOMPARE(finestra.testo(u"cmbEsercizioAttivita"), u"Utilizza info 'Non Esercente'"_s);
    }

    void variazioniEliminate()
    {
        UfficioInRegola prova;
        prova.membro(u"ROSSI"_s);
        prova.membro(u"VERDI"_s);
        // Member 2 has a progressivo 2 as well, so a deletion that ignored cd_matr would show in
        // the last query.
        prova.db.esegui(
            u"INSERT INTO variazioni_eppi VALUES (1, 1, '2020-01-01', 0, NULL), (1, 2, '2021-01-01', 2, NULL), "
            "(1, 3, '2022-01-01', 7, NULL), (2, 2, '2021-01-01', 2, NULL)"_s);
        Pilota finestra(prova.sessione, u"frmVarStatoEppi", {.cdMatr = 1});
        finestra.vaiA(u"Grid1", 1);
        prova.dialogo.rispondi(Risposta::Si);
        finestra.premi(u"cmdElimina0");
        // Grid rows count from 0, so row 1 was progressivo 2; the old 3 moves up to 2, and its
        // state 7 reads as Sconosciuto.
        QCOMPARE(finestra.colonna(u"Grid1", u"progressivo"), QStringList({u"1"_s, u"2"_s}));
        QCOMPARE(finestra.colonna(u"Grid1", u"descrizione"), QStringList({u"Iscritto"_s, u"Sconosciuto"_s}));
        prova.dialogo.rispondi(Risposta::Si);
        finestra.premi(u"cmdElimina1");
        QCOMPARE(prova.testi(u"SELECT cd_matr FROM variazioni_eppi"_s), QStringList{u"2"_s});
        finestra.premi(u"cmdElimina1");
        QVERIFY(prova.dialogo.detti().last().startsWith(u"Attualmente non è possibile"));
    }
};

PROVA(TestCassaPrevidenza)
#include "test_pension_fund.moc"
