/*
 * Checks what leaves the office after the suspension: the preserved register, the text file for
 * the tax registry, the spreadsheet of members and the data published online. The last chapter
 * goes the other way and brings a member's own change back into the register. All of them rest on
 * the dues, letters and suspension of earlier chapters, and the last also on the online database
 * that the one before it connects.
 */
#include "platform/sheets/sheet_reader.h"
#include "story/story.h"

namespace {

void sincronizza(Ufficio &ufficio, Pilota &servizio, QStringView esito)
{
    // Reading the messages empties the list, so that the check below sees only those of the
    // synchronisation.
    ufficio.dialogo.detti(); // it opens with what is waiting
    ufficio.conferma(servizio, u"mnuSincronizza");
    ufficio.legge({u"Confermi la sincronizzazione", esito});
}

} // namespace

void TestStoria::ilRegistroVaInConservazione()
{
    Ufficio &ufficio = *m_ufficio;
    ufficio.ilGiorno(u"05/05/2026");
    // The notification was entered on 04/05/2026, and its register can be made only on a later
    // day.
    const QString registro = mandaInConservazione(ufficio, u"04/05/2026");
    CONTIENE(registro, u"3 Uscita 04/05/2026 04/05/2026 D'AMICO NICOLÒ (Ravi 2) Notifica della sospensione SYSADM");
    QVERIFY(!registro.contains(u"Sollecito")); // that is another day's
    QCOMPARE(ufficio.conservazione->indici(), u"cpi_bo;RGP;04/05/2026;3;3");
    CONTIENE(ufficio.conservazione->ricevuto(), u"CPIBO_RGP_20260504 Files/RGP_20260504.pdf");
    // Each row is first number, last number and sent flag, by day. 15 December 2025 has entries 1
    // to 2; numbering restarts in 2026, where 16 March has 1, 8 April 2 and 4 May 3.
    QCOMPARE(ufficio.dati(u"SELECT prot_ini, prot_fin, fl_invio FROM prot_rgp ORDER BY dt_protocollo"_s),
             u"1;2;1 | 1;1;1 | 2;2;1 | 3;3;1");
}

void TestStoria::lAnagrafeTributariaSaDellaSospensione()
{
    Ufficio &ufficio = *m_ufficio;
    ufficio.ilGiorno(u"11/01/2027");
    const QString file = ufficio.percorso(u"anagrafe.txt"_s);
    ufficio.apre(u"mnuEsportazioneAnagTrib", u"frmVarAnagTrib", [&](Pilota &esportazione) {
        esportazione.scegli(u"cmbEsercizioAttivita", u"Assenza di informazioni");
        esportazione.scrivi(u"txtEmail", u"collegio@posta.example");
        ufficio.dialogo.scrivi(file);
        // Two questions get a yes: the export itself, and the copy in Excel format. The other two
        // messages only name the files written.
        ufficio.conferma(esportazione, u"cmdEsporta", 2);
    });
    ufficio.legge({u"Confermi l'esportazione", u"anagrafe.txt", u"in formato Excel?", u"anagrafe.xls"});
    const QStringList record = QString::fromLatin1(leggiFile(file)).split(u"\r\n"_s);
    // Records are joined with a bar that the pattern can't cross, so it matches only if exactly
    // one record has his code. In it come the registration, 01/12/2025, and then the suspension
    // from 01/05/2026 to 31/12/2026.
    CONTIENE(record.filter(codiceNicolo).join(u'|'), QRegularExpression(u"^[^|]*01122025.*0105202631122026[^|]*$"_s));
    // The start of the suspension must not show up in the other member's record.
    QCOMPARE(record.filter(u"01052026").size(), 1);
}

