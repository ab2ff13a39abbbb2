#include "core/setting_names.h"
#include "fees/collections/statement/statement.h"
#include "platform/values/format.h"
#include "protocol/service/parties.h"
#include "registers/certificates/certificates.h"
#include "registers/exam/exams.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "registers/trainee_procedures/applications/decisions.h"
#include "registers/trainee_procedures/events/event_writer.h"
#include "registers/trainee_procedures/events/history.h"
#include "registers/trainee_procedures/events/status_deliberations.h"
#include "registers/trainee_procedures/follow_up/attestations.h"
#include "registers/trainees/record/record.h"
#include "registers/trainees/supervisor/supervisor.h"
#include "registers/trainees/trainee.h"
#include "support/test_main.h"
#include "support/test_register.h"

// A trainee who is interrupted, comes back, and registers twice: his dates and papers at each step.
class TestPraticanteCheTorna : public QObject
{
    Q_OBJECT

private slots:
    void dueTirocini_data();
    void dueTirocini();
    void dueLibretti();
    void dueProfessionisti();
    void numeriInSezione_data();
    void numeriInSezione();
};

namespace {

QDate il(const QString &giorno)
{
    return dataDaTesto(giorno);
}

struct Ufficio : RegistroProva
{
    explicit Ufficio(const QString &edizione) : RegistroProva(edizione)
    {
        db.eseguiTutti(u"UPDATE collegio_provinciale SET cd_matr_pres = 99, ds_nome_pres = 'Ugo', ds_cognome_pres = "
                       "'Re'; INSERT INTO praticante (cd_matr, ds_cognome, cd_stato_corr, sezione, nr_sezione) "
                       "VALUES (119, 'VERDI', 'CA', 'A', 40)"_s);
        modello(u"LP_Prova.docx"_s, lettera);
        modello(u"certprat.docx"_s, certificato);
    }

    void modello(const QString &nome, const QStringList &campi)
    {
        Word::Documento documento;
        for (const QString &campo : campi)
            documento.testo.push_back(Word::Paragrafo{{{.testo = campo, .tipo = Word::Brano::Campo}}});
        DocumentoWord(documento).salva(sessione.cartelle.stampe() + nome);
    }

    qint64 domanda()
    {
        DomandePrat::SalvaDomandaIscrizione(db,
                                            {{{u"ds_cognome"_s, u"ROSSI"_s}, {u"ds_nome"_s, u"ADA"_s}},
                                             {{u"nr_protocollo"_s, u"1"_s}, {u"cd_data_pres"_s, il(u"15/01/2024"_s)}}},
                                            false);
        return db.ultimaChiave();
    }
    qint64 nuovaDomanda()
    {
        db.esegui(u"INSERT INTO tb_domande_prat (nr_protocollo, nr_collegio, cd_tipo_domanda, cd_mot_evento, "
                  "st_istruttoria) VALUES ('2', ?, 'IS', 'IS', 'DP')"_s,
                  lui);
        return db.ultimaChiave();
    }
    void iscrivi(qint64 domanda, int numero, const QString &dal)
    {
        DomandePrat::DeliberaIscrizione(sessione, domanda, numero, il(dal).addDays(-5), il(dal));
        lui = numero;
    }
    void delibera(const QString &operazione, const QString &dal)
    {
        EventiPrat::registra(
            sessione, {.operazione = operazione, .cdMatr = lui, .data = il(dal), .dal = il(dal), .motivo = u"02"_s});
    }
    Record ultimo()
    {
        return *db.primaRiga(u"SELECT rowid AS riga, * FROM status_praticante WHERE cd_matr = ? ORDER BY cd_prg DESC"_s,
                             lui);
    }
    void attesta(const QString &dal, const QString &al)
    {
        AttestatiPrat::salva(sessione, lui, 0,
                             {{u"cd_mot_evento"_s, u"P"_s},
                              {u"dt_delibera"_s, il(dal)},
                              {u"dt_finale"_s, il(al)},
                              {u"dt_evento"_s, il(al)},
                              {u"ds_note"_s, u"Buono"_s},
                              {u"nr_protocollo"_s, al}});
    }
    void esito(int esame, const QString &codice)
    {
        Record scheda = *db.primaRiga(u"SELECT rowid AS riga, * FROM esami_abilitazione_praticanti "
                                      "WHERE ID_esami_abilitazione = ? AND cd_matr = ?"_s,
                                      esame, lui);
        Esami::salvaScheda(db, scheda, {{u"cd_promosso"_s, codice}});
    }

