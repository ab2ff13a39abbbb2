#pragma once

#include "letters/engine/letters.h"
#include "ui/fields.h"

// Who signs; the president unless the user says otherwise.
class OpzioniFirma : public CampoOpzioni
{
public:
    // `entrambi` is the caption of secretary and president together; without one, that is not offered.
    explicit OpzioniFirma(Qt::Orientation verso, const QString &entrambi = u"Segretario e Presidente"_s);
    Firma firma() const { return Firma(valore().toInt()); }
};
