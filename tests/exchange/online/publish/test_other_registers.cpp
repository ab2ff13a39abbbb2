#include "office.h"
#include "support/test_main.h"

class TestAltreAnagrafiche : public QObject
{
    Q_OBJECT

private slots:
    void praticanti();
    void numeriDeiPraticanti();
    void senzaProfessionista();
    void studiEGruppi();
    void unoStudioDiventaSocieta();
    void unErroreNonFermaGliAltri();
    void laCongruenzaTogliePerIlSoloCliente();
};

void TestAltreAnagrafiche::praticanti()
{
    Ufficio u(u"FlgPraticanti"_s);
    u.iscritto(u"DOMINUS"_s, u"UGO"_s, {{u"cd_fiscale"_s, u"RSSMRA85T10A562X"_s}});
    u.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_stato_corr, fl_web, "
                "cd_nr_collegio, ds_cognome_prof, cd_classe_prof, cd_matr_prof) VALUES "
                "(1, 'UNO', 'A', 'IS', 1, 0, 'LIBERO', NULL, NULL), (2, 'DUE', 'B', 'IS', 1, 101, NULL, 'C', 1), "
                "(3, 'TRE', 'C', 'CA', 1, 0, NULL, NULL, NULL)"_s);
    const QString pubblicati =
        u"SELECT NumIscrizione, DominusCognome, DominusCodiceFiscale FROM Praticante ORDER BY 1"_s;
    const auto segni = [&] { return u.leggi(u"SELECT fl_web FROM praticante ORDER BY cd_matr"_s).join(u""_s); };
    u.quandoMostra(u"Esportazione Praticanti: 2 di 3"_s, [&] { u.fermato = true; });
    QCOMPARE(u.sincronizza(), {u"Elaborazione interrotta!"_s});
    QCOMPARE(segni(), u"111"_s);
    QCOMPARE(u.sincronizza(),
             completato(u"3 praticanti pubblicati\r\n"
                        "Praticanti il cui professionista non ha un codice fiscale corretto: DUE B"_s));
    QCOMPARE(u.web.leggi(pubblicati), QStringList({u"1;LIBERO;"_s, u"2;DOMINUS;"_s}));
    u.db.eseguiTutti(u"UPDATE ragioniere SET cd_fiscale = 'RSSMRA85T10A562S'; UPDATE praticante SET fl_web = 1"_s);

    u.quandoMostra(u"[TRE C]"_s, [&] {
        Database(u.db.percorso()).esegui(u"UPDATE praticante SET cd_stato_corr = 'CA', fl_web = 1 WHERE cd_matr = 1"_s);
    });
    QCOMPARE(u.sincronizza(), completato(u"3 praticanti pubblicati"_s));
    QCOMPARE(u.web.leggi(pubblicati), QStringList({u"1;LIBERO;"_s, u"2;DOMINUS;RSSMRA85T10A562S"_s}));
    QCOMPARE(segni(), u"100"_s);
    u.sincronizza();
    QCOMPARE(u.web.leggi(pubblicati).size(), 1);
}

// The service knows KELVANTO's by their key, whatever their papers say.
void TestAltreAnagrafiche::numeriDeiPraticanti()
{
    for (const auto &[edizione, numero] :
         {std::pair{u"NEBROVA"_s, u"17"_s}, {u"DORVALIS"_s, u"A 5"_s}, {u"KELVANTO"_s, u"17"_s}}) {
        Ufficio u(u"FlgPraticanti"_s, edizione);
        u.db.esegui(u"INSERT INTO praticante (cd_matr, sezione, nr_sezione, cd_stato_corr, fl_web) "
                    "VALUES (17, 'A', 5, 'IS', 1)"_s);
        u.sincronizza();
        QCOMPARE(u.web.leggi(u"SELECT NumIscrizione FROM Praticante"_s), {numero});
    }
}

// Two members have the number of the supervisor; of the other trainee's nobody knows who he was.
void TestAltreAnagrafiche::senzaProfessionista()
{
    Ufficio u(u"FlgPraticanti"_s);
    for (const QString &cognome : {u"UNO"_s, u"DUE"_s})
        u.iscritto(cognome, u"UGO"_s, {{u"nr_collegio"_s, 7}, {u"cd_fiscale"_s, u"RSSMRA85T10A562S"_s}});
    u.db.esegui(u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_stato_corr, fl_web, cd_nr_collegio, "
                "ds_cognome_prof, cd_classe_prof, cd_matr_prof) VALUES (1, 'PRIMO', 'A', 'IS', 1, 7, 'UNO', 'C', 1), "
                "(2, 'SECONDO', 'B', 'IS', 1, 8, 'PERSO', NULL, NULL)"_s);
    QCOMPARE(u.sincronizza(), completato(u"2 praticanti pubblicati\r\n"
                                         "Praticanti il cui professionista non è in archivio: SECONDO B"_s));
    QCOMPARE(u.web.leggi(u"SELECT DominusCognome, DominusCodiceFiscale FROM Praticante ORDER BY CdMatr"_s),
             QStringList({u"UNO;RSSMRA85T10A562S"_s, u"PERSO;"_s}));
}

