/*
 * Reads the accounts of many debtors at once, one query for each class, and shares an amount out
 * over their open items. perClasse does the grouping, both for the reading and for setting the web
 * flag. The items read keep what is open of them, and ripartisci lowers it as it goes, so several
 * amounts can be shared out over the same accounts one after the other.
 */
#include "fees/files/accounts.h"

#include "platform/values/long_work.h"
#include "registers/common/people/web_flag.h"

namespace Quote {

namespace {

VoceConto voceDi(const Riga &dovuta)
{
    VoceConto voce{dovuta.lungo(u"progressivo"), dovuta.intero(u"cd_ann_comp"), dovuta.euro(u"aperto")};
    // Items with nothing open carry only key, year and amount; their other fields stay at their
    // defaults.
    if (voce.aperto > Euro()) {
        voce.scadenza = dovuta.data(u"dt_scadenza");
        voce.tipoPagamento = dovuta.testo(u"cd_tip_pagamento");
        voce.tipoVersamento = dovuta.testo(u"cd_tip_versamento");
        voce.tipoRuolo = dovuta.testo(u"cd_tipo_ruolo");
        voce.causale = dovuta.testo(u"Causale");
    }
    return voce;
}

} // namespace

Conti leggiConti(Database &db, const std::set<Debitore> &debitori, bool soloAperte)
{
    LavoroLungo lavoro(u"Lettura degli estratti conto ..."_s);
    Conti conti;
    for (const auto &[classe, chiavi] : perClasse(debitori)) {
        QHash<int, Conto *> suoi;
        // Each debtor gets an account here, even if no due is found. The pointers are used until
        // the end of the loop, so entries of conti must not move when others are added.
        for (const QVariant &chiave : chiavi)
            suoi[chiave.toInt()] = &conti[{classe, chiave.toInt()}];
        // The dues of many are all over the table: then one pass over it asks the share for far less. The engine would
        // take longer to sort them than to read them.
        const QString modo = chiavi.size() > 1000 ? u"NOT INDEXED"_s : QString();
        for (const Riga &dovuta : db.righe(
                 u"SELECT cd_matr, progressivo, cd_ann_comp, %1 AS aperto, dt_scadenza, cd_tip_pagamento, "
                 "cd_tip_versamento, cd_tipo_ruolo, Causale FROM quote_dovute %2 WHERE cd_tip_collegio = ? "
                 "AND cd_matr IN (SELECT value FROM json_each(?)) AND (aperto > 0 OR NOT ?)"_s.arg(sqlResiduo, modo),
                 classe, comeElenco(chiavi), soloAperte)) {
            lavoro.vaiA();
            suoi[dovuta.intero(u"cd_matr")]->push_back(voceDi(dovuta));
        }
        // The query has no order, so each account is sorted by itself, by year and then by key.
        for (Conto *conto : std::as_const(suoi))
            std::ranges::sort(*conto, {}, [](const VoceConto &voce) { return std::pair(voce.anno, voce.progressivo); });
    }
    return conti;
}

// Changes both the amount and the items. 150 over 100 and 80 gives parts of 100 and 50, leaves 30
// open on the second and 0 of the amount; whatever no item takes stays in importo.
std::vector<Parte> ripartisci(Euro &importo, const std::vector<VoceConto *> &quote)
{
    std::vector<Parte> parti;
    for (VoceConto *quota : quote) {
        if (importo == Euro())
            break;
        if (quota->aperto <= Euro())
            continue;
        parti.push_back({*quota, std::min(importo, quota->aperto)});
        quota->aperto -= parti.back().importo;
        importo -= parti.back().importo;
    }
    return parti;
}

std::map<QString, QVariantList> perClasse(const std::set<Debitore> &debitori)
{
    std::map<QString, QVariantList> chiavi;
    for (const Debitore &debitore : debitori)
        chiavi[debitore.classe] << debitore.cdMatr;
    return chiavi;
}

void segnaPerIlWeb(const Sessione &sessione, const std::set<Debitore> &debitori)
{
    for (const auto &[classe, chiavi] : perClasse(debitori))
        FlagWeb::impostaTutti(sessione, classe, chiavi);
}

} // namespace Quote
