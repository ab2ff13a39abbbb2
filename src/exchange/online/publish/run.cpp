/*
 * Drives one synchronisation from start to end. Sincronizzazione checks the options, takes the
 * lock, marks everybody if asked, and then lets the phases share one Giro. The phases before the
 * import of changes are wrapped in oInterrompi, so an error there is shown and ends the run. What
 * couldn't be done is gathered in the Giro, from which the closing messages are made.
 */
#include "exchange/online/publish/run.h"

#include "exchange/online/link/row_owner.h"
#include "exchange/online/publish/pass.h"
#include "platform/database/locks.h"

namespace Sorvane {

namespace {

// A few thousand at a time: the whole office waits for a write. Returns those who weren't marked before.
QSet<int> segnaIscritti(Database &db)
{
    QSet<int> nuovi;
    constexpr int perVolta = 5000;
    QVariant primo = db.valore(u"SELECT MIN(cd_matr) FROM ragioniere"_s);
    while (!primo.isNull()) {
        // Walks by key value, not by row count: from 1 the first round covers 1 to 5000 and oltre
        // is 5001. The next start is the smallest key from there on, so wide gaps cost no empty
        // rounds, and a NULL minimum ends the loop.
        const qint64 oltre = primo.toLongLong() + perVolta;
        const QString quali = u" WHERE cd_matr >= ? AND cd_matr < ? AND NOT fl_web "
                              "AND (cd_stato_attuale <> '' OR cd_stato_elenco <> '')"_s;
        // Select and update share one condition and one transaction, so nuovi gets the rows that
        // the update is about to mark; after it, NOT fl_web would no longer find them.
        Transazione transazione(db);
        for (const Riga &riga : db.righe(u"SELECT cd_matr FROM ragioniere"_s + quali, primo, oltre))
            nuovi << riga.intero(0);
        db.esegui(u"UPDATE ragioniere SET fl_web = 1"_s + quali, primo, oltre);
        transazione.conferma();
        primo = db.valore(u"SELECT MIN(cd_matr) FROM ragioniere WHERE cd_matr >= ?"_s, oltre);
    }
    return nuovi;
}

// These marks stay whatever becomes of the run.
QSet<int> segnaTutti(Database &db, const Opzioni &opzioni)
{
    const QSet<int> nuovi = segnaIscritti(db);
    Transazione transazione(db);
    if (opzioni.flPraticanti)
        db.esegui(u"UPDATE praticante SET fl_web = 1 WHERE cd_stato_corr <> ''"_s);
    if (opzioni.flSTP || opzioni.FlStudiAssociati)
        db.esegui(u"UPDATE associati SET fl_web = 1"_s);
    if (opzioni.FlGruppi)
        db.esegui(u"UPDATE gruppi SET fl_web = 1"_s);
    transazione.conferma();
    return nuovi;
}

// Who stays as he was, and why.
void nominaLasciati(Giro &giro)
{
    if (giro.lasciati.isEmpty())
        return;
    QString testo = u"NON AGGIORNATI, DA CORREGGERE\r\n"_s;
    for (const auto &[chi, motivo] : giro.lasciati.asKeyValueRange())
        testo += chi + u": "_s + motivo + u"\r\n"_s;
    giro.mostraElenco(u"Anagrafiche non aggiornate"_s, testo);
}

} // namespace

void Sincronizzazione(const Sessione &sessione, const Richiesta &richiesta, Spettatore &spettatore)
{
    esigi(richiesta.opzioni.lette,
          u"Le opzioni di Sorvane non sono state lette: nessun dato è stato inviato né scaricato."_s);
    const BloccoTabella unoPerVolta(sessione.db, u"SorvaneAnagrafica"_s);
    const QSet<int> appenaSegnati = richiesta.tutte ? segnaTutti(sessione.db, richiesta.opzioni) : QSet<int>();

    Giro giro(sessione, richiesta, spettatore);
    giro.oInterrompi([&] {
        riallineaChiavi(sessione, giro.servizio);
        SincronizzaTabelle(giro);
        SincronizzaAltreAnagrafiche(giro);
    });
    const int autocertificazioni = importaVariazioni(giro, appenaSegnati);
    importaFoto(giro);
    const bool completata = pubblicaIscritti(giro);
    // Logged before completata is looked at, so a run stopped by the user gets this line too.
    ScriviLogEvento(sessione, giro.servizio, EsitoEvento::Terminata, std::nullopt,
                    u"Pubblicazione anagrafiche terminata "_s
                        + (richiesta.tutte ? u"(tutti gli iscritti)"_s : QString()));
    spettatore.esportazione({});

    // Comes before the return below, so the names are shown even when the user stopped the run.
    nominaLasciati(giro);
    if (!completata)
        return sessione.dialogo.mostra(u"Aggiornamento interrotto!"_s, Icona::Avviso);
    if (autocertificazioni > 0)
        giro.riassumi(u"Scaricate %1 autocertificazioni"_s.arg(autocertificazioni));
    if (!giro.senzaProfessionista.isEmpty())
        giro.riassumi(u"Praticanti il cui professionista non è in archivio: "_s
                      + giro.senzaProfessionista.join(u", "_s));
    if (!giro.senzaCodice.isEmpty())
        giro.riassumi(u"Praticanti il cui professionista non ha un codice fiscale corretto: "_s
                      + giro.senzaCodice.join(u", "_s));
    sessione.dialogo.mostra(u"Aggiornamento completato!\r\n"_s + giro.riepilogo());
}

} // namespace Sorvane
