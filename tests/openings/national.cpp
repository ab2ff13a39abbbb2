/*
 * Declares the openings of the windows tied to the pension fund and the national register,
 * preparing local rows or a test server first.
 */
#include "national/communications/national_office.h"
#include "national/link/notices.h"
#include "openings/openings.h"

namespace {

// ?1 is bound once and used in both rows. REPLACE lets them take the place of rows already stored
// under the same key.
Passaggio conVariazioniCassa(Campione &prova)
{
    const Passaggio membro = conIscritto()(prova);
    prova.db.esegui(u"REPLACE INTO variazioni_eppi VALUES (?1, 1, '2019-05-02', 0, '2019-05-01'), "
                    "(?1, 2, '2024-11-12', 1, NULL)"_s,
                    membro.cdMatr);
    return membro;
}

// The number and the tax code must belong to the same person on the server, or the card stays
// closed. The server is left with prova because the window needs it after this function has
// returned.
Passaggio conSchedaNazionale(Campione &prova)
{
    prova.sessione.collegio.codiceCliente = u"KZD-BO"_s;
    prova.tieni<ServerNazionale>(prova);
    return {.numero = 12, .testo = ServerNazionale::codiceFiscale};
}

const Aperture aperture{
    {u"frmVarStatoEppi", conVariazioniCassa},
    {u"frmParametri12", {.dati = AlboUnico::Notifica{.parti = AlboUnico::FlStudio, .confrontata = true}}},
    {u"frmParametri12", {.dati = AlboUnico::Notifica{.FlSTP = true, .parti = AlboUnico::FlCompleta}}},
    {u"frmAlboUnicoAna",
     conSchedaNazionale,
     // Whoever first connects protects the login.
     {.edizioni = {u"MERIDANT"_s}, .scritteDaTutti = {u"VekGenerali.note"_s}}},
};

} // namespace
