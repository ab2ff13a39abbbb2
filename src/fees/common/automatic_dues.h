#pragma once

namespace Quote {

// How an operation on several members is to write their dues: what frmQuoteParamGenAutomatica proposes and hands back.
struct QuoteAutomatiche
{
    int AnnoCompetenza = 0;
    QDate ScadenzaQuote;
    QString CausaleQuote;
    QString TipoPagamento;
};

} // namespace Quote
