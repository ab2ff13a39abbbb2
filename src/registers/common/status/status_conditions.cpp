#include "registers/common/status/status_conditions.h"

namespace {

const QString motivoIscritto = u"stato_attuale.cd_mot_evento_al IN ('IS', 'TR', 'RE', 'TE', 'TA', 'RS'"_s;
const QString motiviVecchi = u", 'PC', 'PR', 'TC', 'CC', 'IC'"_s;

Condizione iscrizione(Stato::Motivi motivi, const QString &altri)
{
    return {u"stato_attuale.cd_tip_evento_al = 'IS' AND "_s + motivoIscritto
                + (motivi == Stato::Motivi::Tutti ? motiviVecchi : QString()) + altri + u')',
            {}};
}

} // namespace

Condizione Stato::iscritto(Motivi motivi)
{
    return iscrizione(motivi, {});
}

Condizione Stato::sospeso()
{
    return {u"stato_attuale.cd_tip_evento_al = 'IS' AND stato_attuale.cd_mot_evento_al = 'SO'"_s, {}};
}

Condizione Stato::iscrittoOSospeso(Motivi motivi)
{
    return iscrizione(motivi, u", 'SO'"_s);
}

Condizione Stato::cancellato()
{
    return {u"stato_attuale.cd_tip_evento_al = 'CA'"_s, {}};
}

Condizione Stato::richiedente(bool elencoSpeciale)
{
    return {u"ragioniere.cd_matr IN (SELECT cd_matr FROM tb_domande_rag WHERE cd_tipo_domanda = 'IS' "
            "AND st_istruttoria = 'DP' AND fl_iscritto_elenco = ?)"_s,
            {int(elencoSpeciale)}};
}

QString Stato::decorrenza(const QString &tabella)
{
    return u"CASE WHEN T.cd_tip_evento = 'CA' OR T.cd_mot_evento = 'SO' THEN COALESCE(T.dt_dec_canc, T.dt_evento) "
           "ELSE T.dt_evento END"_s.replace(u"T."_s, tabella + u'.');
}
