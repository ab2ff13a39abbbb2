#pragma once

#include "core/session.h"

// The members of a work group (table componenti). Their list also serves practices and companies.
namespace Componenti {

// What the member windows frmComp and frmAssociato take. The Passaggio's class and key, when it has them, are those of
// the member to show.
struct Appartenenza
{
    int gruppo = 0; // the code of the group or practice
    bool stp = false; // the practice is a professional company
};

struct Componente
{
    int gruppo = 0;
    QString classe;
    int chiave = 0;

    Condizione dove() const { return {u"cd_gruppo = ? AND cd_classe = ? AND cd_matr = ?"_s, {gruppo, classe, chiave}}; }
};

std::optional<QString> carica(Database &db, const Componente &chi); // nothing when he is no member
// Each of these marks the group for publication.
void aggiungi(const Sessione &sessione, const Componente &chi, const QString &carica);
void cambiaCarica(const Sessione &sessione, const Componente &chi, const QString &carica);
void togli(const Sessione &sessione, const Componente &chi);

// A person as the member window shows him: two addresses, and the one that he has chosen for his post.
struct Scheda
{
    struct Indirizzo
    {
        QString titolo;
        QStringList dati; // street, postcode, municipality, province, telephone, fax
        bool corrispondenza = false;
    };

    QString tipo;
    QString nominativo;
    QString email;
    QString pec;
    std::array<Indirizzo, 2> indirizzi;
};
Scheda scheda(const Sessione &sessione, const QString &classe, int chiave); // empty for a body, or nobody

// The owner is a group (class G) or a practice (A).
QStringList colonne(const Sessione &sessione, QStringView proprietario);
Condizione elenco(const Sessione &sessione, QStringView proprietario, int codice);
void esporta(const Sessione &sessione, QStringView proprietario, int codice, const QString &percorso);

} // namespace Componenti
