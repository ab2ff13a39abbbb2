/*
 * Declares the openings of the label and membership card windows, taking bookings and cards from
 * rows of the sample database.
 */
#include "mail/labels/booking/bookings.h"
#include "openings/openings.h"
#include "protocol/service/print_query.h"

namespace {

// Needs at least one booked row, which it turns into the same type the window receives in normal
// use.
Passaggio conPrenotazione(Campione &prova)
{
    const Record prima = prova.db.primaRiga(u"SELECT * FROM etichette_prenotate"_s).value();
    return {.operazione = u"A"_s, .dati = Etichette::Prenotazione::da(prima)};
}

// Here riga carries the card's numero, not a rowid, together with the member it belongs to.
Passaggio conTesserino(Campione &prova)
{
    const Record primo = prova.db.primaRiga(u"SELECT * FROM tb_tesserini WHERE cd_classe = 'C'"_s).value();
    return {.classe = u"C"_s, .cdMatr = primo.intero(u"cd_matr"), .riga = primo.intero(u"numero")};
}

// The range from 2000 to 2100 is wide so that protocol entries of the sample fall inside it.
const Aperture aperture{
    {u"frmetic", {.classe = u"C"_s, .dati = RichiestaEtichette{.chiavi = {1, 2, 3}}}, {.atto = true}},
    {u"frmetch4", {.operazione = u"D"_s}},
    {u"frmetch4", conPrenotazione},
    {u"frmetch3", {.operazione = Etichette::ogniTipo}},
    {u"frmetch1", {.operazione = Etichette::ogniTipo}, {.daNonPremere = {u"chkStampaDiretta"_s}}},
    {u"frmetch1",
     {.dati = Protocollo::EtichetteProtocollo{{QDate(2000, 1, 1), QDate(2100, 1, 1)}}},
     {.daNonPremere = {u"chkStampaDiretta"_s}}},
    {u"frmTesseriniGest", conTesserino},
    {u"frmTesserino", conTesserino},
    {u"frmTesseriniStampa", Passaggio()},
};

} // namespace
