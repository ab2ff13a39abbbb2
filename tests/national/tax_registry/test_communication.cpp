#include "national/office.h"
#include "national/tax_registry/communication_file.h"
#include "national/tax_registry/practice.h"
#include "national/tax_registry/selection.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/values/files.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_main.h"

using namespace AnagrafeTributaria;

namespace {

void compila(Pilota &finestra)
{
    finestra.scegli(u"cmbEsercizioAttivita", u"Assenza di informazioni");
    finestra.scrivi(u"txtEmail", u"ordine@example.org");
}

QByteArrayList recordDi(const QString &file)
{
    const QByteArray tutto = leggiFile(file);
    QByteArrayList record;
    for (qsizetype da = 0; da < tutto.size(); da += 1900)
        record << tutto.mid(da, 1900);
    return record;
}

QStringList periodi(UfficioInRegola &prova)
{
    return prova.testi(
        u"SELECT Cognome || Denominazione || ' ' || DataIscrizione || ' ' || DataCancellazione || ' ' || "
        "FlagCPI || FlagSS || COALESCE(' ' || DataInizioSO_1 || ' ' || DataFineSO_1, '') "
        "FROM (SELECT DataIscrizione, DataCancellazione, FlagCPI, FlagSS, DataInizioSO_1, DataFineSO_1, "
        "COALESCE(Cognome, '') AS Cognome, COALESCE(Denominazione, '') AS Denominazione FROM tmpAnaTri) "
        "ORDER BY 1"_s);
}

} // namespace

class TestAnagrafeTributaria : public QObject
{
    Q_OBJECT

private slots:
    void dallaFinestraAlFile()
    {
        UfficioInRegola prova;
        const int tornata = prova.membro(u"BIANCHI"_s);
        prova.sospendi(tornata, {2020, 1, 10}, {2020, 2, 10}); // begins no membership
        prova.evento(tornata, u"CA DI", {2025, 2, 1});
        prova.evento(tornata, u"IS RE", {2025, 3, 10});
        const int sospesa = prova.membro(u"ROSSI"_s);
        prova.sospendi(sospesa, {2025, 3, 1}, {2025, 4, 30});
        prova.sospendi(sospesa, {2025, 4, 15}, {2025, 6, 30});

        Pilota finestra(prova.sessione, u"frmVarAnagTrib");
        compila(finestra);
        finestra.spunta(u"chkVerificaIncompatibilita");
        prova.dialogo.rispondi(Risposta::Si);
        prova.dialogo.rispondi(Risposta::Si);
        const QByteArrayList record = [&] {
            const QString file = prova.sceglie(u"ana.txt"_s);
            finestra.premi(u"cmdEsporta");
            return recordDi(file);
        }();
        QCOMPARE(record.size(), 7);
        for (const QByteArray &uno : record)
            QCOMPARE(uno.mid(1897), "A\r\n");
        QCOMPARE(record[0].mid(15, 34), "ORD000101234567897     01234567897");
        QCOMPARE(record[0].mid(109, 42).simplified(), "FORLI FC");
        QCOMPARE(record[1].left(104).simplified(), "B0 2025 22FC01234567897");
        QCOMPARE(record[2].mid(17, 61).simplified(), "101 12052010010220250 3 0");
        QCOMPARE(record[3].mid(17, 61).simplified(), "101 1003202531129999 3 0");
        QCOMPARE(record[4].mid(61, 81).trimmed(), "10103202530062025");
        QCOMPARE(record[5].left(10), "Y000000003");
        QCOMPARE(record[6].left(10), "Z000000001");
        const Foglio copia = Foglio::leggi(prova.uscita.filePath(u"ana.xls"_s));
        QCOMPARE(copia.data(2, copia.colonna(u"DataFineSO_1")), QDate(2025, 6, 30));

        Pilota riaperta(prova.sessione, u"frmVarAnagTrib");
        QVERIFY(riaperta.spuntato(u"chkVerificaIncompatibilita"));
        QCOMPARE(riaperta.testo(u"cmbEsercizioAttivita"), u"Assenza di informazioni"_s);
        QCOMPARE(riaperta.testo(u"txtEmail"), u"ordine@example.org"_s);
    }

