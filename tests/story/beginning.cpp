/*
 * Sets up the office that later chapters work in: an empty register, a first member with two
 * posts, a mail account and the protocol's settings. The chapters share m_ufficio, so what one
 * leaves in the register is where the next begins. A window's handler is registered before the
 * press that opens it, and answers to dialogues are queued before the questions come. Each step
 * ends by reading the program's messages with legge, which fails on any that was not expected.
 */
#include "core/empty_register.h"
#include "story/story.h"

void TestStoria::lUfficioApre()
{
    // Both fields get Ufficio::password because ilGiorno logs in with that constant, here and on
    // every later day.
    const auto primaPassword = [](Pilota &scelta) {
        compila(scelta, {{u"txtPwdNuova", Ufficio::password}, {u"txtPwdRipetuta", Ufficio::password}});
        scelta.premi(u"cmdPassword");
    };
    // The cod_ipa typed here comes back later: the index that reaches the preservation service is
    // expected to start with cpi_bo.
    const auto datiDellEnte = [](Pilota &ente) {
        compila(ente, {{u"ds_ind", u"VIA RIZZOLI 4"},
                       {u"cd_cap", u"40125"},
                       {u"ds_citta", u"BOLOGNA"},
                       {u"cd_sg_prov", u"BO"},
                       {u"cd_piva", u"07643520567"},
                       {u"cod_ipa", u"cpi_bo"}});
        ente.premi(u"cmdConferma");
    };
    // ilGiorno opens the register straight away, so the file must exist before it is called.
    creaRegistroVuoto(m_ufficio->registro(), Edizione::trova(Ufficio::edizione));
    m_ufficio->ilGiorno(u"09/01/2024", primaPassword, datiDellEnte);
}

void TestStoria::laPresidenteELaPrimaIscritta()
{
    Ufficio &ufficio = *m_ufficio;
    iscrive(ufficio, u"1", [](Pilota &domanda) {
        domanda.scegli(u"sesso", u"F");
        compila(domanda, {{u"icognome", u"neri"},
                          {u"inome", u"ada"},
                          {u"datanascita", u"12/04/1970"},
                          {u"cittanas", u"IMOLA"},
                          {u"provnas", u"BO"},
                          {u"naz", u"ITA"},
                          {u"viares", u"VIA EMILIA 1"},
                          {u"capres", u"40026"},
                          {u"cittares", u"IMOLA"},
                          {u"ProvRes", u"BO"}});
        domanda.premi(u"cmdCalcola");
    });
    annotaLaPec(ufficio, u"NERI", pecAda);
    // Each post is a new row, so the insert command is pressed again on every round.
    const auto elegge = [](Pilota &cariche) {
        for (const QString &carica : {u"Presidente"_s, u"Segretario"_s}) {
            cariche.premi(u"cmdInserisce");
            cariche.scegli(u"carica", carica);
            cariche.scrivi(u"dal", u"09/01/2024");
            cariche.premi(u"conferma");
        }
    };
    ufficio.apre(u"PraticheA", u"frm05", [&](Pilota &pratiche) {
        pratiche.quandoSiApre(u"frm00", sceglieIscritto(u"NERI", u"frmcaric"_s, elegge));
        pratiche.premi(u"Cmd_cariche");
    });
    // One message for each post. iscrive and annotaLaPec have already read their own, so nothing
    // of theirs is left over here.
    ufficio.legge({eseguita, eseguita});
}

void TestStoria::postaEProtocolloSiPreparano()
{
    Ufficio &ufficio = *m_ufficio;
    ufficio.apre(u"mnuSpedizione", u"frmVekMailFax", [&](Pilota &invio) {
        // The port is asked of the running test server, as a fixed number would not match it.
        invio.quandoSiApre(u"frmParametri9", [&](Pilota &account) {
            compila(account, {{u"txtEAccount", u"PEC del Collegio"},
                              {u"txtEmail", u"collegio@pec.example"},
                              {u"txtEServer", u"127.0.0.1"},
                              {u"mskEPorta", QString::number(ufficio.pec->porta())},
                              {u"txtEUtente", u"ordine"},
                              {u"txtEPassword", u"segreta"}});
            account.spunta(u"chkESSL");
            account.spunta(u"chkEPec");
            ufficio.conferma(account, u"cmdEConferma");
        });
        invio.premi(u"mnuAddEmailPec");
    });
    ufficio.legge({u"nessun account di posta", u"Confermi il salvataggio"});

    ufficio.apre(u"Protocollo", u"frmProtMenu", [&](Pilota &protocollo) {
        protocollo.quandoSiApre(u"frmProtStampa", [&](Pilota &stampe) {
            ufficio.dialogo.scrivi(u"apriti"_s); // the access code is chosen now
            ufficio.dialogo.scrivi(u"apriti"_s);
            // This must be registered before the key press below. CPIBO is the prefix that the
            // preserved package carries later, as in CPIBO_RGP_20260504.
            stampe.quandoSiApre(u"frmProtParametri", [&](Pilota &parametri) {
                parametri.scegli(u"optParam", u"Protocollo Informatico attivo - controllo base");
                compila(parametri, {{u"mskDataRGP", u"09/01/2024"},
                                    {u"txtIndirizzoSdC", ufficio.conservazione->indirizzo()},
                                    {u"txtUserNameSdC", u"ordine"},
                                    {u"txtPwdSoapSdC", u"segreta"},
                                    {u"txtCodClienteSdC", u"CL1"},
                                    {u"txtCodEnteSdC", u"CPIBO"},
                                    {u"txtCodRgpSdC", u"42"}});
                parametri.scegli(u"optFirmaSdC", u"Invio senza firma elettronica");
                parametri.premi(u"cmdSalvaSdC");
            });
            // The questions about the access code come only after this key press, so both answers,
            // which must be equal, are queued above it.
            stampe.tasto(Qt::Key_X, Qt::AltModifier);
        });
        protocollo.premi(u"cmdStampa0");
    });
    ufficio.legge({u"codice di accesso, sceglierne uno", u"Ripetere il codice"});
}
