/*
 * Sends the rows of one channel through one account, lot after lot. esegui makes the lots; invia
 * gathers a lot's attachments, has spedisci deliver it, then takes it out of the queue, logs it
 * and archives it. spedisci repeats until the message is out, nobody is left or the user stops,
 * and drops refused addresses on the way. A trial takes the same path with one lot, but leaves
 * queue, log and archive alone.
 */
#include "mail/sending/run/channel_run.h"

#include "mail/sending/run/personal_reports.h"
#include "platform/values/files.h"

namespace Spedizione {
namespace {

constexpr int tentativi = 3;
constexpr std::chrono::seconds traDueTentativi{5};

// Only in the support mode, and only where the program may write.
void ScriviLog(const Sessione &sessione, const QString &testo)
{
    QFile log(sessione.cartelle.programma + sessione.edizione.codice + u".log"_s);
    // simplified() folds an answer of several lines into one, so that an entry stays a single
    // line. A log that can't be opened is passed over silently.
    if (sessione.assistenza && log.open(QIODevice::Append))
        log.write(QString(sessione.dialogo.adesso().toString(u"dd/MM/yyyy HH:mm:ss "_s) + testo.simplified() + u'\n')
                      .toUtf8());
}

} // namespace

// The body is built last because corpo() reads the request, the channel and the account. Members
// are initialised in the order of their declaration, so these must stay declared before m_corpo.
// Queue and request are kept by reference and must outlive the object.
InvioDelCanale::InvioDelCanale(const Coda &coda, const RichiestaInvio &richiesta, int idAccount, QChar canale)
    : m_coda(coda),
      m_sessione(coda.sessione()),
      m_richiesta(richiesta),
      m_canale(canale),
      m_posta(ApriDB(m_sessione)),
      m_email(m_sessione, idAccount),
      m_corpo(corpo())
{
    m_email.esigiTipo(canale == Canale::Pec);
}

Posta::Messaggio InvioDelCanale::corpo() const
{
    const Bozza &bozza = m_richiesta.bozza;
    Posta::Messaggio messaggio = bozza.html ? corpoHtml(bozza.testo) : m_email.corpo(bozza.testo);
    ControllaImg(messaggio.html);
    messaggio.oggetto = bozza.oggetto;
    messaggio.confermaLettura = bozza.confermaLettura && m_canale == Canale::Email;
    return messaggio;
}

void InvioDelCanale::esegui()
{
    const bool conGenerati = std::ranges::any_of(m_richiesta.bozza.allegati, &FileAllegato::generato);
    // A trial puts one entry in a lot and keeps the first lot alone. The trial address replaces
    // the recipient's in memory; the row in the queue keeps its own.
    std::vector<Lotto> lotti = lottiDi(m_coda, m_canale, prova() ? 1 : m_email.account().MaxDest, conGenerati);
    if (lotti.empty())
        return;
    if (prova()) {
        lotti.resize(1);
        lotti.front().voci.front().destinatario.indirizzo = m_richiesta.indirizzoDiProva;
    }
    CreaCartelleAnno(m_sessione, m_sessione.dialogo.oggi().year());

    avanza();
    for (size_t fatti = 0; fatti < lotti.size();) {
        const bool spedito = invia(lotti[fatti]);
        // With three lots this gives 33, 66 and 100. A lot that was skipped counts too, but no
        // pause follows it.
        m_percento = int(100 * ++fatti / lotti.size());
        avanza();
        if (spedito)
            pausa(std::chrono::seconds(m_email.account().TimerSecondi));
    }
    m_email.concludi();
    // registra fills m_serviti and a trial doesn't call it, so no copy is offered then.
    if (m_richiesta.copiaEml && !m_serviti.isEmpty())
        salvaCopia();
}

void InvioDelCanale::avanza() const
{
    m_richiesta.avanza(m_canale == Canale::Pec ? u"Invio PEC in corso ..."_s : u"Invio Email in corso ..."_s,
                       m_percento);
}

// The user's stop doesn't wait for its end.
void InvioDelCanale::pausa(std::chrono::seconds durata) const
{
    for (; durata.count() > 0; --durata) {
        m_sessione.dialogo.attendi(std::chrono::seconds(1));
        avanza();
    }
}

bool InvioDelCanale::invia(Lotto &lotto)
{
    // A lot without nuovoInvio goes on under the log entry in m_invio; once that is emptied,
    // registra opens another.
    if (lotto.nuovoInvio)
        m_invio.reset();
    // The reports made for this lot lie in this folder, which is deleted together with the object:
    // it has to live until the message has been sent.
    const QTemporaryDir soloSua;
    const auto file = allegatiPer(m_sessione, lotto.primo(), m_richiesta.bozza.allegati, soloSua.path());
    if (!file)
        return false;
    Posta::Messaggio messaggio = m_corpo;
    allega(messaggio, *file);

    const auto spedito = spedisci(lotto, messaggio);
    if (!spedito)
        return false;
    m_raggiunti += int(lotto.voci.size());
    if (!prova()) {
        // registra has to come first: it sets m_invio, which archivia dereferences.
        registra(lotto, !messaggio.allegati.isEmpty());
        archivia(*spedito);
        m_ultimo = *spedito;
    }
    return true;
}

// Nothing when none of its recipients has an address left.
std::optional<QByteArray> InvioDelCanale::spedisci(Lotto &lotto, Posta::Messaggio messaggio)
{
    for (const Posta::Indirizzo &uno : indirizziDi(lotto.indirizzi())) {
        if (!ControllaIndirizzoEmail(uno.indirizzo))
            togli(lotto, uno.indirizzo);
    }
    // The addresses are filled in anew in each round, since togli may have taken some out. In an
    // e-mail they go into ccn, so that the recipients don't see each other.
    for (int rifiuti = 0; !lotto.voci.empty();) {
        if (m_canale == Canale::Pec)
            messaggio.a = {{lotto.primo().nome, lotto.primo().indirizzo}};
        else
            messaggio.ccn = indirizziDi(lotto.indirizzi());
        try {
            return consegna(lotto, messaggio);
        } catch (const Posta::EsitoIgnoto &errore) {
            ScriviLog(m_sessione, QString::fromUtf8(errore.what()));
            // If the user lets it pass for sent, its text is returned as after a delivery, and
            // invia logs it and takes the rows out of the queue in the same way.
            if (!spedireDiNuovo(lotto, errore))
                return errore.eml;
        } catch (const Posta::ErroreServer &errore) {
            const QString testo = QString::fromUtf8(errore.what());
            ScriviLog(m_sessione, testo);
            const auto *rifiutato = dynamic_cast<const Posta::IndirizzoRifiutato *>(&errore);
            // When somebody was dropped, the next round starts at once and isn't counted. A
            // refused address that no entry has would come back in each round, so it counts as an
            // ordinary failure and the user gets asked in the end.
            if (!rifiutato || !togli(lotto, rifiutato->indirizzo, rifiutato->casellaPiena))
                primaDiRiprovare(++rifiuti, testo);
        }
    }
    return std::nullopt;
}

// Once it has left, only the server's answer tells whether they have it: a killed program never hears that.
QByteArray InvioDelCanale::consegna(Lotto &lotto, const Posta::Messaggio &messaggio)
{
    if (prova())
        return m_email.spedisci(messaggio);
    // A lot that an earlier run left marked isn't sent straight away: this exception brings up the
    // question in spedireDiNuovo. The flag is cleared on the way, so that a yes leads to a real
    // sending in the next round.
    if (std::exchange(lotto.forsePartito, false))
        throw Posta::EsitoIgnoto(u"L'invio precedente si è interrotto."_s, m_email.completo(messaggio).eml());
    segnaInPartenza(m_coda, lotto, true);
    try {
        return m_email.spedisci(messaggio);
    } catch (const Posta::EsitoIgnoto &) {
        // The mark stays while the outcome is unknown, so that if the user stops now, the next run
        // asks again. After other failures the handler below removes it.
        throw;
    } catch (...) {
        segnaInPartenza(m_coda, lotto, false);
        throw;
    }
}

// A certified message that arrives twice counts twice. False when it is to pass for sent.
bool InvioDelCanale::spedireDiNuovo(const Lotto &lotto, const Posta::EsitoIgnoto &errore) const
{
    const Risposta risposta = m_sessione.dialogo.domanda(
        u"%1\n\nIl messaggio per %2 va spedito di nuovo?\n"
        "Sì: lo spedisce un'altra volta. No: lo considera spedito. Annulla: resta nell'elenco e l'invio si ferma."_s
            .arg(QString::fromUtf8(errore.what()),
                 lotto.voci.size() > 1 ? u"%1 destinatari"_s.arg(lotto.voci.size()) : lotto.primo().nome),
        {}, {Risposta::Si, Risposta::No, Risposta::Annulla}, Icona::Avviso, Risposta::Annulla);
    proseguiSe(risposta != Risposta::Annulla);
    return risposta == Risposta::Si;
}

// The message goes to the others, and to the other address of whoever has two. False when nobody has this one: it may
// be the account's own copy address.
bool InvioDelCanale::togli(Lotto &lotto, const QString &indirizzo, bool casellaPiena)
{
    const QString motivo = casellaPiena ? u"La casella di posta è piena"_s
                                        : u"L'indirizzo email non è valido o ha un dominio non valido"_s;
    bool tolto = false;
    for (Recapitando &voce : lotto.voci) {
        QStringList buoni = voce.destinatario.indirizzo.split(u'?');
        // From "a?b" a refused a leaves "b", and the entry stays in the lot; from "a" alone
        // nothing is left, and the entry is dropped below. Its row isn't touched here, so it is
        // still in the queue.
        if (buoni.removeIf([&](const QString &suo) { return suo.trimmed() == indirizzo; }) == 0)
            continue;
        voce.destinatario.indirizzo = buoni.join(u'?');
        m_rifiutati += u"%1: %2 per %3\n"_s.arg(motivo, indirizzo, voce.destinatario.nome);
        tolto = true;
    }
    std::erase_if(lotto.voci, [](const Recapitando &voce) { return voce.destinatario.indirizzo.isEmpty(); });
    return tolto;
}

void InvioDelCanale::primaDiRiprovare(int rifiuti, const QString &errore) const
{
    // Failures 1 and 2 wait five seconds, the 3rd asks the user, 4 and 5 wait again and the 6th
    // asks. The count starts afresh with each message.
    if (rifiuti % tentativi != 0)
        return pausa(traDueTentativi);
    const bool ancora =
        m_sessione.dialogo.conferma(u"Sono stati riscontrati errori dopo 3 tentativi consecutivi di invio: \n"_s
                                    + errore + u"\nVuoi continuare l'invio?"_s);
    if (!ancora)
        m_richiesta.mostraTesto(errore);
    proseguiSe(ancora);
}

void InvioDelCanale::registra(const Lotto &lotto, bool conAllegati)
{
    try {
        togliDallaCoda(m_coda, lotto); // first: whatever befalls the log, nobody gets it twice
        Transazione transazione(*m_posta);
        // The first lot of a sending creates the entry, and later ones just add their recipients
        // to it.
        if (!m_invio) {
            const Bozza &bozza = m_richiesta.bozza;
            m_invio = registraInvio(*m_posta, m_sessione,
                                    {.idAccount = m_email.account().IdAccount,
                                     .oggetto = bozza.oggetto,
                                     .contenuto = bozza.testo + righeDiChiusura(m_coda),
                                     .html = bozza.html,
                                     .conAllegati = conAllegati,
                                     .allegati = m_coda.messaggio()->testo(u"Files"),
                                     .confermaLettura = bozza.confermaLettura});
        }
        for (const Recapitando &voce : lotto.voci) {
            const Destinatario &servito = voce.destinatario;
            registraDestinatario(*m_posta, *m_invio, {servito.nome, servito.indirizzo},
                                 servito.classe + QString::number(servito.id));
            for (const Posta::Indirizzo &uno : indirizziDi(servito.indirizzo))
                m_serviti << Posta::Indirizzo{servito.nome, uno.indirizzo};
        }
        transazione.conferma();
    } catch (const Errore &errore) {
        // By now the message has left, so the text has to say so: the user would otherwise take
        // this for a failed sending and repeat it.
        throw Errore(u"Il messaggio per %1 è stato spedito, ma non registrato nella posta inviata.\n%2"_s.arg(
            lotto.indirizzi().replace(u'?', u", "_s), QString::fromUtf8(errore.what())));
    }
}

// A sending keeps its first message.
void InvioDelCanale::archivia(const QByteArray &eml) const
{
    const QString copia = fileArchiviato(m_sessione, *m_invio);
    if (QFileInfo::exists(copia))
        return;
    try {
        CreaCartelleAnno(m_sessione, m_invio->anno);
        scriviFile(copia, eml);
    } catch (const Errore &errore) {
        // A failed save is no more than a warning: the message is out and logged, and an exception
        // would keep the remaining lots from leaving.
        m_sessione.dialogo.avvisa(u"Errore durante il salvataggio dell'email: "_s + QString::fromUtf8(errore.what()));
    }
}

void InvioDelCanale::salvaCopia() const
{
    Dialogo &dialogo = m_sessione.dialogo;
    // The copy is the last message that left, attachments included, but addressed to everybody
    // served in this run.
    Posta::Messaggio copia = Posta::Messaggio::leggi(m_ultimo);
    copia.a = m_serviti;
    copia.cc.clear();
    const QString proposto = u"Email"_s + dialogo.adesso().toString(u"ddMMyyyyHHmm"_s) + u".eml"_s;
    // After a failed write the user can choose another place; an empty path means that he gave up.
    while (true) {
        const QString percorso = dialogo.salvaFile(u"Copia Messaggio"_s, proposto, u"File EML (*.eml)"_s);
        if (percorso.isEmpty())
            return;
        try {
            return scriviFile(percorso, copia.eml());
        } catch (const Errore &errore) {
            dialogo.mostra(u"Errore durante il salvataggio: "_s + QString::fromUtf8(errore.what()), Icona::Errore);
        }
    }
}

} // namespace Spedizione
