#include "exchange/online/window/online_service.h"

#include "core/notices.h"
#include "core/report_error.h"
#include "core/unattended.h"
#include "exchange/online/link/declared_keys.h"
#include "exchange/online/link/pending.h"
#include "exchange/online/photos/photo_exchange.h"
#include "exchange/online/self_certification/import.h"
#include "prints/data/report_printing.h"

namespace Sorvane {

namespace {

// The main window is not kept waiting by a box either. A server that is silent now may answer when the user asks.
const SegnaleMenu segnale(u"Sorvane", [](const Sessione &sessione) -> SegnaleMenu::Stato {
    try {
        const std::optional<QString> avviso = ControllaSorvane(sessione);
        const QString testo = avviso.value_or(QString()).trimmed();
        return {.abilitata = avviso.has_value(), .daVedere = !testo.isEmpty(), .suggerimento = testo};
    } catch (const Errore &errore) {
        const QString testo = QString::fromUtf8(errore.what());
        if (!sessione.dialogo.avvisi().contains(testo))
            sessione.dialogo.avvisa(testo);
        return {.suggerimento = testo};
    }
});

const CompitoAutomatico compito(Turno::Sincronizzazione, [](const Sessione &sessione) {
    sessione.dialogo.mostra(u"Sincronizzazione Sorvane"_s);
    Spettatore nessuno;
    const Opzioni opzioni = Servizio::leggi(sessione).opzioni;
    const Sito sito =
        (opzioni.FlFoto || opzioni.FlFotoAgg) && VerificaSitoFtp(sessione).get() ? Sito::Interno : Sito::Pubblico;
    Sincronizzazione(sessione, {.opzioni = opzioni, .estensioni = estensioni(sessione, sito)}, nessuno);
});

} // namespace

Servizio Servizio::leggi(const Sessione &sessione)
{
    Collegamento collegamento(sessione);
    return leggi(sessione, collegamento);
}

Servizio Servizio::leggi(const Sessione &sessione, Collegamento &collegamento)
{
    Servizio letto;
    try {
        const clsSorvane &servizio = collegamento.apri();
        letto.server = servizio.server();
        letto.FlNewPwd = servizio.FlNewPwd();
        letto.opzioni = LeggiOpzioni(servizio, sessione.dialogo);
        letto.avviso = avvisoSorvane(sessione, servizio);
        VerificaTipoAttivita(sessione, letto.opzioni);
    } catch (const Errore &errore) {
        segnalaErrore(sessione.dialogo, errore, u"Sorvane"_s);
    }
    if (!letto.opzioni.lette)
        sessione.dialogo.mostra(u"Errore durante la lettura delle opzioni disponibili!"_s, Icona::Errore);
    return letto;
}

Estensioni estensioni(const Sessione &sessione, Sito sito)
{
    return {[&sessione, sito](const clsSorvane &servizio) { return scambioFoto(sessione, servizio, sito); },
            std::bind_front(&ImportaAutocertificazioni, std::cref(sessione))};
}

Report stampaSchede(const Sessione &sessione, const QString &stato, int cdMatr)
{
    Report report = Stampe::apriReport(sessione, u"Sorvane.rpt"_s);
    report.offri(u"Intestazione"_s, sessione.collegio.nome);
    Condizione scelta{u"{SorvaneAnagrafica.Stato} = ?"_s, {stato}};
    if (cdMatr != 0)
        scelta += {u" AND {SorvaneAnagrafica.CdMatr} = ?"_s, {cdMatr}};
    report.seleziona(scelta);
    return report;
}

} // namespace Sorvane
