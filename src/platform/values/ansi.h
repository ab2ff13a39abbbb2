#pragma once

#include <QStringDecoder>
#include <QStringEncoder>

// The code page of the older programs that read and write our text files.
inline QString daAnsi(QByteArrayView testo)
{
    return QStringDecoder("windows-1252")(testo);
}

// A text that doesn't say which of the two it is.
inline QString daUtf8OAnsi(QByteArrayView testo)
{
    return testo.isValidUtf8() ? QString::fromUtf8(testo) : daAnsi(testo);
}

// Characters that it lacks become question marks.
inline QByteArray inAnsi(const QString &testo)
{
    QByteArray byte = QStringEncoder("windows-1252")(testo);
    return byte.replace('\x1a', '?');
}
