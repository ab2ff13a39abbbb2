#pragma once

#include "protocol/service/parties.h"

// The workbook that the office keeps while the register can't be used.
namespace Protocollo {

struct RigaEmergenza
{
    QString num_prot;
    QString tipo;
    QDate dt_protocollo;
    QDate dt_ricev_sped;
    QString riferimento;
    QDate dt_riferimento;
    QString mittente_destinatario;
    QString cf_email;
    QString oggetto;
    QString argomenti; // one on each line

    Corrispondente parte; // without a key until he is found
    QString anagrafica = u"*** ANAGRAFICA NON TROVATA ***"_s;

    int numero() const; // refuses what is no whole number
    QString nota() const; // all that the sheet said, for the entry's column emergenza
};

// Reads that many rows, checks them against one another and the register, and finds their parties. It tells of wrong
// cells and may ask; what can't be registered is refused.
std::vector<RigaEmergenza> leggiEmergenza(const Sessione &sessione, const QString &percorso, int quante);

// Refuses the rows that the note of an entry names: the sheet was recovered before.
void controllaMaiRecuperate(Database &db, const std::vector<RigaEmergenza> &righe);

// Whether to go on with rows older than the register's last entry, which is of that day.
bool accettaFuoriSequenza(Dialogo &dialogo, QDate ultimaData);

} // namespace Protocollo
