#pragma once

#include <variant>

// What a Word document is made of, for code that writes one. Lengths are millimetres.
namespace Word {

// A run of text that looks the same throughout; it may hold tabs and line breaks.
struct Brano
{
    enum Tipo {
        Testo,
        Campo, // a form field; this and all below have their name as text
        Elenco, // a drop-down form field
        Casella,
        Segnalibro,
        Istruzione, // any other field: "PAGE", "MERGEFIELD Cognome"
    };

    QString testo;
    bool grassetto = false;
    bool corsivo = false;
    bool sottolineato = false;
    double corpo = 0; // in points; 0 as the text around it
    Tipo tipo = Testo;
    QStringList voci = {}; // what a field or bookmark shows until it is filled; the entries of a list
    bool unito = false; // the paragraphs that end in it stay on one page with the next; only at a bookmark
};

struct Tabulazione
{
    double posizione;
    Qt::Alignment allineamento = Qt::AlignLeft;
};

struct Paragrafo
{
    std::vector<Brano> brani;
    Qt::Alignment allineamento = Qt::AlignLeft;
    double rientro = 0;
    double prima = 0; // room above and below
    double dopo = 0;
    std::vector<Tabulazione> tabulazioni = {};
    bool filo = false; // a line under it
    bool nuovaPagina = false;
    bool unito = false; // on one page with the next
};

struct Tabella
{
    using Cella = std::vector<Paragrafo>;
    std::vector<double> larghezze; // of the columns
    std::vector<std::vector<Cella>> righe = {};
    bool bordi = true;
    bool intestata = true; // the first row is bold and comes again on every page
    double altezza = 0; // of every row exactly; 0 as its text needs

    void aggiungi(const QStringList &testi, Qt::Alignment allineamento = Qt::AlignLeft); // a row of plain cells
};

using Blocco = std::variant<Paragrafo, Tabella>;

// A document from nothing:
//
//   Word::Documento elenco{.piede = {Word::Paragrafo{{Word::numeroPagina}, Qt::AlignRight}}};
//   elenco.testo.push_back(Word::Paragrafo{{{u"Totale "_s}, {.testo = totale, .grassetto = true}}});
//   DocumentoWord(elenco).salva(percorso);
struct Documento
{
    std::vector<Blocco> testata = {};
    std::vector<Blocco> piede = {};
    std::vector<Blocco> testo = {};
    QSizeF pagina{210, 297};
    QMarginsF margini{20, 20, 20, 20};
    QString carattere = u"Calibri"_s;
    double corpo = 11;
};

inline const Brano numeroPagina{.testo = u"PAGE"_s, .tipo = Brano::Istruzione, .voci = {u"1"_s}};

} // namespace Word
