/*
 * Exports the chosen members to a text file and checks what happens to those whose birth data
 * can't be used. The steps share one folder and one scripted dialogue, and their order matters:
 * nobody chosen, an interruption, a refusal, an export with the discarded members set apart, and
 * one without. Each step relies on the files and rows left by those before it.
 */
#include "platform/values/files.h"
#include "platform/values/long_work.h"
#include "registers/common/people/criminal_records.h"
#include "support/test_main.h"
#include "support/test_register.h"

class TestCasellario : public QObject
{
    Q_OBJECT

private slots:
    void separaGliScartati();
};

void TestCasellario::separaGliScartati()
{
    RegistroProva prova;
    const QTemporaryDir cartella;
    const QString percorso = cartella.filePath(u"cerpa.txt"_s);
    const auto leggi = [&](const QString &nome) {
        QFile file(cartella.filePath(nome));
        // Latin-1 decoding also checks the encoding, as UTF-8 would turn the Ò into two
        // characters. The dash tells a file that can't be opened from an empty one.
        return file.open(QIODevice::ReadOnly) ? QString::fromLatin1(file.readAll()) : u"-"_s;
    };
    QVERIFY(!Casellario::esporta(prova.sessione, percorso, u"C"));
    QCOMPARE(prova.dialogo.detti(), QStringList{u"Attenzione, occorre selezionare almeno un nominativo!"_s});

    const auto scelto = [&](const QString &cognome, const QString &comune, QDate nascita) {
        const int chiave = prova.iscritto(cognome, u"NICCOLÒ"_s,
                                          {{u"dt_nascita"_s, nascita},
                                           {u"ds_luogo_nascita"_s, comune},
                                           {u"cd_sg_prov_nascita"_s, u"BO"_s},
                                           {u"cd_fiscale"_s, u"RSSNCL85T10A944A"_s}});
        // A member is chosen by a row in tmp_rag under this workstation's name.
        prova.db.inserisci(u"tmp_rag"_s, {{u"UserName"_s, prova.sessione.postazione}, {u"cd_matr"_s, chiave}});
    };
    scelto(u"ROSSI"_s, u"BOLOGNA"_s, {1985, 12, 10});
    scelto(u"BIANCHI"_s, u"BOLONIA"_s, {1985, 12, 10});
    scelto(u"VERDI"_s, u"BOLOGNA"_s, {});
    prova.iscritto(u"NERI"_s, u"UGO"_s); // not chosen

    {
        // The progress callback asks to stop once two members are done. The guard takes it away at
        // the end of the block, even if a check returns early, or the later exports would be
        // interrupted as well.
        LavoroLungo::mostraCon([](const QString &, int) { return [](int fatti) { return fatti < 2; }; }, {});
        const auto spegni = qScopeGuard([] { LavoroLungo::mostraCon({}); });
        prova.dialogo.rispondi(Risposta::Si);
        QVERIFY_THROWS_EXCEPTION(Interrotto, Casellario::esporta(prova.sessione, percorso, u"C"));
        // An interrupted export leaves neither of the two files behind.
        QVERIFY(QDir(cartella.path()).isEmpty());
    }

    scriviFile(cartella.filePath(u"cerpa_Err.txt"_s), "suo");
    prova.dialogo.rispondi(Risposta::No);
    QVERIFY_THROWS_EXCEPTION(Rifiuto, Casellario::esporta(prova.sessione, percorso, u"C"));
    // A refused export must leave a file that was already there as it was.
    QCOMPARE(leggi(u"cerpa_Err.txt"_s), u"suo"_s);

    prova.dialogo.rispondi(Risposta::Si);
    prova.dialogo.rispondi(Risposta::Si);
    QVERIFY(Casellario::esporta(prova.sessione, percorso, u"C"));
    QCOMPARE(leggi(u"cerpa.txt"_s), u"RSSNCL85T10A944A;ROSSI;NICCOLÒ;M;10/12/1985;A944;BOLOGNA;BO\r\n"_s);
    QCOMPARE(leggi(u"cerpa_Err.txt"_s), u"BIANCHI NICCOLÒ: comune di nascita non trovato\r\n"
                                        "VERDI NICCOLÒ: data di nascita mancante\r\n"_s);

    prova.db.eseguiTutti(
        u"DELETE FROM tmp_rag WHERE cd_matr IN (SELECT cd_matr FROM ragioniere WHERE ds_cognome = 'VERDI')"_s);
    // Without VERDI, who has no birth date, the answer No goes through: ROSSI and BIANCHI are both
    // in the main file, and the earlier error file is gone.
    prova.dialogo.rispondi(Risposta::No);
    QVERIFY(Casellario::esporta(prova.sessione, percorso, u"C"));
    QCOMPARE(leggi(u"cerpa.txt"_s).count(u'\n'), 2);
    QCOMPARE(leggi(u"cerpa_Err.txt"_s), u"-"_s);
}

PROVA(TestCasellario)
#include "test_criminal_records.moc"
