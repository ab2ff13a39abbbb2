/*
 * Creates the queue's tables, upgrades older ones in place and takes over lists left elsewhere.
 * preparaCoda tells from the tables and columns present how far the database has come; only a
 * queue without a lists' table goes through dividiInElenchi, where Elenco decides row by row
 * whether the list being built can take the row. raccogliPosta calls preparaCoda first, then
 * copies lists with their rows under new keys.
 */
#include "mail/sender/queue_tables.h"

#include "core/local_database.h"
#include "prints/data/print_data.h"

namespace Spedizione {
namespace {

// The texts that move from the rows to their list: puoAvere compares them, aggiungi collects them,
// and dividiInElenchi finally drops their columns from the rows.
const QStringList &testi()
{
    static const QStringList colonne{u"Data Emissione"_s, u"Ora Emissione"_s,   u"Oggetto"_s,
                                     u"Messaggio"_s,      u"Testo Copertina"_s, u"Files"_s};
    return colonne;
}

// An earlier list in the making.
struct Elenco
{
    qint64 chiave = 0;
    QVariantMap valori;
    bool scritto = false; // somebody in it shows which message it has, or that it has none

    // Labels have no message, and a fax has only a part of it.
    bool puoAvere(const Riga &riga) const
    {
        // A list never mixes workstations or values of bozza. The texts are compared only for a
        // row set aside that is no label, and only once the list is scritto; otherwise this test
        // alone decides.
        const bool suo = riga.testo(u"npc") == valori[u"npc"_s] && riga.vero(u"bozza") == valori[u"bozza"_s];
        if (!suo || !scritto || !riga.vero(u"bozza") || riga.testo(u"TIPO") == u"P")
            return suo;
        // Having a date or not must agree on both sides. For the other texts NULL fits anything: a
        // fax without Messaggio joins a list that has one, but two different subjects never share
        // a list.
        return riga.nullo(u"Data Emissione") == valori[u"Data Emissione"_s].isNull()
               && std::ranges::all_of(testi(), [&](const QString &colonna) {
                      return riga.nullo(colonna) || valori[colonna].isNull() || riga.valore(colonna) == valori[colonna];
                  });
    }