void TestAltreAnagrafiche::studiEGruppi()
{
    Ufficio u(u"FlgStp FlgGruppi"_s);
    for (const QString &cognome : {u"SOCIO"_s, u"USCITO"_s, u"ESTRANEO"_s})
        u.iscritto(cognome, u"UGO"_s);
    u.db.eseguiTutti(u"INSERT INTO enti (cd_ente, ds_ente) VALUES (1, 'BANCA');"
                     "INSERT INTO praticante (cd_matr, ds_cognome) VALUES (1, 'ALLIEVO');"
                     "INSERT INTO associati (cd_gruppo, ds_descrizione, cd_stato_attuale, nr_sezione, fl_web) "
                     "VALUES (1, 'ALFA STP', 'IS', 4, 1), (2, 'STUDIO', NULL, NULL, 1);"
                     "INSERT INTO componenti_associati (cd_gruppo, cd_classe, cd_matr, Fl_legale_rapp, "
                     "Fl_socio_invest, Fl_non_socio, "
                     "dt_cessazione) VALUES (1, 'C', 1, 1, 1, 0, '2026-03-17'), (1, 'C', 2, 0, 0, 0, '2026-03-16'), "
                     "(1, 'C', 3, 0, 0, 1, NULL), (1, 'E', 1, 0, 1, 0, NULL);"
                     "INSERT INTO gruppi (cd_gruppo, ds_descrizione, cd_gruppo_padre, dt_cessazione, fl_web) "
                     "VALUES (1, 'FIGLIO', 2, '2026-03-17', 1), (2, 'PADRE', 0, NULL, 1);"
                     "INSERT INTO componenti VALUES (1, 1, 'P', 'Segretario');"
                     "INSERT INTO gruppi_calendario VALUES (1, '2026-02-03 17:30:00', NULL);"_s);
    QCOMPARE(u.sincronizza(), completato(u"1 STP e studi associati pubblicati\r\n2 gruppi e commissioni pubblicati"_s));
    const QString soggetti =
        u"SELECT CodTipoSoggetto, Denominazione, STP_NumIscrizione, IdSoggettoPadre FROM Soggetto ORDER BY IdSoggetto"_s;
    QCOMPARE(u.web.leggi(soggetti), QStringList({u"T;ALFA STP;4;Null"_s, u"G;FIGLIO;Null;3"_s, u"G;PADRE;Null;0"_s}));
    QCOMPARE(u.web.leggi(u"SELECT IdSoggetto, Cognome, Denominazione, Carica FROM SoggettoComponente ORDER BY 1, 2"_s),
             QStringList({u"1;;BANCA;Socio investitore"_s, u"1;SOCIO;;Legale rappresentante"_s,
                          u"2;ALLIEVO;Null;Segretario"_s}));
    QCOMPARE(u.web.leggi(u"SELECT IdSoggetto, Data FROM SoggettoData"_s), {u"2;2026-02-03 17:30:00"_s});
    QCOMPARE(u.leggi(u"SELECT ds_descrizione, fl_web FROM associati WHERE fl_web"_s), {u"STUDIO;1"_s});

    u.dialogo.attendi(std::chrono::hours(24));
    u.db.esegui(u"UPDATE associati SET cd_stato_attuale = 'CA', fl_web = 1 WHERE cd_gruppo = 1"_s);
    u.sincronizza();
    QCOMPARE(u.web.leggi(soggetti), {u"G;PADRE;Null;0"_s});
    QCOMPARE(u.web.leggi(u"SELECT 1 FROM SoggettoComponente UNION SELECT 1 FROM SoggettoData"_s), QStringList());
}

// Published as a practice before its registration, it doesn't stand there twice; also where one kind isn't published.
void TestAltreAnagrafiche::unoStudioDiventaSocieta()
{
    for (const QString &opzioni : {u"FlgStp FlgStudiAssociati"_s, u"FlgStudiAssociati"_s}) {
        Ufficio u(opzioni);
        const auto conStato = [&](const QString &stato) {
            u.db.esegui(u"UPDATE associati SET cd_stato_attuale = ?, fl_web = 1"_s, stato);
            u.sincronizza();
            return u.web.leggi(u"SELECT CodTipoSoggetto FROM Soggetto"_s).join(u""_s);
        };
        u.db.esegui(u"INSERT INTO associati (cd_gruppo, ds_descrizione) VALUES (1, 'ALFA')"_s);
        QCOMPARE(conStato(u""_s), u"S"_s);
        QCOMPARE(conStato(u"IS"_s), opzioni.startsWith(u"FlgStp") ? u"T"_s : u""_s);
        QCOMPARE(conStato(u"CA"_s), u""_s);
    }
}

