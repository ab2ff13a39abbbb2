/*
 * Adds a user through the window, takes rights from her and disables her, and checks the steps by
 * reading the users from the database or calling the login directly. ANNA, added in the first
 * part, is the user that the later steps work on, so their order matters.
 */
#include "core/users.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

// An administrator looks after the users.
class TestFinestraUtenti : public QObject
{
    Q_OBJECT

private slots:
    void inserisceEModifica();
};

void TestFinestraUtenti::inserisceEModifica()
{
    RegistroProva prova(u"FALCORIN"_s);
    const Edizione &edizione = prova.sessione.edizione;
    Utenti::creaAmministratore(prova.db, edizione, u"segreta-1"_s, prova.dialogo.oggi());
    Pilota finestra(prova.sessione, u"frmuser");
    // In this tree column 1 is the right to open, 2 to change and 3 to print.
    auto *diritti = finestra.trova<QTreeWidget>(u"S_diritti");

    finestra.premi(u"cmdInserisci");
    finestra.scrivi(u"F_cd_utente", u"ANNA");
    finestra.premi(u"cmdConferma"); // without a password
    QVERIFY(!Utenti::leggi(prova.db, edizione, u"ANNA"_s));
    finestra.scrivi(u"S_password", u"provvisoria");
    diritti->topLevelItem(0)->setCheckState(2, Qt::Unchecked); // may not change members
    QVERIFY(!diritti->topLevelItem(0)->data(3, Qt::CheckStateRole).isValid()); // no print right to give there
    QTreeWidgetItem *protocollo = diritti->findItems(u"Protocollo"_s, Qt::MatchExactly).first();
    protocollo->setCheckState(1, Qt::Unchecked);
    protocollo->setCheckState(2, Qt::Unchecked);
    finestra.premi(u"cmdConferma");
    const auto accesso = Utenti::accedi(prova.db, edizione, u"ANNA"_s, u"provvisoria"_s);
    QVERIFY(accesso && accesso->cambiaPassword);
    QVERIFY(accesso->utente.puo(Area::Albo, Aprire) && !accesso->utente.puo(Area::Albo, Modificare));
    QVERIFY(accesso->utente.puo(Area::Quote, Modificare | Stampare));
    QVERIFY(!accesso->utente.puo(Area::Protocollo, Aprire));

    finestra.premi(u"cmdModifica"); // ANNA is the current one
    // The code identifies the user and can't be edited once she exists.
    QVERIFY(!finestra.attivo(u"F_cd_utente"));
    finestra.spunta(u"S_fl_utente_disabilitato", true);
    finestra.premi(u"cmdConferma");
    // The password is still the right one; being disabled is enough to be refused.
    QVERIFY(!Utenti::accedi(prova.db, edizione, u"ANNA"_s, u"provvisoria"_s));
    QCOMPARE(prova.dialogo.detti().size(), 1);

    prova.db.esegui(
        u"UPDATE sicurezza SET cd_auth = 'T' WHERE cd_utente = 'ANNA'"_s); // a role that isn't given any more
    // A second window, opened after the change, so that it reads the new role.
    Pilota altra(prova.sessione, u"frmuser");
    altra.premi(u"cmdModifica");
    altra.scrivi(u"S_password", u"dimenticata");
    altra.premi(u"cmdConferma");
    // Saving a new password must not replace a role that the list no longer offers to others.
    QCOMPARE(Utenti::leggi(prova.db, edizione, u"ANNA"_s)->livello, u"T"_s);
    // Her T is offered beside the three usual roles; the user in row 1 sees just those three.
    QCOMPARE(altra.voci(u"S_cd_auth").size(), 4);
    altra.vaiA(u"elenco", 1);
    QCOMPARE(altra.voci(u"S_cd_auth").size(), 3);
}

PROVA(TestFinestraUtenti)
#include "test_users_window.moc"
