/*
 * Tells the sender of an incoming message which number it was given. PreparaInviaNotifica() goes
 * through the attachments of an entry, leaves out what daRispondere() rejects, asks the user about
 * each of the others and calls InviaNotifica() on a yes. That reads the message again from its
 * file, builds the text and sends it by certified or ordinary mail, as the account requires.
 */
#include "protocol/service/notice.h"

#include "core/report_error.h"
#include "core/setting_names.h"
#include "mail/sender/email.h"

namespace Protocollo {

namespace {

// A receipt has no sender who waits for an answer.
bool daRispondere(const cAllegato &allegato)
try {
    // The extension is tested first, so other attachments are never opened as messages.
    return allegato.Key.endsWith(u".eml", Qt::CaseInsensitive)
           && !Posta::Messaggio::leggiFile(allegato.FullPathName).eRicevuta();
} catch (const Errore &) {
    return true; // he is told when he wants to answer
}

} // namespace

void InviaNotifica(const Sessione &sessione, const QString &AllegatoEml, int IdProt, QDate dataprot)
{
    Spedizione::clsEmail posta(sessione, sessione.impostazioni(Impostazioni::ProtocolloAccountNotifiche));
    const Posta::Messaggio ricevuto = Posta::Messaggio::leggiFile(AllegatoEml);
    // For a certified message, sender, subject and date come from the one inside; otherwise from
    // the message itself.
    const Posta::Messaggio messaggio = ricevuto.messaggioCertificato().value_or(ricevuto);
    const QString protocollo = numeroConData(IdProt, dataprot);
    // The text may go out as HTML, where a stranger's tag could name a file of this computer.
    const QString oggetto = QString(messaggio.oggetto).replace(u'<', u'‹').replace(u'>', u'›');
    const Spedizione::Email notifica{
        .oggetto = u"Conferma protocollazione Vostro messaggio - Protocollo n. "_s + protocollo,
        .messaggio = u"Il Vostro messaggio del %1 avente per oggetto '%2', è stato protocollato al n. %3\n\n"_s.arg(
            messaggio.data.toString(u"dd/MM/yyyy HH:mm:ss"), oggetto, protocollo),
        .registra = true};
    // Certified mail gets the sender as a whole, ordinary mail only the address.
    if (posta.flPec())
        posta.InviaPec(messaggio.mittente, notifica);
    else
        posta.InviaEmail(messaggio.mittente.indirizzo, {}, notifica);
}

void PreparaInviaNotifica(const Sessione &sessione, const cDocumento &documento)
{
    // A setting of 0 or less means that no account is chosen, and nobody is asked.
    if (documento.chiave().tipo != u"IN" || sessione.impostazioni(Impostazioni::ProtocolloAccountNotifiche) <= 0)
        return;
    for (const cAllegato &allegato : documento.allegati()) {
        if (!daRispondere(allegato))
            continue;
        Risposta risposta = Risposta::Annulla;
        // Annulla is both the preset button and the sign to ask again, so only a plain yes or no
        // leaves the loop.
        while (risposta == Risposta::Annulla) // an Enter out of habit decides nothing
            risposta = sessione.dialogo.domanda(
                u"Vuoi inviare la notifica email di protocollazione al mittente del messaggio di posta elettronica?"_s,
                {}, {Risposta::Si, Risposta::No, Risposta::Annulla}, Icona::Domanda, Risposta::Annulla);
        // Caught for each attachment, so that one failed notice doesn't keep the following
        // messages from being asked about.
        try {
            if (risposta == Risposta::Si)
                InviaNotifica(sessione, allegato.FullPathName, documento.chiave().numero, documento.DtProtocollo());
        } catch (const Errore &errore) {
            segnalaErrore(sessione.dialogo, errore, u"InviaNotifica"_s);
        }
    }
}

} // namespace Protocollo
