#pragma once

#include "core/window.h"
#include "ui/fields.h"

namespace Spedizione {

// The two lists that the accounts of a sending are chosen from, and the menu entries that change them.
class ElenchiAccount
{
public:
    explicit ElenchiAccount(Finestra &finestra) : m_finestra(finestra) { }

    CampoLista *lista(bool pec) const { return pec ? m_pec : m_email; }
    std::optional<int> scelto(bool pec) const;
    QList<QAction *> voci();
    void CaricaElenchiAccount();
    void cifraPassword();

private:
    int esigiScelto(bool pec) const;
    void configura(int idAccount);
    void elimina(bool pec);

    Finestra &m_finestra;
    CampoLista *m_email = conNome(u"cmbAccount"_s, new CampoLista);
    CampoLista *m_pec = conNome(u"cmbAccountPec"_s, new CampoLista);
};

} // namespace Spedizione
