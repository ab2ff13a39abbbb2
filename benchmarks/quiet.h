#pragma once

// For qInstallMessageHandler: without a screen Qt remarks on every window what it cannot do with it.
inline void senzaRumore(QtMsgType, const QMessageLogContext &, const QString &testo)
{
    if (!testo.startsWith(u"This plugin does not support"))
        QTextStream(stderr) << testo << Qt::endl;
}
