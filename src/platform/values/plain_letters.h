#pragma once

// In capitals of the plain alphabet: "Forlì" is FORLI, "Đorđe Wałęsa" DORDE WALESA. Other characters stay.
QString senzaAccenti(const QString &testo);

// What the ways of typing one place have in common: "Forlì" and "FORLI'", "Sant' Agata" and "SANT'AGATA".
// In SQL: stesso_luogo(column, ?).
QString nomeDiLuogo(const QString &nome);
