#include "prints/data/status_at_date.h"

#include "prints/data/print_data.h"

void Stampe::creaStatoAllaData(const Sessione &sessione, const clsStatus::Situazione &situazione)
{
    creaTabella(sessione, u"tmpStampaAlbo"_s);
    clsStatus(sessione).CoerenzaStatoAttualeAlboElenco(u"locale.tmpStampaAlbo"_s, situazione);
}

void Stampe::SQLIscrittiInData(const Sessione &sessione, clsStatus::Situazione situazione)
{
    if (!sessione.edizione.e({u"DORVALIS"}))
        situazione.nrAlbo = 0;
    creaStatoAllaData(sessione, situazione);
    CreaLocalQueryDef(sessione.db, u"SELECT CdMatr AS cd_matr, * FROM locale.tmpStampaAlbo"_s, u"qIscrittiInData"_s);
}
