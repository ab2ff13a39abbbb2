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

// Windows that the menu names and that nobody has built yet. A name that stands in neither place is a slip of the pen.
static const QStringList daCostruire{u"RicPrat"_s,
                                     u"pratistr"_s,
                                     u"frm16"_s,
                                     u"frmQuoteMain"_s,
                                     u"frmProtMenu"_s,
                                     u"frmDelibRegistrazione"_s,
                                     u"frmetch"_s,
                                     u"frmGrup"_s,
                                     u"frmAssociati"_s,
                                     u"frmSimp"_s,
                                     u"Parcelle"_s,
                                     u"frmStatoAutocert"_s,
                                     u"frmSorvane"_s,
                                     u"enti"_s,
                                     u"frmEsami_Abilitazione"_s,
                                     u"frmStampa3"_s,
                                     u"frmstampaPP"_s,
                                     u"frmstampaVA"_s,
                                     u"frmstampa2"_s,
                                     u"frmStampaTimbri"_s,
                                     u"frmStampaControlliPraticanti"_s,
                                     u"elsimp"_s,
                                     u"frmTesseriniStampa"_s,
                                     u"frmstat"_s,
                                     u"frmstat3"_s,
                                     u"frmParametri4"_s,
                                     u"frmVarAnagTrib"_s,
                                     u"frmEsportazioneAlboUnico"_s,
                                     u"frmExport818"_s,
                                     u"frmParametri16"_s,
                                     u"frmTiravel"_s,
                                     u"frmTiravelPrat"_s,
                                     u"frmParametri15"_s,
                                     u"frmVekMailFax"_s};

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
        QVERIFY2(voce.azione || Catalogo::contiene(voce.finestra) || daCostruire.contains(voce.finestra),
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
