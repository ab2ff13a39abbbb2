/*
 * Edits the code tables through a single list editor that is built anew whenever another table is
 * chosen. regole() translates a TabellaCodici and its schema columns into the rules of the editor,
 * and cambiaTabella() swaps the page. The lambdas in those rules reach the editor through m_righe,
 * so they may run only after it has been set.
 */
#include "core/list_editor.h"
#include "registers/reference/code_tables.h"

// The code tables without a window of their own, one at a time. Opened with the name of a table, it shows that one
// alone.
class frmTabelle : public Finestra
{
public:
    frmTabelle(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regole(const TabellaCodici &tabella);
    void cambiaTabella();

    CampoLista *m_tabelle = conNome(u"cmbTabelle"_s, new CampoLista);
    QWidget *m_pagina = new QWidget; // all that belongs to the chosen table
    std::optional<MascheraElenco> m_righe;
};

static const Catalogo::Voce<frmTabelle> voce(u"frmTabelle", Area::Amministratori);

frmTabelle::frmTabelle(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Tabelle"_s);
    for (const TabellaCodici &tabella : TabellaCodici::tutte())
        m_tabelle->aggiungi(tabella.titolo, tabella.nome);
    // An unknown or missing name gives -1 from findData(), which max() turns into 0, the first
    // table. The signal is connected further down, so this choice builds no page yet; the direct
    // call of cambiaTabella() does, once the layout exists.
    m_tabelle->setCurrentIndex(std::max(0, m_tabelle->findData(apertura.dati.comeOVuoto<SolaTabella>().nome)));
    disponi(this, Colonna{Modulo{{u"&Tabella", m_tabelle}}, m_pagina});
    quando(m_tabelle, &QComboBox::currentIndexChanged, [this] { cambiaTabella(); });
    cambiaTabella();
    resize(820, 620);
}

MascheraElenco::Regole frmTabelle::regole(const TabellaCodici &tabella)
{
    // The list of tables is locked while a row is being written, since a switch would destroy the
    // editor together with the unsaved input. It also stays locked when the window was opened for
    // one table.
    MascheraElenco::Regole regole{
        .area = Area::Amministratori,
        .tabella = tabella.righe(sessione().schema),
        .comandi = {.inserisci = {u"cmdInserisci"_s, u"&Inserisci"_s}},
        .adatta = [this] { m_tabelle->setEnabled(!m_righe->scrive() && apertura().dati.vuoti()); },
        .controlla =
            [this, &tabella] {
                if (!m_righe->inserisce())
                    tabella.esigiRinominabile(*m_righe->corrente(), m_righe->campi().cambiati());
            },
        .elimina = [this, &tabella](const Record &riga) { tabella.elimina(db(), m_righe->tabella(), riga); },
    };
    for (const auto &[colonna, titolo] : tabella.didascalie()) {
        const ColonnaSchema &descritta = *sessione().schema.colonna(tabella.nome, colonna);
        VoceTabella &voce =
            regole.voci.emplace_back(VoceTabella{.colonna = colonna, .etichetta = titolo, .chiave = descritta.chiave});
        // Key columns must be filled in, except the number that is drawn when left empty.
        if (descritta.chiave && descritta.nome != regole.tabella.numero)
            voce.obbligatoria = QString();
    }
    // Where every column belongs to the key there is nothing else to change, so the command to
    // modify goes.
    if (std::ranges::all_of(regole.voci, &VoceTabella::chiave))
        regole.comandi.modifica = {};
    return regole;
}

void frmTabelle::cambiaTabella()
{
    m_righe.emplace(this, regole(TabellaCodici::tutte()[size_t(m_tabelle->currentIndex())]));
    QWidget *pagina = m_righe->tutto().widget();
    // replaceWidget() hands back the old layout item but leaves the old widget alive, so both are
    // deleted.
    delete layout()->replaceWidget(m_pagina, pagina);
    delete std::exchange(m_pagina, pagina);
    m_righe->avvia();
}
