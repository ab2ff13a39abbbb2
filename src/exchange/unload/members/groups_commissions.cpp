/*
 * Builds the SQL behind the columns on preferences, draws and commissions. Preferences come from
 * the member's row or a side table, and draws from his entries in them, while the commission
 * columns go through commissioni(), which starts from the commissions and finds the members they
 * name. The histories are put together from labelled pieces, and each entry carries its own
 * ending, so they give elenco() an empty separator.
 */
#include "exchange/unload/members/groups.h"
#include "prints/data/print_query.h"

using Espressioni::giorno;

namespace Scarico {
namespace {

const QString primoNominato = u"c.cd_matr_nominato"_s;
const QString nominati = u"c.cd_matr_nominato, c.cd_matr_nominato2, c.cd_matr_nominato3"_s;
const QString dueSpazi = u" || '  ' || "_s;
const QString fineVoce = u" || ';' || char(13, 10)"_s;

// The commissions c with each member r whom they name. The plus sign keeps the engine from trying every chosen member
// on every commission.
Origine commissioni(const QString &chi, const QString &dove = u"1"_s)
{
    // CROSS JOIN makes SQLite keep this order, commissions outside and members inside. IN tests a
    // member once per commission, so one who is named in two of the columns still gives a single
    // entry, and an empty column does no harm: 12 IN (12, NULL, 12) is true.
    return {u"commissioni_edilizie c CROSS JOIN ragioniere r ON r.cd_matr IN (%1)"_s.arg(chi), u"+r.cd_matr"_s,
            u"c.rowid"_s, dove};
}

QString voce(QStringView etichetta, QStringView valore)
{
    return conEtichetta(etichetta, u"trim(%1)"_s.arg(valore));
}

QString tipoPrevisto(Commissioni nomi)
{
    // "1" is a condition that always holds; with the table, commissions of a kind it does not list
    // are left out.
    return nomi == Commissioni::Fisse ? u"1"_s : u"c.tipo IN (SELECT codice FROM tb_commissioni)"_s;
}

QString incarico(Commissioni nomi, QStringView inizio, const QStringList &date, QStringView ruolo)
{
    // A name is tied to its code only by its place in this list, so a new one must not go in the
    // middle.
    static const QStringList fisse{u"Edilizia"_s,       u"Urbanistica"_s, u"Concorsi"_s,  u"Edilizia Integrata"_s,
                                   u"Barriere Arch."_s, u"Tutela Amb."_s, u"Paesaggio"_s, u"Telefonia"_s};
    const QString tipo = nomi == Commissioni::Fisse
                             ? Espressioni::perCodice(u"c.tipo", fisse)
                             : descrizione(u"c.tipo", u"tb_commissioni", u"codice", u"descrizione");
    QStringList parti{voce(inizio, tipo), voce(u" nel Comune di ", u"c.comune"), voce(u"in Prov di ", u"c.provincia"),
                      voce(u"Nomina: ", u"c.ds_nomina")};
    // A member without a number would lose the whole entry if oVuoto() were dropped, since one
    // NULL makes a || chain NULL.
    parti << date
          << u"' %1 ' || %2 || ' ' || %3 || ' avente come Numero di Iscrizione ' || %4"_s.arg(
                 ruolo, voce({}, u"r.ds_cognome"), voce({}, u"r.ds_nome"), oVuoto(u"r.nr_collegio"));
    return parti.join(dueSpazi) + fineVoce;
}

Dato preferenzaGenerica()
{
    return testo(u"Preferenza Generica", u"pref_generica");
}

} // namespace

Dati preferenze(bool ancheZone)
{
    Dati dati;
    for (const QString &n : {u"1"_s, u"2"_s, u"3"_s}) {
        // For n = "2" this reads comune_pref2 and prov_pref2, and is NULL when either is missing.
        // With ancheZone the flag fl_zona2 chooses between zone and town; without it the flag is
        // ignored.
        const QString comune = u"comune_pref%1 || ' (' || prov_pref%1 || ')'"_s.arg(n);
        const QString zona = descrizioneOCodice(u"r.zona_pref%1"_s.arg(n), u"zone", u"id", u"descr");
        dati << testo(u"%1°Comune|Zona Preferenza"_s.arg(n),
                      ancheZone ? u"iif(fl_zona%1, %2, %3)"_s.arg(n, zona, comune) : comune);
    }
    return dati << preferenzaGenerica();
}

Dati zonePreferite()
{
    // The LEFT JOIN keeps the rows that name a town and have no zone.
    return {elenco(u"Comuni|Zone di Preferenza",
                   {u"zone_comuni_preferenze d LEFT JOIN zone z ON z.id = d.zona"_s, u"d.cd_matr"_s, u"d.rowid"_s},
                   u"iif(d.fl_zona, z.descr, d.comune)"),
            preferenzaGenerica()};
}

Dato nomine(bool ancheSupplenti)
{
    return elenco(u"Nomine CommEdil", commissioni(ancheSupplenti ? nominati : primoNominato),
                  Espressioni::unite({u"c.comune"_s, conEtichetta(u"(", u"c.provincia", u")"),
                                      conEtichetta(u"dal ", giorno(u"c.dt_nomina")),
                                      conEtichetta(u"al ", giorno(u"c.dt_scadenza"))},
                                     u" "));
}

Dato storicoSorteggi(bool conEsito, bool senzaEsclusi)
{
    QStringList parti{voce(u"Data Sorteggio: ", giorno(u"dt_sorteggio")),
                      voce(u"Sorteggio: ", u"sorteggio"),
                      voce(u"Classe: ", u"classe"),
                      voce(u"Ente/Azienda: ", u"ente"),
                      voce(u"Rif. Seduta: ", u"seduta") + u" || ' ' || "_s + voce(u"Relatore: ", u"relatore"),
                      voce(u"Candidati: ", u"candidati"),
                      voce(u"Anni Anzianità: ", u"anni_anzianita"),
                      voce(u"Nati dal: ", giorno(u"dt_nati_dal")),
                      voce(u" al ", giorno(u"dt_nati_al"))};
    if (conEsito)
        parti << u"'Terminato: ' || iif(terminato, 'Si', 'No') || '  '"_s; // followed by blanks like the others
    // IS NOT TRUE keeps the rows where escluso is NULL as well as those where it is 0; a plain NOT
    // would drop the NULL ones.
    return elenco(u"Storico Sorteggi e Terne",
                  {u"componenti_sorteggio d JOIN sorteggi t ON t.id = d.id_sorteggio"_s, u"d.cd_matr"_s, u"t.id"_s,
                   senzaEsclusi ? u"d.escluso IS NOT TRUE"_s : u"1"_s},
                  QString(parti.join(dueSpazi) + fineVoce), u"");
}

Dato storicoNomine(Commissioni nomi)
{
    // The fixed kinds look at all three nominees, but only at members with nr_albo 1. The kinds
    // from the table look at the first nominee alone, without that limit.
    const Origine origine = nomi == Commissioni::Fisse ? commissioni(nominati, u"r.nr_albo = 1"_s)
                                                       : commissioni(primoNominato, tipoPrevisto(nomi));
    const QStringList date{voce(u"Data Nomina: ", giorno(u"c.dt_nomina")),
                           voce(u"Data Scadenza: ", giorno(u"c.dt_scadenza"))};
    return elenco(u"Storico Nomine in Commissione", origine, incarico(nomi, u"Commissione ", date, u"Nominato"), u"");
}

Dato storicoProposte(Commissioni nomi)
{
    // For the fixed kinds the condition becomes "r.nr_albo = 1 AND 1", so here the limit on
    // nr_albo holds in both cases.
    return elenco(u"Storico Proposte in Commissione",
                  commissioni(u"c.cd_matr_prop1, c.cd_matr_prop2, c.cd_matr_prop3"_s,
                              u"r.nr_albo = 1 AND "_s + tipoPrevisto(nomi)),
                  incarico(nomi, u"Proposta per la Commissione ",
                           {voce(u"Data Consiglio: ", giorno(u"c.dt_consiglio"))}, u"Proposto"),
                  u"");
}

} // namespace Scarico
