#pragma once

#include "platform/values/files.h"

// The value of QT_QPA_PLATFORM for an unseen screen of 1366 x 768; Qt's own is 800 wide. Leaves a file in the folder.
inline QString schermoDiProva(const QString &cartella)
{
    const QString file = cartella + u"/schermo.json"_s;
    scriviFile(file, R"({"screens": [{"name": "banco", "x": 0, "y": 0, "width": 1366, "height": 768}]})");
    return u"offscreen:configfile="_s + file;
}
