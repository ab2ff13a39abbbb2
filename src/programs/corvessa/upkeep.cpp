/*
 * Backs up, restores, compacts and repairs the register's file, and finds the backups that belong
 * to it. DatiUtilita says which files and names are meant, and a Manutenzione built on it does the
 * work and logs it. The operations that replace the register prepare or name another file first
 * and swap it in as the last step, so a failure before that leaves the register alone. Failures
 * come back as return values, whereas the user's stop travels on as an Interrotto exception.
 */
#include "programs/corvessa/upkeep.h"

#include "core/daily_copy.h"
#include "core/edition.h"
#include "core/error_log.h"
#include "core/register_put_back.h"
#include "core/setting_names.h"
#include "core/workstation.h"
#include "platform/database/database_file.h"
#include "platform/process/program.h"
#include "platform/values/ansi.h"
#include "platform/values/file_copy.h"

namespace {

const QString aCapo = u"\r\n"_s;

// A log that can't be written stops nothing.
void ScriviLog(const QString &log, QStringList voci)
{
    // Entries are joined by line ends and one more is added, so an entry that itself ends in aCapo
    // is followed by a blank line. A new log starts with blank lines too.
    QFile file(log);
    if (!file.exists())
        voci.prepend(aCapo);
    if (file.open(QIODevice::Append))
        file.write(inAnsi(voci.join(aCapo) + aCapo));
}

QString rientrato(const std::exception &errore)
{
    // An error of several lines becomes one indented line, so that it stays a single entry in the
    // log.
    return u"  "_s + QString::fromUtf8(errore.what()).replace(u'\n', u' ');
}

// The user's stop is no failure.
void rilanciaSeInterrotto(const QString &log, const Errore &errore)
{
    // Must be the first call in each catch block of Manutenzione: it logs the stop and throws it
    // on as an Interrotto, which the window catches by that type. Without it a stop would be
    // reported as a failed operation.
    if (const auto *interrotto = dynamic_cast<const Interrotto *>(&errore)) {
        ScriviLog(log, {rientrato(errore), aCapo});
        throw *interrotto;
    }
}

// The name that nomeBackup gave begins with it, and goes on with the program's.
QString postazioneDi(const QString &backup)
{
    // The last BACKUP is taken, so a workstation whose own name contains that word is still read
    // whole. For PC1PROTOCOLLOBACKUP and its time, inizio is PC1PROTOCOLLO and the result is PC1.
    // A program that isn't in the list stays attached to the name.
    const QString inizio = backup.left(backup.lastIndexOf(u"BACKUP"_s, -1, Qt::CaseInsensitive));
    QStringList programmi{u"PROTOCOLLO"_s, u"VEKMAILPEC"_s};
    for (const Edizione &edizione : Edizione::tutte())
        programmi << edizione.codice;
    for (const QString &programma : programmi) {
        if (inizio.endsWith(programma, Qt::CaseInsensitive))
            return inizio.chopped(programma.size());
    }
    return inizio.isEmpty() ? u"prima di un aggiornamento"_s : inizio; // the update's own copy names none
}

DatiUtilita LeggiImpostazioniPredefinite()
{
    try {
        // Not for reading only: a journal left by a program that was killed must first be played back.
        Database db(Cartelle::cerca(QCoreApplication::applicationDirPath(), u"kestrova.mdb"_s));
        const QString applicazione = clsVekGenerali(db)(Impostazioni::AppName);
        const QString database = PostazioneLocale::databaseDi(applicazione);
        // The folder keeps its final slash, which the log names rely on. The program stays empty,
        // so the window has none to start again on closing.
        return {database, database.left(database.lastIndexOf(u'/') + 1), applicazione, QSysInfo::machineHostName()};
    } catch (const ErroreDatabase &) {
        return {}; // the window opens with its buttons off
    }
}

} // namespace

DatiUtilita DatiUtilita::GetCommandLine(const QStringList &argomenti)
{
    // Arguments that are all blank count as none.
    if (argomenti.join(QString()).trimmed().isEmpty())
        return LeggiImpostazioniPredefinite();
    const QStringList valori = Programma::pezzi(argomenti);
    const QString cartella = valori.value(1);
    // Missing values come out empty rather than failing, and completi then keeps the commands off.
    // An empty folder gets no slash, since a lone one would count as given and mean the root.
    return {valori.value(0), cartella.isEmpty() || cartella.endsWith(u'/') ? cartella : cartella + u'/',
            valori.value(2), valori.value(3), PostazioneLocale::programmaDi(valori.value(2))};
}

