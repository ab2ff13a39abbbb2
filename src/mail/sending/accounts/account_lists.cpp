/*
 * Fills a window's two account lists, email and PEC, and carries out the menu entries that work on
 * them. A pec flag picks the list through lista. Configuring or deleting an existing account first
 * demands a selection with esigiScelto, and both lists are reloaded only when the dialog was
 * confirmed or the deletion reports success, so a cancelled action leaves the selection alone.
 */
#include "mail/sending/accounts/account_lists.h"

#include "mail/sender/accounts.h"

namespace Spedizione {

std::optional<int> ElenchiAccount::scelto(bool pec) const
{
    // No selection is an empty optional and not 0, so callers can't take it for an account's key.
    return lista(pec)->scelto() ? std::optional(lista(pec)->codice().toInt()) : std::nullopt;
}

QList<QAction *> ElenchiAccount::voci()
{
    return {
        m_finestra.azione(u"mnuConfigEmail"_s, u"Configura account email"_s, [this] { configura(esigiScelto(false)); }),
        m_finestra.azione(u"mnuConfigPec"_s, u"Configura account pec"_s, [this] { configura(esigiScelto(true)); }),
        m_finestra.azione(u"mnuAddEmailPec"_s, u"Aggiungi un account email o pec"_s,
                          [this] { configura(nuovoAccount); }),
        m_finestra.azione(u"mnuDelEmail"_s, u"Elimina account email"_s, [this] { elimina(false); }),
        m_finestra.azione(u"mnuDelPec"_s, u"Elimina account pec"_s, [this] { elimina(true); })};
}

void ElenchiAccount::CaricaElenchiAccount()
{
    const std::vector<Account> attivi = accountAttivi(m_finestra.sessione());
    for (const bool pec : {false, true}) {
        CampoLista *elenco = lista(pec);
        // An index of -1 selects nothing, which is the result when there are several accounts and
        // none is the default.
        int principale = -1;
        elenco->clear();
        for (const Account &account : attivi) {
            if (account.flPec != pec)
                continue;
            // Before the append, count() is the index this account is about to get: with two
            // entries there, it is 2.
            if (account.flDefault)
                principale = elenco->count();
            elenco->aggiungi(account.nome, account.IdAccount);
        }
        // A single account is selected even if it isn't the default.
        elenco->setCurrentIndex(elenco->count() == 1 ? 0 : principale);
    }
    if (attivi.empty())
        m_finestra.dialogo().mostra(u"Attenzione, nessun account di posta attivo elettronica configurato!"_s,
                                    Icona::Avviso);
}

void ElenchiAccount::cifraPassword()
{
    Dialogo &dialogo = m_finestra.dialogo();
    proseguiSe(dialogo.confermaConNo(u"Vuoi crittografare le password degli account Email/PEC?"_s));
    const int cifrate = CifraPassword(m_finestra.sessione());
    // A count of 0 ends in this warning, so the success message always names at least one account.
    esigi(cifrate > 0, u"Nessun account esistente da cifrare"_s, {}, Icona::Avviso);
    dialogo.mostra(u"Cifratura eseguita per %1 account"_s.arg(cifrate));
}

int ElenchiAccount::esigiScelto(bool pec) const
{
    esigi(scelto(pec).has_value(),
          pec ? u"Occorre selezionare un account PEC!"_s : u"Occorre selezionare un account email!"_s, lista(pec));
    // Dereferencing relies on esigi not returning when nothing is selected.
    return *scelto(pec);
}

void ElenchiAccount::configura(int idAccount)
{
    // Also serves for adding: nuovoAccount then takes the place of a key, and no selection is
    // needed.
    if (Catalogo::apri(m_finestra.sessione(), u"frmParametri9"_s, {.riga = idAccount}, &m_finestra).confermato)
        CaricaElenchiAccount();
}

void ElenchiAccount::elimina(bool pec)
{
    if (EliminaAccount(m_finestra.sessione(), esigiScelto(pec)))
        CaricaElenchiAccount();
}

} // namespace Spedizione
