/*
 * Marks records by conditional updates of fl_web, so that a value saved in the meantime is left
 * alone.
 */
#include "exchange/online/publish/web_marks.h"

#include "registers/common/people/person_class.h"

namespace Sorvane {

SegniWeb::SegniWeb(Database &db, QStringView classe, const QVariantList &chiavi)
    : m_db(db), m_classe(classe.toString()), m_presi(chiavi)
{
    cambia(u"<> 0"_s, 2, m_presi);
}

SegniWeb::~SegniWeb()
{
    try {
        cambia(u"= 2"_s, 1, m_presi);
    } catch (const ErroreDatabase &errore) {
        qWarning("%s", errore.what()); // they are marked all the same
    }
}

void SegniWeb::chiudi()
{
    if (m_presi.isEmpty())
        return;
    Transazione transazione(m_db);
    // First the published ones: m_presi contains them too, and the next update would set them back
    // to 1.
    cambia(u"= 2"_s, 0, m_pubblicati);
    cambia(u"= 2"_s, 1, m_presi);
    transazione.conferma();
    // After the commit, so that on an error the destructor still has keys to mark.
    m_presi.clear();
}

void SegniWeb::cambia(const QString &da, int a, const QVariantList &chiavi)
{
    if (chiavi.isEmpty())
        return;
    const TabellaPersona tabella = tabellaPersona(m_classe);
    m_db.esegui(u"UPDATE %1 SET fl_web = ? WHERE fl_web %2 AND %3 IN (SELECT value FROM json_each(?))"_s.arg(
                    tabella.nome, da, tabella.chiave),
                a, comeElenco(chiavi));
}

} // namespace Sorvane
