#include "core/open_register.h"
#include "platform/values/file_copy.h"
#include "platform/values/long_work.h"
#include "support/test_main.h"
#include "update/applications.h"
#include "update/data_tables.h"
#include "update/old_register.h"
#include "update/steps/steps.h"

using Aggiornamento::Esito;

// An old register becomes a new one's equal and loses nothing, or stays as it was.
class TestAggiornamento : public QObject
{
    Q_OBJECT

private slots:
    void versioneDelloSchema();
    void dallaVersione4();
    void ogniEdizione_data();
    void ogniEdizione();
    void daUnProgrammaPerUnoScopo();
    void tabellaRifatta();
    void lettereInUnNumero();
    void fermatoDallUtente_data();
    void fermatoDallUtente();
    void apertoAltrove();
    void tabelleFornite();
    void recordPersi();
    void recordScrittiDaAltri();
    void passoFallito();
    void passi_data();
    void passi();
    void abilitazioneNonVoluta();
    void descrizioni();
    void dominus();
    void chiaviDaiNumeri();
    void domandeDiDueConUnNumero();
    void postaDaSpedire();
    void serverMailFax();
    void soloLaTabellaPropria();
    void interrotto();
};

namespace {

const QString versione = u"SELECT Valore FROM VekGenerali WHERE Nome = 'DBVersione'"_s;
const QString versioneAttuale = u"0031"_s;
const QByteArray improntaSchema = "03761b465e4621f54883bb321add974e"; // of this version

QString allaVersione(const char *numero)
{
    return u"UPDATE VekGenerali SET Valore = '%1' WHERE Nome = 'DBVersione';"_s.arg(QLatin1String(numero));
}

QStringList diverse(const QMap<QString, QString> &prima, const QMap<QString, QString> &dopo)
{
    QStringList tabelle = dopo.keys();
    tabelle.removeIf([&](const QString &tabella) { return prima[tabella] == dopo[tabella]; });
    return tabelle;
}

} // namespace

// A register with a program's version is opened also where it lacks a column, and then nobody is found in it. So a new
// column comes with a new version: see "add a column" in ARCHITECTURE.md. One of another type gets a row in
// passi_data(), with what offices have in it: the update is cancelled where that doesn't fit.
void TestAggiornamento::versioneDelloSchema()
{
    const RegistroVecchio registro;
    const QByteArray schema = registro.schema().join(u'\n').toUtf8();
    QCOMPARE(registro.valore(versione), versioneAttuale);
    QCOMPARE(QCryptographicHash::hash(schema, QCryptographicHash::Md5).toHex(), improntaSchema);
}

void TestAggiornamento::dallaVersione4()
{
    RegistroVecchio registro(u"TESSAVORNE"_s, true);
    const QStringList nuovo = registro.schema();
    const QString conteggi =
        u"SELECT (SELECT COUNT(*) FROM ragioniere), (SELECT COUNT(*) FROM quote_dovute), "
        "(SELECT COUNT(*) FROM tb_notifiche), (SELECT COUNT(*) FROM tb_cittadinanze), "
        "COUNT(DISTINCT ISTAT || Comune), COUNT(DISTINCT ISTAT || DataFine) > 2000 FROM italia_comuni"_s;
    const QString prima = registro.valore(conteggi);
    const QString altre = u"SELECT SUM(ip_quotaEuro) FROM quote_dovute WHERE progressivo > 1"_s;
    const QString giaInEuro = registro.valore(altre);
    registro.sql(
        allaVersione("0004")
        + u"DROP TABLE delib_reg_contenuti; DROP TABLE SorvaneInviate; DROP TABLE tb_quote_mora;"
          "DROP INDEX quote_dovute_importi; CREATE INDEX ragioniere_ricerca ON ragioniere (ds_cognome_ric);"
          "ALTER TABLE ragioniere DROP COLUMN \"fl_legge81/08\";"
          "ALTER TABLE ragioniere RENAME ds_reg_cert_acustico TO ds_regione_certificatore_acustico;"
          "UPDATE quote_dovute SET ip_quota = 193627000, ip_quotaEuro = 0 WHERE progressivo = 1;"
          "DELETE FROM italia_comuni WHERE DataFine IS NOT NULL; DELETE FROM tb_notifiche WHERE Progressivo > 9;"
          "DELETE FROM tb_cittadinanze WHERE id_cittadinanza > 500;"
          "DELETE FROM tb_pagamento WHERE cd_tip IN (0, 4)"_s);
    QFile::setPermissions(registro.percorso, QFile::permissions(registro.percorso) | QFile::WriteGroup);

    QVERIFY2(registro.aggiorna() == Esito::Completato, qPrintable(registro.log));
    QVERIFY2(!registro.log.contains(u"errore", Qt::CaseInsensitive), qPrintable(registro.log));
    QVERIFY(registro.log.trimmed().endsWith(u"puoi uscire."));
    QCOMPARE(registro.schema(), nuovo);
    QCOMPARE(registro.valore(conteggi), prima);
    QCOMPARE(registro.valore(u"SELECT group_concat(des_pagamento, ' ') FROM tb_pagamento"_s),
             u"Nessuno Contanti Bonifico Ruolo"_s); // what the office has taken away stays away
    QCOMPARE(registro.valore(u"SELECT ip_quotaEuro FROM quote_dovute WHERE progressivo = 1"_s), u"100000"_s);
    QCOMPARE(registro.valore(altre), giaInEuro);
    QCOMPARE(registro.valore(versione), versioneAttuale);
    QCOMPARE(registro.valore(u"SELECT page_size FROM pragma_page_size"_s), u"16384"_s);
    QVERIFY(QFile::permissions(registro.percorso) & QFile::WriteGroup);
    QCOMPARE(QFileInfo(registro.percorso).dir().entryList({u"*.mdb"_s}),
             (QStringList{u"Backup20260316103000.mdb"_s, u"Kestrova.mdb"_s}));
    QVERIFY(RegistroAperto::apri(registro.percorso, u"TESSAVORNE"_s, registro.dialogo));
}

void TestAggiornamento::ogniEdizione_data()
{
    QTest::addColumn<QString>("edizione");
    for (const char *edizione : {"TESSAVORNE", "DORVALIS", "MERIDANT", "FALCORIN", "QUINTAVE", "SOLVARIS", "LUMERADO"})
        QTest::newRow(edizione) << QString::fromLatin1(edizione);
}

// Every step runs once, none fails, and the next update finds nothing to change.
void TestAggiornamento::ogniEdizione()
{
    QFETCH(QString, edizione);
    RegistroVecchio registro(edizione, true);
    registro.sql(u"DELETE FROM VekGenerali; DELETE FROM tb_notifiche; DELETE FROM tb_certificati;"
                 "UPDATE ragioniere SET dt_anzianita = '2000-01-01', ds_anzianita = NULL"_s);
    QVERIFY2(registro.aggiorna() == Esito::Completato, qPrintable(registro.log));
    QVERIFY2(!registro.log.contains(QRegularExpression(u"[Ee]rrore|Tabella .*in (creazione|modifica)|Creo "_s)),
             qPrintable(registro.log));
    QCOMPARE(registro.valore(versione), versioneAttuale);
    const auto dati = registro.dati();
    QCOMPARE(registro.aggiorna(), Esito::Completato);
    QCOMPARE(diverse(dati, registro.dati()), QStringList());
    QVERIFY(!registro.log.contains(u"Aggiornamento effettuato"));
}

void TestAggiornamento::daUnProgrammaPerUnoScopo()
{
    RegistroVecchio registro;
    const QStringList schema = registro.schema();
    registro.sql(u"REPLACE INTO VekGenerali (Nome, Valore) VALUES ('Sorvane', '1'); DROP TABLE SorvaneFoto"_s);
    QVERIFY2(registro.aggiorna(u"vekmailpec"_s) == Esito::Completato, qPrintable(registro.log));
    QCOMPARE(registro.schema(), schema);
}

