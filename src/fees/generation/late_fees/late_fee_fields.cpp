/*
 * Builds the entry fields for a late-fee run, fits them to the rule and gathers them into one
 * RichiestaMore. The lists follow from one another: choosing a year fills the due dates, and
 * choosing a due date fills the payment days. modulo has to run before imposta, because it makes
 * the penalty fields and their box. imposta ends by clearing the fields, so entries don't outlast
 * a change of rule.
 */
#include "fees/generation/late_fees/late_fee_fields.h"

namespace Quote {

CampiMore::CampiMore(Finestra &finestra, Maschera &maschera)
    : m_sessione(finestra.sessione()),
      m_maschera(maschera),
      m_inPercentuale(moreInPercentuale(m_sessione)),
      m_albo(m_sessione.db, u"cmbAlbo"_s),
      m_pagamento(m_sessione.db)
{
    // The fields made in this class join the mask through segui and nuovoValore; those inside the
    // shared groups have to be added here.
    for (Campo *campo :
         std::array<Campo *, 4>{m_albo.lista, m_albo.tutti, m_pagamento.pagamento, m_pagamento.versamento})
        maschera.inModifica(campo);
    for (Campo *richiesto :
         std::array<Campo *, 5>{m_anno, m_scadenza, m_scadenzaMora, m_scadenzaPenale, m_pagamento.pagamento})
        richiesto->segnaObbligatorio(true);
    for (CampoSpunta *casella : {m_pagate, m_soloSaldate, m_senzaSospesi})
        casella->setToolTip(u"Genera la mora anche per le quote riscosse in ritardo"_s);
    m_scadenzaMora->seErrato(scadenzaMoraErrata);
    m_scadenzaPenale->seErrato(scadenzaPenaleErrata);
    // Has to come before the connection to lineEdit() below, which is null for a QComboBox that
    // can't be edited.
    m_pagateDal->ancheAltro();
    // activated and clicked are sent only for what the user does, so values set by AzzeraCampi
    // don't start these proposals.
    finestra.quando(m_anno, &QComboBox::activated, [this] { proponiScadenze(); });
    finestra.quando(m_scadenza, &QComboBox::activated, [this] { proponiPagamenti(); });
    finestra.quando(m_pagate, &QCheckBox::clicked, [this] { pagateCambiato(); });
    finestra.quando(m_pagateDal->lineEdit(), &QLineEdit::editingFinished, [this] { pagateLasciato(); });
}

Elemento CampiMore::modulo()
{
    // Kept in a member because imposta shows or hides the whole box.
    m_riquadroPenali = conNome(u"frmPenali"_s, Gruppo{u"Penalità", penali()}.riquadro());
    return Gruppo{
        u"Importi di Mora",
        Colonna{
            Quadro{{{u"A&nno", m_anno}, {u"Scadenza &Quota originale", m_scadenza}, {u"Ravi", m_albo.fila()}}},
            Quadro{{{u"&Scadenza Mora", m_scadenzaMora},
                    {u"Importo Mora", m_importo},
                    {u"Interessi Legali %", m_interessi},
                    {u"Scad. Penale 5%", m_scadenzaPenale}}},
            m_riquadroPenali,
            Fila{m_pagate, m_pagateDal, m_soloSaldate, m_senzaSospesi, Spazio{}},
            m_pagamento.modulo(),
            Modulo{{u"&Causale", m_causale}},
        }};
}

Elemento CampiMore::penali()
{
    auto *fila = new QHBoxLayout;
    for (size_t i = 0; i < m_penali.size(); ++i) {
        // Each pair goes into m_penali and is used here at the same time. The names end in 0, 1
        // and 2; verificaPenali names the first date field as mskDtPenale0.
        const auto [valore, fino] =
            m_penali[i] = {nuovoValore(u"txtPenale%1"_s.arg(i)), segui(u"mskDtPenale%1"_s.arg(i), new CampoData)};
        fino->setToolTip(u"Pagamenti fino al"_s);
        fino->seErrato(scadenzaPenaleErrata);
        Modulo{{m_inPercentuale ? u"%"_s : u"Importo"_s, valore}, {u"Fino al", fino}}.aggiungiA(fila);
    }
    // The first step alone needs a date, as penaleDel stops at the first step without one.
    m_penali.front().second->segnaObbligatorio(true);
    return fila;
}

void CampiMore::imposta(RegolaMora regola)
{
    m_regola = regola;
    // A request that holds just the rule, made to ask it what the rule needs.
    const RichiestaMore come{.regola = regola};
    const bool nebrova = m_sessione.edizione.e({u"NEBROVA"});
    etichettaDi(m_importo)->setText(come.conDettagli() ? u"Importo Aggiuntivo"_s
                                    : nebrova          ? u"% Mora"_s
                                    : m_inPercentuale  ? u"Percentuale Mora"_s
                                                       : u"Importo Mora"_s);
    // Under Ritardo the amounts come from the penalty steps, so the single amount has no use.
    mostraRiga(m_importo, regola != RegolaMora::Ritardo);
    // Marked for the two rules under which verificaMore refuses an amount that isn't above zero.
    m_importo->segnaObbligatorio(regola == RegolaMora::Percentuale || regola == RegolaMora::ImportoFisso);
    mostraRiga(m_interessi, come.dalPagamento());
    mostraRiga(m_scadenzaPenale, regola == RegolaMora::Regolamento2005);
    m_riquadroPenali->setVisible(regola == RegolaMora::Ritardo);
    // A rule that counts from the payment needs the paid dues: AzzeraCampi ticks the box, and here
    // it is locked.
    m_pagate->setEnabled(!come.dalPagamento());
    m_soloSaldate->setEnabled(!come.conDettagli() && !nebrova);
    // Comes after m_regola is set, since the state of the boxes depends on it.
    AzzeraCampi();
}

void CampiMore::AzzeraCampi()
{
    const bool dalPagamento = RichiestaMore{.regola = m_regola}.dalPagamento();
    for (Campo *campo : std::array<Campo *, 6>{m_anno, m_scadenzaMora, m_scadenzaPenale, m_pagamento.pagamento,
                                               m_pagamento.versamento, m_causale})
        campo->svuota();
    m_scadenza->clear();
    m_pagateDal->clear();
    m_importo->impostaImporto({});
    m_interessi->impostaImporto({});
    for (const auto &[valore, fino] : m_penali) {
        valore->impostaImporto({});
        fino->clear();
    }
    m_albo.imposta(m_albo.proposto);
    // Ticked at the start for a rule that counts from the payment, because calcola refuses a due
    // without a payment day.
    m_pagate->setChecked(dalPagamento);
    m_pagateDal->setEnabled(dalPagamento);
    m_soloSaldate->setChecked(dalPagamento);
}

void CampiMore::proponiAnni()
{
    riempiLista(m_anno, m_sessione.db, u"SELECT DISTINCT cd_ann_comp FROM quote_dovute ORDER BY 1 DESC"_s);
}

void CampiMore::proponiScadenze()
{
    // The first column is what the user sees; the second is the code that giornoScadenza reads
    // back as a date. GROUP BY leaves one entry for each day.
    riempiLista(m_scadenza, m_sessione.db,
                u"SELECT strftime('%d/%m/%Y', dt_scadenza), dt_scadenza FROM quote_dovute WHERE cd_ann_comp = ? "
                "AND dt_scadenza IS NOT NULL GROUP BY dt_scadenza"_s,
                m_anno->codice());
    // The payment days belonged to the due date chosen before.
    m_pagateDal->clear();
}

void CampiMore::proponiPagamenti()
{
    // The first day on which a payment is late. The query adds it even if nobody paid then, and
    // being the earliest it stands first: for a due date of 31/03 the list begins with 01/04. That
    // is why index 0 can serve as the proposal below.
    const QDate dopo = giornoScadenza().addDays(1);
    riempiLista(m_pagateDal, m_sessione.db,
                u"SELECT strftime('%d/%m/%Y', giorno) FROM (SELECT ? AS giorno UNION SELECT dt_versamento "
                "FROM quote_pagate WHERE cd_ann_comp = ? AND dt_versamento > ?) ORDER BY giorno"_s,
                dopo, m_anno->codice(), dopo);
    if (m_pagate->isChecked() && m_regola != RegolaMora::Regolamento2015)
        m_pagateDal->setCurrentIndex(0);
}

// Under the rule of 2015 the day is for the user to choose.
void CampiMore::pagateCambiato()
{
    m_pagateDal->setEnabled(m_pagate->isChecked());
    const bool proposta = m_pagate->isChecked() && m_regola != RegolaMora::Regolamento2015;
    // The same day that proponiPagamenti selects; unticking the box empties the text.
    m_pagateDal->setEditText(proposta ? testoData(giornoScadenza().addDays(1)) : QString());
}

// Writes a typed day in the usual form. Anything else gives a beep and is replaced by the first
// entry, or by an empty text while the list has none.
void CampiMore::pagateLasciato()
{
    const QDate giorno = dataDaTesto(m_pagateDal->currentText());
    if (!giorno.isValid())
        QApplication::beep();
    m_pagateDal->setEditText(giorno.isValid() ? testoData(giorno) : m_pagateDal->itemText(0));
}

RichiestaMore CampiMore::leggi() const
{
    // Fields that the rule hides are read as well, but imposta has cleared them. elencoSpeciale
    // and ruolo aren't set here and keep the defaults of RichiestaMore.
    RichiestaMore richiesta{.regola = m_regola,
                            .penaliInPercentuale = m_inPercentuale,
                            .anno = m_anno->codice().toInt(),
                            .nrAlbo = m_albo.nrAlbo(),
                            .scadenza = giornoScadenza(),
                            .scadenzaMora = m_scadenzaMora->data(),
                            .importo = m_importo->euro(),
                            .interessi = m_interessi->euro(),
                            .scadenzaPenale = m_scadenzaPenale->data(),
                            .anchePagate = m_pagate->isChecked(),
                            .pagateDal = dataDaTesto(m_pagateDal->currentText()),
                            .soloSaldate = m_soloSaldate->isChecked(),
                            .senzaSospesi = m_senzaSospesi->isChecked(),
                            .tipoPagamento = m_pagamento.tipoPagamento(),
                            .tipoVersamento = m_pagamento.tipoVersamento(),
                            .causale = m_causale->testo()};
    // The pairs hold the amount first and then the day; Penale takes them the other way round.
    for (size_t i = 0; i < m_penali.size(); ++i)
        richiesta.penali[i] = {m_penali[i].second->data(), m_penali[i].first->euro()};
    return richiesta;
}

} // namespace Quote
