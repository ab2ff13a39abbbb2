#pragma once

#include "platform/database/database.h"

// How many documents are filed for a person or a procedure, as the caption of a documents button: empty for none.
// A key, a procedure or a description that is not given does not narrow the count.
QString contaDocumenti(Database &db, int cdMatr, const QString &classe, const QString &procedura = u"SC"_s,
                       int idProcedura = 0, const QString &descrizione = {});
