/*
 * Builds the main window from the entries of MenuPrincipale and keeps it up to date. azioni turns
 * each entry into a QAction, and the menus, the toolbar and the tiles in the middle work through
 * these actions, so an entry opens the same way wherever it is clicked. m_voci ties an action to
 * its entry; aggiorna uses the pair to set icon, tooltip and enabled state, when the action is
 * made, after it has been used and through ogniGiorno. The actions must exist before the centre is
 * built, which looks them up by name.
 */
#include "core/notices.h"
#include "core/window.h"
#include "shell/menu.h"
#include "shell/notices_panel.h"
#include "ui/style.h"

#include <QCommandLinkButton>
#include <QTimer>

// The window of the whole day: menus and toolbar, the main areas at hand, what needs attention today.
class frmMain : public Finestra
{
public:
    frmMain(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

protected:
    void keyPressEvent(QKeyEvent *evento) override;
    bool puoChiudere() override;

private:
    QList<QAction *> azioni(const std::vector<VoceMenu> &voci);
    QMenuBar *creaMenu(const QList<QAction *> &registri);
    QToolBar *creaBarra(const QList<QAction *> &registri);
    QWidget *creaCentro();
    QWidget *creaData();
    QWidget *creaRiquadri();
    QStatusBar *creaStato();
    // Whether an entry is enabled, and whether something waits behind it.
    void aggiorna(QAction *azione, const VoceMenu &voce);

    // Holds no separators. The pointers lead into the static lists of MenuPrincipale, which
    // outlive the window; a temporary list passed to azioni would leave them dangling.
    QHash<QAction *, const VoceMenu *> m_voci;
};

static const Catalogo::Voce<frmMain> voce(u"frmMain", Area::Libera);

namespace {

// The areas that most people need every day, with what they find there.
const std::vector<std::pair<QString, QString>> &riquadri()
{
    static const std::vector<std::pair<QString, QString>> riquadri{
        {u"Ravi"_s, u"Cercare un iscritto, aprire la sua scheda, stampare elenchi"_s},
        {u"PraticheA"_s, u"Iscrizioni, sospensioni, cancellazioni, trasferimenti"_s},
        {u"Praticanti"_s, u"Il registro dei praticanti e i loro tirocini"_s},
        {u"Quote"_s, u"Quote annuali, incassi, estratti conto, solleciti"_s},
        {u"Protocollo"_s, u"Corrispondenza in arrivo, in partenza e interna"_s},
        {u"Delibere"_s, u"Il registro delle delibere del consiglio"_s},
    };
    return riquadri;
}

// Under an icon "Pratiche - Ravi" takes two short lines.
QString suDueRighe(QString titolo)
{
    // "&Pratiche - Ravi" becomes "Pratiche Ravi" and then breaks at its first space. A single word
    // such as "Ravi" gets an empty second line, so that its button is as tall as the others.
    titolo.remove(u'&').replace(u" - "_s, u" "_s);
    const qsizetype spazio = titolo.indexOf(u' ');
    return spazio < 0 ? titolo + u"\n"_s : titolo.replace(spazio, 1, u'\n');
}

} // namespace

frmMain::frmMain(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Gestione "_s + sessione.edizione.nomeRegistro() + u" - "_s + sessione.collegio.nome);
    // Made once for both the Registri menu and the toolbar, so that a new icon or a disabled entry
    // shows in both.
    const QList<QAction *> registri = azioni(MenuPrincipale::barra());
    auto *scatola = new QVBoxLayout(this);
    scatola->setContentsMargins({});
    scatola->setSpacing(0);
    scatola->setMenuBar(creaMenu(registri));
    scatola->addWidget(creaBarra(registri));
    scatola->addWidget(creaCentro(), 1);
    scatola->addWidget(creaStato());
    setWindowState(Qt::WindowMaximized);
    ogniGiorno(sessione, this, [this] {
        for (const auto &[azione, voce] : m_voci.asKeyValueRange())
            aggiorna(azione, *voce);
    });
}

QList<QAction *> frmMain::azioni(const std::vector<VoceMenu> &voci)
{
    QList<QAction *> azioni;
    for (const VoceMenu &voce : voci) {
        auto *azione = new QAction(voce.titolo, this);
        azioni << azione;
        azione->setSeparator(voce.titolo.isEmpty());
        if (azione->isSeparator())
            continue;
        azione->setObjectName(voce.nome);
        azione->setIconText(suDueRighe(voce.titolo));
        azione->setVisible(voce.visibile(sessione()));
        // The lambda keeps a reference to the entry, not a copy. The update afterwards is there
        // because work in the opened window may have changed what waits behind the entry.
        quando(azione, &QAction::triggered, [this, azione, &voce] {
            voce.apri(sessione(), this);
            aggiorna(azione, voce);
        });
        aggiorna(azione, voce);
        m_voci.insert(azione, &voce);
    }
    return azioni;
}

void frmMain::aggiorna(QAction *azione, const VoceMenu &voce)
{
    const SegnaleMenu::Stato stato = SegnaleMenu::di(sessione(), voce.nome);
    azione->setIcon(Stile::icona(voce.nome, stato.daVedere));
    azione->setToolTip(stato.suggerimento);
    // Two conditions must agree: the entry's own, on rights, window and program, and that of
    // SegnaleMenu for the same name.
    azione->setEnabled(voce.abilitata(sessione()) && stato.abilitata);
}

QMenuBar *frmMain::creaMenu(const QList<QAction *> &registri)
{
    auto *barra = new QMenuBar;
    barra->addMenu(u"&Registri"_s)->addActions(registri);
    for (const Menu &menu : MenuPrincipale::menu())
        barra->addMenu(menu.titolo)->addActions(azioni(menu.voci));
    return barra;
}

QToolBar *frmMain::creaBarra(const QList<QAction *> &registri)
{
    auto *barra = new QToolBar;
    barra->setToolButtonStyle(Qt::ToolButtonTextUnderIcon);
    barra->setIconSize({28, 28});
    barra->addActions(registri);
    return barra;
}

QWidget *frmMain::creaCentro()
{
    QLabel *nome = Stile::titolo(sessione().collegio.nome);
    nome->setWordWrap(true); // some are long
    auto *pagina = new QWidget;
    pagina->setMaximumWidth(1200);
    disponi(pagina, Colonna{
                        nome,
                        creaData(),
                        Fila{creaRiquadri(), riquadroAvvisi(sessione())},
                    });
    pagina->layout()->setContentsMargins(32, 28, 32, 24);
    // The page is capped at 1200 pixels, so an outer widget takes the full width and its layout
    // centres the page: at 1920 pixels 360 remain on either side.
    auto *centro = new QWidget;
    auto *fila = new QHBoxLayout(centro);
    fila->addWidget(pagina);
    return centro;
}

QWidget *frmMain::creaData()
{
    const auto oggi = [this] { return QLocale(QLocale::Italian).toString(dialogo().oggi(), u"dddd d MMMM yyyy"_s); };
    QLabel *data = conNome(u"lblOggi"_s, Stile::sottotitolo(oggi()));
    // oggi is a function, asked anew at each call, so the label takes the current date and not
    // that of the window's opening.
    ogniGiorno(sessione(), data, [data, oggi] { data->setText(oggi()); });
    return data;
}

QWidget *frmMain::creaRiquadri()
{
    auto *gruppo = new QWidget;
    auto *griglia = new QGridLayout(gruppo);
    griglia->setContentsMargins({});
    griglia->setSpacing(12);
    int posizione = 0;
    for (const auto &[nome, descrizione] : riquadri()) {
        // Each name in riquadri must be that of an entry in MenuPrincipale::barra(): findChild
        // gives null for an unknown one, and the next line uses the result at once.
        auto *azione = findChild<QAction *>(nome);
        auto *riquadro = new QCommandLinkButton(azione->text().remove(u'&'), descrizione);
        riquadro->setIcon(azione->icon());
        riquadro->setIconSize({32, 32});
        riquadro->setMinimumHeight(fontMetrics().height() * 4); // all alike, though some say it in two lines
        riquadro->setEnabled(azione->isEnabled());
        connect(riquadro, &QPushButton::clicked, azione, &QAction::trigger);
        griglia->addWidget(riquadro, posizione / 2, posizione % 2);
        ++posizione;
    }
    // Six tiles, two to a row, fill rows 0 to 2, so the stretch goes to the empty row 3 and spare
    // height gathers below them.
    griglia->setRowStretch(griglia->rowCount(), 1); // the notices beside them may need more
    return gruppo;
}

QStatusBar *frmMain::creaStato()
{
    auto *stato = new QStatusBar;
    auto *nome = new Scritta(sessione().collegio.nome);
    nome->setMinimumWidth(1); // a long one widens no window
    stato->addWidget(nome, 1);
    stato->addPermanentWidget(new Scritta(u"Utente: "_s + sessione().utente.codice));
    stato->addPermanentWidget(new Scritta(QDir::toNativeSeparators(db().percorso())));
    return stato;
}

void frmMain::keyPressEvent(QKeyEvent *evento)
{
    // Esc closes the small windows, never the day's work.
    if (evento->key() != Qt::Key_Escape)
        Finestra::keyPressEvent(evento);
}

bool frmMain::puoChiudere()
{
    // A window with unsaved data may refuse; then everything stays.
    for (QWidget *aperta : QApplication::topLevelWidgets()) {
        // Asks the other visible windows one after the other; the first that refuses to close ends
        // the loop.
        if (aperta != this && aperta->isVisible() && !aperta->close())
            return false;
    }
    return true;
}
