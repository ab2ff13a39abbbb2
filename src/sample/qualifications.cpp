/*
 * Spreads attended courses and declared activities over the members, takes one person to the exam
 * without a traineeship, then sets up an exam four months ahead. The spread goes by remainders of
 * the member's key, not by chance, so the same keys give the same rows. The exam comes last
 * because it enrols whoever is admissible at that moment; someone added later would not be on its
 * list.
 */
#include "registers/exam/exams.h"
#include "registers/qualifications/declared/certificates.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "registers/trainee_procedures/applications/decisions.h"
#include "registers/trainees/record/record.h"
#include "registers/trainees/trainee.h"
#include "sample/site.h"

namespace {

void aggiungiCorsi(Cantiere &cantiere)
{
    // Pairs every member that has a positive key with every kind of course, and keeps the pairs
    // whose sum leaves 2 when divided by 4: member 5 gets kinds 1, 5 and 9 as far as they exist,
    // member 4 gets 2 and 6.
    for (const Record &corso :
         cantiere.db.tutte(u"SELECT cd_matr, attfreq, A.rowid FROM ragioniere, attestati_frequenza A "
                           "WHERE cd_matr > 0 AND (cd_matr + A.rowid) % 4 = 2 ORDER BY 1, 3"_s)) {
        const int genere = corso.intero(2);
        // The kind sets both age and length: for member 5, kind 1 lies 35 days before oggi and
        // took 8 hours, kind 5 lies 155 days before it and took 40.
        Attestati::aggiungi(cantiere.sessione, corso.intero(0),
                            {{u"attfreq"_s, corso.testo(1)},
                             {u"dt_corso"_s, cantiere.misura.oggi.addDays(-(corso.intero(0) % 300 + 30 * genere))},
                             {u"ore_corso"_s, 8 * genere}});
    }
    // The same spread with 6 as divisor: member 5 declares activities 3 and 9. The columns are
    // filled by position, so their order in the SELECT matters.
    cantiere.db.esegui(u"INSERT INTO attivita_specifiche_dichiarate SELECT cd_matr, attspec, NULL FROM ragioniere, "
                       "attivita_specifiche A WHERE cd_matr > 0 AND (cd_matr + A.rowid) % 6 = 2"_s);
}

// Admitted to the exam by his degree, without a traineeship: he keeps an applicant's key.
void aggiungiCandidatoDiretto(Cantiere &cantiere)
{
    const QDate ammesso = cantiere.misura.oggi.addDays(-20);
    const Persona persona = cantiere.anagrafe.persona(ammesso.addYears(-26));
    const int chiave = DomandePrat::SalvaDomandaIscrizione(cantiere.db,
                                                           {{{u"ds_cognome"_s, persona.cognome},
                                                             {u"ds_nome"_s, persona.nome},
                                                             {u"cd_sesso"_s, persona.sesso()},
                                                             {u"cd_fiscale"_s, persona.codiceFiscale},
                                                             {u"dt_nascita"_s, persona.nascita},
                                                             {u"ds_luogo_nascita"_s, persona.natoA.nome.left(30)},
                                                             {u"cd_prov_nascita"_s, persona.natoA.provincia},
                                                             {u"cd_sta_nascita"_s, u"ITA"_s},
                                                             {u"ds_ind_res"_s, persona.casa.indirizzo},
                                                             {u"ds_com_res"_s, persona.casa.comune.nome.left(30)},
                                                             {u"cd_cap_res"_s, persona.casa.comune.cap},
                                                             {u"cd_prov_res"_s, persona.casa.comune.provincia},
                                                             {u"fl_recapito_pr"_s, u"2"_s}},
                                                            {{u"cd_data_pres"_s, ammesso},
                                                             {u"dt_protocollo"_s, ammesso},
                                                             {u"nr_protocollo"_s, cantiere.protocollo(ammesso)},
                                                             {u"fl_prov"_s, false},
                                                             {u"cd_requisito"_s, 1}}},
                                                           true);
    // The decision wants the application's rowid, but saving returned the applicant's key;
    // tb_domande_prat holds that key in nr_collegio, which leads from one to the other.
    DomandePrat::DeliberaAccessoEsame(
        cantiere.sessione,
        cantiere.db.valore(u"SELECT rowid FROM tb_domande_prat WHERE nr_collegio = ?"_s, chiave).toLongLong());
    // Read only after the decision, so that the save starts from the record as the decision left
    // it.
    Record letto = Praticanti::leggi(cantiere.db, chiave);
    Praticanti::salvaScheda(cantiere.sessione, letto, {{u"dt_fine_pratica"_s, ammesso}});
}

// The coming exam, with those who have ended their traineeship; one of them has not asked yet.
void aggiungiEsame(Cantiere &cantiere)
{
    Database &db = cantiere.db;
    const QDate oggi = cantiere.misura.oggi;
    // With oggi on 16 March 2026 the ordinance is of 4 February, the enrolment of 14 February, the
    // requests of 6 March and the exam of 16 July. The title takes its year from the exam, so an
    // oggi in November names the next year.
    const QDate giorno = oggi.addMonths(4);
    const int esame = int(Esami::tabella.aggiungi(db, {{u"Descrizione"_s, u"Sessione %1"_s.arg(giorno.year())},
                                                       {u"DataOrdinanza"_s, oggi.addDays(-40)},
                                                       {u"DataEsame"_s, giorno},
                                                       {u"Istituto1"_s, u"I.T.I. DEL PORTO"_s}}));
    Esami::iscrivi(db, esame, Esami::ammissibili(db, esame, {.al = giorno, .esterni = true}), oggi.addDays(-30));
    // The candidates are read back after the enrolment, since they are on the exam's list only
    // from then on. The query's text and its values must come from the same exam.
    for (Record &candidato :
         db.tutte(Esami::candidati(esame).elenco().testo, Esami::candidati(esame).elenco().valori)) {
        QVariantMap scheda{{u"commissione"_s, u"1"_s}};
        if (candidato.intero(u"cd_matr") != 2)
            scheda[u"dt_invio_richiesta"_s] = oggi.addDays(-10);
        Esami::salvaScheda(db, candidato, scheda);
    }
}

} // namespace

void aggiungiAbilitazioni(Cantiere &cantiere)
{
    aggiungiCorsi(cantiere);
    if (cantiere.misura.praticanti >= Misura().praticanti) // he is rare: a small order has none
        aggiungiCandidatoDiretto(cantiere);
    aggiungiEsame(cantiere);
}
