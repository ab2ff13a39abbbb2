#pragma once

class Database;

namespace Anni {

// Lets something else happen in the middle of a deed: before one of its statements, when no transaction is open.
class Intermezzo
{
public:
    Intermezzo(Database &db, int istruzione, std::function<void()> cosa);
    Intermezzo(const Intermezzo &) = delete;
    ~Intermezzo(); // at the latest now

private:
    void accadi();
    static int osserva(unsigned, void *questo, void *, void *);

    Database &m_db;
    int m_mancano;
    std::function<void()> m_cosa;
};

} // namespace Anni
