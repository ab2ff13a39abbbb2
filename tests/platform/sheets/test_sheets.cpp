#include "platform/database/database.h"
#include "platform/documents/office_xml.h"
#include "platform/documents/package.h"
#include "platform/documents/replace_file.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/sheets/sheet_writer.h"
#include "platform/values/ansi.h"
#include "platform/values/error.h"
#include "platform/values/files.h"
#include "support/full_disk.h"
#include "support/impatient_user.h"
#include "support/test_main.h"

class TestFogli : public QObject
{
    Q_OBJECT

private slots:
    void scrittiERiletti_data();
    void scrittiERiletti();
    void csv_data();
    void csv();
    void formatiDiAltriProgrammi();
    void numeriSenzaSenso();
    void fileGuasti();
    void aspettoERiepilogo();
    void maiSopraUnDatabaseAperto();
    void unDiscoPienoLasciaIlVecchio();
    void centomilaRighe();
    void laCompressioneSiInterrompe();

private:
    QString scrivi(const QString &nome, const QByteArray &contenuto)
    {
        QFile file(m_cartella.filePath(nome));
        if (!file.open(QIODevice::WriteOnly) || file.write(contenuto) != contenuto.size())
            qFatal("no room for the test's files");
        return file.fileName();
    }
    QTemporaryDir m_cartella;
};

void TestFogli::scrittiERiletti_data()
{
    QTest::addColumn<QString>("nome");
    QTest::newRow("xlsx") << u"elenco.xlsx"_s;
    QTest::newRow("xls") << u"elenco.xls"_s;
}

void TestFogli::scrittiERiletti()
{
    QFETCH(QString, nome);
    const QString percorso = m_cartella.filePath(nome);
    scrivi(nome, "the older file");
    ScrittoreFogli fogli(percorso);
    fogli.foglio(u"Elenco"_s, {{u"Cognome"_s},
                               {u"Nr. Iscr."_s, Formato::Numero},
                               {u"Importo"_s, Formato::Euro},
                               {u"Nato il"_s, Formato::Data},
                               {u"Inviato"_s, Formato::DataOra},
                               {u"CAP"_s}});
    fogli.riga({u"D'Àrco <& C.>"_s, 12, 123456, u"1961-05-31"_s, u"2026-03-16 10:30:00"_s, u"00184"_s});
    fogli.riga({QVariant(), u"B0023"_s, -50, QDate(1899, 1, 2), QVariant(), QVariant()});
    fogli.concludi();

    const Foglio foglio = Foglio::leggi(percorso);
    QCOMPARE(foglio.colonne,
             (QStringList{u"Cognome"_s, u"Nr. Iscr."_s, u"Importo"_s, u"Nato il"_s, u"Inviato"_s, u"CAP"_s}));
    QCOMPARE(foglio.righe.size(), 2);
    QCOMPARE(foglio.testo(0, foglio.colonna(u"cognome")), u"D'Àrco <& C.>"_s);
    QCOMPARE(foglio.testo(0, foglio.colonna(u"nr.iscr.")), u"12"_s);
    QCOMPARE(foglio.numero(0, 1), 12);
    QCOMPARE(foglio.euro(0, 2), Euro::daCentesimi(123456));
    QCOMPARE(foglio.data(0, 3), QDate(1961, 5, 31));
    QCOMPARE(foglio.testo(0, 3), u"31/05/1961"_s);
    QCOMPARE(foglio.testo(0, 4), u"16/03/2026 10:30"_s);
    QCOMPARE(foglio.testo(0, 5), u"00184"_s); // a postcode keeps its zeros
    QCOMPARE(foglio.testo(1, 0), QString());
    QCOMPARE(foglio.testo(1, 1), u"B0023"_s);
    QCOMPARE(foglio.euro(1, 2), Euro::daCentesimi(-50));
    QCOMPARE(foglio.testo(1, 3), u"02/01/1899"_s);
    QCOMPARE(foglio.colonna(u"altro"), -1);
    QCOMPARE(foglio.testo(0, -1), QString());
}

void TestFogli::csv_data()
{
    QTest::addColumn<QByteArray>("contenuto");
    const QString base = u"Nome;Città\r\n\"Rossi; \"\"Bis\"\"\";Forlì €\r\n"_s;
    QTest::newRow("UTF-8") << base.toUtf8();
    QTest::newRow("UTF-8 marked") << "\xEF\xBB\xBF" + base.toUtf8();
    QTest::newRow("ANSI") << inAnsi(base);
    QTest::newRow("UTF-16") << QByteArray(
        QStringEncoder(QStringEncoder::Utf16LE, QStringEncoder::Flag::WriteBom)(base));
    QTest::newRow("comma") << QByteArray("Nome,Citt\xE0\n\"Rossi; \"\"Bis\"\"\",Forl\xEC \x80");
    QTest::newRow("tab, blank line") << QByteArray("Nome\tCitt\xE0\n\n\"Rossi; \"\"Bis\"\"\"\tForl\xEC \x80\n\t\n");
    QTest::newRow("sep=") << QByteArray("sep=|\r\nNome|Citt\xE0\r\n\"Rossi; \"\"Bis\"\"\"|Forl\xEC \x80");
}

