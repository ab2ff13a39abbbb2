#pragma once

#include "core/window.h"

// The window of a communication: its own page and, beside it, what the last run has to tell.
class FinestraComunicazione : public Finestra
{
protected:
    using Finestra::Finestra;

    void componi(const QString &nome, const Elemento &pagina, const Elemento &pulsanti);
    void mostraEsito(const QString &titolo, const QString &testo); // an empty text takes that page away

private:
    QTabWidget *m_pagine = nullptr;
    QPlainTextEdit *m_esiti = nullptr;
};
