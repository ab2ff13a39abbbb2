#include "platform/mail/message.h"
#include "platform/mail/mime.h"
#include "platform/values/ansi.h"
#include "platform/values/error.h"

#include <QMimeDatabase>

namespace Posta {
namespace {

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

QByteArray datiDi(GMimeObject *parte)
{
    if (GMIME_IS_MESSAGE_PART(parte)) {
        GMimeMessage *interno = g_mime_message_part_get_message(GMIME_MESSAGE_PART(parte));
        return interno ? Mime::scritto(GMIME_OBJECT(interno)) : QByteArray();
    }
    const Mime::Oggetto<GMimeStream> memoria(g_mime_stream_mem_new());
    if (GMimeDataWrapper *contenuto = g_mime_part_get_content(GMIME_PART(parte)))
        g_mime_data_wrapper_write_to_stream(contenuto, memoria.get());
    return Mime::contenutoDi(memoria.get());
}

// A text that names no character set, or a wrong one, is mostly UTF-8 or that of Windows.
QString testoDi(GMimeObject *parte, const QByteArray &dati)
{
    const QByteArray dichiarato = QByteArray(g_mime_object_get_content_type_parameter(parte, "charset")).toLower();
    const bool generico = dichiarato.isEmpty() || dichiarato == "us-ascii";
    QStringDecoder decodifica(generico ? "utf-8" : g_mime_charset_iconv_name(dichiarato.constData()));
    QString testo = decodifica.isValid() ? decodifica(dati) : QString();
    if (!decodifica.isValid() || decodifica.hasError() || dichiarato == "iso-8859-1")
        testo = daAnsi(dati);
    return testo.replace(u"\r\n"_s, u"\n"_s);
}

Allegato allegatoDi(GMimeObject *parte)
{
    GMimeContentType *tipo = g_mime_object_get_content_type(parte);
    const char *nome = g_mime_object_get_content_disposition_parameter(parte, "filename");
    return {QString::fromUtf8(nome ? nome : g_mime_object_get_content_type_parameter(parte, "name")),
            QString(QString::fromUtf8(g_mime_content_type_get_media_type(tipo)) + u'/'
                    + QString::fromUtf8(g_mime_content_type_get_media_subtype(tipo)))
                .toLower(),
            datiDi(parte), QString::fromUtf8(g_mime_object_get_content_id(parte))};
}

void raccogli(GMimeObject *parte, Messaggio &messaggio)
{
    if (GMIME_IS_MULTIPART(parte)) {
        GMimeMultipart *parti = GMIME_MULTIPART(parte);
        for (int i = 0; i < g_mime_multipart_get_count(parti); ++i)
            raccogli(g_mime_multipart_get_part(parti, i), messaggio);
        return;
    }
    Allegato allegato = allegatoDi(parte);
    const bool allegata = qstricmp(g_mime_object_get_disposition(parte), "attachment") == 0;
    QString *corpo = allegato.tipo == u"text/html"    ? &messaggio.html
                     : allegato.tipo == u"text/plain" ? &messaggio.testo
                                                      : nullptr;
    if (corpo && !allegata && allegato.nome.isEmpty()) {
        *corpo += testoDi(parte, allegato.dati);
        return;
    }
    if (allegato.nome.isEmpty())
        allegato.nome = u"allegato."_s + QMimeDatabase().mimeTypeForName(allegato.tipo).preferredSuffix();
    const bool mostrata = !allegato.cid.isEmpty() && allegato.tipo.startsWith(u"image/")
                          && messaggio.html.contains(u"cid:"_s + allegato.cid);
    (mostrata ? messaggio.immagini : messaggio.allegati) << allegato;
}

void leggiIntestazioni(GMimeMessage *mime, Messaggio &messaggio)
{
    messaggio.mittente = indirizziDi(g_mime_message_get_from(mime)).value(0);
    messaggio.a = indirizziDi(g_mime_message_get_to(mime));
    messaggio.cc = indirizziDi(g_mime_message_get_cc(mime));
    messaggio.ccn = indirizziDi(g_mime_message_get_bcc(mime));
    messaggio.oggetto = QString::fromUtf8(g_mime_message_get_subject(mime));
    if (GDateTime *data = g_mime_message_get_date(mime))
        messaggio.data = QDateTime::fromSecsSinceEpoch(g_date_time_to_unix(data));
    GMimeHeaderList *lista = g_mime_object_get_header_list(GMIME_OBJECT(mime));
    for (int i = 0; i < g_mime_header_list_get_count(lista); ++i) {
        GMimeHeader *voce = g_mime_header_list_get_header_at(lista, i);
        messaggio.intestazioni.emplace_back(QString::fromUtf8(g_mime_header_get_name(voce)),
                                            QString::fromUtf8(g_mime_header_get_value(voce)));
    }
    messaggio.confermaLettura = !messaggio.intestazione(u"Disposition-Notification-To").isEmpty();
}

} // namespace

Messaggio Messaggio::leggi(const QByteArray &eml)
{
    Mime::avvia();
    const Mime::Oggetto<GMimeParser> lettore(g_mime_parser_new_with_stream(Mime::flussoDi(eml).get()));
    const Mime::Oggetto<GMimeMessage> mime(g_mime_parser_construct_message(lettore.get(), nullptr));
    if (!mime)
        throw Errore(u"Il messaggio di posta non è leggibile."_s);
    Messaggio messaggio;
    leggiIntestazioni(mime.get(), messaggio);
    if (GMimeObject *contenuto = g_mime_message_get_mime_part(mime.get()))
        raccogli(contenuto, messaggio);
    return messaggio;
}

} // namespace Posta