void TestStoria::loScaricoMostraLaSospensione()
{
    Ufficio &ufficio = *m_ufficio;
    const QString file = ufficio.percorso(u"iscritti.xls"_s);
    // No new day is started: this goes on in the session that is already open.
    ufficio.apre(u"Ravi", u"frmRicAlbo", [&](Pilota &albo) {
        albo.premi(u"optZ4");
        albo.premi(u"cmdRicerca");
        albo.quandoSiApre(u"frmUnloadData", [&](Pilota &scarico) {
            scarico.premi(u"cmdSelezionaTutto1");
            scarico.premi(u"optFile1");
            scarico.scrivi(u"txtNomeFile", file);
            scarico.premi(u"cmdAvvio");
        });
        albo.premi(u"cmdUnloadData");
    });
    ufficio.legge({u"Scarico dati completato"});
    const Foglio foglio = Foglio::leggi(file);
    QCOMPARE(foglio.righe.size(), 2u);
    QCOMPARE(foglio.testo(0, foglio.colonna(u"Cognome")), u"D'AMICO");
    QCOMPARE(foglio.data(0, foglio.colonna(u"Data Sospensione")), QDate(2026, 5, 1));
    // The member who was not suspended has an empty cell, which reads as a null date.
    QCOMPARE(foglio.data(1, foglio.colonna(u"Data Sospensione")), QDate());
}

void TestStoria::ilServizioInLineaLoRiceve()
{
    Ufficio &ufficio = *m_ufficio;
    // The maker's support ties the register to the service.
    m_inLinea.emplace(ufficio.sessione(), u"flgQuoteAttivaCaricamento"_s);
    ufficio.sessione().db.esegui(u"UPDATE collegio_provinciale SET CodiceCliente = 'BO1', IDCliente = 7"_s);

    // The program is started anew after the customer codes have been written to the register.
    ufficio.ilGiorno(u"18/01/2027");
    ufficio.apre(u"Sorvane", u"frmSorvane",
                 [&](Pilota &servizio) { sincronizza(ufficio, servizio, u"2 anagrafiche pubblicate"); });
    // The service gets whole euros, not cents: of 230 due the suspended member has paid 115 and
    // owes 115, while the other owes nothing.
    QCOMPARE(m_inLinea->leggi(u"SELECT Cognome, flgSospeso, ImportoSaldato, ImportoScoperto FROM Anagrafica a "
                              "JOIN AnagraficaQuota q ON q.IdAnagrafica = a.IDAnagrafica ORDER BY Cognome"_s),
             QStringList({u"D'AMICO;1;115;115"_s, u"NERI;0;230;0"_s}));
}

void TestStoria::unaSuaModificaTornaIndietro()
{
    Ufficio &ufficio = *m_ufficio;
    Database &sito = *m_inLinea->db;
    // This plays the member's part on the site. The flag marks his record as changed, and the
    // synchronisation then reports one variation.
    sito.esegui(u"UPDATE Anagrafica SET flgModificato = 1, email = 'nicolo@studio.example' WHERE CdMatr = 2"_s);
    sito.esegui(u"UPDATE Indirizzo SET Indirizzo = 'Via dell''Arco 12' WHERE CodTipoIndirizzo = 'R' "
                "AND IDAnagrafica IN (SELECT IDAnagrafica FROM Anagrafica WHERE CdMatr = 2)"_s);

    ufficio.ilGiorno(u"25/01/2027");
    ufficio.apre(u"Sorvane", u"frmSorvane", [&](Pilota &servizio) {
        sincronizza(ufficio, servizio, u"1 variazioni anagrafiche importate");
        servizio.apriRiga(u"dbgElenco", 0);
        // What the office has published comes back unchanged: only his two changes are differences.
        QCOMPARE(servizio.colonna(u"dbgScheda", u"Web"),
                 QStringList({u"nicolo@studio.example"_s, u"VIA DELL'ARCO 12"_s}));
        // Three yeses: the update itself, the change of residence and the email address.
        ufficio.conferma(servizio, u"cmdAggiorna", 3);
        ufficio.legge({u"Confermi l'aggiornamento", u"variazione di indirizzo della residenza", u"indirizzo email"});
        // The accepted change is published again, which is why the flags below are back to 0 on
        // both sides.
        sincronizza(ufficio, servizio, u"1 anagrafiche pubblicate");
    });
    // The address is stored in capitals though the site had it in mixed case; the email keeps its
    // small letters. The first member's row is untouched.
    QCOMPARE(ufficio.dati(u"SELECT ds_ind_res, ds_internet, fl_web FROM ragioniere ORDER BY cd_matr"_s),
             u"VIA EMILIA 1;Null;0 | VIA DELL'ARCO 12;nicolo@studio.example;0");
    QCOMPARE(m_inLinea->leggi(u"SELECT flgModificato, flgModifichePendenti FROM Anagrafica WHERE CdMatr = 2"_s),
             {u"0;0"_s});
}
