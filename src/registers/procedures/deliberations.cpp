/*
 * Carries out the council's decision on a pending application. decidi locks the application, opens
 * a transaction, checks the dates and then either records a refusal or hands over to approva,
 * which registers, cancels or, for a passage, does both. iscrivi and cancella first write the
 * outcome on the application and then call Eventi::daDomanda, which copies the event from the
 * stored rows, so that order has to stay. concludi and avvisaEseguita are separate steps for the
 * caller: questions and messages about the result.
 */
#include "registers/procedures/deliberations.h"

#include "fees/common/open_years.h"
#include "platform/database/locks.h"
#include "protocol/service/repointing.h"
#include "registers/common/people/member.h"
#include "registers/common/people/person_key.h"
#include "registers/common/people/photos.h"
#include "registers/common/status/event_change.h"
#include "registers/common/status/registration_numbers.h"
#include "registers/common/status/sections.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/events.h"
#include "registers/procedures/offices.h"

namespace {

using Delibere::Delibera;
using Delibere::Esito;
using Delibere::Numeri;
using Domande::Presentata;

// An approved application takes its own type as its state, so an approved CA is stored as CA. The
// refusals have fixed codes. Without a default label, a compiler can warn when a new outcome isn't
// handled.
QString statoDopo(Esito esito, const Presentata &domanda)
{
    switch (esito) {
    case Esito::Approvata: return domanda.tipo();
    case Esito::Respinta: return u"DR"_s;
    case Esito::OstativiCondotta: return u"O1"_s;
    case Esito::AltriOstativi: return u"O2"_s;
    }
    return {};
}

// SO counts as being on the register just as IS does, so iscrivi refuses a second registration in
// both states.
bool presente(const Presentata &domanda, QStringView colonna)
{
    const QString stato = domanda.persona.testo(colonna);
    return stato == u"IS" || stato == u"SO";
}

// Each of the two registers has a status column of its own, so a person can stand differently on
// the two.
QStringView colonnaStato(const Presentata &domanda)
{
    return domanda.elencoSpeciale() ? u"cd_stato_elenco" : u"cd_stato_attuale";
}

// The notice of what was decided is still to be written, whatever was sent before.
void scriviEsito(Database &db, const Presentata &domanda, const Delibera &delibera, QVariantMap altro = {})
{
    // Inserting a map replaces the values of shared keys, so these columns win over entries of the
    // same name in altro.
    altro.insert({{u"st_istruttoria"_s, statoDopo(delibera.esito, domanda)},
                  {u"dt_istruttoria"_s, delibera.data},
                  {u"nr_delibera"_s, testoONull(delibera.numero)},
                  {u"cd_notifica"_s, false},
                  {u"nr_prot_notifica"_s, {}}});
    db.aggiorna(u"tb_domande_rag"_s, altro, {u"rowid = ?"_s, {domanda.riga}});
}

// Documents that the applicant declared himself instead of handing them in are to be confirmed by those who issue them.
void registraAutocertificazione(Database &db, qint64 domanda, int cdMatr)
{
    // The flags are turned round: a document handed in gives 0, one still to be confirmed gives 1.
    // Numbers 1 and 4 change places between the tables, so cd_allegato4 fills allegato_1. With all
    // five handed in, tutti is 1 and marks both the notices and the handling as finished. Without
    // cd_allegato8 the inner SELECT finds no row and nothing is inserted. An unknown court still
    // gives a row, thanks to the LEFT JOIN.
    db.esegui(
        u"INSERT INTO allegati_albo (cd_matr, nr_protocollo, allegato_0, allegato_1, allegato_2, allegato_3, "
        "allegato_4, titolo_studio, abilitazione, tribunale, notifiche_inviate, fine_gestione) "
        "SELECT r.cd_matr, d.nr_protocollo, NOT cd_allegato0, NOT cd_allegato4, NOT cd_allegato2, NOT cd_allegato3, "
        "NOT cd_allegato1, d.titolo_studio, d.abilitazione, t.ds_tribunale, tutti, tutti "
        "FROM (SELECT *, cd_allegato0 AND cd_allegato1 AND cd_allegato2 AND cd_allegato3 AND cd_allegato4 AS tutti "
        "FROM tb_domande_rag WHERE rowid = ? AND cd_allegato8) d JOIN ragioniere r ON r.cd_matr = ? "
        "LEFT JOIN tribunale t USING (codice_trib)"_s,
        domanda, cdMatr);
}

// Works on its own copy of the chosen numbers and returns it with the gaps filled. iscrivi
// dereferences iscrizione without a test, so it must be set on return.
Numeri numeriValidi(const Sessione &sessione, const Presentata &domanda, Numeri scelti)
{
    const int nrAlbo = domanda.dati.intero(u"nr_albo");
    const Numeri liberi = Delibere::proponi(sessione, nrAlbo, domanda.elencoSpeciale(), scelti.sezione);
    // If 120 is free and nothing was chosen, 120 is taken without a further check. A chosen 57
    // stays 57, unless usato finds it taken, which stops the whole decision.
    const auto scegli = [&](std::optional<int> &numero, std::optional<int> libero, const NumeriIscrizione &dati) {
        if (!numero)
            numero = libero;
        else if (dati.usato(*numero, domanda.cdMatr()))
            throw Errore(u"Il numero di iscrizione fornito risulta gia' presente in archivio ! "_s);
    };
    scegli(scelti.iscrizione, liberi.iscrizione, NumeriIscrizione::delRegistro(sessione, nrAlbo));
    if (sessione.edizione.conSezioni())
        scegli(scelti.nellaSezione, liberi.nellaSezione,
               NumeriIscrizione::dellaSezione(sessione, nrAlbo, scelti.sezione));
    return scelti;
}

// A member's status is that of his latest event. Of those of one day a cancellation counts, unless it is a passage.
void esigiEffetto(const Storia &storia, const Presentata &domanda, QDate giorno, bool ancheLoStesso,
                  const QString &campo)
{
    // Each register is judged by its own events, so a later event on the other one doesn't count
    // here.
    const QDate ultimo = Eventi::periodo(storia, domanda.elencoSpeciale()).ultimo;
    // With the latest event on 10 March, 11 March passes, and 10 March passes only with
    // ancheLoStesso. Without events ultimo is an invalid QDate, which sorts before each valid day,
    // so a valid giorno passes.
    esigi(giorno > ultimo || (ancheLoStesso && giorno == ultimo), Eventi::senzaEffetto(ultimo), campo);
}

void controllaDate(const Presentata &domanda, const Delibera &delibera)
{
    const QString errata = u"La data introdotta non e' corretta !"_s;
    const QString primaDiNascere = u"La data è precedente alla data di nascita!"_s;
    const QDate nascita = domanda.persona.data(u"dt_nascita");
    // A cancellation and both halves of a passage use decorrenza as the day of effect, so it can't
    // be missing there. A refusal or a plain registration can do without it, but one that is given
    // must still not precede the birth.
    const bool lascia = delibera.esito == Esito::Approvata && (domanda.tipo() == u"CA" || domanda.passaggio());
    esigi(delibera.data.isValid(), errata, u"delibera"_s);
    esigi(delibera.data >= nascita, primaDiNascere, u"delibera"_s);
    esigi(delibera.decorrenza.isValid() || !lascia, errata, u"decorrenza"_s);
    esigi(!delibera.decorrenza.isValid() || delibera.decorrenza >= nascita, primaDiNascere, u"decorrenza"_s);
}

// Those that he was in before ended with his cancellation: his sectors there would take him back.
void lasciaAltreSezioni(const Sessione &sessione, int cdMatr, const QString &sezione)
{
    Database &db = sessione.db;
    // A row whose Sezione is NULL stays, because the comparison with NULL is not true.
    db.esegui(u"DELETE FROM Settori_Rag WHERE cd_matr = ? AND Sezione <> ?"_s, cdMatr, sezione);
    if (sessione.edizione.numerazione == Numerazione::SezioneDoppia) { // each section is a register of its own
        db.esegui(u"UPDATE ragioniere SET SetBis = NULL, nr_sezioneBis = 0 WHERE cd_matr = ?"_s, cdMatr);
        db.esegui(u"UPDATE Settori_Rag SET DataIscr = NULL, NrSezioneBis = NULL WHERE cd_matr = ?"_s, cdMatr);
    }
    // Comes last, so that it meets the sectors as the statements above have left them.
    Sezioni::aggiorna(sessione, cdMatr);
}

Delibere::Risultato iscrivi(const Sessione &sessione, const Presentata &domanda, const Delibera &delibera)
{
    // A passage is only refused if he is already on the register he is going to, since he comes
    // from the other one. A plain registration is refused if he is on either.
    if (presente(domanda, colonnaStato(domanda))
        || (!domanda.passaggio() && (presente(domanda, u"cd_stato_attuale") || presente(domanda, u"cd_stato_elenco"))))
        throw Errore(giaIscritto);

    Database &db = sessione.db;
    // Who passes is on the new register from the day on which he leaves the other; others never before the
    // deliberation.
    const QDate dal = domanda.passaggio() ? delibera.decorrenza : std::max(delibera.data, delibera.decorrenza);
    const Storia storia = Storia::di(sessione, domanda.cdMatr());
    // For a deliberation of 10 May, dal is 10 May if decorrenza is missing or earlier, because an
    // invalid date loses in std::max, and 1 June if decorrenza is 1 June. An event on this
    // register on the same day is already enough to refuse. The field named in the error is the
    // one that dal comes from.
    esigiEffetto(storia, domanda, dal, false, domanda.passaggio() ? u"decorrenza"_s : u"delibera"_s);
    if (!domanda.passaggio()) { // he may have left the other register from a day that was still to come
        const QDate altrove = Eventi::periodo(storia, !domanda.elencoSpeciale()).ultimo;
        // Here the same day is enough: if the latest event on the other register is of 1 June, he
        // can enter this one on 1 June but not on 31 May.
        esigi(dal >= altrove, Eventi::senzaEffetto(altrove), u"delibera"_s);
    }
    // Comes before the change of key, because usato is given the key that the application was read
    // with.
    const Numeri numeri = numeriValidi(sessione, domanda, delibera.numeri);
    int chiave = domanda.cdMatr();
    // A negative key belongs to an applicant who isn't a member yet. Somebody who already has a
    // member's key keeps it. From here on chiave must be used instead of domanda.cdMatr(), which
    // still returns the old one.
    if (chiave < 0) {
        chiave = ChiavePersona::nuova(db, u"C");
        ChiavePersona::cambia(db, u"C", domanda.cdMatr(), chiave);
    }

    // A day of effect that equals the day of the deliberation is left empty on the application,
    // and so in the event copied from it.
    const QVariant decorrenza = delibera.decorrenza == delibera.data ? QVariant() : QVariant(delibera.decorrenza);
    scriviEsito(db, domanda, delibera, {{u"dt_dec_canc"_s, decorrenza}, {u"nr_collegio"_s, *numeri.iscrizione}});

    // The new values are gathered in a map because its keys are needed again below, to put back
    // the same columns.
    QVariantMap persona{{u"nr_collegio"_s, *numeri.iscrizione},
                        {domanda.elencoSpeciale() ? u"dt_iscrizione_elenco"_s : u"dt_iscrizione"_s, dal}};
    if (domanda.elencoSpeciale())
        persona[u"nr_elenco"_s] = *numeri.iscrizione;
    if (sessione.edizione.conLettera())
        persona[u"Set"_s] = numeri.sezione;
    if (numeri.nellaSezione)
        persona[u"nr_sezione"_s] = *numeri.nellaSezione;
    // With motive TR the application also names the other order, whose code, name and date go into
    // his record.
    if (domanda.motivo() == u"TR")
        persona.insert({{u"cd_ordine"_s, domanda.dati.valore(u"cd_sg_prov_collegio")},
                        {u"ds_ordine"_s, domanda.dati.valore(u"ds_ordine")},
                        {u"dt_ordine"_s, domanda.dati.valore(u"cd_data_dal")}});
    // The first registration is written once and then kept. With motive TR the date given for the
    // other order counts: registered there on 2 February 2010 and here on 10 May 2020, he gets 2
    // February 2010.
    if (domanda.persona.nullo(u"dt_prima_iscrizione")) {
        const QDate altrove = domanda.motivo() == u"TR" ? domanda.dati.data(u"cd_data_dal") : QDate();
        persona[u"dt_prima_iscrizione"_s] = altrove.isValid() ? altrove : dal;
    }
    db.aggiorna(u"ragioniere"_s, persona, {u"cd_matr = ?"_s, {chiave}});

    // The record must already hold the new values, because the event takes nr_elenco, Set and
    // nr_sezione from it and not from the application.
    Eventi::daDomanda(db, domanda.riga, dal);
    if (!domanda.passaggio() && sessione.edizione.conLettera())
        lasciaAltreSezioni(sessione, chiave, numeri.sezione);
    if (domanda.passaggio() && dal > sessione.dialogo.oggi()) { // the event keeps them until that day
        // domanda.persona was read before the first write, so it still has the old values. The
        // pairs hold references into the map, so assigning to valore changes the map although the
        // binding is const. A passage decided on 10 May for 1 June thus leaves the record as it
        // was, while the event carries the new numbers.
        for (const auto &[colonna, valore] : persona.asKeyValueRange())
            valore = domanda.persona.valore(colonna);
        db.aggiorna(u"ragioniere"_s, persona, {u"cd_matr = ?"_s, {chiave}});
    }
    // Takes the new key, since the member's row is no longer found under the old one.
    registraAutocertificazione(db, domanda.riga, chiave);
    return {chiave, numeri};
}

void cancella(const Sessione &sessione, const Presentata &domanda, const Delibera &delibera)
{
    Database &db = sessione.db;
    // Checked before anything is written: a cancellation with motive TR needs to say where he
    // goes.
    esigi(domanda.motivo() != u"TR" || !domanda.dati.testo(u"cd_sg_prov_collegio").trimmed().isEmpty(),
          Domande::senzaDestinazione
              + u"\nSi scrive nella domanda: menu Pratiche, \"Mod. Domande Iscrizione/Cancellazione\"."_s);
    const Storia storia = Storia::di(sessione, domanda.cdMatr());
    Eventi::esigiIscritto(storia, domanda.elencoSpeciale(), delibera.decorrenza);
    // A plain cancellation may fall on the day of his latest event, a passage must come after it.
    esigiEffetto(storia, domanda, delibera.decorrenza, !domanda.passaggio(), u"decorrenza"_s);
    // Lists by the day of the deliberation would still count him as registered.
    const QDate iscrizione = Eventi::periodo(storia, domanda.elencoSpeciale()).primo;
    esigi(delibera.data >= iscrizione, Eventi::senzaEffetto(iscrizione), u"delibera"_s);
    // The day of effect goes to the application first, from where daDomanda copies it. The event
    // itself is dated with the deliberation, unlike that of a registration, which is dated with
    // dal.
    scriviEsito(db, domanda, delibera, {{u"dt_dec_canc"_s, delibera.decorrenza}});
    // A date of death is kept only if the condition from sqlDeceduto() holds. With 3 April entered
    // that way and a cancellation from 20 April, 3 April stays; otherwise 20 April is written.
    if (domanda.motivo() == u"DE") // the office may have entered the day already
        db.esegui(u"UPDATE ragioniere SET fl_decesso = 'S', dt_decesso = COALESCE(IIF(%1, dt_decesso, NULL), ?) "
                  "WHERE cd_matr = ?"_s.arg(sqlDeceduto()),
                  delibera.decorrenza, domanda.cdMatr());
    Eventi::daDomanda(db, domanda.riga, delibera.data);
}

Delibere::Risultato approva(const Sessione &sessione, const Presentata &domanda, const Delibera &delibera)
{
    const bool uscita = domanda.tipo() == u"CA";
    if (!domanda.passaggio()) {
        if (!uscita)
            return iscrivi(sessione, domanda, delibera);
        cancella(sessione, domanda, delibera);
        return {domanda.cdMatr(), {}};
    }
    // The decision may name either half of a passage. Both are in hand before the first write,
    // then the half of type CA is carried out first and the other one after it, with the same
    // decision. The result is that of the registration, so it has numbers.
    const Presentata altra = Domande::altraMeta(sessione.db, domanda);
    cancella(sessione, uscita ? domanda : altra, delibera);
    return iscrivi(sessione, uscita ? altra : domanda, delibera);
}

QStringList senzaSettore(const Sessione &sessione, const QVariantList &iscritti)
{
    // Without members to ask about, or where there are no sections, nobody is reported.
    if (iscritti.isEmpty() || !Sezioni::esistono(sessione))
        return {};
    const Condizione questi = traValori(u"cd_matr"_s, iscritti);
    QStringList nomi;
    // A missing first name is replaced by an empty text, as joining with NULL would make the whole
    // name NULL.
    for (const Riga &riga : sessione.db.righe(
             u"SELECT ds_cognome || ' ' || COALESCE(ds_nome, '') FROM ragioniere r WHERE %1 AND NOT EXISTS (SELECT 1 "
             "FROM Settori_Rag s WHERE s.cd_matr = r.cd_matr) ORDER BY 1"_s.arg(questi.testo),
             questi.valori))
        nomi << riga.testo(0);
    return nomi;
}

} // namespace

