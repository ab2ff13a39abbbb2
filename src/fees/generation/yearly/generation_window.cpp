/*
 * Lets the user run a year's fees for one parameter set, shows the run when it already exists, and
 * undoes it on request. The window moves between three phases, and entra() alone turns each phase
 * into enabled or disabled controls. When the user runs the set, esegui() gathers the answers and
 * genera() computes the dues, has the doubtful cases settled and only then writes them. The set in
 * m_parametri may be missing; the action buttons then stay disabled, and the handlers rely on that
 * when they dereference it.
 */
#include "core/operations.h"
#include "core/window.h"
#include "fees/generation/yearly/age_bands.h"
#include "fees/generation/yearly/payers.h"
#include "fees/generation/yearly/rates.h"
#include "fees/generation/yearly/run_fields.h"
#include "platform/values/long_work.h"
#include "platform/values/short_list.h"
#include "registers/common/status/distant_day.h"
#include "ui/progress.h"

using namespace Quote;

// Runs a set, shows its run and undoes it. Opened with the subjects, and with the set that frmQuoteRicerca handed back.
class frmQuoteGenerazione : public Finestra
{
public:
    frmQuoteGenerazione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // Nuova has open fields and can be run; InCorso locks everything and shows the bar; Emessa
    // shows a stored run with its fields locked.
    enum Fase { Nuova, InCorso, Emessa };

    void CaricaElaborazione();
    void entra(Fase fase);
    void esegui();
    std::optional<int> genera(Emissione emissione); // for how many; nothing when it was stopped
    void elenca(const QString &titolo, const QString &premessa, const QStringList &esclusi);
    bool accettaScoperti(const QStringList &scoperti);
    void escludiAddebitati(const ParametriQuota &parametri, std::vector<Dovuta> &annuali);
    void elimina();
    void nuovo();

    const Soggetti m_soggetti;
    // Empty when the window was opened without a set. entra() tests it before enabling a button
    // whose handler reads it.
    std::optional<ParametriQuota> m_parametri;
    CampiEmissione m_campi;
    CampoCifre *m_anno = new CampoCifre(u"anno"_s);
    QLabel *m_tipo = conNome(u"Pantipo"_s, new Scritta);
    QLabel *m_albo = conNome(u"collegio"_s, new Scritta);
    QLabel *m_descrizione = conNome(u"desquota"_s, new Scritta);
    QProgressBar *m_avanzamento = conNome(u"cerchio"_s, new QProgressBar);
    QPushButton *m_esegui = pulsante(u"Esegui"_s, u"&Esegui"_s, [this] { esegui(); });
    QPushButton *m_elimina = pulsante(u"Elimina"_s, u"E&limina"_s, [this] { elimina(); });
    QPushButton *m_nuovo = pulsante(u"Nuovo"_s, u"&Nuovo"_s, [this] { nuovo(); });
};

static const Catalogo::Voce<frmQuoteGenerazione> voce(u"frmQuoteGenerazione", Area::Quote);

frmQuoteGenerazione::frmQuoteGenerazione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_soggetti(soggettiDi(apertura)), m_campi(sessione, m_soggetti)
{
    // Indexed by the numeric value of m_soggetti, so the texts must keep the order of that enum,
    // and a new value there needs a text here.
    const QStringList chi{u"Iscritti Ravi"_s, u"Elenco Speciale"_s, u"Praticanti"_s, u"Società tra Professionisti"_s};
    setWindowTitle(sessione.collegio.nome + u" - Attribuzione quote "_s + chi[int(m_soggetti)]);
    m_anno->soloLettura(true);
    const Quadro scelti{{{u"Anno di competenza", m_anno}, {u"Tipo di Emissione Quote", m_tipo}, {u"Ravi", m_albo}}};
    disponi(this, Colonna{
                      Gruppo{u"Parametri Quote", Colonna{scelti, m_descrizione}},
                      m_campi.modulo(),
                      Spazio{},
                      Pulsanti{{m_elimina, m_nuovo, m_avanzamento}, {m_esegui, uscita(u"esci"_s, u"&Uscita!"_s)}},
                  });
    m_campi.avvia();
    // A window opened in 2024 proposes 2025. CaricaElaborazione() overwrites this with the set's
    // own year when a set was handed over.
    m_anno->impostaIntero(dialogo().oggi().year() + 1);
    entra(Nuova);
    if (apertura.dati.vuoti())
        return;
    m_parametri = apertura.dati.come<ParametriQuota>();
    CaricaElaborazione();
}

