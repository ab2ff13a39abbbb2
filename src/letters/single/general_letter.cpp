/*
 * Fills a letter with today's date and the college's own data, and signs it only if a signature
 * was chosen.
 */
#include "letters/engine/college_fields.h"
#include "platform/values/format.h"

// On the college's letterhead, to nobody in particular.
Lettera letteraGenerica(const Sessione &sessione, const DatiLettera &dati)
{
    Lettera lettera(sessione, dati.modello);
    const QDate oggi = sessione.dialogo.oggi();
    lettera.imposta(u"datacorrente"_s, testoData(oggi));
    lettera.imposta(u"annocorrente"_s, oggi.toString(u"yy"_s));
    // In SQL a NULL would blank the whole joined text, hence COALESCE; trim removes the space left
    // when postcode or city is missing.
    lettera.impostaDaSQL(u"SELECT ds_citta AS albo, ds_ind AS viaalbo, "
                         "trim(COALESCE(cd_cap, '') || ' ' || COALESCE(ds_citta, '')) AS capalbo, "
                         "nr_tl_collegio AS telalbo, nr_fax AS faxalbo, cd_piva AS codalbo, e_mail AS email, "
                         "ds_citta AS collegio FROM collegio_provinciale"_s);
    lettera.imposta(u"citta"_s, sessione.collegio.citta);
    lettera.imposta(u"albocorr"_s, sessione.collegio.citta);
    if (dati.firma)
        CampiEnte::scriviFirma(lettera, sessione, *dati.firma);
    return lettera;
}
