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

// Why many trainees are cancelled at once.
inline const QString certificatoScaduto = u"Certificato compiuto tirocinio scaduto"_s;

// Of a row of tb_domande_prat, "d": somebody has applied. What the council decides by itself has a number, too, but one
// that the program made up.
inline const QString sqlProtocollata =
    u"(d.cd_tipo_domanda || COALESCE(d.cd_mot_evento, '') NOT IN ('ISIN', 'ISRI', 'ISPD', 'ISRD', 'CAFP') "
    "AND d.ds_motivo IS NOT '%1')"_s.arg(certificatoScaduto);
