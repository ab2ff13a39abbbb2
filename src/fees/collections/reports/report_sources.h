#pragma once

#include "fees/collections/reports/fee_reports.h"

// What the queries of the fee reports have in common.
namespace Quote {

// The chosen subjects, joined to their dues or payments "q".
struct Fonte
{
    Fonte(const Sessione &sessione, const SceltaStampaQuote &scelta);

    QString nome; // expressions over their table
    QString numeroTesto;
    QString sezione;
    QString elenco;
    QString unione; // "JOIN ... ON ..."
    Condizione dove; // their class and register, one of them alone, the years of competence
};

// These begin with AND, or are empty.
Condizione traNumeri(const QString &colonna, int dal, int al);
Condizione nelPeriodo(const QString &colonna, const SceltaStampaQuote &scelta);
QString dataVersamento(const SceltaStampaQuote &scelta); // the column that the period is about

Report apriStampa(const Sessione &sessione, const QString &file, const QString &intestazione1,
                  const QString &intestazione2);
void impostaGruppi(Report &report, const SceltaStampaQuote &scelta);

Report StampaEstrattiConto(const Sessione &sessione, const SceltaStampaQuote &scelta);
Report StampaElenco(const Sessione &sessione, const SceltaStampaQuote &scelta);
Report StampaResoconto(const Sessione &sessione, const SceltaStampaQuote &scelta);
Report StampaPagamentiCNOG(const Sessione &sessione, const SceltaStampaQuote &scelta);

} // namespace Quote
