#pragma once

#include <QStringList>

class Database;
struct sqlite3_context;
struct sqlite3_value;

// Lets the engine fail in the middle of a deed.
class Cedimento
{
public:
    explicit Cedimento(Database &db);

    // From now on the write of that number fails (1 is the next row); 0: none.
    void alla(int scrittura);
    bool avvenuto() const { return m_avvenuto; }
    int scritture() const { return m_scritture; } // so far

    // The tables of what has been committed since the beginning, or since it was last said to stay.
    QString restano() const { return m_confermate.join(u' '); }
    void resti() { m_confermate.clear(); }

private:
    static void scrive(sqlite3_context *contesto, int, sqlite3_value **valori);

    int m_mancano = 0;
    int m_scritture = 0;
    bool m_avvenuto = false;
    QStringList m_scritte; // in the open transaction
    QStringList m_confermate;
};
