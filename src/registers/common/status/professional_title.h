#pragma once

#include "core/session.h"

// What a member may call himself: by his sectors "ingegnere civile e ambientale", by his diplomas "Perito Industriale,
// specializzazione Meccanica", by a degree "Perito Industriale Laureato". Empty until his sectors are entered, and
// where the profession has neither. With sections ("A", "A B") only the titles of these. One that he got after the
// given day is followed by its own: "paesaggista, architetto (dal 20/05/2026)".
QString titoloProfessionale(const Sessione &sessione, int cdMatr, const QString &sezioni = {}, QDate iscritto = {});

// That of the diplomas and degrees, as an expression over the member's key; empty where the profession has none.
QString sqlTitoloDiDiploma(const Edizione &edizione, QStringView cdMatr);

// The list beside the Ravi that he is on: the Elenco Speciale, which the journalists keep as a section, as they do that
// of foreigners. Empty for who is on the Ravi.
QString elencoAnnesso(const Sessione &sessione, bool elencoSpeciale, const QString &sezione);
