/*
 * Holds the course of editing shared by the panels for dues and for payments. A Maschera receives
 * the rules built in regole and calls back into them: a load reads the chosen row, a new entry
 * goes through iniziaNuovo, the checks through controllaTutto, and each of these reaches a virtual
 * method of the derived panel. The derived constructor must call disponi, since m_riquadro is null
 * until then.
 */
#include "fees/collections/statement/entry_panel.h"

#include "fees/collections/statement/statement_grids.h"
#include "registers/common/codes/code_lists.h"
#include "registers/common/status/distant_day.h"

namespace Quote {

// regole already reads m_chi while m_maschera is being built, so m_chi must stay declared before
// it. The lambdas call virtual methods and can't run until the derived panel is complete.
RiquadroMovimento::RiquadroMovimento(const Ambiente &ambiente, const Griglia *griglia, const Comandi &comandi)
    : m_finestra(ambiente.finestra),
      m_chi(ambiente.chi),
      m_pagamento(conNome(u"CmbPagamento"_s, nuovaLista(Elenchi::tipiPagamento(m_finestra.db())))),
      m_versamento(conNome(u"CmbVersamento"_s, nuovaLista(Elenchi::tipiVersamento(m_finestra.db())))),
      m_griglia(griglia),
      m_maschera(&ambiente.finestra, regole(ambiente, comandi))
{
    m_travaso->setToolTip(u"L'importo è stato trasferito in contabilità"_s);
}

Maschera::Regole RiquadroMovimento::regole(const Ambiente &ambiente, const Comandi &comandi)
{
    // The key in blocco is the person and not the row, so both panels of one person name the same
    // one. A save passes 0 while inserting, because a row may still be chosen in the grid and
    // would be overwritten.
    return {.area = Area::Quote,
            .blocco = {u"quote_dovute"_s, QString(m_chi.classe() + QString::number(m_chi.cdMatr))},
            .comandi = comandi,
            .carica =
                [this] {
                    if (chiave() == 0)
                        return;
                    carica(chiave());
                    m_riquadro->setTitle(titolo().arg(chiave()));
                },
            .nuovo =
                [this, anno = ambiente.anno, rinfresca = ambiente.rinfresca] {
                    rinfresca(); // another desk may have recorded it already
                    iniziaNuovo(anno->intero());
                },
            .adatta = ambiente.adatta,
            .controlla = [this] { controllaTutto(); },
            .salva = [this] { salva(m_maschera.inserisce() ? 0 : chiave()); },
            .salvato = ambiente.ricarica,
            .presente = [this] { return modificabile(); },
            .primaDiEliminare =
                [this] {
                    m_maschera.ricarica();
                    m_maschera.domandaElimina(domandaElimina());
                },
            .elimina =
                [this, ricarica = ambiente.ricarica] {
                    // The key is read before the grids reload, which can change the chosen row.
                    elimina(chiave());
                    ricarica();
                },
            .titoloElimina = u"CANCELLAZIONE VERSAMENTO"_s};
}

qint64 RiquadroMovimento::chiave() const
{
    const auto riga = rigaScelta(m_griglia);
    return riga ? riga->lungo(u"progressivo") : 0;
}

void RiquadroMovimento::disponi(const Elemento &caselle)
{
    m_riquadro = conNome(u"FrmEstremi"_s, Gruppo{u"", caselle}.riquadro());
    for (Campo *richiesto : std::array<Campo *, 2>{m_pagamento, m_data})
        richiesto->segnaObbligatorio(true);
    // findChildren also returns labels and inner widgets; the cast picks out the boxes.
    for (QWidget *controllo : m_riquadro->findChildren<QWidget *>()) {
        if (dynamic_cast<Campo *>(controllo))
            m_maschera.inModifica(controllo);
    }
}

void RiquadroMovimento::iniziaNuovo(int anno)
{
    avverti(anno >= 1900, u"L'Anno è errato!"_s, u"FldAnno"_s);
    m_anno = anno;
    // Emptied before nuovo, which may propose an amount of its own. m_anno is set earlier too,
    // since nuovo reads it.
    for (QWidget *controllo : m_riquadro->findChildren<QWidget *>()) {
        if (auto *importo = dynamic_cast<CampoImporto *>(controllo))
            importo->impostaImporto({});
    }
    nuovo();
    m_riquadro->setTitle(titolo().arg(0));
}

void RiquadroMovimento::controllaTutto()
{
    // An empty amount counts as 0 and needs a yes. controlla runs last, so a derived panel can
    // count on a payment type and a valid date.
    if (m_importo->importo().value_or(Euro()) == Euro())
        chiedi(u"Importo non valorizzato: confermi?"_s, m_importo);
    avverti(!tipoPagamento().isEmpty(), u"Il tipo di pagamento è obbligatorio!"_s, m_pagamento);
    avverti(!m_data->vuoto(), u"La data è obbligatoria!"_s, m_data);
    avverti(m_data->valida(), u"Data non corretta"_s, m_data);
    confermaLontane(m_finestra.dialogo(), {m_data});
    controlla();
}

// A code that its table no longer has is kept.
void RiquadroMovimento::mostraTipi(const QString &pagamento, const QString &versamento)
{
    // A missing code is added with itself as its text, so that saving the row again doesn't lose
    // it. An empty code is not added.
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

} // namespace Quote
