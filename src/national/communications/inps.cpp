/*
 * Makes the table of members for the INPS from their status histories. A first pass over the
 * histories notes the status of those who are to be told of, by cd_matr; a second over the
 * register, in order of name, adds a row for each of them.
 */
#include "national/communications/inps.h"

#include "registers/common/status/history.h"

namespace {

// What is decided later than it counts from, as after a death, is news on the day of the decision. A suspension with an
// end runs out by itself.
bool cambiato(const Storia &storia, QDate dal, QDate al)
{
    const auto nelPeriodo = [&](const Storia::Evento &evento, QDate giorno) {
        return !evento.elencoSpeciale && giorno >= dal && giorno <= al;
    };
    // An event dated 3 March but decided on 20 April counts on 20 April. A suspension ending on 30
    // June that nothing interrupted counts on 1 July, the first day after it.
    return std::ranges::any_of(
               storia.eventi(),
               [&](const Storia::Evento &evento) { return nelPeriodo(evento, std::max(evento.dal, evento.giorno)); })
           || std::ranges::any_of(storia.sospensioni(), [&](const Storia::Sospensione &sospensione) {
                  const QDate fine = sospensione.evento->fine;
                  return fine.isValid() && !sospensione.interrotta(fine)
                         && nelPeriodo(*sospensione.evento, fine.addDays(1));
              });
}

} // namespace

TabellaFoglio Comunicazioni::perInps(const Sessione &sessione, QDate dal, QDate al)
{
    // Without an end the period runs until today.
    const QDate ultimo = al.isValid() ? al : sessione.dialogo.oggi();
    QHash<int, QString> stati;
    for (const Storia &storia : Storia::tutte(sessione)) {
        const Storia::Posizione posizione = storia.posizione(false, ultimo);
        // With a beginning the changes decide, and none before 2008 counts; without one it is the
        // position on the last day.
        if (dal.isValid() ? cambiato(storia, std::max(dal, QDate(2008, 1, 1)), ultimo) : posizione.iscritto())
            stati[storia.cdMatr()] = posizione.stato;
    }
    static const QHash<QString, QString> parole{
        {u"IS"_s, u"Iscritto"_s}, {u"SO"_s, u"Sospeso"_s}, {u"CA"_s, u"Cancellato"_s}};
    TabellaFoglio tabella{u"Foglio1"_s,
                          {{u"CodiceFiscale"_s},
                           {u"Cognome"_s},
                           {u"Nome"_s},
                           {u"NumeroIscrizione"_s},
                           {u"OrdineTerritoriale"_s},
                           {u"Stato"_s}}};
    // An edition without sections keeps no number within one.
    const QString numero = sessione.edizione.conSezioni() ? u"nr_sezione"_s : u"COALESCE(nr_sezione, nr_collegio)"_s;
    for (const Riga &riga : sessione.db.righe(
             u"SELECT cd_fiscale, ds_cognome, ds_nome, TRIM(COALESCE(\"Set\", '') || ' ' || COALESCE(%1, '')), ?, "
             "cd_matr FROM ragioniere ORDER BY ds_cognome, ds_nome"_s.arg(numero),
             sessione.collegio.nome.toUpper())) {
        // Members whom the first pass left out have no status, find no word and are skipped, as is
        // a status other than these three.
        const QString stato = parole.value(stati.value(riga.intero(5)));
        if (stato.isEmpty())
            continue;
        QVariantList valori = Record(riga).valori();
        // The sixth column was read only to find the status, which now takes its place under the
        // heading "Stato".
        valori.back() = stato;
        tabella.righe.push_back(valori);
    }
    return tabella;
}
