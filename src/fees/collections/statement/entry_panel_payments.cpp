/*
 * Fills, checks and saves a payment, either begun from a due or read back by the key in m_chiave.
 * VersamentoDaDovuto leaves the key of the due in m_dovutoCollegato and its year in m_anno, from
 * where salvaVersamento takes them. A key of 0 registers a new payment, another changes the one it
 * names.
 */
#include "core/setting_names.h"
#include "fees/collections/statement/entry_panel.h"
#include "fees/collections/statement/payments.h"
#include "fees/collections/statement/single_dues.h"

namespace Quote {

void RiquadroMovimento::VersamentoDaDovuto(qint64 dovuta)
{
    const Scadenza scadenza = leggiScadenza(m_finestra.db(), dovuta);
    m_dovutoCollegato = dovuta;
    m_anno = scadenza.anno;
    mostraTipi(scadenza.tipoPagamento, scadenza.tipoVersamento);
    // Proposes what is left to pay: 100 due, less 10 of rebate and 40 already paid, gives 50.
    m_importo->impostaImporto(scadenza.importo - scadenza.abbuono - scadenza.pagato);
}

void RiquadroMovimento::CaricaVersamento()
{
    const Versamento versamento = leggiVersamento(m_finestra.db(), m_chiave);
    m_anno = versamento.anno;
    mostraTipi(versamento.tipoPagamento, versamento.tipoVersamento);
    m_data->impostaData(versamento.data);
    m_incassato = versamento.incassato;
    m_importo->impostaImporto(versamento.incassato);
    m_aggio->impostaImporto(versamento.aggio);
    m_iva->impostaImporto(versamento.iva);
    m_accredito->impostaData(versamento.accredito);
    // 0 stands for no receipt number; salvaVersamento turns it back into an empty value.
    m_ricevuta->impostaIntero(versamento.ricevuta.value_or(0));
    m_causale->setText(versamento.causale);
    // A payment that already has a flow shows the tick, and the disabled box keeps the user from
    // removing it.
    m_flusso->setChecked(!versamento.flusso.isEmpty());
    m_flusso->setEnabled(versamento.flusso.isEmpty());
    m_travaso->setChecked(versamento.travasato);
}

void RiquadroMovimento::controllaVersamento()
{
    avverti(!m_accredito->errato(), u"Data Accredito non corretta"_s, m_accredito);
    // Receipt numbering makes the type compulsory; without that setting it may stay empty.
    if (m_finestra.sessione().impostazioni(Impostazioni::NumeratoreRicevute))
        avverti(!m_versamento->codice().toString().isEmpty(), u"Il tipo di versamento è obbligatorio!"_s, m_versamento);
    const QString anno = QString::number(m_anno);
    const Condizione sue = m_chi.suoi(m_anno); // found by an index, as anybody's are not
    // The second query covers everybody and would be enough alone; the first spares it when the
    // person has dues for the year. The question comes only when nobody has any.
    if (!m_finestra.db().esiste(u"SELECT 1 FROM quote_dovute WHERE "_s + sue.testo, sue.valori)
        && !m_finestra.db().esiste(u"SELECT 1 FROM quote_dovute WHERE cd_ann_comp = ?"_s, anno))
        chiedi(u"Non ci sono quote per l'anno selezionato!"_s, {}, u"Attenzione!"_s);
}

void RiquadroMovimento::salvaVersamento()
{
    const int ricevuta = m_ricevuta->intero();
    const Versamento versamento{.classe = m_chi.classe(),
                                .cdMatr = m_chi.cdMatr,
                                .anno = m_anno,
                                .dovuta = m_dovutoCollegato,
                                .data = m_data->data(),
                                .accredito = m_accredito->data(),
                                .tipoPagamento = m_pagamento->codice().toString(),
                                .tipoVersamento = m_versamento->codice().toString(),
                                .incassato = importo(),
                                .aggio = m_aggio->euro(),
                                .iva = m_iva->euro(),
                                .causale = m_causale->text(),
                                .ricevuta = ricevuta > 0 ? std::optional(ricevuta) : std::nullopt,
                                .travasato = m_travaso->isChecked()};
    if (m_chiave == 0)
        registraVersamento(m_finestra.sessione(), versamento, m_flusso->isChecked());
    else
        modificaVersamento(m_finestra.sessione(), m_chiave, versamento, m_flusso->isChecked());
}

} // namespace Quote
