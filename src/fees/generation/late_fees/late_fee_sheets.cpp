/*
 * Writes late fees to a sheet, one row for each, in two forms. A new run is written from the
 * computed fees in memory, with an address looked up for each member; a stored run comes straight
 * from a query. In both the values reach their columns by position.
 */
#include "fees/generation/late_fees/late_fee_sheets.h"

#include "platform/sheets/sheet_writer.h"
#include "registers/common/people/mailing_address.h"

namespace Quote {

void esportaDettagliMore(Database &db, const RichiestaMore &richiesta, const std::vector<Mora> &more,
                         const QString &percorso)
{
    ScrittoreFogli fogli(percorso);
    fogli.foglio(u"More"_s, {{u"Cognome"_s},
                             {u"Nome"_s},
                             {u"Presso"_s},
                             {u"Indirizzo"_s},
                             {u"Localita"_s},
                             {u"CAP"_s},
                             {u"Provincia"_s},
                             {u"Anno"_s},
                             {u"Quota"_s, Formato::Euro},
                             {u"DataScadenza"_s, Formato::Data},
                             {u"DataPagamento"_s, Formato::Data},
                             {u"Mora"_s, Formato::Euro},
                             {u"Penale"_s, Formato::Euro},
                             {u"Interessi"_s, Formato::Euro},
                             {u"Contributo"_s, Formato::Euro}});
    for (const Mora &mora : more) {
        const auto dove = IndirizzoPostale::di(db, u"C"_s, mora.cdMatr);
        // The order is that of the headings above. mora.importo() is the amount that addebita
        // charges; the three values after it are the parts that calcola sets.
        fogli.riga(Parametri(mora.cognome, mora.nome, dove.presso, dove.via, dove.comune, dove.cap, dove.provincia,
                             QString::number(richiesta.anno), mora.quota, richiesta.scadenza, mora.pagamento,
                             mora.importo(), mora.penale, mora.interessi, mora.aggiunta)
                       .valori());
    }
    fogli.concludi();
}

void esportaMore(Database &db, int idMora, const QString &percorso)
{
    // Kept in a variable because its text goes into the query and its values are bound to it. The
    // deletion of a run uses the same condition.
    const Condizione more = moreDi(idMora);
    ScrittoreFogli fogli(percorso);
    fogli.foglio(u"More"_s, {{u"Cognome"_s},
                             {u"Nome"_s},
                             {u"CodiceFiscale"_s},
                             {u"Anno"_s},
                             {u"ImportoMora"_s, Formato::Euro},
                             {u"DataScadenza"_s, Formato::Data}});
    // Records are written as they come, so the selected columns must match the headings in number
    // and order.
    for (const Record &mora : db.tutte(
             u"SELECT ds_cognome, ds_nome, cd_fiscale, cd_ann_comp, ip_quotaEuro, dt_scadenza FROM quote_dovute "
             "JOIN ragioniere USING (cd_matr) WHERE %1 ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s.arg(
                 more.testo),
             more.valori))
        fogli.riga(mora.valori());
    fogli.concludi();
}

} // namespace Quote
