#pragma once

#include "platform/database/database_file.h"
#include "platform/database/presence.h"
#include "platform/values/long_work.h"
#include "ui/dialogue.h"

// What the database utility works on.
struct DatiUtilita
{
    QString database;
    QString cartella; // of backups and logs, ending in a separator
    QString applicazione;
    QString postazione;
    QString programma = {}; // the office program, to be started again

    // Database, folder, application and workstation; without any, from the register beside this program.
    static DatiUtilita GetCommandLine(const QStringList &argomenti);
    bool completi() const { return !cartella.isEmpty() && !applicazione.isEmpty() && !postazione.isEmpty(); }
    QString log1() const { return cartella + postazione + u"LOG1.TXT"_s; } // backups and restores
    QString log2() const { return cartella + postazione + u"LOG2.TXT"_s; } // compactions and repairs
};

struct Backup
{
    QDateTime momento;
    QString postazione;
    QString percorso;
};
// It opens, and is this register at some time.
bool copiaDelRegistro(const DatiUtilita &dati, const QString &percorso);
// Whose register it is; empty where nobody can read that.
QString enteDi(const QString &registro);
// All that lie in its folder, whichever workstation has made them, the newest first.
std::vector<Backup> elencoBackup(const DatiUtilita &dati);

// One operation on the register's file, with its entries in the logs. While it lives nobody else has the register open;
// throws DatabaseAperto when somebody has. What fails, or is stopped (Interrotto), leaves the file as it was.
class Manutenzione
{
public:
    Manutenzione(const DatiUtilita &dati, const Dialogo &dialogo, const QString &titolo = {});

    bool CreaBackup();
    bool RipristinaBackup(const QString &backup); // after a backup of what is there
    enum Compattazione { Compattato, NonSostituito, Fallita };
    Compattazione CompattaDatabase();
    bool RipristinaCopia(); // after one that failed: the old file is there, and opens
    bool RiparaDatabase();

private:
    void inizia(const QString &log, const QString &testo) const;
    bool copia();
    QString copiaDiLavoro() const;
    bool concludiRipristino(bool riuscito) const;

    const DatiUtilita &m_dati;
    const Dialogo &m_dialogo;
    const UsoEsclusivo m_esclusivo;
    FileDatabase::Fermo m_fermo;
    LavoroLungo m_lavoro;
};
