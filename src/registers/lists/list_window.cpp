/*
 * Common base for windows that list people: it hands rows on to the label window frmetic or
 * narrows the list through frmSelezioneAvanzata. Both ways read whole columns of the grid's model
 * and address them by row number. The derived window gives its class, which passaggio puts into
 * what it hands over.
 */
#include "registers/lists/list_window.h"

#include "registers/lists/choosers.h"
#include "registers/lists/requests.h"

FinestraElenco::FinestraElenco(const Sessione &sessione, const Passaggio &apertura, QWidget *padre,
                               const QString &classe)
    : Finestra(sessione, apertura, padre), m_elenco(new Griglia), m_classe(classe)
{
    m_elenco->setSelectionMode(QAbstractItemView::ExtendedSelection);
}

Passaggio FinestraElenco::passaggio(const DatiPassati &dati) const
{
    return {.classe = m_classe, .elencoSpeciale = apertura().elencoSpeciale, .dati = dati};
}

QList<int> FinestraElenco::tutteLeRighe() const
{
    // Three rows give 0, 1, 2; an empty list gives an empty result.
    QList<int> righe(m_elenco->righe());
    std::iota(righe.begin(), righe.end(), 0);
    return righe;
}

void FinestraElenco::prenota(const QList<int> &righe)
{
    const QVariantList chiavi = m_elenco->modello()->valori(u"cd_matr"_s);
    RichiestaEtichette richiesta;
    std::set<int> prenotate; // who is listed with several numbers gets one label
    for (const int riga : righe) {
        // insert tells whether the key is new, so the first occurrence keeps its place: 7, 4, 7
        // becomes 7, 4.
        if (const int chiave = chiavi[riga].toInt(); prenotate.insert(chiave).second)
            richiesta.chiavi << chiave;
    }
    Catalogo::apri(sessione(), u"frmetic"_s, passaggio(richiesta), this);
}

QPushButton *FinestraElenco::pulsanteEtichette(const QString &nome, const QString &testo,
                                               const std::function<QList<int>()> &righe)
{
    // The rows are asked for at the click, not when the button is made.
    return pulsante(nome, testo, u"frmetic"_s, [this, righe] { prenota(righe()); });
}

void FinestraElenco::restringi(const QString &nome, const QString &numero)
{
    const QVariantList nomi = m_elenco->modello()->valori(nome);
    const QVariantList numeri = m_elenco->modello()->valori(numero);
    PersoneDaScegliere persone;
    for (qsizetype riga = 0; riga < nomi.size(); ++riga)
        persone.nominativi << nomi[riga].toString() + u" - "_s + numeri[riga].toString();
    const Passaggio scelte = Catalogo::apri(sessione(), u"frmSelezioneAvanzata"_s, {.dati = persone}, this);
    if (!scelte.confermato)
        return;
    // The names went over in row order, so the positions that come back are row numbers. They are
    // those who stay, while nascondi wants the others: if 0 and 3 of five rows stay, 1, 2 and 4
    // are hidden.
    QList<int> esclusi = tutteLeRighe();
    for (const int resta : scelte.dati.come<PersoneRimaste>().posizioni)
        esclusi.removeOne(resta);
    m_elenco->modello()->nascondi(esclusi);
    // A choice by ticks brings an empty heading, which leaves that of an earlier draw in place.
    if (const QString &sorteggio = scelte.dati.come<PersoneRimaste>().sorteggio; !sorteggio.isEmpty())
        m_sorteggio = sorteggio;
}