void frmQuoteGenerazione::CaricaElaborazione()
{
    m_anno->impostaIntero(m_parametri->ambito.anno);
    m_tipo->setText(DescrizioneTipoRuolo(m_parametri->tipo));
    m_albo->setText(nomeAlbo(db(), m_parametri->ambito.nrAlbo));
    m_descrizione->setText(m_parametri->descrizione());
    // The stored run decides the phase: if there is one its values are shown and locked, otherwise
    // values are proposed from the set and stay editable.
    const auto emessa = leggiEmissione(db(), *m_parametri);
    emessa ? m_campi.mostra(*emessa) : m_campi.proponi(*m_parametri);
    entra(emessa ? Emessa : Nuova);
}

void frmQuoteGenerazione::entra(Fase fase)
{
    // Without a set or without the right to modify, the three buttons stay disabled in every
    // phase.
    const bool permesso = m_parametri && sessione().utente.puo(Area::Quote, Modificare);
    m_campi.abilita(fase == Nuova);
    m_esegui->setEnabled(permesso && fase == Nuova);
    m_elimina->setEnabled(permesso && fase == Emessa);
    m_nuovo->setEnabled(permesso && fase == Emessa);
    m_avanzamento->setValue(0);
    m_avanzamento->setVisible(fase == InCorso);
}

// After an unexpected error, and after a run by age bands, the window stays locked.
void frmQuoteGenerazione::esegui()
{
    // Members never stop here, because nessunIscritto() has a message for trainees and companies
    // only.
    if (const QString nessuno = nessunIscritto(db(), m_soggetti); !nessuno.isEmpty()) {
        dialogo().mostra(nessuno, Icona::Errore, u"Attenzione!"_s);
        return reject();
    }
    // Asked before the questions, so that nobody answers them for a set that has already been run.
    // genera() asks again just before computing.
    verificaNonEmessa(db(), *m_parametri);
    Emissione emissione = m_campi.leggi(*m_parametri);
    for (CampoData *scadenza : m_campi.dateScadenza()) {
        // For the fees of 2025 a date in 2026 passes without a question, while one in 2027 has to
        // be confirmed.
        if (scadenza->data().year() > m_parametri->ambito.anno + 1) // the last instalment may fall due a year later
            confermaLontane(dialogo(), {scadenza});
    }
    // Giving up here leaves before the phase changes, so the fields keep what was typed and remain
    // open.
    const auto ruolo = chiediRuolo(sessione(), emissione.tipoPagamento, {.anno = m_anno->text()}, this);
    if (!ruolo)
        return;
    emissione.ruolo = *ruolo;
    entra(InCorso);
    // This run replaces genera() altogether, with its own questions and summary; here only the bar
    // is set, to full or to empty.
    if (perFasceDiEta(sessione(), m_soggetti))
        return m_avanzamento->setValue(genera_quote_QZA_04(sessione(), emissione) ? 100 : 0);
    const std::optional<int> addebitati = genera(emissione);
    // An optional that holds 0 is still true: a run that charged nobody counts as done, and only
    // an empty one reopens the fields.
    entra(addebitati ? Emessa : Nuova);
    if (addebitati)
        dialogo().mostra(u"Generazione quote eseguita\nNominativi: %1"_s.arg(*addebitati));
    else
        dialogo().mostra(u"Generazione quote interrotta"_s, Icona::Errore);
}

