#include "platform/mail/html_body.h"

#include "platform/mail/mime.h"

namespace Posta {
namespace {

using Mime::Parte;

// A text of the message, and the part that holds it.
struct Posto
{
    GMimeObject *parte = nullptr;
    GMimeMultipart *in = nullptr; // none when it is the whole content
    bool firmata = false;
};

Posto cercaTesto(const Posto &da, const char *sottotipo)
{
    if (!GMIME_IS_MULTIPART(da.parte)) {
        const bool testo = GMIME_IS_TEXT_PART(da.parte) && !g_mime_part_is_attachment(GMIME_PART(da.parte))
                           && !g_mime_part_get_filename(GMIME_PART(da.parte))
                           && g_mime_content_type_is_type(g_mime_object_get_content_type(da.parte), "text", sottotipo);
        return testo ? da : Posto();
    }
    GMimeMultipart *parti = GMIME_MULTIPART(da.parte);
    const bool firmata = da.firmata || GMIME_IS_MULTIPART_SIGNED(parti);
    for (int i = 0; i < g_mime_multipart_get_count(parti); ++i) {
        if (const Posto trovato = cercaTesto({g_mime_multipart_get_part(parti, i), parti, firmata}, sottotipo);
            trovato.parte)
            return trovato;
    }
    return {};
}

QString comeHtml(const Posto &html, const Posto &testo)
{
    if (html.parte)
        return Mime::testoDi(html.parte);
    return testo.parte ? Mime::testoDi(testo.parte).toHtmlEscaped().replace(u'\n', u"<br>"_s) : QString();
}

void sostituisci(GMimeMessage *messaggio, const Posto &posto, const Parte &nuova)
{
    if (posto.in)
        g_object_unref(
            g_mime_multipart_replace(posto.in, g_mime_multipart_index_of(posto.in, posto.parte), nuova.get()));
    else
        g_mime_message_set_mime_part(messaggio, nuova.get());
}

} // namespace

std::optional<QByteArray> cambiaHtml(const QByteArray &eml,
                                     const std::function<std::optional<QString>(const QString &)> &cambia)
{
    const Mime::Oggetto<GMimeMessage> messaggio = Mime::messaggioDa(eml);
    const Posto tutto{messaggio ? g_mime_message_get_mime_part(messaggio.get()) : nullptr};
    if (!tutto.parte)
        return std::nullopt;
    const Posto html = cercaTesto(tutto, "html");
    const Posto testo = cercaTesto(tutto, "plain");
    const std::optional<QString> nuovo = cambia(comeHtml(html, testo));
    if (!nuovo)
        return std::nullopt;

    const Parte nuova = Mime::parteDiTesto(u"text/html"_s, *nuovo);
    if (html.parte && !html.firmata)
        sostituisci(messaggio.get(), html, nuova);
    else if (!html.parte && testo.parte && !testo.firmata)
        sostituisci(messaggio.get(), testo, Mime::insieme("alternative", {testo.parte, nuova.get()}));
    else
        sostituisci(messaggio.get(), tutto, Mime::insieme("mixed", {nuova.get(), tutto.parte}));
    return Mime::scritto(GMIME_OBJECT(messaggio.get()));
}

} // namespace Posta
