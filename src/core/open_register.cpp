/*
 * Opens a register database, or refuses it with a text that tells the user what to do. The path is
 * checked on disk first; then the constructor opens the database, and each member builds on those
 * before it: settings, schema, edition, local database, session. The edition is settled only after
 * the register's tables, columns and data version have passed.
 */
#include "core/open_register.h"

#include "core/setting_names.h"
#include "core/users.h"
#include "data_version.h"
#include "platform/database/long_wait.h"
#include "platform/database/sqlite_statement.h"

namespace {

QString nativo(const QString &percorso)
{
    return QDir::toNativeSeparators(percorso);
}

// Goes from the folder to the file to the right to write, so that the message names the first
// obstacle and not one that follows from it.
void controllaFile(const QString &percorso)
{
    const QFileInfo file(percorso);
    if (percorso.isEmpty())
        throw Errore(u"Indicare il file del database."_s);
    if (!file.dir().exists()) {
        throw Errore(u"La cartella %1 non è raggiungibile.\n"
                     "Controllare il collegamento di rete e i permessi sulla cartella, oppure indicare dove si trova "
                     "il database."_s.arg(nativo(file.path())));
    }
    if (!file.isFile())
        throw Errore(u"Il database %1 non è stato trovato.\nIndicare dove si trova."_s.arg(nativo(percorso)));
    // The engine writes its journal beside the database.
    QTemporaryFile prova(file.path() + u"/prova"_s);
    // isWritable looks at the database file alone; only creating a file shows that the folder
    // takes new ones. QTemporaryFile deletes its file when prova goes out of scope.
    if (!file.isWritable() || !prova.open()) {
        throw Errore(u"La cartella %1 è in sola lettura.\n"
                     "Chiedere all'amministratore di rete il permesso di scrivere nella cartella del database."_s.arg(
                         nativo(file.path())));
    }
}

// Reached from registroDi when a table is missing, and from apri when the engine itself gives up,
// hence a text that covers both a foreign and a damaged file.
[[noreturn]] void rifiuta(const QString &percorso)
{
    throw RegistroRifiutato(RegistroRifiutato::Danneggiato,
                            u"Il file %1 non è un database del programma, oppure è danneggiato.\n"
                            "Riprovare tra un minuto. Se il messaggio ritorna, indicare un altro file o ripristinare "
                            "una copia di sicurezza."_s.arg(nativo(percorso)));
}

[[noreturn]] void rifiutaPrecedente(const QString &percorso)
{
    throw RegistroRifiutato(
        RegistroRifiutato::Precedente,
        u"Il database %1 è di una versione precedente.\nAggiornarlo con il programma Brunnak."_s.arg(nativo(percorso)));
}

// The edition that the register was made for; refuses files of other programs, and of other versions of this one: they
// would open, and end in "no such table" or worse.
QString registroDi(Database &db, const Schema &schema)
{
    // No columns means no such table, so the file is taken for a foreign or damaged one. A table
    // that is there but lacks a column of the schema is taken for an older version. Columns beyond
    // the schema do no harm here.
    for (const QString &nome : {u"VekGenerali"_s, u"collegio_provinciale"_s, u"codice"_s, u"sicurezza"_s}) {
        const QStringList presenti = db.colonne(nome);
        if (presenti.isEmpty())
            rifiuta(db.percorso());
        for (const ColonnaSchema &colonna : schema.tabella(nome)->colonne) {
            if (!presenti.contains(colonna.nome, Qt::CaseInsensitive))
                rifiutaPrecedente(db.percorso());
        }
    }
    const clsVekGenerali impostazioni(db);
    const QString sua = impostazioni(Impostazioni::DBVersione);
    // This compares text, character by character, so versions must be written in the same width:
    // "10" would sort before "9". A register with an empty version counts as a previous one.
    if (sua < versioneDati())
        rifiutaPrecedente(db.percorso());
    if (sua > versioneDati()) {
        throw RegistroRifiutato(
            RegistroRifiutato::Successivo,
            u"Il database %1 è di una versione successiva.\nAggiornare il programma di questa postazione."_s.arg(
                nativo(db.percorso())));
    }
    // Trimmed and in capitals, because edizioneDi compares it exactly with the edition's code.
    return impostazioni(Impostazioni::AppName).trimmed().toUpper();
}

Edizione edizioneDi(Database &db, const Schema &schema, const QString &programma)
{
    const QString registro = registroDi(db, schema);
    const Edizione edizione = Edizione::perRegistro(programma, registro);
    // A register that names no edition is accepted, and so is any register when the program is
    // soloUnaFunzione. Otherwise the two codes must be equal.
    if (!registro.isEmpty() && !Edizione::soloUnaFunzione(programma) && registro != edizione.codice) {
        throw Errore(
            u"Il database %1 appartiene al programma %2.\nAvviare %2, oppure indicare il database di %3."_s.arg(
                nativo(db.percorso()), registro, edizione.codice));
    }
    return edizione;
}

// Not the tables of work, which the next list fills again.
bool eDelRegistro(std::string_view file, std::string_view tabella)
{
    return !soloDiQui(file) && !tabella.starts_with("tmp");
}

// User and edition are both part of the path, so that two users of one machine, or two editions of
// one user, do not share a local database.
DatabaseLocale::Cartelle doveLocale(const Edizione &edizione)
{
    return {Cartelle::temporanea(), Cartelle::conservata(),
            QDir::tempPath()
                + u"/Tessavorne-%1/Local%2.mdb"_s.arg(QString::fromLocal8Bit(qgetenv("USER")), edizione.codice)};
}

} // namespace

