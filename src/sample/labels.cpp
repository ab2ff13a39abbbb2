#include "core/empty_register.h"
#include "mail/cards/cards.h"
#include "sample/site.h"

namespace {

void aggiungiPrenotazioni(Database &db, QDate oggi)
{
    db.esegui(u"INSERT INTO etichette_prenotate (progressivo, classe, cd_matr, tipo_posta, data_sped, costo) "
              "SELECT row_number() OVER (), classe, chiave, tipo, ?, costo FROM ("
              "SELECT * FROM (SELECT 'C' AS classe, cd_matr AS chiave, 'AR' AS tipo, 620 AS costo FROM ragioniere "
              "WHERE cd_stato_attuale = 'IS' LIMIT 4) "
              "UNION ALL SELECT * FROM (SELECT 'P', cd_matr, 'OR', 60 FROM praticante WHERE cd_matr > 0 LIMIT 2) "
              "UNION ALL SELECT * FROM (SELECT 'E', cd_ente, 'OR', 60 FROM enti LIMIT 2))"_s,
              oggi);
}

// One was lost, and replaced.
void aggiungiTesserini(Database &db, QDate oggi)
{
    db.esegui(u"UPDATE collegio_provinciale SET IDCliente = 37, IDTipoOrdine = 5"_s);
    const auto rilascia = [&](const QString &classe, const QString &persone) {
        const auto tutti = db.tutte(persone);
        const auto uno = [&](const Record &persona, QDate giorno) {
            return Tesserini::rilascia(db, classe, persona.intero(0),
                                       {{u"dt_tesserino"_s, giorno}, {u"fl_consegnato"_s, true}});
        };
        for (const Record &persona : tutti) {
            const qint64 riga = uno(persona, oggi.addMonths(-2));
            if (&persona != &tutti.back())
                continue;
            Record perso = *Tesserini::tabella(classe, persona.intero(0)).leggi(db, riga);
            Tesserini::modifica(db, perso, {{u"fl_annullato"_s, true}});
            uno(persona, oggi.addMonths(-1));
        }
    };
    rilascia(u"C"_s, u"SELECT cd_matr FROM ragioniere WHERE cd_stato_attuale = 'IS' ORDER BY cd_matr"_s);
    rilascia(u"P"_s, u"SELECT cd_matr FROM praticante WHERE cd_stato_corr = 'IS' ORDER BY cd_matr"_s);
    disegnaTesserini(db);
}

} // namespace

void aggiungiEtichetteETesserini(Database &db, QDate oggi)
{
    Transazione transazione(db);
    aggiungiPrenotazioni(db, oggi);
    aggiungiTesserini(db, oggi);
    transazione.conferma();
}
