#pragma once

#include "core/window.h"
#include "protocol/directory/trees/tree_table.h"
#include "ui/fields.h"

// The tree of a TabellaAlbero, searched and changed in place. Each change is saved as it ends. Items that the window
// hangs into it have no key, and are left alone.
class AlberoModificabile : public QTreeWidget
{
public:
    struct Regole
    {
        Protocollo::TabellaAlbero tabella;
        QString nuovaRadice; // the names that new rows begin with
        QString nuovoFiglio;
        QString delRamo; // "del fascicolo e dei sottofascicoli"
        std::function<void()> riempi;
        std::function<void()> completa = [] {}; // before a search: adds what is read only on demand
        bool trascinabile = false;
        bool modificabile = true; // for those who have the right
    };

    AlberoModificabile(Finestra *finestra, Regole regole);

    static int chiave(const QTreeWidgetItem *voce) { return voce ? voce->data(0, Qt::UserRole).toInt() : 0; }
    int corrente() const { return chiave(currentItem()); }
    QList<QTreeWidgetItem *> rami() const; // the items that have a key
    QTreeWidgetItem *trova(int id) const;
    void ricarica(int id = 0); // the user stays where he is, or goes to that row

    Elemento ricerca();
    QPushButton *pulsanteNuovo(const QString &testo);
    // The entries of the menu, each with its name and when it can be used.
    QMenu *menu() const { return m_menu; }
    QAction *comando(const QString &nome, const QString &testo, const std::function<void()> &azione,
                     const std::function<bool(const QTreeWidgetItem &)> &usabile = {});
    void comandiChiusura(const QString &chiudi, const QString &apri);

    void inserisci(QTreeWidgetItem *padre);
    void rinomina();
    void elimina();
    void sposta(int id, int sotto); // to the top without a question

protected:
    void contextMenuEvent(QContextMenuEvent *evento) override;
    void dropEvent(QDropEvent *evento) override;
    void commitData(QWidget *casella) override;
    void closeEditor(QWidget *casella, QAbstractItemDelegate::EndEditHint come) override;

private:
    bool permesso() const;
    void AbilitaMenuNodo();
    void salvaNome(QTreeWidgetItem *voce, const QString &nome);
    void ChiudiRiapri(bool chiude);
    void cerca();

    Finestra *m_finestra;
    const Regole m_regole;
    QMenu *m_menu;
    std::vector<std::pair<QAction *, std::function<bool(const QTreeWidgetItem &)>>> m_comandi;
    CampoTesto *m_cerca = nullptr;
    QPersistentModelIndex m_trovata; // by the last search
    QPersistentModelIndex m_inScrittura;
    QString m_scritto;
};
