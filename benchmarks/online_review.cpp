/*
 * Times how changes made online come back into the register: fetching a thousand of them, opening
 * one, accepting one, connecting anew, and checking photos that have not changed. The steps build
 * on each other. A first round publishes the members, the server's tables are then altered as if
 * the members had done it, and the updates fetched by the next round are those that are opened and
 * accepted afterwards.
 */
#include "benchmark.h"
#include "exchange/online/photos/photo_exchange.h"
#include "exchange/online/review/review.h"
#include "exchange/online/window/online_service.h"
#include "platform/values/files.h"
#include "support/ftp_server.h"
#include "support/test_online_service.h"
#include "support/test_register.h"

using namespace Sorvane;

// Against servers on this machine, so by the clock; and on a copy, for it writes into a thousand members.
static const Misurazione variazioni(u"variazioni in linea", [](Banco &banco) {
    RegistroProva copia(banco.edizione.codice, {}, banco.db.percorso());
    const Sessione &sessione = copia.sessione;
    const SorvaneProva web(copia.sessione, u"FlgAutocertificazione FlgTitoloDiStudio FlgTitoloDiStudioAgg"_s);
    Collegamento collegamento(sessione);
    const Opzioni opzioni = Servizio::leggi(sessione, collegamento).opzioni;
    const auto giro = [&] {
        Spettatore nessuno;
        Sincronizzazione(sessione, {.opzioni = opzioni, .estensioni = estensioni(sessione, Sito::Pubblico)}, nessuno);
    };
    copia.db.esegui(u"UPDATE ragioniere SET fl_web = cd_matr IN "
                    "(SELECT cd_matr FROM ragioniere WHERE cd_stato_attuale = 'IS' LIMIT 1000)"_s);
    // Not timed: it fills the server's table of members, from which the statements below take
    // their rows.
    giro();
    web.db->esegui(u"UPDATE TipoAutocertificazione SET flgCampi_Assicurazione = 1"_s);
    // One for each member, with the member's own number as its key, so that no two collide.
    web.db->esegui(u"INSERT INTO AutocertificazioneUtente (IDAutocertificazioneUtente, IDAnagrafica, Doc_Anno, "
                   "IdTipoAutocertificazione, Campi_AssicurazioneSi) "
                   "SELECT IDAnagrafica, IDAnagrafica, 2025, 1, 1 FROM Anagrafica"_s);
    // Another x on the site makes the value differ from the one last published, and the flags
    // offer both the member and the declaration for fetching.
    const auto tuttiCambiano = [&] {
        web.db->esegui(u"UPDATE Anagrafica SET flgModificato = 1, sitoweb = sitoweb || 'x'"_s);
        web.db->esegui(u"UPDATE AutocertificazioneUtente SET flgDatiScaricatiInAlbo = 0"_s);
    };
    banco.misura(u"Sorvane: 1.000 variazioni con autocertificazione"_s, giro, 20000, {true, tuttiCambiano, 1});

    int id = copia.db.valore(u"SELECT MAX(IdAggiornamento) FROM SorvaneAnagrafica"_s).toInt();
    std::optional<Revisione> revisione;
    // Takes id by reference, so the countdown below decides which update is opened.
    const auto apri = [&] { revisione.emplace(sessione, collegamento, opzioni, id); };
    banco.misura(u"Sorvane: apertura di una variazione"_s, apri, 100, {.orologio = true});
    // An update can be accepted once, so each run moves to the one before: after 1000 come 999 and
    // 998. There must be at least as many updates as runs.
    const auto dopo = [&] {
        --id;
        apri();
        for (size_t i = 0; i < revisione->confronto().differenze.size(); ++i) {
            if (revisione->confronto().differenze[i].modo.storico != Storico::Nessuno)
                revisione->scambia(int(i)); // nobody is here to be asked about the history
        }
    };
    banco.misura(u"Sorvane: accettazione di una variazione"_s, [&] { revisione->accetta(); }, 100, {true, dopo});

    banco.misura(u"Sorvane: in più, dopo una pausa, per ricollegarsi"_s, [&] { clsSorvane{sessione}; }, 0,
                 {.orologio = true});

    const ServerFtp ftp;
    ftp.ospita(sessione);
    for (int i = 1; i <= 1000; ++i) {
        // The same contents on both sides under the same number, so that no photo has a reason to
        // be sent.
        scriviFile(sessione.cartelle.tesserini() + nomeFoto(u"C"_s, i), "foto");
        scriviFile(ftp.percorso(u"/Foto/BO1/%1.jpg"_s.arg(i)), "foto");
    }
    const clsSorvane servizio(sessione);
    const auto controlla = [&] {
        // Made anew in each run, so its setting up is part of the time.
        const auto foto = scambioFoto(sessione, servizio, Sito::Pubblico);
        for (int i = 1; i <= 1000; ++i)
            foto->PubblicaFoto(u"C"_s, i, i, {});
    };
    banco.misura(u"Sorvane: 1.000 foto invariate"_s, controlla, 5000, {.orologio = true});
});
