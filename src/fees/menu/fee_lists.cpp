/*
 * Builds the two printed lists of dues from one choice. selezione writes the conditions once, as a
 * report formula with bound values; prepara first runs them as SQL to refuse an empty list, then
 * opens the report and applies the same formula.
 */
#include "fees/menu/fee_lists.h"

#include "prints/data/report_printing.h"
#include "registers/common/people/registration_number.h"

namespace Quote {

namespace {

// A report formula that is also SQL, once its braces are gone.
Condizione selezione(const SceltaElencoQuote &scelta)
{
    QStringList classi;
    if (scelta.albo || scelta.elenco)
        classi << u"C"_s;
    if (scelta.praticanti)
        classi << u"P"_s;
    if (scelta.societa)
        classi << u"A"_s;
    // The false term 1 = 0 lets each class be appended with OR; with no class chosen the condition
    // matches nothing.
    Condizione formula{u"{quote_dovute.cd_ann_comp} = ? AND (1 = 0"_s, {QString::number(scelta.anno)}};
    for (const QString &classe : classi)
        formula += {u" OR {quote_dovute.cd_tip_collegio} = ?"_s, {classe}};
    formula.testo += u')';
    // Both kinds of member have class "C", so the flag matters when exactly one is chosen. With
    // elenco alone, class "C" rows need the flag true, while other classes pass untouched.
    if (scelta.albo != scelta.elenco)
        formula += eAnche(
            {u"{quote_dovute.cd_tip_collegio} <> 'C' OR {ragioniere.fl_iscritto_elenco} = ?"_s, {scelta.elenco}});
    if (scelta.importo)
        formula += eAnche({u"{quote_dovute.ip_quotaEuro} = ?"_s, {scelta.importo->centesimi()}});
    return formula;
}

Report prepara(const Sessione &sessione, const QString &file, const Condizione &formula, const QString &seVuoto)
{
    // The braces are removed from a copy, since the report still needs them. The join supplies
    // both tables that the formula can name.
    esigi(sessione.db.esiste(u"SELECT 1 FROM quote_dovute LEFT JOIN ragioniere USING (cd_matr) WHERE "_s
                                 + QString(formula.testo).remove(u'{').remove(u'}'),
                             formula.valori),
          seVuoto, {}, Icona::Avviso, sessione.edizione.titoloEnte);
    Report report = Stampe::apriReport(sessione, file);
    report.seleziona(formula);
    report.imposta(u"testata"_s, sessione.collegio.nome);
    for (const QString &classe : {u"C"_s, u"P"_s, u"A"_s})
        report.impostaSql(u"nr_iscrizione_"_s + classe, NumeroIscrizione::espressioneTesto(sessione, classe));
    return report;
}

} // namespace

Report elencoQuoteEmesse(const Sessione &sessione, const SceltaElencoQuote &scelta)
{
    return prepara(sessione, u"StmQuoteEuro.rpt"_s, selezione(scelta), u"Non ci sono quote da stampare!"_s);
}

Report elencoQuoteARuolo(const Sessione &sessione, const SceltaElencoQuote &scelta)
{
    return prepara(sessione, u"StmRuoliEuro.rpt"_s,
                   selezione(scelta) + eAnche({u"{quote_dovute.cd_tip_pagamento} = '3'"_s, {}}),
                   u"Non ci sono quote a ruolo da stampare!"_s);
}

} // namespace Quote
