/*
 * Supplies what the windows listing trainees share: the columns, the buttons towards other windows
 * and the label commands. Prints do not receive the rows directly: the list is first written as
 * the selection, then the window is opened.
 */
#include "registers/trainees/search/list_base.h"

#include "registers/lists/requests.h"
#include "registers/lists/selection.h"

using namespace Praticanti;

std::vector<ColonnaGriglia> Praticanti::colonneElenco(const QString &numero, const QMap<QString, QString> &stati)
{
    // With texts for the states the column is narrow and shows the text; without them it is 40
    // wide and shows the stored value.
    ColonnaGriglia stato{u"stato"_s, u"Stato attuale"_s, stati.isEmpty() ? 40 : 18};
    // The map is captured by copy because the grid calls this long after the function has
    // returned.
    if (!stati.isEmpty())
        stato.aspetto = [stati](const Record &riga, Cella &cella) { cella.testo = stati.value(riga.testo(u"stato")); };
    // The column is keyed on cd_matr but displays matricola, so code that reads cd_matr still gets
    // the key.
    return {{.chiave = u"cd_matr"_s,
             .titolo = numero,
             .larghezza = 11,
             .formato = Formato::Numero,
             .aspetto = [](const Record &riga, Cella &cella) { cella.testo = riga.testo(u"matricola"); }},
            {u"nominativo"_s, u"Cognome e nome"_s, 44},
            stato,
            {u"dt_iscrizione"_s, u"Iscrizione"_s, 12, Formato::Data}};
}

FinestraPraticanti::FinestraPraticanti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraElenco(sessione, apertura, padre, u"P"_s)
{
}

void FinestraPraticanti::MettiInTmpPrat() const
{
    // Takes the keys of the whole list, not just of the highlighted rows.
    Selezione::scriviPraticanti(sessione(), m_elenco->modello()->valori(u"cd_matr"_s));
}

// The selection is rewritten at each click, just before opening, so it matches the list as it
// stands then.
QPushButton *FinestraPraticanti::versoFinestra(const QString &nome, const QString &testo, const QString &finestra)
{
    return pulsante(nome, testo, finestra, [this, finestra] {
        MettiInTmpPrat();
        Catalogo::apri(sessione(), finestra, passaggio(ElencoScelto{m_sorteggio}), this);
    });
}

QPushButton *FinestraPraticanti::stampaPersonalizzata()
{
    return versoFinestra(u"ButStampa"_s, u"Stampa &personalizzata"_s, u"pratsta"_s);
}

QWidget *FinestraPraticanti::etichette()
{
    // Both buttons fetch their rows when pressed, so a list loaded later is respected.
    auto *tutti = pulsanteEtichette(u"ButEticTot"_s, u"&Tutti i nominativi"_s, [this] { return tutteLeRighe(); });
    auto *scelti =
        pulsanteEtichette(u"butEtic"_s, u"Nominativi se&lezionati"_s, [this] { return m_elenco->selezionate(); });
    // Follows each change of selection: the button needs a selected row and a label window that
    // can be opened.
    quando(m_elenco->selectionModel(), &QItemSelectionModel::selectionChanged, [this, scelti] {
        scelti->setEnabled(m_elenco->selectionModel()->hasSelection() && Catalogo::apribile(sessione(), u"frmetic"_s));
    });
    return conNome(u"etichette"_s, Elemento(Fila{etichetta(u"Prenotazione etichette"_s), tutti, scelti}).widget());
}
