#pragma once

#include "core/session.h"

// The further data of a member: titles, other registers, special qualifications, notes.
namespace AltriDati {

// The next law-818 code: province of the college, his registration number, then the letter that the office's codes have
// ("P" for the first one) and a number counted over all members.
QString prossimoCodice818(const Sessione &sessione, const Record &iscritto);

// False when another member has the law-818 code that is to be written; then nothing is.
bool salva(const Sessione &sessione, Record &letto, const QVariantMap &cambiati);

} // namespace AltriDati
