/*
 * Shows a statement as two grids, dues above payments, with the totals beneath. The constructor
 * makes the grids, colonna arranges them with buttons supplied by the caller, and mostra runs the
 * queries of an EstrattoConto and fills in the totals. rigaScelta reads back the row the user has
 * picked.
 */
#include "fees/collections/statement/statement_grids.h"

namespace Quote {

// Each key has to be a column of the matching query in leggiEstratto; residuo, pagata, pagata_il
// and totale are aliases that exist only there. The status cell is the exception: its text is
// worked out by DescrizioneStato from the whole row, so a due paid in full doesn't show an
// outdated status.
GriglieEstratto::GriglieEstratto()
    : dovute(
        new Griglia({{u"cd_ann_comp"_s, u"Anno"_s},
                     {u"ip_quotaEuro"_s, u"Importo Quota"_s, 0, Formato::Euro},
                     {u"ip_abbuonoEuro"_s, u"Abbuono"_s, 0, Formato::Euro},
                     {u"quota_pagataEuro"_s, u"Versato"_s, 8, Formato::Euro},
                     {u"residuo"_s, u"Da Versare"_s, 0, Formato::Euro},
                     {u"dt_scadenza"_s, u"Scadenza"_s, 10, Formato::Data},
                     {.chiave = u"cd_status"_s,
                      .titolo = u"Stato"_s,
                      .larghezza = 10,
                      .aspetto = [](const Record &dovuta, Cella &cella) { cella.testo = DescrizioneStato(dovuta); }},
                     {.chiave = u"pr_rata"_s, .titolo = u"Rata"_s, .centrata = true},
                     {.chiave = u"pagata"_s, .titolo = u"✓"_s, .centrata = true},
                     {u"pagata_il"_s, u"Versamento"_s, 10, Formato::Data},
                     {u"Causale"_s, u"Causale"_s, 18}})),
      versamenti(new Griglia({{u"cd_ann_comp"_s, u"Anno"_s},
                              {u"totale"_s, u"Tot. Incassato"_s, 0, Formato::Euro},
                              {u"ip_incassatoEuro"_s, u"Importo Quota"_s, 0, Formato::Euro},
                              {u"dt_versamento"_s, u"Data Vers."_s, 10, Formato::Data},
                              {u"ds_tip_pagamento"_s, u"Pagamento"_s, 12},
                              {u"Causale"_s, u"Causale"_s, 21},
                              {u"ip_interessiEuro"_s, u"Interessi"_s, 0, Formato::Euro},
                              {u"nr_ricevuta"_s, u"Nr Ricevuta"_s},
                              {u"dt_accredito"_s, u"Dt Accredito"_s, 10, Formato::Data}}))
{
    // frmQuoteEC catches status tips and writes them in its help line, which is where these two
    // appear.
    conNome(u"GrdDovuto"_s, dovute)->setStatusTip(u"Importi relativi alle quote dovute e stato delle stesse"_s);
    conNome(u"GrdVersato"_s, versamenti)->setStatusTip(u"Elenco dei versamenti effettuati"_s);
    for (Scritta *totale : {dovuto, daVersare, versato})
        totale->setStyleSheet(u"font-weight: bold"_s);
}

Elemento GriglieEstratto::colonna(const Elemento &comandiDovute, const Elemento &comandiVersamenti) const
{
    // The totals sit in the same row as the buttons, pushed to the right by the space between
    // them.
    return Colonna{
        Gruppo{u"Importi dovuti", Colonna{dovute, Fila{comandiDovute, Spazio{}, etichetta(u"Importo dovuto"_s), dovuto,
                                                       etichetta(u"Da versare"_s), daVersare}}},
        Gruppo{u"Importi versati",
               Colonna{versamenti, Fila{comandiVersamenti, Spazio{}, etichetta(u"Importo versato"_s), versato}}}};
}

void GriglieEstratto::mostra(Database &db, const EstrattoConto &estratto) const
{
    dovute->modello()->carica(db, estratto.dovute.testo, estratto.dovute.valori);
    versamenti->modello()->carica(db, estratto.versamenti.testo, estratto.versamenti.valori);
    // Cleared after loading, so that no row counts as chosen. This can fire selectionChanged,
    // which is why the window calls mostra with m_inCarica set.
    dovute->selectionModel()->clear();
    versamenti->selectionModel()->clear();
    dovuto->setText(estratto.dovuto.conSimbolo());
    versato->setText(estratto.versato.conSimbolo());
    // Computed from the totals, not from the residue of each due, so it goes below zero when more
    // was paid than was due: 100 against 120 gives -20.
    daVersare->setText((estratto.dovuto - estratto.versato).conSimbolo());
}

std::optional<Record> rigaScelta(const Griglia *griglia)
{
    // With several rows selected the first in the list counts; with none the result is empty, and
    // callers must test it.
    const QList<int> righe = griglia->selezionate();
    return righe.isEmpty() ? std::nullopt : std::optional(griglia->modello()->record(righe.first()));
}

} // namespace Quote
