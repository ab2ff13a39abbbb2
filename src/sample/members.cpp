/*
 * Builds the members of the sample register by replaying their histories as a series of office
 * procedures. prepara gives each member a Vita and a registration date, and vive books one agenda
 * job for each Passo. When its day comes, accade files an application through presenta and has it
 * decided by decidi, or records a suspension directly. The jobs of a member share a key and a
 * register flag, which earlier steps change for the later ones. presentaDomande picks members by
 * their present state, so it needs the booked histories to have been played first.
 */
#include "registers/common/codes/fund_states.h"
#include "registers/members/record/record.h"
#include "registers/procedures/deliberations.h"
#include "registers/procedures/status_upkeep.h"
#include "registers/procedures/suspensions.h"
#include "registers/qualifications/sectors/sectors.h"
#include "sample/site.h"

namespace {

// One event of a member's history. "quando" is the part of the time between his registration and today that has gone
// by.
struct Passo
{
    enum Cosa { Iscritto, Passato, Cancellato, Tornato, Sospeso, Ripreso };

    Cosa cosa;
    // A view, so it must point to text that lasts until the job runs, as the literals below do.
    QStringView motivo = {}; // of the application
    double quando = 0;
    // Zero leaves the suspension without an end date.
    int giorni = 0; // length of a fixed-term suspension
};

struct Vita
{
    bool elenco = false; // begins on the Elenco Speciale
    // By default a plain registration and nothing more, the life of all those that particolari
    // doesn't touch.
    std::vector<Passo> passi{{Passo::Iscritto, u"IS"}};
};

// Every other way that a member's life on the register can go.
const std::vector<Vita> particolari{
    {false, {{Passo::Iscritto, u"TR"}}},
    {false, {{Passo::Iscritto, u"IS"}, {Passo::Cancellato, u"RI", 0.7}}},
    {false, {{Passo::Iscritto, u"IS"}, {Passo::Cancellato, u"TR", 0.6}}},
    {false, {{Passo::Iscritto, u"IS"}, {Passo::Cancellato, u"RA", 0.5}}},
    {false, {{Passo::Iscritto, u"IS"}, {Passo::Cancellato, u"DE", 0.8}}},
    {false, {{Passo::Iscritto, u"IS"}, {Passo::Cancellato, u"IR", 0.9}}},
    {false, {{Passo::Iscritto, u"IS"}, {Passo::Cancellato, u"AN", 0.1}}},
    {false, {{Passo::Iscritto, u"IS"}, {Passo::Cancellato, u"AL", 0.6}}},
    {false, {{Passo::Iscritto, u"IS"}, {Passo::Cancellato, u"RI", 0.3}, {Passo::Tornato, u"RE", 0.6}}},
    {false, {{Passo::Iscritto, u"IS"}, {Passo::Sospeso, {}, 0.95}}},
    {false, {{Passo::Iscritto, u"IS"}, {Passo::Sospeso, {}, 0.999, 180}}},
    {false, {{Passo::Iscritto, u"IS"}, {Passo::Sospeso, {}, 0.6, 60}}}, // has run out by itself
    {false, {{Passo::Iscritto, u"IS"}, {Passo::Sospeso, {}, 0.5}, {Passo::Ripreso, {}, 0.6}}},
    {false, {{Passo::Iscritto, u"IS"}, {Passo::Passato, {}, 0.5}}},
    {false, {{Passo::Iscritto, u"IS"}, {Passo::Passato, {}, 0.4}, {Passo::Passato, {}, 0.7}}},
    {true, {{Passo::Iscritto, u"IS"}}},
    {true, {{Passo::Iscritto, u"IS"}, {Passo::Sospeso, {}, 0.9}}},
    {true, {{Passo::Iscritto, u"IS"}, {Passo::Cancellato, u"RI", 0.8}}},
    {true, {{Passo::Iscritto, u"IS"}, {Passo::Passato, {}, 0.4}}},
};

// The Elenco Speciale pays by tax roll.
QString tipoPagamento(bool elenco)
{
    return elenco ? u"3"_s : u"4"_s;
}

// They are registered, suspended and cancelled as the office does it, one event after the other.
class Iscritti
{
public:
    explicit Iscritti(Cantiere &cantiere) : m(cantiere) { }
    void prepara() const;
    void domandePresentate() const;

private:
    void vive(const Vita &vita, QDate iscrizione) const;
    void accade(int &chiave, bool &elenco, const Passo &passo, const QVariantMap &persona, QDate giorno) const;
    int presenta(Domande::Domanda domanda, QStringView motivo, QDate giorno) const;
    void decidi(int &chiave, QDate giorno) const;
    void scheda(int chiave, const QVariantMap &cambiati) const;
    QVariantMap anagrafica(QDate iscrizione) const;
    void settore(int chiave, const QString &sezione, QDate iscrizione) const;