void TestAggiornamento::tabellaRifatta()
{
    RegistroVecchio registro;
    Database(registro.riferimento)
        .eseguiTutti(
            u"INSERT INTO CampiTabella (Ravi, Tabella, Campo, tipo, Attributi, Required, DefaultValue, "
            u"OrdinalPosition) VALUES "
            "('Tutti', 'padri', 'id', 4, 16, 0, NULL, 0), ('Tutti', 'padri', 'numero', 4, 0, 1, '7', 1), "
            "('falcorin', 'padri', 'altrui', 10, 0, 0, NULL, 2);"
            "INSERT INTO CampiDaEliminare VALUES ('tessavorne', 'PADRI', 'vecchio'), ('Tutti', 'nessuna', 'x');"
            "INSERT INTO Indici VALUES ('Tutti', 'padri', 'per_numero', 0, 0, 0);"
            "INSERT INTO CampiIndice VALUES ('Tutti', 'padri', 'per_numero', 'numero', 1)"_s);
    registro.sql(
        u"CREATE TABLE padri (id INTEGER PRIMARY KEY AUTOINCREMENT, NUMERO TEXT, proprio TEXT, vecchio TEXT UNIQUE);"
        "CREATE INDEX per_numero ON padri (NUMERO); CREATE INDEX suo ON padri (proprio);"
        "CREATE TABLE figli (padre INTEGER REFERENCES padri (id) ON DELETE CASCADE, "
        " altro TEXT REFERENCES padri (vecchio));"
        "INSERT INTO padri VALUES (1, '12', 'a', 'x'), (2, NULL, 'b', 'y'), (9, '', 'c', 'z');"
        "DELETE FROM padri WHERE id = 9; INSERT INTO figli VALUES (2, 'y'), (1, 'x'), (44, NULL);"
        "DROP TABLE SorvaneFoto"_s);
    QVERIFY2(registro.aggiorna() == Esito::Completato, qPrintable(registro.log));
    QCOMPARE(registro.valore(u"SELECT *, typeof(numero) FROM padri"_s), u"1,12,a,integer;2,7,b,integer"_s);
    QCOMPARE(registro.valore(u"SELECT padre FROM figli"_s), u"2;1;44"_s);
    QCOMPARE(registro.valore(u"SELECT \"table\", on_delete FROM pragma_foreign_key_list('figli')"_s),
             u"padri,CASCADE"_s);
    QCOMPARE(registro.valore(u"SELECT seq FROM sqlite_sequence WHERE name LIKE '%padri'"_s), u"9"_s);
    QCOMPARE(registro.valore(u"SELECT L.name, \"desc\" FROM pragma_index_list('padri') L, pragma_index_xinfo(L.name) "
                             "WHERE key ORDER BY 1"_s),
             u"per_numero,1;suo,0"_s);
    QVERIFY(!registro.log.contains(u"SorvaneFoto")); // the online service is off
}

void TestAggiornamento::lettereInUnNumero()
{
    RegistroVecchio registro;
    registro.sql(u"DROP TABLE allegati_prat; DROP TABLE tb_compenso;"
                 "CREATE TABLE tb_compenso (cd_concessione INTEGER NOT NULL PRIMARY KEY, vl_ali_ruoli TEXT);"
                 "INSERT INTO tb_compenso VALUES (1, '2.5'), (2, '12abc')"_s);
    const QStringList schema = registro.schema();
    QCOMPARE(registro.aggiorna(), Esito::Annullato);
    QVERIFY2(registro.log.contains(u"'12abc'.\nAggiornamento annullato!"), qPrintable(registro.log));
    QCOMPARE(registro.schema(), schema);
    QCOMPARE(registro.valore(u"SELECT * FROM tb_compenso"_s), u"1,2.5;2,12abc"_s);
}

void TestAggiornamento::fermatoDallUtente_data()
{
    QTest::addColumn<QString>("usaTransazione");
    QTest::newRow("in una transazione") << u"1"_s;
    QTest::newRow("senza") << u"0"_s;
}

void TestAggiornamento::fermatoDallUtente()
{
    QFETCH(QString, usaTransazione);
    RegistroVecchio registro;
    registro.sql(u"REPLACE INTO VekGenerali (Nome, Valore) VALUES ('UsaTransazione', '%1')"_s.arg(usaTransazione));
    registro.sql(u"DROP TABLE allegati_prat"_s);
    const QStringList schema = registro.schema();
    const auto finoAiDati = [&](int) { return !registro.log.contains(u"Modifica dati..."); };
    LavoroLungo::mostraCon([&](const QString &, int) { return finoAiDati; }, {});
    const auto spegni = qScopeGuard([] { LavoroLungo::mostraCon({}); });
    QCOMPARE(registro.aggiorna(), Esito::Annullato);
    QVERIFY2(registro.log.contains(u"Modifica dati...") && !registro.log.contains(u"Errore: "),
             qPrintable(registro.log));
    QCOMPARE(registro.schema(), schema);

    // Nor is a stop in the middle of a step an error that the update can do without.
    Database db(registro.percorso);
    const Aggiornamento::Riepilogo muto;
    const Aggiornamento::Lavoro lavoro{db, db, {}, muto};
    QVERIFY_THROWS_EXCEPTION(Interrotto, lavoro.tenta([] { throw Interrotto(); }));
}

void TestAggiornamento::apertoAltrove()
{
    RegistroVecchio registro;
    {
        const auto altro = RegistroAperto::apri(registro.percorso, u"TESSAVORNE"_s, registro.dialogo);
        registro.dialogo.rispondi(Risposta::Si);
        registro.dialogo.rispondi(Risposta::No);
        QCOMPARE(registro.aggiorna(), Esito::Rinunciato);
        QCOMPARE(registro.dialogo.detti().size(), 2);
        QCOMPARE(registro.log, QString());
    }
    Database fonte(registro.riferimento);
    int rifiutati = 0;
    Aggiornamento::AggiornaDatabase(
        {registro.percorso, registro.applicazione}, fonte, registro.dialogo, {[&](const QString &testo, bool) {
            if (!testo.startsWith(u"Copia di") && !testo.startsWith(u"Compattazione del"))
                return;
            QVERIFY_THROWS_EXCEPTION(DatabaseAperto,
                                     RegistroAperto::apri(registro.percorso, u"TESSAVORNE"_s, registro.dialogo));
            ++rifiutati;
        }});
    QCOMPARE(rifiutati, 2);

    // Two colleagues have taken the release at the same time, and the first is at work again.
    const auto altro = RegistroAperto::apri(registro.percorso, u"TESSAVORNE"_s, registro.dialogo);
    QCOMPARE(Aggiornamento::AggiornaDatabase(
                 {.percorso = registro.percorso, .applicazione = registro.applicazione, .ancheAltrove = true}, fonte,
                 registro.dialogo, {[](const QString &, bool) {}}),
             Esito::Completato);
}

void TestAggiornamento::tabelleFornite()
{
    RegistroVecchio registro;
    Database(registro.riferimento)
        .eseguiTutti(u"CREATE VIEW ragioniere AS SELECT 1; CREATE VIEW buona AS SELECT 5;"
                     "CREATE TABLE ADD_a AS SELECT 2 AS k; CREATE TABLE ADD_b AS SELECT 2 AS ignota; CREATE TABLE "
                     "ADD_c AS SELECT 2 AS k;"
                     "CREATE TABLE INS_d AS SELECT 1 AS k UNION SELECT 2; CREATE TABLE INS_e AS SELECT 1 AS k"_s);
    for (const QChar nome : u"abcd"_s)
        registro.sql(u"CREATE TABLE %1 (k INTEGER PRIMARY KEY, suo); INSERT INTO %1 VALUES (1, 'x')"_s.arg(nome));
    registro.sql(u"INSERT INTO VekGenerali (Nome) VALUES ('add_c')"_s);
    QCOMPARE(registro.aggiorna(), Esito::Completato);
    QCOMPARE(registro.valore(u"SELECT a.k, b.k, c.k, d.*, buona.* FROM a, b, c, d, buona ORDER BY 4"_s),
             u"2,1,1,1,x,5;2,1,1,2,,5"_s);
    for (const QStringView riga : {u"durante la creazione query ragioniere", u"- tabella b  Errore",
                                   u"- tabella c  saltato (impostazione database).", u"e  non presente nel database."})
        QVERIFY2(registro.log.contains(riga), qPrintable(registro.log));
}

void TestAggiornamento::recordPersi()
{
    RegistroVecchio registro(u"TESSAVORNE"_s, true);
    Database(registro.riferimento).esegui(u"CREATE TABLE ADD_enti (cd_ente INTEGER)"_s);
    registro.sql(u"DELETE FROM enti_dest; DELETE FROM enti; INSERT INTO enti (cd_ente) VALUES (1)"_s);
    const auto dati = registro.dati();
    QCOMPARE(registro.aggiorna(), Esito::Annullato);
    QVERIFY2(registro.log.contains(u"Tabella enti: mancano  1 records!"), qPrintable(registro.log));
    QCOMPARE(diverse(dati, registro.dati()), QStringList());
    QCOMPARE(QFileInfo(registro.percorso).dir().entryList({u"ErrKestrova*"_s, u"New*"_s}).size(), 1);
}

// He has got in because somebody has deleted the file of the locks.
void TestAggiornamento::recordScrittiDaAltri()
{
    RegistroVecchio registro;
    Database fonte(registro.riferimento);
    const auto scrive = [&](const QString &testo, bool) {
        if (testo.startsWith(u"Compattazione del"))
            Database(registro.percorso).esegui(u"INSERT INTO enti (cd_ente) VALUES (777)"_s);
    };
    QCOMPARE(
        Aggiornamento::AggiornaDatabase({registro.percorso, registro.applicazione}, fonte, registro.dialogo, {scrive}),
        Esito::Completato);
    QCOMPARE(registro.valore(u"SELECT cd_ente FROM enti WHERE cd_ente = 777"_s), u"777"_s);
}

