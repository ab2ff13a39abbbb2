/*
 * Lets the user enter or correct one decision about a traineeship, with a single form for six
 * operations. partenza settles the operation and the starting values before the window is built;
 * the constructor and disponiFinestra then lock, show or hide fields by operation. On saving, the
 * fields are gathered into a Delibera, checked and passed to EventiPrat, which does the writing. A
 * nonzero row in the passage is the one thing that tells a correction from a new decision. The
 * recomputed end date waits in a member until concludi reports it.
 */
#include "core/operations.h"
#include "core/refusal_title.h"
#include "registers/common/status/distant_day.h"
#include "registers/trainee_procedures/events/event_writer.h"
#include "registers/trainee_procedures/events/status_deliberations.h"
#include "registers/trainee_procedures/window_parts.h"
#include "registers/trainees/trainee.h"

using namespace Operazioni;
using namespace PratichePrat;
using EventiPrat::Delibera;

namespace {

const QString dataErrata = u"La data digitata non e' corretta !"_s;

QString titoloDi(const QString &operazione)
{
    // The keys are also the list of operations the window accepts: an unknown one gives an empty
    // title, and the constructor refuses it.
    static const QHash<QString, QString> titoli{{InterruzionePratica, u"Interruzione Pratica"_s},
                                                {RipresaPratica, u"Ripresa Pratica"_s},
                                                {SospensionePratica, u"Delibera di Sospensione"_s},
                                                {RevocaSospensione, u"Revoca provvedimento disciplinare"_s},
                                                {FinePratica, u"Fine Pratica"_s},
                                                {EsperienzaFormativa, u"Esperienza Formativa - Corso"_s}};
    return titoli.value(operazione);
}

// The decision to correct, where the opener names its event; else a new one, with the first motive. What ends a pause
// shows why that began, and needs one.
Delibera partenza(const Sessione &sessione, const Passaggio &apertura)
{
    Database &db = sessione.db;
    Delibera nuova{.operazione = apertura.operazione, .cdMatr = apertura.cdMatr, .motivo = u"01"_s};
    // Asked here so that the user is refused before typing anything; cambiaStato asks again when
    // saving, as the state may have changed while the window was open.
    if (!apertura.riga)
        EventiPrat::esigiInCorso(db, apertura.cdMatr, apertura.operazione);
    if (!apertura.riga && (nuova.operazione == RipresaPratica || nuova.operazione == RevocaSospensione)) {
        const Record pausa = EventiPrat::pausaAperta(sessione, apertura.cdMatr, apertura.operazione);
        // With an interruption of motive 09 the new resumption starts with 09 as well, and that is
        // what makes disponiFinestra show the note.
        nuova.motivo = pausa.testo(u"cd_mot_evento");
        nuova.nota = pausa.testo(u"ds_note");
    }
    if (!apertura.riga)
        return nuova;
    // An event that is no known decision gives an empty optional; the dereference below relies on
    // proseguiSe not returning in that case.
    const auto delibera = EventiPrat::deliberaDi(EventiPrat::leggi(db, apertura.cdMatr, apertura.riga));
    proseguiSe(delibera.has_value());
    return *delibera;
}

} // namespace

