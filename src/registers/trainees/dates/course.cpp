/*
 * Loads what is needed to work out the end of a traineeship and turns its events into pauses.
 * LeggiDatiFinePratica() reads the trainees first and then attaches their events and changes of
 * professional, relying on the order by cd_matr. pauseRegistrate() pairs interruptions with
 * resumptions as recorded, and pause() trims the result so that no day is counted twice.
 * aggiornaSuperati() uses the same reading twice, once to choose trainees and once to update them.
 */
#include "registers/trainees/dates/course.h"

#include "registers/common/status/traineeship.h"

using namespace Tirocinio;

namespace {

DatiFinePratica datiDi(const Riga &riga, bool conLauree)
{
    DatiFinePratica dati{.cdMatr = riga.intero(u"cd_matr"),
                         .nominativo = riga.testo(u"ds_cognome") + u' ' + riga.testo(u"ds_nome"),
                         .codiceFiscale = riga.testo(u"cd_fiscale"),
                         .stato = riga.testo(u"cd_stato_corr"),
                         .inizio = riga.data(u"inizio"),
                         .inizioQui = riga.data(u"inizioQui"),
                         .fine = riga.data(u"dt_fine_pratica"),
                         .scadenza = riga.data(u"dt_scadenza_relazione"),
                         .compiuto = riga.vero(u"fl_compiuto_tirocinio"),
                         .esameSuperato = riga.vero(u"fl_esito_esame")};
    if (!riga.vero(u"studio_prof"))
        dati.ditta = riga.testo(u"ds_nome_prof");
    if (!conLauree)
        return dati;
    dati.specialistica = {riga.vero(u"fl_laureaspec"), riga.data(u"dt_laureaspec")};
    // The three-year degree is taken over for section B only; elsewhere it keeps its default.
    if (riga.testo(u"sezione") == u"B")
        dati.triennale = {riga.vero(u"fl_laureatriennale"), riga.data(u"dt_laureatriennale")};
    dati.passatoDaB = riga.vero(u"fl_pass_da_B");
    dati.aDopoB = riga.vero(u"fl_A_dopo_B");
    return dati;
}

Evento eventoDi(const Riga &riga)
{
    // A null Sezione becomes an empty optional, which keeps it distinct from a section recorded as
    // empty text.
    return {.tipo = riga.testo(u"cd_tip_evento"),
            .motivo = riga.testo(u"cd_mot_evento"),
            .evento = riga.data(u"dt_evento"),
            .finale = riga.data(u"dt_finale"),
            .delibera = riga.data(u"dt_delibera"),
            .giorni = riga.reale(u"nr_giorni"),
            .mesi = riga.intero(u"nr_mesi"),
            .sezione = riga.nullo(u"Sezione") ? std::nullopt : std::optional(riga.testo(u"Sezione")),
            .numero = riga.intero(u"cd_prg")};
}

} // namespace

std::vector<Pausa> Tirocinio::pauseRegistrate(std::vector<Evento> eventi)
{
    // The sort is stable, so events of the same day keep the order in which they were given.
    std::ranges::stable_sort(eventi, {}, &Evento::giorno);
    std::vector<Pausa> tutte;
    for (const Evento &evento : eventi) {
        // The end is the first day after the pause: one with final day 10 March gets 11 March.
        // Without a final day the end stays null, which means open.
        if (evento.interrompe())
            tutte.push_back({evento, evento.evento, evento.finale.addDays(1), {}, true});
        if (!evento.riprende())
            continue;
        const auto ultima = [&](const auto &cominciata) {
            return std::find_if(tutte.rbegin(), tutte.rend(), [&](const Pausa &pausa) {
                return !pausa.ripresa && pausa.evento.sospesa() == evento.sospesa()
                       && cominciata(pausa.dal, evento.evento);
            });
        };
        // An earlier start is preferred. With open pauses from 1 March and 5 May, a resumption on
        // 5 May closes the first; one begun that same day is tried only if no earlier one fits.
        auto sua = ultima(std::less()); // another may begin on the same day
        if (sua == tutte.rend())
            sua = ultima(std::equal_to());
        if (sua != tutte.rend())
            *sua = {sua->evento, sua->dal, evento.evento, evento.numero, false};
    }
    return tutte;
}

