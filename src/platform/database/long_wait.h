#pragma once

#include <QDeadlineTimer>

struct sqlite3_stmt;

// One call into the engine. Once it has lasted a while the program says so, and the user can stop it: the wait for
// another workstation always, a statement where that leaves nothing half written.
class AttesaLunga
{
public:
    // False once the user has stopped it. It is asked from inside the engine, so it must not run the event loop: a grid
    // that painted, or a timer, would use the connection again.
    using Spia = std::function<bool()>;
    using Accendi = std::function<Spia(const QString &motivo)>;
    static void mostraCon(Accendi accendi, std::chrono::milliseconds dopo = std::chrono::seconds(1)); // on this thread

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
