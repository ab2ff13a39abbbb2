/*
 * Prepares the printed list of defaulters: the report itself and the table that it prints from. It
 * picks a layout, fills in the formulas that the layout has, and then writes the result of the
 * defaulters' query into qStampa, the table that those formulas refer to by name. Printing is left
 * to the caller.
 */
#include "fees/reminders/defaulters_report.h"

#include "prints/data/print_data.h"
#include "prints/data/report_printing.h"
#include "registers/common/people/person_class.h"
#include "registers/common/people/registration_number.h"

Report Quote::elencoMorosi(const Sessione &sessione, SceltaMorosi scelta, bool soloRiepilogo, bool conIndirizzo)
{
    const QString file = scelta.classe == u"P" ? u"StmElencoMorosiPrat.rpt"_s
                         : soloRiepilogo       ? u"StmElencoMorosiRiep.rpt"_s
                                               : u"StmElencoMorosi.rpt"_s;
    Report report = Stampe::apriReport(sessione, file);
    // The layouts differ in their formulas, so this one is set only where it exists.
    if (report.haFormula(u"NumeroIscrizione"_s)) {
        const QString tabella = tabellaPersona(scelta.classe).nome;
        report.impostaSql(u"NumeroIscrizione"_s,
                          u"(SELECT %1 FROM %2 WHERE %2.cd_matr = qStampa.cd_matr)"_s.arg(
                              NumeroIscrizione::espressioneTesto(sessione, scelta.classe), tabella));
    }
    QString titolo = soloRiepilogo ? u"Riepilogo Morosi"_s : u"Elenco Morosi"_s;
    // Years 2020 and 2023 give 'Elenco Morosi dal 2020 al 2023'; a year of 0 leaves its part out.
    if (scelta.dallAnno > 0)
        titolo += u" dal %1"_s.arg(scelta.dallAnno);
    if (scelta.allAnno > 0)
        titolo += u" al %1"_s.arg(scelta.allAnno);
    report.offri(u"Intestazione1"_s, sessione.collegio.nome);
    report.offri(u"Intestazione2"_s, titolo);
    report.offri(u"Ordinamento"_s, scelta.ordine == SceltaMorosi::PerNumero ? u"NumeroIscrizione"_s : u"CognomeNome"_s);
    report.offri(u"flIndirizzo"_s, conIndirizzo);
    const QString anno = u"{qStampa.cd_ann_comp}"_s;
    if (report.haFormula(u"Raggruppamento"_s))
        report.impostaFormula(u"Raggruppamento"_s,
                              {scelta.perVersamento ? anno + u" + ' ' + {qStampa.cd_tip_versamento}"_s : anno});
    // A payment type without a description is printed as its code.
    if (scelta.perVersamento && report.haFormula(u"Canale"_s))
        report.impostaSql(u"Canale"_s,
                          u"COALESCE((SELECT NULLIF(ds_tip_versamento, '') FROM tb_tip_versamento t WHERE "
                          "t.cd_tip_versamento = qStampa.cd_tip_versamento), qStampa.cd_tip_versamento)"_s);

    // scelta is a copy, so the caller's choice stays as it was.
    scelta.soloMorosi = true;
    Stampe::CreaLocalTabella(sessione.db, Stampe::SQLStampaMorosi(sessione, scelta), u"qStampa"_s);
    return report;
}
