/*
 * Sets by hand the formulas and work tables that these layouts find ready when the report printer
 * opens them. Each function runs on a report already opened and before its pages are composed.
 */
#include "paper/paper.h"
#include "prints/data/print_data.h"
#include "prints/data/print_table.h"
#include "registers/common/people/registration_number.h"

// What the report printer hands to its layouts.
namespace {

const ProvaReport perUnaPersona(u"DUV_*", [](RegistroProva &prova, Report &report) {
    // The class is the second piece of the name: DUV_C_x.rpt would give C.
    const QString classe = QFileInfo(report.layout().file).fileName().section(u'_', 1, 1);
    // Somebody with a payment in that class, so that there is a person to print.
    const int chiave = prova.db.valore(u"SELECT cd_matr FROM quote_pagate WHERE cd_tip_collegio = ?"_s, classe).toInt();
    report.imposta(u"CdMatr"_s, chiave);
    report.imposta(u"NrIscrizione"_s, NumeroIscrizione::testo(prova.sessione, classe, chiave));
    report.imposta(u"Intestazione"_s, prova.sessione.collegio.nome);
});

const ProvaReport conLeFoto(u"utf_elenco.rpt", [](RegistroProva &prova, Report &report) {
    Stampe::creaQStampa(prova.sessione, {.situazione = {u"IS-SO"_s, prova.dialogo.oggi()}, .profilo = -2});
    report.imposta(u"Intestazione"_s, prova.sessione.collegio.nome);
});

const ProvaReport registroGiornaliero(u"prot_rgp.rpt", [](RegistroProva &prova, Report &report) {
    report.imposta(u"Intestazione"_s, prova.sessione.collegio.nome);
    // Both ends are the same day, that of the two rows below.
    for (const QString &estremo : {u"DataRegIni"_s, u"DataRegFin"_s})
        report.imposta(estremo, u"16/03/2026"_s);
    // The table has to exist before the rows go in. One row has a bare day and a note, the other
    // an hour and no note.
    Stampe::creaTabella(prova.sessione, u"ProtGG"_s);
    prova.db.esegui(u"INSERT INTO ProtGG (flag, anno, id_prot, tipo, dt_protocollo, Note, allegatiE) VALUES "
                    "('P', 2026, 42, 'IN', '2026-03-16', 'Domanda di iscrizione', 'domanda.pdf'), "
                    "('M', 2026, 41, 'OUT', '2026-03-16 10:30:00', NULL, 'Oggetto corretto')"_s);
});

} // namespace
