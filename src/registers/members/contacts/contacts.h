#pragma once

#include "registers/common/people/address_history.h"
#include "registers/common/people/consents.h"

// The contacts of a member and what follows from changing them.
namespace RecapitiIscritto {

// What the window shows: its name in the list of changes, and the consent that the person gives for it.
struct Voce
{
    QString nome;
    QString colonna;
    bool Consensi::*consenso = nullptr;
};
const std::vector<Voce> &voci();

// "Email: sostituito [...] con [...]", a line for each changed column.
QString elencoModifiche(const Record &letto, const QVariantMap &cambiati);

// Writes the changed columns, the history that the user wants kept and, when he supervises trainees, his new studio in
// their records, all together. Returns how many trainees follow him.
int salva(const Sessione &sessione, Record &letto, const QVariantMap &cambiati,
          const std::vector<StoricoRecapiti::Variazione> &variazioni);

} // namespace RecapitiIscritto
