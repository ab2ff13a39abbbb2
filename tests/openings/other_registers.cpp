/*
 * Tells how the windows for external people, bodies, groups and their members are opened on the
 * sample register. An entry holds either a fixed Passaggio or a function that first changes the
 * register or the session and then returns one.
 */
#include "openings/openings.h"
#include "registers/other/external/external_prints.h"
#include "registers/other/groups/groups.h"
#include "registers/other/groups/members.h"

namespace {

const Passaggio gruppo{.classe = u"G"_s, .cdMatr = 1, .nominativo = u"COMMISSIONE FORMAZIONE"_s};
const Passaggio esterno{.classe = u"S"_s, .cdMatr = 1, .dati = Componenti::Appartenenza{1}};

// An untidy register has every group ceased.
Apertura::Prepara conGruppiAttivi(const Passaggio &passaggio)
{
    // Captured by value: the callers pass temporaries, which are gone by the time the function
    // runs.
    return [passaggio](Campione &prova) {
        prova.db.esegui(u"UPDATE gruppi SET dt_cessazione = NULL WHERE cd_gruppo = 1"_s);
        return passaggio;
    };
}

Passaggio conEsterniScelti(Campione &prova)
{
    // The choice of 1 and 2 reaches the window through the session, since the Passaggio returned
    // is empty.
    StampaEsterni::scegli(prova.sessione, {1, 2});
    return {};
}

const Aperture aperture{
    {u"frmSimp", Passaggio{}},
    {u"frmSimp", {.operazione = u"PR"_s}},
    {u"frmlsimp", Passaggio{}, {.scritteDaTutti = {u"tmp_simp"_s}}},
    {u"simpsta", conEsterniScelti, {.scritteDaTutti = {u"tmp_simp"_s}, .atto = true}},
    {u"enti", Passaggio{}},
    {u"frmGrup", Passaggio{}},
    {u"frmLGrup", conGruppiAttivi({.dati = Gruppi::Ricerca{}})},
    {u"frmLGrup", conGruppiAttivi(esterno)},
    {u"frmComp", esterno},
    {u"componenti", gruppo},
    {u"componenti", {.classe = u"A"_s, .cdMatr = 1, .numero = 1}},
    {u"frmSelRespGrup", gruppo},
    {u"frmStoricoRespGrup", gruppo},
    {u"frmRelazGrup", gruppo},
};

} // namespace
