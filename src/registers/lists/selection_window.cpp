/*
 * Shows names with ticks and hands back the row numbers of those who stay. Everybody starts
 * ticked, so the user takes people out; a draw sets the ticks itself and confirms at once. Both
 * ways end in applica, which fills m_esito and closes the window.
 */
#include "core/setting_names.h"
#include "core/window.h"
#include "registers/lists/choosers.h"
#include "registers/lists/selection.h"
#include "ui/grid.h"

// Narrows a list of persons by ticks or by a draw.
class frmSelezioneAvanzata : public Finestra
{
public:
    frmSelezioneAvanzata(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // The heading is empty for a choice by ticks; a draw passes its description.
    void applica(const QString &sorteggio = {});
    void sorteggia();

    Griglia *m_elenco;
};

// FinestraElenco::restringi opens the window under this name.
static const Catalogo::Voce<frmSelezioneAvanzata> voce(u"frmSelezioneAvanzata", Area::Libera);

frmSelezioneAvanzata::frmSelezioneAvanzata(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_elenco(conNome(u"lstElenco"_s, new Griglia({{u"persona"_s, u"Nominativo"_s, 60}})))
{
    setWindowTitle(u"Selezione avanzata"_s);
    m_elenco->setSelectionMode(QAbstractItemView::ExtendedSelection);
    m_elenco->horizontalHeader()->hide();
    // ORDER BY key keeps the names in the order given. The opener relies on it, because it gets
    // positions back, not names.
    m_elenco->mostra(db(), u"SELECT value AS persona FROM json_each(?) ORDER BY key"_s,
                     comeElenco(QVariant(apertura.dati.come<PersoneDaScegliere>().nominativi).toList()));
    ModelloGriglia *modello = m_elenco->modello();
    modello->impostaSegnabile(true);
    modello->segnaTutte(true);

    auto *tutti = pulsante(u"cmdPulsanti0"_s, u"Seleziona &tutto"_s, [modello] { modello->segnaTutte(true); });
    auto *nessuno = pulsante(u"cmdPulsanti1"_s, u"&Deseleziona tutto"_s, [modello] { modello->segnaTutte(false); });
    auto *annulla = uscita(u"cmdPulsanti2"_s, u"&Annulla"_s);
    auto *sorteggio = pulsante(u"cmdPulsanti4"_s, u"&Sorteggio"_s, [this] { sorteggia(); });
    if (!sessione.impostazioni(Impostazioni::SelezioneSorteggio))
        sorteggio->hide();
    // Conferma is not among them: with an empty list it still works, and applica then hands back
    // no positions.
    for (QPushButton *pulsante : {tutti, nessuno, annulla, sorteggio})
        pulsante->setEnabled(m_elenco->righe() > 0);
    auto *conferma = pulsante(u"cmdPulsanti3"_s, u"&Conferma"_s, [this] { applica(); });
    disponi(this, Colonna{m_elenco, Pulsanti{{tutti, nessuno, sorteggio}, {conferma, annulla}}});
}

void frmSelezioneAvanzata::applica(const QString &sorteggio)
{
    ModelloGriglia *modello = m_elenco->modello();
    // Confirming five rows with no tick returns position 0. An empty list has no such row and is
    // let through. The ticks are read again below, after this one was added.
    if (modello->segnate().isEmpty() && m_elenco->righe() > 0)
        modello->segna(0, true); // somebody always stays
    m_esito.dati = PersoneRimaste{modello->segnate(), sorteggio};
    m_esito.confermato = true;
    close();
}

void frmSelezioneAvanzata::sorteggia()
{
    ModelloGriglia *modello = m_elenco->modello();
    // A draw has to leave somebody out, so it needs at least two.
    if (m_elenco->righe() < 2)
        return;
    const auto sorteggiati = Selezione::sorteggia(sessione(), m_elenco->righe());
    if (!sorteggiati)
        return;
    // Everybody in the list takes part, whatever was ticked by hand. Giving up the draw returns
    // before this and leaves the ticks alone.
    modello->segnaTutte(false);
    for (int riga = 0; riga < m_elenco->righe(); ++riga) {
        if ((*sorteggiati)[size_t(riga)])
            modello->segna(riga, true);
    }
    applica(
        Selezione::descrizioneSorteggio(testoDi(dialogo().adesso(), Formato::DataOra), int(modello->segnate().size())));
}
