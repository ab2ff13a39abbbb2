/*
 * Plays the protocol desk: letters are registered, corrected, annulled or deleted, entries written
 * by hand are recovered and the daily registers are made. lettera builds an entry and
 * registraLettera checks and saves it, for protocolla at once and for finisciScritto after
 * iniziaScritto has set a begun letter aside in taccuino.iniziati. What has got a number is kept
 * in taccuino.scritti, where scritto finds it by its id. Closed days matter to the rest:
 * finisciScritto may change the date of a letter whose day is closed.
 */
#include "office.h"

#include "protocol/documents/last_entry.h"
#include "protocol/entries/entry_actions.h"
#include "protocol/prints/daily/daily_register.h"
#include "protocol/prints/emergency/recovery.h"
#include "protocol/service/entry_save.h"
#include "protocol/service/logs.h"
#include "support/test_entries.h"

namespace Anni {

using namespace Protocollo;

namespace {

// The user tries again: a colleague may just have been numbering or closing a day.
void ritenta(const std::function<void()> &azione)
try {
    azione();
} catch (const Rifiuto &) {
    // A second refusal is not caught here and reaches the caller.
    azione();
}

} // namespace

Scritto &Ufficio::scritto(const Fatto &fatto)
{
    const auto trovato = std::ranges::find(taccuino.scritti, fatto.testo(u"id"_s), &Scritto::sigla);
    if (trovato == taccuino.scritti.end())
        throw Saltato();
    return *trovato;
}

Voce Ufficio::lettera(const Fatto &fatto)
{
    Voce voce = Voce::diOggi(sessione, fatto.testo(u"kind"_s, u"IN"_s));
    voce.note = u"Lettera "_s + fatto.testo(u"id"_s);
    voce.argomenti = {1};
    const Persona &persona = conosciuta(fatto);
    voce.corrispondente = {persona.iscritto() ? u"A"_s : u"P"_s, persona.chiave};
    return voce;
}

void Ufficio::registraLettera(const Fatto &fatto, Voce voce)
{
    Regime regime = Regime::leggi(sessione);
    // A positive m_daDigitare is used as the entry's number, together with recovery mode.
    if (m_daDigitare > 0) {
        regime.ModoRecupero = true;
        voce.chiave.numero = m_daDigitare;
    }
    seguiOrologio(sessione, voce, regime); // as the card does
    try {
        ControllaVoce(sessione, voce, regime);
    } catch (const Rifiuto &) {
        // Only one refusal is looked into: a letter of today, in the computerised regime, when
        // today's register is made and no earlier day is open. On the 10th with the last register
        // of the 9th, the refusal simply goes on.
        const QDate ultimo = DataUltimoRegistroGiornaliero(sessione);
        const QDate aperto = primoGiornoAperto(db, ultimo);
        if (!regime.informatico() || voce.dt_protocollo != oggi || ultimo >= oggi
            || (aperto.isValid() && aperto < oggi))
            throw;
        // All registers are made, perhaps at this very moment: now he must get through.
        if (const QString rifiuto = rifiutoDi([&] { ControllaVoce(sessione, voce, regime); }); !rifiuto.isEmpty()) {
            // A second refusal is reported, then the first one is thrown again. When the second
            // check passes, the letter is saved as usual.
            strano(fatto, u"i registri sono fatti, e nessuno può protocollare: "_s + rifiuto);
            throw;
        }
    }
    const bool continua = fatto.con.contains(u"more"_s);
    cDocumento documento(sessione, voce.chiave, voce.dt_protocollo, true);
    const Chiave chiave = salvaVoce(sessione, voce, documento, {.regime = regime, .continua = continua});
    taccuino.scritti.push_back(
        {fatto.testo(u"id"_s), chiave.anno, chiave.numero, chiave.tipo, documento.DtProtocollo(), false, fatto.chi});
    if (!continua)
        return;
    poi();
    // The entry is read back under the key it was given, so the second save works on what is
    // stored.
    voce = Voce::leggi(sessione, chiave);
    voce.note += u" e altro"_s;
    salvaVoce(sessione, voce, documento, {.regime = regime, .continua = true});
}

void Ufficio::protocolla(const Fatto &fatto)
{
    Voce voce = lettera(fatto);
    voce.dt_protocollo = voce.dt_ricev_sped = oggi.addDays(-fatto.numero(u"back"_s));
    registraLettera(fatto, voce);
}

void Ufficio::iniziaScritto(const Fatto &fatto)
{
    const QString tipo = lettera(fatto).chiave.tipo;
    RegProtAttivita(sessione, {.tipo = tipo}, u"Attivato inserimento nuovo protocollo"_s);
    taccuino.iniziati.push_back({fatto.testo(u"id"_s), oggi.year(), 0, tipo, oggi, false, fatto.chi});
}

// With the date of the day on which it was begun. When that is closed he types today's, where he may.
void Ufficio::finisciScritto(const Fatto &fatto)
{
    const auto iniziato = std::ranges::find(taccuino.iniziati, fatto.testo(u"id"_s), &Scritto::sigla);
    if (iniziato == taccuino.iniziati.end())
        throw Saltato();
    const Scritto suo = *iniziato;
    // Taken off the list before the checks, so a letter that is then refused cannot be finished
    // again. suo is a copy because the erase ends the use of iniziato.
    taccuino.iniziati.erase(iniziato);
    Fatto tutto = fatto;
    tutto.con[u"kind"_s] = suo.tipo;
    Voce voce = lettera(tutto);
    voce.chiave.anno = suo.anno;
    voce.dt_ricev_sped = suo.giorno;
    // A closed day gives way to today only within the same year: a letter begun on 31 December and
    // finished on 2 January keeps its date. With today in use it keeps it too.
    const bool ridata = giornoChiuso(sessione, suo.giorno) && suo.anno == oggi.year() && !usa(u"today");
    voce.dt_protocollo = ridata ? oggi : suo.giorno;
    registraLettera(tutto, voce);
}

void Ufficio::correggiScritto(const Fatto &fatto)
{
    const Scritto suo = scritto(fatto);
    const Chiave chiave{suo.anno, 0, suo.numero, suo.tipo};
    Voce voce = Voce::leggi(sessione, chiave);
    const Regime regime = Regime::leggi(sessione);
    // The entry is tested twice: as stored, whether it may be changed at all, and with the
    // changes, whether it may be saved. The notebook gets the new date only after the save.
    controllaModificabile(sessione, voce, regime);
    voce.note += u" corretta"_s;
    if (const QDate data = fatto.data(u"to"_s); data.isValid())
        voce.dt_protocollo = voce.dt_ricev_sped = data;
    ControllaVoce(sessione, voce, regime);
    cDocumento documento(sessione, chiave);
    salvaVoce(sessione, voce, documento, {.regime = regime});
    scritto(fatto).giorno = voce.dt_protocollo;
}

void Ufficio::annullaScritto(const Fatto &fatto)
{
    const Scritto suo = scritto(fatto);
    const Voce voce = Voce::leggi(sessione, {suo.anno, 0, suo.numero, suo.tipo});
    controllaAnnullabile(sessione, voce, Regime::leggi(sessione));
    annullaVoce(sessione, voce, u"Errore"_s);
    // voce still holds the state read before the call, so its opposite is the state expected now.
    scritto(fatto).annullato = !voce.annullato;
}

void Ufficio::annotaScritto(const Fatto &fatto)
{
    const Scritto suo = scritto(fatto);
    salvaAnnotazioni(sessione, {suo.anno, 0, suo.numero, suo.tipo}, u"Visto il "_s + iso(fatto.giorno), {});
}

void Ufficio::eliminaScritto(const Fatto &)
{
    const Sequenza sequenza{.anno = oggi.year()};
    const std::optional<Ultimo> ultimo = CercaUltimo(sessione, sequenza);
    if (!ultimo)
        throw Saltato();
    controllaEliminabile(sessione, *ultimo);
    if (!eliminaUltimo(sessione, sequenza, *ultimo))
        throw Saltato();
    // Matches by year and number, whatever the id; an INT entry with the same number stays in the
    // notebook.
    std::erase_if(taccuino.scritti, [&](const Scritto &uno) {
        return uno.anno == ultimo->chiave.anno && uno.numero == ultimo->chiave.numero && uno.tipo != u"INT";
    });
}

// The office has written by hand for some days.
void Ufficio::recuperaScritti(const Fatto &fatto)
{
    const Persona &persona = conosciuta(fatto);
    std::vector<RigaEmergenza> righe;
    const int quante = fatto.numero(u"rows"_s);
    for (int i = 0; i < quante; ++i) {
        // Spreads the rows evenly from back days ago to today: 4 rows with back=6 fall 6, 4, 2 and
        // 0 days ago. max keeps a single row from dividing by zero and puts it on today.
        const QDate giorno = oggi.addDays(-fatto.numero(u"back"_s) * (quante - 1 - i) / std::max(quante - 1, 1));
        righe.push_back({.num_prot = QString::number(fatto.numero(u"number"_s) + i),
                         .tipo = i % 2 ? u"OUT"_s : u"IN"_s,
                         .dt_protocollo = giorno,
                         .dt_ricev_sped = giorno,
                         .mittente_destinatario = persona.cognome,
                         .oggetto = u"A mano"_s,
                         .parte = {persona.iscritto() ? u"A"_s : u"P"_s, persona.chiave}});
    }
    recuperaEmergenza(sessione, righe);
    // This finds the emergency entries of earlier recoveries too, so a sign such as E2024-15 is
    // added only if the notebook lacks it.
    for (const Record &voce : db.tutte(u"SELECT anno, mese, id_prot, tipo, dt_protocollo FROM prot_registrazione "
                                       "WHERE emergenza IS NOT NULL ORDER BY anno, id_prot"_s)) {
        const Chiave chiave = Chiave::di(voce);
        const QString sigla = u"E%1-%2"_s.arg(chiave.anno).arg(chiave.numero);
        if (std::ranges::count(taccuino.scritti, sigla, &Scritto::sigla) == 0)
            taccuino.scritti.push_back(
                {sigla, chiave.anno, chiave.numero, chiave.tipo, voce.data(u"dt_protocollo"), false, fatto.chi});
    }
}

// All that are due; today's too when somebody is in a hurry.
void Ufficio::registriGiornalieri(const Fatto &fatto)
{
    const QDate fino = fatto.con.contains(u"today"_s) ? oggi : oggi.addDays(-1);
    const auto daFare = [&] {
        const QDate aperto = primoGiornoAperto(db, DataUltimoRegistroGiornaliero(sessione));
        return aperto.isValid() && aperto <= fino;
    };
    bool fatti = false; // the other desk may be quicker
    while (daFare()) {
        try {
            ritenta([&] {
                // Asked again inside the retry, because the other desk may have made the register
                // since the loop looked; fatti is set only when this desk has made one.
                if (daFare()) {
                    ElaboraRGP(sessione, {}, false);
                    fatti = true;
                }
            });
        } catch (const Rifiuto &rifiuto) {
            // A clash with another user is expected and goes unreported, but it is thrown on like
            // the rest.
            if (!rifiuto.testo.contains(u"in uso da altro utente"))
                strano(fatto, u"nessuno può fare il registro: "_s + rifiuto.testo);
            throw;
        }
        poi();
    }
    if (!fatti)
        throw Saltato();
}

} // namespace Anni
