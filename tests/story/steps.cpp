/*
 * Gathers the steps that several chapters share, from picking a member to sending a day's protocol
 * to preservation. Some open their windows themselves through Ufficio::apre; compila, protocolla
 * and spedisce work in a window that the caller has already reached. Most read the messages they
 * cause, so a caller must have read its own before and finds none of theirs after.
 */
#include "story/steps.h"

#include "platform/values/format.h"
#include "support/sample_pdf.h"

void compila(Pilota &finestra, std::initializer_list<std::pair<Pilota::Nome, QStringView>> campi)
{
    // Fields are written in the order given.
    for (const auto &[nome, testo] : campi)
        finestra.scrivi(nome, testo);
}

Azioni sceglieIscritto(QStringView cognome, const QString &finestra, const Azioni &azioni)
{
    // The action runs later, when the picker opens, so it keeps copies of its arguments. The
    // surname is only a view, whose text must last until then.
    return [=](Pilota &scelta) {
        scelta.scrivi(u"TxtCognome", cognome);
        scelta.premi(u"cmdRicerca");
        // Exactly one match is required, since row 0 is opened without looking at it again.
        QCOMPARE(scelta.righe(u"GrTable"), 1);
        if (!finestra.isEmpty())
            scelta.quandoSiApre(finestra, azioni);
        scelta.apriRiga(u"GrTable", 0);
    };
}

void iscrive(Ufficio &ufficio, QStringView protocollo, const Azioni &domanda)
{
    // Today comes from the scripted clock, so the dates follow the day given to ilGiorno.
    const QString oggi = testoData(ufficio.dialogo.oggi());
    ufficio.apre(u"PraticheA", u"frm05", [&](Pilota &pratiche) {
        pratiche.quandoSiApre(u"frm06", [&](Pilota &modulo) {
            // The caller's part comes first; the court, dates and number common to all
            // applications are added before the form is confirmed.
            domanda(modulo);
            modulo.scegli(u"ctribunale", u"BOLOGNA");
            compila(modulo, {{u"datainvio", oggi}, {u"dataprot", oggi}, {u"numproto", protocollo}});
            modulo.premi(u"conferma");
        });
        pratiche.premi(u"domiscr");
        ufficio.legge({eseguita});

        // Approval is a second pass: the application just filed is opened from the list, and the
        // decision gets the same date.
        pratiche.quandoSiApre(u"frmDomandeAlbo", [&](Pilota &domande) {
            domande.quandoSiApre(u"frmistr", [&](Pilota &delibera) {
                delibera.scrivi(u"delibera", oggi);
                delibera.premi(u"conferma");
            });
            domande.apriRiga(u"GrTable", 0);
        });
        pratiche.premi(u"iscralbo");
        ufficio.legge({eseguita});
    });
}

void annotaLaPec(Ufficio &ufficio, QStringView cognome, const QString &indirizzo)
{
    ufficio.apre(u"Ravi", u"frmRicAlbo", [&](Pilota &albo) {
        albo.scrivi(u"TxtCognome", cognome);
        albo.premi(u"cmdRicerca");
        albo.quandoSiApre(u"frm01", [&](Pilota &scheda) {
            scheda.quandoSiApre(u"frm15", [&](Pilota &recapiti) {
                recapiti.premi(u"modi");
                recapiti.scrivi(u"pLegalMail", indirizzo);
                recapiti.scegli(u"fl_spedizione", u"Email");
                // The answer to the question about registering the variation, queued before the
                // confirmation that brings it up. No variation is wanted here.
                ufficio.dialogo.rispondi(Risposta::No);
                recapiti.premi(u"Conferma");
            });
            scheda.premi(u"Command3D1");
        });
        albo.apriRiga(u"dbgElenco", 0);
    });
    ufficio.legge({u"Vuoi registrare la var", eseguita});
}

void nelleStampeMultiple(Ufficio &ufficio, const Azioni &azioni)
{
    ufficio.apre(u"Ravi", u"frmRicAlbo", [&](Pilota &albo) {
        // No surname is typed, so the search finds all members.
        albo.premi(u"cmdRicerca");
        albo.quandoSiApre(u"frmStampeMultiple", azioni);
        albo.premi(u"cmdStampeMultiple");
    });
}

void protocolla(Ufficio &ufficio, Pilota &voce, QStringView oggetto)
{
    voce.scrivi(u"sf_txtNote", oggetto);
    // Takes the first topic on offer. The handler must be in place before cmdContenuti opens the
    // window.
    voce.quandoSiApre(u"frmProtSelContenuti", [](Pilota &argomenti) { argomenti.apriRiga(u"lstContenutiDisp", 0); });
    voce.premi(u"cmdContenuti");
    ufficio.conferma(voce, u"cmdConferma");
    ufficio.legge({u"Confermi"});
}

void spedisce(Ufficio &ufficio, Pilota &invio, QStringView oggetto)
{
    compila(invio, {{u"txtOggetto", oggetto}, {u"txtMessaggio", u"Veda la lettera allegata."}});
    invio.premi(u"cmdInvia");
    ufficio.legge({u"Invio eseguito. Destinatari: "});
    // Once the messages are sent, nobody may be left in the list.
    QCOMPARE(invio.righe(u"dbgElenco"), 0);
}

QString mandaInConservazione(Ufficio &ufficio, QStringView giorno)
{
    ufficio.apre(u"Protocollo", u"frmProtMenu", [&](Pilota &protocollo) {
        // Two yeses, matching the two messages read below: the first names the day, the second
        // asks whether to send the register.
        protocollo.quandoSiApre(u"frmProtStampa",
                                [&](Pilota &registri) { ufficio.conferma(registri, u"cmdNuovoRGP", 2); });
        protocollo.premi(u"mnuGiornaliero");
    });
    ufficio.legge({giorno, u"Vuoi inviare il registro"});
    const QByteArray conservato = ufficio.conservazione->documento();
    // What the service has received must be the very document that the program showed to the user,
    // compared byte by byte, before its words are returned.
    if (conservato != leggiFile(ufficio.dialogo.documenti().value(0)))
        throw Pilota::Impossibile(u"la conservazione", u"non ha ricevuto il registro che è stato mostrato"_s);
    return testoDelPdf(conservato);
}