    void aggiungi(const Riga &riga)
    {
        // Labels don't count, so a list that begins with labels accepts the first other row
        // without comparing texts.
        scritto |= riga.testo(u"TIPO") != u"P";
        for (const QString &colonna : testi()) {
            if (valori[colonna].isNull())
                valori[colonna] = riga.valore(colonna);
        }
        // Unlike the texts, where the first value found stays, one row with the tick sets it for
        // the whole list.
        for (const QString &colonna : {u"RichiestaConfermaLettura"_s, u"Copertina"_s})
            valori[colonna] = valori[colonna].toBool() || riga.vero(colonna);
    }
};

} // namespace

void preparaCoda(const Sessione &sessione)
{
    Database &db = sessione.db;
    const QString coda = u"tmpMailFax"_s;
    const QString elenchi = coda + u"Elenchi"_s;
    if (!db.esisteTabella(coda)) { // without a transaction, which would wait for who saves in the register
        Stampe::creaTabella(sessione, elenchi, u"coda"_s);
        Stampe::creaTabella(sessione, coda, u"coda"_s);
        return;
    }
    // The newest column stands for an up-to-date database, so repeated calls end here.
    if (db.esisteColonna(elenchi, u"vecchia"_s))
        return;
    if (db.esisteTabella(elenchi)) {
        // The default 0 assigns the existing lists to tmpMailFax, as aggiungi writes true only for
        // tmppf.
        db.esegui(u"ALTER TABLE %1 ADD COLUMN vecchia INTEGER NOT NULL DEFAULT 0"_s.arg(elenchi));
        return;
    }
    Transazione transazione(db);
    Stampe::creaTabella(sessione, elenchi, u"coda"_s);
    db.esegui(u"ALTER TABLE %1 ADD COLUMN elenco INTEGER"_s.arg(coda));
    dividiInElenchi(db, coda);
    transazione.conferma();
    // SQLite refuses VACUUM inside a transaction, so it waits for the commit and is left out when
    // the caller has a transaction open.
    if (!db.inTransazione())
        db.esegui(u"VACUUM coda"_s);
}

void raccogliPosta(const Sessione &sessione)
{
    Database &db = sessione.db;
    preparaCoda(sessione);
    // Copies by column name and leaves out ID, so that the target gives a new key, which is
    // returned. Values in suoi take precedence over those of the source row.
    const auto copia = [&db](const QString &tabella, const Record &riga, const QVariantMap &suoi) {
        QVariantMap valori = suoi;
        for (const QString &colonna : riga.colonne().nomi()) {
            if (colonna != u"ID" && !valori.contains(colonna))
                valori.insert(colonna, riga.valore(colonna));
        }
        db.inserisci(tabella, valori);
        return db.ultimaChiave();
    };
    // The name is also the prefix of the lists' table: "lasciata.tmpMailFax" reads
    // "lasciata.tmpMailFaxElenchi". Rows follow their list to its new key: if list 4 becomes 9,
    // its rows are inserted with elenco 9.
    const auto riprendi = [&](const QString &tabella, const Condizione &quali, const QVariantMap &segni) {
        for (const Record &elenco :
             db.tutte(u"SELECT * FROM %1Elenchi WHERE %2 ORDER BY ID"_s.arg(tabella, quali.testo), quali.valori)) {
            const qint64 nuovo = copia(u"tmpMailFaxElenchi"_s, elenco, segni);
            for (const Record &riga :
                 db.tutte(u"SELECT * FROM %1 WHERE elenco = ? ORDER BY ID"_s.arg(tabella), elenco.lungo(u"ID")))
                copia(u"tmpMailFax"_s, riga, {{u"elenco"_s, nuovo}});
        }
    };
    // The function returns true when the lists were copied or there is no queue at all, and false
    // for a queue that has no lists' table yet.
    DatabaseLocale::raccogliPosta(db, [&] {
        // An older queue waits for the next program that opens it as its own, and takes it apart.
        if (!db.esiste(u"SELECT 1 FROM lasciata.sqlite_master WHERE name = 'tmpMailFaxElenchi'"_s))
            return !db.esiste(u"SELECT 1 FROM lasciata.sqlite_master WHERE name = 'tmpMailFax'"_s);
        Transazione transazione(db);
        riprendi(u"lasciata.tmpMailFax"_s, {u"TRUE"_s}, {{u"bozza"_s, true}});
        transazione.conferma();
        return true;
    });

    // Earlier versions kept the lists of the older window in the register, under the computer's name.
    const Condizione nostri{u"npc = ?"_s, {sessione.postazione}};
    if (!db.esiste(u"SELECT 1 FROM tmppfElenchi WHERE "_s + nostri.testo, nostri.valori))
        return;
    // Copying and deleting share one transaction, so a failure neither loses the lists nor leaves
    // them in both places.
    Transazione transazione(db);
    riprendi(u"tmppf"_s, nostri, {{u"bozza"_s, true}, {u"vecchia"_s, true}});
    // Recipients go before their lists, because the subquery finds them through the lists.
    db.esegui(u"DELETE FROM tmppf WHERE elenco IN (SELECT ID FROM tmppfElenchi WHERE npc = ?)"_s, sessione.postazione);
    db.esegui(u"DELETE FROM tmppfElenchi WHERE npc = ?"_s, sessione.postazione);
    transazione.conferma();
}

void dividiInElenchi(Database &db, const QString &tabella)
{
    const QString elenchi = tabella + u"Elenchi"_s;
    // Pairs of row and list, applied after the loop, so that the table is not updated while it is
    // being read.
    std::vector<std::pair<qint64, qint64>> righe;
    Elenco elenco;
    Transazione transazione(db);
    const auto salva = [&] {
        if (elenco.chiave > 0)
            db.aggiorna(elenchi, elenco.valori, {u"ID = ?"_s, {elenco.chiave}});
    };
    // The order keeps rows that may share a list together, and puts those set aside first, so the
    // current list of a workstation is made after its earlier ones.
    for (const Riga &riga : db.righe(u"SELECT * FROM %1 ORDER BY npc, bozza DESC, ID"_s.arg(tabella))) {
        if (elenco.chiave == 0 || !elenco.puoAvere(riga)) {
            salva();
            elenco = {.valori = {{u"npc"_s, riga.testo(u"npc")}, {u"bozza"_s, riga.vero(u"bozza")}}};
            // Inserted at once to obtain the key; the collected texts follow when salva runs at
            // the next change of list or after the loop. Rows 1 and 2 with one subject and row 3
            // with another, all set aside, thus give two lists.
            db.inserisci(elenchi, elenco.valori);
            elenco.chiave = db.ultimaChiave();
        }
        elenco.aggiungi(riga);
        righe.emplace_back(riga.lungo(u"ID"), elenco.chiave);
    }
    salva();
    for (const auto &[riga, suo] : righe)
        db.esegui(u"UPDATE %1 SET elenco = ?, Messaggio = NULL WHERE ID = ?"_s.arg(tabella), suo, riga);

    // SQLite does not drop a column that an index still uses, so the index goes first.
    db.esegui(u"DROP INDEX IF EXISTS %1_npc"_s.arg(tabella));
    for (const QString &colonna :
         testi() + QStringList{u"npc"_s, u"bozza"_s, u"RichiestaConfermaLettura"_s, u"Copertina"_s, u"Allegati"_s})
        db.esegui(u"ALTER TABLE %1 DROP COLUMN %2"_s.arg(tabella, identificatore(colonna)));
    transazione.conferma();
}

} // namespace Spedizione