    void rifiutiEAnnullamentoTramiteIntermediario()
    {
        UfficioInRegola prova(u"QUINTAVE"_s);
        prova.membro(u"ROSSI"_s);
        Pilota finestra(prova.sessione, u"frmVarAnagTrib");
        finestra.spunta(u"chkIntermediario");
        finestra.scegli(u"optTipo", u"Comunicazione di annullamento");
        const auto rifiuta = [&](const QString &campo, const QString &poi) {
            finestra.premi(u"cmdEsporta");
            QCOMPARE(finestra.fuoco(), campo);
            poi.isEmpty() ? compila(finestra) : finestra.scrivi(campo, poi);
        };
        rifiuta(u"txtCFIntermediario"_s, prova.codiceDi(u"VERDI"_s));
        rifiuta(u"txtCodRegione"_s, u"9"_s);
        QCOMPARE(finestra.testo(u"lblRegione"), u"TOSCANA"_s);
        rifiuta(u"cmbEsercizioAttivita"_s, {});
        rifiuta(u"txtProtocollo"_s, u"12345678901234567"_s);
        finestra.scrivi(u"txtProgressivo", u"000002");
        prova.dialogo.rispondi(Risposta::Si);
        const QString file = prova.sceglie(u"ana.txt"_s);
        finestra.premi(u"cmdEsporta");
        const QByteArrayList record = recordDi(file);
        QCOMPARE(record.size(), 4);
        const QByteArray codice = prova.codiceDi(u"VERDI"_s).toLatin1();
        QCOMPARE(record[0].mid(20, 18), "10" + codice);
        QCOMPARE(record[0].mid(151, 35), codice + "1ORDINE@EXAMPLE.ORG");
        QCOMPARE(record[1].left(93).simplified(), "B2123456789012345670000022025 1309");
        QCOMPARE(record[2].left(10), "Y000000000");
    }

    void chiVieneComunicato()
    {
        UfficioInRegola prova;
        prova.evento(prova.membro(u"PRIMA"_s), u"CA DI", {2024, 12, 31});
        prova.evento(prova.membro(u"CAPODANNO"_s), u"CA DI", {2024, 12, 20},
                     {{u"dt_dec_canc"_s, QDate(2025, 1, 1)}, {u"nr_protocollo"_s, u"7"_s}});
        prova.db.esegui(u"INSERT INTO tb_domande_rag (nr_protocollo, cd_mot_domanda, cd_tipo_domanda, cd_mot_evento, "
                        "cd_matr, ds_motivo) VALUES ('7', 'AL', 'CA', 'DI', 2, 'per incompatibilità')"_s);
        const int dopo = prova.membro(u"DOPO"_s);
        prova.sospendi(dopo, {2024, 6, 1}, {});
        prova.evento(dopo, u"CA DI", {2025, 9, 30});
        prova.evento(dopo, u"IS RE", {2026, 1, 15});
        const int fusa = prova.membro(u"FUSA"_s);
        const int passata = prova.membro(u"ELENCO"_s, {{u"dt_iscrizione_elenco"_s, QDate(2023, 1, 1)}});
        for (const int unita : {dopo, fusa, passata}) { // two colleges became one; their records keep the first day
            prova.evento(unita, u"CA DI", {2012, 12, 31});
            prova.evento(unita, u"IS PC", {2013, 1, 1});
        }
        prova.evento(passata, u"CA TE", {2023, 1, 1});
        prova.evento(passata, u"IS TA", {2023, 1, 1}, {{u"cd_evento"_s, u"EL"_s}});
        const int speciale = prova.membro(u"SPECIALE"_s, {{u"dt_iscrizione_elenco"_s, QDate(2011, 6, 1)}});
        prova.evento(speciale, u"CA TE", {2011, 6, 1});
        for (const auto &[evento, giorno] :
             {std::pair{u"IS TA", QDate(2011, 6, 1)}, {u"CA DI", QDate(2012, 12, 31)}, {u"IS PC", QDate(2013, 1, 1)}})
            prova.evento(speciale, evento, giorno, {{u"cd_evento"_s, u"EL"_s}});
        prova.db.eseguiTutti(
            u"INSERT INTO associati (cd_gruppo, ds_descrizione, cd_iva, cd_stato_attuale, dt_iscrizione, nr_sezione) "
            "VALUES (3, 'STP', '01234567897', 'CA', '2021-01-01', 4); "
            "INSERT INTO associati_status (cd_gruppo, cd_iter, Progressivo, cd_evento, dt_evento) VALUES "
            "(3, 1, 1, 'IS', '2021-01-01'), (3, 1, 2, 'SO', '2025-02-01'), (3, 1, 3, 'TS', '2025-03-01'), "
            "(3, 1, 4, 'CA', '2025-11-01')"_s);

        Opzioni opzioni{.anno = 2025,
                        .modo = ModoEsercizio::Escluso,
                        .incompatibilita = true,
                        .sezione = SezioneSpeciale::ElencoSpeciale};
        QCOMPARE(seleziona(prova.sessione, opzioni).errori, QString());
        QCOMPARE(periodi(prova), QStringList({u"CAPODANNO 2010-05-12 2025-01-01 10"_s,
                                              u"DOPO 2010-05-12 2025-09-30 00 2025-01-01 2025-09-30"_s,
                                              u"ELENCO 2010-05-12 9999-12-31  1"_s, u"FUSA 2010-05-12 9999-12-31  0"_s,
                                              u"SPECIALE 2010-05-12 9999-12-31  1"_s,
                                              u"STP 2021-01-01 2025-11-01 02 2025-02-01 2025-03-01"_s}));
        opzioni.perDelibera = true;
        opzioni.sezione = SezioneSpeciale::Nessuna;
        seleziona(prova.sessione, opzioni);
        QCOMPARE(periodi(prova).replaceInStrings(QRegularExpression(u" .*"_s), {}),
                 QStringList({u"DOPO"_s, u"FUSA"_s, u"STP"_s}));
        QCOMPARE(prova.dialogo.detti(), QStringList());
    }

