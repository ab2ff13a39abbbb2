#pragma once

// "de" becomes "del ", "dell'" or "dello " before that word; so do "a", "da", "ne" and "su".
QString articolata(const QString &preposizione, const QString &parola);
