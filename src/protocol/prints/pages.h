#pragma once

#include "core/window.h"

// The tasks of frmProtStampa. Each fills the window, its row of buttons included.
namespace Protocollo {

QWidget *paginaElenco(Finestra &finestra, bool interno);
QWidget *paginaDate(Finestra &finestra, bool etichette);
QWidget *paginaRegistri(Finestra &finestra, const QAction *parametri); // it follows what that command changes
QWidget *paginaAttivita(Finestra &finestra);
QWidget *paginaEmergenza(Finestra &finestra);

} // namespace Protocollo