void TestFogli::csv()
{
    QFETCH(QByteArray, contenuto);
    const Foglio foglio = Foglio::leggi(scrivi(u"a.csv"_s, contenuto));
    QCOMPARE(foglio.colonne, (QStringList{u"Nome"_s, u"Città"_s}));
    QCOMPARE(foglio.righe.size(), 1);
    QCOMPARE(foglio.testo(0, 0), u"Rossi; \"Bis\""_s);
    QCOMPARE(foglio.testo(0, 1), u"Forlì €"_s);
}

void TestFogli::formatiDiAltriProgrammi()
{
    const Foglio foglio = Foglio::leggi(
        scrivi(u"a.csv"_s, "Importo;Data\n\"1.234,50\";1/2/2026\n\xE2\x82\xAC 12;2026-02-01\nx;31/02/2026\n"));
    QCOMPARE(foglio.euro(0, 0), Euro::daCentesimi(123450));
    QCOMPARE(foglio.numero(0, 0), 1234.5);
    QCOMPARE(foglio.euro(1, 0), Euro::daCentesimi(1200));
    QCOMPARE(foglio.euro(2, 0), std::nullopt);
    QCOMPARE(foglio.data(0, 1), QDate(2026, 2, 1));
    QCOMPARE(foglio.data(1, 1), QDate(2026, 2, 1));
    QCOMPARE(foglio.data(2, 1), QDate());
}

void TestFogli::numeriSenzaSenso()
{
    const Foglio foglio{.righe = {{1e17, -1e308, u"nan"_s, u"inf"_s}}};
    for (int colonna = 0; colonna < 4; ++colonna)
        QCOMPARE(foglio.euro(0, colonna), std::nullopt);
    QCOMPARE(foglio.numero(0, 2), std::nullopt);
    QCOMPARE(foglio.numero(0, 3), std::nullopt);
}

void TestFogli::fileGuasti()
{
    QCOMPARE(Foglio::leggi(scrivi(u"vuoto.csv"_s, {})).colonne, QStringList());
    for (const QString &percorso : {m_cartella.filePath(u"manca.xls"_s), scrivi(u"rotto.xlsx"_s, "PK\x03\x04?"),
                                    scrivi(u"rotto.xls"_s, "\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1 rotto")}) {
        try {
            Foglio::leggi(percorso);
            QFAIL(qPrintable(percorso));
        } catch (const Errore &errore) {
            QVERIFY(QString::fromUtf8(errore.what()).contains(QFileInfo(percorso).fileName()));
        }
    }
    ScrittoreFogli fogli(m_cartella.filePath(u"nessuna/a.xlsx"_s));
    fogli.foglio(u"A"_s, {{u"A"_s}});
    QVERIFY_THROWS_EXCEPTION(Errore, fogli.concludi());

    // An older kind of file that holds fewer rows says so, and leaves nothing behind.
    ScrittoreFogli lungo(m_cartella.filePath(u"lungo.xls"_s));
    lungo.foglio(u"A"_s, {{u"A"_s}});
    QVERIFY_THROWS_EXCEPTION(Errore, for (int i = 0; i < 70000; ++i) lungo.riga({i}));
    QVERIFY(!QFile::exists(m_cartella.filePath(u"lungo.xls"_s)));
}

void TestFogli::aspettoERiepilogo()
{
    const QString percorso = m_cartella.filePath(u"aspetto.xlsx"_s);
    ScrittoreFogli fogli(percorso, u"Tahoma"_s, 8);
    fogli.foglio(u"MAV"_s, {{u"Nome"_s},
                            {.titolo = u"Codice"_s, .nascosta = true},
                            {.titolo = u"Note"_s, .larghezza = 50, .aCapo = true}});
    fogli.impostaAltezzaRighe(11);
    fogli.rigaLibera({{.valore = u"DELLA ROVERE MARIA ANTONIETTA"_s, .grassetto = true, .corsivo = true}, {u"007"_s}});
    fogli.rigaLibera({});
    fogli.rigaLibera({{u"Riepiloghi"_s}, {}, {12050, Formato::Euro}});
    fogli.concludi();

    const Foglio letto = Foglio::leggi(percorso, Foglio::SenzaIntestazione);
    QCOMPARE(letto.testo(0, 0), u"Nome"_s);
    QCOMPARE(letto.testo(1, 1), u"007"_s);
    QCOMPARE(letto.righe.at(2).at(2), QVariant(120.5));

    const Pacchetto pacchetto(percorso);
    const pugi::xml_document foglio = leggiXml(pacchetto.leggi(u"xl/worksheets/sheet1.xml"_s), {});
    const pugi::xml_document stili = leggiXml(pacchetto.leggi(u"xl/styles.xml"_s), {});
    const auto attributo = [](const pugi::xml_document &dove, const QByteArray &cerca) {
        return dove.select_node(cerca.constData()).attribute().as_int(-1);
    };
    QCOMPARE(attributo(foglio, "//col[@hidden=1]/@min"), 2);
    QCOMPARE(attributo(foglio, "//col[@min=3]/@width"), 50);
    QVERIFY(attributo(foglio, "//col[@min=1]/@width") > 20);
    QCOMPARE(attributo(foglio, "//row[@r=4][@customHeight=1]/@ht"), 11);
    const int stile = attributo(foglio, "//c[@r='A2']/@s");
    const int carattere = attributo(stili, "//cellXfs/xf[" + QByteArray::number(stile + 1) + "]/@fontId");
    QCOMPARE(attributo(stili, "//font[" + QByteArray::number(carattere + 1) + "][b][i][name/@val='Tahoma']/sz/@val"),
             8);
}

