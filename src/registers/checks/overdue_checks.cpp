/*
 * Adds up the overdue notices of the members, the Elenco Speciale and the trainees, and reports
 * the total through a menu signal and a notice. Each of the two counts afresh when it is called.
 */
#include "core/notices.h"
#include "registers/checks/checks.h"

namespace {

// Self-certification checks whose notices should have gone out: fifteen days after registration they are overdue.
int notificheScadute(const Sessione &sessione)
{
    using namespace Autocert;
    int scadute = 0;
    // The figures are simply added, so someone overdue in two of these scopes counts twice.
    for (const Ambito &ambito : {Ambito{iscritti()}, Ambito{iscritti(), true}, Ambito{praticanti()}})
        scadute += situazione(sessione.db, ambito, sessione.dialogo.oggi()).scadute;
    return scadute;
}

const SegnaleMenu segnale(u"Info", [](const Sessione &sessione) {
    const int scadute = notificheScadute(sessione);
    return SegnaleMenu::Stato{.daVedere = scadute > 0,
                              .suggerimento = scadute > 0 ? u"Notifiche scadute: %1"_s.arg(scadute) : QString()};
});

const Avvisi::Voce avviso([](const Sessione &sessione) {
    const int scadute = notificheScadute(sessione);
    // One has its own sentence because noun and verb change; with none overdue the text is empty.
    if (scadute == 1)
        return u"Autocertificazioni: una notifica da inviare è scaduta."_s;
    return scadute > 0 ? u"Autocertificazioni: %1 notifiche da inviare sono scadute."_s.arg(scadute) : QString();
});

} // namespace
