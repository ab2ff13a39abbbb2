#include "exchange/unload/unload_fixture.h"
#include "platform/values/files.h"
#include "support/impatient_user.h"
#include "support/test_main.h"

using namespace Scarico;

class TestScarico : public QObject
{
    Q_OBJECT

private slots:
    void valori_data();
    void valori();
    void colonneSiNo();
    void chiRestaFuori();
    void negato_data();
    void negato();
    void negatoOvunque();
    void ilVecchioFileResta();
};

void TestScarico::valori_data()
{
    QTest::addColumn<QString>("edizione"); // and customer
    QTest::addColumn<int>("casella");
    QTest::addColumn<QString>("sql");
    QTest::addColumn<QString>("colonna");
    QTest::addColumn<QString>("atteso");
    const auto caso = [](const char *edizione, Casella casella, const QByteArray &sql, const char *colonna,
                         const char *atteso) {
        QTest::addRow("%s %s", edizione, colonna)
            << QString::fromUtf8(edizione) << int(casella) << QString::fromUtf8(sql) << QString::fromUtf8(colonna)
            << QString::fromUtf8(atteso);
    };
    const QByteArray suo = "UPDATE ragioniere SET ";
    caso("TESSAVORNE", Nascita, suo + "dt_nascita = '1970-02-01'", "Data Nascita", "01/02/1970");
    caso("TESSAVORNE", Decesso, suo + "fl_decesso = 's'", "Deceduto", "Sì");
    caso("TESSAVORNE", AltreAbilitazioni, suo + "[legge46/90A_2] = 1, [legge46/90G_2] = 1", "DM 37/08 IEAI Sezioni",
         "AG");
    caso("TESSAVORNE", DatiAlbo, "UPDATE stato_attuale SET dt_evento_al = '2010-05-12'", "Stato",
         "Data: 12/05/2010; Iscritto all'Ravi - Prima iscrizione");
    caso("TESSAVORNE", Cassa,
         "INSERT INTO variazioni_eppi VALUES (1, 1, '2011-01-02', 0, '2011-01-01'), (1, 2, '2012-01-02', 2, NULL)",
         "Variazioni Cassa Previdenza", "02/01/2011 Iscritto (01/01/2011); 02/01/2012 Non iscritto");
    caso("TESSAVORNE", Sigillo,
         "INSERT INTO tb_sigilli (cd_matr, Progressivo, legge818, fl_consegnato, dt_sigillo) "
         "VALUES (1, 1, 1, 1, '2011-01-02'), (1, 2, 0, 0, '2012-01-02')",
         "TimbriSigilli", "Timbro 818 consegnato il 02/01/2011; Timbro restituito il 02/01/2012");
    caso("TESSAVORNE", Attestati,
         "INSERT INTO attestati_frequenza VALUES ('X', 2, NULL); INSERT INTO attestati_frequenza_dich "
         "(cd_matr, attfreq, Progressivo, dt_corso, ore_corso) VALUES (1, 'X', 1, '2011-01-02', 0)",
         "Attestati Frequenza DL 81/08", "X | 02/01/2011 | ");
    const QByteArray carte = "INSERT INTO tb_tesserini (numero, cd_classe, cd_matr, dt_tesserino, Password) "
                             "VALUES (7, 'C', 1, '2011-01-02', 'x'), (8, 'P', 1, '2012-01-02', 'y')";
    caso("TESSAVORNE", Tesserino, carte, "Tesserino", "Tesserino nr. 7 del 02/01/2011");
    caso("TESSAVORNE", Tesserino, carte, "Password", "");
    caso("TESSAVORNE", Praticantato,
         suo + "cd_fiscale = ''; INSERT INTO praticante (cd_matr, cd_fiscale) VALUES (5, '')",
         "Numero Iscrizione Praticante", "");
    const QByteArray recapito =
        suo
        + "fl_recapito = '2', ds_ind_res = 'CASA'; INSERT INTO altri_recapiti (cd_classe, cd_matr, "
          "progressivo_recapito, ds_indirizzo, flg_invio_corr) VALUES ";
    caso("SOLVARIS", Corrispondenza, recapito + "('P', 1, 1, 'ALTROVE', 1)", "Indirizzo Recapito", "CASA");
    caso("FALCORIN", Corrispondenza, recapito + "('C', 1, 1, 'ALTROVE', 1)", "Invio Corrispondenza", "Altro recapito");
    const QByteArray trasferito =
        "UPDATE stato_attuale SET cd_mot_evento_al = 'TR'; UPDATE status_ragioniere SET cd_mot_evento = 'TR', "
        "nr_protocollo = '9'; UPDATE motivo_evento SET ds_mot_evento = 'Trasferito'; UPDATE tipo_evento SET "
        "ds_tip_evento = 'Iscrizione';"
        "INSERT INTO tb_domande_rag (nr_protocollo, cd_matr, cd_sg_prov_collegio, cd_old_iscr, cd_data_dal, "
        "cd_data_al, ds_motivo, cd_mot_domanda, cd_tipo_domanda, cd_mot_evento) "
        "VALUES ('9', 1, 'FE', '33', '2001-01-01', '2010-01-01', 'lavoro', 'AL', 'IS', 'TR'), "
        "('9', 2, 'RA', '1', NULL, NULL, 'altrui', 'AL', 'IS', 'TR')";
    caso("DORVALIS", DatiAlbo, trasferito, "Descrizione Stato",
         "Proveniente dall'Ravi di FE dove era iscritto con il numero 33 dal 01/01/2001 al 01/01/2010");
    caso("DORVALIS", Status, trasferito, "Status", "12/05/2010  Iscrizione  Trasferito lavoro");
    caso("SEVRANTE", Sesso, trasferito, "Status", "12/05/2010   Iscrizione   Trasferito");
    caso("ZORVANTE QZA-05", Status, trasferito, "Status", "Trasferito");
    caso("ZORVANTE", DatiAlbo, trasferito + "; UPDATE tb_domande_rag SET ds_ordine = 'EMILIA'", "Trasferito Da",
         "EMILIA");
    caso("ZORVANTE", Settori,
         "DELETE FROM tb_settori; INSERT INTO tb_settori (AppName, Sezione, Settore) VALUES ('ZORVANTE', 'A', 'a');"
         "INSERT INTO Settori_Rag (cd_matr, Sezione, Settore, DataAbil, SessioneAbil) VALUES (1, 'A', 'a', "
         "'2015-01-01', 'Seconda')",
         "DataAbilTitoloProfessionale", "2015-11-01");
    caso("NEBROVA", Iscrizione, suo + "[Set] = 'B'; UPDATE status_ragioniere SET [Set] = 'B', dt_evento = '2014-03-04'",
         "Data Iscrizione", "2014-03-04");
    caso("NEBROVA", Cassa, suo + "iscr_cassa_prev = '2'", "Stato Cassa Prev", "Pensionato");
    for (const char *edizione : {"TESSAVORNE", "FALCORIN", "PALMERODE", "BELMIRAX", "LUMERADO", "NEBROVA"})
        caso(edizione, Cassa, suo + "iscr_cassa_prev = '', iscr_eppi = NULL", "Stato Cassa Prev", "");
    caso("KELVANTO", Cassa, suo + "iscr_cassa_prev = '9'", "Stato Cassa Prev", "Iscritto altra Cassa di Previdenza");
    const QByteArray dallaScheda = suo
                                   + "iscr_eppi = 2, matr_iscr_eppi = 'N2', iscr_cassa_prev = '0', "
                                     "matr_iscr_cassa_prev = 'V1', dt_iscr_cassa_prev = '2001-02-03'";
    caso("NEBROVA", Cassa, dallaScheda, "Stato Cassa Prev", "Pensionato");
    caso("FALCORIN", Cassa, dallaScheda, "Stato Cassa Prev", "Non iscritto");
    caso("DORVALIS", Cassa, dallaScheda, "Codice Cassa Prev", "N2 ");
    caso("SOLVARIS", Cassa, dallaScheda, "Data Iscrizione Cassa Prev", "");
    caso("COLLEGIO", Abilitazione, suo + "ds_prov_abil = 'ROMA', dt_abilitazione = '1998-06-30'",
         "AbilitazioneSessione ", "ROMA 1° Sessione  1998");
    caso("MERIDANT", AltriDati, suo + "ds_assicurazione = 'Alfa', nr_assicurazione_massimale = 150000000",
         "Assicurazione Professionale", "Alfa - Massimale € 1.500.000");
    caso("NEBROVA", AltriDati,
         "INSERT INTO associati (cd_gruppo, ds_descrizione) VALUES (4, 'SUO'), (5, 'ALTRUI'); INSERT INTO "
         "componenti_associati (cd_gruppo, cd_classe, cd_matr) VALUES (4, 'C', 1), (5, 'P', 1)",
         "Studi Associati", "SUO");
    caso("MERIDANT", AltreAttivita,
         "DELETE FROM tb_attivita; INSERT INTO tb_attivita VALUES ('3', 1, 'Paghe', NULL); INSERT INTO altreattivita "
         "(cd_matr, tipo_att, cd_att, ds_descrizione, Progressivo) VALUES (1, '3', 1, 'edili', 1); INSERT INTO "
         "VekGenerali (Nome, note) "
         "VALUES ('AttivitaAggiuntiva3', 'D''ufficio')",
         "Altre Attività", "D'ufficio: Paghe - edili");
    caso("LUMERADO", Residenza, suo + "ds_ind_res = 'Via 4 Novembre, 12 B'", "CivicoResidenza", "12 B");
    caso("LUMERADO", Residenza, suo + "ds_ind_res = 'Piazza Duomo'", "IndirizzoResidenza", "Piazza Duomo");
    caso("LUMERADO QZA-19", AltreAbilitazioni, suo + "fl_RRA = 1", "Responsabile Rischio Amianto", "Si");
    caso("SOLVARIS QZA-12", DatiAlbo, suo + "nr_collegio = 10250", "Num Iscrizione", "250");
    caso("SOLVARIS", Disponibilita,
         "DELETE FROM tb_altri_dati; INSERT INTO tb_altri_dati VALUES ('DS', 1, 0, 'Esami'), ('DS', 1, 1, 'Orali');"
         "INSERT INTO altri_dati VALUES (1, 'DS', 1, 1, NULL)",
         "Disponibilità", "Orali");
    caso("SOLVARIS", Questionario,
         "INSERT INTO tb_altri_dati2 VALUES ('Q', 1, 0, 'Voce'), ('Q', 2, 0, 'Voce'), ('Q', 2, 1, 'Sempre');"
         "INSERT INTO altri_dati2 VALUES (1, 'Q', 2, 1); REPLACE INTO VekGenerali (Nome, Valore) VALUES "
         "('Questionario2K', '1')",
         "Q - Voce 2", "Sempre; ");
    const QByteArray commissione =
        "INSERT INTO commissioni_edilizie (tipo, comune, provincia, cd_matr_nominato2, dt_nomina) "
        "VALUES (1, 'IMOLA', 'BO', 1, '2011-01-02')";
    caso("SOLVARIS", Nomine, commissione, "Nomine CommEdil", "IMOLA (BO) dal 02/01/2011");
    caso("SOLVARIS", StoricoNomine, commissione, "Storico Nomine in Commissione",
         "Commissione Urbanistica   nel Comune di IMOLA  in Prov di BO    "
         "Data Nomina: 02/01/2011     Nominato ROSSI UGO avente come Numero di Iscrizione 101;\r\n");
    caso("FALCORIN", Sorteggi,
         "INSERT INTO sorteggi (id, sorteggio) VALUES (1, 'Uno'), (2, 'Due'); INSERT INTO componenti_sorteggio "
         "VALUES (1, 1, 0), (1, 2, 1)",
         "Storico Sorteggi e Terne", "  Sorteggio: Uno                 Terminato: No  ;\r\n");
    caso("QUINTAVE", Provvedimenti,
         "REPLACE INTO VekGenerali (Nome, Valore) VALUES ('PubblicazioneDisciplina', '1'); INSERT INTO disciplinare "
         "(cd_matr, dt_istruttoria, dt_chiusura, tipo_provvedimento) VALUES (1, '2025-01-02', '2026-01-02', 3)",
         "ProvvedimentiDisciplinari", "Censura del 02/01/2026\r\n");
}

