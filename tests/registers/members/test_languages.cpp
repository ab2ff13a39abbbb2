/*
 * Drives the window lingue on a register with one member. A language is stored only once both the
 * language and the grade are chosen, deleting has its confirmation queued first, and a user of
 * level 3 can neither add nor delete.
 */
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"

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
    // Number and name of each language, as in "1Francese", ordered by number. The join leaves out
    // an entry whose code is not in tb_lingue.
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
    Pilota finestra(prova.sessione, u"lingue", {.cdMatr = prova.membro});

    finestra.premi(u"cmdinserisci");
    finestra.premi(u"cmdconferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Non è stata inserita la lingua!"_s});
    // The entry stays open after a refusal, so the test goes on from there without pressing
    // cmdinserisci again.
    finestra.scegli(u"linguest", u"Francese");
    finestra.premi(u"cmdconferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Il grado di conoscenza è obbligatorio!"_s});
    finestra.scegli(u"grado", u"Ottimo");
    finestra.premi(u"cmdconferma");
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Operazione correttamente eseguita!"_s});
    QCOMPARE(prova.lingue(), u"1Francese"_s);

    prova.dialogo.rispondi(Risposta::Si);
    finestra.premi(u"cmdcancella");
    QCOMPARE(prova.lingue(), QString());
    // The list is empty now, so there is nothing left to delete.
    QVERIFY(!finestra.attivo(u"cmdcancella"));
}

void TestLingue::chiVedeSoltantoNonCambia()
{
    Prova prova;
    // Must be set before the window is built, which then opens with both buttons off.
    prova.sessione.utente.livello = u"3"_s;
    Pilota finestra(prova.sessione, u"lingue", {.cdMatr = prova.membro});
    QVERIFY(!finestra.attivo(u"cmdinserisci"));
    QVERIFY(!finestra.attivo(u"cmdcancella"));
}

PROVA(TestLingue)
#include "test_languages.moc"
