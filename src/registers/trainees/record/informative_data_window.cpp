/*
 * Holds two windows over DatiInformativi: one assigns entries to a trainee, the other maintains
 * the table of bases and details. The first starts in insertion, adds the chosen entry with its
 * note and shows his entries in a grid that carica() reads again. In the second, the base list
 * leads: the current base becomes the owner of the detail list, and a row that others depend on
 * can't be deleted.
 */
#include "core/list_editor.h"
#include "registers/trainees/record/informative_data.h"

// A trainee's informative data. Opened with his key.
class frmDatiPrat : public Finestra
{
public:
    frmDatiPrat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Maschera::Regole regole();
    void carica();
    void inserisci();
    void elimina();

    CampoLista *m_voce = conNome(u"cmbDescr"_s, nuovaLista(db(), DatiInformativi::voci().testo));
    CampoTesto *m_nota = conNome(u"txtNote"_s, new CampoTesto);
    Griglia *m_elenco =
        conNome(u"grdDescr"_s, new Griglia({{u"dext"_s, u"Descrizione"_s, 50}, {u"ds_note"_s, u"Note"_s, 40}}));
    Maschera m_maschera{this, regole()};
};

static const Catalogo::Voce<frmDatiPrat> voceDati(u"frmDatiPrat", Area::Praticanti);

frmDatiPrat::frmDatiPrat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(u"Dati Informativi"_s);
    disponi(this, Colonna{Modulo{{u"&Tipo", m_maschera.inModifica(m_voce)}, {u"&Note", m_maschera.inModifica(m_nota)}},
                          m_elenco, m_maschera.pulsanti()});
    m_maschera.avvia();
}

Maschera::Regole frmDatiPrat::regole()
{
    return {
        .area = Area::Praticanti,
        .subito = Modo::Inserimento,
        .poi = Maschera::Poi::Ancora,
        .comandi = {.elimina = {u"cmdCancella"_s, u"&Cancella"_s}, .conferma = {u"cmdInserisce"_s, u"&Inserisci"_s}},
        .carica = [this] { carica(); },
        .salva = [this] { inserisci(); },
        .presente = [this] { return m_elenco->righe() > 0; },
        .domandaElimina = u"Cancellare il dato informativo corrente!"_s,
        .elimina = [this] { elimina(); }};
}

void frmDatiPrat::carica()
{
    const Condizione suoi = DatiInformativi::diPraticante(apertura().cdMatr);
    m_elenco->mostra(db(), suoi.testo, suoi.valori);
    // After an insertion the box still holds the entry, so the grid stops on the row just added;
    // if the entry isn't among his, it goes to the first row.
    if (!m_elenco->vaiA(u"voce", m_voce->codice()))
        m_elenco->vaiA(0);
}

void frmDatiPrat::inserisci()
{
    proseguiSe(m_voce->scelto(), m_voce);
    DatiInformativi::aggiungi(db(), apertura().cdMatr, m_voce->codice().toString(), m_nota->valore());
}

void frmDatiPrat::elimina()
{
    // Counts on a current row: carica() places the grid on one, and .presente is false while there
    // are no rows.
    DatiInformativi::elimina(db(), apertura().cdMatr, *m_elenco->corrente());
    m_voce->svuota();
    m_nota->svuota();
    m_maschera.avvia(); // emptied boxes are no change to ask about
}

// The code table of the informative data: bases, and the details of the current one.
class frmDatiPratGest : public Finestra
{
public:
    frmDatiPratGest(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    static MascheraElenco::Regole regole(int livello, const RigheTabella &tabella);
    MascheraElenco::Regole regoleBasi();
    MascheraElenco::Regole regoleDettagli();
    // Without a current base the result is 0, which no base has as its number, so the details list
    // stays empty and inseribile refuses new ones.
    int base() { return m_basi.corrente() ? m_basi.corrente()->intero(u"cd_base") : 0; }

    // Its rule .mostra reaches m_dettagli, which is built after it, so the rule must not run
    // before the constructor's body calls avvia().
    MascheraElenco m_basi{this, regoleBasi()};
    MascheraElenco m_dettagli{this, regoleDettagli()};
};

static const Catalogo::Voce<frmDatiPratGest> voceTabella(u"frmDatiPratGest", Area::Praticanti);

frmDatiPratGest::frmDatiPratGest(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Dati Informativi Praticanti"_s);
    const auto riquadro = [](const QString &titolo, MascheraElenco &righe) {
        return Gruppo{titolo, Colonna{righe.elenco(), righe.modulo(), Fila{righe.comandi(), Spazio{}}}};
    };
    disponi(this, Colonna{Fila{riquadro(u"Base"_s, m_basi), riquadro(u"Dettaglio"_s, m_dettagli)}, m_basi.pulsanti()});
    m_basi.avvia();
    m_dettagli.avvia();
}

MascheraElenco::Regole frmDatiPratGest::regole(int livello, const RigheTabella &tabella)
{
    const QString numero = QString::number(livello);
    const auto comando = [&](const QString &nome, const QString &testo) {
        // The level ends the control names, as in cmdInserisce0 and cmdInserisce1. Captions of
        // level 1 lose their "&", because two buttons with the same Alt key in one window would be
        // ambiguous.
        return Comando{nome + numero, livello ? QString(testo).remove(u'&') : testo};
    };
    return {.area = Area::Praticanti,
            .tabella = tabella,
            .voci = {{u"descr"_s, u"Descrizione"_s, u"so_mskDescr"_s + numero, u"Inserire la descrizione."_s}},
            .senzaVirgolette = true,
            .griglia = u"grdDescrizione"_s + numero,
            .colonne = {{u"descr"_s, u"Descrizione"_s, 50}},
            .comandi = {comando(u"cmdInserisce"_s, u"&Inserisce"_s), comando(u"cmdModifica"_s, u"&Modifica"_s),
                        comando(u"cmdCancella"_s, u"C&ancella"_s)},
            .domandaElimina = u"Cancellare la descrizione selezionata ?"_s};
}

MascheraElenco::Regole frmDatiPratGest::regoleBasi()
{
    MascheraElenco::Regole basi = regole(0, DatiInformativi::basi());
    // Only the owner changes with the base; the filter, order and messages of the details are the
    // same for all bases.
    basi.mostra = [this] { m_dettagli.impostaProprietario(DatiInformativi::dettagli(base()).proprietario); };
    // Details without their base row would vanish from the lists, since the queries join each one
    // to it.
    basi.primaDiEliminare = [this] {
        esigi(!DatiInformativi::haDettagli(db(), base()), u"Ci sono dettagli per la descrizione base selezionata !"_s);
    };
    return basi;
}

MascheraElenco::Regole frmDatiPratGest::regoleDettagli()
{
    // Base 0 only stands in until the first list sets the real owner.
    MascheraElenco::Regole dettagli = regole(1, DatiInformativi::dettagli(0));
    dettagli.inseribile = [this] { return base() != 0; };
    // His row would no longer match any entry, and once the number was given to a new detail it
    // would mean something he was never assigned.
    dettagli.primaDiEliminare = [this] {
        esigi(!DatiInformativi::inUso(db(), *m_dettagli.corrente()), u"La descrizione è utilizzata nell'albo!"_s);
    };
    return dettagli;
}