    QString date()
    {
        const Record scheda = Praticanti::leggi(db, lui);
        return testoData(scheda.data(u"dt_fine_pratica")) + u' ' + testoData(scheda.data(u"dt_scadenza_relazione"));
    }
    // What a letter says of him, and the certificate that he could have.
    QString carte()
    {
        QStringList parole;
        const auto leggi = [&](const Lettera &scritta, const QStringList &campi) {
            for (const QString &campo : campi)
                parole << scritta.documento().risultato(scritta.documento().campo(campo)).trimmed();
        };
        leggi(letteraPraticante(sessione, {.modello = u"LP_Prova.doc"_s, .chiave = lui}), lettera);
        const auto chi = Certificati::leggi(sessione, true, lui, false);
        if (chi.stato == u"IS" || chi.stato == u"FP")
            leggi(Certificati::certificatoPraticante(sessione, chi, {.modello = u"certprat.doc"_s}), certificato);
        return parole.join(u'|');
    }

    static inline const QStringList lettera{u"numero"_s, u"stato"_s, u"statodata"_s, u"datainterruzione"_s};
    static inline const QStringList certificato{u"delibera"_s, u"datainizioprat"_s};
    int lui = 0;
};

} // namespace

void TestPraticanteCheTorna::dueTirocini_data()
{
    QTest::addColumn<QStringList>("numeri");
    QTest::addColumn<QStringList>("date"); // end of the traineeship and next report, at each step
    const QStringList chiavi{u"120"_s, u"300"_s};
    QTest::newRow("TESSAVORNE") << chiavi
                                << QStringList{u"11/08/2025 30/06/2024"_s, u" 30/06/2024"_s, u"11/09/2025 30/06/2024"_s,
                                               u"21/09/2025 30/06/2024"_s, u" 30/06/2024"_s, u"11/09/2025 31/12/2024"_s,
                                               u"11/09/2025 "_s,           u"15/09/2025 "_s, u" 30/06/2026"_s};
    QTest::newRow("LUMERADO") << chiavi
                              << QStringList{u"11/08/2025 10/08/2024"_s, u" 10/08/2024"_s, u"11/09/2025 10/09/2024"_s,
                                             u"21/09/2025 20/09/2024"_s, u" 10/08/2024"_s, u"11/09/2025 30/12/2024"_s,
                                             u"11/09/2025 "_s,           u"15/09/2025 "_s, u" 10/09/2026"_s};
    QTest::newRow("COLLEGIO") << chiavi << QStringList{u" 10/08/2024"_s, u" 10/08/2024"_s, u" 10/09/2024"_s,
                                                       u" 20/09/2024"_s, u" 10/08/2024"_s, u" 30/12/2024"_s,
                                                       u" 10/03/2026"_s, u"15/09/2025 "_s, u" 10/09/2026"_s};
    QTest::newRow("DORVALIS") << QStringList{u"41 A"_s, u"42 A"_s}
                              << QStringList{u"10/08/2025 30/06/2024"_s, u" 30/06/2024"_s, u"10/09/2025 30/06/2024"_s,
                                             u"20/09/2025 30/06/2024"_s, u" 30/06/2024"_s, u"10/09/2025 31/12/2024"_s,
                                             u"10/09/2025 "_s,           u"15/09/2025 "_s, u" 30/06/2026"_s};
}

