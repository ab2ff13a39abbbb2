/*
 * Times the publication of members' data to a test web service: a hundred marked members over a
 * slow line, then everybody, without and with the dues. Each measurement sets up its own service,
 * which also reads the options, then marks members if need be and runs the synchronization. The
 * slow line is a small relay put between the program and the server by changing the port in the
 * connection settings. The marks are noted at the start and put back at the end.
 */
#include "benchmark.h"
#include "core/setting_names.h"
#include "exchange/online/publish/run.h"
#include "support/test_online_service.h"
#include "support/test_server.h"

// Against a server on this machine, so by the clock.
namespace {

// Leads to a server on this machine as if it stood in another town: an answer comes 20 ms after the question.
class StradaLunga
{
public:
    explicit StradaLunga(const QString &portaVicina)
    {
        m_server.avvia(u"/usr/bin/python3"_s,
                       {m_server.scrivi(u"strada.py"_s, strada), QString::number(m_server.porta()), portaVicina});
    }
    quint16 porta() const { return m_server.porta(); }

private:
    // Each way takes 10 ms, which makes the 20 for question and answer. Pieces are sent on by
    // timer while the reading continues, so one on its way doesn't hold up the next. The closing
    // waits 20 ms, longer than the data, or the last piece would be cut off.
    static inline const QString strada = uR"py(
import asyncio, sys

port, near = map(int, sys.argv[1:])

async def carry(reader, writer):
    loop = asyncio.get_running_loop()
    while data := await reader.read(1 << 20):
        loop.call_later(0.01, writer.write, data)
    loop.call_later(0.02, writer.close)

async def lead(reader, writer):
    answers, questions = await asyncio.open_connection("127.0.0.1", near)
    await asyncio.gather(carry(reader, questions), carry(answers, writer))

async def main():
    async with await asyncio.start_server(lead, "127.0.0.1", port) as server:
        await server.serve_forever()

asyncio.run(main())
)py"_s;
    ServerProva m_server;
};

const QString dati = u"FlgTitoloDiStudio FlgSezioneSettore FlgOccupazione FlgAttivitaSpecifiche"_s;
const QString datiEQuote = dati + u" flgQuoteAttivaCaricamento"_s;

// Leaves the register's marks and settings as it found them.
class Servizio
{
public:
    explicit Servizio(Banco &banco) : m_banco(banco), m_sessione(banco.sessione) { }
    ~Servizio()
    {
        // When nobody was marked the list is empty; SQLite takes IN () as false, and all marks are
        // cleared.
        segna(u"cd_matr IN (%1)"_s.arg(m_segnati));
        m_banco.db.eseguiTutti(u"DELETE FROM VekGenerali WHERE Nome LIKE 'Sorvane%'; DELETE FROM SorvaneInviate"_s);
    }

    void nuovo(const QString &opzioni)
    {
        m_web.emplace(m_sessione, opzioni);
        m_opzioni = Sorvane::LeggiOpzioni(Sorvane::clsSorvane(m_sessione), m_banco.dialogo); // when the window opens
    }
    // Needs nuovo first, for the connection. The relay is given the port found there, and its own
    // port takes that place in the setting; connections opened from this setting then go the long
    // way.
    void allontana()
    {
        static const QRegularExpression porta(u"Port=(\\d+)"_s);
        QString connessione = m_web->connessione;
        m_strada.emplace(porta.match(connessione).captured(1));
        connessione.replace(porta, u"Port=%1"_s.arg(m_strada->porta()));
        connessione += u";UseServerSidePrepare=0"_s; // one answer for a new statement, as SQL Server's driver takes
        m_sessione.impostazioni.imposta(Impostazioni::SorvaneCnnDirectory, connessione);
    }
    void segna(const QString &quali)
    {
        // The condition itself is the new value, 1 or 0, so members outside it lose their mark.
        // Rows that already have the right value are not written.
        m_banco.db.esegui(u"UPDATE ragioniere SET fl_web = (%1) WHERE fl_web <> (%1)"_s.arg(quali));
    }
    void giro(bool tutte)
    {
        Sorvane::Spettatore nessuno;
        Sorvane::Sincronizzazione(m_sessione, {.opzioni = m_opzioni, .tutte = tutte}, nessuno);
        m_banco.dialogo.detti();
    }

private:
    Banco &m_banco;
    Sessione m_sessione;
    // Read while the object is built, before any mark changes; it uses m_banco, which must
    // therefore be declared earlier.
    const QString m_segnati =
        m_banco.db.valore(u"SELECT group_concat(cd_matr) FROM ragioniere WHERE fl_web"_s).toString();
    std::optional<SorvaneProva> m_web;
    Sorvane::Opzioni m_opzioni;
    std::optional<StradaLunga> m_strada;
};

const Misurazione segnati(u"sorvane: iscritti segnati", [](Banco &banco) {
    Servizio servizio(banco);
    servizio.nuovo(datiEQuote);
    const QString cento = u"cd_matr IN (SELECT cd_matr FROM ragioniere WHERE cd_stato_attuale = 'IS' LIMIT 100)"_s;
    servizio.segna(cento);
    // One round close by and not timed, so that the measured ones find these members already
    // published. They are marked again before each run.
    servizio.giro(false);
    servizio.allontana();
    banco.misura(u"Sorvane: 100 iscritti segnati, a 20 ms dal server"_s, [&] { servizio.giro(false); }, 2000,
                 {.orologio = true, .prima = [&] { servizio.segna(cento); }});
});

// A first publication can't be repeated on the same service, so there is one run.
const Banco::Regola unaVolta{.orologio = true, .volte = 1};

const Misurazione tutti(u"sorvane: pubblicazione dei dati", [](Banco &banco) {
    Servizio servizio(banco);
    servizio.nuovo(dati);
    banco.misura(
        u"Sorvane: prima pubblicazione di tutti"_s, [&] { servizio.giro(true); }, 90000, unaVolta);
});

const Misurazione conQuote(u"sorvane: pubblicazione con gli estratti conto", [](Banco &banco) {
    Servizio servizio(banco);
    servizio.nuovo(datiEQuote);
    // The second round needs the first: it sends everybody again to a service that already has
    // them.
    for (const QString &quale : {u"prima pubblicazione"_s, u"di nuovo tutti"_s})
        banco.misura(
            u"Sorvane: %1, con le quote"_s.arg(quale), [&] { servizio.giro(true); }, 240000, unaVolta);
});

} // namespace
