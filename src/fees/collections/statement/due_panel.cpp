/*
 * Shows, checks, saves and deletes one due of a person's statement, in the steps that the base
 * class hands over. m_anno and m_ruolo have no box of their own: they are set when a due is begun
 * or loaded, and salva uses them together with what the boxes hold. A new due takes its year from
 * the base class, a loaded one from its record.
 */
#include "fees/collections/statement/due_panel.h"

#include "fees/collections/statement/single_dues.h"

namespace Quote {

RiquadroDovuto::RiquadroDovuto(const Ambiente &ambiente, const Griglia *griglia)
    : RiquadroMovimento(ambiente, griglia,
                        {.inserisci = {},
                         .elimina = {u"cmdCancella"_s, u"&Cancella"_s},
                         .conferma = {u"ButConferma"_s, u"C&onferma"_s},
                         .annulla = {u"ButAnnulla"_s, u"&Annulla"_s},
                         .uscita = {u"cmdEsci"_s, u"Uscita"_s}})
{
    const Modulo caselle{{u"Tipo Pagamento", m_pagamento}, {u"Tipo Versamento", m_versamento},
                         {u"Data scadenza", m_data},       {u"Rata", m_rata},
                         {u"Importo dovuto", m_importo},   {u"Importo C.N.", m_nazionale},
                         {u"Abbuono", m_abbuono},          {u"Data Abbuono", m_dataAbbuono},
                         {u"Causale", m_causale}};
    disponi(Colonna{caselle, m_mora, m_agevolata, m_travaso, Spazio{}});
    // Text that can't be read as an amount counts as 0, which disables the date. The signal comes
    // only with a change, so the first state is set by hand below.
    m_finestra.quando(m_abbuono, &QLineEdit::textChanged, [this](const QString &testo) {
        m_dataAbbuono->setEnabled(Euro::daTesto(testo).value_or(Euro()) > Euro());
    });
    m_dataAbbuono->setEnabled(false);
}

void RiquadroDovuto::nuovo()
{
    // No value means that the year has no fee recorded. The user may go on all the same, and the
    // box for the reduced fee then stays hidden.
    const std::optional<bool> agevolata = conQuotaAgevolata(m_finestra.db(), m_chi.classe(), m_anno);
    if (!agevolata)
        chiedi(u"Non è stata inserita nessuna quota per l'anno selezionato! Vuoi continuare?"_s, {}, u"Attenzione!"_s);
    m_ruolo = {.anno = QString::number(m_anno)};
    m_agevolata->setVisible(agevolata.value_or(false));
    mostraRiga(m_nazionale, m_anno >= 2023);
}

void RiquadroDovuto::carica(qint64 chiave)
{
    const Scadenza scadenza = leggiScadenza(m_finestra.db(), chiave);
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
    // Here the amount decides, not the year as in nuovo: a due with 0 hides the row.
    mostraRiga(m_nazionale, scadenza.quotaNazionale != Euro());
}

void RiquadroDovuto::controlla()
{
    const Euro abbuono = m_abbuono->euro();
    avverti(abbuono <= m_importo->euro(), u"L'importo dell'abbuono non può superare l'importo della quota!"_s,
            m_abbuono);
    // A rebate with a valid date ends the check here. Otherwise the date is emptied, after a
    // question if there is a rebate: 20 off with a wrong date is saved without one, and 0 off
    // loses a leftover date.
    if (abbuono > Euro() && m_dataAbbuono->valida())
        return;
    if (abbuono > Euro())
        chiedi(u"Data abbuono non inserita o non corretta: confermi?"_s, m_dataAbbuono);
    m_dataAbbuono->svuota();
}

void RiquadroDovuto::salva(qint64 chiave)
{
    // chiediRuolo starts from the data loaded or begun earlier. When it gives nothing back, the
    // save stops before anything is written.
    const std::optional<DatiRuolo> ruolo = chiediRuolo(m_finestra.sessione(), tipoPagamento(), m_ruolo, &m_finestra);
    proseguiSe(ruolo.has_value());
    salvaScadenza(m_finestra.sessione(), chiave,
                  {{.classe = m_chi.classe(),
                    .cdMatr = m_chi.cdMatr,
                    .anno = m_anno,
                    .rata = m_rata->intero(),
                    .importo = m_importo->euro(),
                    .quotaNazionale = m_nazionale->euro(),
                    .nazionaleAgevolata = m_agevolata->isChecked(),
                    .scadenza = m_data->data(),
                    .tipoPagamento = tipoPagamento(),
                    .tipoVersamento = tipoVersamento(),
                    .ruolo = *ruolo,
                    .mora = m_mora->isChecked(),
                    .travasata = m_travaso->isChecked(),
                    .causale = m_causale->text()},
                   m_abbuono->euro(),
                   m_dataAbbuono->data()});
}

void RiquadroDovuto::elimina(qint64 chiave)
{
    // The tick belongs to the chosen row, which the base class has reloaded before its own
    // question. This second question comes only for a due already passed to accounting.
    proseguiSe(!m_travaso->isChecked()
               || m_finestra.dialogo().confermaConNo(
                   u"Attenzione, la quota è collegata ad un movimento contabile: continuo?"_s, {}, Icona::Avviso));
    eliminaScadenza(m_finestra.sessione(), chiave);
}

} // namespace Quote
