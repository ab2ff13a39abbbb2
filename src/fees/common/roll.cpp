#include "fees/common/roll.h"

#include "core/catalogue.h"

bool Quote::aRuolo(Database &db, const QString &tipoPagamento)
{
    return db.esiste(u"SELECT 1 FROM tb_tip_pagamento WHERE cd_tip_pagamento = ? AND fl_ruolo"_s, tipoPagamento);
}

std::optional<Quote::DatiRuolo> Quote::chiediRuolo(const Sessione &sessione, const QString &tipoPagamento,
                                                   const DatiRuolo &proposti, QWidget *padre)
{
    if (!aRuolo(sessione.db, tipoPagamento))
        return DatiRuolo();
    const Passaggio esito = Catalogo::apri(sessione, u"frmQuoteRuolo"_s, {.dati = proposti}, padre);
    return esito.confermato ? std::optional(esito.dati.come<DatiRuolo>()) : std::nullopt;
}

QString Quote::DescrizioneTipoRuolo(const QString &tipo)
{
    return tipo == u"P" ? u"Principale"_s : tipo == u"S" ? u"Suppletivo"_s : tipo + u"-Non previsto"_s;
}
