/*
 * Times the yearly dues from start to end: issued in three instalments, compared with bare
 * inserts, deleted, charged with late fees, and imported from CSV. It works on the bench's own
 * register, in a year without dues, and each part removes what it has issued. The parameters and
 * rates are saved before the rest, because the dues are computed from them, and are deleted last.
 */
#include "benchmark.h"

#include "fees/generation/import/dues_import.h"
#include "fees/generation/late_fees/late_fees.h"
#include "fees/generation/parameters/detail_rows.h"
#include "fees/generation/yearly/rates.h"

#include <sqlite3.h>

using namespace Quote;

namespace {

constexpr int anno = 2099; // has no dues of its own
// Three deadlines, hence three instalments for each member. The bare inserts repeat these values
// by hand, so a change here must be made there too.
const Emissione emissione{.parametri = {.ambito = {anno}, .criteri = {.iscrizione = DataIscrizione::Iscrizione}},
                          .nazionale = Euro::daCentesimi(3000),
                          .scadenze = {{anno, 3, 31}, {anno, 6, 30}, {anno, 9, 30}},
                          .tipoPagamento = u"4"_s,
                          .causale = u"Quota annuale"_s};

void genera(const Sessione &sessione)
{
    emetti(sessione, emissione, calcolaQuote(sessione, emissione).annuali, true);
}

// The same dues, with nothing read, computed or marked.
void soloInserimenti(Database &db, const std::vector<Dovuta> &annuali)
{
    Transazione transazione(db);
    sqlite3_stmt *istruzione = nullptr;
    // Prepared on our own connection, through its handle, so the inserts belong to the transaction
    // opened above.
    sqlite3_prepare_v2(db.maniglia(),
                       "INSERT INTO quote_dovute (cd_tip_collegio, cd_ann_comp, tipo, max_rata, ip_quota_CN_Euro, "
                       "dt_creazione, cd_tip_pagamento, Causale, cd_matr, pr_rata, ip_quotaEuro, dt_scadenza) "
                       "VALUES ('C', '2099', 'P', 3, 3000, '2099-01-01', '4', 'Quota annuale', ?, ?, ?, ?)",
                       -1, &istruzione, nullptr);
    for (const Dovuta &annuale : annuali) {
        int rata = 0;
        for (const char *scadenza : {"2099-03-31", "2099-06-30", "2099-09-30"}) {
            sqlite3_bind_int(istruzione, 1, annuale.cdMatr);
            sqlite3_bind_int(istruzione, 2, ++rata);
            // Whole cents, with the remainder dropped: 19,000 cents give three instalments of
            // 6,333. That does for timing the writing.
            sqlite3_bind_int64(istruzione, 3, annuale.importo.centesimi() / 3);
            // The dates are literals, which outlive the statement, so the engine needn't copy
            // them.
            sqlite3_bind_text(istruzione, 4, scadenza, -1, SQLITE_STATIC);
            sqlite3_step(istruzione);
            sqlite3_reset(istruzione);
        }
    }
    sqlite3_finalize(istruzione);
    // Confirmed, so the rows stay until ancheDelMotore deletes them.
    transazione.conferma();
}

void annuali(Banco &banco)
{
    const auto emetti = [&] { genera(banco.sessione); };
    const auto annulla = [&] { annullaEmissione(banco.sessione, emissione.parametri); };
    const auto ancheDelMotore = [&] { // its dues belong to no run
        annulla();
        banco.db.esegui(u"DELETE FROM quote_dovute WHERE cd_ann_comp = ?"_s, QString::number(anno));
    };
    // Computed once, outside the timing: the bare side only writes these, while ours computes them
    // again in each repetition. Hence the allowance of twice the time.
    const std::vector<Dovuta> dovute = calcolaQuote(banco.sessione, emissione).annuali;
    banco.misura(u"quote: tre rate per %1 iscritti"_s.arg(dovute.size()), emetti, 1500, {.prima = annulla});
    banco.confronta(u"quote: tre rate"_s, emetti, [&] { soloInserimenti(banco.db, dovute); }, 2,
                    {.prima = ancheDelMotore});
    // Clears what the last repetition of the comparison has left, whichever side wrote it.
    ancheDelMotore();
    // The first call makes sure that nothing is left of an earlier run, the second issues the dues
    // again. Otherwise there would be nothing to delete from the second repetition on.
    banco.misura(u"quote: eliminazione"_s, annulla, 1000, {.prima = [&] { annulla(), emetti(); }});
}

void more(Banco &banco)
{
    const RichiestaMore richiesta{.regola = RegolaMora::Percentuale,
                                  .anno = anno,
                                  .scadenza = emissione.scadenze[0],
                                  .scadenzaMora = {anno, 12, 31},
                                  .importo = Euro::daCentesimi(500)};
    const auto elimina = [&] {
        // The whole list is read before the first deletion, so the deleting doesn't disturb the
        // reading.
        for (const Record &mora : banco.db.tutte(u"SELECT id_quota FROM tb_quote_mora WHERE cd_anno = ?"_s, anno))
            eliminaMore(banco.sessione, mora.intero(0));
    };
    // Late fees need dues to be charged on. At the end the late fees go first, then the dues they
    // rest on.
    genera(banco.sessione);
    banco.misura(u"quote: more per tutti"_s, [&] { GeneraMore(banco.sessione, richiesta); }, 500, {.prima = elimina});
    elimina();
    annullaEmissione(banco.sessione, emissione.parametri);
}

void importazione(Banco &banco)
{
    QTemporaryFile file;
    file.open();
    file.write("CodiceFiscale;CognomeNome;Anno;Importo;DataScadenza;Causale\n");
    // The query already joins the first two columns, code and surname. The loop adds the other
    // four, with the amount written as Italians do, with a sign and a decimal comma.
    for (const Riga &riga : banco.db.righe(u"SELECT cd_fiscale || ';' || ds_cognome FROM ragioniere LIMIT 30000"_s))
        file.write((riga.testo(0) + u";2099;€ 102,50;31/03/2099;Quota\n"_s).toUtf8());
    // The import opens the file by its name, so the lines still in the buffer must be written out
    // first.
    file.flush();
    banco.misura(
        u"quote: controllo di 30.000 righe CSV"_s,
        [&] { contaDoppi(banco.db, LeggiFileContributi(banco.sessione, file.fileName())); }, 1000);
}

const Misurazione quote(u"quote", [](Banco &banco) {
    std::ignore = salvaParametri(banco.db, emissione.parametri);
    // Ten periods of twenty years without gaps, from 1900–1919 to 2080–2099, each with its own
    // rate: 1900 gives 19,000 cents, that is 190.00 euros, and 2080 gives 208.00.
    for (int dal = 1900; dal < anno; dal += 20) {
        std::ignore = aggiungiRiga(banco.db, emissione.parametri,
                                   {{}, {dal, 1, 1}, {dal + 19, 12, 31}, Euro::daCentesimi(dal * 10)});
    }
    annuali(banco);
    more(banco);
    importazione(banco);
    std::ignore = eliminaParametri(banco.db, emissione.parametri);
});

} // namespace
