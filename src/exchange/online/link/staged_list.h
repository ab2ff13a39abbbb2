#pragma once

#include "ui/grid.h"

namespace Sorvane {

// The columns of a list of what members have sent, changes or photos.
inline std::vector<ColonnaGriglia> colonneInAttesa(const QString &id)
{
    const auto conMigliaia = [id](const Record &riga, Cella &cella) {
        cella.testo = QLocale(QLocale::Italian).toString(riga.intero(id));
    };
    return {{.chiave = id, .titolo = u"ID Agg."_s, .formato = Formato::Numero, .aspetto = conMigliaia},
            {u"Cognome"_s, u"Cognome"_s, 28},
            {u"Nome"_s, u"Nome"_s, 24},
            {u"CodiceFiscale"_s, u"Codice Fiscale"_s, 22},
            {u"DataAggiornamento"_s, u"Data Agg."_s, 12, Formato::Data}};
}

} // namespace Sorvane
