/*
 * Fills the other registers with outside persons, bodies and groups, in that order, through the
 * save functions of each register. Details come from the generator of people in the Cantiere,
 * while running numbers decide which variant a record gets, so the kinds alternate in a fixed
 * pattern. Groups then receive members drawn from the enrolled ones, a head and two meetings, all
 * filed under the code that saving the group returned.
 */
#include "registers/other/external/external_persons.h"
#include "registers/other/groups/groups.h"
#include "registers/other/groups/heads.h"
#include "registers/other/groups/members.h"
#include "registers/other/records.h"
#include "sample/site.h"

namespace {

// Only persons who are not professionals get one of these employers.
const QStringList datori{u"COMUNE DI BOLOGNA"_s, u"UNIVERSITÀ DI BOLOGNA"_s, u"CAMERA DI COMMERCIO"_s,
                         u"AGENZIA DELLE ENTRATE"_s, u"REGIONE EMILIA-ROMAGNA"_s};

void aggiungiEsterno(Cantiere &cantiere, int chiave, const Persona &persona)
{
    // Two out of three are professionals: keys 1 and 2 are, key 3 is not and gets an employer
    // instead of a studio.
    const bool professionista = chiave % 3 != 0;
    // Place names are cut to 30 characters here and in the address columns below. Every fifth key
    // gets fl_spedizione 2, the others 0.
    QVariantMap riga{{u"cd_titolo"_s, persona.donna ? 2 : 1},
                     {u"ds_cognome"_s, persona.cognome},
                     {u"ds_nome"_s, persona.nome},
                     {u"cd_sesso"_s, persona.sesso()},
                     {u"ds_ente"_s, professionista ? QVariant() : cantiere.caso.uno(datori)},
                     {u"cd_fiscale"_s, persona.codiceFiscale},
                     {u"dt_nascita"_s, persona.nascita},
                     {u"ds_luogo_nascita"_s, persona.natoA.nome.left(30)},
                     {u"cd_sg_prov_nascita"_s, persona.natoA.provincia},
                     {u"cd_sta_nascita"_s, u"ITALIA"_s},
                     {u"ds_internet"_s, persona.email},
                     {u"fl_recapito_pr"_s, professionista ? u"2"_s : u"1"_s},
                     {u"fl_spedizione"_s, chiave % 5 ? u"0"_s : u"2"_s},
                     {u"fl_professionista"_s, professionista}};
    // Writes one address into the columns that end in the given suffix, ab for the home and st for
    // the studio. It changes riga by reference, so both calls must come before the row is saved.
    const auto abita = [&riga](const Domicilio &dove, const QString &sigla) {
        riga.insert({{u"ds_indirizzo_"_s + sigla, dove.indirizzo},
                     {u"cd_cap_"_s + sigla, dove.comune.cap},
                     {u"ds_localita_"_s + sigla, dove.comune.nome.left(30)},
                     {u"cd_provincia_"_s + sigla, dove.comune.provincia},
                     {u"nr_telefono_"_s + sigla, dove.telefono}});
    };
    abita(persona.casa, u"ab"_s);
    // The parity of the key picks both the code and the name of the professional register, and the
    // two conditions must stay alike. Key 4 gives code 3, Architetto and number 704; key 5 gives
    // code 5, Avvocato and 705.
    if (professionista) {
        abita(cantiere.anagrafe.recapito(), u"st"_s);
        riga.insert({{u"cd_iva"_s, cantiere.anagrafe.partitaIva()},
                     {u"ds_legalmail"_s, persona.pec},
                     {u"cd_albo"_s, chiave % 2 ? 5 : 3},
                     {u"ds_albo"_s, chiave % 2 ? u"Avvocato"_s : u"Architetto"_s},
                     {u"nr_iscrizione"_s, 700 + chiave},
                     {u"prov_iscrizione"_s, u"BO"_s},
                     {u"dt_abil"_s, persona.nascita.addYears(27)},
                     {u"dt_iscrizione"_s, persona.nascita.addYears(28).addDays(40)}});
    }
    std::optional<Record> nuovo;
    Esterni::salva(cantiere.db, nuovo, riga);
}

// No two of them may have the same name; where the names run out, a second first name tells them apart.
void aggiungiEsterni(Cantiere &cantiere)
{
    const QDate oggi = cantiere.misura.oggi;
    // Ages run from 32 to 70. The lower limit also keeps the dates derived from the birth date in
    // the past, since enrolment falls 28 years and 40 days after birth.
    const auto qualcuno = [&] {
        return cantiere.anagrafe.persona(cantiere.caso.tra(oggi.addYears(-70), oggi.addYears(-32)));
    };
    QSet<QString> nomi;
    // One outside person for every six members, but at least three: 60 members give 10, and 12
    // members give 3 rather than 2.
    for (int chiave = 1; chiave <= std::max(cantiere.misura.iscritti / 6, 3); ++chiave) {
        Persona persona = qualcuno();
        const QString primo = persona.nome;
        // The second name must come from somebody of the same sex; a draw of the other sex changes
        // nothing and the loop tries again. Each attempt starts from the first name kept in primo,
        // so that a second clash replaces the added name instead of piling up a third.
        while (nomi.contains(persona.cognome + u'|' + persona.nome)) {
            if (const Persona altra = qualcuno(); altra.donna == persona.donna)
                persona.nome = primo + u' ' + altra.nome;
        }
        nomi << persona.cognome + u'|' + persona.nome;
        aggiungiEsterno(cantiere, chiave, persona);
    }
}

void aggiungiEnti(Cantiere &cantiere)
{
    // The short code is stored as it is and, in lower case, also forms part of both mail
    // addresses, so it must hold no spaces or accents.
    const std::pair<QString, QString> enti[]{{u"Cassa di Previdenza"_s, u"CASSA"_s},
                                             {u"Camera di Commercio"_s, u"CCIAA"_s},
                                             {u"Procura della Repubblica"_s, u"PROCURA"_s},
                                             {u"Consiglio Nazionale"_s, u"CN"_s},
                                             {u"Servizi Tecnici Emiliani S.r.l."_s, u"STE"_s}};
    for (const auto &[nome, sigla] : enti) {
        const Domicilio sede = cantiere.anagrafe.recapito();
        std::optional<Record> nuovo;
        AltriRegistri::scrivi(cantiere.db, u"E", nuovo,
                              {{u"ds_ente"_s, nome},
                               {u"ds_intestazione"_s, u"Spett.le"_s},
                               {u"cd_sg_ente"_s, sigla},
                               {u"ds_ind"_s, sede.indirizzo},
                               {u"cd_cap"_s, sede.comune.cap},
                               {u"ds_comune"_s, sede.comune.nome.left(30)},
                               {u"cd_sg_prov"_s, sede.comune.provincia},
                               {u"nr_tel1"_s, sede.telefono},
                               {u"cd_partita_iva"_s, cantiere.anagrafe.partitaIva()},
                               {u"ind_internet"_s, u"info@%1.example"_s.arg(sigla.toLower())},
                               {u"ds_legalmail"_s, u"%1@pec.example"_s.arg(sigla.toLower())},
                               {u"fl_spedizione"_s, u"0"_s}});
    }
}

// The same keys in every class, as a real register has them. The first member of the order is the head.
void aggiungiComponenti(Cantiere &cantiere, int gruppo, int iscritti, QDate dal)
{
    // Each group starts two members further on than the one before. With four members each, group
    // 2 takes positions 3 to 6 and group 3 positions 5 to 8, so neighbouring groups share people.
    const auto membri =
        cantiere.db.tutte(u"SELECT cd_matr FROM ragioniere WHERE cd_matr > 0 AND cd_stato_attuale = 'IS' "
                          "ORDER BY cd_matr LIMIT ? OFFSET ?"_s,
                          iscritti, 2 * (gruppo - 1));
    for (const Record &iscritto : membri)
        Componenti::aggiungi(cantiere.sessione, {gruppo, u"C"_s, iscritto.intero(0)}, u"Componente"_s);
    Componenti::aggiungi(cantiere.sessione, {gruppo, u"S"_s, gruppo}, u"Esperto"_s);
    Componenti::aggiungi(cantiere.sessione, {gruppo, u"P"_s, gruppo}, u"Uditore"_s);
    // front() needs at least one row, so the register must hold more members in state IS than the
    // offset skips: group 4 skips six and needs a seventh.
    Responsabili::nomina(cantiere.db, gruppo, u"C"_s, membri.front().intero(0), dal);
}

void aggiungiGruppi(Cantiere &cantiere)
{
    // A parent is given by its code, and 0 means none. The third group names 1, so the first group
    // must be saved before it and must receive code 1.
    const struct
    {
        QString nome;
        int categoria;
        int padre = 0;
        bool cessato = false;
    } gruppi[]{{u"COMMISSIONE FORMAZIONE"_s, 2},
               {u"COMMISSIONE PARCELLE"_s, 2},
               {u"SOTTOCOMMISSIONE CORSI A DISTANZA"_s, 10, 1},
               {u"GRUPPO DI LAVORO PER IL CENTENARIO"_s, 1, 0, true}};
    const QDate oggi = cantiere.misura.oggi;
    for (int numero = 1; const auto &gruppo : gruppi) {
        const Domicilio sede = cantiere.anagrafe.recapito();
        // Each group is nine months older than the one before, so the fourth began three years ago
        // and its closing date, one year later, is already past.
        const QDate dal = oggi.addMonths(-9 * numero);
        std::optional<Record> nuovo;
        // Members and meetings below use the code returned here, not the running number, which
        // serves only for dates, sizes and the mailbox.
        const int codice = Gruppi::salva(cantiere.sessione, nuovo,
                                         {{u"cd_tipo"_s, gruppo.categoria},
                                          {u"ds_descrizione"_s, gruppo.nome},
                                          {u"dt_istituzione"_s, dal},
                                          {u"dt_cessazione"_s, gruppo.cessato ? dal.addYears(1) : QDate()},
                                          {u"ds_indirizzo"_s, sede.indirizzo},
                                          {u"cd_cap"_s, sede.comune.cap},
                                          {u"ds_localita"_s, sede.comune.nome},
                                          {u"cd_provincia"_s, sede.comune.provincia},
                                          {u"nr_telefono"_s, sede.telefono},
                                          {u"ds_internet"_s, u"gruppo%1@ordine.example"_s.arg(numero)},
                                          {u"fl_spedizione"_s, u"0"_s},
                                          {u"cd_gruppo_padre"_s, gruppo.padre}});
        // The first group grows with the register but never falls below five: 600 members give 8,
        // while 300 would give 3 and so get 5. The other groups ask for four.
        aggiungiComponenti(cantiere, codice, numero == 1 ? std::max(cantiere.misura.iscritti / 60 - 2, 5) : 4, dal);
        // Two meetings for each group. One falls 20 days after its start; the other lies a few
        // days ahead, 4 for the first group, or for the closed group on day 200, before its
        // closing date.
        for (const QDate giorno : {dal.addDays(20), gruppo.cessato ? dal.addDays(200) : oggi.addDays(3 + numero)})
            cantiere.db.esegui(
                u"INSERT INTO gruppi_calendario (cd_gruppo, cd_data, cd_note) VALUES (?, ?, ?)"_s, codice,
                QDateTime(giorno, QTime(15, 30)),
                u"1. Approvazione del verbale precedente\n2. Programma dei lavori\n3. Varie ed eventuali"_s);
        ++numero;
    }
}

} // namespace

void aggiungiAltriRegistri(Cantiere &cantiere)
{
    aggiungiEsterni(cantiere);
    aggiungiEnti(cantiere);
    aggiungiGruppi(cantiere);
}
