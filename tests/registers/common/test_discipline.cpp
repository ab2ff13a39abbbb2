/*
 * Checks how disciplinary events and measures become dated periods and the text published about a
 * member. Prova sets up one member, and its evento and misura write the rows that Disciplina reads
 * back. Publication ends are computed from the kind of measure and the edition, suspensions are
 * put together from events with the same number, and scheda turns both into lines chosen by a
 * setting. Measures that can't be published as they stand end up as messages in the scripted
 * dialogue.
 */
#include "core/setting_names.h"
#include "registers/common/status/discipline.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestDisciplina : public QObject
{
    Q_OBJECT

private slots:
    void finePubblicazione_data();
    void finePubblicazione();
    void sospensioni();
    void scheda_data();
    void scheda();
    void misureIncomplete();
};

namespace {

// A register with one member already in it. The base is constructed first, so the constructor's
// body can already use iscritto and db.
struct Prova : RegistroProva
{
    explicit Prova(const QString &edizione = u"TESSAVORNE"_s) : RegistroProva(edizione)
    {
        membro = iscritto(u"ROSSI"_s, u"ANNA"_s);
        // misura refers to this row by its id, 1.
        db.eseguiTutti(u"INSERT INTO tb_tipi_disciplinare (id_tipo_disciplinare) VALUES (1)"_s);
    }
    void evento(const QString &motivo, QDate dal, QDate fine, int numero)
    {
        // A suspension (SO) takes effect on its own date, while for other reasons dt_dec_canc
        // stays null. An invalid fine means that no end is known.
        db.inserisci(u"status_ragioniere"_s, {{u"cd_matr"_s, membro},
                                              {u"cd_evento"_s, u"AL"_s},
                                              {u"cd_tip_evento"_s, u"IS"_s},
                                              {u"cd_mot_evento"_s, motivo},
                                              {u"dt_evento"_s, dal},
                                              {u"dt_dec_canc"_s, motivo == u"SO" ? QVariant(dal) : QVariant()},
                                              {u"dt_fine_sosp"_s, fine},
                                              {u"nr_sospensione"_s, numero}});
    }
    void misura(int tipo, QDate chiusura, const QVariantMap &altro = {})
    {
        QVariantMap valori{{u"cd_matr"_s, membro},
                           {u"id_tipo_disciplinare"_s, 1},
                           {u"dt_istruttoria"_s, QDate(2020, 1, 1)},
                           {u"tipo_provvedimento"_s, tipo},
                           {u"dt_chiusura"_s, chiusura}};
        // Inserting a map replaces the values of keys already present, so altro can override a
        // default as well as add a column.
        valori.insert(altro);
        db.inserisci(u"disciplinare"_s, valori);
    }
    int membro;
};

// A fixed day handed to the calls keeps the expected results independent of the clock.
const QDate oggi(2026, 3, 16);

} // namespace

void TestDisciplina::finePubblicazione_data()
{
    QTest::addColumn<QString>("edizione");
    QTest::addColumn<int>("tipo");
    QTest::addColumn<QDate>("atteso");
    const auto caso = [](const char *nome, const QString &edizione, int tipo, QDate atteso) {
        QTest::newRow(nome) << edizione << tipo << atteso;
    };
    caso("censura", u"TESSAVORNE"_s, Disciplina::Censura, {2026, 1, 31});
    // An invalid date means that publication has no end.
    caso("radiazione", u"TESSAVORNE"_s, Disciplina::Radiazione, {});
    caso("radiazione, sei anni", u"MERIDANT"_s, Disciplina::Radiazione, {2030, 1, 31});
    // Six months from 31 January, giving 31 July.
    caso("mesi", u"NEBROVA"_s, Disciplina::Avvertimento, {2024, 7, 31});
    // The g10 stored below replaces the usual length with ten days: 31 January plus 10 is 10
    // February.
    caso("durata dell'ufficio", u"NEBROVA"_s, Disciplina::Sospensione, {2024, 2, 10});
}

void TestDisciplina::finePubblicazione()
{
    QFETCH(const QString, edizione);
    QFETCH(const int, tipo);
    Prova prova(edizione);
    prova.db.eseguiTutti(u"INSERT OR REPLACE INTO VekGenerali (Nome, Valore, dati) "
                         "VALUES ('TipiProvvedimento', '1', '<Sospensione>g10<Censura>')"_s);
    QTEST(Disciplina::finePubblicazione(prova.sessione, tipo, {2024, 1, 31}), "atteso");
}

