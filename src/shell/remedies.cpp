/*
 * Matches the reason why a register was refused with one button: update the database, update the
 * program or start the database utility. The lambda rimedio gives each action the same frame. An
 * error inside an action is reported and counts as true, so the caller tries the register again
 * and the question comes back.
 */
#include "shell/remedies.h"

#include "core/open_register.h"
#include "core/report_error.h"
#include "core/signature.h"
#include "core/workstation.h"
#include "shell/tools.h"
#include "shell/updates.h"

std::optional<Rimedio> rimedioPer(const Errore &errore, const QString &percorso, const QString &programma,
                                  Dialogo &dialogo)
{
    const auto *rifiutato = dynamic_cast<const RegistroRifiutato *>(&errore);
    if (!rifiutato)
        return {};
    Cartelle cartelle =
        PostazioneLocale::installazioneDi(QSettings().value(PostazioneLocale::percorsoProgramma).toString());
    // The programs come from the installation, but the database folder must be that of the refused
    // register, which may lie elsewhere.
    cartelle.database = Cartelle::di(percorso).database;

    const auto rimedio = [&](const QString &testo, const std::function<bool()> &azione) {
        // The action runs after this function has returned, so it holds copies of everything
        // except dialogo, which must outlive it.
        return Rimedio{testo, [=, &dialogo] {
                           // The programs that take over are to come back to it.
                           QSettings().setValue(PostazioneLocale::percorsoDatabase, percorso);
                           try {
                               return azione();
                           } catch (const std::exception &fallito) {
                               segnalaErrore(dialogo, fallito, u"AvvioProcedura"_s);
                               return true;
                           }
                       }};
    };
    switch (rifiutato->motivo) {
    case RegistroRifiutato::Precedente:
        return rimedio(u"Aggiorna il &database"_s, [=] {
            Aggiornamenti::aggiornaRegistro(trovaProgramma(cartelle, u"Brunnak"_s), percorso, programma);
            return true;
        });
    case RegistroRifiutato::Successivo:
        return rimedio(u"Aggiorna il p&rogramma"_s, [=, &dialogo] {
            // cercaPerRegistro returns true when an update is under way. This program must then
            // end, which a remedy says with false.
            return !Aggiornamenti::cercaPerRegistro(percorso, programma, cartelle, dialogo);
        });
    case RegistroRifiutato::Danneggiato:
        return rimedio(u"&Utilità Database Ravi"_s, [=] {
            Strumenti::utilitaPer(cartelle, percorso, programma.toUpper(), QSysInfo::machineHostName()).avvia();
            return false;
        });
    }
    return {};
}
