/*
 * Gives each trainee a life of dated steps and queues them in the agenda, so that they are entered
 * among everyone else's events in the order of their days. A life begins with an application and
 * its approval, which give him his key; steps queued earlier reach that key through a shared
 * pointer. Reports are not planned ahead: a check queues itself again and again and follows the
 * deadline in the trainee's record until he has left or finished. The queued functions hold copies
 * of the Praticantati object, and those copies work on the one Cantiere.
 */
#include "core/operations.h"
#include "registers/common/people/person_key.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "registers/trainee_procedures/applications/decisions.h"
#include "registers/trainee_procedures/events/status_deliberations.h"
#include "registers/trainee_procedures/follow_up/attestations.h"
#include "registers/trainee_procedures/follow_up/checks.h"
#include "registers/trainees/record/informative_data.h"
#include "registers/trainees/record/record.h"
#include "registers/trainees/supervisor/supervisor.h"
#include "registers/trainees/trainee.h"
#include "sample/site.h"

using namespace Operazioni;

namespace {

// What happens to a trainee so many months after his registration.
struct Passo
{
    // A view that doesn't own its text, so it must point to a literal or a constant that outlives
    // the agenda's run.
    QStringView cosa; // a decision, or CA: he leaves, IS: he applies again, ST: he goes to another office
    int mesi = 0;
    // Counted from the registration like mesi, not from the event: 13 and 18 mean an interruption
    // that begins in month 13 and is planned to last five months. 0 means no planned end.
    int mesiFine = 0; // planned end of an interruption or a suspension
    QStringView motivo = {};
    QStringView nota = {};
};

struct Vita
{
    // In months before oggi. A step with a larger mesi than this would fall after oggi and not
    // happen.
    int mesiFa; // when he was registered
    std::vector<Passo> passi = {};
    bool trasferito = false;
};

// Lives handed out by position, so the first trainees get them and a small sample has just the
// first few. Within a life the steps depend on each other: a resumption needs the interruption
// before it, and IS needs the CA.
const std::vector<Vita> particolari{
    {9},
    {11, {}, true},
    {14, {{InterruzionePratica, 12, 0, u"02"}}},
    {16, {{InterruzionePratica, 13, 18, u"03"}}},
    {15, {{InterruzionePratica, 7, 9, u"09", u"Corso all'estero"}, {RipresaPratica, 9}, {u"ST", 12}}},
    {13, {{SospensionePratica, 11, 15, {}, u"Mancata consegna della relazione"}}},
    {17, {{SospensionePratica, 5, 9, {}, u"Mancata consegna della relazione"}, {RevocaSospensione, 8}}},
    {30, {{FinePratica, 18}}},
    {34,
     {{InterruzionePratica, 4, 0, u"01"},
      {RipresaPratica, 6},
      {InterruzionePratica, 9, 10, u"02"},
      {RipresaPratica, 10},
      {FinePratica, 22}}},
    {22, {{u"CA", 10}}},
    {26, {{u"CA", 15}}, true},
    {24, {{u"CA", 7}, {u"IS", 12}}},
};

// They apply, begin at an office, hand in their reports, stop and go on as the office enters it.
class Praticantati
{
public:
    explicit Praticantati(Cantiere &cantiere) : m(cantiere) { }
    void prepara() const;

private:
    using Chiave = std::shared_ptr<int>; // he has none until he applies

    void vive(const Vita &vita) const;
    int presenta(const QVariantMap &persona, bool trasferito, QDate giorno) const;
    void iscrivi(int &chiave, const QVariantMap &persona, bool trasferito, QDate giorno) const;
    void accade(int &chiave, const Passo &passo, const QVariantMap &persona, QDate giorno) const;
    void presso(int chiave, QDate dal, QVariantMap altro = {}) const;
    void attendeRelazione(const Chiave &chiave, QDate dal, QDate giorno) const;
    void controlli(int chiave, QDate giorno) const;
    QVariantMap anagrafica(QDate inizio) const;

