#include "core/window.h"
#include "registers/lists/requests.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/grid.h"

#include <QProgressBar>

class TestEsportaGriglia : public QObject
{
    Q_OBJECT

private slots:
    void scriveCioCheSiVede();
    void nienteSenzaConferma();
    void siInterrompe();
};

namespace {

struct Prova : RegistroProva
{
    Prova()
        : elenco({{u"nome"_s, u"Nome; cognome"_s},
                  {u"codice"_s, u"Codice"_s, 0, Formato::Testo, true},
                  {u"nato"_s, u"Nato il"_s, 0, Formato::Data},
                  {u"quota"_s, u"Quota"_s, 0, Formato::Euro}})
    {
        elenco.mostra(
            db, u"SELECT 'ROSSI; ANNA' || char(10) || '€' AS nome, 1 AS codice, '1980-05-07' AS nato, 123450 AS quota "
                "UNION ALL SELECT 'VERDI', 2, NULL, 0 UNION ALL SELECT 'NERI', 3, NULL, 5"_s);
    }
    void esporta(bool fermando = false)
    {
        const auto finestra = Catalogo::crea(sessione, u"frmExport"_s, {.dati = GrigliaDaEsportare{&elenco}}, nullptr);
        if (fermando) {
            QObject::connect(finestra->findChild<QProgressBar *>(), &QProgressBar::valueChanged,
                             finestra->findChild<QPushButton *>(u"cmdInterrompi"_s), &QPushButton::click);
        }
        finestra->show();
        QTRY_VERIFY(!finestra->isVisible());
    }
    QString contenuto()
    {
        QFile file(percorso);
        return file.open(QIODevice::ReadOnly) ? QString::fromLatin1(file.readAll()) : QString();
    }

    QTemporaryDir cartella;
    const QString percorso = cartella.filePath(u"elenco.csv"_s);
    Griglia elenco;
};

} // namespace

void TestEsportaGriglia::scriveCioCheSiVede()
{
    Prova prova;
    prova.elenco.horizontalHeader()->moveSection(3, 0); // the user put the fee first
    prova.elenco.modello()->nascondi({1});
    prova.dialogo.scrivi(prova.percorso);
    prova.esporta();
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Esportazione terminata"_s});
    QCOMPARE(prova.contenuto(),
             u"Quota;Nome  cognome;Nato il;\r\n1.234,50;ROSSI  ANNA \u0080;07/05/1980;\r\n0,05;NERI;;\r\n"_s);
}

void TestEsportaGriglia::nienteSenzaConferma()
{
    Prova prova;
    prova.dialogo.scrivi({});
    prova.esporta();
    QVERIFY(!QFile::exists(prova.percorso));

    QFile vecchio(prova.percorso);
    QVERIFY(vecchio.open(QIODevice::WriteOnly) && vecchio.write("vecchio") == 7);
    vecchio.close();
    prova.dialogo.scrivi(prova.percorso);
    prova.dialogo.rispondi(Risposta::No);
    prova.esporta();
    QCOMPARE(prova.contenuto(), u"vecchio"_s);
    prova.dialogo.scrivi(prova.percorso);
    prova.dialogo.rispondi(Risposta::Si);
    prova.esporta();
    QVERIFY(prova.contenuto().startsWith(u"Nome  cognome;Nato il;Quota;"_s));
    QCOMPARE(prova.dialogo.detti().last(), u"Esportazione terminata"_s);
}

void TestEsportaGriglia::siInterrompe()
{
    Prova prova;
    prova.dialogo.scrivi(prova.percorso);
    prova.esporta(true);
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Operazione interrotta."_s});
    QVERIFY(QDir(prova.cartella.path()).isEmpty());
}

PROVA(TestEsportaGriglia)
#include "test_grid_export.moc"