void TestPraticanteCheTorna::dueTirocini()
{
    QFETCH(const QStringList, numeri);
    QFETCH(const QStringList, date);
    Ufficio u(QString::fromLatin1(QTest::currentDataTag()));
    u.impostazioni.imposta(Impostazioni::NumerazioneUnicaPratODC, false);
    QStringList trovate;
    const auto carte = [&](const QString &attese) {
        trovate << u.date();
        QCOMPARE(u.carte(), attese);
    };
    const QString interrotta = numeri[0] + u"|Interruzione pratica|01/05/2024|01/05/2024"_s;
    const QString ripresa = numeri[0] + u"|Iscritto|10/02/2024|01/05/2024|05/02/2024|10/02/2024"_s;

    u.iscrivi(u.domanda(), 120, u"10/02/2024"_s);
    Record inizio = Praticanti::leggi(u.db, 120);
    Praticanti::salvaScheda(u.sessione, inizio, {{u"dt_inizio_pratica"_s, il(u"10/02/2024"_s)}});
    carte(numeri[0] + u"|Iscritto|10/02/2024||05/02/2024|10/02/2024"_s);
    u.delibera(u"IP"_s, u"01/05/2024"_s);
    carte(interrotta);
    u.delibera(u"RP"_s, u"01/06/2024"_s);
    carte(ripresa);
    EventiPrat::correggi(u.sessione, u.ultimo().lungo(u"riga"),
                         {.operazione = u"RP"_s, .cdMatr = 120, .dal = il(u"11/06/2024"_s)});
    carte(ripresa);
    EventiPrat::elimina(u.sessione, u.ultimo());
    carte(interrotta);

    u.delibera(u"RP"_s, u"01/06/2024"_s);
    Record scheda = Praticanti::leggi(u.db, 120);
    Praticanti::salvaScheda(u.sessione, scheda,
                            Praticanti::professionistaIscritto(u.db, u.iscritto(u"NERI"_s, u"UGO"_s)));
    Praticanti::registraCambioStudio(u.db, 120, il(u"01/09/2024"_s));
    u.attesta(u"10/02/2024"_s, u"30/06/2024"_s);
    carte(ripresa);
    u.attesta(u"01/07/2024"_s, u"10/09/2025"_s);
    carte(ripresa);
    u.delibera(u"FP"_s, u"15/09/2025"_s);
    carte(numeri[0] + u"|Fine pratica|15/09/2025|01/05/2024|15/09/2025|10/02/2024"_s);

    Certificati::memorizzaDataCertificato(u.sessione, 120);
    u.iscrivi(u.nuovaDomanda(), 300, u"10/03/2026"_s);
    QVERIFY(Praticanti::leggi(u.db, 300).nullo(u"dt_certfineprat"));
    carte(numeri[1] + u"|Iscritto|10/03/2026||05/03/2026|10/03/2026"_s);
    QCOMPARE(trovate, date);

    u.delibera(u"FP"_s, u"15/09/2027"_s);
    const QString finita = u.date();
    EventiPrat::elimina(u.sessione,
                        *u.db.primaRiga(u"SELECT rowid AS riga, * FROM status_praticante WHERE cd_tip_evento = 'FP' "
                                        "ORDER BY cd_prg"_s));
    QCOMPARE(u.date(), finita);
    u.db.eseguiTutti(u"INSERT INTO esami_abilitazione (ID, DataEsame) VALUES (1, '2027-10-20'), (2, '2028-10-20')"_s);
    for (const int esame : {1, 2}) {
        QCOMPARE(Esami::ammissibili(u.db, esame, {il(u"01/09/2027"_s), il(u"30/09/2027"_s)}), QVariantList{300});
        Esami::iscrivi(u.db, esame, {300});
    }
    const auto superato = [&u] {
        const Record scheda = Praticanti::leggi(u.db, 300);
        return scheda.vero(u"fl_esito_esame") ? testoData(scheda.data(u"dt_esame")) : QString();
    };
    u.esito(2, u"S"_s);
    u.esito(1, u"N"_s); // entered late
    QCOMPARE(superato(), u"20/10/2028");
    u.esito(1, u"S"_s);
    u.esito(2, u"S"_s);
    u.esito(2, u"N"_s); // it was the first after all
    QCOMPARE(superato(), u"20/10/2027");
    u.esito(1, u"N"_s);
    QCOMPARE(superato(), QString());
    QCOMPARE(u.carte(), numeri[1] + u"|Fine pratica|15/09/2027||15/09/2027|10/03/2026"_s);
}

