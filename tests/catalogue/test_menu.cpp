#include "core/window_names.h"
#include "shell/menu.h"
#include "support/test_main.h"
#include "support/test_register.h"

// The entries of the main window lead somewhere.
class TestMenu : public QObject
{
    Q_OBJECT

private slots:
    void finestreConosciute();
    void abilitate_data();
    void abilitate();

private:
    static std::vector<VoceMenu> tutte();
};

std::vector<VoceMenu> TestMenu::tutte()
{
    std::vector<VoceMenu> voci = MenuPrincipale::barra();
    for (const Menu &menu : MenuPrincipale::menu())
        voci.insert(voci.end(), menu.voci.begin(), menu.voci.end());
    std::erase_if(voci, [](const VoceMenu &voce) { return voce.titolo.isEmpty(); });
    return voci;
}

void TestMenu::finestreConosciute()
{
    QSet<QString> nomi;
    for (const VoceMenu &voce : tutte()) {
        QVERIFY2(!nomi.contains(voce.nome), qPrintable(voce.nome + u" due volte"_s));
        nomi << voce.nome;
        QVERIFY2(voce.finestra.isEmpty() ? voce.azione != nullptr : nomeDiFinestra(voce.finestra),
                 qPrintable(voce.nome + u" apre la finestra sconosciuta "_s + voce.finestra));
    }
}

void TestMenu::abilitate_data()
{
    QTest::addColumn<QString>("livello");
    QTest::addColumn<int>("diritti"); // in every area
    QTest::addColumn<bool>("utenti");
    QTest::addColumn<bool>("password");
    QTest::newRow("amministratore") << "1" << 15 << true << true;
    QTest::newRow("sola lettura") << "3" << 13 << false << true;
    QTest::newRow("senza diritti") << "2" << 0 << false << true;
}

void TestMenu::abilitate()
{
    QFETCH(QString, livello);
    QFETCH(int, diritti);
    RegistroProva prova;
    prova.sessione.utente = {.codice = u"ANNA"_s, .livello = livello};
    for (int area = 0; area < int(Area::Libera); ++area)
        prova.sessione.utente.diritti[Area(area)] = diritti;
    for (const VoceMenu &voce : tutte()) {
        if (voce.nome == u"mnuUtenti")
            QTEST(voce.abilitata(prova.sessione), "utenti");
        else if (voce.nome == u"mnuCambioPassword")
            QTEST(voce.abilitata(prova.sessione), "password");
        else if (voce.area < Area::Libera && diritti == 0)
            QVERIFY2(!voce.abilitata(prova.sessione), qPrintable(voce.nome));
    }
}

PROVA(TestMenu)
#include "test_menu.moc"
