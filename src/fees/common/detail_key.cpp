/*
 * Joins fourteen columns of a row into one text with a bar between them, in a fixed order on which
 * the key depends.
 */
#include "fees/common/detail_key.h"

#include "platform/values/format.h"

QString Quote::ChiaveParametriQuota(const QVariantMap &riga)
{
    // A null or missing column counts as 0 here, so a row without the value and a row holding 0
    // get the same key.
    const auto numero = [&](QStringView colonna) { return QString::number(riga.value(colonna.toString()).toInt()); };
    const QDate inizio = riga.value(u"dt_inizio"_s).toDate();
    return QStringList{numero(u"cd_anno"),
                       numero(u"nr_albo"),
                       numero(u"fl_albo"),
                       numero(u"fl_elenco"),
                       numero(u"fl_stp"),
                       numero(u"fl_praticante"),
                       riga.value(u"tipo"_s).toString(),
                       numero(u"fl_iscrizione"),
                       numero(u"fl_nascita"),
                       inizio.isValid() ? testoData(inizio) : u" "_s,
                       numero(u"codice_trib"),
                       riga.value(u"sezione"_s).toString(),
                       numero(u"stato_cassa"),
                       numero(u"Categoria")}
        .join(u'|');
}
