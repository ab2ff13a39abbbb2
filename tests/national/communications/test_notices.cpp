#include "national/communications/national_office.h"
#include "national/link/notices.h"
#include "registers/other/groups/members.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/deliberations.h"
#include "registers/procedures/status_upkeep.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_main.h"

#include <QTcpServer>

using namespace AlboUnico;

namespace {

void confermaPagina(Pilota &pilota)
{
    pilota.quandoSiApre(u"frmParametri12", [](Pilota &pagina) { pagina.premi(u"cmdAU_Conferma"); });
}

// With the page confirmed as it opens, if it is to open.
QStringList notificaOra(UfficioNazionale &prova, bool conPagina, const Variazione &variazione = {.completa = false},
                        int chiave = 0)
{
    Pilota pilota;
    if (conPagina)
        confermaPagina(pilota);
    pilota.agisci(u"notifica", [&] { notifica(prova.sessione, nullptr, chiave ? chiave : prova.membro, variazione); });
    return prova.dialogo.detti();
}

// A button that saves, after which the user agrees to the notice.
void salvaENotifica(UfficioNazionale &prova, Pilota &finestra, const Pilota::Nome &pulsante)
{
    prova.dialogo.rispondi(Risposta::Si);
    confermaPagina(finestra);
    finestra.premi(pulsante);
}

const QVariantMap neri{{u"ds_cognome"_s, u"NERI"_s},       {u"ds_nome"_s, u"EVA"_s},
                       {u"dt_nascita"_s, u"1985-04-12"_s}, {u"ds_luogo_nascita"_s, u"IMOLA"_s},
                       {u"cd_sg_prov_nascita"_s, u"BO"_s}, {u"cd_sta_nascita"_s, u"ITA"_s},
                       {u"cd_fiscale"_s, u"X"_s},          {u"ds_ind_res"_s, u"VIA EMILIA 1"_s},
                       {u"ds_comune_res"_s, u"IMOLA"_s},   {u"cd_cap_res"_s, u"40026"_s},
                       {u"cd_sg_prov_res"_s, u"BO"_s},     {u"codice_trib"_s, 1}};

int domanda(UfficioNazionale &prova, Domande::Domanda nuova, const QString &motivo)
{
    nuova.dati = {{u"cd_data_pres"_s, u"2026-03-01"_s},
                  {u"dt_protocollo"_s, u"2026-03-01"_s},
                  {u"nr_protocollo"_s, motivo},
                  {u"cd_mot_evento"_s, motivo}};
    return Domande::registra(prova.db, nuova);
}

} // namespace

class TestNotifiche : public QObject
{
    Q_OBJECT

private slots:
    void sospensioneComunicataENonEliminabile()
    {
        UfficioNazionale prova;
        prova.cambia({{u"ds_ind_studio"_s, u"VIA ROMA 1/A"_s}, {u"ds_internet"_s, u"nuova@example.org"_s}});
        Pilota finestra(prova.sessione, u"frm09", {.operazione = u"SO"_s, .cdMatr = prova.membro});
        for (const QStringView data : {u"datadelibera", u"dataprot"})
            finestra.scrivi(data.toString(), u"02/03/2026");
        finestra.scrivi(u"datada", u"10/03/2026");
        finestra.scrivi(u"numproto", u"77");
        prova.dialogo.rispondi(Risposta::Si);
        confermaPagina(finestra);
        finestra.premi(u"conferma");
        QCOMPARE(prova.inAttesa(), u"015"_s);
        QVERIFY(!prova.impostazioni(ConnessionePrimaria).contains(u"Pwd"));

        prova.server.db->esegui(u"UPDATE Anagrafica SET DataSospensione = '2026-03-10'"_s);
        prova.dialogo.detti();
        finestra.premi(u"elimina");
        QVERIFY(prova.dialogo.detti().join(u' ').contains(u"già stata comunicata"));
        QVERIFY(prova.db.esiste(u"SELECT 1 FROM status_ragioniere WHERE cd_mot_evento = 'SO'"_s));

        prova.dialogo.impostaAdesso({{2026, 3, 10}, {6, 0}});
        prova.cambia({{u"fl_albo_unico"_s, false}, {u"cd_albo_unico"_s, {}}});
        Scadenze::nuovoGiorno(prova.sessione);
        QCOMPARE(prova.inAttesa(), u"-"_s);
    }

