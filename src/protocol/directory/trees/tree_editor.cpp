/*
 * Provides a tree widget that edits a table whose rows have parents; what differs from one use to
 * another, such as the table, the texts and the way to fill the tree, comes in Regole. Renaming,
 * closing and moving write to the database first and then call ricarica(), which fills the tree
 * anew and finds the current and unfolded rows again by their keys. A rename runs in steps:
 * rinomina() opens the box, commitData() keeps the text, and closeEditor() puts off salvaNome()
 * until the event is over.
 */
#include "protocol/directory/trees/tree_editor.h"

#include "protocol/service/topics.h"
#include "ui/progress.h"

AlberoModificabile::AlberoModificabile(Finestra *finestra, Regole regole)
    : m_finestra(finestra), m_regole(std::move(regole)), m_menu(new QMenu(finestra))
{
    setHeaderHidden(true);
    setUniformRowHeights(true);
    setEditTriggers(NoEditTriggers);
    setMinimumSize(560, 320);
    if (m_regole.trascinabile && permesso())
        setDragDropMode(InternalMove);
    finestra->quando(this, &QTreeWidget::currentItemChanged, [this] { AbilitaMenuNodo(); });
    // Repeated when the menu opens, since a row may have gained children while it stayed the
    // current one.
    finestra->quando(m_menu, &QMenu::aboutToShow, [this] { AbilitaMenuNodo(); });
}

bool AlberoModificabile::permesso() const
{
    return m_regole.modificabile && m_finestra->sessione().utente.puo(Area::Protocollo, Modificare);
}

QList<QTreeWidgetItem *> AlberoModificabile::rami() const
{
    QList<QTreeWidgetItem *> voci;
    for (QTreeWidgetItemIterator voce(const_cast<AlberoModificabile *>(this)); *voce; ++voce) {
        // A key of 0 belongs to no row of the table, as with a new row that has not been saved.
        if (chiave(*voce) != 0)
            voci << *voce;
    }
    return voci;
}

QTreeWidgetItem *AlberoModificabile::trova(int id) const
{
    const QList<QTreeWidgetItem *> voci = rami();
    // If nothing matches, the position equals the size of the list, and value() gives null for it.
    return voci.value(std::ranges::find(voci, id, chiave) - voci.begin());
}

void AlberoModificabile::ricarica(int id)
{
    const Clessidra attesa;
    // Without an id the current row is kept. It is read before the fill, as are the unfolded keys,
    // because the fill makes new items.
    const int dove = id != 0 ? id : corrente();
    QSet<int> aperte;
    for (const QTreeWidgetItem *voce : rami()) {
        if (voce->isExpanded())
            aperte << chiave(voce);
    }
    m_regole.riempi();
    for (QTreeWidgetItem *voce : rami()) {
        if (aperte.contains(chiave(voce)))
            voce->setExpanded(true);
    }
    if (QTreeWidgetItem *voce = trova(dove)) {
        setCurrentItem(voce);
        scrollToItem(voce);
    }
    AbilitaMenuNodo();
}

Elemento AlberoModificabile::ricerca()
{
    m_cerca = conNome(u"txtCerca"_s, new CampoTesto);
    m_cerca->setPlaceholderText(u"Inserire il testo da ricercare"_s);
    m_finestra->quando(m_cerca, &QLineEdit::returnPressed, [this] { cerca(); });
    return Fila{m_cerca, m_finestra->pulsante(u"cmdCerca"_s, u"Ce&rca"_s, [this] { cerca(); })};
}

