/*
 * Keeps the lists themselves: their names, their creation and their deletion. MascheraElenco runs
 * the grid, the form and the buttons, and calls back through the rules from regole() where lists
 * need something of their own. A list named by protocol entries is refused as soon as editing
 * begins, and again in the transaction that writes. Members are handled in a separate window,
 * opened with the list's key and name.
 */
#include "core/list_editor.h"
#include "protocol/directory/lists/lists.h"

// The lists of correspondents.
class frmProtListe : public Finestra
{
public:
    frmProtListe(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regole();
    // Needs a current row; callers must make sure that there is one.
    int lista() { return m_liste.corrente()->intero(u"id"); }
    void adatta();
    qint64 salva(const QVariantMap &valori);
    void elimina(const Record &letta);
    void componenti();

    MascheraElenco m_liste;
    QPushButton *m_componenti = pulsante(u"cmdLista"_s, u"&Lista"_s, [this] { componenti(); });
};

static const Catalogo::Voce<frmProtListe> voce(u"frmProtListe", Area::Protocollo);

namespace {

const QString domanda = u"Cancellare la lista selezionata ?"_s;

} // namespace

frmProtListe::frmProtListe(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_liste(this, regole())
{
    setWindowTitle(u"Liste di Corrispondenti"_s);
    disponi(this, Colonna{m_liste.elenco(), m_liste.modulo(), m_liste.pulsanti({m_componenti})});
    m_liste.avvia();
}

MascheraElenco::Regole frmProtListe::regole()
{
    // This runs while m_liste is being built, before m_componenti exists. The functions therefore
    // capture this and reach the button only when called.
    return {
        .area = Area::Protocollo,
        .tabella = Liste::tabella(),
        .voci = {{u"descr"_s, u"Lista"_s, u"so_mskLista"_s, u"Inserire il nome della Lista Corrispondenti."_s}},
        .senzaVirgolette = true,
        .griglia = u"grdListe"_s,
        .colonne = {{u"descr"_s, u"Liste"_s, 50}},
        .domandaElimina = domanda,
        .scelta = [this] { m_componenti->click(); },
        .adatta = [this] { adatta(); },
        .salva = [this](const QVariantMap &valori) { return salva(valori); },
        .primaDiEliminare = [this] { Liste::esigiNonMovimentata(db(), lista(), u"cancellarla"_s); },
        .elimina = [this](const Record &letta) { elimina(letta); },
    };
}

void frmProtListe::adatta()
{
    // Members can be opened only for a stored row, and not while one is being written.
    m_componenti->setEnabled(m_liste.corrente() && !m_liste.scrive());
    if (m_liste.modo() != Modo::Modifica)
        return;
    try {
        Liste::esigiNonMovimentata(db(), lista(), u"modificarla"_s);
    } catch (const Errore &) {
        // Editing is undone before the error goes on, so the form does not stay open on a list
        // that may not change.
        m_liste.annulla();
        throw;
    }
}

qint64 frmProtListe::salva(const QVariantMap &valori)
{
    if (m_liste.inserisce())
        return m_liste.tabella().aggiungi(db(), valori);
    // rinomina tests for entries again, as one may have been made since editing began.
    Liste::rinomina(db(), *m_liste.corrente(), valori);
    return m_liste.corrente()->lungo(u"riga");
}

void frmProtListe::elimina(const Record &letta)
{
    // An empty list passes without this question; one with members needs an explicit yes, because
    // they are deleted with it.
    proseguiSe(Liste::vuota(db(), lista()) || dialogo().confermaConNo(u"La lista non è vuota.\n"_s + domanda));
    Liste::elimina(db(), letta);
}

void frmProtListe::componenti()
{
    Catalogo::apri(sessione(), u"frmProtListaComponenti"_s,
                   {.riga = lista(), .testo = m_liste.corrente()->testo(u"descr")}, this);
}
