/*
 * Plays an office where several desks start and end on a shared register while files are copied
 * over it, and checks who is told that an earlier copy has come back. Ufficio holds the folder,
 * the clock and the last messages; avvia runs RegistroRimesso::controlla as the start of a
 * program, and segna stands for its end. What one start leaves behind decides what the next one
 * notices, so the order of starts and copies is the very thing under test.
 */
#include "core/register_put_back.h"
#include "core/setting_names.h"
#include "platform/values/files.h"
#include "support/test_main.h"
#include "support/test_register.h"

namespace {

const QString nomeFile = u"Kestrova.mdb"_s;

// A shared folder, and programs that start and end at several desks.
struct Ufficio
{
    // The sample register is copied into the folder "vero" and then dropped; from here on the
    // tests work on the copy.
    Ufficio()
    {
        RegistroProva nuovo;
        nuovo.iscritto(u"ROSSI"_s, u"ANNA"_s);
        QDir().mkpath(cartella.filePath(u"vero"_s));
        QFile::copy(nuovo.db.percorso(), registro);
    }

    void conRegistro(const QString &percorso, const QString &postazione, const QString &livello,
                     const std::function<void(const Sessione &)> &azione)
    {
        QCoreApplication::setApplicationName(postazione); // has settings of its own
        // Time moves on by an hour before each start or end, so no two of them fall on the same
        // moment.
        dialogo.attendi(std::chrono::hours(1));
        // Opened anew for each call and closed on return, so that the file can be copied or
        // replaced between two calls.
        Database db(percorso);
        clsVekGenerali impostazioni(db, &dialogo);
        azione({.db = db,
                .schema = RegistroProva::schema(),
                .edizione = edizione,
                .collegio = {},
                .cartelle = Cartelle::di(percorso),
                .impostazioni = impostazioni,
                .dialogo = dialogo,
                .utente = {.codice = postazione, .livello = livello, .diritti = {{Area::Albo, 15}}},
                .postazione = postazione});
    }
    // Whether the user is told.
    bool avvia(const QString &postazione, const QString &percorso, const QString &livello = u"2"_s)
    {
        conRegistro(percorso, postazione, livello, RegistroRimesso::controlla);
        // Relies on detti() handing over just what was said since the last call: an old warning
        // would otherwise count again at the next start.
        detto = dialogo.detti().join(u'|');
        return detto.contains(u"copia precedente"_s);
    }
    bool avvia(const QString &postazione) { return avvia(postazione, registro); }

    // With the folder, or the register alone.
    static void copia(const QString &da, const QString &a, bool tutto)
    {
        // Files already in the target and absent from the source stay there. With tutto false, the
        // register is replaced while the files beside it keep what they knew.
        QDir().mkpath(a);
        for (const QString &nome : tutto ? QDir(da).entryList(QDir::Files) : QStringList{nomeFile})
            scriviFile(a + u'/' + nome, leggiFile(da + u'/' + nome));
    }
    QString percorso(const QString &luogo) const { return cartella.filePath(luogo); }

    // Must stay above registro, whose initial value asks it for a path.
    const QTemporaryDir cartella;
    const QString registro = cartella.filePath(u"vero/"_s + nomeFile);
    const Edizione edizione = Edizione::perRegistro(u"TESSAVORNE"_s, {});
    DialogoProva dialogo;
    QString detto;
};

} // namespace