QString versioneDati()
{
    return QStringView(VERSIONE_DATI).toString();
}

std::unique_ptr<RegistroAperto> RegistroAperto::apri(const QString &percorso, const QString &programma,
                                                     Dialogo &dialogo)
{
    controllaFile(percorso);
    try {
        // make_unique cannot reach the private constructor, hence the plain new.
        return std::unique_ptr<RegistroAperto>(new RegistroAperto(percorso, programma, dialogo));
    } catch (const ErroreDatabase &errore) {
        // Only this number becomes a refusal of the file. Other database errors go on to the
        // caller with their type unchanged.
        if (errore.numero() == 3343)
            rifiuta(percorso);
        throw;
    }
}

// The order of the members in the class decides the order of these steps, not this list; moving
// one there could let it use another that is not built yet. When a step throws, the members
// already built are destroyed in reverse order.
RegistroAperto::RegistroAperto(const QString &percorso, const QString &programma, Dialogo &dialogo)
    : m_db(percorso),
      m_presenza(m_db),
      m_impostazioni(m_db, &dialogo),
      m_schema(Schema::leggi(Cartelle::di(percorso).dati + u"schema/register.schema"_s)),
      m_edizione(edizioneDi(m_db, m_schema, programma)),
      m_locale(m_db, m_schema, doveLocale(m_edizione)),
      m_sessione{.db = m_db,
                 .schema = m_schema,
                 .edizione = m_edizione,
                 .collegio = Collegio::leggi(m_db),
                 .cartelle = Cartelle::di(percorso),
                 .impostazioni = m_impostazioni,
                 .dialogo = dialogo,
                 .postazione = QSysInfo::machineHostName()}
{
    AttesaLunga::sorveglia(m_db.maniglia(), eDelRegistro);
    // The lambda holds its own copy of the folders, so it stays valid should the dialogue outlive
    // this register.
    dialogo.affida([cartelle = m_sessione.cartelle](const QString &file) { return cartelle.custodisce(file); });
    if (m_locale.postaPerduta())
        dialogo.mostra(u"L'elenco dei messaggi in attesa di spedizione era danneggiato ed è stato rifatto vuoto.\n"
                       "I messaggi che non risultano tra quelli inviati vanno preparati di nuovo."_s,
                       Icona::Avviso);
}
