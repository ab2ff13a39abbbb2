#include "paper/paper.h"
#include "prints/data/print_data.h"
#include "prints/data/print_table.h"

// What the report printer hands to its layouts.
namespace {

const ProvaReport perUnaPersona(u"DUV_*", [](RegistroProva &, Report &report) { report.imposta(u"CdMatr"_s, 1); });

const ProvaReport conLeFoto(u"utf_elenco.rpt", [](RegistroProva &prova, Report &) {
    prova.db.esegui(u"INSERT INTO tmp_rag (cd_matr, UserName) SELECT cd_matr, ? FROM ragioniere"_s,
                    prova.sessione.postazione);
    Stampe::creaQStampa(prova.sessione, {.profilo = -2});
});

const ProvaReport registroGiornaliero(u"prot_rgp.rpt", [](RegistroProva &prova, Report &) {
    Stampe::creaTabella(prova.sessione, u"ProtGG"_s);
    prova.db.esegui(u"INSERT INTO ProtGG (flag, anno, id_prot, tipo, dt_protocollo, Note, allegatiE) VALUES "
                    "('P', 2026, 42, 'IN', '2026-03-16', 'Domanda di iscrizione', 'domanda.pdf'), "
                    "('M', 2026, 41, 'OUT', '2026-03-16 10:30:00', NULL, 'Oggetto corretto')"_s);
});

} // namespace
