/*
 * Gives each PostgresProva an empty database of its own, built from a schema file. One server
 * serves the whole test program: condiviso starts it at the first request and later ones just add
 * a database. The tables are made first and linked afterwards.
 */
#include "support/test_postgres.h"

#include "core/session.h"
#include "platform/process/program.h"
#include "support/shared.h"
#include "support/test_server.h"

#include <QThread>
#include <QUuid>

namespace {

// They lie in a folder of their version, outside everybody's path.
QString programma(const QString &nome)
{
    const QDir versioni(u"/usr/lib/postgresql"_s);
    const QStringList installate = versioni.entryList(QDir::Dirs | QDir::NoDotAndDotDot, QDir::Name);
    // The last folder by name wins: with 15 and 16 installed, initdb comes from 16/bin. Without
    // any, the bare name is left to the search path.
    return installate.isEmpty() ? nome : versioni.filePath(installate.last() + u"/bin/"_s + nome);
}

class Postgres
{
public:
    Postgres()
    {
        const QString dati = m_server.percorso(u"dati"_s);
        const QString porta = QString::number(m_server.porta());
        // The password travels in a file, as initdb takes none on its command line. --no-sync,
        // like -F below, gives up safety after a crash for speed, since the data are thrown away.
        m_server.prepara(programma(u"initdb"_s),
                         {u"--username=prova"_s, u"--pwfile="_s + m_server.scrivi(u"password"_s, m_password),
                          u"--auth=scram-sha-256"_s, u"--encoding=UTF8"_s, u"--locale=C.UTF-8"_s, u"--no-sync"_s,
                          dati});
        m_server.avvia(programma(u"postgres"_s), {u"-D"_s, dati, u"-h"_s, u"127.0.0.1"_s, u"-p"_s, porta, u"-F"_s,
                                                  u"--unix_socket_directories="_s});
        // Its port answers a moment before it takes anybody.
        const Programma pronto{programma(u"pg_isready"_s), {u"-h"_s, u"127.0.0.1"_s, u"-p"_s, porta}};
        // Up to 200 tries with 50 ms between them, so at least ten seconds before it stops
        // waiting.
        for (int volte = 0; volte < 200 && pronto.esegui().codice != 0; ++volte)
            QThread::msleep(50);
    }

    QString nuovoDatabase()
    {
        const QString nome = u"prova%1"_s.arg(++m_creati);
        // A new database has to be created from an existing one; initdb always makes "postgres".
        // The counter gives prova1, prova2 and so on.
        Database::odbc(connessione(u"postgres"_s))->esegui(u"CREATE DATABASE "_s + nome);
        return connessione(nome);
    }

private:
    QString connessione(const QString &database) const
    {
        return u"DRIVER={PostgreSQL Unicode};Server=127.0.0.1;Port=%1;Database=%2;Uid=prova;Pwd=%3;CommLog=0"_s
            .arg(m_server.porta())
            .arg(database, m_password);
    }

    ServerProva m_server{ServerProva::SenzaPrivilegi};
    const QString m_password = QUuid::createUuid().toString(QUuid::Id128);
    int m_creati = 0;
};

QString nuovoDatabase()
{
    return condiviso<Postgres>().nuovoDatabase();
}

// The server reads a name without quotes as small letters.
QString nomi(const QStringList &elenco)
{
    // Quotes allow reserved words as names, small letters let unquoted queries find them: Anno and
    // IDCliente become "anno", "idcliente".
    return u'"' + elenco.join(u"\", \""_s).toLower() + u'"';
}

QString definizione(const ColonnaSchema &colonna)
{
    using enum TipoColonna;
    // citext compares without regard to case. Logico is a number here, so queries compare it with
    // 0 or 1. A type that the map lacks makes at() throw.
    static const std::map<TipoColonna, QString> tipi{
        {Testo, u"citext"_s},        {Memo, u"citext"_s},     {Intero, u"integer"_s}, {Reale, u"double precision"_s},
        {Euro, u"numeric(19, 4)"_s}, {Logico, u"smallint"_s}, {Data, u"date"_s},      {DataOra, u"timestamp"_s},
        {Contatore, u"serial"_s},    {Binario, u"bytea"_s}};
    const QString nome = nomi({colonna.nome});
    QString testo = nome + u' ' + tipi.at(colonna.tipo);
    // citext takes no length, so a check stands in for it: a size of 50 gives CHECK
    // (length("nome") <= 50).
    if (colonna.tipo == Testo && colonna.dimensione > 0)
        testo += u" CHECK (length(%1) <= %2)"_s.arg(nome).arg(colonna.dimensione);
    if (colonna.obbligatoria)
        testo += u" NOT NULL"_s;
    // Quoted for every type, as PostgreSQL converts the literal to that of the column.
    if (!colonna.predefinito.isEmpty())
        testo += u" DEFAULT '%1'"_s.arg(colonna.predefinito);
    return testo;
}

void crea(Database &db, const TabellaSchema &tabella)
{
    QStringList definizioni;
    QStringList chiave;
    for (const ColonnaSchema &colonna : tabella.colonne) {
        definizioni << definizione(colonna);
        // Collected for one clause at the end, because a key may span several columns.
        if (colonna.chiave)
            chiave << colonna.nome;
    }
    if (!chiave.isEmpty())
        definizioni << u"PRIMARY KEY (%1)"_s.arg(nomi(chiave));
    db.esegui(u"CREATE TABLE %1 (%2)"_s.arg(nomi({tabella.nome}), definizioni.join(u", "_s)));
    for (const IndiceSchema &indice : tabella.indici) {
        // The index gets no name, so PostgreSQL picks one that is free.
        db.esegui(u"CREATE %1 INDEX ON %2 (%3)"_s.arg(indice.unico ? u"UNIQUE"_s : QString(), nomi({tabella.nome}),
                                                      nomi(indice.colonne)));
    }
}

void collega(Database &db, const TabellaSchema &tabella)
{
    for (const RiferimentoSchema &riferimento : tabella.riferimenti) {
        // Column lists are split at the comma without trimming: "Anno,Numero" works, while a space
        // after the comma would end up inside the quoted name.
        db.esegui(u"ALTER TABLE %1 ADD FOREIGN KEY (%2) REFERENCES %3 (%4) %5"_s.arg(
            nomi({tabella.nome}), nomi(riferimento.colonne.split(u',')), nomi({riferimento.tabella}),
            nomi(riferimento.colonneRiferite.split(u',')), riferimento.aCascata ? u"ON DELETE CASCADE"_s : QString()));
    }
}

} // namespace

PostgresProva::PostgresProva(const QString &schema) : connessione(nuovoDatabase()), db(Database::odbc(connessione))
{
    const Schema letto = Schema::leggi(Cartelle::di({}).dati + u"schema/%1.schema"_s.arg(schema));
    // Needed in each new database before the first table, whose text columns use the type.
    db->esegui(u"CREATE EXTENSION citext"_s);
    for (const TabellaSchema &tabella : letto.tabelle())
        crea(*db, tabella);
    // A second pass, because a table may refer to one that comes later in the schema.
    for (const TabellaSchema &tabella : letto.tabelle())
        collega(*db, tabella);
}
