/*
 * Turns lists of Passo into buttons or menu entries. Both kinds ask apribile whether they are
 * enabled and both lead to apri, which gets from the derived class, through passaggio, what the
 * window is handed.
 */
#include "registers/common/procedures/procedure_menu.h"

FinestraPratiche::FinestraPratiche(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, Area area)
    : Finestra(sessione, apertura, padre), m_area(area)
{
}

Elemento FinestraPratiche::gruppo(const char16_t *titolo, const std::vector<Passo> &passi)
{
    auto *colonna = new QVBoxLayout;
    for (const Passo &passo : passi) {
        // The step is copied into the handler, since the list may be gone by the time of the
        // click.
        QPushButton *nuovo = pulsante(passo.nome, passo.testo, [this, passo] { apri(passo); });
        // Decided once, while the group is built.
        nuovo->setEnabled(apribile(passo));
        colonna->addWidget(nuovo);
    }
    colonna->addStretch();
    return Gruppo{titolo, colonna};
}

QMenu *FinestraPratiche::menu(QMenuBar *barra, const QString &titolo, const std::vector<Passo> &passi)
{
    QMenu *nuovo = barra->addMenu(titolo);
    for (const Passo &passo : passi) {
        QAction *voce = azione(passo.nome, passo.testo, [this, passo] { apri(passo); });
        voce->setEnabled(apribile(passo));
        nuovo->addAction(voce);
    }
    return nuovo;
}

bool FinestraPratiche::apribile(const Passo &passo) const
{
    // A step with scrive false needs no right to modify.
    return Catalogo::apribile(sessione(), passo.finestra) && (!passo.scrive || puoScrivere());
}

void FinestraPratiche::apri(const Passo &passo)
{
    // passaggio is asked at the click, so it can use what is selected then.
    Catalogo::apri(sessione(), passo.finestra, passaggio(passo), this);
}
