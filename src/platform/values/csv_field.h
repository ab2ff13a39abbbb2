#pragma once

// A spreadsheet computes a field of a text file that begins like a formula: such a text gets an apostrophe in front.
// Amounts and phone numbers stay as they are.
QString senzaFormula(const QString &testo);
