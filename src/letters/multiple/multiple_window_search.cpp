/*
 * Keeps the criteria, the grid and the enabled controls in step. modoScelto() refills the types
 * and goes on to tipoScelto(), which refills the reasons and goes on to motivoScelto(), where the
 * old result is dropped and columns and templates are chosen anew. cerca() fixes the criteria in
 * m_cercata and mostraElenco() runs them; riordina() runs the same ones in another order and puts
 * the ticks back. adatta() decides from the ticks, the template and the visible panel what can be
 * used.
 */
#include "letters/multiple/multiple_window.h"

#include "registers/common/status/sections.h"
#include "ui/progress.h"

#include <QScopedValueRollback>

// Searching and ticking in the window of the multiple prints.
namespace StampeMultiple {

namespace {

std::vector<ColonnaGriglia> colonneElenco(const Sessione &sessione, const Ricerca &ricerca)
{
    // A search in the register (SuAlbo) has no application behind its rows, so the protocol and
    // application type columns are left out.
    const bool conDomande = ricerca.modo != Ricerca::SuAlbo;
    // The tick column is there in every mode; its empty aspetto leaves the cell as it is.
    std::vector<ColonnaGriglia> colonne{
        {.chiave = u"Sel"_s, .titolo = u"Sel."_s, .larghezza = 5, .aspetto = [](const Record &, Cella &) {}}};
    const auto aggiungi = [&colonne](bool presente, const ColonnaGriglia &colonna) {
        if (presente)
            colonne.push_back(colonna);
    };
    aggiungi(conDomande, {u"dt_protocollo"_s, u"Data Prot."_s, 11, Formato::Data});
    aggiungi(conDomande, {u"nr_protocollo"_s, u"Nr. Prot."_s, 12});
    aggiungi(true, {u"titolo"_s, u"Titolo"_s, 10});
    aggiungi(true, {u"ds_cognome"_s, u"Cognome"_s, 18});
    aggiungi(true, {u"ds_nome"_s, u"Nome"_s, 16});
    aggiungi(!ricerca.praticanti(), {.chiave = u"fl_iscritto_elenco"_s,
                                     .titolo = u"Ravi/ES"_s,
                                     .centrata = true,
                                     .valori = {{u"0"_s, u"Ravi"_s}, {u"1"_s, u"E.S."_s}}});
    aggiungi(Sezioni::esistono(sessione), {.chiave = u"Sezione"_s, .titolo = u"Sez."_s, .centrata = true});
    aggiungi(ricerca.modo != Ricerca::Presentate, {u"NumeroIscrizione"_s, u"Nr.iscr."_s, 8, Formato::Numero});
    aggiungi(true, {u"cd_fiscale"_s, u"Codice fiscale"_s, 21});
    aggiungi(conDomande, {u"TipoDomanda"_s, u"Tipo domanda"_s, 24});
    return colonne;
}

// Nobody hears of the change: the caller goes on himself.
void riempi(CampoLista *lista, const std::vector<VoceLista> &voci, int scelta = 0)
{
    // Filling the list and setting its index would signal a change at each step and start the rest
    // of the chain on a half-filled list. The signals come back on return.
    const QSignalBlocker silenzio(lista);
    riempiLista(lista, voci);
    lista->setCurrentIndex(scelta);
}

} // namespace

Ricerca frmStampeMultiple::criteri() const
{
    // Reads the controls afresh at each call, so a caller that has just refilled a list gets the
    // new choice. A mode must be checked, since checkedId() is -1 without one.
    return {.classe = m_classe,
            .modo = Ricerca::Modo(m_modi->checkedId()),
            .tipo = Ricerca::Tipo(m_tipo->codice().toInt()),
            .motivo = m_motivo->codice().toInt(),
            .dal = m_dal->codice().toDate(),
            .al = m_al->codice().toDate(),
            .disponibilita = m_disponibilita->codice().toString()};
}

void frmStampeMultiple::modoScelto()
{
    // The two dates can be chosen for Deliberate alone.
    for (CampoLista *data : {m_dal, m_al})
        data->setEnabled(criteri().modo == Ricerca::Deliberate);
    riempi(m_tipo, criteri().tipi());
    tipoScelto();
}

void frmStampeMultiple::tipoScelto()
{
    const bool finePratica = criteri().tipo == Ricerca::FinePratica;
    // For FinePratica the second entry is chosen and the list is then locked; the other types
    // start from the first entry.
    riempi(m_motivo, criteri().motivi(), finePratica ? 1 : 0);
    m_motivo->setDisabled(finePratica);
    motivoScelto();
}

// The people found before are not those that the templates are for.
void frmStampeMultiple::motivoScelto()
{
    const Ricerca ricerca = criteri();
    // Goes together with emptying the grid: ticks without a search would let adatta() read an
    // empty m_cercata.
    m_cercata.reset();
    m_elenco->modello()->svuota();
    m_elenco->impostaColonne(colonneElenco(sessione(), ricerca));
    m_riquadroElenco->setTitle(u"Elenco domande/delibere"_s);
    m_modelli = modelliPer(sessione(), ricerca);
    m_stampe->clear();
    for (const Modello &modello : m_modelli)
        m_stampe->addItem(modello.nome());
    m_stampe->setCurrentIndex(0);
    m_riepilogo->setEnabled(ricerca.modo == Ricerca::Deliberate && ricerca.tipo == Ricerca::Tutti);
    adatta();
}

void frmStampeMultiple::cerca()
{
    // A copy, so that riordina() repeats this search and not whatever the controls say by then.
    m_cercata = criteri();
    mostraElenco();
    m_elenco->setFocus();
}

void frmStampeMultiple::mostraElenco()
{
    const Clessidra attesa;
    // Needs m_cercata to be set, as cerca() and riordina() make sure. The order is read here, so
    // both get the one now chosen.
    m_cercata->ordine = Ricerca::Ordine(m_ordine->currentIndex());
    const Condizione sql = sqlElenco(sessione(), *m_cercata);
    m_elenco->sortByColumn(-1, Qt::AscendingOrder); // not by the heading that he may have clicked
    m_elenco->mostra(db(), sql.testo, sql.valori);
    m_elenco->modello()->segnaTutte(false);
    // Indexed by the mode, so the texts follow the values 0, 1 and 2 of Ricerca::Modo. The first
    // two end in a blank because the title has none after %1: mode 1 with 12 rows gives "Elenco
    // delibere di", the type and "(12)", and no rows give "vuoto".
    const QStringList quali{u"domande presentate "_s, u"delibere "_s, {}};
    const int righe = m_elenco->righe();
    m_riquadroElenco->setTitle(u"Elenco %1di %2 %3"_s.arg(quali[m_cercata->modo], m_tipo->currentText(),
                                                          righe == 0 ? u"vuoto"_s : u"(%1)"_s.arg(righe)));
}

void frmStampeMultiple::riordina()
{
    if (!m_cercata)
        return;
    const ModelloGriglia *modello = m_elenco->modello();
    // Read before mostraElenco(), which clears the ticks and may move each row. If A and C are
    // ticked in A, B, C and the new order is B, C, A, the keys lead to rows 1 and 2.
    const QVariantList prima = modello->valori(u"chiave"_s);
    QSet<QString> segnate;
    for (const int riga : modello->segnate())
        segnate << prima[riga].toString();
    mostraElenco();
    QList<int> righe;
    for (int riga = 0; const QVariant &chiave : modello->valori(u"chiave"_s)) {
        if (segnate.contains(chiave.toString()))
            righe << riga;
        ++riga;
    }
    segna(righe, true);
}

void frmStampeMultiple::segna(const QList<int> &righe, bool si)
{
    {
        // Goes back to its former value at the closing brace, also if an exception leaves the
        // loop. It must be back before adatta() is called, or that call would do nothing.
        const QScopedValueRollback inBlocco(m_segnando, true);
        for (const int riga : righe)
            m_elenco->modello()->segna(riga, si);
    }
    adatta();
}

void frmStampeMultiple::adatta()
{
    if (m_segnando)
        return;
    // Printing needs a template and at least one tick, and the panel for the two files must be out
    // of sight.
    const bool pronta = m_personalizzata->isHidden() && m_stampe->scelto() && !m_elenco->modello()->segnate().isEmpty();
    m_riquadroElenco->setEnabled(m_elenco->righe() > 0);
    for (QWidget *controllo : std::initializer_list<QWidget *>{m_riquadroStampa, m_unione, m_foglio})
        controllo->setEnabled(pronta);
    // The order of the tests matters: m_cercata may be empty, but pronta requires a tick, and rows
    // come into the grid through a search.
    m_cassa->setEnabled(pronta && m_cercata->tipo == Ricerca::Iscrizione && !m_cercata->praticanti());
}

} // namespace StampeMultiple
