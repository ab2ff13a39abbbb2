#include "exchange/online/link/passwords.h"
#include "office.h"
#include "platform/database/locks.h"
#include "support/test_main.h"

class TestIscrittiInLinea : public QObject
{
    Q_OBJECT

private slots:
    void dallIscrizioneAllaCancellazione();
    void righeDipendenti();
    void colonnePerEdizione_data();
    void colonnePerEdizione();
    void ilCampioneInOgniEdizione_data();
    void ilCampioneInOgniEdizione();
    void ciSiLavoraDaEntrambeLeParti();
    void unCollegamentoPersoNonRaddoppia();
    void unErroreNonFermaGliAltri();
    void unAttivitaRifiutata();
    void chiAttendeSiPubblicaPerIntero();
    void laCongruenzaSoloDopoUnGiroIntero();
    void ognunoHaLaSuaRiga();
};

void TestIscrittiInLinea::dallIscrizioneAllaCancellazione()
{
    Ufficio u;
    u.web.db->esegui(u"INSERT INTO Anagrafica (CodCliente, CdMatr, Classe, Cognome) VALUES ('ALTRO', 1, 'C', 'SUO')"_s);
    u.segnato(u"D'ALÌ"_s, {{u"ds_ind_studio"_s, u"VIA ROMA 1"_s}, {u"fl_recapito"_s, u"2"_s}, {u"fl_spedizione"_s, 0}});
    u.iscritto(u"FERMO"_s, u"UGO"_s);
    QCOMPARE(u.sincronizza(), completato(u"1 anagrafiche pubblicate"_s));
    QCOMPARE(
        u.web.leggi(u"SELECT Cognome, NumeroIscrizione, DataIscrizione, datanascita, email, PecRegIndE, InsUtente, "
                    "TitoloOn, ModData, CodTipoIndirizzoPredefinito, CodTipoRecapitoPredefinito FROM Anagrafica "
                    "WHERE CodCliente = 'BO1'"_s),
        {u"D'ALÌ;101;2010-05-12;Null;;Null;BANCO;;Null;R;E"_s});
    const QString indirizzi = u"SELECT CodTipoIndirizzo, Indirizzo, Presso FROM Indirizzo ORDER BY IDIndirizzo"_s;
    QCOMPARE(u.web.leggi(indirizzi), QStringList({u"S;VIA ROMA 1;"_s, u"R;;Null"_s}));
    const QStringList password = u.web.leggi(u"SELECT PwdHash, PrimaPasswordPerInvioEmail FROM Password"_s);
    QVERIFY(password.size() == 1 && password.first().mid(64) == u";Null");
    QCOMPARE(u.segnati(), QStringList());
    QCOMPARE(u.web.leggi(u"SELECT IdEventoTipo, EsitoEvento, InfoEvento, IdAnagrafica FROM S_LogEvento"_s),
             {u"9;1;[BO1] Pubblicazione anagrafiche terminata ;Null"_s});

    const auto cancella = [&](const QString &motivo) {
        u.db.esegui(u"UPDATE ragioniere SET cd_stato_attuale = 'CA', fl_web = 1 WHERE cd_matr = 1"_s);
        u.db.esegui(u"UPDATE stato_attuale SET cd_tip_evento_al = 'CA', cd_mot_evento_al = ?, "
                    "dt_evento_al = '2026-02-01' WHERE cd_matr = 1"_s,
                    motivo);
        return u.sincronizza();
    };
    QCOMPARE(cancella(u"RA"_s), completato(u"1 anagrafiche pubblicate"_s));
    QCOMPARE(u.web.leggi(u"SELECT flgRadiato, DataCancellazione, ModData FROM Anagrafica WHERE CodCliente = 'BO1'"_s),
             {u"1;2026-02-01;2026-03-16 10:30:00"_s});
    QCOMPARE(u.web.leggi(indirizzi).size(), 2);
    QCOMPARE(u.web.leggi(u"SELECT PwdHash, PrimaPasswordPerInvioEmail FROM Password"_s), password);

    QCOMPARE(cancella(u"DI"_s), completato());
    QCOMPARE(u.web.leggi(u"SELECT CodCliente, Cognome FROM Anagrafica"_s), {u"ALTRO;SUO"_s});
    QCOMPARE(u.web.leggi(indirizzi) + u.web.leggi(u"SELECT 1 FROM Password"_s) + u.segnati(), QStringList());
}

