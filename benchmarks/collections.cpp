/*
 * Times the collection of fees: a member's statement, the payment of thousands of dues, the list
 * of defaulters with their merged reminders, and the list of receipts. What is only read comes
 * from the bench's own register, while the payments go to a copy that is put back before every
 * repetition.
 */
#include "benchmark.h"

#include "fees/collections/multiple/multiple_collection.h"
#include "fees/collections/receipts/receipt_prints.h"
#include "fees/collections/statement/statement_grids.h"
#include "fees/reminders/defaulters_list.h"
#include "fees/reminders/reminder_merge.h"
#include "letters/engine/letter_templates.h"
#include "register_copy.h"

using namespace Quote;

namespace {

void estratto(Banco &banco)
{
    // A member with at least one payment, so that the statement has something to show.
    const int chiave = banco.db.valore(u"SELECT cd_matr FROM quote_pagate WHERE cd_tip_collegio = 'C'"_s).toInt();
    banco.misura(
        u"riscossioni: estratto conto"_s,
        [&] { Catalogo::crea(banco.sessione, u"frmQuoteEC"_s, {.classe = u"C"_s, .cdMatr = chiave}, nullptr); }, 50);
}

void riscossione(Banco &banco)
{
    std::vector<DaRiscuotere> quote;
    for (const Riga &riga :
         banco.db.righe(u"SELECT progressivo FROM quote_dovute WHERE %1 LIMIT 5000"_s.arg(sqlAperta)))
        quote.push_back({riga.lungo(0)});
    // A copy, not a transaction around the work, which would keep misura from printing the
    // operations on the files and a colleague's wait. The keys read from the bench's register hold
    // in the copy too.
    CopiaRegistro copia(banco);
    // Marks the state with these dues still open, to which ripristina returns. Without it a second
    // repetition would meet dues already paid.
    copia.segna();
    banco.misura(u"riscossioni: %1 quote"_s.arg(quote.size()),
                 [&] {
                     riscuoti(copia.sessione, quote, {2099, 1, 1}, true);
                 },
                 1000, {.prima = [&] { copia.ripristina(); }, .registro = &copia.db});
}

void solleciti(Banco &banco)
{
    const Condizione sql = sqlMorosi(banco.sessione, {{.soloMorosi = true, .soloScaduti = true}});
    Griglia griglia;
    banco.misura(
        u"riscossioni: morosi di dieci anni"_s, [&] { griglia.mostra(banco.db, sql.testo, sql.valori); }, 1500);
    // The grid above shows every defaulter, but the reminders stop at 3,000.
    const std::vector<Record> morosi = banco.db.tutte(sql.testo + u" LIMIT 3000"_s, sql.valori);
    const auto unisci = [&] {
        // The template is opened again each time, so its cost counts. The merged file is removed
        // within the same work, so that repetitions don't pile up files.
        const DocumentoWord modello = ModelliLettera::apri(banco.sessione, u"SU_Sollecito0.doc"_s);
        QFile::remove(unisciSolleciti(banco.sessione, modello, datiSolleciti(banco.sessione, morosi, {}), true));
    };
    banco.misura(u"riscossioni: %1 solleciti"_s.arg(morosi.size()), unisci, 5000);
}

const Misurazione riscossioni(u"riscossioni", [](Banco &banco) {
    estratto(banco);
    riscossione(banco);
    solleciti(banco);
    const QDate oggi = banco.dialogo.oggi();
    banco.misura(u"riscossioni: ricevute di dieci anni"_s, [&] {
        elencaRicevute(banco.db, {false, oggi.addYears(-10), oggi});
    });
    banco.db.scarta(tabellaRicevute);
});

} // namespace
