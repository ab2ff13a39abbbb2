/*
 * Checks the further addresses of a person: how they are numbered, which one is for mailing, and
 * that none is entered twice. Each test makes a Prova, a register with one member in it, changes
 * addresses through AltriRecapiti or the window frmrecap, and compares the whole list written as
 * one short string. A person is known by class and key together, so several tests give another
 * class the same key and check that the two stay apart.
 */
#include "registers/common/people/further_addresses.h"
#include "registers/members/contacts/contacts.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestAltriRecapiti : public QObject
{
    Q_OBJECT

private slots:
    void numeriEPrincipaleSeguonoLaCancellazione();
    void unSoloRecapitoPrincipale();
    void stessoIndirizzoUnaVoltaPerPersona();
    void finestraInserisceModificaCancella();
};

namespace {

struct Prova : RegistroProva
{
    // The base register is complete before membro is initialised, so iscritto can already write to
    // it.
    Prova() : membro(iscritto(u"ROSSI"_s, u"ANNA"_s)) { }
    // A chiave of 0 stands for the member of this register. The result of aggiungi is dereferenced
    // unchecked, so a test must not add the same address twice for one person through here.
    Record recapito(const QString &via, const QString &classe = u"C"_s, int chiave = 0)
    {
        const qint64 riga = *AltriRecapiti::aggiungi(sessione, classe, chiave ? chiave : membro,
                                                     {{u"ds_indirizzo"_s, via},
                                                      {u"ds_localita"_s, u"BOLOGNA"_s},
                                                      {u"cd_cap"_s, u"40121"_s},
                                                      {u"cd_provincia"_s, u"BO"_s}});
        return *AltriRecapiti::cerca(db, riga);
    }
    // "1VIA ROMA 2VIA PO*": the numbers, and a star at the mailing address
    QString recapiti(const QString &classe = u"C"_s)
    {
        QStringList trovati;
        // A corrispondenza that is not null is the mark of the mailing address, whatever its
        // value.
        for (const Riga &riga : db.righe(AltriRecapiti::elenco, classe, membro))
            trovati << riga.testo(u"progressivo_recapito") + riga.testo(u"ds_indirizzo")
                           + (riga.nullo(u"corrispondenza") ? QString() : u"*"_s);
        return trovati.join(u' ');
    }
    int membro;
};

} // namespace

void TestAltriRecapiti::numeriEPrincipaleSeguonoLaCancellazione()
{
    Prova prova;
    const Record primo = prova.recapito(u"VIA ROMA"_s);
    const int altro = prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
    // Another person's address takes a number in between, which is why the member's second one
    // becomes 3 and not 2.
    prova.recapito(u"VIA ALTRUI"_s, u"C"_s, altro);
    const Record terzo = prova.recapito(u"VIA PO"_s);
    QCOMPARE(prova.recapiti(), u"1VIA ROMA 3VIA PO"_s);
    AltriRecapiti::scambiaPrincipale(prova.sessione, terzo);
    // Update 7 still waits and names addresses 1 and 3; update 8, in state E, names 3. Once
    // address 1 is deleted and 3 becomes 1, the references of 7 must read null and 1, while 8
    // keeps its 3.
    prova.db.eseguiTutti(
        u"INSERT INTO SorvaneAnagrafica (IdAggiornamento, CDMATR, CLASSE, Stato) VALUES (7, %1, 'C', 'N'), (8, %1, "
        u"'C', "
        "'E');"
        "INSERT INTO SorvaneIndirizzo (IdAggiornamento, PROGRESSIVOINDIRIZZOALBO) VALUES (7, 1), (7, 3), (8, 3)"_s.arg(
            prova.membro));

    AltriRecapiti::elimina(prova.sessione, primo);
    QCOMPARE(prova.recapiti(), u"1VIA PO*"_s);
    // The member's own record holds the number of the mailing address, so it has to follow the
    // renumbering from 3 to 1.
    QCOMPARE(prova.db.valore(u"SELECT progressivo_recapito FROM ragioniere WHERE cd_matr = ?"_s, prova.membro).toInt(),
             1);
    // Online edits that wait for review follow; those already applied are history.
    QCOMPARE(prova.db.valore(u"SELECT group_concat(COALESCE(PROGRESSIVOINDIRIZZOALBO, '-')) FROM SorvaneIndirizzo"_s)
                 .toString(),
             u"-,1,3"_s);
    // The record is stale and its number 1 now belongs to VIA PO. Deleting must throw instead of
    // taking the wrong address.
    QVERIFY_THROWS_EXCEPTION(Errore, AltriRecapiti::elimina(prova.sessione, primo));
    QCOMPARE(prova.recapiti(), u"1VIA PO*"_s);
}

