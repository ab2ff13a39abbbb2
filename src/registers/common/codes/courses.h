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

// What is asked of one certificate; each may be missing.
struct Ricerca
{
    QString corso;
    int tipo = 0;
    QDate dal;
    QDate al;
};
// Members of ragioniere with a certificate that meets all of it.
Condizione conAttestato(const Edizione &edizione, const Ricerca &ricerca);

} // namespace Corsi
