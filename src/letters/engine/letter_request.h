#pragma once

// What a building-commission letter is about.
struct Commissione
{
    QString comune;
    QDate consiglio;
    QString tipo;
    std::vector<int> membri; // record keys
};

// What frmStampaLettere may take. The Passaggio's operation is the kind of letter: none for a general one, A a member,
// P a trainee, X a practice, C and CT the building commission; cdMatr is the subject's key, and for a member nrAlbo and
// elencoSpeciale tell his register. It comes back confirmed when a letter was written.
struct RichiestaLettera
{
    QString modello; // the only template to offer: "mod01.doc"
    Commissione commissione;
    qint64 domanda = 0; // of a notice: the row of the application that it is about
    QString protocollo; // its number, as the user typed it
};
