#include "protocol/directory/menu/waiting.h"

#include "core/setting_names.h"

namespace Protocollo {

InAttesa InAttesa::leggi(const Sessione &sessione)
{
    InAttesa attesa;
    if (sessione.impostazioni(Impostazioni::ProtocolloWorkflow) != 0) {
        const Record conti = *sessione.db.primaRiga(u"SELECT SUM(tipo = 'OUT'), SUM(tipo = 'IN') FROM prot_reg_att "
                                                    "WHERE cd_notifica = 'S' AND cd_utente = ?"_s,
                                                    sessione.utente.codice);
        attesa.notificheUscita = conti.intero(0);
        attesa.notificheIngresso = conti.intero(1);
    }
    const QString percorso = sessione.impostazioni(Impostazioni::ProtocolloPercorsoI);
    if (percorso.isEmpty())
        return attesa;
    if (const QDir cartella(percorso); cartella.exists() && cartella.isReadable())
        attesa.file = int(cartella.entryList({u"*.msg"_s, u"*.eml"_s}, QDir::Files, QDir::Unsorted).size());
    else
        attesa.irraggiungibile = percorso;
    return attesa;
}

int InAttesa::notifiche(const QString &registro) const
{
    return registro == u"OUT" ? notificheUscita : registro == u"IN" ? notificheIngresso : 0;
}

QString InAttesa::testo() const
{
    QStringList righe;
    if (notificheUscita > 0)
        righe << u"Nuove notifiche (%1) presenti sul protocollo in USCITA"_s.arg(notificheUscita);
    if (notificheIngresso > 0)
        righe << u"Nuove notifiche (%1) presenti sul protocollo in INGRESSO"_s.arg(notificheIngresso);
    if (file > 0)
        righe << u"Nuovi file (%1) da inserire sul protocollo in INGRESSO"_s.arg(file);
    return righe.join(u'\n');
}

} // namespace Protocollo
