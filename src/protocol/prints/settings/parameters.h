#pragma once

#include "protocol/service/preservation_account.h"
#include "protocol/service/stamp.h"

namespace Protocollo {

// All that an office sets of its protocol, but for the mailboxes.
struct ParametriProtocollo
{
    QVariantMap semplici; // by name, the settings that are one number, one tick or one text
    QDate primoRegistro;
    QDate inizioUnita;
    QString utentiAnnotazioni;
    ParametriSegnatura segnatura;
    ParametriSdC servizio;
    QMap<QString, QString> codici; // by the name of their setting, in the clear

    static ParametriProtocollo leggi(const Sessione &sessione);
    // Checks everything, then writes it together.
    void salva(const Sessione &sessione) const;
};

// With this value of "Protocollo Informatico" and no day to begin on, no day would ever be closed.
bool senzaPrimoRegistro(const Sessione &sessione, int modo);
// The names of a Pdf::Posizione, in its order.
const QStringList &posizioniSegnatura();
// Once an entry has several files that can't be switched off: sets it, and says whether that is so.
bool imponiFascicoliMultipli(const Sessione &sessione);

} // namespace Protocollo
