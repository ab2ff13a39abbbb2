#include "protocol/directory/menu/waiting.h"

#include "core/setting_names.h"
#include "protocol/service/visibility.h"

namespace Protocollo {

InAttesa InAttesa::leggi(const Sessione &sessione)
{
    InAttesa attesa;
    for (const QString &registro : {u"OUT"_s, u"IN"_s, u"INT"_s})
        attesa.notifiche[registro] = quanteDaVisionare(sessione, registro);
    const QString percorso = sessione.impostazioni(Impostazioni::ProtocolloPercorsoI);
    if (percorso.isEmpty())
        return attesa;
    if (const QDir cartella(percorso); cartella.exists() && cartella.isReadable())
        attesa.file = int(cartella.entryList({u"*.msg"_s, u"*.eml"_s}, QDir::Files, QDir::Unsorted).size());
    else
        attesa.irraggiungibile = percorso;
    return attesa;
}

QString InAttesa::testo() const
{
    QStringList righe;
    for (const auto &[registro, nome] :
         {std::pair(u"OUT"_s, u"in USCITA"_s), {u"IN"_s, u"in INGRESSO"_s}, {u"INT"_s, u"INTERNO"_s}}) {
        if (const int nuove = notifiche[registro]; nuove > 0)
            righe << u"Nuove notifiche (%1) presenti sul protocollo %2"_s.arg(nuove).arg(nome);
    }
    if (file > 0)
        righe << u"Nuovi file (%1) da inserire sul protocollo in INGRESSO"_s.arg(file);
    return righe.join(u'\n');
}

} // namespace Protocollo
