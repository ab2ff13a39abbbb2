#pragma once

#include "registers/common/status/history.h"

// Writes what a member is today where searches and lists find it. Nothing else writes stato_attuale or the states of
// ragioniere: whoever saves an event calls ricostruisci() in the same transaction.
class clsStatus
{
public:
    explicit clsStatus(const Sessione &sessione) : m_sessione(sessione), m_db(sessione.db) { }

    // For one member or for the whole register. False when events name a member who isn't there; the others are done.
    bool ricostruisci(int cdMatr = 0);

    // Of the last rebuild: a line for each anomaly and for each member whose status changed.
    QString Warnings() const { return m_avvisi.join(u'\n'); }
    int ContaCambiStatoAttuale() const { return int(m_cambiati.size()); }
    const std::set<int> &cambiati() const { return m_cambiati; } // their keys

    struct Situazione
    {
        QString stati; // "IS-SO-CA"
        QDate giorno;
        bool elencoSpeciale = false;
        QDate cancellatiDal; // those cancelled before are left out
        bool perDelibera = false; // an event counts from its own date, not from its effective one
        int nrAlbo = 0; // the events of one register alone
    };
    // Fills the table with one row for each member who had one of the states on that day.
    void CoerenzaStatoAttualeAlboElenco(const QString &tabella, const Situazione &situazione);

private:
    bool scriviStatoAttuale(const std::vector<Storia> &storie, int cdMatr);
    void annota(int cdMatr, bool elencoSpeciale, const QString &cambio);
    void scriviRagioniere(const std::vector<Storia> &storie, int cdMatr);

    const Sessione &m_sessione;
    Database &m_db;
    QStringList m_avvisi;
    std::set<int> m_cambiati;
};
