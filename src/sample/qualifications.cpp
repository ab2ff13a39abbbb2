#include "registers/common/codes/courses.h"
#include "sample/site.h"

namespace {

void aggiungiCorsi(Cantiere &cantiere)
{
    cantiere.db.esegui(u"INSERT INTO %1 (cd_matr, attfreq, dt_corso, ore_corso) SELECT cd_matr, attfreq, "
                       "date(?, -(cd_matr % 300 + 30 * A.rowid) || ' days'), 8 * A.rowid FROM ragioniere, "
                       "attestati_frequenza A WHERE cd_matr > 0 AND (cd_matr + A.rowid) % 4 = 2"_s.arg(
                           Corsi::tabellaAttestati(cantiere.edizione)),
                       cantiere.misura.oggi);
    cantiere.db.esegui(u"INSERT INTO attivita_specifiche_dichiarate SELECT cd_matr, attspec, NULL FROM ragioniere, "
                       "attivita_specifiche A WHERE cd_matr > 0 AND (cd_matr + A.rowid) % 6 = 2"_s);
}

// Admitted to the exam by his degree, without a traineeship: he keeps an applicant's key.
void aggiungiCandidatoDiretto(Cantiere &cantiere)
{
    const QDate ammesso = cantiere.misura.oggi.addDays(-20);
    const Persona persona = cantiere.anagrafe.persona(ammesso.addYears(-26));
    const int chiave = cantiere.db.valore(u"SELECT MIN(MIN(cd_matr), 0) - 1 FROM praticante"_s).toInt();
    cantiere.db.inserisci(u"praticante"_s, {{u"cd_matr"_s, chiave},
                                            {u"cd_classe"_s, u"P"_s},
                                            {u"ds_cognome"_s, persona.cognome},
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
                                            {u"fl_recapito_pr"_s, u"2"_s},
                                            {u"nr_albo"_s, 1},
                                            {u"cd_stato_corr"_s, u"NI"_s},
                                            {u"cd_requisito"_s, 1},
                                            {u"dt_fine_pratica"_s, ammesso}});
    cantiere.db.esegui(u"INSERT INTO stato_attuale_prat (cd_matr, cd_tip_evento, cd_mot_evento, dt_evento) "
                       "VALUES (?, 'NI', 'NI', ?)"_s,
                       chiave, ammesso);
}

// The coming exam, with those who have ended their traineeship; one of them has not asked yet.
void aggiungiEsame(Cantiere &cantiere)
{
    const QDate oggi = cantiere.misura.oggi;
    const QDate giorno = oggi.addMonths(4);
    cantiere.db.inserisci(u"esami_abilitazione"_s, {{u"Descrizione"_s, u"Sessione %1"_s.arg(giorno.year())},
                                                    {u"DataOrdinanza"_s, oggi.addDays(-40)},
                                                    {u"DataEsame"_s, giorno},
                                                    {u"Istituto1"_s, u"I.T.I. DEL PORTO"_s}});
    cantiere.db.esegui(u"INSERT INTO esami_abilitazione_praticanti (ID_esami_abilitazione, cd_matr, istituto, "
                       "dt_invito_esame, dt_invio_richiesta, commissione) SELECT ?, cd_matr, 'I.T.I. DEL PORTO', ?, "
                       "IIF(cd_matr = 9, NULL, ?), '1' FROM praticante WHERE cd_stato_corr IN ('IS', 'FP', 'NI') "
                       "AND dt_fine_pratica < ?"_s,
                       cantiere.db.ultimaChiave(), oggi.addDays(-30), oggi.addDays(-10), giorno);
}

} // namespace

void aggiungiAbilitazioni(Cantiere &cantiere)
{
    aggiungiCorsi(cantiere);
    if (cantiere.misura.praticanti >= Misura().praticanti) // he is rare: a small order has none
        aggiungiCandidatoDiretto(cantiere);
    aggiungiEsame(cantiere);
}
