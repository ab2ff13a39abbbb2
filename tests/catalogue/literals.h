#pragma once

// A text as it stands in our sources, adjacent literals joined.
struct Letterale
{
    QString testo;
    QString luogo; // file and line
    QString prima; // the code before it, from the beginning of its statement
    QString dopo; // ... and to the end of its line
    bool prolungato = false; // it goes into a variable to which more is added
};

std::vector<Letterale> letteraliDi(const QString &cartella);
