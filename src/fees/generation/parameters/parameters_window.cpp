/*
 * Runs the window for fee sets through a mask that calls back into it. The callbacks given by
 * regole() load, save and delete, and share m_parametri, which holds the stored set or nothing.
 * mostra() passes that state on to the fields and to the row panel, and adatta() fits buttons and
 * visibility to the mode. After a save the mask goes straight to modify mode, where detail rows
 * can be entered.
 */
#include "fees/generation/parameters/detail_panel.h"
#include "fees/generation/parameters/set_fields.h"

using namespace Quote;

// Creates, shows and deletes the sets of the subjects that it is opened for. A stored set never changes: to modify it
// is to work on its detail rows.
class frmQuoteParametri : public Finestra
{
public:
    frmQuoteParametri(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Maschera::Regole regole();
    void mostra();
    void adatta();
    void salva();
    void ricerca();
    void elimina();

    const Soggetti m_soggetti;
    std::optional<ParametriQuota> m_parametri; // the stored set in hand
    int m_anno; // proposed for the next one
    Maschera m_maschera;
    CampiParametri m_campi;
    PannelloRighe *m_righe;
    QWidget *m_riquadro;
};

static const Catalogo::Voce<frmQuoteParametri> voce(u"frmQuoteParametri", Area::Quote);

// regole() runs while m_campi and m_righe don't exist yet. Its callbacks capture just the window
// and reach those members when called, so none may run before the body has built the form and set
// m_riquadro. avvia() has to stay last.
frmQuoteParametri::frmQuoteParametri(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_soggetti(soggettiDi(apertura)),
      m_anno(dialogo().oggi().year()),
      m_maschera(this, regole()),
      m_campi(sessione, m_soggetti, m_maschera),
      m_righe(new PannelloRighe(*this))
{
    setWindowTitle(u"Inserimento Parametri Quote"_s);
    // Indexed by the number of the enumerator, so the titles must keep the order of Soggetti.
    const QStringList chi{u"Quote Ravi "_s + sessione.edizione.professionisti, u"Quote Elenco Speciale"_s,
                          u"Quote Praticanti"_s, u"Quote Società tra Professionisti"_s};
    const Intestazione descrizione{{u"", conNome(u"descrizione"_s, new Scritta(chi[int(m_soggetti)]))}};
    const Gruppo parametri{u"Parametri Quote", Colonna{m_campi.modulo(), m_righe}};
    m_riquadro = parametri.riquadro();
    QPushButton *ricerca = pulsante(u"cmdricerca"_s, u"&Ricerca"_s, [this] { this->ricerca(); });
    disponi(this, Colonna{descrizione, parametri, m_maschera.pulsanti({m_maschera.inVista(ricerca)})});
    setMinimumWidth(960);
    m_maschera.avvia();
}

Maschera::Regole frmQuoteParametri::regole()
{
    return {.area = Area::Quote,
            .blocco = {u"tb_quote"_s, int(m_soggetti)},
            .comandi = {.inserisci = {u"cmdinserisci"_s, u"&Inserisci"_s},
                        .modifica = {u"cmdmodifica"_s, u"&Modifica"_s},
                        .elimina = {u"cmdCancella"_s, u"Ca&ncella"_s},
                        .uscita = {u"cmduscita"_s, u"&Uscita"_s}},
            .carica = [this] { mostra(); },
            .nuovo =
                [this] {
                    // Must come before mostra(), which proposes a new set only when none is in
                    // hand.
                    m_parametri.reset();
                    mostra();
                },
            .adatta = [this] { adatta(); },
            .salva = [this] { salva(); },
            .eseguita = u"Parametri per calcolo quote registrati correttamente!"_s,
            .salvato = [this] { m_maschera.modifica(); },
            .presente = [this] { return m_parametri.has_value(); },
            .domandaElimina = u"Vuoi cancellare i parametri selezionati?"_s,
            .elimina = [this] { elimina(); },
            .titolo = u"Gestione Parametri Quote"_s};
}

void frmQuoteParametri::mostra()
{
    // The year of the last set shown is kept for the next new one: after a set of 2022, the
    // proposal is 2022 and not the current year.
    if (m_parametri)
        m_anno = m_parametri->ambito.anno;
    m_campi.mostra(m_parametri.value_or(m_campi.proposti(m_anno)));
    m_righe->mostra(m_parametri);
}

// A detail row is stored as soon as it is confirmed: there is nothing left to confirm or to undo.
void frmQuoteParametri::adatta()
{
    const bool sulleRighe = m_maschera.modo() == Modo::Modifica;
    // findChild() returns null for an unknown name, so these two names must match the buttons of
    // the mask.
    findChild<QPushButton *>(u"cmdConferma"_s)->setEnabled(m_maschera.inserisce());
    findChild<QPushButton *>(u"cmdAnnulla"_s)->setText(sulleRighe ? u"&Termina"_s : u"&Annulla"_s);
    m_righe->abilita(sulleRighe);
    m_riquadro->setVisible(m_parametri || m_maschera.inserisce());
    adattaAltezza(this);
}

void frmQuoteParametri::salva()
{
    const ParametriQuota nuovi = m_campi.leggi();
    if (!salvaParametri(db(), nuovi)) {
        // Shows the stored set that stands in the way, or keeps the typed values if it can no
        // longer be read. The throw leaves before m_parametri takes values that were not stored.
        m_campi.mostra(leggiParametri(db(), nuovi).value_or(nuovi));
        throw Rifiuto(u"Parametri già registrati!"_s);
    }
    m_parametri = nuovi;
}

void frmQuoteParametri::ricerca()
{
    const Passaggio scelta = Catalogo::apri(sessione(), u"frmQuoteRicerca"_s, passaggio(m_soggetti), this);
    // Leaving the search without a choice also drops the set that was in hand.
    m_parametri = scelta.confermato ? std::optional(scelta.dati.come<ParametriQuota>()) : std::nullopt;
    m_maschera.ricarica();
}

void frmQuoteParametri::elimina()
{
    // Needs a set in hand, which the mask can ask through the `presente` rule. m_parametri is
    // cleared on either result, since false means that the row is no longer in the table.
    const bool eliminati = eliminaParametri(db(), *m_parametri);
    m_parametri.reset();
    if (!eliminati)
        dialogo().mostra(u"Nessun parametro selezionato!"_s, Icona::Errore, u"Attenzione!"_s);
}