    void chiTornaNellAnno()
    {
        UfficioInRegola prova;
        const int tornata = prova.membro(u"TORNATA"_s);
        prova.evento(tornata, u"CA DI", {2025, 1, 20}, {{u"dt_dec_canc"_s, QDate(2025, 2, 1)}});
        prova.evento(tornata, u"IS RE", {2025, 3, 10});
        const QVariantMap elenco{{u"cd_evento"_s, u"EL"_s}, {u"fl_iscritto_elenco"_s, true}};
        const int rientrata = prova.membro(u"RIENTRATA"_s);
        prova.evento(rientrata, u"CA TE", {2020, 6, 1});
        prova.evento(rientrata, u"IS TA", {2020, 6, 1}, elenco);
        prova.evento(rientrata, u"CA TA", {2025, 4, 1}, elenco);
        prova.evento(rientrata, u"IS TE", {2025, 4, 1});
        prova.cambia(rientrata, {{u"dt_iscrizione"_s, QDate(2025, 4, 1)}});
        const int passata = prova.membro(u"PASSATA"_s, {{u"dt_iscrizione_elenco"_s, QDate(2026, 1, 10)}});
        prova.evento(passata, u"CA TE", {2026, 1, 10}); // the Elenco Speciale concerns the next year
        prova.evento(passata, u"IS TA", {2026, 1, 10}, elenco);

        Opzioni opzioni{.anno = 2025, .modo = ModoEsercizio::Escluso, .sezione = SezioneSpeciale::ElencoSpeciale};
        seleziona(prova.sessione, opzioni);
        QCOMPARE(periodi(prova),
                 QStringList({u"PASSATA 2010-05-12 9999-12-31  0"_s, u"RIENTRATA 2010-05-12 2025-04-01  1"_s,
                              u"RIENTRATA 2025-04-01 9999-12-31  0"_s, u"TORNATA 2010-05-12 2025-02-01  0"_s,
                              u"TORNATA 2025-03-10 9999-12-31  0"_s}));
        opzioni.sezione = SezioneSpeciale::Nessuna;
        opzioni.perDelibera = true;
        seleziona(prova.sessione, opzioni);
        QCOMPARE(periodi(prova).value(0), u"PASSATA 2010-05-12 9999-12-31   "_s);
        QCOMPARE(periodi(prova).value(3), u"TORNATA 2010-05-12 2025-01-20   "_s);
        QCOMPARE(prova.dialogo.detti(), QStringList());
    }

    void chiStaSuDueRegistri()
    {
        UfficioInRegola prova(u"CARVENTI"_s);
        prova.membro(u"ROSSI"_s,
                     {{u"Set"_s, u"B"_s}, {u"nr_sezione"_s, 1234}, {u"SetBis"_s, u"A"_s}, {u"nr_sezioneBis"_s, 567}});
        seleziona(prova.sessione, {.anno = 2025, .modo = ModoEsercizio::Escluso});
        QCOMPARE(prova.testi(u"SELECT NumIscrizione FROM tmpAnaTri"_s), QStringList(u"1234 B"_s));
    }

