#include "platform/values/short_list.h"

QString elencoBreve(const QStringList &voci)
{
    constexpr int alPiu = 20; // or the box would leave the screen
    const QString altri = voci.size() > alPiu ? u"\n... e altri %1"_s.arg(voci.size() - alPiu) : QString();
    return voci.mid(0, alPiu).join(u'\n') + altri;
}
