#pragma once

#include "platform/sheets/sheet_writer.h"
#include "ui/dialogue.h"

// A list of the directory as the only sheet of an Excel 97 workbook.
namespace Excel {

struct Tabella
{
    QString nome;
    std::vector<ColonnaFoglio> colonne;
    QList<QVariantList> righe = {};
};

// Stops without a word when the user gives up.
QString scegliFile(Dialogo &dialogo, const QString &titolo, const QString &proposto);
void scrivi(const QString &percorso, const Tabella &tabella);
// Both, and says that it is done.
void esporta(Dialogo &dialogo, const QString &proposto, const Tabella &tabella);

} // namespace Excel
