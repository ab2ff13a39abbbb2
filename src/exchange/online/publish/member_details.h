#pragma once

#include "exchange/online/publish/known_rows.h"
#include "exchange/online/publish/pass.h"

namespace Sorvane {

// The rows that hang from a member on the service: addresses, consents, titles, sections, what he has declared.
class RigheDipendenti
{
public:
    explicit RigheDipendenti(Giro &giro); // reads the tenant's profiles and lists, so after SincronizzaTabelle

    struct Lette
    {
        std::vector<std::pair<QString, std::vector<Valori>>> tabelle; // only those that are replaced
        QString indirizzoPredefinito; // "1" to "3" when his post goes to one of the other addresses
        RigheInLinea daAnnotare; // what of it a member may change there
    };
    // Tells the user what has no place on the service; refuses a date that can't be.
    Lette leggi(const Record &iscritto) const;
    struct DaScrivere
    {
        const Lette *lette = nullptr;
        int IDAnagrafica = 0;
        bool nuovo = false;
    };
    void scrivi(const std::vector<DaScrivere> &tutti) const; // of several members in as few statements as for one

private:
    using Codici = QMultiHash<QString, int>; // the service's ids by our keys

    Codici codici(const QString &sql, const QVariantList &valori) const;
    std::vector<Valori> indirizzi(int cdMatr, QString &predefinito) const;
    std::vector<Valori> consensi(int cdMatr) const;
    std::vector<Valori> titoli(int cdMatr, std::vector<Valori> &daAnnotare) const;
    std::vector<Valori> settori(const Record &iscritto) const;
    QDate iscrizioneInSezione(int cdMatr, const QString &sezione) const;
    std::vector<Valori> altriDati(int cdMatr, std::vector<Valori> &daAnnotare) const;
    std::optional<int> cerca(const Codici &codici, const QString &chiave, const QString &errore) const;

    Giro &m_giro;
    QString m_tipoAttivita;
    QVariantList m_profili; // that the register knows: what he has said under another one stays
    Codici m_titoli;
    Codici m_occupazioni;
    Codici m_attivita;
};

} // namespace Sorvane
