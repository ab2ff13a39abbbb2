#pragma once

#include "core/session.h"

// The photos that members have sent wait in SorvaneFoto: N, until they are accepted (S) or cancelled (A).
namespace Sorvane {

inline const QString fotoInAttesa =
    u"SELECT f.*, ds_cognome AS Cognome, ds_nome AS Nome, cd_fiscale AS CodiceFiscale FROM SorvaneFoto f "
    "LEFT JOIN ragioniere ON cd_matr = f.CdMatr WHERE f.Stato = 'N' ORDER BY f.IDProgressivo"_s;

// All take a row of that list.
QString fotoRicevuta(const Sessione &sessione, const Record &foto); // the path of its file
// It becomes the office's photo; the one it replaces goes into the folder Cestino.
void accettaFoto(const Sessione &sessione, const Record &foto);
void annullaFoto(const Sessione &sessione, const Record &foto);

} // namespace Sorvane
