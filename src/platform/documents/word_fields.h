#pragma once

#include <pugixml.hpp>

// The fields of a Word text (form fields, merge fields) where they stand in its XML. A field is a chain of runs: begin,
// instruction, separator, result, end.
struct CampoWord
{
    pugi::xml_node inizio; // the run with the begin mark, or a w:fldSimple that holds everything
    pugi::xml_node separatore; // none: the field has no result yet
    pugi::xml_node fine;
    QString istruzione; // " MERGEFIELD Cognome "
    QString segnalibro; // the bookmark opened last before it
    bool nellIstruzione = false; // part of what another field is told

    bool semplice() const { return !fine; }
    QString tipo() const { return istruzione.section(u' ', 0, 0, QString::SectionSkipEmpty).toUpper(); }
    pugi::xml_node dati() const { return inizio.child("w:fldChar").child("w:ffData"); }

    QString risultato() const;
    // Line breaks and tabs come out as such; the text looks like the one it replaces.
    void scrivi(const QString &testo);
    // Whatever stood in the old one goes, fields as well.
    void cambiaIstruzione(const QString &nuova) const;
    // Only its result stays, as plain text.
    void sciogli() const;
    // Brackets around it fall out with the blanks in front of them, which are returned with the first one: an empty
    // value leaves no "()". They can be put back for a value that comes later.
    QString togliParentesi() const;
    void rimettiParentesi(const QString &aperta) const;
};

// In document order; a field within another one stands before it.
std::vector<CampoWord> cercaCampi(pugi::xml_node testo);

// Before the conditions (fields IF) of a text are worked out. Throws when one doesn't compare a merge field with
// something.
void preparaCondizioni(pugi::xml_node testo);

// Runs that hold several marks are cut so that each mark has its own. Once after reading a text.
void separaMarche(pugi::xml_node testo);

// The runs' text, with line breaks and tabs.
QString testoDi(pugi::xml_node nodo);
// A run with this text and a copy of the given look (w:rPr).
void riempiBrano(pugi::xml_node brano, pugi::xml_node aspetto, const QString &testo);
