/*
 * Edits one payment: proposes what is left of a due, checks refunds and the year, then registers,
 * changes or deletes it. inserisci keeps the due in m_dovuta and starts the Maschera, whose new
 * entry comes to nuovo. m_daPagare and m_proposto let togliAggio correct the proposal as the
 * collection fee is typed, while m_chiave and m_incassato remember the stored payment for the
 * checks; for a new one they are 0 and empty.
 */
#include "fees/collections/statement/payment_panel.h"

#include "core/setting_names.h"
#include "fees/collections/statement/payments.h"
#include "fees/collections/statement/single_dues.h"
#include "fees/common/open_years.h"
#include "fees/common/tying.h"
#include "registers/common/status/distant_day.h"

namespace Quote {

RiquadroVersamento::RiquadroVersamento(const Ambiente &ambiente, const Griglia *griglia)
    : RiquadroMovimento(ambiente, griglia,
                        {.inserisci = {},
                         .modifica = {u"cmdModificaVersato"_s, u"Modi&fica"_s},
                         .elimina = {u"cmdCancellaVersato"_s, u"Cance&lla"_s}})
{
    const Modulo caselle{
        {u"Tipo Pagamento", m_pagamento},  {u"Tipo Versamento", m_versamento}, {u"Data pagamento", m_data},
        {u"Importo Incassato", m_importo}, {u"Aggio Esattoriale", m_aggio},    {u"IVA su Aggio", m_iva},
        {u"Data Accredito", m_accredito},  {u"Nr. Ricevuta", m_ricevuta},      {u"Causale", m_causale}};
    disponi(Colonna{caselle, m_flusso, m_travaso, Spazio{}});
    m_flusso->setToolTip(u"Abilita la generazione del flusso per la contabilità"_s);
    // controlla tests the same setting, so the mark on the box and the refusal agree.
    const bool conNumero = m_finestra.sessione().impostazioni(Impostazioni::NumeratoreRicevute);
    mostraRiga(m_ricevuta, conNumero);
    m_versamento->segnaObbligatorio(conNumero);
    m_finestra.quando(m_pagamento, &QComboBox::currentIndexChanged, [this] { MostraAggio(); });
    for (const CampoImporto *campo : {m_aggio, m_iva})
        m_finestra.quando(campo, &QLineEdit::textChanged, [this] { togliAggio(); });
    // The signal comes only when the choice changes, so the first state is set by hand.
    MostraAggio();
}

// What is hidden is not charged.
void RiquadroVersamento::MostraAggio()
{
    const bool conAggio = aRuolo(m_finestra.db(), tipoPagamento());
    // Emptying a box sets off togliAggio, so a proposal that a fee had lowered from 100 to 95 goes
    // back to 100.
    for (CampoImporto *campo : {m_aggio, m_iva}) {
        mostraRiga(campo, conAggio);
        if (!conAggio)
            campo->impostaImporto({});
    }
}

// It is part of what the due asks for. An amount that somebody has typed stays.
void RiquadroVersamento::togliAggio()
{
    // m_proposto has a value only after nuovo has proposed an amount. If the box differs from it,
    // somebody has typed there.
    if (!m_proposto || m_importo->importo() != m_proposto)
        return;
    // 100 to pay with 4 of fee and 1 of IVA leaves 95. A fee above what is to be paid gives 0,
    // since a negative amount would count as a refund.
    const Euro aggio = m_aggio->importo().value_or(Euro()) + m_iva->importo().value_or(Euro());
    m_proposto = std::max(m_daPagare - aggio, Euro());
    m_importo->impostaImporto(*m_proposto);
}

// A key of 0 means that no due was chosen. It is stored first because nuovo reads it.
void RiquadroVersamento::inserisci(qint64 dovuta)
{
    m_dovuta = dovuta;
    maschera().inserisci();
}

void RiquadroVersamento::nuovo()
{
    if (!m_finestra.db().esiste(u"SELECT 1 FROM quote_param WHERE cd_anno = ?"_s, m_anno))
        chiedi(u"Non è stata inserita nessuna quota per l'anno selezionato! Vuoi continuare?"_s, {}, u"Attenzione!"_s);
    m_chiave = 0;
    m_incassato.reset();
    // Must be empty while mostraTipi runs below: a change of type can call togliAggio, and
    // m_daPagare is still that of an earlier due.
    m_proposto.reset();
    m_flusso->setEnabled(true);
    m_data->impostaData(m_finestra.dialogo().oggi());
    if (m_dovuta == 0)
        return;
    const Scadenza scadenza = leggiScadenza(m_finestra.db(), m_dovuta);
    m_anno = scadenza.anno;
    mostraTipi(scadenza.tipoPagamento, scadenza.tipoVersamento);
    m_daPagare = scadenza.importo - scadenza.abbuono - scadenza.pagato;
    m_proposto = m_daPagare;
    m_importo->impostaImporto(m_daPagare);
}

void RiquadroVersamento::carica(qint64 chiave)
{
    const Versamento versamento = leggiVersamento(m_finestra.db(), chiave);
    m_anno = versamento.anno;
    // Comes before the fee and IVA are set, because a change of type may empty them through
    // MostraAggio.
    mostraTipi(versamento.tipoPagamento, versamento.tipoVersamento);
    m_data->impostaData(versamento.data);
    m_chiave = chiave;
    m_incassato = versamento.incassato;
    // Keeps togliAggio from altering the stored amount when the fee and IVA are filled in below.
    m_proposto.reset();
    m_importo->impostaImporto(versamento.incassato);
    m_aggio->impostaImporto(versamento.aggio);
    m_iva->impostaImporto(versamento.iva);
    m_accredito->impostaData(versamento.accredito);
    m_ricevuta->impostaIntero(versamento.ricevuta.value_or(0));
    m_causale->setText(versamento.causale);
    m_flusso->setChecked(!versamento.flusso.isEmpty());
    m_flusso->setEnabled(versamento.flusso.isEmpty());
    m_travaso->setChecked(versamento.travasato);
}

// Money given back. What a flow has brought stays as it is when something else of it is corrected.
void RiquadroVersamento::controllaReso() const
{
    // -30 in the box is a refund of 30. Amounts from 0 up need no check here, nor does a negative
    // one equal to what is stored.
    const Euro reso = -m_importo->importo().value_or(Euro());
    if (reso <= Euro() || -reso == m_incassato)
        return;
    std::map<int, Euro> crediti = Quote::crediti(m_finestra.db(), m_chi, m_chiave);
    const bool eraVersato = m_incassato.value_or(Euro()) > Euro(); // for a due, perhaps
    // A refund needs something paid in excess, and a stored payment can't be turned into one. Past
    // this point crediti has an entry, as rbegin requires.
    if (crediti.empty() || eraVersato)
        m_importo->euro(); // refuses it
    // The latest year with a credit, named in the refusal when m_anno has none.
    const auto &[anno, credito] = *crediti.rbegin();
    avverti(crediti.contains(m_anno),
            u"Per il %1 non c'è nulla da rendere. È stato versato in più per il %2 (%3): scegliere quel singolo anno."_s
                .arg(QString::number(m_anno), QString::number(anno), credito.conSimbolo()),
            m_importo);
    // With 40 in excess, a refund of 40 passes and one of 50 is refused.
    avverti(
        reso <= crediti[m_anno],
        u"Si può rendere al massimo quanto è stato versato in più per l'anno: %1."_s.arg(crediti[m_anno].conSimbolo()),
        m_importo);
    chiedi(u"Importo negativo: %1 vengono resi a chi li aveva versati. Confermi?"_s.arg(reso.conSimbolo()), m_importo);
}

void RiquadroVersamento::controlla()
{
    controllaReso();
    avverti(!m_accredito->errato(), u"Data Accredito non corretta"_s, m_accredito);
    confermaLontane(m_finestra.dialogo(), {m_accredito});
    if (m_finestra.sessione().impostazioni(Impostazioni::NumeratoreRicevute))
        avverti(!tipoVersamento().isEmpty(), u"Il tipo di versamento è obbligatorio!"_s, m_versamento);
    const Condizione sue = m_chi.suoi(m_anno); // found by an index, as anybody's are not
    if (!m_finestra.db().esiste(u"SELECT 1 FROM quote_dovute WHERE "_s + sue.testo, sue.valori)
        && !m_finestra.db().esiste(u"SELECT 1 FROM quote_dovute WHERE cd_ann_comp = ?"_s, QString::number(m_anno)))
        chiedi(u"Non ci sono quote per l'anno selezionato!"_s, {}, u"Attenzione!"_s);
    if (m_chiave == 0)
        controllaAnno();
}

// The year is that of the due clicked last, or else today's: a fee paid for another would stay open.
void RiquadroVersamento::controllaAnno() const
{
    const Euro versato = m_importo->importo().value_or(Euro()) + m_aggio->euro() + m_iva->euro();
    std::map<int, Euro> aperti = anniAperti(m_finestra.db(), m_chi.classe(), m_chi.cdMatr);
    // The lookup adds this year with 0 if it isn't open, so begin below has an entry to read and a
    // size of 1 means that no other year is open.
    const bool basta = versato <= aperti[m_anno]; // the question names this year in any case
    const bool altroPrima = m_dovuta == 0 && aperti.begin()->first < m_anno;
    // With 100 open for 2022 and 120 for 2023, paying 100 for 2023 raises the question if no due
    // was chosen, as 2022 is older; with the due chosen it doesn't. Paying 150 for 2023 raises it
    // either way, being more than that year has open.
    if (versato <= Euro() || aperti.size() == 1 || (basta && !altroPrima))
        return;
    proseguiSe(
        m_finestra.dialogo().confermaConNo(
            u"Il versamento sarà registrato per il %1. Restano da pagare:\n%2\nPer un altro anno occorre scegliere "
            "la sua quota fra gli importi dovuti e usare «Inserisci Versamento».\nVa bene il %1?"_s.arg(
                QString::number(m_anno), elencoAnni(aperti))),
        m_importo);
}

void RiquadroVersamento::salva(qint64 chiave)
{
    const int ricevuta = m_ricevuta->intero();
    const Euro importo = m_importo->importo().value_or(Euro());
    // A refund is tied to no due; otherwise dovutaScelta settles it from the chosen due and the
    // amount. A receipt number of 0 is saved as none.
    const Versamento versamento{.classe = m_chi.classe(),
                                .cdMatr = m_chi.cdMatr,
                                .anno = m_anno,
                                .dovuta = importo < Euro() ? 0 : dovutaScelta(m_finestra.db(), m_dovuta, importo),
                                .data = m_data->data(),
                                .accredito = m_accredito->data(),
                                .tipoPagamento = tipoPagamento(),
                                .tipoVersamento = tipoVersamento(),
                                .incassato = importo,
                                .aggio = m_aggio->euro(),
                                .iva = m_iva->euro(),
                                .causale = m_causale->text(),
                                .ricevuta = ricevuta > 0 ? std::optional(ricevuta) : std::nullopt,
                                .travasato = m_travaso->isChecked()};
    if (chiave == 0)
        registraVersamento(m_finestra.sessione(), versamento, m_flusso->isChecked());
    else
        modificaVersamento(m_finestra.sessione(), chiave, versamento, m_flusso->isChecked());
}

void RiquadroVersamento::elimina(qint64 chiave)
{
    // A payment not passed to accounting skips this second question, as the tick of the reloaded
    // row tells.
    proseguiSe(!m_travaso->isChecked()
               || m_finestra.dialogo().confermaConNo(
                   u"Attenzione, il versamento è collegato ad un movimento contabile: continuo?"_s, {}, Icona::Avviso));
    eliminaVersamento(m_finestra.sessione(), chiave);
}

} // namespace Quote
