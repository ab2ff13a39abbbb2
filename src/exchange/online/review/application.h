#pragma once

#include "exchange/online/review/comparison.h"

namespace Sorvane {

// What the user's choices make of a comparison.
class Applicazione
{
public:
    explicit Applicazione(const Confronto &confronto); // refuses a chosen value that its column doesn't take

    QString TestoDifferenze() const;
    bool cambia(Storico indirizzo) const;

    // Both inside the caller's transaction, in this order.
    void scrivi() const;
    void RegistraStoricoIndirizzo(Storico indirizzo) const;

private:
    bool accolta(const Differenza &differenza) const;
    bool haRecapito(const QString &codice) const; // once the choices are applied
    qint64 scriviRiga(const Destinazione &destinazione, const Valori &valori) const; // returns its rowid
    qint64 scriviRecapito(const Destinazione &destinazione, const Valori &valori) const;
    void scriviAnagrafica(const QHash<QString, qint64> &recapiti) const;

    const Confronto &m_confronto;
    Database &m_db;
    QSet<int> m_rifiutate; // destinations whose head is refused
    QHash<int, Valori> m_valori; // the accepted differences of each
};

} // namespace Sorvane
