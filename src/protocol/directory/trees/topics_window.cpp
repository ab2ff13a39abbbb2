/*
 * Maintains the topics of prot_contenuti on two pages, a list with its form and a tree in which
 * they can be added, renamed, closed and moved under one another. Both pages work on the same
 * table, and each is reloaded when the user turns to it. The settings and the user's rights decide
 * whether the tree page shows and whether anything can be changed. The list reports its state
 * through ImpostaModalita(), which locks the tree page while the form is being written.
 */
#include "core/list_editor.h"
#include "core/setting_names.h"
#include "protocol/directory/excel_export.h"
#include "protocol/directory/trees/tree_editor.h"
#include "protocol/service/rights.h"
#include "protocol/service/topics.h"

// The topics that entries are classified by: as a list and, where they have levels, as a tree.
class frmProtContenuti : public Finestra
{
public:
    frmProtContenuti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regoleElenco();
    AlberoModificabile::Regole regoleAlbero();
    QMenuBar *creaMenu();
    void ImpostaModalita();
    void cambiaPagina();
    void esporta();

    // Only administrators and power users classify.
    const bool m_limitato = Protocollo::operatoreSemplice(sessione().utente) && !sessione().utente.powerUser;
    // Its rules lead to ImpostaModalita(), which uses m_id and m_pagine. These are set up later,
    // so the rules must not be called before the constructor has built the pages; avvia() comes
    // last for that reason.
    MascheraElenco m_elenco;
    // regoleAlbero() reads m_limitato at this point, so that field has to stay declared above this
    // one.
    AlberoModificabile *m_albero = conNome(u"tvwContenuti"_s, new AlberoModificabile(this, regoleAlbero()));
    CampoSpunta *m_chiusi = conNome(u"chkChiusi"_s, new CampoSpunta(u"&Visualizza argomenti chiusi"_s));
    QLabel *m_id = conNome(u"lblId"_s, etichetta({}));
    QTabWidget *m_pagine = nullptr;
    bool m_avvisato = false; // in this edit
};

static const Catalogo::Voce<frmProtContenuti> voce(u"frmProtContenuti", Area::Protocollo);

frmProtContenuti::frmProtContenuti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_elenco(this, regoleElenco())
{
    setWindowTitle(u"Elenco Argomenti"_s);
    // The order counts: setTabVisible(), ImpostaModalita() and cambiaPagina() know the tree as
    // page 1.
    const Schede pagine{
        {u"Elenco Argomenti", Colonna{m_elenco.elenco(), m_elenco.modulo(), m_id, Fila{m_elenco.comandi(), Spazio{}}}},
        {u"Classificazione Multilivello",
         Colonna{Fila{m_albero->pulsanteNuovo(u"&Nuovo Argomento"_s), m_chiusi, m_albero->ricerca()}, m_albero}}};
    m_pagine = conNome(u"tabContenuti"_s, pagine.linguette());
    disponi(this, Colonna{pagine, m_elenco.pulsanti()});
    layout()->setMenuBar(creaMenu());

    const clsVekGenerali &impostazioni = sessione.impostazioni;
    const bool informatico = impostazioni(Impostazioni::ProtocolloInformatico) != 0;
    QWidget *workflow = m_elenco.campi().campo(u"id_workflow"_s)->widget();
    workflow->setToolTip(u"Inserire il flusso di lavoro collegato all'argomento"_s);
    mostraRiga(workflow, informatico && impostazioni(Impostazioni::ProtocolloWorkflow) != 0);
    // Any level other than 0 is enough for the tree to show here, while frmProtSelContenuti uses
    // its own tree only from 2 upwards.
    m_pagine->setTabVisible(1, informatico && impostazioni(Impostazioni::ProtocolloArgomentiMultilivello) != 0
                                   && !m_limitato);
    if (m_limitato)
        m_elenco.vieta();
    quando(m_pagine, &QTabWidget::currentChanged, [this] { cambiaPagina(); });
    quando(m_chiusi, &QCheckBox::toggled, [this] { m_albero->ricarica(); });
    m_elenco.avvia();
}

MascheraElenco::Regole frmProtContenuti::regoleElenco()
{
    // The workflow list gets an extra row with a NULL id, so that a topic can be left without a
    // workflow.
    return {
        .area = Area::Protocollo,
        .tabella = {.nome = u"prot_contenuti"_s,
                    .ordine = u"descr"_s,
                    .numero = u"id"_s,
                    .unici = {u"descr"_s},
                    .duplicato = u"Il contenuto è già presente in archivio!"_s,
                    .inUso = u"L'argomento è utilizzato nei protocolli oppure contiene altri argomenti!"_s},
        .voci = {{u"descr"_s, u"Argomento"_s, u"so_mskContenuto"_s, u"Inserire il contenuto."_s},
                 {.colonna = u"id_workflow"_s,
                  .etichetta = u"Workflow"_s,
                  .nome = u"sf_cmbWorkflow"_s,
                  .lista =
                      u"SELECT ds_workflow, id_workflow FROM prot_workflow UNION ALL SELECT '', NULL ORDER BY 1"_s},
                 {u"fl_chiuso"_s, u"Chiuso"_s, u"sf_chkChiuso"_s}},
        .senzaVirgolette = true,
        .griglia = u"grdContenuti"_s,
        .colonne = {{u"descr"_s, u"Argomento"_s, 64}},
        .domandaElimina = u"Cancellare il contenuto selezionato?"_s,
        .adatta = [this] { ImpostaModalita(); },
    };
}

