/*
 * Carries out a whole sending: it checks and stores the draft, refreshes the addresses, sends
 * channel after channel and tells the user how it ended. What was served and what was refused is
 * collected in one Esito shared by the channels, so that it can be told even when the run breaks
 * off. A channel that fails ends the run, and the channels after it aren't tried.
 */
#include "mail/sending/run/sending_run.h"

#include "core/error_log.h"
#include "core/report_error.h"
#include "mail/sending/recipients/resolution.h"
#include "mail/sending/run/channel_run.h"
#include "platform/values/long_work.h"

namespace Spedizione {
namespace {

// "Email", "PEC", or both.
QString nomeDi(const QString &canali)
{
    QStringList nomi;
    for (const QChar canale : canali)
        nomi << (canale == Canale::Pec ? u"PEC"_s : u"Email"_s);
    return nomi.join(u" o "_s);
}

// What to tell the user, however it ends.
struct Esito
{
    QStringList serviti; // "12 Email"
    QString rifiutati; // who has not got it, and why
};

bool InviaEmail(const Coda &coda, const RichiestaInvio &richiesta, int idAccount, QChar canale, Esito &esito)
{
    Dialogo &dialogo = coda.sessione().dialogo;
    try {
        InvioDelCanale invio(coda, richiesta, idAccount, canale);
        // The guard also runs when esegui throws, so whoever was served before the failure is
        // still reported. It is declared after invio and is therefore destroyed first, while invio
        // can still be read.
        const auto racconta = qScopeGuard([&] {
            if (invio.raggiunti() > 0)
                esito.serviti << u"%1 %2"_s.arg(invio.raggiunti()).arg(nomeDi(canale));
            if (!invio.rifiutati().isEmpty())
                esito.rifiutati += u"Attenzione, si sono verificati errori durante l'invio: \n"_s + invio.rifiutati();
        });
        invio.esegui();
        return true;
    } catch (const Interrotto &) {
        // Passed on ahead of the handlers below, so that a stop by the user isn't shown or logged
        // as an error.
        throw;
    } catch (const Rifiuto &rifiuto) {
        segnalaErrore(dialogo, rifiuto, {});
    } catch (const std::exception &errore) {
        scriviErrorLog(dialogo, u"FrmVekMailFax-InviaEmail"_s, errore);
    }
    return false;
}

void inviaCanale(const Coda &coda, const RichiestaInvio &richiesta, QChar canale, Esito &esito)
{
    const bool pec = canale == Canale::Pec;
    const std::optional<int> account = pec ? richiesta.accountPec : richiesta.accountEmail;
    // Without an active account of this kind the channel is skipped with a message and the next
    // one still gets its turn. An account that exists but wasn't chosen is refused below, which
    // ends the run.
    if (std::ranges::count(accountAttivi(coda.sessione()), pec, &Account::flPec) == 0) {
        coda.sessione().dialogo.mostra(pec ? u"Attenzione, nessun account PEC configurato!"_s
                                           : u"Attenzione, nessun account Email configurato!"_s,
                                       Icona::Errore);
        return;
    }
    esigi(account.has_value(), u"Account di posta elettronica non specificato"_s,
          pec ? u"cmbAccountPec"_s : u"cmbAccount"_s, Icona::Informazione, u"Invio InviaEmail"_s);
    esigiPosta(coda, canale);
    esigi(InviaEmail(coda, richiesta, *account, canale, esito),
          pec ? u"Si e' verificato un errore durante l'invio delle PEC"_s
              : u"Si e' verificato un errore durante l'invio delle Email"_s,
          {}, Icona::Avviso, u"ATTENZIONE!"_s);
}

// The message as the list has it: files and pictures may have left the places that they were taken from.
RichiestaInvio daSpedire(const Coda &coda, RichiestaInvio richiesta)
{
    const Bozza conservata = bozzaDi(coda);
    // Files are matched by their name in the list, not by their path, since the stored copy may
    // lie elsewhere. Text and attachments then come from the stored draft; the rest stays as
    // requested.
    for (const FileAllegato &allegato : std::as_const(richiesta.bozza.allegati)) {
        const QString nome = nomeInElenco(allegato);
        esigi(std::ranges::count(conservata.allegati, nome, &nomeInElenco) > 0,
              u"L'allegato %1 non si trova più."_s.arg(nome), u"lstAllegati"_s);
    }
    richiesta.bozza.testo = conservata.testo;
    richiesta.bozza.allegati = conservata.allegati;
    return richiesta;
}

} // namespace

void EseguiInvio(const Coda &coda, const RichiestaInvio &richiesta)
{
    Dialogo &dialogo = coda.sessione().dialogo;
    const QString canali = QString(richiesta.canali).remove(Canale::Fax);
    // The order matters: the draft is checked before it is stored, and daSpedire reads it back
    // later. Addresses are reread before the rows are counted, because a row left without one
    // turns into a label and no longer belongs to its channel.
    esigiMessaggio(coda, canali, richiesta.bozza);
    ApplicaModifiche(coda, richiesta.bozza, dialogo.adesso());
    rileggiIndirizzi(coda);
    if (canali != richiesta.canali && coda.conta(diCanale(QChar(Canale::Fax))) > 0)
        dialogo.mostra(u"Questa finestra non invia fax: le righe di tipo Fax restano nell'elenco."_s, Icona::Avviso,
                       u"Invio Fax"_s);
    esigi(coda.conta(diCanale(richiesta.canali)) > 0,
          u"Nell'elenco non ci sono destinatari di tipo %1."_s.arg(nomeDi(canali)) + restanoPerPosta(coda), {},
          Icona::Avviso);
    const RichiestaInvio conservata = daSpedire(coda, richiesta);
    Esito esito;
    try {
        for (const QChar canale : canali) {
            // When both channels are asked for, one without rows is passed over, so its missing
            // account doesn't stop the other.
            if (coda.conta(diCanale(canale)) > 0)
                inviaCanale(coda, conservata, canale, esito);
        }
    } catch (Rifiuto &rifiuto) {
        if (!esito.rifiutati.isEmpty())
            richiesta.mostraTesto(esito.rifiutati);
        // The exception is caught by reference and rethrown as the same object, so the caller gets
        // the text with this addition, such as "12 Email".
        if (!esito.serviti.isEmpty())
            rifiuto.testo += u"\nGià inviati: %1."_s.arg(esito.serviti.join(u", "_s));
        throw;
    }
    QString testo;
    if (!richiesta.indirizzoDiProva.isEmpty())
        testo = u"Messaggio di prova inviato a %1."_s.arg(richiesta.indirizzoDiProva);
    else if (!esito.serviti.isEmpty())
        testo = u"Invio eseguito. Destinatari: %1."_s.arg(esito.serviti.join(u", "_s)) + restanoPerPosta(coda);
    // With refusals the long text window is used, headed by the result if somebody was served;
    // without them a plain message is enough. If nobody was served or refused, nothing appears,
    // even in a trial.
    if (!esito.rifiutati.isEmpty())
        richiesta.mostraTesto(esito.serviti.isEmpty() ? esito.rifiutati : testo + u'\n' + esito.rifiutati);
    else if (!esito.serviti.isEmpty())
        dialogo.mostra(testo);
}

} // namespace Spedizione
