#include "programs/corvessa/upkeep.h"

#include "core/daily_copy.h"
#include "core/error_log.h"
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
    QFile file(log);
    if (!file.exists())
        voci.prepend(aCapo);
    if (file.open(QIODevice::Append))
        file.write(inAnsi(voci.join(aCapo) + aCapo));
}

QString rientrato(const std::exception &errore)
{
    return u"  "_s + QString::fromUtf8(errore.what()).replace(u'\n', u' ');
}

// The user's stop is no failure.
void rilanciaSeInterrotto(const QString &log, const Errore &errore)
{
    if (const auto *interrotto = dynamic_cast<const Interrotto *>(&errore)) {
        ScriviLog(log, {rientrato(errore), aCapo});
        throw *interrotto;
    }
}

// What the office has registered since the backup is lost, but its numbers stand on letters. The first new entry asks
// where to go on.
void annotaNumeriPersi(Database &ripristinato, const QString &sostituito)
{
    const QString nome = Impostazioni::ProtocolloRipristino.toString();
    if (!QFileInfo::exists(sostituito))
        return;
    try {
        ripristinato.allega(u"sostituito"_s, sostituito);
        const QString ancheSeGiaPersi = u" ON CONFLICT (Nome) DO UPDATE SET note = NULL, "
                                        "Valore = MAX(CAST(Valore AS INTEGER), CAST(excluded.Valore AS INTEGER))"_s;
        ripristinato.esegui(u"INSERT INTO VekGenerali (Nome, Valore) SELECT Nome, Valore FROM sostituito.VekGenerali "
                            "WHERE Nome GLOB ? || ' *'"_s
                                + ancheSeGiaPersi,
                            nome);
        ripristinato.esegui(
            u"INSERT INTO VekGenerali (Nome, Valore) "
            "WITH dati AS (SELECT 1 AS prima, anno, mese, tipo, id_prot FROM sostituito.prot_registrazione "
            "UNION ALL SELECT 1, anno, mese, 'INT', id_prot FROM sostituito.prot_interno "
            "UNION ALL SELECT 0, anno, mese, tipo, id_prot FROM main.prot_registrazione "
            "UNION ALL SELECT 0, anno, mese, 'INT', id_prot FROM main.prot_interno) "
            "SELECT ? || ' ' || anno || '/' || mese || '/' || tipo, MAX(id_prot * prima) FROM dati "
            "GROUP BY anno, mese, tipo HAVING MAX(id_prot * prima) > MAX(id_prot * (1 - prima))"_s
                + ancheSeGiaPersi,
            nome);
    } catch (const ErroreDatabase &errore) {
        qWarning("I numeri dati dopo la copia non si leggono: %s", errore.what());
        ripristinato.esegui(u"INSERT OR REPLACE INTO VekGenerali (Nome) VALUES (?)"_s, nome);
    }
}

DatiUtilita LeggiImpostazioniPredefinite()
{
    try {
        // Not for reading only: a journal left by a program that was killed must first be played back.
        Database db(Cartelle::cerca(QCoreApplication::applicationDirPath(), u"kestrova.mdb"_s));
        const QString applicazione = db.valore(u"SELECT Valore FROM VekGenerali WHERE Nome = 'AppName'"_s).toString();
        const QString database = PostazioneLocale::databaseDi(applicazione);
        return {database, database.left(database.lastIndexOf(u'/') + 1), applicazione, QSysInfo::machineHostName()};
    } catch (const ErroreDatabase &) {
        return {}; // the window opens with its buttons off
    }
}

} // namespace

DatiUtilita DatiUtilita::GetCommandLine(const QStringList &argomenti)
{
    if (argomenti.join(QString()).trimmed().isEmpty())
        return LeggiImpostazioniPredefinite();
    const QStringList valori = Programma::pezzi(argomenti);
    const QString cartella = valori.value(1);
    return {valori.value(0), cartella.isEmpty() || cartella.endsWith(u'/') ? cartella : cartella + u'/',
            valori.value(2), valori.value(3), PostazioneLocale::programmaDi(valori.value(2))};
}

std::vector<Backup> elencoBackup(const DatiUtilita &dati)
{
    std::vector<Backup> elenco;
    for (const QString &nome :
         QDir(dati.cartella)
             .entryList({u"*BACKUP*.mdb"_s}, QDir::Files, QDir::Name | QDir::IgnoreCase | QDir::Reversed)) {
        const QDateTime momento = QDateTime::fromString(nome.chopped(4).right(14), u"yyyyMMddHHmmss"_s);
        if (momento.isValid()
            && nome.compare(nomeBackup(dati.postazione, dati.applicazione, momento), Qt::CaseInsensitive) == 0
            && FileDatabase::apribile(dati.cartella + nome)) {
            elenco.push_back({u"Backup creato il %1 alle ore %2"_s.arg(momento.toString(u"dd/MM/yyyy"_s),
                                                                       momento.toString(u"HH:mm:ss"_s)),
                              dati.cartella + nome});
        }
    }
    return elenco;
}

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
    if (!copia() && QFileInfo::exists(m_dati.database))
        return false;
    try {
        FileDatabase::ripristina(m_fermo, backup, &m_lavoro,
                                 [this](Database &ripristinato) { annotaNumeriPersi(ripristinato, m_dati.database); });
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
    const auto pulisci = qScopeGuard([&nuovo] { QFile::remove(nuovo); });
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
        if (FileDatabase::integro(m_dati.database, &m_lavoro))
            return concludiRipristino(true);
        FileDatabase::ricostruisci(m_dati.database, nuovo, &m_lavoro);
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

bool Manutenzione::concludiRipristino(bool riuscito) const
{
    ScriviLog(m_dati.log2(), {riuscito ? u"  Ripristino del database effettuato correttamente."_s
                                       : u"  Si è verificato un errore durante il ripristino del database."_s,
                              aCapo});
    return riuscito;
}