void AlberoModificabile::cerca()
{
    const QString testo = m_cerca->testo();
    if (testo.isEmpty())
        return;
    m_regole.completa();
    // Goes on after the last hit while that is still the current row, and otherwise starts from
    // the top. With hits in rows 3 and 8, the first search stops at 3 and the second at 8; the
    // third finds none and makes m_trovata invalid, so the fourth starts over.
    const bool prosegue = m_trovata.isValid() && m_trovata == currentIndex();
    QTreeWidgetItemIterator voce = prosegue ? ++QTreeWidgetItemIterator(currentItem()) : QTreeWidgetItemIterator(this);
    while (*voce && !(*voce)->text(0).contains(testo, Qt::CaseInsensitive))
        ++voce;
    m_trovata = indexFromItem(*voce);
    if (!*voce)
        return m_finestra->dialogo().mostra(u"Fine ricerca"_s);
    setCurrentItem(*voce);
    scrollToItem(*voce);
    (*voce)->setExpanded(true);
}

QPushButton *AlberoModificabile::pulsanteNuovo(const QString &testo)
{
    QPushButton *nuovo = m_finestra->pulsante(u"cmdNuovo"_s, testo, [this] { inserisci(nullptr); });
    nuovo->setEnabled(permesso());
    return nuovo;
}

QAction *AlberoModificabile::comando(const QString &nome, const QString &testo, const std::function<void()> &azione,
                                     const std::function<bool(const QTreeWidgetItem &)> &usabile)
{
    QAction *nuovo = m_finestra->azione(nome, testo, azione);
    nuovo->setEnabled(false);
    m_menu->addAction(nuovo);
    m_comandi.emplace_back(nuovo, usabile);
    return nuovo;
}

void AlberoModificabile::comandiChiusura(const QString &chiudi, const QString &apri)
{
    m_menu->addSeparator();
    // The condition compares the row's state with what the command would do, so an open row
    // enables only the closing and a closed row only the reopening.
    for (const bool chiude : {true, false})
        comando(
            chiude ? u"mnuChiudi"_s : u"mnuApri"_s, chiude ? chiudi : apri, [this, chiude] { ChiudiRiapri(chiude); },
            [chiude](const QTreeWidgetItem &voce) { return voce.data(0, Protocollo::ruoloChiuso).toBool() != chiude; });
}

void AlberoModificabile::AbilitaMenuNodo()
{
    // The order of the tests matters: usabile receives *currentItem(), which needs a current row,
    // and it may query the database.
    for (const auto &[comando, usabile] : m_comandi)
        comando->setEnabled(permesso() && corrente() != 0 && (!usabile || usabile(*currentItem())));
}

void AlberoModificabile::contextMenuEvent(QContextMenuEvent *evento)
{
    // Only a mouse click can miss the rows; from the keyboard the menu is meant for the current
    // one.
    const bool nelVuoto = evento->reason() == QContextMenuEvent::Mouse && !itemAt(evento->pos());
    if (!nelVuoto && permesso() && corrente() != 0)
        m_menu->popup(evento->globalPos());
}

// The row is made once it has a name.
void AlberoModificabile::inserisci(QTreeWidgetItem *padre)
{
    // A provisional row with key 0, there only to be written in. salvaNome() deletes it in any
    // case, and the reload brings the stored one.
    auto *nuova =
        new QTreeWidgetItem(padre ? padre : invisibleRootItem(), {padre ? m_regole.nuovoFiglio : m_regole.nuovaRadice});
    setCurrentItem(nuova);
    rinomina();
}

void AlberoModificabile::rinomina()
{
    QTreeWidgetItem *voce = currentItem();
    voce->setFlags(voce->flags() | Qt::ItemIsEditable);
    scrollToItem(voce);
    setFocus();
    m_inScrittura = currentIndex();
    // Esc closes the box without commitData(), so the text must already be empty for salvaNome()
    // to leave the name as it was.
    m_scritto.clear();
    editItem(voce);
    // editItem() has just put its box in the viewport, and the last one found there is taken for
    // it.
    auto *casella = conNome(u"txtNome"_s, viewport()->findChildren<QLineEdit *>().constLast());
    const auto *colonna = m_finestra->sessione().schema.colonna(m_regole.tabella.tabella, m_regole.tabella.nome);
    if (colonna->dimensione > 0)
        casella->setMaxLength(colonna->dimensione);
    casella->selectAll();
}