void TestAggiornamento::passoFallito()
{
    RegistroVecchio registro;
    registro.sql(
        allaVersione("0004")
        + u"INSERT INTO tb_quote_mora (ip_mora) VALUES (193627000);"
          "INSERT INTO quote_dovute (cd_tip_collegio, cd_matr, cd_ann_comp, ip_quota) VALUES ('C', 1, '1999', 100);"
          "CREATE TRIGGER guasto BEFORE UPDATE ON quote_dovute BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
    QCOMPARE(registro.aggiorna(), Esito::Completato);
    QVERIFY(registro.log.contains(u"Imposto Quote in Euro...Errore"));
    QCOMPARE(registro.valore(versione), u"0004"_s);
    QCOMPARE(registro.valore(u"SELECT ip_moraEuro FROM tb_quote_mora"_s), u"0"_s);
    registro.sql(u"DROP TRIGGER guasto"_s);
    registro.aggiorna();
    QCOMPARE(registro.valore(u"SELECT ip_moraEuro FROM tb_quote_mora"_s), u"100000"_s);
}

void TestAggiornamento::passi_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<QString>("prima");
    QTest::addColumn<QString>("domanda");
    QTest::addColumn<QString>("dopo");
    const QString membro =
        u"INSERT INTO ragioniere (cd_matr, nr_albo, nr_collegio, ds_cognome) VALUES (1, 1, 50, 'RE');"_s;
    const QString evento = u"INSERT INTO status_ragioniere (cd_matr, nr_albo, cd_evento, cd_tip_evento, cd_mot_evento, "
                           "dt_evento, dt_dec_canc) VALUES (1, 1, 'AL', 'IS', "_s;
    QTest::newRow("cognome di ricerca")
        << u"SOLVARIS"_s << membro + u"UPDATE ragioniere SET ds_cognome = 'D''ORÌ', ds_cognome_ric = 'ALTRO'"_s
        << u"SELECT ds_cognome_ric FROM ragioniere"_s << u"DORI"_s;
    QTest::newRow("tipo dei titoli di studio")
        << u"COLLEGIO"_s
        << membro
               + u"INSERT INTO titolo_studio (cd_titolo, tipo_studio) VALUES (901, 'L'), (902, NULL); "
                 "INSERT INTO titolo_studio_rag (cd_matr, progressivo, cd_titolo, tipo_studio) "
                 "VALUES (1, 1, 901, 'D'), (1, 2, 902, 'D');"
                 "INSERT INTO Settori_Rag (cd_matr, Sezione, Settore) VALUES (1, 'A', 'a')"_s // by which of the two?
        << u"SELECT tipo_studio, ProgressivoTS FROM titolo_studio_rag JOIN Settori_Rag USING (cd_matr) "
           "ORDER BY progressivo"_s
        << u"L,0;D,0"_s;
    QTest::newRow("indirizzi noti a INI-PEC")
        << u"COLLEGIO"_s
        << u"INSERT INTO ragioniere (cd_matr, cd_ini_pec, ds_legalmail) VALUES (1, 3, 'a@pec.it'), (2, 2, 'b@pec.it')"_s
        << u"SELECT ds_ini_pec FROM ragioniere ORDER BY cd_matr"_s << u"a@pec.it;"_s;
    QTest::newRow("telefono e fax") << u"COLLEGIO"_s
                                    << allaVersione("")
                                           + u"INSERT INTO simpatizzante (cd_matr, nr_fax_ab) VALUES (1, '5')"_s
                                    << u"SELECT nr_telefono_ab, quote(nr_fax_ab) FROM simpatizzante"_s << u"5,''"_s;
    QTest::newRow("comuni doppi")
        << u"COLLEGIO"_s
        << u"INSERT INTO italia_comuni (ISTAT, Comune, DataFine) VALUES ('X', 'Y', NULL), ('X', 'Y', '2001-01-01')"_s
        << u"SELECT quote(DataFine) FROM italia_comuni WHERE ISTAT = 'X'"_s << u"NULL"_s;
    QTest::newRow("ordini mancanti") << u"SEVRANTE"_s << u"DELETE FROM ElencoOrdini"_s
                                     << u"SELECT Comune, Ordine, CodTipoOrdine FROM ElencoOrdini WHERE Sigla = 'PR'"_s
                                     << u"PARMA,Collegio dei Professionisti della Provincia di PARMA,"_s;
    QTest::newRow("sezioni mancanti")
        << u"NEBROVA"_s << u"DELETE FROM tb_settori WHERE Sezione > 'B'; UPDATE tb_settori SET Titolo = 'suo'"_s
        << u"SELECT Sezione, NomeSezione, Titolo = 'suo' FROM tb_settori ORDER BY 1"_s
        << u"A,Elenco Professionisti,1;B,Elenco Pubblicisti,1;C,Elenco Speciale,0;D,Elenco Stranieri,0"_s;
    QTest::newRow("notifica col numero preso")
        << u"COLLEGIO"_s
        << u"UPDATE tb_notifiche SET cd_rep_nome = 'mia.doc', cd_statomot = 'TR' WHERE cd_rep_nome = 'notis.doc'"_s
        << u"SELECT cd_rep_nome, Progressivo = 10 FROM tb_notifiche WHERE cd_rep_nome IN ('mia.doc', 'notis.doc')"_s
        << u"mia.doc,1;notis.doc,0"_s;
    QTest::newRow("notifiche dell'ufficio")
        << u"DORVALIS"_s
        << u"UPDATE tb_notifiche SET cd_statomot = '' WHERE cd_rep_nome = 'notprca.doc';"
           "UPDATE tb_notifiche SET cd_statomot = 'DR' WHERE cd_rep_nome = 'notrig.doc';"
           "UPDATE tb_notifiche SET cd_rep_nome = 'mia.doc' WHERE cd_rep_nome = 'notca.doc';"
           "DELETE FROM tb_notifiche WHERE cd_rep_nome IN ('notso.doc', 'notis.doc')"_s
        << u"SELECT cd_rep_nome, cd_statomot FROM tb_notifiche WHERE cd_rep_nome IN ('notprca.doc', 'notrig.doc', "
           "'mia.doc', 'notca.doc', 'notso.doc', 'notis.doc') ORDER BY 1, 2"_s
        << u"mia.doc,CA;notprca.doc,;notprca.doc,CA;notrig.doc,DR;notso.doc,SO"_s;
    QTest::newRow("notifiche tolte alle domande da decidere")
        << u"DORVALIS"_s << u"UPDATE tb_notifiche SET cd_statomot = 'IS' WHERE cd_statomot IS NULL"_s
        << u"SELECT cd_rep_nome FROM tb_notifiche WHERE cd_statomot IS NULL ORDER BY 1"_s
        << u"mod02.doc;mod03.doc;mod04.doc;mod14.doc;mod16.doc;notrig.doc"_s;
    QTest::newRow("diritti di chi non è SYSADM")
        << u"COLLEGIO"_s << u"INSERT INTO sicurezza (cd_utente, fl_albo) VALUES ('LUCIA', 1)"_s
        << u"SELECT fl_albo FROM sicurezza WHERE cd_utente = 'LUCIA'"_s << u"1"_s;
    QTest::newRow("soci che non esistono più")
        << u"COLLEGIO"_s
        << u"INSERT INTO associati (cd_gruppo) VALUES (1); INSERT INTO enti (cd_ente) VALUES (5);"
           "INSERT INTO componenti_associati (cd_gruppo, cd_classe, cd_matr) VALUES (1, 'E', 5), (1, 'E', 6), "
           "(1, 'P', 7)"_s
        << u"SELECT cd_matr FROM componenti_associati ORDER BY 1"_s << u"5;7"_s;
    QTest::newRow("criteri delle quote agevolate")
        << u"COLLEGIO"_s
        << u"INSERT INTO tb_quote (cd_anno, nr_albo, tipo, ip_quota_gEuro, fl_nascita, fl_iscrizione) "
           "VALUES (2024, 0, 'P', 1, 0, 0), (2025, 0, 'P', 1, 1, 1)"_s
        << u"SELECT fl_nascita, fl_iscrizione, fl_prima_iscrizione FROM tb_quote ORDER BY cd_anno"_s
        << u"1,1,1;1,1,0"_s;
    QTest::newRow("parcelle con i centesimi")
        << u"COLLEGIO"_s
        << allaVersione("0029")
               + u"ALTER TABLE parcelle DROP COLUMN ip_parcella;"
                 "ALTER TABLE parcelle ADD COLUMN ip_parcella REAL NOT NULL DEFAULT 0;"
                 "INSERT INTO parcelle (nr_prot, ip_parcella) VALUES ('1', 3000.29), ('2', 12.5), ('3', 13.5), ('4', 7)"_s
        << u"SELECT ip_parcella, typeof(ip_parcella) FROM parcelle ORDER BY nr_prot"_s
        << u"3000,integer;12,integer;14,integer;7,integer"_s;
    QTest::newRow("fine della sospensione")
        << u"COLLEGIO"_s
        << allaVersione("0014") + membro + evento
               + u"'SO', '2020-01-01', '2020-03-01'), (1, 1, 'AL', 'IS', 'IS', '2010-01-01', '2010-02-01')"_s
        << u"SELECT dt_fine_sosp, dt_dec_canc FROM status_ragioniere"_s << u"2020-03-01,;,2010-02-01"_s;
    QTest::newRow("anzianita")
        << u"MERIDANT"_s
        << membro + evento
               + u"'RE', '2000-01-01', NULL); UPDATE ragioniere SET dt_anzianita = '1994-01-01';"
                 "INSERT INTO status_anzianita VALUES (1, 0, '2000-01-01', NULL), (1, 0, '1990-01-01', '1995-12-31');"
                 "INSERT INTO ragioniere (cd_matr, nr_albo, nr_collegio, dt_anzianita, ds_anzianita) "
                 "VALUES (2, 1, 51, '2001-01-01', 'Sua');"
                 "INSERT INTO status_ragioniere (cd_matr, nr_albo, cd_evento, cd_tip_evento, cd_mot_evento, dt_evento) "
                 "VALUES (2, 1, 'AL', 'IS', 'IS', '2001-01-01')"_s
        << u"SELECT dt_iscrizione, ds_anzianita FROM ragioniere"_s
        << u"2000-01-01,Iscritto dal 01/01/1990 al 31/12/1995 e dal 01/01/2000;2001-01-01,Sua"_s;
    QTest::newRow("relazione annuale, con interruzione")
        << u"MERIDANT"_s
        << u"INSERT INTO VekGenerali (Nome, Valore) VALUES ('ScadRelazPratAnnuale', '1');"
           "INSERT INTO praticante (cd_matr, cd_stato_corr, dt_iscrizione) VALUES (1, 'IS', '2024-01-10'), (2, 'IS', "
           "'2024-01-10');"
           "INSERT INTO status_praticante (cd_matr, cd_prg, cd_tip_evento, cd_mot_evento, dt_evento, dt_finale) VALUES "
           "(1, 1, 'IS', 'IS', '2024-01-10', NULL), (1, 2, 'IN', '02', '2024-02-01', '2024-02-10'), "
           "(2, 1, 'IS', 'IS', '2024-01-10', NULL), (2, 2, 'IN', '02', '2023-02-01', '2023-02-10')"_s
        << u"SELECT dt_scadenza_relazione FROM praticante"_s << u"2025-01-20;2025-01-10"_s;
    QTest::newRow("la ripresa non riporta alla prima relazione")
        << u"LUMERADO"_s
        << u"INSERT INTO praticante (cd_matr, cd_stato_corr, dt_iscrizione) VALUES (1, 'IS', '2024-01-10');"
           "INSERT INTO status_praticante (cd_matr, cd_prg, cd_tip_evento, cd_mot_evento, dt_evento, dt_delibera, "
           "dt_finale) VALUES (1, 1, 'IS', 'IS', '2024-01-10', NULL, NULL), "
           "(1, 2, 'RE', 'P', '2024-07-15', '2024-01-10', '2024-07-10'), "
           "(1, 3, 'IN', '02', '2024-08-01', NULL, '2024-08-10'), (1, 4, 'IS', 'RI', '2024-08-11', NULL, NULL)"_s
        << u"SELECT dt_scadenza_relazione FROM praticante"_s << u"2025-01-20"_s;
    QTest::newRow("fine del tirocinio mai calcolata")
        << u"TESSAVORNE"_s
        << allaVersione("0018")
               + u"INSERT INTO praticante (cd_matr, cd_stato_corr, dt_iscrizione, dt_inizio_pratica, dt_fine_pratica) "
                 "VALUES (1, 'IS', '2024-02-10', '2024-02-10', NULL), (2, 'IS', '2024-02-10', '2015-01-01', "
                 "'2016-07-02'), "
                 "(3, 'CA', '1990-02-10', NULL, '1992-02-10'), (4, 'IS', '2024-02-10', '2024-02-10', '2025-12-31');"
                 "INSERT INTO status_praticante (cd_matr, cd_prg, cd_tip_evento, cd_mot_evento, dt_evento, dt_finale) "
                 "VALUES (1, 1, 'IS', 'IS', '2024-02-10', '2024-02-10'), (4, 1, 'IS', 'IS', '2024-02-10', "
                 "'2024-02-10'), (2, 1, 'IS', 'IS', '2015-01-01', "
                 "'2015-01-01'), "
                 "(2, 2, 'CA', '00', '2017-01-01', '2017-01-01'), (2, 3, 'IS', 'IS', '2024-02-10', '2024-02-10'), "
                 "(3, 1, 'IS', 'IS', '1990-02-10', '1990-02-10'), (3, 2, 'CA', '00', '1992-03-01', NULL)"_s
        << u"SELECT dt_fine_pratica, dt_scadenza_relazione FROM praticante ORDER BY cd_matr"_s
        << u"2025-08-11,2024-06-30;,2024-06-30;1992-02-10,;2025-12-31,2024-06-30"_s;
    // Each registered twice: at work again, with an end of his own, with the exam passed, cancelled again.
    const QString tornati =
        allaVersione("0018")
        + u"INSERT INTO praticante (cd_matr, cd_stato_corr, dt_iscrizione, dt_inizio_pratica, dt_fine_pratica, "
          "fl_esito_esame) VALUES (1, 'IS', '2024-02-10', NULL, '2016-07-02', 0), (2, 'IS', '2024-02-10', "
          "'2015-01-01', '2025-10-10', 0), (3, 'FP', '2024-02-10', '2015-01-01', '2025-10-10', 1), (4, 'CA', "
          "'2024-02-10', '2015-01-01', '2016-07-02', 0), (5, 'IS', '2024-02-10', '2024-03-10', '2025-09-10', 0);"
          "INSERT INTO status_praticante (cd_matr, cd_prg, cd_tip_evento, cd_mot_evento, dt_evento, dt_finale) "
          "SELECT cd_matr, column1, column2, column3, column4, column4 FROM praticante, (VALUES "
          "(1, 'IS', 'IS', '2015-01-01'), (2, 'CA', '00', '2017-01-01'), (3, 'IS', 'IS', '2024-02-10'));"
          "INSERT INTO status_praticante (cd_matr, cd_prg, cd_tip_evento, cd_mot_evento, dt_evento, dt_finale) "
          "VALUES (4, 4, 'CA', '00', '2024-05-01', '2024-05-01')"_s;
    const QString loroDate = u"SELECT dt_inizio_pratica, dt_fine_pratica FROM praticante ORDER BY cd_matr"_s;
    QTest::newRow("date di chi torna")
        << u"TESSAVORNE"_s << tornati << loroDate
        << u",;,2025-10-10;2015-01-01,2025-10-10;2015-01-01,2016-07-02;2024-03-10,2025-09-09"_s;
    QTest::newRow("date di chi torna, senza una durata")
        << u"FALCORIN"_s << tornati << loroDate
        << u",;,2025-10-10;2015-01-01,2025-10-10;2015-01-01,2016-07-02;2024-03-10,2025-09-10"_s;
    QTest::newRow("numero sui tesserini forniti")
        << u"FALCORIN"_s
        << allaVersione("0029")
               + u"INSERT INTO tb_tesserini_setup (Classe, Tipo, NomeCampo) VALUES ('C', 'Campo', 'ente'), "
                 "('C', 'Campo', 'dati_iscrizione_ter'), ('P', 'Campo', 'ente'), ('P', 'Campo', 'dati_iscrizione_ter')"_s
        << u"SELECT Classe, NomeCampo FROM tb_tesserini_setup WHERE NomeCampo NOT IN ('', 'ente', 'foto') ORDER BY 1"_s
        << u"C,numero_registro;P,dati_iscrizione_ter"_s;
    QTest::newRow("tesserini disegnati dall'ufficio")
        << u"FALCORIN"_s
        << allaVersione("0029")
               + u"INSERT INTO tb_tesserini_setup (Classe, Tipo, NomeCampo) VALUES ('C', 'Campo', 'dati_iscrizione_ter')"_s
        << u"SELECT NomeCampo FROM tb_tesserini_setup WHERE Classe = 'C' AND Tipo = 'Campo'"_s
        << u"dati_iscrizione_ter"_s;
    QTest::newRow("chi ha ripreso l'attività")
        << u"LUMERADO"_s
        << allaVersione("0024")
               + u"INSERT INTO ragioniere (cd_matr, fl_non_esercente, dt_fine_attivita, dt_ripresa_attivita) VALUES "
                 "(1, 1, '2015-05-01', '2016-09-01'), (2, 1, '2015-05-01', NULL), (3, 1, '2018-05-01', '2016-09-01')"_s
        << u"SELECT cd_matr FROM ragioniere WHERE fl_web"_s << u"1"_s;
    QTest::newRow("da quale Ordine proviene")
        << u"CARVENTI"_s
        << allaVersione("0025")
               + u"INSERT INTO ragioniere (cd_matr, cd_ordine, \"Set\", SetBis, nr_sezioneBis) VALUES "
                 "(1, NULL, 'B', 'B', 27), (2, 'PR', 'A', 'B', 28), (3, NULL, 'A', NULL, 0);"
                 "INSERT INTO tb_domande_rag (cd_matr, cd_tipo_domanda, cd_mot_evento, st_istruttoria, dt_istruttoria, "
                 "cd_sg_prov_collegio, cd_data_dal) VALUES (1, 'IS', 'TR', 'IS', '2015-01-01', 'MO', '2009-01-01'), "
                 "(1, 'IS', 'TR', 'NS', '2020-01-01', 'FE', '2016-01-01'), (2, 'IS', 'TR', 'IS', '2020-01-01', 'FE', "
                 "NULL), "
                 "(3, 'IS', 'TR', 'DR', '2020-01-01', 'FE', NULL)"_s
        << u"SELECT cd_ordine, dt_ordine, SetBis FROM ragioniere"_s << u"FE,2016-01-01,;PR,,B;,,"_s;
    // What the record knows, whose number was entered before, who has left the fund, a state that the record lacks.
    QTest::newRow("stato della cassa")
        << u"DORVALIS"_s
        << allaVersione("0026")
               + u"INSERT INTO ragioniere (cd_matr, iscr_eppi, iscr_cassa_prev, matr_iscr_cassa_prev, "
                 "dt_iscr_cassa_prev) VALUES (1, NULL, '2', NULL, NULL), (2, NULL, '0', 'A2', '2001-02-03'), "
                 "(3, 0, '0', 'A3', NULL), (4, 2, '0', 'A4', NULL), (5, NULL, '4', 'A5', NULL)"_s
        << u"SELECT iscr_eppi, matr_iscr_eppi, dt_iscr_eppi FROM ragioniere ORDER BY cd_matr"_s
        << u"3,,;0,A2,2001-02-03;0,A3,;2,,;,A5,"_s;
    QTest::newRow("stato della cassa, dei geometri")
        << u"LUMERADO"_s
        << allaVersione("0026") + u"INSERT INTO ragioniere (cd_matr, iscr_cassa_prev) VALUES (1, '5')"_s
        << u"SELECT iscr_eppi, fl_web FROM ragioniere"_s << u"5,1"_s;
    const QString abilitati = allaVersione("0028")
                              + u"INSERT INTO ragioniere (cd_matr, fl_ct, dt_ct, n_ct, fl_ctg, "
                                u"fl_certificatore_acustico, fl_acustica) VALUES "
                                "(1, 1, '2001-02-03', 0, 0, 1, 0), (2, 0, NULL, 0, 1, 0, 1), (3, 1, NULL, 0, 0, 0, 0), "
                                "(4, 0, NULL, 0, 0, 0, 0), (5, 1, NULL, 12, 0, 0, 0)"_s;
    QTest::newRow("CTU") << u"MERIDANT"_s << abilitati
                         << u"SELECT fl_ct, fl_ctg, fl_acustica, fl_web FROM ragioniere ORDER BY cd_matr"_s
                         << u"1,1,0,1;0,1,1,1;1,0,0,1;0,0,0,0;1,1,0,1"_s;
    QTest::newRow("tecnici in acustica") << u"LUMERADO"_s << abilitati
                                         << u"SELECT fl_ctg, fl_acustica, fl_web FROM ragioniere ORDER BY cd_matr"_s
                                         << u"0,1,1;1,1,1;0,0,0;0,0,0;0,0,0"_s;
    QTest::newRow("ciò che il servizio ha ricevuto")
        << u"TESSAVORNE"_s
        << allaVersione("0029")
               + u"ALTER TABLE SorvaneInviate ADD COLUMN fl_superata boolean not null default 0;"
                 "INSERT INTO SorvaneInviate (cd_matr, IdAggiornamento, Numero, fl_superata) VALUES (1, 0, 1, 0), "
                 "(1, 0, 2, 1), (1, 7, 3, 1), (1, 7, 4, 0), (2, 0, 5, 0)"_s
        << u"SELECT cd_matr, IdAggiornamento, Numero FROM SorvaneInviate ORDER BY Numero"_s << u"1,0,1;1,7,4;2,0,5"_s;
    for (const auto &[edizione, segnati] : {std::pair{u"KELVANTO"_s, u"1;4"_s}, {u"DORVALIS"_s, u"1"_s}}) {
        QTest::addRow("chi il servizio non ha per intero, %s", qPrintable(edizione))
            << edizione
            << allaVersione("0029")
                   + u"INSERT INTO ragioniere (cd_matr) VALUES (1), (2), (3);"
                     "INSERT INTO praticante (cd_matr, cd_stato_corr) VALUES (4, 'IS'), (5, 'CA');"
                     "INSERT INTO SorvaneAnagrafica (IdAggiornamento, CdMatr, Stato) VALUES (7, 1, 'S'), (8, 2, 'E'), "
                     "(9, 3, 'N');"
                     "INSERT INTO SorvaneInviate (cd_matr, IdAggiornamento) VALUES (1, 7), (2, 8)"_s
            << u"SELECT cd_matr FROM ragioniere WHERE fl_web UNION ALL SELECT cd_matr FROM praticante WHERE fl_web"_s
            << segnati;
    }
    QTest::newRow("da pubblicare di nuovo")
        << u"TESSAVORNE"_s
        << allaVersione("0023")
               + u"INSERT INTO praticante (cd_matr, cd_stato_corr) VALUES (1, 'IS'), (2, '');"
                 "INSERT INTO associati (cd_gruppo) VALUES (3); INSERT INTO gruppi (cd_gruppo) VALUES (4);"
                 "INSERT INTO ragioniere (cd_matr) VALUES (5), (6); INSERT INTO disciplinare (cd_matr, dt_istruttoria) VALUES (6, '2024-01-10')"_s
        << u"SELECT cd_matr FROM praticante WHERE fl_web UNION ALL SELECT cd_gruppo FROM associati WHERE fl_web UNION "
           "ALL SELECT cd_gruppo FROM gruppi WHERE fl_web UNION ALL SELECT cd_matr FROM ragioniere WHERE fl_web"_s
        << u"1;3;4;6"_s;
    // A report of the whole half-year in which he was registered; one who came from another order.
    QTest::newRow("date del tirocinio con interi semestri")
        << u"DORVALIS"_s
        << allaVersione("0022")
               + u"INSERT INTO praticante (cd_matr, cd_stato_corr, dt_iscrizione, dt_inizio_pratica, dt_fine_pratica, "
                 "ds_cognome_prof) VALUES (1, 'IS', '2022-05-15', NULL, '2023-07-01', 'RE'), "
                 "(2, 'IS', '2022-05-15', '2022-01-10', '2023-07-10', 'RE'), "
                 "(3, 'IS', '2022-05-15', '2022-01-10', '2023-07-10', 'RE');"
                 "INSERT INTO status_praticante (cd_matr, cd_prg, cd_tip_evento, cd_mot_evento, dt_evento, dt_finale, "
                 "dt_delibera) VALUES (1, 1, 'IS', 'IS', '2022-05-10', '2022-05-15', NULL), "
                 "(1, 2, 'RE', 'P', '2022-07-05', '2022-06-30', '2022-01-01'), "
                 "(2, 1, 'IS', 'TR', '2022-05-10', '2022-05-15', NULL), "
                 "(3, 1, 'IS', 'TR', '2022-05-10', '2022-05-15', NULL);"
                 "INSERT INTO status_prof_praticante (cd_matr, progressivo, cognome, data_cambio) VALUES "
                 "(1, 1, 'RE', '2022-05-15'), (2, 1, 'RE', '2022-01-10'), (3, 1, 'RE', '2022-01-10'), "
                 "(3, 2, 'BO', '2022-02-01')"_s
        << u"SELECT dt_fine_pratica, dt_scadenza_relazione, data_cambio FROM praticante JOIN status_prof_praticante "
           "USING (cd_matr) ORDER BY cd_matr, progressivo"_s
        << u"2023-11-15,2022-12-31,2022-05-15;2023-07-10,2022-06-30,2022-05-15;2023-07-10,2022-06-30,2022-01-10;"
           "2023-07-10,2022-06-30,2022-02-01"_s;
    QTest::newRow("numero dei praticanti")
        << u"MERIDANT"_s
        << u"INSERT INTO praticante (cd_matr, cd_stato_corr, nr_sezione) VALUES (7, 'IS', 0), (8, 'NI', NULL), "
           "(9, 'IS', 3)"_s
        << u"SELECT nr_sezione, sezione, nr_collegio FROM praticante ORDER BY cd_matr"_s << u"7,A,7;,,;3,,9"_s;
    QTest::newRow("professionista esterno")
        << u"LUMERADO"_s
        << membro
               + u"DELETE FROM VekGenerali WHERE Nome = 'AggiornaProfPraticanti'; INSERT INTO praticante (cd_matr, "
                 "studio_prof, cd_nr_collegio, ds_cognome_prof) VALUES (1, 1, 50, 'RE'), (2, 1, 50, 'BO'), "
                 "(3, 0, 50, 'RE'), (4, 1, 40, 'RE'); INSERT INTO status_ragioniere (cd_matr, nr_albo, nr_collegio) "
                 "VALUES (1, 1, 40)"_s
        << u"SELECT cd_nr_albo, cd_nr_collegio, COALESCE(nr_esterno, 0) FROM praticante"_s
        << u"1,50,0;0,0,50;0,0,0;1,40,0"_s;
    QTest::newRow("un registro nuovo tiene i numeri di sezione")
        << u"QUINTAVE"_s << membro + u"UPDATE ragioniere SET nr_sezione = 3"_s << u"SELECT nr_sezione FROM ragioniere"_s
        << u"3"_s;
    for (const char *edizione : {"QUINTAVE", "FALCORIN"}) {
        QTest::addRow("senza il segno resta il numero deliberato, %s", edizione)
            << QString::fromLatin1(edizione)
            << membro + evento
                   + u"'IS', '2000-01-01', NULL); UPDATE status_ragioniere SET nr_sezione = 3, \"Set\" = 'A';"
                     "UPDATE ragioniere SET nr_sezione = 3; DELETE FROM VekGenerali WHERE Nome LIKE 'CopiaNr%';"
                     "INSERT INTO ragioniere (cd_matr, nr_albo, nr_collegio, nr_sezione) VALUES (2, 1, 51, 4)"_s
            << u"SELECT nr_sezione FROM ragioniere ORDER BY cd_matr"_s << u"3;51"_s;
    }
    QTest::newRow("modifiche del protocollo nei registri giornalieri")
        << u"COLLEGIO"_s
        << allaVersione("0015")
               + u"DROP INDEX prot_reg_mod_rgp; ALTER TABLE prot_reg_mod DROP COLUMN id_rgp;"
                 "INSERT INTO prot_rgp (id_rgp, dt_protocollo) VALUES (1, '2026-03-13'), (2, '2026-03-16');"
                 "INSERT INTO prot_reg_mod (tipo, dataora) VALUES ('IN', '2026-03-12 09:00:00'), "
                 "('IN', '2026-03-13 09:00:00'), ('OUT', '2026-03-16 18:00:00'), ('INT', '2026-03-16 09:00:00'), "
                 "('IN', '2026-03-17 09:00:00')"_s
        << u"SELECT COALESCE(id_rgp, 0) FROM prot_reg_mod ORDER BY rowid"_s << u"0;1;2;0;0"_s;
    for (const auto &[workflow, stato] : {std::pair(0, u"L"_s), {1, u"S"_s}})
        QTest::addRow("notifiche del protocollo, workflow %d", workflow)
            << u"COLLEGIO"_s
            << allaVersione("0017")
                   + u"INSERT INTO prot_reg_att (tipo, cd_utente, cd_notifica) VALUES ('IN', 'LUCIA', 'S');"
                     "INSERT OR REPLACE INTO VekGenerali (Nome, Valore) VALUES ('ProtocolloWorkflow', '%1')"_s.arg(
                         workflow)
            << u"SELECT cd_notifica FROM prot_reg_att"_s << stato;
    const QString versamenti =
        u"INSERT INTO quote_dovute (cd_tip_collegio, cd_matr, cd_ann_comp, pr_rata, ip_quotaEuro, quota_pagataEuro) "
        "VALUES ('C', 1, '2024', '1', 10000, 9000), ('C', 1, '2024', '2', 10000, 0), ('P', 1, '2024', '1', 5000, 5000);"
        "INSERT INTO quote_pagate (cd_tip_collegio, cd_matr, cd_ann_comp, link_dovuto, dt_versamento, "
        "ip_incassatoEuro, ip_versatoEuro, Causale) VALUES ('C', 1, '2024', 1, '2024-02-01', 3000, 3000, ''), "
        "('C', 1, '2024', 0, '2024-05-01', 4000, 4000, NULL), ('C', 1, '2024', 0, '2024-04-01', 2000, 2000, NULL), "
        "('C', 1, '2024', 0, '2024-06-01', 500, 500, NULL), "
        "('P', 1, '2024', 3, '2024-02-01', 800, 800, 'Eccedenza pagamento Mav')"_s;
    QTest::newRow("versamenti che contano nel pagato")
        << u"COLLEGIO"_s << allaVersione("0019") + versamenti
        << u"SELECT link_dovuto, (SELECT SUM(quota_pagataEuro) FROM quote_dovute) FROM quote_pagate ORDER BY progressivo"_s
        << u"1,14500;1,14500;1,14500;1,14500;0,14500"_s;
    QTest::newRow("due rate pagate sulla prima")
        << u"COLLEGIO"_s
        << allaVersione("0019")
               + u"INSERT INTO quote_dovute (cd_tip_collegio, cd_matr, cd_ann_comp, pr_rata, ip_quotaEuro, "
                 "quota_pagataEuro) VALUES ('C', 1, '2024', '1', 100, 200), ('C', 1, '2024', '2', 100, 0);"
                 "INSERT INTO quote_pagate (cd_tip_collegio, cd_matr, cd_ann_comp, link_dovuto, dt_versamento, "
                 "ip_incassatoEuro, ip_versatoEuro) VALUES ('C', 1, '2024', 1, '2024-02-01', 100, 100), "
                 "('C', 1, '2024', 0, '2024-05-01', 100, 100)"_s
        << u"SELECT quota_pagataEuro, data_pagamento FROM quote_dovute"_s << u"100,2024-02-01;100,2024-05-01"_s;
    QTest::newRow("due volte, e con un flusso")
        << u"COLLEGIO"_s
        << allaVersione("0021")
               + u"ALTER TABLE quote_pagate DROP COLUMN parte_di;"
                 "ALTER TABLE quote_pagate DROP COLUMN dovuto_scelto;"
                 "INSERT INTO quote_dovute (cd_tip_collegio, cd_matr, cd_ann_comp, ip_quotaEuro, quota_pagataEuro, "
                 "data_pagamento) VALUES ('C', 1, '2024', 100, 200, '2024-06-01'), ('C', 2, '2024', 100, 100, "
                 "'2024-04-02'); INSERT INTO quote_pagate (cd_tip_collegio, cd_matr, cd_ann_comp, link_dovuto, "
                 "dt_versamento, ip_incassatoEuro, ip_versatoEuro, Causale) VALUES ('C', 1, '2024', 1, '2024-02-01', "
                 "100, 100, ''), ('C', 1, '2024', 1, '2024-06-01', 100, 100, ''), ('C', 2, '2024', 2, '2024-03-31', "
                 "100, 100, 'Delega F24 X di € 1,00')"_s
        << u"SELECT link_dovuto, dovuto_scelto, quota_pagataEuro, data_pagamento FROM quote_pagate p "
           "LEFT JOIN quote_dovute d ON d.progressivo = link_dovuto ORDER BY p.progressivo"_s
        << u"1,1,100,2024-02-01;0,1,,;2,2,100,2024-03-31"_s;
    QTest::newRow("due rate in tempo, ciascuna pagata per l'altra")
        << u"COLLEGIO"_s
        << allaVersione("0021")
               + u"INSERT INTO quote_dovute (cd_tip_collegio, cd_matr, cd_ann_comp, ip_quotaEuro, quota_pagataEuro, "
                 "dt_scadenza, data_pagamento) VALUES ('C', 1, '2024', 100, 100, '2024-03-31', '2024-06-20'), "
                 "('C', 1, '2024', 100, 100, '2024-06-30', '2024-03-20'); INSERT INTO quote_pagate (cd_tip_collegio, "
                 "cd_matr, cd_ann_comp, link_dovuto, dt_versamento, ip_incassatoEuro, ip_versatoEuro) VALUES "
                 "('C', 1, '2024', 2, '2024-03-20', 100, 100), ('C', 1, '2024', 1, '2024-06-20', 100, 100)"_s
        << u"SELECT data_pagamento FROM quote_dovute"_s << u"2024-03-20;2024-06-20"_s;
    QTest::newRow("il servizio acceso dopo")
        << u"SOLVARIS"_s
        << u"DROP TABLE SorvaneAnagrafica; REPLACE INTO VekGenerali (Nome, Valore) VALUES ('Sorvane', '1')"_s
        << u"SELECT COUNT(*) FROM SorvaneAnagrafica"_s << u"0"_s;
    const QString attestati =
        allaVersione("0020")
        + u"DROP TABLE attestati_frequenza_arch; CREATE TABLE attestati_frequenza_arch (cd_matr INTEGER, attfreq TEXT, "
          "dt_corso TEXT NOT NULL); INSERT INTO attestati_frequenza (attfreq) VALUES ('Etica'), ('Web');"
          "INSERT INTO attestati_frequenza_arch VALUES (1, 'Web', '2025-05-05'), (NULL, 'Etica', '2025-06-06');"
          "INSERT INTO attestati_frequenza_dich (cd_matr, attfreq) VALUES (1, 'Etica'), (1, 'Web')"_s;
    const QString dove = u"SELECT 'a', attfreq, dt_corso FROM attestati_frequenza_arch UNION ALL "
                         "SELECT 'd', attfreq, dt_corso FROM attestati_frequenza_dich ORDER BY 1, 2, 3"_s;
    QTest::newRow("attestati della scheda")
        << u"SOLVARIS"_s << attestati << dove << u"a,Etica,;a,Etica,2025-06-06;a,Web,2025-05-05"_s;
    QTest::newRow("attestati della scheda, nella loro tabella")
        << u"LUMERADO"_s << attestati << dove << u"a,Etica,2025-06-06;a,Web,2025-05-05;d,Etica,;d,Web,"_s;
    const QString voce = u"INSERT INTO prot_registrazione (anno, mese, id_prot, tipo) VALUES (2004, %1, 1, 'IN');"
                         "INSERT INTO prot_reg_mod (anno, mese, id_prot, tipo) VALUES (2004, %1, 1, 'IN');"_s;
    const QString mesi = u"SELECT mese FROM prot_registrazione UNION ALL SELECT mese FROM prot_reg_mod"_s;
    QTest::newRow("protocollo di gennaio") << u"COLLEGIO"_s << voce.arg(1) << mesi << u"0;0"_s;
    QTest::newRow("protocollo anche di marzo") << u"COLLEGIO"_s << voce.arg(1) + voce.arg(3) << mesi << u"1;3;1;3"_s;
}

