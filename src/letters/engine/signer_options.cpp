/*
 * Builds the choice of signers, each caption paired with its Firma number as text, which firma()
 * turns back into the enum.
 */
#include "letters/engine/signer_options.h"

namespace {

std::vector<std::pair<QString, QString>> scelte(const QString &entrambi)
{
    const auto codice = [](Firma firma) { return QString::number(int(firma)); };
    std::vector<std::pair<QString, QString>> tutte{{u"Presidente"_s, codice(Firma::Presidente)},
                                                   {u"Vice Presidente"_s, codice(Firma::VicePresidente)},
                                                   {u"Segretario"_s, codice(Firma::Segretario)}};
    if (!entrambi.isEmpty())
        tutte.emplace_back(entrambi, codice(Firma::SegretarioEPresidente));
    return tutte;
}

} // namespace

OpzioniFirma::OpzioniFirma(Qt::Orientation verso, const QString &entrambi)
    : CampoOpzioni(scelte(entrambi), u"0"_s, verso)
{
}
