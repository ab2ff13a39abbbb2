/*
 * Opens the national register's card for one person against a test server and checks what it shows
 * and when it refuses to open. The window is given a number and a tax code, which must agree with
 * the server's record. The first test changes the server's data before opening, since the card's
 * grids are read straight after; the second passes requests that do not match and reads the
 * resulting message.
 */
#include "national/communications/national_office.h"
#include "support/driver.h"
#include "support/test_main.h"

class TestSchedaNazionale : public QObject
{
    Q_OBJECT

private slots:
    void datiEContributi()
    {
        UfficioNazionale prova;
        // There is no WHERE, so the change reaches every person on the server. The 999 stands for
        // an entry that cannot be looked up, which the card must show as not found.
        prova.server.db->esegui(u"UPDATE Anagrafica SET CodStato = 'C', DataCancellazione = '2025-02-01', "
                                "flDeceduto = 1, IDAltroAlbo2 = 999"_s);
        // Only two of these rows may appear: the one with a NULL payment date and the one of
        // person 8 are left out, and 2024 comes before 2025.
        prova.server.db->esegui(u"INSERT INTO F24Dettaglio (IdAnagrafica, Anno, DataVersamento, ImportoDebito) VALUES "
                                "(7, 2025, '2025-02-16', 1234.5), (7, 2024, '2024-02-16', 190), (7, 2026, NULL, 1), "
                                "(8, 2024, '2024-03-01', 2)"_s);
        Pilota scheda(prova.sessione, u"frmAlboUnicoAna", {.numero = 12, .testo = prova.codiceFiscale});
        const QStringList campi = scheda.colonna(u"dbgAnagrafica", u"Intestazione");
        const QStringList valori = scheda.colonna(u"dbgAnagrafica", u"Valore");
        const std::pair<QString, QString> attesi[]{{u"Cognome"_s, u"ROSSI"_s},
                                                   {u"Indirizzo predefinito"_s, u"Studio"_s},
                                                   {u"Studio cellulare"_s, u"333-1234"_s},
                                                   {u"Data cancellazione"_s, u"01/02/2025"_s},
                                                   {u"Deceduto"_s, u"Sì"_s},
                                                   {u"Altro Ravi"_s, u"*** non trovato ***"_s}};
        // A missing field gives index -1, for which value() returns an empty string, so the
        // comparison fails instead of reading out of range.
        for (const auto &[campo, valore] : attesi)
            QCOMPARE(valori.value(campi.indexOf(campo)), valore);
        QVERIFY(campi.contains(u"Residenza indirizzo"));
        for (const QStringView assente : {u"Studio fax", u"Corrisp. indirizzo", u"Nr. revisore c.", u"Denominazione"})
            QVERIFY(!campi.contains(assente));
        QCOMPARE(scheda.colonna(u"dbgContributi", u"ImportoDebito"), QStringList({u"190,00"_s, u"1.234,50"_s}));
        QCOMPARE(scheda.cella(u"dbgContributi", 0, u"DataVersamento"), u"16/02/2024"_s);
    }

    void restaChiusa()
    {
        UfficioNazionale prova;
        const std::pair<Passaggio, QString> casi[]{
            {{.numero = 13, .testo = prova.codiceFiscale}, u"(12) non corrisponde!"_s},
            {{.numero = 12, .testo = u"ALTRO'"_s}, u"(RSSNNA70A41A944X - ROSSI ANNA )"_s},
            {{.classe = u"A"_s, .numero = 12, .testo = prova.codiceFiscale}, u"con questo codice fiscale!"_s}};
        for (const auto &[chiesto, messaggio] : casi) {
            QVERIFY(!Pilota(prova.sessione, u"frmAlboUnicoAna", chiesto).aperta());
            // All cases share one prova, so reading message 0 each time relies on detti() starting
            // afresh after each call.
            QVERIFY(prova.dialogo.detti().value(0).endsWith(messaggio));
        }
    }
};

PROVA(TestSchedaNazionale)
#include "test_viewer.moc"
