/*
 * Finds the trainees whose attestation is late, writes their reminder letters and records that
 * they were sent. allinea() first brings due dates and marks up to date, then CercaScadenze()
 * builds the query whose rows, with their scaduto column, are handed to lettere(). That column
 * chooses the template of each letter. registra() stores both an event and a mark on the trainee,
 * the same mark that allinea() can restore from the events.
 */
#include "registers/trainee_procedures/follow_up/reminders.h"

#include "letters/engine/college_fields.h"
#include "platform/values/format.h"
#include "platform/values/long_work.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/people/member.h"
#include "registers/common/status/traineeship.h"
#include "registers/trainee_procedures/events/event_writer.h"
#include "registers/trainees/dates/report_due.h"
#include "registers/trainees/trainee.h"

namespace {

QString modello(bool scaduto, bool intestata)
{
    if (scaduto)
        return intestata ? u"iprscad.doc"_s : u"prscad.doc"_s;
    return intestata ? u"iprinsca.doc"_s : u"prinscad.doc"_s;
}

} // namespace

void SollecitiPrat::allinea(const Sessione &sessione)
{
    if (!sessione.utente.puo(Area::PraticantiScadenze, Modificare))
        return;
    Tirocinio::CalcolaScadenzaRelazione(sessione);
    // IS NOT also compares nulls, so a missing dt_sollecito counts as different. Rows that already
    // agree with the event are not written again.
    sessione.db.esegui(
        u"UPDATE praticante SET flag_sollecito = 1, dt_sollecito = s.dt_evento FROM status_praticante s "
        "WHERE s.rowid = %1 AND cd_stato_corr = 'IS' AND (NOT flag_sollecito OR dt_sollecito IS NOT s.dt_evento)"_s.arg(
            Tirocinio::sqlUltimoEvento(u"praticante.cd_matr"_s, Tirocinio::sollecito)));
}

