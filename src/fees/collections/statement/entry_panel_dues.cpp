/*
 * Loads, checks and saves the due whose key is in m_chiave. CaricaDovuto fills the boxes together
 * with m_anno and m_ruolo, which have no box; controllaDovuto settles the rebate date, and
 * salvaDovuto writes boxes and fields as one record. For an existing due, loading has to come
 * before saving.
 */
#include "fees/collections/statement/entry_panel.h"
#include "fees/collections/statement/single_dues.h"

namespace Quote {

void RiquadroMovimento::CaricaDovuto()
{
    const Scadenza scadenza = leggiScadenza(m_finestra.db(), m_chiave);
    // Needed before conQuotaAgevolata below, which is asked about the year of the due.
    m_anno = scadenza.anno;
    m_ruolo = scadenza.ruolo;
    mostraTipi(scadenza.tipoPagamento, scadenza.tipoVersamento);
    m_data->impostaData(scadenza.scadenza);
    m_rata->impostaIntero(scadenza.rata);
    m_importo->impostaImporto(scadenza.importo);
    m_nazionale->impostaImporto(*scadenza.quotaNazionale);
    m_abbuono->impostaImporto(scadenza.abbuono);
    m_dataAbbuono->impostaData(scadenza.dataAbbuono);
    m_causale->setText(scadenza.causale);
    m_mora->setChecked(scadenza.mora);
    m_agevolata->setChecked(scadenza.nazionaleAgevolata);
    m_travaso->setChecked(scadenza.travasata);
    m_agevolata->setVisible(conQuotaAgevolata(m_finestra.db(), m_chi.classe(), m_anno).value_or(false));
    mostraRiga(m_nazionale, scadenza.quotaNazionale != Euro());
}

void RiquadroMovimento::controllaDovuto()
{
    const Euro abbuono = m_abbuono->euro();
    // With 100 due, a rebate of 100 passes and one of 120 is refused.
    avverti(abbuono <= m_importo->euro(), u"L'importo dell'abbuono non può superare l'importo della quota!"_s,
            m_abbuono);
    if (abbuono > Euro() && m_dataAbbuono->valida())
        return;
    if (abbuono > Euro())
        chiedi(u"Data abbuono non inserita o non corretta: confermi?"_s, m_dataAbbuono);
    // Reached with no rebate, or when the user accepts one without a valid date: neither keeps a
    // date.
    m_dataAbbuono->svuota();
}

void RiquadroMovimento::salvaDovuto()
{
    const QString pagamento = m_pagamento->codice().toString();
    const std::optional<DatiRuolo> ruolo = chiediRuolo(m_finestra.sessione(), pagamento, m_ruolo, &m_finestra);
    // Without an answer from chiediRuolo the save ends here with nothing written, so ruolo has a
    // value where it is read below.
    proseguiSe(ruolo.has_value());
    salvaScadenza(m_finestra.sessione(), m_chiave,
                  {{.classe = m_chi.classe(),
                    .cdMatr = m_chi.cdMatr,
                    .anno = m_anno,
                    .rata = m_rata->intero(),
                    .importo = m_importo->euro(),
                    .quotaNazionale = m_nazionale->euro(),
                    .nazionaleAgevolata = m_agevolata->isChecked(),
                    .scadenza = m_data->data(),
                    .tipoPagamento = pagamento,
                    .tipoVersamento = m_versamento->codice().toString(),
                    .ruolo = *ruolo,
                    .mora = m_mora->isChecked(),
                    .travasata = m_travaso->isChecked(),
                    .causale = m_causale->text()},
                   m_abbuono->euro(),
                   m_dataAbbuono->data()});
}

} // namespace Quote
