#include "registers/common/people/member.h"

#include "registers/common/people/registration_number.h"

std::optional<clsRagioniere> clsRagioniere::cerca(const Sessione &sessione, int cdMatr)
{
    const auto riga = sessione.db.primaRiga(u"SELECT * FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
    if (!riga)
        return std::nullopt;
    return clsRagioniere(*riga, NumeroIscrizione::testo(sessione, u"C", cdMatr));
}