// Registers of long ago have the booklet's delivery as an event, the others on the trainee's record.
void TestPraticanteCheTorna::dueLibretti()
{
    Ufficio u(u"TESSAVORNE"_s);
    for (const QString &nome : {u"LP_Prova.docx"_s, u"certprat.docx"_s})
        u.modello(nome, {u"nrlibretto"_s});
    const auto consegna = [&u](const QString &numero) {
        EventiPrat::aggiungi(u.db, u.lui, {u"RE"_s, u"03"_s, {{u"nr_protocollo"_s, numero}}});
    };
    const auto stampato = [&u] {
        const auto chi = Certificati::leggi(u.sessione, true, u.lui, false);
        QStringList numeri;
        for (const Lettera &scritta :
             {letteraPraticante(u.sessione, {.modello = u"LP_Prova.doc"_s, .chiave = u.lui}),
              Certificati::certificatoPraticante(u.sessione, chi, {.modello = u"certprat.doc"_s})})
            numeri << scritta.documento().risultato(0).trimmed();
        return numeri.join(u'|');
    };
    u.iscrivi(u.domanda(), 120, u"10/02/2024"_s);
    u.db.esegui(u"UPDATE praticante SET nr_libretto = '6', dt_libretto_res = '2025-09-15'"_s);
    QCOMPARE(stampato(), u"|6");
    consegna(u"7"_s);
    consegna(u"8"_s); // he had lost it
    QCOMPARE(stampato(), u"8|8");
    u.iscrivi(u.nuovaDomanda(), 300, u"10/03/2026"_s);
    QCOMPARE(stampato(), u"|");
    consegna(u"9"_s);
    QCOMPARE(stampato(), u"9|9");
}

// Letters name whom he has been with since his last registration, also before the first period attested.
void TestPraticanteCheTorna::dueProfessionisti()
{
    Ufficio u(u"TESSAVORNE"_s);
    u.modello(u"LP_Prova.docx"_s, {u"listastudi"_s, u"CognomeIProf"_s, u"CognProfPrec"_s});
    const auto nominati = [&u](const QString &cognome, const QString &dal = {}) {
        Record scheda = Praticanti::leggi(u.db, u.lui);
        const QVariantMap lascia = Praticanti::posto(u.db, u.lui);
        Praticanti::salvaScheda(u.sessione, scheda,
                                Praticanti::professionistaIscritto(u.db, u.iscritto(cognome, u"UGO"_s)));
        if (dal.isEmpty())
            Praticanti::registraPrimoStudio(u.db, u.lui, Praticanti::posto(u.db, u.lui));
        else
            Praticanti::registraCambioStudio(u.db, u.lui, il(dal), lascia);
        const QString testo =
            letteraPraticante(u.sessione, {.modello = u"LP_Prova.doc"_s, .chiave = u.lui}).documento().testo()
            + Praticanti::StoricoProfessionistiPraticante(u.sessione, 1, u.lui);
        QStringList quanti;
        for (const QString &nome : {u"NERI"_s, u"BIANCHI"_s, u"VERDI"_s})
            quanti << QString::number(testo.count(nome));
        return quanti.join(u' ');
    };
    u.iscrivi(u.domanda(), 120, u"10/02/2024"_s);
    QCOMPARE(nominati(u"NERI"_s), u"3 0 0");
    u.attesta(u"01/04/2024"_s, u"30/06/2024"_s);
    QCOMPARE(nominati(u"BIANCHI"_s, u"01/03/2024"_s), u"4 2 0");
    u.iscrivi(u.nuovaDomanda(), 300, u"10/03/2026"_s);
    QCOMPARE(nominati(u"VERDI"_s), u"0 0 3");
}

