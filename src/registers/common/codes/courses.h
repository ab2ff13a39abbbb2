#pragma once

#include "core/session.h"
#include "ui/lists.h"

// Training courses that qualify for something: their types, and the members' certificates.
namespace Corsi {

struct Tipo
{
    QString nome;
    QDate riferimento; // the law's date
    int anni = 0; // between two refresher courses
    int ore = 0; // required
};
const std::vector<Tipo> &tipi(); // 0 is a course of no type

// The choices of a list: only some editions tell courses apart by type.
std::vector<VoceLista> voci(const Edizione &edizione);

// Members' certificates lie in one of two tables (TabellaAttestati).
QString tabellaAttestati(const Edizione &edizione);

// Members of ragioniere with a certificate of that type, or of a course within those days; either may be missing.
Condizione conTipo(const Edizione &edizione, std::optional<int> tipo);
Condizione conData(const Edizione &edizione, QDate dal, QDate al);

} // namespace Corsi