void TestIscrittiInLinea::righeDipendenti()
{
    Ufficio u(u"FlgTitoloDiStudio FlgSezioneSettore FlgOccupazione FlgAttivitaSpecifiche"_s, u"NEBROVA"_s);
    u.segnato(u"ROSSI"_s);
    u.web.db->esegui(u"INSERT INTO ProfiloPrivacy VALUES ('BO1', 1), ('ALTRO', 2)"_s);
    u.web.db->esegui(u"INSERT INTO LC_TitoloStudio (CodCliente, cd_titolo) VALUES ('ALTRO', 900)"_s);
    u.db.eseguiTutti(
        u"INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, flg_invio_corr) "
        "VALUES ('P', 1, 1, 1), ('C', 1, 3, 0), ('C', 1, 5, 1), ('C', 1, 6, 0), ('C', 1, 8, 1);"
        "INSERT INTO privacy (id, classe, cd_matr, aut_res, aut_tel_studio2) VALUES "
        "(1, 'C', 1, 1, 1), (2, 'C', 1, 1, 0), (1, 'P', 1, 0, 0);"
        "INSERT INTO titolo_studio (cd_titolo, ds_titolo) VALUES (900, 'LAUREA');"
        "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo, ds_citta) VALUES (1, 1, 900, 'PISA');"
        "INSERT INTO Settori_Rag (cd_matr, Sezione, Settore) VALUES (1, 'A', 'b');"
        "INSERT INTO occupazioni_dichiarate (cd_matr, occupazione) VALUES (1, 'Socio d''opera');"
        "INSERT INTO attivita_specifiche VALUES ('Stime');"
        "INSERT INTO attivita_specifiche_dichiarate VALUES (1, 'Stime', 'rurali');"_s);
    for (int volte = 0; volte < 2; ++volte) {
        QCOMPARE(u.pubblicaTutti(), completato(u"1 anagrafiche pubblicate"_s));
        QCOMPARE(
            u.web.leggi(u"SELECT CodTipoIndirizzo, ProgressivoIndirizzoAlbo FROM Indirizzo ORDER BY 1"_s).join(u' '),
            u"1;3 2;5 3;6 R;Null S;Null"_s);
        QCOMPARE(u.web.leggi(u"SELECT CodTipoIndirizzoPredefinito FROM Anagrafica"_s), {u"2"_s});
        QCOMPARE(
            u.web.leggi(u"SELECT IDProfiloPrivacy, AutIndRes, AutTelStudio2, AutTelStudio3, AutFoto FROM Privacy"_s),
            {u"1;1;1;0;0"_s});
        QCOMPARE(u.web.leggi(u"SELECT ds_titolo, ds_citta FROM AnagraficaTitoloStudio "
                             "JOIN LC_TitoloStudio USING (IDLcTitoloStudio)"_s),
                 {u"LAUREA;PISA"_s});
        QCOMPARE(u.web.leggi(u"SELECT sezione, dataabil, dataIscr FROM AnagraficaSezioneSettore"_s),
                 {u"A;Null;12/05/2010"_s});
        QCOMPARE(u.web.leggi(u"SELECT KeyKestrova, note FROM AnagraficaAltriDati "
                             "JOIN LC_AltriDati ON IDRigaCombo = IDRigaComboAltriDati ORDER BY 1"_s),
                 QStringList({u"Socio d'opera;Null"_s, u"Stime;rurali"_s}));
    }

    u.db.esegui(u"UPDATE Settori_Rag SET DataAbil = '0998-03-04'"_s);
    QCOMPARE(u.pubblicaTutti(),
             lasciati({u"ROSSI ADA - CFROSSI: Attenzione, la data di abilitazione non è valida! (04/03/0998)"_s})
                 + completato());
    QCOMPARE(u.segnati(), {u"ROSSI;1"_s});
    u.web.db->esegui(u"UPDATE LC_AltriDati SET CodCliente = 'ALTRO'"_s);
    QCOMPARE(u.sincronizza(),
             QStringList({u"Attenzione, definizione della riga padre per la tabella LC_AltriDati sulla combo "
                          "occupazioni non inserita!"_s,
                          u"Elaborazione interrotta!"_s}));
}

