#pragma once

#include "platform/reports/document.h"
#include "platform/reports/formula.h"
#include "platform/values/format.h"

// A report as its layout file describes it. Lengths are millimetres.

struct OggettoReport
{
    enum Tipo { Campo = 1, Testo, Linea, Riquadro, Sottoreport, Immagine };

    Tipo tipo;
    QString nome;
    QRectF area;
    int stile = 0; // among those of the whole file
    Formato formato = Formato::Testo;
    bool cresce = false; // a text takes the lines it needs, a line or box goes down with its section
    bool adatta = false; // its column takes the room that its texts need
    bool nascosto = false; // not printed, only there for the program to read
    QString contenuto; // a text, a picture's file, the name of a sub-report
    int colonna = -1; // a field: which of the report's columns it shows
};

struct SezioneReport
{
    QString nome;
    double altezza = 0; // at least down to its lowest object
    int condizione = -1; // the column that says whether the section is printed
    bool nuovaPagina = false;
    bool ripeti = false; // again on top of every page while its group or report goes on
    std::vector<OggettoReport> oggetti;
};

struct FasciaReport
{
    std::vector<SezioneReport> testata;
    std::vector<SezioneReport> piede;
};

struct GruppoReport : FasciaReport
{
    QString nome;
    int chiave; // the column that the rows are grouped by
};

struct LayoutReport
{
    // Something to compute on each row, and where the file says so.
    struct Colonna
    {
        QString formula;
        int riga;
    };

    QString file; // full path
    QPageLayout formato{QPageSize(QPageSize::A4), QPageLayout::Portrait, {}};
    QMarginsF margini{10, 10, 10, 10};
    QString dati; // tables and joins, as they stand after FROM
    int rigaDati = 0;
    QString selezione;
    QString unica; // of the rows that agree in this formula only one is printed
    QStringList ordine;
    Formule formule;

    std::vector<Colonna> colonne;
    std::map<QString, int> consegnate; // formulas whose value goes to the sub-reports: the column of each
    FasciaReport report;
    FasciaReport pagina;
    std::vector<GruppoReport> gruppi;
    std::vector<SezioneReport> dettagli;
    std::map<QString, LayoutReport> sottoreport;
    std::vector<StileStampa> stili;
    bool adatta = false; // some of its columns do

    // Throws with file, line and what is wrong.
    static LayoutReport leggi(const QString &percorso);

    std::vector<const SezioneReport *> sezioni() const; // as they follow one another on paper
};

// "elenco.rpt, riga 12: ..."
[[noreturn]] void segnalaLayout(const QString &file, int riga, const QString &difetto);
