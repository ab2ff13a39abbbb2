/*
 * Brings in the second member, taking his data from the trainee chosen in a picker, and then sends
 * one circular to both members through the multiple prints. The messages caught by the mail server
 * are opened to see that each member got the right letter. The second chapter needs both certified
 * addresses, which annotaLaPec has stored by then.
 */
#include "platform/mail/message.h"
#include "story/story.h"
#include "support/sample_pdf.h"

void TestStoria::entraNellAlbo()
{
    Ufficio &ufficio = *m_ufficio;
    ufficio.ilGiorno(u"01/12/2025");
    iscrive(ufficio, u"3", [](Pilota &domanda) { // nothing about him is typed twice
        domanda.quandoSiApre(u"FrmLPrat", [](Pilota &praticanti) { praticanti.premi(u"conferma"); });
        domanda.premi(u"Ricerca");
    });
    annotaLaPec(ufficio, u"D'AMICO", pecNicolo);
    // The name and the town were not typed in this chapter: they come from the trainee's record.
    // The registration date is the day set above.
    QCOMPARE(ufficio.dati(u"SELECT nr_collegio, ds_nome, cd_stato_attuale, dt_iscrizione, ds_comune_res "
                          "FROM ragioniere ORDER BY 1"_s),
             u"1;ADA;IS;2024-01-09;IMOLA | 2;NICOLÒ;IS;2025-12-01;BUDRIO");
}

// One merge, and each of them has a letter, an entry of the protocol and a certified message of his own.
void TestStoria::unaCircolareVaATutti()
{
    Ufficio &ufficio = *m_ufficio;
    ufficio.ilGiorno(u"15/12/2025");
    nelleStampeMultiple(ufficio, [&](Pilota &unione) {
        unione.premi(u"cmdSeleziona1");
        unione.scegli(u"cmbStampe", u"Verifica dei dati");
        for (const char16_t *uscita : {u"chkProtocollo", u"chkVekMailFax", u"chkPEC"})
            unione.spunta(uscita);
        unione.quandoSiApre(u"frmProtRegistrazione",
                            [&](Pilota &voce) { protocolla(ufficio, voce, u"Verifica dei dati"); });
        // This window is expected to open but needs no work, so no action is given.
        unione.quandoSiApre(u"frmTextBox");
        unione.quandoSiApre(u"frmVekMailFax", [&](Pilota &invio) { spedisce(ufficio, invio, u"I Suoi dati"); });
        unione.premi(u"cmdStampa0");
    });

    const auto ricevuti = ufficio.pec->ricevuti();
    QCOMPARE(ricevuti.size(), 2);
    // The two recipients differ, and the loop accepts only the two known addresses, so each member
    // has exactly one message.
    QVERIFY(ricevuti.front().destinatari != ricevuti.back().destinatari);
    for (const auto &[destinatari, eml] : ricevuti) {
        const bool sua = destinatari == QStringList{pecNicolo};
        QVERIFY(sua || destinatari == QStringList{pecAda});
        const QList<Posta::Allegato> allegati = Posta::Messaggio::leggi(eml).allegati;
        QCOMPARE(allegati.size(), 1);
        const QString lettera = testoDelPdf(allegati.front().dati);
        CONTIENE(lettera, destinatari.front());
        // His code must be in his own letter and missing from the other, which shows that the
        // merge did not mix up the rows.
        QCOMPARE(lettera.contains(codiceNicolo), sua);
    }

    ufficio.ilGiorno(u"16/12/2025");
    // The register is made the day after the entries. They follow the order of surnames.
    CONTIENE(mandaInConservazione(ufficio, u"15/12/2025"), QRegularExpression(u"D'AMICO.*NERI"_s));
}
