/*
 * Reads the days of end and resumption of activity from a workbook, writes them to the members'
 * records, and deletes chosen changes of fund state. An import takes two steps: leggiFileCassa
 * turns the sheet into rows without touching the database, then importa applies them. Both writing
 * functions work in one transaction, so a failure part way leaves nothing half done.
 */
#include "national/tax_registry/pension_fund.h"

#include "platform/database/row_update.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/values/long_work.h"
#include "platform/values/plain_letters.h"

using namespace CassaPrevidenza;

namespace {

Foglio apri(const QString &percorso)
try {
    return Foglio::leggi(percorso);
} catch (const Interrotto &) {
    // An interruption must reach the caller as it is, so it is caught before the general case that
    // turns errors into a refusal.
    throw;
} catch (const Errore &errore) {
    throw Rifiuto(u"Errore nella lettura del file Excel!\n"_s + QString::fromUtf8(errore.what()));
}

} // namespace

std::vector<Attivita> CassaPrevidenza::leggiFileCassa(const QString &percorso)
{
    const Foglio foglio = apri(percorso);
    esigi(foglio.righe.size() >= 2, u"Attenzione, il foglio non sembra contenere righe valide!"_s);
    QStringList mancanti;
    // Titles are compared without accents or case and may be part of a longer heading; the search
    // runs from the right, so the last matching column wins. Missing titles are collected to be
    // reported together.
    const auto colonna = [&](const QString &titolo) {
        int trovata = int(foglio.colonne.size()) - 1;
        while (trovata >= 0 && !senzaAccenti(foglio.colonne[trovata]).contains(titolo, Qt::CaseInsensitive))
            --trovata;
        if (trovata < 0)
            mancanti << u"Colonna %1 non trovata!"_s.arg(titolo);
        return trovata;
    };
    const int codice = colonna(u"codice fiscale"_s);
    const int cessazione = colonna(u"ultima cessazione attivita"_s);
    const int ripresa = colonna(u"ultima ripresa attivita"_s);
    // This has to precede the loop, since a missing column is -1 and cannot serve as an index.
    esigi(mancanti.isEmpty(), mancanti.join(u'\n'));

    std::vector<Attivita> righe;
    for (size_t riga = 0; riga < foglio.righe.size(); ++riga) {
        const Attivita letta{foglio.testo(riga, codice).trimmed(), foglio.data(riga, cessazione),
                             foglio.data(riga, ripresa)};
        if (letta.cessazione.isValid() || letta.ripresa.isValid())
            righe.push_back(letta);
    }
    return righe;
}

Importazione CassaPrevidenza::importa(Database &db, const std::vector<Attivita> &righe)
{
    Importazione esito;
    Transazione transazione(db);
    for (const auto &[codice, cessazione, ripresa] : righe) {
        if (codice.isEmpty()) {
            esito.avvisi << u"Attenzione, una riga senza codice fiscale è stata ignorata!"_s;
        } else if (!db.esiste(u"SELECT 1 FROM ragioniere WHERE cd_fiscale = ?"_s, codice)) {
            esito.avvisi << u"Attenzione, codice fiscale %1 non trovato!"_s.arg(codice);
        } else {
            // A missing day overwrites the stored one, so a row with only a resumption also clears
            // the end and the mark. The mark follows the end alone, even when a later resumption
            // is given; RegoleEsercizio::daScheda weighs the two. A code repeated in the sheet is
            // applied again and counted again, and its last row prevails.
            esito.aggiornate +=
                db.esegui(u"UPDATE ragioniere SET dt_fine_attivita = ?, dt_ripresa_attivita = ?, "
                          "fl_non_esercente = ?, fl_web = 1 WHERE cd_fiscale = ? AND dt_iscrizione IS NOT NULL"_s,
                          cessazione, ripresa, cessazione.isValid(), codice);
        }
    }
    transazione.conferma();
    return esito;
}

void CassaPrevidenza::eliminaVariazioni(Database &db, int cdMatr, const std::vector<Record> &variazioni)
{
    Transazione transazione(db);
    for (const Record &riga : variazioni) {
        // The number alone could now belong to another change, so day and state must match as
        // well; IS lets an empty value match an empty one.
        const int eliminate = db.esegui(
            u"DELETE FROM variazioni_eppi WHERE cd_matr = ? AND progressivo = ? AND dt_cambio IS ? AND stato IS ?"_s,
            cdMatr, riga.valore(u"progressivo"), riga.valore(u"dt_cambio"), riga.valore(u"stato"));
        esigi(eliminate == 1, u"Le variazioni di stato sono state modificate da un altro utente!"_s);
    }
    // Renumbering waits until the loop is over, because it would shift the numbers by which the
    // remaining rows are found.
    rinumera(db, u"variazioni_eppi"_s, {u"cd_matr = ?"_s, {cdMatr}});
    transazione.conferma();
}
