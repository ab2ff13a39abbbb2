/*
 * Builds the two pages of a communication window and shows or hides the second one, which holds
 * the result text. componi() must run before mostraEsito(), since it creates the widgets that the
 * latter uses.
 */
#include "national/communications/export_window.h"

void FinestraComunicazione::componi(const QString &nome, const Elemento &pagina, const Elemento &pulsanti)
{
    m_esiti = conNome(u"txtWarning"_s, new QPlainTextEdit);
    m_esiti->setReadOnly(true);
    m_pagine = conNome(u"tabElabora"_s, Schede{{u"", pagina}, {u"", m_esiti}}.linguette());
    m_pagine->setTabText(0, nome);
    disponi(this, Colonna{m_pagine, pulsanti});
    mostraEsito({}, {});
}

void FinestraComunicazione::mostraEsito(const QString &titolo, const QString &testo)
{
    m_esiti->setPlainText(testo);
    m_pagine->setTabText(1, titolo);
    m_pagine->setTabVisible(1, !testo.isEmpty());
    // An empty text also leads back to the first page, as the second is now hidden.
    m_pagine->setCurrentIndex(testo.isEmpty() ? 0 : 1);
}