AlberoModificabile::Regole frmProtContenuti::regoleAlbero()
{
    // The fill reads m_chiusi when it runs, since the box does not exist yet at this point.
    // Without modificabile, permesso() is false, which disables the button for new topics, the
    // menu commands and dragging.
    return {.tabella = Protocollo::TabellaAlbero::argomenti(),
            .nuovaRadice = u"Nuovo argomento"_s,
            .nuovoFiglio = u"<nuovo argomento>"_s,
            .delRamo = u"dell'argomento e dei sottoargomenti"_s,
            .riempi = [this] { Protocollo::RiempiTree(db(), m_albero, m_chiusi->isChecked(), false); },
            .trascinabile = true,
            .modificabile = !m_limitato};
}

QMenuBar *frmProtContenuti::creaMenu()
{
    using Voce = const QTreeWidgetItem &;
    m_albero->comando(u"mnuInserisci"_s, u"Inserisci"_s, [this] { m_albero->inserisci(m_albero->currentItem()); });
    // A topic used by entries cannot be renamed from the tree, whereas the list page merely warns.
    // The condition queries the database whenever AbilitaMenuNodo() reaches it, at a change of row
    // and before the menu opens.
    m_albero->comando(
        u"mnuModifica"_s, u"Modifica"_s, [this] { m_albero->rinomina(); },
        [this](Voce) { return !Protocollo::argomentoUsato(db(), m_albero->corrente()); });
    m_albero->comando(
        u"mnuElimina"_s, u"Elimina"_s, [this] { m_albero->elimina(); },
        [](Voce nodo) { return nodo.childCount() == 0; });
    m_albero->comandiChiusura(u"Chiudi"_s, u"Apri"_s);
    // A parent of 0 stands for the root, and sposta() then asks no question. Rows already at the
    // top have no parent, so the command is disabled for them.
    m_albero->comando(
        u"mnuRadice"_s, u"Sposta in radice"_s, [this] { m_albero->sposta(m_albero->corrente(), 0); },
        [](Voce nodo) { return nodo.parent() != nullptr; });
    m_albero->menu()->setTitle(u"N&odo"_s);
    // The window opens on the list, where there is no node to act on; cambiaPagina() shows the
    // menu together with the tree.
    m_albero->menu()->menuAction()->setVisible(false);

    auto *barra = new QMenuBar(this);
    barra->addMenu(u"&Strumenti"_s)->addAction(azione(u"mnuEsporta"_s, u"&Esporta in formato Excel"_s, [this] {
        esporta();
    }));
    barra->addMenu(m_albero->menu());
    return barra;
}

void frmProtContenuti::ImpostaModalita()
{
    // A topic being inserted has no code yet, so it counts as 0, like having no row at all.
    const int id = m_elenco.corrente() && !m_elenco.inserisce() ? m_elenco.corrente()->intero(u"id") : 0;
    m_id->setText(id == 0 ? QString() : u"Codice %1"_s.arg(id));
    // Turning the page reloads the list when the user comes back, which must not happen under a
    // form that is being written.
    m_pagine->setTabEnabled(1, !m_elenco.scrive());
    const bool modifica = m_elenco.modo() == Modo::Modifica;
    // The exchange stores the new state and gives the old one. On entering an edit the old one is
    // false, so use is checked and the warning shown; later calls in the same edit find true and
    // stay silent. Leaving the edit stores false, so the next one warns again.
    if (!std::exchange(m_avvisato, modifica) && modifica && Protocollo::argomentoUsato(db(), id))
        dialogo().mostra(u"Attenzione, l'argomento è utilizzato nei protocolli!"_s, Icona::Avviso);
}

// Each page shows what was done on the other.
void frmProtContenuti::cambiaPagina()
{
    const bool albero = m_pagine->currentIndex() == 1;
    m_albero->menu()->menuAction()->setVisible(albero);
    albero ? m_albero->ricarica() : m_elenco.ricarica();
}

void frmProtContenuti::esporta()
{
    TabellaFoglio foglio{u"Argomenti"_s, {{u"Descrizione"_s}, {u"Chiuso"_s}}};
    // Takes the closed topics too, whatever the box on the tree page says. The columns must keep
    // the order of the headings above, and an open topic leaves its second cell blank.
    for (const Record &riga :
         db().tutte(u"SELECT descr, IIF(fl_chiuso, 'Sì', NULL) FROM prot_contenuti ORDER BY descr"_s))
        foglio.righe << riga.valori();
    Excel::esporta(dialogo(), u"ArgomentiProtocollo"_s, foglio);
}
