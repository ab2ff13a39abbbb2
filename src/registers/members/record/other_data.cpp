#include "registers/members/record/other_data.h"

#include "registers/members/record/record.h"

QString AltriDati::prossimoCodice818(const Sessione &sessione, const Record &iscritto)
{
    // Sought from the third character on, so that a province like PR isn't taken for the mark.
    const int numero = sessione.db
                           .valore(u"SELECT MAX(CAST(substr(coda, instr(coda, 'P') + 1, 5) AS INTEGER)) FROM "
                                   "(SELECT upper(substr(legge818, 3)) AS coda FROM ragioniere WHERE legge818 <> '') "
                                   "WHERE instr(coda, 'P') > 0"_s)
                           .toInt()
                       + 1;
    const auto cinqueCifre = [](int valore) { return QString::number(valore).rightJustified(5, u'0'); };
    const QStringView suo = sessione.edizione.conSezioni() ? u"nr_sezione" : u"nr_collegio";
    const QString iscrizione = iscritto.nullo(suo) ? QString() : cinqueCifre(iscritto.intero(suo));
    return sessione.collegio.provincia + iscrizione + u'P' + cinqueCifre(numero);
}

bool AltriDati::salva(const Sessione &sessione, Record &letto, const QVariantMap &cambiati)
{
    Transazione transazione(sessione.db);
    const QString codice = cambiati.value(u"legge818"_s).toString();
    if (!codice.isEmpty()
        && sessione.db.esiste(u"SELECT 1 FROM ragioniere WHERE legge818 = ? AND cd_matr <> ?"_s, codice,
                              letto.intero(u"cd_matr")))
        return false;
    SchedaIscritto::memorizza(sessione, letto, cambiati);
    transazione.conferma();
    return true;
}
