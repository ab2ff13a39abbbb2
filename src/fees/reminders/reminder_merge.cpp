/*
 * Turns a batch of reminders into a document in the temporary folder. An automatic merge writes
 * the finished letters; otherwise the rows go into a workbook and the main document is saved with
 * a link to it.
 */
#include "fees/reminders/reminder_merge.h"

#include "platform/documents/mail_merge.h"
#include "platform/values/file_copy.h"

QString Quote::unisciSolleciti(const Sessione &sessione, DocumentoWord principale, const DatiSolleciti &dati,
                               bool automatica)
{
    esigi(!dati.righe.empty(), u"Non è stato selezionato alcun moroso!"_s, {}, Icona::Avviso);
    // The word processor may still be reading the files of the run before.
    const QString documento = nomeLibero(sessione.dialogo.adesso(), [](const QDateTime &momento) {
        return Cartelle::temporanea() + momento.toString(u"'tmpDatiSolleciti'yyMMddHHmmss'.docx'"_s);
    });
    if (automatica) {
        StampaUnione(principale, dati.colonne).unisci(dati.righe).salva(documento);
        return documento;
    }
    // Works on a copy, since condizioniInColonne may change both columns and rows.
    DatiSolleciti conCondizioni = dati;
    StampaUnione::condizioniInColonne(principale, conCondizioni.colonne, conCondizioni.righe);
    // Dropping "docx" leaves the dot, so both files share one name.
    const QString foglio = documento.chopped(4) + u"xls"_s;
    ExportExcel(conCondizioni, foglio);
    principale.collega(foglio, u"Elenco"_s);
    principale.salva(documento);
    return documento;
}
