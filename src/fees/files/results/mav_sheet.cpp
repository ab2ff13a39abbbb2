/*
 * Writes one sheet with two blocks: the dispositions that sqlEsitiMav selects, then, after an
 * empty row, a heading and another empty row, the summary lines of sqlRiepiloghiMav. Both queries
 * read the work table named by the caller, so LeggiFileMav must have filled it before. The column
 * list made here sets the layout of the first block, and the summaries are fitted by hand under
 * the same columns.
 */
#include "fees/files/results/mav_sheet.h"

#include "fees/files/results/mav_results.h"
#include "platform/sheets/sheet_writer.h"

namespace Quote {

namespace {

// Dispositions are written as bare values, without names, so this order must follow the columns of
// sqlEsitiMav. A column that nobody needs to see is hidden rather than left out, or the values
// after it would shift.
std::vector<ColonnaFoglio> colonne()
{
    constexpr int larghezzaImporti = 14;
    return {{u"Esito"_s},
            {u"StatoDisposizione"_s},
            {u"Id"_s, Formato::Numero},
            {u"DataScadenza"_s, Formato::Data},
            {.titolo = u"Stato"_s, .formato = Formato::Numero, .nascosta = true},
            {u"Causale"_s, Formato::Numero},
            {u"ImportoPagato"_s, Formato::Euro, larghezzaImporti},
            {u"Debito"_s, Formato::Euro, larghezzaImporti},
            {u"Differenza"_s, Formato::Euro, larghezzaImporti},
            {u"TipoCodice"_s, Formato::Numero},
            {.titolo = u"CodiceDebitore"_s, .nascosta = true},
            {u"CodiceFiscaleDebitore"_s},
            {u"DescrizioneDebitore"_s},
            {u"IndirizzoDebitore"_s},
            {u"CapDebitore"_s},
            {u"ComuneProvDebitore"_s},
            {.titolo = u"DescrizioneDebito"_s, .larghezza = 50, .aCapo = true},
            {u"NumeroDisposizione"_s, Formato::Numero},
            {u"CodiceUnivoco"_s},
            {u"ImportoCommissioni"_s, Formato::Euro},
            {u"ValutaCommissioni"_s, Formato::Data},
            {u"DataAccredito"_s, Formato::Data},
            {u"DataPagamento"_s, Formato::Data},
            {u"TipoCollegio"_s},
            {u"NomeSupporto"_s}};
}

} // namespace

void esportaEsitiMav(Database &db, const QString &tabella, const QString &percorso)
{
    ScrittoreFogli fogli(percorso, u"Tahoma"_s, 8);
    fogli.foglio(u"RecuperoMAV"_s, colonne());
    fogli.impostaAltezzaRighe(12);
    for (const Riga &esito : db.righe(sqlEsitiMav(tabella)))
        fogli.riga(Record(esito).valori());
    fogli.rigaLibera({});
    fogli.rigaLibera({{.valore = u"Riepiloghi"_s, .grassetto = true}});
    fogli.rigaLibera({});
    for (const Riga &riepilogo : db.righe(sqlRiepiloghiMav(tabella))) {
        const auto cella = [&](QStringView colonna) { return CellaFoglio{riepilogo.valore(colonna)}; };
        // The empty cells put each figure under its own column: conteggio in the third, pagato,
        // debito and differenza in the seventh to ninth. The tenth, TipoCodice, is a plain number
        // column, so commissioni brings its own Euro format.
        fogli.rigaLibera({cella(u"testo"),
                          {},
                          cella(u"conteggio"),
                          {},
                          {},
                          {},
                          cella(u"pagato"),
                          cella(u"debito"),
                          cella(u"differenza"),
                          {riepilogo.valore(u"commissioni"), Formato::Euro}});
    }
    fogli.concludi();
}

} // namespace Quote
