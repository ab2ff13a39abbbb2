/*
 * Gives service windows buttons and actions whose exceptions are caught, and a way to do long work
 * without being closed or operated meanwhile. pulsante() and azione() pass every handler through
 * tenta(); lavora() sets m_occupata, which makes reject() do nothing. Diario::aggiungi() handles
 * pending events in the middle of such work, so the locking matters.
 */
#include "core/tool_window.h"

#include "core/error_log.h"
#include "core/report_error.h"
#include "ui/progress.h"

FinestraDiServizio::FinestraDiServizio(const QString &nome, const QString &titolo, Dialogo &dialogo, QWidget *padre)
    : QDialog(padre), m_dialogo(dialogo)
{
    setObjectName(nome);
    setWindowTitle(titolo);
}

void FinestraDiServizio::reject()
{
    // Escape and the close button of a QDialog both arrive here.
    if (!m_occupata)
        QDialog::reject();
}

void FinestraDiServizio::tenta(const std::function<void()> &azione)
{
    try {
        azione();
    } catch (const Rifiuto &rifiuto) {
        segnalaErrore(m_dialogo, rifiuto, objectName());
    } catch (const std::exception &errore) {
        annotaErrorLog(m_dialogo, objectName(), QString::fromUtf8(errore.what()));
        m_dialogo.mostra(QString::fromUtf8(errore.what()), Icona::Errore, u"ATTENZIONE!"_s);
    }
}

QPushButton *FinestraDiServizio::pulsante(const QString &nome, const QString &testo,
                                          const std::function<void()> &azione)
{
    auto *nuovo = conNome(nome, new QPushButton(testo));
    // In a dialog push buttons are auto-default, and Enter could set one off unasked.
    nuovo->setAutoDefault(false);
    connect(nuovo, &QPushButton::clicked, this, [this, azione] { tenta(azione); });
    return nuovo;
}

QAction *FinestraDiServizio::azione(const QString &nome, const QString &testo, const std::function<void()> &daFare)
{
    auto *nuova = conNome(nome, new QAction(testo, this));
    connect(nuova, &QAction::triggered, this, [this, daFare] { tenta(daFare); });
    return nuova;
}

// Not the window itself: the boxes that open over it would be off too.
void FinestraDiServizio::lavora(const QList<QWidget *> &spenti, const std::function<void()> &lavoro)
{
    // Disabling the focused control loses the focus. The pointer turns null if the work deletes
    // that widget.
    const QPointer<QWidget> fuoco = focusWidget();
    QList<QWidget *> accesi = spenti;
    // Controls that were off already are left out, or they would come on at the end.
    accesi.removeIf([](const QWidget *controllo) { return !controllo->isEnabled(); });
    const auto imposta = [&](bool occupata) {
        m_occupata = occupata;
        for (QWidget *controllo : accesi)
            controllo->setEnabled(!occupata);
    };
    const Clessidra clessidra;
    imposta(true);
    // This also runs when lavoro() throws, so tenta() shows the error with the controls back on.
    const auto libera = qScopeGuard([&] {
        QCoreApplication::processEvents(); // clicks made meanwhile meet controls that are still off
        imposta(false);
        if (fuoco)
            fuoco->setFocus();
    });
    lavoro();
}

Diario::Diario(const QString &nome)
{
    setObjectName(nome);
    setReadOnly(true);
    setTabChangesFocus(true);
}

void Diario::aggiungi(const QString &testo)
{
    // The user may have moved the cursor or selected text, which the insertion would split or
    // replace. No line break is added; the caller supplies it.
    moveCursor(QTextCursor::End);
    insertPlainText(testo);
    ensureCursorVisible();
    QCoreApplication::processEvents();
}
