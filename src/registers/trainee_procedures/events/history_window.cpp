/*
 * Shows a trainee's events in a grid and leads from there to the windows that correct them or add
 * to them. The form object loads, enables and deletes through the callbacks handed over in regole,
 * and these work on the grid's current row. Other windows are opened through one method, which
 * fills in the trainee, reloads the list once control returns and goes back to the row that was
 * being looked at. The menus follow the trainee's current state, the correction button follows the
 * selected event.
 */
#include "core/operations.h"
#include "registers/trainee_procedures/events/history.h"
#include "registers/trainee_procedures/events/status_deliberations.h"
#include "registers/trainee_procedures/follow_up/attestations.h"
#include "registers/trainee_procedures/window_parts.h"
#include "registers/trainees/trainee.h"
#include "ui/grid.h"

using namespace PratichePrat;

// What happened to a trainee, latest first: the door to corrections, attestations, checks and recognised days.
class frm14 : public Finestra
{
public:
    frm14(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Maschera::Regole regole();
    void preparaMenu();
    void carica();
    void adatta();
    QString correttore() const; // the window that corrects the current event, if the user may
    void correggi();
    void apri(const QString &finestra, Passaggio passaggio = {});

    Griglia *m_eventi;
    QPushButton *m_correggi;
    QMenu *m_attestati = nullptr;
    QMenu *m_controlli = nullptr;
    QMenu *m_esperienze = nullptr;
    // Declared last, so it is initialised after the widgets; its initialiser calls regole on a
    // window still under construction.
    Maschera m_maschera;
};

static const Catalogo::Voce<frm14> voce(u"frm14", Area::Praticanti);

// The query has no "descrizione" column: the cell's text is worked out from the whole record by
// EventiPrat::descrizione.
frm14::frm14(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_eventi(conNome(
          u"Grid1"_s, new Griglia({{u"cd_prg"_s, u"N."_s, 4, Formato::Numero},
                                   {.chiave = u"descrizione"_s,
                                    .titolo = u"Descrizione evento"_s,
                                    .larghezza = 120,
                                    .aspetto = [](const Record &evento,
                                                  Cella &cella) { cella.testo = EventiPrat::descrizione(evento); }}}))),
      m_correggi(pulsante(u"cmdModifica"_s, u"&Modifica"_s, [this] { correggi(); })),
      m_maschera(this, regole())
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(sessione.collegio.nome + u" - Status praticanti"_s);
    disponi(this, Colonna{m_eventi, m_maschera.pulsanti({m_correggi})});
    // The menu pointers are null until this has run, and carica dereferences them, so it must come
    // before any loading.
    preparaMenu();
    m_maschera.avvia();
    // adatta and presente both answer for the current row, so a change of row calls for a refresh.
    quando(m_eventi, &Griglia::rigaCambiata, [this] { m_maschera.aggiorna(); });
    // Rows that cannot be corrected need no guard here, since correggi does nothing when
    // correttore names no window.
    quando(m_eventi, &Griglia::scelta, [this] { correggi(); });
}

Maschera::Regole frm14::regole()
{
    // The elimina callback dereferences the current row without a test and relies on presente,
    // which is true only when there is a row and it may be deleted.
    return {.area = Area::PraticantiPratiche,
            .blocco = {u"praticante"_s, apertura().cdMatr},
            .comandi = {.elimina = {u"butelimina"_s, u"E&limina evento selezionato"_s},
                        .uscita = {u"esci"_s, u"&Uscita!"_s}},
            .carica = [this] { carica(); },
            .adatta = [this] { adatta(); },
            .presente = [this] { return m_eventi->corrente() && EventiPrat::eliminabile(*m_eventi->corrente()); },
            .domandaElimina = u"Sei proprio sicuro di voler eliminare questo evento?"_s,
            .elimina = [this] { EventiPrat::elimina(sessione(), *m_eventi->corrente()).riferisci(dialogo()); }};
}

void frm14::preparaMenu()
{
    // The inner lambda copies the window name and the passage, because it runs when the entry is
    // chosen, long after these references have ended.
    const auto verso = [this](QMenu *menu, const QString &nome, const QString &testo, const QString &finestra,
                              const Passaggio &passaggio = {}) {
        voceMenu(*this, menu, nome, testo, finestra, [this, finestra, passaggio] { apri(finestra, passaggio); });
    };
    QMenuBar *barra = barraMenu(*this);
    m_attestati = barra->addMenu(u"&Gestione Attestati"_s);
    verso(m_attestati, u"relricevute"_s, u"&Attestati ricevuti ..."_s, u"relprat"_s);
    verso(m_attestati, u"relesito"_s, u"&Giudizio dell'ultimo Attestato..."_s, u"esitorel"_s);
    m_controlli = barra->addMenu(u"&Controllo svolgimento pratica"_s);
    verso(m_controlli, u"men_controllo"_s, u"Controlli &Effettuati"_s, u"controllo"_s);
    m_esperienze = barra->addMenu(u"&Esperienze Formative"_s);
    // Both entries open the same window with the same operation and differ in the title, which
    // delibpra keeps when it is given one.
    verso(m_esperienze, u"menuCorsi"_s, u"Corsi Formativi"_s, u"delibpra"_s,
          {.operazione = Operazioni::EsperienzaFormativa, .titolo = u"Esperienza Formativa - Corso"_s});
    verso(m_esperienze, u"mnuEsami"_s, u"Esami Universitari"_s, u"delibpra"_s,
          {.operazione = Operazioni::EsperienzaFormativa, .titolo = u"Esperienza Formativa - Esame Universitario"_s});
}

void frm14::carica()
{
    // Read again at each load, since a decision recorded in a window opened from here can change
    // the state.
    const QString stato = Praticanti::leggi(db(), apertura().cdMatr).testo(u"cd_stato_corr");
    m_attestati->setEnabled(stato != u"NI");
    m_controlli->setEnabled(stato != u"NI");
    // The last word is with riconosciGiorni, which on saving accepts only the states IS and NI.
    m_esperienze->setEnabled(m_maschera.permesso() && !QStringList{u"IN"_s, u"SO"_s, u"FP"_s, u"CA"_s}.contains(stato));
    const Condizione storico = EventiPrat::storico(apertura().cdMatr);
    m_eventi->mostra(db(), storico.testo, storico.valori);
    // The query sorts by descending number, so row 0 is the latest event.
    m_eventi->vaiA(0);
}

void frm14::adatta()
{
    m_correggi->setEnabled(!correttore().isEmpty());
}

QString frm14::correttore() const
{
    const auto evento = m_eventi->corrente();
    if (!evento || !m_maschera.permesso())
        return {};
    // deliberaDi yields a value only for the pairs of type and motive it knows; a registration,
    // for example, ends with an empty name and the button is disabled.
    return AttestatiPrat::modificabile(*evento) ? u"relprat"_s
           : EventiPrat::deliberaDi(*evento)    ? u"delibpra2"_s
                                                : QString();
}

void frm14::correggi()
{
    // A name that is not empty implies a current row, so the dereference holds. The rowid passed
    // on is what makes delibpra correct instead of record.
    if (const QString finestra = correttore(); !finestra.isEmpty())
        apri(finestra, {.riga = m_eventi->corrente()->lungo(u"riga")});
}

void frm14::apri(const QString &finestra, Passaggio passaggio)
{
    // The passage is taken by value and completed here, so callers give just what is particular to
    // them.
    passaggio.classe = u"P"_s;
    passaggio.cdMatr = apertura().cdMatr;
    // The |= keeps an earlier confirmation even if a window opened later is closed without saving.
    m_esito.confermato |= Catalogo::apri(sessione(), finestra, passaggio, this).confermato;
    m_maschera.ricarica();
    if (passaggio.riga) // "Elimina" would else take the latest event, not the one just looked at
        m_eventi->vaiA(u"riga", passaggio.riga);
}
