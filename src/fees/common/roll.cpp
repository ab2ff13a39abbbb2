/*
 * Tells which payment kinds go through a tax roll, and asks for the roll's data in a window only
 * for those.
 */
#include "fees/common/roll.h"

#include "core/catalogue.h"

QSet<QString> Quote::tipiARuolo(Database &db)
{
    QSet<QString> tipi;
    for (const Riga &tipo : db.righe(u"SELECT cd_tip_pagamento FROM tb_tip_pagamento WHERE fl_ruolo"_s))
        tipi.insert(tipo.testo(0));
    return tipi;
}

bool Quote::aRuolo(Database &db, const QString &tipoPagamento)
{
    return tipiARuolo(db).contains(tipoPagamento);
}

std::optional<Quote::DatiRuolo> Quote::chiediRuolo(const Sessione &sessione, const QString &tipoPagamento,
                                                   const DatiRuolo &proposti, QWidget *padre)
{
    // An empty roll, not nullopt, so that the caller can tell "none needed" from "the user gave
    // up".
    if (!aRuolo(sessione.db, tipoPagamento))
        return DatiRuolo();
    const Passaggio esito = Catalogo::apri(sessione, u"frmQuoteRuolo"_s, {.dati = proposti}, padre);
    return esito.confermato ? std::optional(esito.dati.come<DatiRuolo>()) : std::nullopt;
}

QString Quote::DescrizioneTipoRuolo(const QString &tipo)
{
    // An unknown code stays visible: "X" gives "X-Non previsto".
    return tipo == u"P" ? u"Principale"_s : tipo == u"S" ? u"Suppletivo"_s : tipo + u"-Non previsto"_s;
}
