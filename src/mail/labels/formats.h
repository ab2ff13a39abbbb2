#pragma once

#include "platform/database/database.h"
#include "platform/documents/word_labels.h"

namespace Etichette {

// A kind of label sheet, as the table etichette keeps it.
struct FormatoFoglio
{
    enum Unita { Pollici, Centimetri, Punti, Pica };
    enum Misura { MargineSuperiore, MargineLaterale, PassoVerticale, PassoOrizzontale, Altezza, Larghezza, Misure };

    QString nome;
    int codice = 0;
    std::array<double, Misure> misure{};
    int colonne = 1;
    int righe = 1;
    bool laser = true;
    int unita = Centimetri;
    int alimentazione = 0; // a code of tb_alimentazione; chosen for each print, not kept

    void adeguaPassi(); // no pitch is less than the label
    void controlla() const; // refuses with the name of the box at fault
    Word::FoglioEtichette foglio() const;
};

std::vector<FormatoFoglio> formati(Database &db, bool laser);
// Returns its new number; nothing when the name is taken.
std::optional<int> salvaFormato(Database &db, const FormatoFoglio &formato);
void eliminaFormato(Database &db, const QString &nome);

} // namespace Etichette
