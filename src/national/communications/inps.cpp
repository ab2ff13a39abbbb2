#include "national/communications/inps.h"

TabellaFoglio Comunicazioni::perInps(const Sessione &sessione, QDate dal, QDate al)
{
    Condizione quali{u"cd_stato_attuale IN ('IS', 'SO')"_s, {}};
    if (dal.isValid()) {
        const Condizione periodo = traDate(u"dt_evento"_s, std::max(dal, QDate(2008, 1, 1)), al);
        quali = {u"cd_stato_attuale IN ('IS', 'SO', 'CA') AND cd_matr IN (SELECT cd_matr FROM status_ragioniere "
                 "WHERE cd_evento = 'AL' AND %1)"_s.arg(periodo.testo),
                 periodo.valori};
    }
    TabellaFoglio tabella{u"Foglio1"_s,
                          {{u"CodiceFiscale"_s},
                           {u"Cognome"_s},
                           {u"Nome"_s},
                           {u"NumeroIscrizione"_s},
                           {u"OrdineTerritoriale"_s},
                           {u"Stato"_s}}};
    // An edition without sections keeps no number within one.
    const QString numero = sessione.edizione.conSezioni() ? u"nr_sezione"_s : u"COALESCE(nr_sezione, nr_collegio)"_s;
    for (const Riga &riga : sessione.db.righe(
             u"SELECT cd_fiscale, ds_cognome, ds_nome, TRIM(COALESCE(\"Set\", '') || ' ' || COALESCE(%1, '')), ?, "
             "CASE cd_stato_attuale WHEN 'IS' THEN 'Iscritto' WHEN 'SO' THEN 'Sospeso' ELSE 'Cancellato' END "
             "FROM ragioniere WHERE %2 ORDER BY ds_cognome, ds_nome"_s.arg(numero, quali.testo),
             sessione.collegio.nome.toUpper(), quali.valori))
        tabella.righe.push_back(Record(riga).valori());
    return tabella;
}
