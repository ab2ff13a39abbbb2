/*
 * Keeps the history of a professional company's events and derives from it the status columns of
 * the company's own row. A caller reads a Storia, asks proposta for the columns of the next event,
 * has controlla verify the completed event, and then adds, changes or deletes through one common
 * routine. That routine locks the company, makes sure the history is still the one that was read,
 * applies the change and recomputes the row from the whole history. Events of an iter held at
 * another order stay in the history but don't count for the company's own status, number or date.
 */
#include "registers/practices/company_events.h"

#include "platform/database/locks.h"
#include "registers/common/people/web_flag.h"
#include "registers/common/status/company_status.h"
#include "registers/other/records.h"
#include "registers/practices/partners.h"

using Stp::Storia;

namespace {

const QString ordineEsterno = u"cd_ordine_collegio_iter_ext"_s;
const QString incongruo = u"Attenzione, si è verificato un errore nel congruità dello status!"_s;

// What an event may follow.
const QHash<QString, QStringList> precedenti{{u"DI"_s, {QString(), u"DR"_s, u"CA"_s}},
                                             {u"IS"_s, {u"DI"_s}},
                                             {u"DR"_s, {u"DI"_s}},
                                             {u"SO"_s, {u"IS"_s, u"TS"_s}},
                                             {u"TS"_s, {u"SO"_s}},
                                             {u"CA"_s, {u"IS"_s, u"SO"_s, u"TS"_s}}};

// An own iter has 0 here; the query on the numbers below treats null in the same way.
bool esterno(const Record &evento)
{
    return evento.intero(ordineEsterno) > 0;
}

// A number stays with its company: also with one that was cancelled and has applied again, whose row has none.
const QString numeriDati =
    u"(SELECT cd_gruppo, nr_sezione, dt_iscrizione FROM associati UNION ALL SELECT cd_gruppo, nr_sezione, dt_evento "
    "FROM associati_status WHERE cd_evento = 'IS' AND COALESCE(cd_ordine_collegio_iter_ext, 0) = 0)"_s;

// The other company with the highest number up to this one; refuses when it has the very same.
std::optional<Record> cheLoPrecede(Database &db, int gruppo, int numero)
{
    // BETWEEN starts at 1 because rows without a number are stored with 0. Descending order puts
    // the nearest number first: with 3, 5 and 9 taken by others, asking for 7 returns 5, while
    // asking for 5 finds the same number and refuses. The company's own rows are left out, so it
    // may take back a number it already had.
    const auto altro = db.primaRiga(u"SELECT ds_descrizione, n.nr_sezione, n.dt_iscrizione FROM %1 n "
                                    "JOIN associati USING (cd_gruppo) WHERE cd_gruppo <> ? "
                                    "AND n.nr_sezione BETWEEN 1 AND ? ORDER BY n.nr_sezione DESC"_s.arg(numeriDati),
                                    gruppo, numero);
    if (altro && altro->intero(u"nr_sezione") == numero)
        throw Rifiuto(
            u"Attenzione, esiste già lo studio associato '%1' con questo numero di iscrizione!"_s.arg(altro->testo(0)),
            u"nr_sezione"_s);
    return altro;
}

void controllaNumero(const Sessione &sessione, int gruppo, const QVariantMap &evento)
{
    const int numero = evento[u"nr_sezione"_s].toInt();
    esigi(numero > 0, u"Il numero di iscrizione non è indicato!"_s, u"nr_sezione"_s);
    const auto altro = cheLoPrecede(sessione.db, gruppo, numero);
    // Without a predecessor the expected number is 1. After 12, number 13 passes silently, while
    // 15 leaves a gap and needs the user's consent.
    proseguiSe(numero == (altro ? altro->intero(u"nr_sezione") : 0) + 1
                   || sessione.dialogo.conferma(u"Attenzione, il numero di iscrizione non è in sequenza, confermi?"_s),
               u"nr_sezione"_s);
    // Dates must rise with the numbers, but two registrations on the same day are allowed. Unlike
    // the gap above, this cannot be confirmed away.
    esigi(!altro || altro->data(u"dt_iscrizione") <= evento[u"dt_evento"_s].toDate(),
          u"Attenzione, la data di iscrizione non è in sequenza!"_s, u"dt_evento"_s);
}

void controllaDomanda(const Sessione &sessione, int gruppo, const QVariantMap &evento)
{
    // An application in another order's iter is excused from the attachments. For an own one the
    // first two are compulsory; the third concerns only some companies' members and is not tested.
    esigi(evento[ordineEsterno].toInt() > 0
              || (evento[u"fl_allegato1"_s].toBool() && evento[u"fl_allegato2"_s].toBool()),
          u"Non sono stati presentati tutti gli allegati previsti per legge!"_s, u"fl_allegato1"_s);
    proseguiSe(
        !Soci::legaliRappresentanti(sessione, gruppo).isEmpty()
        || sessione.dialogo.conferma(u"Non è stato indicato il legale rappresentante della società. Continuo?"_s));
    // A null text fails the comparison in SQL just as a blank one does, so both lead to the
    // question.
    proseguiSe(
        sessione.db.esiste(u"SELECT 1 FROM associati WHERE cd_gruppo = ? AND trim(ds_oggetto_prof) <> ''"_s, gruppo)
        || sessione.dialogo.conferma(u"Non è stato indicato l'oggetto professionale della società. Continuo?"_s));
}

// The company's columns, from the events of its own iters.
void deriva(Database &db, const Storia &storia)
{
    // DI and DR are not listed, so a company whose last own event is one of them gets an empty
    // status. TS gives IS again, since the end of a suspension restores the registration.
    static const QHash<QString, QString> stati{
        {u"IS"_s, u"IS"_s}, {u"TS"_s, u"IS"_s}, {u"SO"_s, u"SO"_s}, {u"CA"_s, u"CA"_s}};
    QString ultimo;
    int iter = 0;
    QVariant numero;
    QVariant giorno;
    // The last own event decides status and iter, while number and date come from the last DI or
    // IS. A new application clears them: after DI, IS with number 7, CA and a second DI, the row
    // has no number, an empty status, fl_domanda set and iter 2. SO, TS, CA and DR leave them as
    // they were.
    for (const Record &evento : storia.eventi) {
        if (esterno(evento))
            continue;
        ultimo = evento.testo(u"cd_evento");
        iter = evento.intero(u"cd_iter");
        if (ultimo == u"DI" || ultimo == u"IS") {
            numero = ultimo == u"IS" ? evento.valore(u"nr_sezione") : QVariant();
            giorno = ultimo == u"IS" ? evento.valore(u"dt_evento") : QVariant();
        }
    }
    if (ultimo == u"IS")
        cheLoPrecede(db, storia.gruppo, numero.toInt()); // another workstation may have given it away meanwhile
    db.esegui(u"UPDATE associati SET cd_stato_attuale = ?, fl_domanda = ?, cd_iter = ?, dt_iscrizione = ?, "
              "nr_sezione = ? WHERE cd_gruppo = ?"_s,
              stati.value(ultimo, u""_s), ultimo == u"DI", iter, giorno, numero, storia.gruppo);
}

// The common frame of every change to the events. Lock and transaction come first, then the
// history is read again, so that the comparison and the change rest on the same state. The change
// itself is passed in as cambio and runs only after the comparison has succeeded; all that follows
// is confirmed together with it.
void scrivi(const Sessione &sessione, const Storia &letta, const std::function<void()> &cambio)
{
    Database &db = sessione.db;
    const BloccoRecord blocco(db, u"associati"_s, letta.gruppo);
    Transazione transazione(db);
    esigi(AltriRegistri::leggi(db, u"A", letta.gruppo).has_value(),
          u"Errore in aggiornamento: studio associato non trovato!"_s);
    const Storia prima = Storia::di(db, letta.gruppo);
    // Only the last Progressivo is compared, which reveals an event added or deleted in the
    // meantime.
    esigi(prima.progressivo() == letta.progressivo(), incongruo);
    cambio();
    // What happens in another order's iter changes nothing here.
    const Storia dopo = Storia::di(db, letta.gruppo);
    // The index of the event that was added, changed or deleted. Going from 3 events to 4, or from
    // 4 to 3, gives 3, which exists in only one of the two histories; a change among 4 also gives
    // 3, found in both. Both are asked because a change can move the event between an own iter and
    // an external one.
    const size_t toccato = std::max(prima.eventi.size(), dopo.eventi.size()) - 1;
    const auto nostro = [toccato](const Storia &storia) {
        return toccato < storia.eventi.size() && !esterno(storia.eventi[toccato]);
    };
    if (nostro(prima) || nostro(dopo))
        deriva(db, dopo);
    FlagWeb::impostaClasse(sessione, u"A", letta.gruppo);
    transazione.conferma();
}

// Picks out the last event of the history, which must not be empty.
Condizione ultimoDi(const Storia &storia)
{
    return {u"cd_gruppo = ? AND cd_iter = ? AND Progressivo = ?"_s,
            {storia.gruppo, storia.eventi.back().valore(u"cd_iter"), storia.progressivo()}};
}

} // namespace

