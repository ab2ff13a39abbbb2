/*
 * Takes one staged change from comparison to outcome. The constructor compares and shows warnings,
 * and scambia flips single choices in m_confronto, which the other methods read. accetta asks its
 * questions first, then reads the rows again inside a transaction and writes from that fresh copy;
 * the other outcomes leave the differences unapplied. All of them pass through CambiaStato, which
 * refuses when the state in the database is no longer the one read. The remote service hears of E
 * and A only after the commit.
 */
#include "exchange/online/review/review.h"

#include "core/report_error.h"
#include "exchange/online/review/application.h"
#include "platform/database/locks.h"
#include "platform/values/format.h"

namespace Sorvane {

namespace {

const QString giaElaborato = u"L'aggiornamento è già stato elaborato da un altro utente!"_s;

// The choice in modo is left out: a fresh Confronto knows nothing of what the user has flipped, so
// comparing it could refuse a change just because he touched it.
bool stessa(const Differenza &una, const Differenza &altra)
{
    return una.Campo == altra.Campo && una.Ravi == altra.Ravi && una.Web == altra.Web;
}

} // namespace

Revisione::Revisione(const Sessione &sessione, Collegamento &collegamento, const Opzioni &opzioni, int IdAggiornamento)
    : m_sessione(sessione), m_collegamento(collegamento), m_confronto(sessione, opzioni, IdAggiornamento)
{
    mostraAvvisi();
    for (const QString &avviso : m_confronto.cancellazioni(u"titolo_studio_rag"_s))
        sessione.dialogo.mostra(avviso, Icona::Avviso);
}

void Revisione::mostraAvvisi() const
{
    for (const auto &[testo, icona] : m_confronto.avvisi)
        m_sessione.dialogo.mostra(testo, icona);
}

QString Revisione::nominativo() const
{
    const Record &iscritto = m_confronto.iscritto;
    return u"%1 %2 (%3)"_s.arg(iscritto.testo(u"ds_cognome"), iscritto.testo(u"ds_nome"),
                               iscritto.testo(u"nr_collegio"));
}

QString Revisione::note() const
{
    const Record &variazione = m_confronto.variazione;
    QStringList righe;
    if (m_confronto.MostraTutti)
        righe << u"(Aggiornamento elaborato il %1)"_s.arg(
            testoDi(variazione.valore(u"DataAggiornamento"), Formato::DataOra))
              << variazione.testo(u"Differenze");
    if (const QString nota = variazione.testo(u"NotePerSegreteria"); !nota.isEmpty())
        righe << u"NOTE PER LA SEGRETERIA:"_s << nota;
    return righe.join(u"\r\n"_s);
}

Agg Revisione::scambia(int differenza)
{
    Agg &agg = m_confronto.differenze.at(size_t(differenza)).modo.agg;
    // A difference without a choice stays so and comes back as it was. The reference makes the
    // flip reach m_confronto itself.
    if (agg != Agg::SenzaScelta)
        agg = agg == Agg::Si ? Agg::No : Agg::Si;
    return agg;
}

void Revisione::accetta() const
{
    // Declared first, the lock lasts to the end of the method, so it covers the time spent on the
    // questions as well as the writing.
    const BloccoRecord blocco(m_sessione.db, u"ragioniere"_s, m_confronto.cdMatr);
    riletto(); // no question is asked in vain
    const Applicazione scelte(m_confronto);
    mostraAvvisi();
    confermaSenzaOpzioni();
    for (const QString &avviso : m_confronto.cancellazioni())
        proseguiSe(
            m_sessione.dialogo.domanda(avviso, {}, {Risposta::Ok, Risposta::Annulla}, Icona::Avviso, Risposta::Annulla)
            == Risposta::Ok);
    const std::vector<Storico> storico = chiediStorico(scelte);

    Transazione transazione(m_sessione.db);
    // The questions may have taken minutes: the rows are compared again inside the transaction,
    // before the first write.
    const Confronto attuale = riletto();
    const Applicazione applicazione(attuale);
    applicazione.scrivi();
    std::optional<ErroreDatabase> senzaStorico; // it costs the history alone
    // A history row that fails is passed over and the loop goes on. Of two failures the later one
    // is reported, after the commit.
    for (const Storico indirizzo : storico) {
        try {
            applicazione.RegistraStoricoIndirizzo(indirizzo);
        } catch (const ErroreDatabase &errore) {
            senzaStorico = errore;
        }
    }
    CambiaStato(u"E"_s, applicazione.TestoDifferenze());
    transazione.conferma();

    if (senzaStorico)
        segnalaErrore(m_sessione.dialogo, *senzaStorico, u"Sorvane"_s);
    comunicaEsito(u"E"_s);
}

// What the options would have had compared is lost with the change.
void Revisione::confermaSenzaOpzioni() const
{
    proseguiSe(
        m_confronto.opzioni.lette
        || m_sessione.dialogo.confermaConNo(
            u"Le opzioni di Sorvane non sono state lette: abilitazioni, titoli di studio, occupazioni e attività "
            "non sono stati confrontati e non saranno aggiornati.\r\nChiudere ugualmente l'aggiornamento?"_s,
            {}, Icona::Avviso));
}

std::vector<Storico> Revisione::chiediStorico(const Applicazione &applicazione) const
{
    static const std::pair<QString, std::vector<Storico>> domande[] = {
        {u"Vuoi registrare la variazione di indirizzo dello studio?"_s, {Storico::Studio}},
        {u"Vuoi registrare la variazione di indirizzo della residenza?"_s, {Storico::Residenza}},
        {u"Vuoi registrare la variazione di indirizzo email?"_s, {Storico::Email, Storico::Email2}},
        {u"Vuoi registrare la variazione di indirizzo PEC?"_s, {Storico::Pec, Storico::Pec2}},
    };
    std::vector<Storico> voluti;
    // The pair is a copy, as erase_if trims it and the static lists must stay whole for the next
    // call. If only Email2 changes, the email question is asked and Email2 alone is returned.
    for (auto [domanda, indirizzi] : domande) {
        std::erase_if(indirizzi, [&](Storico indirizzo) { return !applicazione.cambia(indirizzo); });
        if (!indirizzi.empty() && m_sessione.dialogo.conferma(domanda))
            voluti.insert(voluti.end(), indirizzi.begin(), indirizzi.end());
    }
    return voluti;
}

// The rows as they stand now, with the user's choices: those hold only for the differences that he has seen.
Confronto Revisione::riletto() const
{
    Confronto attuale(m_sessione, m_confronto.opzioni, m_confronto.IdAggiornamento);
    esigi(attuale.variazione.testo(u"Stato") == stato(), giaElaborato);
    // Lists of different length are unequal too, so the loop below can pair them by index.
    esigi(std::ranges::equal(attuale.differenze, m_confronto.differenze, stessa),
          u"Nel frattempo i dati dell'iscritto sono cambiati: riaprire l'aggiornamento."_s);
    for (size_t i = 0; i < attuale.differenze.size(); ++i)
        attuale.differenze[i].modo.agg = m_confronto.differenze[i].modo.agg;
    return attuale;
}

void Revisione::sospendi() const
{
    CambiaStato(u"S"_s);
}

void Revisione::annulla() const
{
    chiudi(u"A"_s);
}

void Revisione::chiudiSenzaDifferenze() const
{
    confermaSenzaOpzioni();
    chiudi(u"E"_s);
}

// The register stays as it is, and is published over what the member has entered.
void Revisione::chiudi(const QString &nuovo) const
{
    Transazione transazione(m_sessione.db);
    // Exactly one row must match. With no such member conferma is not reached and the staged
    // change keeps its state.
    esigi(m_sessione.db.esegui(u"UPDATE ragioniere SET fl_web = 1 WHERE cd_matr = ?"_s, m_confronto.cdMatr) == 1,
          u"Attenzione, anagrafica non trovata su Ravi!"_s);
    CambiaStato(nuovo);
    transazione.conferma();
    comunicaEsito(nuovo);
}

void Revisione::CambiaStato(const QString &nuovo, const QString &TestoDifferenze) const
{
    // Here ?2 is the text of the differences. It is appended to what Differenze holds, or stands
    // alone where that is NULL; if ?2 itself is NULL the column keeps its value. The old state in
    // the WHERE is the guard: once another workstation has moved it, 0 rows match and giaElaborato
    // is given.
    esigi(m_sessione.db.esegui(u"UPDATE SorvaneAnagrafica SET Stato = ?, Differenze = COALESCE(Differenze || ?2, ?2, "
                               "Differenze) WHERE IdAggiornamento = ? AND Stato = ?"_s,
                               nuovo, testoONull(TestoDifferenze), m_confronto.IdAggiornamento, stato())
              == 1,
          giaElaborato);
}

// The remote codes differ from the local ones: E goes out as A, and the rejection A as R. The
// local commit is already done, so a failure here becomes a warning and undoes nothing.
void Revisione::comunicaEsito(const QString &nuovo) const
{
    try {
        m_collegamento.usa([&](const clsSorvane &servizio) {
            servizio.Cnn().esegui(
                u"UPDATE Anagrafica SET CodEsitoModifiche = ? WHERE CodCliente = ? AND IDAnagrafica = ?"_s,
                nuovo == u"E" ? u"A"_s : u"R"_s, servizio.CodCliente(), m_confronto.variazione.intero(u"IdAnagrafica"));
        });
    } catch (const Errore &errore) {
        m_sessione.dialogo.mostra(u"L'esito è stato registrato, ma non è stato comunicato a Sorvane.\r\n"_s
                                      + QString::fromUtf8(errore.what()),
                                  Icona::Avviso);
    }
}

} // namespace Sorvane
