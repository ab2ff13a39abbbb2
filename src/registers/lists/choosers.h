#pragma once

// What frmIstatByElenco takes besides the member's key, and what it hands back.
struct ComuneCercato
{
    QString nome;
    QString cap;
};
struct ComuneTrovato
{
    QString codice;
};

// What frmclasse takes. It hands back the class, and whether the Elenco Speciale is meant.
struct ClassiOfferte
{
    enum Classe { Ravi, ElencoSpeciale, Praticante, Esterno, Ente };
    QList<Classe> classi;
};

// What frmSelezioneAvanzata takes, and what it hands back.
struct PersoneDaScegliere
{
    QStringList nominativi;
};
struct PersoneRimaste
{
    QList<int> posizioni;
    QString sorteggio; // the heading of the draw, when there was one
};