class TestRegistroRimesso : public QObject
{
    Q_OBJECT

private slots:
    void siNota_data()
    {
        // For AB1AB2BABA both desks start, a copy is taken, both start again and the copy comes
        // back. B is the first to start after that and is told; A and the later starts hear
        // nothing, so avvisati is B.
        QTest::addColumn<QString>("fatti"); // A, B: starts; a: ends; 1: copy; 2: the register comes back; 3: its folder
        QTest::addColumn<QString>("avvisati");
        QTest::newRow("by the first who finds it") << u"AB1AB2BABA"_s << u"B"_s;
        QTest::newRow("though he wasn't there before") << u"A1A2BA"_s << u"B"_s;
        QTest::newRow("on the same day") << u"A1a2AB"_s << u"A"_s;
        // The files beside the register come back as well, so the memory of the desk itself has to
        // serve: B had not started since the copy and notices nothing, while A had.
        QTest::newRow("with its folder, by whoever was there") << u"AB1A3BAB"_s << u"A"_s;
        // A is told after the first return. The same copy then comes back again, and this time B
        // finds it.
        QTest::newRow("each time") << u"A1A2A2BA"_s << u"AB"_s;
        QTest::newRow("older than the first mark") << u"1A2BA"_s << u"B"_s;
        // Nobody started between the copy and its return, so the two registers are the same and
        // there is nothing to tell.
        QTest::newRow("nothing was lost") << u"A12BA"_s << u""_s;
    }
    void siNota()
    {
        QFETCH(QString, fatti);
        QFETCH(QString, avvisati);
        Ufficio ufficio;
        QString chi;
        // Digits move files, a small letter ends that desk's program, and a capital starts it; chi
        // gathers the desks that were told, in order.
        for (const QChar fatto : fatti) {
            if (fatto == u'1')
                Ufficio::copia(ufficio.percorso(u"vero"_s), ufficio.percorso(u"copia"_s), true);
            else if (fatto == u'2' || fatto == u'3')
                Ufficio::copia(ufficio.percorso(u"copia"_s), ufficio.percorso(u"vero"_s), fatto == u'3');
            else if (fatto.isLower())
                ufficio.conRegistro(ufficio.registro, fatto.toUpper(), u"2"_s, RegistroRimesso::segna);
            else if (ufficio.avvia(fatto))
                chi += fatto;
        }
        QCOMPARE(chi, avvisati);
        Database db(ufficio.registro);
        // The setting must be there exactly when somebody was told.
        QCOMPARE(db.esiste(u"SELECT 1 FROM VekGenerali WHERE Nome = 'ProtocolloRipristino 2026/0/IN?'"_s),
                 !avvisati.isEmpty());
        // Inserted just to see which key comes out: after a return the keys go on beyond a
        // million, away from the low ones that the replaced register may have given out since the
        // copy.
        db.esegui(u"INSERT INTO quote_dovute (cd_tip_collegio, cd_matr, cd_ann_comp) VALUES ('C', 1, '2026')"_s);
        QCOMPARE(db.ultimaChiave() > 1'000'000, !avvisati.isEmpty());
    }

    // By the utility: a wrong copy, then the register that it had replaced.
    void ripensato()
    {
        Ufficio ufficio;
        const QString tolto = ufficio.percorso(u"tolto"_s), vecchio = ufficio.percorso(u"vecchio"_s);
        // The note goes into the copy before it takes the register's place. The inner braces close
        // the database first, so that leggiFile reads a finished file.
        const auto rimetti = [&ufficio](const QString &copia) {
            {
                Database db(copia);
                RegistroRimesso::annota(db, ufficio.registro, ufficio.dialogo.adesso());
            }
            scriviFile(ufficio.registro, leggiFile(copia));
        };
        QVERIFY(!ufficio.avvia(u"A"_s));
        // vecchio keeps the state after A's first start, and tolto, below, the one after two more
        // starts. The first is therefore the older copy, the second the register that it replaces.
        scriviFile(vecchio, leggiFile(ufficio.registro));
        for (const QString &postazione : {u"A"_s, u"B"_s})
            QVERIFY(!ufficio.avvia(postazione));
        scriviFile(tolto, leggiFile(ufficio.registro));
        rimetti(vecchio);
        for (const QString &postazione : {u"B"_s, u"A"_s})
            QCOMPARE(ufficio.avvia(postazione), postazione == u"B");
        // Putting back the newer register undoes the mistake: it lacks nothing, so neither desk is
        // warned.
        rimetti(tolto);
        for (const QString &postazione : {u"B"_s, u"A"_s})
            QVERIFY(!ufficio.avvia(postazione));
        rimetti(vecchio); // which is still an older one
        QVERIFY(ufficio.avvia(u"A"_s));
        QVERIFY2(!ufficio.detto.contains(u"protocollo"_s),
                 "no number was given meanwhile: the next entry asks nothing");
    }

