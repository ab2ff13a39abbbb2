/*
 * Declares the panel for one due, which adds the instalment, the C.N. amount, the rebate with its
 * date and two ticks to the common boxes, and supplies the steps that the base class calls.
 */
#pragma once

#include "fees/collections/statement/entry_panel.h"

namespace Quote {

class RiquadroDovuto : public RiquadroMovimento
{
public:
    RiquadroDovuto(const Ambiente &ambiente, const Griglia *griglia);

protected:
    void nuovo() override;
    void carica(qint64 chiave) override;
    void controlla() override;
    void salva(qint64 chiave) override;
    void elimina(qint64 chiave) override;
    QString titolo() const override { return u"Estremi della scadenza (ID %1)"_s; }
    QString domandaElimina() const override { return u"Confermi la cancellazione della quota?"_s; }

private:
    // Has no box: it is kept from nuovo or carica until salva offers it to chiediRuolo.
    DatiRuolo m_ruolo;
    CampoCifre *m_rata = new CampoCifre(u"Fldrata"_s, 2);
    CampoImporto *m_nazionale = new CampoImporto(u"txtImportoCN"_s);
    CampoImporto *m_abbuono = new CampoImporto(u"txtAbbuono"_s);
    CampoData *m_dataAbbuono = nuovaData(u"FldDataAbbuono"_s);
    CampoSpunta *m_mora = conNome(u"chkMora"_s, new CampoSpunta(u"Mora"_s));
    CampoSpunta *m_agevolata = conNome(u"chkQuotaAgevolata"_s, new CampoSpunta(u"Quota C.N. agevolata"_s));
};

} // namespace Quote
