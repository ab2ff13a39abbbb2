/*
 * Books labels for a few people and issues membership cards in the sample register.
 * aggiungiEtichetteETesserini runs both steps inside one transaction: the bookings first, then the
 * cards, which are drawn once all the card rows are written.
 */
#include "core/empty_register.h"
#include "mail/cards/cards.h"
#include "mail/labels/booking/bookings.h"
#include "sample/site.h"

namespace {

void aggiungiPrenotazioni(const Sessione &sessione)
{
    // chi must select the key as its first column; a query that finds nobody books nothing.
    const auto prenota = [&](const QString &classe, const QString &tipo, const QString &chi) {
        RichiestaEtichette richiesta;
        for (const Record &persona : sessione.db.tutte(chi))
            richiesta.chiavi << persona.intero(0);
        if (!richiesta.chiavi.isEmpty())
            Etichette::PrenotaDaElenco(sessione, classe, richiesta, tipo);
    };
    prenota(u"C"_s, u"AR"_s, u"SELECT cd_matr FROM ragioniere WHERE cd_stato_attuale = 'IS' LIMIT 4"_s);
    prenota(u"P"_s, u"OR"_s, u"SELECT cd_matr FROM praticante WHERE cd_matr > 0 LIMIT 2"_s);
    prenota(u"E"_s, u"OR"_s, u"SELECT cd_ente FROM enti LIMIT 2"_s);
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
            // Compares addresses, so the loop must go over tutti by reference. Only the last
            // person gets past this: the card of two months ago is read back and cancelled, and a
            // new one is dated a month ago.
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

void aggiungiEtichetteETesserini(const Sessione &sessione)
{
    Transazione transazione(sessione.db);
    aggiungiPrenotazioni(sessione);
    aggiungiTesserini(sessione.db, sessione.dialogo.oggi());
    // Confirmed only after both steps, so that neither is stored without the other.
    transazione.conferma();
}
