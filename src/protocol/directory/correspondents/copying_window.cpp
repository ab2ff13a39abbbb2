/*
 * Lists the rows of one register that the address book lacks and copies those the user marks. The
 * register is found by the opening letter while the members are built, its query fills the grid,
 * and the mask's confirm button leads to copia, which passes the marked keys to Archivio in one
 * go. The mask is set to close the window after saving.
 */
#include "core/editor.h"
#include "protocol/directory/correspondents/copying.h"
#include "ui/enter_key.h"
#include "ui/grid.h"

// Copies the chosen rows of another register into the correspondents. The class is that register's letter.
class frmProtAggGruppiStAss : public Finestra
{
public:
    frmProtAggGruppiStAss(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Maschera::Regole regole();
    void copia();

    const Corrispondenti::Archivio &m_archivio = Corrispondenti::Archivio::ParametriArchivio(apertura().classe);
    Griglia *m_righe = conNome(u"lstArchivio"_s, new Griglia({{u"nome"_s, u"Denominazione"_s, 60}}));
    Maschera m_maschera;
};

static const Catalogo::Voce<frmProtAggGruppiStAss> voce(u"frmProtAggGruppiStAss", Area::Protocollo);

frmProtAggGruppiStAss::frmProtAggGruppiStAss(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_maschera(this, regole())
{
    setWindowTitle(u"Aggiunta "_s + m_archivio.titolo);
    m_righe->setSelectionMode(QAbstractItemView::MultiSelection);
    disponi(this, Colonna{etichetta(u"&Selezionare le righe da aggiungere ai corrispondenti"_s, m_righe), m_righe,
                          m_maschera.pulsanti()});
    const Condizione sql = m_archivio.daCopiare();
    m_righe->mostra(db(), sql.testo, sql.valori);
    // A row left marked by the filling would be copied along without the user having chosen it.
    m_righe->clearSelection();
    // The button is looked up by name, so disponi must already have laid out the mask's buttons.
    TastoInvio::escludi(findChild<QPushButton *>(u"cmdOK"_s));
    m_maschera.avvia();
}

Maschera::Regole frmProtAggGruppiStAss::regole()
{
    return {.area = Area::Protocollo,
            .subito = Modo::Inserimento,
            .poi = Maschera::Poi::Chiude,
            .comandi = {.conferma = {u"cmdOK"_s, u"&Conferma"_s}},
            .salva = [this] { copia(); }};
}

void frmProtAggGruppiStAss::copia()
{
    QVariantList chiavi;
    for (const int riga : m_righe->selezionate())
        chiavi << m_righe->modello()->record(riga).valore(u"chiave");
    m_archivio.copia(db(), chiavi);
}
