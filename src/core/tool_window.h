#pragma once

#include "ui/dialogue.h"
#include "ui/layout.h"

// The base of the windows that work on the register's file or on the programs. They have no session, since the file may
// be old or damaged, and so are not in the catalogue.
class FinestraDiServizio : public QDialog
{
public:
    FinestraDiServizio(const QString &nome, const QString &titolo, Dialogo &dialogo, QWidget *padre = nullptr);

    void reject() override; // not in the middle of its work

protected:
    Dialogo &dialogo() const { return m_dialogo; }
    // An error of the action is shown and written to error.log.
    void tenta(const std::function<void()> &azione);
    QPushButton *pulsante(const QString &nome, const QString &testo, const std::function<void()> &azione);
    QAction *azione(const QString &nome, const QString &testo, const std::function<void()> &daFare);
    // Runs it under the hourglass, with these controls off.
    void lavora(const QList<QWidget *> &spenti, const std::function<void()> &lavoro);
    bool occupata() const { return m_occupata; }

private:
    Dialogo &m_dialogo;
    bool m_occupata = false;
};

// The text in which such a window tells what it does.
class Diario : public QPlainTextEdit
{
public:
    explicit Diario(const QString &nome);
    void aggiungi(const QString &testo); // at the end, and painted at once
};
