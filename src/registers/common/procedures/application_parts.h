#pragma once

#include "core/editor.h"
#include "registers/common/people/person_fields.h"

// What the application of a member and that of a trainee have in common.
namespace ModuloDomanda {

// The columns that the two tables of persons name differently.
struct Colonne
{
    QString provinciaNascita;
    QString comuneResidenza;
    QString provinciaResidenza;
};

Elemento estremi(CampiTabella &dati); // when it came, and its protocol number
CampoLista *listaSesso();
void caricaIstituti(CampoLista *lista, Database &db); // the one that is chosen stays so

// The applicant's boxes help one another as they are left. `aiuto` lives as long as the window.
void collega(Finestra &finestra, std::optional<CampiPersona> &aiuto, const CampiTabella &persona,
             const Colonne &colonne);
bool nomiInMaiuscolo(const Sessione &sessione);

// A menu entry that opens a table behind the form's lists; they are then read again.
void voceTabella(Finestra &finestra, QMenu *menu, const Comando &comando, const QString &tabella,
                 const std::function<void()> &ricarica);
void vociDestinazioni(Finestra &finestra, QMenu *menu, const std::function<void()> &ricarica);

} // namespace ModuloDomanda
