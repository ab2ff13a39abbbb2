/*
 * Keeps label formats in the table etichette, checks their measures and turns them into sheets in
 * millimetres. Measures stay in the unit the user chose, in the array, the boxes and the table
 * alike; only foglio() converts them, by way of millimetriPer(). controlla() builds on that
 * conversion to see whether the labels fit the page. formati() and salvaFormato() map the array to
 * columns through the same list of names.
 */
#include "mail/labels/formats.h"

#include "platform/values/refusal.h"

namespace Etichette {

namespace {

// In the order of FormatoFoglio::Misura, as reading and saving pair them by index; a change in one
// needs the same in the other.
const std::array colonneMisure{u"marg_superiore"_s,    u"marg_laterale"_s, u"passo_verticale"_s,
                               u"passo_orizzontale"_s, u"altezza"_s,       u"larghezza"_s};
constexpr QSizeF a4(210, 297);
constexpr QSizeF paginaMassima(558, 558); // that a word processor takes
constexpr double tolleranza = 0.5; // measures are given to a tenth of a millimetre, and add up

// Goes through points, 72 to the inch: a centimetre becomes 28.35 * 25.4 / 72 = 10.00125 mm. An
// unknown unit gives 0, which controlla() takes as none chosen.
double millimetriPer(int unita)
{
    constexpr std::array punti{72.0, 28.35, 1.0, 12.0};
    return unita >= 0 && unita < int(punti.size()) ? punti[size_t(unita)] * 25.4 / 72 : 0;
}

} // namespace

void FormatoFoglio::adeguaPassi()
{
    misure[PassoVerticale] = std::max(misure[PassoVerticale], misure[Altezza]);
    misure[PassoOrizzontale] = std::max(misure[PassoOrizzontale], misure[Larghezza]);
}

void FormatoFoglio::controlla() const
{
    const QString nonPositivo = u"Non si può inserire un valore minore o uguale o a zero!"_s;
    esigi(misure[Altezza] > 0, u"L'altezza dell'etichetta non può avere un valore minore o uguale a zero!"_s,
          u"dm_etichetta4"_s);
    esigi(misure[Larghezza] > 0, u"La larghezza dell'etichetta non può avere un valore minore o uguale a zero!"_s,
          u"dm_etichetta5"_s);
    esigi(colonne > 0, nonPositivo, u"numero0"_s);
    esigi(righe > 0, nonPositivo, u"numero1"_s);
    // Must precede the test of the extent: with a factor of 0 all measures would shrink to nothing
    // and fit any page.
    esigi(millimetriPer(unita) > 0, u"Scegliere l'unità di misura!"_s, u"unita"_s);

    // What sticks out beyond the page, negative where there is room. An extent of 21 cm comes to
    // 210.03 mm and passes only thanks to the tolerance.
    const QSizeF eccesso = foglio().ingombro() - (laser ? a4 : paginaMassima);
    const QString troppe = laser ? u"Le etichette non stanno in un foglio A4 (21 x 29,7 cm)!"_s
                                 : u"Le etichette non stanno in una pagina!"_s;
    esigi(eccesso.width() <= tolleranza, troppe, u"numero0"_s);
    esigi(eccesso.height() <= tolleranza, troppe, u"numero1"_s);
}

Word::FoglioEtichette FormatoFoglio::foglio() const
{
    using Foglio = Word::FoglioEtichette;
    const double scala = millimetriPer(unita);
    // The feed code is the index here; a code outside 0 to 2 falls back to the usual tray, as do
    // continuous forms.
    const QList cassetti{Foglio::Automatico, Foglio::Superiore, Foglio::Manuale};
    return {.origine = QPointF(misure[MargineLaterale], misure[MargineSuperiore]) * scala,
            .etichetta = QSizeF(misure[Larghezza], misure[Altezza]) * scala,
            .passo = QSizeF(misure[PassoOrizzontale], misure[PassoVerticale]) * scala,
            .colonne = colonne,
            .righe = righe,
            .pagina = laser ? a4 : QSizeF(),
            .rientro = 5,
            .cassetto = laser ? cassetti.value(alimentazione, Foglio::Solito) : Foglio::Solito};
}

std::vector<FormatoFoglio> formati(Database &db, bool laser)
{
    std::vector<FormatoFoglio> trovati;
    // Code 0 is left out, and a format without a unit counts as centimetres. The parameter picks
    // which of the two flags must be set.
    for (const Riga &riga : db.righe(
             u"SELECT * FROM etichette WHERE codice <> 0 AND iif(?, fl_laser, fl_aghi) ORDER BY codice"_s, laser)) {
        FormatoFoglio formato{.nome = riga.testo(u"nome"),
                              .codice = riga.intero(u"codice"),
                              .colonne = riga.intero(u"num_orizzontale"),
                              .righe = riga.intero(u"num_verticale"),
                              .laser = laser,
                              .unita = riga.nullo(u"unita_misura") ? FormatoFoglio::Centimetri
                                                                   : riga.intero(u"unita_misura")};
        std::ranges::transform(colonneMisure, formato.misure.begin(),
                               [&riga](const QString &colonna) { return riga.reale(colonna); });
        trovati.push_back(formato);
    }
    return trovati;
}

std::optional<int> salvaFormato(Database &db, const FormatoFoglio &formato)
{
    Transazione transazione(db);
    // Name test, new code and insertion share one transaction; a taken name returns before
    // anything is written.
    if (db.esiste(u"SELECT 1 FROM etichette WHERE nome = ?"_s, formato.nome))
        return {};
    // An empty table gives 0 and so the first code 1. The floor of 0 keeps new codes positive,
    // since formati() skips code 0.
    const int codice = std::max(db.valore(u"SELECT MAX(codice) FROM etichette"_s).toInt(), 0) + 1;
    QVariantMap riga{{u"nome"_s, formato.nome},
                     {u"codice"_s, codice},
                     {u"num_orizzontale"_s, formato.colonne},
                     {u"num_verticale"_s, formato.righe},
                     {formato.laser ? u"fl_laser"_s : u"fl_aghi"_s, true},
                     {u"unita_misura"_s, formato.unita}};
    for (size_t i = 0; i < colonneMisure.size(); ++i)
        riga[colonneMisure[i]] = formato.misure[i];
    db.inserisci(u"etichette"_s, riga);
    transazione.conferma();
    return codice;
}

void eliminaFormato(Database &db, const QString &nome)
{
    // The name is enough as a key, because salvaFormato() refuses a second format with the same
    // one.
    db.esegui(u"DELETE FROM etichette WHERE nome = ?"_s, nome);
}

} // namespace Etichette
