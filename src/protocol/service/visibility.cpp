/*
 * Builds the SQL conditions that decide which entries the user at the desk may read or change, and
 * counts the notified ones he has still to view. Limits by unit and by author hold in every case;
 * the limit by workflow is kept apart, because for reading a notification opens what it closes.
 * Text and bound values travel together in a Condizione, so they must be joined in the same order.
 */
#include "protocol/service/visibility.h"

#include "core/setting_names.h"
#include "protocol/service/rights.h"

namespace Protocollo {

namespace {

QString sqlTipo(const Chiave &registro)
{
    // The internal register is given a constant, so that the same comparisons serve both tables.
    return registro.interno() ? u"'INT'"_s : u"prot_registrazione.tipo"_s;
}

Condizione limitiFissi(const Sessione &sessione, const Chiave &registro)
{
    const DirittiUnita diritti(sessione);
    Condizione limiti = eAnche(registro.interno() ? diritti.WhereIdUO_TipoInt() : diritti.WhereIdUO_Tipo());
    if (SoloProtocolliPropri(sessione))
        limiti += {u" AND cd_utente = ? COLLATE NOCASE"_s, {sessione.utente.codice}};
    return limiti;
}

Condizione limiteWorkflow(const Sessione &sessione, const Chiave &registro)
{
    return soloPropriWorkflow(sessione) ? conArgomento(registro, WhereWorkflow(sessione)) : Condizione();
}

} // namespace

// Asked of each entry that the other conditions leave.
Condizione conArgomento(const Chiave &registro, const Condizione &quale)
{
    // In prot_registrazione the type is part of an entry's key: without it, the topics of an entry
    // with the same numbers in another register would count.
    const QString stessoTipo = registro.interno() ? QString() : u" AND suoi.tipo = prot_registrazione.tipo"_s;
    return {u"EXISTS (SELECT 1 FROM %1 AS suoi JOIN prot_contenuti ON prot_contenuti.id = suoi.id_contenuti "
            "WHERE suoi.anno = %2.anno AND suoi.mese = %2.mese AND suoi.id_prot = %2.id_prot%3 AND %4)"_s.arg(
                registro.tabellaArgomenti(), registro.tabella(), stessoTipo, quale.testo),
            quale.valori};
}

Condizione limitiDi(const Sessione &sessione, const Chiave &registro)
{
    return limitiFissi(sessione, registro) + eAnche(limiteWorkflow(sessione, registro));
}

Condizione vociVisibili(const Sessione &sessione, const Chiave &registro)
{
    Condizione workflow = limiteWorkflow(sessione, registro);
    // Only an existing limit gets the alternative. Added to an empty one, it would turn "no
    // restriction" into a restriction to notified entries.
    if (!workflow.vuota())
        workflow += Condizione{u" OR "_s} + vociNotificate(sessione, registro);
    // TRUE gives the appended conditions, which begin with AND, something to follow.
    return Condizione{u"TRUE"_s} + limitiFissi(sessione, registro) + eAnche(workflow);
}

bool puoCambiare(const Sessione &sessione, const Chiave &chiave)
{
    const Condizione limiti = limitiDi(sessione, chiave);
    const Condizione dove = chiave.dove() + limiti;
    // Without limits the answer is yes with no query, so it doesn't prove that the entry exists.
    return limiti.vuota()
           || sessione.db.esiste(u"SELECT 1 FROM %1 WHERE %2"_s.arg(chiave.tabella(), dove.testo), dove.valori);
}

Condizione vociNotificate(const Sessione &sessione, const Chiave &registro, const QVariantList &stati)
{
    const Condizione suoi =
        Condizione{u"cd_utente = ?"_s, {sessione.utente.codice}} + eAnche(traValori(u"cd_notifica"_s, stati));
    return {
        u"(%1.anno, %1.mese, %1.id_prot, %2) IN (SELECT anno, mese, id_prot, tipo FROM prot_reg_att WHERE %3)"_s.arg(
            registro.tabella(), sqlTipo(registro), suoi.testo),
        suoi.valori};
}

bool conNotifiche(const Sessione &sessione, const QString &tipo)
{
    const int modo = sessione.impostazioni(Impostazioni::ProtocolloAnnotazioniExt);
    // Modes 2 and 3 hold for every register, the workflows for all but the internal one.
    return modo == 2 || modo == 3 || (tipo != u"INT" && sessione.impostazioni(Impostazioni::ProtocolloWorkflow) != 0);
}

int quanteDaVisionare(const Sessione &sessione, const QString &tipo)
{
    if (!conNotifiche(sessione, tipo))
        return 0;
    const Chiave registro{.tipo = tipo};
    const Condizione dove = vociNotificate(sessione, registro, {u"S"_s}) + eAnche(vociVisibili(sessione, registro));
    // The type's placeholder stands last in the text, so its value follows those of the
    // conditions.
    return sessione.db
        .valore(u"SELECT count(*) FROM %1 WHERE %2 AND %3 = ?"_s.arg(registro.tabella(), dove.testo, sqlTipo(registro)),
                dove.valori, tipo)
        .toInt();
}

} // namespace Protocollo
