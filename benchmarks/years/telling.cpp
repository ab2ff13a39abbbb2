#include "telling.h"

#include <QDeadlineTimer>

namespace Anni {

Racconto racconta(const Luogo &luogo, const Storia &storia, QDate fino)
{
    Ufficio ufficio(luogo.edizione, luogo.usi);
    Racconto racconto;
    std::set<QString> messaggi;
    for (const Fatto &fatto : storia) {
        if (fatto.cosa == u"publish" || fatto.cosa.startsWith(u"tell-"))
            messaggi.insert(fatto.cosa);
        try {
            if (const QString rifiuto = ufficio.compi(fatto); !rifiuto.isEmpty())
                racconto.rifiutati << fatto.riga() + u" -> "_s + rifiuto;
        } catch (const Saltato &) {
        }
    }
    // What was told to others is told again, so that only what stays wrong is a fault.
    for (const QString &cosa : messaggi) {
        try {
            ufficio.compi({fino, cosa});
        } catch (const Saltato &) {
        }
    }
    ufficio.mattina(fino);
    racconto.guasti = Controlli(ufficio).tutti();
    racconto.stranezze = ufficio.stranezze;
    return racconto;
}

Storia riduci(const Luogo &luogo, Storia storia, QDate fino, const Guasto &guasto)
{
    const auto siVede = [&](const Storia &parte) {
        return std::ranges::any_of(racconta(luogo, parte, fino).guasti, [&](const Guasto &altro) {
            return altro.controllo == guasto.controllo && altro.chi == guasto.chi;
        });
    };
    Storia sua; // the deeds of the one at fault often suffice
    std::ranges::copy_if(storia, std::back_inserter(sua),
                         [&](const Fatto &fatto) { return fatto.chi == guasto.chi || fatto.chi == u"-"; });
    if (!guasto.chi.isEmpty() && siVede(sua))
        storia = sua;

    const QDeadlineTimer fine(std::chrono::seconds(40));
    for (size_t pezzo = std::max<size_t>(storia.size() / 2, 1);; pezzo /= 2) {
        bool ancora = true;
        while (ancora) {
            ancora = false;
            for (size_t da = 0; da < storia.size();) {
                if (fine.hasExpired())
                    return storia;
                Storia ridotta = storia;
                const auto inizio = ridotta.begin() + long(da);
                ridotta.erase(inizio, inizio + long(std::min(pezzo, ridotta.size() - da)));
                if (siVede(ridotta)) {
                    storia = ridotta;
                    ancora = pezzo == 1;
                } else {
                    da += pezzo;
                }
            }
        }
        if (pezzo == 1)
            return storia;
    }
}

} // namespace Anni
