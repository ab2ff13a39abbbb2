#pragma once

#include "core/window.h"
#include "letters/engine/letters.h"
#include "ui/fields.h"

namespace Autocert {

// Whether a notice is signed, and by whom.
class SceltaFirma
{
public:
    Elemento gruppo(Finestra &finestra)
    {
        m_firmata->setChecked(true);
        finestra.quando(m_firmata, &QCheckBox::toggled, [this](bool si) { m_chi->setEnabled(si); });
        return Gruppo{u"Firma", Fila{m_firmata, m_chi, Spazio{}}};
    }
    std::optional<Firma> firma() const
    {
        return m_firmata->isChecked() ? std::optional(Firma(m_chi->valore().toInt())) : std::nullopt;
    }

private:
    CampoSpunta *m_firmata = conNome(u"chkFirma"_s, new CampoSpunta(u"Con fi&rma"_s));
    CampoOpzioni *m_chi = conNome(u"optFirma"_s, new CampoOpzioni({{u"Presidente"_s, u"0"_s},
                                                                   {u"Vice Presidente"_s, u"1"_s},
                                                                   {u"Segretario"_s, u"2"_s},
                                                                   {u"Seg. e Pres."_s, u"3"_s}},
                                                                  u"0"_s, Qt::Horizontal));
};

} // namespace Autocert
