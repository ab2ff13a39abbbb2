#include "core/users.h"
#include "core/window.h"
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
    const auto finestra = Catalogo::crea(prova.sessione, u"frmuser"_s, {}, nullptr);
    const auto premi = [&finestra](const QString &nome) { finestra->findChild<QPushButton *>(nome)->click(); };
    const auto scrivi = [&finestra](const QString &nome, const QString &testo) {
        finestra->findChild<QLineEdit *>(nome)->setText(testo);
    };
    auto *diritti = finestra->findChild<QTreeWidget *>(u"S_diritti"_s);
    finestra->show();

    premi(u"cmdInserisci"_s);
    scrivi(u"F_cd_utente"_s, u"ANNA"_s);
    premi(u"cmdConferma"_s); // without a password
    QVERIFY(!Utenti::leggi(prova.db, edizione, u"ANNA"_s));
    scrivi(u"S_password"_s, u"provvisoria"_s);
    diritti->topLevelItem(0)->setCheckState(2, Qt::Unchecked); // may not change members
    QVERIFY(!diritti->topLevelItem(0)->data(3, Qt::CheckStateRole).isValid()); // no print right to give there
    QTreeWidgetItem *protocollo = diritti->findItems(u"Protocollo"_s, Qt::MatchExactly).first();
    protocollo->setCheckState(1, Qt::Unchecked);
    protocollo->setCheckState(2, Qt::Unchecked);
    premi(u"cmdConferma"_s);
    const auto accesso = Utenti::accedi(prova.db, edizione, u"ANNA"_s, u"provvisoria"_s);
    QVERIFY(accesso && accesso->cambiaPassword);
    QVERIFY(accesso->utente.puo(Area::Albo, Aprire) && !accesso->utente.puo(Area::Albo, Modificare));
    QVERIFY(accesso->utente.puo(Area::Quote, Modificare | Stampare));
    QVERIFY(!accesso->utente.puo(Area::Protocollo, Aprire));

    premi(u"cmdModifica"_s); // ANNA is the current one
    QVERIFY(finestra->findChild<QLineEdit *>(u"F_cd_utente"_s)->isReadOnly());
    finestra->findChild<QCheckBox *>(u"S_fl_utente_disabilitato"_s)->setChecked(true);
    premi(u"cmdConferma"_s);
    QVERIFY(!Utenti::accedi(prova.db, edizione, u"ANNA"_s, u"provvisoria"_s));
    QCOMPARE(prova.dialogo.detti().size(), 1);
}

PROVA(TestFinestraUtenti)
#include "test_users_window.moc"