// Takes its own copy of the emission because the roll may be filled in halfway. Refusals and
// interruptions are caught here and become an empty result, so that esegui() can unlock the
// window.
std::optional<int> frmQuoteGenerazione::genera(Emissione emissione)
try {
    verificaNonEmessa(db(), emissione.parametri); // another workstation may have run it while a question was open
    Calcolo calcolo = calcolaQuote(sessione(), emissione);
    if (!calcolo.ridotteSenzaImporto.isEmpty())
        dialogo().mostra(u"Le quote ridotte non verranno generate. Manca l'importo!\n"_s
                             + elencoBreve(calcolo.ridotteSenzaImporto),
                         Icona::Errore, u"ATTENZIONE!"_s);
    // emetti() has not been called yet, so stopping here leaves no dues behind.
    if (!accettaScoperti(calcolo.scoperti))
        return {};
    // Has to precede the question about the roll: tipoARuolo() looks at the dues that are left,
    // and somebody excluded here must not cause that question.
    escludiAddebitati(emissione.parametri, calcolo.annuali);
    if (!aRuolo(db(), emissione.tipoPagamento)) { // a member keeps his own kind
        const auto ruolo = chiediRuolo(sessione(), calcolo.tipoARuolo(db()), {.anno = m_anno->text()}, this);
        proseguiSe(ruolo.has_value());
        emissione.ruolo = *ruolo;
    }
    {
        // The inner block ends the life of this object before the lists below are opened.
        const Clessidra attesa;
        emetti(sessione(), emissione, calcolo.annuali, true,
               [this](int percento) { m_avanzamento->setValue(percento); });
    }
    elenca(u"Praticanti esclusi dalla generazione"_s, {}, calcolo.esclusi);
    elenca(u"Sospesi esclusi dalla generazione"_s, u"La quota, se dovuta, si inserisce in «Estratto Conto».\n"_s,
           calcolo.sospesi);
    // Counted after the exclusions: 100 computed dues less 3 already charged give 97.
    return int(calcolo.annuali.size());
} catch (const Interrotto &) {
    return {};
} catch (const Incompleti &incompleti) {
    // Several people lack data, so the text is too long for a message and gets a window of its
    // own. A single incomplete person arrives at the next handler instead, as Incompleto derives
    // from Rifiuto.
    Catalogo::apri(sessione(), u"frmParametri8"_s, {.testo = incompleti.testo}, this);
    return {};
} catch (const Rifiuto &rifiuto) {
    segnalaErrore(dialogo(), rifiuto, objectName());
    return {};
}

void frmQuoteGenerazione::elenca(const QString &titolo, const QString &premessa, const QStringList &esclusi)
{
    if (!esclusi.isEmpty())
        Catalogo::apri(
            sessione(), u"frmTextBox"_s,
            {.operazione = Operazioni::SolaLettura, .titolo = titolo, .testo = premessa + esclusi.join(u'\n')}, this);
}

// Of a trainee or a company the user is only told.
bool frmQuoteGenerazione::accettaScoperti(const QStringList &scoperti)
{
    const QString titolo = u"Generazione quote"_s;
    // Members are asked about one at a time, and the first No ends the run. An empty list is
    // accepted without a word.
    for (const QString &scoperto : scoperti) {
        if (!iscritti(m_soggetti))
            dialogo().mostra(scoperto, Icona::Avviso, titolo);
        else if (!dialogo().confermaConNo(scoperto + u"\nVuoi proseguire?"_s, titolo, Icona::Avviso))
            return false;
    }
    return true;
}

// Who was registered, or changed register, between two runs may have his due of the year already.
void frmQuoteGenerazione::escludiAddebitati(const ParametriQuota &parametri, std::vector<Dovuta> &annuali)
{
    if (parametri.tipo != u"P" || !iscritti(m_soggetti))
        return;
    const QSet<int> addebitati = giaAddebitati(db(), parametri.ambito.anno);
    const auto addebitato = [&](const Dovuta &dovuta) { return addebitati.contains(dovuta.cdMatr); };
    const auto quanti = std::ranges::count_if(annuali, addebitato);
    // Declining keeps these members in the run, and they are charged again.
    if (quanti > 0
        && dialogo().conferma(u"Iscritti che hanno già la quota per l'anno %1: %2.\n"
                              "Vuoi escluderli dalla generazione?"_s.arg(parametri.ambito.anno)
                                  .arg(quanti),
                              u"Generazione quote"_s))
        std::erase_if(annuali, addebitato);
}

void frmQuoteGenerazione::elimina()
{
    // Checked before the question, so that the user is not asked about a run that cannot be
    // undone.
    verificaAnnullabile(db(), *m_parametri);
    proseguiSe(dialogo().confermaConNo(domandaAnnulla(db(), *m_parametri), u"ATTENZIONE!"_s));
    {
        const Clessidra attesa;
        annullaEmissione(sessione(), *m_parametri);
    }
    // Clears what the deleted run had shown, leaving one blank due date, but keeps the chosen kind
    // of payment for the next attempt.
    m_campi.mostra({.scadenze = {QDate()}, .tipoPagamento = m_campi.tipoPagamento()});
    entra(Nuova);
    dialogo().mostra(u"Eliminazione quote eseguita"_s);
}

void frmQuoteGenerazione::nuovo()
{
    m_anno->impostaIntero(m_anno->intero() + 1);
    m_campi.unAnnoDopo();
    entra(Nuova);
}