// He stays there as he was, also where everything is published anew. The dead are named no more.
void TestAltreAnagrafiche::unErroreNonFermaGliAltri()
{
    Ufficio u(u"FlgPraticanti FlgStudiAssociati FlgGruppi"_s);
    u.iscritto(u"VIVO"_s, u"UGO"_s);
    u.iscritto(u"MORTO"_s, u"UGO"_s);
    u.db.eseguiTutti(u"INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_stato_corr, fl_web) VALUES "
                     "(1, 'UNO', 'A', 'IS', 1), (2, 'DUE', 'B', 'IS', 1);"
                     "INSERT INTO associati (cd_gruppo, ds_descrizione, fl_web) VALUES (1, 'ALFA', 1), (2, 'BETA', 1);"
                     "INSERT INTO componenti_associati (cd_gruppo, cd_classe, cd_matr) VALUES (2, 'C', 1), (2, 'C', 2);"
                     "INSERT INTO gruppi (cd_gruppo, ds_descrizione, fl_web) VALUES (1, 'GAMMA', 1);"
                     "INSERT INTO componenti VALUES (1, 1, 'C', ''), (1, 2, 'C', '')"_s);
    u.sincronizza();
    u.web.db->esegui(u"ALTER TABLE Praticante ADD CHECK (email <> 'guasta')"_s);
    u.web.db->esegui(u"ALTER TABLE Soggetto ADD CHECK (email <> 'guasta')"_s);
    u.db.eseguiTutti(u"UPDATE praticante SET ds_internet = IIF(cd_matr = 1, 'guasta', 'nuova');"
                     "UPDATE associati SET ds_internet = IIF(cd_gruppo = 1, 'guasta', 'nuova');"
                     "UPDATE ragioniere SET fl_decesso = 'S' WHERE ds_cognome = 'MORTO'"_s);
    u.dialogo.attendi(std::chrono::hours(1)); // else the first run's stamp is this one's
    const QStringList detti = u.pubblicaTutti();
    QCOMPARE(detti.first().count(u'\n'), 3); // the server quotes the whole row, the list doesn't
    QVERIFY(detti.first().contains(u"\nALFA: ") && detti.first().contains(u"\nUNO A: "));
    QVERIFY(detti.last().startsWith(u"Aggiornamento completato!\r\n1 praticanti pubblicati\r\n1 STP"));
    QCOMPARE(u.web.leggi(u"SELECT Cognome, email FROM Praticante ORDER BY 1 DESC"_s),
             QStringList({u"UNO;"_s, u"DUE;nuova"_s}));
    QCOMPARE(u.web.leggi(u"SELECT Denominazione, s.email, (SELECT string_agg(Cognome, ' ') FROM SoggettoComponente c "
                         "WHERE c.IdSoggetto = s.IdSoggetto) FROM Soggetto s ORDER BY 1"_s),
             QStringList({u"ALFA;;Null"_s, u"BETA;nuova;VIVO"_s, u"GAMMA;;VIVO"_s}));
    QCOMPARE(u.leggi(u"SELECT ds_cognome FROM praticante WHERE fl_web UNION ALL SELECT ds_descrizione FROM associati "
                     "WHERE fl_web"_s),
             QStringList({u"UNO"_s, u"ALFA"_s}));
}

void TestAltreAnagrafiche::laCongruenzaTogliePerIlSoloCliente()
{
    Ufficio u;
    for (const QString &tabella : {u"Praticante"_s, u"Soggetto"_s}) {
        u.web.db->esegui(
            u"INSERT INTO %1 (CodCliente, codicefiscale, ElaborazioneAlbo) VALUES ('BO1', 'VECCHIO', 'ieri'), "
            "('BO1', 'A MANO', NULL), ('ALTRO', 'SUO', 'ieri')"_s.arg(tabella));
    }
    const auto rimasti = [&] {
        return u.web.leggi(
            u"SELECT codicefiscale FROM Praticante UNION SELECT codicefiscale FROM Soggetto ORDER BY 1"_s);
    };
    u.sincronizza();
    QVERIFY_THROWS_EXCEPTION(Rifiuto,
                             Sorvane::Sincronizzazione(u.sessione, {.opzioni = {.lette = false}, .tutte = true}, u));
    QCOMPARE(rimasti().size(), 3);
    u.pubblicaTutti();
    QCOMPARE(rimasti(), QStringList({u"A MANO"_s, u"SUO"_s}));
    QCOMPARE(u.web.leggi(u"SELECT InfoEvento FROM S_LogEvento WHERE EsitoEvento = 1000 ORDER BY 1"_s),
             QStringList({u"[BO1] Eliminato praticante non presente nella pubblicazione: VECCHIO"_s,
                          u"[BO1] Eliminato soggetto non presente nella pubblicazione: VECCHIO"_s}));
}

PROVA(TestAltreAnagrafiche)
#include "test_other_registers.moc"
