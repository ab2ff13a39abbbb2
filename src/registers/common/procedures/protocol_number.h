#pragma once

#include "platform/database/condition.h"

// Of the rows of applications: has the protocol number of this one. The numbers begin again each year.
inline Condizione stessoProtocollo(const QVariantMap &domanda)
{
    const QDate protocollo = domanda[u"dt_protocollo"_s].toDate();
    const QDate giorno = protocollo.isValid() ? protocollo : domanda[u"cd_data_pres"_s].toDate();
    return {u"nr_protocollo = ? AND strftime('%Y', COALESCE(dt_protocollo, cd_data_pres)) = ?"_s,
            {domanda[u"nr_protocollo"_s], giorno.toString(u"yyyy"_s)}};
}
