/*
 * Turns the bytes of an EML into a Messaggio. Messaggio::leggi has the message parsed, makes its
 * encoded headers readable, copies addresses, subject, date and headers, and then walks the tree
 * of MIME parts. Each leaf of that tree ends as body text, as a picture that the HTML shows, or as
 * an attachment. The order matters twice: headers are repaired before anything is read from them,
 * and a picture is matched against the HTML collected so far.
 */
#include "platform/mail/message.h"
#include "platform/mail/mime.h"
#include "platform/values/error.h"

#include <QMimeDatabase>

namespace Posta {
namespace {

// A group is replaced by its members, at whatever depth, and its own name is dropped. A null list
// gives an empty one.
QList<Indirizzo> indirizziDi(InternetAddressList *lista)
{
    QList<Indirizzo> indirizzi;
    for (int i = 0; lista && i < internet_address_list_length(lista); ++i) {
        InternetAddress *voce = internet_address_list_get_address(lista, i);
        if (INTERNET_ADDRESS_IS_GROUP(voce))
            indirizzi += indirizziDi(internet_address_group_get_members(INTERNET_ADDRESS_GROUP(voce)));
        else
            indirizzi << Indirizzo{
                QString::fromUtf8(internet_address_get_name(voce)),
                QString::fromUtf8(internet_address_mailbox_get_addr(INTERNET_ADDRESS_MAILBOX(voce)))};
    }
    return indirizzi;
}

// Of a text in several words of base64 the library skips those that follow one with padding; in quoted-printable it
// reads them all. Words that share a group of four letters are one text to it, and stay as they are. With each change
// it reads all headers of that name again, so only the first of them is changed.
void rendiLeggibili(GMimeObject *oggetto)
{
    // This finds the padding of one word followed by the start of the next, as in "w6g=?=
    // =?utf-8?B?". Headers without such a place are left as they came.
    static const QRegularExpression interrotto(uR"(=\?=\s*=\?)"_s);
    // The first capture ends before the letter of the encoding, the second is the base64 text. The
    // closing "?=" is only looked at, so it is copied with the text that follows.
    static const QRegularExpression parola(uR"((=\?[^?]+\?)B\?([^?]*)(?=\?=))"_s,
                                           QRegularExpression::CaseInsensitiveOption);
    GMimeHeaderList *lista = g_mime_object_get_header_list(oggetto);
    for (int i = 0; i < g_mime_header_list_get_count(lista); ++i) {
        GMimeHeader *voce = g_mime_header_list_get_header_at(lista, i);
        const QString valore = QString::fromLatin1(g_mime_header_get_raw_value(voce));
        if (!valore.contains(interrotto) || g_mime_header_list_get_header(lista, g_mime_header_get_name(voce)) != voce)
            continue;
        QString leggibile;
        qsizetype fatto = 0;
        for (const QRegularExpressionMatch &trovata : parola.globalMatch(valore)) {
            // Each word is decoded to its bytes and written again as quoted-printable, in the same
            // character set: "=?utf-8?B?w6g=?=" becomes "=?utf-8?Q?=C3=A8?=". The underscore has
            // to be encoded too, because in such a word it stands for a space.
            const QByteArray dati = QByteArray::fromBase64(trovata.captured(2).toLatin1());
            leggibile += valore.sliced(fatto, trovata.capturedStart() - fatto) + trovata.captured(1) + u"Q?"_s
                         + QString::fromLatin1(dati.toPercentEncoding({}, "_", '='));
            fatto = trovata.capturedEnd();
        }
        g_mime_header_set_raw_value(voce, (leggibile + valore.sliced(fatto)).toLatin1().constData());
    }
}

// The name comes from the Content-Disposition, or else from the Content-Type. The type is put in
// lower case because the comparisons made with it elsewhere heed case.
Allegato allegatoDi(GMimeObject *parte)
{
    GMimeContentType *tipo = g_mime_object_get_content_type(parte);
    const char *nome = g_mime_object_get_content_disposition_parameter(parte, "filename");
    return {QString::fromUtf8(nome ? nome : g_mime_object_get_content_type_parameter(parte, "name")),
            QString(QString::fromUtf8(g_mime_content_type_get_media_type(tipo)) + u'/'
                    + QString::fromUtf8(g_mime_content_type_get_media_subtype(tipo)))
                .toLower(),
            Mime::datiDi(parte), QString::fromUtf8(g_mime_object_get_content_id(parte))};
}

// A program is found by the ending. Some senders call everything application/octet-stream.
QString nomePer(const Allegato &allegato)
{
    const QMimeDatabase tipi;
    const bool messaggio = allegato.tipo == u"message/rfc822";
    QString finale = messaggio ? u"eml"_s : tipi.mimeTypeForName(allegato.tipo).preferredSuffix();
    // "bin" says no more than no ending at all, so the content itself is examined. A PDF sent as
    // application/octet-stream can thus still become "allegato.pdf".
    if (finale.isEmpty() || finale == u"bin")
        finale = tipi.mimeTypeForData(allegato.dati).preferredSuffix();
    return finale.isEmpty() ? u"allegato"_s : u"allegato."_s + finale;
}

// Only multiparts are entered. A message within the message is a leaf here: it becomes one
// attachment, and its texts don't mix with those of the outer one.
void raccogli(GMimeObject *parte, Messaggio &messaggio)
{
    if (GMIME_IS_MULTIPART(parte)) {
        GMimeMultipart *parti = GMIME_MULTIPART(parte);
        for (int i = 0; i < g_mime_multipart_get_count(parti); ++i)
            raccogli(g_mime_multipart_get_part(parti, i), messaggio);
        return;
    }
    // It has to come before allegatoDi, which reads the file name from these headers.
    rendiLeggibili(parte);
    Allegato allegato = allegatoDi(parte);
    // A part without a disposition gives null, which qstricmp accepts and finds different.
    const bool allegata = qstricmp(g_mime_object_get_disposition(parte), "attachment") == 0;
    QString *corpo = allegato.tipo == u"text/html"    ? &messaggio.html
                     : allegato.tipo == u"text/plain" ? &messaggio.testo
                                                      : nullptr;
    // Several texts of one kind are joined in their order. A text with a file name is an
    // attachment even when its disposition isn't "attachment".
    if (corpo && !allegata && allegato.nome.isEmpty()) {
        *corpo += Mime::testoDi(parte);
        return;
    }
    if (allegato.nome.isEmpty())
        allegato.nome = nomePer(allegato);
    // The HTML must already have been read: a picture that comes before it in the tree is filed as
    // an attachment.
    const bool mostrata = !allegato.cid.isEmpty() && allegato.tipo.startsWith(u"image/")
                          && messaggio.html.contains(u"cid:"_s + allegato.cid);
    (mostrata ? messaggio.immagini : messaggio.allegati) << allegato;
}

// Of a sender without an address the library keeps nothing.
Indirizzo soloNome(const QString &da)
{
    // Quotation marks go wherever they stand, empty angle brackets only at the end: "Ufficio" <>
    // leaves Ufficio.
    static const QRegularExpression contorno(uR"("|\s*(<\s*>)?\s*$)"_s);
    return {QString(da).remove(contorno), {}};
}

void leggiIntestazioni(GMimeMessage *mime, Messaggio &messaggio)
{
    messaggio.a = indirizziDi(g_mime_message_get_to(mime));
    messaggio.cc = indirizziDi(g_mime_message_get_cc(mime));
    messaggio.ccn = indirizziDi(g_mime_message_get_bcc(mime));
    messaggio.oggetto = QString::fromUtf8(g_mime_message_get_subject(mime)).simplified(); // it may have been folded
    // Without a date the field stays invalid. The moment is kept, but not the sender's offset from
    // UTC.
    if (GDateTime *data = g_mime_message_get_date(mime))
        messaggio.data = QDateTime::fromSecsSinceEpoch(g_date_time_to_unix(data));
    GMimeHeaderList *lista = g_mime_object_get_header_list(GMIME_OBJECT(mime));
    for (int i = 0; i < g_mime_header_list_get_count(lista); ++i) {
        GMimeHeader *voce = g_mime_header_list_get_header_at(lista, i);
        messaggio.intestazioni.emplace_back(QString::fromUtf8(g_mime_header_get_name(voce)),
                                            QString::fromUtf8(g_mime_header_get_value(voce)));
    }
    // This follows the loop because the fallback needs the headers gathered there. It gives a
    // sender with a name and an empty address when the library found no From address.
    messaggio.mittente = indirizziDi(g_mime_message_get_from(mime)).value(0, soloNome(messaggio.intestazione(u"From")));
    messaggio.confermaLettura = !messaggio.intestazione(u"Disposition-Notification-To").isEmpty();
}

} // namespace

Messaggio Messaggio::leggi(const QByteArray &eml)
{
    const Mime::Oggetto<GMimeMessage> mime = Mime::messaggioDa(eml);
    if (!mime)
        throw Errore(u"Il messaggio di posta non è leggibile."_s);
    Messaggio messaggio;
    rendiLeggibili(GMIME_OBJECT(mime.get()));
    leggiIntestazioni(mime.get(), messaggio);
    // Where there are headers alone, the texts and lists of files just stay empty.
    if (GMimeObject *contenuto = g_mime_message_get_mime_part(mime.get()))
        raccogli(contenuto, messaggio);
    return messaggio;
}

} // namespace Posta
