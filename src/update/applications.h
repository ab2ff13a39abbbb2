#pragma once

#include "platform/database/database.h"

// What the update finds on this workstation.
namespace Aggiornamento {

struct Installata
{
    QString applicazione;
    QString database;
    QString programma = {}; // its file; its folder is the installation
};
// Those of the reference database's applications that have a register here.
std::vector<Installata> applicazioniInstallate(Database &riferimento);

// What the office program starts the update program with: the register to update, its edition and the installation.
// Nothing when somebody has started it by hand.
std::optional<Installata> GetCommandLine(const QStringList &argomenti);

// The application that the patch list beside this program is for; empty without one.
QString applicazioneDellaPatch();
// The one that a register names as its own.
QString applicazioneDi(const QString &database);
// The one whose release and steps a register gets. The programs that serve one purpose work on any edition's.
QString edizioneDelRegistro(Database &db, const QString &programma);
// Another workstation has updated the register from this release.
bool giaAggiornato(const QString &database, const QString &riferimento);

struct ServerMailFax
{
    QString indirizzo;
    int porta;
};
// From the register's setting "address,port"; nothing when that is missing or can't be read.
std::optional<ServerMailFax> GetMailFaxServerIP(const QString &database);

// This switch of the workstation holds the support code of one of these registers.
bool haCodiceAssistenza(const QString &interruttore, const std::vector<Installata> &installate);

// The office has forbidden the stand-alone update: NoBrunnak.txt lies beside the register's Db folder.
bool brunnakVietato(const QString &database);

} // namespace Aggiornamento