Condizione Stp::elenco(int gruppo)
{
    // The order matters beyond display: the rest of the code takes the last row as the latest
    // event. The outer join keeps the events of own iters, which have no order to be matched.
    return {u"SELECT s.*, %1 AS Evento, %2 AS Motivo, o.Comune AS OrdineExt FROM associati_status s "
            "LEFT JOIN ElencoOrdini o ON o.ID = s.cd_ordine_collegio_iter_ext WHERE cd_gruppo = ? "
            "ORDER BY cd_iter, Progressivo"_s.arg(clsStpStatus::sqlEvento(), clsStpStatus::sqlMotivo()),
            {gruppo}};
}

Storia Storia::di(Database &db, int gruppo)
{
    const Condizione sql = elenco(gruppo);
    return {gruppo, db.tutte(sql.testo, sql.valori)};
}

bool Storia::ammette(const QString &evento) const
{
    const QString ultimo = eventi.empty() ? QString() : eventi.back().testo(u"cd_evento");
    // An unknown code has no predecessors and is not admitted. Once there are external iters, a
    // new application is possible only after a cancellation, no longer after a refusal.
    return precedenti[evento].contains(ultimo) && (evento != u"DI" || ultimo == u"CA" || !conIterEsterni());
}

bool Storia::inSequenza() const
{
    for (size_t i = 0; i < eventi.size(); ++i) {
        const QString codice = eventi[i].testo(u"cd_evento");
        // An event is the first of its iter when the one before it belongs to a different iter. DI
        // may stand only there, and IS, DR and CA never: DI, IS, CA and then DI in iter 2 passes,
        // a history opening with IS does not. SO and TS are not tested themselves.
        const bool primo = i == 0 || eventi[i - 1].intero(u"cd_iter") != eventi[i].intero(u"cd_iter");
        if (codice == u"DI" && !primo)
            return false;
        if ((codice == u"IS" || codice == u"DR" || codice == u"CA")
            && (primo || !precedenti[codice].contains(eventi[i - 1].testo(u"cd_evento"))))
            return false;
    }
    return true;
}

