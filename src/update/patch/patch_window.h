#pragma once

#include "ui/dialogue.h"
#include "update/applications.h"

namespace Aggiornamento {

enum class FinestraPatch { DopoIlDatabase, DaSola };

// Shows the installer for the patch in this folder. False when its list cannot be used: the user has been told that the
// program ends.
bool mostraPatch(Dialogo &dialogo, const QString &cartella, FinestraPatch quale,
                 const std::optional<Installata> &installata = {});

} // namespace Aggiornamento
