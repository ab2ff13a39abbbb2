#include "letters/multiple/pdf_tools.h"

#include "letters/engine/letter_templates.h"
#include "letters/engine/pdf_documents.h"
#include "letters/multiple/merge.h"
#include "platform/documents/mail_merge.h"
#include "platform/sheets/sheet_reader.h"
#include "prints/data/person_report.h"
#include "ui/progress.h"

namespace StampeMultiple {

namespace {

Record iscrittoDi(Database &db, const Foglio &foglio, size_t riga)
{
    const auto cella = [&](QStringView colonna) {
        esigi(foglio.colonna(colonna) >= 0,
              u"Errore nella lettura del file Excel!\nManca la colonna \"%1\"."_s.arg(colonna));
        return foglio.testo(riga, foglio.colonna(colonna)).trimmed();
    };
    const auto iscritto = db.primaRiga(u"SELECT cd_matr, ds_cognome, ds_nome FROM ragioniere WHERE ds_nome = ? "
                                       "AND ds_cognome = ? AND nr_sezione = ? ORDER BY cd_stato_attuale DESC"_s,
                                       cella(u"Nome"), cella(u"Cognome"), cella(u"Nr Sezione"));
    esigi(iscritto.has_value(), u"Nominativo non trovato! %1 %2"_s.arg(cella(u"Nome"), cella(u"Cognome")));
    return *iscritto;
}

} // namespace

Protocollo::DocumentiInUscita pdfDaReport(const Sessione &sessione, const QString &report, const Lotto &lotto)
{
    const QString base = Cartelle::temporanea() + sessione.dialogo.adesso().toString(u"'Doc_'yyyyMMdd_HHmmss'_DUV_'"_s);
    Protocollo::DocumentiInUscita documenti;
    Avanzamento avanzamento(u"Genera PDF da report"_s, int(lotto.persone.size()));
    for (const Record &persona : lotto.persone) {
        const int chiave = persona.intero(u"cd_matr");
        const QString pdf = base + QString::number(chiave) + u".pdf"_s;
        if (Stampe::GeneraPdfReport(sessione, lotto.classe, chiave, report, pdf))
            documenti.push_back({u"Lettera"_s, pdf, {destinatarioDi(lotto.classe, persona)}});
        else
            proseguiSe(sessione.dialogo.conferma(
                u"Attenzione, si è verificato un errore durante la generazione dell'allegato per [%1 %2]. "
                "Continuo?"_s.arg(persona.testo(u"ds_nome"), persona.testo(u"ds_cognome")),
                {}, Icona::Avviso));
        proseguiSe(avanzamento.avanza());
    }
    return documenti;
}

Protocollo::DocumentiInUscita pdfDaFoglio(const Sessione &sessione, const QString &modello, const QString &cartella)
{
    esigi(QFileInfo(modello).isFile() && QFileInfo(cartella).isFile(), u"Attenzione, file non presenti!"_s);
    esigi(QStringList{u"xls"_s, u"xlsx"_s}.contains(QFileInfo(cartella).suffix(), Qt::CaseInsensitive),
          u"Estensione non prevista!"_s);
    const Foglio foglio = Foglio::leggi(cartella);
    esigi(!foglio.righe.empty(), u"Non ci sono dati da stampare."_s, {}, Icona::Avviso);
    std::vector<Record> iscritti;
    for (size_t riga = 0; riga < foglio.righe.size(); ++riga)
        iscritti.push_back(iscrittoDi(sessione.db, foglio, riga));

    const StampaUnione unione(ModelliLettera::apriFile(sessione, modello), foglio.colonne);
    PdfInUscita pdf;
    Avanzamento avanzamento(u"Preparazione dei PDF"_s, int(iscritti.size()) + 1);
    for (size_t riga = 0; riga < iscritti.size(); ++riga) {
        proseguiSe(avanzamento.avanza());
        QStringList valori;
        for (int colonna = 0; colonna < foglio.colonne.size(); ++colonna)
            valori << foglio.testo(riga, colonna);
        pdf.CreaPdfDocumento(unione.lettera(valori), destinatarioDi(u"C"_s, iscritti[riga]), u"Sollecito"_s);
    }
    return pdf.concludi();
}

} // namespace StampeMultiple
