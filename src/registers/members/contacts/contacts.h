#pragma once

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

// A change that the user wants remembered with its date: of an address (S studio, A residence) or of one of the
// columns that hold an e-mail address.
struct Variazione
{
    QString tipo;
    QDate data;
    QString colonna;
};

// Whether the history asks for this address: street, municipality, postcode, province, first telephone and first fax.
bool studioCambiato(const QVariantMap &cambiati);
bool residenzaCambiata(const QVariantMap &cambiati);

// Writes the changed columns, the history and, when he supervises trainees, his new studio in their records, all
// together. Returns how many trainees follow him.
int salva(const Sessione &sessione, Record &letto, const QVariantMap &cambiati,
          const std::vector<Variazione> &variazioni);

} // namespace RecapitiIscritto
