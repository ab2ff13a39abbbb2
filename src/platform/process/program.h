#pragma once

#include "platform/values/error.h"

class ProgrammaMancante : public Errore
{
public:
    explicit ProgrammaMancante(const QString &nome) : Errore(u"Il programma %1 non è installato!"_s.arg(nome)) { }
};

// Another program. Its arguments stay apart: no shell reads them, whatever they hold.
//
//   const QByteArray testo = Programma{u"pdftotext"_s, {percorso, u"-"_s}}.leggi();
struct Programma
{
    QString nome; // a path, or a name that is looked for as the shell does
    QStringList argomenti = {};
    QByteArray ingresso = {}; // its standard input
    std::chrono::milliseconds limite = std::chrono::minutes(2); // then it is ended, with all that it has started
    QString lavoro = {}; // with this title the wait is a LavoroLungo, which the user can stop

    struct Esito
    {
        int codice = 0;
        QByteArray uscita;
        QByteArray errori;
    };

    // Waits for its end; the windows keep painting, but take no input. Throws when it is missing, crashes or hangs.
    Esito esegui() const;
    // The same, where only the code 0 is good: returns what it printed, or throws with its complaint.
    QByteArray leggi() const;
    // Leaves it running beside this program.
    void avvia() const;

    static QString cerca(const QString &nome); // its path; empty when it is not installed
    // What one of our programs was started with, a piece in each argument. A single argument holds them all, parted by
    // commas or tabs.
    static QStringList pezzi(const QStringList &argomenti);
};
