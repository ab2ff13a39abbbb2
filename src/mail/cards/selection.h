#pragma once

#include "core/session.h"

namespace Tesserini {

// Which valid cards of registered people a run prints. An empty text, a 0, an invalid day is no limit.
struct Selezione
{
    enum Ordine { PerNumero, Alfabetico, PerIscrizione };

    QString classe = u"C"_s;
    bool smartCard = false; // those instead of the others
    int dalNumero = 0;
    int alNumero = 0;
    QDate dallaData = {};
    QDate allaData = {};
    Ordine ordine = PerNumero;
    QString dalNome = {}; // in alphabetical order
    QString alNome = {};
    int dallIscrizione = 0; // in the order of registration
    int allIscrizione = 0;
    bool soloConFoto = false;

    // One holder by his key or by his registration number, or one card.
    int cdMatr = 0;
    int numiscr = 0;
    int numtess = 0;

    void controlla() const; // refuses one that sets no limit
    // With numero, cd_matr, ds_cognome and ds_nome.
    std::vector<Record> tesserini(const Sessione &sessione) const;
};

} // namespace Tesserini
