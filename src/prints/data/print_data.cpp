/*
 * Makes and replaces the tables and views that prints work on, in the database locale unless
 * another is given. What holds a name is dropped first, so the same print can be made again and
 * again.
 */
#include "prints/data/print_data.h"

namespace {

QString qualificato(const QString &tabella, const QString &database = u"locale"_s)
{
    return database + u'.' + identificatore(tabella);
}

void elimina(Database &db, const QString &nome, const QString &database = u"locale"_s)
{
    // The view goes first: SQLite refuses DROP TABLE on a view, even with IF EXISTS.
    db.eliminaVista(nome);
    db.esegui(u"DROP TABLE IF EXISTS "_s + qualificato(nome, database));
}

} // namespace

void Stampe::creaTabella(const Sessione &sessione, const QString &nome, const QString &database)
{
    static const Schema schema = Schema::leggi(sessione.cartelle.dati + u"schema/local.schema"_s);
    // A table that is named after the moment of its making stands in the schema with a star for those digits.
    static const QRegularExpression momento(uR"(\d{12}$)"_s);
    // A name that ends in 202403091530 is looked up with * for those twelve digits. The schema
    // must know it, as the result is dereferenced at once.
    TabellaSchema tabella = *schema.tabella(QString(nome).replace(momento, u"*"_s));
    tabella.nome = nome;
    elimina(sessione.db, nome, database);
    for (const QString &istruzione : tabella.sql(database))
        sessione.db.esegui(istruzione);
}

void Stampe::CreaLocalQueryDef(Database &db, const QString &sql, const QString &nome)
{
    elimina(db, nome);
    db.creaVista(nome, sql);
}

void Stampe::CreaLocalTabella(Database &db, const Condizione &sql, const QString &nome)
{
    elimina(db, nome);
    db.esegui(u"CREATE TABLE "_s + qualificato(nome) + u" AS "_s + sql.testo, sql.valori);
}

void Stampe::rinumera(Database &db, const QString &tabella)
{
    // CREATE TABLE AS gives rowids from 1 in the order of its query, so that query's ORDER BY
    // becomes the print number.
    db.esegui(u"UPDATE "_s + qualificato(tabella) + u" SET ProgressivoStampa = rowid"_s);
}
