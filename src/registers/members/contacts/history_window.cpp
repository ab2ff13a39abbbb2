/*
 * Lists the dated contact changes of one member in two forms: addresses, which can be deleted
 * here, or mail, which is shown without delete buttons. The operation "Email" in the opening data
 * sets m_posta, and that flag decides the columns, the title, the query and the buttons. Both
 * forms load through carica, which elimina calls again so that the grid shows what is left.
 */
#include "core/editor.h"
#include "core/setting_names.h"
#include "registers/common/people/address_history.h"
#include "ui/grid.h"

// The dated changes of a member's addresses, or, opened for "Email", of his e-mail and certified addresses. The opener
// hands over his key and his name.
class address : public Finestra
{
public:
    address(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    void caricaPosta();
    void elimina(bool tutti);

    // Has to stay above m_elenco: members are initialised in the order of declaration, and the
    // grid's columns are chosen from this flag.
    const bool m_posta;
    Griglia *m_elenco;
    Maschera m_maschera;
};

static const Catalogo::Voce<address> voce(u"address", Area::Albo);

namespace {

std::vector<ColonnaGriglia> colonne(bool posta)
{
    // These names have to match the columns of the query that fills the grid: posta or postaSincro
    // for this set, indirizzi for the one below.
    if (posta) {
        return {{u"dt_cambio"_s, u"Data Mod."_s, 11, Formato::Data},
                {u"email"_s, u"Email"_s, 32},
                {u"pec"_s, u"PEC"_s, 32},
                {u"reginde"_s, u"PEC RegIndE"_s, 32},
                {u"ds_note"_s, u"Note"_s, 24}};
    }
    return {{u"progressivo"_s, u"Progr."_s, 0, Formato::Numero},
            {u"dt_cambio"_s, u"Data "_s, 11, Formato::Data},
            {u"variazione"_s, u"Variazione   "_s},
            {u"ds_ind"_s, u"Indirizzo "_s, 24},
            {u"ds_comune"_s, u"Comune "_s, 20},
            {u"ds_cap"_s, u"C.A.P. "_s},
            {u"cd_prov"_s, u"Prov. "_s},
            {u"nr_tel"_s, u"Telefono        "_s},
            {u"nr_fax"_s, u"Fax            "_s},
            {u"ds_note"_s, u"Note                        "_s}};
}

} // namespace

address::address(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_posta(apertura.operazione == u"Email"),
      m_elenco(conNome(u"dbgElenco"_s, new Griglia(colonne(m_posta)))),
      m_maschera(this, {.area = Area::Albo, .comandi = {.uscita = {u"cmduscita"_s, u"&Uscita"_s}}, .carica = [this] {
                            // Loading goes through tenta because caricaPosta can throw, for
                            // example when the separate database is not there.
                            tenta([this] { carica(); });
                        }})
{
    setWindowTitle(
        (m_posta ? u"Variazioni email/PEC di "_s : u"Variazioni di indirizzo dello studio e della residenza di "_s)
        + sessione.edizione.titoloBreve + u' ' + apertura.nominativo);
    // One unbroken block of rows can be selected, so scattered entries have to be deleted in
    // several goes.
    m_elenco->setSelectionMode(QAbstractItemView::ContiguousSelection);
    QPushButton *scelte = pulsante(u"cmdElimina0"_s, u"&Elimina Sel."_s, [this] { elimina(false); });
    QPushButton *tutti = pulsante(u"cmdElimina1"_s, u"Elimina &Tutti"_s, [this] { elimina(true); });
    disponi(this, Colonna{m_elenco, m_maschera.pulsanti({scelte, tutti})});
    // Hidden for mail, since the deletions behind both buttons work on the history of addresses.
    for (QPushButton *pulsante : {scelte, tutti})
        m_maschera.comeModifica(pulsante)->setVisible(!m_posta);
    m_maschera.avvia();
}

void address::carica()
{
    if (m_posta)
        caricaPosta();
    else
        m_elenco->mostra(db(), StoricoRecapiti::indirizzi, apertura().cdMatr);
}

// One customer keeps the history of e-mail addresses in a database of its own.
void address::caricaPosta()
{
    // Both conditions are needed: a path in the settings and that customer's code. Otherwise the
    // history comes from the main database.
    const QString altrove = sessione().impostazioni(Impostazioni::SincroDB);
    if (altrove.isEmpty() || sessione().collegio.codiceCliente != u"QZA-01")
        return m_elenco->mostra(db(), StoricoRecapiti::posta, apertura().cdMatr);
    // Checked before attaching, so that the user gets a message with the path that was not found.
    if (!QFileInfo::exists(altrove))
        throw Errore(u"Impossibile aprire l'origine dati!\n"_s + altrove);
    db().allega(u"sincro"_s, altrove);
    // Detaches on every way out, also when the query throws; otherwise the name would still be
    // taken at the next load. The guard comes after the attach, so a failed attach is not undone.
    const auto chiudi = qScopeGuard([this] { db().stacca(u"sincro"_s); });
    m_elenco->mostra(db(), StoricoRecapiti::postaSincro, apertura().cdMatr);
}

void address::elimina(bool tutti)
{
    esigi(m_elenco->righe() > 0, u"Attualmente non è possibile selezionare nessuna variazione di indirizzo!"_s);
    if (!dialogo().confermaConNo(u"Vuoi cancellare gli indirizzi selezionati?"_s, u"Attenzione!"_s))
        return;
    if (tutti) {
        StoricoRecapiti::eliminaIndirizzi(db(), apertura().cdMatr);
    } else {
        std::vector<Record> scelte;
        // Each selected row gives its whole record. They are gathered before carica refills the
        // grid, which would change what the row numbers point to.
        for (const QModelIndex &riga : m_elenco->selectionModel()->selectedRows())
            scelte.push_back(m_elenco->modello()->record(riga.row()));
        StoricoRecapiti::elimina(db(), apertura().cdMatr, scelte);
    }
    carica();
    dialogo().mostra(u"Operazione correttamente eseguita!"_s, Icona::Avviso, sessione().edizione.titoloEnte);
}
