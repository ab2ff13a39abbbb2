#pragma once

#include "core/session.h"
#include "registers/common/people/mailing_address.h"

// SQL for the parties that lists and searches show, by the protocol's letter: A, P, S or C.
namespace Protocollo {

struct SqlParte
{
    QString tabella;
    QString chiave;
    QString nome; // without a number
    QString conNumero; // as windows show it
    QString inStampa;
    QString attenzione;
    QString ordine;
    // The one of his record that he has chosen.
    QString indirizzo;
    QString cap;
    QString citta;
    QString provincia;

    static SqlParte di(const Sessione &sessione, const QString &tipo,
                       IndirizzoPostale::Tipo senzaScelta = IndirizzoPostale::Residenza);
};

} // namespace Protocollo