void TestAggiornamento::passi()
{
    QFETCH(QString, edizione);
    QFETCH(QString, prima);
    QFETCH(QString, domanda);
    RegistroVecchio registro(edizione);
    registro.sql(prima);
    QVERIFY2(registro.aggiorna() == Esito::Completato, qPrintable(registro.log));
    QTEST(registro.valore(domanda), "dopo");
}

void TestAggiornamento::abilitazioneNonVoluta()
{
    RegistroVecchio registro;
    registro.sql(u"DELETE FROM VekGenerali WHERE Nome = 'AssegnazioneLegge8108';"
                 "INSERT INTO ragioniere (cd_matr, \"legge494/96\") VALUES (1, 1)"_s);
    registro.dialogo.unaVolta = Risposta::No;
    QCOMPARE(registro.aggiorna(), Esito::Completato);
    QCOMPARE(registro.valore(u"SELECT \"fl_legge81/08\" FROM ragioniere"_s), u"0"_s);
}

void TestAggiornamento::descrizioni()
{
    const RegistroVecchio registro;
    const QString analisi = registro.cartella.filePath(u"analisi.mdb"_s);
    Database(analisi, Database::CreaSeManca)
        .eseguiTutti(u"CREATE TABLE DescrizioniTabella AS SELECT ' ESAME ' AS Tabella, 'a\r\nb' AS Descrizione;"
                     "CREATE TABLE Descrizioni AS SELECT 'esame' AS Tabella, 'ignoto' AS Campo, 'c' AS descrizione"_s);
    Aggiornamento::Imposta(registro.percorso, analisi, {[](const QString &, bool) {}});
    QCOMPARE(registro.valore(u"SELECT * FROM ProprietaDescrizione"_s), u"ESAME,,a  b"_s);
}

