#include "core/window.h"
#include "registers/members/record/languages.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "ui/fields.h"
#include "ui/grid.h"

class TestLingue : public QObject
{
    Q_OBJECT

private slots:
    void eliminareRinumera();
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
        for (const Riga &riga : db.righe(Lingue::elenco, membro))
            trovate << riga.testo(0) + riga.testo(1);
        return trovate.join(u' ');
    }
    int membro;
};

} // namespace

void TestLingue::eliminareRinumera()
{
    Prova prova;
    const int altro = prova.iscritto(u"BIANCHI"_s, u"UGO"_s);
    for (const int lingua : {1, 2, 3})
        Lingue::aggiungi(prova.db, prova.membro, lingua, 1);
    Lingue::aggiungi(prova.db, altro, 2, 2);
    Lingue::elimina(prova.db, prova.membro, 2);
    QCOMPARE(prova.lingue(), u"1Inglese 2Tedesco"_s);
    Lingue::aggiungi(prova.db, prova.membro, 2, 1);
    QCOMPARE(prova.lingue(), u"1Inglese 2Tedesco 3Francese"_s);
    QCOMPARE(prova.db.valore(u"SELECT progressivo FROM lingue_rag WHERE cd_matr = ?"_s, altro).toInt(), 1);
}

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
