#include "platform/sheets/sheet_formats.h"
#include "platform/values/error.h"

#include <freexl.h>

namespace {

void controlla(int esito)
{
    if (esito != FREEXL_OK)
        throw Errore(u"non è un foglio valido, o una password lo protegge (%1)."_s.arg(esito));
}

QVariant valoreDi(const FreeXL_CellValue &cella)
{
    switch (cella.type) {
    case FREEXL_CELL_INT: return double(cella.value.int_value);
    case FREEXL_CELL_DOUBLE: return cella.value.double_value;
    case FREEXL_CELL_TEXT:
    case FREEXL_CELL_SST_TEXT:
    case FREEXL_CELL_TIME: return QString::fromUtf8(cella.value.text_value);
    case FREEXL_CELL_DATE: return QDate::fromString(QString::fromUtf8(cella.value.text_value), Qt::ISODate);
    case FREEXL_CELL_DATETIME:
        return QDateTime::fromString(QString::fromUtf8(cella.value.text_value), u"yyyy-MM-dd HH:mm:ss"_s);
    default: return {};
    }
}

} // namespace

RigheFoglio leggiXls(const QString &percorso)
{
    const void *aperto = nullptr;
    const int esito = freexl_open(QFile::encodeName(percorso).constData(), &aperto);
    const std::unique_ptr<const void, int (*)(const void *)> cartella(aperto, freexl_close);
    controlla(esito);
    controlla(freexl_select_active_worksheet(aperto, 0));
    unsigned int righe = 0;
    unsigned short colonne = 0;
    controlla(freexl_worksheet_dimensions(aperto, &righe, &colonne));

    RigheFoglio trovate(righe);
    for (unsigned int riga = 0; riga < righe; ++riga) {
        for (unsigned short colonna = 0; colonna < colonne; ++colonna) {
            FreeXL_CellValue cella;
            controlla(freexl_get_cell_value(aperto, riga, colonna, &cella));
            trovate[riga] << valoreDi(cella);
        }
    }
    return trovate;
}
