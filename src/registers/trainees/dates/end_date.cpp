/*
 * Recomputes the stored end of traineeships and gathers what the user should hear about it. The
 * dates come from calcolaFine, and aggiornaSuperati decides through two callbacks who is written.
 * Nothing is shown while the rows are being written: the outcome is collected in FineRicalcolata,
 * and riferisci shows it afterwards.
 */
#include "registers/trainees/dates/end_date.h"

#include "core/error_log.h"
#include "platform/values/format.h"
#include "platform/values/texts.h"
#include "registers/trainees/dates/end_date_rules.h"

using namespace Tirocinio;

namespace {

const QString procedura = u"CalcolaFinePratica"_s;

QString avviso(const DatiFinePratica &dati, const Fine &fine)
{
    const QString riga = u"%1 (%2) - Data Inizio pratica: %3 - %4"_s.arg(
        dati.nominativo, dati.codiceFiscale, testoData(dati.inizio),
        Testi::testoModifica(u"Data fine pratica"_s, testoData(dati.fine), testoData(fine.data)));
    return fine.scartato.isEmpty() ? riga : riga + u" - [Scartato: %1]"_s.arg(fine.scartato);
}

QString antecedente(const DatiFinePratica &dati)
{
    return u"ATTENZIONE, la data di fine pratica calcolata è antecedente la data di inizio pratica (%1)!"_s.arg(
        dati.nominativo);
}

// Its "data" is that of the last of them.
FineRicalcolata ricalcola(const Sessione &sessione, const Condizione &quali, QStringList &nonCalcolati)
{
    const Conteggio conteggio(sessione);
    FineRicalcolata esito;
    // Run on the trainees as first looked over. An end before the start is reported here, so it
    // appears even when the stored date already matches and nothing gets written. A trainee
    // without a computable end keeps his stored date, compares equal and is left alone.
    const auto superato = [&](const DatiFinePratica &dati) {
        const auto fine = calcolaFine(dati, conteggio);
        esito.data = fine ? fine->data : dati.fine;
        if (!fine)
            nonCalcolati << QString::number(dati.cdMatr);
        else if (fine->data.isValid() && fine->data < fine->inizio)
            esito.errori << antecedente(dati);
        return esito.data != dati.fine;
    };
    aggiornaSuperati(sessione, quali, superato, [&](const DatiFinePratica &dati) {
        const auto fine = calcolaFine(dati, conteggio);
        // The data have been read again by now, so the end is computed anew and may turn out to
        // need no change after all.
        if (!fine || fine->data == dati.fine)
            return;
        sessione.db.esegui(u"UPDATE praticante SET dt_fine_pratica = ?, fl_web = 1 WHERE cd_matr = ?"_s, fine->data,
                           dati.cdMatr);
        esito.data = fine->data;
        // A date that has been cleared is stored too, but gives no notice.
        if (fine->data.isValid())
            esito.avvisi << avviso(dati, *fine);
    });
    return esito;
}

} // namespace

void FineRicalcolata::riferisci(Dialogo &dialogo) const
{
    // The errors share one message; the notices are passed on one by one.
    if (!errori.isEmpty())
        dialogo.mostra(errori.join(u'\n'), Icona::Errore);
    for (const QString &riga : avvisi)
        dialogo.avvisa(riga);
}

QDate Tirocinio::finePratica(const Sessione &sessione, int cdMatr)
{
    const auto dati = LeggiDatiFinePratica(sessione, cdMatr);
    const auto fine = dati ? calcolaFine(*dati, Conteggio(sessione)) : std::nullopt;
    // Falls back to the stored date when the end can't be computed, and to an invalid date for an
    // unknown key.
    return fine ? fine->data : dati ? dati->fine : QDate();
}

FineRicalcolata Tirocinio::ricalcolaFinePratica(const Sessione &sessione, int cdMatr)
{
    QStringList nonCalcolati;
    // The list of those not calculated is dropped here; ricalcolaFini is the one that logs it.
    return ricalcola(sessione, {u"cd_matr = ?"_s, {cdMatr}}, nonCalcolati);
}

FineRicalcolata Tirocinio::ricalcolaFini(const Sessione &sessione, const Condizione &quali)
{
    QStringList nonCalcolati;
    FineRicalcolata esito = ricalcola(sessione, quali, nonCalcolati);
    if (!nonCalcolati.isEmpty())
        annotaErrorLog(sessione.dialogo, procedura,
                       u"Data di fine pratica non calcolabile per le matricole "_s + nonCalcolati.join(u", "_s));
    return esito;
}

void Tirocinio::CalcolaFinePratica(const Sessione &sessione)
{
    // An Errore stops here and is logged, so the caller goes on without the new dates.
    try {
        ricalcolaFini(sessione).riferisci(sessione.dialogo);
    } catch (const Errore &errore) {
        scriviErrorLog(sessione.dialogo, procedura, errore);
    }
}
