/*
 * Shows the members who lack their due as a grid, and carries the state of each row inside its
 * record. The window writes a proposed due with mostraQuota() and reads it back with quota(),
 * edits included. When the due has been created, segnaElaborata() stores its key in the record.
 * From then on the row has another colour, opens no editors and refuses a tick. esporta() writes
 * the same columns and rows to a sheet.
 */
#include "fees/generation/registration/registration_list.h"

#include "core/setting_names.h"
#include "platform/sheets/sheet_writer.h"
#include "registers/common/codes/code_lists.h"

namespace Quote {

namespace {

// A row is done as soon as progressivo holds a value. Editors, colour, ticks and export all ask
// this function, so they can't disagree.
bool elaborata(const Record &riga)
{
    return !riga.nullo(u"progressivo");
}

ColonnaGriglia modificabile(ColonnaGriglia colonna, const std::function<Campo *(const Record &)> &editore)
{
    colonna.modificabile = true;
    // The state is asked again each time an editor is wanted, so a row locks as soon as its due
    // exists, without the columns being rebuilt.
    colonna.editore = [editore](const Record &riga) { return elaborata(riga) ? nullptr : editore(riga); };
    return colonna;
}

// A row may have been proposed a rate that its reason doesn't offer.
Campo *listaTipiQuota(const Record &riga)
{
    auto *lista = new CampoLista;
    for (const TipoQuota tipo : tipiQuotaPer(riga.testo(u"cd_mot_evento")))
        lista->aggiungi(nomiTipoQuota()[tipo], nomiTipoQuota()[tipo]);
    // findData() gives -1 for a text that isn't in the list. The row's own type is then added,
    // otherwise the editor couldn't show the value that the row has now.
    if (const QString suo = riga.testo(u"tipo_quota"); lista->findData(suo) < 0)
        lista->aggiungi(suo, suo);
    return lista;
}

ColonnaGriglia colonnaPagamento(Database &db)
{
    // Read once and copied into the editor's function, so opening a cell doesn't query the
    // database again. The record keeps the code, and valori supplies the text shown for it.
    const std::vector<VoceLista> tipi = Elenchi::tipiPagamento(db);
    ColonnaGriglia colonna{u"cd_tip_pagamento"_s, u"Tipo\npagamento"_s, 14};
    for (const VoceLista &tipo : tipi)
        colonna.valori[tipo.codice.toString()] = tipo.testo;
    return modificabile(colonna, [tipi](const Record &) { return nuovaLista(tipi); });
}

std::vector<ColonnaGriglia> colonneElenco(const Sessione &sessione)
{
    using enum Formato;
    const bool nascosta = true;
    // The name must stay the first column: esporta() sets bold and italic on the first cell, and
    // the window's error message takes the text of column 0.
    return {
        {u"nome"_s, u"Cognome e nome"_s, 28},
        {u"dt_istruttoria"_s, u"Data\ndelibera"_s, 11, Data},
        {u"dt_protocollo"_s, u"Data\nprotocollo"_s, 11, Data},
        {u"nr_protocollo"_s, u"Numero\nprotocollo"_s},
        {u"ds_mot_evento"_s, u"Tipo\ndomanda"_s, 16},
        modificabile({u"tipo_quota"_s, u"Tipo\nquota"_s, 10}, listaTipiQuota),
        {u"importo"_s, u"Importo"_s, 0, Euro},
        {.chiave = u"registro"_s, .titolo = u"Ravi\nE.S."_s, .centrata = true},
        {.chiave = u"Set"_s, .titolo = u"Sez."_s, .centrata = true},
        {u"numero"_s, u"Nr.\nIscr."_s, 0, Numero},
        {u"cd_fiscale"_s, u"Codice fiscale"_s, 22},
        colonnaPagamento(sessione.db),
        modificabile({u"causale"_s, u"Causale\npagamento"_s, 24}, [](const Record &) { return new CampoTesto(255); }),
        modificabile({u"pagamento"_s, u"Data\npagamento"_s, 11, Data}, [](const Record &) { return new CampoData; }),
        {u"ricevuta"_s, u"Numero\nricevuta"_s, 0, Numero, !sessione.impostazioni(Impostazioni::NumeratoreRicevute)},
        {u"cd_matr"_s, u"cd_matr"_s, 0, Testo, nascosta},
        {u"dt_nascita"_s, u"Data nascita"_s, 11, Data},
        {u"cd_mot_evento"_s, u"cd_mot_evento"_s, 0, Testo, nascosta},
        {u"cd_data_pres"_s, u"Data\ndomanda"_s, 0, Data, nascosta},
        {u"cd_tip_pagamento"_s, u"Cod\npagamento"_s, 0, Testo, nascosta},
        {u"progressivo"_s, {}, 0, Testo, nascosta},
        {u"cassa"_s, u"Iscritto\nCassa"_s, 0, Testo, !sessione.edizione.e({u"LUMERADO"})}};
}

} // namespace

ElencoIscrizioni::ElencoIscrizioni(const Sessione &sessione) : Griglia(colonneElenco(sessione))
{
    setSelectionMode(ExtendedSelection);
    modello()->impostaSegnabile(true);
    modello()->impostaColore([](const Record &riga) { return elaborata(riga) ? QColor(0xD9, 0xEF, 0xD9) : QColor(); });
    // Unticking may report a change in turn, but the row is then no longer ticked, so the second
    // call does nothing.
    connect(modello(), &QAbstractItemModel::dataChanged, this, [this](const QModelIndex &cambiata) {
        if (modello()->segnata(cambiata.row()) && elaborata(modello()->record(cambiata.row()))) {
            modello()->segna(cambiata.row(), false);
            QApplication::beep();
        }
    });
}

// Enter on a cell that has nothing to edit ticks the row, like the space bar.
void ElencoIscrizioni::keyPressEvent(QKeyEvent *evento)
{
    const bool invio = evento->key() == Qt::Key_Return || evento->key() == Qt::Key_Enter;
    // The grid is handed a space key in place of Enter, so ticking stays in one place. On an
    // editable cell Enter goes through unchanged.
    QKeyEvent spazio(QEvent::KeyPress, Qt::Key_Space, Qt::NoModifier);
    Griglia::keyPressEvent(invio && !currentIndex().flags().testFlag(Qt::ItemIsEditable) ? &spazio : evento);
}

void ElencoIscrizioni::mostraQuota(int riga, const QuotaIscrizione &quota)
{
    modello()->imposta(riga, u"tipo_quota"_s, nomiTipoQuota()[quota.tipo]);
    modello()->imposta(riga, u"importo"_s, quota.importo.centesimi());
    // This value and the next have no column. They stay in the record, from which quota() builds
    // the due that is later created.
    modello()->imposta(riga, u"nazionale"_s, quota.nazionale.centesimi());
    modello()->imposta(riga, u"agevolata"_s, quota.nazionaleAgevolata);
    if (quota.tipo == QuotaZero)
        modello()->imposta(riga, u"causale"_s, u"Quota iscrizione non dovuta"_s);
}

void ElencoIscrizioni::segnaElaborata(int riga, const QuotaCreata &creata)
{
    // The tick has to go before progressivo is set: a row that is both ticked and done would set
    // off the beep of the constructor's handler.
    modello()->segna(riga, false);
    modello()->imposta(riga, u"progressivo"_s, creata.dovuta);
    if (creata.ricevuta != 0)
        modello()->imposta(riga, u"ricevuta"_s, creata.ricevuta);
}

// The name of a ticked row is bold, of one that is done also italic.
void ElencoIscrizioni::esporta(Quali quali, const QString &percorso) const
{
    const std::vector<ColonnaGriglia> &colonne = modello()->colonne();
    std::vector<ColonnaFoglio> intestazioni;
    // Hidden columns are exported too, and marked as hidden in the sheet.
    for (const ColonnaGriglia &colonna : colonne)
        intestazioni.push_back({colonna.titolo, colonna.formato, 0, colonna.nascosta});
    ScrittoreFogli fogli(percorso);
    fogli.foglio(u"Quote"_s, intestazioni);
    for (int riga = 0; riga < righe(); ++riga) {
        const Record valori = modello()->record(riga);
        const bool segnata = modello()->segnata(riga);
        if ((quali == Selezionate && !segnata) || (quali == Elaborate && !elaborata(valori)))
            continue;
        std::vector<CellaFoglio> celle;
        for (const ColonnaGriglia &colonna : colonne) {
            // A text column gives what the grid shows, such as the name of a payment type instead
            // of its code. Other formats give the raw value, so dates and numbers stay such. One
            // cell is added per column, so the count of cells is the index of the current column:
            // with three cells present, it is column 3.
            const bool testo = colonna.formato == Formato::Testo;
            celle.push_back(
                {testo ? modello()->testo(riga, int(celle.size())) : valori.valore(QStringView(colonna.chiave))});
        }
        celle.front().grassetto = segnata || elaborata(valori);
        celle.front().corsivo = elaborata(valori);
        fogli.rigaLibera(celle);
    }
    fogli.concludi();
}

} // namespace Quote
