#pragma once

#include "platform/database/database.h"

// The foreign languages a member knows, numbered 1, 2, 3 ... without gaps.
namespace Lingue {

inline const QString elenco = u"SELECT progressivo, lingua, grado_conoscenza FROM lingue_rag "
                              "JOIN tb_lingue USING (cd_lingua) JOIN tb_conoscenza_lingue USING (codice_grado) "
                              "WHERE cd_matr = ? ORDER BY progressivo"_s;

void aggiungi(Database &db, int cdMatr, int lingua, int grado);
// The ones after it move up by one.
void elimina(Database &db, int cdMatr, int progressivo);

} // namespace Lingue
