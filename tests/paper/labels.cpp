/*
 * Produces the labels, mailing lists, circular and registered mail list. All but the protocol
 * labels print from bookings, so their functions call prenota first and then ask for every type of
 * booking. The protocol labels come from a range of dates and numbers instead.
 */
#include "mail/labels/booking/bookings.h"
#include "mail/labels/output/addresses.h"
#include "mail/labels/output/documents.h"
#include "mail/labels/output/protocol_labels.h"
#include "paper/paper.h"
#include "platform/documents/mail_merge.h"

using namespace Etichette;

namespace {

void prenota(RegistroProva &prova)
{
    // Books keys 1, 2 and 3 for each of the six classes, eighteen in all, with AR for class C and
    // R for the others, so that the outputs meet both kinds.
    for (const QChar classe : u"CPSEGA"_s)
        PrenotaDaElenco(prova.sessione, classe, {.chiavi = {1, 2, 3}}, classe == u'C' ? u"AR"_s : u"R"_s);
}

std::vector<DocumentoWord> unione(RegistroProva &prova, const QString &modello)
{
    prenota(prova);
    // One function serves both templates: stetich.doc gives labels, and distinta.doc the list.
    const TipoUnione tipo = modello == u"stetich.doc" ? TipoUnione::Etichette : TipoUnione::Elenco;
    return {UnioneEtichette(prova.sessione, ogniTipo, {tipo, formati(prova.db, true).front()})};
}

const ProvaModello etichette(u"stetich.doc", unione);
const ProvaModello lista(u"distinta.doc", unione);

// The merge is the user's: here we do it for him.
const ProvaModello circolare(u"circol.doc", [](RegistroProva &prova, const QString &) {
    prenota(prova);
    // The document is merged with the first booked address alone.
    const StampaUnione lettere(ApriCircolareNuova(prova.sessione, ogniTipo), Indirizzo::colonne());
    return std::vector{lettere.lettera(indirizzi(prova.sessione, ogniTipo).front().riga())};
});

const ProvaModello protocollo(u"stetipr.doc", [](RegistroProva &prova, const QString &) {
    return std::vector{UnioneEtichetteProtocollo(prova.sessione, {{QDate(2000, 1, 1), QDate(2100, 1, 1), 1, 9}, 2},
                                                 formati(prova.db, true).front())};
});

const ProvaReport raccomandate(u"distracc.rpt", [](RegistroProva &prova, Report &report) {
    prenota(prova);
    report = distinta(prova.sessione);
});

} // namespace
