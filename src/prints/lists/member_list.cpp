/*
 * Prepares the list of members of either register, in the order refuse, open, select, sort, head.
 * The check and the selection both build on statoNelPeriodo, so they agree on status and period;
 * nrAlbo, the initials and the caller's criterion limit only the rows. Criteria are written in the
 * reports' formula language and turned into SQL where the database is asked directly.
 */
#include "prints/lists/member_list.h"

#include "platform/values/refusal.h"
#include "prints/data/report_printing.h"
#include "registers/common/people/registration_number.h"

namespace {

// The layouts take a member's state and number from the register that he is on; he may have left this one.
void mostraElencoSpeciale(const Sessione &sessione, Report &report)
{
    const QString numero = NumeroIscrizione::sulRegistro(NumeroIscrizione::espressioneTesto(sessione, u"C"),
                                                         u"ragioniere.nr_elenco IS NOT NULL"_s);
    for (const auto &[formula, sql] :
         {std::pair(u"Numero"_s, numero),
          {u"CodiceStato"_s, u"ragioniere.cd_stato_elenco"_s},
          {u"Iscrizione"_s, u"ragioniere.dt_iscrizione_elenco"_s},
          {u"Evento"_s, u"(SELECT MAX(dt_evento_el) FROM stato_attuale suo WHERE suo.cd_matr = ragioniere.cd_matr "
                        "AND suo.fl_iscritto_elenco)"_s}}) {
        // The caller may name another layout, so formulas that it does not have are skipped.
        if (report.haFormula(formula))
            report.impostaSql(formula, sql);
    }
}

} // namespace

Report ElencoIscritti::prepara(const Sessione &sessione, const QString &file, const Condizione &criterio) const
{
    esigi(esiste(sessione.db), u"Non ci sono "_s + sessione.edizione.professionisti + u" da stampare!"_s);
    Report report = Stampe::apriElenco(sessione, file, u"C");
    // The criterion is joined on as it is, so it must be empty or begin with " and ".
    report.seleziona(selezione(sessione.db) + criterio);
    if (elencoSpeciale)
        mostraElencoSpeciale(sessione, report);
    report.ordina(campiOrdine(sessione.edizione));
    periodo.scriviTestata(sessione.db, report, tipo());
    return report;
}

// The row of stato_attuale is that of the register. Who has left the Ravi for the Elenco Speciale is not among those
// whom it cancelled.
QString ElencoIscritti::registro() const
{
    return elencoSpeciale ? u"{ragioniere.nr_elenco} > 0 and {stato_attuale.fl_iscritto_elenco} = True"_s
                          : u"{ragioniere.cd_stato_attuale} <> '' and {ragioniere.fl_iscritto_elenco} = False "
                            "and {stato_attuale.fl_iscritto_elenco} = False"_s;
}

// What the register, the status and the period say, in the formula language.
Condizione ElencoIscritti::statoNelPeriodo() const
{
    const QString suo =
        elencoSpeciale ? u" and {ragioniere.cd_stato_elenco} = ?"_s : u" and {ragioniere.cd_stato_attuale} = ?"_s;
    const QString iscrizione =
        elencoSpeciale ? u"{ragioniere.dt_iscrizione_elenco}"_s : u"{ragioniere.dt_iscrizione}"_s;
    const QString evento = elencoSpeciale ? u"{stato_attuale.dt_evento_el}"_s : u"{stato_attuale.dt_evento_al}"_s;
    // For IS the period concerns the day of registration, for other states the day of the event:
    // CA in the Elenco Speciale looks at dt_evento_el, IS at dt_iscrizione_elenco.
    return Condizione{registro() + suo, {stato}} + periodo.formula(stato == u"IS" ? iscrizione : evento);
}

bool ElencoIscritti::esiste(Database &db) const
{
    // The period plays no part without a status; one member with a key other than 0 is enough.
    if (stato.isEmpty())
        return db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_matr <> 0"_s);
    const Condizione condizione = Formule().sql(statoNelPeriodo());
    return db.esiste(u"SELECT 1 FROM ragioniere JOIN stato_attuale USING (cd_matr) WHERE "_s + condizione.testo,
                     condizione.valori);
}

Condizione ElencoIscritti::selezione(Database &db) const
{
    Condizione formula = stato.isEmpty() ? Condizione{registro()} : statoNelPeriodo();
    if (elencoSpeciale) { // the row of stato_attuale that a layout reads may be the Ravi's
        const Condizione quali = Formule().sql(formula);
        QVariantList chiavi;
        for (const Riga &riga : db.righe(
                 u"SELECT ragioniere.cd_matr FROM ragioniere JOIN stato_attuale USING (cd_matr) WHERE "_s + quali.testo,
                 quali.valori))
            chiavi << riga.valore(0);
        // The keys found replace the whole formula, so the report no longer tests stato_attuale
        // itself. The register number and the initials must be added after this, or they would be
        // lost.
        formula = {u"{ragioniere.cd_matr} in ?"_s, {QVariant(chiavi)}};
    }
    if (nrAlbo > 0)
        formula += {u" and {ragioniere.nr_albo} = ?"_s, {nrAlbo}};
    return formula + iniziali.formula(u"{ragioniere.ds_cognome}"_s);
}

// By what it prints.
QStringList ElencoIscritti::campiOrdine(const Edizione &edizione) const
{
    if (ordine == PerCognome)
        return {u"+{ragioniere.ds_cognome}"_s, u"+{ragioniere.ds_nome}"_s};
    QStringList campi = NumeroIscrizione::campiOrdine(edizione, u"C");
    // The selection admits only members with nr_elenco above 0, so this key is equal for all of
    // them and those who have since left are not sorted apart.
    if (elencoSpeciale)
        campi.replaceInStrings(u"{ragioniere.fl_iscritto_elenco}"_s, u"{ragioniere.nr_elenco} > 0"_s);
    // The date goes in front and the number fields stay behind it, to settle the order within one
    // day.
    if (ordine == PerDataIscrizione)
        campi.prepend(elencoSpeciale ? u"+{ragioniere.dt_iscrizione_elenco}"_s : u"+{ragioniere.dt_iscrizione}"_s);
    return campi;
}

int ElencoIscritti::tipo() const
{
    // The position is the code: all 0, IS 1, CA 2, SO 3. The Elenco Speciale has 4 whatever the
    // status, and an unknown status gives -1.
    return elencoSpeciale ? 4 : int(QStringList{u""_s, u"IS"_s, u"CA"_s, u"SO"_s}.indexOf(stato));
}
