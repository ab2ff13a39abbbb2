/*
 * Lists dues matching the panel's filters in a grid whose rows can be ticked, and ties the
 * commands to those ticks. A panel button calls CaricaMorosi, which stores filters and title,
 * empties the grid, sets its columns and leaves the query to rileggi. Later refreshes run rileggi
 * alone, with the stored filters and not the panel's present ones. Loading, rereading and clearing
 * go through AbilitaComandi, which uses m_esporta and m_disciplinare without a null test, so both
 * must be set before the first of these calls.
 */
#include "fees/menu/defaulters_grid.h"

#include "fees/common/dues.h"
#include "fees/common/marks.h"
#include "registers/lists/requests.h"
#include "ui/progress.h"

namespace Quote {

namespace {

// With grouped years a row can cover several of them, so the year column gets a plural title and a
// width, and the reminder state is hidden. That state is stored as an index into statiSollecito();
// an index outside the list shows as empty text. The keys "soggetto" and "DeltaPV" are also looked
// up by name elsewhere in this file, so rename them together.
std::vector<ColonnaGriglia> colonne(const Edizione &edizione, bool anniRaggruppati)
{
    const auto importo = [](const QString &chiave, const QString &titolo) {
        return ColonnaGriglia{chiave, titolo, 0, Formato::Euro};
    };
    const bool conSezione = edizione.conSezioni() && !edizione.e({u"MERIDANT"});
    return {colonnaSegni(),
            {u"soggetto"_s, u"Soggetto"_s, 14},
            {u"status"_s, u"Status"_s, 11},
            {u"debitore"_s, u"Debitore"_s, 24},
            importo(u"ImportoDovuto"_s, u"Importo Dovuto"_s),
            importo(u"ImportoVersato"_s, u"Importo Pagato"_s),
            importo(u"ImportoDaVersare"_s, u"Da pagare"_s),
            {u"anni"_s, anniRaggruppati ? u"Anni"_s : u"Anno"_s, anniRaggruppati ? 10 : 0},
            {u"numero"_s, conSezione ? u"Sez. Nr."_s : u"Nr.Iscrizione"_s},
            {.chiave = u"sollecito"_s,
             .titolo = u"Stato solleciti"_s,
             .larghezza = 24,
             .nascosta = anniRaggruppati,
             .aspetto = [](const Record &moroso,
                           Cella &cella) { cella.testo = statiSollecito().value(moroso.intero(u"sollecito")); }},
            importo(u"Scoperto"_s, u"Totale scaduto"_s),
            importo(u"MoraDovuta"_s, u"Mora Dovuta"_s),
            importo(u"MoraPagata"_s, u"Mora Pagata"_s),
            importo(u"MoraDaPagare"_s, u"Mora Da Pag"_s),
            importo(u"MoraScoperta"_s, u"Mora Scaduta"_s),
            {.chiave = u"DeltaPV"_s,
             .titolo = u"Annotazioni/Warnings"_s,
             .larghezza = 80,
             .aspetto = [](const Record &moroso, Cella &cella) { cella.testo = avvertenza(moroso); }}};
}

} // namespace

ElencoMorosi::ElencoMorosi(Finestra &finestra)
    : m_finestra(finestra),
      m_griglia(conNome(u"grdMorosi"_s, new Griglia(colonne(finestra.sessione().edizione, false))))
{
    const Elemento segni =
        pulsantiSegni(finestra, m_griglia, u"cmdSelezionaParziale"_s,
                      {u"Seleziona tutto"_s, u"Deseleziona tutto"_s, u"Seleziona"_s, u"Deseleziona"_s});
    m_riquadro = conNome(u"ssMorosi"_s, Gruppo{u"Elenco Morosi", Colonna{segni, m_griglia}}.riquadro());
    m_riquadro->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    m_etichetteScelte = finestra.pulsante(u"butEtic"_s, u"Nominativi selezionati"_s, [this] { etichette(false); });
    QPushButton *tutti = finestra.pulsante(u"ButEticTot"_s, u"Tutti i nominativi"_s, [this] { etichette(true); });
    m_etichette = conNome(u"F3DPrenot"_s, Gruppo{u"Etichette", Fila{m_etichetteScelte, tutti}}.riquadro());
    // Built after m_etichette because the panel places that box in its own layout. The clearing
    // callback reaches AbilitaComandi, which reads m_pannello, so it must not fire before this
    // assignment is complete.
    m_pannello = conNome(u"panFisso"_s, new PannelloMorosi(finestra, m_etichette,
                                                           {[this](const QString &classe, const QString &titolo) {
                                                                CaricaMorosi(classe, titolo);
                                                            },
                                                            [this] { SvuotaGriglia(); }}));

    ModelloGriglia *righe = m_griglia->modello();
    finestra.quando(righe, &ModelloGriglia::segniCambiati, [this] { AbilitaComandi(); });
    finestra.quando(m_griglia, &Griglia::scelta, [this] { estrattoConto(); });
    // Flips the tick when the name is clicked, but only with a single row selected: selecting a
    // range must not change the tick of the row clicked last.
    finestra.quando(m_griglia, &QTableView::clicked, [this, righe](const QModelIndex &cella) {
        if (cella.column() == righe->colonna(u"soggetto") && m_griglia->selezionate().size() == 1)
            righe->segna(cella.row(), !righe->segnata(cella.row()));
    });
}

void ElencoMorosi::azzera()
{
    // Resetting a list to an entry it already shows emits no signal, so the grid must still be
    // cleared explicitly afterwards.
    m_pannello->azzeraFiltri();
    SvuotaGriglia();
    m_riquadro->hide();
}

void ElencoMorosi::aggiorna()
{
    // An empty grid is left empty: a list cleared by a filter change must not come back because
    // another window was closed.
    if (m_griglia->righe() > 0)
        rileggi();
}

void ElencoMorosi::SvuotaGriglia()
{
    m_griglia->modello()->svuota();
    m_riquadro->setTitle(m_titolo);
    AbilitaComandi();
}

void ElencoMorosi::CaricaMorosi(const QString &classe, const QString &titolo)
{
    const Sessione &sessione = m_finestra.sessione();
    m_filtri = m_pannello->filtri(classe);
    m_titolo = titolo;
    // Clears the old rows before rileggi looks for ticks to keep; otherwise ticks from the
    // previous list could pass to the new one. It needs m_titolo already set, since it writes the
    // title without a count.
    SvuotaGriglia();
    m_griglia->impostaColonne(colonne(sessione.edizione, m_filtri.anniRaggruppati));
    rileggi();
    // Comes before the check below, so an empty result leaves the box hidden when the message
    // appears.
    m_riquadro->setVisible(m_griglia->righe() > 0);
    const QString chi = classe == u"P"   ? u"Praticanti"_s
                        : classe == u"A" ? u"Società"_s
                                         : sessione.edizione.professionisti;
    esigi(m_griglia->righe() > 0, u"Non ci sono %1 da visualizzare!"_s.arg(chi), {}, Icona::Avviso);
    m_griglia->setFocus();
}

void ElencoMorosi::rileggi()
{
    const Clessidra attesa;
    // Identifies a row by person and year text, since a reread can move rows. Person 12 with 2021
    // and 2022 on separate rows gives two keys, each with its own tick.
    const auto chi = [](const Record &moroso) { return std::pair(moroso.intero(u"cd_matr"), moroso.testo(u"anni")); };
    QSet<std::pair<int, QString>> segnati;
    for (const Record &moroso : righeSegnate(*m_griglia))
        segnati << chi(moroso);
    // Copied before the query replaces the rows, as are the ticked keys above.
    const std::optional<Record> corrente = m_griglia->corrente();

    const Condizione sql = sqlMorosi(m_finestra.sessione(), m_filtri);
    m_griglia->mostra(m_finestra.db(), sql.testo, sql.valori);
    ModelloGriglia *righe = m_griglia->modello();
    m_griglia->mostraColonna(u"DeltaPV", righe->haValori(u"DeltaPV"_s));
    m_riquadro->setTitle(m_titolo + u"(%1)"_s.arg(m_griglia->righe()));
    if (corrente) // else the next letter would go to whoever stands first
        m_griglia->selectionModel()->clear();
    // Skipped when there is nothing to restore. A key missing from the new rows is dropped: if
    // 2021 and 2022 were ticked and 2021 is no longer listed, just 2022 is ticked again.
    for (int riga = 0; (corrente || !segnati.isEmpty()) && riga < m_griglia->righe(); ++riga) {
        const auto suo = chi(righe->record(riga));
        if (segnati.contains(suo))
            righe->segna(riga, true);
        if (corrente && suo == chi(*corrente))
            m_griglia->selectRow(riga);
    }
    AbilitaComandi();
}

void ElencoMorosi::AbilitaComandi()
{
    const Sessione &sessione = m_finestra.sessione();
    const bool segnate = !m_griglia->modello()->segnate().isEmpty();
    m_etichette->setEnabled(m_griglia->righe() > 0 && Catalogo::apribile(sessione, u"frmetic"_s));
    m_etichetteScelte->setEnabled(segnate);
    // These work on one year per row, so grouping disables them. The live checkbox can be read
    // here because changing it empties the list.
    for (QAction *comando : std::as_const(m_perAnno))
        comando->setEnabled(segnate && modifica() && !m_pannello->raggruppa());
    for (QAction *unione : std::as_const(m_unioni))
        unione->setEnabled(segnate && modifica() && !m_pannello->raggruppa()
                           && sessione.utente.puo(Area::Quote, Stampare));
    m_esporta->setEnabled(segnate && modifica());
    // Needs class "C" and a list that doesn't split a person by year. A range 2020 to 2022
    // qualifies when grouped but not ungrouped; a single year qualifies either way.
    m_disciplinare->setEnabled(segnate && modifica() && m_filtri.scelta.classe == u"C"
                               && (!m_pannello->piuAnni() || m_pannello->raggruppa())
                               && Catalogo::apribile(sessione, u"frmDisciplinare"_s));
}

void ElencoMorosi::estrattoConto()
{
    // Needs a current row: value() throws without one.
    const Record moroso = m_griglia->corrente().value();
    // The name column is where clicks set ticks, so activating a row there doesn't open the
    // statement.
    const bool sulSegno = m_griglia->currentIndex().column() == m_griglia->modello()->colonna(u"soggetto");
    if (sulSegno || moroso.nullo(u"cd_matr") || !Catalogo::apribile(m_finestra.sessione(), u"frmQuoteEC"_s))
        return;
    const Passaggio suo{.classe = m_filtri.scelta.classe, .cdMatr = moroso.intero(u"cd_matr")};
    if (Catalogo::apri(m_finestra.sessione(), u"frmQuoteEC"_s, suo, &m_finestra).confermato)
        rileggi();
}

void ElencoMorosi::etichette(bool tutti)
{
    const QVariantList chiavi = m_griglia->modello()->valori(u"cd_matr"_s);
    RichiestaEtichette richiesta{.associati = RichiestaEtichette::SoloStudi};
    // Entry n of chiavi belongs to grid row n, which is why the same index can be used to ask for
    // its tick. Rows without a person are skipped even when all are wanted.
    for (int riga = 0; riga < chiavi.size(); ++riga) {
        if (!chiavi[riga].isNull() && (tutti || m_griglia->modello()->segnata(riga)))
            richiesta.chiavi << chiavi[riga].toInt();
    }
    Catalogo::apri(m_finestra.sessione(), u"frmetic"_s, {.classe = m_filtri.scelta.classe, .dati = richiesta},
                   &m_finestra);
}

} // namespace Quote
