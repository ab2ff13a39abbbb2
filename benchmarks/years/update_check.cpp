/*
 * Runs the update on a temporary copy of the register and compares the copy with the original,
 * table by table. The update gets the office's own clock, and what it says is put before the
 * differences. A run that isn't completed returns only that, with its log.
 */
#include "update_check.h"

#include "differences.h"
#include "platform/database/database_file.h"
#include "platform/values/files.h"
#include "update/run.h"

namespace Anni {

QStringList cambiatiDallAggiornamento(const Ufficio &ufficio, const QString &edizione)
{
    const QTemporaryDir cartella;
    const QString percorso = cartella.filePath(u"Db/Kestrova.mdb"_s);
    creaCartella(cartella.filePath(u"Db"_s));
    FileDatabase::copia(ufficio.db.percorso(), percorso);
    QStringList cambiati;
    {
        // The inner block ends before the copy is opened for comparing, so the reference database
        // is closed by then.
        Database riferimento(QCoreApplication::applicationDirPath() + u"/../../app/Brunnak.mdb"_s,
                             Database::SolaLettura);
        Segretaria segretaria;
        segretaria.impostaAdesso(ufficio.segretaria.adesso());
        QString diario;
        const auto esito =
            Aggiornamento::AggiornaDatabase({percorso, edizione}, riferimento, segretaria,
                                            {[&](const QString &testo, bool) { diario += testo + u'\n'; }});
        if (esito != Aggiornamento::Esito::Completato)
            return {u"non completato\n"_s + diario};
        cambiati = segretaria.detto;
        cambiati.removeIf([](const QString &detto) { return detto.startsWith(u'?'); }); // asked once in each register
    }
    Database dopo(percorso, Database::SolaLettura);
    for (const Record &tabella : ufficio.db.tutte(u"SELECT name, sql LIKE '%WITHOUT ROWID%' FROM main.sqlite_master "
                                                  "WHERE type = 'table' AND name NOT LIKE 'tmp%' "
                                                  "AND name <> 'VekGenerali' ORDER BY 1"_s)) {
        // Both sides must give their rows in the same order to be comparable. A table made WITHOUT
        // ROWID has no rowid to sort by, and naming it would be an error.
        const QString sql = u"SELECT * FROM main."_s + identificatore(tabella.testo(0))
                            + (tabella.vero(1) ? u""_s : u" ORDER BY rowid"_s);
        cambiati += differenze(tabella.testo(0), ufficio.db.tutte(sql), dopo.tutte(sql));
    }
    return cambiati;
}

} // namespace Anni