// A decision on the course of a traineeship: a new one of the operation (delibpra), or the correction of the one whose
// event's row it is given (delibpra2).
class delibpra : public Finestra
{
public:
    delibpra(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // A fold over the arguments: e(A, B) is true when the operation is either of them. It reads
    // m_letta, so it may be called only once that is initialised.
    bool e(const auto &...operazioni) const { return ((m_letta.operazione == operazioni) || ...); }
    bool corregge() const { return apertura().riga != 0; }
    Maschera::Regole regole();
    void disponiFinestra();
    void carica();
    void adattaMotivo();
    void salva();
    void concludi();

    // The decision as it was on opening. Edits live in the fields alone; operation and trainee are
    // taken from here again on saving.
    const Delibera m_letta;
    const Record m_praticante;
    CampoData *m_data = conNome(u"datadelibera"_s, new CampoData);
    CampoData *m_dal = conNome(u"datada"_s, new CampoData);
    CampoData *m_al = conNome(u"dataal"_s, new CampoData);
    CampoNumero *m_giorni = conNome(u"giorni"_s, new CampoNumero(2));
    CampoOpzioni *m_motivo =
        conNome(u"esito"_s, new CampoOpzioni(EventiPrat::motiviInterruzione(), {}, Qt::Horizontal));
    CampoTesto *m_nota = conNome(u"motivoa"_s, new CampoTesto);
    // Each pair is a label and the code stored for it. mesiConsentiti turns S into 9 months and N
    // into 3; with nothing chosen no limit applies.
    CampoOpzioni *m_giustificato = conNome(
        u"giustificato"_s,
        new CampoOpzioni({{u"Sì (massimo 9 mesi)"_s, u"S"_s}, {u"No (massimo 3 mesi)"_s, u"N"_s}}, {}, Qt::Horizontal));
    // Set by salva and read by concludi; it stays as constructed when a correction changed
    // nothing.
    Tirocinio::FineRicalcolata m_fine;
    // Must stay after m_letta and the fields: its initialiser calls regole, which reads the
    // operation and hands over m_data and m_dal.
    Maschera m_maschera;
};

// Both names build the same class, and nothing in it looks at which one was used.
static const Catalogo::Voce<delibpra> nuova(u"delibpra", Area::PraticantiPratiche);
static const Catalogo::Voce<delibpra> correzione(u"delibpra2", Area::PraticantiPratiche);

// partenza runs in the initialiser list and may refuse, in which case no field is laid out and no
// title is set.
delibpra::delibpra(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_letta(partenza(sessione, apertura)),
      m_praticante(Praticanti::leggi(sessione.db, apertura.cdMatr)),
      m_maschera(this, regole())
{
    // A correction gets its operation from deliberaDi, which returns only ones that have a title,
    // so this concerns new decisions opened with an unknown operation.
    esigi(!titoloDi(m_letta.operazione).isEmpty(), u"Delibera di tipo sconosciuto: "_s + m_letta.operazione);
    if (apertura.titolo.isEmpty())
        setWindowTitle(titoloDi(m_letta.operazione));
    for (Campo *campo : std::initializer_list<Campo *>{m_data, m_dal, m_al, m_giorni, m_giustificato})
        m_maschera.inModifica(campo);
    // A resumption shows why the pause began but writes neither the motive nor the note, so both
    // are read-only for it. The cast gives the two branches of the conditional the same type,
    // void.
    for (Campo *campo : std::initializer_list<Campo *>{m_motivo, m_nota})
        e(RipresaPratica, RevocaSospensione) ? campo->soloLettura(true) : void(m_maschera.inModifica(campo));
    for (CampoData *campo : {m_data, m_dal, m_al})
        campo->seErrato(dataErrata);
    m_giustificato->setToolTip(u"Art. 6 DPR137/2012, comma 7"_s);
    intitolaRifiutiAllEnte(*this);
    disponiFinestra();
    quando(m_motivo, &CampoOpzioni::cambiata, [this] { adattaMotivo(); });
    m_maschera.avvia();
}

Maschera::Regole delibpra::regole()
{
    // A correction closes after saving, a new decision stays on view.
    return {.area = Area::PraticantiPratiche,
            .blocco = {u"praticante"_s, apertura().cdMatr},
            .subito = Modo::Modifica,
            .poi = corregge() ? Maschera::Poi::Chiude : Maschera::Poi::Vista,
            .comandi = comandiModulo(u"SSCommand1"_s, u"&Esci"_s),
            .obbligatori = {{m_data, dataErrata}, {m_dal, dataErrata}},
            .carica = [this] { carica(); },
            .salva = [this] { salva(); },
            .eseguita = e(EsperienzaFormativa) ? u"Operazione terminata correttamente!"_s
                                               : u"Operazione terminata correttamente !"_s,
            .salvato = [this] { concludi(); }};
}

void delibpra::disponiFinestra()
{
    // The two groups are named so that their frames can still be reached and hidden once the
    // layout is built.
    const Gruppo motivazioni{u"Motivazioni", m_motivo};
    const Gruppo giustificazione{u"Giustificato motivo", m_giustificato};
    // A number of zero or below is shown as a dash.
    const int cdMatr = apertura().cdMatr;
    disponi(this, Colonna{Intestazione{
                              {u"Cognome", valoreFisso(u"icognome"_s, m_praticante.testo(u"ds_cognome"))},
                              {u"Nome", valoreFisso(u"inome"_s, m_praticante.testo(u"ds_nome"))},
                              {u"Num. Iscr.", valoreFisso(u"ialbo"_s, cdMatr > 0 ? QString::number(cdMatr) : u"-"_s)}},
                          Gruppo{u"Estremi della delibera", Modulo{{u"&Data della delibera", m_data},
                                                                   {u"Da&l", m_dal},
                                                                   {u"Al", m_al},
                                                                   {u"&Giorni riconosciuti", m_giorni}}},
                          giustificazione, motivazioni, Modulo{{u"&Motivo", m_nota}}, Spazio{}, m_maschera.pulsanti()});
    // Of a resumption only the day from which it runs is kept with the event.
    mostraRiga(m_data, !e(SospensionePratica) && !(corregge() && e(RipresaPratica, RevocaSospensione)));
    // A resumption and the end of a traineeship have a single day of effect, entered as the first
    // day, so they get no last day.
    mostraRiga(m_al, e(InterruzionePratica, SospensionePratica, EsperienzaFormativa));
    mostraRiga(m_giorni, e(EsperienzaFormativa));
    // A new resumption shows the note only if the interruption had motive 09, since interruzione
    // stores an empty note for the others: after IN03 the row is hidden, after IN09 it is shown.
    mostraRiga(m_nota, e(InterruzionePratica, SospensionePratica, EsperienzaFormativa)
                           || (!corregge() && (e(RevocaSospensione) || m_letta.motivo == u"09")));
    // When a resumption is corrected its own motive is RI, which is not among these options, so
    // the group is hidden.
    motivazioni.riquadro()->setVisible(e(InterruzionePratica) || (e(RipresaPratica) && !corregge()));
    // Asked only when an interruption is recorded: correggi does not write the answer and
    // deliberaDi does not read it back.
    giustificazione.riquadro()->setVisible(e(InterruzionePratica) && !corregge());
    setMinimumWidth(520);
}

void delibpra::carica()
{
    m_data->impostaData(m_letta.data);
    m_dal->impostaData(m_letta.dal);
    m_al->impostaData(m_letta.al);
    m_motivo->imposta(m_letta.motivo);
    m_nota->imposta(m_letta.nota);
    // Called directly, so the note is in the right state after loading even if setting the motive
    // brought no change.
    adattaMotivo();
}

void delibpra::adattaMotivo()
{
    // In an interruption only motive 09 takes free text. Switching from 09 to another motive
    // empties the note, so text typed there is lost and cannot be saved beside a motive it does
    // not belong to.
    const bool libero = !e(InterruzionePratica) || m_motivo->valore() == u"09"_s;
    m_nota->setEnabled(libero);
    if (!libero)
        m_nota->clear();
}

void delibpra::salva()
{
    // Fields that are hidden for this operation are gathered too; attoDi picks the ones that
    // count.
    const Delibera delibera{.operazione = m_letta.operazione,
                            .cdMatr = m_letta.cdMatr,
                            .data = m_data->data(),
                            .dal = m_dal->data(),
                            .al = m_al->data(),
                            .motivo = m_motivo->valore().toString(),
                            .nota = m_nota->testo(),
                            .giustificato = m_giustificato->valore().toString(),
                            .giorni = m_giorni->valore().toDouble()};
    // An empty end is allowed, as an interruption may be open. The same day for beginning and end
    // passes: from 5 May to 5 May is one day.
    esigi(!m_al->scrivibile() || m_al->vuoto() || delibera.al >= delibera.dal, dataErrata, m_al);
    esigi(!e(EsperienzaFormativa) || delibera.giorni != 0, u"I giorni di riconoscimento non sono stati inseriti!"_s,
          m_giorni);
    confermaLontane(dialogo(), {m_data, m_dal});
    // Zero means within the limit or no answer given, and then nothing is asked. Otherwise the
    // number found is the limit quoted in the question.
    if (const int mesi = EventiPrat::mesiSuperati(delibera))
        proseguiSe(dialogo().conferma(
                       u"Attenzione, l'interruzione supera i %1 mesi previsti dalla legge; confermi?"_s.arg(mesi), {},
                       Icona::Avviso),
                   m_al);
    // A correction in which no field was changed writes nothing.
    if (!corregge())
        m_fine = EventiPrat::registra(sessione(), delibera);
    else if (m_maschera.cambiata())
        m_fine = EventiPrat::correggi(sessione(), apertura().riga, delibera);
}

void delibpra::concludi()
{
    m_fine.riferisci(dialogo());
    // The conditions are tried in turn, so the question is put only after a new end of traineeship
    // and only if frm04 can be opened.
    if (corregge() || !e(FinePratica) || !Catalogo::apribile(sessione(), u"frm04"_s)
        || !dialogo().conferma(u"Vuoi stampare il certificato di fine pratica?"_s))
        return;
    // numero is held at zero or above, while cdMatr keeps the trainee's real key even when it is
    // negative.
    Catalogo::apri(sessione(), u"frm04"_s,
                   {.classe = u"P"_s,
                    .cdMatr = m_letta.cdMatr,
                    .numero = std::max(m_letta.cdMatr, 0),
                    .nominativo = Praticanti::nominativo(m_praticante)},
                   this);
}
