/*
 * Builds SQL conditions on rows of ragioniere, and reads one member together with his registration
 * number. riga is pasted straight before the column names, so it must bring its own dot, as in
 * "r.", or be empty.
 */
#include "registers/common/people/member.h"

#include "registers/common/people/registration_number.h"

QString sqlInElenco(QStringView riga)
{
    return u"(%1fl_iscritto_elenco OR (COALESCE(TRIM(%1cd_stato_attuale), '') = '' "
           "AND COALESCE(%1cd_stato_elenco, '') <> ''))"_s.arg(riga);
}

QString sqlStatoIscritto(QStringView riga)
{
    return u"IIF(%1, %2cd_stato_elenco, %2cd_stato_attuale)"_s.arg(sqlInElenco(riga), riga);
}

QString sqlPresente(QStringView riga)
{
    // IN gives null for a null status, and null OR false is still null; COALESCE turns that into
    // 0.
    return u"COALESCE(%1cd_stato_attuale IN ('IS', 'SO') OR %1cd_stato_elenco IN ('IS', 'SO'), 0)"_s.arg(riga);
}

QString sqlDeceduto(QStringView riga)
{
    return u"(%1fl_decesso IS 'S')"_s.arg(riga);
}

bool tieneElencoSpeciale(const Sessione &sessione)
{
    return !elencoSpecialeChiuso(sessione.edizione)
           || sessione.db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_stato_elenco <> '' OR cd_domanda_elenco"_s);
}

std::optional<clsRagioniere> clsRagioniere::cerca(const Sessione &sessione, int cdMatr)
{
    const auto riga = sessione.db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
    if (!riga)
        return std::nullopt;
    return clsRagioniere(*riga, NumeroIscrizione::testo(sessione, u"C", cdMatr));
}
