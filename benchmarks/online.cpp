#include "benchmark.h"
#include "exchange/online/publish/run.h"
#include "support/test_online_service.h"

// Against a server on this machine, so by the clock.
static const Misurazione sorvane(u"sorvane", [](Banco &banco) {
    Sessione sessione = banco.sessione;
    const auto segna = [&](const QString &quali) {
        banco.db.esegui(u"UPDATE ragioniere SET fl_web = (%1) WHERE fl_web <> (%1)"_s.arg(quali));
    };
    const QString segnati = banco.db.valore(u"SELECT group_concat(cd_matr) FROM ragioniere WHERE fl_web"_s).toString();
    const auto allaFine = qScopeGuard([&] {
        segna(u"cd_matr IN (%1)"_s.arg(segnati));
        banco.db.esegui(u"DELETE FROM VekGenerali WHERE Nome LIKE 'Sorvane%'"_s);
    });
    const auto giro = [&](bool tutte) {
        Sorvane::Spettatore nessuno;
        const Sorvane::Opzioni opzioni = Sorvane::LeggiOpzioni(Sorvane::clsSorvane(sessione), banco.dialogo);
        Sorvane::Sincronizzazione(sessione, {.opzioni = opzioni, .tutte = tutte}, nessuno);
        banco.dialogo.detti();
    };
    std::optional<SorvaneProva> web;
    const auto vuoto = [&](const QString &opzioni) {
        return Banco::Regola{.orologio = true, .prima = [&, opzioni] { web.emplace(sessione, opzioni); }};
    };
    const QString dati = u"FlgTitoloDiStudio FlgSezioneSettore FlgOccupazione FlgAttivitaSpecifiche"_s;
    banco.misura(
        u"Sorvane: prima pubblicazione di tutti"_s, [&] { giro(true); }, 90000, vuoto(dati));
    banco.misura(
        u"Sorvane: la stessa con le quote"_s, [&] { giro(true); }, 240000,
        vuoto(dati + u" flgQuoteAttivaCaricamento"_s));
    banco.misura(u"Sorvane: di nuovo tutti, con le quote"_s, [&] { giro(true); }, 240000, {.orologio = true});
    const QString cento = u"cd_matr IN (SELECT cd_matr FROM ragioniere WHERE cd_stato_attuale = 'IS' LIMIT 100)"_s;
    banco.misura(u"Sorvane: 100 iscritti segnati, con le quote"_s, [&] { giro(false); }, 2000,
                 {.orologio = true, .prima = [&] { segna(cento); }});
});
