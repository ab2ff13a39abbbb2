/*
 * Puts a Campo over a cell of the grid and brings its value back. The column gives its own box or
 * the format decides which one; the box is filled with the value in the model's table, not with
 * the text on the screen. On the way back a value that is readable and different goes into the
 * model, and then the grid tells its listeners. Choosing from a list gives the focus back to the
 * grid, which ends the editing.
 */
#include "ui/grid_editor.h"

#include "ui/fields.h"

#include <QToolTip>

namespace {

Campo *campoPer(Formato formato)
{
    switch (formato) {
    case Formato::Numero: return new CampoNumero;
    case Formato::Data:
    case Formato::DataOra: return new CampoData;
    case Formato::Euro: return new CampoEuro;
    case Formato::Spunta: return new CampoSpunta;
    case Formato::Testo: break;
    }
    return new CampoTesto;
}

} // namespace

const ColonnaGriglia &EditoreCelle::colonna(const QModelIndex &indice) const
{
    return m_griglia.modello()->colonne()[size_t(indice.column())];
}

QVariant EditoreCelle::valore(const QModelIndex &indice) const
{
    return m_griglia.modello()->record(indice.row()).valore(QStringView(colonna(indice).chiave));
}

QWidget *EditoreCelle::createEditor(QWidget *padre, const QStyleOptionViewItem &, const QModelIndex &indice) const
{
    const ColonnaGriglia &sua = colonna(indice);
    // The column's own function gets the whole record, so its box can depend on other values of
    // the row. Without a box the cell isn't edited.
    Campo *campo = sua.editore ? sua.editore(m_griglia.modello()->record(indice.row())) : campoPer(sua.formato);
    if (!campo)
        return nullptr;
    QWidget *editore = campo->widget();
    // From here on the view's widget owns the box.
    editore->setParent(padre);
    editore->setObjectName(u"cella"_s);
    editore->setAutoFillBackground(true);
    // A choice from a list is final.
    if (auto *lista = qobject_cast<QComboBox *>(editore))
        connect(lista, &QComboBox::activated, &m_griglia, [this] { m_griglia.setFocus(); });
    return editore;
}

void EditoreCelle::setEditorData(QWidget *editore, const QModelIndex &indice) const
{
    // The cast throws if the editor is not a Campo, so an editore has to give one.
    dynamic_cast<Campo &>(*editore).imposta(valore(indice));
}

void EditoreCelle::setModelData(QWidget *editore, QAbstractItemModel *, const QModelIndex &indice) const
{
    const auto &campo = dynamic_cast<const Campo &>(*editore);
    if (campo.errato())
        return QApplication::beep();
    // Compared as text: the number 5 and "5" are the same, and so are Null and an empty text.
    // Nothing is written or signalled then.
    if (campo.valore().toString() == valore(indice).toString())
        return;
    m_griglia.modello()->imposta(indice.row(), colonna(indice).chiave, campo.valore());
    emit m_griglia.cellaModificata(indice.row(), colonna(indice).chiave);
}

void EditoreCelle::updateEditorGeometry(QWidget *editore, const QStyleOptionViewItem &cella, const QModelIndex &) const
{
    // A fixed size overrules the box's own hint, which may be larger than the cell.
    editore->setFixedSize(cella.rect.size());
    editore->move(cella.rect.topLeft());
}

bool EditoreCelle::helpEvent(QHelpEvent *evento, QAbstractItemView *vista, const QStyleOptionViewItem &cella,
                             const QModelIndex &indice)
{
    const bool tagliata = indice.isValid() && sizeHint(cella, indice).width() > vista->visualRect(indice).width();
    if (evento->type() != QEvent::ToolTip || !tagliata)
        return QStyledItemDelegate::helpEvent(evento, vista, cella, indice);
    // As a paragraph of rich text a long line wraps; escaped, a "<" in the cell doesn't start a
    // tag.
    QToolTip::showText(evento->globalPos(), u"<p>%1</p>"_s.arg(indice.data().toString().toHtmlEscaped()), vista);
    return true;
}