bool copiaDelRegistro(const DatiUtilita &dati, const QString &percorso)
{
    try {
        Database db(percorso, Database::SolaLettura);
        // A register that names another application is turned down, unless dati.applicazione is an
        // edition for a single function. Case and outer spaces don't matter.
        const QString suo = clsVekGenerali(db)(Impostazioni::AppName).trimmed(); // some registers don't say
        return suo.isEmpty() || Edizione::soloUnaFunzione(dati.applicazione)
               || suo.compare(dati.applicazione, Qt::CaseInsensitive) == 0;
    } catch (const ErroreDatabase &) {
        return false;
    }
}

QString enteDi(const QString &registro)
{
    try {
        // In SQL one NULL would make the whole text NULL, hence the COALESCE on each part.
        // simplified then removes the spaces that empty parts leave, so two copies of one register
        // compare equal.
        return Database(registro, Database::SolaLettura)
            .valore(
                u"SELECT COALESCE(ds_collegio, '') || ' ' || COALESCE(ds_citta, '') || ' ' || COALESCE(cd_piva, '') "
                "FROM collegio_provinciale"_s)
            .toString()
            .simplified();
    } catch (const Errore &) {
        return {};
    }
}

std::vector<Backup> elencoBackup(const DatiUtilita &dati)
{
    std::vector<Backup> elenco;
    for (const QString &nome : QDir(dati.cartella).entryList({u"*BACKUP*.mdb"_s}, QDir::Files)) {
        // Without the four characters of .mdb, the last 14 must be the time. A file that merely
        // has BACKUP in its name gives an invalid moment and is passed over, before the costlier
        // step of opening it.
        const QDateTime momento = QDateTime::fromString(nome.chopped(4).right(14), u"yyyyMMddHHmmss"_s);
        if (momento.isValid() && copiaDelRegistro(dati, dati.cartella + nome))
            elenco.push_back({momento, postazioneDi(nome), dati.cartella + nome});
    }
    std::ranges::stable_sort(elenco, std::ranges::greater(), &Backup::momento);
    return elenco;
}

// dati and dialogo are kept by reference and must outlive this object. m_esclusivo is declared
// before m_fermo, so the exclusive use is taken first and given up last.
Manutenzione::Manutenzione(const DatiUtilita &dati, const Dialogo &dialogo, const QString &titolo)
    : m_dati(dati), m_dialogo(dialogo), m_esclusivo(dati.database), m_fermo(dati.database), m_lavoro(titolo)
{
}

void Manutenzione::inizia(const QString &log, const QString &testo) const
{
    ScriviLog(log, {m_dialogo.adesso().toString(u"dd/MM/yyyy HH:mm:ss"_s), aCapo, testo});
}

bool Manutenzione::copia()
{
    const QString backup = nomeLibero(m_dialogo.adesso(), [this](const QDateTime &momento) {
        return m_dati.cartella + nomeBackup(m_dati.postazione, m_dati.applicazione, momento);
    });
    try {
        FileDatabase::copia(m_dati.database, backup, &m_lavoro);
    } catch (const Errore &errore) {
        // After this line the error is a real failure, so false never stands for a stop.
        rilanciaSeInterrotto(m_dati.log1(), errore);
        ScriviLog(m_dati.log1(), {u"  Si è verificato il seguente errore durante la copia del database: "_s + aCapo,
                                  rientrato(errore)});
        return false;
    }
    ScriviLog(m_dati.log1(), {u"  Copia del database creata con successo."_s + aCapo,
                              u"  Il backup del database è il seguente file: "_s, u"  "_s + backup + aCapo});
    return true;
}

bool Manutenzione::CreaBackup()
{
    inizia(m_dati.log1(), u"- Inizio creazione copia del database in corso..."_s);
    const bool creato = copia();
    ScriviLog(m_dati.log1(), {aCapo});
    return creato;
}

bool Manutenzione::RipristinaBackup(const QString &backup)
{
    inizia(m_dati.log1(), u"- Inzio ripristino del backup in corso..."_s);
    // With no backup of the present state the restore goes no further, because it would replace
    // the only copy. If the register's file is missing there is nothing to lose, and the failed
    // copy is no obstacle.
    if (!copia() && QFileInfo::exists(m_dati.database))
        return false;
    try {
        FileDatabase::ripristina(m_fermo, backup, &m_lavoro, [this](Database &ripristinato) {
            RegistroRimesso::annota(ripristinato, m_dati.database, m_dialogo.adesso());
        });
    } catch (const Errore &errore) {
        rilanciaSeInterrotto(m_dati.log1(), errore);
        ScriviLog(m_dati.log1(),
                  {aCapo, u"  Si è verificato il seguente errore durante il ripristino del backup:"_s + aCapo,
                   rientrato(errore), aCapo});
        return false;
    }
    ScriviLog(m_dati.log1(),
              {aCapo, u"  Ripristino del backup avvenuto senza errori."_s + aCapo,
               u"  Il nome del file (Ripristino del Backup) è il seguente:"_s, u"  "_s + backup + aCapo, aCapo});
    return true;
}

