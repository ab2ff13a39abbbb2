#include "core/window.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/fields.h"
#include "ui/grid.h"

class TestLingue : public QObject
{
    Q_OBJECT

private slots:
    void finestraAggiungeECancella();
    void chiVedeSoltantoNonCambia();
};

namespace {

struct Prova : RegistroProva
{
    Prova() : membro(iscritto(u"ROSSI"_s, u"ANNA"_s)) { }
    QString lingue()
    {
        QStringList trovate;
        for (
            const Riga &riga : db.righe(
                u"SELECT progressivo, lingua FROM lingue_rag JOIN tb_lingue USING (cd_lingua) WHERE cd_matr = ? ORDER BY 1"_s,
                membro))
            trovate << riga.testo(0) + riga.testo(1);
        return trovate.join(u' ');
    }
    int membro;
};

} // namespace

void TestLingue::finestraAggiungeECancella()
{
    Prova prova;
    const auto finestra = Catalogo::crea(prova.sessione, u"lingue"_s, {.cdMatr = prova.membro}, nullptr);
    finestra->show();
    const auto premi = [&](const QString &nome) { finestra->findChild<QPushButton *>(nome)->click(); };

    premi(u"cmdinserisci"_s);
    premi(u"cmdconferma"_s);
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Non è stata inserita la lingua!"_s});
    finestra->findChild<CampoLista *>(u"linguest"_s)->setCurrentText(u"Francese"_s);
    premi(u"cmdconferma"_s);
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Il grado di conoscenza è obbligatorio!"_s});
    finestra->findChild<CampoLista *>(u"grado"_s)->setCurrentText(u"Ottimo"_s);
    premi(u"cmdconferma"_s);
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Operazione correttamente eseguita!"_s});
    QCOMPARE(prova.lingue(), u"1Francese"_s);

    prova.dialogo.rispondi(Risposta::Si);
    premi(u"cmdcancella"_s);
    QCOMPARE(prova.lingue(), QString());
    prova.dialogo.detti();
    premi(u"cmdcancella"_s); // nothing left to delete, nothing said
    QCOMPARE(prova.dialogo.detti(), QStringList());
}

void TestLingue::chiVedeSoltantoNonCambia()
{
    Prova prova;
    prova.sessione.utente.livello = u"3"_s;
    const auto finestra = Catalogo::crea(prova.sessione, u"lingue"_s, {.cdMatr = prova.membro}, nullptr);
    QVERIFY(!finestra->findChild<QPushButton *>(u"cmdinserisci"_s)->isEnabled());
    QVERIFY(!finestra->findChild<QPushButton *>(u"cmdcancella"_s)->isEnabled());
}

PROVA(TestLingue)
#include "test_languages.moc"
