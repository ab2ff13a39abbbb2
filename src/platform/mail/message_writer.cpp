/*
 * Writes a Messaggio as the bytes of an EML. Messaggio::eml sets the headers first, some of them
 * depending on the Forma, and then builds the body from the inside out: pictures are wrapped with
 * the HTML, the plain text is set beside that, and attachments go around the whole. The helpers
 * hand over parts that they own, while a container takes a reference of its own, so a temporary
 * may be released right after it was added.
 */
#include "platform/mail/message.h"
#include "platform/mail/mime.h"

namespace Posta {
namespace {

using namespace Mime;

Parte parteDiFile(const Allegato &allegato, const char *disposizione)
{
    // These types may not be encoded, and a file has to arrive byte for byte.
    const bool composto = allegato.tipo.startsWith(u"message/") || allegato.tipo.startsWith(u"multipart/");
    // A type without a slash can't be split into its two halves by parteCon, so it is replaced as
    // well. An attached message/rfc822 therefore leaves as application/octet-stream, and only its
    // file name still tells what it is.
    Parte parte = parteCon(composto || !allegato.tipo.contains(u'/') ? u"application/octet-stream"_s : allegato.tipo,
                           allegato.dati, GMIME_CONTENT_ENCODING_BASE64);
    g_mime_object_set_disposition(parte.get(), disposizione);
    if (!allegato.nome.isEmpty())
        g_mime_part_set_filename(GMIME_PART(parte.get()), suUnaRiga(allegato.nome).constData());
    if (!allegato.cid.isEmpty())
        g_mime_object_set_content_id(parte.get(), suUnaRiga(allegato.cid).constData());
    return parte;
}

// Without files the body comes back as it is, with no container around it. Otherwise it becomes
// the first part, which a reader of "related" takes as the one to show.
Parte conFile(Parte corpo, const char *sottotipo, const QList<Allegato> &file, const char *disposizione)
{
    if (file.isEmpty())
        return corpo;
    Parte parti = insieme(sottotipo, {corpo.get()});
    for (const Allegato &allegato : file)
        g_mime_multipart_add(GMIME_MULTIPART(parti.get()), parteDiFile(allegato, disposizione).get());
    return parti;
}

Parte corpoDi(const Messaggio &messaggio)
{
    if (messaggio.html.isEmpty())
        return parteDiTesto(u"text/plain"_s, messaggio.testo);
    Parte html = conFile(parteDiTesto(u"text/html"_s, messaggio.html), "related", messaggio.immagini, "inline");
    if (messaggio.testo.isEmpty())
        return html;
    // In "alternative" the last part that a reader understands wins, so the plain text must stand
    // before the HTML.
    return insieme("alternative", {parteDiTesto(u"text/plain"_s, messaggio.testo).get(), html.get()});
}

// All at once: the library writes the whole header anew at every change.
void aggiungi(GMimeMessage *mime, GMimeAddressType tipo, const QList<Indirizzo> &indirizzi)
{
    const Oggetto<InternetAddressList> lista(internet_address_list_new());
    for (const auto &[nome, indirizzo] : indirizzi) {
        // An entry with neither name nor address is skipped. If nothing remains, the header isn't
        // touched.
        if (nome.isEmpty() && indirizzo.isEmpty())
            continue;
        const Oggetto<InternetAddress> casella(
            internet_address_mailbox_new(suUnaRiga(nome).constData(), suUnaRiga(indirizzo).constData()));
        internet_address_list_add(lista.get(), casella.get());
    }
    if (internet_address_list_length(lista.get()) > 0)
        internet_address_list_append(g_mime_message_get_addresses(mime, tipo), lista.get());
}

void imposta(GMimeMessage *mime, const char *intestazione, const QString &valore)
{
    g_mime_object_set_header(GMIME_OBJECT(mime), intestazione, suUnaRiga(valore).constData(), "utf-8");
}

void intesta(GMimeMessage *mime, const Messaggio &messaggio)
{
    aggiungi(mime, GMIME_ADDRESS_TYPE_FROM, {messaggio.mittente});
    aggiungi(mime, GMIME_ADDRESS_TYPE_TO, messaggio.a);
    aggiungi(mime, GMIME_ADDRESS_TYPE_CC, messaggio.cc);
    imposta(mime, "Subject", messaggio.oggetto);
    // An invalid date would give an empty text, so no Date is set.
    if (messaggio.data.isValid())
        imposta(mime, "Date", messaggio.data.toString(Qt::RFC2822Date));
}

// Without a sender's address there is neither a Message-ID nor a request for a receipt, since both
// are made from it.
void identifica(GMimeMessage *mime, const Messaggio &messaggio)
{
    const QString &mittente = messaggio.mittente.indirizzo;
    if (mittente.isEmpty())
        return;
    char *id = g_mime_utils_generate_message_id(suUnaRiga(mittente.section(u'@', -1)).constData());
    g_mime_message_set_message_id(mime, id);
    g_free(id);
    if (messaggio.confermaLettura)
        imposta(mime, "Disposition-Notification-To", mittente);
}

} // namespace

QByteArray Messaggio::eml(Forma forma) const
{
    Mime::avvia();
    const Mime::Oggetto<GMimeMessage> mime(g_mime_message_new(false));
    intesta(mime.get(), *this);
    // A copy must not get a fresh identity. If it had no Message-ID, it is written without one.
    if (forma != Copia)
        identifica(mime.get(), *this);
    else if (const QString id = intestazione(u"Message-ID"); !id.isEmpty())
        imposta(mime.get(), "Message-ID", id);
    // In the form to be sent, the addresses in ccn leave no trace, so whoever delivers the message
    // has to take them from the Messaggio. The placeholder in To appears even when there are
    // recipients in cc.
    if (forma != Spedibile)
        aggiungi(mime.get(), GMIME_ADDRESS_TYPE_BCC, ccn);
    else if (a.isEmpty())
        imposta(mime.get(), "To", u"undisclosed-recipients:;"_s); // some servers would else name the blind copies
    if (forma == Bozza)
        imposta(mime.get(), "X-Unsent", u"1"_s);
    // Attachments are the outermost layer, so a message with everything is mixed(alternative(text,
    // related(HTML, pictures)), files).
    g_mime_message_set_mime_part(mime.get(), conFile(corpoDi(*this), "mixed", allegati, "attachment").get());
    return Mime::scritto(GMIME_OBJECT(mime.get()));
}

} // namespace Posta
