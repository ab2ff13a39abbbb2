/*
 * Takes a register through an update and logs its stages. Corsa first gains exclusive use, then
 * opens a transaction, copies the register to a backup, aligns schema, queries, tables and data,
 * checks the relations and commits. A compaction follows, and its result replaces the register
 * only if the counted tables have kept their number of rows. That check joins three counts: before
 * the update, after it, and in the compacted file. The backup is what a failed check, or a stopped
 * run without a transaction, goes back to.
 */
#include "update/run.h"

#include "core/edition.h"
#include "core/setting_names.h"
#include "platform/database/database_file.h"
#include "platform/database/presence.h"
#include "platform/values/file_copy.h"
#include "platform/values/files.h"
#include "platform/values/long_work.h"
#include "update/applications.h"
#include "update/data_tables.h"
#include "update/schema/synchronisation.h"
#include "update/steps/sequence.h"

namespace Aggiornamento {

namespace {

const QStringList tabelleContate{u"ragioniere"_s,    u"praticante"_s, u"associati"_s,
                                 u"simpatizzante"_s, u"enti"_s,       u"gruppi"_s};

// -1 when they cannot be counted.
int ContaRecords(Database &db, const QString &tabella)
{
    try {
        return db.valore(u"SELECT COUNT(*) AS CountRecords FROM "_s + tabella).toInt();
    } catch (const ErroreDatabase &) {
        return -1;
    }
}

// For each table, how many of its rows point at a row that isn't there.
QMap<QString, int> contaOrfani(Database &db)
{
    QMap<QString, int> orfani;
    for (const Riga &riga : db.righe(u"PRAGMA foreign_key_check"_s))
        ++orfani[riga.testo(0).toLower()];
    return orfani;
}

class Corsa
{
public:
    Corsa(const Richiesta &richiesta, Database &riferimento, Dialogo &dialogo, const Riepilogo &riepilogo)
        : m_richiesta(richiesta),
          m_percorso(richiesta.percorso),
          m_riferimento(riferimento),
          m_dialogo(dialogo),
          m_log(riepilogo)
    {
    }
    Esito esegui();

private:
    std::optional<Esito> VerificaDatabaseAperto();
    QString nomeDatato(const QString &prefisso) const;
    void aggiorna(LavoroLungo &attesa);
    void controllaRegistro(const Lavoro &lavoro);
    void controllaRelazioni(Database &db) const;
    bool compatta() const;
    bool ControllaRecords(const QString &compattato) const;
    void tornaAlBackup() const;
    void ripristinaBackup() const;
    void scriviErrore(const std::exception &errore) const;

