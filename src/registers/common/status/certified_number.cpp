/*
 * Pairs a registration number with the date since when it holds.
 */
#include "registers/common/status/certified_number.h"

#include "platform/values/format.h"
#include "registers/common/people/registration_number.h"

NumeroCertificato NumeroCertificato::di(QString numero, const Storia::Iscrizione &iscrizione)
{
    if (iscrizione.seconda.lettera.isEmpty())
        return {numero, iscrizione.sezione.dal};
    // The comma in "A 12, B 5" marks the end of the first section, whose date goes before it; dal
    // then carries the second section's date.
    return {numero.replace(u", "_s, u" dal %1, "_s.arg(testoData(iscrizione.sezione.dal))), iscrizione.seconda.dal};
}

NumeroCertificato NumeroCertificato::attuale(const Sessione &sessione, int cdMatr, bool elencoSpeciale)
{
    const QDate oggi = sessione.dialogo.oggi();
    return di(NumeroIscrizione::testo(sessione, u"C", cdMatr),
              Storia::di(sessione.db, sessione.edizione, cdMatr).iscrizione(elencoSpeciale, oggi, oggi));
}