void TestScarico::valori()
{
    QFETCH(QString, edizione);
    QFETCH(int, casella);
    QFETCH(QString, sql);
    QFETCH(QString, colonna);
    ProvaScarico prova(edizione.section(u' ', 0, 0), edizione.section(u' ', 1));
    prova.iscritto(u"ROSSI"_s, u"UGO"_s);
    prova.db.eseguiTutti(sql);
    QTEST(prova.scarica({{Nominativo, Casella(casella)}}).at(0).testo(QStringView(colonna)), "atteso");
}

void TestScarico::colonneSiNo()
{
    ProvaScarico prova(u"FALCORIN"_s);
    prova.iscritto(u"ROSSI"_s, u"UGO"_s);
    prova.db.eseguiTutti(u"PRAGMA foreign_keys = OFF; INSERT INTO consulenze_giudice_dichiarate VALUES (1, 'Nome'), "
                         u"(1, 'città \"d''arte\"'), "
                         "(99, 'CITTÀ \"D''ARTE\"'), (99, 'Ponti')"_s);
    Record riga = prova.scarica({{Nominativo, Consulenze}}).at(0);
    QCOMPARE(riga.colonne().nomi().mid(3).join(u'|'), u"CITTÀ \"D'ARTE\"|NOME 2|PONTI"_s);
    QCOMPARE(riga.valori().mid(3), (QVariantList{1, 1, 0}));

    for (int i = 0; i < 300; ++i)
        prova.db.esegui(u"INSERT INTO consulenze_giudice_dichiarate VALUES (1, ?)"_s, u"A%1"_s.arg(i));
    riga = prova.scarica({{Nominativo, Consulenze}}).at(0);
    QCOMPARE(riga.valori().size(), 255);
    QVERIFY(riga.vero(254));
    QVERIFY(prova.avvisi.value(0).contains(u"numero di campi massimo"));
}

