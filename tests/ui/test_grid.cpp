#include "platform/values/error.h"
#include "support/test_main.h"
#include "ui/fields.h"
#include "ui/grid.h"
#include "ui/late_errors.h"

#include <QJsonArray>
#include <QJsonDocument>

class TestGriglia : public QObject
{
    Q_OBJECT

private slots:
    void centomilaRigheSiScorronoELeCelleSiCalcolanoSoloInVista();
    void unErroreNelDipingereSiSenteUnaVolta();
    void ordinareSegueLaSelezione();
    void nascondereESegnare();
    void copiaCioCheSiVede();
    void celleModificateSulPosto();
    void unaChiaveErrataNonPassa();
    void leLarghezzeScelteRestano();
    void siAllargaPerCioCheMostra();
    void scorreSoloPerCioCheMostra();
    void siChiudeAncheDuranteUnaLettura();
    void sopravviveARigheIlleggibili();
    void ordinaAncheARegistroOccupato();
};

namespace {

struct Prova
{
    QTemporaryDir cartella;
    Database db{cartella.filePath(u"griglia.db"_s), Database::CreaSeManca};
    Griglia griglia{{{u"n"_s, u"Numero"_s, 8, Formato::Numero}, {u"nome"_s, u"Nome"_s, 20}}};

    void nomi(const QStringList &nomi)
    {
        griglia.mostra(db, u"SELECT key + 1 AS n, value AS nome FROM json_each(?)"_s,
                       QString::fromUtf8(QJsonDocument(QJsonArray::fromStringList(nomi)).toJson()));
    }
    QString inVista() const
    {
        QStringList nomi;
        for (const QVariant &nome : griglia.modello()->valori(u"nome"_s))
            nomi << nome.toString();
        return nomi.join(u' ');
    }
};

} // namespace

void TestGriglia::centomilaRigheSiScorronoELeCelleSiCalcolanoSoloInVista()
{
    Prova prova;
    Griglia &griglia = prova.griglia;
    int calcolate = 0;
    griglia.impostaColonne(
        {{u"n"_s, u"Numero"_s, 8, Formato::Numero},
         {u"quadrato"_s, u"Quadrato"_s, 12, Formato::Testo, false, false, {}, [&](const Record &riga, Cella &cella) {
              ++calcolate;
              cella.testo = QString::number(riga.lungo(u"n") * riga.lungo(u"n"));
          }}});
    griglia.resize(400, 500);
    griglia.show();
    griglia.mostra(prova.db, u"WITH RECURSIVE numeri(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numeri LIMIT 100000) "
                             "SELECT n FROM numeri"_s);
    QCOMPARE(griglia.righe(), 100000);

    for (const int riga : {99999, 0, 50000}) {
        griglia.vaiA(riga);
        griglia.grab();
    }
    QCOMPARE(griglia.modello()->testo(50000, 1), u"2500100001"_s);
    QVERIFY2(calcolate > 30 && calcolate < 300, QByteArray::number(calcolate));

    griglia.sortByColumn(0, Qt::DescendingOrder);
    QCOMPARE(griglia.modello()->testo(0, 0), u"100000"_s);
    QVERIFY(griglia.vaiA(u"n"_s, 7));
    QCOMPARE(griglia.rigaCorrente(), 99993);
}

void TestGriglia::unErroreNelDipingereSiSenteUnaVolta()
{
    Prova prova;
    QStringList sentiti;
    ErroriTardivi::ascolta([&](const std::exception &errore) { sentiti << QString::fromUtf8(errore.what()); });
    const auto basta = qScopeGuard([] { ErroriTardivi::ascolta({}); });
    Griglia griglia(
        {{.chiave = u"n"_s, .titolo = u"N"_s, .aspetto = [](const Record &, Cella &) { throw Errore(u"manca"_s); }}});
    for (const qsizetype elenchi : {1, 2}) {
        griglia.mostra(prova.db, u"SELECT 7 AS n UNION SELECT 8"_s);
        griglia.grab();
        QCOMPARE(sentiti, QStringList(elenchi, u"manca"_s));
        QCOMPARE(griglia.modello()->testo(1, 0), u"8"_s);
    }
}

