#pragma once

#include "core/editor.h"
#include "platform/database/table_rows.h"
#include "registers/common/codes/code_lists.h"

// The titles of study that one member (class C) or trainee (class P) holds, numbered 1, 2, 3 ...
namespace TitoliPersona {

RigheTabella tabella(const Sessione &sessione, const QString &classe, int cdMatr);
Condizione elenco(const QString &classe, int cdMatr); // for the grid; "tipo" is the code table's kind
// A member's sectors follow the new numbers; those that rested on this title rest on none.
void elimina(const Sessione &sessione, const QString &classe, const Record &titolo);
// Sectors name titles by their number: both are edited under this one lock.
DaBloccare blocco(const QString &classe, int cdMatr);

QString tipoUsuale(const Edizione &edizione);
inline const QString delTipo = u"SELECT %1 || COALESCE(' (' || NULLIF(codice_classe, '') || ')', ''), cd_titolo "
                               "FROM titolo_studio WHERE tipo_studio = ? AND cd_titolo <> 0 "
                               "ORDER BY ds_titolo, ds_specializzazione"_s.arg(Elenchi::titolo);
// The warning for a degree whose kind is not given; empty when it is.
QString avvisoLaurea(Database &db, int codice);

} // namespace TitoliPersona
