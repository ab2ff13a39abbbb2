#pragma once

struct Sessione;

// What the person picker frm00 does for its openers, by operation code.
struct OperazioneScelta
{
    enum Dopo { RestaAperta, Chiudi };

    QString codice;
    QString finestra; // opened with the member; empty: the opener gets him back
    Dopo dopo = Chiudi;
    QString stato; // the only status that makes sense; empty: the user chooses

    static const OperazioneScelta &trova(const QString &codice); // an unknown code does nothing and stays open
    bool possibile(const Sessione &sessione) const; // the user can open the picker, and the window it leads to
};
