#pragma once

#include "core/session.h"
#include "exchange/unload/unload.h"

// The whole register of members or of trainees, as the file that its publication on the web reads.
namespace Tiravel {

enum class Registro { Iscritti, Praticanti };

struct Esito
{
    int anagrafiche = 0;
    QStringList incomplete; // a line for each person of whom something was cut or is missing
};

QString percorsoExcel(const QString &percorso);
// Refuses a file that can't be written, and the workbook beside it when that is wanted too.
void controlla(const Sessione &sessione, Registro registro, const QString &percorso, bool ancheExcel);
// Nothing when it was stopped. The old file goes only when all went well.
std::optional<Esito> EsportaDati(const Sessione &sessione, Registro registro, const QString &percorso,
                                 const Scarico::Progresso &progresso = {});

// Copies the exported file into the workbook beside it; False when it was stopped.
bool EsportaExcel(const Sessione &sessione, Registro registro, const QString &percorso,
                  const Scarico::Progresso &progresso = {});

} // namespace Tiravel
