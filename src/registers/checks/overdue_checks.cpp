#include "core/notices.h"
#include "platform/database/database.h"

namespace {

constexpr int giorniPerNotificare = 15;

// Self-certification checks whose notices should have gone out: fifteen days after registration they are overdue.
int notificheScadute(const Sessione &sessione)
{
    const QDate ultima = sessione.dialogo.oggi().addDays(-giorniPerNotificare);
    return sessione.db
        .valore(u"SELECT (SELECT COUNT(*) FROM allegati_albo JOIN ragioniere USING (cd_matr) "
                "WHERE notifiche_inviate = 0 AND fine_gestione = 0 "
                "AND IIF(fl_iscritto_elenco, dt_iscrizione_elenco, dt_iscrizione) <= ?) "
                "+ (SELECT COUNT(*) FROM allegati_prat JOIN praticante USING (cd_matr) "
                "WHERE notifiche_inviate = 0 AND fine_gestione = 0 AND dt_iscrizione <= ?)"_s,
                ultima, ultima)
        .toInt();
}

const SegnaleMenu segnale(u"Info", [](const Sessione &sessione) {
    const int scadute = notificheScadute(sessione);
    return SegnaleMenu::Stato{.daVedere = scadute > 0,
                              .suggerimento = scadute > 0 ? u"Notifiche scadute: %1"_s.arg(scadute) : QString()};
});

const Avvisi::Voce avviso([](const Sessione &sessione) {
    const int scadute = notificheScadute(sessione);
    return scadute > 0 ? u"Autocertificazioni: %1 notifiche da inviare sono scadute."_s.arg(scadute) : QString();
});

} // namespace
