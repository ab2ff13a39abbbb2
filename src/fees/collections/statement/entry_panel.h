#pragma once

#include "core/editor.h"
#include "fees/collections/statement/statement.h"
#include "fees/common/fee_fields.h"

namespace Quote {

// The boxes in which a due or a payment of the statement is edited.
class RiquadroMovimento
{
public:
    enum Genere { Dovuto, Versato };

    RiquadroMovimento(Finestra &finestra, Maschera &maschera, const Intestatario &chi);
    QGroupBox *riquadro() const { return m_riquadro; }

    // These refuse, or stop at the user's word, like all that a Maschera calls.
    void nuovo(Genere genere, int anno);
    void VersamentoDaDovuto(qint64 dovuta); // after nuovo()
    void carica(Genere genere, qint64 chiave);
    void controlla();
    void salva();
    void elimina();

private:
    void ImpostaRiquadro(Genere genere, qint64 chiave);
    void MostraAggio();
    Euro importo() const;
    void mostraTipi(const QString &pagamento, const QString &versamento);
    void avverti(bool condizione, const QString &testo, const Colpevole &campo) const;
    void chiedi(const QString &domanda, const Colpevole &campo = {}, const QString &titolo = {}) const;

    void CaricaDovuto();
    void controllaDovuto();
    void salvaDovuto();
    void CaricaVersamento();
    void controllaVersamento();
    void salvaVersamento();

    Finestra &m_finestra;
    const Intestatario &m_chi;
    Genere m_genere = Dovuto;
    qint64 m_chiave = 0; // 0 for a new one
    qint64 m_dovutoCollegato = 0;
    int m_anno = 0;
    DatiRuolo m_ruolo;
    std::optional<Euro> m_incassato; // of the stored payment in hand

    CampoLista *m_pagamento;
    CampoLista *m_versamento;
    CampoData *m_data = nuovaData(u"FldData"_s);
    CampoCifre *m_rata = new CampoCifre(u"Fldrata"_s, 2);
    CampoImporto *m_importo = new CampoImporto(u"txtImporto"_s);
    CampoImporto *m_nazionale = new CampoImporto(u"txtImportoCN"_s);
    CampoImporto *m_abbuono = new CampoImporto(u"txtAbbuono"_s);
    CampoData *m_dataAbbuono = nuovaData(u"FldDataAbbuono"_s);
    CampoImporto *m_aggio = new CampoImporto(u"txtAggio"_s);
    CampoImporto *m_iva = new CampoImporto(u"txtIva"_s);
    CampoData *m_accredito = nuovaData(u"fldDataAccredito"_s);
    CampoCifre *m_ricevuta = new CampoCifre(u"txtRicevuta"_s, 8);
    CampoTesto *m_causale = conNome(u"txtCausale"_s, new CampoTesto(255));
    CampoSpunta *m_mora = conNome(u"chkMora"_s, new CampoSpunta(u"Mora"_s));
    CampoSpunta *m_agevolata = conNome(u"chkQuotaAgevolata"_s, new CampoSpunta(u"Quota C.N. agevolata"_s));
    CampoSpunta *m_flusso = conNome(u"chkFlusso"_s, new CampoSpunta(u"Genera flusso per contabilità"_s));
    CampoSpunta *m_travaso = conNome(u"chkTravaso"_s, new CampoSpunta(u"Trasferito in contabilità"_s));
    QGroupBox *m_riquadro;
};

} // namespace Quote
