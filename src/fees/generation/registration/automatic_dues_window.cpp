/*
 * Asks for the payment type, year, due date and reason of the dues to be created with an
 * operation. The fields start from the QuoteAutomatiche passed at opening, and procedi returns
 * their contents in the same type through m_esito. It alone marks the outcome as confirmed.
 */
#include "core/window.h"
#include "fees/common/automatic_dues.h"
#include "fees/common/fee_fields.h"
#include "registers/common/codes/code_lists.h"

using namespace Quote;

// Whether and how to create dues along with an operation. Unconfirmed means that none are wanted.
class frmQuoteParamGenAutomatica : public Finestra
{
public:
    frmQuoteParamGenAutomatica(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void procedi();

    CampoLista *m_pagamento = conNome(u"cmb_tip_pagamento"_s, nuovaLista(Elenchi::tipiPagamento(db())));
    CampoCifre *m_anno = new CampoCifre(u"mskAnno"_s);
    CampoData *m_scadenza = nuovaData(u"mskScadenza0"_s);
    CampoTesto *m_causale = conNome(u"Causale"_s, new CampoTesto(255));
};

static const Catalogo::Voce<frmQuoteParamGenAutomatica> voce(u"frmQuoteParamGenAutomatica", Area::Libera);

frmQuoteParamGenAutomatica::frmQuoteParamGenAutomatica(const Sessione &sessione, const Passaggio &apertura,
                                                       QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Parametri generazione automatica quote"_s);
    const auto proposte = apertura.dati.comeOVuoto<QuoteAutomatiche>();
    m_pagamento->imposta(proposte.TipoPagamento);
    m_anno->impostaIntero(proposte.AnnoCompetenza);
    m_scadenza->impostaData(proposte.ScadenzaQuote);
    m_causale->imposta(proposte.CausaleQuote);
    // procedi insists on these same two fields, so the marks and its checks must change together.
    for (Campo *richiesto : std::array<Campo *, 2>{m_pagamento, m_scadenza})
        richiesto->segnaObbligatorio(true);
    // The local button hides the method of the same name, hence the explicit this-> in the lambda.
    QPushButton *procedi = pulsante(u"Esegui"_s, u"&Procedi"_s, [this] { this->procedi(); });
    procedi->setDefault(true);
    disponi(this, Colonna{
                      Gruppo{u"Modalità di pagamento", m_pagamento},
                      Gruppo{u"Parametri di generazione", Modulo{{u"Anno di c&ompetenza", m_anno},
                                                                 {u"&Scadenza quota", m_scadenza},
                                                                 {u"&Causale", m_causale}}},
                      Pulsanti{{}, {procedi, uscita(u"Elimina"_s, u"&Annulla"_s)}},
                  });
}

void frmQuoteParamGenAutomatica::procedi()
{
    // The date is checked first, so if both are missing the user hears of the date. Neither check
    // has touched m_esito yet when it fails.
    esigi(m_scadenza->valida(), u"Inserire una data di scadenza."_s, m_scadenza, Icona::Informazione);
    esigi(m_pagamento->scelto(), u"Inserire un tipo di pagamento"_s, m_pagamento, Icona::Informazione);
    // The values are matched by position: year, due date, reason, payment type. This is the order
    // of the struct's fields, not that of the form.
    m_esito.dati =
        QuoteAutomatiche{m_anno->intero(), m_scadenza->data(), m_causale->testo(), m_pagamento->codice().toString()};
    m_esito.confermato = true;
    accept();
}
