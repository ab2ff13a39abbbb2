/*
 * Gives each test a register of its own by copying a model database instead of creating one every
 * time. The constructor opens the copy in the object's temporary folder and ties connection,
 * settings, dialogue and an administrator together in the session that tests work through. People
 * are then added one at a time with iscritto, or in bulk with popola, which merges the sample into
 * what the register already holds. popola also reads the model again, to tell the sample's own
 * rows from those that a new register has anyway.
 */
#include "support/test_register.h"

#include "core/new_register.h"
#include "platform/values/texts.h"
#include "support/sample_file.h"
#include "support/shared.h"

namespace {

// Creating a register takes a while; each edition is made once and copied.
QString modello(const QString &edizione, const QString &cliente)
{
    // The file name is the key of the cache: edition TESSAVORNE without a client gives
    // "TESSAVORNE-.mdb".
    const QString percorso = condiviso<QTemporaryDir>().filePath(edizione + u'-' + cliente + u".mdb"_s);
    if (!QFileInfo::exists(percorso)) {
        creaRegistro(percorso, Cartelle::di(percorso).dati,
                     {Edizione::trova(edizione), cliente, u"COLLEGIO DI PROVA"_s, u"Bologna"_s, u"BO"_s});
    }
    return percorso;
}

QString copia(const QTemporaryDir &cartella, const QString &originale)
{
    // QFile::copy creates no folders, so Db has to be there first.
    QDir(cartella.path()).mkpath(u"Db"_s);
    const QString percorso = cartella.filePath(u"Db/Kestrova.mdb"_s);
    QFile::copy(originale, percorso);
    // The mail database lies beside the register under a fixed name, so it is looked for in the
    // original's folder.
    QFile::copy(QFileInfo(originale).dir().filePath(nomeDatabasePosta),
                cartella.filePath(u"Db/"_s + nomeDatabasePosta));
    return percorso;
}

Utente amministratore()
{
    Utente utente{.codice = u"PROVA"_s, .livello = u"1"_s};
    for (int area = 0; area < int(Area::Libera); ++area)
        utente.diritti[Area(area)] = 15;
    return utente;
}

} // namespace

// Members are built in the order of the header, not of this list: the folder before db, which is
// copied into it, and db before those that refer to it. Destruction runs the other way, so the
// connection closes before the folder goes.
RegistroProva::RegistroProva(const QString &edizione, const QString &cliente, const QString &daCopiare, Dialogo *altro)
    : m_edizione(Edizione::perRegistro(edizione, {})),
      db(copia(m_cartella, daCopiare.isEmpty() ? modello(edizione, cliente) : daCopiare)),
      locale(db, schema(), {m_cartella.path(), m_cartella.path()}),
      impostazioni(db, altro ? altro : &dialogo),
      sessione{.db = db,
               .schema = schema(),
               .edizione = m_edizione,
               .collegio = Collegio::leggi(db),
               .cartelle = Cartelle::di(db.percorso()),
               .impostazioni = impostazioni,
               .dialogo = altro ? *altro : dialogo,
               .utente = amministratore(),
               .postazione = u"BANCO"_s}
{
    db.impostaPostazione({sessione.utente.codice, sessione.postazione});
    // The function holds its own copy of the folders, because a dialogue passed in as altro may
    // outlive this object.
    sessione.dialogo.affida([cartelle = sessione.cartelle](const QString &file) { return cartelle.custodisce(file); });
}

const Schema &RegistroProva::schema()
{
    // Read on the first call and then shared by every register of the test program.
    static const Schema schema = Schema::leggi(Cartelle::di({}).dati + u"schema/register.schema"_s);
    return schema;
}

int RegistroProva::iscritto(const QString &cognome, const QString &nome, const QVariantMap &altro)
{
    // MAX over an empty table is null, so the first person gets key 1 and, unless altro says
    // otherwise, number 101.
    const int chiave = db.valore(u"SELECT COALESCE(MAX(cd_matr), 0) + 1 FROM ragioniere"_s).toInt();
    const QDate iscrizione(2010, 5, 12);
    QVariantMap valori{{u"cd_matr"_s, chiave},
                       {u"nr_albo"_s, 1},
                       {u"nr_collegio"_s, chiave + 100},
                       {u"cd_classe"_s, u"C"_s},
                       {u"ds_cognome"_s, cognome},
                       {u"ds_nome"_s, nome},
                       {u"ds_cognome_ric"_s, Testi::normalizzaLettere(cognome)},
                       {u"cd_sesso"_s, u"M"_s},
                       {u"cd_stato_attuale"_s, u"IS"_s},
                       {u"dt_iscrizione"_s, iscrizione}};
    // Inserting a map overwrites equal keys, so the caller's values win over the defaults above.
    valori.insert(altro);
    db.inserisci(u"ragioniere"_s, valori);
    // Read back after the merge, so that event and current state carry the number the caller may
    // have chosen. A dt_iscrizione in altro changes ragioniere alone: the other two tables keep 12
    // May 2010.
    const int numero = valori[u"nr_collegio"_s].toInt();
    db.inserisci(u"status_ragioniere"_s, {{u"cd_matr"_s, chiave},
                                          {u"cd_evento"_s, u"AL"_s},
                                          {u"cd_tip_evento"_s, u"IS"_s},
                                          {u"cd_mot_evento"_s, u"IS"_s},
                                          {u"dt_evento"_s, iscrizione},
                                          {u"nr_albo"_s, 1},
                                          {u"nr_collegio"_s, numero}});
    db.inserisci(u"stato_attuale"_s, {{u"cd_matr"_s, chiave},
                                      {u"nr_albo"_s, 1},
                                      {u"nr_collegio"_s, numero},
                                      {u"cd_tip_evento_al"_s, u"IS"_s},
                                      {u"cd_mot_evento_al"_s, u"IS"_s},
                                      {u"dt_evento_al"_s, iscrizione}});
    return chiave;
}

// What the sample has and a new register hasn't; the rest stays as the test has made it.
void RegistroProva::popola()
{
    const QString registro = campione(m_edizione.codice);
    db.esegui(u"PRAGMA foreign_keys = OFF"_s);
    db.esegui(u"ATTACH ? AS campione"_s, registro);
    db.esegui(u"ATTACH ? AS nuovo"_s, modello(m_edizione.codice, {}));
    db.esegui(u"BEGIN"_s); // a Transazione would take the write lock of the sample, which other tests read too
    for (const TabellaSchema &tabella : schema().tabelle()) {
        QStringList colonne;
        // Without a key column, only the rowid lets REPLACE recognise a row, and it keeps EXCEPT
        // from merging rows with equal contents.
        if (std::ranges::none_of(tabella.colonne, &ColonnaSchema::chiave))
            colonne << u"rowid"_s;
        for (const ColonnaSchema &colonna : tabella.colonne)
            colonne << identificatore(colonna.nome);
        // EXCEPT compares whole rows. A code that is the same in sample and model is left out, so
        // a test's change to it survives; a row that differs in any column replaces the one with
        // its key here.
        db.esegui(
            u"INSERT OR REPLACE INTO main.%1 (%2) SELECT %2 FROM campione.%1 EXCEPT SELECT %2 FROM nuovo.%1"_s.arg(
                identificatore(tabella.nome), colonne.join(u", "_s)));
    }
    // SQLite refuses to detach a database that an open transaction has read, so COMMIT comes
    // first.
    db.eseguiTutti(u"COMMIT; DETACH campione; DETACH nuovo; PRAGMA foreign_keys = ON"_s);
}
