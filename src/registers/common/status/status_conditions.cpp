/*
 * Builds SQL text with bound values for other queries to embed, and runs nothing itself. The state
 * conditions expect a joined row of stato_attuale and share one list of reasons. The event
 * expressions are correlated subselects that put the caller's alias or key expression into a
 * template, so that alias must exist in the surrounding query.
 */
#include "registers/common/status/status_conditions.h"

namespace {

// The parenthesis stays open: iscrizione() appends further reasons, each led by a comma, and
// closes it.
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

// On the same day a cancellation for TA or TE ranks first, then whatever is no cancellation, then
// the other cancellations; a remaining tie goes to the highest rowid. Without a valid day the date
// limit drops out.
QString Stato::ultimoEvento(const QString &valore, const QString &cdMatr, const QString &quale, QDate giorno)
{
    const QString dal = decorrenza(u"evento"_s);
    const QString entro = giorno.isValid() ? u" AND %1 <= '%2'"_s.arg(dal, giorno.toString(Qt::ISODate)) : QString();
    return u"(SELECT %1 FROM status_ragioniere evento WHERE evento.cd_matr = %2 AND evento.cd_evento IN ('AL', 'EL') "
           "AND %3%4 ORDER BY %5 DESC, CASE WHEN evento.cd_tip_evento <> 'CA' THEN 1 "
           "WHEN evento.cd_mot_evento IN ('TA', 'TE') THEN 2 ELSE 0 END, evento.rowid DESC LIMIT 1)"_s.arg(
               valore, cdMatr, quale, entro, dal);
}

// An event without a protocol date accepts an application of any date, and MAX(rowid) then takes
// the last one entered.
QString Stato::domanda(const QString &evento)
{
    return u"(SELECT MAX(domanda.rowid) FROM tb_domande_rag domanda WHERE domanda.cd_matr = E.cd_matr "
           "AND domanda.nr_protocollo = E.nr_protocollo "
           "AND domanda.dt_protocollo IS COALESCE(E.dt_protocollo, domanda.dt_protocollo) "
           "AND domanda.cd_mot_domanda = E.cd_evento AND domanda.cd_tipo_domanda = E.cd_tip_evento "
           "AND domanda.cd_mot_evento = E.cd_mot_evento)"_s.replace(u"E."_s, evento + u'.');
}
