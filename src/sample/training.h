#pragma once

class Database;
struct Edizione;

// The file of the members' training credits, beside the register and named in its settings; only in the editions that
// keep one.
void aggiungiFormazione(Database &registro, const QString &cartellaDati, const Edizione &edizione, QDate oggi);