void TestScarico::chiRestaFuori()
{
    ProvaScarico prova;
    for (const QString &cognome : {u"MAI"_s, u"ALTRO"_s, u"QUESTO"_s})
        prova.iscritto(cognome, u"UGO"_s, {{u"nr_tl_res"_s, u"333"_s}});
    prova.impostazioni.ScriviByNome(u"Cellulare"_s, u"nr_tl_res"_s);
    prova.db.eseguiTutti(u"REPLACE INTO tb_privacy VALUES (1, 'Rete'), (2, 'Carta'); INSERT INTO privacy (id, classe, "
                         u"cd_matr, aut_tel_res1) "
                         "VALUES (2, 'P', 1, 1), (2, 'C', 2, 1), (1, 'C', 3, 1), (2, 'C', 3, 0)"_s);
    const auto righe = prova.scarica({{Nominativo, TelResidenza, Privacy}, 1});
    QCOMPARE(righe.size(), 2u);
    QVERIFY(righe[0].nullo(u"Telefono") && righe[0].nullo(u"AutPcyCodice"));
    QCOMPARE(righe[1].testo(u"Telefono") + righe[1].testo(u"AutPcyDescrizione"), u"333Rete"_s);
    QVERIFY(prova.avvisi.value(0).contains(u"2 su 3"));
    QVERIFY(prova.scarica({{TelResidenza}, Consensi::SoloObbligatori}).at(2).nullo(u"Telefono"));

    prova.db.eseguiTutti(u"UPDATE stato_attuale SET fl_iscritto_elenco = 1 WHERE cd_matr = 2;"
                         "UPDATE ragioniere SET fl_iscritto_elenco = 1, nr_elenco = 7 WHERE cd_matr = 2"_s);
    scaricaIscritti(prova.sessione, {.caselle = {DatiAlbo}, .elencoSpeciale = true}, {prova.file()});
    QCOMPARE(prova.scaricate().size(), 1u);
    QCOMPARE(prova.scaricate()[0].intero(u"Num Iscrizione"), 7);

    // He has left it, and nothing in his record marks him any more.
    prova.db.eseguiTutti(u"UPDATE stato_attuale SET cd_tip_evento_al = 'CA', dt_evento_el = '2025-06-30' WHERE "
                         "cd_matr = 2; UPDATE ragioniere SET fl_iscritto_elenco = 0, cd_stato_attuale = NULL, "
                         "cd_stato_elenco = 'CA' WHERE cd_matr = 2"_s);
    scaricaIscritti(prova.sessione, {.caselle = {Cancellazione}, .elencoSpeciale = true}, {prova.file()});
    QCOMPARE(prova.scaricate()[0].testo(u"Data Cancellazione"), u"2025-06-30"_s);
}