void TestAggiornamento::dominus()
{
    RegistroVecchio registro;
    registro.sql(u"INSERT INTO ragioniere (cd_matr, nr_albo, nr_collegio, ds_cognome, nr_sezione, \"Set\") VALUES "
                 "(1, 1, 50, 'D''ORO', 7, 'B'), (2, 1, 60, 'RE', 8, 'A'), (3, 2, 60, 'RE', 9, 'A');"
                 "INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, ds_cognome_prof, ds_nome_prof, cd_nr_collegio) "
                 "VALUES (1, 'A', 'a', 'D''ORO', 'x', 50), (2, 'B', 'b', 'RE', 'y', 60), (3, 'C', 'c', 'BO', 'z', 50), "
                 "(4, 'D', 'd', 'RE', 'y', 0)"_s);
    Database db(registro.percorso);
    QCOMPARE(Aggiornamento::VerificaDominusPraticanti(db, registro.dialogo),
             u"\n-Dominus omonimo RE y su praticante B b\n-Dominus inesistente BO z su praticante C c"
             " (Aggiornati:1, Esterni:1, Inesistenti:1, Doppi:1) ... fatto"_s);
    QVERIFY(registro.dialogo.detti().back().endsWith(u"manualmente!"));
    QCOMPARE(registro.valore(u"SELECT COALESCE(nr_sezione_prof, 0), sezione_prof, cd_nr_collegio FROM praticante"_s),
             u"7,B,50;0,,60;50,,0;0,,0"_s);
}