void TestIscrittiInLinea::colonnePerEdizione_data()
{
    QTest::addColumn<QString>("opzioni");
    QTest::addColumn<QString>("dati");
    QTest::addColumn<QString>("colonne");
    QTest::addColumn<QString>("atteso");
    QTest::addColumn<QString>("detto");
    const auto caso = [](const char *edizione, const char *opzioni, const char *dati, const char *colonne,
                         const char *atteso, const char *detto = "") {
        QTest::newRow(edizione) << opzioni << dati << colonne << atteso << detto;
    };
    caso("SOLVARIS", "FlgRSPP",
         "[Set] = 'A', nr_elenco = 12, fl_iscritto_elenco = 1, [dt_legge81/08_RSPP] = '2020-01-02'",
         "NumeroIscrizione, DataIscrizione, DataRSPP", "A 12 - E.S.;Null;2020-01-02");
    caso("FALCORIN", "FlgDM3708",
         "[Set] = 'A', nr_sezione = 9, nr_sezioneB = 5, settori = 'A - x, B - y', [legge46/90C] = 1",
         "NumeroIscrizione, FlgAbilDM3708SezB, FlgAbilDM3708SezC", "A 9  B 5;0;1");
    caso("GALDRONE", "", "[Set] = 'A', nr_sezione = 9", "NumeroIscrizione", "A 9");
    caso("LUMERADO", "",
         "iscr_eppi = 49, ds_ordine = 'MO', cd_stato_elenco = 'SO', fl_non_esercente = 1, "
         "dt_fine_attivita = '2015-05-01', dt_ripresa_attivita = '2016-09-01'",
         "PosizioneCassa, OrdineDiProvenienza, flgSospeso, flgNonEsercente",
         "Pensionato di inabilità iscritto Ravi (PI/4);Modena;1;0");
    caso("MERIDANT", "FlgCTU", "dt_abilitazione = '2001-02-03', fl_ctg = 1, ds_ordine = 'Roma e Rieti'",
         "SessioneAbilitazioneProfessionale, flgCTU, TribunaleCTU, OrdineDiProvenienza, flgSospeso",
         "03/02/2001;1;;Roma e Rieti;0");
    caso("TESSAVORNE", "FlgAbilitazioneAntincendio", "legge818 = 'BO00123G0004'", "Codice818", "Null",
         "Dato errato nel codice 818: BO00123G0004");
    caso("QUINTAVE", "FlgCTU FlgAbilitazioneAntincendio", "fl_ctg = 1, legge818 = 'BO00123G00045'",
         "flgCTU, flgAbilitazioneAntincendio", "0;1", "Abilitazione CTU non prevista per questa versione di Ravi!");
}

void TestIscrittiInLinea::colonnePerEdizione()
{
    QFETCH(QString, opzioni);
    QFETCH(QString, dati);
    QFETCH(QString, colonne);
    QFETCH(QString, atteso);
    QFETCH(QString, detto);
    Ufficio u(opzioni, QString::fromLatin1(QTest::currentDataTag()));
    u.segnato(u"ROSSI"_s);
    u.db.esegui(u"UPDATE ragioniere SET "_s + dati);
    QCOMPARE(u.sincronizza(), detto.split(u'\n', Qt::SkipEmptyParts) + completato(u"1 anagrafiche pubblicate"_s));
    QCOMPARE(u.web.leggi(u"SELECT %1 FROM Anagrafica"_s.arg(colonne)), {atteso});
}

