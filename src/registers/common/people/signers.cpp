/*
 * Holds the table of signing offices with their columns in collegio_provinciale, and copies a
 * member's key and name into them.
 */
#include "registers/common/people/signers.h"

const std::vector<Firmatario> &Firmatario::tutti()
{
    static const std::vector<Firmatario> tutti{
        {u"IL PRESIDENTE"_s, u"presidente"_s, u"cd_matr_pres"_s, u"ds_nome_pres"_s, u"ds_cognome_pres"_s},
        {u"IL VICEPRESIDENTE"_s, u"vicepresidente"_s, u"cd_matr_vpres"_s, u"ds_nome_vpres"_s, u"ds_cognome_vpres"_s},
        {u"IL SEGRETARIO"_s, u"segretario"_s, u"cd_matr_seg"_s, u"seg_nome"_s, u"seg_cognome"_s},
    };
    return tutti;
}

const Firmatario *Firmatario::conCarica(const QString &nome)
{
    // "Vice Presidente" becomes "vicepresidente". The pointer returned stays valid, as the list is
    // static.
    const auto firmatario = std::ranges::find(tutti(), nome.toLower().remove(u' '), &Firmatario::carica);
    return firmatario == tutti().end() ? nullptr : &*firmatario;
}

void Firmatario::scrivi(Database &db, const QVariant &cdMatr) const
{
    // When no member matches, as with a Null key, the subquery has no row and all three columns
    // become NULL.
    db.esegui(u"UPDATE collegio_provinciale SET (%1, %2, %3) = (SELECT cd_matr, ds_nome, ds_cognome "
              "FROM ragioniere WHERE cd_matr = ?)"_s.arg(chiave, nome, cognome),
              cdMatr);
}

void Firmatario::aggiornaNome(Database &db, int cdMatr)
{
    // Goes through all offices, since one member may hold several.
    for (const Firmatario &firmatario : tutti()) {
        if (db.esiste(u"SELECT 1 FROM collegio_provinciale WHERE %1 = ?"_s.arg(firmatario.chiave), cdMatr))
            firmatario.scrivi(db, cdMatr);
    }
}
