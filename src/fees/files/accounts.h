#pragma once

#include "fees/common/dues.h"

// What recording a file of payments takes: the payers' dues, read at once, and the payments, written at once.
namespace Quote {

struct Debitore
{
    QString classe;
    int cdMatr = 0;

    bool operator==(const Debitore &) const = default;
    bool operator<(const Debitore &altro) const
    {
        return cdMatr != altro.cdMatr ? cdMatr < altro.cdMatr : classe < altro.classe;
    }
};

struct VoceConto
{
    qint64 progressivo = 0;
    int anno = 0;
    Euro aperto;
    // Of an open one alone.
    QDate scadenza;
    QString tipoPagamento;
    QString tipoVersamento;
    QString tipoRuolo;
    QString causale;

    bool operator==(const VoceConto &) const = default;
};
using Conto = std::vector<VoceConto>; // by year, then by key
using Conti = std::map<Debitore, Conto>;

// Every debtor gets an entry, also without dues.
Conti leggiConti(Database &db, const std::set<Debitore> &debitori, bool soloAperte = false);

struct Parte
{
    VoceConto quota; // as it was before
    Euro importo;
};
// Spreads an amount over the open ones of some dues, in their order, and takes it off both. What no due takes is left.
std::vector<Parte> ripartisci(Euro &importo, const std::vector<VoceConto *> &quote);

// The keys of some debtors, class by class.
std::map<QString, QVariantList> perClasse(const std::set<Debitore> &debitori);
void segnaPerIlWeb(const Sessione &sessione, const std::set<Debitore> &debitori);

} // namespace Quote
