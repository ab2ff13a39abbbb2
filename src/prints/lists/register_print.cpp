/*
 * Turns the work table qStampa into reports or a spreadsheet; nothing here fills the table, so the
 * caller must do that first. apri gives a layout its three heading lines, and indice builds on it
 * and adds a sort order. The list with photos goes another way: its settings are written to a text
 * file, and a separate program is started with that file. esporta reads the table directly, passes
 * its columns through the consent rules and works out the cell formats from the stored values.
 */
#include "prints/lists/register_print.h"

#include "core/local_database.h"
#include "core/setting_names.h"
#include "core/signature.h"
#include "platform/process/program.h"
#include "platform/sheets/sheet_writer.h"
#include "platform/values/files.h"
#include "prints/data/privacy_blanking.h"
#include "prints/data/report_printer.h"
#include "prints/data/report_printing.h"
#include "registers/common/people/consents.h"

namespace {

// A work table has no types: a column is what all its values are.
std::vector<ColonnaFoglio> colonneFoglio(Database &db)
{
    const QStringList nomi = db.colonne(u"qStampa"_s);
    QStringList tipi;
    for (const QString &nome : nomi) {
        // Ranks the values of a column: 0 for null, 1 for numbers, 2 for text that date() gives
        // back unchanged, 3 for other text. MAX lets the highest rank win, so '2020-01-31' beside
        // 'abc' gives 3, plain text, while a column of dates and nulls gives 2.
        tipi << u"MAX(CASE typeof(%1) WHEN 'null' THEN 0 WHEN 'text' THEN CASE WHEN %1 IS date(%1) THEN 2 ELSE 3 END "
                "ELSE 1 END)"_s.arg(identificatore(nome));
    }
    // An aggregate without GROUP BY gives one row even from an empty table, so there is a row to
    // dereference.
    const Record trovati = *db.primaRiga(u"SELECT "_s + tipi.join(u", "_s) + u" FROM locale.qStampa"_s);
    constexpr Formato formati[]{Formato::Testo, Formato::Numero, Formato::Data, Formato::Testo};
    std::vector<ColonnaFoglio> colonne;
    for (int i = 0; i < nomi.size(); ++i)
        colonne.push_back({nomi[i], formati[trovati.intero(i)]});
    return colonne;
}

} // namespace

QString StampaAlbo::titolo(const clsStatus::Situazione &situazione)
{
    // The keys are the codes that frmStampa3::scelta joins, in its order IS, SO, CA. A key in
    // another order, such as CA-IS, finds nothing and leaves the title without its middle part.
    static const QHash<QString, QString> parole{
        {u"IS-SO-CA"_s, u"di tutti i professionisti iscritti, sospesi e cancellati dell'"_s},
        {u"IS-SO"_s, u"di tutti i professionisti iscritti e sospesi dell'"_s},
        {u"SO-CA"_s, u"di tutti i professionisti sospesi e cancellati dell'"_s},
        {u"IS-CA"_s, u"di tutti i nominativi iscritti e cancellati dell'"_s},
        {u"IS"_s, u"dei professionisti iscritti all'"_s},
        {u"SO"_s, u"dei professionisti sospesi dall'"_s},
        {u"CA"_s, u"dei professionisti cancellati dell'"_s}};
    return u"Elenco "_s + parole.value(situazione.stati)
           + (situazione.elencoSpeciale ? u"Elenco Speciale"_s : u"Ravi"_s);
}

Report StampaAlbo::apri(const Sessione &sessione, const QString &file, const QString &titolo, QDate giorno, int profilo)
{
    Report report = Stampe::apriReport(sessione, file);
    report.offri(u"Intestazione0"_s, sessione.collegio.nome);
    report.offri(u"Intestazione1"_s, titolo);
    report.offri(u"Intestazione2"_s, u"Situazione al "_s + testoData(giorno));
    if (profilo == Consensi::SoloObbligatori && sessione.impostazioni(Impostazioni::IntestaCodiceFiscale))
        report.offri(u"IntestaCodiceFiscale"_s, u""_s);
    return report;
}

Report StampaAlbo::indice(const Sessione &sessione, const QString &titolo, QDate giorno, bool perNumero)
{
    Report report = apri(sessione, u"Ute_Elenco indice.rpt"_s, titolo, giorno);
    // When sorting by name, ProgressivoStampa settles the order of people whose surname and first
    // name are equal.
    if (!perNumero)
        report.ordina({u"+{qStampa.CognomeProf}"_s, u"+{qStampa.NomeProf}"_s, u"+{qStampa.ProgressivoStampa}"_s});
    else if (sessione.edizione.e({u"DORVALIS"}))
        report.ordina({u"+{qStampa.SezioneStatus}"_s, u"+{qStampa.NrSezioneStatus}"_s});
    else
        report.ordina({u"+{qStampa.NumIscrizione}"_s});
    return report;
}

void StampaAlbo::avviaElencoFoto(const Sessione &sessione)
{
    // One arg call puts in the four values together, so a path that happens to contain "%2" is not
    // expanded again.
    const QString variabili = u"ReportPathName=%1\r\nDbPathName=%2\r\nCartellaFoto=%3\r\nIntestazione=%4\r\n"_s.arg(
        Stampe::apriReport(sessione, conFoto).layout().file, DatabaseLocale::percorso(sessione.db),
        sessione.cartelle.tesserini(), Stampatore::formula(sessione.collegio.nome));
    // Named after the print database, which no other program shares.
    const QString file = DatabaseLocale::percorso(sessione.db) + u".txt"_s;
    // The program receives nothing but the path of this file, so the file has to be written before
    // the start.
    scriviFile(file, variabili.toLocal8Bit());
    Programma{trovaProgramma(sessione.cartelle, u"Lindovar"_s), {file}}.avvia();
}

void StampaAlbo::esporta(Database &db, const QString &percorso, const std::function<void()> &dopoOgniRiga)
{
    QStringList valori;
    // Same column order as in colonneFoglio, so that values and formats meet by position.
    for (const QString &colonna : db.colonne(u"qStampa"_s))
        valori << Stampe::seConsentita(colonna);
    ScrittoreFogli fogli(percorso);
    fogli.foglio(u"DatiStampaAlbo"_s, colonneFoglio(db));
    for (const Riga &riga : db.righe(u"SELECT %1 FROM locale.qStampa ORDER BY rowid"_s.arg(valori.join(u", "_s)))) {
        fogli.riga(Record(riga).valori());
        dopoOgniRiga();
    }
    fogli.concludi();
}
