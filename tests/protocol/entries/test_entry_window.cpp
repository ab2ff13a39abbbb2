#include "core/users.h"
#include "office.h"
#include "platform/database/presence.h"
#include "platform/values/files.h"
#include "protocol/documents/last_entry.h"
#include "protocol/service/attachments.h"
#include "protocol/service/entry.h"
#include "protocol/service/numbering.h"
#include "protocol/service/page_images.h"
#include "protocol/service/requests.h"
#include "support/flashes.h"
#include "support/test_entries.h"
#include "support/test_main.h"
#include "support/wrong_clock.h"
#include "ui/grid.h"

using namespace Protocollo;

namespace {

void scriviLettera(Ufficio &ufficio, Pilota &finestra, const Corrispondente &parte)
{
    finestra.premi(u"cmdInserisce");
    finestra.scrivi(u"sf_txtNote", u"A");
    finestra.premi(u"cmdContenuti");
    ufficio.scegli(finestra, parte);
}

QString numeriCercati(Pilota &finestra)
{
    return QStringList{finestra.testo(u"mskAnnoProtDal"), finestra.testo(u"mskAnnoProtAl"),
                       finestra.testo(u"mskIdProtDal"), finestra.testo(u"mskIdProtAl")}
        .join(u' ');
}

} // namespace

class TestEntryWindow : public QObject
{
    Q_OBJECT

private slots:
    void lettersAreRegisteredChangedAndFoundAgain()
    {
        Ufficio ufficio;
        ufficio.db.esegui(u"INSERT INTO prot_liste (id, descr) VALUES (1, 'Consiglio')"_s);
        ufficio.db.esegui(u"INSERT INTO prot_lista_componenti (id, tipo_componente, id_componente) "
                          "VALUES (1, 'A', ?), (1, 'A', ?), (1, 'C', 1)"_s,
                          ufficio.rossi, ufficio.verdi);
        const auto ingresso = ufficio.apri(u"IN"_s);
        scriviLettera(ufficio, *ingresso, {u"A"_s, ufficio.rossi});
        QCOMPARE(ufficio.conferma(*ingresso), u"Inserito protocollo 0000042");
        QCOMPARE(ingresso->colonna(u"grdCorrispondenti", u"id_prot"), QStringList{u"0000042"_s});

        const auto uscita = ufficio.apri(u"OUT"_s);
        scriviLettera(ufficio, *uscita, {u"L"_s, 1});
        QCOMPARE(uscita->righe(u"grdMittDest"), 3);
        QCOMPARE(ufficio.conferma(*uscita), u"Inserito protocollo 0000043");
        QCOMPARE(ufficio.leggi(u"SELECT id_lista FROM prot_sviluppo_liste WHERE id_prot = 43"_s).size(), 3);

        uscita->premi(u"cmdModifica");
        QVERIFY(!uscita->attivo(u"cmdCorrispondente"));
        uscita->scrivi(u"sf_txtNote", u"B");
        QCOMPARE(ufficio.conferma(*uscita), u"Confermi le modifiche apportate?");
        uscita->premi(u"cmdInfo");
        QCOMPARE(uscita->colonna(u"grdModifiche", u"modifica"), QStringList{u"Oggetto: sostituito [A] con [B]"_s});
        QCOMPARE(uscita->colonna(u"grdAttivita", u"attivita").value(1), u"Attivato modifica del protocollo");

        Pilota scheda(ufficio.sessione, u"frm01", {.classe = u"C"_s, .cdMatr = ufficio.rossi});
        for (const auto &[pulsante, numero] : {std::pair(u"cmdProt0"_s, u"0000042"_s), {u"cmdProt1"_s, u"0000043"_s}}) {
            QStringList trovati;
            scheda.quandoSiApre(u"frmProtRegistrazione", [&](Pilota &sue) {
                trovati = sue.colonna(u"grdCorrispondenti", u"id_prot");
                QVERIFY(!sue.visibile(u"cmdInserisce") && !sue.visibile(u"cmdModifica"));
            });
            scheda.premi(pulsante);
            QCOMPARE(trovati, QStringList{numero});
        }
    }

    void theOfficesOwnFieldIsShownWhereItHasACaption()
    {
        Ufficio ufficio;
        for (const auto &[valore, etichetta] : {std::pair(u" Pratica "_s, u"Pratica"_s), {u" "_s, QString()}}) {
            ufficio.impostazioni.imposta(Impostazioni::ProtocolloCampoPersonalizzato, valore);
            const auto finestra = ufficio.apri(u"OUT"_s);
            finestra->apriRiga(u"grdCorrispondenti", 0);
            QCOMPARE(finestra->visibile(u"sf_mskCustom"), !etichetta.isEmpty());
            QCOMPARE(etichettaDi(finestra->trova(u"sf_mskCustom"))->text(), etichetta);
        }
    }

