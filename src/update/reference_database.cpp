/*
 * Builds the reference database in a file beside the final one and moves it into place when
 * complete. The schema of a register is read from the installed data and written as rows, which
 * the schema synchronisation later reads back. The rows to supply come from three new registers,
 * made in a temporary folder and attached. The structure rows are marked 'Tutti', so they hold for
 * whichever application is updated.
 */
#include "update/reference_database.h"

#include "core/new_register.h"
#include "platform/database/database.h"
#include "platform/values/file_copy.h"
#include "update/schema/description.h"

namespace Aggiornamento {

namespace {

void descriviIndice(Database &db, const QString &tabella, const IndiceSchema &indice, bool primario)
{
    db.esegui(u"INSERT INTO Indici VALUES ('Tutti', ?, ?, ?, ?, 0)"_s, tabella, indice.nome, primario, indice.unico);
    for (const QString &colonna : indice.colonne)
        db.esegui(u"INSERT INTO CampiIndice VALUES ('Tutti', ?, ?, ?, 0)"_s, tabella, indice.nome, colonna);
}

void descriviRelazione(Database &db, const QString &tabella, const RiferimentoSchema &riferimento)
{
    const QStringList colonne = riferimento.colonne.split(u',');
    const QStringList riferite = riferimento.colonneRiferite.split(u',');
    // Table T with fields a and b gives T_a_b. The synchronisation finds the pairs of a relation
    // by this name alone, so both inserts must use the same one.
    const QString nome = tabella + u'_' + colonne.join(u'_');
    // Updates cascade in every relation: the attributes are 256, or 256 + 4096 = 4352 when
    // deletions cascade too.
    db.esegui(u"INSERT INTO Relazioni VALUES ('Tutti', ?, ?, ?, ?)"_s, nome, riferimento.tabella, tabella,
              AggiornaACascata | (riferimento.aCascata ? EliminaACascata : 0));
    for (qsizetype i = 0; i < colonne.size(); ++i)
        db.esegui(u"INSERT INTO CampiRelazione VALUES ('Tutti', ?, ?, ?)"_s, nome, riferite.value(i), colonne[i]);
}

void descrivi(Database &db, const TabellaSchema &tabella)
{
    IndiceSchema chiave{u"PrimaryKey"_s, true};
    int posto = 0;
    for (const ColonnaSchema &colonna : tabella.colonne) {
        const bool contatore = colonna.tipo == TipoColonna::Contatore;
        db.esegui(u"INSERT INTO CampiTabella VALUES ('Tutti', ?, ?, ?, ?, ?, ?, 1, ?, ?, ?)"_s, tabella.nome,
                  colonna.nome, codiceDelTipo(colonna.tipo), colonna.dimensione, contatore ? int(Contatore) : 0,
                  colonna.obbligatoria, testoONull(colonna.predefinito), posto++, !colonna.predefinito.isEmpty());
        // A counter belongs to the key even when the schema doesn't mark it, because its SQL makes
        // it the PRIMARY KEY.
        if (colonna.chiave || contatore)
            chiave.colonne << colonna.nome;
    }
    if (!chiave.colonne.isEmpty())
        descriviIndice(db, tabella.nome, chiave, true);
    for (const IndiceSchema &indice : tabella.indici)
        descriviIndice(db, tabella.nome, indice, false);
    for (const RiferimentoSchema &riferimento : tabella.riferimenti)
        descriviRelazione(db, tabella.nome, riferimento);
}

// Taken from new registers, so that an old one ends with the very same rows.
void fornisciRighe(Database &db, const QString &cartellaDati)
{
    const QTemporaryDir cartella;
    for (const QString &edizione : {u"COLLEGIO"_s, u"DORVALIS"_s, u"NEBROVA"_s}) {
        creaRegistro(cartella.filePath(edizione), cartellaDati, {Edizione::trova(edizione)});
        db.allega(edizione, cartella.filePath(edizione));
    }
    // A town has an end only when all its rows have one: with one end in two rows, 1 = 2 fails and
    // fine is NULL, and the group then stays only if none of its rows has a Cap. Notices that
    // COLLEGIO has too go to 'Tutti', the others to dorvalis.
    db.eseguiTutti(
        u"CREATE TABLE INS_tb_cittadinanze AS SELECT * FROM COLLEGIO.tb_cittadinanze;"
        "CREATE TABLE INS_tb_nazioni AS SELECT * FROM COLLEGIO.tb_nazioni;"
        "CREATE TABLE INS_tb_pagamento AS SELECT * FROM COLLEGIO.tb_pagamento WHERE cd_tip = 0;"
        "INSERT INTO ComuniVariati SELECT ISTAT, Comune, Comune2, Provincia, "
        " iif(COUNT(DataFine) = COUNT(*), MAX(DataFine), NULL) AS fine FROM COLLEGIO.italia_comuni "
        " GROUP BY ISTAT, Comune, Provincia HAVING fine IS NOT NULL OR COUNT(Cap) = 0;"
        "INSERT INTO NotificheFornite SELECT iif(Progressivo IN (SELECT Progressivo FROM COLLEGIO.tb_notifiche), "
        " 'Tutti', 'dorvalis'), Progressivo, ds_notifica, cd_rep_nome, cd_tipo, cd_stato, cd_statomot "
        " FROM DORVALIS.tb_notifiche;"
        "INSERT INTO SezioniFornite SELECT AppName, Sezione, Settore, Titolo, Descrizione, NomeSezione, NomeSettore "
        " FROM NEBROVA.tb_settori"_s);
}

void riempi(const QString &percorso, const QString &cartellaDati)
{
    Database db(percorso, Database::CreaSeManca);
    Transazione transazione(db);
    Schema::leggi(cartellaDati + u"schema/reference.schema"_s).crea(db);
    for (const Edizione &edizione : Edizione::tutte())
        db.esegui(u"INSERT INTO Albi VALUES (?)"_s, edizione.codice.toLower());
    // OR IGNORE, because an edition may already have put the same code there.
    db.esegui(u"INSERT OR IGNORE INTO Albi VALUES ('protocollo'), ('vekmailpec')"_s);
    const Schema registro = Schema::leggi(cartellaDati + u"schema/register.schema"_s);
    for (const TabellaSchema &tabella : registro.tabelle())
        descrivi(db, tabella);
    // Committed before the rows are supplied: a failure in fornisciRighe leaves a half-filled
    // file, which creaRiferimento throws away.
    transazione.conferma();
    fornisciRighe(db, cartellaDati);
}

} // namespace

void creaRiferimento(const QString &percorso, const QString &cartellaDati)
{
    const QString inCorso = percorso + u".nuovo"_s;
    QFile::remove(inCorso);
    const auto pulisci = qScopeGuard([&inCorso] { QFile::remove(inCorso); });
    // The database is closed when this returns, before the file is moved. If it throws, the guard
    // removes the unfinished file and the one at percorso stays as it was.
    riempi(inCorso, cartellaDati);
    mettiAlPosto(inCorso, percorso);
}

QString dataDelRiferimento(const QString &percorso)
{
    // Local time to the minute, as twelve digits; empty for a file that doesn't exist.
    return QFileInfo(percorso).lastModified().toString(u"yyyyMMddHHmm"_s);
}

} // namespace Aggiornamento
