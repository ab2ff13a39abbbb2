#include "fees/files/accounts.h"

#include "platform/values/long_work.h"
#include "registers/common/people/web_flag.h"

namespace Quote {

namespace {

VoceConto voceDi(const Riga &dovuta)
{
    VoceConto voce{dovuta.lungo(u"progressivo"), dovuta.intero(u"cd_ann_comp"), dovuta.euro(u"aperto")};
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
    for (const Debitore &debitore : debitori)
        conti.emplace_hint(conti.end(), debitore, Conto());
    for (const auto &[classe, chiavi] : perClasse(debitori)) {
        // The dues of many are all over the table: then one pass over it asks the share for far less.
        const QString modo = chiavi.size() > 1000 ? u"NOT INDEXED"_s : QString();
        auto suo = conti.end();
        for (const Riga &dovuta :
             db.righe(u"SELECT cd_matr, progressivo, cd_ann_comp, %1 AS aperto, dt_scadenza, cd_tip_pagamento, "
                      "cd_tip_versamento, cd_tipo_ruolo, Causale FROM quote_dovute %2 WHERE cd_tip_collegio = ? "
                      "AND cd_matr IN (SELECT value FROM json_each(?)) AND (aperto > 0 OR NOT ?) "
                      "ORDER BY cd_matr, cd_ann_comp, progressivo"_s.arg(sqlResiduo, modo),
                      classe, comeElenco(chiavi), soloAperte)) {
            lavoro.vaiA();
            if (const int cdMatr = dovuta.intero(u"cd_matr"); suo == conti.end() || suo->first.cdMatr != cdMatr)
                suo = conti.find({classe, cdMatr});
            suo->second.push_back(voceDi(dovuta));
        }
    }
    return conti;
}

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
