#pragma once

#include "exchange/online/link/run_extensions.h"

#include <future>

// Photos on their way between the office's folders and the service's FTP site.
namespace Sorvane {

std::unique_ptr<ScambioFoto> scambioFoto(const Sessione &sessione, const clsSorvane &servizio, Sito sito);

// Whether the internal site lets us in. From an office it mostly stays silent: nobody has to wait for the answer.
std::future<bool> VerificaSitoFtp(const Sessione &sessione);

// The service stops naming the file that a member uploaded, unless it is a newer one that is still to be fetched.
void dimenticaFotoInviata(const clsSorvane &servizio, int IDAnagrafica);

// "C12.jpg". The class comes from the service: anything but a letter is refused.
QString nomeFoto(const QString &classe, int cdMatr);
// Where the fetched photos wait; ends with a separator.
QString cartellaFotoRicevute(const Sessione &sessione);

} // namespace Sorvane
