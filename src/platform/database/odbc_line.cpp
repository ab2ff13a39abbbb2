/*
 * Runs database work on a thread of its own, in the order it was queued. Callers add functions to
 * a queue; servi takes them one at a time and hands each the connection, which it opens and closes
 * on that thread. Both sides share ownership of the queue, so a detached thread can still use it
 * once the LineaOdbc is gone.
 */
#include "platform/database/odbc_line.h"

#include "platform/database/errors.h"
#include "platform/values/loose_thread.h"

#include <QUuid>

#include <condition_variable>
#include <deque>

struct LineaOdbc::Coda
{
    std::mutex mutex;
    std::condition_variable arrivato;
    std::deque<std::function<void(QSqlDatabase &)>> lavori; // an empty one is the last
    std::promise<void> chiusa;

    std::function<void(QSqlDatabase &)> prossimo()
    {
        std::unique_lock blocco(mutex);
        arrivato.wait(blocco, [this] { return !lavori.empty(); });
        auto lavoro = std::move(lavori.front());
        lavori.pop_front();
        return lavoro;
    }
};

LineaOdbc::LineaOdbc(std::chrono::seconds limite)
    : m_limite(limite),
      m_coda(std::make_shared<Coda>()),
      m_chiusa(m_coda->chiusa.get_future()),
      m_thread(ThreadLiberi::avvia([coda = m_coda] { servi(coda); }))
{
}

LineaOdbc::~LineaOdbc()
{
    // Work queued earlier still runs before this empty one ends the loop.
    affida({});
    if (!m_persa && risponde(m_chiusa, m_limite))
        m_thread.join();
    else
        m_thread.detach();
}

void LineaOdbc::affida(std::function<void(QSqlDatabase &)> lavoro)
{
    {
        const std::lock_guard blocco(m_coda->mutex);
        m_coda->lavori.push_back(std::move(lavoro));
    }
    m_coda->arrivato.notify_one();
}

void LineaOdbc::anticipa(std::function<void(QSqlDatabase &)> lavoro)
{
    affida([guasto = m_guasto, lavoro = std::move(lavoro)](QSqlDatabase &connessione) {
        try {
            // Once a BEGIN has failed, say, the writes queued behind it are skipped and the first
            // error is kept.
            if (!*guasto)
                lavoro(connessione);
        } catch (...) {
            *guasto = std::current_exception();
        }
    });
}

void LineaOdbc::annulla()
{
    // Queued through affida because anticipa would skip the rollback after a failure.
    affida([guasto = m_guasto](QSqlDatabase &connessione) {
        connessione.rollback();
        *guasto = nullptr;
    });
}

void LineaOdbc::servi(const std::shared_ptr<Coda> &coda)
{
    const QString nome = QUuid::createUuid().toString();
    {
        // The inner block destroys this handle before removeDatabase, which needs the connection
        // to be out of use.
        QSqlDatabase connessione = QSqlDatabase::addDatabase(u"QODBC"_s, nome);
        while (const auto lavoro = coda->prossimo())
            lavoro(connessione);
        connessione.close();
    }
    QSqlDatabase::removeDatabase(nome);
    coda->chiusa.set_value();
}

void LineaOdbc::esigiViva() const
{
    if (m_persa)
        throw ErroreDatabase(3146, u"Il server non risponde: il collegamento è stato interrotto"_s);
}