void TestIscrittiInLinea::ilCampioneInOgniEdizione_data()
{
    QTest::addColumn<QString>("edizione");
    for (const char *edizione : {"TESSAVORNE", "LUMERADO", "FALCORIN", "SOLVARIS", "DORVALIS", "MERIDANT", "NEBROVA"})
        QTest::newRow(edizione) << edizione;
}

// With every option: there and back again.
void TestIscrittiInLinea::ilCampioneInOgniEdizione()
{
    QFETCH(QString, edizione);
    Ufficio u(u"*"_s, edizione);
    u.popola();
    u.impostazioni.ScriviByNome(u"Sorvane"_s, u"1"_s, u"<AltreAbilitazioni>S</AltreAbilitazioni>"_s);
    if (u.sessione.edizione.e({u"LUMERADO", u"DORVALIS"})) {
        QCOMPARE(u.sincronizza().first(),
                 u"Attenzione: tabella occupazioni non previste per la categoria professionale!"_s);
        u.web.db->esegui(u"DELETE FROM ClienteOpzione WHERE CodOpzione LIKE 'FlgOccupazione%'"_s);
    }
    for (int volte = 0; volte < 2; ++volte) {
        const QStringList detti = u.pubblicaTutti();
        QVERIFY2(detti.last().startsWith(u"Aggiornamento completato!")
                     && detti.filter(u"errore"_s, Qt::CaseInsensitive).isEmpty(),
                 qPrintable(detti.join(u'\n')));
        QCOMPARE(u.segnati(), QStringList());
        QCOMPARE(u.web.leggi(u"SELECT CdMatr FROM Anagrafica WHERE flgRadiato = 0 ORDER BY 1"_s),
                 u.leggi(u"SELECT cd_matr FROM ragioniere WHERE cd_stato_attuale IN ('IS', 'SO') "
                         "OR cd_stato_elenco IN ('IS', 'SO') ORDER BY 1"_s));
        u.web.db->esegui(u"UPDATE Anagrafica SET flgModificato = 1"_s);
    }
}

void TestIscrittiInLinea::ciSiLavoraDaEntrambeLeParti()
{
    Ufficio u;
    for (const QString &cognome : {u"A"_s, u"B"_s, u"C"_s})
        u.segnato(cognome);
    u.sincronizza();
    Database collega(u.db.percorso());
    u.quandoMostra(u"[B ADA]"_s, [&] {
        collega.esegui(u"UPDATE ragioniere SET ds_internet = 'b@example.org', fl_web = 1 WHERE ds_cognome = 'B'"_s);
        u.web.db->esegui(u"UPDATE Anagrafica SET email = 'c@example.org', flgModificato = 1 WHERE Cognome = 'C'"_s);
        QVERIFY_THROWS_EXCEPTION(TabellaInUso, BloccoTabella(collega, u"SorvaneAnagrafica"_s));
    });
    QCOMPARE(u.pubblicaTutti().first(),
             u"Attenzione, l'anagrafica non può essere pubblicata in quanto è stata aggiornata "
             "dall'iscritto su Sorvane durante la pubblicazione: C ADA - CFC"_s);
    QCOMPARE(u.segnati(), QStringList({u"B;1"_s, u"C;1"_s}));
    QCOMPARE(u.web.leggi(u"SELECT email FROM Anagrafica ORDER BY Cognome"_s).join(u','), u",,c@example.org"_s);
}