void TestGriglia::ordinareSegueLaSelezione()
{
    Prova prova;
    prova.griglia.setSelectionMode(QAbstractItemView::ExtendedSelection);
    prova.nomi({u"Ugo"_s, u"anna"_s, u"Zeno"_s, u"Bice"_s});
    prova.griglia.selectRow(2);
    prova.griglia.sortByColumn(1, Qt::AscendingOrder);
    QCOMPARE(prova.inVista(), u"anna Bice Ugo Zeno"_s);
    QCOMPARE(prova.griglia.corrente()->testo(u"nome"), u"Zeno"_s);
    QCOMPARE(prova.griglia.selezionate(), QList<int>{3});
    prova.griglia.sortByColumn(-1, Qt::AscendingOrder);
    QCOMPARE(prova.inVista(), u"Ugo anna Zeno Bice"_s);
}

void TestGriglia::nascondereESegnare()
{
    Prova prova;
    prova.nomi({u"Ugo"_s, u"Anna"_s, u"Zeno"_s, u"Bice"_s});
    ModelloGriglia *modello = prova.griglia.modello();
    modello->impostaSegnabile(true);
    prova.griglia.vaiA(1);
    modello->nascondi({0, 1});
    QCOMPARE(prova.inVista(), u"Zeno Bice"_s);
    QCOMPARE(prova.griglia.corrente()->testo(u"nome"), u"Bice"_s); // the user stays where he was

    QTest::keyClick(&prova.griglia, Qt::Key_Space);
    QCOMPARE(modello->segnate(), QList<int>{1});
    prova.griglia.sortByColumn(1, Qt::AscendingOrder);
    QCOMPARE(prova.inVista(), u"Bice Zeno"_s);
    QCOMPARE(modello->segnate(), QList<int>{0});
    prova.nomi({u"Ida"_s});
    QCOMPARE(modello->segnate(), QList<int>());
}

void TestGriglia::unaChiaveErrataNonPassa()
{
    Prova prova;
    prova.griglia.impostaColonne({{u"nomr"_s, u"Nome"_s}});
    QVERIFY_THROWS_EXCEPTION(std::logic_error, prova.nomi({u"Ugo"_s}));
}

void TestGriglia::copiaCioCheSiVede()
{
    Prova prova;
    prova.griglia.impostaColonne({{u"n"_s, u"Numero"_s},
                                  {u"nome"_s, u"Nome"_s, 0, Formato::Testo, false, false, {{u"U"_s, u"Ugo"_s}}},
                                  {u"N"_s, u"Segreto"_s, 0, Formato::Testo, true}});
    prova.griglia.horizontalHeader()->moveSection(1, 0);
    prova.nomi({u"U"_s, u"tabulato\te\na capo"_s});
    prova.griglia.setSelectionMode(QAbstractItemView::ExtendedSelection);
    prova.griglia.selectAll();
    QTest::keyClick(&prova.griglia, Qt::Key_C, Qt::ControlModifier);
    QCOMPARE(QGuiApplication::clipboard()->text(), u"Nome\tNumero\nUgo\t1\ntabulato e a capo\t2\n"_s);
}