std::vector<Pausa> Tirocinio::pause(std::vector<Evento> eventi, QDate dal)
{
    std::ranges::stable_sort(eventi, {}, &Evento::giorno);
    std::vector<Pausa> contate;
    for (Pausa &pausa : pauseRegistrate(eventi)) {
        // Finds the first later event that bears on this pause: an attestation, or an interruption
        // or resumption of the same kind.
        const auto poi = std::ranges::find_if(eventi, [&pausa](const Evento &evento) {
            return evento.giorno() > pausa.dal
                   && (evento.attesta()
                       || ((evento.interrompe() || evento.riprende()) && evento.sospesa() == pausa.evento.sospesa()));
        });
        if (!pausa.ripresa && poi != eventi.end()) {
            // An unresumed pause is dropped when another interruption of its kind follows, as that
            // one takes its place. Otherwise the event found ends it, even if a final day had been
            // recorded.
            if (poi->interrompe() || !pausa.dal.isValid())
                continue;
            pausa.al = poi->giorno();
            pausa.inCorso = false;
        }
        // Moves the start past the days already covered. After a pause ending on 11 March, one
        // from 5 to 21 March counts from the 11th, 10 days instead of 16.
        if (pausa.dal.isValid())
            pausa.dal = std::max(pausa.dal, dal);
        if (pausa.al.isValid() && pausa.al <= pausa.dal)
            continue;
        // An open pause has a null end, which sorts before valid dates and leaves the limit where
        // it was.
        dal = std::max(dal, pausa.al);
        contate.push_back(pausa);
    }
    return contate;
}

std::vector<DatiFinePratica> Tirocinio::LeggiDatiFinePratica(const Sessione &sessione, const Condizione &quali)
{
    Database &db = sessione.db;
    const bool conLauree = sessione.edizione.e({u"DORVALIS"});
    std::vector<DatiFinePratica> tutti;
    // The condition is used here with the alias p and below without it, so it must name its
    // columns without a table.
    for (const Riga &riga :
         db.righe(u"SELECT *, %1 AS inizio, %2 AS inizioQui FROM praticante p WHERE %3 ORDER BY cd_matr"_s.arg(
                      sqlInizioAttestato(u"p"_s), sqlInizioQui(u"p"_s), quali.testo),
                  quali.valori))
        tutti.push_back(datiDi(riga, conLauree));

    const auto loro = [&](const QString &tabella, const QString &ordine, const auto &aggiungi) {
        const QString sql = u"SELECT * FROM %1 WHERE cd_matr IN (SELECT cd_matr FROM praticante WHERE %2) "
                            "ORDER BY cd_matr, %3"_s.arg(tabella, quali.testo, ordine);
        for (const Riga &riga : db.righe(sql, quali.valori)) {
            const int chiave = riga.intero(u"cd_matr");
            // The binary search works because the trainees were read in order of cd_matr.
            const auto suo = std::ranges::lower_bound(tutti, chiave, {}, &DatiFinePratica::cdMatr);
            if (suo != tutti.end() && suo->cdMatr == chiave) // not somebody who was registered a moment ago
                aggiungi(*suo, riga);
        }
    };
    loro(u"(SELECT * FROM status_praticante e WHERE %1)"_s.arg(sqlAttuale(u"e"_s)), u"cd_prg"_s,
         [](DatiFinePratica &dati, const Riga &riga) { dati.eventi.push_back(eventoDi(riga)); });
    if (sessione.edizione.e({u"LUMERADO", u"TESSAVORNE"})) {
        loro(u"status_prof_praticante"_s, u"data_cambio"_s, [](DatiFinePratica &dati, const Riga &riga) {
            dati.cambi.push_back({riga.data(u"data_cambio"), riga.testo(u"nome")});
        });
    }
    return tutti;
}

std::optional<DatiFinePratica> Tirocinio::LeggiDatiFinePratica(const Sessione &sessione, int cdMatr)
{
    const auto trovati = LeggiDatiFinePratica(sessione, Condizione{u"cd_matr = ?"_s, {cdMatr}});
    return trovati.empty() ? std::nullopt : std::optional(trovati.front());
}

void Tirocinio::aggiornaSuperati(const Sessione &sessione, const Condizione &quali,
                                 const std::function<bool(const DatiFinePratica &)> &superato,
                                 const std::function<void(const DatiFinePratica &)> &aggiorna)
{
    QVariantList chiavi;
    for (const DatiFinePratica &dati : LeggiDatiFinePratica(sessione, quali)) {
        if (superato(dati))
            chiavi << dati.cdMatr;
    }
    // When nobody qualifies, no transaction is opened.
    if (chiavi.isEmpty())
        return;
    Transazione transazione(sessione.db);
    // The keys travel as one JSON value, so their number does not change the count of bound
    // parameters.
    const Condizione questi{u"cd_matr IN (SELECT value FROM json_each(?))"_s, {comeElenco(chiavi)}};
    // The chosen trainees are read again inside the transaction, so aggiorna works on their
    // present data and not on that of the first pass.
    std::ranges::for_each(LeggiDatiFinePratica(sessione, questi), aggiorna);
    transazione.conferma();
}
