#include "sample/site.h"

namespace {

const QStringList datori{u"COMUNE DI BOLOGNA"_s, u"UNIVERSITÀ DI BOLOGNA"_s, u"CAMERA DI COMMERCIO"_s,
                         u"AGENZIA DELLE ENTRATE"_s, u"REGIONE EMILIA-ROMAGNA"_s};

void aggiungiEsterno(Cantiere &cantiere, int chiave, const Persona &persona)
{
    const bool professionista = chiave % 3 != 0;
    QVariantMap riga{{u"cd_matr"_s, chiave},
                     {u"cd_classe"_s, u"S"_s},
                     {u"cd_titolo"_s, persona.donna ? 2 : 1},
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
    const auto abita = [&riga](const Domicilio &dove, const QString &sigla) {
        riga.insert({{u"ds_indirizzo_"_s + sigla, dove.indirizzo},
                     {u"cd_cap_"_s + sigla, dove.comune.cap},
                     {u"ds_localita_"_s + sigla, dove.comune.nome.left(30)},
                     {u"cd_provincia_"_s + sigla, dove.comune.provincia},
                     {u"nr_telefono_"_s + sigla, dove.telefono}});
    };
    abita(persona.casa, u"ab"_s);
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
    cantiere.db.inserisci(u"simpatizzante"_s, riga);
}

// No two of them may have the same name; where the names run out, a second first name tells them apart.
void aggiungiEsterni(Cantiere &cantiere)
{
    const QDate oggi = cantiere.misura.oggi;
    const auto qualcuno = [&] {
        return cantiere.anagrafe.persona(cantiere.caso.tra(oggi.addYears(-70), oggi.addYears(-32)));
    };
    QSet<QString> nomi;
    for (int chiave = 1; chiave <= std::max(cantiere.misura.iscritti / 6, 3); ++chiave) {
        Persona persona = qualcuno();
        const QString primo = persona.nome;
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
    const std::pair<QString, QString> enti[]{{u"Cassa di Previdenza"_s, u"CASSA"_s},
                                             {u"Camera di Commercio"_s, u"CCIAA"_s},
                                             {u"Procura della Repubblica"_s, u"PROCURA"_s},
                                             {u"Consiglio Nazionale"_s, u"CN"_s},
                                             {u"Servizi Tecnici Emiliani S.r.l."_s, u"STE"_s}};
    for (const auto &[nome, sigla] : enti) {
        const Domicilio sede = cantiere.anagrafe.recapito();
        cantiere.db.esegui(
            u"INSERT INTO enti (cd_ente, ds_ente, ds_intestazione, cd_sg_ente, ds_ind, cd_cap, ds_comune, "
            "cd_sg_prov, nr_tel1, cd_partita_iva, ind_internet, ds_legalmail, fl_spedizione) "
            "SELECT COALESCE(MAX(cd_ente), 0) + 1, ?, 'Spett.le', ?, ?, ?, ?, ?, ?, ?, ?, ?, '0' FROM enti"_s,
            nome, sigla, sede.indirizzo, sede.comune.cap, sede.comune.nome.left(30), sede.comune.provincia,
            sede.telefono, cantiere.anagrafe.partitaIva(), u"info@%1.example"_s.arg(sigla.toLower()),
            u"%1@pec.example"_s.arg(sigla.toLower()));
    }
}

// The same keys in every class, as a real register has them. The first member of the order is the head.
void aggiungiComponenti(Cantiere &cantiere, int gruppo, int iscritti, QDate dal)
{
    Database &db = cantiere.db;
    db.esegui(
        u"INSERT INTO componenti (cd_gruppo, cd_classe, cd_matr, ds_carica) SELECT ?1, 'C', cd_matr, 'Componente' "
        "FROM ragioniere WHERE cd_matr > 0 AND cd_stato_attuale = 'IS' ORDER BY cd_matr LIMIT ?2 OFFSET ?3"_s,
        gruppo, iscritti, 2 * (gruppo - 1));
    db.esegui(u"INSERT INTO componenti (cd_gruppo, cd_classe, cd_matr, ds_carica) "
              "SELECT ?1, 'S', cd_matr, 'Esperto' FROM simpatizzante WHERE cd_matr = ?1 UNION ALL "
              "SELECT ?1, 'P', cd_matr, 'Uditore' FROM praticante WHERE cd_matr = ?1"_s,
              gruppo);
    db.esegui(
        u"INSERT INTO gruppi_responsabili (cd_gruppo, cd_classe, cd_matr, dt_nomina) SELECT cd_gruppo, cd_classe, "
        "cd_matr, ? FROM componenti WHERE cd_gruppo = ? AND cd_classe = 'C' ORDER BY cd_matr LIMIT 1"_s,
        dal, gruppo);
    db.esegui(u"UPDATE gruppi SET (cd_classe_resp, cd_matr_resp) = "
              "(SELECT cd_classe, cd_matr FROM gruppi_responsabili WHERE cd_gruppo = ?1) WHERE cd_gruppo = ?1"_s,
              gruppo);
}

void aggiungiGruppi(Cantiere &cantiere)
{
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
    for (int codice = 1; const auto &gruppo : gruppi) {
        const Domicilio sede = cantiere.anagrafe.recapito();
        const QDate dal = oggi.addMonths(-9 * codice);
        cantiere.db.esegui(u"INSERT INTO gruppi (cd_gruppo, cd_tipo, ds_descrizione, dt_istituzione, dt_cessazione, "
                           "ds_indirizzo, cd_cap, ds_localita, cd_provincia, nr_telefono, ds_internet, fl_spedizione, "
                           "cd_gruppo_padre) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, '0', ?)"_s,
                           codice, gruppo.categoria, gruppo.nome, dal, gruppo.cessato ? dal.addYears(1) : QDate(),
                           sede.indirizzo, sede.comune.cap, sede.comune.nome, sede.comune.provincia, sede.telefono,
                           u"gruppo%1@ordine.example"_s.arg(codice), gruppo.padre);
        aggiungiComponenti(cantiere, codice, codice == 1 ? std::max(cantiere.misura.iscritti / 60 - 2, 5) : 4, dal);
        for (const QDate giorno : {dal.addDays(20), gruppo.cessato ? dal.addDays(200) : oggi.addDays(3 + codice)})
            cantiere.db.esegui(
                u"INSERT INTO gruppi_calendario (cd_gruppo, cd_data, cd_note) VALUES (?, ?, ?)"_s, codice,
                QDateTime(giorno, QTime(15, 30)),
                u"1. Approvazione del verbale precedente\n2. Programma dei lavori\n3. Varie ed eventuali"_s);
        ++codice;
    }
}

} // namespace

void aggiungiAltriRegistri(Cantiere &cantiere)
{
    aggiungiEsterni(cantiere);
    aggiungiEnti(cantiere);
    aggiungiGruppi(cantiere);
}