// The same number has been held by several.
void TestAggiornamento::chiaviDaiNumeri()
{
    RegistroVecchio registro;
    registro.sql(
        allaVersione("0015")
        + u"INSERT INTO ragioniere (cd_matr, nr_albo, nr_collegio, ds_cognome, ds_nome, \"Set\", cd_stato_attuale, "
          "dt_prima_iscrizione, cd_domanda) VALUES "
          "(1, 1, 50, 'ROSSI', 'ADA', 'A', 'CA', '1980-01-01', 0), (2, 1, 50, 'NERI', 'UGO', 'B', 'IS', '2005-01-01', "
          "0), "
          "(3, 1, 80, 'VERDI', 'IDA', 'A', 'IS', '1990-01-01', 0), (4, 1, 60, 'BIANCHI', 'LEO', 'A', 'CA', NULL, 0), "
          "(5, 1, 60, 'GIALLI', 'EVA', 'A', 'CA', NULL, 1), (6, 1, 60, 'BRUNI', 'ELIO', 'A', 'CA', NULL, 0);"
          "INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, nr_albo, nr_collegio, "
          "nr_protocollo, dt_evento) VALUES (1, 'AL', 'CA', 'RI', 1, 50, '7', '2000-01-01'), "
          "(1, 'AL', 'IS', 'IS', 1, 50, NULL, '1980-01-01'), (2, 'AL', 'IS', 'IS', 1, 50, NULL, '2005-01-01'), "
          "(3, 'AL', 'IS', 'IS', 1, 70, NULL, '1990-01-01'), (3, 'AL', 'IS', 'RE', 1, 80, NULL, '1999-01-01'), "
          "(4, 'AL', 'CA', 'RI', 1, 60, NULL, '1999-01-01'), (5, 'AL', 'CA', 'RI', 1, 60, NULL, '1999-01-01');"
          "INSERT INTO tb_domande_rag (nr_protocollo, nr_albo, nr_collegio, cd_tipo_domanda, cd_mot_domanda, "
          "cd_mot_evento, st_istruttoria, dt_istruttoria) VALUES "
          "('7', 1, 50, 'CA', 'AL', 'RI', 'NS', '2000-01-01'), ('8', 1, 50, 'CA', 'AL', 'RI', 'DP', '2026-01-01'), "
          "('9', 1, 70, 'IS', 'AL', 'IS', 'IS', '1990-01-01'), ('10', 1, 60, 'IS', 'AL', 'RE', 'DP', '2026-01-01'), "
          "('11', 1, 60, 'CA', 'AL', 'RI', 'DR', '1995-01-01'), ('12', 1, 99, 'CA', 'AL', 'RI', 'NS', '1995-01-01');"
          "INSERT INTO simpatizzante (cd_matr, ds_cognome) VALUES (4, 'FUORI');"
          "INSERT INTO praticante (cd_matr, ds_cognome, ds_nome, cd_nr_albo, cd_nr_collegio, ds_cognome_prof, "
          "ds_nome_prof, cd_matr_esterno) VALUES "
          "(1, 'A', 'a', 1, 50, 'ROSSI', 'ADA', 0), (2, 'B', 'b', 1, 70, 'VERDI', 'IDA', 0), "
          "(3, 'C', 'c', 1, 50, 'NERINI', 'UGO', 0), (4, 'D', 'd', 1, 50, 'IGNOTI', 'UGO', 0), "
          "(5, 'E', 'e', 0, 0, 'FUORI', NULL, 4), (6, 'F', 'f', 0, 0, NULL, 'DITTA', 0);"
          "UPDATE ragioniere SET dt_iscrizione = '2005-01-01' WHERE cd_matr = 2;"
          "UPDATE praticante SET dt_iscrizione_prof = '2005-01-01' WHERE cd_matr = 3;"
          "UPDATE ragioniere SET ds_ind_studio = 'VIA DELLE MEDAGLIE D''ORO AL VALOR MILITARE 5';"
          "UPDATE praticante SET ds_ind_studio_prof = 'VIA DELLE MEDAGLIE D''ORO AL VA' WHERE cd_matr = 1;"
          "INSERT INTO status_prof_praticante (cd_matr, progressivo, nr_collegio, cognome, nome) "
          "VALUES (1, 1, 70, 'VERDI', 'IDA')"_s);
    QCOMPARE(registro.aggiorna(), Esito::Completato);
    QCOMPARE(registro.valore(u"SELECT cd_matr FROM tb_domande_rag ORDER BY rowid"_s), u"1;2;3;5;;"_s);
    QCOMPARE(registro.valore(u"SELECT cd_classe_prof || cd_matr_prof, cd_nr_collegio, ds_cognome_prof, sezione_prof "
                             "FROM praticante"_s),
             u"C1,50,ROSSI,A;C3,80,VERDI,A;C2,50,NERI,B;,50,IGNOTI,;S4,0,FUORI,;,0,,"_s);
    QCOMPARE(registro.valore(u"SELECT ds_ind_studio_prof FROM praticante WHERE ds_ind_studio_prof <> ''"_s),
             u"VIA DELLE MEDAGLIE D'ORO AL VALOR MILITARE 5"_s);
    QCOMPARE(registro.valore(u"SELECT cd_classe_prof, cd_matr_prof, nr_collegio FROM status_prof_praticante"_s),
             u"C,3,80"_s);
    QCOMPARE(registro.dialogo.detti().last(), u"Attenzione, non è stato possibile stabilire a chi si riferiscono:\n"
                                              "Domanda prot. 11 del : più persone hanno avuto il n. 60\n"
                                              "Praticante D d: professionista IGNOTI UGO, n. 50, non riconosciuto"_s);
}

