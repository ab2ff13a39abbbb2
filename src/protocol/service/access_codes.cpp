/*
 * Guards commands with access codes that are kept in the settings in protected form. leggiCodice()
 * and salvaCodice() convert between that form and clear text, and chiediAccesso() compares what
 * the user types with the codes that open a command. codiciDiAccesso() lists the codes with their
 * titles.
 */
#include "protocol/service/access_codes.h"

#include "core/secrets.h"
#include "core/setting_names.h"

namespace Protocollo {

using namespace Impostazioni;

const std::vector<CodiceDiAccesso> &codiciDiAccesso()
{
    // Built at the first call and kept until the program ends, so callers may hold the reference.
    static const std::vector<CodiceDiAccesso> codici{
        {ProtocolloCodiceAccesso, u"Parametri del protocollo"_s},
        {ProtocolloCodiceManutenzione, u"Manutenzione"_s},
        {ProtocolloCodiceEsportazione, u"Esportazione"_s},
        {ProtocolloCodiceAnagrafica, u"Modifica anagrafica"_s},
        {ProtocolloCodiceModificaCorrispondente, u"Modifica anagrafica (secondo codice)"_s, true},
        {ProtocolloCodiceRecupero, u"Recupero arretrato"_s},
        {ProtocolloCodiceArretrato, u"Recupero arretrato (secondo codice)"_s, true}};
    return codici;
}

QString leggiCodice(const Sessione &sessione, const Testuale &codice)
{
    return Segreti::rivelaOAvvisa(sessione, sessione.impostazioni(codice), codice.nome.toString());
}

void salvaCodice(const Sessione &sessione, const Testuale &codice, const QString &testo)
{
    // The counterpart of leggiCodice(): only the protected text reaches the settings.
    sessione.impostazioni.imposta(codice, Segreti::proteggi(sessione.cartelle, testo));
}

void chiediAccesso(const Sessione &sessione, const QString &cosa, std::initializer_list<Testuale> codici)
{
    // A cancelled dialogue and an empty entry count alike: both stop the command before any
    // comparison.
    const auto chiedi = [&sessione](const QString &testo) {
        const QString codice = sessione.dialogo.chiediPassword(testo, u"Codice di accesso"_s).value_or(QString());
        proseguiSe(!codice.isEmpty());
        return codice;
    };
    QStringList attesi;
    for (const Testuale &codice : codici)
        attesi << leggiCodice(sessione, codice);
    // Codes that are not set drop out, so if one of two is set, that one alone opens the command.
    attesi.removeAll(QString());
    if (!attesi.isEmpty())
        return esigi(attesi.contains(chiedi(cosa + u": inserire il codice di accesso"_s)), u"Il codice è sbagliato!"_s);
    esigi(sessione.utente.amministratore(),
          cosa + u": non c'è ancora un codice di accesso. Lo sceglie un amministratore."_s);
    const QString codice = chiedi(cosa + u": non c'è ancora un codice di accesso, sceglierne uno"_s);
    esigi(chiedi(u"Ripetere il codice di accesso"_s) == codice, u"I due codici non coincidono!"_s);
    // The new code goes to the first of the list, so callers decide by their order which one gets
    // set. The list must not be empty.
    salvaCodice(sessione, *codici.begin(), codice);
}

} // namespace Protocollo
