#pragma once

namespace Aggiornamento {

inline const QString nomeRiferimento = u"Brunnak.mdb"_s;

// Makes the reference database of this release from the installed data: what a new register has, described for old
// ones. Of the code rows it ships only those that can be added without touching an office's own.
void creaRiferimento(const QString &percorso, const QString &cartellaDati);
// What a register keeps of the release that has updated it.
QString dataDelRiferimento(const QString &percorso);

} // namespace Aggiornamento