// 1 has left the Ravi and 2 has his number; 3 has it on the Elenco Speciale, where he passed from another number; 4 had
// it before his was corrected. Each row of applications says whose it is.
void TestAggiornamento::domandeDiDueConUnNumero()
{
    RegistroVecchio registro;
    registro.sql(
        allaVersione("0015")
        + u"INSERT INTO ragioniere (cd_matr, nr_albo, nr_collegio, cd_stato_attuale, cd_stato_elenco, "
          "dt_prima_iscrizione, cd_domanda, cd_domanda_elenco) VALUES "
          "(1, 1, 5, 'CA', NULL, '1980-01-01', 1, 0), (2, 1, 5, 'IS', NULL, '1975-01-01', 1, 0), "
          "(3, 1, 5, 'CA', 'IS', '1990-01-01', 0, 1), (4, 1, 80, 'IS', NULL, '1970-01-01', 1, 0), (5, 1, 9, 'CA', "
          "NULL, NULL, 0, 0), (6, 1, 9, 'IS', NULL, NULL, 0, 0);"
          "INSERT INTO status_ragioniere (cd_matr, cd_evento, cd_tip_evento, cd_mot_evento, "
          "fl_iscritto_elenco, nr_albo, nr_collegio, nr_protocollo, dt_evento) VALUES "
          "(1, 'AL', 'IS', 'IS', 0, 1, 5, NULL, '1980-01-01'), (1, 'AL', 'CA', 'RI', 0, 1, 5, NULL, '2000-01-01'), "
          "(2, 'AL', 'IS', 'TR', 0, 1, 5, NULL, '2005-01-01'), (3, 'AL', 'IS', 'IS', 0, 1, 70, NULL, '1990-01-01'), "
          "(3, 'AL', 'CA', 'TE', 0, 1, 70, NULL, '1999-01-01'), (3, 'EL', 'IS', 'TE', 1, 1, 5, NULL, '1999-01-01'), "
          "(4, 'AL', 'IS', 'IS', 0, 1, 5, NULL, '2010-01-01'), (5, 'AL', 'CA', 'RI', 0, 1, 9, NULL, '2000-01-01'), (6, "
          "'AL', 'IS', 'IS', 0, 1, 9, NULL, '2005-01-01'), "
          // written for both, as the number was all that it went by
          "(5, 'AL', 'IS', 'SO', 0, 1, 9, '9', '2009-01-01'), (6, 'AL', 'IS', 'SO', 0, 1, 9, '9', '2009-01-01');"
          "INSERT INTO tb_domande_rag (ds_motivo, nr_protocollo, nr_albo, nr_collegio, cd_tipo_domanda, "
          "cd_mot_domanda, cd_mot_evento, fl_iscritto_elenco, st_istruttoria, dt_istruttoria) VALUES "
          "('1', '1', 1, 5, 'IS', 'AL', 'RE', 0, 'DP', '2026-01-01'), "
          "('1', '2', 1, 5, 'IS', 'AL', NULL, 0, 'DP', '2026-01-01'), "
          "('2', '3', 1, 5, 'CA', 'AL', 'DE', 0, 'DP', '2026-01-01'), "
          "('2', '4', 1, 5, 'CA', 'AL', 'TE', 0, 'O1', '2026-01-01'), "
          "('2', '4', 1, 5, 'IS', 'EL', 'TA', 1, 'O1', '2026-01-01'), "
          "('3', '5', 1, 5, 'CA', 'EL', 'DE', 1, 'DP', '2026-01-01'), "
          "('3', '6', 1, 5, 'IS', 'AL', 'TE', 0, 'DP', '2026-01-01'), "
          "('4', '7', 1, 80, 'CA', 'AL', 'DE', 0, 'DP', '2026-01-01'), "
          "('6', '9', 1, 9, 'IS', 'AL', 'SO', 0, 'SO', '2009-01-01'), "
          "('1', '10', 1, 5, 'CA', 'AL', 'RI', 0, 'DR', '1985-01-01'), "
          // he has left since, and who has his number came later
          "(NULL, '11', 1, 5, 'CA', 'AL', 'RI', 0, 'DP', '1999-06-01')"_s);
    QCOMPARE(registro.aggiorna(), Esito::Completato);
    QCOMPARE(
        registro.valore(u"SELECT group_concat(nr_protocollo || ': ' || COALESCE(cd_matr, '?')) FROM tb_domande_rag "
                        "WHERE ds_motivo IS NOT cd_matr"_s),
        QString());
}