    void erroriEAnomalie()
    {
        UfficioInRegola prova;
        for (const QString &cognome : {u"UNO"_s, u"DUE"_s}) {
            prova.membro(cognome, {{u"cd_fiscale"_s, {}}});
            prova.membro(u"ROSSI"_s);
        }
        const int monca = prova.membro(u"MONCA"_s);
        prova.db.esegui(u"DELETE FROM status_ragioniere WHERE cd_matr = ?"_s, monca);
        prova.evento(monca, u"CA DI", {2025, 2, 1});
        prova.evento(monca, u"IS RE", {2025, 3, 1});
        const Segnalazioni trovate = seleziona(prova.sessione, {.anno = 2025, .modo = ModoEsercizio::Escluso});
        QCOMPARE(selezionati(prova.db), 4);
        QCOMPARE(trovate.errori.count(u"Codice fiscale non inserito per"), 2);
        QCOMPARE(trovate.anomalie.count(u"con lo stato 'iscritto'"), 1);
        QVERIFY(prova.dialogo.detti().value(0).endsWith(u"01/02/2025\r\nAtteso ISCRIZIONE"));

        const Controfigura pagina(u"frmParametri8");
        Pilota finestra(prova.sessione, u"frmVarAnagTrib");
        compila(finestra);
        prova.dialogo.rispondi(Risposta::Si);
        prova.dialogo.rispondi(Risposta::No);
        finestra.premi(u"cmdEsporta");
        QVERIFY(pagina.ricevuto().testo.startsWith(u"Errori riscontrati"));
        QCOMPARE(prova.dialogo.detti().last(), u"Vuoi procedere ugualmente con l'esportazione?"_s);
    }

    void esercizioDellAttivita()
    {
        using enum ModoEsercizio;
        struct Caso
        {
            ModoEsercizio modo;
            QString dati;
            QString atteso;
            QVariantList scelti = {};
        };
        const QString scheda = u"UPDATE ragioniere SET "_s;
        const Caso casi[]{
            {SenzaInformazioni, scheda + u"ds_note = 'x <DataFineEA>15/06/2025\nvedi lettera'"_s, u"2 15/06/2025"_s},
            {Escluso, scheda + u"ds_note = '<DataFineEA>15/06/2025'"_s, u""_s},
            {SoloNote, scheda + u"ds_note = '<DataFineEA>15/06/2020<DataRipresaEA>01/01/2026'"_s, u"0"_s},
            {NonEsercente, scheda + u"fl_non_esercente = 1, dt_fine_attivita = '2020-01-01'"_s, u"0"_s},
            {SoloNote, scheda + u"ds_note = '<DataFineEA>15/06/2025<DataRipresaEA>01/01/2018'"_s, u"2 15/06/2025"_s},
            {NonEsercente, scheda + u"fl_non_esercente = 1, dt_fine_attivita = '2026-01-10'"_s, u"1"_s},
            {NonEsercente, // the notes have the last word
             scheda + u"fl_non_esercente = 1, dt_fine_attivita = '2025-04-01', ds_note = '<DataRipresaEA>01/01/2018'"_s,
             u"1"_s},
            {NonEsercente, scheda + u"dt_ripresa_attivita = '2025-03-01'"_s, u"2  01/03/2025"_s},
            {NonEsercente, // back at work years ago
             scheda + u"fl_non_esercente = 1, dt_fine_attivita = '2015-05-01', dt_ripresa_attivita = '2016-09-01'"_s,
             u"1"_s},
            {NonEsercente, // and stopped once more
             scheda + u"fl_non_esercente = 1, dt_fine_attivita = '2018-05-01', dt_ripresa_attivita = '2016-09-01'"_s,
             u"0"_s},
            {NonEsercente, scheda + u"fl_non_esercente = 1, dt_ripresa_attivita = '2016-09-01'"_s, u"0"_s},
            {CassaTessavorne, scheda + u"iscr_eppi = 2, dt_iscr_eppi = '2026-01-10'"_s, u"1"_s, {2}},
            {CassaTessavorne, scheda + u"iscr_eppi = 2"_s, u"0"_s, {2}},
            {CassaTessavorne,
             scheda
                 + u"iscr_eppi = 0; INSERT INTO variazioni_eppi VALUES (1, 1, '2025-02-01', 2, NULL), "
                   "(1, 2, '2025-09-01', 0, NULL)"_s,
             u"2 01/02/2025 01/09/2025"_s,
             {2}},
            {CassaTessavorne, // back at work, but in the next year
             scheda
                 + u"iscr_eppi = 0; INSERT INTO variazioni_eppi VALUES (1, 1, '2025-02-01', 2, NULL), "
                   "(1, 2, '2026-01-10', 0, NULL)"_s,
             u"2 01/02/2025"_s,
             {2}},
            {CassaTessavorne, // the same, without a note of it
             scheda
                 + u"iscr_eppi = 0, dt_iscr_eppi = '2026-01-10'; "
                   "INSERT INTO variazioni_eppi VALUES (1, 1, '2020-02-01', 2, NULL)"_s,
             u"0"_s,
             {2}},
            {CassaTessavorne, // from one state of rest to another
             scheda
                 + u"iscr_eppi = 2, dt_iscr_eppi = '2025-09-01'; INSERT INTO variazioni_eppi VALUES "
                   "(1, 1, '2020-02-01', 1, NULL), (1, 2, '2025-09-01', 2, NULL)"_s,
             u"0"_s,
             {1, 2}},
            {CassaTessavorne, // at rest again, though his record keeps the day on which he entered the fund
             scheda
                 + u"iscr_eppi = 1, dt_iscr_eppi = '2025-01-15'; INSERT INTO variazioni_eppi VALUES "
                   "(1, 1, '2025-01-15', 1, NULL), (1, 2, '2025-06-01', 0, NULL), (1, 3, '2025-10-01', 1, NULL)"_s,
             u"2 01/10/2025 01/06/2025"_s,
             {1}},
            {CassaTessavorne, // nobody knows since when: not since he came back to work
             scheda + u"iscr_eppi = 2; INSERT INTO variazioni_eppi VALUES (1, 1, '2025-03-01', 0, NULL)"_s,
             u"0"_s,
             {2}},
            {Occupazioni,
             u"INSERT INTO occupazioni_dichiarate VALUES (1, 'Pensionato', 0)"_s,
             u"0"_s,
             {u"PENSIONATO"_s}},
            {AttivitaPrevalenti, u"INSERT INTO altri_dati VALUES (1, 'DP', 4, 0, NULL)"_s, u"1"_s, {4}},
            {AltriDatiProfessionali, u"INSERT INTO altri_dati VALUES (1, 'DP', 4, 0, NULL)"_s, u"0"_s, {4}}};
        for (const Caso &caso : casi) {
            UfficioInRegola prova;
            prova.membro(u"ROSSI"_s);
            prova.db.eseguiTutti(caso.dati);
            const Esercizio suo =
                RegoleEsercizio(prova.sessione, {.anno = 2025, .modo = caso.modo, .nonEsercenti = caso.scelti})
                    .di(*prova.db.primaRiga(u"SELECT * FROM ragioniere"_s));
            QCOMPARE(
                caso.dati
                    + u"%1 %2 %3"_s.arg(suo.FlagEA, testoData(suo.DataFineEA), testoData(suo.DataRipresaEA)).trimmed(),
                caso.dati + caso.atteso);
        }
    }

