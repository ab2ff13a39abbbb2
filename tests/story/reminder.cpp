/*
 * Takes the member who paid half through a reminder, a last notice and the suspension. Each
 * chapter marks or changes him in the register, writes a letter that is entered in the protocol
 * and sent by certified mail, and then reads the PDF that reached him. The helpers above the
 * chapters work the windows, and share perProtocolloEPec for the two outputs. The chapters run on
 * rising dates, and each day's protocol is sent to preservation before a later day adds entries.
 */
#include "letters/engine/letter_templates.h"
#include "platform/mail/message.h"
#include "protocol/service/attachments.h"
#include "story/story.h"
#include "support/sample_pdf.h"

#include <QCryptographicHash>

namespace {

// In a window that writes letters: the next one gets that entry, and leaves by certified mail.
void perProtocolloEPec(Ufficio &ufficio, Pilota &lettere, QStringView oggetto)
{
    for (const char16_t *uscita : {u"chkProtocollo", u"chkVekMailFax", u"chkPEC"})
        lettere.spunta(uscita);
    // The handlers run after this function has returned, so the view of the subject is captured by
    // value. Its text must still exist then; the callers pass literals.
    lettere.quandoSiApre(u"frmProtRegistrazione", [=, &ufficio](Pilota &voce) { protocolla(ufficio, voce, oggetto); });
    lettere.quandoSiApre(u"frmVekMailFax", [=, &ufficio](Pilota &invio) { spedisce(ufficio, invio, oggetto); });
}

void segnaIlMoroso(Pilota &quote)
{
    quote.premi(u"ButRagMorosi");
    // Only one defaulter may be listed, with 230,00 - 115,00 = 115,00 to pay. That makes it right
    // to select all rows next.
    QCOMPARE(quote.colonna(u"grdMorosi", u"ImportoDaVersare"), {u"115,00"_s});
    quote.premi(u"cmdSeleziona1");
}

// In the multiple prints, which list both of them.
void sollecita(Ufficio &ufficio, Pilota &unione)
{
    // The order matters: it proves that row 0, marked below, is the defaulter.
    QCOMPARE(unione.colonna(u"grdElenco", u"ds_cognome"), QStringList({u"D'AMICO"_s, u"NERI"_s}));
    unione.segna(u"grdElenco", 0);
    unione.scegli(u"cmbStampe", u"Sollecito");
    perProtocolloEPec(ufficio, unione, u"Sollecito della quota 2026");
    unione.premi(u"cmdStampa0");
}

// Only the defaulters' workbook has the amounts, and only the support mode shows the command that merges it.
void ingiunge(Ufficio &ufficio, Pilota &unione, const QString &morosi)
{
    // The command is pressed twice: here before the two paths are typed, and at the end, with
    // paths and handlers in place, to write the letter.
    unione.premi(u"mnuGeneraPdfCustom");
    unione.scrivi(u"txtDOC", ModelliLettera::trova(ufficio.sessione(), u"SU_Sollecito1.doc"_s));
    unione.scrivi(u"txtXLS", morosi);
    perProtocolloEPec(ufficio, unione, u"Ultimo avviso");
    unione.premi(u"mnuGeneraPdfCustom");
}

void notifica(Ufficio &ufficio, Pilota &notifiche)
{
    // The handlers nest as the windows do: the notification opens the letter window, which in turn
    // opens the entry and the message.
    notifiche.quandoSiApre(u"frmStampaLettere", [&](Pilota &lettera) {
        perProtocolloEPec(ufficio, lettera, u"Notifica della sospensione");
        lettera.premi(u"cmdStampa");
    });
    notifiche.premi(u"stampa");
}

// The only attachment of the only message that has gone out, which must have gone to him alone.
QByteArray ricevutoDaLui(Ufficio &ufficio, QStringView oggetto)
{
    const auto ricevuti = ufficio.pec->ricevuti();
    // Throws because the Qt Test macros leave with a plain return, which a function with a result
    // can't use. One message to one address also proves that the other member got nothing.
    if (ricevuti.size() != 1 || ricevuti.front().destinatari != QStringList{pecNicolo})
        throw Pilota::Impossibile(u"la PEC", u"non è andata a lui soltanto"_s);
    const Posta::Messaggio messaggio = Posta::Messaggio::leggi(ricevuti.front().eml);
    if (messaggio.oggetto != oggetto || messaggio.allegati.size() != 1)
        throw Pilota::Impossibile(u"la PEC", u"non è quella attesa: "_s + messaggio.oggetto);
    return messaggio.allegati.front().dati;
}

} // namespace

