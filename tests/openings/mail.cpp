/*
 * Declares the openings of the mailing windows, filling the queue table that each of them reads
 * before it opens.
 */
#include "mail/sender/queue.h"
#include "openings/openings.h"

namespace {

using Spedizione::Coda;

// The table is a parameter because the two windows work on different queues; up to 12 members are
// added to it, all for certified mail.
Apertura::Prepara conElenco(Coda::Tabella tabella)
{
    return [tabella](Campione &prova) {
        std::vector<Spedizione::Destinatario> iscritti;
        for (const Riga &riga : prova.db.righe(u"SELECT cd_matr, ds_cognome FROM ragioniere LIMIT 12"_s))
            iscritti.push_back({u"C"_s, riga.intero(0), riga.testo(1), Spedizione::Canale::Pec});
        Coda(prova.sessione, tabella).aggiungi(iscritti);
        return Passaggio{.operazione = u"C"_s};
    };
}

const QStringList elenchi{u"tmpMailFax"_s, u"tmpMailFaxElenchi"_s};

const Aperture aperture{
    {u"frmVekMailFax", conElenco(Coda::tmpMailFax), {.scritteDaTutti = elenchi}},
    {u"frmSpedizione", conElenco(Coda::tmppf), {.scritteDaTutti = elenchi}},
    {u"frmDatiRecenti",
     [](Campione &prova) {
         Coda coda(prova.sessione);
         coda.consegna({{.classe = u"X"_s, .nome = u"ROSSI"_s, .canale = Spedizione::Canale::Email}});
         coda.consegna({});
         return Passaggio{.dati = coda};
     }},
    {u"frmParametri9", {.riga = 1}},
    {u"frmParametri11", Passaggio(), {.atto = true}}, // its opener stores the account
};

} // namespace