bool Storia::conIterEsterni() const
{
    return std::ranges::any_of(eventi, esterno);
}

QString Storia::ultimoEvento() const
{
    if (eventi.empty())
        return {};
    const Record &ultimo = eventi.back();
    const QString motivo = ultimo.nullo(u"Motivo") ? QString() : u" (%1)"_s.arg(ultimo.testo(u"Motivo"));
    // Gives the event with its reason in brackets and the description on a second line; trimmed
    // drops the line break when there is no description.
    return u"%1%2\n%3"_s.arg(ultimo.testo(u"Evento"), motivo, ultimo.testo(u"ds_motivo")).trimmed();
}

QVariantMap Stp::proposta(Database &db, const Storia &storia, const QString &evento)
{
    esigi(storia.ammette(evento), incongruo);
    const auto ultimo = [&](const QString &colonna) {
        return storia.eventi.empty() ? QVariant() : storia.eventi.back().valore(colonna);
    };
    // Only an application opens a new iter, but Progressivo runs on across iters. After a
    // cancellation with iter 1 and Progressivo 4, a DI gets iter 2 and Progressivo 5; in an empty
    // history both become 1.
    QVariantMap valori{{u"cd_iter"_s, ultimo(u"cd_iter"_s).toInt() + (evento == u"DI")},
                       {u"Progressivo"_s, storia.progressivo() + 1}};
    if (evento == u"DI")
        return valori;
    valori[ordineEsterno] = ultimo(ordineEsterno);
    // Later events carry on the number of the one before. An own registration is offered the
    // highest number ever given plus one, including those of cancelled companies; an external one
    // gets no proposal, as its number belongs to the other order.
    if (evento != u"IS")
        valori[u"nr_sezione"_s] = ultimo(u"nr_sezione"_s);
    else if (!esterno(storia.eventi.back()))
        valori[u"nr_sezione"_s] = db.valore(u"SELECT COALESCE(MAX(nr_sezione), 0) + 1 FROM "_s + numeriDati);
    // A registration keeps the reason and order of its application, and the end of a suspension
    // those of the suspension. A cancellation inherits them only when the event before it has the
    // reason TR.
    if (evento == u"IS" || evento == u"TS" || (evento == u"CA" && ultimo(u"cd_motivo"_s) == u"TR"_s)) {
        valori[u"cd_motivo"_s] = ultimo(u"cd_motivo"_s);
        valori[u"cd_ordine_collegio"_s] = ultimo(u"cd_ordine_collegio"_s);
    }
    return valori;
}

