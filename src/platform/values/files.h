#pragma once

// Whole files, with errors in the user's words.
QByteArray leggiFile(const QString &percorso);
// Written beside the target, which it then replaces: nobody ever meets half a file.
void scriviFile(const QString &percorso, const QByteArray &contenuto);
void eliminaFile(const QString &percorso); // also a read-only one; a missing one is an error
void creaCartella(const QString &percorso); // with those above it