    void theListIsSortedByNamesThatItHadNotRead()
    {
        Ufficio ufficio;
        for (const auto &[numero, iscritto] : {std::pair(42, ufficio.verdi), {43, ufficio.rossi}})
            registra(ufficio, {2026, 0, numero, u"OUT"_s},
                     {{u"tipo_corrispondente"_s, u"A"_s}, {u"id_corrispondente"_s, iscritto}});
        const auto finestra = ufficio.apri(u"OUT"_s);
        const auto iniziali = [&] {
            QString lettere;
            for (const QString &nome : finestra->colonna(u"grdCorrispondenti", u"denominazione"))
                lettere += nome.left(1);
            return lettere;
        };
        QCOMPARE(iniziali(), u"RVC");
        auto *griglia = finestra->trova<Griglia>(u"grdCorrispondenti");
        griglia->sortByColumn(griglia->modello()->colonna(u"denominazione"), Qt::AscendingOrder);
        QCOMPARE(iniziali(), u"CRV");
        QCOMPARE(griglia->corrente()->intero(u"id_prot"), 43);
    }

    void anotherWorkstationKeepsHimOutAndHeLosesNothing()
    {
        Ufficio ufficio;
        Database altra(ufficio.db.percorso());
        const auto finestra = ufficio.apri(u"OUT"_s);
        {
            const BloccoRecord voce(altra, u"prot_registrazione"_s, chiaveBlocco({2026, 0, 41, u"OUT"_s}));
            finestra->premi(u"cmdModifica");
            QVERIFY(ufficio.detto().contains(u"in uso"));
            const BloccoNumerazione numeri(altra);
            scriviLettera(ufficio, *finestra, {u"C"_s, 1});
            QVERIFY(ufficio.conferma(*finestra).startsWith(u"Un altro utente ha bloccato"));
        }
        ufficio.dialogo.rispondi(Risposta::No);
        finestra->chiudi();
        QCOMPARE(ufficio.detto(), u"Vuoi annullare l'inserimento del protocollo?");
        QCOMPARE(finestra->testo(u"sf_txtNote"), u"A");

        // What he adds right after the insertion is no change.
        QVERIFY(!finestra->visibile(u"lblAperto"));
        QCOMPARE(ufficio.conferma(*finestra, u"cmdConfermaContinua"_s), u"Inserito protocollo 0000042");
        QCOMPARE(finestra->testo(u"lblAperto"), u"Modifica del protocollo 0000042/2026, già registrato"_s);
        finestra->scrivi(u"sf_txtNote", u"B");
        ufficio.dialogo.rispondi(Risposta::No); // that was the next letter's
        finestra->premi(u"cmdConferma");
        QVERIFY(ufficio.detto().contains(u"cambia da «A» in «B»"));
        QCOMPARE(ufficio.dialogo.predefinita(), Risposta::No);
        QCOMPARE(ufficio.leggi(u"SELECT note FROM prot_registrazione WHERE id_prot = 42"_s), QStringList{u"A"_s});
        ufficio.conferma(*finestra);
        QCOMPARE(ufficio.leggi(u"SELECT note FROM prot_registrazione WHERE id_prot = 42"_s), QStringList{u"B"_s});
        QVERIFY(ufficio.leggi(u"SELECT 1 FROM prot_reg_mod"_s).isEmpty());
    }

    void aLockedDateFollowsTheClockAndAWrongOneCanBeTyped()
    {
        Ufficio ufficio;
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloInformatico, 2);
        const auto finestra = ufficio.apri(u"OUT"_s);
        scriviLettera(ufficio, *finestra, {u"C"_s, 1});
        QVERIFY(!finestra->attivo(u"so_mskDataProt"));
        ufficio.dialogo.impostaAdesso(QDateTime(QDate(2026, 3, 17), QTime(0, 5)));
        ufficio.db.esegui(u"INSERT INTO prot_rgp (dt_protocollo) VALUES ('2026-03-16')"_s);
        ufficio.dialogo.rispondi(Risposta::No); // it was sent the day before
        finestra->premi(u"cmdConferma");
        QCOMPARE(finestra->testo(u"so_mskDataProt"), u"17/03/2026");
        ufficio.dialogo.rispondi(Risposta::Si);
        QCOMPARE(ufficio.conferma(*finestra), u"Inserito protocollo 0000042");
        QCOMPARE(finestra->cella(u"grdCorrispondenti", 0, u"dt_protocollo"), u"17/03/2026");

