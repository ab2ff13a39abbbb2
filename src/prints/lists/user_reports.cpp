/*
 * Finds the office's own report layouts by kind and prepares a chosen one over the people whom
 * this workstation has selected. elenco gives the names to choose from, and prepara opens one of
 * them, supplies its formulas, fills the rows and refuses when there are none.
 */
#include "prints/lists/user_reports.h"

#include "platform/values/refusal.h"
#include "prints/lists/register_print.h"
#include "registers/common/people/registration_number.h"

namespace {

// One order's own layouts read from the selection when each of its members was last drawn and, on the first row, how
// they were found.
void completaSelezione(const Sessione &sessione, const QString &ricerca)
{
    // A CASE without ELSE gives NULL: with progressivo 3, 4 and 5, row 3 gets the search text and
    // the other two are emptied. IS NOT TRUE also counts draws where escluso is NULL.
    sessione.db.esegui(
        u"UPDATE tmp_rag SET dt_ultimo_sorteggio = (SELECT MAX(dt_sorteggio) FROM sorteggi JOIN componenti_sorteggio c "
        "ON c.id_sorteggio = sorteggi.id WHERE c.cd_matr = tmp_rag.cd_matr AND c.escluso IS NOT TRUE), "
        "intestazione = CASE progressivo WHEN (SELECT MIN(progressivo) FROM tmp_rag WHERE UserName = ?1) THEN ?2 END "
        "WHERE UserName = ?1"_s,
        sessione.postazione, ricerca);
}

} // namespace

QStringList StampeUtente::elenco(const Cartelle &cartelle, const QString &tipo)
{
    // Any other kind is its own prefix: DUV_C looks for DUV_C*.rpt.
    const QString inizio = tipo == u"C" ? u"Ute_"_s : tipo == u"P" ? u"Utp_"_s : tipo;
    QStringList nomi;
    for (const QString &cartella : {cartelle.stampe(), cartelle.database, QString(cartelle.dati + u"stampe/"_s)}) {
        for (const QString &nome :
             QDir(cartella).entryList({inizio + u"*.rpt"_s}, QDir::Files, QDir::Name | QDir::IgnoreCase)) {
            // The first folder that has a name decides its spelling, and later folders append
            // theirs, so the list is sorted within each folder and not as a whole.
            if (!nomi.contains(nome, Qt::CaseInsensitive))
                nomi << nome;
        }
    }
    return nomi;
}

Report StampeUtente::prepara(const Sessione &sessione, const QString &tipo, const QString &file, int profilo,
                             const QString &ricerca)
{
    const bool praticanti = tipo == u"P";
    const QString chi = praticanti ? u"praticanti"_s : sessione.edizione.professionisti;
    Report report = StampaAlbo::apri(sessione, file, u"Elenco "_s + chi, sessione.dialogo.oggi(), profilo);
    report.offri(u"Ricerca"_s, ricerca.trimmed());
    if (!praticanti && sessione.collegio.codiceCliente == u"QZA-04")
        completaSelezione(sessione, ricerca);
    // The number is worked out by a subquery for each row, and only where the layout has that
    // formula.
    if (praticanti && report.haFormula(u"NumeroIscrizione"_s))
        report.impostaSql(u"NumeroIscrizione"_s,
                          u"(SELECT %1 FROM praticante WHERE praticante.cd_matr = qStampa.qPrat_cd_matr)"_s.arg(
                              NumeroIscrizione::espressioneTesto(sessione, u"P")));
    const int quanti =
        praticanti ? Stampe::creaQStampaPraticanti(sessione) : Stampe::creaQStampa(sessione, {.profilo = profilo});
    esigi(quanti > 0, u"Non ci sono "_s + chi + u" da stampare!"_s);
    return report;
}
