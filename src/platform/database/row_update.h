#pragma once

#include "platform/database/database.h"

// Another workstation has written the same data since the user read them.
class CambiatoNelFrattempo : public Errore
{
public:
    explicit CambiatoNelFrattempo(const QStringList &valori);
};

// Writes what the user has changed in a row that he has read, and nothing else. Where somebody else changed the same
// columns meanwhile it writes nothing and throws CambiatoNelFrattempo; "letta" then holds what stands there now, so
// that a second try is a decision.
void aggiornaLetta(Database &db, const QString &tabella, Record &letta, const QVariantMap &cambiati,
                   const Condizione &dove);

// After one of an owner's rows is gone: the others are numbered 1, 2, 3 ... again.
void rinumera(Database &db, const QString &tabella, const Condizione &dove, const QString &numero = u"progressivo"_s);
