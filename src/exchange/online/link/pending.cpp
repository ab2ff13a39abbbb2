#include "exchange/online/link/pending.h"

#include "core/setting_names.h"
#include "exchange/online/link/options.h"
#include "platform/values/loose_thread.h"

#include <future>

namespace Sorvane {

namespace {

using namespace std::chrono_literals;

struct SulServer
{
    explicit SulServer(const clsSorvane &servizio) : opzioni(servizio)
    {
        const auto conta = [&](const QString &segno) {
            return servizio.Cnn()
                .valore(u"SELECT COUNT(*) FROM Anagrafica WHERE CodCliente = ? AND %1 <> 0"_s.arg(segno),
                        servizio.CodCliente())
                .toInt();
        };
        anagrafiche = conta(u"flgModificato"_s);
        foto = conta(u"flgFotoAggiornata"_s);
    }

    OpzioniCliente opzioni;
    int anagrafiche = 0;
    int foto = 0;
};

struct DaPubblicare
{
    QString opzione; // empty: always
    QString sql;
    QString testo;
};

const DaPubblicare daPubblicare[] = {
    {{},
     u"SELECT COUNT(*) FROM ragioniere WHERE fl_web AND (cd_stato_attuale <> '' OR cd_stato_elenco <> '')"_s,
     u" anagrafiche da aggiornare sul Web"_s},
    {u"FlgPraticanti"_s, u"SELECT COUNT(*) FROM praticante WHERE fl_web AND cd_stato_corr <> ''"_s,
     u" praticanti da aggiornare sul Web"_s},
    {u"FlgStp"_s, u"SELECT COUNT(*) FROM associati WHERE fl_web AND cd_stato_attuale <> ''"_s,
     u" STP da aggiornare sul Web"_s},
    {u"FlgStudiAssociati"_s, u"SELECT COUNT(*) FROM associati WHERE fl_web AND COALESCE(cd_stato_attuale, '') = ''"_s,
     u" studi associati da aggiornare sul Web"_s},
    {u"FlgGruppi"_s, u"SELECT COUNT(*) FROM gruppi WHERE fl_web"_s, u" gruppi/commissioni da aggiornare sul Web"_s},
};

QString avviso(const Sessione &sessione, const SulServer &server)
{
    const auto riga = [](int quanti, const QString &testo) {
        return quanti > 0 ? QString::number(quanti) + testo + u"\r\n"_s : QString();
    };
    const auto segnala = [&](const QString &testo) { sessione.dialogo.avvisa(testo); };
    QString righe = riga(server.anagrafiche, u" anagrafiche da scaricare dal Web"_s)
                    + riga(server.foto, u" foto da scaricare dal Web"_s);
    for (const DaPubblicare &tipo : daPubblicare) {
        if (tipo.opzione.isEmpty() || server.opzioni.LeggiOpzione(tipo.opzione, segnala).value_or(0) != 0)
            righe += riga(sessione.db.valore(tipo.sql).toInt(), tipo.testo);
    }
    return righe;
}

} // namespace

QString avvisoSorvane(const Sessione &sessione, const clsSorvane &servizio)
{
    return avviso(sessione, SulServer(servizio));
}

std::optional<QString> ControllaSorvane(const Sessione &sessione)
{
    if (sessione.impostazioni(Impostazioni::Sorvane) == 0)
        return std::nullopt;
    // A driver bounds neither a query nor several attempts together. The thread shares nothing, so it can be left.
    std::packaged_task domanda([accesso = Accesso::di(sessione)] { return SulServer(clsSorvane(accesso, 2s)); });
    std::future<SulServer> risposta = domanda.get_future();
    std::thread lavoro = ThreadLiberi::avvia(std::move(domanda));
    if (risposta.wait_for(2800ms) != std::future_status::ready) {
        lavoro.detach();
        throw Rifiuto(u"Si è verificato un errore sulla connessione al database Sorvane: il server non risponde."_s);
    }
    lavoro.join();
    return avviso(sessione, risposta.get());
}

void ControllaSorvaneSoggetto(const Sessione &sessione, const QString &CodTipoSoggetto, int IdAlbo)
{
    if (sessione.impostazioni(Impostazioni::Sorvane) == 0)
        return;
    const clsSorvane servizio(sessione);
    esigi(
        !servizio.Cnn().esiste(u"SELECT 1 FROM Soggetto WHERE CodCliente = ? AND IdAlbo = ? AND CodTipoSoggetto = ?"_s,
                               servizio.CodCliente(), IdAlbo, CodTipoSoggetto),
        u"Attenzione, non è consentito l'eliminazione dell'anagrafica pubblicata su Sorvane!\r\n"
        "Procedere prima con la data di cancellazione."_s);
}

void controllaStudio(const Sessione &sessione, int gruppo)
{
    const bool stp =
        sessione.db.esiste(u"SELECT 1 FROM associati WHERE cd_gruppo = ? AND cd_stato_attuale <> ''"_s, gruppo);
    ControllaSorvaneSoggetto(sessione, stp ? u"T"_s : u"S"_s, gruppo);
}

} // namespace Sorvane
