#pragma once

#include "support/driver.h"
#include "support/sample_pdf.h"
#include "support/test_register.h"

// The text of the preview that a window has opened, as it is saved. Closes the preview.
inline QString stampato(RegistroProva &prova, const Pilota &finestra)
{
    const std::unique_ptr<QDialog> anteprima(finestra.finestra()->findChild<QDialog *>());
    if (!anteprima)
        return u"Nessuna anteprima: "_s + prova.dialogo.detti().join(u' ');
    const QTemporaryDir cartella;
    QFile pdf(cartella.filePath(u"stampa.pdf"_s));
    prova.dialogo.scrivi(pdf.fileName());
    Pilota(anteprima.get()).premi(u"cmdSalva");
    return pdf.open(QIODevice::ReadOnly) ? testoDelPdf(pdf.readAll()) : QString();
}