void TestAltriRecapiti::unSoloRecapitoPrincipale()
{
    Prova prova;
    const Record roma = prova.recapito(u"VIA ROMA"_s);
    const Record po = prova.recapito(u"VIA PO"_s);
    // A trainee with the member's key but class P. His mark must neither disturb the member's nor
    // be disturbed by it.
    prova.db.inserisci(u"praticante"_s, {{u"cd_matr"_s, prova.membro}});
    AltriRecapiti::scambiaPrincipale(prova.sessione, prova.recapito(u"VIA TRENTO"_s, u"P"_s));
    AltriRecapiti::scambiaPrincipale(prova.sessione, roma);
    // Marking one address takes the mark from the other, so at most one has it.
    AltriRecapiti::scambiaPrincipale(prova.sessione, po);
    QCOMPARE(prova.recapiti(), u"1VIA ROMA 2VIA PO*"_s);
    // The same call on the marked address removes the mark.
    AltriRecapiti::scambiaPrincipale(prova.sessione, po);
    QCOMPARE(prova.recapiti(), u"1VIA ROMA 2VIA PO"_s);

    // The place that he has chosen in his record is left alone; choosing another one there takes the mark away.
    const auto scelto = [&] { return prova.db.valore(u"SELECT fl_recapito FROM ragioniere"_s).toString(); };
    Record scheda = *prova.db.primaRiga(u"SELECT * FROM ragioniere"_s);
    RecapitiIscritto::salva(prova.sessione, scheda, {{u"fl_recapito"_s, u"1"_s}}, {});
    AltriRecapiti::scambiaPrincipale(prova.sessione, po);
    QCOMPARE(prova.recapiti() + scelto(), u"1VIA ROMA 2VIA PO*1"_s);
    scheda = *prova.db.primaRiga(u"SELECT * FROM ragioniere"_s);
    // Changing fl_recapito from 1 to 2 is a new choice of place, so the further address loses its
    // mark.
    RecapitiIscritto::salva(prova.sessione, scheda, {{u"fl_recapito"_s, u"2"_s}}, {});
    QCOMPARE(prova.recapiti() + scelto(), u"1VIA ROMA 2VIA PO2"_s);
    // po was read when it was inserted, yet each call turns the mark that the database holds now:
    // on, then off. fl_recapito stays 2 throughout.
    AltriRecapiti::scambiaPrincipale(prova.sessione, po);
    AltriRecapiti::scambiaPrincipale(prova.sessione, po);
    QCOMPARE(prova.recapiti() + scelto(), u"1VIA ROMA 2VIA PO2"_s);
    AltriRecapiti::scambiaPrincipale(prova.sessione, po);
    // The address is marked when it goes and is read again first, as po still holds the values of
    // its insertion. The choice in the member's record survives.
    AltriRecapiti::elimina(prova.sessione, *AltriRecapiti::cerca(prova.db, po.lungo(u"riga")));
    QCOMPARE(prova.recapiti() + scelto(), u"1VIA ROMA2"_s);
    QCOMPARE(prova.recapiti(u"P"_s), u"3VIA TRENTO*"_s); // another person with the same key
}

void TestAltriRecapiti::stessoIndirizzoUnaVoltaPerPersona()
{
    Prova prova;
    // Quotes, an apostrophe and a percent sign must be compared as plain text for the second
    // attempt to be recognised as a duplicate.
    const QVariantMap valori{{u"ds_indirizzo"_s, u"VIA \"DELL'ORSO\" 5%"_s}, {u"ds_localita"_s, u"BOLOGNA"_s}};
    QVERIFY(AltriRecapiti::aggiungi(prova.sessione, u"C"_s, prova.membro, valori));
    QVERIFY(!AltriRecapiti::aggiungi(prova.sessione, u"C"_s, prova.membro, valori));
    // Same key but another class, so another person, who may have the same address.
    QVERIFY(AltriRecapiti::aggiungi(prova.sessione, u"S"_s, prova.membro, valori));
}

void TestAltriRecapiti::finestraInserisceModificaCancella()
{
    Prova prova;
    Pilota finestra(prova.sessione, u"frmrecap", {.classe = u"C"_s, .cdMatr = prova.membro});

    finestra.premi(u"ButNuovo");
    finestra.scrivi(u"ds_localita", u"bologna");
    finestra.scrivi(u"cd_provincia", u"bo");
    finestra.scrivi(u"cd_cap", u"40121");
    finestra.premi(u"ButConferma");
    // The street is missing, so nothing is stored and the entry stays open: the fields already
    // typed are not typed again below.
    QCOMPARE(prova.dialogo.detti(), QStringList{u" L'indirizzo e' obbligatorio!"_s});
    finestra.scrivi(u"ds_indirizzo", u"via roma");
    finestra.premi(u"ButConferma");
    QCOMPARE(prova.recapiti(), u"1VIA ROMA"_s);

    finestra.premi(u"cmdModifica");
    finestra.scrivi(u"ds_indirizzo", u"via po");
    // Cancelling drops what was typed, so the list still has the old street.
    finestra.premi(u"ButAnnulla");
    QCOMPARE(prova.recapiti(), u"1VIA ROMA"_s);
    finestra.premi(u"cmdModifica");
    finestra.scrivi(u"ds_indirizzo", u"via po");
    finestra.premi(u"ButConferma");
    // This button sets the mailing mark, seen as the star.
    finestra.premi(u"But_invio_ok");
    QCOMPARE(prova.recapiti(), u"1VIA PO*"_s);

    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"ButCancella");
    QCOMPARE(prova.recapiti(), QString());
    // With no address left there is nothing to delete, so the button goes off.
    QVERIFY(!finestra.attivo(u"ButCancella"));
}

PROVA(TestAltriRecapiti)
#include "test_addresses.moc"
