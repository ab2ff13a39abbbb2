#pragma once

// Whole files, with errors in the user's words.
QByteArray leggiFile(const QString &percorso);
// Written beside the target, which it then replaces: nobody ever meets half a file.
void scriviFile(const QString &percorso, const QByteArray &contenuto);
// The same piece by piece, in memory until all is there.
void componiFile(const QString &percorso, const std::function<void(QIODevice &)> &scrivi);
// Never replaces the one that another workstation has just made.
void creaFile(const QString &percorso, const QByteArray &contenuto, QFile::Permissions permessi);
// Throws when the path leads, under whatever name, to a database that this program has open. Who takes long to make a
// file asks before he begins; scriviFile asks by itself.
void rifiutaDatabaseAperto(const QString &percorso);
// The same for every database that there is, open or not.
void rifiutaDatabase(const QString &percorso);
// The user's own documents; where the whole path leads of a name that he has typed without a folder.
QString cartellaDocumenti();
QString percorsoDigitato(const QString &nome);
void eliminaFile(const QString &percorso); // also a read-only one; a missing one is an error
void creaCartella(const QString &percorso); // with those above it
