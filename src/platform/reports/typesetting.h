#pragma once

#include "platform/database/database.h"
#include "platform/reports/query.h"
#include "platform/reports/report.h"
#include "platform/values/long_work.h"

// Puts the rows of a report on pages: its sections one under another, groups, page breaks, sub-reports.
class Impaginatore
{
public:
    using Evento = std::function<void(SezioneInStampa &)>;

    // The layout's columns may take other widths.
    Impaginatore(Database &db, LayoutReport &layout, const Evento &evento);
    DocumentoStampa componi(const InterrogazioneReport &report);

private:
    using Valori = std::vector<QVariant>;
    using Sezioni = std::vector<SezioneReport>;
    struct Posto // what the sections belong to
    {
        QString sottoreport;
        double sinistra;
    };
    struct Ripetuta // a heading that comes again on top of each page
    {
        const SezioneReport *sezione;
        const Posto *posto;
        size_t livello; // 0 the report, 1 the outermost group
        Valori valori;
    };

    Righe esegui(const InterrogazioneReport &report, Formule::Uso uso = Formule::PerRiga);
    void righe(const InterrogazioneReport &report, const Posto &posto);
    // A row with the headings it opens and the totals it closes, from those levels inwards. They share a page where one
    // holds them: no heading stays behind alone, and no total comes without a row.
    void riga(const LayoutReport &layout, const Posto &posto, const Valori &valori, size_t apre, size_t chiude);
    // For each section, from the last to the first, the height that must still fit below it.
    std::vector<double> altezzeSeguenti(const std::vector<const Sezioni *> &blocco, const Valori &valori) const;
    void sottoreport(const OggettoReport &oggetto, const Posto &posto, const Valori &valori);
    void dimentica(const Posto &posto, size_t daLivello);

    void stampa(const Sezioni &sezioni, const Posto &posto, const Valori &valori);
    void stampa(const SezioneReport &sezione, const Posto &posto, const Valori &valori, double seguito);
    void posa(std::vector<Segno> segni, double altezza);
    void iniziaPagina();
    void finisciPagina();
    void nuovaPagina();

    Database &m_db;
    LayoutReport &m_layout;
    const Evento &m_evento;
    const Posto m_principale;
    DocumentoStampa m_documento;
    Valori m_correnti; // the report's own row, for the headings and footers of the pages
    std::vector<Ripetuta> m_ripetute;
    double m_y = 0;
    double m_inizio = 0; // below the page's headings
    double m_fondo; // above its footer
    bool m_cornice = false; // headings or footer of a page are being printed
    LavoroLungo m_lavoro{u"Preparazione della stampa ..."_s};
};
