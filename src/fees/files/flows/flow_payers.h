#pragma once

#include "fees/files/accounts.h"

namespace Quote {

// The classes whose payments a flow can hold: members, companies and, in some editions, trainees.
QStringList classiDelFlusso(const Edizione &edizione);
QString DescrizioneClasse(const Edizione &edizione, const QString &classe);

struct Pagante
{
    Debitore debitore;
    QString nome;
    QString codiceFiscale;
    QString stato;
};
std::optional<Pagante> CaricaAnagraficaScelta(Database &db, const Debitore &debitore);

// By tax code, in capitals. Of several with one code a member comes before a trainee, then the latest registered.
QHash<QString, QList<Pagante>> pagantiPerCodice(const Sessione &sessione);

// The tax codes of the registered and suspended members, by their number in either section.
QMultiHash<qint64, QString> codiciPerPosizione(Database &db);

} // namespace Quote
