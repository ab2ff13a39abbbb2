/*
 * Prepares the printed lists of trainees: the general one, in a chosen order or grouped by
 * professional, and the one of those whose report is overdue. Both write their selection once as a
 * report formula. esigiQualcuno translates it to SQL and refuses if nobody matches, before any
 * layout is opened; the same formula then selects the records of the report.
 */
#include "prints/lists/trainee_list.h"

#include "platform/values/refusal.h"
#include "prints/data/report_printing.h"
#include "registers/common/people/registration_number.h"

namespace {

void esigiQualcuno(Database &db, const Condizione &formula)
{
    const Condizione dove = Formule().sql(formula);
    // The LEFT JOIN keeps trainees who have no row in stato_attuale_prat; the formula may refer to
    // either table.
    esigi(db.esiste(u"SELECT 1 FROM praticante LEFT JOIN stato_attuale_prat USING (cd_matr) WHERE "_s + dove.testo,
                    dove.valori),
          u"Non ci sono praticanti da stampare!"_s);
}

QStringList campiOrdine(ElencoPraticanti::Ordine ordine, const Edizione &edizione)
{
    if (ordine == ElencoPraticanti::PerNumero)
        return NumeroIscrizione::campiOrdine(edizione, u"P");
    if (ordine == ElencoPraticanti::PerCognome)
        return {u"+{praticante.ds_cognome}"_s, u"+{praticante.ds_nome}"_s};
    // What remains is the order by registration date; prepara doesn't ask for an order when the
    // list is grouped.
    return {u"+{praticante.dt_iscrizione}"_s};
}

} // namespace

Report ElencoPraticanti::prepara(const Sessione &sessione) const
{
    Condizione formula{u"{praticante.cd_matr} > 0"_s}; // applicants have negative keys
    if (!stato.isEmpty()) {
        // For the registered the period applies to the registration date, for other states to the
        // date of the event that led to them. Without a state the period selects nobody out.
        formula +=
            Condizione{u" and {praticante.cd_stato_corr} = ?"_s, {stato}}
            + periodo.formula(stato == u"IS" ? u"{praticante.dt_iscrizione}"_s : u"{stato_attuale_prat.dt_evento}"_s);
    }
    esigiQualcuno(sessione.db, formula);

    const bool raggruppati = ordine == PerProfessionista;
    Report report = Stampe::apriElenco(sessione, raggruppati ? u"elpraprf.rpt"_s : u"elprat.rpt"_s, u"P");
    // The initials are added after the check, which looks at state and period alone.
    report.seleziona(formula + iniziali.formula(u"{praticante.ds_cognome}"_s));
    if (!raggruppati)
        report.ordina(campiOrdine(ordine, sessione.edizione));
    else if (oltreTre)
        report.selezionaGruppi({u"Count ({@ordine_stampa}, {@ordine_stampa}) > 3"_s});
    // Without a state the heading keeps the start of the period but ends it today.
    report.offri(u"StatoScelto"_s, stato);
    (stato.isEmpty() ? PeriodoLista{periodo.dal, sessione.dialogo.oggi()} : periodo).scriviTestata(sessione.db, report);
    return report;
}

Report ElencoDaSollecitare(const Sessione &sessione)
{
    const QDate oggi = sessione.dialogo.oggi();
    // The comparison is strict: a report due today is not yet listed, one due yesterday is.
    const Condizione formula{u"{praticante.cd_stato_corr} = 'IS' and {praticante.fl_compiuto_tirocinio} = False and "
                             "{praticante.fl_esito_esame} = False and {praticante.dt_scadenza_relazione} < ?"_s,
                             {oggi}};
    esigiQualcuno(sessione.db, formula);
    Report report = Stampe::apriElenco(sessione, u"elprsca.rpt"_s, u"P");
    report.seleziona(formula);
    // Here dt_iscrizione carries today's date, not the registration date of a trainee.
    report.offri(u"dt_iscrizione"_s, testoData(oggi));
    return report;
}
