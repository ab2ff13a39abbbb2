#pragma once

#include "fees/common/subjects.h"
#include "platform/reports/report.h"

// The reports on dues and payments. Each fills its table in the print database and is then ready to run.
namespace Quote {

struct SceltaStampaQuote
{
    enum Tipo { Pagamenti, Resoconto, Estratti, EstrattiMorosi, EstrattiACredito, Abbuoni, LettereMorosi, Nazionale };

    Tipo tipo = Pagamenti;
    Soggetti soggetti = Soggetti::Albo;
    int anno = 0;
    bool annoDelMovimento = false; // else it is the year of competence
    QDate dal; // a day that is missing, or a number that is 0, is no limit
    QDate al;
    bool perAccredito = false; // those days are of the credit, where it is known, not of the payment
    int dallAnno = 0; // of competence
    int allAnno = 0;
    int cdMatr = 0; // one subject alone
    int dalNumero = 0;
    int alNumero = 0;
    QString sezione;
    int dalNumeroSezione = 0;
    int alNumeroSezione = 0;
    QString flusso;
    QVariantList categorie; // none is all
    bool soloAbbuoni = false;
    bool almenoDueInsoluti = false;

    bool perNumero = false;
    bool perAnno = false;
    bool perVersamento = false;
    bool perPagamento = false;
    bool soloRiepilogo = false;
};

Report stampaQuote(const Sessione &sessione, const SceltaStampaQuote &scelta);

// The number by which the statement lists find a subject.
int numeroEstratto(const Sessione &sessione, Soggetti soggetti, int cdMatr);

// The members who get a stamp for their card, once for each of their payments.
struct Bollini
{
    QList<int> iscritti;
    QString avvisi;
};
Bollini cercaBollini(const Sessione &sessione, const SceltaStampaQuote &scelta);

} // namespace Quote
