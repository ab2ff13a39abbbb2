/*
 * Makes PDFs with their recipients by two ways, both gathering them in a PdfInUscita whose
 * concludi() gives the result. pdfDaReport() runs one report for each person of a batch and can go
 * on past a failure. pdfDaFoglio() first matches each row of a workbook to a member and only then
 * fills the template, one letter for each row.
 */
#include "letters/multiple/pdf_tools.h"

#include "letters/engine/letter_templates.h"
#include "letters/engine/pdf_documents.h"
#include "letters/multiple/merge.h"
#include "platform/documents/mail_merge.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/values/long_work.h"
#include "prints/data/person_report.h"

namespace StampeMultiple {

namespace {

// The unload tells namesakes apart by their number in the section, the reminders' workbook by their key. The latter may
// list trainees, whose keys are also those of members: only a member has a registration number there.
Record iscrittoDi(Database &db, const Foglio &foglio, size_t riga)
{
    // Stops with the name of the column if the workbook lacks it; otherwise gives the text without
    // blanks around it.
    const auto cella = [&](QStringView colonna) {
        esigi(foglio.colonna(colonna) >= 0,
              u"Errore nella lettura del file Excel!\nManca la colonna \"%1\"."_s.arg(colonna));
        return foglio.testo(riga, foglio.colonna(colonna)).trimmed();
    };
    // The section number wins if both columns are there. With neither, this is false and cella()
    // reports "Nr Sezione" as missing.
    const bool perChiave = foglio.colonna(u"Nr Sezione") < 0 && foglio.colonna(u"cd_matr") >= 0;
    // The number and both names must agree. If several rows do, the one with the highest
    // cd_stato_attuale is taken. Only a column name from two fixed ones goes into the text of the
    // query; the values are bound.
    const auto iscritto = db.primaRiga(
        u"SELECT cd_matr, ds_cognome, ds_nome FROM ragioniere WHERE %1 = ? AND ds_nome = ? "
        "AND ds_cognome = ? ORDER BY cd_stato_attuale DESC"_s.arg(perChiave ? u"cd_matr"_s : u"nr_sezione"_s),
        cella(perChiave ? u"cd_matr"_s : u"Nr Sezione"_s), cella(u"Nome"), cella(u"Cognome"));
    // NrIscrizione is asked for in a search by key alone, so a workbook with section numbers may
    // lack that column.
    esigi(iscritto && !(perChiave && cella(u"NrIscrizione").isEmpty()),
          u"Nominativo non trovato! %1 %2"_s.arg(cella(u"Nome"), cella(u"Cognome")));
    return *iscritto;
}

} // namespace

Protocollo::DocumentiInUscita pdfDaReport(const Sessione &sessione, const QString &report, const Lotto &lotto)
{
    PdfInUscita documenti;
    // The time is taken once, so the files of a run share their beginning and differ by the key:
    // 123 gives a name ending in _DUV_123.pdf.
    const QString base = documenti.percorso(sessione.dialogo.adesso().toString(u"'Doc_'yyyyMMdd_HHmmss'_DUV_'"_s));
    LavoroLungo lavoro(u"Genera PDF da report"_s, int(lotto.persone.size()));
    for (int fatte = 0; const Record &persona : lotto.persone) {
        lavoro.vaiA(fatte++);
        const int chiave = persona.intero(u"cd_matr");
        const QString pdf = base + QString::number(chiave) + u".pdf"_s;
        // A person is added only once his file is made. After a failure the user may go on without
        // him; a refusal ends the run before concludi().
        if (Stampe::GeneraPdfReport(sessione, lotto.classe, chiave, report, pdf))
            documenti.aggiungi({u"Lettera"_s, pdf, {destinatarioDi(lotto.classe, persona)}});
        else
            proseguiSe(sessione.dialogo.conferma(
                u"Attenzione, si è verificato un errore durante la generazione dell'allegato per [%1 %2]. "
                "Continuo?"_s.arg(persona.testo(u"ds_nome"), persona.testo(u"ds_cognome")),
                {}, Icona::Avviso));
    }
    return documenti.concludi();
}

Protocollo::DocumentiInUscita pdfDaFoglio(const Sessione &sessione, const QString &modello, const QString &cartella)
{
    esigi(QFileInfo(modello).isFile() && QFileInfo(cartella).isFile(), u"Attenzione, file non presenti!"_s);
    // Looks at what follows the last dot, in capitals or not: XLSX passes, csv doesn't.
    esigi(QStringList{u"xls"_s, u"xlsx"_s}.contains(QFileInfo(cartella).suffix(), Qt::CaseInsensitive),
          u"Estensione non prevista!"_s);
    const Foglio foglio = Foglio::leggi(cartella);
    esigi(!foglio.righe.empty(), u"Non ci sono dati da stampare."_s, {}, Icona::Avviso);
    // Has one entry for each row of the workbook in the same order, so that the same index serves
    // for the values and the recipient below.
    std::vector<Record> iscritti;
    for (size_t riga = 0; riga < foglio.righe.size(); ++riga)
        iscritti.push_back(iscrittoDi(sessione.db, foglio, riga));

    // The columns of the workbook are the names of the merge fields, so the values of each letter
    // must come in that order and number.
    const StampaUnione unione(ModelliLettera::apriFile(sessione, modello), foglio.colonne);
    PdfInUscita pdf;
    LavoroLungo lavoro(u"Preparazione dei PDF"_s, int(iscritti.size()));
    for (size_t riga = 0; riga < iscritti.size(); ++riga) {
        lavoro.vaiA(int(riga));
        QStringList valori;
        for (int colonna = 0; colonna < foglio.colonne.size(); ++colonna)
            valori << foglio.testo(riga, colonna);
        // The class is fixed because iscrittoDi() looks for members alone.
        pdf.CreaPdfDocumento(unione.lettera(valori), destinatarioDi(u"C"_s, iscritti[riga]), u"Sollecito"_s);
    }
    return pdf.concludi();
}

} // namespace StampeMultiple
