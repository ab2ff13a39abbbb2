#pragma once

#include "core/session.h"
#include "ui/lists.h"

// The code lists that the program itself holds; the others are tables that an office can change.
namespace Elenchi {

const QStringList &regioni(); // in capitals, as they are stored
const QStringList &requisiti818(); // fire prevention: the articles that a member qualifies by
const std::vector<VoceLista> &tipiLaurea();
const std::vector<VoceLista> &psicoterapia(); // the articles of the law that a member may practise it by
const std::vector<VoceLista> &statiInvioPec(); // notices to the national index of certified addresses
const std::vector<VoceLista> &
statiCassa(const Edizione &edizione); // pension fund (iscr_eppi); empty where none is kept

struct Categoria
{
    int codice;
    QString nome;
    QString categoriaQuota; // the category whose dues it pays
};
// Members by category (cd_categoria): NEBROVA alone has them.
std::vector<Categoria> categorieAnagrafiche(const Sessione &sessione);
std::vector<VoceLista> vociCategorie(const Sessione &sessione);

// A title of study (table titolo_studio) as people tell it from its namesakes.
inline const QString titolo = u"ds_titolo || COALESCE(' - ' || NULLIF(ds_specializzazione, ''), '')"_s;

// The courts that can be chosen: no detached sections. Texts and codes, for a list.
inline const QString tribunali = u"SELECT ds_tribunale, codice_trib FROM tribunale "
                                 "WHERE codice_trib <> 0 AND NOT fl_sez_distaccata ORDER BY ds_tribunale"_s;

// An empty table shows one entry that says so.
std::vector<VoceLista> tipiPagamento(Database &db);
std::vector<VoceLista> tipiVersamento(Database &db);

} // namespace Elenchi
