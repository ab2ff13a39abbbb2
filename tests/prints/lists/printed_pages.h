#pragma once

#include "platform/process/program.h"
#include "platform/reports/report.h"
#include "support/driver.h"
#include "support/test_register.h"
#include "ui/report_preview.h"

// A register with its layouts, whose prints can be read.
struct RegistroConStampe : RegistroProva
{
    explicit RegistroConStampe(const QString &edizione = u"TESSAVORNE"_s) : RegistroProva(edizione) { }

    static QString testoPdf(const QString &pdf)
    {
        return QString::fromUtf8(Programma{u"pdftotext"_s, {u"-layout"_s, pdf, u"-"_s}}.leggi()).simplified();
    }
    // What the oldest open preview of a window shows; it is closed.
    QString anteprima(const Pilota &finestra)
    {
        const std::unique_ptr<AnteprimaReport> aperta(finestra.finestra()->findChild<AnteprimaReport *>());
        if (!aperta)
            return u"no preview: "_s + dialogo.detti().join(u'\n');
        const QString pdf = sessione.cartelle.padre() + u"anteprima.pdf"_s;
        dialogo.scrivi(pdf);
        aperta->findChild<QPushButton *>(u"cmdSalva"_s)->click();
        dialogo.detti();
        return testoPdf(pdf);
    }
    // The names in a report's rows.
    QString nomi(Report report)
    {
        QStringList trovati;
        report.quandoStampa = [&](SezioneInStampa &sezione) {
            if (sezione.nome == u"Iscritto" || sezione.nome == u"Praticante")
                trovati << sezione.valore(u"Nome"_s).toString().section(u' ', 0, 0);
        };
        report.componi(db);
        return trovati.join(u' ');
    }
};

// Those of the texts that a page lacks, followed by the page; empty when it has them all.
inline QString mancanti(const QString &pagina, std::initializer_list<QStringView> testi)
{
    QString assenti;
    for (QStringView testo : testi) {
        if (!pagina.contains(testo))
            assenti += u'[' + testo.toString() + u"] "_s;
    }
    return assenti.isEmpty() ? assenti : assenti + pagina;
}
