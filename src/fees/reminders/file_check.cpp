/*
 * Checks a sheet of tax codes against the members' overdue dues and writes a workbook of those
 * found. The sheet is read as a whole, then looked up row by row, and the workbook is created only
 * if a member owes something.
 */
#include "fees/reminders/file_check.h"

#include "fees/common/dues.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/sheets/sheet_writer.h"
#include "platform/values/long_work.h"

std::optional<QString> Quote::controllaMorosi(const Sessione &sessione, const QString &file)
{
    const Foglio nominativi = Foglio::leggi(file, Foglio::SenzaIntestazione);
    esigi(!nominativi.righe.empty(), u"Il file risulta senza righe valide!"_s);
    // The GROUP BY is needed: without it the aggregates would give a row even for a code with
    // nothing overdue. Dues that expire today don't count yet.
    const QString sql =
        u"SELECT ds_cognome, ds_nome, ?, MIN(cd_ann_comp), SUM%1 FROM ragioniere r "
        "CROSS JOIN quote_dovute q ON cd_tip_collegio = 'C' AND q.cd_matr = r.cd_matr "
        "WHERE cd_fiscale = ? AND %2 AND q.dt_scadenza < ? GROUP BY r.cd_matr"_s.arg(sqlResiduo, sqlAperta);
    std::vector<Record> morosi;
    LavoroLungo lavoro(u"Controllo dei morosi ..."_s);
    for (size_t riga = 0; riga < nominativi.righe.size(); ++riga) {
        lavoro.vaiA();
        const QString codice = nominativi.testo(riga, 0);
        // One code of another length ends the whole check; the message counts rows from 1.
        esigi(codice.size() == 16, u"Riga %1: codice fiscale non valido!\n"_s.arg(riga + 1), {}, Icona::Nessuna);
        if (const auto moroso = sessione.db.primaRiga(sql, codice, codice, sessione.dialogo.oggi()))
            morosi.push_back(*moroso);
    }
    if (morosi.empty())
        return {};

    const QString percorso =
        sessione.cartelle.padre() + u"Elenco"_s + sessione.dialogo.adesso().toString(u"yyyyMMddHHmmss"_s) + u".xls"_s;
    ScrittoreFogli fogli(percorso);
    fogli.foglio(u"Elenco"_s,
                 {{u"Cognome"_s}, {u"Nome"_s}, {u"CodiceFiscale"_s}, {u"AnnoIni"_s}, {u"Importo"_s, Formato::Euro}});
    // The five columns of the SELECT go in as they are, so their order has to be that of the
    // headings.
    for (const Record &moroso : morosi)
        fogli.riga(moroso.valori());
    fogli.concludi();
    return percorso;
}
