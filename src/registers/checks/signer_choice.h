/*
 * Offers a tick box and a choice of signers, and turns them into an optional Firma that is empty
 * when the box is not ticked. The owner places both controls by calling gruppo, which also links
 * them.
 */
#pragma once

#include "core/window.h"
#include "letters/engine/signer_options.h"

namespace Autocert {

// Whether a notice is signed, and by whom.
class SceltaFirma
{
public:
    Elemento gruppo(Finestra &finestra)
    {
        // Ticked before the handler is connected, so the handler does not run for this first
        // setting.
        m_firmata->setChecked(true);
        finestra.quando(m_firmata, &QCheckBox::toggled, [this](bool si) { m_chi->setEnabled(si); });
        return Gruppo{u"Firma", Fila{m_firmata, m_chi, Spazio{}}};
    }
    std::optional<Firma> firma() const { return m_firmata->isChecked() ? std::optional(m_chi->firma()) : std::nullopt; }

private:
    CampoSpunta *m_firmata = conNome(u"chkFirma"_s, new CampoSpunta(u"Con fi&rma"_s));
    OpzioniFirma *m_chi = conNome(u"optFirma"_s, new OpzioniFirma(Qt::Horizontal, u"Seg. e Pres."_s));
};

} // namespace Autocert
