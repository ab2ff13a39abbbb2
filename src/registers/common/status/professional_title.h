#pragma once

#include "core/session.h"

// What a member may call himself: by his sectors "ingegnere civile e ambientale", by his diplomas "Perito Industriale,
// specializzazione Meccanica". Empty until they are entered, and where the profession has neither. With sections ("A",
// "A B") only the titles of these.
QString titoloProfessionale(const Sessione &sessione, int cdMatr, const QString &sezioni = {});

// That of the diplomas, as an expression over the member's key; empty where the profession has none.
QString sqlTitoloDiDiploma(const Edizione &edizione, QStringView cdMatr);
