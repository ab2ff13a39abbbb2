/*
 * Delivers two sheets for trainees or four for members, each as an .xls file of its own. The plans
 * are made and their target files checked before the persons are read; then every plan gets the
 * same keys and the same row limit. Sheets are written and converted in a temporary folder and
 * moved to their targets last, so a stop or an error before that leaves the old files alone.
 */
#include "exchange/exports/national_export.h"

#include "exchange/exports/national_sheets.h"
#include "platform/documents/libreoffice.h"
#include "platform/documents/replace_file.h"

using namespace Scarico;

namespace RaviUnico {
namespace {

const QString procedura = u"ExportazioneAlboUnico"_s;
constexpr int righeDiUnFoglio = 65535; // below its headings; the conversion would drop the others without a word

QList<int> persone(Database &db, const Richiesta &richiesta)
{
    // The state column already stands in the first argument, so the second is only the comparison:
    // "praticante WHERE cd_stato_corr" and "= 'IS'". Without the restriction, <> '' still drops
    // persons whose state is empty or NULL.
    const QString presenti = richiesta.praticanti ? u"= 'IS'"_s : u"IN ('IS', 'SO')"_s;
    const QString sql = u"SELECT cd_matr FROM %1 %2 ORDER BY ds_cognome, ds_nome, dt_nascita, cd_matr"_s.arg(
        richiesta.praticanti ? u"praticante WHERE cd_stato_corr"_s : u"ragioniere WHERE cd_stato_attuale"_s,
        richiesta.soloIscrittiESospesi ? presenti : u"<> ''"_s);
    QList<int> chiavi;
    for (const Riga &riga : db.righe(sql))
        chiavi << riga.intero(0);
    return chiavi;
}

// LibreOffice is slow to start, so it converts them all at once, and in a folder of ours.
bool scrivi(Database &db, const Richiesta &richiesta, const QList<Piano> &piani, const Progresso &progresso)
{
    // The folder is deleted with this object on every way out, so finished files must be moved
    // before the function returns.
    const QTemporaryDir lavoro;
    if (!lavoro.isValid())
        throw Errore(u"Impossibile creare il file di lavoro: %1"_s.arg(lavoro.errorString()));
    std::vector<LibreOffice::Conversione> conversioni;
    for (const Piano &piano : piani) {
        // finiti is copied before this plan joins the list, so it counts the plans already done.
        // With four plans, row 30 of 100 in the second reports 100 + 30 = 130 of 400. Without a
        // callback the answer is true, which lets the work go on.
        const Progresso parte = [&, finiti = int(conversioni.size())](int fatte, int tutte) {
            return !progresso || progresso(finiti * tutte + fatte, int(piani.size()) * tutte);
        };
        const QString nome = lavoro.filePath(piano.tabella);
        conversioni.push_back({nome + u".xlsx"_s, nome + u".xls"_s});
        if (!esegui(db, piano, {conversioni.back().da, TipoFile::Excel}, parte))
            return false;
    }
    LibreOffice::converti(conversioni);
    for (qsizetype i = 0; i < piani.size(); ++i)
        sostituisciFile(conversioni[i].a, richiesta.file(piani[i].tabella));
    return true;
}

} // namespace

std::optional<int> ExportazioneAlboUnico(const Sessione &sessione, const Richiesta &richiesta,
                                         const Progresso &progresso)
{
    esigi(!QFileInfo(richiesta.base).fileName().trimmed().isEmpty(), u"Indicare il nome del file!"_s, u"txtFile"_s,
          Icona::Informazione, procedura);
    QList<Piano> piani{anagrafiche(sessione, richiesta), titoliDiStudio(richiesta)};
    if (!richiesta.praticanti)
        piani << iscrizioni(richiesta) << altreAbilitazioni(richiesta);
    for (const Piano &piano : std::as_const(piani))
        controlla(sessione, {richiesta.file(piano.tabella), TipoFile::Excel}, {}, procedura);
    try {
        const QList<int> chiavi = persone(sessione.db, richiesta);
        for (Piano &piano : piani) {
            piano.chiavi = chiavi;
            piano.righeMassime = righeDiUnFoglio;
        }
        if (!scrivi(sessione.db, richiesta, piani, progresso))
            return {};
        return int(chiavi.size());
    } catch (const ErroreDatabase &errore) {
        throw erroreIn(procedura, errore);
    }
}

} // namespace RaviUnico
