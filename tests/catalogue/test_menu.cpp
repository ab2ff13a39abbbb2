/*
 * Checks the entries of the main menu, first as plain data and then in open windows. The data
 * tests go through one flat list of bar and menus and ask each entry for its name, target,
 * visibility and rights under a session made for the case. The others open the new main window,
 * the old one or a member's window, change the catalogue, the program folder, the register or the
 * clock, and see whether entries and texts follow.
 */
#include "core/notices.h"
#include "core/window_names.h"
#include "platform/values/files.h"
#include "shell/menu.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_main.h"
#include "support/test_register.h"

// Gives the entry Parcelle the day of the month, by the session's clock, as its tooltip.
// unGiornoNuovoRinnovaISegnali reads it to see whether the signals were asked again. Being static,
// it exists before any window is built.
static const SegnaleMenu segnale(u"Parcelle", [](const Sessione &sessione) {
    return SegnaleMenu::Stato{.suggerimento = sessione.dialogo.oggi().toString(u"d"_s)};
});

// The entries of the main window lead somewhere.
class TestMenu : public QObject
{
    Q_OBJECT

private slots:
    void finestreConosciute();
    void elencoSpecialeDeiGiornalisti();
    void abilitate_data();
    void abilitate();
    void conUnaSolaArea();
    void senzaFinestraSonoSpente();
    void senzaProgrammaESpenta();
    void entrambeMostranoGliAvvisi();
    void laDataCambiaAMezzanotte();
    void entrambeSpengonoIlServizioNonConfigurato();
    void unGiornoNuovoRinnovaISegnali();

private:
    static std::vector<VoceMenu> tutte();
};

std::vector<VoceMenu> TestMenu::tutte()
{
    std::vector<VoceMenu> voci = MenuPrincipale::barra();
    for (const Menu &menu : MenuPrincipale::menu())
        voci.insert(voci.end(), menu.voci.begin(), menu.voci.end());
    // Entries without a title are left out, so that no test asks them for a name, a target or a
    // right.
    std::erase_if(voci, [](const VoceMenu &voce) { return voce.titolo.isEmpty(); });
    return voci;
}

void TestMenu::finestreConosciute()
{
    QSet<QString> nomi;
    for (const VoceMenu &voce : tutte()) {
        QVERIFY2(!nomi.contains(voce.nome), qPrintable(voce.nome + u" due volte"_s));
        nomi << voce.nome;
        // An entry without a window must have an action of its own; one with a window must name a
        // known one.
        QVERIFY2(voce.finestra.isEmpty() ? voce.azione != nullptr : nomeDiFinestra(voce.finestra),
                 qPrintable(voce.nome + u" apre la finestra sconosciuta "_s + voce.finestra));
    }
}

// Theirs is a section of the Ravi: the other register shows while an old one has somebody on it.
void TestMenu::elencoSpecialeDeiGiornalisti()
{
    const auto nascoste = [](const RegistroProva &prova) {
        QStringList nomi;
        for (const VoceMenu &voce : tutte()) {
            // Entries that list their editions are passed over: they may be hidden for that reason
            // alone, which is not what is tested here.
            if (voce.edizioni.isEmpty() && !voce.visibile(prova.sessione))
                nomi << voce.nome;
        }
        return nomi;
    };
    QCOMPARE(nascoste(RegistroProva(u"CARVENTI"_s)), QStringList());
    RegistroProva prova(u"NEBROVA"_s);
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    QCOMPARE(nascoste(prova), QStringList({u"ES"_s, u"mnuStatElencoSpeciale"_s}));
    // One member with this field set is enough. The same session is asked again, so an answer kept
    // from the first call would fail the test.
    prova.db.esegui(u"UPDATE ragioniere SET cd_domanda_elenco = 1 WHERE cd_matr = ?"_s, membro);
    QCOMPARE(nascoste(prova), QStringList());
}

