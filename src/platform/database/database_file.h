#pragma once

class Database;
class LavoroLungo;

// A database as a whole file. Who calls these holds a UsoEsclusivo, and has no connection to it open. As steps of a
// long work they can be stopped, which leaves the database as it was.
namespace FileDatabase {

// It opens and has tables.
bool apribile(const QString &percorso);
// The engine finds no fault in any table or index.
bool integro(const QString &percorso, LavoroLungo *lavoro = nullptr);

// Byte for byte, also of a damaged one; what a killed program left half written is undone first.
void copia(const QString &percorso, const QString &destinazione, LavoroLungo *lavoro = nullptr);
// Writes it without its free pages under a name that no file has.
void compatta(const QString &percorso, const QString &destinazione, LavoroLungo *lavoro = nullptr);
// The same row by row, with indexes made anew. Throws when a row cannot be read: none is given up.
void ricostruisci(const QString &percorso, const QString &destinazione, LavoroLungo *lavoro = nullptr);

// The finished file becomes the database, with the owner and the permissions that this had.
void sostituisci(const QString &percorso, const QString &pronto);
// The same with a backup, which stays. Refuses a damaged one.
void ripristina(const QString &percorso, const QString &backup, LavoroLungo *lavoro = nullptr);

// A copy of one that others go on using, under a name that no file has. They can save nothing while it is read, so that
// happens in large blocks, and the wait for the disk comes after it.
void copiaInUso(Database &db, const QString &destinazione, LavoroLungo *lavoro = nullptr);

} // namespace FileDatabase
