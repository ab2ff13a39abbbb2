/*
 * Keeps the list of ways to open each window and supplies the usual preparations. Global Aperture
 * objects in other files add their entries at program start; di later picks those for one window.
 * The preparation stored in an entry runs only when it is called with a sample, and returns the
 * passage for the window.
 */
#include "openings/openings.h"

#include "core/window_names.h"
#include "platform/database/database.h"

namespace {

// A static inside the function is built on first use, so entries can be added from any file
// whatever the order in which globals are initialised.
std::vector<Apertura> &dichiarate()
{
    static std::vector<Apertura> aperture;
    return aperture;
}

} // namespace

// A misspelt name in a global table throws during start-up, which ends the program before a test
// runs.
Apertura::Apertura(const char16_t *nome, Prepara come, Eccezioni salvo)
    : finestra(QStringView(nome).toString()), prepara(std::move(come)), eccezioni(std::move(salvo))
{
    if (!nomeDiFinestra(finestra))
        throw std::logic_error("Apertura di una finestra sconosciuta: " + finestra.toStdString());
}

Apertura::Apertura(const char16_t *nome, const Passaggio &passaggio, Eccezioni salvo)
    : Apertura(nome, Prepara([passaggio](Campione &) { return passaggio; }), std::move(salvo))
{
}

Aperture::Aperture(std::initializer_list<Apertura> aperture)
{
    dichiarate().insert(dichiarate().end(), aperture);
}

// Filters a copy, so the shared list stays whole. A window nobody declared still gets one opening,
// with an ordinary member.
std::vector<Apertura> Aperture::di(const QString &finestra)
{
    std::vector<Apertura> sue = dichiarate();
    std::erase_if(sue, [&](const Apertura &apertura) { return apertura.finestra != finestra; });
    if (sue.empty())
        sue.emplace_back(finestra.toStdU16String().c_str(), conIscritto());
    return sue;
}

// IS NOT yields 0 for the wanted state and 1 for the others, so matches sort first and anyone else
// is a fallback. With != a NULL state would yield NULL, which SQLite sorts before 0.
Apertura::Prepara conIscritto(const QString &operazione, const DatiPassati &dati, const QString &stato)
{
    // Captures copies, as the function runs long after the arguments are gone.
    return [=](Campione &prova) {
        // Where the states have been spoilt on purpose, anybody.
        const Record iscritto =
            prova.db
                .primaRiga(u"SELECT cd_matr, nr_collegio, nr_albo, ds_cognome || ' ' || ds_nome FROM ragioniere "
                           "WHERE cd_matr > 0 ORDER BY cd_stato_attuale IS NOT ?, fl_iscritto_elenco, cd_matr"_s,
                           stato)
                .value();
        return Passaggio{.operazione = operazione,
                         .classe = u"C"_s,
                         .cdMatr = iscritto.intero(0),
                         .numero = iscritto.intero(1),
                         .nrAlbo = iscritto.intero(2),
                         .nominativo = iscritto.testo(3),
                         .dati = dati};
    };
}

// Negative numbers sort last, so one is used only when there is no other trainee.
Apertura::Prepara conPraticante(const QString &operazione, const DatiPassati &dati)
{
    return [=](Campione &prova) {
        const Record praticante =
            prova.db
                .primaRiga(
                    u"SELECT cd_matr, ds_cognome || ' ' || ds_nome FROM praticante ORDER BY cd_matr < 0, cd_matr"_s)
                .value();
        return Passaggio{.operazione = operazione,
                         .classe = u"P"_s,
                         .cdMatr = praticante.intero(0),
                         .nominativo = praticante.testo(1),
                         .dati = dati};
    };
}
