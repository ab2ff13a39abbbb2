#pragma once

#include <QVersionNumber>

struct Cartelle;

// Programs that come from outside run only with the maker's signature: NAME.sig beside the file, made by tools/sign
// with the key whose public half is installed as firma.pem among the program's data. It covers the file's name, its
// content and the version, which is returned. Throws when anything of it is missing or wrong.
QVersionNumber verificaFirma(const Cartelle &cartelle, const QString &file);

// The path of one of our programs: the installed one, else a copy of the signed one beside the database.
QString trovaProgramma(const Cartelle &cartelle, const QString &nome);
// A signed program that lies where every user may write: the copy of our own that was checked is the one to run.
QString copiaDaEseguire(const Cartelle &cartelle, const QString &programma);
// There is such a file; its signature is checked when it is to run.
bool programmaPresente(const Cartelle &cartelle, const QString &nome);
