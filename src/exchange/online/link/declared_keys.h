#pragma once

#include "exchange/online/link/options.h"

// How the service names what members declare: occupations and specific activities.
namespace Sorvane {

// An entry of tb_altri_dati by its base and detail codes: "12_3".
QString SetChiaveDoppia(int primo, int secondo);
std::optional<std::pair<int, int>> GetChiaveDoppia(const QString &chiave);

// Which type of tb_attivita the specific activities of DORVALIS are: S, P or C. Empty where none is needed; refuses
// when the setting doesn't say.
QString VerificaTipoAttivita(const Sessione &sessione, const Opzioni &opzioni);

} // namespace Sorvane
