/*
 * Declares the form for a yearly run, which both shows an Emissione and reads one back. The order
 * of calls matters: modulo builds the widgets, avvia sets what is visible, and only then is the
 * form ready to be filled, enabled or read.
 */
#pragma once

#include "fees/common/fee_fields.h"
#include "fees/generation/yearly/run.h"

namespace Quote {

// What the user enters for a yearly run.
class CampiEmissione
{
public:
    CampiEmissione(const Sessione &sessione, Soggetti soggetti);

    Elemento modulo();
    void avvia(); // once it is laid out
    // Needs modulo to have run, as m_tutti is null until then.
    void abilita(bool si) { m_tutti->setEnabled(si); }

    void proponi(const ParametriQuota &parametri); // for a set that has not been run
    void mostra(const Emissione &emissione);
    void unAnnoDopo();
    Emissione leggi(const ParametriQuota &parametri) const; // refuses what is wrong or missing
    QString tipoPagamento() const { return m_pagamento.tipoPagamento(); }
    // A view into m_scadenze, which is filled in the constructor and not resized afterwards. Its
    // length follows the number typed at the moment of the call.
    std::span<CampoData *const> dateScadenza() const { return std::span(m_scadenze).first(size_t(rate())); }

private:
    Elemento importi();
    Elemento scadenze();
    // Keeps every use of the count within the boxes that exist: 0 is read as 1, and 99 as 12.
    int rate() const { return std::clamp(m_rate->intero(), 1, rateMassime); }
    void mostraScadenze();
    Agevolazione nazionaleAgevolata() const;

    // Held by reference, so the session must outlive the form.
    const Sessione &m_sessione;
    const Soggetti m_soggetti;
    CampiPagamento m_pagamento;
    CampoImporto *m_contributo = new CampoImporto(u"txtQuota0"_s);
    CampoData *m_deliberaContributo = nuovaData(u"data_delibera"_s);
    CampoImporto *m_nazionale = new CampoImporto(u"txtQuota1"_s);
    CampoData *m_deliberaNazionale = nuovaData(u"del_nazio"_s);
    CampoCifre *m_agevolataDal = new CampoCifre(u"QA_AnnoIni"_s);
    CampoCifre *m_agevolataAl = new CampoCifre(u"QA_AnnoFin"_s);
    CampoData *m_agevolataNascita = nuovaData(u"QA_DataNascita"_s);
    CampoImporto *m_agevolata = new CampoImporto(u"QA_Quota"_s);
    CampoCifre *m_rate = new CampoCifre(u"rata0"_s, 2);
    CampoTesto *m_causale = conNome(u"Causale"_s, new CampoTesto(255));
    std::vector<CampoData *> m_scadenze;
    CampoSpunta *m_sospesi = conNome(u"chkSospesi"_s, new CampoSpunta(u"Includi i &Sospesi"_s));
    CampoData *m_finePratica = nuovaData(u"dt_fine_pratica"_s);
    QWidget *m_riquadroAgevolata = nullptr;
    QWidget *m_tutti = nullptr;
};

} // namespace Quote
