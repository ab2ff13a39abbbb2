#pragma once

#include "fees/files/orders/dues_export.h"

namespace Quote {

// A row of qImportiMav with its debtor, as the bank gets him.
struct OrdineMav
{
    QString classe;
    int cdMatr = 0;
    QString rata; // where each instalment is an order of its own
    Euro importo;
    QDate scadenza;
    QDate creazione;
    qint64 disposizione = 0; // the highest key among its dues

    QString nominativo; // as the register has it
    QString nome;
    QString codiceFiscale;
    QString via;
    QString cap;
    QString comune; // with the province
    QString iscrizione;
    QString email;
    QString pec;
};

// The orders of one class, in the order of the file.
std::vector<OrdineMav> ordiniMav(const Sessione &sessione, const QString &classe, int tipoIndirizzo);

// "Forlì" is "Forli'".
QString SostituisciAccentate(const QString &testo);

} // namespace Quote
