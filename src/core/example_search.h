#pragma once

#include "core/editor.h"

// The boxes of a record also take the example for a search, which needs no right to modify. Meanwhile the editor's
// Conferma searches and Esc presses its Annulla. The editor inserts nothing then, and calls adatta() from its own.
class RicercaPerEsempio : public QObject
{
public:
    // Once the window has its buttons. The search ends it, or throws to let the user go on.
    void avvia(Finestra *finestra, Maschera *maschera, const Comandi &comandi, const std::function<void()> &cerca);

    void inizia(const std::vector<Campo *> &criteri); // the first gets the focus
    bool finisci() { return std::exchange(m_inCorso, false); } // false when there was none
    bool inCorso() const { return m_inCorso; }
    void adatta();

private:
    bool eventFilter(QObject *oggetto, QEvent *evento) override;

    Maschera *m_maschera = nullptr;
    QPushButton *m_conferma = nullptr;
    QPushButton *m_annulla = nullptr;
    std::vector<Campo *> m_criteri;
    bool m_inCorso = false;
};
