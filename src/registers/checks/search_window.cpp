/*
 * Searches the checks of one register and leads on to the windows that work with them. ricerca
 * turns the fields into a query and fills the grid, apri opens the current row's check and then
 * brings that row up to date, and the menu from creaMenu opens the notice window or a table of
 * addressees. All of them take their scope from the register, the opener's Elenco Speciale flag or
 * the chosen albo. The search result must carry riga and cd_matr besides the visible columns,
 * because apri identifies the check by them.
 */
#include "registers/checks/twins.h"
#include "ui/grid.h"
#include "ui/lists.h"
#include "ui/progress.h"
#include "ui/yes_no_column.h"

using namespace Autocert;

namespace {

// Used twice: to build the grid, and in apri to know which values to copy back. A new column is
// thus refreshed as well, provided that leggi also returns its key.
std::vector<ColonnaGriglia> colonne()
{
    return {{u"nr_protocollo"_s, u"Protocollo"_s, 14},
            {u"cognome"_s, u"Cognome"_s, 28},
            {u"nome"_s, u"Nome"_s, 24},
            colonnaSiNo(u"notifiche_inviate"_s, u"Notifiche Inviate"_s),
            colonnaSiNo(u"fine_gestione"_s, u"Fine Gestione"_s)};
}

} // namespace

// Finds the checks, and leads to the notices for many people and to their addressees. For members the opener says
// whether the Elenco Speciale is meant.
class frmRicAutocert : public Finestra
{
public:
    frmRicAutocert(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, const Registro &registro);

private:
    void creaMenu();
    // Worked out at each use and not stored, because the user can choose another albo between one
    // search or print and the next.
    Ambito ambito() const { return {m_registro, apertura().elencoSpeciale, m_albo->codice().toInt()}; }
    void ricerca();
    void apri();
    void stampa(int documento);

    // Refers to one of the two shared registers, which outlive the window.
    const Registro &m_registro;
    CampoTesto *m_cognome = conNome(u"txtCognome"_s, new CampoTesto);
    CampoTesto *m_nome = conNome(u"txtNome"_s, new CampoTesto);
    CampoTesto *m_protocollo = conNome(u"txtNumProt"_s, new CampoTesto(15));
    CampoLista *m_albo = conNome(u"cmbAlbo"_s, new CampoLista);
    // The codes are cast to Ricerca::Stato in ricerca, so each must equal the number of the state
    // it stands for. The search starts with "0", which is all.
    CampoOpzioni *m_stato = conNome(u"optAllegati"_s, new CampoOpzioni({{u"Tutti"_s, u"0"_s},
                                                                        {u"Notifiche da inviare"_s, u"1"_s},
                                                                        {u"Notifiche inviate"_s, u"2"_s},
                                                                        {u"Gestione allegati in corso"_s, u"3"_s},
                                                                        {u"Gestione allegati conclusa"_s, u"4"_s}},
                                                                       u"0"_s));
    Griglia *m_elenco = conNome(u"grdAllegati"_s, new Griglia(colonne()));
};

static const Gemelle<frmRicAutocert> voci(u"frmRicAutocertAlbo"_s, u"frmRicAutocertPrat"_s);

frmRicAutocert::frmRicAutocert(const Sessione &sessione, const Passaggio &apertura, QWidget *padre,
                               const Registro &registro)
    : Finestra(sessione, apertura, padre), m_registro(registro)
{
    // The list of albi is still empty at this point, so the title can rest only on the register
    // and the Elenco Speciale flag.
    setWindowTitle(u"Ricerca iscritti %1 con autocertificazione"_s.arg(ambito().dove()));
    QPushButton *cerca = pulsante(u"ButRicerca"_s, u"&Ricerca"_s, [this] { ricerca(); });
    QPushButton *scheda = pulsante(u"cmdApri"_s, u"&Apri"_s, [this] { apri(); });
    // Empties the three text fields only. The chosen state, the albo and the rows already found
    // stay as they are.
    const auto svuota = [this] {
        for (CampoTesto *campo : {m_cognome, m_nome, m_protocollo})
            campo->svuota();
    };
    const Colonna contenuto{
        Gruppo{u"Campi di Ricerca",
               Fila{Modulo{{u"&Cognome", m_cognome},
                           {u"&Nome", m_nome},
                           {u"Num. &Prot.", m_protocollo},
                           {u"Ravi di", m_albo}},
                    m_stato, Colonna{cerca, pulsante(u"ButImposta"_s, u"&Imposta"_s, svuota), Spazio{}}}},
        m_elenco,
        Pulsanti{{}, {scheda, uscita(u"mnuUscita"_s, u"&Uscita!"_s)}},
    };
    disponi(this, contenuto);
    cerca->setDefault(true);
    creaMenu();

    // The albo can be chosen only for members outside the Elenco Speciale, and only where the
    // college has more than one. In the other cases the row is hidden and the list is never
    // filled.
    const bool piuAlbi = !registro.praticanti && !apertura.elencoSpeciale && sessione.collegio.numeroAlbi > 1;
    mostraRiga(m_albo, piuAlbi);
    if (piuAlbi) {
        riempiLista(m_albo, db(), u"SELECT ds_collegio, nr_albo FROM tb_collegio_setup WHERE nr_albo <> 0"_s);
        m_albo->setCurrentIndex(0);
    }
    scheda->setEnabled(false);
    // The button follows the model's reset, so a new result that is empty turns it off again. It
    // starts disabled because nothing has been searched yet.
    quando(m_elenco->modello(), &QAbstractItemModel::modelReset,
           [this, scheda] { scheda->setEnabled(m_elenco->righe() > 0); });
    quando(m_elenco, &Griglia::scelta, [this] { apri(); });
}

