/*
 * Builds a main window around a tree in which the bar's entries and each menu form a group.
 * aggiungi fills the tree once, from the constructor, and notes in m_voci which entry a row stands
 * for. Activating a row looks the entry up there, opens it and has aggiorna read its state again;
 * when another day begins, aggiorna runs over all rows.
 */
#include "core/notices.h"
#include "core/window.h"
#include "shell/menu.h"
#include "shell/notices_panel.h"
#include "ui/style.h"

// The older main window, for who has always worked with it: all entries in one list, each over the other windows.
class frmMainOLD : public Finestra
{
public:
    frmMainOLD(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void aggiungi(const QString &titolo, const std::vector<VoceMenu> &voci);
    void aggiorna(QTreeWidgetItem *riga, const VoceMenu &voce);

    QTreeWidget *m_elenco;
    // Holds pointers into the lists that MenuPrincipale hands out, so those must outlive the
    // window. Group rows are not in it.
    QHash<QTreeWidgetItem *, const VoceMenu *> m_voci;
};

// finestraPrincipale in startup.cpp asks for the window by this text, so the two must stay equal.
static const Catalogo::Voce<frmMainOLD> voce(u"frmMainOLD", Area::Libera);

frmMainOLD::frmMainOLD(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_elenco(new QTreeWidget)
{
    setWindowTitle(sessione.collegio.nome);
    m_elenco->setHeaderHidden(true);
    aggiungi(u"Registri"_s, MenuPrincipale::barra());
    for (const Menu &menu : MenuPrincipale::menu())
        aggiungi(menu.titolo, menu.voci);
    m_elenco->expandAll();
    quando(m_elenco, &QTreeWidget::itemActivated, [this](QTreeWidgetItem *riga, int) {
        const VoceMenu *scelta = m_voci.value(riga);
        // A group row has no entry: value() gives null for it, and activating it does nothing.
        if (!scelta || riga->isDisabled())
            return;
        scelta->apri(this->sessione(), this, true);
        // What was done in the opened window may have changed the row's icon, tooltip or enabled
        // state.
        aggiorna(riga, *scelta);
    });
    disponi(this, Colonna{Fila{m_elenco, riquadroAvvisi(sessione)}, Pulsanti{{}, {uscita()}}});
    resize(900, 680);
    ogniGiorno(sessione, this, [this] {
        for (const auto &[riga, voce] : m_voci.asKeyValueRange())
            aggiorna(riga, *voce);
    });
}

void frmMainOLD::aggiungi(const QString &titolo, const std::vector<VoceMenu> &voci)
{
    auto *gruppo = new QTreeWidgetItem(m_elenco, {QString(titolo).remove(u'&')});
    for (const VoceMenu &voce : voci) {
        if (voce.titolo.isEmpty() || !voce.visibile(sessione()))
            continue;
        auto *riga = new QTreeWidgetItem(gruppo, {QString(voce.titolo).remove(u'&')});
        aggiorna(riga, voce);
        m_voci.insert(riga, &voce);
    }
}

void frmMainOLD::aggiorna(QTreeWidgetItem *riga, const VoceMenu &voce)
{
    const SegnaleMenu::Stato stato = SegnaleMenu::di(sessione(), voce.nome);
    riga->setIcon(0, Stile::icona(voce.nome, stato.daVedere));
    riga->setToolTip(0, stato.suggerimento);
    riga->setDisabled(!voce.abilitata(sessione()) || !stato.abilitata);
}
