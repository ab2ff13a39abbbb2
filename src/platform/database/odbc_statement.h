#pragma once

#include "platform/database/statement.h"

#include <QSqlDatabase>
#include <QSqlQuery>

// A database server of somebody else's.
class ConnessioneOdbc : public Connessione
{
public:
    ConnessioneOdbc(const QString &descrizione, std::chrono::seconds attesa);
    ~ConnessioneOdbc() override;

    std::unique_ptr<Istruzione> prepara(const QString &sql) override;
    qint64 ultimaChiave() const override;
    void inizia(int livello) override;
    void conferma(int livello) override;
    void annulla(int livello) noexcept override;

private:
    const QString m_nome;
    QSqlDatabase m_connessione;
};

class IstruzioneOdbc : public Istruzione
{
public:
    IstruzioneOdbc(const QSqlDatabase &connessione, const QString &sql);

    void avvia(std::span<const QVariant> valori) override;
    bool avanti() override;
    void ferma() override { m_query.finish(); }
    int cambiate() const override { return m_query.numRowsAffected(); }
    QVariant valore(int colonna) const override;
    bool importiInEuro() const override { return true; }

protected:
    QStringList nomi() const override;

private:
    QSqlQuery m_query;
};
