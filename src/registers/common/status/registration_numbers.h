#pragma once

#include "core/session.h"

// The numbers of one register, or those of a section in it. A number once given stays taken: old applications and
// letters still name its owner by it.
class NumeriIscrizione
{
public:
    // The section matters where section B is numbered from 10001 on.
    static NumeriIscrizione delRegistro(const Sessione &sessione, int nrAlbo, const QString &sezione = {});
    static NumeriIscrizione dellElencoSpeciale(const Sessione &sessione, int nrAlbo);
    static NumeriIscrizione dellaSezione(const Sessione &sessione, int nrAlbo, const QString &sezione);

    // The highest plus one, moved up to one that nobody has.
    int prossimo() const;
    bool usato(int numero, int cdMatr) const; // by somebody else

private:
    NumeriIscrizione(Database &db, Condizione propri, Condizione dati)
        : m_db(db), m_propri(std::move(propri)), m_dati(std::move(dati))
    {
    }

    Database &m_db;
    Condizione m_propri; // numbers that the highest is taken from
    Condizione m_dati; // numbers taken, with cd_matr
};
