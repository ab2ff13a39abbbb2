#pragma once

#include "fees/collections/statement/entry_panel.h"

namespace Quote {

class RiquadroVersamento : public RiquadroMovimento
{
public:
    RiquadroVersamento(const Ambiente &ambiente, const Griglia *griglia);
    void inserisci(qint64 dovuta = 0); // begins a new one, for that due

protected:
    void nuovo() override;
    void carica(qint64 chiave) override;
    void controlla() override;
    void salva(qint64 chiave) override;
    void elimina(qint64 chiave) override;
    QString titolo() const override { return u"Estremi del versamento (ID %1) - "_s + QString::number(m_anno); }
    QString domandaElimina() const override { return u"Confermi la cancellazione del versamento?"_s; }

private:
    void MostraAggio();
    void togliAggio();
    void controllaReso() const;
    void controllaAnno() const;

    qint64 m_dovuta = 0; // that a new one is for
    qint64 m_chiave = 0; // of the stored one in hand
    std::optional<Euro> m_incassato; // its amount
    Euro m_daPagare; // proposed for a new one
    std::optional<Euro> m_proposto; // the same without the agent's fee
    CampoImporto *m_aggio = new CampoImporto(u"txtAggio"_s);
    CampoImporto *m_iva = new CampoImporto(u"txtIva"_s);
    CampoData *m_accredito = nuovaData(u"fldDataAccredito"_s);
    CampoCifre *m_ricevuta = new CampoCifre(u"txtRicevuta"_s, 8);
    CampoSpunta *m_flusso = conNome(u"chkFlusso"_s, new CampoSpunta(u"Genera flusso per contabilità"_s));
};

} // namespace Quote