void TestFogli::maiSopraUnDatabaseAperto()
{
    const QString altroNome = m_cartella.filePath(u"rimando.xlsx"_s);
    const QString nuovo = scrivi(u"nuovo"_s, "nuovo");
    {
        Database db(m_cartella.filePath(u"albo.mdb"_s), Database::CreaSeManca);
        db.esegui(u"CREATE TABLE persone (nome)"_s);
        QVERIFY(QFile::link(db.percorso(), altroNome));
        QVERIFY_THROWS_EXCEPTION(Errore, ScrittoreFogli{altroNome});
        QVERIFY_THROWS_EXCEPTION(Errore, sostituisciFile(nuovo, db.percorso()));
        Pacchetto documento;
        documento.scrivi(u"parte"_s, "testo");
        QVERIFY_THROWS_EXCEPTION(Errore, documento.salva(db.percorso()));
        QVERIFY(db.esisteTabella(u"persone"_s));
    }
    sostituisciFile(nuovo, altroNome); // closed, it is a file like any other
    QCOMPARE(QFileInfo(altroNome).size(), 5);
}

// Row after row goes into a working file, which is copied in the end, and the library doesn't ask whether either has
// arrived.
void TestFogli::unDiscoPienoLasciaIlVecchio()
{
    const auto scriviSoci = [](const QString &percorso) {
        ScrittoreFogli fogli(percorso);
        fogli.foglio(u"Soci"_s, {{u"Nome"_s}});
        for (int riga = 0; riga < 5000; ++riga)
            fogli.riga({u"ROSSI %1"_s.arg(riga * 7919)});
        fogli.concludi();
    };
    const QString intero = m_cartella.filePath(u"intero.xlsx"_s);
    scriviSoci(intero);
    const qsizetype foglio = Pacchetto(intero).leggi(u"xl/worksheets/sheet1.xml"_s).size();
    const QString percorso = scrivi(u"soci.xlsx"_s, "the older file");
    for (const qsizetype byte : {qsizetype(100), qsizetype(3000), qsizetype(6000), qsizetype(50'000), foglio - 1}) {
        const DiscoPieno pieno{rlim_t(byte)};
        QVERIFY_THROWS_EXCEPTION(Errore, scriviSoci(percorso));
        QCOMPARE(leggiFile(percorso), "the older file");
    }
}

void TestFogli::centomilaRighe()
{
    const QString percorso = m_cartella.filePath(u"grande.xlsx"_s);
    QElapsedTimer orologio;
    orologio.start();
    ScrittoreFogli fogli(percorso);
    std::vector<ColonnaFoglio> colonne;
    for (int i = 0; i < 10; ++i)
        colonne.push_back({u"Colonna %1"_s.arg(i), i % 2 ? Formato::Numero : Formato::Testo});
    fogli.foglio(u"Elenco"_s, colonne);
    for (int riga = 0; riga < 100000; ++riga) {
        const QString testo = u"Testo della riga %1"_s.arg(riga);
        fogli.riga({testo, riga, testo, riga, testo, riga, testo, riga, testo, riga});
    }
    fogli.concludi();
    const qint64 scritto = orologio.restart();
    const Foglio foglio = Foglio::leggi(percorso);
    qInfo() << "100000 rows of 10 cells written in" << scritto << "ms, read in" << orologio.elapsed() << "ms";
    QCOMPARE(foglio.righe.size(), 100000);
    QCOMPARE(foglio.testo(99999, 8), u"Testo della riga 99999"_s);
}

void TestFogli::laCompressioneSiInterrompe()
{
    const QString percorso = m_cartella.filePath(u"fermato.xlsx"_s);
    const auto scriviRighe = [&](int quante) {
        ScrittoreFogli fogli(percorso);
        fogli.foglio(u"Elenco"_s, {{u"Nome"_s}});
        for (int i = 0; i < quante; ++i)
            fogli.riga({QUuid::createUuid().toString().repeated(20)});
        fogli.concludi();
    };
    scriviRighe(1);
    const QByteArray prima = leggiFile(percorso);

    const UtenteImpaziente utente;
    QVERIFY_THROWS_EXCEPTION(Interrotto, scriviRighe(100000));
    Pacchetto pacchetto(percorso);
    pacchetto.scrivi(u"altro.xml"_s, "<a/>");
    QVERIFY_THROWS_EXCEPTION(Interrotto, pacchetto.salva(percorso));
    QCOMPARE(leggiFile(percorso), prima);
}

PROVA(TestFogli)
#include "test_sheets.moc"
