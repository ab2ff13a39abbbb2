#pragma once

#include "platform/values/files.h"

// The value of QT_QPA_PLATFORM for an unseen screen of 1366 x 768; Qt's own is 800 wide. At 120 dots an inch letters
// are larger by a quarter. Leaves a file in the folder.
inline QString schermoDiProva(const QString &cartella, int puntiPerPollice = 96)
{
    const QString file = cartella + u"/schermo%1.json"_s.arg(puntiPerPollice);
    scriviFile(file, uR"({"screens": [{"name": "banco", "x": 0, "y": 0, "width": 1366, "height": 768, )"
                     R"("logicalDpi": %1, "logicalBaseDpi": %1}]})"_s.arg(puntiPerPollice)
                         .toUtf8());
    return u"offscreen:configfile="_s + file;
}
