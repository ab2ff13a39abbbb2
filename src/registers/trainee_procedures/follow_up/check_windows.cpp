/*
 * Provides the window that lists and edits the checks on one trainee, and a dialog that prints
 * those on all trainees over a period. MascheraElenco runs the list and the buttons by the rules
 * that regole() hands it, and calls back mostra, nuovo, adatta and salva. Date and notes are tied
 * to their columns; the way of the check and its outcome are spread over several columns, so
 * mostra and salva convert them by hand. Storage and reports are left to ControlliPrat.
 */
#include "core/list_editor.h"
#include "prints/data/report_printing.h"
#include "registers/trainee_procedures/follow_up/checks.h"
#include "ui/period.h"

namespace {

const QString dataErrata = u"Data non corretta!"_s;

// The checks on one trainee.
class FinestraControlli : public Finestra
{
public:
    FinestraControlli(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    MascheraElenco::Regole regole();
    void mostra();
    void adatta();
    void adattaEsito();
    qint64 salva(QVariantMap valori);

    // The value of each option is the name of the flag column it sets, which is why the code below
    // compares it with names such as fl_valutazione.
    CampoOpzioni *m_modalita = conNome(u"opzioneM"_s, new CampoOpzioni(ControlliPrat::modalita(), {}, Qt::Horizontal));
    CampoOpzioni *m_trovato = conNome(
        u"opzioneE"_s, new CampoOpzioni({{u"Trovato"_s, u"1"_s}, {u"Non trovato"_s, u"0"_s}}, {}, Qt::Horizontal));
    CampoOpzioni *m_valutazione = conNome(
        u"opzioneE2"_s, new CampoOpzioni({{u"Positivo"_s, u"P"_s}, {u"Negativo"_s, u"N"_s}, {u"Assente"_s, u"A"_s}}, {},
                                         Qt::Horizontal));
    QPushButton *m_stampa = pulsante(u"cmdStampa"_s, u"&Stampa"_s, [this] {
        Stampe::stampa(sessione(), ControlliPrat::delPraticante(sessione(), apertura().cdMatr), windowTitle(), true,
                       this);
    });
    // Declared after the option fields and the print button, which are initialised in that order,
    // so they exist before the editor can call back into this window.
    MascheraElenco m_controlli;
};

const Catalogo::Voce<FinestraControlli> voceControlli(u"controllo", Area::Praticanti);

FinestraControlli::FinestraControlli(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_controlli(this, regole())
{
    setWindowTitle(sessione.edizione.e({u"SOLVARIS"}) ? u"Controllo svolgimento tirocinio"_s
                                                      : u"Controllo Svolgimento Pratica"_s);
    Campo *data = m_controlli.campi().campo(u"data_controllo"_s);
    QWidget *note = m_controlli.campi().campo(u"note"_s)->widget();
    data->seErrato(dataErrata);
    note->setMaximumHeight(5 * fontMetrics().lineSpacing());
    disponi(this, Colonna{Gruppo{u"Controlli effettuati", m_controlli.elenco()},
                          Modulo{{u"&Data", data->widget()},
                                 {u"Modalità", Fila{m_controlli.inModifica(m_modalita), Spazio{}}},
                                 {u"Esito", Fila{m_controlli.inModifica(m_trovato),
                                                 m_controlli.inModifica(m_valutazione), Spazio{}}},
                                 {u"N&ote", note}},
                          m_controlli.pulsanti({m_stampa})});
    // The groups of outcomes have to follow the choice while the user edits; mostra calls
    // adattaEsito itself when another check is selected.
    quando(m_modalita, &CampoOpzioni::cambiata, [this] { adattaEsito(); });
    m_controlli.avvia();
    // The button is found by the name given in regole(), and pulsanti() has to have run in the
    // layout above for it to be there.
    findChild<QPushButton *>(u"cmdInserisci"_s)->setFocus(); // Enter begins a new check
}

MascheraElenco::Regole FinestraControlli::regole()
{
    // Turns a function from a row to its text into the callback that fills a cell, for the two
    // columns whose text is worked out from several values of the row.
    const auto con = [](QString (*testo)(const Record &)) {
        return [testo](const Record &riga, Cella &cella) { cella.testo = testo(riga); };
    };
    // This runs while m_controlli is still being initialised. The callbacks may use it because
    // they merely capture this and run later; code executed directly in this method must not.
    return {.area = Area::Praticanti,
            .tabella = ControlliPrat::righe(sessione(), apertura().cdMatr),
            .blocco = {u"praticante"_s, apertura().cdMatr},
            .voci = {{.colonna = u"data_controllo"_s, .nome = u"cdata"_s, .obbligatoria = dataErrata},
                     {.colonna = u"note"_s, .nome = u"cnote"_s}},
            .griglia = u"Grid1"_s,
            .colonne = {{u"Progressivo"_s, u"Pr."_s, 5, Formato::Numero},
                        {u"data_controllo"_s, u"Data"_s, 12, Formato::Data},
                        {.chiave = u"modalita"_s,
                         .titolo = u"Modalità"_s,
                         .larghezza = 14,
                         .aspetto = con(ControlliPrat::testoModalita)},
                        {.chiave = u"esito"_s,
                         .titolo = u"Esito"_s,
                         .larghezza = 14,
                         .aspetto = con(ControlliPrat::testoEsito)},
                        {u"note"_s, u"Note"_s, 56}},
            .comandi = {.inserisci = {u"cmdInserisci"_s, u"&Inserisci"_s},
                        .elimina = {u"cmdCancella"_s, u"Ca&ncella"_s},
                        .uscita = {u"cmdEsci"_s, u"&Esci"_s}},
            .eseguita = u"Operazione correttamente eseguita!"_s,
            .titoloElimina = u"Attenzione!"_s,
            .mostra = [this] { mostra(); },
            .nuovo =
                [this] {
                    // A new check starts as a summons with the trainee found, so both options have
                    // a value before the user touches them.
                    m_modalita->imposta(u"fl_convocato"_s);
                    m_trovato->imposta(1);
                },
            .adatta = [this] { adatta(); },
            .salva = [this](const QVariantMap &valori) { return salva(valori); }};
}

void FinestraControlli::mostra()
{
    const auto &controllo = m_controlli.corrente();
    m_modalita->imposta(controllo ? ControlliPrat::modalitaDi(*controllo) : QString());
    // Has to come before the outcome is set, because for fl_relazione it puts m_trovato on 1. The
    // stored value follows and wins: a report saved with fl_trovato 0 is shown as 0. With no
    // current check the fields are cleared instead.
    adattaEsito();
    m_trovato->imposta(controllo ? controllo->valore(u"fl_trovato") : QVariant());
    m_valutazione->imposta(controllo ? controllo->valore(u"esito") : QVariant());
}

void FinestraControlli::adatta()
{
    // Printing works from what is stored, so it waits until a check is selected and no entry is
    // open.
    m_stampa->setEnabled(m_controlli.corrente() && !m_controlli.scrive());
    // While an entry is open, Enter must not begin another check.
    findChild<QPushButton *>(u"cmdInserisci"_s)->setDefault(!m_controlli.scrive());
}

void FinestraControlli::adattaEsito()
{
    // An evaluation has its own outcomes, P, N or A; the other ways of checking share found and
    // not found. Only one of the two groups is visible at a time.
    const bool valutazione = m_modalita->valore() == u"fl_valutazione"_s;
    m_trovato->setVisible(!valutazione);
    m_valutazione->setVisible(valutazione);
    // Choosing a report sets the outcome to found; the group stays visible, so the user can still
    // change it.
    if (m_modalita->valore() == u"fl_relazione"_s)
        m_trovato->imposta(1);
}

qint64 FinestraControlli::salva(QVariantMap valori)
{
    // Writes every flag, not just the chosen one: going from a summons to an evaluation sets
    // fl_convocato to 0 and fl_valutazione to 1 in the same update, so two are never set together.
    for (const auto &[testo, colonna] : ControlliPrat::modalita())
        valori[colonna] = int(m_modalita->valore() == colonna);
    // The two columns are always opposites. With no choice the value is null, which converts to
    // false, and the check is stored as not found.
    const bool trovato = m_trovato->valore().toBool();
    valori.insert({{u"fl_trovato"_s, int(trovato)}, {u"fl_nontrovato"_s, int(!trovato)}});
    // Without a choice the column is left out of the update, so an esito already stored stays.
    if (!m_valutazione->valore().isNull())
        valori[u"esito"_s] = m_valutazione->valore();
    if (m_controlli.inserisce())
        return ControlliPrat::aggiungi(sessione(), apertura().cdMatr, valori);
    // An untouched check isn't written, but its row is returned all the same, as it is after a
    // change.
    if (m_controlli.cambiata())
        m_controlli.tabella().modifica(db(), *m_controlli.corrente(), valori);
    return m_controlli.corrente()->lungo(u"riga");
}

// The checks on all trainees over a period.
class frmStampaControlliPraticanti : public Finestra
{
public:
    frmStampaControlliPraticanti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);
};

const Catalogo::Voce<frmStampaControlliPraticanti> voceStampa(u"frmStampaControlliPraticanti", Area::Praticanti);

frmStampaControlliPraticanti::frmStampaControlliPraticanti(const Sessione &sessione, const Passaggio &apertura,
                                                           QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Elenco controlli Praticanti"_s);
    auto *dal = conNome(u"txtData0"_s, new CampoData);
    auto *al = conNome(u"txtData1"_s, new CampoData);
    auto *ordine =
        conNome(u"optOrdinamento"_s,
                new CampoOpzioni({{u"per data &controllo"_s, u"D"_s}, {u"per &praticante"_s, u"P"_s}}, u"P"_s));
    // The lambda copies the pointers to the fields but holds the session by reference, so the
    // session has to outlive this window.
    QPushButton *anteprima = pulsante(u"cmdStampa"_s, u"&Anteprima"_s, [=, this, &sessione] {
        // The period is checked before the report is built, so delPeriodo isn't reached when the
        // check refuses it.
        esigiPeriodo(dal, al);
        // True orders by the date of the check. The initial choice is P, so without a change the
        // list goes by trainee.
        const Report report = ControlliPrat::delPeriodo(sessione, dal->data(), al->data(), ordine->valore() == u"D"_s);
        Stampe::stampa(sessione, report, windowTitle(), true, this);
    });
    disponi(this, Colonna{Quadro{{{u"&Dalla data", dal}, {u"A&lla data", al}}}, Gruppo{u"Ordinamento", ordine},
                          Pulsanti{{}, {anteprima, uscita()}}});
}

} // namespace