// Only looks up numbers and reserves none, so a number shown to the user may be taken by the time
// he decides. Numbers left empty are therefore looked up again by numeriValidi. The special list
// is numbered without regard to the section.
Numeri Delibere::proponi(const Sessione &sessione, int nrAlbo, bool elencoSpeciale, const QString &sezione)
{
    Numeri numeri{.sezione = sezione};
    numeri.iscrizione = (elencoSpeciale ? NumeriIscrizione::dellElencoSpeciale(sessione, nrAlbo)
                                        : NumeriIscrizione::delRegistro(sessione, nrAlbo, sezione))
                            .prossimo();
    if (sessione.edizione.conSezioni())
        numeri.nellaSezione = NumeriIscrizione::dellaSezione(sessione, nrAlbo, sezione).prossimo();
    return numeri;
}

Delibere::Risultato Delibere::decidi(const Sessione &sessione, const Delibera &delibera)
{
    // Declared before the transaction, so it is destroyed after it: the record stays locked until
    // the transaction has ended.
    const BloccoRecord blocco(sessione.db, u"tb_domande_rag"_s, delibera.domanda);
    Transazione transazione(sessione.db);
    const Presentata domanda = Domande::leggiInAttesa(sessione.db, delibera.domanda);
    controllaDate(domanda, delibera);

    Risultato risultato{domanda.cdMatr(), {}};
    if (delibera.esito == Esito::Approvata) {
        // Created before approva touches the events and concluded after it, with the key that he
        // has by then.
        const CambioEventi cambio(sessione, domanda.cdMatr());
        risultato = approva(sessione, domanda, delibera);
        cambio.concludi(risultato.cdMatr);
        Cariche::dopoUnEvento(sessione, risultato.cdMatr);
    } else {
        // A refused passage is written on both halves, so that neither is left waiting for a
        // decision.
        scriviEsito(sessione.db, domanda, delibera);
        if (domanda.passaggio())
            scriviEsito(sessione.db, Domande::altraMeta(sessione.db, domanda), delibera);
    }
    Domande::aggiornaSegni(sessione.db, risultato.cdMatr);
    // decidi doesn't confirm the transaction itself but passes it on here, after all other writes.
    // The two keys differ for an applicant, for example -3 and 412, and are equal for who was a
    // member already.
    Foto::confermaConChiave(sessione, transazione, u"C", domanda.cdMatr(), risultato.cdMatr);
    return risultato;
}

