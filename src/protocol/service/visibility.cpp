#include "protocol/service/visibility.h"

#include "protocol/service/rights.h"

namespace Protocollo {

// Asked of each entry that the other conditions leave.
Condizione conArgomento(const Chiave &registro, const Condizione &quale)
{
    const QString stessoTipo = registro.interno() ? QString() : u" AND suoi.tipo = prot_registrazione.tipo"_s;
    return {u"EXISTS (SELECT 1 FROM %1 AS suoi JOIN prot_contenuti ON prot_contenuti.id = suoi.id_contenuti "
            "WHERE suoi.anno = %2.anno AND suoi.mese = %2.mese AND suoi.id_prot = %2.id_prot%3 AND %4)"_s.arg(
                registro.tabellaArgomenti(), registro.tabella(), stessoTipo, quale.testo),
            quale.valori};
}

Condizione vociVisibili(const Sessione &sessione, const Chiave &registro, bool notificate)
{
    const DirittiUnita diritti(sessione);
    Condizione dove =
        Condizione{u"TRUE"_s} + eAnche(registro.interno() ? diritti.WhereIdUO_TipoInt() : diritti.WhereIdUO_Tipo());
    if (SoloProtocolliPropri(sessione))
        dove += {u" AND cd_utente = ? COLLATE NOCASE"_s, {sessione.utente.codice}};
    if (soloPropriWorkflow(sessione) && !notificate)
        dove += eAnche(conArgomento(registro, WhereWorkflow(sessione)));
    return dove;
}

} // namespace Protocollo