void TestIscrittiInLinea::unCollegamentoPersoNonRaddoppia()
{
    Ufficio u;
    u.segnato(u"A"_s);
    u.sincronizza();
    u.segnato(u"B"_s);
    u.segnato(u"C"_s);
    u.quandoMostra(u"[C ADA]"_s, [&] {
        u.web.db->esegui(u"SELECT pg_terminate_backend(pid, 60000) FROM pg_stat_activity "
                         "WHERE datname = current_database() AND pid <> pg_backend_pid()"_s);
    });
    QVERIFY(u.sincronizza().last().contains(u"Si è verificato l'errore"));
    QCOMPARE(u.segnati(), QStringList({u"B;1"_s, u"C;1"_s}));

    // Half way through a member, and the server quotes the row.
    u.web.db->esegui(u"ALTER TABLE Password ADD CONSTRAINT guasto CHECK (IDAnagrafica = 1)"_s);
    QTest::failOnWarning(QRegularExpression(u"Eijjayuewa"_s));
    const QString errore = u.sincronizza().join(u' ');
    QVERIFY(errore.contains(u"Impossibile scrivere la password") && !errore.contains(u"Eijjayuewa"));
    QCOMPARE(u.web.leggi(u"SELECT Cognome FROM Anagrafica"_s), {u"A"_s});

    u.web.db->esegui(u"ALTER TABLE Password DROP CONSTRAINT guasto"_s);
    QCOMPARE(u.sincronizza(), completato(u"2 anagrafiche pubblicate"_s));
    QCOMPARE(u.web.leggi(u"SELECT (SELECT COUNT(*) FROM Anagrafica), (SELECT COUNT(*) FROM Indirizzo), "
                         "(SELECT COUNT(*) FROM Password)"_s),
             {u"3;6;3"_s});
}

void TestIscrittiInLinea::unErroreNonFermaGliAltri()
{
    Ufficio u;
    for (const QString &cognome : {u"A"_s, u"B"_s, u"C"_s, u"D"_s, u"E"_s})
        u.segnato(cognome);
    u.web.db->esegui(u"ALTER TABLE Anagrafica ADD CHECK (email NOT LIKE 'd%')"_s);
    const auto conEmail = [&](const QString &dominio) {
        u.db.esegui(u"UPDATE ragioniere SET ds_internet = ds_cognome || ?, fl_web = 1"_s, dominio);
        const QStringList detti = u.pubblicaTutti();
        return detti.first().left(44).simplified() + u' ' + detti.last().simplified();
    };
    const QString esito =
        u"NON AGGIORNATI, DA CORREGGERE D ADA - CFD: Aggiornamento completato! 4 anagrafiche pubblicate"_s;
    QCOMPARE(conEmail(u"@nuovi"_s), esito);
    QCOMPARE(u.segnati(), {u"D;1"_s});
    u.db.esegui(u"UPDATE ragioniere SET ds_internet = ''"_s);
    QCOMPARE(u.sincronizza(), completato(u"1 anagrafiche pubblicate"_s));

    QCOMPARE(conEmail(u"@presenti"_s), esito);
    QCOMPARE(u.segnati(), {u"D;1"_s});
    QCOMPARE(u.web.leggi(u"SELECT email FROM Anagrafica ORDER BY Cognome"_s).join(u','),
             u"A@presenti,B@presenti,C@presenti,,E@presenti"_s);
}

void TestIscrittiInLinea::unAttivitaRifiutata()
{
    Ufficio u(u"FlgAttivitaSpecifiche"_s);
    u.segnato(u"ROSSI"_s);
    u.db.esegui(u"INSERT INTO attivita_specifiche VALUES ('Perizie'), ('Stime')"_s);
    u.web.db->esegui(u"ALTER TABLE LC_AltriDati ADD CHECK (KeyKestrova <> 'Perizie')"_s);
    const QStringList detti = u.sincronizza();
    QVERIFY(detti.first().contains(u"\nPerizie: "));
    QCOMPARE(detti.last(1), completato(u"1 anagrafiche pubblicate"_s));
    QCOMPARE(u.web.leggi(u"SELECT KeyKestrova FROM LC_AltriDati WHERE KeyKestrova <> ''"_s), {u"Stime"_s});
}