    void delibere()
    {
        UfficioNazionale prova;
        const QString inCoda = u"SELECT group_concat(ds_cognome || cd_albo_unico, ' ') FROM "
                               "(SELECT * FROM ragioniere WHERE fl_albo_unico ORDER BY ds_cognome)"_s;
        Pilota iscrizione(prova.sessione, u"frmistr",
                          {.operazione = u"IA"_s, .cdMatr = domanda(prova, {.persona = neri}, u"IS"_s)});
        iscrizione.scrivi(u"delibera", u"10/03/2026");
        salvaENotifica(prova, iscrizione, u"conferma");
        QCOMPARE(prova.db.valore(inCoda).toString(), u"NERI0"_s);

        domanda(prova, {.tipo = Domande::Tipo::Cancellazione, .cdMatr = prova.membro}, u"DI"_s);
        Pilota cancellazione(prova.sessione, u"frmistr", {.operazione = u"CA"_s, .cdMatr = prova.membro});
        cancellazione.scrivi(u"delibera", u"10/03/2026");
        cancellazione.scrivi(u"decorrenza", u"10/03/2026");
        salvaENotifica(prova, cancellazione, u"conferma");
        QCOMPARE(prova.db.valore(inCoda).toString(), u"NERI0 ROSSI-"_s);
    }

    // What waits is collected now and then; the council is told of a status alone only where it knows the person.
    void ilConsiglioSaChiCE()
    {
        UfficioNazionale prova;
        const QString stato = u"COALESCE(NULLIF(cd_stato_attuale, 'CA'), cd_stato_elenco, cd_stato_attuale)"_s;
        const int passa = prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
        QMap<QString, QString> consiglio{{u"ROSSI"_s, u"IS"_s}, {u"BIANCHI"_s, u"IS"_s}};
        const auto raccogli = [&] {
            for (const Record &riga : prova.db.tutte(
                     u"SELECT ds_cognome, cd_albo_unico, %1 FROM ragioniere WHERE fl_albo_unico"_s.arg(stato))) {
                QVERIFY2(riga.testo(1).contains(u'0') || consiglio.contains(riga.testo(0)), qPrintable(riga.testo(0)));
                consiglio[riga.testo(0)] = riga.testo(2);
            }
            prova.db.esegui(u"UPDATE ragioniere SET fl_albo_unico = 0, cd_albo_unico = NULL"_s);
        };
        const auto decidi = [&](const Domande::Domanda &nuova, const QString &motivo, QDate decorrenza) {
            const bool entra = nuova.tipo != Domande::Tipo::Cancellazione;
            domanda(prova, nuova, motivo);
            const qint64 riga = prova.db.valore(u"SELECT MAX(rowid) FROM tb_domande_rag"_s).toLongLong();
            const int chi =
                Delibere::decidi(prova.sessione, {riga, {}, prova.dialogo.oggi(), {}, decorrenza, {}}).cdMatr;
            accoda(prova.sessione, chi, {.completa = entra, .parti = FlStato});
            return chi;
        };
        const auto vaiAl = [&](QDate giorno) {
            prova.dialogo.impostaAdesso({giorno, {8, 0}});
            Scadenze::nuovoGiorno(prova.sessione);
        };
        vaiAl({2026, 3, 16});
        const int nuova = decidi({.persona = neri}, u"IS"_s, {2026, 3, 16});
        prova.db.inserisci(u"status_ragioniere"_s, {{u"cd_matr"_s, nuova},
                                                    {u"cd_evento"_s, u"AL"_s},
                                                    {u"nr_albo"_s, 1},
                                                    {u"cd_tip_evento"_s, u"IS"_s},
                                                    {u"cd_mot_evento"_s, u"SO"_s},
                                                    {u"dt_evento"_s, u"2026-04-01"_s},
                                                    {u"dt_dec_canc"_s, u"2026-04-01"_s}});
        decidi({.tipo = Domande::Tipo::Cancellazione, .cdMatr = prova.membro}, u"DI"_s, {2026, 4, 1});
        decidi({.tipo = Domande::Tipo::Passaggio, .cdMatr = passa}, u"TE"_s, {2026, 4, 1});
        vaiAl({2026, 4, 2});
        raccogli();
        QCOMPARE(consiglio,
                 (QMap<QString, QString>{{u"ROSSI"_s, u"CA"_s}, {u"BIANCHI"_s, u"IS"_s}, {u"NERI"_s, u"SO"_s}}));

        decidi({.tipo = Domande::Tipo::Reiscrizione, .cdMatr = prova.membro}, u"RE"_s, {2026, 5, 1});
        vaiAl({2026, 5, 1});
        raccogli();
        QCOMPARE(consiglio.value(u"ROSSI"_s), u"IS"_s);
    }

