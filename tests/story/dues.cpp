/*
 * Follows the yearly dues from their amount to a half payment: the fee is set, a due is generated
 * for each member, the payment orders are exported for the bank, and the bank's answer is read
 * back. The second chapter needs the dues that the first one generates, and the debt it leaves is
 * what the reminders are about.
 */
#include "story/story.h"
#include "support/bank_answer.h"

void TestStoria::riceveLaQuota()
{
    Ufficio &ufficio = *m_ufficio;
    ufficio.ilGiorno(u"12/01/2026");
    ufficio.apre(u"Quote", u"frmQuoteMain", [&](Pilota &quote) {
        quote.quandoSiApre(u"frmQuoteParametri", [](Pilota &parametri) {
            parametri.premi(u"cmdinserisci");
            compila(parametri, {{u"quotanno", u"2026"}, {u"txtQuotaUnica", u"230,00"}});
            parametri.premi(u"cmdConferma");
        });
        quote.premi(u"param_albo");

        quote.quandoSiApre(u"frmQuoteRicerca", [](Pilota &parametri) { parametri.apriRiga(u"Grid1", 0); });
        quote.quandoSiApre(u"frmQuoteGenerazione", [](Pilota &generazione) {
            generazione.scegli(u"cmb_tip_pagamento", u"MAV");
            generazione.scrivi(u"scadenza0", u"28/02/2026");
            generazione.premi(u"Esegui");
        });
        quote.premi(u"gen_ragionieri");
    });
    ufficio.legge({u"Parametri per calcolo quote registrati", u"Generazione quote eseguita"});
    // Amounts are stored in cents: the 230,00 typed above becomes 23000, once for each of the two
    // members.
    QCOMPARE(ufficio.dati(u"SELECT cd_tip_collegio, cd_matr, ip_quotaEuro FROM quote_dovute ORDER BY 2"_s),
             u"C;1;23000 | C;2;23000");
}

void TestStoria::laBancaNePagaMeta()
{
    Ufficio &ufficio = *m_ufficio;
    const QString ordini = ufficio.percorso(u"Ruoli.txt"_s);
    ufficio.apre(u"Quote", u"frmQuoteMain", [&](Pilota &quote) {
        quote.quandoSiApre(u"frmQuoteExport", [&](Pilota &esportazione) {
            compila(esportazione, {{u"mskABI", u"05387"},
                                   {u"mskCAB", u"02400"},
                                   {u"mskCodiceAzienda", u"A1B2C"},
                                   {u"txtPercorso", ordini}});
            esportazione.premi(u"cmdElabora");
        });
        quote.premi(u"mnuEsattoriaEsportazioneRuoli");
    });
    ufficio.legge({u"Elaborazione terminata con successo"});
    // 46000 is the total of both dues, 2 x 23000. The dot after NICOL stands for the accented
    // letter, however the file writes it.
    CONTIENE(QString::fromLatin1(leggiFile(ordini)), QRegularExpression(u"D'AMICO NICOL.*VIA PO 7.* EF.*46000"_s));

    const QString esiti = ufficio.percorso(u"Esiti.txt"_s);
    // The answer is made from the exported file itself. 11500 cents is half of the 23000 due from
    // the second member.
    scriviFile(esiti, rispostaDellaBanca(leggiFile(ordini), codiceNicolo.toLatin1(), Euro::daCentesimi(11500)));
    ufficio.ilGiorno(u"02/03/2026");
    ufficio.apre(u"Quote", u"frmQuoteMain", [&](Pilota &quote) {
        quote.quandoSiApre(u"frmQuoteRecuperoMav", [&](Pilota &recupero) {
            // cmdCerca asks for the file, so its path is queued first.
            ufficio.dialogo.scrivi(esiti);
            recupero.premi(u"cmdCerca");
            recupero.premi(u"cmdAggiorna");
        });
        quote.premi(u"mnuRiscossioniMav");
    });
    ufficio.legge({u"Quote aggiornate: 2"});
    // The first member has paid in full; the second still owes 23000 - 11500 = 11500.
    QCOMPARE(ufficio.dati(u"SELECT cd_matr, quota_pagataEuro FROM quote_dovute ORDER BY 1"_s), u"1;23000 | 2;11500");
}
