#pragma once

#include "platform/database/rows.h"

#include <span>

// A prepared statement and, while it runs, its current row. Each engine has its own.
class Istruzione
{
public:
    explicit Istruzione(const QString &sql) : m_sql(sql) { }
    Istruzione(const Istruzione &) = delete;
    virtual ~Istruzione() = default;

    virtual void avvia(std::span<const QVariant> valori) = 0;
    virtual bool avanti() = 0; // to the next row; false after the last one
    virtual void ferma() = 0; // ready for the next time
    virtual int cambiate() const = 0; // rows, by the last run

    virtual QVariant valore(int colonna) const = 0;
    virtual QString testo(int colonna) const { return valore(colonna).toString(); }
    virtual qint64 intero(int colonna) const { return valore(colonna).toLongLong(); }
    virtual bool importiInEuro() const { return false; } // else in cents

    const QString &sql() const { return m_sql; }
    const std::shared_ptr<const Colonne> &colonne()
    {
        if (!m_colonne)
            m_colonne = std::make_shared<const Colonne>(nomi(), importiInEuro());
        return m_colonne;
    }

protected:
    virtual QStringList nomi() const = 0;
    void dimenticaColonne() { m_colonne.reset(); } // the tables have changed

private:
    const QString m_sql;
    std::shared_ptr<const Colonne> m_colonne;
};

inline QVariant Riga::leggi(int posizione) const
{
    return m_istruzione.valore(posizione);
}
inline QString Riga::leggiTesto(int posizione) const
{
    return m_istruzione.testo(posizione);
}
inline qint64 Riga::leggiIntero(int posizione) const
{
    return m_istruzione.intero(posizione);
}
inline bool Riga::importiInEuro() const
{
    return m_istruzione.importiInEuro();
}
inline int Riga::cerca(QStringView nome) const
{
    return m_istruzione.colonne()->posizione(nome);
}
inline std::shared_ptr<const Colonne> Riga::forma() const
{
    return m_istruzione.colonne();
}

// An open line to an engine.
class Connessione
{
public:
    Connessione() = default;
    Connessione(const Connessione &) = delete;
    virtual ~Connessione() = default;

    virtual std::unique_ptr<Istruzione> prepara(const QString &sql) = 0;
    virtual qint64 ultimaChiave() const = 0;
    // Transactions; those inside another one have a level above 0.
    virtual void inizia(int livello) = 0;
    virtual void conferma(int livello) = 0;
    virtual void annulla(int livello) noexcept = 0;
};