void TestGriglia::celleModificateSulPosto()
{
    const auto tariffe = [](const Record &riga) -> Campo * {
        if (riga.testo(u"nome") == u"Bice")
            return nullptr;
        auto *lista = new CampoLista;
        lista->aggiungi(u"Intera"_s, u"I"_s);
        lista->aggiungi(u"Zero"_s, u"Z"_s);
        return lista;
    };
    Prova prova;
    Griglia &griglia = prova.griglia;
    griglia.impostaColonne({{u"nome"_s, u"Nome"_s, 12},
                            {.chiave = u"importo"_s, .larghezza = 12, .formato = Formato::Euro, .modificabile = true},
                            {.chiave = u"giorno"_s, .larghezza = 12, .formato = Formato::Data, .modificabile = true},
                            {.chiave = u"tariffa"_s, .larghezza = 12, .editore = tariffe}});
    griglia.mostra(prova.db, u"SELECT column1 AS nome, 100 AS importo, '2024-01-31' AS giorno, 'I' AS tariffa "
                             "FROM (VALUES ('Ugo'), ('Bice'))"_s);
    griglia.sortByColumn(0, Qt::AscendingOrder);
    griglia.show();
    QVERIFY(QTest::qWaitForWindowActive(&griglia));
    QStringList cambiate;
    connect(&griglia, &Griglia::cellaModificata, this,
            [&](int riga, const QString &chiave) { cambiate << chiave + QString::number(riga); });
    const auto batti = [&](int riga, int colonna, const char *testo, Qt::Key tasto) {
        QTest::mouseClick(griglia.viewport(), Qt::LeftButton, {},
                          griglia.visualRect(griglia.modello()->index(riga, colonna)).center());
        QTest::keyClicks(QApplication::focusWidget(), QLatin1String(testo));
        QTest::keyClick(QApplication::focusWidget(), tasto);
        QCoreApplication::processEvents();
    };

    batti(1, 1, "120,5", Qt::Key_Return);
    batti(1, 2, "30/02/2024", Qt::Key_Return);
    batti(0, 1, "9", Qt::Key_Escape);
    batti(0, 2, "1/3/2024", Qt::Key_Return);
    batti(1, 3, "", Qt::Key_Down);
    batti(0, 3, "Z", Qt::Key_Return);
    batti(0, 0, "x", Qt::Key_Return);
    QCOMPARE(cambiate, (QStringList{u"importo1"_s, u"giorno0"_s, u"tariffa1"_s}));
    const std::vector<Record> righe = griglia.modello()->tutti();
    QCOMPARE(righe[0].valori(), (QVariantList{u"Ugo"_s, 12050, u"2024-01-31"_s, u"Z"_s}));
    QCOMPARE(righe[1].valori(), (QVariantList{u"Bice"_s, 100, u"2024-03-01"_s, u"I"_s}));
    QVERIFY(griglia.modello()->testo(1, 1).contains(u"120,50"_s));
}

void TestGriglia::leLarghezzeScelteRestano()
{
    Prova prova;
    const ColonnaGriglia a{u"a"_s, u"A"_s}, b{u"b"_s, u"B"_s}, c{u"c"_s, u"C"_s};
    prova.griglia.impostaColonne({a, b, c});
    prova.griglia.setColumnWidth(0, 333);
    prova.griglia.horizontalHeader()->moveSection(0, 1);
    QCOMPARE(prova.griglia.colonneInVista(), (QList<int>{1, 0, 2}));
    prova.griglia.impostaColonne({b, a, c});
    QCOMPARE(prova.griglia.columnWidth(1), 333);
    QCOMPARE(prova.griglia.colonneInVista(), (QList<int>{0, 1, 2})); // new columns come in their own order
}

