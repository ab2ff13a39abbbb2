/*
 * Collects the events of a period, section by section, as numbered lines and as cards. Each Fonte
 * holds the pieces of SQL that tell one section from another; eventi sets them into a common query
 * and has riportaAllora put each row back to the member's position at that time. raccogli first
 * reads all sources within one Lettura, then makes the texts from the rows in memory. The order of
 * fonti is the order of the sections and of the cards.
 */
#include "prints/lists/changes.h"

#include "platform/database/reading.h"
#include "platform/values/format.h"
#include "platform/values/long_work.h"
#include "prints/data/declared_queries.h"
#include "prints/lists/change_card.h"
#include "registers/common/people/honorary_title.h"
#include "registers/common/people/registration_number.h"
#include "registers/common/status/history.h"
#include "registers/common/status/status_conditions.h"

using namespace Variazioni;

namespace {

// A section of the document: where its events come from, and what is said of each.
struct Fonte
{
    QStringView segnalibro;
    // Without a value the section has lines but no cards, as var_eppi.
    std::optional<TipoScheda> scheda;
    QString legame; // joined to ragioniere, with the condition on its rows
    // An SQL expression, not a value: eventi selects it as giorno, and tests and sorts by that
    // name.
    QString giorno;
    QString colonne = u"NULL"_s;
    // Also SQL. The default is the member's flag of today, which riportaAllora works out again for
    // the day of the event.
    QString elenco = u"ragioniere.fl_iscritto_elenco"_s; // the event is one of the Elenco Speciale
    std::function<QString(const Record &)> seguito = {}; // after the entry's date
};

// By this rowid riportaAllora finds the very event in the member's history, even if he has several
// on one day. It ends in a comma, so other columns must follow.
const QString suo = u"status_ragioniere.rowid AS evento, "_s; // among the columns

QString reiscrizione(const Record &riga)
{
    if (riga.testo(u"motivo") != u"RE")
        return {};
    return u"\n\tReiscrizione - Data prima iscrizione: "_s + testoData(riga.data(u"dt_prima_iscrizione"));
}

QString cancellazione(const Record &riga)
{
    // A code that is not here gives an empty motive, and the line then holds only the effective
    // date.
    static const QHash<QString, QString> motivi{{u"RI"_s, u"Richiesta dell'iscritto"_s},
                                                {u"TR"_s, u"Trasferimento"_s},
                                                {u"RA"_s, u"Radiazione"_s},
                                                {u"DE"_s, u"Decesso"_s},
                                                {u"TE"_s, u"Cancellazione per Iscrizione all'El. Speciale"_s}};
    const QString codice = riga.testo(u"motivo");
    // For AL the motive is the text of the application. Without text it is still one blank, which
    // is why emptiness is tested on the trimmed motive.
    const QString motivo = codice == u"AL" ? riga.testo(u"ds_motivo").simplified() + u' ' : motivi.value(codice);
    return u"\n\t"_s + (motivo.trimmed().isEmpty() ? QString() : motivo + u" - "_s) + u"Data decorrenza: "_s
           + testoData(riga.data(u"dt_dec_canc"));
}

// Suspensions (SO) and their revocations (RS) differ only in bookmark and motive.
Fonte sospensioni(QStringView segnalibro, QStringView motivo)
{
    // The values go by position, so they must keep the order of Fonte's fields. The start falls
    // back on the event's date where dt_dec_canc is NULL.
    return {
        segnalibro,
        TipoScheda::Sospensione,
        u"JOIN status_ragioniere USING (cd_matr) WHERE cd_mot_evento = '%1'"_s.arg(motivo),
        u"dt_evento"_s,
        suo + u"cd_mot_evento AS motivo, COALESCE(dt_dec_canc, dt_evento) AS inizio, status_ragioniere.dt_fine_sosp AS fine"_s,
        u"status_ragioniere.fl_iscritto_elenco"_s};
}

std::vector<Fonte> fonti(const Edizione &edizione)
{
    // Each legame must contain a WHERE, since eventi goes on with AND; hence the WHERE 1 of the
    // addresses, which have no condition of their own. Registrations leave out the motives SO and
    // RS, which have their own sections. A cancellation from the Ravi is left out if the member's
    // row now stands in the Elenco Speciale.
    std::vector<Fonte> tutte{
        {.segnalibro = u"iscrizioni",
         .scheda = TipoScheda::Iscrizione,
         .legame = u"JOIN status_ragioniere USING (cd_matr) WHERE cd_evento IN ('AL', 'EL') AND cd_tip_evento = 'IS' "
                   "AND cd_mot_evento NOT IN ('SO', 'RS')"_s,
         .giorno = u"dt_evento"_s,
         .colonne = suo + u"cd_mot_evento AS motivo"_s,
         .elenco = u"status_ragioniere.fl_iscritto_elenco"_s,
         .seguito = reiscrizione},
        {.segnalibro = u"cancellazioni",
         .scheda = TipoScheda::Cancellazione,
         .legame = u"JOIN status_ragioniere USING (cd_matr) WHERE cd_tip_evento = 'CA' "
                   "AND (status_ragioniere.fl_iscritto_elenco OR NOT ragioniere.fl_iscritto_elenco)"_s,
         .giorno = u"dt_evento"_s,
         .colonne =
             suo
             + u"cd_mot_evento AS motivo, dt_dec_canc, (SELECT ds_motivo FROM tb_domande_rag WHERE rowid = %1) AS ds_motivo"_s
                   .arg(Stato::domanda()),
         .elenco = u"status_ragioniere.fl_iscritto_elenco"_s,
         .seguito = cancellazione},
        {.segnalibro = u"variazione",
         .scheda = TipoScheda::Recapito,
         .legame = u"JOIN tb_indirizzo USING (cd_matr) WHERE 1"_s,
         .giorno = u"dt_cambio"_s,
         .colonne = u"CASE tipo WHEN 'A' THEN 'Residenza' WHEN 'R' THEN 'Residenza' WHEN 'S' THEN 'Studio' "
                    "WHEN 'E' THEN 'Email' WHEN 'P' THEN 'Pec' WHEN 'G' THEN 'PecReginde' END AS TipoVar"_s,
         .seguito = [](const Record &riga) { return u' ' + riga.testo(u"TipoVar"); }},
        sospensioni(u"sospensioni", u"SO"),
        sospensioni(u"revoche", u"RS"),
    };
    // Only this edition has the section, and only for members whose row is not in the Elenco
    // Speciale.
    if (edizione.e({u"LUMERADO"})) {
        tutte.push_back(
            {.segnalibro = u"var_eppi",
             .legame = u"JOIN variazioni_eppi USING (cd_matr) WHERE NOT fl_iscritto_elenco"_s,
             .giorno = u"dt_cambio"_s,
             .colonne = Stampe::posizioneCassa(edizione, u"stato") + u" AS ds_iscr_eppi"_s,
             .seguito = [](const Record &riga) { return u"\n\t\t\t\t\t\t"_s + riga.testo(u"ds_iscr_eppi"); }});
    }
    return tutte;
}

// Register, number, section and date as he had them then.
void riportaAllora(const Sessione &sessione, Record &riga)
{
    // The query gives the row of ragioniere as it is today; the history tells what held at the
    // time of the event.
    const Storia storia = Storia::di(sessione, riga.intero(u"cd_matr"));
    // Sources without the column evento, such as the addresses, get 0 and go by the day instead.
    const qint64 evento = riga.contiene(u"evento") ? riga.lungo(u"evento") : 0;
    bool elenco = riga.vero(u"elenco");
    if (const auto suo = std::ranges::find(storia.eventi(), evento, &Storia::Evento::riga);
        suo != storia.eventi().end()) {
        // The event itself is known: its own registration is written, and the register stays the
        // one that the query read from it.
        storia.iscrizione(*suo).scriviIn(riga, elenco);
    } else {
        const QDate giorno = riga.data(u"giorno");
        // Without an event the flag read is today's, so it is replaced by whether he was in the
        // Elenco Speciale on that day.
        elenco = storia.posizione(true, giorno).iscritto();
        storia.iscrizione(elenco, giorno).scriviIn(riga, elenco);
    }
    riga.imposta(u"elenco", elenco);
    // Comes last, since the number is worked out from the row as amended above.
    riga.imposta(u"NumeroIscrizione",
                 NumeroIscrizione::testo(sessione.db, NumeroIscrizione::espressione(sessione, u"C"), riga));
}

// Those of the Ravi first.
std::vector<Record> eventi(const Sessione &sessione, const Fonte &fonte, const Richiesta &richiesta)
{
    // Both ends of the period count, and date() drops a time of day, so that the last day counts
    // in full. The third parameter is the register: 0 is in the list for every row, while 2 leaves
    // the rows with nr_albo 2, beside those of the Elenco Speciale. NumeroIscrizione is selected
    // as NULL to be filled by riportaAllora.
    std::vector<Record> trovati = sessione.db.tutte(
        u"SELECT ragioniere.*, NULL AS NumeroIscrizione, %1 AS TitoloOnorifico, %2 AS giorno, %3 AS elenco, %4 "
        "FROM ragioniere %5 AND date(giorno) BETWEEN ? AND ? AND (elenco OR ? IN (0, ragioniere.nr_albo)) "
        "ORDER BY giorno, ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s.arg(
            sqlTitoloOnorifico(u"ragioniere"), fonte.giorno, fonte.elenco, fonte.colonne, fonte.legame),
        richiesta.dal, richiesta.al, richiesta.nrAlbo);
    for (Record &riga : trovati)
        riportaAllora(sessione, riga);
    // Must follow riportaAllora, which can change elenco. Being stable, it keeps the order by day
    // and name within each of the two groups.
    std::ranges::stable_partition(trovati, [](const Record &riga) { return !riga.vero(u"elenco"); });
    return trovati;
}

