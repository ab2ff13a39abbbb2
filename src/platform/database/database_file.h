#pragma once

class Database;
class LavoroLungo;
class Transazione;

// A database as a whole file. Who calls these holds a UsoEsclusivo, and has no connection to it open. As steps of a
// long work they can be stopped, which leaves the database as it was.
namespace FileDatabase {

// From the copy to the exchange nobody writes into the database: not even who got in because somebody has deleted the
// file of the locks. One that is damaged or missing is no engine's to lock.
class Fermo
{
public:
    explicit Fermo(const QString &percorso);
    Fermo(const Fermo &) = delete;
    ~Fermo();

    const QString &percorso() const { return m_percorso; }
    void finisci();

private:
    const QString m_percorso;
    std::unique_ptr<Database> m_db;
    std::unique_ptr<Transazione> m_scrittura;
};

// It opens and has tables.
bool apribile(const QString &percorso);
// The engine finds no fault in any table or index.
bool integro(const QString &percorso, LavoroLungo *lavoro = nullptr);

// Byte for byte, also of a damaged one; what a killed program left half written is undone first.
void copia(const QString &percorso, const QString &destinazione, LavoroLungo *lavoro = nullptr);
// Writes it without its free pages under a name that no file has.
void compatta(const QString &percorso, const QString &destinazione, LavoroLungo *lavoro = nullptr);
// The same row by row, with indexes made anew. Throws when a row cannot be read: none is given up.
void ricostruisci(const QString &percorso, const QString &destinazione, LavoroLungo *lavoro = nullptr);

// The finished file becomes the database, with the owner and the permissions that this had.
void sostituisci(Fermo &database, const QString &pronto);
// The same with a backup, which stays. Refuses a damaged one. What has to be written into the copy comes before the
// exchange.
void ripristina(Fermo &database, const QString &backup, LavoroLungo *lavoro = nullptr,
                const std::function<void(Database &)> &annota = {});

// A copy of one that others go on using, under a name that no file has. They can save nothing while it is read, so that
// happens in large blocks, and the wait for the disk comes after it. Inside a transaction that has written nothing yet,
// it is what that begins with.
void copiaInUso(Database &db, const QString &destinazione, LavoroLungo *lavoro = nullptr);

} // namespace FileDatabase
