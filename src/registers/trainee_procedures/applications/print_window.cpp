/*
 * Lists the applications waiting for the council, filtered by type, and prints a report of the
 * ticked ones on the chosen printer. A change of type reloads the grid through carica(), and OK
 * calls stampa(), which gathers the row ids of the ticked records and has the report built from
 * them. The window refuses to open when no printer can be chosen.
 */
#include "core/window.h"
#include "prints/data/report_printing.h"
#include "registers/trainee_procedures/applications/application_list.h"
#include "ui/fields.h"
#include "ui/grid.h"

// Prints the ticked ones of the trainees' applications that wait for the council.
class frmStampaPratichePrat : public Finestra
{
public:
    frmStampaPratichePrat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void carica();
    void stampa();

    // The values are lists of type codes parted by a blank, which carica() splits; a new choice
    // has to keep to that form.
    CampoOpzioni *m_tipo = conNome(
        u"optTipo"_s,
        new CampoOpzioni({{u"&Iscrizioni"_s, u"IS"_s}, {u"&Cancellazioni"_s, u"CA"_s}, {u"&Entrambe"_s, u"IS CA"_s}},
                         u"IS CA"_s, Qt::Horizontal));
    Griglia *m_domande = conNome(u"lstDomande"_s, new Griglia({{u"nr_protocollo"_s, u"Num. prot."_s, 18},
                                                               {u"DataElenco"_s, u"Data"_s, 12, Formato::Data},
                                                               {u"cd_tipo_domanda"_s, u"Tipo"_s, 6},
                                                               {u"cd_mot_evento"_s, u"Motivo"_s, 8},
                                                               {u"nome"_s, u"Cognome e Nome"_s, 40}}));
    CampoLista *m_stampante = conNome(u"cmbStampanti"_s, new CampoLista);
    QPushButton *m_stampa = pulsante(u"cmdOK"_s, u"OK"_s, [this] { stampa(); });
};

static const Catalogo::Voce<frmStampaPratichePrat> voce(u"frmStampaPratichePrat", Area::PraticantiPratiche);

frmStampaPratichePrat::frmStampaPratichePrat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Stampa movimenti delibere / domande"_s);
    for (const QString &stampante : dialogo().stampanti())
        m_stampante->aggiungi(stampante, stampante);
    // findText gives -1 when the default printer is not in the list; the first one is then chosen.
    m_stampante->setCurrentIndex(std::max(m_stampante->findText(dialogo().stampantePredefinita()), 0));
    m_domande->modello()->impostaSegnabile(true);
    const auto segna = [this](const QString &nome, const QString &testo, bool tutte) {
        return pulsante(nome, testo, [this, tutte] { m_domande->modello()->segnaTutte(tutte); });
    };
    disponi(
        this,
        Colonna{Gruppo{u"Tipo", Fila{m_tipo, Spazio{}}},
                Gruppo{u"Selezione domande",
                       Colonna{m_domande, Fila{segna(u"cmdSeleziona"_s, u"&Seleziona tutto"_s, true),
                                               segna(u"cmdDeseleziona"_s, u"&Deseleziona tutto"_s, false), Spazio{}}}},
                Gruppo{u"Stampante", m_stampante}, Pulsanti{{}, {m_stampa, uscita(u"cmdAnnulla"_s, u"&Annulla"_s)}}});
    esigi(m_stampante->scelto(), u"E' necessario configurare almeno una stampante"_s, {}, Icona::Errore,
          u"Stampante"_s);
    // The starting choice was made before this connection and reloads nothing, hence the call that
    // follows.
    quando(m_tipo, &CampoOpzioni::cambiata, [this] { carica(); });
    carica();
}

void frmStampaPratichePrat::carica()
{
    // "IS CA" becomes the two values IS and CA, while "IS" stays a list of one.
    const Condizione elenco = DomandePrat::daStampare(QVariant(m_tipo->valore().toString().split(u' ')).toList());
    m_domande->mostra(db(), elenco.testo, elenco.valori);
    // Rows in the list do not mean that one is ticked, so stampa() checks that itself.
    m_stampa->setEnabled(m_domande->righe() > 0);
}

void frmStampaPratichePrat::stampa()
{
    // Ticks are known by position in the grid, but the report wants row ids, so each position is
    // looked up in its record.
    QList<qint64> righe;
    for (const int posto : m_domande->modello()->segnate())
        righe << m_domande->modello()->record(posto).lungo(u"riga");
    esigi(!righe.isEmpty(), u"Selezionare almeno una domanda nell'elenco"_s, m_domande, Icona::Avviso,
          u"Stampa domande"_s);
    Stampe::stampa(sessione(), DomandePrat::report(sessione(), righe), windowTitle(), true, this,
                   m_stampante->currentText());
}
