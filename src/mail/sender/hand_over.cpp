/*
 * Shows a list that was just handed over: under the edition VEKMAILPEC a visible top-level window
 * that implements InAttesaDiElenchi is raised and loads the channel; otherwise the catalogue opens
 * frmVekMailFax with channel and report.
 */
#include "mail/sender/hand_over.h"

#include "core/catalogue.h"

#include <QApplication>
#include <QWidget>

namespace Spedizione {

void mostraConsegna(const Sessione &sessione, QChar canale, QWidget *padre, const ReportDaAllegare &report)
{
    for (QWidget *finestra : QApplication::topLevelWidgets()) {
        auto *aperta = dynamic_cast<InAttesaDiElenchi *>(finestra);
        if (aperta && finestra->isVisible() && sessione.edizione.e({u"VEKMAILPEC"})) {
            finestra->activateWindow();
            return aperta->CaricaDati(canale);
        }
    }
    Catalogo::apri(sessione, u"frmVekMailFax"_s, {.operazione = QString(canale), .dati = report}, padre);
}

} // namespace Spedizione
