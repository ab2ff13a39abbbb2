#include "core/setting_names.h"
#include "platform/database/locks.h"
#include "platform/values/files.h"
#include "protocol/documents/last_entry.h"
#include "protocol/service/logs.h"
#include "protocol/service/page_images.h"
#include "support/driver.h"
#include "support/test_entries.h"
#include "support/test_main.h"

using namespace Protocollo;

namespace {

const Sequenza del2026{.anno = 2026};

} // namespace

class TestLastEntry : public QObject
{
    Q_OBJECT

private slots:
    void closedDaysAndColleaguesAreProtected_data()
    {
        QTest::addColumn<int>("modo");
        QTest::addColumn<int>("giorniFa"); // from a Thursday; the last daily register is ten days old
        QTest::addColumn<QString>("di");
        QTest::addColumn<QString>("rifiuto");
        QTest::newRow("paper") << 0 << 400 << QString() << QString();
        QTest::newRow("preserved") << 1 << 10 << QString() << u"conservazione"_s;
        QTest::newRow("three days") << 1 << 3 << QString() << u"periodi passati"_s;
        QTest::newRow("two days") << 1 << 2 << u"ANNA"_s << QString();
        QTest::newRow("today only, yesterday") << 2 << 1 << QString() << u"periodi passati"_s;
        QTest::newRow("today only, today") << 2 << 0 << QString() << QString();
        QTest::newRow("a colleague's") << 0 << 0 << u"LUCA"_s << u"altri utenti"_s;
    }
    void closedDaysAndColleaguesAreProtected()
    {
        QFETCH(int, modo);
        QFETCH(int, giorniFa);
        QFETCH(QString, di);
        QFETCH(QString, rifiuto);
        RegistroProva prova;
        const QDate oggi(2026, 3, 19);
        prova.dialogo.impostaAdesso(oggi.startOfDay());
        prova.sessione.utente.codice = u"ANNA"_s;
        prova.sessione.utente.soloProprie = true;
        prova.impostazioni.imposta(Impostazioni::ProtocolloInformatico, modo);
        prova.db.esegui(u"INSERT INTO prot_rgp (dt_protocollo) VALUES (?)"_s, oggi.addDays(-10));
        registra(prova, {2026, 0, 1, u"IN"_s},
                 {{u"dt_protocollo"_s, oggi.addDays(-giorniFa)}, {u"cd_utente"_s, testoONull(di)}});
        const QString detto =
            rifiutoDi([&] { eliminaUltimo(prova.sessione, del2026, *CercaUltimo(prova.sessione, del2026)); });
        QVERIFY2(detto.contains(rifiuto) && detto.isEmpty() == rifiuto.isEmpty(), qPrintable(detto));
        QCOMPARE(CercaUltimo(prova.sessione, del2026).has_value(), !rifiuto.isEmpty());
    }

    // The next entry of that number would stand there in its place.
    void anEntryNamedInADailyRegisterStays()
    {
        RegistroProva prova;
        prova.impostazioni.imposta(Impostazioni::ProtocolloInformatico, 1);
        RegProtModifica(prova.sessione, registra(prova, {2026, 0, 1, u"IN"_s}), u"Data"_s);
        prova.db.esegui(u"UPDATE prot_reg_mod SET id_rgp = 1"_s);
        QVERIFY(rifiutoDi([&] {
                    controllaEliminabile(prova.sessione, *CercaUltimo(prova.sessione, del2026));
                }).contains(u"conservazione"));
    }

    void anIncomingEntryTakesItsOwnSendersAlong()
    {
        for (const auto &[anno, mese, rimasti] : {std::tuple(2026, 0, 0), {2003, 3, 1}}) {
            RegistroProva prova;
            registra(prova, {anno, mese, 12, u"IN"_s});
            prova.db.esegui(u"INSERT INTO prot_sviluppo_liste VALUES (?, ?, 12, -1, 'C', 4)"_s, anno, mese);
            const Sequenza sequenza{false, anno, mese, u"IN"_s};
            QVERIFY(eliminaUltimo(prova.sessione, sequenza, *CercaUltimo(prova.sessione, sequenza)));
            QCOMPARE(prova.db.valore(u"SELECT COUNT(*) FROM prot_sviluppo_liste"_s).toInt(), rimasti);
        }
    }