void Stp::controlla(const Sessione &sessione, const Storia &storia, const QVariantMap &evento)
{
    const QString codice = evento[u"cd_evento"_s].toString();
    const QString motivo = evento[u"cd_motivo"_s].toString();
    const QDate giorno = evento[u"dt_evento"_s].toDate();
    const auto e = [&codice](const QString &codici) { return codici.split(u' ').contains(codice); };

    esigi(giorno.isValid(), u"La data dell'evento non è corretta!"_s, u"dt_evento"_s);
    esigi(storia.eventi.empty() || storia.eventi.back().data(u"dt_evento") <= giorno,
          u"La data dell'evento è precedente all'ultimo evento inserito!"_s, u"dt_evento"_s);
    esigi(!e(u"IS DR SO"_s) || evento[u"dt_delibera"_s].toDate().isValid(), u"La data della delibera non è corretta!"_s,
          u"dt_delibera"_s);
    esigi(!e(u"DI SO CA"_s) || !motivo.isEmpty(), u"Il motivo non è indicato!"_s, u"cd_motivo"_s);
    // With the reason TR the other order must be known: where the company comes from for DI, where
    // it goes for CA.
    esigi(!e(u"DI CA"_s) || motivo != u"TR" || evento[u"cd_ordine_collegio"_s].toInt() > 0,
          (codice == u"DI" ? u"Provenienza"_s : u"Cancellazione"_s) + u" non è indicata!"_s, u"cd_ordine_collegio"_s);
    if (codice == u"DI")
        controllaDomanda(sessione, storia.gruppo, evento);
    // Numbers of external iters follow another order's sequence, so they are not compared with the
    // ones given here.
    if (codice == u"IS" && evento[ordineEsterno].toInt() == 0)
        controllaNumero(sessione, storia.gruppo, evento);
    if (codice == u"SO" && motivo == u"TD") {
        const QDate fine = evento[u"dt_fine_sosp"_s].toDate();
        esigi(fine.isValid(), u"La data della fine sospensione non è corretta!"_s, u"dt_fine_sosp"_s);
        esigi(fine >= giorno, u"La data di fine sospensione è precedente all'evento!"_s, u"dt_evento"_s);
    }
    proseguiSe((evento[u"dt_protocollo"_s].toDate().isValid() && !evento[u"nr_protocollo"_s].toString().isEmpty())
                   || sessione.dialogo.conferma(u"I dati relativi al protocollo non sono inseriti, confermi?"_s),
               u"dt_protocollo"_s);
}

void Stp::aggiungi(const Sessione &sessione, const Storia &storia, const QVariantMap &evento)
{
    scrivi(sessione, storia, [&] {
        // Iter and Progressivo are computed again under the lock and replace whatever the form
        // holds; proposta also refuses an event that may not follow the last one.
        const QVariantMap numeri = proposta(sessione.db, storia, evento[u"cd_evento"_s].toString());
        QVariantMap riga = evento;
        riga.insert({{u"cd_gruppo"_s, storia.gruppo},
                     {u"cd_iter"_s, numeri[u"cd_iter"_s]},
                     {u"Progressivo"_s, numeri[u"Progressivo"_s]}});
        // A column the event lacks is written as 0 rather than null, the value the queries above
        // take as no number and no external order.
        for (const QString &colonna : {u"nr_sezione"_s, u"cd_ordine_collegio"_s, ordineEsterno})
            riga[colonna] = evento[colonna].toInt();
        sessione.db.inserisci(u"associati_status"_s, riga);
    });
}

void Stp::modifica(const Sessione &sessione, const Storia &storia, const QVariantMap &cambiati)
{
    if (cambiati.isEmpty())
        return;
    scrivi(sessione, storia, [&] {
        // Exactly one row must match, otherwise the event has gone and the refusal comes before
        // the transaction is confirmed.
        esigi(sessione.db.aggiorna(u"associati_status"_s, cambiati, ultimoDi(storia)) == 1,
              u"Attenzione, errore in aggiornamento!"_s);
    });
}

void Stp::elimina(const Sessione &sessione, const Storia &storia)
{
    scrivi(sessione, storia, [&] {
        // The company's row follows the events that remain: deleting the IS after a DI clears
        // number and date and turns the company back into an applicant.
        sessione.db.esegui(u"DELETE FROM associati_status WHERE "_s + ultimoDi(storia).testo, ultimoDi(storia).valori);
    });
}
