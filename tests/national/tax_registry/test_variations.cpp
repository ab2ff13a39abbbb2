/*
 * Checks the file of yearly variations at fixed byte offsets. The first test exports through the
 * window, once with suspensions and once without; the second calls clsVarFloppy directly with one
 * real record repeated thousands of times, to reach the limit of the whole file and the change of
 * disk. Records are 200 bytes long, so an offset divided by 200 gives the record and the remainder
 * the place in it.
 */
#include "national/office.h"
#include "national/tax_registry/variations.h"
#include "platform/values/files.h"
#include "support/driver.h"
#include "support/test_main.h"

#include <QSpinBox>

using namespace AnagrafeTributaria;

class TestVariazioni : public QObject
{
    Q_OBJECT

private slots:
    void fileDiUnAnnoLontano()
    {
        UfficioInRegola prova;
        const int membro = prova.membro(u"NICCOLÒ"_s);
        prova.sospendi(membro, {2010, 7, 1}, {});
        prova.evento(membro, u"IS RS", {2010, 9, 1});
        // The dates are the last day before 2010 and the last day of 2010, to test both edges of
        // the chosen year.
        prova.db.eseguiTutti(
            u"INSERT INTO associati (cd_gruppo, ds_descrizione, nr_sezione) VALUES (1, 'ALFA STP', 4); "
            "INSERT INTO associati_status (cd_gruppo, cd_iter, Progressivo, cd_evento, dt_evento) "
            "VALUES (1, 1, 1, 'IS', '2009-12-31'), (1, 1, 2, 'CA', '2010-12-31')"_s);
        Pilota finestra(prova.sessione, u"frmVarAnagTrib");
        finestra.trova<QSpinBox>(u"spnAnnoCompetenza")->setValue(2010);
        QVERIFY(!finestra.visibile(u"cmdRicevuta"));
        // The handler must be in place before the menu is pressed, because the window it answers
        // opens during that press.
        finestra.quandoSiApre(u"frmNaturaEnte", [](Pilota &natura) {
            natura.scegli(u"cmbNatura", u"Altre società cooperative");
            natura.premi(u"cmdOk");
        });
        finestra.premi(u"mnuNaturaEnte");
        const auto esporta = [&] {
            prova.sceglie({});
            finestra.premi(u"cmdEsporta");
            return leggiFile(prova.uscita.filePath(u"CATORD"_s));
        };
        const QByteArray file = esporta();
        // The report counts 4 variations; with the opening and closing records that makes 6 * 200
        // = 1200 bytes.
        QCOMPARE(file.size(), 6 * 200);
        QCOMPARE(file.mid(149, 51).simplified(), "052010CO202600116032026O");
        QCOMPARE(file.mid(200, 200).simplified(), "1 ALFA STP 200000000000000043112201020260010000010");
        // Ò must be the single Latin-1 byte D2: in UTF-8 it would take two and shift every later
        // field of the record.
        QCOMPARE(file.mid(417, 7), "NICCOL\xd2");
        QCOMPARE(file.mid(512, 88).trimmed(), "BO100000000000001011205201020260010000021");
        QCOMPARE(file.mid(1151, 29), "00000062010CO202600116032026O");
        QVERIFY(leggiFile(prova.uscita.filePath(u"CATORD_AnagrafeTributaria.txt"_s)).endsWith("Variazioni:  4\r\n"));
        finestra.spunta(u"ChkNoSospesi");
        QCOMPARE(esporta().size(), 4 * 200);
    }

    void troppeRighe()
    {
        UfficioInRegola prova(u"DORVALIS"_s);
        prova.evento(prova.membro(u"ROSSI"_s), u"IS IS", {2001, 1, 1});
        const Opzioni opzioni{.anno = 2008, .dataInvio = {2009, 6, 1}};
        const std::vector<Record> tutti = variazioni(prova.sessione, opzioni); // the year in which all were told
        QCOMPARE(tutti.size(), 1u);
        try {
            // With 15703 records and 3 reported missing, 15700 is the most that fits.
            clsVarFloppy(prova.sessione, opzioni, std::vector(15703, tutti[0])).CreaFloppy(prova.uscita.path());
            QFAIL("reported as complete");
        } catch (const Rifiuto &rifiuto) {
            QVERIFY(rifiuto.testo.endsWith(u"ne mancano 3!"));
        }

        // The current directory belongs to the whole process. Being declared after prova, the
        // guard restores it before prova is destroyed.
        const auto ritorna = qScopeGuard([prima = QDir::currentPath()] { QDir::setCurrent(prima); });
        QVERIFY(QDir::setCurrent(prova.uscita.path()) && QDir().mkdir(u"A:"_s));
        for (int domande = 0; domande < 3; ++domande)
            prova.dialogo.rispondi(Risposta::Ok);
        QCOMPARE(clsVarFloppy(prova.sessione, opzioni, std::vector(7201, tutti[0])).CreaFloppy(u"A:"_s), 2);
        // The same path now holds the second disk's file: offset 339 is byte 139 of its second
        // record, where 2009, the year of dataInvio, is followed by 002.
        QCOMPARE(leggiFile(u"A:/CATORD"_s).mid(339, 13), "2009002000001");
    }
};

PROVA(TestVariazioni)
#include "test_variations.moc"
