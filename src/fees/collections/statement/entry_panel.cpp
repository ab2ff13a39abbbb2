#include "fees/collections/statement/entry_panel.h"

#include "core/setting_names.h"
#include "fees/collections/statement/payments.h"
#include "fees/collections/statement/single_dues.h"
#include "registers/common/codes/code_lists.h"

namespace Quote {

RiquadroMovimento::RiquadroMovimento(Finestra &finestra, Maschera &maschera, const Intestatario &chi)
    : m_finestra(finestra),
      m_chi(chi),
      m_pagamento(conNome(u"CmbPagamento"_s, nuovaLista(Elenchi::tipiPagamento(finestra.db())))),
      m_versamento(conNome(u"CmbVersamento"_s, nuovaLista(Elenchi::tipiVersamento(finestra.db()))))
{
    const Modulo caselle{{u"Tipo Pagamento", m_pagamento}, {u"Tipo Versamento", m_versamento},
                         {u"Data scadenza", m_data},       {u"Rata", m_rata},
                         {u"Importo dovuto", m_importo},   {u"Importo C.N.", m_nazionale},
                         {u"Abbuono", m_abbuono},          {u"Data Abbuono", m_dataAbbuono},
                         {u"Aggio Esattoriale", m_aggio},  {u"IVA su Aggio", m_iva},
                         {u"Data Accredito", m_accredito}, {u"Nr. Ricevuta", m_ricevuta},
                         {u"Causale", m_causale}};
    m_riquadro = conNome(u"FrmEstremi"_s,
                         Gruppo{u"", Colonna{caselle, m_mora, m_agevolata, m_flusso, m_travaso, Spazio{}}}.riquadro());
    for (Campo *campo : std::initializer_list<Campo *>{
             m_pagamento, m_versamento, m_data, m_rata, m_importo, m_nazionale, m_abbuono, m_dataAbbuono, m_aggio,
             m_iva, m_accredito, m_ricevuta, m_causale, m_mora, m_agevolata, m_flusso, m_travaso})
        maschera.inModifica(campo);
    m_flusso->setToolTip(u"Abilita la generazione del flusso per la contabilità"_s);
    m_travaso->setToolTip(u"L'importo è stato trasferito in contabilità"_s);
    finestra.quando(m_pagamento, &QComboBox::currentIndexChanged, [this] { MostraAggio(); });
    finestra.quando(m_abbuono, &QLineEdit::textChanged, [this](const QString &testo) {
        m_dataAbbuono->setEnabled(Euro::daTesto(testo).value_or(Euro()) > Euro());
    });
}

void RiquadroMovimento::ImpostaRiquadro(Genere genere, qint64 chiave)
{
    m_genere = genere;
    m_chiave = chiave;
    m_dovutoCollegato = 0;
    m_ruolo = {};
    m_incassato.reset();
    const bool dovuto = genere == Dovuto;
    m_riquadro->setTitle(
        (dovuto ? u"Estremi della scadenza (ID %1)"_s : u"Estremi del versamento (ID %1)"_s).arg(chiave));
    etichettaDi(m_data)->setText(dovuto ? u"Data scadenza"_s : u"Data pagamento"_s);
    etichettaDi(m_importo)->setText(dovuto ? u"Importo dovuto"_s : u"Importo Incassato"_s);
    for (QWidget *campo : std::initializer_list<QWidget *>{m_rata, m_abbuono, m_dataAbbuono, m_mora})
        mostraRiga(campo, dovuto);
    mostraRiga(m_accredito, !dovuto);
    mostraRiga(m_ricevuta, !dovuto && m_finestra.sessione().impostazioni(Impostazioni::NumeratoreRicevute));
    mostraRiga(m_nazionale, false);
    m_agevolata->hide();
    m_flusso->setVisible(!dovuto);
    m_flusso->setEnabled(true);
    for (CampoImporto *importo : {m_importo, m_nazionale, m_abbuono, m_aggio, m_iva})
        importo->impostaImporto({});
    m_dataAbbuono->setEnabled(false);
    MostraAggio();
    m_riquadro->show();
}

// What is hidden is not charged.
void RiquadroMovimento::MostraAggio()
{
    const bool conAggio = m_genere == Versato && aRuolo(m_finestra.db(), m_pagamento->codice().toString());
    for (CampoImporto *campo : {m_aggio, m_iva}) {
        mostraRiga(campo, conAggio);
        if (!conAggio)
            campo->impostaImporto({});
    }
}

// A code that its table no longer has is kept.
void RiquadroMovimento::mostraTipi(const QString &pagamento, const QString &versamento)
{
    for (const auto &[lista, codice] : {std::pair(m_pagamento, pagamento), std::pair(m_versamento, versamento)}) {
        if (!codice.isEmpty() && lista->findData(codice) < 0)
            lista->aggiungi(codice, codice);
        lista->imposta(testoONull(codice));
    }
}

void RiquadroMovimento::avverti(bool condizione, const QString &testo, const Colpevole &campo) const
{
    esigi(condizione, testo, campo, Icona::Informazione, u"Gestione quote"_s);
}

void RiquadroMovimento::chiedi(const QString &domanda, const Colpevole &campo, const QString &titolo) const
{
    proseguiSe(m_finestra.dialogo().conferma(domanda, titolo), campo);
}

void RiquadroMovimento::nuovo(Genere genere, int anno)
{
    avverti(anno >= 1900, u"L'Anno è errato!"_s, u"FldAnno"_s);
    const std::optional<bool> agevolata = conQuotaAgevolata(m_finestra.db(), m_chi.classe(), anno);
    if (genere == Dovuto ? !agevolata : !m_finestra.db().esiste(u"SELECT 1 FROM quote_param WHERE cd_anno = ?"_s, anno))
        chiedi(u"Non è stata inserita nessuna quota per l'anno selezionato! Vuoi continuare?"_s, {}, u"Attenzione!"_s);
    m_anno = anno;
    ImpostaRiquadro(genere, 0);
    if (genere == Versato)
        return m_data->impostaData(m_finestra.dialogo().oggi());
    m_ruolo.anno = QString::number(anno);
    m_agevolata->setVisible(agevolata.value_or(false));
    mostraRiga(m_nazionale, anno >= 2023);
}

void RiquadroMovimento::carica(Genere genere, qint64 chiave)
{
    ImpostaRiquadro(genere, chiave);
    genere == Dovuto ? CaricaDovuto() : CaricaVersamento();
}

// Nobody types a negative amount, but a flow may have brought a refund: the rest of it can be corrected.
Euro RiquadroMovimento::importo() const
{
    return m_incassato && m_importo->importo() == m_incassato ? *m_incassato : m_importo->euro();
}

void RiquadroMovimento::controlla()
{
    if (importo() == Euro())
        chiedi(u"Importo non valorizzato: confermi?"_s, m_importo);
    avverti(!m_pagamento->codice().toString().isEmpty(), u"Il tipo di pagamento è obbligatorio!"_s, m_pagamento);
    avverti(!m_data->vuoto(), u"La data è obbligatoria!"_s, m_data);
    avverti(m_data->valida(), u"Data non corretta"_s, m_data);
    m_genere == Dovuto ? controllaDovuto() : controllaVersamento();
}

void RiquadroMovimento::salva()
{
    m_genere == Dovuto ? salvaDovuto() : salvaVersamento();
}

void RiquadroMovimento::elimina()
{
    const QString domanda = m_genere == Dovuto
                                ? u"Attenzione, la quota è collegata ad un movimento contabile: continuo?"_s
                                : u"Attenzione, il versamento è collegato ad un movimento contabile: continuo?"_s;
    proseguiSe(!m_travaso->isChecked() || m_finestra.dialogo().confermaConNo(domanda, {}, Icona::Avviso));
    (m_genere == Dovuto ? eliminaScadenza : eliminaVersamento)(m_finestra.sessione(), m_chiave);
}

} // namespace Quote