void Delibere::concludi(const Sessione &sessione, const Risultato &risultato)
{
    Eventi::chiediVariazione818(sessione, risultato.cdMatr);
    const Storia storia = Storia::di(sessione, risultato.cdMatr);
    // Only the last event in the history matters here, and only if it is a cancellation or part of
    // a passage.
    if (!storia.eventi().empty()) {
        if (const Storia::Evento &ultimo = storia.eventi().back(); ultimo.cancella() || ultimo.passaggio())
            Quote::avvisaQuoteSuccessive(sessione, u"C"_s, risultato.cdMatr, ultimo.dal, ultimo.passaggio());
    }
    // Only iscrivi fills this number, so a cancellation or a refusal ends here, while a passage
    // goes on.
    if (!risultato.numeri.iscrizione)
        return;
    const Protocollo::Corrispondente iscritto{u"A"_s, risultato.cdMatr};
    Protocollo::AggiornaProtAlboDaCorrispondenti(sessione, iscritto,
                                                 Protocollo::LeggiMittDest(sessione, iscritto).codicefiscale);
}

void Delibere::avvisaEseguita(const Sessione &sessione, const QVariantList &iscritti)
{
    QString testo = u"Operazione correttamente eseguita"_s;
    // Both texts go into one call of arg, which replaces them in a single pass, so a percent sign
    // in a name can't be taken for a placeholder. The name of the button depends on the edition.
    if (const QStringList nomi = senzaSettore(sessione, iscritti); !nomi.isEmpty())
        testo += u"\n\nCertificati e lettere non riportano ancora il titolo professionale di:\n%1\n"
                 "Va inserito nella scheda: \"Titolo di Studio e Abilitazione\", pulsante \"%2\"."_s.arg(
                     nomi.join(u'\n'),
                     sessione.edizione.numerazione == Numerazione::SezioneDoppia ? u"Abilitazione"_s : u"Abil. 328"_s);
    sessione.dialogo.mostra(testo, Icona::Informazione, sessione.edizione.titoloEnte);
}
