/*
 * Update steps that complete or correct the code tables of a register, such as event reasons,
 * notifications and municipalities. Each takes the shared Dati, writes to dati.db and returns the
 * outcome as text; longer sets of rows come from dati.riferimento, short ones stand in the SQL.
 * Additions check first what is there, so rows already present are mostly left alone. The
 * exceptions are the descriptions, which are overwritten, and InserisciNotifiche, which may empty
 * its table first.
 */
#include "core/new_register.h"
#include "update/steps/steps.h"

namespace Aggiornamento {

namespace {

// registri holds several codes in one string, searched with instr: AL EL takes in the events of
// both AL and EL. Rows that already have the text count as changed too.
int descrivi(Database &db, const QString &registri, const QString &tipo, const QString &motivo, const QString &testo)
{
    return db.esegui(u"UPDATE motivo_evento SET ds_mot_evento = ? "
                     "WHERE instr(?, cd_evento) AND cd_tip_evento = ? AND cd_mot_evento = ?"_s,
                     testo, registri, tipo, motivo);
}

// The negative answer means that no row has the code, not that the text was already right.
QString descritti(int quanti)
{
    return quanti > 0 ? u"fatto"_s : u"non fatto"_s;
}

// Those for whose case the register has none, each under its own number unless another row has that.
int aggiungiNotifiche(Dati &dati, const QString &ravi)
{
    // Missing rows are gathered before any is inserted; otherwise the first of two supplied rows
    // for the same case would make the second look present.
    QList<Record> mancanti;
    for (const Record &riga :
         dati.riferimento.tutte(u"SELECT Progressivo, ds_notifica, cd_rep_nome, cd_tipo, cd_stato, cd_statomot "
                                "FROM NotificheFornite WHERE instr(?, Ravi)"_s,
                                ravi)) {
        // All six values are bound, but only ?4 to ?6 are compared. Of the type it matters only
        // whether it is PR, and a null reason equals an empty one.
        if (!dati.db.esiste(u"SELECT 1 FROM tb_notifiche WHERE (cd_tipo IS 'PR') = (?4 = 'PR') AND cd_stato = ?5 "
                            "AND COALESCE(cd_statomot, '') = COALESCE(?6, '')"_s,
                            riga.valori()))
            mancanti.append(riga);
    }
    // A supplied number 7 is kept while it is free; if it is taken and the highest is 40, the row
    // gets 41, and the next such row 42.
    for (const Record &riga : mancanti)
        dati.db.esegui(
            u"INSERT INTO tb_notifiche (Progressivo, ds_notifica, cd_rep_nome, cd_tipo, cd_stato, cd_statomot) "
            "SELECT iif(?1 IN (SELECT Progressivo FROM tb_notifiche), (SELECT MAX(Progressivo) + 1 FROM tb_notifiche), "
            "?1), ?2, ?3, ?4, ?5, ?6"_s,
            riga.valori());
    return int(mancanti.size());
}

} // namespace

QString InserisciMotiviMancanti(Dati &dati)
{
    dati.db.esegui(u"INSERT OR IGNORE INTO motivo_evento (cd_evento, cd_tip_evento, cd_mot_evento) "
                   "VALUES ('AL', 'CA', 'AL'), ('EL', 'CA', 'AL')"_s);
    return u" fatto."_s;
}

QString DescriviEventoTrasferimento(Dati &dati)
{
    return descritti(descrivi(dati.db, u"AL EL"_s, u"IS"_s, u"TR"_s, u"Iscrizione per trasf. da altro Ordine"_s)
                     + descrivi(dati.db, u"AL EL"_s, u"CA"_s, u"TR"_s, u"Cancellazione per trasf. altro Ordine"_s));
}

QString DescriviEventoReiscrizione(Dati &dati)
{
    return descritti(descrivi(dati.db, u"AL EL"_s, u"IS"_s, u"RE"_s, u"Reiscrizione"_s));
}

QString DescriviEventoServizioCivile(Dati &dati)
{
    return descritti(descrivi(dati.db, u"PR"_s, u"IN"_s, u"01"_s, u"Servizio civile/militare"_s));
}

QString InserisciMotivoLaureaFuoriCorso(Dati &dati)
{
    // A row ignored because its key exists isn't counted, so the outcome tells whether it was
    // really added.
    return fattoSe(dati.db.esegui(u"INSERT OR IGNORE INTO motivo_evento (cd_evento, cd_tip_evento, cd_mot_evento, "
                                  "ds_mot_evento) VALUES ('PR', 'IN', '04', 'Laurea Specialistica fuori corso')"_s)
                   > 0);
}

QString InserisciCertificato(Dati &dati, const QString &descrizione, const QString &modello, const QString &stato)
{
    // The model name alone decides: an existing certificate keeps its description and state.
    if (dati.db.esiste(u"SELECT 1 FROM tb_certificati WHERE cd_rep_nome = ?"_s, modello))
        return u"non necessario"_s;
    // MAX without grouping yields one row even from an empty table, so the first certificate gets
    // 1 and one after 12 gets 13.
    dati.db.esegui(u"INSERT INTO tb_certificati (ds_certificato, cd_rep_nome, cd_rep_nome2, cd_tipo, cd_stato, "
                   "progressivo) SELECT ?, ?, '', 'PR', ?, COALESCE(MAX(progressivo), 0) + 1 FROM tb_certificati"_s,
                   descrizione, modello, stato);
    return u"fatto"_s;
}

QString InserisciNotifiche(Dati &dati)
{
    // Each underscore stands for exactly one character: mod01.doc matches, mod1.doc doesn't. A
    // single match leaves the whole table as it is.
    if (dati.db.esiste(u"SELECT 1 FROM tb_notifiche WHERE cd_rep_nome LIKE 'mod__.doc'"_s))
        return u"non necessario"_s;
    // Emptying and refilling belong together, so that an error between them doesn't leave the
    // register without notifications.
    Transazione transazione(dati.db);
    dati.db.esegui(u"DELETE FROM tb_notifiche"_s);
    aggiungiNotifiche(dati, u"dorvalis"_s);
    transazione.conferma();
    return u"fatto"_s;
}

QString CompletaNotifiche(Dati &dati)
{
    // For an application Abc the text is "Tutti abc", which contains the Ravi values Tutti and
    // abc. instr heeds case, hence toLower.
    return fattoSe(aggiungiNotifiche(dati, u"Tutti "_s + dati.applicazione.toLower()) > 0);
}

// The tax codes of those born in a municipality that is no more still name it.
QString CompletaComuni(Dati &dati)
{
    int cambiati = 0;
    for (const Riga &riga :
         dati.riferimento.righe(u"SELECT ISTAT, Comune, Provincia, DataFine, Comune2 FROM ComuniVariati"_s)) {
        const QVariantList comune = Record(riga).valori();
        // Only a missing end date is filled in; one already there stays. IS lets a null province
        // match a null one, which = would not. This statement has four parameters, so the fifth
        // value is held back for the INSERT.
        cambiati += dati.db.esegui(u"UPDATE italia_comuni SET DataFine = ?4 WHERE ISTAT = ?1 AND Comune = ?2 "
                                   "AND Provincia IS ?3 AND DataFine IS NULL AND ?4 IS NOT NULL"_s,
                                   comune.first(4));
        cambiati += dati.db.esegui(
            u"INSERT INTO italia_comuni (ISTAT, Comune, Provincia, DataFine, Comune2) SELECT ?1, ?2, ?3, ?4, ?5 "
            "WHERE NOT EXISTS (SELECT 1 FROM italia_comuni WHERE ISTAT = ?1 AND Comune = ?2 AND Provincia IS ?3)"_s,
            comune);
    }
    return fattoSe(cambiati > 0);
}

// Before version 0022 some editions began without any: no company could be transferred.
QString CompletaOrdini(Dati &dati)
{
    // A single row is enough for the list to count as present; it isn't compared with the supplied
    // one.
    const bool mancano = !dati.db.esiste(u"SELECT 1 FROM ElencoOrdini"_s);
    if (mancano)
        caricaOrdini(dati.db, dati.sessione.edizione);
    return fattoSe(mancano);
}

// Before version 0028 the Elenco Speciale and the foreign journalists had none.
QString CompletaSezioni(Dati &dati)
{
    int nuove = 0;
    // The values are bound by position, so the columns of SezioniFornite must stand in the order
    // of the INSERT list.
    for (const Riga &riga : dati.riferimento.righe(u"SELECT * FROM SezioniFornite"_s))
        nuove += dati.db.esegui(
            u"INSERT INTO tb_settori (AppName, Sezione, Settore, Titolo, Descrizione, NomeSezione, NomeSettore) "
            "SELECT ?1, ?2, ?3, ?4, ?5, ?6, ?7 "
            "WHERE NOT EXISTS (SELECT 1 FROM tb_settori WHERE AppName = ?1 AND Sezione = ?2)"_s,
            Record(riga).valori());
    return fattoSe(nuove > 0);
}

} // namespace Aggiornamento