    void ricevute()
    {
        UfficioInRegola prova;
        const Controfigura pagina(u"frmParametri8");
        Pilota finestra(prova.sessione, u"frmVarAnagTrib");
        const auto legge = [&](const QByteArray &contenuto) {
            scriviFile(prova.sceglie(u"ricevuta.txt"_s), contenuto);
            finestra.premi(u"cmdRicevuta");
            return prova.dialogo.detti().join(u' ');
        };
        const QByteArray a = QByteArray("A").leftJustified(24) + "01234567897ana.txt\r\n";
        const QByteArray b = "B12345678901234567000001\r\n";
        const QByteArray c =
            "C" + QByteArray("000001RSSNNA70A41A944X1").leftJustified(30) + "000002BNCNNA70A41A944X7\r\n";
        const std::pair<QByteArray, QString> scarti[]{{QByteArray("A").leftJustified(15) + "ORD00", u"dichiarazione"_s},
                                                      {a, u"il tracciato"_s},
                                                      {a + c, u"il tracciato"_s},
                                                      {"salve", u"il file non sembra"_s}};
        for (const auto &[contenuto, messaggio] : scarti)
            QVERIFY(legge(contenuto).contains(messaggio));
        legge(a + b + c + "Z\r\n");
        QCOMPARE(
            pagina.ricevuto().testo,
            u"Errori rilevati dall'Agenzia delle Entrate sul file ana.txt:\r\nRSSNNA70A41A944X - Codice fiscale non "
            "presente negli archivi dell'Anagrafe Tributaria\r\nBNCNNA70A41A944X - Codice errore non previsto  7\r\n"_s);
        QCOMPARE(finestra.testo(u"optTipo"), u"Comunicazione sostitutiva"_s);
        QCOMPARE(finestra.testo(u"txtProtocollo") + finestra.testo(u"txtProgressivo"), u"12345678901234567000001"_s);
        QVERIFY(finestra.attivo(u"cmdEsporta"));
        QCOMPARE(legge(a + b), u"La ricevuta non presenta errori"_s);
        QVERIFY(!finestra.attivo(u"cmdEsporta"));
    }
};

PROVA(TestAnagrafeTributaria)
#include "test_communication.moc"
