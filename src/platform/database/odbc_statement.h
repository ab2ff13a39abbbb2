#pragma once

#include "platform/database/statement.h"

class LineaOdbc;

// A database server of somebody else's. Once we are in, each answer may take eight times what the login may; after one
// that doesn't come, every call throws.
class ConnessioneOdbc : public Connessione
{
public:
    ConnessioneOdbc(const QString &descrizione, std::chrono::seconds attesa);

    std::unique_ptr<Istruzione> prepara(const QString &sql) override;
    qint64 ultimaChiave() const override;
    void inizia(int livello) override;
    void conferma(int livello) override;
    void annulla(int livello) noexcept override;

private:
    const std::shared_ptr<LineaOdbc> m_linea;
    bool m_postgres = false;
};
