#pragma once

#include <QStringDecoder>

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

// Letters that it lacks are written without their accents: "Černić" is Cernic. Other characters become question marks.
QByteArray inAnsi(const QString &testo);
