/*
 * Turns a mail file into a pre-filled register entry. emlDelFile brings the file to EML bytes, and
 * AcquisisciMessaggio parses them, fills a copy of the entry it is given and returns it with the
 * message as its document. Where the mail is an envelope round a certified message, sender,
 * subject, date and recipients come from the message inside, while the Message-ID and the stored
 * bytes stay those of the envelope.
 */
#include "platform/mail/message.h"
#include "platform/mail/msg_file.h"
#include "platform/values/files.h"
#include "protocol/entries/intake/intake.h"

namespace Protocollo {

namespace {

// An envelope whose content can't be read is registered by what it says itself.
std::optional<Posta::Messaggio> contenutoDi(const Posta::Messaggio &busta)
{
    try {
        return busta.messaggioCertificato();
    } catch (const Errore &) {
        return {};
    }
}

// "Email" also finds "E-mail".
QVariant mezzoChiamato(Database &db, const QString &parola)
{
    // Hyphens are taken out of the column only, so parola must come without them. The ORDER BY
    // settles which one is meant when several match.
    const Condizione simile = contiene(u"replace(descr, '-', '')"_s, parola);
    return db.valore(
        u"SELECT id FROM mezzi_spedizione WHERE id <> 0 AND NOT fl_chiuso AND %1 ORDER BY descr"_s.arg(simile.testo),
        simile.valori);
}

} // namespace

QByteArray emlDelFile(const QString &percorso)
{
    esigi(QFileInfo(percorso).isFile(), fileInesistente(percorso));
    // Read outside the try, so that a failure to read isn't reported as a failed conversion.
    const QByteArray contenuto = leggiFile(percorso);
    try {
        return percorso.endsWith(u".msg", Qt::CaseInsensitive) ? Posta::emlDaMsg(contenuto) : contenuto;
    } catch (const Errore &) {
        throw Rifiuto(u"Attenzione, non riesco ad effettuare la conversione del file! (%1)"_s.arg(percorso));
    }
}

Acquisizione AcquisisciMessaggio(const Sessione &sessione, const Voce &vuota, const QString &nome,
                                 const QByteArray &eml)
{
    const Posta::Messaggio busta = Posta::Messaggio::leggi(eml);
    Acquisizione letta{vuota, {{Posta::Allegato{nome}.nomeFile(), eml}}};
    Voce &voce = letta.voce;
    // The envelope's own Message-ID: the waiting lists look up the same header to show which mail
    // has its number already.
    voce.id_origine = busta.intestazione(u"Message-ID");
    chiediSeRegistrato(sessione, voce, u"L'email"_s);

    const std::optional<Posta::Messaggio> contenuto = contenutoDi(busta);
    const Posta::Messaggio &messaggio = contenuto ? *contenuto : busta;
    const QString mittente = messaggio.mittente.indirizzo.toLower();
    // Many a certified address doesn't look like one; ordinary mail to the office's own comes as an anomaly.
    const bool certificato = contenuto && busta.intestazione(u"X-Trasporto") != u"errore";
    voce.note = messaggio.oggetto;
    // With no valid date both fields stay as they were in vuota.
    if (messaggio.data.isValid())
        voce.dt_ricev_sped = voce.dt_riferimento = messaggio.data.date();
    voce.Riferimento =
        certificato || mittente.contains(u"pec") || mittente.contains(u"legalmail") ? u"PEC"_s : u"Email"_s;
    voce.mezzo_sped = mezzoChiamato(sessione.db, voce.Riferimento);
    if (voce.chiave.tipo == u"IN")
        CercaMittDest(sessione, voce, mittente, {}, {}, messaggio.mittente.nome);
    // One call for each address in the To list, so a letter to three people makes three; an
    // incoming entry gets an empty list and skips the loop.
    for (const Posta::Indirizzo &destinatario : voce.chiave.tipo == u"OUT" ? messaggio.a : QList<Posta::Indirizzo>())
        CercaMittDest(sessione, voce, destinatario.indirizzo, {}, {}, destinatario.nome);
    return letta;
}

} // namespace Protocollo