void TestMenu::abilitate_data()
{
    QTest::addColumn<QString>("livello");
    QTest::addColumn<int>("diritti"); // in every area
    QTest::addColumn<bool>("utenti");
    QTest::addColumn<bool>("password");
    // Only this row may manage users, while changing the password stays open even to the user
    // without rights.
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
    // The two named entries are compared with the columns of the row. The others are checked only
    // when there are no rights at all, and only in areas before Libera; with rights, an entry may
    // still be off for other reasons.
    for (const VoceMenu &voce : tutte()) {
        if (voce.nome == u"mnuUtenti")
            QTEST(voce.abilitata(prova.sessione), "utenti");
        else if (voce.nome == u"mnuCambioPassword")
            QTEST(voce.abilitata(prova.sessione), "password");
        else if (voce.area < Area::Libera && diritti == 0)
            QVERIFY2(!voce.abilitata(prova.sessione), qPrintable(voce.nome));
    }
}

// Where rights stand per area.
void TestMenu::conUnaSolaArea()
{
    RegistroProva prova(u"FALCORIN"_s);
    const auto aperte = [&](Area area) {
        // Replaces the whole user, so no right is left over from the call before.
        prova.sessione.utente = {.codice = u"ANNA"_s, .livello = u"2"_s, .diritti = {{area, Aprire}}};
        QStringList nomi;
        for (const VoceMenu &voce : tutte()) {
            const bool diIscritti =
                QStringList{u"Info"_s, u"mnuEsamiAbilitazione"_s, u"mnuStampaTimbri"_s, u"mnuStampaTesserini"_s}
                    .contains(voce.nome);
            // Names come in the order of tutte, bar first and then the menus, and the expected
            // texts below depend on it.
            if (diIscritti && voce.abilitata(prova.sessione))
                nomi << voce.nome;
        }
        return nomi.join(u' ');
    };
    QCOMPARE(aperte(Area::Protocollo), QString());
    QCOMPARE(aperte(Area::Albo), u"Info mnuStampaTimbri mnuStampaTesserini"_s);
    QCOMPARE(aperte(Area::Praticanti), u"Info mnuEsamiAbilitazione"_s);
}

void TestMenu::senzaFinestraSonoSpente()
{
    RegistroProva prova;
    const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s);
    for (const auto &[finestra, comando, meta] : {std::tuple{u"frmMain"_s, u"mnuTabelle"_s, u"frmTabelle"_s},
                                                  {u"frm01"_s, u"attiva_cert"_s, u"frm04"_s},
                                                  {u"frm01"_s, u"cmdstampaana"_s, u"frmstampa"_s}}) {
        const Controfigura presente(meta);
        const Passaggio apertura{.operazione = u"I"_s, .classe = u"C"_s, .cdMatr = membro};
        // Shown to be on first, so that being off later can only come from the withdrawal.
        QVERIFY2(Pilota(prova.sessione, finestra, apertura).attivo(comando), qPrintable(comando));
        const auto ritirata = Catalogo::ritira(meta);
        const bool attivo = Pilota(prova.sessione, finestra, apertura).attivo(comando);
        // Put back before the check, because QVERIFY2 leaves the function when it fails and the
        // tests after it would find the window missing from the catalogue.
        Catalogo::iscrivi(meta, *ritirata);
        QVERIFY2(!attivo, qPrintable(comando));
    }
}

void TestMenu::senzaProgrammaESpenta()
{
    RegistroProva prova;
    const QTemporaryDir programmi;
    prova.sessione.cartelle.programma = programmi.path() + u'/';
    const std::vector<VoceMenu> voci = tutte();
    const auto utilita = std::ranges::find(voci, u"Corvessa"_s, &VoceMenu::programma);
    QVERIFY(utilita != voci.end());
    // The program folder is still empty here, so the entry must be off.
    QVERIFY(!Pilota(prova.sessione, u"frmMain").attivo(utilita->nome));

    const QString programma = programmi.filePath(utilita->programma);
    scriviFile(programma, "programma");
    QFile::setPermissions(programma, QFile::ReadOwner | QFile::ExeOwner);
    QVERIFY(Pilota(prova.sessione, u"frmMain").attivo(utilita->nome));
}

