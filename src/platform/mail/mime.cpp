#include "platform/mail/mime.h"

namespace Posta::Mime {

void avvia()
{
    [[maybe_unused]] static const bool avviato = (g_mime_init(), true);
}

Oggetto<GMimeStream> flussoDi(const QByteArray &dati)
{
    return Oggetto<GMimeStream>(g_mime_stream_mem_new_with_buffer(dati.constData(), size_t(dati.size())));
}

QByteArray contenutoDi(GMimeStream *memoria)
{
    const GByteArray *dati = g_mime_stream_mem_get_byte_array(GMIME_STREAM_MEM(memoria));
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

} // namespace Posta::Mime
