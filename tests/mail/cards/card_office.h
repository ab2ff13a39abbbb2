#pragma once

#include "core/setting_names.h"
#include "support/test_register.h"

// Member 1234 of register 1, with card 57 of March 2024, at customer 37 of order type 5. Returns his key. The office's
// printers write the stripe.
inline int conTesserino(RegistroProva &prova, const QString &cognome = u"DE ROSSI"_s, int numero = 57)
{
    prova.sessione.collegio.idCliente = 37;
    prova.sessione.collegio.idTipoOrdine = 5;
    prova.impostazioni.imposta(Impostazioni::StampantiTesserini, u"Laser;Carte"_s);
    const int chiave = prova.iscritto(cognome, u"ANNA"_s,
                                      {{u"nr_collegio"_s, 1234 + numero - 57},
                                       {u"nr_albo"_s, 1},
                                       {u"cd_sesso"_s, u"F"_s},
                                       {u"cd_fiscale"_s, u"DRSNNA80A41A944X"_s}});
    prova.db.esegui(
        u"INSERT INTO tb_tesserini (numero, cd_classe, cd_matr, dt_tesserino) VALUES (?, 'C', ?, '2024-03-15')"_s,
        numero, chiave);
    return chiave;
}
