#pragma once

#include "fees/files/roll/cnc_export.h"
#include "platform/values/fixed_record.h"

namespace Quote {

// The records of a CNC file with its one roll, and their counts. A "ruolo" is a due with its member.
class FileCNC
{
public:
    FileCNC(const ParametriCNC &parametri, QDate oggi, const Record &primoRuolo);

    void aggiungiPersona(const Record &ruolo, const QString &codiceComune);
    void aggiungiArticoli(const Record &ruolo); // the due, and the expenses of collecting it
    int persone() const { return m_persone; }
    QByteArray concludi();

private:
    void scrivi(const Tracciato &tracciato, const QVariantMap &valori);
    void scriviArticolo(int cdMatr, const QString &tributo, Euro importo, const QString &descrizione);

    const ParametriCNC &m_parametri;
    QByteArray m_contenuto;
    int m_record = 0;
    int m_persone = 0;
    int m_articoli = 0;
    Euro m_totale;
};

} // namespace Quote
