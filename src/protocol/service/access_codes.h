#pragma once

#include "core/session.h"

// The codes that guard the protocol's hidden commands.
namespace Protocollo {

struct CodiceDiAccesso
{
    Testuale impostazione;
    QString titolo;
    bool doppione = false; // another one opens the same: it is only shown where it is set
};
const std::vector<CodiceDiAccesso> &codiciDiAccesso();

// In the clear; empty when it is not set, or the key that protected it is lost.
QString leggiCodice(const Sessione &sessione, const Testuale &codice);
void salvaCodice(const Sessione &sessione, const Testuale &codice, const QString &testo);

// Asks for one of the codes that open this, and refuses a wrong one. While there is none, an administrator chooses the
// first.
void chiediAccesso(const Sessione &sessione, const QString &cosa, std::initializer_list<Testuale> codici);

} // namespace Protocollo