QString voce(qsizetype numero, const Record &riga)
{
    // Also turns tabs and line breaks within a value into blanks, as these part the columns and
    // the entries.
    const auto testo = [&](QStringView colonna) { return riga.testo(colonna).simplified(); };
    return QStringList{QString::number(numero), testo(u"ds_cognome") + u' ' + testo(u"ds_nome"), testo(u"cd_fiscale"),
                       testo(u"NumeroIscrizione"), testoData(riga.data(u"giorno"))}
        .join(u'\t');
}

} // namespace

Raccolta Variazioni::raccogli(const Sessione &sessione, const Richiesta &richiesta)
{
    LavoroLungo lavoro(u"Ricerca delle variazioni"_s);
    std::optional<Lettura> insieme(sessione.db); // what is worked out from it keeps nobody from saving
    const Schede schede(sessione.db);
    std::vector<std::pair<Fonte, std::vector<Record>>> letti;
    for (const Fonte &fonte : fonti(sessione.edizione)) {
        lavoro.vaiA();
        // The rows are kept with their source, whose seguito and scheda are needed after the
        // reading has ended.
        letti.emplace_back(fonte, eventi(sessione, fonte, richiesta));
    }
    insieme.reset();

    Raccolta raccolta;
    for (const auto &[fonte, eventi] : letti) {
        QStringList righe;
        for (const Record &evento : eventi) {
            lavoro.vaiA();
            // The number starts again at 1 in each section, as righe is new for each.
            righe << voce(righe.size() + 1, evento) + (fonte.seguito ? fonte.seguito(evento) : QString());
            if (fonte.scheda)
                raccolta.schede.push_back(schede.scheda_rag(*fonte.scheda, evento));
        }
        // A section without events is handed over too, with no lines.
        raccolta.sezioni.push_back({fonte.segnalibro.toString(), righe});
    }
    return raccolta;
}
