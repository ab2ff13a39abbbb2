#pragma once

#include "platform/database/database.h"

// Watches what a connection writes to the register.
class Vedetta
{
public:
    struct Cambio
    {
        enum Tipo { Aggiunta, Tolta, Cambiata };
        Tipo tipo;
        QString tabella;
        QString colonna;
        QString descrizione;
    };

    explicit Vedetta(Database &db);
    Vedetta(const Vedetta &) = delete;
    ~Vedetta();

    std::vector<Cambio> cambi(); // since the last call; work tables don't count

private:
    using Contenuto = std::map<qint64, Record>;
    Contenuto leggi(const QString &tabella);

    Database &m_db;
    Database m_lettore; // sees the register as it was until a write is confirmed
    std::map<QString, Contenuto> m_prima; // of the tables that some statement was prepared to write
};
