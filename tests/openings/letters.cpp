/*
 * Declares the openings of multiple printing, for members and trainees, with and without a chosen
 * list.
 */
#include "core/setting_names.h"
#include "openings/openings.h"
#include "registers/lists/requests.h"
#include "registers/lists/selection.h"

namespace {

// The keys, 30 at most, travel through the session's selection, not through the passage, whose
// ElencoScelto is empty. They must therefore be written before the window opens.
Apertura::Prepara conElenco(const QString &classe, const QString &tabella)
{
    return [=](Campione &prova) {
        QVariantList chiavi;
        for (const Riga &riga : prova.db.righe(u"SELECT cd_matr FROM %1 LIMIT 30"_s.arg(tabella)))
            chiavi << riga.valore(0);
        Selezione::scrivi(prova.sessione, chiavi);
        prova.impostazioni.imposta(Impostazioni::AutomazioneProtEmail, 1);
        return Passaggio{.classe = classe, .dati = ElencoScelto{}};
    };
}

const Aperture aperture{
    {u"frmStampeMultiple", conElenco(u"C"_s, u"ragioniere"_s)},
    {u"frmStampeMultiple", conElenco(u"P"_s, u"praticante"_s)},
    {u"frmStampeMultiple", {.classe = u"C"_s}},
    {u"frmStampeMultiple", {.classe = u"P"_s}},
};

} // namespace
