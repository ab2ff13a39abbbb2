#pragma once

#include "core/session.h"
#include "update/patch/patch_list.h"

namespace Aggiornamento {

// Installs the files that the list of a folder names. The list and each file must bear the maker's signature.
class Patch
{
public:
    // Throws when the list is missing, too long or not signed. Without an installation it is for the application that
    // the list names, and the key of one found on this workstation is trusted.
    Patch(const QString &cartella, Dialogo &dialogo, const std::optional<Installata> &installata = {});

    const std::vector<VocePatch> &voci() const { return m_voci; }
    // Throws when this user may not write in one of its folders.
    void provaCartelle() const;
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
    QMap<QString, QString> m_cartelle;
    bool m_annullata = false;
};

} // namespace Aggiornamento
