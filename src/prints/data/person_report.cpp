#include "prints/data/person_report.h"

#include "core/signature.h"
#include "platform/process/program.h"
#include "platform/values/files.h"
#include "registers/common/people/registration_number.h"

namespace {

// A text as a report's formula writes it, on one line.
QString formula(const QString &testo)
{
    return u'"' + testo.simplified().replace(u'"', u"\"\""_s) + u'"';
}

// A line break in a path would begin a variable of its own.
QString percorso(const QString &file)
{
    if (file.contains(u'\n') || file.contains(u'\r'))
        throw Errore(u"Il nome del file non è valido: "_s + file);
    return file.isEmpty() ? file : QFileInfo(file).absoluteFilePath();
}

} // namespace

bool Stampe::GeneraPdfReport(const Sessione &sessione, const QString &classe, int chiave, const QString &report,
                             const QString &pdf, bool stampaSubito, const QString &altreVariabili)
{
    const QStringList variabili{
        u"ReportPathName="_s + percorso(report),
        u"DbPathName="_s + percorso(sessione.db.percorso()),
        u"PdfPathName="_s + percorso(pdf),
        u"StampaImmediata=%1"_s.arg(int(stampaSubito)),
        u"CdMatr=%1"_s.arg(chiave),
        u"NrIscrizione="_s + formula(NumeroIscrizione::testo(sessione, classe, chiave)),
        u"Intestazione="_s + formula(sessione.collegio.nome),
        altreVariabili,
    };
    // An old file would pass for the new one, and be another person's.
    if (!pdf.isEmpty() && !pdf.endsWith(u".pdf"_s, Qt::CaseInsensitive))
        throw Errore(u"Il nome del file non è valido: "_s + pdf);
    if (QFileInfo::exists(pdf))
        eliminaFile(pdf);

    QTemporaryFile file(QDir::temp().filePath(u"VariabiliXXXXXX.txt"_s));
    if (!file.open() || file.write(variabili.join(u"\r\n"_s).toLocal8Bit()) < 0 || !file.flush())
        throw Errore(u"Impossibile scrivere il file %1: %2"_s.arg(file.fileName(), file.errorString()));
    Programma stampatore{trovaProgramma(sessione.cartelle, u"Lindovar"_s), {file.fileName()}};
    if (pdf.isEmpty() && !stampaSubito)
        stampatore.limite = std::chrono::hours(12); // the user reads its preview
    else
        stampatore.argomenti << u"-platform"_s << u"offscreen"_s;
    const QByteArray detto = stampatore.leggi().trimmed();
    if (!detto.isEmpty())
        sessione.dialogo.mostra(QString::fromUtf8(detto), Icona::Errore);
    return pdf.isEmpty() ? detto.isEmpty() : QFileInfo::exists(pdf);
}
