/*
 * Carries out the commands of the main window that close it, open the mail window, or hand over to
 * the database utility or to an update. A command that hands over also closes the main window,
 * since the other program needs the database or the program file for itself.
 */
#include "shell/tools.h"

#include "core/catalogue.h"
#include "core/setting_names.h"
#include "core/signature.h"
#include "mail/sender/sent_mail.h"
#include "platform/database/database.h"
#include "shell/updates.h"

void Strumenti::esci(const Sessione &, QWidget *principale)
{
    principale->close();
}

void Strumenti::spedizione(const Sessione &sessione, QWidget *principale)
{
    if (!Spedizione::postaConfigurata(sessione))
        return sessione.dialogo.mostra(u"Funzionalità non abilitata!"_s, Icona::Errore);
    Catalogo::apri(sessione, u"frmVekMailFax"_s, {}, principale);
}

void Strumenti::utilitaDatabase(const Sessione &sessione, QWidget *principale)
{
    // The arguments are gathered while the session is certainly there. A window may refuse to
    // close, and then the utility is not started.
    const Programma utilita =
        utilitaPer(sessione.cartelle, sessione.db.percorso(), sessione.edizione.codice, sessione.postazione);
    if (principale->close())
        utilita.avvia();
}

Programma Strumenti::utilitaPer(const Cartelle &cartelle, const QString &database, const QString &edizione,
                                const QString &postazione)
{
    // The utility gets its arguments by position, so their order is part of the agreement with it.
    return {trovaProgramma(cartelle, u"Corvessa"_s), {database, cartelle.database, edizione, postazione}};
}

void Strumenti::controllaAggiornamenti(const Sessione &sessione, QWidget *principale)
{
    if (sessione.impostazioni(Impostazioni::SitoAggiornamenti).isEmpty())
        return sessione.dialogo.mostra(u"Il sito degli aggiornamenti non è configurato."_s);
    // True means that a release lies unpacked; once the event loop has ended, avviaProgramma
    // installs it.
    if (Aggiornamenti::controllaSito(sessione, u"Il programma è aggiornato."_s))
        principale->close();
}
