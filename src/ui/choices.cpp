/*
 * Builds a row of buttons of which exactly one is checked, each standing for a code. A button's id
 * in the group is the index of its code in m_codici, and both directions of the lookup rest on
 * that.
 */
#include "ui/choices.h"

BarraScelte::BarraScelte(const std::vector<Scelta> &scelte, QWidget *padre)
    : QWidget(padre), m_gruppo(new QButtonGroup(this))
{
    auto *riga = new QHBoxLayout(this);
    riga->setContentsMargins({});
    riga->setSpacing(0);
    setStyleSheet(u"QToolButton { background: white; border: 1px solid #C9D3DC; margin-left: -1px; padding: 4px 6px; }"
                  "QToolButton:hover, QToolButton:focus { background: #DCE8F3; }"
                  "QToolButton:checked { background: #1F6FB2; border-color: #1F6FB2; color: white; }"
                  "QToolButton:checked:focus { background: #185A92; }"_s);
    for (const Scelta &scelta : scelte) {
        auto *pulsante = new QToolButton;
        pulsante->setObjectName(scelta.nome);
        pulsante->setText(scelta.testo);
        pulsante->setToolTip(scelta.suggerimento);
        pulsante->setCheckable(true);
        pulsante->setFocusPolicy(Qt::ClickFocus);
        // The id is taken before the code is appended, so the first is 0.
        m_gruppo->addButton(pulsante, int(m_codici.size()));
        m_codici << scelta.codice;
        riga->addWidget(pulsante);
    }
    m_gruppo->button(0)->setStyleSheet(u"QToolButton { margin-left: 0; }"_s); // no neighbour draws its border
    // The Tab key stops once, at the present choice.
    connect(m_gruppo, &QButtonGroup::idToggled, this, [this](int id, bool scelta) {
        // Runs for the button that goes off and for the one that comes on; only the latter reports
        // the change.
        m_gruppo->button(id)->setFocusPolicy(scelta ? Qt::StrongFocus : Qt::ClickFocus);
        if (scelta)
            emit cambiata();
    });
    connect(m_gruppo, &QButtonGroup::idClicked, this, &BarraScelte::premuta);
    // After the connections, so that the first button also gets its Tab stop. The list must not be
    // empty.
    m_gruppo->button(0)->setChecked(true);
}

void BarraScelte::imposta(const QVariant &codice)
{
    // The code must be one of those given to the constructor.
    m_gruppo->button(int(m_codici.indexOf(codice)))->setChecked(true);
}

void BarraScelte::mostra(const QVariant &codice, bool visibile)
{
    // Hiding the checked button does not uncheck it: codice() still returns its code.
    m_gruppo->button(int(m_codici.indexOf(codice)))->setVisible(visibile);
}