void TestMenu::entrambeMostranoGliAvvisi()
{
    RegistroProva prova;
    prova.popola();
    const QString avvisi = Avvisi::raccogli(prova.sessione).trimmed();
    // Two empty texts would also be equal below, so there must be something to show.
    QVERIFY(!avvisi.isEmpty());
    for (const QString &principale : {u"frmMain"_s, u"frmMainOLD"_s})
        QCOMPARE(Pilota(prova.sessione, principale).testo(u"txtAvvisi").simplified(), avvisi.simplified());

    // What has been dealt with is gone when the user comes back.
    Pilota principale(prova.sessione, u"frmMain");
    prova.db.esegui(u"UPDATE allegati_albo SET notifiche_inviate = 1"_s);
    prova.db.esegui(u"UPDATE allegati_prat SET notifiche_inviate = 1"_s);
    // The open window still shows the old notice after the update; only its return to the front
    // may clear it.
    QVERIFY(principale.testo(u"txtAvvisi").contains(u"Autocertificazioni"));
    QWidget altra;
    // The other window is made active first, since the main one must lose the focus before it can
    // get it back.
    for (QWidget *finestra : {&altra, principale.finestra()}) {
        finestra->show();
        finestra->activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(finestra));
    }
    principale.attendi([&] { return !principale.testo(u"txtAvvisi").contains(u"Autocertificazioni"); });
}

void TestMenu::laDataCambiaAMezzanotte()
{
    RegistroProva prova;
    Pilota principale(prova.sessione, u"frmMain");
    // The window is already open when the clock jumps, so the label has to renew itself.
    prova.dialogo.impostaAdesso({QDate(2027, 1, 1), QTime(0, 0)});
    principale.attendi([&] { return principale.testo(u"lblOggi") == u"venerdì 1 gennaio 2027"; });
}

void TestMenu::entrambeSpengonoIlServizioNonConfigurato()
{
    RegistroProva prova;
    QVERIFY(!Pilota(prova.sessione, u"frmMain").attivo(u"Sorvane"));
    // The old window shows its entries in a tree, without actions to find by name, so they are
    // looked up by title.
    const auto vecchia = Catalogo::crea(prova.sessione, u"frmMainOLD"_s, {}, nullptr);
    const auto spenta = [&vecchia](const QString &titolo) {
        return vecchia->findChild<QTreeWidget *>()->findItems(titolo, Qt::MatchRecursive).at(0)->isDisabled();
    };
    QVERIFY(spenta(u"Servizio in linea"_s));
    // The counterpart: a tree that is disabled as a whole would pass the line above.
    QVERIFY(!spenta(u"Quote"_s));
}

void TestMenu::unGiornoNuovoRinnovaISegnali()
{
    RegistroProva prova;
    Pilota principale(prova.sessione, u"frmMain");
    Pilota vecchia(prova.sessione, u"frmMainOLD");
    const auto suggerimenti = [&] {
        return QStringList{principale.finestra()->findChild<QAction *>(u"Parcelle"_s)->toolTip(),
                           vecchia.finestra()
                               ->findChild<QTreeWidget *>()
                               ->findItems(u"Parcelle"_s, Qt::MatchRecursive)
                               .at(0)
                               ->toolTip(0)};
    };
    // The test clock stands on the 16th; one day more must give 17 in both windows without opening
    // them again.
    QCOMPARE(suggerimenti(), QStringList({u"16"_s, u"16"_s}));
    prova.dialogo.impostaAdesso(prova.dialogo.adesso().addDays(1));
    principale.attendi([&] { return suggerimenti() == QStringList({u"17"_s, u"17"_s}); });
}

PROVA(TestMenu)
#include "test_menu.moc"
