#pragma once

class Griglia;

// What a list hands to the windows that work on its people. The Passaggio says of which class they are, and whether the
// list is that of the Elenco Speciale.

// The people stand in this workstation's selection (selection.h). For frmUnloadData, frmUnloadDataPrat, ragsta,
// pratsta, frmStampeUtenteElenco and frmStampeMultiple; without it the last one searches applications and deliberations
// itself.
struct ElencoScelto
{
    QString descrizione; // how they were found, for the heading of a print
};

// What frmetic takes. It comes back confirmed when something was booked.
struct RichiestaEtichette
{
    enum Associati { StudiEComponenti, SoloStudi, SoloComponenti };
    enum Origine { Elenco, Coda };

    QList<int> chiavi; // in the order of the list, all of the Passaggio's class: C, P, S, E, G or A
    Associati associati = StudiEComponenti; // who is meant by a key of class A
    Origine origine = Elenco; // or, instead of keys, the postal rows of the sending queue
    qint64 elencoInCoda = 0; // ... of that list; else of the one handed over last
    bool vecchiaCoda = false; // that queue is the list of frmSpedizione, tmppf
    QString parametri; // lines "name=value" that go with every queued recipient
    QString generaAllegati; // path of the report that makes each recipient's attachment
};

// What frmExport takes.
struct GrigliaDaEsportare
{
    const Griglia *griglia = nullptr;
};
