/*
 * Test fixture that pairs an office database with a PostgreSQL server, both holding the same
 * person. The office base is built first, then the server, which reads the office's client code
 * and writes its own connection into the office's settings, and then the member row. Tests change
 * that row through `cambia` and read its flagged state back through `inAttesa`.
 */
#pragma once

#include "national/link/national_register.h"
#include "support/test_postgres.h"
#include "support/test_register.h"

// The council's server, which this office reaches. It holds one member.
struct ServerNazionale : PostgresProva
{
    explicit ServerNazionale(RegistroProva &ufficio) : PostgresProva(u"national"_s)
    {
        ufficio.impostazioni.imposta(AlboUnico::ConnessionePrimaria, connessione);
        // The server's rows carry the office's own client code, so the session must be set up
        // before this constructor runs.
        const QString ordine = ufficio.sessione.collegio.codiceCliente;
        db->esegui(u"INSERT INTO Ordine VALUES (?)"_s, ordine);
        db->esegui(u"INSERT INTO Config VALUES (14)"_s);
        db->esegui(u"INSERT INTO Anagrafica (IdAnagrafica, CodOrdine, CodiceFiscale, Cognome, Nome, CodStato, "
                   "NumIscrizione, email, CodTipoIndirizzoPredefinito) VALUES (7, ?, ?, 'ROSSI', 'ANNA', 'I', 12, "
                   "'anna@example.org', 'S')"_s,
                   ordine, codiceFiscale);
        // Id 7 and type 'S' tie this address to the person above.
        db->esegui(u"INSERT INTO Indirizzo (IdAnagrafica, CodTipoIndirizzo, Indirizzo, Frazione, Comune, Provincia, "
                   "CAP, Cell) VALUES (7, 'S', 'Via Roma, 1', 'Corticella', 'Bologna', 'BO', '40121', '333-1234')"_s);
    }

    inline static const QString codiceFiscale = u"RSSNNA70A41A944X"_s;
};

// An office of labour consultants with one member, whom the national register holds exactly as the office does.
struct UfficioNazionale : RegistroProva
{
    UfficioNazionale() : RegistroProva(u"MERIDANT"_s, u"KZD-BO"_s)
    {
        // Runs after all the members are built, so the setting is written once the server is
        // connected and the member inserted.
        impostazioni.ScriviByNome(u"AlboUnico"_s, u"1"_s);
    }

    void cambia(const QVariantMap &valori) { db.aggiorna(u"ragioniere"_s, valori, {u"cd_matr = ?"_s, {membro}}); }
    QString inAttesa(const QString &colonna = u"cd_albo_unico"_s)
    {
        // `colonna` is spliced into the SQL as text, so pass only a column name or expression; the
        // member's key is bound.
        return db.valore(u"SELECT %1 FROM ragioniere WHERE cd_matr = ? AND fl_albo_unico"_s.arg(colonna), membro)
            .toString();
    }

    const QString codiceFiscale = ServerNazionale::codiceFiscale;
    // Keep this above `membro`: members are built in declaration order.
    ServerNazionale server{*this};
    // The same data in the office's spelling: "VIA ROMA 1", a tab and "CORTICELLA" stand for 'Via
    // Roma, 1' and 'Corticella', and "333 1234" for '333-1234'. The residence fields are blank
    // because the server has just the 'S' address.
    const int membro = iscritto(u"ROSSI"_s, u"ANNA"_s,
                                {{u"cd_fiscale"_s, codiceFiscale},
                                 {u"nr_sezione"_s, 12},
                                 {u"fl_recapito"_s, 1},
                                 {u"ds_internet"_s, u"anna@example.org"_s},
                                 {u"ds_ind_studio"_s, u"VIA ROMA 1\tCORTICELLA"_s},
                                 {u"ds_comune_studio"_s, u"BOLOGNA"_s},
                                 {u"cd_sg_prov_studio"_s, u"BO"_s},
                                 {u"cd_cap_studio"_s, u"40121"_s},
                                 {u"nr_tl_studio"_s, u"333 1234"_s},
                                 {u"ds_ind_res"_s, {}},
                                 {u"ds_comune_res"_s, {}},
                                 {u"cd_sg_prov_res"_s, {}},
                                 {u"cd_cap_res"_s, {}}});
};
