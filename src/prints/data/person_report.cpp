/*
 * Passes a report for one person to the report printer as a list of Name=value lines and tells
 * whether it came out. With a PDF path the file's existence decides, without one the printer's own
 * result.
 */
#include "prints/data/person_report.h"

#include "platform/values/files.h"
#include "prints/data/report_printer.h"
#include "registers/common/people/registration_number.h"

bool Stampe::GeneraPdfReport(const Sessione &sessione, const QString &classe, int chiave, const QString &report,
                             const QString &pdf, bool stampaSubito, const QString &altreVariabili)
{
    const QStringList variabili{
        u"ReportPathName="_s + Stampatore::percorso(report),
        u"DbPathName="_s + Stampatore::percorso(sessione.db.percorso()),
        u"PdfPathName="_s + Stampatore::percorso(pdf),
        u"StampaImmediata=%1"_s.arg(int(stampaSubito)),
        u"CdMatr=%1"_s.arg(chiave),
        u"NrIscrizione="_s + Stampatore::formula(NumeroIscrizione::testo(sessione, classe, chiave)),
        u"Intestazione="_s + Stampatore::formula(sessione.collegio.nome),
        altreVariabili,
    };
    // An old file would pass for the new one, and be another person's.
    if (!pdf.isEmpty() && !pdf.endsWith(u".pdf"_s, Qt::CaseInsensitive))
        throw Errore(u"Il nome del file non è valido: "_s + pdf);
    // Must happen before the printer runs, since the return value takes the mere existence of the
    // file as success.
    if (QFileInfo::exists(pdf))
        eliminaFile(pdf);

    // The last argument is true just when there is neither a PDF nor immediate printing, which
    // leaves the screen.
    const bool senzaErrori =
        Stampatore::esegui(sessione, u"Variabili.txt"_s, variabili, pdf.isEmpty() && !stampaSubito);
    return pdf.isEmpty() ? senzaErrori : QFileInfo::exists(pdf);
}