    const Richiesta &m_richiesta;
    const QString m_percorso;
    Database &m_riferimento;
    Dialogo &m_dialogo;
    const Riepilogo &m_log;
    // Taken in VerificaDatabaseAperto and held until the run ends, so during the compaction and a
    // restore too.
    std::optional<UsoEsclusivo> m_esclusivo;
    QString m_backup;
    // Set when the register's own setting is 0. A stop can then no longer be undone by a rollback,
    // and the backup has to be put back.
    bool m_senzaTransazione = false;
    QMap<QString, int> m_conteggi; // before the update
    QMap<QString, int> m_mancanti; // after it
};

Esito Corsa::esegui()
{
    try {
        if (const auto senzaFarlo = VerificaDatabaseAperto())
            return *senzaFarlo;
        m_log.segue(u"Aggiornamento in data "_s + m_dialogo.adesso().toString(u"dd/MM/yyyy HH:mm:ss"_s));
        m_log.riga(u"Database:"_s + m_percorso);
        LavoroLungo attesa(u"Aggiornamento del database ..."_s);
        aggiorna(attesa);
    } catch (const std::exception &errore) {
        // aggiorna has been unwound by now: its transaction and its connection are gone, so a
        // restore doesn't find the register held open by it.
        scriviErrore(errore);
        if (dynamic_cast<const DatabaseOccupato *>(&errore))
            m_log.riga(u"Il database è aperto da un altro programma.\n"_s);
        // Any long statement can be stopped, and nothing else takes back what came before it.
        if (m_senzaTransazione && dynamic_cast<const Interrotto *>(&errore))
            ripristinaBackup();
        m_log.riga(u"Aggiornamento annullato!\n"_s);
        m_log.riga();
        return Esito::Annullato;
    }
    // Comes before the compaction, so that whatever it changes in the register is in the compacted
    // file too.
    if (!m_richiesta.analisi.isEmpty()) {
        Imposta(m_percorso, m_richiesta.analisi, m_log);
        m_log.riga();
    }
    if (!compatta()) {
        tornaAlBackup();
        return Esito::Annullato;
    }
    m_log.riga();
    m_log.riga(u"Aggiornamento del database terminato,"_s);
    m_log.riga(u"puoi uscire."_s);
    m_log.riga();
    return Esito::Completato;
}

// Empty once nobody else has it open.
std::optional<Esito> Corsa::VerificaDatabaseAperto()
{
    // Ends in one of three ways: exclusive use is gained, another workstation turns out to have
    // done the update, or the user doesn't want to try again. After a yes it waits five seconds
    // before the next attempt.
    for (;;) {
        try {
            m_esclusivo.emplace(m_percorso);
            return std::nullopt;
        } catch (const DatabaseAperto &) {
            if (m_richiesta.ancheAltrove && giaAggiornato(m_percorso, m_riferimento.percorso())) {
                m_log.segue(u"Il database è già stato aggiornato da un'altra postazione,\npuoi uscire."_s);
                return Esito::Completato;
            }
            if (m_dialogo.domanda(
                    u"Il database è aperto da un altro programma. Si desidera riprovare con l'aggiornamento ?"_s,
                    u"Attenzione database aperto!"_s, {Risposta::Si, Risposta::No, Risposta::Annulla},
                    Icona::Informazione)
                != Risposta::Si)
                return Esito::Rinunciato;
        }
        m_dialogo.attendi(std::chrono::seconds(5));
    }
}

QString Corsa::nomeDatato(const QString &prefisso) const
{
    // The file goes beside the register: the prefix Backup gives Backup, the fourteen digits of a
    // moment, and .mdb. The lambda makes the name for each moment that nomeLibero tries.
    return nomeLibero(m_dialogo.adesso(), [&](const QDateTime &momento) {
        return QFileInfo(m_percorso).dir().filePath(prefisso + momento.toString(u"yyyyMMddHHmmss"_s) + u".mdb"_s);
    });
}

void Corsa::aggiorna(LavoroLungo &attesa)
{
    Database db(m_percorso);
    db.esegui(u"PRAGMA foreign_keys = OFF"_s); // has no effect inside a transaction
    const auto prosegui = [&attesa] { attesa.vaiA(); };
    const QString &scelta = m_richiesta.applicazione;
    // When the choice is a single function, the edition is read from the register itself, and the
    // steps work with that.
    const QString applicazione = Edizione::soloUnaFunzione(scelta) ? edizioneDelRegistro(db, scelta) : scelta;
    const Lavoro lavoro{db, m_riferimento, applicazione, m_log, prosegui};
    // Whoever gets in all the same can't write between the copy, which may have to be put back, and the update.
    std::optional<Transazione> transazione(std::in_place, db);
    m_log.riga(u"Copia di sicurezza in corso..."_s);
    m_backup = nomeDatato(u"Backup"_s);
    // Made before the first change. controllaRelazioni compares with this file, and
    // ripristinaBackup puts it back.
    FileDatabase::copiaInUso(db, m_backup, &attesa);
    m_log.segue(u"fatto."_s);
    EliminaComuniDuplicati(lavoro);
    // Read while the transaction is open, so that the copy and the removal of duplicates are
    // covered in either case. With 0 it is committed here, and the later steps have none around
    // them.
    m_senzaTransazione = testoVekGenerali(db, Impostazioni::UsaTransazione.nome) == u"0";
    if (m_senzaTransazione) {
        transazione->conferma();
        transazione.reset();
    }

    // Must precede allineaSchema: a table that is missing has to be counted as such before it is
    // created, and long field names have to be shortened before the short ones are looked for.
    controllaRegistro(lavoro);
    allineaSchema(lavoro);
    prosegui();
    m_log.riga();
    m_log.riga(u"Aggiungo le query..."_s);
    AggiornaQuery(lavoro);
    m_log.segue(u"fatto!"_s);
    m_log.riga();
    m_log.riga(u"Aggiornamento tabelle..."_s);
    CaricaTabelleADD(lavoro);
    CaricaTabelleINS(lavoro);
    prosegui();
    m_log.riga(u"Aggiornamento tabelle terminato!"_s);
    m_log.riga();
    m_log.riga(u"Modifica dati..."_s);
    EseguiModificheDati(lavoro, m_dialogo);
    m_log.riga();

    // With foreign_keys off the steps can leave orphans unnoticed, so they are looked for while an
    // open transaction can still be given up.
    controllaRelazioni(db);
    prosegui();
    // A table that was missing has been created: nothing of it is lost.
    for (const auto &[tabella, prima] : m_conteggi.asKeyValueRange())
        m_mancanti[tabella] = prima < 0 ? 0 : prima - ContaRecords(db, tabella);
    if (transazione)
        transazione->conferma();
}

void Corsa::controllaRegistro(const Lavoro &lavoro)
{
    // AccorciaNomiCampi renames the fields and also tells whether the table exists. For a single
    // function the table isn't required, and its names are left alone.
    if (!lavoro.soloUnaFunzione() && !AccorciaNomiCampi(lavoro, u"ragioniere"_s))
        throw Errore(u"Il database non ha la tabella ragioniere."_s);
    if (lavoro.conSorvane())
        AccorciaNomiCampi(lavoro, u"SorvaneAnagrafica"_s); // one that is missing will be made
    for (const QString &tabella : tabelleContate) {
        // A missing table counts -1. That doesn't stop the run: it is logged, and aggiorna later
        // takes it as having lost nothing.
        m_conteggi[tabella] = ContaRecords(lavoro.db, tabella);
        if (m_conteggi[tabella] < 0)
            m_log.riga(u"Errore nel calcolo records della tabella %1!"_s.arg(tabella));
    }
}

// Orphans that the register had before are not the update's doing, and must not bar it for ever.
void Corsa::controllaRelazioni(Database &db) const
{
    const QMap<QString, int> orfani = contaOrfani(db);
    if (orfani.isEmpty())
        return;
    Database backup(m_backup, Database::SolaLettura);
    for (const auto &[tabella, quanti] : orfani.asKeyValueRange()) {
        // A relation to a table that was missing counts all its rows there.
        const int prima = backup.esisteTabella(tabella)
                              ? backup.valore(u"SELECT COUNT(*) FROM pragma_foreign_key_check(?)"_s, tabella).toInt()
                              : 0;
        // Compared table by table: with 3 broken references in the backup, 3 now are let through
        // and 4 throw, before the commit in aggiorna.
        if (quanti > prima)
            throw RecordCollegato(u"La tabella %1 ha record che non rispettano le sue relazioni."_s.arg(tabella));
    }
}

// False when records are missing. A compaction that fails or is stopped leaves the register as it is, updated.
bool Corsa::compatta() const
{
    const QFileInfo file(m_percorso);
    const QString compattato = file.dir().filePath(u"New"_s + file.fileName());
    // Covers every way out, so a compacted file that is refused or left half-written doesn't stay
    // in the folder.
    const auto pulisci = qScopeGuard([&compattato] { QFile::remove(compattato); });
    try {
        if (QFileInfo::exists(compattato))
            eliminaFile(compattato);
        m_log.riga(u"Compattazione del database %1..."_s.arg(m_percorso));
        LavoroLungo attesa(u"Compattazione del database ..."_s);
        FileDatabase::Fermo database(m_percorso);
        FileDatabase::compatta(m_percorso, compattato, &attesa);
        // Checked while the register is still in its place. A false leaves it uncompacted, and
        // esegui then goes back to the backup.
        if (!ControllaRecords(compattato))
            return false;
        FileDatabase::sostituisci(database, compattato);
        m_log.riga(u"Compattazione eseguita."_s);
    } catch (const Errore &errore) {
        scriviErrore(errore);
    }
    return true;
}

// What somebody has written between the update and the compaction is neither's doing.
bool Corsa::ControllaRecords(const QString &compattato) const
{
    Database aggiornato(m_percorso, Database::SolaLettura);
    Database db(compattato, Database::SolaLettura);
    for (const QString &tabella : tabelleContate) {
        // What the update lost plus what the compaction lost. If 100 rows became 98, m_mancanti is
        // 2; should both files now hold 99, 2 + 99 - 99 = 2 and the check fails. Rows gained in
        // the update fail it too, with a negative number. A table that neither file has gives 0 +
        // (-1) - (-1) = 0.
        const int mancano = m_mancanti[tabella] + ContaRecords(aggiornato, tabella) - ContaRecords(db, tabella);
        if (mancano == 0)
            continue;
        m_log.riga();
        m_log.riga(u"Tabella %1: mancano %2 records!"_s.arg(tabella, QString::asprintf("% d", mancano)));
        m_log.riga();
        return false;
    }
    return true;
}

void Corsa::tornaAlBackup() const
{
    m_dialogo.mostra(u"ATTENZIONE! Aggiornamento interrotto, contattare subito assistenza software!"_s, Icona::Avviso);
    try {
        // Keeps the rejected register under another name before the backup takes its place. If
        // this copy fails, the error is logged and the restore goes on all the same.
        FileDatabase::copia(m_percorso, nomeDatato(u"ErrKestrova"_s));
    } catch (const Errore &errore) {
        scriviErrore(errore);
    }
    ripristinaBackup();
    m_log.riga(u"Aggiornamento interrotto, contattare subito assistenza tecnica!"_s);
}

void Corsa::ripristinaBackup() const
{
    m_log.riga(u"Ripristino database di backup %1... "_s.arg(m_backup));
    // A failure is logged and not passed on: esegui calls this from inside its catch block, and
    // tornaAlBackup still has its last line to write.
    try {
        FileDatabase::Fermo database(m_percorso);
        FileDatabase::ripristina(database, m_backup);
        m_log.segue(u"fatto!"_s);
    } catch (const Errore &errore) {
        m_log.segue(u"non riuscito!!!!"_s);
        scriviErrore(errore);
    }
}

void Corsa::scriviErrore(const std::exception &errore) const
{
    // A stop is no error, so it gets its own text and no number. Other exceptions are first
    // brought to one form with a number and a description.
    if (const auto *fermata = dynamic_cast<const Interrotto *>(&errore))
        return m_log.riga(fermata->testo);
    const ErroreDatabase numerato = conNumero(errore);
    m_log.riga(u"Errore: %1"_s.arg(numerato.numero()));
    m_log.riga(numerato.descrizione());
}

} // namespace

Esito AggiornaDatabase(const Richiesta &richiesta, Database &riferimento, Dialogo &dialogo, const Riepilogo &riepilogo)
{
    return Corsa(richiesta, riferimento, dialogo, riepilogo).esegui();
}

} // namespace Aggiornamento