QString Manutenzione::copiaDiLavoro() const
{
    const QString nome = m_dati.postazione + u'_' + m_dati.applicazione;
    // What one that was killed has left.
    const QRegularExpression interrotta(u"^%1\\d{9,14}\\.mdb(-journal)?$"_s.arg(QRegularExpression::escape(nome)));
    // yyyyMdHms pads only the year: it gives at least 4 + 5 = 9 digits and at most 4 + 10 = 14,
    // which are the bounds in the pattern. The name is escaped so that a dot or bracket in it is
    // taken literally.
    for (const QString &lasciata : QDir(m_dati.cartella).entryList(QDir::Files).filter(interrotta))
        QFile::remove(m_dati.cartella + lasciata);
    return nomeLibero(m_dialogo.adesso(), [&](const QDateTime &momento) {
        return m_dati.cartella + nome + momento.toString(u"yyyyMdHms"_s) + u".mdb"_s;
    });
}

Manutenzione::Compattazione Manutenzione::CompattaDatabase()
{
    inizia(m_dati.log2(), u"- Inizio compattazione in corso del database..."_s);
    const QString nuovo = copiaDiLavoro();
    // Runs on each way out, a stop included, so that no half-written copy stays in the backup
    // folder.
    const auto pulisci = qScopeGuard([&nuovo] { QFile::remove(nuovo); });
    // Tells the two failures apart: false means that the compacted copy was never finished
    // (Fallita), true that it was but could not take the register's place (NonSostituito).
    bool scritto = false;
    try {
        FileDatabase::compatta(m_dati.database, nuovo, &m_lavoro);
        scritto = true;
        FileDatabase::sostituisci(m_fermo, nuovo);
    } catch (const Errore &errore) {
        rilanciaSeInterrotto(m_dati.log2(), errore);
        annotaErrorLog(m_dialogo, u"CompattaDatabase"_s, QString::fromUtf8(errore.what()));
        ScriviLog(m_dati.log2(), scritto
                                     ? QStringList{u"  Impossibile continuare con la compattazione."_s}
                                     : QStringList{u"  Si è verificato un errore durante la compattazione."_s, aCapo});
        return scritto ? NonSostituito : Fallita;
    }
    ScriviLog(m_dati.log2(), {u"  Compattazione eseguita correttamente."_s, aCapo});
    return Compattato;
}

bool Manutenzione::RipristinaCopia()
{
    // Nothing is copied back: the compaction wrote to a file of its own and failed before the
    // swap, so it is enough to see that the register still opens.
    ScriviLog(m_dati.log2(), {u"- Ripristino del database in corso..."_s});
    return concludiRipristino(FileDatabase::apribile(m_dati.database));
}

// Damaged indexes and lost pages can be mended; damaged rows only a backup brings back.
bool Manutenzione::RiparaDatabase()
{
    inizia(m_dati.log2(), u"- Inizio ripristino del database in corso..."_s);
    const QString nuovo = copiaDiLavoro();
    const auto pulisci = qScopeGuard([&nuovo] { QFile::remove(nuovo); });
    try {
        // An intact register is left untouched and reported as a success.
        if (FileDatabase::integro(m_dati.database, &m_lavoro))
            return concludiRipristino(true);
        FileDatabase::ricostruisci(m_dati.database, nuovo, &m_lavoro);
        // The order matters: the rebuilt file must prove intact before a backup is made, and the
        // backup must succeed before the swap. If either fails, the damaged register stays where
        // it is.
        if (!FileDatabase::integro(nuovo, &m_lavoro) || !CreaBackup())
            return concludiRipristino(false);
        FileDatabase::sostituisci(m_fermo, nuovo);
        return concludiRipristino(true);
    } catch (const Errore &errore) {
        rilanciaSeInterrotto(m_dati.log2(), errore);
        annotaErrorLog(m_dialogo, u"RiparaDatabase"_s, QString::fromUtf8(errore.what()));
        return concludiRipristino(false);
    }
}

// Hands its argument back, so that a caller can log the outcome and return it in one step.
bool Manutenzione::concludiRipristino(bool riuscito) const
{
    ScriviLog(m_dati.log2(), {riuscito ? u"  Ripristino del database effettuato correttamente."_s
                                       : u"  Si è verificato un errore durante il ripristino del database."_s,
                              aCapo});
    return riuscito;
}