void TestStoria::vieneSollecitato()
{
    Ufficio &ufficio = *m_ufficio;
    ufficio.ilGiorno(u"16/03/2026");
    ufficio.apre(u"Quote", u"frmQuoteMain", [&](Pilota &quote) {
        segnaIlMoroso(quote);
        quote.premi(u"mnuStrumentiAssegna1");
    });
    // The command has marked only the second member's due with 1; the first member's state stays
    // Null.
    QCOMPARE(ufficio.dati(u"SELECT cd_matr, stato FROM quote_dovute ORDER BY 1"_s), u"1;Null | 2;1");
    nelleStampeMultiple(ufficio, [&](Pilota &unione) { sollecita(ufficio, unione); });

    const QByteArray lettera = ricevutoDaLui(ufficio, u"Sollecito della quota 2026");
    CONTIENE(testoDelPdf(lettera), QRegularExpression(u"NICOLÒ D'AMICO VIA PO 7.*16/03/2026.*non risulta.*NERI"_s));
    // The entry has number 1 although December used 1 and 2, because numbers start again each
    // year. The filter leaves out those older entries.
    QCOMPARE(ufficio.dati(u"SELECT id_prot, tipo, tipo_corrispondente, id_corrispondente, note FROM prot_registrazione "
                          "WHERE dt_protocollo >= '2026'"_s),
             u"1;OUT;A;2;Sollecito della quota 2026");
    const Protocollo::cDocumento archiviato(ufficio.sessione(), {2026, 0, 1, u"OUT"_s});
    QCOMPARE(archiviato.nomi(), {u"SollecitoDAMICONICOLO.pdf"_s});
    // The archived file and the attachment must be the same byte for byte, not just have the same
    // words.
    QVERIFY(leggiFile(archiviato.allegati().front().FullPathName) == lettera);

    // What is preserved proves which letter he got.
    ufficio.ilGiorno(u"17/03/2026");
    // The register of the day is expected to show the SHA-256 of the letter in capital hex digits,
    // so it is computed from the bytes he received.
    const QByteArray impronta = QCryptographicHash::hash(lettera, QCryptographicHash::Sha256);
    CONTIENE(mandaInConservazione(ufficio, u"16/03/2026"), QString::fromLatin1(impronta.toHex().toUpper()));
}

void TestStoria::lUltimoAvvisoDiceQuantoDeve()
{
    Ufficio &ufficio = *m_ufficio;
    ufficio.ilGiorno(u"08/04/2026");
    const QString morosi = ufficio.percorso(u"Morosi.xls"_s);
    ufficio.apre(u"Quote", u"frmQuoteMain", [&](Pilota &quote) {
        segnaIlMoroso(quote);
        // The next command asks where to save the workbook, so the path is queued first. ingiunge
        // reads the amounts from that file.
        ufficio.dialogo.scrivi(morosi);
        quote.premi(u"mnuStrumentiStampaUnione4");
        quote.premi(u"mnuStrumentiAssegna2");
    });
    // The flag belongs to the session, so it must be set after ilGiorno and is gone when the next
    // day opens a new one.
    ufficio.sessione().assistenza = true;
    nelleStampeMultiple(ufficio, [&](Pilota &unione) { ingiunge(ufficio, unione, morosi); });
    // The letter shows both amounts, 230,00 due and 115,00 still to pay, which come from the
    // workbook.
    CONTIENE(
        testoDelPdf(ricevutoDaLui(ufficio, u"Ultimo avviso")),
        QRegularExpression(u"NICOLÒ D'AMICO VIA PO 7.*08/04/2026.*anno 2026.*€ 230,00.*Da pagare € 115,00.*NERI"_s));

    ufficio.ilGiorno(u"09/04/2026");
    CONTIENE(mandaInConservazione(ufficio, u"08/04/2026"), u"D'AMICO NICOLÒ (Ravi 2) Ultimo avviso");
}

void TestStoria::vieneSospeso()
{
    Ufficio &ufficio = *m_ufficio;
    ufficio.ilGiorno(u"04/05/2026");
    const auto sospende = [](Pilota &delibera) {
        compila(delibera, {{u"datadelibera", u"28/04/2026"},
                           {u"datada", u"01/05/2026"},
                           {u"dataprot", u"04/05/2026"},
                           {u"numproto", u"4"},
                           {u"motivo", u"Quota non pagata"}});
        delibera.premi(u"conferma");
    };
    ufficio.apre(u"PraticheA", u"frm05", [&](Pilota &pratiche) {
        pratiche.quandoSiApre(u"frm00", sceglieIscritto(u"D'AMICO", u"frm09"_s, sospende));
        pratiche.premi(u"sospendi");
        // Read here and not at the end: protocolla and spedisce, called further down, accept only
        // their own messages and would fail on this one.
        ufficio.legge({u"Operazione terminata correttamente"});

        pratiche.quandoSiApre(u"frmDomandeAlbo", [&](Pilota &domande) {
            // The search uses the protocol number typed in the decision above, so the two must
            // stay equal. Row 0 is then his suspension.
            domande.scrivi(u"txtprotocollo", u"4");
            domande.premi(u"ButRicerca");
            domande.quandoSiApre(u"frm10", [&](Pilota &notifiche) { notifica(ufficio, notifiche); });
            domande.apriRiga(u"GrTable", 0);
        });
        pratiche.premi(u"stampnot");
    });
    CONTIENE(testoDelPdf(ricevutoDaLui(ufficio, u"Notifica della sospensione")),
             QRegularExpression(u"D'AMICO.*sospe.*01/05/2026"_s));
    // The suspension has changed the second member's state from IS to SO and left the first alone.
    QCOMPARE(ufficio.dati(u"SELECT cd_stato_attuale FROM ragioniere ORDER BY cd_matr"_s), u"IS | SO");
}
