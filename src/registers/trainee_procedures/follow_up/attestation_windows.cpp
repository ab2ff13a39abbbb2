/*
 * Provides the form that enters or corrects a trainee's attestation, and a read-only window with
 * the outcome of the last one. In the form the fields of m_campi are tied to columns of
 * status_praticante, and Maschera calls back carica and salva. The row in apertura() decides
 * between a correction and a new event. The judgement isn't tied to a column field: both windows
 * read it from ds_note, and the form puts it back there before AttestatiPrat::salva stores the
 * values.
 */
#include "registers/common/status/distant_day.h"
#include "registers/trainee_procedures/events/event_writer.h"
#include "registers/trainee_procedures/follow_up/attestations.h"
#include "registers/trainee_procedures/window_parts.h"
#include "registers/trainees/trainee.h"

using namespace PratichePrat;

namespace {

const QString dataErrata = u"Data non valida!"_s;

// A new attestation of the trainee, or the one whose event's row it is given.
class relprat : public Finestra
{
public:
    relprat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    Elemento scadenza();
    Elemento attestato();
    void carica();
    void salva();

    CampiTabella m_campi;
    // Tick and choice together stand for the one column ds_note, so they are outside m_campi and
    // carica and salva convert them by hand.
    CampoSpunta *m_giudicato = conNome(u"selgiudizio"_s, new CampoSpunta(u"&Giudizio"_s));
    CampoOpzioni *m_giudizio = conNome(u"giudizio"_s, new CampoOpzioni(AttestatiPrat::giudizi(), {}, Qt::Horizontal));
    Maschera m_maschera;
};

const Catalogo::Voce<relprat> voceAttestato(u"relprat", Area::Praticanti);

relprat::relprat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_campi(sessione.schema.tabella(u"status_praticante")),
      m_maschera(this,
                 {.area = Area::Praticanti,
                  .campi = {&m_campi},
                  .blocco = {u"praticante"_s, apertura.cdMatr},
                  .subito = Modo::Modifica,
                  .poi = Maschera::Poi::Chiude,
                  .comandi = comandiModulo(),
                  .obbligatori = {{u"dataric"_s, dataErrata}, {u"mskDal"_s, dataErrata}, {u"mskAl"_s, dataErrata}},
                  .carica = [this] { carica(); },
                  .salva = [this] { salva(); },
                  .eseguita = u"Operazione correttamente eseguita !"_s})
{
    setWindowTitle(sessione.collegio.nome + u" - GESTIONE ATTESTATI PRATICANTI"_s);
    // scadenza() and attestato() create their fields while this layout is built; the names listed
    // in .obbligatori don't exist earlier, so avvia() has to come after it.
    disponi(this,
            Colonna{scadenza(), Gruppo{u"Attestato", attestato()},
                    Gruppo{u"Giudizio", Fila{m_maschera.inModifica(m_giudicato), m_maschera.inModifica(m_giudizio)}},
                    Spazio{}, m_maschera.pulsanti()});
    // toggled is emitted on a change only, so the initial unticked state has to be applied by
    // hand. Afterwards the signal keeps the two in step, also when carica sets the tick.
    m_giudizio->setEnabled(false);
    connect(m_giudicato, &CampoSpunta::toggled, m_giudizio, &QWidget::setEnabled);
    m_maschera.avvia();
}

Elemento relprat::scadenza()
{
    const Record praticante = Praticanti::leggi(db(), apertura().cdMatr);
    const QDate termine = praticante.data(u"dt_scadenza_relazione");
    auto *sollecitato = conNome(u"cscaduto"_s, new CampoSpunta(u"Inviato sollecito"_s));
    sollecitato->imposta(praticante.valore(u"flag_sollecito"));
    sollecitato->soloLettura(true);
    const Gruppo scaduto{u"Termine per l'invio scaduto !", sollecitato};
    // The box about the expired term appears from the day after the due date; without a due date
    // it stays hidden.
    if (!termine.isValid() || termine >= dialogo().oggi())
        scaduto.riquadro()->hide();
    return Colonna{Intestazione{{u"Cognome e nome", valoreFisso(u"nomecogno"_s, Praticanti::nominativo(praticante))},
                                {u"Data prossima scadenza", valoreFisso(u"datascad"_s, testoData(termine))}},
                   scaduto};
}

Elemento relprat::attestato()
{
    const auto data = [this](const QString &colonna, const QString &nome) {
        auto *campo = m_campi.crea<CampoData>(colonna, nome);
        campo->seErrato(dataErrata);
        return campo;
    };
    auto *presso = new CampoOpzioni({{u"Professionista"_s, u"P"_s}, {u"Azienda"_s, u"A"_s}}, u"P"_s, Qt::Horizontal);
    // The columns have other names than the captions: the period runs from dt_delibera to
    // dt_finale, and dt_evento is the day of receipt. The codes P and A are the ones that
    // modificabile accepts, so what is entered here can be reopened here.
    return Quadro{{{u"Praticantato &svolto presso:", m_campi.usa(u"cd_mot_evento"_s, presso, u"presso"_s)}},
                  {{u"Periodo &dal", data(u"dt_delibera"_s, u"mskDal"_s)}, {u"a&l", data(u"dt_finale"_s, u"mskAl"_s)}},
                  {{u"&Ricevuto in data", data(u"dt_evento"_s, u"dataric"_s)},
                   {u"&Protocollo", m_campi.crea<CampoTesto>(u"nr_protocollo"_s, u"protocollo"_s)}}};
}

void relprat::carica()
{
    // No row means a new attestation, and the fields keep their initial values.
    if (!apertura().riga)
        return;
    const Record evento = EventiPrat::leggi(db(), apertura().cdMatr, apertura().riga);
    // Tested before any field is filled, since these fields fit only a report with motive P or A.
    proseguiSe(AttestatiPrat::modificabile(evento));
    m_campi.mostra(evento);
    // There is no column for the tick: it is derived from whether ds_note has text.
    m_giudicato->setChecked(!evento.testo(u"ds_note").isEmpty());
    m_giudizio->imposta(evento.valore(u"ds_note"));
}

void relprat::salva()
{
    // An existing event left as it was isn't written again, so its dates aren't recalculated
    // either. A new one goes on to the checks below even if nothing was touched.
    if (apertura().riga && !m_maschera.cambiata())
        return;
    QVariantMap valori = m_campi.valori();
    // A period of a single day is accepted; an end before the start is refused and the refusal
    // names the field mskAl.
    esigi(valori[u"dt_finale"_s].toDate() >= valori[u"dt_delibera"_s].toDate(), dataErrata, u"mskAl"_s);
    confermaLontane(dialogo(), {m_campi.campo<CampoData>(u"dt_finale"_s), m_campi.campo<CampoData>(u"dt_evento"_s)});
    const QVariant giudizio = m_giudizio->valore();
    // Without a tick, or with a tick and no choice, ds_note still gets a value and isn't left out
    // of the map, so a correction also removes an earlier judgement.
    valori[u"ds_note"_s] = m_giudicato->isChecked() && !giudizio.isNull() ? giudizio : QVariant(u""_s);
    AttestatiPrat::salva(sessione(), apertura().cdMatr, apertura().riga, valori);
}

// The trainee's last attestation with its judgement.
class esitorel : public Finestra
{
public:
    esitorel(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);
};

const Catalogo::Voce<esitorel> voceEsito(u"esitorel", Area::Praticanti);

esitorel::esitorel(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Esito ultimo attestato ricevuto"_s);
    // Empty when he has handed in none; the window then shows the fixed text and hides the
    // outcome.
    const auto ultimo = AttestatiPrat::ultimo(db(), apertura.cdMatr);
    const QString testo = ultimo ? ultimo->testo(u"ds_mot_evento") + u" (presentato in data "_s
                                       + testoData(ultimo->data(u"dt_evento")) + u')'
                                 : u"Nessun attestato inviato !"_s;
    const QString giudizio = ultimo ? ultimo->testo(u"ds_note") : QString();
    auto *esito = conNome(u"esito"_s, new CampoOpzioni(AttestatiPrat::giudizi(), {}, Qt::Horizontal));
    for (const auto &[nome, codice] : AttestatiPrat::giudizi()) {
        // The first letter is enough because the four judgements begin with O, B, S and N: a note
        // that starts with S selects Sufficiente, and no note can match two.
        if (giudizio.startsWith(nome.front()))
            esito->imposta(codice);
    }
    esito->soloLettura(true);
    const Gruppo riquadro{u"Esito", esito};
    disponi(this,
            Colonna{valoreFisso(u"Tiporel"_s, testo), riquadro, Pulsanti{{}, {uscita(u"esci"_s, u"&Uscita!"_s)}}});
    // Comes after the layout because Qt opens a widget that is made visible without a parent as a
    // window of its own. The test is on the note, so a note that matches no judgement shows the
    // box with nothing selected.
    riquadro.riquadro()->setVisible(!giudizio.isEmpty());
    setMinimumWidth(420);
}

} // namespace