// What a member has refused leaves in no column, however many hold it.
void TestScarico::negato_data()
{
    QTest::addColumn<QString>("consensi");
    QTest::addColumn<QString>("recapito"); // where he gets his post
    QTest::addColumn<QString>("restano"); // of home, office, other address and mailboxes
    QTest::newRow("niente") << QString() << u"3"_s << QString();
    QTest::newRow("posta a casa") << u"aut_res"_s << u"2"_s << u"CASA"_s;
    QTest::newRow("posta in studio, casa consentita") << u"aut_res"_s << u"1"_s << u"CASA"_s;
    QTest::newRow("posta in studio") << u"aut_studio"_s << u"1"_s << u"STUDIO"_s;
    QTest::newRow("altrove serve il consenso per entrambi") << u"aut_studio"_s << u"3"_s << u"STUDIO"_s;
    QTest::newRow("altrove") << u"aut_res aut_studio"_s << u"3"_s << u"ALTROVE CASA STUDIO"_s;
    QTest::newRow("posta elettronica") << u"aut_email"_s << u"2"_s << u"UNO@ DUE@"_s;
    QTest::newRow("pec") << u"aut_legalmail"_s << u"2"_s << u"PEC1@ PEC2@"_s;
}

void TestScarico::negato()
{
    QFETCH(QString, consensi);
    QFETCH(QString, recapito);
    QFETCH(QString, restano);
    for (const QString &edizione : {u"LUMERADO"_s, u"SOLVARIS"_s}) {
        ProvaScarico prova(edizione);
        prova.iscritto(u"ROSSI"_s, u"UGO"_s,
                       {{u"ds_ind_res"_s, u"CASA, 1"_s},
                        {u"ds_localita_res"_s, u"CASA"_s},
                        {u"ds_ind_studio"_s, u"STUDIO, 2"_s},
                        {u"ds_localita_studio"_s, u"STUDIO"_s},
                        {u"ds_internet"_s, u"UNO@"_s},
                        {u"ds_internet2"_s, u"DUE@"_s},
                        {u"ds_legalmail"_s, u"PEC1@"_s},
                        {u"ds_legalmail2"_s, u"PEC2@"_s},
                        {u"fl_recapito"_s, recapito}});
        prova.db.eseguiTutti(u"REPLACE INTO tb_privacy VALUES (1, 'Rete'); INSERT INTO privacy (id, classe, cd_matr) "
                             "VALUES (1, 'C', 1)"_s);
        if (recapito == u"3")
            prova.db.esegui(u"INSERT INTO altri_recapiti (cd_classe, cd_matr, progressivo_recapito, ds_indirizzo, "
                            "flg_invio_corr) VALUES ('C', 1, 1, 'ALTROVE', 1)"_s);
        for (const QString &consenso : consensi.split(u' ', Qt::SkipEmptyParts))
            prova.db.esegui(u"UPDATE privacy SET %1 = 1"_s.arg(consenso));
        if (consensi.isEmpty()) // but a trainee with his key
            prova.db.esegui(u"UPDATE privacy SET classe = 'P', aut_res = 1, aut_studio = 1"_s);
        const Caselle caselle{Nominativo, Corrispondenza, AltriRecapiti, RecapitoProf, Residenza, Email};
        const Record scaricato = prova.scarica({caselle, 1}).at(0);
        QString riga;
        for (const QVariant &valore : scaricato.valori())
            riga += valore.toString() + u'|';
        for (const QString &dato : {u"CASA"_s, u"STUDIO"_s, u"ALTROVE"_s, u"UNO@"_s, u"DUE@"_s, u"PEC1@"_s, u"PEC2@"_s})
            QVERIFY2(riga.contains(dato) == restano.split(u' ').contains(dato), qPrintable(edizione + dato + riga));
    }
}

