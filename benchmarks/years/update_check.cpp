#include "update_check.h"

#include "platform/database/database_file.h"
#include "platform/values/files.h"
#include "update/run.h"

namespace Anni {

namespace {

void confronta(const QString &tabella, const std::vector<Record> &prima, const std::vector<Record> &dopo,
               QStringList &cambiati)
{
    if (prima.size() != dopo.size()) {
        cambiati << u"%1 aveva %2 righe e ne ha %3"_s.arg(tabella).arg(prima.size()).arg(dopo.size());
        return;
    }
    QMap<QString, std::pair<int, QString>> colonne; // how often, and the first change
    for (size_t i = 0; i < prima.size(); ++i) {
        for (const QString &colonna : prima[i].colonne().nomi()) {
            const QString era = prima[i].testo(QStringView(colonna));
            const QString diventa = dopo[i].testo(QStringView(colonna));
            if (era == diventa)
                continue;
            auto &[volte, esempio] = colonne[colonna];
            if (volte++ == 0)
                esempio = u"[%1] -> [%2]"_s.arg(era.left(40), diventa.left(40));
        }
    }
    for (const auto &[colonna, casi] : colonne.asKeyValueRange())
        cambiati << u"%1.%2 cambia %3 volte: %4"_s.arg(tabella, colonna).arg(casi.first).arg(casi.second);
}

} // namespace

QStringList cambiatiDallAggiornamento(const Ufficio &ufficio, const QString &edizione)
{
    const QTemporaryDir cartella;
    const QString percorso = cartella.filePath(u"Db/Kestrova.mdb"_s);
    creaCartella(cartella.filePath(u"Db"_s));
    FileDatabase::copia(ufficio.db.percorso(), percorso);
    QStringList cambiati;
    {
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
    }
    Database dopo(percorso, Database::SolaLettura);
    for (const Record &tabella : ufficio.db.tutte(u"SELECT name, sql LIKE '%WITHOUT ROWID%' FROM main.sqlite_master "
                                                  "WHERE type = 'table' ORDER BY 1"_s)) {
        const QString sql = u"SELECT * FROM main."_s + identificatore(tabella.testo(0))
                            + (tabella.vero(1) ? u""_s : u" ORDER BY rowid"_s);
        confronta(tabella.testo(0), ufficio.db.tutte(sql), dopo.tutte(sql), cambiati);
    }
    return cambiati;
}

} // namespace Anni
