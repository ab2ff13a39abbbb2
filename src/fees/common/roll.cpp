#include "fees/common/roll.h"

#include "platform/database/database.h"

bool Quote::aRuolo(Database &db, const QString &tipoPagamento)
{
    return db.esiste(u"SELECT 1 FROM tb_tip_pagamento WHERE cd_tip_pagamento = ? AND fl_ruolo"_s, tipoPagamento);
}

QString Quote::DescrizioneTipoRuolo(const QString &tipo)
{
    return tipo == u"P" ? u"Principale"_s : tipo == u"S" ? u"Suppletivo"_s : tipo + u"-Non previsto"_s;
}
