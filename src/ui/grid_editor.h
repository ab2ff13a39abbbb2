#pragma once

#include "ui/grid.h"

// The box over a cell that the user changes. Enter or leaving it takes the value; Esc, or a text that is no value of
// its kind, leaves the cell as it was. Where the mouse rests on a cell that is cut, its whole text shows.
class EditoreCelle : public QStyledItemDelegate
{
public:
    explicit EditoreCelle(Griglia *griglia) : QStyledItemDelegate(griglia), m_griglia(*griglia) { }

    QWidget *createEditor(QWidget *padre, const QStyleOptionViewItem &, const QModelIndex &indice) const override;
    void setEditorData(QWidget *editore, const QModelIndex &indice) const override;
    void setModelData(QWidget *editore, QAbstractItemModel *, const QModelIndex &indice) const override;
    void updateEditorGeometry(QWidget *editore, const QStyleOptionViewItem &cella, const QModelIndex &) const override;
    bool helpEvent(QHelpEvent *evento, QAbstractItemView *vista, const QStyleOptionViewItem &cella,
                   const QModelIndex &indice) override;

private:
    const ColonnaGriglia &colonna(const QModelIndex &indice) const;
    QVariant valore(const QModelIndex &indice) const;

    Griglia &m_griglia;
};
