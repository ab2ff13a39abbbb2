#include "registers/trainees/dates/end_date.h"

#include "core/error_log.h"
#include "platform/values/format.h"
#include "platform/values/texts.h"
#include "registers/trainees/dates/end_date_rules.h"

using namespace Tirocinio;

namespace {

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
        if (!fine || fine->data == dati.fine)
            return;
        sessione.db.esegui(u"UPDATE praticante SET dt_fine_pratica = ? WHERE cd_matr = ?"_s, fine->data, dati.cdMatr);
        esito.data = fine->data;
        if (fine->data.isValid())
            esito.avvisi << avviso(dati, *fine);
    });
    return esito;
}

} // namespace

void FineRicalcolata::riferisci(Dialogo &dialogo) const
{
    if (!errori.isEmpty())
        dialogo.mostra(errori.join(u'\n'), Icona::Errore);
    for (const QString &riga : avvisi)
        dialogo.avvisa(riga);
}

FineRicalcolata Tirocinio::ricalcolaFinePratica(const Sessione &sessione, int cdMatr)
{
    QStringList nonCalcolati;
    return ricalcola(sessione, {u"cd_matr = ?"_s, {cdMatr}}, nonCalcolati);
}

QDate Tirocinio::DataFinePratica(const Sessione &sessione, int cdMatr)
{
    const FineRicalcolata esito = ricalcolaFinePratica(sessione, cdMatr);
    esito.riferisci(sessione.dialogo);
    return esito.data;
}

void Tirocinio::CalcolaFinePratica(const Sessione &sessione)
{
    const QString procedura = u"CalcolaFinePratica"_s;
    const Condizione inCorso{u"COALESCE(cd_abilitazione, 0) = 0 AND NOT fl_esito_esame AND NOT fl_compiuto_tirocinio"_s,
                             {}};
    try {
        QStringList nonCalcolati;
        ricalcola(sessione, inCorso, nonCalcolati).riferisci(sessione.dialogo);
        if (!nonCalcolati.isEmpty())
            annotaErrorLog(sessione.dialogo, procedura,
                           u"Data di fine pratica non calcolabile per le matricole "_s + nonCalcolati.join(u", "_s));
    } catch (const Errore &errore) {
        scriviErrorLog(sessione.dialogo, procedura, errore);
    }
}
