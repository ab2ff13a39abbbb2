/*
 * Brings into a register what another database holds ready: whole tables and views from the
 * reference, descriptions from the analysis database. The table loads find their work by the name
 * prefix in the reference's sqlite_master, and copiaRighe moves the rows. Each table and each view
 * has its own transaction inside lavoro.tenta, so that a failure is written to the log and the
 * loop goes on to the next one. The descriptions share a single transaction and go in together or
 * not at all.
 */
#include "update/data_tables.h"

namespace Aggiornamento {

namespace {

void copiaRighe(const Lavoro &lavoro, const QString &fornita, const QString &tabella, bool sostituisce)
{
    QStringList nomi;
    for (const QString &nome : lavoro.riferimento.colonne(fornita))
        nomi << identificatore(nome);
    // Only the columns of the shipped table are named, so further ones in the register take their
    // defaults. Three columns give "?" and two times ",?", that is "?,?,?". With OR IGNORE a row
    // whose key is already there is passed over, which lets an INS_ table keep the register's own
    // rows.
    const QString inserimento = u"INSERT OR IGNORE INTO %1 (%2) VALUES (?%3)"_s.arg(
        identificatore(tabella), nomi.join(u','), u",?"_s.repeated(nomi.size() - 1));
    // Deletion and insertion belong together: if a row fails, the old contents must still be
    // there.
    Transazione transazione(lavoro.db);
    if (sostituisce)
        lavoro.db.esegui(u"DELETE FROM "_s + identificatore(tabella));
    for (const Riga &riga : lavoro.riferimento.righe(u"SELECT * FROM "_s + identificatore(fornita)))
        lavoro.db.esegui(inserimento, Record(riga).valori());
    transazione.conferma();
}

void caricaTabelle(const Lavoro &lavoro, const QString &prefisso, bool sostituisce)
{
    const Riepilogo &log = lavoro.riepilogo;
    for (const Record &riga : lavoro.riferimento.tutte(
             u"SELECT name FROM sqlite_master WHERE type = 'table' AND upper(substr(name, 1, 4)) = ?"_s, prefisso)) {
        const QString fornita = riga.testo(0);
        const QString tabella = fornita.mid(prefisso.size());
        log.riga(u"- tabella %1  "_s.arg(tabella));
        // The setting bears the full shipped name, prefix included. Only one that exists and is
        // null or "0" holds the table back; without a setting the table is loaded.
        if (const auto scelta = LeggiVekGenerali(lavoro.db, fornita);
            scelta && (scelta->isNull() || *scelta == u"0"_s)) {
            log.segue(u"saltato (impostazione database)."_s);
            continue;
        }
        EliminaDefTabella(lavoro.db, tabella + u"link"_s); // left by an early update
        if (!lavoro.db.esisteTabella(tabella))
            log.segue(sostituisce ? u"non necessario."_s : u"non presente nel database."_s);
        else if (const auto errore = lavoro.tenta([&] { copiaRighe(lavoro, fornita, tabella, sostituisce); }))
            log.segue(u"Errore %1: %2"_s.arg(QString::number(errore->numero()), errore->descrizione()));
        else
            log.segue(u"fatto."_s);
    }
}

// The engine has no place for descriptions: they get a table, in which a table's own has no field.
void scriviDescrizioni(Database &db, Database &analisi, const QString &origine, const QString &colonnaCampo)
{
    if (!analisi.esisteTabella(origine))
        return;
    // colonnaCampo goes into the SQL as it stands: a column name, or the literal '' for
    // descriptions of whole tables. It must stay a constant of this code, since nothing quotes it.
    for (const Riga &riga :
         analisi.righe(u"SELECT trim(Tabella), %1, trim(Descrizione) FROM %2 "
                       "WHERE Descrizione IS NOT NULL AND %1 IS NOT NULL"_s.arg(colonnaCampo, origine))) {
        const QString campo = riga.testo(1);
        // An empty field name means the table itself. Descriptions of tables or columns that this
        // register lacks are dropped, and REPLACE lets a second run overwrite the first.
        if (campo.isEmpty() ? db.esisteTabella(riga.testo(0)) : db.esisteColonna(riga.testo(0), campo)) {
            db.esegui(u"REPLACE INTO ProprietaDescrizione VALUES (?, ?, ?)"_s, riga.testo(0), campo,
                      riga.testo(2).replace(u"\r\n"_s, u"  "_s));
        }
    }
}

} // namespace

void EliminaComuniDuplicati(const Lavoro &lavoro)
{
    // Ranks the rows of each group: those without an end date first, then the latest end, then the
    // lowest rowid; all but the first are superfluous. Of three rows ending in 1995, in 2001 and
    // not at all, the last gets place 1 and the other two go. The text starts at FROM so that the
    // test and the deletion choose the same rows.
    const QString superflui =
        u" FROM italia_comuni WHERE rowid IN (SELECT riga FROM (SELECT rowid AS riga, row_number() "
        "OVER (PARTITION BY ISTAT, Comune, Provincia ORDER BY COALESCE(DataFine, '') = '' DESC, "
        "DataFine DESC, rowid) AS posto FROM italia_comuni) WHERE posto > 1)"_s;
    const auto errore = lavoro.tenta([&] {
        if (!lavoro.db.esiste(u"SELECT 1"_s + superflui))
            return;
        lavoro.riepilogo.riga(u"Tabella italia_comuni: eliminazione comuni duplicati ...."_s);
        lavoro.db.esegui(u"DELETE"_s + superflui);
        lavoro.riepilogo.segue(u"fatto"_s);
    });
    if (errore)
        lavoro.riepilogo.riga(u"- errore %1-\n"_s.arg(errore->numero()) + errore->descrizione());
}

void AggiornaQuery(const Lavoro &lavoro)
{
    for (const Record &query :
         lavoro.riferimento.tutte(u"SELECT name, sql FROM sqlite_master WHERE type = 'view' ORDER BY rowid"_s)) {
        const auto errore = lavoro.tenta([&] {
            // If the shipped view can't be created, the drop is undone too and the register keeps
            // its old one.
            Transazione transazione(lavoro.db);
            lavoro.db.esegui(u"DROP VIEW IF EXISTS main."_s + identificatore(query.testo(0)));
            lavoro.db.esegui(query.testo(1));
            transazione.conferma();
        });
        if (errore) {
            lavoro.riepilogo.riga(u"- errore %1 durante la creazione query "_s.arg(errore->numero()) + query.testo(0));
            lavoro.riepilogo.riga(errore->descrizione());
        }
    }
}

void CaricaTabelleADD(const Lavoro &lavoro)
{
    caricaTabelle(lavoro, u"ADD_"_s, true);
}

void CaricaTabelleINS(const Lavoro &lavoro)
{
    caricaTabelle(lavoro, u"INS_"_s, false);
}

void EliminaDefTabella(Database &db, const QString &tabella)
{
    try {
        db.esegui(u"DROP TABLE IF EXISTS main."_s + identificatore(tabella));
    } catch (const ErroreDatabase &errore) {
        qWarning("La tabella %s resta: %s", qPrintable(tabella), errore.what());
    }
}

void Imposta(const QString &percorso, const QString &analisi, const Riepilogo &riepilogo)
{
    QString esito = u"...fatto!"_s;
    try {
        Database fonte(analisi, Database::SolaLettura);
        // Without either source table it leaves before the register is opened, and nothing is
        // logged.
        if (!fonte.esisteTabella(u"DescrizioniTabella"_s) && !fonte.esisteTabella(u"Descrizioni"_s))
            return;
        Database db(percorso);
        Transazione transazione(db);
        db.esegui(u"CREATE TABLE IF NOT EXISTS ProprietaDescrizione (Tabella TEXT COLLATE NOCASE, "
                  "Campo TEXT COLLATE NOCASE, Description TEXT, PRIMARY KEY (Tabella, Campo))"_s);
        scriviDescrizioni(db, fonte, u"DescrizioniTabella"_s, u"''"_s);
        scriviDescrizioni(db, fonte, u"Descrizioni"_s, u"Campo"_s);
        transazione.conferma();
    } catch (const ErroreDatabase &) {
        esito = u"...Non Eseguita!"_s;
    }
    riepilogo.riga(u"Impostazione della proprieta' Descrizione per le Tabelle del database: "_s + percorso + esito);
    riepilogo.riga(u"Impostazione della proprieta' Descrizione dei Campi delle Tabelle del database: "_s + percorso
                   + esito);
}

} // namespace Aggiornamento
