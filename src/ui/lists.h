#pragma once

#include "platform/database/database.h"
#include "ui/fields.h"

// Fills a list from a query: first column the text, second the code (the text itself when there is no second).
template<class... V> void riempiLista(CampoLista *lista, Database &db, const QString &sql, const V &...valori)
{
    lista->clear();
    for (const Riga &riga : db.righe(sql, valori...))
        lista->aggiungi(riga.testo(0), riga.valore(riga.colonne().nomi().size() > 1 ? 1 : 0));
    lista->setCurrentIndex(-1);
}

// One entry of a list that the program itself holds.
struct VoceLista
{
    QString testo;
    QVariant codice;
};
inline void riempiLista(CampoLista *lista, const std::vector<VoceLista> &voci)
{
    lista->clear();
    for (const VoceLista &voce : voci)
        lista->aggiungi(voce.testo, voce.codice);
    lista->setCurrentIndex(-1);
}

// A new list, filled in one of these ways.
template<class... V> CampoLista *nuovaLista(Database &db, const QString &sql, const V &...valori)
{
    auto *lista = new CampoLista;
    riempiLista(lista, db, sql, valori...);
    return lista;
}
inline CampoLista *nuovaLista(const std::vector<VoceLista> &voci)
{
    auto *lista = new CampoLista;
    riempiLista(lista, voci);
    return lista;
}
