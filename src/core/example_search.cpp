/*
 * Lets the fields of a Maschera in view mode take search criteria, and borrows its Conferma and
 * Annulla for the purpose.
 */
#include "core/example_search.h"

void RicercaPerEsempio::avvia(Finestra *finestra, Maschera *maschera, const Comandi &comandi,
                              const std::function<void()> &cerca)
{
    m_maschera = maschera;
    m_conferma = finestra->findChild<QPushButton *>(comandi.conferma.nome);
    m_annulla = finestra->findChild<QPushButton *>(comandi.annulla.nome);
    // The Maschera handles the same click, but does nothing while no form is editing.
    finestra->quando(m_conferma, &QPushButton::clicked, [this, cerca] {
        if (m_inCorso)
            cerca();
    });
    finestra->installEventFilter(this);
}

void RicercaPerEsempio::inizia(const std::vector<Campo *> &criteri)
{
    m_criteri = criteri;
    // Set before aggiorna(), whose adatta reopens the criteria. The list may not be empty, as
    // front() is used below.
    m_inCorso = true;
    m_maschera->aggiorna();
    portaA(criteri.front()->widget());
}

void RicercaPerEsempio::adatta()
{
    if (!m_inCorso)
        return;
    for (Campo *criterio : m_criteri)
        criterio->soloLettura(false);
    m_conferma->setEnabled(true);
    m_conferma->setDefault(true);
    m_annulla->setEnabled(true);
}

bool RicercaPerEsempio::eventFilter(QObject *oggetto, QEvent *evento)
{
    const auto *tasto = m_inCorso ? dynamic_cast<QKeyEvent *>(evento) : nullptr;
    if (!tasto || tasto->type() != QEvent::KeyPress || !tasto->matches(QKeySequence::Cancel))
        return QObject::eventFilter(oggetto, evento);
    // click() has no effect on a disabled button, so adatta() must have enabled it.
    m_annulla->click();
    return true;
}
