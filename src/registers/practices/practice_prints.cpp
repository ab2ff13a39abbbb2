/*
 * Feeds the report of practices and builds two Word documents about them. preparaElenco() gives
 * the report its keys, order and headings. elenco() and scheda() take their text from datiESoci(),
 * which puts the data of the practice before a line from rigaSocio() for each current member, and
 * pass it to componi(), which fills studio.doc. The members come from Soci::di(), so the columns
 * read here are the names given in that query.
 */
#include "registers/practices/practice_prints.h"

#include "platform/database/names.h"
#include "platform/values/long_work.h"
#include "platform/values/texts.h"
#include "registers/common/people/member.h"
#include "registers/other/records.h"
#include "registers/practices/partners.h"

namespace {

// The columns that are given, each after a dash.
QString inFila(const Record &riga, const QString &colonne)
{
    // The result begins with a dash too: 111, empty and 333 give " - 111 - 333". datiStudio() cuts
    // the first three characters off, while rigaSocio() needs them to join the text to the city.
    // If all are empty, so is the result, and cutting it does no harm.
    QString testo;
    for (const QString &colonna : colonne.split(u' ')) {
        if (!riga.testo(colonna).isEmpty())
            testo += u" - "_s + riga.testo(colonna);
    }
    return testo;
}

QString datiStudio(const Record &studio)
{
    QString testo = u"\n"_s;
    // Without a street the whole address line is left out, town included. The labels further down
    // are printed even when their values are empty.
    if (!studio.nullo(u"ds_indirizzo"))
        testo +=
            u"%1 - %2 %3 (%4)"_s.arg(Testi::inizialiMaiuscole(studio.testo(u"ds_indirizzo")), studio.testo(u"cd_cap"),
                                     studio.testo(u"ds_localita"), studio.testo(u"cd_provincia"));
    testo += u"\nTel. %1\nFax %2\nPartita IVA %3 Cod.Fisc. %4\nConst. %5"_s.arg(
        inFila(studio, u"nr_telefono nr_telefono2 nr_telefono3"_s).mid(3),
        inFila(studio, u"nr_fax nr_fax2 nr_fax3"_s).mid(3), studio.testo(u"cd_iva"), studio.testo(u"cd_fiscale"),
        testoData(studio.data(u"dt_istituzione")));
    if (!studio.nullo(u"dt_cessazione"))
        testo += u" Cess. "_s + testoData(studio.data(u"dt_cessazione"));
    return testo + u"\n\n"_s;
}

// The text depends on the class: a body has just its name, a registered member his orders, an
// outside professional his register. The tests go from one class to the next, so their order
// matters.
QString rigaSocio(const Sessione &sessione, const Record &socio)
{
    const auto iniziali = [&socio](QStringView colonna) {
        return Testi::inizialiMaiuscole(socio.testo(colonna).trimmed());
    };
    const QString classe = socio.testo(u"cd_classe");
    // Soci::di() gives the name of a body as cognome, and it has no title or first name.
    if (classe == u"E")
        return iniziali(u"cognome") + u" - Enti e Società"_s;
    // Trimmed before the tab is added: a missing title leaves no space in front, and the tab that
    // separates name and details survives.
    const QString persona =
        u"%1 %2 %3"_s.arg(socio.testo(u"titolo"), iniziali(u"nome"), iniziali(u"cognome")).trimmed() + u'\t';
    // A member who does not figure as registered is named without any order.
    if (classe == u"C" && !figuraIscritto(socio))
        return persona;
    if (classe == u"C") {
        const Edizione &edizione = sessione.edizione;
        // The orders follow the city without a separator of their own, since inFila() already
        // starts with one.
        return u"%1 - %2 di %3%4"_s.arg(
            persona, edizione.e({u"SOLVARIS"}) ? edizione.titoloEnte : edizione.professione,
            Testi::inizialiMaiuscole(sessione.collegio.citta),
            Testi::inizialiMaiuscole(inFila(socio, u"ds_ordine_attuale ds_ordine1 ds_ordine2 ds_ordine3"_s)));
    }
    // Class P ends here, with no text.
    if (classe != u"S")
        return {};
    if (socio.nullo(u"ds_albo"))
        return persona;
    // The place of the order is preferred, then the province of registration; with neither, " di "
    // is left out as well.
    const QString dove = iniziali(u"ds_ordine").isEmpty() ? iniziali(u"ds_provincia") : iniziali(u"ds_ordine");
    return persona + u" - "_s + iniziali(u"ds_albo") + (dove.isEmpty() ? QString() : u" di "_s + dove);
}

QString datiESoci(const Sessione &sessione, const Record &studio)
{
    QString testo = datiStudio(studio);
    // Today's date keeps former members out of both documents.
    for (const Record &socio : Soci::di(sessione.db, studio.intero(u"cd_gruppo"), sessione.dialogo.oggi()))
        testo += rigaSocio(sessione, socio) + u'\n';
    return testo;
}

DocumentoWord componi(const Sessione &sessione, const QString &titolo, const QString &denominazione,
                      const std::vector<Word::Brano> &testo)
{
    Lettera lettera(sessione, u"studio.doc"_s);
    lettera.imposta(u"intestazione"_s, sessione.collegio.nome);
    lettera.imposta(u"titolo"_s, titolo);
    // Used twice, as a value to fill in and as the bookmark after which the text goes. elenco()
    // leaves it empty, because there each practice is named in the text.
    lettera.imposta(u"denominazione"_s, denominazione);
    lettera.documento().scriviDopoSegnalibro(u"denominazione"_s, testo, DocumentoWord::InFondoAlParagrafo);
    return lettera.documento();
}

} // namespace

