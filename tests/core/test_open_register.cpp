/*
 * Opens registers through RegistroAperto::apri and checks both outcomes: a good one yields a
 * session with the right edition and keeps exclusive users out, a bad one throws an Errore whose
 * text tells the user what to do. The refusals are rows of a table, with a path, a program and a
 * piece of the expected message. They start from one sample register, built once and copied or
 * damaged for the rows that need it.
 */
#include "core/open_register.h"
#include "support/test_main.h"
#include "support/test_register.h"

// The program opens its own register and nothing else; whatever it refuses it leaves as it was.
class TestApertura : public QObject
{
    Q_OBJECT

private slots:
    // Qt Test runs this before the tests and their data functions, so rifiuta_data can already
    // copy m_registro.
    void initTestCase();
    void apre();
    void rifiuta_data();
    void rifiuta();

private:
    // Gives back the path, or an empty one when the file couldn't be written in full; the row
    // would then fail on its message.
    QString scrivi(const QString &nome, const QByteArray &contenuto);

    QTemporaryDir m_cartella;
    std::unique_ptr<RegistroProva> m_registro;
};

QString TestApertura::scrivi(const QString &nome, const QByteArray &contenuto)
{
    const QString percorso = m_cartella.filePath(nome);
    QFile file(percorso);
    return file.open(QIODevice::WriteOnly) && file.write(contenuto) == contenuto.size() ? percorso : QString();
}

void TestApertura::initTestCase()
{
    m_registro = std::make_unique<RegistroProva>();
}

void TestApertura::apre()
{
    DialogoProva dialogo;
    // The name is accepted in any mix of cases, and the edition's code comes out in capitals:
    // Tessavorne gives TESSAVORNE.
    for (const QString &programma : {u"TESSAVORNE"_s, u"Tessavorne"_s, u"PROTOCOLLO"_s}) {
        const auto registro = RegistroAperto::apri(m_registro->db.percorso(), programma, dialogo);
        const Sessione &sessione = registro->sessione();
        QCOMPARE(sessione.edizione.codice, programma.toUpper());
        QCOMPARE(sessione.edizione.professionisti, u"Periti Industriali"_s);
        QCOMPARE(sessione.collegio.nome, u"COLLEGIO DI PROVA DI Bologna"_s);
        // An open register refuses exclusive use. It closes at the end of each round, which is why
        // ripristino can take the file after the loop.
        QVERIFY_THROWS_EXCEPTION(DatabaseAperto, UsoEsclusivo{sessione.db.percorso()});
    }
    // The other way round: while somebody holds the file for himself, the program can't open it.
    const UsoEsclusivo ripristino(m_registro->db.percorso());
    QVERIFY_THROWS_EXCEPTION(DatabaseAperto, RegistroAperto::apri(m_registro->db.percorso(), u"TESSAVORNE"_s, dialogo));
}

void TestApertura::rifiuta_data()
{
    QTest::addColumn<QString>("percorso");
    QTest::addColumn<QString>("programma");
    QTest::addColumn<QString>("motivo"); // what the user has to read

    QByteArray rovinato;
    if (QFile buono(m_registro->db.percorso()); buono.open(QIODevice::ReadOnly))
        rovinato = buono.readAll();
    // Overwrites from byte 200 on and so spares the 100 bytes of the SQLite header: the file still
    // passes for a database and must be refused as damaged, not as something else.
    rovinato.replace(200, 60'000, QByteArray(60'000, 'x'));
    const QString estraneo = m_cartella.filePath(u"estraneo.mdb"_s);
    // A sound SQLite file, but without the program's tables.
    Database(estraneo, Database::CreaSeManca).esegui(u"CREATE TABLE clienti (nome TEXT)"_s);

    const QString vecchio = m_cartella.filePath(u"vecchio.mdb"_s);
    QVERIFY(QFile::copy(m_registro->db.percorso(), vecchio));
    // The version mark stays as it is; the missing column alone must give the old register away.
    Database(vecchio).esegui(u"ALTER TABLE codice DROP COLUMN dt_password"_s);

    // The version also names the copy, 0015.mdb or 9999.mdb, so the two rows don't write on the
    // same file.
    const auto dellaVersione = [this](const QString &versione) {
        const QString percorso = m_cartella.filePath(versione + u".mdb"_s);
        QFile::copy(m_registro->db.percorso(), percorso);
        Database(percorso).esegui(u"UPDATE VekGenerali SET Valore = ? WHERE Nome = 'DBVersione'"_s, versione);
        return percorso;
    };

    const QString edizione = u"TESSAVORNE"_s;
    QTest::newRow("nessun percorso") << QString() << edizione << u"Indicare il file"_s;
    QTest::newRow("rete scomparsa") << u"/rete/che/non/risponde/Kestrova.mdb"_s << edizione
                                    << u"collegamento di rete"_s;
    QTest::newRow("file mancante") << m_cartella.filePath(u"manca.mdb"_s) << edizione << u"non è stato trovato"_s;
    QTest::newRow("cartella") << m_cartella.path() << edizione << u"non è stato trovato"_s;
    QTest::newRow("non un database") << scrivi(u"lettera.mdb"_s, "Gentile collega,\n") << edizione
                                     << u"non è un database del programma"_s;
    QTest::newRow("vuoto") << scrivi(u"vuoto.mdb"_s, {}) << edizione << u"non è un database del programma"_s;
    QTest::newRow("danneggiato") << scrivi(u"rovinato.mdb"_s, rovinato) << edizione << u"danneggiato"_s;
    QTest::newRow("di un altro programma") << estraneo << edizione << u"non è un database del programma"_s;
    QTest::newRow("di una versione precedente") << vecchio << edizione << u"Brunnak"_s;
    QTest::newRow("marcato precedente") << dellaVersione(u"0015"_s) << edizione << u"Brunnak"_s;
    QTest::newRow("marcato successivo") << dellaVersione(u"9999"_s) << edizione << u"Aggiornare il programma"_s;
    // The register is good but of another edition, and the message has to name the program that
    // opens it.
    QTest::newRow("di un'altra edizione") << m_registro->db.percorso() << u"FALCORIN"_s << u"Avviare TESSAVORNE"_s;
}

void TestApertura::rifiuta()
{
    QFETCH(QString, percorso);
    QFETCH(QString, programma);
    QFETCH(QString, motivo);
    // A path that is missing, empty or a folder reads as no bytes, so the same comparison serves
    // all the rows.
    const auto contenuto = [&percorso] {
        QFile file(percorso);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    };
    const QByteArray prima = contenuto();
    DialogoProva dialogo;
    try {
        RegistroAperto::apri(percorso, programma, dialogo);
        QFAIL("aperto lo stesso");
    } catch (const Errore &errore) {
        QVERIFY2(QString::fromUtf8(errore.what()).contains(motivo), errore.what());
    }
    // The bytes must be those of before, and the folder must hold no trial file or journal left by
    // the attempt.
    QVERIFY(contenuto() == prima);
    QVERIFY(QDir(m_cartella.path()).entryList({u"prova*"_s, u"*-journal"_s}, QDir::Files).isEmpty());
}

PROVA(TestApertura)
#include "test_open_register.moc"
