#pragma once

#include "core/session.h"
#include "ui/fields.h"

namespace Quote {

// The right-hand side of the fee menu: who is to be listed as a defaulter, and what goes into his reminder. Its buttons
// are disabled until somebody gives them their work.
class PannelloMorosi : public QWidget
{
public:
    explicit PannelloMorosi(const Sessione &sessione);
    void azzeraFiltri();

private:
    QPushButton *pulsante(const QString &nome, const QString &testo = {});
    void intitolaPulsanti();

    const Sessione &m_sessione;
    CampoNumero *m_annoDal;
    CampoNumero *m_annoAl;
    CampoLista *m_status;
    CampoLista *m_sollecito;
    CampoLista *m_datiProfessionali;
    CampoSpunta *m_soloMorosi;
    std::array<QPushButton *, 3> m_elenchi; // of members, trainees, companies
};

} // namespace Quote
