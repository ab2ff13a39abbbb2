#include "mail/sending/run/sending_run.h"

#include "core/error_log.h"
#include "core/report_error.h"
#include "mail/sending/run/channel_run.h"
#include "platform/values/long_work.h"

namespace Spedizione {
namespace {

bool InviaEmail(const Coda &coda, const RichiestaInvio &richiesta, int idAccount, QChar canale)
{
    Dialogo &dialogo = coda.sessione().dialogo;
    try {
        return InvioDelCanale(coda, richiesta, idAccount, canale).esegui();
    } catch (const Interrotto &) {
        throw;
    } catch (const Rifiuto &rifiuto) {
        segnalaErrore(dialogo, rifiuto, {});
    } catch (const std::exception &errore) {
        scriviErrorLog(dialogo, u"FrmVekMailFax-InviaEmail"_s, errore);
    }
    return false;
}

void inviaCanale(const Coda &coda, const RichiestaInvio &richiesta, QChar canale)
{
    const bool pec = canale == Canale::Pec;
    const std::optional<int> account = pec ? richiesta.accountPec : richiesta.accountEmail;
    if (std::ranges::count(accountAttivi(coda.sessione()), pec, &Account::flPec) == 0)
        return coda.sessione().dialogo.mostra(pec ? u"Attenzione, nessun account PEC configurato!"_s
                                                  : u"Attenzione, nessun account Email configurato!"_s,
                                              Icona::Errore);
    esigi(account.has_value(), u"Account di posta elettronica non specificato"_s,
          pec ? u"cmbAccountPec"_s : u"cmbAccount"_s, Icona::Informazione, u"Invio InviaEmail"_s);
    esigiPosta(coda, canale);
    esigi(InviaEmail(coda, richiesta, *account, canale),
          pec ? u"Si e' verificato un errore durante l'invio delle PEC"_s
              : u"Si e' verificato un errore durante l'invio delle Email"_s,
          {}, Icona::Avviso, u"ATTENZIONE!"_s);
}

} // namespace

void EseguiInvio(const Coda &coda, const RichiestaInvio &richiesta)
{
    Dialogo &dialogo = coda.sessione().dialogo;
    const QString canali = QString(richiesta.canali).remove(Canale::Fax);
    esigiMessaggio(coda, canali, richiesta.bozza);
    ApplicaModifiche(coda, richiesta.bozza, dialogo.adesso());
    if (canali != richiesta.canali && coda.conta(diCanale(QChar(Canale::Fax))) > 0)
        dialogo.mostra(u"Questa finestra non invia fax: le righe di tipo Fax restano nell'elenco."_s, Icona::Avviso,
                       u"Invio Fax"_s);
    for (const QChar canale : canali) {
        if (coda.conta(diCanale(canale)) > 0)
            inviaCanale(coda, richiesta, canale);
    }
}

} // namespace Spedizione
