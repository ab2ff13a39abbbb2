#pragma once

#include "core/session.h"
#include "platform/database/table_rows.h"
#include "registers/common/codes/code_lists.h"

// The sections and sectors that a member is entered in. Every change marks him for the web and rebuilds what his record
// says of them.
namespace Settori {

// The sections are registers, each with its own numbers: the member's main one, and perhaps a second.
bool sonoRegistri(const Edizione &edizione);
bool conSettore(const Edizione &edizione); // else a section is all there is

RigheTabella tabella(const Sessione &sessione, int cdMatr);
Condizione offerti(const Edizione &edizione); // texts and codes; a code is section and sector, "Aa"
Condizione elenco(const Edizione &edizione, int cdMatr); // for the grid
// The member's titles that may have admitted him to the exam: texts and numbers.
inline const QString titoli =
    u"SELECT 'Non Specificato', 0 UNION ALL SELECT CASE P.tipo_studio WHEN 'L' THEN 'Laurea in ' "
    "WHEN 'D' THEN 'Diploma di ' WHEN 'U' THEN 'Diploma Universitario in ' ELSE '' END || %1, progressivo "
    "FROM titolo_studio_rag P JOIN titolo_studio USING (cd_titolo) WHERE cd_matr = ? ORDER BY 2"_s.arg(Elenchi::titolo);

// The first one of the section that he was registered in; null for who has none.
QVariant proposto(const Sessione &sessione, int cdMatr);

bool delSecondoRegistro(const Sessione &sessione, const Record &settore);

// Refuses what the member can't be entered in. True for a further register, and for who comes there from section B:
// they need the day of registration.
bool controllaNuovo(const Sessione &sessione, int cdMatr, const QString &codice);
qint64 aggiungi(const Sessione &sessione, int cdMatr, const QString &codice, QDate iscrizione = {}); // returns the row
void salva(const Sessione &sessione, Record &letto, const QVariantMap &cambiati);
// The main register can't be given up here: that is for the council to decide.
void esigiEliminabile(const Sessione &sessione, const Record &settore);
void elimina(const Sessione &sessione, const Record &settore);

} // namespace Settori
