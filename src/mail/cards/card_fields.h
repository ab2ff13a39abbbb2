#pragma once

#include "mail/cards/card.h"

// The data that a layout can put on a card.
namespace Tesserini {

struct VoceCatalogo
{
    QString nome; // of its menu entry
    QString titolo;
    QString chiave;
};
const std::vector<VoceCatalogo> &catalogo();

// The field reads its row's Descrizione.
bool haParametro(const QString &chiave);

struct TestoCampo
{
    QString testo;
    QString errore = {}; // to be told to the user; the card goes on
};
// A key that the catalogue lacks is a column of the card's record.
TestoCampo CreaCampo(const Sessione &sessione, const Tesserino &tesserino, const QString &chiave,
                     const QString &parametro = {});

} // namespace Tesserini
