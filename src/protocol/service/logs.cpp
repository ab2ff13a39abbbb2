/*
 * Writes two logs, changes to prot_reg_mod and activities to prot_reg_att. Both start from
 * rigaDiDiario(), which fills the columns they share, and then add their own text.
 */
#include "protocol/service/logs.h"

#include "core/setting_names.h"
#include "protocol/service/register_days.h"

namespace Protocollo {

namespace {

QVariantMap rigaDiDiario(const Sessione &sessione, const Chiave &chiave, const QString &utente)
{
    // Username takes the workstation, cd_utente the operator; an operator of nothing but blanks
    // counts as none and gives way to the session's user.
    return {{u"anno"_s, chiave.anno},
            {u"mese"_s, chiave.mese},
            {u"id_prot"_s, chiave.numero},
            {u"tipo"_s, chiave.tipo},
            {u"dataora"_s, adesso(sessione)},
            {u"Username"_s, sessione.postazione},
            {u"cd_utente"_s, utente.trimmed().isEmpty() ? sessione.utente.codice : utente}};
}

} // namespace

bool informatico(const Sessione &sessione)
{
    return sessione.impostazioni(Impostazioni::ProtocolloInformatico) != 0;
}

void RegProtModifica(const Sessione &sessione, const Chiave &chiave, const QString &modifica, const QString &utente)
{
    QVariantMap riga = rigaDiDiario(sessione, chiave, utente);
    riga[u"modifica"_s] = modifica;
    sessione.db.inserisci(u"prot_reg_mod"_s, riga);
}

void RegProtAttivita(const Sessione &sessione, const Chiave &chiave, const QString &attivita, const QString &utente,
                     bool flNotifica)
{
    QVariantMap riga = rigaDiDiario(sessione, chiave, utente);
    riga[u"attivita"_s] = attivita;
    riga[u"cd_notifica"_s] = flNotifica ? u"S"_s : u""_s;
    const Condizione dove = chiave.doveConTipo();
    Transazione transazione(sessione.db);
    // Only a notification looks for an earlier row, of the same operator and entry with
    // cd_notifica filled. Plain activities are inserted each time, and their empty cd_notifica
    // doesn't hold back a later notification. The operator's placeholder comes before those of the
    // key, and the values must keep that order.
    if (!flNotifica
        || !sessione.db.esiste(u"SELECT 1 FROM prot_reg_att WHERE cd_utente = ? AND cd_notifica <> '' AND "_s
                                   + dove.testo,
                               riga[u"cd_utente"_s], dove.valori))
        sessione.db.inserisci(u"prot_reg_att"_s, riga);
    transazione.conferma();
}

} // namespace Protocollo
