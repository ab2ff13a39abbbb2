#pragma once

#include "platform/values/waiting.h"

#include <QSqlDatabase>

#include <chrono>
#include <thread>

// The thread on which an ODBC driver works. No driver can be trusted to give up on a server that has gone silent, so
// the caller does, or the user before him: the line is then lost for good, and the thread closes it whenever the driver
// lets go. As work may outlive its caller, it must own all that it touches.
class LineaOdbc
{
public:
    explicit LineaOdbc(std::chrono::seconds limite);
    LineaOdbc(const LineaOdbc &) = delete;
    ~LineaOdbc();

    // Returns or throws what the work does.
    template<class Lavoro> auto chiedi(Lavoro lavoro) { return chiedi(std::move(lavoro), m_limite); }
    template<class Lavoro> auto chiedi(Lavoro lavoro, std::chrono::milliseconds limite)
    {
        using Esito = std::invoke_result_t<Lavoro, QSqlDatabase &>;
        esigiViva();
        const auto compito = std::make_shared<std::packaged_task<Esito(QSqlDatabase &)>>(
            [guasto = m_guasto, lavoro = std::move(lavoro)](QSqlDatabase &connessione) {
                if (*guasto)
                    std::rethrow_exception(*guasto);
                return lavoro(connessione);
            });
        std::future<Esito> risposta = compito->get_future();
        affida([compito](QSqlDatabase &connessione) { (*compito)(connessione); });
        m_persa = !risponde(risposta, limite);
        esigiViva();
        return risposta.get();
    }
    // Doesn't wait. The work must not throw.
    void affida(std::function<void(QSqlDatabase &)> lavoro);
    // Doesn't wait either. What it throws is thrown in place of all work that is asked for later, until the rollback.
    void anticipa(std::function<void(QSqlDatabase &)> lavoro);
    void annulla();

    bool inTransazione = false;

private:
    struct Coda;

    // A slow answer is no reason yet for a window.
    template<class T> static bool risponde(const std::future<T> &risposta, std::chrono::milliseconds limite)
    {
        annunciaAttesa();
        const QDeadlineTimer scadenza(limite);
        return risposta.wait_for(std::min(limite, std::chrono::milliseconds(500))) == std::future_status::ready
               || arrivaInTempo(risposta, u"In attesa del server ..."_s, scadenza);
    }
    static void servi(const std::shared_ptr<Coda> &coda);
    void esigiViva() const;

    const std::chrono::seconds m_limite;
    const std::shared_ptr<Coda> m_coda;
    const std::shared_ptr<std::exception_ptr> m_guasto = std::make_shared<std::exception_ptr>(); // the thread's alone
    std::future<void> m_chiusa;
    std::thread m_thread;
    bool m_persa = false;
};
