/*
 * Gives each member of the sample with a positive key his further data, then fills lists and
 * offices for the whole order. aggiungiDettagli goes through the members by key and lets a
 * Dettagli object add one kind of data after another, through the registers' own functions or
 * plain SQL. Most choices draw on the one set of dice in cantiere.caso, so an added, removed or
 * moved roll changes what follows it. Other choices follow from the key alone.
 */
#include "registers/common/people/further_addresses.h"
#include "registers/discipline/procedures.h"
#include "registers/members/contacts/contacts.h"
#include "registers/members/record/other_data.h"
#include "registers/members/record/record.h"
#include "registers/procedures/offices.h"
#include "registers/qualifications/titles/person_titles.h"
#include "registers/reference/consent_records.h"
#include "sample/site.h"

namespace {

// What hangs on a member besides his own record: now this, now that.
class Dettagli
{
public:
    Dettagli(Cantiere &cantiere, int cdMatr, QDate iscrizione) : m(cantiere), m_cdMatr(cdMatr), m_iscrizione(iscrizione)
    {
    }

    void titoli();
    void lingue();
    void altroRecapito();
    void traslochi();
    void dichiarazioni();
    void consensi();
    void disciplinare();
    void qualifiche();

private:
    Cantiere &m;
    const int m_cdMatr;
    const QDate m_iscrizione;
};

void Dettagli::titoli()
{
    const int quanti = m.caso.ogni(6) ? 2 : 1;
    for (int progressivo = 1; progressivo <= quanti; ++progressivo) {
        const int codice = progressivo == 1 ? m.caso.tra(1, 3) : m.caso.tra(5, 8);
        // The two code ranges don't overlap, so a second title never repeats the first. The year
        // is counted from the enrolment: for 2010 the first title is of 2008, the second of 2009.
        TitoliPersona::tabella(m.sessione, u"C"_s, m_cdMatr)
            .aggiungi(m.db, {{u"cd_titolo"_s, codice},
                             {u"tipo_studio"_s,
                              m.db.valore(u"SELECT tipo_studio FROM titolo_studio WHERE cd_titolo = ?"_s, codice)},
                             {u"data_titolo_studio"_s, QString::number(m_iscrizione.year() - 3 + progressivo)},
                             {u"ds_votazione"_s, QString::number(m.caso.tra(60, 100))},
                             {u"ds_istituto"_s, progressivo == 1 ? u"I.T.I. DEL PORTO"_s : u"UNIVERSITÀ DEGLI STUDI"_s},
                             {u"ds_citta"_s, u"BOLOGNA"_s}});
    }
}

void Dettagli::lingue()
{
    const int quante = m.caso.tra(0, 2);
    // progressivo fills the second and the third column, so two rows of one member differ in both.
    // The INSERT names no columns and depends on their order in the table.
    for (int progressivo = 1; progressivo <= quante; ++progressivo)
        m.db.esegui(u"INSERT INTO lingue_rag VALUES (?, ?, ?, ?)"_s, m_cdMatr, progressivo, progressivo,
                    m.caso.tra(1, 3));
}

void Dettagli::altroRecapito()
{
    const Domicilio altro = m.anagrafe.recapito();
    const auto riga = AltriRecapiti::aggiungi(m.sessione, u"C"_s, m_cdMatr,
                                              {{u"ds_presso"_s, m.caso.ogni(2) ? u"STUDIO TECNICO"_s : QVariant()},
                                               {u"ds_indirizzo"_s, altro.indirizzo},
                                               {u"cd_cap"_s, altro.comune.cap},
                                               {u"ds_localita"_s, altro.comune.nome},
                                               {u"cd_provincia"_s, altro.comune.provincia},
                                               {u"nr_telefono"_s, altro.telefono}});
    if (m.caso.ogni(3)) // gets his post there
        AltriRecapiti::scambiaPrincipale(m.sessione, *AltriRecapiti::cerca(m.db, *riga));
}

// Some have moved more than once; the history has each address.
void Dettagli::traslochi()
{
    const int quanti = m.caso.tra(1, 3);
    // The moves fall on quarters of the time since enrolment: with 400 days behind him, days 100,
    // 200 and 300. They come in order and the last stays short of today.
    for (int volta = 1; volta <= quanti; ++volta) {
        // Read anew each time, because the save before has changed the row.
        Record letto = *SchedaIscritto::leggi(m.db, m_cdMatr);
        const Domicilio nuovo = m.anagrafe.recapito();
        // Only a member with a studio address can move his studio, and only for him is this roll
        // made. The suffix in dove then picks the matching set of columns.
        const bool studio = !letto.testo(u"ds_ind_studio").isEmpty() && m.caso.ogni(2);
        const QString dove = studio ? u"studio"_s : u"res"_s;
        RecapitiIscritto::salva(
            m.sessione, letto,
            {{u"ds_ind_"_s + dove, nuovo.indirizzo},
             {u"ds_comune_"_s + dove, nuovo.comune.nome},
             {u"cd_cap_"_s + dove, nuovo.comune.cap},
             {u"cd_sg_prov_"_s + dove, nuovo.comune.provincia},
             {u"nr_tl_"_s + dove, nuovo.telefono}},
            {{studio ? u"S"_s : u"A"_s, m_iscrizione.addDays(volta * m_iscrizione.daysTo(m.misura.oggi) / 4), {}}});
    }
}

void Dettagli::dichiarazioni()
{
    m.db.esegui(u"INSERT INTO altri_dati VALUES (?, 'AP', ?, 0, NULL), (?, 'DP', 1, ?, NULL)"_s, m_cdMatr,
                m.caso.tra(1, 2), m_cdMatr, m.caso.tra(1, 2));
    // Each member declares about a third of the table: a roll of 1 gives him rowids 1, 4, 7 and so
    // on.
    m.db.esegui(
        u"INSERT INTO dati_professionali_dich SELECT ?, DatiProf, NULL FROM dati_professionali WHERE rowid % 3 = ?"_s,
        m_cdMatr, m.caso.tra(0, 2));
    m.db.esegui(u"INSERT INTO occupazioni_dichiarate VALUES (?, 'Libero professionista', 1)"_s, m_cdMatr);
}

void Dettagli::consensi()
{
    // Rolled ahead of the call because an initializer is evaluated in its written order, telephone
    // before email; rolling there would swap the two results.
    const bool email = m.caso.ogni(2);
    const bool telefono = m.caso.ogni(2);
    ConsensiProfilo::salva(m.sessione, u"C", m_cdMatr,
                           {{.profilo = 1,
                             .consensi = {.studio = true, .TelStudio1 = telefono, .email = email, .pec = true},
                             .data = m_iscrizione}});
}

void Dettagli::disciplinare()
{
    // At least 30 days back, so that a closing 25 days after the start still lies in the past.
    const QDate inizio = m.misura.oggi.addDays(-m.caso.tra(30, 900));
    const qint64 riga = Procedimenti::aggiungi(m.sessione, {{u"cd_matr"_s, m_cdMatr},
                                                            {u"id_tipo_disciplinare"_s, m.caso.tra(1, 3)},
                                                            {u"descrizione"_s, u"Procedimento d'ufficio"_s},
                                                            {u"dt_istruttoria"_s, inizio}});
    if (m.caso.ogni(2)) {
        Record aperto = *Procedimenti::tabella.leggi(m.db, riga);
        Procedimenti::modifica(m.sessione, aperto,
                               {{u"dt_chiusura"_s, inizio.addDays(25)}, {u"tipo_provvedimento"_s, m.caso.tra(1, 3)}});
    }
}

// What the lists by qualification select on.
void Dettagli::qualifiche()
{
    Record letto = *SchedaIscritto::leggi(m.db, m_cdMatr);
    // The key decides here, not the dice. Key 28 is divisible by 4, 7 and 14: it gets legge494/96
    // and, if it has a number in the register, a legge818 code with a decision one month after
    // enrolment and a change one year after that. Key 45 gets legge46/90 and fl_ctg.
    QVariantMap cambiati{
        {u"legge494/96"_s, m_cdMatr % 4 == 0}, {u"legge46/90"_s, m_cdMatr % 5 == 0}, {u"fl_ctg"_s, m_cdMatr % 9 == 0}};
    if (m_cdMatr % 7 == 0 && letto.intero(u"nr_collegio") > 0) {
        const QDate delibera = letto.data(u"dt_iscrizione").addMonths(1);
        cambiati.insert({{u"legge818"_s, AltriDati::prossimoCodice818(m.sessione, letto)},
                         {u"Requisiti818"_s, u"ART. 3 - a,b"_s},
                         {u"dt_delibera818"_s, delibera}});
        if (m_cdMatr % 14 == 0)
            cambiati[u"dt_modifica818"_s] = delibera.addYears(1);
    }
    AltriDati::salva(m.sessione, letto, cambiati);
}

// Lists that searches and the unloading gather: instruments, specific activities and stamps.
void aggiungiElenchi(Database &db)
{
    // The remainders spread the entries without dice. Member 6 gets the instruments with rowid 2,
    // 6, 10 and so on, the activities with rowid 4, 9, 14 and so on, and, if his number is above
    // 0, a stamp dated a month after his enrolment.
    db.eseguiTutti(
        u"INSERT INTO strumentazioni_dichiarate SELECT cd_matr, strumentazione FROM ragioniere, strumentazioni "
        "WHERE cd_matr > 0 AND cd_matr % 3 = 0 AND (cd_matr + strumentazioni.rowid) % 4 = 0;"
        "INSERT INTO attivita_specifiche_dichiarate (cd_matr, attspec) SELECT cd_matr, attspec "
        "FROM ragioniere, attivita_specifiche WHERE cd_matr > 0 AND (cd_matr + attivita_specifiche.rowid) % 5 = 0;"
        "INSERT INTO tb_sigilli (cd_matr, Progressivo, numero, dt_sigillo, fl_consegnato) "
        "SELECT cd_matr, 1, nr_collegio, date(dt_iscrizione, '+1 month'), 1 FROM ragioniere "
        "WHERE cd_matr > 0 AND cd_matr % 4 = 2 AND nr_collegio > 0"_s);
}

// Offices are events too; who holds them signs for the order.
void eleggiConsiglio(Cantiere &cantiere)
{
    static constexpr std::array cariche{u"PR", u"VP", u"SG", u"TS", u"CN", u"CN", u"CN"};
    const auto consiglieri = cantiere.db.tutte(u"SELECT cd_matr FROM ragioniere WHERE cd_stato_attuale = 'IS' "
                                               "ORDER BY cd_matr LIMIT ? OFFSET 5"_s,
                                               int(cariche.size()));
    // The query returns no more people than there are offices, so the index stays in range; with
    // fewer, the last offices in the list stay vacant.
    for (size_t i = 0; i < consiglieri.size(); ++i)
        Cariche::assegna(cantiere.sessione, consiglieri[i].intero(0), QStringView(cariche[i]).toString(),
                         cantiere.misura.oggi.addDays(-400), {});
}

} // namespace

