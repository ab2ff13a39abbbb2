/*
 * Exports tmpFlusso to a workbook. The column list depends on the layout of the flow, and its
 * titles serve twice: as headings and as the names by which the values are fetched from the query.
 * The database table is read directly, so the sheet shows the rows as they stand there at that
 * moment.
 */
#include "fees/files/flows/flow_sheet.h"

#include "platform/sheets/sheet_writer.h"
#include "platform/values/texts.h"
#include "ui/progress.h"
#include "ui/save_choice.h"

namespace Quote {

namespace {

std::vector<ColonnaFoglio> colonne(TracciatoFlusso tracciato)
{
    const bool f24 = tracciato == TracciatoFlusso::F24;
    // The flag says whether the column belongs to this layout: Posizione appears for F24 and
    // Segnalazioni for the others. Each title must be a column of tmpFlusso or an alias in the
    // query of scriviFoglio, so renaming one means changing both places.
    const std::vector<std::pair<ColonnaFoglio, bool>> tutte{{{u"CodFlusso"_s}, true},
                                                            {{u"CodCausale"_s}, f24},
                                                            {{u"CodErrore"_s, Formato::Numero}, true},
                                                            {{u"Escluso"_s}, true},
                                                            {{u"Tipo"_s}, true},
                                                            {{u"CodiceFiscale"_s}, true},
                                                            {{u"Anagrafica"_s}, true},
                                                            {{u"Posizione"_s}, f24},
                                                            {{u"Segnalazioni"_s}, !f24},
                                                            {{u"DataVersamento"_s, Formato::Data}, true},
                                                            {{u"DataBonifico"_s, Formato::Data}, f24},
                                                            {{u"InizioPeriodo"_s}, true},
                                                            {{u"FinePeriodo"_s}, f24},
                                                            {{u"Importo"_s, Formato::Euro}, true},
                                                            {{u"DaRiscuotere"_s, Formato::Euro}, true},
                                                            {{u"Differenza"_s, Formato::Euro}, true},
                                                            {{u"Nota"_s}, true}};
    std::vector<ColonnaFoglio> sue;
    for (const auto &[colonna, presente] : tutte) {
        if (presente)
            sue.push_back(colonna);
    }
    return sue;
}

void scriviFoglio(Database &db, const QString &percorso, const QString &nome, const std::vector<ColonnaFoglio> &colonne,
                  bool soloErrati)
{
    const Clessidra attesa;
    ScrittoreFogli fogli(percorso);
    fogli.foglio(nome, colonne);
    // With soloErrati false, NOT ? is true and every row passes. With true, only the error code
    // counts, so a faulty row that the user has excluded is still listed. Anagrafica takes the
    // name from the file while no payer has been found, and the register's name afterwards.
    for (const Riga &riga : db.righe(u"SELECT *, IIF(FlEscludi, 'Sì', 'No') AS Escluso, StatoAttuale AS Segnalazioni, "
                                     "IIF(CdMatr IS NULL, CognomeNome, CognomeNomeAlbo) AS Anagrafica FROM tmpFlusso "
                                     "WHERE CodErrore <> 0 OR NOT ? ORDER BY Id"_s,
                                     soloErrati)) {
        QVariantList valori;
        // Values are collected in the order of the columns given to foglio(), which keeps them
        // under their headings whatever order the query returns.
        for (const ColonnaFoglio &colonna : colonne)
            valori << riga.valore(colonna.titolo);
        fogli.riga(valori);
    }
    fogli.concludi();
}

} // namespace

void EsportaFlusso(const Sessione &sessione, TracciatoFlusso tracciato, const QString &codiceFlusso, bool soloErrati)
{
    // The code comes from the file, and names both a file and a sheet.
    const QString codice = Testi::filtraCaratteri(codiceFlusso, Testi::Ammessi::NomeFile);
    const QString proposta = (soloErrati ? u"Errati_"_s : u"Elaborazione_"_s) + codice + u".xls"_s;
    const QString percorso = fileDaSalvare(sessione.dialogo, u"Salva l'elenco delle riscossioni"_s, proposta);
    // Excel allows at most 31 characters in a sheet name, and a name can't be empty, hence the cut
    // and the fallback.
    scriviFoglio(sessione.db, percorso, codice.isEmpty() ? u"Flusso"_s : codice.left(31), colonne(tracciato),
                 soloErrati);
    sessione.dialogo.mostra(u"Esportazione terminata correttamente!"_s);
}

} // namespace Quote