    // Held by reference, so that the copies in the agenda share its counters and its chance. It
    // must still exist when the agenda runs, which it does, since the agenda is part of it.
    Cantiere &m;
};

void Praticantati::prepara() const
{
    for (int i = 0; i < m.misura.praticanti; ++i) {
        // The pattern repeats every 30 trainees: places 0 to 11 take the twelve lives above,
        // places 12 to 29 a plain one without steps. Trainee 30 starts again with the first life.
        const size_t posto = size_t(i) % 30;
        vive(posto < particolari.size() ? particolari[posto] : Vita{m.caso.tra(1, 17)});
    }
    for (const int giorni : {5, 10}) { // have applied and wait for the council
        const QDate giorno = m.misura.oggi.addDays(-giorni);
        // The person is invented only when the day comes, and the key that presenta() returns is
        // dropped: no decision follows, so the application stays open.
        m.agenda.il(giorno, [=, *this] { presenta(anagrafica(giorno), false, giorno); });
    }
}

void Praticantati::vive(const Vita &vita) const
{
    // With oggi on 16 March 2026, a mesiFa of 9 gives 16 June 2025. Where the month is too short,
    // addMonths takes its last day.
    const QDate inizio = m.misura.oggi.addMonths(-vita.mesiFa);
    const QVariantMap persona = anagrafica(inizio);
    // One number shared by all the steps of this life. It is 0 until iscrivi() fills it on the
    // first day, and a new application replaces it, so a step has to read it when it runs and not
    // when it is queued.
    const Chiave chiave = std::make_shared<int>(0);
    // The captures are copies, of vita too, although it is a reference here: the caller's Vita may
    // be a temporary that is gone long before the agenda runs. iscrivi() has to come first,
    // because the report check reads the record under the new key.
    m.agenda.il(inizio, [=, *this] {
        iscrivi(*chiave, persona, vita.trasferito, inizio);
        attendeRelazione(chiave, inizio, inizio);
    });
    for (const Passo &passo : vita.passi) {
        const QDate giorno = inizio.addMonths(passo.mesi);
        m.agenda.il(giorno, [=, *this] { accade(*chiave, passo, persona, giorno); });
    }
}

int Praticantati::presenta(const QVariantMap &persona, bool trasferito, QDate giorno) const
{
    return DomandePrat::SalvaDomandaIscrizione(m.db,
                                               {persona,
                                                {{u"cd_data_pres"_s, giorno},
                                                 {u"dt_protocollo"_s, giorno},
                                                 {u"nr_protocollo"_s, m.protocollo(giorno)},
                                                 {u"fl_prov"_s, trasferito},
                                                 {u"cd_sg_prov_collegio"_s, u"MO"_s},
                                                 {u"titolo_studio"_s, u"I.T.G. DELLE TORRI"_s},
                                                 {u"tribunale"_s, u"BOLOGNA"_s},
                                                 {u"cd_allegato3"_s, true},
                                                 {u"cd_allegato6"_s, m.caso.ogni(4)}, // certifies it himself
                                                 {u"cd_allegato9"_s, true}}},
                                               false);
}

void Praticantati::iscrivi(int &chiave, const QVariantMap &persona, bool trasferito, QDate giorno) const
{
    // Applying gives him an applicant's key, twenty days before the decision. It serves only to
    // find the application; the trainee's own key is a new one.
    const int richiedente = presenta(persona, trasferito, giorno.addDays(-20));
    const qint64 domanda =
        m.db.valore(u"SELECT rowid FROM tb_domande_prat WHERE nr_collegio = ?"_s, richiedente).toLongLong();
    // Written through the reference into the life's shared key, so the steps that run later find
    // him under it.
    chiave = ChiavePersona::nuova(m.db, u"P");
    DomandePrat::DeliberaIscrizione(m.sessione, domanda, chiave, giorno, giorno);
    // Has to follow the decision, since presso() reads the trainee's record under the new key.
    presso(chiave, giorno,
           {{u"dt_inizio_pratica"_s, giorno}, {u"nr_libretto"_s, QString::number(chiave)}, {u"dt_libretto"_s, giorno}});
    controlli(chiave, giorno);
}

void Praticantati::accade(int &chiave, const Passo &passo, const QVariantMap &persona, QDate giorno) const
{
    // The three short codes are handled here; other values go on to EventiPrat::registra as the
    // name of an operation.
    if (passo.cosa == u"IS") {
        // Whoever comes back does so with the same personal data but a new application and a new
        // key, and not as a transfer, even if he first came as one.
        iscrivi(chiave, persona, false, giorno);
    } else if (passo.cosa == u"ST") {
        presso(chiave, giorno);
    } else if (passo.cosa == u"CA") {
        const QDate presentata = giorno.addDays(-15);
        const qint64 domanda = DomandePrat::SalvaDomandaCancellazione(m.db, chiave,
                                                                      {{u"cd_mot_evento"_s, u"RI"_s},
                                                                       {u"cd_data_pres"_s, presentata},
                                                                       {u"dt_protocollo"_s, presentata},
                                                                       {u"nr_protocollo"_s, m.protocollo(presentata)}});
        DomandePrat::DeliberaCancellazione(m.sessione, domanda, giorno, giorno);
    } else {
        // Both counts start at the registration, so their difference runs from giorno: 7 and 9
        // give an end two months later. Without a planned end the date stays null.
        const QDate fine = passo.mesiFine ? giorno.addMonths(passo.mesiFine - passo.mesi) : QDate();
        EventiPrat::registra(m.sessione, {.operazione = passo.cosa.toString(),
                                          .cdMatr = chiave,
                                          .data = giorno,
                                          .dal = giorno,
                                          .al = fine,
                                          .motivo = passo.motivo.toString(),
                                          .nota = passo.nota.toString()});
    }
}

// Begins at the office of a member who has one.
void Praticantati::presso(int chiave, QDate dal, QVariantMap altro) const
{
    // Looks for members as they stand on the day the agenda has reached, so one with an office
    // must have been registered by then. The fixed order lets the same draw pick the same member.
    const auto titolari = m.db.tutte(u"SELECT cd_matr FROM ragioniere WHERE cd_stato_attuale = 'IS' AND "
                                     "ds_ind_studio <> '' ORDER BY cd_matr LIMIT 200"_s);
    Record letto = Praticanti::leggi(m.db, chiave);
    // Merged into altro, which is a copy of the caller's map; where both have a field, the
    // member's value wins.
    altro.insert(Praticanti::professionistaIscritto(m.db, m.caso.uno(titolari).intero(0)));
    altro[u"studio_prof"_s] = true;
    // Saved before the change of office is registered, because that call gets only the key and the
    // day, not the office.
    Praticanti::salvaScheda(m.sessione, letto, altro);
    Praticanti::registraCambioStudio(m.db, chiave, dal);
}

// Each report comes a week after its period has ended. "dal" is where the next one begins.
void Praticantati::attendeRelazione(const Chiave &chiave, QDate dal, QDate giorno) const
{
    const Record praticante = Praticanti::leggi(m.db, *chiave);
    const QString stato = praticante.testo(u"cd_stato_corr");
    // Ends the chain: nothing more is queued for him.
    if (stato == u"CA" || stato == u"FP")
        return;
    const QDate scadenza = praticante.data(u"dt_scadenza_relazione");
    const QDate arrivo = scadenza.addDays(8);
    // While he is interrupted or suspended no report is taken, but the check goes on so that it
    // notices when he resumes.
    const bool attesa = scadenza.isValid() && stato == u"IS";
    if (attesa && arrivo <= giorno) {
        AttestatiPrat::salva(m.sessione, *chiave, 0,
                             {{u"cd_mot_evento"_s, u"P"_s},
                              {u"dt_delibera"_s, dal},
                              {u"dt_finale"_s, scadenza},
                              {u"dt_evento"_s, giorno},
                              {u"nr_protocollo"_s, m.protocollo(giorno)},
                              {u"ds_note"_s, m.caso.ogni(3) ? u"Ottimo"_s : u"Buono"_s}});
        // The next period begins the day after this one: a report up to 30 June leaves dal at 1
        // July.
        dal = scadenza.addDays(1);
    }
    // Example: with a deadline of 30 June, a check on 16 June queues itself for 8 July; there it
    // saves the report and looks again on 8 August. The new day is later than giorno in both
    // cases, so the agenda moves on and the last check is left beyond oggi.
    const QDate poi = attesa && arrivo > giorno ? arrivo : giorno.addMonths(1);
    m.agenda.il(poi, [=, *this] { attendeRelazione(chiave, dal, poi); });
}

void Praticantati::controlli(int chiave, QDate giorno) const
{
    // The key decides, not chance: 7 gets an informative entry and both checks, 8 only the entry,
    // 9 neither. The entry is picked by remainder too, which needs at least one row in voci.
    if (chiave % 3) {
        const auto voci = m.db.tutte(DatiInformativi::voci().testo);
        DatiInformativi::aggiungi(m.db, chiave, voci[size_t(chiave) % voci.size()].testo(u"voce"), {});
    }
    if (chiave % 6 != 1)
        return;
    // Entered on the registration day with dates ahead of it. They don't pass oggi as long as a
    // life began at least a month ago, because a month has 28 days or more and the later check
    // comes after 27.
    ControlliPrat::aggiungi(
        m.sessione, chiave,
        {{u"data_controllo"_s, giorno.addDays(20)}, {u"fl_telefonata"_s, true}, {u"fl_trovato"_s, true}});
    ControlliPrat::aggiungi(m.sessione, chiave,
                            {{u"data_controllo"_s, giorno.addDays(27)},
                             {u"fl_valutazione"_s, true},
                             {u"esito"_s, u"P"_s},
                             {u"note"_s, u"Colloquio in sede: libretto in ordine"_s}});
}

QVariantMap Praticantati::anagrafica(QDate inizio) const
{
    // Between 7300 and 10220 days before he begins, so about 20 to 28 years old. Each call invents
    // someone new, which is why vive() calls this once and hands the result to every step.
    const Persona persona = m.anagrafe.persona(inizio.addDays(-m.caso.tra(20 * 365, 28 * 365)));
    return {{u"ds_cognome"_s, persona.cognome},
            {u"ds_nome"_s, persona.nome},
            {u"cd_sesso"_s, persona.sesso()},
            {u"cd_fiscale"_s, persona.codiceFiscale},
            {u"dt_nascita"_s, persona.nascita},
            {u"ds_luogo_nascita"_s, persona.natoA.nome.left(30)},
            {u"cd_prov_nascita"_s, persona.natoA.provincia},
            {u"cd_sta_nascita"_s, u"ITA"_s},
            {u"cd_stato_civ"_s, 1},
            {u"cd_titolo"_s, 0},
            {u"ds_ind_res"_s, persona.casa.indirizzo},
            {u"ds_com_res"_s, persona.casa.comune.nome.left(30)},
            {u"cd_cap_res"_s, persona.casa.comune.cap},
            {u"cd_prov_res"_s, persona.casa.comune.provincia},
            {u"ds_tel_res"_s, persona.casa.telefono},
            {u"ds_internet"_s, persona.email},
            {u"ds_legalmail"_s, persona.pec},
            {u"fl_recapito_pr"_s, u"2"_s}};
}

} // namespace

void preparaPraticanti(Cantiere &cantiere)
{
    // The object is gone after this line; the queued steps go on with their own copies of it.
    Praticantati(cantiere).prepara();
}
