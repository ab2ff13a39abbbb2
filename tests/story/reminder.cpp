#include "platform/documents/word_document.h"
#include "platform/mail/message.h"
#include "story/story.h"
#include "support/sample_pdf.h"

#include <QCryptographicHash>

namespace {

void protocollaPerLui(Ufficio &ufficio, Pilota &registro, const QString &lettera)
{
    registro.premi(u"cmdInserisce");
    registro.quandoSiApre(u"frmProtRicCorrispondente", [](Pilota &ricerca) {
        ricerca.premi(u"mnuRicercaA");
        ricerca.scrivi(u"txtRicerca", u"d'am");
        ricerca.apriRiga(u"grdRicerca", 0);
    });
    registro.premi(u"cmdCorrispondente");
    registro.quandoSiApre(u"frmAllegati", [&](Pilota &allegati) {
        ufficio.dialogo.scrivi(lettera);
        allegati.premi(u"cmdOK0");
    });
    registro.premi(u"cmdAllegati");
    protocolla(ufficio, registro, u"Sollecito della quota 2026", u"0000001"); // a new year
}

void spedisceAiMorosi(Ufficio &ufficio, Pilota &quote, const QString &lettera)
{
    quote.premi(u"ButRagMorosi");
    quote.quandoSiApre(u"frmetic", [&](Pilota &mezzo) {
        mezzo.scegli(u"optTipoSpedizione", u"Posta Elettronica Certificata");
        mezzo.quandoSiApre(u"frmVekMailFax", [&](Pilota &invio) {
            invio.spunta(u"chkAllegati");
            ufficio.dialogo.scrivi(lettera);
            invio.premi(u"cmdInserisci");
            spedisce(ufficio, invio, u"Sollecito della quota 2026");
        });
        mezzo.premi(u"butConferma");
    });
    quote.premi(u"ButEticTot");
}

void notifica(Ufficio &ufficio, Pilota &notifiche)
{
    notifiche.quandoSiApre(u"frmStampaLettere", [&](Pilota &lettera) {
        for (const char16_t *uscita : {u"chkProtocollo", u"chkVekMailFax", u"chkPEC"})
            lettera.spunta(uscita);
        lettera.quandoSiApre(u"frmProtRegistrazione", [&](Pilota &voce) {
            protocolla(ufficio, voce, u"Notifica della sospensione", u"0000002");
        });
        lettera.quandoSiApre(u"frmVekMailFax", [&](Pilota &invio) { spedisce(ufficio, invio, u"Sospensione"); });
        lettera.premi(u"cmdStampa");
    });
    notifiche.premi(u"stampa");
}

// The attachment of the only message that has gone out, which must have gone to him alone.
QByteArray ricevutoDaLui(Ufficio &ufficio)
{
    const auto ricevuti = ufficio.pec->ricevuti();
    if (ricevuti.size() != 1 || ricevuti.front().destinatari != QStringList{pecNicolo})
        throw Pilota::Impossibile(u"la PEC", u"non è andata a lui soltanto"_s);
    return Posta::Messaggio::leggi(ricevuti.front().eml).allegati.value(0).dati;
}

} // namespace

void TestStoria::vieneSollecitato()
{
    Ufficio &ufficio = *m_ufficio;
    ufficio.ilGiorno(u"16/03/2026");
    ufficio.apre(u"Quote", u"frmQuoteMain", [&](Pilota &quote) {
        quote.premi(u"ButRagMorosi");
        QCOMPARE(quote.colonna(u"grdMorosi", u"ImportoDaVersare"), {u"115,00"_s});
        quote.premi(u"cmdSeleziona1");
        ufficio.conferma(quote, u"mnuStrumentiStampaUnione0");
    });
    ufficio.legge({u"Vuoi aggiornare lo stato di avanzamento dei solleciti?"});
    const QString lettera = ufficio.percorso(u"Sollecito.docx"_s);
    QVERIFY(QFile::copy(ufficio.dialogo.documenti().value(0), lettera));
    CONTIENE(DocumentoWord(lettera).testo(),
             QRegularExpression(u"D'AMICO NICOLÒ VIA PO 7.*anno 2026.*€ 230,00.*Da pagare € 115,00.*NERI"_s));

    ufficio.apre(u"Protocollo", u"frmProtMenu", [&](Pilota &protocollo) {
        protocollo.quandoSiApre(u"frmProtRegistrazione",
                                [&](Pilota &registro) { protocollaPerLui(ufficio, registro, lettera); });
        protocollo.premi(u"cmdProtocolloOUT");
    });

    ufficio.apre(u"Quote", u"frmQuoteMain", [&](Pilota &quote) { spedisceAiMorosi(ufficio, quote, lettera); });
    QVERIFY(ricevutoDaLui(ufficio) == leggiFile(lettera));

    // What is preserved proves which letter he got.
    ufficio.ilGiorno(u"17/03/2026");
    const QByteArray impronta = QCryptographicHash::hash(leggiFile(lettera), QCryptographicHash::Sha256);
    CONTIENE(mandaInConservazione(ufficio, u"16/03/2026"), QString::fromLatin1(impronta.toHex().toUpper()));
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
        ufficio.legge({u"Operazione terminata correttamente"});

        pratiche.quandoSiApre(u"frmDomandeAlbo", [&](Pilota &domande) {
            domande.scrivi(u"txtprotocollo", u"4");
            domande.premi(u"ButRicerca");
            domande.quandoSiApre(u"frm10", [&](Pilota &notifiche) { notifica(ufficio, notifiche); });
            domande.apriRiga(u"GrTable", 0);
        });
        pratiche.premi(u"stampnot");
    });
    CONTIENE(testoDelPdf(ricevutoDaLui(ufficio)), QRegularExpression(u"D'AMICO.*sospe.*01/05/2026"_s));
    QCOMPARE(ufficio.dati(u"SELECT cd_stato_attuale FROM ragioniere ORDER BY cd_matr"_s), u"IS | SO");
}
