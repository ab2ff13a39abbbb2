/*
 * Declares the openings for registration, applications and changes of a member's state. Some
 * windows only need a member; others also need an application in tb_domande_rag, which is inserted
 * when the opening is prepared.
 */
#include "openings/openings.h"
#include "platform/database/database.h"

namespace {

// An application for registration that waits for its deliberation.
Apertura::Prepara conDomanda(const QString &operazione)
{
    return [operazione](Campione &prova) {
        Passaggio domanda = conIscritto(operazione)(prova);
        prova.db.inserisci(u"tb_domande_rag"_s, {{u"nr_protocollo"_s, 9001},
                                                 {u"cd_tipo_domanda"_s, u"IS"_s},
                                                 {u"cd_mot_domanda"_s, u"AL"_s},
                                                 {u"cd_mot_evento"_s, u"RE"_s},
                                                 {u"st_istruttoria"_s, u"DP"_s},
                                                 {u"cd_matr"_s, domanda.cdMatr},
                                                 {u"nr_albo"_s, domanda.nrAlbo},
                                                 {u"nr_collegio"_s, domanda.numero}});
        // Must follow the insertion directly: another insert in between would make this the key of
        // a different row.
        domanda.riga = prova.db.ultimaChiave();
        return domanda;
    };
}

// The last entry opens with RS but asks for a member in state SO, as there must be a suspension to
// end.
const Aperture aperture{
    {u"frmRicAlbo", {.operazione = u"I"_s}},
    {u"frmRicAlbo", {.operazione = u"I"_s, .elencoSpeciale = true}},
    {u"frm00", {.operazione = u"I"_s}},
    {u"frm06", {.classe = u"C"_s}, {.atto = true}},
    {u"frm06", conIscritto(u"CA"_s), {.atto = true}},
    {u"frm06", conDomanda(u"MO"_s)},
    {u"frmistr", conDomanda(u"IA"_s)},
    {u"frmIscrizioniMultiple", conDomanda({}), {.atto = true}},
    {u"frm10", conDomanda(u"SN"_s)},
    {u"frmDomandeAlbo", conDomanda(u"IA"_s)},
    {u"frmDomandeAlbo", conDomanda(u"CP"_s)},
    {u"frm09", conIscritto(u"SO"_s)},
    {u"frm09", conIscritto(u"RS"_s, {}, u"SO"_s)},
};

} // namespace
