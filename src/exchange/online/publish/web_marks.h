#pragma once

#include "core/session.h"

namespace Sorvane {

// The web marks of records that are on their way to the service; make it before reading them. While it lives their
// fl_web is 2, which still counts as marked should the program die. A save writes 1 over it, so chiudi() clears only
// the marks of those that nobody has saved since.
class SegniWeb
{
public:
    SegniWeb(Database &db, QStringView classe, const QVariantList &chiavi);
    SegniWeb(const SegniWeb &) = delete;
    ~SegniWeb(); // without chiudi() all stay marked

    void pubblicato(int chiave) { m_pubblicati << chiave; }
    void lascia(int chiave) { m_lasciati << chiave; } // an error kept him from it
    bool lasciato(int chiave) const { return m_lasciati.contains(chiave); }
    void chiudi();

private:
    void cambia(const QString &da, int a, const QVariantList &chiavi);

    Database &m_db;
    const QString m_classe;
    QVariantList m_presi;
    QVariantList m_pubblicati;
    QSet<int> m_lasciati;
};

} // namespace Sorvane