// Every column of every edition, whatever its name: each consent lets out what it is for, and nothing else.
void TestScarico::negatoOvunque()
{
    const std::pair<QString, QStringView> consensi[]{
        {u"aut_cd_fiscale"_s, u"cd_fiscale"},
        {u"aut_res"_s, u"ds_ind_res ds_localita_res ds_comune_res"},
        {u"aut_studio"_s, u"ds_presso_studio ds_ind_studio ds_localita_studio ds_comune_studio"},
        {u"aut_email"_s, u"ds_internet ds_internet2"},
        {u"aut_legalmail"_s, u"ds_legalmail ds_legalmail2"},
        {u"aut_tel_res1"_s, u"nr_tl_res"},
        {u"aut_tel_res2"_s, u"nr_tl_res2"},
        {u"aut_fax_res1"_s, u"nr_fax_res"},
        {u"aut_fax_res2"_s, u"nr_fax_res2"},
        {u"aut_tel_studio1"_s, u"nr_tl_studio"},
        {u"aut_tel_studio2"_s, u"nr_tl_studio2"},
        {u"aut_tel_studio3"_s, u"nr_tl_studio3"},
        {u"aut_fax_studio1"_s, u"nr_fax_studio"},
        {u"aut_fax_studio2"_s, u"nr_fax_studio2"},
        {u"aut_fax_studio3"_s, u"nr_fax_studio3"},
    };
    Caselle caselle;
    for (int casella = Nominativo; casella <= Provvedimenti; ++casella)
        caselle.insert(Casella(casella));
    QVariantMap valori;
    for (const auto &[consenso, campi] : consensi) {
        for (const QStringView campo : campi.split(u' '))
            valori[campo.toString()] = u'<' + consenso + u'>';
    }
    static const QRegularExpression diChi(u"<(\\w+)>"_s);
    for (const Edizione &edizione : Edizione::tutte()) {
        if (edizione.e({u"VESPARIN"}))
            continue; // it has no unload
        ProvaScarico prova(edizione.codice);
        prova.iscritto(u"ROSSI"_s, u"UGO"_s, valori);
        prova.db.esegui(u"REPLACE INTO tb_privacy VALUES (1, 'Rete')"_s);
        QSet<QString> usciti;
        for (const auto &[consenso, campi] : consensi) {
            prova.db.esegui(u"REPLACE INTO privacy (id, classe, cd_matr, %1) VALUES (1, 'C', 1, 1)"_s.arg(consenso));
            const Record scaricato = prova.scarica({caselle, 1}).at(0);
            for (const QString &colonna : scaricato.colonne().nomi()) {
                const QString di = diChi.match(scaricato.testo(colonna)).captured(1);
                QVERIFY2(di.isEmpty() || di == consenso, qPrintable(edizione.codice + u' ' + colonna + u' ' + di));
                usciti << di;
            }
        }
        QVERIFY2(usciti.contains(u"aut_res"_s) && usciti.contains(u"aut_email"_s), qPrintable(edizione.codice));
    }
}

