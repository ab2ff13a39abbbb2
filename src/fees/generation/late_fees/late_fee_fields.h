/*
 * Holds the fields for a late-fee run and hands their content on as a RichiestaMore. The owner
 * lays out modulo first, then calls imposta with the rule, and leggi when the entries are needed.
 */
#pragma once

#include "core/editor.h"
#include "fees/common/fee_fields.h"
#include "fees/generation/late_fees/late_fees.h"

namespace Quote {

// What the user enters for a late-fee run; which boxes there are depends on the rule.
class CampiMore
{
public:
    CampiMore(Finestra &finestra, Maschera &maschera);

    Elemento modulo();
    void imposta(RegolaMora regola); // once it is laid out
    RegolaMora regola() const { return m_regola; }
    void AzzeraCampi();
    void proponiAnni();
    RichiestaMore leggi() const;

private:
    template<class C> C *segui(const QString &nome, C *campo) { return m_maschera.inModifica(conNome(nome, campo)); }
    CampoImporto *nuovoValore(const QString &nome) { return m_maschera.inModifica(new CampoImporto(nome)); }
    Elemento penali();
    QDate giornoScadenza() const { return m_scadenza->codice().toDate(); }
    void proponiScadenze();
    void proponiPagamenti();
    void pagateCambiato();
    void pagateLasciato();

    // The session and the mask are held by reference and must outlive this object.
    const Sessione &m_sessione;
    // Declared ahead of the fields, because their initialisers call segui and nuovoValore, which
    // use it.
    Maschera &m_maschera;
    const bool m_inPercentuale;
    RegolaMora m_regola = RegolaMora::ImportoFisso;
    CampiAlbo m_albo;
    CampiPagamento m_pagamento;
    CampoLista *m_anno = segui(u"cmbAnno"_s, new CampoLista);
    CampoLista *m_scadenza = segui(u"cmbDataScadenza"_s, new CampoLista);
    CampoData *m_scadenzaMora = segui(u"mskScadenzaMora"_s, new CampoData);
    CampoImporto *m_importo = nuovoValore(u"txtImportoMora"_s);
    CampoImporto *m_interessi = nuovoValore(u"mskInteressi"_s);
    CampoData *m_scadenzaPenale = segui(u"mskScadPenale"_s, new CampoData);
    // Amount and last day of each step. Null until penali has made the fields; AzzeraCampi follows
    // these pointers without a test, so modulo has to come first.
    std::array<std::pair<CampoImporto *, CampoData *>, 3> m_penali{};
    // Set by modulo and null before it.
    QWidget *m_riquadroPenali = nullptr;
    CampoSpunta *m_pagate = segui(u"ckPagate"_s, new CampoSpunta(u"Includi quote pagate a partire dalla data"_s));
    CampoLista *m_pagateDal = segui(u"cmbDataPagate"_s, new CampoLista);
    CampoSpunta *m_soloSaldate = segui(u"ckNoDaPagare"_s, new CampoSpunta(u"Escludi quote da pagare"_s));
    CampoSpunta *m_senzaSospesi = segui(u"chkNoSospesi"_s, new CampoSpunta(u"Escludi sospesi"_s));
    CampoTesto *m_causale = segui(u"txtCausale"_s, new CampoTesto(255));
};

} // namespace Quote
