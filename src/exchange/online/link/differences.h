#pragma once

namespace Sorvane {

// What became of one field, as the column Differenze of a staged change tells it.
inline QString testoDifferenza(const QString &campo, bool aggiornato, const QString &ravi, const QString &web)
{
    return u">>> [%1] <<< (%2)\r\nRavi=%3\r\nWeb=%4\r\n"_s.arg(campo, aggiornato ? u"aggiornato"_s : u"scartato"_s,
                                                               ravi, web);
}

} // namespace Sorvane
