/*
 * Prepares the protocol's lists, labels and receipt, each taking the place of the report handed
 * over.
 */
#include "paper/paper.h"
#include "protocol/entries/entry_outputs.h"
#include "protocol/prints/lists/register_list.h"

namespace {

using namespace Protocollo;

ProvaReport::Prepara elenco(const QString &tipo, bool etichette)
{
    // Type and flag are copied, because the lambda runs after this function has returned.
    return [=](RegistroProva &prova, Report &report) {
        report = preparaElenco(prova.sessione, {.tipo = tipo, .primo = {2026}, .conArgomenti = true}, etichette).report;
    };
}

const ProvaReport generale(u"protinout.rpt", elenco({}, false));
const ProvaReport interno(u"protinter.rpt", elenco(u"INT"_s, false));
const ProvaReport etichette(u"et_protinout.rpt", elenco({}, true));
const ProvaReport ricevuta(u"prot_ricevuta.rpt", [](RegistroProva &prova, Report &report) {
    // Some incoming entry is all the receipt needs, so no order is asked for.
    const Chiave chiave = Chiave::di(*prova.db.primaRiga(u"SELECT * FROM prot_registrazione WHERE tipo = 'IN'"_s));
    report = ricevutaDi(prova.sessione, Voce::leggi(prova.sessione, chiave));
});

} // namespace