void TestPraticanteCheTorna::numeriInSezione_data()
{
    QTest::addColumn<std::optional<bool>>("unica"); // what the office has answered
    QTest::addColumn<QStringList>("numeri"); // at the first registration and at the second
    using Risposta = std::optional<bool>;
    for (const char *edizione : {"DORVALIS", "KELVANTO"}) {
        QTest::addRow("%s", edizione) << Risposta() << QStringList{u"120"_s, u"300"_s};
        QTest::addRow("%s unica", edizione) << Risposta(true) << QStringList{u"120"_s, u"300"_s};
        QTest::addRow("%s per sezione", edizione) << Risposta(false) << QStringList{u"41"_s, u"42"_s};
    }
    for (const bool unica : {true, false})
        QTest::addRow("MERIDANT %d", unica) << Risposta(unica) << QStringList{u"120"_s, u"300"_s};
}

void TestPraticanteCheTorna::numeriInSezione()
{
    QFETCH(const std::optional<bool>, unica);
    QFETCH(const QStringList, numeri);
    const QString edizione = QString::fromLatin1(QTest::currentDataTag()).section(u' ', 0, 0);
    Ufficio u(edizione);
    if (unica)
        u.impostazioni.imposta(Impostazioni::NumerazioneUnicaPratODC, *unica);
    // The trainee's row, his state, his application and his events, the latest first.
    const auto scritti = [&u] {
        QStringList testi;
        for (const Riga &riga :
             u.db.righe(u"SELECT nr_sezione || sezione FROM praticante WHERE cd_matr = %1 UNION ALL "
                        "SELECT nr_sezione || sezione FROM stato_attuale_prat WHERE cd_matr = %1 UNION ALL "
                        "SELECT * FROM (SELECT nr_sezione || sezione FROM tb_domande_prat WHERE nr_collegio = %1 "
                        "ORDER BY rowid DESC) UNION ALL SELECT * FROM (SELECT nr_sezione || sezione "
                        "FROM status_praticante WHERE cd_matr = %1 ORDER BY cd_prg DESC)"_s.arg(u.lui)))
            testi << riga.testo(0);
        return testi;
    };
    const QString primo = numeri[0] + u'A';
    const QString secondo = numeri[1] + u'A';
    u.iscrivi(u.domanda(), 120, u"10/02/2024"_s);
    QCOMPARE(scritti(), QStringList({primo, primo, primo, primo}));
    const QString suo = u"A "_s + numeri[0]; // on his account and in the protocol too
    QVERIFY(Quote::leggiIntestatario(u.sessione, {.classe = u"P"_s, .cdMatr = u.lui}).intestazione.startsWith(suo));
    QVERIFY(Protocollo::LeggiMittDest(u.sessione, {u"P"_s, u.lui})
                .denominazione.contains(edizione == u"MERIDANT" ? u"(Prat. 120)"_s : u"(Prat. %1)"_s.arg(suo)));
    u.iscrivi(u.nuovaDomanda(), 300, u"10/03/2026"_s);
    QCOMPARE(scritti(), QStringList({secondo, secondo, secondo, primo, secondo, primo}));
    QCOMPARE(Praticanti::leggi(u.db, 300).intero(u"nr_collegio"), edizione == u"MERIDANT" ? 300 : 0);
}

PROVA(TestPraticanteCheTorna)
#include "test_trainee.moc"