void TestScarico::ilVecchioFileResta()
{
    ProvaScarico prova;
    prova.iscritto(u"ROSSI"_s, u"UGO"_s);
    prova.scegliTutti();
    scriviFile(prova.file(), "vecchio");
    const Richiesta richiesta{{Nominativo, Email}, 1};
    // Stopped at the last moment, and meanwhile another workstation writes.
    QVERIFY(!scaricaIscritti(prova.sessione, richiesta, {prova.file()}, [&](int, int) {
        Database(prova.db.percorso()).esegui(u"UPDATE ragioniere SET ds_nome = 'LEO'"_s);
        return false;
    }));
    // Stopped while LibreOffice is at work.
    const QString foglio = prova.file(u"foglio.xls"_s);
    {
        const UtenteImpaziente utente;
        QVERIFY_THROWS_EXCEPTION(Interrotto, scaricaIscritti(prova.sessione, richiesta, {foglio, TipoFile::Excel}));
    }
    QVERIFY_THROWS_EXCEPTION(Rifiuto, scaricaIscritti(prova.sessione, {{Settori}}, {prova.file()}));
    prova.db.esegui(u"DROP TABLE privacy"_s);
    QVERIFY_THROWS_EXCEPTION(Rifiuto, scaricaIscritti(prova.sessione, richiesta, {prova.file()}));
    QCOMPARE(leggiFile(prova.file()), "vecchio");
    QCOMPARE(QDir(prova.cartella.path()).entryList(QDir::Files | QDir::Hidden).size(), 1);
}

PROVA(TestScarico)
#include "test_unload.moc"
