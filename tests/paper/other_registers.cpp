/*
 * Prints the lists of outsiders and groups and the letter that convenes a group, with the
 * program's own functions. The two lists of outsiders replace the report they are handed, while
 * the one of groups fills it.
 */
#include "paper/paper.h"
#include "prints/data/report_printing.h"
#include "registers/other/external/external_prints.h"
#include "registers/other/groups/convocation.h"
#include "registers/other/groups/groups.h"

namespace {

const ProvaReport personalizzata(u"par_simp.rpt", [](RegistroProva &prova, Report &report) {
    QVariantMap spunte;
    // The keys of a QVariantMap are case sensitive, so Ente keeps its capital.
    for (const QString &colonna : u"matr nominativo titolo Ente fiscale abitazione studio"_s.split(u' '))
        spunte[colonna] = true;
    StampaEsterni::scegli(prova.sessione, {1, 2, 3});
    report = Stampe::apriElenco(prova.sessione, u"par_simp.rpt"_s, u"S");
    StampaEsterni::prepara(prova.sessione, report, u"Tutti i dati"_s, spunte, StampaEsterni::PerCap);
});

const ProvaReport esterni(u"elsimp.rpt", [](RegistroProva &prova, Report &report) {
    report = Stampe::apriElenco(prova.sessione, u"elsimp.rpt"_s, u"S");
});

const ProvaReport gruppi(u"stmgrp.rpt", [](RegistroProva &prova, Report &report) {
    // The 0 names no single group: gruppiConLoStessoNome passes it too and finds two groups on the
    // page.
    Gruppi::preparaStampa(prova.sessione, report, 0);
});

const ProvaModello convocazione(u"Lettera Convocazione Commissione.doc", [](RegistroProva &prova, const QString &) {
    // Group 1 needs a meeting in the sample register.
    const Record riunione = prova.db.primaRiga(u"SELECT * FROM gruppi_calendario WHERE cd_gruppo = 1"_s).value();
    return std::vector{
        Gruppi::convocazione(prova.sessione, 1, riunione.dataOra(u"cd_data"), riunione.testo(u"cd_note")).documento()};
});

} // namespace
