#pragma once

#include "core/editor.h"

// Two tabs, a list and the card of its current row. While a row is edited there is only the card; afterwards the user
// is back on the tab that he came from.
class ElencoEScheda
{
public:
    QTabWidget *crea(const Schede &schede) { return m_linguette = conNome(u"tabSchede"_s, schede.linguette()); }
    QTabWidget *linguette() const { return m_linguette; }
    void allaScheda() const { m_linguette->setCurrentIndex(1); }

    void segui(const Maschera &maschera)
    {
        if (maschera.scrive() == m_prima.has_value())
            return;
        const int dove = m_prima.value_or(1);
        m_prima = maschera.scrive() ? std::optional(m_linguette->currentIndex()) : std::nullopt;
        m_linguette->setTabEnabled(0, !maschera.scrive());
        m_linguette->setCurrentIndex(dove);
    }

private:
    QTabWidget *m_linguette = nullptr;
    std::optional<int> m_prima; // while a row is edited
};
