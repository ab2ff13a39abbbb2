#include "prints/data/report_printing.h"

#include "registers/common/people/registration_number.h"
#include "ui/progress.h"
#include "ui/report_preview.h"

#include <QPrinter>

Report Stampe::apriReport(const Sessione &sessione, const QString &file)
{
    const QString percorso = sessione.cartelle.trovaFileStampa(file);
    if (percorso.isEmpty())
        throw Errore(u"Manca il report "_s + file);
    Report report(percorso);
    report.offri(u"Oggi"_s, testoData(sessione.dialogo.oggi()));
    return report;
}

Report Stampe::apriElenco(const Sessione &sessione, const QString &file, QStringView classe)
{
    Report report = apriReport(sessione, file);
    report.offri(u"Intestazione"_s, sessione.collegio.nome);
    if (report.haFormula(u"Numero"_s))
        report.impostaSql(u"Numero"_s, NumeroIscrizione::espressioneTesto(sessione, classe));
    return report;
}

void Stampe::stampa(const Sessione &sessione, const Report &report, const QString &titolo, bool anteprima,
                    QWidget *padre, const QString &stampante)
{
    const Clessidra attesa;
    DocumentoStampa documento = report.componi(sessione.db);
    if (!anteprima)
        return documento.stampa(*sessione.dialogo.apriStampante(stampante));
    auto *finestra = new AnteprimaReport(std::move(documento), titolo, sessione.dialogo, padre);
    finestra->setAttribute(Qt::WA_DeleteOnClose);
    finestra->proponiStampante(stampante);
    finestra->show();
}
