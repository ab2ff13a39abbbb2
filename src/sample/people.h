#pragma once

#include "sample/chance.h"

class Database;

struct Comune
{
    QString codice; // as in the tax code
    QString nome;
    QString cap;
    QString provincia;
};

struct Domicilio
{
    QString indirizzo;
    Comune comune;
    QString telefono;
};

// Somebody who does not exist.
struct Persona
{
    QString cognome;
    QString nome;
    bool donna = false;
    QDate nascita;
    Comune natoA;
    QString codiceFiscale;
    Domicilio casa;
    QString email;
    QString pec;

    QString sesso() const { return donna ? u"F"_s : u"M"_s; }
};

// Invents people: common names, real municipalities, addresses and numbers that reach nobody.
class Anagrafe
{
public:
    Anagrafe(Database &db, Caso &caso, const QString &provincia);

    Persona persona(QDate nascita);
    Domicilio recapito();
    QString partitaIva();

private:
    Caso &m_caso;
    std::vector<Comune> m_italia;
    std::vector<Comune> m_provincia;
    Comune m_capoluogo;
    QSet<QString> m_codiciDati; // no two people share a tax code
};