void aggiungiDettagli(Cantiere &cantiere)
{
    Caso &caso = cantiere.caso;
    // The fixed order matters: the dice are rolled member by member, and another order would hand
    // the same rolls to other people.
    for (const Record &membro :
         cantiere.db.tutte(u"SELECT cd_matr, dt_prima_iscrizione FROM ragioniere WHERE cd_matr > 0 "
                           "ORDER BY cd_matr"_s)) {
        Dettagli dettagli(cantiere, membro.intero(0), membro.data(1));
        dettagli.titoli();
        dettagli.lingue();
        if (caso.ogni(5))
            dettagli.altroRecapito();
        if (caso.ogni(3))
            dettagli.traslochi();
        if (caso.ogni(2))
            dettagli.dichiarazioni();
        if (caso.percento(80))
            dettagli.consensi();
        if (caso.ogni(40))
            dettagli.disciplinare();
        dettagli.qualifiche();
    }
    aggiungiElenchi(cantiere.db);
    // Without a WHERE, this sets the same contact data on every row of the table.
    cantiere.db.esegui(
        u"UPDATE collegio_provinciale SET ds_ind = 'PIAZZA DEI MESTIERI, 1', cd_cap = '40100', "
        "nr_tl_collegio = '051 0001000', e_mail = 'segreteria@ordine.example', legalmail = 'ordine@pec.example', "
        "cd_piva = '00000000000', cd_natura_ente = 15, cod_ipa = 'ord_es'"_s);
    eleggiConsiglio(cantiere);
}
