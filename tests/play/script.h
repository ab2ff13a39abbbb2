#pragma once

// A line of a script, with those that are indented under it.
struct Battuta
{
    QString luogo; // file and line
    QString testo; // as it stands there
    QStringList parole;
    std::vector<Battuta> dentro;

    QString nome() const { return parole.value(1); }
    QString resto(int da = 2) const { return parole.mid(da).join(u' '); }
};

// "OUT/" becomes the folder.
std::vector<Battuta> leggiCopione(const QString &percorso, const QString &cartella);
