/*
 * Wraps the parts of GMime that reading and writing share: streams in memory, parsing, decoding
 * and making parts. On the way in, messaggioDa gives the message, and datiDi and testoDi get the
 * content of its parts. On the way out, parteCon, parteDiTesto and insieme make the tree that
 * scritto turns into bytes. Library objects are held by Oggetto, which drops one reference at its
 * end. The library has to be started with avvia before its first object is made.
 */
#include "platform/mail/mime.h"

#include "platform/values/ansi.h"

namespace Posta::Mime {

void avvia()
{
    // The static variable makes repeated calls free of effect, also from several threads.
    [[maybe_unused]] static const bool avviato = (g_mime_init(), true);
}

Oggetto<GMimeStream> flussoDi(const QByteArray &dati)
{
    return Oggetto<GMimeStream>(g_mime_stream_mem_new_with_buffer(dati.constData(), size_t(dati.size())));
}

QByteArray contenutoDi(GMimeStream *memoria)
{
    const GByteArray *dati = g_mime_stream_mem_get_byte_array(GMIME_STREAM_MEM(memoria));
    // The bytes are copied, so the result outlives the stream.
    return {reinterpret_cast<const char *>(dati->data), qsizetype(dati->len)};
}

QByteArray scritto(GMimeObject *oggetto)
{
    const std::unique_ptr<GMimeFormatOptions, decltype(&g_mime_format_options_free)> formato(
        g_mime_format_options_new(), &g_mime_format_options_free);
    g_mime_format_options_set_newline_format(formato.get(), GMIME_NEWLINE_FORMAT_DOS);
    const Oggetto<GMimeStream> memoria(g_mime_stream_mem_new());
    g_mime_object_write_to_stream(oggetto, formato.get(), memoria.get());
    return contenutoDi(memoria.get());
}

// For a group of recipients within a group the parser calls itself, until its stack is full. Other messages may lie
// in this one, so every line counts that could be such a header.
static bool gruppiSenzaFine(const QByteArray &eml)
{
    // Each group opens with a colon, so the number of colons in a header limits how deep its
    // groups can nest. At 1000 it still passes, at 1001 the message is refused.
    constexpr qsizetype massimi = 1000;
    static const QByteArrayList destinatari{"from", "sender", "reply-to", "to", "cc", "bcc"};
    for (qsizetype da = 0; da < eml.size();) {
        qsizetype fine = eml.indexOf('\n', da);
        // A line that begins with a space or tab continues the header. Without joining them,
        // groups spread over many short lines would escape the count.
        while (fine >= 0 && fine + 1 < eml.size() && (eml[fine + 1] == ' ' || eml[fine + 1] == '\t'))
            fine = eml.indexOf('\n', fine + 1);
        const QByteArrayView riga = QByteArrayView(eml).sliced(da, (fine < 0 ? eml.size() : fine) - da);
        // The count comes first because it is cheap, and because it proves that there is a colon:
        // the name before it can then be cut out without a check.
        if (std::ranges::count(riga, ':') > massimi
            && destinatari.contains(riga.first(riga.indexOf(':')).trimmed().toByteArray().toLower()))
            return true;
        da += riga.size() + 1;
    }
    return false;
}

Oggetto<GMimeMessage> messaggioDa(const QByteArray &eml)
{
    // The check works on the bare bytes, since it has to be done before the parser sees them.
    if (gruppiSenzaFine(eml))
        return nullptr;
    avvia();
    const Oggetto<GMimeParser> lettore(g_mime_parser_new_with_stream(flussoDi(eml).get()));
    return Oggetto<GMimeMessage>(g_mime_parser_construct_message(lettore.get(), nullptr));
}

QByteArray datiDi(GMimeObject *parte)
{
    // A message within the message isn't a GMimePart and has no content of that kind. It is
    // written out anew as a whole.
    if (GMIME_IS_MESSAGE_PART(parte)) {
        GMimeMessage *interno = g_mime_message_part_get_message(GMIME_MESSAGE_PART(parte));
        return interno ? scritto(GMIME_OBJECT(interno)) : QByteArray();
    }
    const Oggetto<GMimeStream> memoria(g_mime_stream_mem_new());
    // Writing the wrapper to a stream also undoes base64 or quoted-printable. A part without
    // content gives no bytes.
    if (GMimeDataWrapper *contenuto = g_mime_part_get_content(GMIME_PART(parte)))
        g_mime_data_wrapper_write_to_stream(contenuto, memoria.get());
    return contenutoDi(memoria.get());
}

// A text that names no character set, or a wrong one, is mostly UTF-8 or that of Windows.
QString testoDi(GMimeObject *parte)
{
    const QByteArray dati = datiDi(parte);
    const QByteArray dichiarato = QByteArray(g_mime_object_get_content_type_parameter(parte, "charset")).toLower();
    const bool generico = dichiarato.isEmpty() || dichiarato == "us-ascii";
    QStringDecoder decodifica(generico ? "utf-8" : g_mime_charset_iconv_name(dichiarato.constData()));
    QString testo = decodifica.isValid() ? decodifica(dati) : QString();
    // An unknown character set and bytes that don't fit the declared one both end here: a lone E8
    // isn't valid UTF-8, for instance. ISO-8859-1 comes here even without an error, because its
    // codes 80 to 9F are control characters where Windows has the euro sign and typographic
    // quotes.
    if (!decodifica.isValid() || decodifica.hasError() || dichiarato == "iso-8859-1")
        testo = daAnsi(dati);
    return testo.replace(u"\r\n"_s, u"\n"_s);
}

// A line break in a value would begin a header of its own.
QByteArray suUnaRiga(QString testo)
{
    // A whole run of control characters becomes one space: "a", a line break and "Bcc: b" give "a
    // Bcc: b", which stays within its header.
    static const QRegularExpression controlli(u"\\p{Cc}+"_s);
    return testo.replace(controlli, u" "_s).trimmed().toUtf8();
}

Parte parteCon(const QString &tipo, const QByteArray &dati, GMimeContentEncoding codifica)
{
    // The type needs its slash: without one, the same word would be used for both halves.
    const QByteArrayList nomi = suUnaRiga(tipo).split('/');
    GMimePart *parte = g_mime_part_new_with_type(nomi.first().constData(), nomi.last().constData());
    // The encoding given here says that the bytes come as they are. The one in codifica is applied
    // when the part is written.
    const Oggetto<GMimeDataWrapper> contenuto(
        g_mime_data_wrapper_new_with_stream(flussoDi(dati).get(), GMIME_CONTENT_ENCODING_DEFAULT));
    g_mime_part_set_content(parte, contenuto.get());
    g_mime_part_set_content_encoding(parte, codifica);
    return Parte(GMIME_OBJECT(parte));
}

Parte parteDiTesto(const QString &tipo, QString testo)
{
    // The text is held with bare line feeds, and the charset set below must agree with toUtf8.
    Parte parte = parteCon(tipo, testo.replace(u"\r\n"_s, u"\n"_s).toUtf8(), GMIME_CONTENT_ENCODING_QUOTEDPRINTABLE);
    g_mime_object_set_content_type_parameter(parte.get(), "charset", "utf-8");
    return parte;
}

// The parts keep the order of the list. The caller still owns its references.
Parte insieme(const char *sottotipo, const std::vector<GMimeObject *> &contenute)
{
    GMimeMultipart *parti = g_mime_multipart_new_with_subtype(sottotipo);
    for (GMimeObject *parte : contenute)
        g_mime_multipart_add(parti, parte);
    return Parte(GMIME_OBJECT(parti));
}

} // namespace Posta::Mime
