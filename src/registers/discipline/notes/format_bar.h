/*
 * Declares the formatting bar that sits above a QTextEdit, with a menu offering the same styles
 * and alignments. The owner places both and calls segui after loading a text.
 */
#pragma once

#include "core/window.h"
#include "ui/fields.h"

#include <QTextEdit>
#include <QToolButton>

// The controls and the menu that show how the selected text looks, and change it.
class BarraFormato : public QWidget
{
public:
    BarraFormato(Finestra &finestra, QTextEdit *testo);
    QMenu *menu() const { return m_menu; }
    void segui(); // the selection

private:
    // The values index m_stili, so their order is that of the rows in stili.
    enum Stile { Grassetto, Corsivo, Sottolineato, Puntato };

    QAction *voce(const QString &nome, const QString &testo, const QString &tasti, const std::function<void()> &azione);
    Elemento stili();
    Elemento allineamenti();
    Elemento carattere();
    Elemento colore();
    void applica(const QTextCharFormat &formato);
    void applica(Stile stile, bool si);
    void punta(bool si);
    void impostaColore(const QColor &colore);
    void fatto();

    Finestra &m_finestra;
    QTextEdit *m_testo;
    // Its parent is the window, so m_finestra must stay declared above it.
    QMenu *m_menu = new QMenu(u"F&ormato"_s, &m_finestra);
    CampoLista *m_carattere = conNome(u"cmbFont"_s, new CampoLista);
    CampoLista *m_corpo = conNome(u"cmbSize"_s, new CampoLista);
    QToolButton *m_campione = conNome(u"lblColore"_s, new QToolButton);
    QColor m_colore;
    // Box and menu action of one style, kept in step by segui.
    QList<std::pair<QCheckBox *, QAction *>> m_stili;
    QList<std::pair<QToolButton *, QAction *>> m_allineamenti;
};
