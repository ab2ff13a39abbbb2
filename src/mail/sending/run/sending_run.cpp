#include "mail/sending/run/sending_run.h"

#include "core/error_log.h"
#include "core/report_error.h"
#include "mail/sending/run/channel_run.h"
#include "platform/values/long_work.h"

namespace Spedizione {
namespace {

// How many it has left for; nothing when an address was dropped, or it stopped half way.
std::optional<int> InviaEmail(const Coda &coda, const RichiestaInvio &richiesta, int idAccount, QChar canale)
{
    Dialogo &dialogo = coda.sessione().dialogo;
    try {
        InvioDelCanale invio(coda, richiesta, idAccount, canale);
        if (invio.esegui())
            return invio.raggiunti();
    } catch (const Interrotto &) {
        throw;
    } catch (const Rifiuto &rifiuto) {
        segnalaErrore(dialogo, rifiuto, {});
    } catch (const std::exception &errore) {
        scriviErrorLog(dialogo, u"FrmVekMailFax-InviaEmail"_s, errore);
    }
    return {};
}

int inviaCanale(const Coda &coda, const RichiestaInvio &richiesta, QChar canale)
{
    const bool pec = canale == Canale::Pec;
    const std::optional<int> account = pec ? richiesta.accountPec : richiesta.accountEmail;
    if (std::ranges::count(accountAttivi(coda.sessione()), pec, &Account::flPec) == 0) {
        coda.sessione().dialogo.mostra(pec ? u"Attenzione, nessun account PEC configurato!"_s
                                           : u"Attenzione, nessun account Email configurato!"_s,
                                       Icona::Errore);
        return 0;
    }
    esigi(account.has_value(), u"Account di posta elettronica non specificato"_s,
          pec ? u"cmbAccountPec"_s : u"cmbAccount"_s, Icona::Informazione, u"Invio InviaEmail"_s);
    esigiPosta(coda, canale);
    const std::optional<int> raggiunti = InviaEmail(coda, richiesta, *account, canale);
    esigi(raggiunti.has_value(),
          pec ? u"Si e' verificato un errore durante l'invio delle PEC"_s
              : u"Si e' verificato un errore durante l'invio delle Email"_s,
          {}, Icona::Avviso, u"ATTENZIONE!"_s);
    return *raggiunti;
}

// "Email", "PEC", or both.
QString nomeDi(const QString &canali)
{
    QStringList nomi;
    for (const QChar canale : canali)
        nomi << (canale == Canale::Pec ? u"PEC"_s : u"Email"_s);
    return nomi.join(u" o "_s);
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
    esigi(coda.conta(diCanale(richiesta.canali)) > 0,
          u"Nell'elenco non ci sono destinatari di tipo %1."_s.arg(nomeDi(canali)), {}, Icona::Avviso);
    QStringList serviti;
    for (const QChar canale : canali) {
        const int suoi = coda.conta(diCanale(canale)) > 0 ? inviaCanale(coda, richiesta, canale) : 0;
        if (suoi > 0)
            serviti << u"%1 %2"_s.arg(suoi).arg(nomeDi(canale));
    }
    if (serviti.isEmpty())
        return;
    dialogo.mostra(richiesta.indirizzoDiProva.isEmpty()
                       ? u"Invio eseguito. Destinatari: %1."_s.arg(serviti.join(u", "_s))
                       : u"Messaggio di prova inviato a %1."_s.arg(richiesta.indirizzoDiProva));
}

} // namespace Spedizione