    void allOfTheEntryGoesOrNothing()
    {
        RegistroProva prova;
        prova.impostazioni.ScriviByNome(u"CartellaImmaginiAnnuale"_s, {});
        const Chiave uscita = registra(prova, {2026, 0, 12, u"OUT"_s});
        const Chiave interna = registra(prova, {2026, 0, 12, u"INT"_s});
        prova.db.eseguiTutti(
            u"INSERT INTO prot_contenuti (id) VALUES (1); INSERT INTO fascicoli (id_fascicolo) VALUES (1);"
            "INSERT INTO prot_reg_contenuti VALUES (2026, 0, 12, 'OUT', 1);"
            "INSERT INTO prot_int_contenuti VALUES (2026, 0, 12, 1);"
            "INSERT INTO prot_reg_fascicoli VALUES (2026, 0, 12, 'OUT', 1);"
            "INSERT INTO prot_sviluppo_liste VALUES (2026, 0, 12, 1, 'C', 4);"
            "CREATE TEMP TRIGGER guasto BEFORE DELETE ON prot_reg_mod BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
        for (const Chiave &chiave : {uscita, interna}) {
            RegProtModifica(prova.sessione, chiave, u"Oggetto"_s);
            cVekscan(prova.sessione, chiave).aggiungi(QImage(5, 5, QImage::Format_RGB32));
        }
        const auto resto = [&] {
            QString conti;
            for (const QString &tabella :
                 u"registrazione interno reg_contenuti int_contenuti reg_fascicoli sviluppo_liste reg_mod"_s.split(
                     u' '))
                conti += prova.db.valore(u"SELECT COUNT(*) FROM prot_"_s + tabella).toString();
            return conti
                   + u" %1%2"_s.arg(cVekscan(prova.sessione, uscita).NumPagine())
                         .arg(cVekscan(prova.sessione, interna).NumPagine());
        };
        const auto elimina = [&](const Sequenza &sequenza) {
            return rifiutoDi([&] { eliminaUltimo(prova.sessione, sequenza, *CercaUltimo(prova.sessione, sequenza)); });
        };
        QVERIFY(elimina(del2026).contains(u"guasto"));
        prova.db.esegui(u"DROP TRIGGER guasto"_s);
        {
            Database altra(prova.db.percorso());
            const BloccoTabella numera(altra, u"prot_rgp"_s);
            QVERIFY(elimina(del2026).startsWith(u"Un altro utente ha bloccato il registro giornaliero"));
        }
        QCOMPARE(resto(), u"1111112 11"_s);
        QCOMPARE(elimina({.interna = true, .anno = 2026}), QString());
        QCOMPARE(resto(), u"1010111 10"_s);
        QCOMPARE(elimina(del2026), QString());
        QCOMPARE(resto(), u"0000000 00"_s);
    }

    // The program had taken it from the intake folder: nobody else has it.
    void aMessageThatCannotBeSetAsideStays()
    {
        RegistroProva prova;
        prova.impostazioni.imposta(Impostazioni::ProtocolloEliminaFileDopoConferma, 1);
        registra(prova, {2026, 0, 12, u"IN"_s});
        const Cartelle &cartelle = prova.sessione.cartelle;
        const QDir sua(cartelle.scan() + u"IN-OUT/2026/2026-12"_s);
        creaCartella(sua.path());
        for (const QString &nome : {u"a.eml"_s, u"a.pdf"_s})
            scriviFile(sua.filePath(nome), "x");
        scriviFile(cartelle.scan() + u"SenzaProtocollo"_s, "no folder");
        QVERIFY(eliminaUltimo(prova.sessione, del2026, *CercaUltimo(prova.sessione, del2026)));
        QCOMPARE(sua.entryList(QDir::Files), QStringList{u"a.eml"_s});
        QVERIFY(prova.dialogo.detti().value(0).contains(u"SenzaProtocollo"));
    }

    void anEntryMadeMeanwhileSavesTheOneShown()
    {
        RegistroProva prova;
        registra(prova, {2026, 0, 41, u"IN"_s});
        Pilota finestra(prova.sessione, u"frmProtElimina");
        finestra.premi(u"cmdRicerca");
        registra(prova, {2026, 0, 42, u"OUT"_s});
        prova.dialogo.rispondi(Risposta::Si);
        finestra.premi(u"cmdElimina");
        const QString avviso = u"Attenzione, sono stati inseriti altri protocolli dopo l'ultima lettura!"_s;
        QCOMPARE(prova.dialogo.detti().mid(1), QStringList{avviso});
        QCOMPARE(finestra.testo(u"lblNumero") + finestra.testo(u"lblTipo"), u"0000042OUT"_s);

        prova.db.esegui(u"UPDATE prot_registrazione SET dataora = '2026-03-16 10:31:00'"_s); // deleted and given anew
        finestra.trova<QTimer>(u"tmrCheck")->setInterval(1);
        QStringList detti;
        finestra.attendi([&] { return !(detti += prova.dialogo.detti()).isEmpty(); });
        prova.dialogo.rispondi(Risposta::Si);
        finestra.premi(u"cmdElimina");
        QCOMPARE(detti, QStringList{avviso});
        QCOMPARE(prova.dialogo.detti().last(), u"Protocollo eliminato!"_s);
        QCOMPARE(finestra.testo(u"lblNumero"), u"0000041"_s);
    }

    void oldYearsAreSearchedByMonthAndKind()
    {
        RegistroProva prova;
        QVERIFY(!Pilota(prova.sessione, u"frmProtElimina").attivo(u"cmdRicerca"));
        for (const Chiave &chiave : {Chiave{2003, 2, 9, u"IN"_s},
                                     {2003, 3, 5, u"IN"_s},
                                     {2003, 3, 7, u"OUT"_s},
                                     {2003, 3, 2, u"INT"_s},
                                     {2026, 0, 1, u"IN"_s}})
            registra(prova, chiave);
        Pilota finestra(prova.sessione, u"frmProtElimina");
        QVERIFY(!finestra.visibile(u"cmbMese"));
        finestra.premi(u"cmdRicerca");
        finestra.scegli(u"cmbAnno", u"2003");
        QVERIFY(!finestra.attivo(u"cmdRicerca") && !finestra.visibile(u"cmdElimina"));
        finestra.scegli(u"optTipo", u"Ingresso");
        finestra.premi(u"cmdRicerca");
        QCOMPARE(finestra.testo(u"lblNumero"), u"0000005"_s);
        QCOMPARE(prova.dialogo.detti(), QStringList());

        Pilota interna(prova.sessione, u"frmProtElimina", {.operazione = u"INT"_s});
        interna.premi(u"cmdRicerca");
        QCOMPARE(interna.testo(u"lblNumero") + interna.testo(u"lblTipo"), u"0000002INT"_s);
    }
};

PROVA(TestLastEntry)
#include "test_last_entry.moc"
