#include "shell/tools.h"

#include "core/catalogue.h"
#include "core/setting_names.h"
#include "core/signature.h"
#include "mail/sender/sent_mail.h"
#include "platform/database/database.h"
#include "platform/process/program.h"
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
    const QString programma = trovaProgramma(sessione.cartelle, u"Corvessa"_s);
    const QStringList argomenti{sessione.db.percorso(), sessione.cartelle.database, sessione.edizione.codice,
                                sessione.postazione};
    if (principale->close())
        Programma{programma, argomenti}.avvia();
}

void Strumenti::controllaAggiornamenti(const Sessione &sessione, QWidget *principale)
{
    if (sessione.impostazioni(Impostazioni::SitoAggiornamenti).isEmpty())
        return sessione.dialogo.mostra(u"Il sito degli aggiornamenti non è configurato."_s);
    if (Aggiornamenti::controllaSito(sessione, true))
        principale->close();
}
