/*
 * Offices are rows of status_ragioniere with the event CS; from them follow the office in the
 * member's record and the signers in the college record. The functions load the offices through
 * incarichi(), latest first, and the searches depend on that order because they take the first
 * match. Assigning, deleting and updating run in a transaction, so that the events and what
 * follows from them change together. Signers may also have been chosen by hand, so they are
 * replaced only when a change of office, a departure or an empty place gives cause.
 */
#include "registers/procedures/offices.h"

#include "platform/values/format.h"
#include "registers/common/people/signers.h"
#include "registers/common/people/web_flag.h"
#include "registers/common/status/history.h"
#include "registers/procedures/events.h"

namespace {

// The end is the one that counts, not always the one in the row: incarichi() brings it forward
// when the holder left earlier.
struct Incarico
{
    qint64 riga = 0;
    int cdMatr = 0;
    QString carica;
    QDate dal;
    QDate al; // invalid: without end

    bool inCorso(QDate giorno) const { return dal <= giorno && (!al.isValid() || al >= giorno); }
    // An end before the start marks an office that counts as not held. Leaving the registers
    // cannot produce it, since the departure must be later than the start and so the end falls on
    // the start at the earliest.
    bool annullato() const { return al.isValid() && al < dal; }
};

// Of all members, the latest first.
std::vector<Incarico> incarichi(const Sessione &sessione)
{
    std::vector<Incarico> tutti;
    for (const Record &riga :
         sessione.db.tutte(u"SELECT rowid, cd_matr, cd_tip_evento, dt_evento, dt_dec_canc FROM status_ragioniere "
                           "WHERE cd_evento = 'CS' ORDER BY dt_evento DESC, rowid DESC"_s)) {
        Incarico incarico{riga.lungo(0), riga.intero(1), riga.testo(2), riga.data(3), riga.data(4)};
        const Storia storia = Storia::di(sessione, incarico.cdMatr);
        // A passage between the registers is no departure, and one before the start belongs to an
        // earlier membership.
        const auto uscita = std::ranges::find_if(storia.eventi(), [&](const Storia::Evento &evento) {
            return evento.cancella() && !evento.passaggio() && evento.dal > incarico.dal;
        });
        // With a term until 31 December and a departure on 10 June, the end becomes 9 June; a term
        // without end gets the same. One that ended on 9 June or earlier keeps its date.
        if (uscita != storia.eventi().end() && (!incarico.al.isValid() || incarico.al >= uscita->dal))
            incarico.al = uscita->dal.addDays(-1);
        tutti.push_back(incarico);
    }
    return tutti;
}

// The office that he holds today, in his record.
void scriviCarica(const Sessione &sessione, int cdMatr, const std::vector<Incarico> &tutti)
{
    const auto sua = std::ranges::find_if(tutti, [&](const Incarico &incarico) {
        return incarico.cdMatr == cdMatr && incarico.inCorso(sessione.dialogo.oggi());
    });
    const QVariant carica = sua == tutti.end() ? QVariant() : QVariant(sua->carica);
    // IS NOT also compares NULL, so an office can be entered where there was none and emptied when
    // it is over. An unchanged record is not written and does not set the web flag.
    if (sessione.db.esegui(u"UPDATE ragioniere SET Carica = ?1 WHERE cd_matr = ?2 AND Carica IS NOT ?1"_s, carica,
                           cdMatr)
        > 0)
        FlagWeb::imposta(sessione, cdMatr);
}

// A member without any events is not taken for one who left.
bool uscito(const Sessione &sessione, int cdMatr)
{
    const Storia storia = Storia::di(sessione, cdMatr);
    return !storia.eventi().empty() && !storia.posizione(false).iscritto() && !storia.posizione(true).iscritto();
}

// The text in tb_cariche is compared in lower case without blanks: "Vice Presidente" matches
// "vicepresidente", and the signer's office must be given in that form.
QString codice(Database &db, const Firmatario &firmatario)
{
    return db
        .valore(u"SELECT cd_tip_evento FROM tb_cariche WHERE replace(lower(ds_tip_evento), ' ', '') = ?"_s,
                firmatario.carica)
        .toString();
}

// Who signs may also be chosen by hand. He goes on after his own term until another one's begins, or he leaves.
void scriviFirmatari(const Sessione &sessione, const std::vector<Incarico> &tutti,
                     const std::function<bool(const Incarico &, int attuale)> &cambiato)
{
    Database &db = sessione.db;
    const QDate oggi = sessione.dialogo.oggi();
    for (const Firmatario &firmatario : Firmatario::tutti()) {
        const QString carica = codice(db, firmatario);
        const auto firma =
            db.primaRiga(u"SELECT %1, %2 FROM collegio_provinciale"_s.arg(firmatario.chiave, firmatario.cognome));
        const int attuale = firma ? firma->intero(0) : 0;
        bool nessuno = attuale && uscito(sessione, attuale); // unless there is a successor
        // A surname without a key was entered by hand and keeps its place; only when that too is
        // blank does the place count as empty.
        bool daScegliere = nessuno || (!attuale && firma && firma->testo(1).trimmed().isEmpty());
        QVariant inCarica; // the latest to begin
        for (const Incarico &incarico : tutti) {
            if (incarico.carica != carica)
                continue;
            if (incarico.inCorso(oggi) && inCarica.isNull())
                inCarica = incarico.cdMatr;
            // A change matters if the office runs today or belongs to the present signer. An
            // annulled one does not run on any day, so here it can only be the signer's own, and
            // then the place may be left empty.
            if (cambiato(incarico, attuale) && (incarico.inCorso(oggi) || incarico.cdMatr == attuale)) {
                daScegliere = true;
                nessuno |= incarico.annullato();
            }
        }
        // If the term of signer 12 has simply run out and nobody follows, nessuno is false and
        // inCarica null, so he stays. If he left the registers, nessuno is true and the place is
        // emptied, or given to whoever holds the office today.
        if (daScegliere && inCarica.toInt() != attuale && (nessuno || !inCarica.isNull()))
            firmatario.scrivi(db, inCarica);
    }
}

void aggiornaUno(const Sessione &sessione, int cdMatr, const std::vector<Incarico> &tutti, qint64 evento)
{
    scriviCarica(sessione, cdMatr, tutti);
    scriviFirmatari(sessione, tutti, [&](const Incarico &incarico, int) { return incarico.riga == evento; });
}

} // namespace