void frmRicAutocert::creaMenu()
{
    auto *barra = new QMenuBar;
    QMenu *notifiche = barra->addMenu(u"&Stampa Notifiche"_s);
    // The action keeps its own copy of i, since it runs long after the loop has ended. That number
    // reaches the notice window as the document to print.
    for (int i = 0; i < m_registro.quanti(); ++i)
        notifiche->addAction(
            azione(colonna(u"mnuNotifica", i), m_registro.documento(i).voceMenu, [this, i] { stampa(i); }));

    QMenu *destinatari = barra->addMenu(u"&Destinaz. notifiche autocertificazione"_s);
    // The window's name is copied into the action, because the parameter is gone by the time the
    // user clicks.
    const auto tabella = [&](const QString &nome, const QString &testo, const QString &finestra) {
        destinatari->addAction(
            azione(nome, testo, [this, finestra] { Catalogo::apri(sessione(), finestra, {}, this); }));
    };
    tabella(u"mnuIstituti"_s, u"&Istituti..."_s, u"frmIstitutiAutocert"_s);
    tabella(u"mnuComuni"_s, u"&Comuni..."_s, u"frmComuniAutocert"_s);
    tabella(u"mnuCasellari"_s, m_registro.praticanti ? u"Casellari &Giudiziali"_s : u"C&asellari Giudiziali..."_s,
            u"frmCasellGiudizAutocert"_s);
    layout()->setMenuBar(barra);
}

void frmRicAutocert::ricerca()
{
    const Clessidra attesa;
    const Condizione sql = cerca(ambito(), {m_cognome->testo(), m_nome->testo(), m_protocollo->testo(),
                                            Ricerca::Stato(m_stato->valore().toInt())});
    m_elenco->mostra(db(), sql.testo, sql.valori);
    // The focus moves to the list only when there is something in it; after a search without
    // results the user can go on typing.
    if (m_elenco->righe() > 0)
        m_elenco->setFocus();
}

// The row stays in the list, also when it no longer fits the search.
void frmRicAutocert::apri()
{
    // Without a current row there is nothing to open, for instance after a search that found
    // nothing.
    const auto scelto = m_elenco->corrente();
    if (!scelto)
        return;
    const Passaggio controllo{.cdMatr = scelto->intero(u"cd_matr"),
                              .elencoSpeciale = apertura().elencoSpeciale,
                              .riga = scelto->lungo(u"riga")};
    leggi(db(), m_registro, controllo.riga, controllo.cdMatr); // one that is gone is told once
    Catalogo::apri(sessione(), u"frmGestAutocert"_s + m_registro.suffisso, controllo, this);
    // Only this check is read again, with the same two keys, and the search is not repeated. A
    // check concluded in the opened window therefore stays in a list of those in progress, now
    // with its new Fine Gestione.
    const Record dopo = leggi(db(), m_registro, controllo.riga, controllo.cdMatr);
    for (const ColonnaGriglia &mostrata : colonne())
        m_elenco->modello()->imposta(m_elenco->rigaCorrente(), mostrata.chiave, dopo.valore(mostrata.chiave));
}

void frmRicAutocert::stampa(int documento)
{
    // The suffix picks the twin window of the same register: document 2 of the trainees opens
    // frmStampaAutocertPrat with the operation "2". The albo's name goes along for the title,
    // which is the short one when the text is empty.
    Catalogo::apri(sessione(), u"frmStampaAutocert"_s + m_registro.suffisso,
                   {.operazione = QString::number(documento),
                    .nrAlbo = ambito().nrAlbo,
                    .elencoSpeciale = apertura().elencoSpeciale,
                    .testo = m_albo->currentText()},
                   this);
}
