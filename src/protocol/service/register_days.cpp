/*
 * Decides which dates protocol entries may carry and when they may be changed. The checks rest on
 * one boundary, the day of the last daily register: days up to it are closed, later ones open. On
 * top come the order of dates by number, the ban on future days and the terms for dating back. A
 * check returns quietly or refuses through esigi. Nothing is remembered between calls, so an
 * answer holds only as long as the database stays as it was read.
 */
#include "protocol/service/register_days.h"

#include "core/setting_names.h"
#include "platform/database/lock_file.h"
#include "platform/values/holidays.h"
#include "protocol/service/numbering.h"

namespace Protocollo {

namespace {

const QString dataProtocollo = u"dt_protocollo"_s;

void controllaAperto(const Sessione &sessione, QDate data)
{
    const QDate ultimo = DataUltimoRegistroGiornaliero(sessione);
    esigi(!ultimo.isValid() || data > ultimo,
          u"Attenzione, registro giornaliero già elaborato per il %1!"_s.arg(testoData(ultimo)), dataProtocollo);
}

// Invalid for one that stands in none.
QDate giornoDelSuoRegistro(Database &db, const Chiave &chiave)
{
    // MIN without GROUP BY gives one row even when nothing matches, so there is a row to
    // dereference; its null becomes the invalid date.
    const Condizione dove = chiave.doveConTipo();
    return db
        .primaRiga(u"SELECT MIN(dt_protocollo) FROM prot_rgp JOIN prot_rgp_reg USING (id_rgp) WHERE "_s + dove.testo,
                   dove.valori)
        ->data(0);
}

// No register takes an entry of that day, whatever the numbers beside it. Before the first one stand those alone whose
// numbers came before.
bool giornoImpossibile(const Sessione &sessione, const Chiave &chiave, QDate data)
{
    if (const QDate suo = giornoDelSuoRegistro(sessione.db, chiave); suo.isValid())
        return data != suo;
    // Say the registers run from 10 to 15 March. Number 7, in none of them, can't be of 12 March;
    // of 5 March it can, unless a lower number of its year already stands in a register.
    return data > oggi(sessione)
           || (giornoChiuso(sessione, data)
               && (data >= inizioRegistri(sessione)
                   || sessione.db.esiste(u"SELECT 1 FROM prot_rgp_reg WHERE anno = ? AND id_prot < ?"_s, chiave.anno,
                                         chiave.numero)));
}

// The nearest numbers on both sides bound the date: 12, between 11 of 3 May and 13 of 6 May, takes
// 3 to 6 May, both included. A correction ignores a neighbour whose own date is impossible.
void controllaPosto(const Sessione &sessione, const Chiave &chiave, QDate data, bool correzione = false)
{
    controllaAnno(chiave, data);
    for (const bool dopo : {false, true}) {
        const auto vicina = voceVicina(sessione, chiave, dopo);
        // Two wrong dates side by side would keep each other from being corrected.
        if (vicina && !(correzione && giornoImpossibile(sessione, vicina->chiave, vicina->data)))
            controllaOrdine(data, *vicina, dopo);
    }
    esigi(data <= oggi(sessione), u"Attenzione, non è consentito inserire registrazioni nel futuro!"_s, dataProtocollo);
}

} // namespace

QDateTime adesso(const Sessione &sessione)
{
    constexpr std::chrono::seconds trascurabile(2); // some servers count no finer
    const std::chrono::milliseconds scarto = sessione.db.blocchi()->scarto();
    const QDateTime qui = sessione.dialogo.adesso();
    // A gap of 1.5 seconds is left alone, one of 5 is added to the local time.
    return std::chrono::abs(scarto) > trascurabile ? qui.addMSecs(scarto.count()) : qui;
}

Regime Regime::leggi(const Sessione &sessione)
{
    const bool numerazione = sessione.impostazioni(Impostazioni::AnnoProtocolloNumerazioneUnica) != 0;
    return {numerazione ? sessione.impostazioni(Impostazioni::ProtocolloInformatico) : 0};
}

// On a Wednesday 2, back to Monday; on a Monday 4, over the weekend to Thursday; on a Tuesday 2 +
// 2 = 4, to Friday. The reference is yesterday, or Friday on a Monday, and a holiday there adds a
// day: on a Friday after a festive Thursday 3, to Tuesday.
int MaxGiorniDataProtocollo(QDate oggi)
{
    const bool lunedi = oggi.dayOfWeek() == Qt::Monday;
    const QDate riferimento = oggi.addDays(lunedi ? -3 : -1);
    int giorni = lunedi ? 4 : 2;
    if (festivo(riferimento))
        giorni += riferimento == QDate(riferimento.year(), 12, 26) ? 2 : 1; // Christmas lies before it
    if (riferimento.dayOfWeek() == Qt::Monday)
        giorni += 2;
    return giorni;
}

QDate DataUltimoRegistroGiornaliero(const Sessione &sessione, bool flInviato)
{
    // With flInviato only sent registers count; if none was sent, the day before the configured
    // start answers, even when registers exist.
    const QDate ultimo =
        sessione.db.primaRiga(u"SELECT MAX(dt_protocollo) FROM prot_rgp WHERE fl_invio OR NOT ?"_s, flInviato)->data(0);
    if (ultimo.isValid())
        return ultimo;
    // With a start of 10 March this is the 9th, so that days before the start count as closed.
    const QDate vigilia = sessione.impostazioni(Impostazioni::DataProtocolloInformatico).addDays(-1);
    return vigilia <= oggi(sessione) ? vigilia : QDate();
}

QDate inizioRegistri(const Sessione &sessione)
{
    const QDate primo = sessione.db.primaRiga(u"SELECT MIN(dt_protocollo) FROM prot_rgp"_s)->data(0);
    return primo.isValid() ? primo : DataUltimoRegistroGiornaliero(sessione).addDays(1);
}

bool giornoChiuso(const Sessione &sessione, QDate giorno)
{
    const QDate ultimo = DataUltimoRegistroGiornaliero(sessione);
    return ultimo.isValid() && giorno <= ultimo;
}

QDate primoGiornoAperto(Database &db, QDate ultimo)
{
    // MIN passes over nulls, so either half may find nothing; only when both do is the result
    // invalid.
    return db
        .primaRiga(u"SELECT MIN(giorno) FROM (SELECT MIN(dt_protocollo) AS giorno FROM prot_registrazione "
                   "WHERE dt_protocollo >= ?1 UNION ALL SELECT MIN(dataora) FROM prot_reg_mod WHERE dataora >= ?1 "
                   "AND tipo <> 'INT')"_s,
                   ultimo.addDays(1))
        ->data(0);
}

Condizione modificheDaElencare(const Sessione &sessione, QDate giorno)
{
    // A change already listed has its id_rgp, and the lower bound leaves out those made before the
    // registers began.
    return Condizione{u"id_rgp IS NULL AND tipo <> 'INT' AND "_s}
           + traDate(u"dataora"_s, inizioRegistri(sessione), giorno);
}

void controllaAnno(const Chiave &chiave, QDate data)
{
    esigi(data.year() == chiave.anno, u"L'anno non corrisponde alla data di protocollo!"_s, dataProtocollo,
          Icona::Nessuna);
}

std::optional<Vicina> voceVicina(const Sessione &sessione, const Chiave &chiave, bool dopo)
{
    Condizione dove{u"anno = ? AND mese = ? AND id_prot %1 ?"_s.arg(dopo ? u">" : u"<"),
                    {chiave.anno, chiave.mese, chiave.numero}};
    // With separate numbering IN and OUT each count for themselves, so the neighbour of OUT 5 must
    // be an OUT; internal entries have a table of their own.
    if (!chiave.interno() && !numerazioneUnica(sessione, chiave.anno))
        dove += {u" AND tipo = ?"_s, {chiave.tipo}};
    const auto riga = sessione.db.primaRiga(u"SELECT * FROM %1 WHERE %2 ORDER BY id_prot %3 LIMIT 1"_s.arg(
                                                chiave.tabella(), dove.testo, dopo ? u"ASC" : u"DESC"),
                                            dove.valori);
    return riga ? std::optional(Vicina{Chiave::di(*riga), riga->data(u"dt_protocollo")}) : std::nullopt;
}

void controllaOrdine(QDate data, const Vicina &vicina, bool dopo)
{
    const QString quale = u" ("_s + numeroConData(vicina.chiave.numero, vicina.data) + u')';
    if (!vicina.data.isValid())
        return;
    esigi(dopo || data >= vicina.data,
          u"Attenzione, la data del protocollo non può essere inferiore a quella del protocollo precedente!"_s + quale,
          dataProtocollo);
    esigi(!dopo || data <= vicina.data,
          u"Attenzione, la data del protocollo non può essere superiore a quella del protocollo successivo!"_s + quale,
          dataProtocollo);
}

void ControllaRegistroGiornaliero(const Sessione &sessione, QDate data)
{
    const QDate ultimo = DataUltimoRegistroGiornaliero(sessione);
    if (!ultimo.isValid())
        return;
    controllaAperto(sessione, data);
    // Last register 10 May, first later activity on the 12th: 11 and 12 May pass, the 13th waits
    // until the 12th has its register.
    const QDate aperto = primoGiornoAperto(sessione.db, ultimo);
    esigi(!aperto.isValid() || data <= aperto,
          u"Attenzione, prima di procedere con le registrazioni del %1 occorre inviare il registro giornaliero "
          "del %2!"_s.arg(testoData(data), testoData(aperto)),
          dataProtocollo);
}

void controllaGiornoModifica(const Sessione &sessione)
{
    esigi(!giornoChiuso(sessione, oggi(sessione)),
          u"Non è consentita la modifica dei protocolli con data incongruente con l'invio del registro giornaliero!"_s,
          {}, Icona::Nessuna);
}

// Sets the lower limit alone: a future date passes here, and controllaPosto is what stops it.
void controllaTermini(const Sessione &sessione, QDate data, const Regime &regime)
{
    const QDate oggi = Protocollo::oggi(sessione);
    if (regime.ProtocolloInformatico == 1)
        esigi(data.daysTo(oggi) <= MaxGiorniDataProtocollo(oggi),
              u"Attenzione, non è consentito inserire registrazioni oltre due giorni lavorativi!"_s, dataProtocollo);
    else
        esigi(data >= oggi, u"Attenzione, non è consentito inserire registrazioni in date precedenti!"_s,
              dataProtocollo);
}

void controllaNuovaVoce(const Sessione &sessione, const Chiave &chiave, QDate data, const Regime &regime)
{
    if (!regime.informatico() || chiave.interno())
        return controllaAnno(chiave, data);
    controllaAperto(sessione, data);
    controllaPosto(sessione, chiave, data);
}

void controllaVoceCambiata(const Sessione &sessione, const Chiave &chiave, QDate prima, QDate dopo,
                           const Regime &regime)
{
    if (dopo != prima)
        controllaAnno(chiave, dopo);
    if (!regime.informatico() || chiave.interno())
        return;
    // Asked even when the date stays, because the change itself falls on today, whose register may
    // already be made.
    controllaGiornoModifica(sessione);
    if (dopo == prima)
        return;
    const QDate suo = giornoDelSuoRegistro(sessione.db, chiave);
    // An entry in a register may only return to that register's day: any other date fails here,
    // since its own day is closed. One in no register needs the new day open.
    if (dopo != suo) // an older version may have taken it out of there
        controllaAperto(sessione, suo.isValid() ? suo : dopo);
    controllaPosto(sessione, chiave, dopo, true);
    if (!dataDaCorreggere(sessione, chiave, prima))
        controllaTermini(sessione, dopo, regime);
}

bool dataDaCorreggere(const Sessione &sessione, const Chiave &chiave, QDate data)
{
    if (data.year() != chiave.anno)
        return true;
    if (chiave.interno())
        return false;
    if (const QDate suo = giornoDelSuoRegistro(sessione.db, chiave); suo.isValid())
        return data != suo;
    // The neighbours alone don't suffice here: number 5 of 10 May is wrong as soon as any lower
    // number of that year and month, say 2, is dated 12 May.
    return giornoImpossibile(sessione, chiave, data)
           || sessione.db.esiste(u"SELECT 1 FROM prot_registrazione WHERE anno = ?1 AND mese = ?2 AND "
                                 "(id_prot < ?3 AND dt_protocollo > ?4 OR id_prot > ?3 AND dt_protocollo < ?4)"_s,
                                 chiave.anno, chiave.mese, chiave.numero, data);
}

} // namespace Protocollo