        for (const auto &[data, scrivibile] : {std::pair(u"2026-03-17"_s, false), {u"2026-05-17"_s, true}}) {
            ufficio.db.esegui(u"UPDATE prot_registrazione SET dt_protocollo = ? WHERE id_prot = 42"_s, data);
            const auto altra = ufficio.apri(u"OUT"_s);
            altra->premi(u"cmdModifica");
            QCOMPARE(altra->attivo(u"so_mskDataProt"), scrivibile);
            if (scrivibile)
                altra->scrivi(u"so_mskDataProt", u"17/03/2026");
            ufficio.dialogo.rispondi(Risposta::Si);
            QCOMPARE(ufficio.conferma(*altra), u"Confermi le modifiche apportate?");
        }
        QCOMPARE(ufficio.leggi(u"SELECT dt_protocollo FROM prot_registrazione WHERE id_prot = 42"_s),
                 QStringList{u"2026-03-17"_s});
    }

    void theLastEntryIsNotDeletedWhileItIsModified()
    {
        Ufficio ufficio;
        const Sequenza sequenza{.anno = 2026};
        Database altra(ufficio.db.percorso());
        const BloccoRecord voce(altra, u"prot_registrazione"_s, chiaveBlocco({2026, 0, 41, u"OUT"_s}));
        const Ultimo ultimo = CercaUltimo(ufficio.sessione, sequenza).value();
        QVERIFY(rifiutoDi([&] { eliminaUltimo(ufficio.sessione, sequenza, ultimo); }).contains(u"in uso"));
        QCOMPARE(NewIdProt(ufficio.sessione, 2026, 0, u"IN"_s), 42);
    }

    void aTraineesLetterDatesHisApplicationForTheExam()
    {
        Ufficio ufficio;
        ufficio.sessione.collegio.codiceCliente = u"TAR-VO"_s;
        ufficio.db.eseguiTutti(
            u"INSERT INTO praticante (cd_matr, ds_cognome) VALUES (7, 'NERI');"
            "INSERT INTO esami_abilitazione (ID, DataOrdinanza, DataEsame) VALUES (1, '2025-03-01', '2025-10-20'), "
            "(2, '2026-03-01', '2026-10-20');"
            "INSERT INTO esami_abilitazione_praticanti (ID_esami_abilitazione, cd_matr) VALUES (1, 7), (2, 7), (2, 8)"_s);
        const auto finestra = ufficio.apri(u"IN"_s);
        for (const auto &[data, esito] :
             {std::pair(u"10/03/2026"_s, u"effettuato correttamente"_s), {u"10/02/2026"_s, u"NON riuscito"_s}}) {
            scriviLettera(ufficio, *finestra, {u"P"_s, 7});
            QVERIFY(!finestra->attivo(u"chkEsame"));
            finestra->premi(u"optTipoCorr3");
            finestra->spunta(u"chkEsame");
            finestra->scrivi(u"sf_mskDataRifer", data);
            ufficio.dialogo.rispondi(Risposta::Si);
            finestra->premi(u"cmdConferma");
            QCOMPARE(ufficio.dialogo.detti().filter(esito).size(), 1);
        }
        QCOMPARE(ufficio.leggi(u"SELECT dt_invio_richiesta FROM esami_abilitazione_praticanti "
                               "ORDER BY ID_esami_abilitazione, cd_matr"_s),
                 QStringList({QString(), u"2026-03-10"_s, QString()}));
    }

    void pagesStoredUnderJanuaryAreFound()
    {
        Ufficio ufficio;
        ufficio.impostazioni.imposta(Impostazioni::AnnoProtocolloNumerazioneUnica, 2026);
        cVekscan sue(ufficio.sessione, {2026, 1, 41, u"OUT"_s});
        cVekscan altrui(ufficio.sessione, {2026, 1, 410, u"OUT"_s});
        for (cVekscan *pagine : {&sue, &sue, &altrui})
            pagine->aggiungi(QImage(5, 5, QImage::Format_Mono));
        const auto finestra = ufficio.apri(u"OUT"_s);
        finestra->apriRiga(u"grdCorrispondenti", 0);
        finestra->quandoSiApre(u"frmPagine");
        finestra->premi(u"cmdImmagine");
        QCOMPARE(finestra->testo(u"cmdImmagine"), u"Immagine (2)");
        QCOMPARE(altrui.NumPagine(), 1);
        QCOMPARE(ufficio.leggi(u"SELECT Image FROM prot_registrazione"_s), QStringList{u"1"_s});
    }

    void itOpensOnAPracticeOrANumber()
    {
        Ufficio ufficio;
        registra(ufficio, {2025, 0, 41, u"OUT"_s}, {{u"note"_s, u"vecchia"_s}});
        registra(ufficio, {2026, 0, 42, u"OUT"_s},
                 {{u"note"_s, u"a tutti"_s}, {u"tipo_corrispondente"_s, u"L"_s}, {u"id_corrispondente"_s, -1}});
        ufficio.db.esegui(u"INSERT INTO prot_sviluppo_liste VALUES (2026, 0, 42, -1, 'C', 1)"_s);
        const auto oggetti = [&](const QString &classe, const RichiestaProtocollo &richiesta) {
            Pilota finestra(ufficio.sessione, u"frmProtRegistrazione",
                            {.operazione = u"OUT"_s, .classe = classe, .dati = richiesta});
            return finestra.aperta() ? finestra.colonna(u"grdCorrispondenti", u"Nota") : QStringList{ufficio.detto()};
        };
        QCOMPARE(oggetti({}, {.anno = 2025, .numero = 41}), QStringList{u"vecchia"_s});
        const QStringList suoi{u"a tutti"_s, QString()};
        QCOMPARE(oggetti(u"A"_s, {u"80000000001"_s, u"01234567890"_s}), suoi); // known by his VAT number alone
        ufficio.db.esegui(u"UPDATE prot_corrispondenti SET cd_fiscale = '80000000001'"_s);
        QCOMPARE(oggetti(u"A"_s, {u"80000000001"_s}), suoi);
        QVERIFY(oggetti(u"A"_s, {u"80000000002"_s}).value(0).contains(u"nessun corrispondente"));
        ufficio.db.esegui(u"INSERT INTO prot_corrispondenti (id, denominazione, cd_partita_iva) "
                          "VALUES (2, 'ALTRO', '01234567890')"_s);
        QVERIFY(oggetti(u"A"_s, {u"80000000001"_s, u"01234567890"_s}).value(0).contains(u"troppi corrispondenti"));
    }

    void membersThatTwoListsShareAreRefusedOnce()
    {
        Ufficio ufficio;
        ufficio.db.esegui(u"INSERT INTO prot_liste (id, descr) VALUES (1, 'Consiglio'), (2, 'Tutti')"_s);
        ufficio.db.esegui(u"INSERT INTO prot_lista_componenti (id, tipo_componente, id_componente) VALUES "
                          "(1, 'A', ?1), (1, 'C', 1), (2, 'A', ?1), (2, 'C', 1), (2, 'P', 77)"_s,
                          ufficio.rossi);
        const auto finestra = ufficio.apri(u"OUT"_s);
        finestra->premi(u"cmdInserisce");
        finestra->spunta(u"chkListaManuale");
        ufficio.scegli(*finestra, {u"L"_s, 1});
        ufficio.scegli(*finestra, {u"L"_s, 2});
        QCOMPARE(ufficio.dialogo.detti().filter(u"già presente nella lista"_s).size(), 1);
        QStringList nomi = finestra->voci(u"grdMittDest");
        nomi.sort();
        QCOMPARE(nomi, QStringList({MittDest().denominazione, u"COMUNE"_s,
                                    LeggiMittDest(ufficio.sessione, {u"A"_s, ufficio.rossi}).denominazione}));
    }

    void codesOpenThePartyAndTheNumber()
    {
        Ufficio ufficio;
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloCodiceModificaCorrispondente, u"uno"_s);
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloCodiceArretrato, u"due"_s);
        const auto finestra = ufficio.apri(u"OUT"_s);
        finestra->premi(u"cmdModifica");
        for (const QString &codice : {u""_s, u"due"_s, u"uno"_s}) {
            ufficio.dialogo.scrivi(codice);
            finestra->premi(u"cmdModificaAnagrafica");
            QCOMPARE(finestra->attivo(u"cmdCorrispondente"), codice == u"uno");
        }
        finestra->spunta(u"chkListaManuale");
        ufficio.scegli(*finestra, {u"C"_s, 1});
        QVERIFY(ufficio.detto().contains(u"già presente nella lista"));
        ufficio.dialogo.rispondi(Risposta::Si);
        finestra->tasto(Qt::Key_Escape);

        ufficio.dialogo.scrivi(u"due"_s);
        finestra->premi(u"cmdRecupero");
        scriviLettera(ufficio, *finestra, {u"C"_s, 1});
        finestra->scrivi(u"v_lblProt", u"40");
        ufficio.dialogo.rispondi(Risposta::Si); // already preserved
        ufficio.dialogo.rispondi(Risposta::Si); // no entry 39
        QCOMPARE(ufficio.conferma(*finestra), u"Inserito protocollo 0000040");
    }

    void numbersLostInARestoreAreTypedInEveryOffice()
    {
        Ufficio ufficio;
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloInformatico, 0);
        ufficio.impostazioni.imposta(Impostazioni::DataProtocolloInformatico, QDate());
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloCodiceArretrato, u"due"_s);
        const auto finestra = ufficio.apri(u"IN"_s);
        finestra->premi(u"cmdRecupero");
        QVERIFY(ufficio.detto().contains(u"non è attivo"));

        ufficio.db.esegui(u"INSERT INTO VekGenerali (Nome, Valore) VALUES ('ProtocolloRipristino 2026/0/IN', '43')"_s);
        scriviLettera(ufficio, *finestra, {u"C"_s, 1});
        ufficio.dialogo.scrivi(u"44"_s);
        QCOMPARE(ufficio.conferma(*finestra), u"Inserito protocollo 0000044");
        ufficio.dialogo.scrivi(u"due"_s);
        finestra->premi(u"cmdRecupero");
        scriviLettera(ufficio, *finestra, {u"C"_s, 1});
        finestra->scrivi(u"v_lblProt", u"42");
        ufficio.dialogo.rispondi(Risposta::Si); // not the next one
        QCOMPARE(ufficio.conferma(*finestra), u"Inserito protocollo 0000042");
    }

    void anAdministratorChoosesTheFirstCode()
    {
        Ufficio ufficio;
        const auto recupera = [&](const QStringList &codici) {
            for (const QString &codice : codici)
                ufficio.dialogo.scrivi(codice);
            ufficio.apri(u"OUT"_s)->premi(u"cmdRecupero");
            return ufficio.detto();
        };
        ufficio.sessione.utente.livello = u"2"_s;
        QVERIFY(recupera({}).contains(u"Lo sceglie un amministratore"));
        ufficio.sessione.utente.livello = u"1"_s;
        QVERIFY(recupera({u"nuovo"_s, u"altro"_s}).contains(u"non coincidono"));
        QVERIFY(recupera({u"nuovo"_s, u"nuovo"_s}).contains(u"attivato"));
        QVERIFY(recupera({u"altro"_s}).contains(u"Il codice è sbagliato!"));
        QVERIFY(recupera({u"nuovo"_s}).contains(u"attivato"));
    }

    void anEntryIsAnnulledAnnotatedAndStamped()
    {
        Ufficio ufficio;
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloAnnotazioniExt, 3);
        ufficio.sessione.collegio.codiceIpa = u"cpi_bo"_s;
        ufficio.db.esegui(u"UPDATE collegio_provinciale SET legalmail = 'ordine@pec.it'"_s);
        Utenti::crea(ufficio.db, ufficio.sessione.edizione, {u"LUCIA"_s, u"2"_s}, u"segreta12"_s);
        const auto finestra = ufficio.apri(u"OUT"_s);
        ufficio.dialogo.scrivi(u"doppio"_s);
        ufficio.conferma(*finestra, u"cmdAnnullaProt"_s);
        QCOMPARE(finestra->cella(u"grdCorrispondenti", 0, u"annullato"), u"Sì");
        QVERIFY(finestra->cella(u"grdCorrispondenti", 0, u"id_prot").endsWith(u" annullato")); // at first sight
        ufficio.conferma(*finestra, u"cmdAnnullaProt"_s);
        QCOMPARE(ufficio.leggi(u"SELECT modifica FROM prot_reg_mod"_s),
                 QStringList({u"PROTOCOLLO  ANNULLATO: doppio"_s, u"PROTOCOLLO  RIATTIVATO"_s}));

        finestra->quandoSiApre(u"panAN", [](Pilota &note) {
            note.scrivi(u"sf_txtAnnotazioniExt_Bis", u"Urgente");
            note.segna(u"sf_lstUtenti", int(note.voci(u"sf_lstUtenti").indexOf(u"LUCIA")));
            note.premi(u"cmdConfermaAN");
        });
        finestra->premi(u"cmdAN");
        QCOMPARE(finestra->testo(u"sf_txtAnnotazioniExt"), u"Urgente");

        finestra->premi(u"cmdSegnatura");
        QCOMPARE(ufficio.detto(), u"Segnatura generata correttamente");
        QVERIFY(!finestra->attivo(u"cmdSegnatura"));
        const cDocumento documento(ufficio.sessione, {2026, 0, 41, u"OUT"_s});
        const QByteArray xml = leggiFile(documento.allegato(u"Segnatura_20260316_103000_41.xml"_s).FullPathName);
        QVERIFY(xml.contains("<CodiceAOO/><NumeroRegistrazione>0000041</NumeroRegistrazione>"));
        QVERIFY(xml.contains("<Destinazione><IndirizzoTelematico tipo=\"smtp\">comune@pec.it<"));

        ufficio.sessione.utente.codice = u"LUCIA"_s;
        ufficio.dialogo.rispondi(Risposta::Si);
        Pilota sua(ufficio.sessione, u"frmProtRegistrazione",
                   {.operazione = u"OUT"_s, .dati = RichiestaProtocollo{.nuoveNotifiche = true}});
        QCOMPARE(sua.testo(u"datProtRegistrazioneTab"), u" 1 di 1 (Filtrato)");
        sua.apriRiga(u"grdCorrispondenti", 0);
        QCOMPARE(ufficio.leggi(u"SELECT cd_notifica FROM prot_reg_att WHERE cd_notifica <> ''"_s), QStringList{u"L"_s});
    }

    void theDailyRegisterStopsTheStampFileButNoAnnulment()
    {
        Ufficio ufficio;
        ufficio.db.esegui(u"UPDATE collegio_provinciale SET legalmail = 'ordine@pec.it'"_s);
        ufficio.sessione.collegio.codiceIpa = u"ord_bo"_s;
        ufficio.db.esegui(u"INSERT INTO prot_rgp (dt_protocollo) VALUES ('2026-03-16')"_s);
        const auto finestra = ufficio.apri(u"OUT"_s);
        finestra->apriRiga(u"grdCorrispondenti", 0);
        finestra->premi(u"cmdSegnatura");
        QVERIFY(ufficio.detto().contains(u"invio del registro giornaliero"));
        QVERIFY(cDocumento(ufficio.sessione, {2026, 0, 41, u"OUT"_s}).allegati().empty());
        ufficio.dialogo.scrivi(u"doppio"_s);
        ufficio.conferma(*finestra, u"cmdAnnullaProt"_s);
        QCOMPARE(ufficio.leggi(u"SELECT modifica FROM prot_reg_mod"_s),
                 QStringList{u"PROTOCOLLO  ANNULLATO: doppio"_s});
    }

    void whoIsNotifiedReadsTheEntry_data()
    {
        QTest::addColumn<QString>("tipo");
        QTest::addColumn<int>("sicurezza");
        QTest::newRow("an internal entry") << u"INT"_s << 0;
        QTest::newRow("who sees his workflows") << u"OUT"_s << 2;
    }
    void whoIsNotifiedReadsTheEntry()
    {
        QFETCH(QString, tipo);
        QFETCH(int, sicurezza);
        Ufficio ufficio;
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloAnnotazioniExt, 2);
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloSicurezza, sicurezza);
        registra(ufficio, {2026, 0, 41, u"INT"_s}, {{u"tipo_corrispondente"_s, u"C"_s}, {u"id_corrispondente"_s, 1}});
        AltraPostazione altra(ufficio);
        const auto finestra = ufficio.apri(tipo);
        finestra->quandoSiApre(u"panAN", [](Pilota &note) {
            note.segna(u"sf_lstUtenti", int(note.voci(u"sf_lstUtenti").indexOf(u"LUCIA")));
            note.premi(u"cmdConfermaAN");
        });
        finestra->premi(u"cmdAN");

        Pilota menu(altra.sessione, u"frmProtMenu");
        QVERIFY(menu.testo(u"lblNotifiche").startsWith(u"Nuove notifiche (1) presenti sul protocollo "));
        menu.quandoSiApre(u"frmProtRegistrazione", [](Pilota &registro) {
            QCOMPARE(registro.testo(u"datProtRegistrazioneTab"), u" 1 di 1 (Filtrato)");
            registro.apriRiga(u"grdCorrispondenti", 0);
        });
        altra.dialogo.rispondi(Risposta::Si);
        menu.premi(u"cmdProtocollo"_s + tipo);
        QVERIFY(!menu.visibile(u"lblNotifiche"));
        menu.quandoSiApre(u"frmProtRegistrazione", [&](Pilota &registro) {
            QCOMPARE(registro.righe(u"grdCorrispondenti"), 1);
            QCOMPARE(registro.attivo(u"cmdModifica"), sicurezza == 0); // else he only reads it
        });
        menu.premi(u"cmdProtocollo"_s + tipo);
    }

    // Nor does it count among those that he has still to view.
    void aNotificationDoesNotOutweighTheOtherLimits_data()
    {
        QTest::addColumn<int>("sicurezza");
        QTest::addColumn<QString>("unita");
        QTest::newRow("who sees his own entries") << 1 << QString();
        QTest::newRow("another unit's entries") << 0 << u"01/01/2020"_s;
        QTest::newRow("another unit's, and he sees his workflows") << 2 << u"01/01/2020"_s;
    }
    void aNotificationDoesNotOutweighTheOtherLimits()
    {
        QFETCH(int, sicurezza);
        QFETCH(QString, unita);
        Ufficio ufficio;
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloAnnotazioniExt, 2);
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloSicurezza, sicurezza);
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloUnitaOrganizzative, unita);
        const AltraPostazione altra(ufficio);
        ufficio.db.esegui(u"INSERT INTO prot_reg_att (anno, mese, id_prot, tipo, cd_utente, cd_notifica) "
                          "VALUES (2026, 0, 41, 'OUT', 'LUCIA', 'S')"_s);
        QVERIFY(!Pilota(altra.sessione, u"frmProtMenu").visibile(u"lblNotifiche"));
        QCOMPARE(apriRegistro(altra.sessione, u"OUT"_s)->righe(u"grdCorrispondenti"), 0);
    }

    void notificationsAloneOfferNoAnnotations()
    {
        Ufficio ufficio;
        QVERIFY(!ufficio.apri(u"OUT"_s)->visibile(u"chkDaVisionare"));
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloAnnotazioniExt, 2);
        const auto finestra = ufficio.apri(u"OUT"_s);
        QVERIFY(finestra->visibile(u"chkDaVisionare"));
        finestra->quandoSiApre(u"panAN", [](Pilota &note) {
            QVERIFY(note.trova(u"sf_lstUtenti")->isVisible());
            QVERIFY(!note.trova(u"sf_txtAnnotazioniExt_Bis")->isVisible());
            QCOMPARE(note.fuoco(), u"sf_lstUtenti"_s);
        });
        finestra->premi(u"cmdAN");
    }

    void nothingFlashesUpBeforeTheRegister()
    {
        Ufficio ufficio;
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloAnnotazioniExt, 2);
        const Lampi lampi;
        QVERIFY(ufficio.apri(u"OUT"_s)->visibile(u"chkDaVisionare"));
        QCOMPARE(lampi.visti, QStringList());
    }

    void anEntryIsOpenedInItsOwnMonth()
    {
        Ufficio ufficio;
        for (const int mese : {2, 3})
            registra(ufficio, {2025, mese, 7, u"IN"_s}, {{u"note"_s, u"Mese %1"_s.arg(mese)}});
        Pilota voce(ufficio.sessione, u"frmProtRegistrazione",
                    {.operazione = u"IN"_s, .dati = RichiestaProtocollo{.anno = 2025, .mese = 2, .numero = 7}});
        QCOMPARE(voce.colonna(u"grdCorrispondenti", u"Nota"), QStringList{u"Mese 2"_s});
    }

    void manyPartiesGetAnEntryEach()
    {
        Ufficio ufficio;
        ufficio.impostazioni.ScriviByNome(u"ProtInserimentoMultiplo"_s, u"1"_s);
        const auto finestra = ufficio.apri(u"OUT"_s);
        finestra->premi(u"cmdInsMultiplo");
        finestra->scrivi(u"sf_txtNote", u"Assemblea");
        finestra->premi(u"cmdContenuti");
        finestra->premi(u"cmdRicercaMultiplo");
        finestra->segna(u"lstElenco1", 1);
        finestra->segna(u"lstElenco0", 0);
        QCOMPARE(finestra->colonna(u"grdRiepilogo", u"Nominativo"), QStringList({u"COMUNE"_s, u"VERDI UGO"_s}));
        ufficio.conferma(*finestra, u"cmdConfermaMultiplo"_s);
        QCOMPARE(
            ufficio.leggi(u"SELECT tipo_corrispondente || id_prot FROM prot_registrazione WHERE note = 'Assemblea'"_s),
            QStringList({u"C42"_s, u"A43"_s}));
        QCOMPARE(finestra->testo(u"datProtRegistrazioneTab"), u" 1 di 3");
    }

    void theListGoesByPeriodAndNumber()
    {
        Ufficio ufficio;
        ufficio.impostazioni.imposta(Impostazioni::AnnoProtocolloNumerazioneUnica, 2026);
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloNoCorrispondenti, 1);
        registra(ufficio, {2025, 12, 7, u"OUT"_s},
                 {{u"mittdest_ext"_s, u"Tribunale"_s}, {u"dt_protocollo"_s, QDate(2025, 12, 1)}});
        const auto finestra = ufficio.apri(u"OUT"_s);
        QVERIFY(!finestra->visibile(u"txtMese"));
        finestra->scegli(u"cmbAnno", u"2025");
        QCOMPARE(finestra->colonna(u"grdCorrispondenti", u"denominazione"), QStringList{u"Tribunale"_s});
        QVERIFY(!finestra->attivo(u"cmdModifica"));
        finestra->digita(u"mskIdProt", u"8\n");
        QCOMPARE(ufficio.detto(), u"Nessun protocollo trovato coi parametri specificati!");
        finestra->digita(u"mskIdProt", u"");
        finestra->tasto(Qt::Key_Delete);
        QCOMPARE(finestra->righe(u"grdCorrispondenti"), 1);
        QCOMPARE(numeriCercati(*finestra), u"   "_s);

        finestra->scegli(u"cmbAnno", u"2026");
        finestra->premi(u"cmdInserisce");
        finestra->scrivi(u"sf_txtNote", u"A");
        finestra->premi(u"cmdContenuti");
        finestra->premi(u"cmdConferma");
        QCOMPARE(ufficio.detto(), u"Inserire il destinatario.");
        finestra->scrivi(u"v_lblDenominazione", u"D'Amico");
        ufficio.conferma(*finestra);
        QCOMPARE(
            ufficio.leggi(
                u"SELECT mittdest_ext FROM prot_registrazione WHERE id_prot = 42 AND tipo_corrispondente IS NULL"_s),
            QStringList{u"D'Amico"_s});
        finestra->apriRiga(u"grdCorrispondenti", 0);
        QVERIFY(finestra->attivo(u"cmdAllegati") && !finestra->attivo(u"cmdSegnatura")); // he has no certified address
    }

    void aSearchOutlivesTheChangeOfWhatItFound()
    {
        Ufficio ufficio;
        for (const int numero : {39, 40})
            registra(ufficio, {2026, 0, numero, u"OUT"_s},
                     {{u"dt_ricev_sped"_s, ufficio.dialogo.oggi()},
                      {u"tipo_corrispondente"_s, u"C"_s},
                      {u"id_corrispondente"_s, 1},
                      {u"note"_s, u"Quota"_s}});
        const auto finestra = ufficio.apri(u"OUT"_s);
        finestra->scrivi(u"txtOggetto", u"quota");
        finestra->digita(u"mskIdProt", u"41\n"); // that number alone ...
        QCOMPARE(finestra->colonna(u"grdCorrispondenti", u"id_prot"), QStringList{u"0000041"_s});
        QCOMPARE(numeriCercati(*finestra), u"2026 2026 41 41"_s);
        finestra->premi(u"cmdRicerca"); // ... and the search goes on without it
        QCOMPARE(numeriCercati(*finestra), u"   "_s);
        for (const auto &[oggetto, posto] :
             {std::pair(u"Quota 2026"_s, u" 1 di 2 (Filtrato)"_s), {u"Altro"_s, u" 2 di 3"_s}}) { // found no more
            finestra->premi(u"cmdModifica");
            finestra->premi(u"cmdContenuti");
            finestra->scrivi(u"sf_txtNote", oggetto);
            ufficio.conferma(*finestra);
            QCOMPARE(finestra->testo(u"datProtRegistrazioneTab"), posto);
        }
        scriviLettera(ufficio, *finestra, {u"C"_s, 1});
        QCOMPARE(ufficio.conferma(*finestra), u"Inserito protocollo 0000042");
        QCOMPARE(finestra->testo(u"datProtRegistrazioneTab"), u" 1 di 4");
    }

    void anEntryThatIsFoundNoMoreStandsInItsOwnYear()
    {
        Ufficio ufficio;
        ufficio.impostazioni.ScriviByNome(u"ProtocolloInformatico"_s, u"0"_s);
        for (const int numero : {7, 8})
            registra(ufficio, {2025, 0, numero, u"OUT"_s},
                     {{u"dt_protocollo"_s, QDate(2025, 5, 6)},
                      {u"dt_ricev_sped"_s, QDate(2025, 5, 6)},
                      {u"tipo_corrispondente"_s, u"C"_s},
                      {u"id_corrispondente"_s, 1},
                      {u"note"_s, u"Quota"_s}});
        const auto finestra = ufficio.apri(u"OUT"_s);
        finestra->scrivi(u"txtOggetto", u"quota");
        finestra->premi(u"cmdRicerca");
        finestra->premi(u"cmdModifica");
        finestra->premi(u"cmdContenuti");
        finestra->scrivi(u"sf_txtNote", u"Altro");
        ufficio.conferma(*finestra);
        QCOMPARE(finestra->testo(u"cmbAnno"), u"2025");
        QCOMPARE(finestra->testo(u"datProtRegistrazioneTab"), u" 1 di 2");

        // A new one belongs to this year, unless he has chosen the other himself.
        finestra->premi(u"cmdRicerca");
        finestra->premi(u"cmdInserisce");
        ufficio.conferma(*finestra, u"cmdAnnulla"_s);
        QCOMPARE(finestra->testo(u"datProtRegistrazioneTab"), u" 1 di 1 (Filtrato)");
        scriviLettera(ufficio, *finestra, {u"C"_s, 1});
        QCOMPARE(ufficio.conferma(*finestra), u"Inserito protocollo 0000042");
        finestra->premi(u"cmdRicerca");
        finestra->premi(u"cmdModifica");
        finestra->premi(u"cmdContenuti");
        finestra->scrivi(u"sf_txtNote", u"Altro");
        ufficio.dialogo.rispondi(Risposta::Si); // to the gap before its number
        ufficio.conferma(*finestra);
        QCOMPARE(finestra->testo(u"cmbAnno"), u"2025");
        finestra->scegli(u"cmbAnno", u"2025");
        ufficio.dialogo.rispondi(Risposta::No);
        finestra->premi(u"cmdInserisce");
        QVERIFY(ufficio.detto().contains(u"esistono registrazioni inserite in anni successivi al 2025"));
    }

    void aWindowLeftOpenOverNewYearBeginsAgainAtOne()
    {
        Ufficio ufficio;
        ufficio.impostazioni.ScriviByNome(u"ProtocolloInformatico"_s, u"0"_s);
        const auto ingresso = ufficio.apri(u"IN"_s);
        ufficio.dialogo.impostaAdesso({QDate(2027, 1, 4), QTime(9, 0)});
        scriviLettera(ufficio, *ingresso, {u"A"_s, ufficio.rossi});
        QCOMPARE(ufficio.conferma(*ingresso), u"Inserito protocollo 0000001");
        QCOMPARE(ingresso->colonna(u"grdCorrispondenti", u"dt_protocollo"), QStringList{u"04/01/2027"_s});
    }

    // This workstation's clock is five minutes ahead.
    void theYearTurnsWithTheServersClock()
    {
        Ufficio ufficio;
        ufficio.impostazioni.ScriviByNome(u"ProtocolloInformatico"_s, u"0"_s);
        spostaOrologio(std::chrono::minutes(5));
        const auto torna = qScopeGuard([] { spostaOrologio({}); });
        const UsoCondiviso aperto(ufficio.db);
        ufficio.dialogo.impostaAdesso({QDate(2027, 1, 1), QTime(0, 3)});
        const auto ingresso = ufficio.apri(u"IN"_s);
        for (const auto &[minuto, numero] : {std::pair(3, u"0000042"_s), {6, u"0000001"_s}}) {
            ufficio.dialogo.impostaAdesso({QDate(2027, 1, 1), QTime(0, minuto)});
            scriviLettera(ufficio, *ingresso, {u"A"_s, ufficio.rossi});
            QCOMPARE(ufficio.conferma(*ingresso), u"Inserito protocollo "_s + numero);
        }
        QCOMPARE(ufficio.leggi(u"SELECT dt_protocollo FROM prot_registrazione WHERE tipo = 'IN' ORDER BY anno"_s),
                 QStringList({u"2026-12-31"_s, u"2027-01-01"_s}));
    }
};

PROVA(TestEntryWindow)
#include "test_entry_window.moc"
