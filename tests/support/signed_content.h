#pragma once

// A file inside a signature (.p7m), in pieces, as signing programs write it. Nobody has signed it.
inline QByteArray firmato(const QByteArray &contenuto)
{
    constexpr int pezzo = 100;
    QByteArray pezzi;
    for (qsizetype da = 0; da < contenuto.size(); da += pezzo) {
        const QByteArray parte = contenuto.mid(da, pezzo);
        pezzi += '\x04' + QByteArray(1, char(parte.size())) + parte;
    }
    return QByteArray::fromHex(
               "3080 06092a864886f70d010702 a080 3080 020101 3100 3080 06092a864886f70d010701 a080 2480")
           + pezzi + QByteArray::fromHex("0000 0000 0000 3100 0000 0000 0000");
}