// Nothing is saved while the box is open: a message would take its focus, and end the edit a second time.
void AlberoModificabile::commitData(QWidget *casella)
{
    // The base class is not called, so the row keeps its old text until the reload.
    m_scritto = static_cast<QLineEdit *>(casella)->text().trimmed();
}

void AlberoModificabile::closeEditor(QWidget *casella, QAbstractItemDelegate::EndEditHint)
{
    // Emptied at once, so that a second end of the same edit gets an invalid index and saves
    // nothing.
    const QPersistentModelIndex scritta = std::exchange(m_inScrittura, {});
    const QString nome = m_scritto;
    // Without a hint the view does not go on to edit another row, as it would after Tab.
    QTreeWidget::closeEditor(casella, QAbstractItemDelegate::NoHint);
    // Later, since a click on another row may be what ends the edit, and the tree is filled anew.
    QTimer::singleShot(0, this, [this, scritta, nome] {
        if (QTreeWidgetItem *voce = itemFromIndex(scritta))
            m_finestra->tenta([&] { salvaNome(voce, nome); });
    });
}

void AlberoModificabile::salvaNome(QTreeWidgetItem *voce, const QString &nome)
{
    int id = chiave(voce);
    const int padre = chiave(voce->parent());
    // If the user has moved to another row meanwhile, the reload gets 0 and keeps him there.
    const bool scelta = voce == currentItem();
    if (id == 0)
        delete voce;
    // An empty name cancels: a new row is already gone, an existing one keeps its name.
    if (nome.isEmpty())
        return;
    if (id == 0)
        id = m_regole.tabella.aggiungi(m_finestra->db(), padre, nome);
    else
        m_regole.tabella.rinomina(m_finestra->db(), id, nome);
    // If another edit has begun in the meantime, a reload would take the row away from under its
    // box.
    if (state() != EditingState)
        ricarica(scelta ? id : 0);
}

void AlberoModificabile::elimina()
{
    // The database comes first, so that if it throws, the row stays in the tree.
    m_regole.tabella.elimina(m_finestra->db(), corrente());
    delete currentItem();
    AbilitaMenuNodo();
}

void AlberoModificabile::ChiudiRiapri(bool chiude)
{
    proseguiSe(m_finestra->dialogo().conferma(
        u"Confermi la %1 %2?"_s.arg(chiude ? u"chiusura"_s : u"riapertura"_s, m_regole.delRamo)));
    m_regole.tabella.ChiudiRamo(m_finestra->db(), corrente(), chiude);
    ricarica();
}

// The view moves nothing itself, and the question waits until the drag is over.
void AlberoModificabile::dropEvent(QDropEvent *evento)
{
    const int id = corrente();
    const int sotto = chiave(itemAt(evento->position().toPoint()));
    evento->setDropAction(Qt::IgnoreAction);
    evento->ignore();
    // The base class is not called, so the end of the drag that it would see to is done here:
    // scrolling, state and the drop mark.
    stopAutoScroll();
    setState(NoState);
    viewport()->update();
    // A drop on the blank does nothing. Keys are passed on instead of items, which a reload could
    // delete before the timer fires.
    if (id != 0 && sotto != 0)
        QTimer::singleShot(0, this, [this, id, sotto] { m_finestra->tenta([&] { sposta(id, sotto); }); });
}

void AlberoModificabile::sposta(int id, int sotto)
{
    if (sotto != 0) {
        const QString chi = trova(id)->text(0);
        const QString dove = trova(sotto)->text(0);
        // A row dropped on itself gives the same text twice and goes no further.
        proseguiSe(chi != dove);
        // Checked before the question, so that the user is not asked to confirm a move that is
        // then refused.
        m_regole.tabella.esigiSpostabile(m_finestra->db(), id, sotto);
        proseguiSe(m_finestra->dialogo().conferma(u"Confermi lo spostamento di '%1' in '%2'?"_s.arg(chi, dove)));
    }
    m_regole.tabella.sposta(m_finestra->db(), id, sotto);
    ricarica(id);
}
