#pragma once

#include "platform/database/database.h"

// What the update finds on this workstation.
namespace Aggiornamento {

struct Installata
{
    QString applicazione;
    QString database;
};
// Those of the reference database's applications that have a register here.
std::vector<Installata> applicazioniInstallate(Database &riferimento);

// The application that the patch list beside this program is for; empty without one.
QString applicazioneDellaPatch();
// The one that a register names as its own.
QString applicazioneDi(const QString &database);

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
