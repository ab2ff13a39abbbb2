#pragma once

#include "letters/engine/letter.h"

namespace Certificati {

// The fields of a certificate whose word depends on the person's sex.
struct Concordanza
{
    Lettera &lettera;
    bool uomo;

    void parola(const QString &campo, const QString &maschile, const QString &femminile) const
    {
        lettera.imposta(campo, uomo ? maschile : femminile);
    }
    // "o" or "a" into the fields testo1, testo2 ...
    void desinenze(std::initializer_list<int> testi) const
    {
        for (const int numero : testi)
            parola(u"testo"_s + QString::number(numero), u"o"_s, u"a"_s);
    }
};

inline void scriviIntestazione(Lettera &lettera)
{
    lettera.impostaDaSQL(u"SELECT ds_citta AS albo, ds_ind AS viaalbo, nr_tl_collegio AS telalbo, nr_fax AS faxalbo, "
                         "trim(COALESCE(cd_cap, '') || ' ' || COALESCE(ds_citta, '')) AS capalbo, cd_piva AS codalbo, "
                         "e_mail AS email FROM collegio_provinciale"_s);
}

} // namespace Certificati