// A column widens to what it shows, up to a limit; a width that the user chose stays.
void TestGriglia::siAllargaPerCioCheMostra()
{
    Prova prova;
    Griglia &griglia = prova.griglia;
    const QAbstractItemView &vista = griglia;
    const auto intera = [&](int colonna) { return griglia.columnWidth(colonna) >= vista.sizeHintForColumn(colonna); };
    griglia.impostaColonne({{u"nome"_s, u"Nome"_s, 5}, {u"n"_s, u"N"_s}, {u"nome"_s, u"Ultima"_s, 5}});
    griglia.show();
    prova.nomi({u"giovanni.bianchi@esempio.it"_s});
    for (const int finestra : {250, 900, 300}) { // the last one takes the room that is left, and no less than it needs
        griglia.resize(finestra, 200);
        QCoreApplication::processEvents();
        QVERIFY(intera(0) && intera(2));
    }
    const int larga = griglia.columnWidth(0);
    prova.nomi({u"Ugo"_s});
    QCOMPARE(griglia.columnWidth(0), larga);
    prova.nomi({QString(200, u'm')});
    QVERIFY(griglia.columnWidth(0) > larga && !intera(0));

    griglia.setColumnWidth(0, 50);
    prova.nomi({u"giovanni.bianchi@esempio.it"_s});
    QCOMPARE(griglia.columnWidth(0), 50);

    griglia.impostaColonne({{u"n"_s, u"N"_s}}); // the others are gone
    prova.nomi({u"Ugo"_s});
    QCOMPARE(griglia.colonneInVista(), QList<int>{0});
}

// What the last column was to have, and doesn't need, is no reason to scroll.
void TestGriglia::scorreSoloPerCioCheMostra()
{
    Prova prova;
    prova.griglia.resize(330, 200);
    prova.griglia.impostaColonne({{u"n"_s, u"N"_s}, {u"nome"_s, u"Nome"_s, 60}});
    prova.griglia.show();
    const QAbstractItemView &vista = prova.griglia;
    for (const auto &[nome, scorre] : {std::pair{u"Ugo"_s, false}, std::pair{u"Ugolino "_s.repeated(7), true}}) {
        prova.nomi({nome});
        QCoreApplication::processEvents();
        QCOMPARE(vista.horizontalScrollBar()->maximum() > 0, scorre);
        QVERIFY(prova.griglia.columnWidth(1) >= vista.sizeHintForColumn(1));
    }

    prova.griglia.impostaColonne({{u"n"_s, u"N"_s}, {u"nome"_s, u"Nome"_s, 60}});
    prova.nomi(QStringList(300, QString()) << u"Ugolino "_s.repeated(7)); // far below what is measured
    prova.griglia.vaiA(300);
    QVERIFY(prova.griglia.columnWidth(1) >= vista.sizeHintForColumn(1));
}

void TestGriglia::siChiudeAncheDuranteUnaLettura()
{
    Prova prova;
    prova.nomi({u"Ugo"_s, u"Anna"_s});
    int lette = 0;
    for (const Riga &riga : prova.db.righe(u"SELECT value FROM json_each('[1,2,3]')"_s)) {
        Griglia dentro({{u"n"_s, u"N"_s}});
        dentro.mostra(prova.db, u"SELECT ? AS n"_s, riga.intero(0));
        ++lette;
    }
    QCOMPARE(lette, 3);
}

void TestGriglia::sopravviveARigheIlleggibili()
{
    Prova prova;
    prova.nomi(QStringList(400, u"ROSSI"_s));
    prova.griglia.show();
    prova.db.scarta(prova.db.valore(u"SELECT name FROM temp.sqlite_master WHERE type = 'table'"_s).toString());
    prova.griglia.scrollToBottom();
    prova.griglia.grab();
    prova.griglia.sortByColumn(1, Qt::DescendingOrder);
    QCOMPARE(prova.griglia.righe(), 400);
}

void TestGriglia::ordinaAncheARegistroOccupato()
{
    Prova prova;
    prova.nomi({u"VERDI"_s, u"BIANCHI"_s, u"ROSSI"_s});
    Database altrove(prova.db.percorso());
    altrove.eseguiTutti(u"BEGIN EXCLUSIVE"_s);
    prova.griglia.sortByColumn(1, Qt::AscendingOrder);
    QCOMPARE(prova.inVista(), u"BIANCHI ROSSI VERDI"_s);
}

PROVA(TestGriglia)
#include "test_grid.moc"
