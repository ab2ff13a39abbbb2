/*
 * Lists the openings of the windows on study titles, qualification, training credits and
 * qualifying exams. Training and candidates need rows found or added at opening time; the rest use
 * a ready person, a row number or nothing.
 */
#include "openings/openings.h"
#include "sample/training.h"

namespace {

Passaggio conFormazione(Campione &prova)
{
    // The training rows go in first, so that they are there when the window opens on the member.
    aggiungiFormazione(prova.db, prova.sessione.cartelle.dati, prova.sessione.edizione, prova.dialogo.oggi());
    return conIscritto()(prova);
}

Passaggio conCandidato(Campione &prova)
{
    // MAX gives one candidate whatever the number of rows; with none it is null and cdMatr becomes
    // 0.
    return {.classe = u"P"_s,
            .cdMatr = prova.db.valore(u"SELECT MAX(cd_matr) FROM esami_abilitazione_praticanti"_s).toInt()};
}

const Aperture aperture{
    {u"titolo", conIscritto()},
    {u"titolo", conPraticante()},
    {u"frmAbilitazione", conIscritto(), {.senzaFlagWeb = true}},
    {u"frmAbilitazione", conPraticante(), {.senzaFlagWeb = true}},
    {u"abilitazione", conIscritto(), {.senzaFlagWeb = true}},
    {u"frmFPC", conFormazione, {.edizioni = {u"DORVALIS"_s, u"SOLVARIS"_s}}},
    {u"frmFiltroFPC", conFormazione, {.edizioni = {u"DORVALIS"_s, u"SOLVARIS"_s}}},
    {u"frmEsami_Abilitazione", Passaggio{}, {.senzaFlagWeb = true}},
    {u"frmEsami_Abilitazione", conCandidato, {.senzaFlagWeb = true}},
    {u"frmExportEsami", {.riga = 1}},
    {u"frmStampaEsami", {.riga = 1}},
};

} // namespace
