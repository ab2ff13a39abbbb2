#pragma once

#include "core/session.h"
#include "registers/common/people/tax_code.h"

namespace CodiceFiscale {

// What frmFisc2 takes. It hands back the code to keep as text.
struct Confronto
{
    QString digitato;
    QString calcolato; // empty when the data don't give one
    QString cognome;
    QString nome;
};

// Compares the typed code with the one that the person's data give and, when they differ, asks in frmFisc2 which to
// keep (CaricaForm). Nothing: the user went back to correct. With puoCambiare false the window only shows both.
std::optional<QString> verifica(const Sessione &sessione, QWidget *padre, const QString &codice, const Persona &persona,
                                bool puoCambiare = true);

// Asks before somebody is given, among these columns, the code that another record of his class has.
bool confermaSeDiAltri(const Sessione &sessione, QStringView classe, const QVariantMap &cambiati, int chiave);

} // namespace CodiceFiscale
