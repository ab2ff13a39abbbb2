#include "platform/documents/libreoffice.h"
#include "platform/sheets/sheet_formats.h"
#include "platform/values/error.h"

// The old binary format is left to LibreOffice: it knows the results of formulas, and a damaged file can only bring
// down a process of its own.
RigheFoglio leggiXls(const QString &percorso)
{
    const QTemporaryDir cartella;
    const QString convertito = cartella.filePath(u"foglio.xlsx"_s);
    // Left to guess, it would read a damaged file as a text.
    for (const QString &filtro : {u"MS Excel 97"_s, u"MS Excel 95"_s}) {
        try {
            LibreOffice::converti({{percorso, convertito, filtro}});
        } catch (const LibreOffice::NonConvertiti &) {
            continue;
        }
        return leggiXlsx(convertito);
    }
    throw Errore(u"non è un foglio valido, o una password lo protegge."_s);
}