Condizione SollecitiPrat::CercaScadenze(QDate oggi, Termine termine, bool soloDaSollecitare)
{
    // Both limits are strict. On 20 March a due date of 9 March is scaduto, one from 10 to 19
    // March is listed but not scaduto, and 20 March itself is not listed. The values are bound by
    // position, so further conditions must append theirs after these two.
    Condizione elenco{u"SELECT cd_matr, %1 AS nome, dt_scadenza_relazione, dt_scadenza_relazione < ? AS scaduto, "
                      "flag_sollecito, IIF(flag_sollecito, dt_sollecito, NULL) AS dt_sollecito FROM praticante "
                      "WHERE cd_stato_corr = 'IS' AND NOT fl_compiuto_tirocinio AND NOT fl_esito_esame "
                      "AND dt_scadenza_relazione < ?"_s.arg(Praticanti::sqlNominativo()),
                      {oggi.addDays(-10), oggi}};
    // The scaduto column is 1 or 0, so one comparison serves both InScadenza and Scaduti.
    if (termine != Tutti)
        elenco += {u" AND scaduto = ?"_s, {int(termine == Scaduti)}};
    if (soloDaSollecitare)
        elenco.testo += u" AND NOT flag_sollecito"_s;
    return elenco + Condizione{u" ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s, {}};
}

Lettera SollecitiPrat::StampaLetteraSollecito(const Sessione &sessione, const QString &modello, int cdMatr, Firma firma)
{
    Lettera lettera(sessione, modello);
    const Record praticante = Praticanti::leggi(sessione.db, cdMatr);
    CampiEnte::scriviIntestazione(lettera, sessione);
    lettera.impostaDaSQL(u"SELECT e_mail AS email, ds_citta AS citta FROM collegio_provinciale"_s);
    // NULLIF turns an empty honorary title into null, so that COALESCE can fall back: a woman
    // without a title is addressed as "Gent. Sig.ra".
    lettera.impostaDaSQL(
        u"SELECT IIF(cd_sesso = 'F', 'Gent. ', 'Egr. ') || "
        "COALESCE(NULLIF(%1, ''), IIF(cd_sesso = 'F', 'Sig.ra', 'Sig.')) AS titoloprat FROM praticante "
        "WHERE cd_matr = ?"_s.arg(sqlTitoloOnorifico(u"praticante")),
        cdMatr);
    lettera.imposta(u"praticante"_s, Praticanti::nominativo(praticante));
    const QString professionista =
        QString(praticante.testo(u"ds_cognome_prof") + u' ' + praticante.testo(u"ds_nome_prof")).trimmed();
    lettera.imposta(u"ragioniere"_s, professionista);
    lettera.imposta(u"dt_scadenza"_s, testoData(praticante.data(u"dt_scadenza_relazione")));
    lettera.InserisciFormFieldRecapito(u"P"_s, cdMatr);
    // The left joins keep the trainee's row even when his professional is in neither table.
    // cd_classe_prof must be tested in each join, since the number alone does not tell which table
    // it belongs to.
    const auto suo = sessione.db.primaRiga(
        u"SELECT %1 AS titolo, %2 AS deceduto FROM praticante p "
        "LEFT JOIN ragioniere r ON cd_classe_prof = 'C' AND r.cd_matr = cd_matr_prof "
        "LEFT JOIN simpatizzante e ON cd_classe_prof = 'S' AND e.cd_matr = cd_matr_prof WHERE p.cd_matr = ?"_s.arg(
            sqlTitoloInternoOEsterno(u"r", u"e"), sqlDeceduto(u"r.")),
        cdMatr);
    const QString titolo = suo->testo(u"titolo");
    lettera.imposta(u"titolorag"_s, titolo);
    const bool nessuno = professionista.isEmpty() || suo->vero(u"deceduto");
    // The copy line stays empty without a professional or with a deceased one. simplified() closes
    // the double space that an empty title leaves.
    lettera.imposta(u"percopia"_s,
                    nessuno ? QString() : QString(u"e p.c. "_s + titolo + u' ' + professionista).simplified());
    // Takes the last RE event outside the excluded reasons, which include the RA written by
    // registra(), and yields a year only when its reason is 01, 02 or 03: 02 becomes "2°".
    lettera.impostaDaSQL(
        u"SELECT substr(cd_mot_evento, 2) || '°' AS anno FROM status_praticante WHERE cd_mot_evento IN ('01', '02', "
        "'03') AND rowid = "_s
            + Tirocinio::sqlUltimoEvento(
                u"?"_s, u"cd_tip_evento = 'RE' AND cd_mot_evento NOT IN ('IA', 'IB', 'IC', 'RA', 'RI')"_s),
        cdMatr);
    lettera.imposta(u"titolo"_s,
                    firma == Firma::VicePresidente ? u"IL VICE PRESIDENTE"_s : CampiEnte::titoloFirmatario(firma));
    lettera.imposta(u"segretario"_s, CampiEnte::nomeFirmatario(sessione, firma, CampiEnte::TraParentesi));
    return lettera;
}

// Needs at least one row, because value() throws on an empty optional. The first letter starts the
// document and the later ones are appended in the order of scelti.
DocumentoWord SollecitiPrat::lettere(const Sessione &sessione, const std::vector<Record> &scelti, bool intestate,
                                     Firma firma)
{
    std::optional<DocumentoWord> insieme;
    LavoroLungo lavoro(u"Lettere di sollecito"_s, int(scelti.size()));
    for (int fatte = 0; const Record &praticante : scelti) {
        lavoro.vaiA(fatte++);
        const Lettera lettera = StampaLetteraSollecito(sessione, modello(praticante.vero(u"scaduto"), intestate),
                                                       praticante.intero(u"cd_matr"), firma);
        if (insieme)
            insieme->accoda(lettera.documento());
        else
            insieme.emplace(lettera.documento());
    }
    return std::move(insieme.value());
}

void SollecitiPrat::registra(const Sessione &sessione, const QVariantList &praticanti)
{
    const QDate oggi = sessione.dialogo.oggi();
    // One transaction covers all the trainees, so the events and the marks on praticante are
    // confirmed together.
    Transazione transazione(sessione.db);
    for (const QVariant &cdMatr : praticanti) {
        EventiPrat::aggiungi(sessione.db, cdMatr.toInt(),
                             {u"RE"_s, u"RA"_s, {{u"dt_evento"_s, oggi}, {u"ds_note"_s, u""_s}}});
        sessione.db.esegui(u"UPDATE praticante SET flag_sollecito = 1, dt_sollecito = ? WHERE cd_matr = ?"_s, oggi,
                           cdMatr);
    }
    transazione.conferma();
}
