/*
 * Finds receipt numbers by taking the highest one stored among matching payments. Nothing is
 * reserved here: a number counts as taken only once its payment is stored.
 */
#include "fees/common/receipts.h"

#include "fees/common/dues.h"

namespace {

// Dates are ISO texts, so a range uses what index there is.
Condizione nellAnno(int anno)
{
    return {u"dt_versamento BETWEEN ? AND ?"_s, {QDate(anno, 1, 1), QDate(anno, 12, 31)}};
}

int massimo(Database &db, const Condizione &dove)
{
    // MAX over no rows is NULL, which toInt turns into 0, so 0 means that there is none yet.
    return db.valore(u"SELECT MAX(nr_ricevuta) FROM %1 WHERE "_s.arg(Quote::sqlVersamenti) + dove.testo, dove.valori)
        .toInt();
}

} // namespace

int Ricevute::numeroPerData(Database &db, QStringView classe, int cdMatr, QDate versamento,
                            const QString &tipoPagamento)
{
    const Condizione tipo =
        tipoPagamento == u"0" ? Condizione{} : Condizione{u"cd_tip_pagamento = ?"_s, {tipoPagamento}};
    const Condizione stesso{u"cd_tip_collegio = ? AND cd_matr = ? AND dt_versamento = ?"_s,
                            {classe.toString(), cdMatr, versamento}};
    // A second payment on the same day shares the number found here; otherwise the highest of that
    // calendar year plus one is taken, which makes 1 for the first.
    if (const int numero = massimo(db, stesso + eAnche(tipo)))
        return numero;
    return massimo(db, nellAnno(versamento.year()) + eAnche(tipo)) + 1;
}

int Ricevute::ultimo(Database &db, int annoCompetenza, int annoVersamento, const QString &tipoVersamento)
{
    // A channel stored as NULL matches an empty one, and case makes no difference.
    return massimo(db, nellAnno(annoVersamento)
                           + Condizione{u" AND cd_ann_comp = ? AND COALESCE(cd_tip_versamento, '') = "
                                        "COALESCE(?, '') COLLATE NOCASE"_s,
                                        {QString::number(annoCompetenza), tipoVersamento}});
}
