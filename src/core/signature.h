#pragma once

struct Cartelle;

// Programs that come from outside run only with the maker's signature: NAME.sig beside the file, made with the key
// whose public half is installed as firma.pem among the program's data. Throws when anything of it is missing or wrong.
void verificaFirma(const Cartelle &cartelle, const QString &file);