// But what he has refused online isn't published before the office has decided on it.
void TestIscrittiInLinea::chiAttendeSiPubblicaPerIntero()
{
    Ufficio u(u"FlgNewsletter FlgNewsletterAgg"_s);
    u.web.db->esegui(u"INSERT INTO ProfiloPrivacy VALUES ('BO1', 1), ('BO1', 2)"_s); // the register lacks one
    u.segnato(u"A"_s, {{u"ds_internet"_s, u"vecchia"_s}});
    u.segnato(u"B"_s);
    u.db.esegui(u"INSERT INTO privacy (id, classe, cd_matr, aut_tel_res1, aut_email) VALUES (1, 'C', 1, 1, 1), "
                "(1, 'C', 2, 1, 1)"_s);
    u.sincronizza();
    for (const QString &sql :
         {u"UPDATE Anagrafica SET flgModificato = 1, email = 'sua', Newsletter = 1 WHERE Cognome = 'A'"_s,
          u"UPDATE Privacy SET AutEmail = 0, AutCF = 1 WHERE IDAnagrafica = 1"_s,
          u"INSERT INTO Privacy (IDAnagrafica, IDProfiloPrivacy, AutCF) VALUES (2, 2, 1)"_s})
        u.web.db->esegui(sql);
    u.db.eseguiTutti(u"UPDATE ragioniere SET ds_internet = 'nuova', ds_ind_res = 'VIA PO';"
                     "UPDATE privacy SET aut_tel_res1 = 0 WHERE cd_matr = 1"_s);
    for (const auto &[stato, email] : {std::pair{u"N"_s, 0}, {u"S"_s, 0}, {u"A"_s, 1}}) {
        u.db.esegui(u"UPDATE SorvaneAnagrafica SET Stato = ?"_s, stato);
        u.db.esegui(u"UPDATE ragioniere SET fl_web = 1"_s);
        u.sincronizza();
        QCOMPARE(u.web.leggi(
                     u"SELECT email, Newsletter, flgModifichePendenti, Indirizzo, AutTelRes1, AutEmail, AutCF "
                     "FROM Anagrafica a JOIN Indirizzo i ON i.IDAnagrafica = a.IDAnagrafica AND CodTipoIndirizzo = 'R' "
                     "JOIN Privacy p ON p.IDAnagrafica = a.IDAnagrafica AND IDProfiloPrivacy = 1 ORDER BY Cognome"_s),
                 QStringList({u"nuova;0;0;VIA PO;0;%1;0"_s.arg(email), u"nuova;0;0;VIA PO;1;1;0"_s}));
        QCOMPARE(u.leggi(u"SELECT COALESCE(Valori ->> '$.autemail', 0) FROM SorvaneInviate WHERE cd_matr = 1 "
                         "AND IdAggiornamento = 0 AND Tabella = 'SorvanePrivacy'"_s),
                 {QString::number(email)});
    }
    QCOMPARE(u.leggi(u"SELECT email FROM SorvaneAnagrafica"_s), {u"sua"_s});
    QCOMPARE(u.web.leggi(u"SELECT IDAnagrafica, AutCF FROM Privacy WHERE IDProfiloPrivacy = 2"_s), {u"2;1"_s});
}

void TestIscrittiInLinea::laCongruenzaSoloDopoUnGiroIntero()
{
    Ufficio u;
    u.segnato(u"A"_s);
    u.segnato(u"B"_s);
    u.web.db->esegui(u"INSERT INTO Anagrafica (CodCliente, CdMatr, Cognome, CodiceFiscale, ElaborazioneAlbo) "
                     "VALUES ('BO1', 77, 'SPARITO', 'CFS', 'ieri'), ('ALTRO', 77, 'SUO', 'CFX', 'ieri')"_s);
    u.web.db->esegui(u"INSERT INTO AnagraficaQuota (CodCliente, IdAnagrafica) VALUES ('BO1', 1), ('ALTRO', 2)"_s);
    const auto pubblicati = [&] { return u.web.leggi(u"SELECT Cognome FROM Anagrafica ORDER BY 1"_s).join(u' '); };
    u.quandoMostra(u"[A ADA]"_s, [&] { u.fermato = true; });
    QCOMPARE(u.pubblicaTutti(), {u"Aggiornamento interrotto!"_s});
    QCOMPARE(pubblicati(), u"A SPARITO SUO"_s);
    QCOMPARE(u.segnati(), {u"B;1"_s});
    u.sincronizza();
    QCOMPARE(pubblicati(), u"A B SPARITO SUO"_s);
    QCOMPARE(u.web.leggi(u"SELECT CdMatr FROM Anagrafica WHERE Cognome = 'SPARITO'"_s), {u"77"_s}); // as it was

    QCOMPARE(u.pubblicaTutti(), completato(u"2 anagrafiche pubblicate"_s));
    QCOMPARE(pubblicati(), u"A B SUO"_s);
    QCOMPARE(u.web.leggi(u"SELECT CodCliente FROM AnagraficaQuota"_s), {u"ALTRO"_s});
    QCOMPARE(u.web.leggi(u"SELECT IdAnagrafica, InfoEvento FROM S_LogEvento WHERE EsitoEvento = 1000"_s),
             {u"1;[BO1] Eliminata anagrafica non trovata su Ravi: CFS"_s});
}