    // Where somebody tries things on a copy, or the register has another place, nothing has come back.
    void altrove()
    {
        Ufficio ufficio;
        const QString prova = ufficio.percorso(u"prova"_s), nuovo = ufficio.percorso(u"nuovo"_s);
        QVERIFY(!ufficio.avvia(u"A"_s));
        // The trial copy is made with its folder, then without, then with it again, and A opens it
        // twice each time: the first start there and the later ones must both keep quiet.
        for (const bool tutto : {true, false, true}) {
            Ufficio::copia(ufficio.percorso(u"vero"_s), prova, tutto);
            for (int volta = 0; volta < 2; ++volta)
                QVERIFY(!ufficio.avvia(u"A"_s, prova + u'/' + nomeFile));
        }
        QVERIFY(!ufficio.avvia(u"B"_s));
        // Taken before A's next start, so this copy is already behind the register when it returns
        // below.
        Ufficio::copia(ufficio.percorso(u"vero"_s), ufficio.percorso(u"copia"_s), true);
        QVERIFY(!ufficio.avvia(u"A"_s));
        // The whole folder moves, marks included: a new path alone is no return.
        QVERIFY(QDir().rename(ufficio.percorso(u"vero"_s), nuovo));
        for (const QString &postazione : {u"A"_s, u"B"_s})
            QVERIFY(!ufficio.avvia(postazione, nuovo + u'/' + nomeFile));
        // At the new place an older copy is noticed as before.
        Ufficio::copia(ufficio.percorso(u"copia"_s), nuovo, true);
        QVERIFY(ufficio.avvia(u"B"_s, nuovo + u'/' + nomeFile));
        QVERIFY(ufficio.detto.contains(u"Il prossimo protocollo chiederà"_s));
    }

    // Who has worked with a copy goes on with the register itself, however long it takes him.
    void imparato()
    {
        Ufficio ufficio;
        QVERIFY(!ufficio.avvia(u"A"_s));
        const QString prova = ufficio.percorso(u"prova"_s);
        Ufficio::copia(ufficio.percorso(u"vero"_s), prova, false);
        // B opens the copy first and then the register twice, with eight days after each start, so
        // neither the change of place nor the time gone by may pass for a return.
        for (const QString &luogo : {prova + u'/' + nomeFile, ufficio.registro, ufficio.registro}) {
            QVERIFY(!ufficio.avvia(u"B"_s, luogo));
            ufficio.dialogo.attendi(std::chrono::days(8));
        }
        // By now 24 days have gone by in the loop since A last started.
        QVERIFY(!ufficio.avvia(u"A"_s, prova + u'/' + nomeFile)); // after a holiday
        ufficio.dialogo.attendi(std::chrono::days(8));
        QVERIFY(!ufficio.avvia(u"A"_s));
    }

    void unRegistroNuovo()
    {
        Ufficio ufficio;
        for (const QString &postazione : {u"A"_s, u"B"_s})
            QVERIFY(!ufficio.avvia(postazione));
        // Another register altogether under the same path. It isn't an earlier state of the old
        // one, so nobody is warned, not even once it has a row of its own.
        const RegistroProva nuovo;
        QVERIFY(QFile::remove(ufficio.registro) && QFile::copy(nuovo.db.percorso(), ufficio.registro));
        QVERIFY(!ufficio.avvia(u"A"_s));
        Database(ufficio.registro).esegui(u"INSERT INTO ragioniere (cd_matr) VALUES (1)"_s);
        QVERIFY(!ufficio.avvia(u"B"_s));
    }

    // Nobody waits for a colleague's save, and who may only look leaves the message to others.
    void nessunoAspetta()
    {
        Ufficio ufficio;
        QVERIFY(!ufficio.avvia(u"A"_s));
        Ufficio::copia(ufficio.percorso(u"vero"_s), ufficio.percorso(u"copia"_s), false);
        {
            Database altro(ufficio.registro);
            // Holds the register as a colleague's save would. The start has to give up within five
            // seconds and say nothing; the braces end the transaction before the next start.
            const Transazione sua(altro);
            QElapsedTimer tempo;
            tempo.start();
            QVERIFY(!ufficio.avvia(u"A"_s));
            QVERIFY(tempo.elapsed() < 5000);
        }
        QVERIFY(!ufficio.avvia(u"A"_s));
        QVERIFY(QFile::remove(ufficio.registro + u".visto"_s));
        // A folder of the same name makes writing the file fail. The removal above also proves
        // that the earlier starts had created it.
        QVERIFY(QDir().mkpath(ufficio.registro + u".visto"_s)); // can't be written
        Ufficio::copia(ufficio.percorso(u"copia"_s), ufficio.percorso(u"vero"_s), false);
        // Level 3 may just look: he isn't told and must not use up the warning, which B, at level
        // 2, still gets.
        QVERIFY(!ufficio.avvia(u"A"_s, ufficio.registro, u"3"_s));
        QVERIFY(ufficio.avvia(u"B"_s));
    }
};

PROVA(TestRegistroRimesso)
#include "test_register_put_back.moc"
