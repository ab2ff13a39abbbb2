/*
 * Sets our database layer beside plain SQLite in three kinds of work: single rows by key, one long
 * list, and many inserts. Both sides use the same SQL text on the same register file, each through
 * its own connection. Each side also turns the texts it reads into QString, or those it writes
 * into UTF-8, so that the difference left is the cost of the layer. The reading sides add up what
 * they read into one volatile total.
 */
#include "bare_engine.h"
#include "benchmark.h"

// Our way through the database against the bare engine, which fills the same kinds of values.
namespace {

// Owns its connection from construction to destruction, so it is passed by reference: a copy would
// close the same connection twice.
class Nudo
{
public:
    explicit Nudo(const QString &registro) : m_motore(apriNudo(registro)) { }
    ~Nudo() { sqlite3_close(m_motore); }

    void esegui(const char *sql) { sqlite3_exec(m_motore, sql, nullptr, nullptr, nullptr); }
    // The caller must finalize the statement before this object ends, because sqlite3_close
    // refuses to close a connection that still has statements.
    sqlite3_stmt *prepara(const char *sql)
    {
        sqlite3_stmt *istruzione = nullptr;
        if (sqlite3_prepare_v2(m_motore, sql, -1, &istruzione, nullptr) != SQLITE_OK)
            throw std::runtime_error(sqlite3_errmsg(m_motore));
        return istruzione;
    }

private:
    sqlite3 *const m_motore;
};

// Copies the text, which the engine keeps only until the next step or reset. A NULL column gives a
// null pointer and length 0, hence an empty string.
QString testo(sqlite3_stmt *istruzione, int colonna)
{
    return QString::fromUtf8(reinterpret_cast<const char *>(sqlite3_column_text(istruzione, colonna)),
                             sqlite3_column_bytes(istruzione, colonna));
}

// The position counts from 1. The engine has to copy the bytes, because they are gone when this
// returns, before the statement is stepped.
void lega(sqlite3_stmt *istruzione, int posto, const QString &valore)
{
    const QByteArray dati = valore.toUtf8();
    sqlite3_bind_text(istruzione, posto, dati.constData(), int(dati.size()), SQLITE_TRANSIENT);
}

volatile qint64 letti; // so that the compiler leaves the reading in

void unaRigaPerVolta(Banco &banco, Nudo &nudo)
{
    // Needs members numbered from 1 to 30,000 without gaps: our side dereferences the first row
    // found for every key.
    static constexpr int quante = 30000;
    static const QString sql = u"SELECT ds_cognome, ds_nome, nr_collegio FROM ragioniere WHERE cd_matr = ?"_s;
    // Our side finds its columns by name, the bare one by position, so the search for the names is
    // part of what is compared.
    const auto somma = [](const auto &riga) {
        return riga.testo(u"ds_cognome").size() + riga.testo(u"ds_nome").size() + riga.intero(u"nr_collegio");
    };
    const auto motore = [&nudo] {
        qint64 totale = 0;
        // Prepared once for all the keys, so the bare side pays for parsing the SQL a single time
        // in each repetition.
        sqlite3_stmt *istruzione = nudo.prepara(sql.toUtf8().constData());
        for (int chiave = 1; chiave <= quante; ++chiave) {
            sqlite3_bind_int(istruzione, 1, chiave);
            sqlite3_step(istruzione);
            totale += testo(istruzione, 0).size() + testo(istruzione, 1).size() + sqlite3_column_int(istruzione, 2);
            // Needed before the next key: the engine refuses to bind a value to a statement that
            // has been stepped and not reset.
            sqlite3_reset(istruzione);
        }
        sqlite3_finalize(istruzione);
        letti = totale;
    };
    banco.confronta(
        u"30.000 ricerche per chiave"_s,
        [&] {
            qint64 totale = 0;
            for (int chiave = 1; chiave <= quante; ++chiave)
                totale += somma(*banco.db.primaRiga(sql, chiave));
            letti = totale;
        },
        motore);
    // Within a transaction the engine doesn't ask the file system each time, and our own part shows.
    banco.db.eseguiTutti(u"BEGIN"_s);
    // A transaction belongs to one connection, so each side needs its own. A plain BEGIN takes no
    // write lock, and both sides only read, so the two can stay open together.
    nudo.esegui("BEGIN");
    banco.confronta(
        u"30.000 ricerche per chiave in una transazione"_s,
        [&] {
            qint64 totale = 0;
            for (int chiave = 1; chiave <= quante; ++chiave) {
                for (const Riga &riga : banco.db.righe(sql, chiave))
                    totale += somma(riga);
            }
            letti = totale;
        },
        motore);
    banco.db.eseguiTutti(u"COMMIT"_s);
    nudo.esegui("COMMIT");
}

void elenco(Banco &banco, Nudo &nudo)
{
    // The order of the columns matters to the bare side below, which reads them by position.
    static const QString sql =
        u"SELECT cd_matr, ds_cognome, ds_nome, cd_fiscale, dt_nascita, ds_ind_res, ds_comune_res, "
        "nr_albo, nr_collegio, cd_stato_attuale FROM ragioniere"_s;
    banco.confronta(
        u"elenco di 30.000 righe, dieci colonne"_s,
        [&banco] {
            qint64 somma = 0;
            for (const Riga &riga : banco.db.righe(sql))
                somma += riga.intero(u"cd_matr") + riga.testo(u"ds_cognome").size() + riga.testo(u"ds_nome").size()
                         + riga.testo(u"cd_fiscale").size() + riga.testo(u"dt_nascita").size()
                         + riga.testo(u"ds_ind_res").size() + riga.testo(u"ds_comune_res").size()
                         + riga.intero(u"nr_albo") + riga.intero(u"nr_collegio")
                         + riga.testo(u"cd_stato_attuale").size();
            letti = somma;
        },
        [&nudo] {
            qint64 somma = 0;
            sqlite3_stmt *istruzione = nudo.prepara(sql.toUtf8().constData());
            while (sqlite3_step(istruzione) == SQLITE_ROW) {
                // The texts: cd_matr is 0, so the surname is 1, the town 6 and cd_stato_attuale 9.
                // The numbers follow in a loop of their own. A column added or moved in the SELECT
                // must be changed here too, or the two sides no longer read the same.
                for (const int colonna : {1, 2, 3, 4, 5, 6, 9})
                    somma += testo(istruzione, colonna).size();
                for (const int colonna : {0, 7, 8})
                    somma += sqlite3_column_int(istruzione, colonna);
            }
            sqlite3_finalize(istruzione);
            letti = somma;
        });
}

void scrittura(Banco &banco, Nudo &nudo)
{
    static constexpr int quante = 30000;
    // The type 'C' is fixed in the text, so the eight parameters start at cd_matr: position 1 is
    // the member, 2 the year, 8 the reason for payment.
    static const QString sql =
        u"INSERT INTO quote_pagate (cd_tip_collegio, cd_matr, cd_ann_comp, link_dovuto, dt_versamento, "
        "cd_tip_pagamento, ip_incassatoEuro, ip_versatoEuro, Causale) "
        "VALUES ('C', ?, ?, ?, ?, ?, ?, ?, ?)"_s;
    static const QString anno = u"2026"_s;
    static const QString giorno = u"2026-03-31"_s;
    static const QString tipo = u"4"_s;
    static const QString causale = u"Quota annuale 2026"_s;
    // Nothing is confirmed: the disk would take the same time for both.
    const auto motore = [&nudo] {
        // Takes the write lock at once instead of at the first insert.
        nudo.esegui("BEGIN IMMEDIATE");
        sqlite3_stmt *istruzione = nudo.prepara(sql.toUtf8().constData());
        for (int i = 1; i <= quante; ++i) {
            sqlite3_bind_int(istruzione, 1, i);
            lega(istruzione, 2, anno);
            sqlite3_bind_int(istruzione, 3, i);
            lega(istruzione, 4, giorno);
            lega(istruzione, 5, tipo);
            // In cents, the same 230.00 euros that our side passes as importo.
            sqlite3_bind_int64(istruzione, 6, 23000);
            sqlite3_bind_int64(istruzione, 7, 23000);
            lega(istruzione, 8, causale);
            sqlite3_step(istruzione);
            sqlite3_reset(istruzione);
        }
        sqlite3_finalize(istruzione);
        // Also lets go of the write lock. Our side writes to the same file through another
        // connection and couldn't do so while this one held it.
        nudo.esegui("ROLLBACK");
    };
    static constexpr Euro importo = Euro::daCentesimi(23000);
    banco.confronta(
        u"30.000 pagamenti in una transazione"_s,
        [&banco] {
            // Ends unconfirmed with each repetition, so the undoing is timed on both sides and the
            // table doesn't grow.
            const Transazione transazione(banco.db);
            for (int i = 1; i <= quante; ++i)
                banco.db.esegui(sql, i, anno, i, giorno, tipo, importo, importo, causale);
        },
        motore);
    banco.confronta(
        u"30.000 pagamenti con i nomi delle colonne"_s,
        [&banco] {
            // The same rows, but with each value under its column's name. The bare side is the
            // same as before, so the gap between the two results is what the names cost.
            const Transazione transazione(banco.db);
            for (int i = 1; i <= quante; ++i) {
                banco.db.inserisci(u"quote_pagate"_s, {{u"cd_tip_collegio"_s, u"C"_s},
                                                       {u"cd_matr"_s, i},
                                                       {u"cd_ann_comp"_s, anno},
                                                       {u"link_dovuto"_s, i},
                                                       {u"dt_versamento"_s, giorno},
                                                       {u"cd_tip_pagamento"_s, tipo},
                                                       {u"ip_incassatoEuro"_s, importo.centesimi()},
                                                       {u"ip_versatoEuro"_s, importo.centesimi()},
                                                       {u"Causale"_s, causale}});
            }
        },
        motore);
}

const Misurazione database(u"database", [](Banco &banco) {
    // Opens the bench's own file a second time. It stays open through all three comparisons and is
    // closed when the measurement ends.
    Nudo nudo(banco.db.percorso());
    unaRigaPerVolta(banco, nudo);
    elenco(banco, nudo);
    scrittura(banco, nudo);
});

} // namespace
