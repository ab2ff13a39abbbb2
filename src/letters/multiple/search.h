#pragma once

#include "core/session.h"
#include "ui/lists.h"

// Whom the multiple prints are for.
namespace StampeMultiple {

struct Ricerca
{
    enum Modo { Presentate, Deliberate, SuAlbo }; // the last: those of a search list
    enum Tipo { Iscrizione, Cancellazione, Tutti, FinePratica };
    enum Ordine { PerNumero, PerNome, PerCapResidenza, PerCapCorrispondenza };

    QString classe = u"C"_s; // or P
    Modo modo = SuAlbo;
    Tipo tipo = Tutti;
    int motivo = 0; // a code of motivi(); 0 all
    QDate dal = {};
    QDate al = {};
    QString disponibilita = {};
    Ordine ordine = PerNome;

    bool praticanti() const { return classe == u"P"; }
    // As applications and the names of templates have them; XX stands for all.
    QString codiceTipo() const;
    QString codiceMotivo() const;

    std::vector<VoceLista> tipi() const;
    std::vector<VoceLista> motivi() const;
};

std::vector<VoceLista> dateDelibere(Database &db, const QString &classe); // the latest first

// A row for each application, or for each person of the list. Trainees have the members' column names; "chiave" tells
// the rows apart.
Condizione sqlElenco(const Sessione &sessione, const Ricerca &ricerca);

} // namespace StampeMultiple
