#pragma once

#include <QDeadlineTimer>

struct sqlite3;
struct sqlite3_stmt;

// One call into the engine. Once it has lasted a while the program says so, and the user can stop it: the wait for
// another workstation, and a statement where that leaves nothing half written. Once his action has saved or sent
// something, the rest of it is only shown: told "interrotta" or "riprovare", he would do it a second time.
class AttesaLunga
{
public:
    // False once the user has stopped it. It is asked from inside the engine, so it must not run the event loop: a grid
    // that painted, or a timer, would use the connection again.
    using Spia = std::function<bool()>;
    using Accendi = std::function<Spia(const QString &motivo, bool fermabile)>;
    static void mostraCon(Accendi accendi, std::chrono::milliseconds dopo = std::chrono::seconds(1)); // on this thread

    static void nuovaAzione(); // with each key and click
    static void daPortareAFine(); // after what can't be taken back, like a message that has left
    static bool giaCompiuto();
    // Does that at each commit on this connection that has changed a table which counts.
    using Conta = bool (*)(std::string_view file, std::string_view tabella);
    static void sorveglia(sqlite3 *motore, Conta conta);

    explicit AttesaLunga(sqlite3_stmt *istruzione = nullptr);
    AttesaLunga(const AttesaLunga &) = delete;
    ~AttesaLunga();

    // For the engine's handlers: False to give up.
    static bool lavoraAncora();
    static bool aspettaAncora();

private:
    bool prosegue(QStringView motivo) noexcept;

    sqlite3_stmt *const m_istruzione;
    AttesaLunga *const m_esterna;
    std::optional<QDeadlineTimer> m_sguardo; // a short call never reads the clock
    Spia m_spia;
};

// While it lives nobody on this thread waits for another workstation: DatabaseOccupato comes at once.
class SenzaAspettare
{
public:
    SenzaAspettare();
    SenzaAspettare(const SenzaAspettare &) = delete;
    ~SenzaAspettare();
};