void StampeStudi::preparaElenco(const Sessione &sessione, Report &report, const Studi::Filtro &filtro)
{
    // The filter runs on the database and the report gets the resulting keys, so it needs to know
    // nothing of the filter's conditions.
    const Condizione dove = filtro.condizione(Studi::Filtro::Stampa);
    QVariantList chiavi;
    for (const Riga &riga : sessione.db.righe(u"SELECT cd_gruppo FROM associati WHERE "_s + dove.testo, dove.valori))
        chiavi << riga.valore(0);
    report.seleziona({u"{associati.cd_gruppo} in ?"_s, {QVariant(chiavi)}});
    // The order must be a column of associati: ds_descrizione becomes {associati.ds_descrizione}.
    report.impostaFormula(u"Chiave"_s, {u"{associati.%1}"_s.arg(filtro.ordine), {}});
    // Filtering by current status makes it a list of companies, whose heading has a variant for
    // one client code.
    report.offri(u"Intestazione"_s, !filtro.perStatoAttuale() ? u"ELENCO STUDI ASSOCIATI"_s
                                    : sessione.collegio.codiceCliente == u"QZA-17"
                                        ? u"ELENCO SPECIALE SOCIETA' TRA PROFESSIONISTI"_s
                                        : u"ELENCO SOCIETA' TRA PROFESSIONISTI"_s);
    report.offri(u"OrdineCollegio"_s, sessione.collegio.nome);
}

DocumentoWord StampeStudi::elenco(const Sessione &sessione, const Scelta &scelta)
{
    // The condition that is always true gives the following ones something to be added to.
    Condizione dove{scelta.senzaCessati ? u"dt_cessazione IS NULL"_s : u"1"_s, {}};
    dove += traNomi(u"ds_descrizione"_s, scelta.dallaLettera, scelta.allaLettera);
    // The days limit the column that the list is ordered by. Ordered by ds_descrizione, the list
    // ignores dal and al.
    if (scelta.ordine.startsWith(u"dt_") && (scelta.dal.isValid() || scelta.al.isValid()))
        dove += eAnche(traDate(scelta.ordine, scelta.dal, scelta.al));

    // ordine goes into the text of the query and is not bound, so it has to be the name of a
    // column.
    const std::vector<Record> studi = sessione.db.tutte(
        u"SELECT * FROM associati WHERE %1 ORDER BY %2 COLLATE nomi"_s.arg(dove.testo, scelta.ordine), dove.valori);
    LavoroLungo lavoro(u"Preparazione dell'elenco degli studi associati"_s, int(studi.size()));
    std::vector<Word::Brano> testo;
    for (int fatti = 0; const Record &studio : studi) {
        // Counts the practices already finished: 0 while the first is being prepared.
        lavoro.vaiA(fatti++);
        testo.push_back({.testo = Testi::inizialiMaiuscole(studio.testo(u"ds_descrizione")), .grassetto = true});
        testo.push_back({.testo = datiESoci(sessione, studio), .unito = true});
        testo.push_back({u"\n\n"_s});
    }
    return componi(sessione, u"ELENCO STUDI PROFESSIONALI ASSOCIATI"_s, {}, testo);
}

DocumentoWord StampeStudi::scheda(const Sessione &sessione, int gruppo)
{
    const auto studio = AltriRegistri::leggi(sessione.db, u"A", gruppo);
    esigi(studio.has_value(), u"Non è stato selezionato nessuno Studio!"_s);
    // The name goes into the heading, so the text holds just the data and the members.
    return componi(sessione, u"ELENCO COMPONENTI DEGLI STUDI PROFESSIONALI ASSOCIATI"_s,
                   studio->testo(u"ds_descrizione"), {{datiESoci(sessione, *studio)}});
}