qint64 Cariche::assegna(const Sessione &sessione, int cdMatr, const QString &carica, QDate dal, QDate al)
{
    Transazione transazione(sessione.db);
    sessione.db.esegui(u"INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, dt_evento, dt_dec_canc, "
                       "fl_iscritto_elenco, nr_albo, nr_collegio) SELECT cd_matr, 'CS', ?, ?, ?, fl_iscritto_elenco, "
                       "nr_albo, nr_collegio FROM ragioniere WHERE cd_matr = ?"_s,
                       carica, dal, al, cdMatr);
    const qint64 evento = sessione.db.ultimaChiave();
    aggiornaUno(sessione, cdMatr, incarichi(sessione), evento);
    transazione.conferma();
    return evento;
}

void Cariche::elimina(const Sessione &sessione, const Record &elencata)
{
    Transazione transazione(sessione.db);
    const int cdMatr = Eventi::rileggi(sessione.db, elencata).intero(u"cd_matr");
    const qint64 evento = elencata.lungo(u"riga");
    std::vector<Incarico> tutti = incarichi(sessione);
    // The row is annulled in the list and deleted only afterwards: if it were missing from the
    // list, aggiornaUno() could not see that the signer's own office is the one that changed.
    std::ranges::find(tutti, evento, &Incarico::riga)->al = QDate::fromJulianDay(0); // it never was
    aggiornaUno(sessione, cdMatr, tutti, evento);
    sessione.db.esegui(u"DELETE FROM status_ragioniere WHERE rowid = ?"_s, evento);
    transazione.conferma();
}

void Cariche::aggiorna(const Sessione &sessione, QDate ultimoGiorno)
{
    const QDate oggi = sessione.dialogo.oggi();
    Transazione transazione(sessione.db);
    const std::vector<Incarico> tutti = incarichi(sessione);
    std::set<int> membri;
    for (const Incarico &incarico : tutti) {
        // The whole list goes in, so one call for a member covers all his offices.
        if (membri.insert(incarico.cdMatr).second)
            scriviCarica(sessione, incarico.cdMatr, tutti);
    }
    scriviFirmatari(sessione, tutti, [&](const Incarico &incarico, int attuale) {
        // With 10 May as the last day and today 12 May, this catches a start from 11 May on and an
        // end on 10 or 11 May. An office without end does not count as ended, because an invalid
        // date sorts before the valid ones.
        if (ultimoGiorno.isValid())
            return incarico.dal > ultimoGiorno || (incarico.al >= ultimoGiorno && incarico.al < oggi);
        // Without a last day, the signer must have had the same office himself and finished it
        // before the running one began. The validity test is needed because a missing end would
        // otherwise compare as earlier than that start.
        return incarico.inCorso(oggi) && std::ranges::any_of(tutti, [&](const Incarico &finito) {
                   return finito.cdMatr == attuale && finito.carica == incarico.carica && finito.al < incarico.dal
                          && finito.al.isValid();
               });
    });
    transazione.conferma();
}

void Cariche::confermaFirmatari(const Sessione &sessione)
{
    const std::vector<Incarico> tutti = incarichi(sessione);
    for (const Firmatario &firmatario : Firmatario::tutti()) {
        const auto firma = sessione.db.primaRiga(
            u"SELECT %1, trim(%2 || ' ' || COALESCE(%3, '')) "
            "FROM collegio_provinciale"_s.arg(firmatario.chiave, firmatario.cognome, firmatario.nome));
        const QString carica = codice(sessione.db, firmatario);
        // Finds the signer's latest term in this very office. If he has none, having been chosen
        // by hand, no question is asked.
        const auto ultimo = std::ranges::find_if(tutti, [&](const Incarico &incarico) {
            return firma && incarico.carica == carica && incarico.cdMatr == firma->intero(0);
        });
        if (ultimo == tutti.end() || !ultimo->al.isValid() || ultimo->al >= sessione.dialogo.oggi())
            continue;
        // A yes writes nothing, so the question returns at the next call; a no empties the
        // signer's place.
        if (!sessione.dialogo.conferma(
                u"Il mandato di %1 come %2 è terminato il %3, e nessuno gli è succeduto. Firma ancora le lettere?"_s
                    .arg(firma->testo(1), firmatario.carica, testoData(ultimo->al))))
            firmatario.scrivi(sessione.db, {});
    }
}

void Cariche::dopoUnEvento(const Sessione &sessione, int cdMatr)
{
    // With today as the last day no term can count as just ended; a signer who has left is found
    // through uscito() instead. Members who never had an office are spared the reading of all the
    // others.
    if (sessione.db.esiste(u"SELECT 1 FROM status_ragioniere WHERE cd_matr = ? AND cd_evento = 'CS'"_s, cdMatr))
        aggiorna(sessione, sessione.dialogo.oggi());
}