void TestDisciplina::sospensioni()
{
    Prova prova;
    prova.evento(u"SO"_s, {2019, 1, 1}, {}, 1);
    prova.evento(u"RS"_s, {2019, 6, 1}, {}, 1);
    prova.evento(u"SO"_s, {2025, 1, 1}, {2025, 12, 31}, 2);
    prova.evento(u"SO"_s, {2025, 2, 1}, {2026, 3, 16}, 2); // corrects the one before
    prova.evento(u"SO"_s, oggi.addDays(1), {}, 3);
    const auto periodi = Disciplina::sospensioni(prova.sessione, prova.membro, oggi);
    // Five events make three periods: the RS closes the suspension with its own number, and the
    // second event numbered 2 replaces the first.
    QCOMPARE(periodi.size(), size_t(3));
    QCOMPARE(periodi[0].al(), QDate(2019, 6, 1));
    QCOMPARE(periodi[0].finePubblicazione, QDate(2022, 1, 1));
    QCOMPARE(periodi[1].dal, QDate(2025, 2, 1));
    // The second period ends on 16/03/2026, which is today, and its last day still counts. The
    // third starts tomorrow: it is listed but not yet in progress.
    QCOMPARE((QList<bool>{periodi[0].inCorso, periodi[1].inCorso, periodi[2].inCorso}),
             (QList<bool>{false, true, false}));
}

void TestDisciplina::scheda_data()
{
    QTest::addColumn<int>("modo");
    QTest::addColumn<QString>("atteso");
    const QString inCorso = u"Sospeso a tempo indeterminato dal 01/02/2026\r\n"_s;
    const QString passata = u"Sospeso a tempo determinato dal 01/02/2024 al 01/03/2024\r\n"_s;
    const QString censura = u"Censura del 10/01/2025\r\n"_s;
    const QString scaduta = u"Avvertimento del 10/01/2024\r\n"_s;
    QTest::newRow("0") << 0 << QString();
    QTest::newRow("1") << 1 << passata + inCorso + scaduta + censura;
    // Here only the measure flagged for publication appears, with the office's own wording
    // stripped of its outer spaces.
    QTest::newRow("2") << 2 << u"Sospeso per morosità\r\n"_s;
    // The suspension that is over is left out, but the warning whose publication has ended is not.
    QTest::newRow("3") << 3 << inCorso + scaduta + censura;
    // The reverse of 3: the warning's publication ended on 10/01/2025, so it goes, while the
    // finished suspension of 2024 stays.
    QTest::newRow("4") << 4 << passata + inCorso + censura;
    QTest::newRow("5") << 5 << inCorso;
}

void TestDisciplina::scheda()
{
    QFETCH(const int, modo);
    Prova prova;
    prova.impostazioni.imposta(Impostazioni::PubblicazioneDisciplina, modo);
    prova.evento(u"SO"_s, {2024, 2, 1}, {2024, 3, 1}, 1);
    prova.evento(u"SO"_s, {2026, 2, 1}, {}, 2);
    prova.misura(Disciplina::Avvertimento, {2024, 1, 10}, {{u"dt_fine_pub"_s, QDate(2025, 1, 10)}});
    prova.misura(Disciplina::Censura, {2025, 1, 10});
    // Closed tomorrow, so no mode shows it yet.
    prova.misura(Disciplina::Censura, oggi.addDays(1));
    prova.misura(Disciplina::Nessuno, {}); // still open
    prova.misura(Disciplina::Sospensione, {2025, 2, 10},
                 {{u"fl_pubblicazione"_s, 1}, {u"Provvedimento"_s, u" Sospeso per morosità "_s}});
    const auto scheda = Disciplina::scheda(prova.sessione, prova.membro, u"ROSSI ANNA"_s, oggi);
    QTEST(scheda.testo, "atteso");
    // The open measure isn't flagged for publication, so its missing date and type raise no
    // message.
    QCOMPARE(prova.dialogo.detti(), QStringList());
}

void TestDisciplina::misureIncomplete()
{
    Prova prova;
    prova.impostazioni.imposta(Impostazioni::PubblicazioneDisciplina, 2);
    const QVariantMap pubblica{{u"fl_pubblicazione"_s, 1}};
    // Four flagged measures, each unfit in its own way: no closing date, no type, a type that
    // isn't published, and a suspension without its text in Provvedimento. None reaches the text,
    // and each leaves one message naming the member.
    prova.misura(Disciplina::Censura, {}, pubblica);
    prova.misura(Disciplina::Nessuno, {2025, 1, 1}, pubblica);
    prova.misura(Disciplina::Archiviazione, {2025, 1, 2}, pubblica);
    prova.misura(Disciplina::Sospensione, {2025, 1, 3}, pubblica);
    QCOMPARE(Disciplina::scheda(prova.sessione, prova.membro, u"ROSSI ANNA"_s, oggi).testo, QString());
    QCOMPARE(
        prova.dialogo.detti(),
        (QStringList{u"Data di chiusura del procedimento disciplinare non indicata per ROSSI ANNA"_s,
                     u"Tipo del procedimento disciplinare non indicato per ROSSI ANNA"_s,
                     u"Tipo del procedimento disciplinare non pubblicabile per ROSSI ANNA"_s,
                     u"Occorre indicare il provvedimento da pubblicare per la sospensione a carico di ROSSI ANNA"_s}));
}

PROVA(TestDisciplina)
#include "test_discipline.moc"
