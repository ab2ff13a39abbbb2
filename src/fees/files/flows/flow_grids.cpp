/*
 * Shows what Flusso has written to tmpFlusso, as a grid of its rows or of those in error and as a
 * bar of totals, and counts the payments already recorded from each flow for a year. Building a
 * grid or the bar only lays out columns and labels. The data come from the functions that query,
 * which have to be called again once the table has changed.
 */
#include "fees/files/flows/flow_grids.h"

#include "fees/common/dues.h"

namespace Quote {

namespace {

struct Totale
{
    QString controllo;
    QString titolo;
    QString righe;
};
// The last three conditions split the rows of the first without overlap, since an excluded row
// counts as excluded whatever its error.
const std::array<Totale, 4> totali{{{u"txtTotale"_s, u"Complessivo"_s, u"1"_s},
                                    {u"txtImportoOK"_s, u"Dati OK"_s, u"CodErrore = 0 AND NOT FlEscludi"_s},
                                    {u"txtImportoErrati"_s, u"Dati errati"_s, u"CodErrore <> 0 AND NOT FlEscludi"_s},
                                    {u"txtImportoEsclusi"_s, u"Dati esclusi"_s, u"FlEscludi"_s}}};

} // namespace

// CodErrore and Nota take the opposite flag to Mora, so the grid of errors and the full one differ
// in these three columns.
Griglia *nuovaGrigliaFlusso(const QString &nome, bool errati)
{
    return conNome(nome, new Griglia({{u"CodErrore"_s, u"Errore"_s, 0, Formato::Numero, !errati},
                                      {u"Tipo"_s, u"Tipo"_s, 15},
                                      {u"CodiceFiscale"_s, u"Codice fiscale"_s, 21},
                                      {u"CognomeNome"_s, u"Nome nel flusso"_s, 22},
                                      {u"CognomeNomeAlbo"_s, u"Nome in archivio"_s, 22},
                                      {u"StatoAttuale"_s, u"Segnalazioni"_s, 19},
                                      {u"Importo"_s, u"Importo"_s, 9, Formato::Euro},
                                      {u"DaRiscuotere"_s, u"Da riscuotere"_s, 0, Formato::Euro},
                                      {u"Differenza"_s, u"Differenza"_s, 0, Formato::Euro},
                                      {u"Mora"_s, u"Sanzioni"_s, 0, Formato::Euro, errati},
                                      {u"InizioPeriodo"_s, u"Dal"_s, 5},
                                      {u"FinePeriodo"_s, u"Al"_s, 5},
                                      {u"DataVersamento"_s, u"Versamento"_s, 10, Formato::Data},
                                      {u"DataBonifico"_s, u"Bonifico"_s, 10, Formato::Data},
                                      {u"DataAccredito"_s, u"Accredito"_s, 10, Formato::Data},
                                      {u"Posizione"_s, u"Posizione"_s, 11},
                                      {u"Nota"_s, u"Nota"_s, 70, Formato::Testo, !errati}}));
}

void mostraFlusso(Griglia &griglia, Database &db, TracciatoFlusso tracciato, bool errati)
{
    // With errati false, NOT ? is true and the error code does not matter. The order by Id puts
    // postponed rows last.
    griglia.mostra(db, u"SELECT * FROM tmpFlusso WHERE NOT FlEscludi AND (CodErrore <> 0 OR NOT ?) ORDER BY Id"_s,
                   errati);
    for (const QStringView colonna : {u"FinePeriodo", u"Posizione", u"DataBonifico"})
        griglia.mostraColonna(colonna, tracciato != TracciatoFlusso::Generico);
    griglia.mostraColonna(u"InizioPeriodo", tracciato != TracciatoFlusso::Personalizzato);
    // Asks about excluded rows too, so the column can appear for a remark on a row that the grid
    // leaves out.
    griglia.mostraColonna(u"StatoAttuale", db.esiste(u"SELECT 1 FROM tmpFlusso WHERE StatoAttuale <> ''"_s));
}

Griglia *nuovaGrigliaElaborati()
{
    return conNome(u"dbgFlussi"_s, new Griglia({{u"ds_supporto_mav"_s, u"Flusso"_s, 50},
                                                {u"Conta"_s, u"Conta"_s, 8, Formato::Numero}}));
}

void CaricaFlussiElaborati(Griglia &griglia, Database &db, int anno)
{
    // A flow with payments for two years is listed under both, with the count of the year asked
    // for.
    griglia.mostra(db,
                   u"SELECT ds_supporto_mav, COUNT(*) AS Conta FROM %1 WHERE cd_ann_comp = ? AND ds_supporto_mav <> '' "
                   "GROUP BY ds_supporto_mav ORDER BY ds_supporto_mav"_s.arg(sqlVersamenti),
                   QString::number(anno));
}

TotaliFlusso::TotaliFlusso()
{
    setObjectName(u"fraTotali"_s);
    auto *fila = new QHBoxLayout(this);
    fila->setContentsMargins({});
    for (const Totale &totale : totali) {
        // The label's name comes from the field's: txtTotale gives lblTotale.
        m_voci.emplace_back(conNome(u"lbl"_s + totale.controllo.mid(3), etichetta(totale.titolo)),
                            conNome(totale.controllo, new Scritta));
        fila->addWidget(m_voci.back().first);
        fila->addWidget(m_voci.back().second, 1);
    }
}

void TotaliFlusso::mostra(Database &db) const
{
    for (size_t i = 0; i < totali.size(); ++i) {
        // An aggregate without GROUP BY gives one row even from an empty table, so there is a row
        // to dereference. The index fits m_voci because the constructor filled it in the order of
        // totali.
        const Record somma = *db.primaRiga(u"SELECT COUNT(*), SUM(Importo) FROM tmpFlusso WHERE "_s + totali[i].righe);
        m_voci[i].first->setText(u"%1 (%2)"_s.arg(totali[i].titolo, somma.testo(0)));
        m_voci[i].second->setText(somma.euro(1).conSimbolo());
    }
}

} // namespace Quote
