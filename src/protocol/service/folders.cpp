/*
 * Builds the paths of attachments and page images from an entry's key. All of them start from
 * cartellaAnno() or the scan folder and end in nome(), but they decide differently about month and
 * kind. Only ProtDir() touches the disk.
 */
#include "protocol/service/folders.h"

#include "core/setting_names.h"
#include "platform/values/files.h"
#include "protocol/service/numbering.h"

namespace Protocollo {

namespace {

QString cartellaAnno(const Sessione &sessione, const Chiave &chiave)
{
    return sessione.cartelle.scan() + (chiave.interno() ? u"INT/"_s : u"IN-OUT/"_s) + QString::number(chiave.anno);
}

QString nome(const Chiave &chiave, bool conMese)
{
    // The month takes two digits: 2003, 3, 42 gives 2003-03-42 with it and 2003-42 without.
    return QString::number(chiave.anno) + (conMese ? u"-%1-"_s.arg(chiave.mese, 2, 10, QChar(u'0')) : u"-"_s)
           + QString::number(chiave.numero);
}

} // namespace

QString ProtDir(const Sessione &sessione, int anno)
{
    // The year is checked first, so that a mistyped one leaves no folder behind.
    if (anno < 1900 || anno > 2100)
        throw Rifiuto(u"Anno errato!"_s);
    const QString cartella = cartellaAnno(sessione, {.anno = anno});
    creaCartella(cartella);
    return cartella;
}

QString cartellaAllegati(const Sessione &sessione, const Chiave &chiave)
{
    return cartellaAllegati(sessione, chiave, numerazioneUnica(sessione, chiave.anno));
}

QString cartellaAllegati(const Sessione &sessione, const Chiave &chiave, bool numerazioneUnica)
{
    // While incoming and outgoing entries are numbered apart, both can have a number 42; the kind
    // keeps their folders distinct.
    const bool conTipo = !chiave.interno() && !numerazioneUnica;
    return cartellaAnno(sessione, chiave) + u'/' + nome(chiave, chiave.mese != 0)
           + (conTipo ? u'-' + chiave.tipo : QString());
}

QString CalcolaPercorso(const Sessione &sessione, const Chiave &chiave)
{
    const QString cartella = sessione.impostazioni(Impostazioni::CartellaImmaginiAnnuale)
                                 ? cartellaAnno(sessione, chiave) + u'/'
                                 : sessione.cartelle.scan();
    // Here a setting decides about the month, so a month of 0 is written as 00.
    return cartella + (chiave.interno() ? chiave.tipo : QString())
           + nome(chiave, !sessione.impostazioni(Impostazioni::ImmaginiSenzaMese));
}

} // namespace Protocollo
