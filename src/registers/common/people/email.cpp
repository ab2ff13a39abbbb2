#include "registers/common/people/email.h"

bool indirizzoEmailValido(const QString &indirizzo)
{
    static const QRegularExpression forma(u"^[A-Za-z0-9èéçòàùì.!#$%&*+\\-/=?^_`{|}~]+@"
                                          "[A-Za-z0-9èéçòàùì.!#$%&*+\\-/=?^_`{|}~]*\\.[A-Za-z]{2,}$"_s);
    return forma.match(indirizzo.trimmed()).hasMatch();
}

bool controllaCampoEmail(Dialogo &dialogo, CampoTesto *casella, const QString &nome)
{
    const QString indirizzo = casella->testo();
    if (indirizzo.isEmpty() || indirizzoEmailValido(indirizzo)
        || !dialogo.conferma(u"L'indirizzo %1 non è corretto. Vuoi correggerlo?"_s.arg(nome)))
        return true;
    casella->setFocus();
    return false;
}
