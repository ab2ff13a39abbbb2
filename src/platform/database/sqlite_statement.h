#pragma once

#include "platform/database/errors.h"
#include "platform/database/statement.h"

struct sqlite3;
struct sqlite3_stmt;

// The file is no database, or no longer one.
class DatabaseDanneggiato : public ErroreDatabase
{
public:
    explicit DatabaseDanneggiato(const QString &descrizione) : ErroreDatabase(3343, descrizione) { }
};

// Throws what the engine last refused, in the program's own numbers.
[[noreturn]] void segnalaErrore(sqlite3 *motore, const QString &sql = {});
// Runs one or more statements without values.
void eseguiSqlite(sqlite3 *motore, const QByteArray &sql);

// Temporary tables, and the running program's own files: nobody else waits for these.
inline bool soloDiQui(std::string_view database)
{
    return database == "temp" || database == "locale" || database == "coda";
}

class ConnessioneSqlite : public Connessione
{
public:
    ConnessioneSqlite(const QString &percorso, int modo);
    ~ConnessioneSqlite() override;

    std::unique_ptr<Istruzione> prepara(const QString &sql) override;
    qint64 ultimaChiave() const override;
    void inizia(int livello) override;
    void conferma(int livello) override;
    void annulla(int livello) noexcept override;

    sqlite3 *motore() const { return m_motore; }
    // Makes an empty database of a file, however damaged, while others may have it open.
    static void azzera(const QString &percorso);

private:
    static int attendi(void *connessione, int tentativo);

    sqlite3 *m_motore = nullptr;
    QElapsedTimer m_attesa;
    QElapsedTimer m_dallaConferma;
    QElapsedTimer m_dallaPausa;
};

class IstruzioneSqlite : public Istruzione
{
public:
    IstruzioneSqlite(sqlite3 *motore, const QString &sql);
    ~IstruzioneSqlite() override;

    void avvia(std::span<const QVariant> valori) override;
    bool avanti() override;
    void ferma() override;
    int cambiate() const override;

    QVariant valore(int colonna) const override;
    QString testo(int colonna) const override;
    qint64 intero(int colonna) const override;

protected:
    QStringList nomi() const override;

private:
    int lega(int posto, const QVariant &valore); // the engine's answer
    int legaTesto(int posto, const QString &testo);
    sqlite3 *m_motore;
    sqlite3_stmt *m_istruzione = nullptr;
    int m_riprese = 0; // how often the engine has prepared it again for changed tables
    bool m_finita = false;
};