    Cantiere &m;
};

void Iscritti::prepara() const
{
    const int quanti = m.misura.iscritti;
    // 300 members give 16. They come last and are kept out of the special lives and the shuffle,
    // so the latest registrations have the plain life.
    const int nuovi = quanti / 20 + 1; // the youngest have only just been registered
    std::vector<Vita> vite(static_cast<size_t>(quanti));
    // One set of special lives for each hundred, placed from 0, 100, 200 and so on. With 300
    // members, rounds 0 to 2 place all 19 and round 3 none; with 20 members only 18 fit.
    for (int giro = 0; giro <= quanti / 100; ++giro) {
        for (size_t i = 0; i < particolari.size() && giro * 100 + int(i) + nuovi < quanti; ++i)
            vite[size_t(giro) * 100 + i] = particolari[i];
    }
    // The shuffle spreads the special lives over the years and leaves the newest members where
    // they are. At least one member is needed: with 1, nuovi is 1 and the span is empty.
    std::span anziani(vite.data(), size_t(quanti - nuovi));
    m.caso.mescola(anziani);
    const QDate inizio = m.misura.oggi.addYears(-45);
    const qint64 giorni = inizio.daysTo(m.misura.oggi.addDays(-20));
    // Registrations are evenly spaced over the 45 years, the last one exactly 20 days before
    // today; 300 members come about 55 days apart.
    for (int i = 0; i < quanti; ++i)
        vive(vite[size_t(i)], inizio.addDays(giorni * (i + 1) / quanti));
}

void Iscritti::vive(const Vita &vita, QDate iscrizione) const
{
    // Shared pointers, because the jobs run after vive has returned. All jobs of the member see
    // the same key and register, so the number given at registration reaches a cancellation years
    // later.
    const auto chiave = std::make_shared<int>(0);
    const auto elenco = std::make_shared<bool>(vita.elenco);
    QVariantMap persona = anagrafica(iscrizione);
    persona[u"cd_tip_pagamento"_s] = tipoPagamento(vita.elenco);
    for (const Passo &passo : vita.passi) {
        // For a registration 1000 days ago, 0.6 gives day 600 and 0 the registration day itself.
        // The steps of a Vita must stand in rising order, as each builds on the state left by the
        // one before.
        const QDate giorno = iscrizione.addDays(qint64(double(iscrizione.daysTo(m.misura.oggi)) * passo.quando));
        // passo is captured by value, since the vector it comes from ends with prepara.
        m.agenda.il(giorno, [=, *this] { accade(*chiave, *elenco, passo, persona, giorno); });
    }
}

// An application is dated 20 days before its decision, but both are entered when the day of the
// decision comes.
void Iscritti::accade(int &chiave, bool &elenco, const Passo &passo, const QVariantMap &persona, QDate giorno) const
{
    using Domande::Tipo;
    switch (passo.cosa) {
    case Passo::Iscritto:
        // Until the decision the key is the application's, below zero; decidi replaces it with the
        // member's number.
        chiave = presenta({.elencoSpeciale = elenco, .persona = persona}, passo.motivo, giorno.addDays(-20));
        return decidi(chiave, giorno);
    case Passo::Passato:
        // Filed with the register the member is leaving. The flag turns only afterwards, so that
        // the payment code saved below suits the new one.
        presenta({.tipo = Tipo::Passaggio, .elencoSpeciale = elenco, .cdMatr = chiave}, {}, giorno.addDays(-20));
        elenco = !elenco;
        decidi(chiave, giorno);
        return scheda(chiave, {{u"cd_tip_pagamento"_s, tipoPagamento(elenco)}});
    case Passo::Cancellato:
        presenta({.tipo = Tipo::Cancellazione, .elencoSpeciale = elenco, .cdMatr = chiave}, passo.motivo,
                 giorno.addDays(-20));
        return decidi(chiave, giorno);
    case Passo::Tornato:
        presenta({.tipo = Tipo::Reiscrizione, .elencoSpeciale = elenco, .cdMatr = chiave}, passo.motivo,
                 giorno.addDays(-20));
        return decidi(chiave, giorno);
    case Passo::Sospeso:
    case Passo::Ripreso:
        Sospensioni::registra(m.sessione,
                              {passo.cosa == Passo::Ripreso,
                               chiave,
                               elenco,
                               {{u"dt_istruttoria"_s, giorno},
                                {u"dt_dec_canc"_s, giorno},
                                {u"dt_fine_sosp"_s, passo.giorni ? giorno.addDays(passo.giorni) : QVariant()},
                                {u"dt_protocollo"_s, giorno},
                                {u"nr_protocollo"_s, m.protocollo(giorno)}}});
    }
}

// Fills dati from scratch, so anything a caller put there is lost. Returns the key of the stored
// application, which accade keeps only for a registration.
int Iscritti::presenta(Domande::Domanda domanda, QStringView motivo, QDate giorno) const
{
    // From 2012 a new registration sets attachment 8 in place of 0, 3 and 4; the other types of
    // application keep those three whatever the year.
    const bool autocertifica = domanda.tipo == Domande::Tipo::Iscrizione && giorno.year() >= 2012;
    domanda.dati = {{u"cd_mot_evento"_s, motivo.toString()},
                    {u"cd_data_pres"_s, giorno},
                    {u"dt_protocollo"_s, giorno},
                    {u"nr_protocollo"_s, m.protocollo(giorno)},
                    {u"cd_allegato0"_s, !autocertifica},
                    {u"cd_allegato3"_s, !autocertifica},
                    {u"cd_allegato4"_s, !autocertifica},
                    {u"cd_allegato8"_s, autocertifica}};
    if (autocertifica)
        domanda.dati.insert(
            {{u"titolo_studio"_s, u"UNIVERSITÀ DEGLI STUDI"_s}, {u"abilitazione"_s, u"I.T.I. DEL PORTO"_s}});
    // Registrations and cancellations can both have this motive; only a registration gets the
    // earlier date, one year before the application.
    if (motivo == u"TR") {
        domanda.dati[u"cd_sg_prov_collegio"_s] = u"MO"_s;
        if (domanda.tipo == Domande::Tipo::Iscrizione)
            domanda.dati[u"cd_data_dal"_s] = giorno.addYears(-1);
    }
    return Domande::registra(m.db, domanda);
}

void Iscritti::decidi(int &chiave, QDate giorno) const
{
    // Taken before chiave is overwritten below, because the sector at the end is only for new
    // members.
    const bool nuovo = chiave < 0;
    // Empty in an edition without letters. A new member draws A 85 times in a hundred, while an
    // existing one keeps the section on record. Set is quoted because it is an SQL keyword.
    const QString sezione = !m.edizione.conLettera() ? QString()
                            : nuovo
                                ? (m.caso.percento(85) ? u"A"_s : u"B"_s)
                                : m.db.valore(u"SELECT \"Set\" FROM ragioniere WHERE cd_matr = ?"_s, chiave).toString();
    const Delibere::Risultato esito =
        Delibere::decidi(m.sessione, {.domanda = Domande::leggi(m.db, 0, chiave).riga,
                                      .data = giorno,
                                      .numero = u"%1/%2"_s.arg(m.caso.tra(1, 250)).arg(giorno.year()),
                                      .decorrenza = giorno,
                                      .numeri = {.sezione = sezione}});
    // Writes through the reference into the key that vive shares among the member's jobs.
    chiave = esito.cdMatr;
    if (nuovo && !sezione.isEmpty())
        settore(chiave, sezione, giorno);
}

void Iscritti::scheda(int chiave, const QVariantMap &cambiati) const
{
    Record letto = *SchedaIscritto::leggi(m.db, chiave);
    SchedaIscritto::memorizza(m.sessione, letto, cambiati);
}

// A few have applied and wait for the council, a few members have asked to leave, and one to come back.
void Iscritti::domandePresentate() const
{
    using Domande::Tipo;
    const QDate oggi = m.misura.oggi;
    // Filed 4, 8, 12 and 16 days before today and not passed to decidi, so they stay open.
    for (const auto &[elenco, motivo, prima] :
         {std::tuple(false, u"IS", 4), {false, u"IS", 8}, {false, u"TR", 12}, {true, u"IS", 16}})
        presenta({.elencoSpeciale = elenco, .persona = anagrafica(oggi)}, motivo, oggi.addDays(-prima));
    // Lowest numbers first, and nobody from the Elenco, as the applications below leave
    // elencoSpeciale at its default. When fewer than quanti are found, fewer are filed.
    const auto chi = [this](const QString &stato, const QString &motivo, int quanti) {
        return m.db.tutte(u"SELECT cd_matr FROM stato_attuale WHERE cd_tip_evento_al = ? AND cd_mot_evento_al = ? "
                          "AND NOT fl_iscritto_elenco ORDER BY cd_matr LIMIT ?"_s,
                          stato, motivo, quanti);
    };
    for (const Record &iscritto : chi(u"IS"_s, u"IS"_s, 2))
        presenta({.tipo = Tipo::Cancellazione, .cdMatr = iscritto.intero(0)}, u"RI", oggi.addDays(-9));
    for (const Record &iscritto : chi(u"IS"_s, u"TR"_s, 1))
        presenta({.tipo = Tipo::Cancellazione, .cdMatr = iscritto.intero(0)}, u"TR", oggi.addDays(-12));
    for (const Record &cancellato : chi(u"CA"_s, u"RI"_s, 1))
        presenta({.tipo = Tipo::Reiscrizione, .cdMatr = cancellato.intero(0)}, u"RE", oggi.addDays(-6));
}

QVariantMap Iscritti::anagrafica(QDate iscrizione) const
{
    // The age at registration runs from 22 to 38 years of 365 days each, so leap days make it a
    // few days less.
    const Persona persona = m.anagrafe.persona(iscrizione.addDays(-m.caso.tra(22 * 365, 38 * 365)));
    QVariantMap valori{
        {u"ds_cognome"_s, persona.cognome},
        {u"ds_nome"_s, persona.nome},
        {u"cd_sesso"_s, persona.sesso()},
        {u"cd_fiscale"_s, persona.codiceFiscale},
        {u"dt_nascita"_s, persona.nascita},
        {u"ds_luogo_nascita"_s, persona.natoA.nome.left(30)},
        {u"cd_sg_prov_nascita"_s, persona.natoA.provincia},
        {u"cd_sta_nascita"_s, u"ITA"_s},
        {u"cd_stato_civ"_s, m.caso.tra(0, 5)},
        {u"cd_titolo"_s, 0},
        {u"codice_trib"_s, m.db.valore(u"SELECT codice_trib FROM tribunale WHERE ds_tribunale = 'BOLOGNA'"_s)},
        {u"ds_ind_res"_s, persona.casa.indirizzo},
        {u"ds_comune_res"_s, persona.casa.comune.nome},
        {u"cd_cap_res"_s, persona.casa.comune.cap},
        {u"cd_sg_prov_res"_s, persona.casa.comune.provincia},
        {u"nr_tl_res"_s, persona.casa.telefono},
        {u"fl_spedizione"_s, m.caso.percento(80) ? u"0"_s : u"2"_s},
        {u"fl_recapito"_s, u"2"_s},
        {u"cd_abilitazione"_s, 1},
        {u"dt_abilitazione"_s, iscrizione.addDays(-m.caso.tra(30, 400))},
        {u"ds_istituto_esame"_s, u"I.T.I. ALDINI"_s},
    };
    // The fund of the profession: most are in it since they registered.
    const bool cassa = m.caso.percento(75);
    valori[u"iscr_eppi"_s] = cassa ? 0 : StatiCassa::nonIscritto(m.sessione.edizione);
    if (cassa) {
        valori[u"dt_iscr_eppi"_s] = iscrizione;
        valori[u"matr_iscr_eppi"_s] = QString::number(m.caso.tra(100000, 999999));
    }
    if (m.caso.percento(92)) {
        valori[u"ds_legalmail"_s] = persona.pec;
        valori[u"fl_legalmail"_s] = true;
    }
    if (m.caso.percento(85))
        valori[u"ds_internet"_s] = persona.email;
    if (m.caso.percento(65)) {
        const Domicilio studio = m.anagrafe.recapito();
        // insert replaces keys that are already there, so fl_recapito goes from 2 to 1 for those
        // with an office.
        valori.insert({{u"ds_ind_studio"_s, studio.indirizzo},
                       {u"ds_comune_studio"_s, studio.comune.nome},
                       {u"cd_cap_studio"_s, studio.comune.cap},
                       {u"cd_sg_prov_studio"_s, studio.comune.provincia},
                       {u"nr_tl_studio"_s, studio.telefono},
                       {u"fl_recapito"_s, u"1"_s},
                       {u"cd_partita_iva"_s, m.anagrafe.partitaIva()}});
    }
    return valori;
}

void Iscritti::settore(int chiave, const QString &sezione, QDate iscrizione) const
{
    const auto settori =
        m.db.tutte(u"SELECT Settore FROM tb_settori WHERE AppName = ? AND Sezione = ?"_s, m.edizione.codice, sezione);
    // The random pick below needs at least one sector; a section without any leaves the member
    // with none.
    if (settori.empty())
        return;
    const qint64 riga = Settori::aggiungi(m.sessione, chiave, sezione + m.caso.uno(settori).testo(0), iscrizione);
    // The row is added first and then read back, since salva needs it to set the two dates;
    // DataAbil falls 90 days before the registration.
    Record letto = *Settori::tabella(m.sessione, chiave).leggi(m.db, riga);
    Settori::salva(m.sessione, letto, {{u"DataAbil"_s, iscrizione.addDays(-90)}, {u"DataIscr"_s, iscrizione}});
}

} // namespace

void preparaIscritti(Cantiere &cantiere)
{
    // Only books the histories; nobody is registered until the agenda runs.
    Iscritti(cantiere).prepara();
}

void presentaDomande(Cantiere &cantiere)
{
    Iscritti(cantiere).domandePresentate();
    Scadenze::nuovoGiorno(cantiere.sessione); // suspensions that have run out
}