    void titoloDiStudio()
    {
        UfficioNazionale prova;
        prova.db.esegui(u"DELETE FROM titolo_studio"_s);
        prova.db.esegui(u"INSERT INTO titolo_studio (cd_titolo, tipo_studio, ds_titolo) VALUES (1, 'D', 'Perito')"_s);
        prova.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome) VALUES (?, 'NERI')"_s, prova.membro);
        for (const QString &classe : {u"P"_s, u"C"_s}) { // the trainee has the member's key
            Pilota titoli(prova.sessione, u"titolo", {.classe = classe, .cdMatr = prova.membro});
            titoli.premi(u"cmdInserisci");
            titoli.scegli(u"optStudio", u"Diploma");
            titoli.scegli(u"diplomi", u"Perito");
            classe == u"C" ? salvaENotifica(prova, titoli, u"cmdConferma") : titoli.premi(u"cmdConferma");
            QCOMPARE(titoli.righe(u"Grid1"), 1);
            QCOMPARE(prova.inAttesa(), classe == u"C" ? u"0"_s : QString());
        }

        prova.cambia({{u"cd_albo_unico"_s, u"-"_s}}); // a change of status waits
        Pilota titoli(prova.sessione, u"titolo", {.classe = u"C"_s, .cdMatr = prova.membro});
        titoli.premi(u"cmdModifica");
        titoli.scrivi(u"voto", u"100");
        salvaENotifica(prova, titoli, u"cmdConferma");
        QCOMPARE(prova.inAttesa(), u"0"_s);
    }

    void datiDellIscritto()
    {
        UfficioNazionale prova;
        prova.cambia({{u"fl_spedizione"_s, u"2"_s},
                      {u"dt_nascita"_s, QDate(1970, 1, 1)},
                      {u"ds_luogo_nascita"_s, u"BOLOGNA"_s},
                      {u"cd_sg_prov_nascita"_s, u"BO"_s},
                      {u"cd_sesso"_s, u"F"_s}});
        const std::tuple<QString, QString, QString, QString> finestre[]{
            {u"frm01"_s, u"infana"_s, u"piva"_s, u"AccettaMod"_s},
            {u"frm15"_s, u"modi"_s, u"pSito"_s, u"Conferma"_s},
            {u"inforag"_s, u"cmdinserisci"_s, u"professioni"_s, u"cmdconferma"_s}};
        for (const auto &[nome, modifica, campo, conferma] : finestre) {
            Pilota finestra(prova.sessione, nome, {.classe = u"C"_s, .cdMatr = prova.membro});
            finestra.premi(modifica);
            finestra.premi(conferma); // nothing has changed: nobody is asked
            QCOMPARE(prova.inAttesa(), QString());
            finestra.premi(modifica);
            finestra.scrivi(campo, u"01234567897");
            salvaENotifica(prova, finestra, conferma);
            QCOMPARE(prova.inAttesa(), u"0"_s);
            prova.cambia({{u"fl_albo_unico"_s, false}, {u"cd_albo_unico"_s, {}}});
        }

        // Nothing that is compared has a surname, or a title: the whole record goes, also where a change of status
        // waits.
        for (const auto &[nome, modifica, campo, conferma] : {finestre[0], finestre[2]}) {
            prova.cambia({{u"fl_albo_unico"_s, true}, {u"cd_albo_unico"_s, u"-"_s}});
            Pilota finestra(prova.sessione, nome, {.classe = u"C"_s, .cdMatr = prova.membro});
            finestra.premi(modifica);
            finestra.scrivi(campo, u"00000000000");
            salvaENotifica(prova, finestra, conferma);
            QCOMPARE(prova.inAttesa(), u"0"_s);
        }
    }

    void eventoESocioDiUnaSocieta()
    {
        UfficioNazionale prova;
        const QString inCoda = u"SELECT cd_albo_unico FROM associati WHERE fl_albo_unico"_s;
        prova.db.esegui(u"INSERT INTO associati (cd_gruppo, ds_descrizione, ds_oggetto_prof, fl_spedizione) "
                        "VALUES (?, 'ALFA STP', 'Paghe', '2')"_s,
                        prova.membro);
        Controfigura iscritti(u"frm00", Passaggio{.cdMatr = prova.membro, .confermato = true});
        Pilota scheda(prova.sessione, u"frmAssociati", {.classe = u"A"_s, .cdMatr = prova.membro});
        scheda.quandoSiApre(u"frmAssociato", [](Pilota &socio) {
            socio.quandoSiApre(u"frmclasse", [](Pilota &classe) { classe.premi(u"butTipoAnagr0"); });
            socio.premi(u"ButNuovo");
            socio.spunta(u"Fl_legale_rapp");
            socio.premi(u"ButConferma");
        });
        scheda.premi(u"ButComponenti");
        scheda.premi(u"mnuDomanda");
        scheda.scrivi(u"DtEvento", u"10/01/2026");
        scheda.scegli(u"cmbMotivoEvento", u"Prima iscrizione");
        scheda.spunta(u"chkAllegato1");
        scheda.spunta(u"chkAllegato2");
        prova.dialogo.rispondi(Risposta::Si); // without a protocol
        scheda.premi(u"ButConferma");
        QVERIFY(!prova.db.esiste(inCoda));

        scheda.premi(u"mnuIscrizione");
        scheda.scrivi(u"DtEvento", u"02/02/2026");
        scheda.scrivi(u"DtDelibera", u"02/02/2026");
        prova.dialogo.rispondi(Risposta::Si);
        salvaENotifica(prova, scheda, u"ButConferma");
        QCOMPARE(prova.db.valore(inCoda).toString(), u"0"_s);

        const QString inviata = u"UPDATE associati SET fl_albo_unico = 0, cd_albo_unico = NULL"_s;
        prova.db.eseguiTutti(
            inviata
            + u";INSERT INTO associati_status (cd_gruppo, cd_iter, Progressivo, cd_evento, dt_evento, nr_sezione) "
              "SELECT cd_gruppo, cd_iter, 3, 'SO', '2026-03-01', nr_sezione FROM associati_status WHERE cd_evento = 'IS'"_s);
        Pilota sospesa(prova.sessione, u"frmAssociati", {.classe = u"A"_s, .cdMatr = prova.membro});
        prova.dialogo.rispondi(Risposta::Si);
        salvaENotifica(prova, sospesa, u"cmdStatusElimina");
        QCOMPARE(prova.db.valore(inCoda).toString(), u"0"_s);

        prova.db.esegui(u"UPDATE associati SET cd_albo_unico = '5'"_s); // its e-mail address waits
        Pilota socio(prova.sessione, u"frmAssociato",
                     {.classe = u"C"_s, .cdMatr = prova.membro, .dati = Componenti::Appartenenza{prova.membro, true}});
        socio.premi(u"ButModifica");
        socio.scrivi(u"txtDtIngresso", u"01/01/2020");
        salvaENotifica(prova, socio, u"ButConferma");
        QCOMPARE(prova.db.valore(inCoda).toString(), u"05"_s);
        QCOMPARE(prova.inAttesa(), QString()); // the member has the same key
    }

    void differenze()
    {
        UfficioNazionale prova;
        prova.db.esegui(u"INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_indirizzo) "
                        "VALUES ('C', ?, 1, 'VIA PO 9')"_s,
                        prova.membro);
        const Record uguale = *prova.db.primaRiga(u"SELECT * FROM ragioniere"_s);
        const std::tuple<QString, QVariant, QString> casi[]{{u"ds_ind_studio"_s, u"VIA ROMA 1"_s, u"1"_s},
                                                            {u"nr_tl_studio2"_s, u"051 99"_s, u"1"_s},
                                                            {u"nr_fax_res"_s, u"051 98"_s, u"2"_s},
                                                            {u"fl_recapito"_s, 2, u"4"_s},
                                                            {u"ds_legalmail"_s, u"a@pec.it"_s, u"5"_s},
                                                            {u"fl_revisore_conta"_s, 1, u"9"_s},
                                                            {u"cd_ordine2"_s, 3, u"9"_s},
                                                            {u"cd_stato_attuale"_s, u"SO"_s, u"-"_s}};
        for (const auto &[colonna, valore, codice] : casi) {
            prova.cambia({{colonna, valore}, {u"fl_albo_unico"_s, true}, {u"cd_albo_unico"_s, u"23"_s}});
            notificaOra(prova, true);
            QCOMPARE(colonna + prova.inAttesa(), colonna + codice);
            prova.cambia({{colonna, uguale.valore(colonna)}});
        }
        QCOMPARE(prova.inAttesa(u"note_albo_unico"_s),
                 u"Aggiornata l'abilitazione revisore legale\r\nAggiornata appartenenza ad altro ordine\r\n"_s);

        prova.dialogo.rispondi(Risposta::No);
        QVERIFY(notificaOra(prova, false).last().startsWith(u"La procedura non ha rilevato differenze"));
        QCOMPARE(prova.inAttesa(u"cd_matr"_s), QString());
    }

    void societa()
    {
        UfficioNazionale prova;
        prova.server.db->esegui(
            u"INSERT INTO Anagrafica (IdAnagrafica, flSTP, CodOrdine, CodiceFiscale, NumIscrizione, "
            "CodTipoIndirizzoPredefinito) VALUES (8, 1, 'KZD-BO', '01234567897', 12, 'S')"_s);
        prova.db.esegui(u"INSERT INTO associati (cd_gruppo, ds_descrizione, cd_fiscale, ds_localita, ds_internet) "
                        "VALUES (?, 'ALFA STP', '01234567897', 'IMOLA', 'alfa@example.org')"_s,
                        prova.membro);
        prova.db.esegui(u"INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_indirizzo, "
                        "flg_invio_corr) VALUES ('C', ?, 1, 'VIA PO 9', 1)"_s,
                        prova.membro);
        QCOMPARE(notificaOra(prova, false, {.stp = true}), QStringList()); // not registered yet
        prova.db.esegui(u"UPDATE associati SET nr_sezione = 12"_s);
        prova.dialogo.rispondi(Risposta::Si);
        notificaOra(prova, true, {.stp = true, .completa = false});
        QCOMPARE(prova.db.valore(u"SELECT cd_albo_unico FROM associati"_s).toString(), u"456"_s);
        QCOMPARE(prova.inAttesa(u"cd_matr"_s), QString()); // the member has the same key
    }

    void societaModificataDallaSuaScheda()
    {
        UfficioNazionale prova;
        prova.db.esegui(u"INSERT INTO associati (cd_gruppo, ds_descrizione, nr_sezione, fl_spedizione) "
                        "VALUES (5, 'ALFA STP', 3, '2')"_s);
        Pilota scheda(prova.sessione, u"frmAssociati", {.classe = u"A"_s, .cdMatr = 5});
        scheda.premi(u"ButModifica");
        scheda.scrivi(u"FldNr_Telefono0", u"051 1234");
        prova.dialogo.rispondi(Risposta::Si);
        confermaPagina(scheda);
        scheda.premi(u"ButConferma");
        QCOMPARE(prova.db.valore(u"SELECT cd_albo_unico FROM associati"_s).toString(), u"6"_s);
    }

    void altraDataDiIscrizioneVuoleIlCodice()
    {
        UfficioNazionale prova;
        prova.server.db->esegui(u"UPDATE Anagrafica SET DataIscrizione = '1950-01-01'"_s);
        prova.impostazioni.ScriviByNome(u"AlboUnicoAutorizzazione"_s, u"apriti"_s);
        for (const bool giusto : {false, true}) {
            prova.dialogo.rispondi(Risposta::Si);
            prova.dialogo.rispondi(Risposta::Si);
            prova.dialogo.scrivi(giusto ? u"apriti"_s : u"sesamo"_s);
            QCOMPARE(notificaOra(prova, giusto, {}).contains(u"Notifica non autorizzata!"_s), !giusto);
            QCOMPARE(prova.inAttesa(), giusto ? u"0"_s : QString());
        }
    }

    void serverCheNonVa()
    {
        const std::pair<QString, QString> casi[]{{u"UPDATE Ordine SET CodOrdine = 'X'"_s, u"Ordine non riconosciuto"_s},
                                                 {u"INSERT INTO Config VALUES (1)"_s, u"Errore nella configurazione"_s},
                                                 {u"UPDATE Config SET NtfVers = 15"_s, u"La versione dell'Ravi"_s}};
        for (const auto &[guasto, messaggio] : casi) {
            UfficioNazionale prova;
            prova.server.db->esegui(guasto);
            QCOMPARE(clsAlboUnico(prova.sessione).LastNumIscrizione(false), -1);
            QVERIFY(prova.dialogo.detti().value(0).startsWith(messaggio));
        }
    }

    void serverMuto()
    {
        UfficioNazionale prova;
        QTcpServer muto;
        QVERIFY(muto.listen(QHostAddress::LocalHost));
        const QString testo =
            u"DRIVER={FreeTDS};Server=127.0.0.1;Port=%1;Database=x;Uid=io;Pwd=segreta"_s.arg(muto.serverPort());
        prova.impostazioni.imposta(ConnessionePrimaria, testo);
        prova.impostazioni.imposta(ConnessioneSecondaria, prova.server.connessione);
        QCOMPARE(clsAlboUnico(prova.sessione).LastNumIscrizione(false), 12);

        prova.impostazioni.imposta(ConnessioneSecondaria, u"DRIVER={nessuno};Pwd=segreta"_s);
        prova.dialogo.rispondi(Risposta::Si);
        prova.dialogo.rispondi(Risposta::Si);
        const QStringList detti = notificaOra(prova, true, {});
        QCOMPARE(detti.value(1), u"Si è verificato un errore sulla connessione al database AlboUnico!"_s);
        QVERIFY(!detti.join(u' ').contains(u"segreta"));
        QCOMPARE(prova.inAttesa(), u"0"_s);
        QCOMPARE(notificaOra(prova, true, {}), QStringList()); // switched off
    }

    void paginaAnnullata()
    {
        UfficioNazionale prova;
        accoda(prova.sessione, prova.membro, {.completa = false, .parti = FlAltro});
        Pilota pilota;
        pilota.quandoSiApre(u"frmParametri12", [&](Pilota &pagina) {
            pagina.premi(u"cmdAU_Conferma");
            QCOMPARE(pagina.fuoco(), u"txtAU_Note"_s);
            pagina.spunta(u"chkAU_AnagraficaCompleta");
            QVERIFY(!pagina.attivo(u"chkAU_Studio"));
            pagina.premi(u"cmdAU_Annulla");
        });
        prova.dialogo.rispondi(Risposta::Si);
        pilota.agisci(u"notifica", [&] { notifica(prova.sessione, nullptr, prova.membro); });
        QCOMPARE(prova.inAttesa(u"cd_matr"_s), QString());
    }

    void dallaPaginaAllaSchedaNazionale()
    {
        UfficioNazionale prova;
        Pilota pilota;
        pilota.quandoSiApre(u"frmParametri12", [&](Pilota &pagina) {
            pagina.quandoSiApre(u"frmAlboUnicoAna", [](Pilota &scheda) {
                QCOMPARE(scheda.cella(u"dbgAnagrafica", 0, u"Valore"), u"ROSSI"_s);
            });
            pagina.premi(u"cmdAU_Scheda");
            pagina.premi(u"cmdAU_Annulla");
        });
        prova.dialogo.rispondi(Risposta::Si);
        pilota.agisci(u"notifica", [&] { notifica(prova.sessione, nullptr, prova.membro); });

        prova.server.db->esegui(u"UPDATE Anagrafica SET NumIscrizione = 99"_s); // he isn't there
        pilota.quandoSiApre(u"frmParametri12", [&](Pilota &pagina) {
            QVERIFY(!pagina.visibile(u"cmdAU_Scheda"));
            pagina.premi(u"cmdAU_Annulla");
        });
        prova.dialogo.rispondi(Risposta::Si);
        pilota.agisci(u"notifica", [&] { notifica(prova.sessione, nullptr, prova.membro); });
    }

    void accodataNelFrattempoResta()
    {
        UfficioNazionale prova;
        prova.cambia({{u"ds_internet"_s, u"nuova@example.org"_s}});
        Pilota pilota;
        pilota.quandoSiApre(u"frmParametri12", [&](Pilota &pagina) {
            accoda(prova.sessione, prova.membro, {.completa = false, .parti = FlAltroRecapito});
            pagina.premi(u"cmdAU_Conferma");
        });
        prova.dialogo.rispondi(Risposta::Si);
        pilota.agisci(u"notifica", [&] { notifica(prova.sessione, nullptr, prova.membro, {.completa = false}); });
        QCOMPARE(prova.inAttesa(), u"35"_s);
    }

    void recapitoDellaCorrispondenza()
    {
        UfficioNazionale prova;
        prova.db.esegui(u"INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_indirizzo, cd_cap, "
                        "ds_localita, cd_provincia, flg_invio_corr) VALUES ('C', ?, 1, 'VIA PO 2', '40026', 'IMOLA', "
                        "'BO', 1)"_s,
                        prova.membro);
        for (const bool acceso : {false, true}) {
            prova.impostazioni.ScriviByNome(u"AlboUnico"_s, QString::number(acceso));
            Pilota finestra(prova.sessione, u"frmrecap", {.classe = u"C"_s, .cdMatr = prova.membro});
            finestra.premi(u"cmdModifica");
            finestra.scrivi(u"ds_indirizzo", acceso ? u"VIA PO 3" : u"VIA PO 4");
            finestra.premi(u"ButConferma");
            QCOMPARE(prova.inAttesa(), acceso ? u"034"_s : QString());
        }
        // He gets his post elsewhere when the mark goes, comes back, or is deleted with its address.
        Pilota finestra(prova.sessione, u"frmrecap", {.classe = u"C"_s, .cdMatr = prova.membro});
        for (const QString &pulsante : {u"But_invio_ok"_s, u"But_invio_ok"_s, u"ButCancella"_s}) {
            prova.cambia({{u"fl_albo_unico"_s, false}, {u"cd_albo_unico"_s, {}}});
            prova.dialogo.rispondi(Risposta::Si);
            finestra.premi(pulsante);
            QCOMPARE(prova.inAttesa(), u"034"_s);
        }
    }
};

PROVA(TestNotifiche)
#include "test_notices.moc"
