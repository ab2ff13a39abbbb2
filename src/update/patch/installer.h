#pragma once

#include "core/session.h"
#include "update/patch/patch_list.h"

namespace Aggiornamento {

// Installs the files that the list of a folder names. The list and each file must bear the maker's signature.
class Patch
{
public:
    // Throws when the list is missing, too long or not signed. The installation is the one whose key is trusted.
    Patch(const QString &cartella, const Cartelle &installazione, Dialogo &dialogo);

    const std::vector<VocePatch> &voci() const { return m_voci; }
    void StartCopy(const std::function<void(const QString &)> &ScriviLogPatch);
    void annulla() { m_annullata = true; } // the file in hand is finished

private:
    enum Esito { Aggiornato, NonAggiornato, Sostituito, Errato };
    Esito installa(const VocePatch &voce, const QString &cartella);
    void CopiaFile(const QString &sorgente, const QString &destinazione) const;

    const QString m_cartella;
    const Cartelle m_installazione;
    Dialogo &m_dialogo;
    std::vector<VocePatch> m_voci;
    bool m_annullata = false;
};

// This program's own or, when it runs from a folder without a key, that of an office program of this workstation.
Cartelle installazioneFidata();

} // namespace Aggiornamento
