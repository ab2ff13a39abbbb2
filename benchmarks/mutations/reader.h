#pragma once

#include "support/test_register.h"

// A sound file. One with checksums or offsets would be refused at its door whatever was changed, so it is kept as its
// contents and the way to wrap them: mostly the damage is done inside.
struct Seme
{
    using Involucro = std::function<QByteArray(const QByteArrayList &)>;
    Seme(const QByteArray &file) : contenuti{file} { }
    Seme(const char *file) : contenuti{file} { }
    Seme(const QByteArrayList &contenuti, const Involucro &avvolgi) : contenuti(contenuti), avvolgi(avvolgi) { }

    static Seme daPacchetto(const QString &percorso); // .docx or .xlsx

    QByteArrayList contenuti;
    Involucro avvolgi = [](const QByteArrayList &soli) { return soli.first(); };
};
using Semi = std::vector<Seme>;

// The same number always gives the same file; the first ones are the seeds as they are.
QByteArray mutante(const Semi &semi, int numero);

// Enters itself in the list:
//
//   const LettoreDiFile rubrica({u"rubrica.csv"_s, semi, [](const Sessione &, const QString &file) { ... }});
struct LettoreDiFile
{
    struct Dati
    {
        QString nome; // also that of the file
        std::function<Semi(const Sessione &)> semi;
        std::function<void(const Sessione &, const QString &file)> leggi; // and uses what it read, as the program does
        int rarita = 1; // a slow reader gets that many times fewer files
    };
    explicit LettoreDiFile(const Dati &dati) { tutti().emplace(dati.nome, dati); }
    static std::map<QString, Dati> &tutti();
};

// What must hold of a reading that was not refused.
inline void pretendi(bool sana, const char *difetto)
{
    if (!sana)
        throw std::logic_error(difetto);
}

// For files that are made on the way: the only folder in which anything may be written.
inline QString fileDiLavoro(const QString &nome)
{
    return Cartelle::temporanea() + nome;
}

// The work of a process of its own, in the current folder: the files from one number to before another. For each it
// prints a line, "letto", "rifiutato" or what is wrong. Files of the user's take the place of the reader's seeds.
void provaLettore(const LettoreDiFile::Dati &lettore, int da, int a, const QStringList &semiAltrui);
