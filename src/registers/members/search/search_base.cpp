/*
 * Lays out the criteria and command buttons of a search window and passes its result on to other
 * windows. A button that needs the listed members calls scriviSelezione first, which stores them
 * for the session and stops the opening when the list has no rows. The further criteria and the
 * colour of their button change together in impostaAltriCriteri. That needs the button, so criteri
 * has to run before it.
 */
#include "registers/members/search/search_base.h"

#include "registers/lists/requests.h"
#include "registers/lists/selection.h"

FinestraRicerca::FinestraRicerca(const Sessione &sessione, const Passaggio &apertura, QWidget *padre,
                                 PannelloCriteri::Parole parole)
    : FinestraElenco(sessione, apertura, padre, u"C"_s), m_criteri(new PannelloCriteri(sessione, parole))
{
}

Elemento FinestraRicerca::criteri(const Azione &ricerca, const std::function<void(bool)> &imposta)
{
    auto *cerca = pulsante(u"cmdRicerca"_s, u"&Ricerca"_s, ricerca);
    cerca->setToolTip(u"Esegue la ricerca"_s);
    cerca->setDefault(true);
    auto *vuota = pulsante(u"cmdImposta"_s, u"&Imposta"_s, [imposta] { imposta(false); });
    vuota->setToolTip(u"Svuota la finestra di ricerca o interrompe la ricerca in corso"_s);
    // The reset comes first and is told true, so the derived window can tell it from the plain
    // reset before the second window asks for more.
    m_altri = pulsante(u"cmdAltriCriteri"_s, u"&Altri Criteri"_s, [this, imposta] {
        imposta(true);
        chiediAltriCriteri();
    });
    m_altri->setToolTip(u"Apre la finestra con ulteriori criteri di ricerca"_s);
    return Fila{m_criteri, Colonna{Fila{cerca, vuota, m_altri}, Spazio{}}};
}

BarraScelte *FinestraRicerca::barraVerso()
{
    return new BarraScelte({{u"optVerso0"_s, u"▲"_s, false, u"Ordine crescente"_s},
                            {u"optVerso1"_s, u"▼"_s, true, u"Ordine decrescente"_s}});
}

// What the other window gives narrows every search until the next reset.
void FinestraRicerca::chiediAltriCriteri()
{
    const Passaggio scelti =
        Catalogo::apri(sessione(), u"selrag2"_s, {.elencoSpeciale = apertura().elencoSpeciale}, this);
    // A cancelled window changes nothing. Otherwise the new choice is added to the earlier one, so
    // " AND x = 1" followed by " AND y = 2" requires both.
    if (scelti.confermato)
        impostaAltriCriteri(m_altriCriteri + scelti.dati.come<Condizione>());
}

void FinestraRicerca::impostaAltriCriteri(const Condizione &criteri)
{
    m_altriCriteri = criteri;
    evidenzia(m_altri, !criteri.vuota());
}

bool FinestraRicerca::scriviSelezione()
{
    // Written before the rows are counted, so this also runs for an empty list. What is stored
    // comes from membri, which a derived class can override.
    Selezione::scrivi(sessione(), membri());
    return m_elenco->righe() > 0;
}

void FinestraRicerca::nessunTrovato()
{
    dialogo().mostra(u"Nessun elemento trovato corrispondente alla selezione"_s, Icona::Nessuna);
    m_criteri->svuotaDigitati();
    m_criteri->fuoco();
}

QPushButton *FinestraRicerca::versoFinestra(const QString &nome, const QString &testo, const QString &suggerimento,
                                            const QString &finestra)
{
    auto *nuovo = pulsante(nome, testo, [this, finestra] {
        // descrizione is read at the click, so the heading matches the search shown then and not
        // the one at the time the button was made.
        if (scriviSelezione())
            Catalogo::apri(sessione(), finestra, passaggio(ElencoScelto{descrizione()}), this);
    });
    nuovo->setToolTip(suggerimento);
    nuovo->setEnabled(Catalogo::apribile(sessione(), finestra));
    return nuovo;
}

QPushButton *FinestraRicerca::scarico(const QString &testo, const QString &suggerimento)
{
    QPushButton *nuovo = versoFinestra(u"cmdUnloadData"_s, testo, suggerimento, u"frmUnloadData"_s);
    if (sessione().edizione.e({u"VESPARIN"}))
        nuovo->hide();
    return nuovo;
}

QPushButton *FinestraRicerca::menuEsportazioni(const std::vector<Esportazione> &esportazioni)
{
    auto *bottone = pulsante(u"mnuStrumenti"_s, u"Stru&menti"_s, [] {});
    auto *menu = new QMenu(bottone);
    for (const Esportazione &esportazione : esportazioni) {
        QAction *voce = conNome(esportazione.nome, menu->addAction(esportazione.testo));
        // Has to precede sullElenco, which leaves a disabled entry alone. In the other order, the
        // next reset of the model could enable an entry whose window can't be opened.
        voce->setEnabled(Catalogo::apribile(sessione(), u"frmParametri"_s + esportazione.operazione));
        if (esportazione.sullElenco)
            sullElenco(voce);
        quando(voce, &QAction::triggered, [this, esportazione] {
            // An export of the whole register skips scriviSelezione, so it opens even with an
            // empty list and leaves the stored selection as it was.
            if (!esportazione.sullElenco || scriviSelezione())
                Catalogo::apri(sessione(), u"frmParametri"_s + esportazione.operazione, passaggio({}), this);
        });
    }
    bottone->setMenu(menu);
    return bottone;
}

void evidenzia(QAbstractButton *pulsante, bool si)
{
    pulsante->setStyleSheet(si ? u"color: #0000FF"_s : QString());
}
