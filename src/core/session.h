#pragma once

#include "core/edition.h"
#include "core/settings.h"
#include "platform/database/schema.h"
#include "ui/dialogue.h"

// The areas of the program that a user may open, change or print.
enum class Area {
    Albo,
    AlboPratiche,
    Praticanti,
    PraticantiPratiche,
    PraticantiScadenze,
    Gruppi,
    Utilita,
    Quote,
    StudiAssociati,
    Esterni,
    Protocollo,
    Etichette,
    Disciplinare,
    Delibere,
    Parcelle,
    Statistiche,
    Export,
    Ordine,
    Connessioni,
    Libera, // no right needed
    AlboOPraticanti, // the right to one of them
    Amministratori,
};

enum Diritto { Aprire = 1, Modificare = 2, Stampare = 4, Esportare = 8 };

// Who works at this workstation.
struct Utente
{
    QString codice;
    QString livello; // 1 administrator, 2 may modify, 3 view only
    bool powerUser = false;
    bool soloProprie = false; // may change images only of the entries he registered
    bool disabilitato = false; // may not log in
    std::map<Area, int> diritti;

    bool amministratore() const { return livello == u"1"; }
    bool puo(Area area, int diritto) const;
};

// The college record, as it stood at the start.
struct Collegio
{
    QString nome; // with " DI " and the city, unless it names the region
    QString citta;
    QString provincia;
    QString codiceCliente;
    int idCliente = 0;
    int idTipoOrdine = 0;
    int codiceTribunale = 0;
    int cdConcessione = 0;
    int numeroAlbi = 1; // 2 or more: the college keeps several registers
    QString codiceIpa;
    QString codiceFiscale;
    QString partitaIva;

    static Collegio leggi(Database &db);
    // Whether its name says of which region it is: "ORDINE DEI GIORNALISTI DELL'UMBRIA" isn't that of a town.
    static bool regionale(Database &db);
};

// Where the installation keeps its files. Every folder ends with a separator and is made when first asked for.
struct Cartelle
{
    QString programma;
    QString database; // the folder of the register database
    QString dati; // what is installed beside the programs

    static Cartelle di(const QString &percorsoDatabase);
    QString padre() const;
    QString tesserini() const { return crea(u"Tesserini"_s); }
    QString stampe() const { return crea(u"Stampe"_s); }
    QString scan() const { return crea(u"Scan"_s); }
    QString allegati() const { return crea(u"Allegati"_s + QSysInfo::machineHostName()); }
    QString vekMailFax() const { return crea(u"VekMailFax"_s); }
    // What other programs are to look at, for this user's eyes alone, for half a day.
    static QString temporanea();
    // A new folder in there, for files whose names come from outside or may be given again: they meet no others.
    static QString perDaFuori();
    // What this user's programs keep on this workstation.
    static QString conservata();
    // A report layout or a schema: the office's own in Stampe, else beside the database; last the one that the program
    // brings along. Empty when it is nowhere.
    QString trovaFileStampa(const QString &nome) const;
    // Whether there is a file that the office keeps: the key, or what lies in its folders. What somebody has exported
    // beside the register is his own; a database is told by what is in it.
    bool custodisce(const QString &percorso) const;
    // A file of a folder, in whatever capitals; empty when it is not there.
    static QString cerca(const QString &cartella, const QString &nome);

private:
    QString crea(const QString &nome) const;
};

// What is fixed from login to the end. Passed down by reference; nothing else is shared by the whole process.
struct Sessione
{
    Database &db;
    const Schema &schema;
    const Edizione &edizione;
    Collegio collegio;
    Cartelle cartelle;
    clsVekGenerali &impostazioni;
    Dialogo &dialogo;
    Utente utente;
    QString postazione; // computer name, owns this workstation's work rows
    bool automatico = false; // no user at the desk
    bool assistenza = false;
};