// Yesterday's register was put back: B gets the key that A had, and A another one. What the service counts as fetched
// from C is fetched again.
void TestIscrittiInLinea::ognunoHaLaSuaRiga()
{
    Ufficio u;
    for (const QString &cognome : {u"C"_s, u"A"_s})
        u.segnato(cognome);
    u.sincronizza();
    const QString righe =
        u"SELECT Cognome, IDAnagrafica, (SELECT MAX(PwdHash) FROM Password p "
        "WHERE p.IDAnagrafica = a.IDAnagrafica) FROM Anagrafica a WHERE Cognome IN ('A', 'C') ORDER BY 1"_s;
    const QStringList prima = u.web.leggi(righe);
    u.web.db->esegui(u"UPDATE Anagrafica SET flgModifichePendenti = 1 WHERE Cognome = 'C'"_s);
    u.db.eseguiTutti(u"DELETE FROM ragioniere WHERE cd_matr = 2; DELETE FROM stato_attuale WHERE cd_matr = 2;"
                     "DELETE FROM status_ragioniere WHERE cd_matr = 2; DELETE FROM SorvaneInviate WHERE cd_matr = 2;"
                     "INSERT INTO VekGenerali (Nome) VALUES ('SorvaneDopoRipristino')"_s);

    u.segnato(u"B"_s);
    QVERIFY_THROWS_EXCEPTION(Rifiuto, Sorvane::PasswordIscritto(u.sessione, 2)); // not A's
    QVERIFY(u.sincronizza().last().contains(u"1 variazioni anagrafiche importate"));
    QCOMPARE(u.web.leggi(righe), prima);
    QCOMPARE(u.segnato(u"A"_s), 3);
    QCOMPARE(u.sincronizza(), completato(u"1 anagrafiche pubblicate"_s));
    QCOMPARE(u.web.leggi(righe), prima);
    QCOMPARE(u.web.leggi(u"SELECT CdMatr, Cognome FROM Anagrafica ORDER BY 1"_s),
             QStringList({u"1;C"_s, u"2;B"_s, u"3;A"_s}));

    // The same without a tax code: his name tells.
    u.web.db->esegui(u"UPDATE Anagrafica SET CodiceFiscale = '' WHERE Cognome = 'A'"_s);
    u.db.eseguiTutti(u"DELETE FROM SorvaneInviate WHERE cd_matr = 3; UPDATE ragioniere SET cd_fiscale = '', "
                     "ds_cognome = 'D', fl_web = 1 WHERE cd_matr = 3"_s);
    QCOMPARE(u.sincronizza(), completato(u"1 anagrafiche pubblicate"_s));
    QCOMPARE(u.web.leggi(righe), prima);
    QCOMPARE(u.web.leggi(u"SELECT Cognome FROM Anagrafica WHERE CdMatr = 3"_s), {u"D"_s});
    u.db.eseguiTutti(u"DELETE FROM SorvaneInviate WHERE cd_matr = 3; UPDATE ragioniere SET ds_nome = 'IDA', fl_web = 1 "
                     "WHERE cd_matr = 3"_s); // of the same family
    u.sincronizza();
    QCOMPARE(u.web.leggi(u"SELECT Nome FROM Anagrafica WHERE Cognome = 'D' ORDER BY 1"_s),
             QStringList({u"ADA"_s, u"IDA"_s}));
}

PROVA(TestIscrittiInLinea)
#include "test_members.moc"
