/*
 * Builds and reads the keys made of two numbers that name declared entries, and finds in the
 * settings which type of activity is published.
 */
#include "exchange/online/link/declared_keys.h"

#include "core/setting_names.h"
#include "platform/values/texts.h"

namespace Sorvane {

QString SetChiaveDoppia(int primo, int secondo)
{
    return u"%1_%2"_s.arg(primo).arg(secondo);
}

std::optional<std::pair<int, int>> GetChiaveDoppia(const QString &chiave)
{
    const QStringList parti = chiave.split(u'_');
    bool primo = false;
    bool secondo = false;
    // A missing part reads as an empty text, so 12 alone fails on its second number; a third part,
    // as in 12_3_4, is ignored.
    const std::pair codici{parti.value(0).toInt(&primo), parti.value(1).toInt(&secondo)};
    return primo && secondo ? std::optional(codici) : std::nullopt;
}

QString VerificaTipoAttivita(const Sessione &sessione, const Opzioni &opzioni)
{
    // Leaves before the setting is read, so a missing one stops only those who need it.
    if (!sessione.edizione.e({u"DORVALIS"}) || !(opzioni.FlAttivitaSpecifiche || opzioni.FlAttivitaSpecificheAgg))
        return {};
    const QString nota = sessione.impostazioni(Nota{Impostazioni::Sorvane.nome});
    const QString tipo = Testi::leggiTag(nota, u"AltreAbilitazioni"_s).value_or(QString());
    esigi(tipo == u"S" || tipo == u"P" || tipo == u"C",
          u"Attenzione, manca la definizione dell'attività da pubblicare nella tabella VekGenerali nel parametro "
          "Sorvane!"_s);
    return tipo;
}

} // namespace Sorvane
