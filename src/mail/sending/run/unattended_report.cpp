#include "core/unattended.h"
#include "mail/sender/email.h"

static void spedisciRapporto(const Sessione &sessione, const CompitoAutomatico::Rapporto &rapporto)
{
    Spedizione::clsEmail(sessione, rapporto.idAccount)
        .InviaEmail(rapporto.indirizzo, {}, {.oggetto = rapporto.oggetto, .messaggio = rapporto.testo});
}

static const CompitoAutomatico invio(spedisciRapporto);