void TestAggiornamento::postaDaSpedire()
{
    RegistroVecchio registro;
    const QStringList nuovo = registro.schema();
    registro.sql(u"DROP TABLE tmppfElenchi; ALTER TABLE tmppf DROP COLUMN elenco; ALTER TABLE tmppf ADD npc TEXT;"
                 "CREATE INDEX tmppf_npc ON tmppf (npc);"_s);
    for (const QString &colonna :
         {u"Oggetto"_s, u"Messaggio"_s, u"Copertina"_s, u"Testo Copertina"_s, u"Allegati"_s, u"Files"_s,
          u"Data Emissione"_s, u"Ora Emissione"_s, u"bozza"_s, u"RichiestaConfermaLettura"_s})
        registro.sql(u"ALTER TABLE tmppf ADD "_s + identificatore(colonna));
    registro.sql(u"INSERT INTO tmppf (npc, bozza, TIPO, ds_dest, \"Data Emissione\", Messaggio) VALUES "
                 "('A', 1, 'E', 'ROSSI', '2026-03-01', 'uno'), ('A', 1, 'E', 'VERDI', '2026-03-01', 'due'),"
                 "('A', 0, 'E', 'NERI', '2026-03-02', 'tre')"_s);
    QCOMPARE(registro.aggiorna(), Esito::Completato);
    QCOMPARE(registro.schema(), nuovo);
    QCOMPARE(registro.valore(u"SELECT ds_dest, Messaggio, bozza FROM tmppf R JOIN tmppfElenchi E ON E.ID = elenco"_s),
             u"ROSSI,uno,1;VERDI,due,1;NERI,tre,0"_s);
}

void TestAggiornamento::serverMailFax()
{
    const RegistroVecchio registro;
    QVERIFY(!Aggiornamento::GetMailFaxServerIP(registro.percorso));
    registro.sql(u"INSERT INTO VekGenerali (Nome, Valore) VALUES ('MailFaxServerIP', '10.0.0.5,2500')"_s);
    const auto server = Aggiornamento::GetMailFaxServerIP(registro.percorso);
    QVERIFY(server && server->indirizzo == u"10.0.0.5" && server->porta == 2500);
    registro.sql(u"UPDATE VekGenerali SET Valore = '10.0.0.5' WHERE Nome = 'MailFaxServerIP'"_s);
    QVERIFY(!Aggiornamento::GetMailFaxServerIP(registro.percorso));
}

void TestAggiornamento::soloLaTabellaPropria()
{
    const QTemporaryDir cartella;
    Database registro(cartella.filePath(u"registro.mdb"_s), Database::CreaSeManca);
    registro.allega(u"stampe"_s, cartella.filePath(u"stampe.mdb"_s));
    registro.eseguiTutti(u"CREATE TABLE lavoro (k); CREATE TABLE stampe.lavoro (k)"_s);
    for (int volta = 0; volta < 2; ++volta)
        Aggiornamento::EliminaDefTabella(registro, u"LAVORO"_s);
    QCOMPARE(registro.valore(u"SELECT COUNT(*) FROM main.sqlite_master"_s).toInt(), 0);
    QCOMPARE(registro.valore(u"SELECT COUNT(*) FROM stampe.sqlite_master"_s).toInt(), 1);
}

// The files as a program leaves them that is killed while it writes.
void TestAggiornamento::interrotto()
{
    RegistroVecchio registro(u"TESSAVORNE"_s, true);
    const auto dati = registro.dati();
    const QStringList file{registro.percorso, registro.percorso + u"-journal"_s};
    {
        Database db(registro.percorso);
        db.esegui(u"PRAGMA cache_size = 1"_s);
        const Transazione transazione(db);
        db.eseguiTutti(u"UPDATE ragioniere SET ds_cognome = 'X'; DELETE FROM italia_comuni"_s);
        for (const QString &nome : file)
            QVERIFY(QFile::copy(nome, nome + u".ucciso"_s));
    }
    for (const QString &nome : file)
        mettiAlPosto(nome + u".ucciso"_s, nome);
    QCOMPARE(Aggiornamento::applicazioneDi(registro.percorso).toLower(), registro.applicazione);
    QCOMPARE(diverse(dati, registro.dati()), QStringList());
}

PROVA(TestAggiornamento)
#include "test_update.moc"
