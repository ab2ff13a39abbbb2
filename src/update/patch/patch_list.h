#pragma once

#include "update/applications.h"

namespace Aggiornamento {

inline const QString nomeListaPatch = u"PatchList.txt"_s;

// A line "key-operation=value" of the list.
struct VocePatch
{
    QString chiave;
    QString operazione;
    QString valore;

    bool e(QStringView quale) const { return operazione.compare(quale, Qt::CaseInsensitive) == 0; }
    bool e(QStringView laChiave, QStringView quale) const
    {
        return e(quale) && chiave.compare(laChiave, Qt::CaseInsensitive) == 0;
    }
};

// An apostrophe begins a comment; lines of another form are passed over. Throws for more than 300.
std::vector<VocePatch> GetKeys(const QByteArray &lista);
// That of the last such line; empty without one.
QString valoreDi(const std::vector<VocePatch> &voci, QStringView chiave, QStringView operazione);

// The folders of this workstation by their keys in small letters, each ending in a separator. Those that it lacks are
// missing or empty. Without an installation they are those of the application that the list names.
QMap<QString, QString> GetPaths(const std::vector<VocePatch> &voci, const std::optional<Installata> &installata = {});

} // namespace Aggiornamento
