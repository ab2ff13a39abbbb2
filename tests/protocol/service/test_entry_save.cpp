#include "core/setting_names.h"
#include "platform/values/files.h"
#include "protocol/service/entry_save.h"
#include "protocol/service/numbering.h"
#include "support/impatient_user.h"
#include "support/sample_pdf.h"
#include "support/test_entries.h"
#include "support/test_main.h"

#include <QDirIterator>

#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>

using namespace Protocollo;

namespace {

// Monday 16/03/2026, the electronic register on and closed up to yesterday, last number 41.
struct Ufficio : RegistroProva
{
    explicit Ufficio(const QString &cliente = {}) : RegistroProva(u"TESSAVORNE"_s, cliente)
    {
        impostazioni.ScriviByNome(u"ProtocolloInformatico"_s, u"1"_s);
        impostazioni.imposta(Impostazioni::DataProtocolloInformatico, dialogo.oggi());
        db.eseguiTutti(u"INSERT INTO prot_contenuti (id, descr) VALUES (1, 'Iscritti'), (2, 'Quote')"_s);
        registra(*this, {2026, 0, 41, u"OUT"_s});
    }

    Voce lettera(const QString &tipo = u"IN"_s)
    {
        Voce voce = Voce::diOggi(sessione, tipo);
        voce.note = u"A"_s;
        voce.argomenti = {1};
        voce.corrispondente = rossi;
        return voce;
    }
    Chiave salva(const Voce &voce, Salvataggio come = {})
    {
        cDocumento documento(sessione, voce.chiave, voce.dt_protocollo, voce.nuova);
        come.regime.ProtocolloInformatico = 1;
        return salvaVoce(sessione, voce, documento, come);
    }
    QStringList leggi(const QString &sql) { return colonnaDi(db, sql); }

    const Corrispondente rossi{u"A"_s, iscritto(u"ROSSI"_s, u"ANNA"_s)};
    const Corrispondente verdi{u"A"_s, iscritto(u"VERDI"_s, u"UGO"_s)};
};

} // namespace

using Guasto = std::function<void(Ufficio &, Voce &)>;

class TestEntrySave : public QObject
{
    Q_OBJECT

private slots:
    // A backup with 41, and letters that bear 42 to 44.
    void afterARestoreTheUserSaysWhereToGoOn_data()
    {
        QTest::addColumn<QString>("scritto"); // by the restore
        QTest::addColumn<QString>("risposta");
        QTest::addColumn<int>("numero");
        QTest::addColumn<QString>("detto");
        QTest::newRow("past them") << "OUT=44"
                                   << "45" << 45 << "dal 0000042/2026 al 0000044/2026";
        QTest::newRow("once more") << "OUT=44"
                                   << "42" << 42 << "dal 0000042/2026 al 0000044/2026";
        QTest::newRow("nobody knows them") << "IN? OUT? INT?"
                                           << "50" << 50 << "copia è il 0000041/2026";
        QTest::newRow("nobody knows all") << "OUT=44 IN?"
                                          << "50" << 50 << "al 0000044/2026, che ora mancano.\nNon si sa se";
        QTest::newRow("only the user can know") << "IN?" << QString() << 0 << "copia è il 0000041/2026";
        QTest::newRow("given up") << "OUT=44" << QString() << 0 << "dal 0000042/2026 al 0000044/2026";
        QTest::newRow("leaves a gap") << "OUT=44"
                                      << "46" << 0 << "dal 0000042/2026 al 0000044/2026";
        QTest::newRow("registered again") << "OUT=41" << QString() << 42 << "";
    }
    void afterARestoreTheUserSaysWhereToGoOn()
    {
        QFETCH(QString, scritto);
        QFETCH(QString, risposta);
        QFETCH(int, numero);
        QFETCH(QString, detto);
        Ufficio ufficio;
        for (const QString &segno : scritto.split(u' '))
            ufficio.db.esegui(
                u"INSERT INTO VekGenerali (Nome, Valore) VALUES ('ProtocolloRipristino 2026/0/' || ?, ?)"_s,
                segno.section(u'=', 0, 0), testoONull(segno.section(u'=', 1)));
        if (!detto.isEmpty())
            ufficio.dialogo.scrivi(risposta);
        const QString rifiuto = rifiutoDi([&] { QCOMPARE(ufficio.salva(ufficio.lettera()).numero, numero); });
        QCOMPARE(rifiuto.isEmpty(), numero > 0);
        QVERIFY2(ufficio.dialogo.detti().join(u' ').contains(detto), qPrintable(detto));
        if (numero > 0) // he was asked once, and the numbers go on
            QCOMPARE(ufficio.salva(ufficio.lettera(u"OUT"_s)).numero, numero + 1);
        const bool ancheInterno = scritto.contains(u"INT"); // which has numbers of its own
        if (ancheInterno)
            ufficio.dialogo.scrivi(u"7"_s);
        QCOMPARE(ufficio.salva(ufficio.lettera(u"INT"_s)).numero, ancheInterno ? 7 : 1);
    }

    void aLostEntryThatWasRegisteredAgainCanBeDeleted()
    {
        Ufficio ufficio;
        QCOMPARE(ufficio.salva(ufficio.lettera()).numero, 42);
        ufficio.db.esegui(u"INSERT INTO VekGenerali (Nome, Valore) VALUES ('ProtocolloRipristino 2026/0/IN', '42')"_s);
        QCOMPARE(ufficio.salva(ufficio.lettera()).numero, 43);
        ufficio.db.esegui(u"DELETE FROM prot_registrazione WHERE id_prot > 41"_s);
        QCOMPARE(ufficio.salva(ufficio.lettera()).numero, 42);
    }

    void anEntryIsNumberedChangedAndLogged()
    {
        Ufficio ufficio;
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloWorkflow, 1);
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloSicurezza, 1); // who is notified may read it all the same
        ufficio.sessione.utente.livello = u"2"_s;
        ufficio.impostazioni.imposta(Impostazioni::ProtocolloFascicoliMultipli, true);
        ufficio.db.esegui(u"INSERT INTO prot_workflow (id_workflow, Utenti) VALUES (1, ?)"_s,
                          QString(u"LUCIA\r\n"_s + ufficio.sessione.utente.codice));
        ufficio.db.eseguiTutti(u"UPDATE prot_contenuti SET id_workflow = 1;"
                               "INSERT INTO fascicoli (id_fascicolo, ds_fascicolo) VALUES (7, 'Assemblee')"_s);
        Voce voce = ufficio.lettera(u"OUT"_s);
        voce.aggiungiParte(ufficio.verdi);
        const Chiave chiave = ufficio.salva(voce);
        QCOMPARE(chiave.numero, 42);
        QCOMPARE(ufficio.leggi(u"SELECT id_lista FROM prot_sviluppo_liste"_s), QStringList({u"-1"_s, u"-1"_s}));
        QCOMPARE(ufficio.salva(ufficio.lettera(u"INT"_s)).numero, 1);

        voce = Voce::leggi(ufficio.sessione, chiave);
        ufficio.salva(voce);
        QVERIFY(ufficio.leggi(u"SELECT 1 FROM prot_reg_mod"_s).isEmpty());
        voce.note = u"B"_s;
        voce.argomenti = {2};
        voce.fascicoli = {7};
        voce.mezzo_sped = 1;
        voce.corrispondente = ufficio.rossi;
        ufficio.salva(voce);
        QCOMPARE(ufficio.leggi(u"SELECT modifica FROM prot_reg_mod"_s).value(0),
                 u"Aggiunto Fascicolo [Assemblee]\r\nOggetto: sostituito [A] con [B]\r\n"
                 "Mezzo Spedizione: sostituito [] con [PEC]\r\nAggiunto argomento: [Quote]\r\n"
                 "Eliminato argomento: [Iscritti]\r\nDESTINATARIO:\r\nEliminato [%1]\r\n"_s.arg(
                     LeggiMittDest(ufficio.sessione, ufficio.verdi).denominazione));
        QVERIFY(ufficio.leggi(u"SELECT 1 FROM prot_sviluppo_liste"_s).isEmpty());
        QCOMPARE(Voce::leggi(ufficio.sessione, chiave).fascicoli, QList{7});
        QCOMPARE(ufficio.leggi(u"SELECT cd_utente FROM prot_reg_att WHERE cd_notifica = 'S'"_s),
                 QStringList{u"LUCIA"_s});
    }

    void refusals_data()
    {
        QTest::addColumn<Guasto>("guasto");
        QTest::addColumn<QString>("parole");
        const auto caso = [](const char *parole, Guasto guasto) {
            QTest::newRow(parole) << guasto << QString::fromUtf8(parole);
        };
        const auto sql = [](const char *testo) {
            return [testo](Ufficio &u, Voce &) { u.db.eseguiTutti(QString::fromUtf8(testo)); };
        };
        caso("L'anno non corrisponde", [](Ufficio &, Voce &v) { v.chiave.anno = 2025; });
        caso("già elaborato per il 16/03/2026", sql("INSERT INTO prot_rgp (dt_protocollo) VALUES ('2026-03-16')"));
        caso("registro giornaliero del 13/03/2026", sql("INSERT INTO prot_rgp (dt_protocollo) VALUES ('2026-03-12');"
                                                        "UPDATE prot_registrazione SET dt_protocollo = '2026-03-13'"));
        caso("registro giornaliero del 14/03/2026",
             sql("INSERT INTO prot_rgp (dt_protocollo) VALUES ('2026-03-13');"
                 "INSERT INTO prot_reg_mod (tipo, dataora) VALUES ('IN', '2026-03-14 09:00:00')"));
        caso("nel futuro", [](Ufficio &u, Voce &v) {
            u.db.esegui(u"DELETE FROM prot_registrazione"_s);
            v.dt_protocollo = QDate(2026, 3, 17);
        });
        caso("oltre due giorni", [](Ufficio &u, Voce &v) {
            u.db.eseguiTutti(u"DELETE FROM prot_registrazione;"
                             "INSERT INTO prot_rgp (dt_protocollo) VALUES ('2026-03-01')"_s);
            v.dt_protocollo = QDate(2026, 3, 11);
        });
        caso("inferiore a quella del protocollo precedente! (0000041 del 16/03/2026)",
             [](Ufficio &, Voce &v) { v.dt_protocollo = QDate(2026, 3, 13); });
        caso("data del ricevimento", [](Ufficio &, Voce &v) { v.dt_ricev_sped = QDate(2026, 3, 17); });
        caso("data di riferimento", [](Ufficio &, Voce &v) { v.dt_riferimento = QDate(2026, 3, 17); });
        caso("l'oggetto", [](Ufficio &, Voce &v) { v.note = u" "_s; });
        caso("almeno un contenuto", [](Ufficio &, Voce &v) { v.argomenti.clear(); });
        caso("il mittente", [](Ufficio &, Voce &v) { v.corrispondente = listaManuale; });
        caso("Inserire l'unità", [](Ufficio &u, Voce &) {
            u.impostazioni.imposta(Impostazioni::ProtocolloUnitaOrganizzative, u"01/01/2026"_s);
            u.db.esegui(u"INSERT INTO prot_uo (descrizione) VALUES ('Segreteria')"_s);
        });
    }
    void refusals()
    {
        QFETCH(Guasto, guasto);
        QFETCH(QString, parole);
        Ufficio ufficio;
        Voce voce = ufficio.lettera();
        const auto controlla = [&] { ControllaVoce(ufficio.sessione, voce, Regime::leggi(ufficio.sessione)); };
        QCOMPARE(rifiutoDi(controlla), QString());
        guasto(ufficio, voce);
        const QString rifiuto = rifiutoDi(controlla);
        QVERIFY2(rifiuto.contains(parole), qPrintable(rifiuto));
    }

    // Between the choice and the save another workstation may delete what no entry uses yet.
    void whatWasDeletedMeanwhileIsChosenAgain()
    {
        Ufficio ufficio;
        const Corrispondente comune{u"C"_s, 9};
        const QString crea = u"INSERT INTO prot_corrispondenti (id, denominazione) VALUES (9, 'COMUNE')"_s;
        ufficio.db.esegui(crea);
        Voce voce = ufficio.lettera();
        voce.corrispondente = comune;
        const Chiave prima = ufficio.salva(voce);
        ufficio.db.esegui(u"DELETE FROM prot_corrispondenti"_s);
        const auto rifiuto = [&] { return rifiutoDi([&] { ufficio.salva(voce); }); };
        QCOMPARE(rifiuto(), u"Un altro utente ha cancellato o iscritto il mittente scelto: sceglierlo di nuovo!"_s);
        voce = ufficio.lettera(u"OUT"_s);
        voce.aggiungiParte(comune);
        QVERIFY(rifiuto().contains(u"il destinatario n. 2 della lista"));
        voce = ufficio.lettera();
        voce.argomenti = {1, 3};
        QCOMPARE(rifiuto(), u"Un altro utente ha cancellato un argomento scelto!"_s);

        voce = Voce::leggi(ufficio.sessione, prima); // an entry that has lost its sender can still be corrected
        voce.note = u"B"_s;
        QCOMPARE(rifiuto(), QString());
    }

    void aFailureLeavesNoRowAndNoFile()
    {
        Ufficio ufficio;
        const Voce voce = ufficio.lettera();
        cDocumento documento(ufficio.sessione, voce.chiave, {}, true);
        documento.NuovoAllegato(u"lettera.txt"_s, "Gentile collega");
        cVekscan pagine(ufficio.sessione);
        pagine.aggiungi(QImage(8, 8, QImage::Format_RGB32));
        const auto salva = [&] {
            salvaVoce(ufficio.sessione, voce, documento,
                      {.regime = {1}, .immagini = &pagine, .scansione = pdfDiProva()});
        };
        ufficio.db.esegui(u"INSERT INTO prot_rgp (dt_protocollo) VALUES ('2026-03-16')"_s); // since the checks
        QVERIFY(rifiutoDi(salva).contains(u"già elaborato"));
        QCOMPARE(ufficio.leggi(u"SELECT id_prot FROM prot_registrazione"_s), QStringList{u"41"_s});
        QVERIFY(
            !QDirIterator(ufficio.sessione.cartelle.scan(), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories)
                 .hasNext());
        QCOMPARE(documento.nomi(), QStringList{u"lettera.txt"_s});

        ufficio.db.esegui(u"DELETE FROM prot_rgp"_s);
        salva();
        QCOMPARE(documento.nomi(), QStringList({u"lettera.txt"_s, u"Prot.42-2026.pdf"_s}));
        const Voce salvata = Voce::leggi(ufficio.sessione, documento.chiave());
        QVERIFY(salvata.allegati && salvata.Image);
        QCOMPARE(cVekscan(ufficio.sessione, salvata.chiave).NumPagine(), 1);
    }

    void scannedPagesThatAreGoneAreMissed()
    {
        Ufficio ufficio;
        const Voce voce = ufficio.lettera();
        cVekscan pagine(ufficio.sessione);
        for (int i = 0; i < 3; ++i)
            pagine.aggiungi(QImage(8, 8, QImage::Format_RGB32));
        eliminaVecchiTemporanei(Cartelle::temporanea(), QDateTime::currentDateTime().addDays(1));
        QCOMPARE(pagine.NumPagine(), 3);

        const QString manca = u"Non si trovano più 1 delle 3 pagine scansionate"_s;
        QFile::remove(pagine.pagine().at(1));
        QVERIFY(rifiutoDi([&] { ufficio.salva(voce, {.immagini = &pagine}); }).startsWith(manca));
        QCOMPARE(ufficio.leggi(u"SELECT id_prot FROM prot_registrazione"_s), QStringList{u"41"_s});
        QVERIFY(rifiutoDi([&] { pagine.riconta(); }).startsWith(manca)); // as "Immagine" does
        QCOMPARE(cVekscan(ufficio.sessione, ufficio.salva(voce, {.immagini = &pagine})).NumPagine(), 2);
    }

    // Else no other workstation could register until he has read it.
    void whatHasNoStampIsSaidOnceTheNumberingIsFree()
    {
        struct Lettore : DialogoProva
        {
            explicit Lettore(const QString &registro) : altra(registro) { }
            void mostra(const QString &testo, Icona, const QString &) override
            {
                detto << rifiutoDi([&] { const BloccoNumerazione blocco(altra); }) + testo;
            }
            Database altra;
            QStringList detto;
        };
        Ufficio ufficio;
        ufficio.impostazioni.ScriviByNome(u"ProtocolloSegnatura"_s, u"T|6|8|N|0|"_s);
        Lettore lettore(ufficio.db.percorso());
        const Sessione &s = ufficio.sessione;
        const Sessione sua{s.db, s.schema, s.edizione, s.collegio, s.cartelle, s.impostazioni, lettore, s.utente};
        const Voce voce = ufficio.lettera();
        cDocumento documento(sua, voce.chiave, {}, true);
        documento.NuovoAllegato(u"a.pdf"_s, "%PDF-1.4 e poi niente");
        documento.NuovoAllegato(u"b.pdf"_s, "%PDF-1.4 e poi niente");
        salvaVoce(sua, voce, documento, {.regime = {1}});
        const QString avviso = u"L'allegato '%1.pdf' viene archiviato senza segnatura: il file è danneggiato."_s;
        QCOMPARE(lettore.detto, QStringList{avviso.arg(u"a") + u'\n' + avviso.arg(u"b")});
    }

    void aMessageIsRegisteredTwiceOnlyKnowingly()
    {
        Ufficio ufficio;
        Voce voce = ufficio.lettera();
        voce.id_origine = u"<a@b.it>"_s;
        ufficio.salva(voce);
        QCOMPARE(rifiutoDi([&] { ufficio.salva(voce); }), u"Il documento è già presente nel protocollo 0000042/2026!");
        voce.giaRegistrata = u"0000042/2026"_s;
        QCOMPARE(ufficio.salva(voce).numero, 43);
    }

    void theLossOfAllPagesIsLogged()
    {
        Ufficio ufficio;
        ufficio.db.esegui(u"UPDATE prot_registrazione SET Image = 1"_s);
        const Voce voce = Voce::leggi(ufficio.sessione, {2026, 0, 41, u"OUT"_s});
        ufficio.db.esegui(u"UPDATE prot_registrazione SET Image = 0"_s); // as the card does with the last page
        const cVekscan pagine(ufficio.sessione, voce.chiave);
        ufficio.salva(voce, {.immagini = &pagine});
        QCOMPARE(ufficio.leggi(u"SELECT modifica FROM prot_reg_mod"_s),
                 QStringList{u"Immagine: sostituito [presente] con [assente]\r\n"_s});
    }

    void catchingUpKeepsAFreeNumber()
    {
        Ufficio ufficio;
        Voce voce = ufficio.lettera();
        voce.chiave.numero = 41;
        QVERIFY(rifiutoDi([&] { ufficio.salva(voce, {.regime = {1, true}}); }).contains(u"già stato utilizzato"));
        voce.chiave.numero = 12;
        QCOMPARE(ufficio.salva(voce, {.regime = {1, true}}).numero, 12);
    }

    void manyPartiesGetTheirEntriesOrNone()
    {
        Ufficio ufficio;
        const auto salva = [&] {
            salvaVoceMultipla(ufficio.sessione, ufficio.lettera(u"OUT"_s), {ufficio.rossi, ufficio.verdi}, {1});
        };
        ufficio.db.eseguiTutti(u"CREATE TEMP TRIGGER guasto BEFORE INSERT ON prot_reg_contenuti WHEN new.id_prot = 43 "
                               "BEGIN SELECT RAISE(ABORT, 'guasto'); END"_s);
        QVERIFY(!rifiutoDi(salva).isEmpty());
        ufficio.db.eseguiTutti(u"DROP TRIGGER guasto"_s);
        {
            const UtenteImpaziente utente(1);
            QVERIFY_THROWS_EXCEPTION(Interrotto, salva());
        }
        salva();
        QCOMPARE(ufficio.leggi(u"SELECT id_prot FROM prot_reg_contenuti"_s), QStringList({u"42"_s, u"43"_s}));
    }

    // A program killed between placing its files and committing leaves them under the next number.
    void manyPartiesInheritNoAttachments()
    {
        Ufficio ufficio;
        Chiave prossima = ufficio.lettera(u"OUT"_s).chiave;
        prossima.numero = 42;
        const QString cartella = cDocumento(ufficio.sessione, prossima).Cartella();
        creaCartella(cartella);
        scriviFile(cartella + u"/altrui.pdf"_s, "di un altro");
        const QList<Chiave> chiavi =
            salvaVoceMultipla(ufficio.sessione, ufficio.lettera(u"OUT"_s), {ufficio.rossi, ufficio.verdi}, {1});
        QCOMPARE(chiavi.first().numero, 42);
        QCOMPARE(cDocumento(ufficio.sessione, chiavi.first()).nomi(), QStringList());
    }

    void whatARestoredRegisterHasLostIsKept()
    {
        Ufficio ufficio;
        const auto salva = [&](const QByteArray &contenuto) {
            const Voce voce = ufficio.lettera();
            cDocumento documento(ufficio.sessione, voce.chiave, voce.dt_protocollo, true);
            documento.NuovoAllegato(u"lettera.txt"_s, contenuto);
            return salvaVoce(ufficio.sessione, voce, documento, {});
        };
        const Chiave persa = salva("unica copia");
        scriviFile(cDocumento(ufficio.sessione, persa).Cartella() + u"/altro.txt"_s, "suo");
        cVekscan(ufficio.sessione, persa).aggiungi(QImage(8, 8, QImage::Format_RGB32));
        ufficio.db.eseguiTutti(u"DELETE FROM prot_reg_contenuti; DELETE FROM prot_registrazione WHERE id_prot = 42"_s);

        QCOMPARE(salva("nuova"), persa);
        QCOMPARE(leggiFile(cDocumento(ufficio.sessione, persa).Cartella() + u"/lettera.txt"_s), "nuova");
        QCOMPARE(cDocumento(ufficio.sessione, persa).nomi(), QStringList{u"lettera.txt"_s});
        const QDir tutti(ufficio.sessione.cartelle.scan() + u"SenzaProtocollo"_s);
        const QDir suoi(tutti.filePath(tutti.entryList({u"2026-42_*"_s}).value(0)));
        QCOMPARE(leggiFile(suoi.filePath(u"lettera.txt"_s)), "unica copia");
        QVERIFY(suoi.exists(u"2026-00-42-001.pic"_s));
    }

    void anEntryInheritsNoPages()
    {
        Ufficio ufficio;
        const auto abbandona = [&](const Chiave &chiave) {
            for (int i = 0; i < 3; ++i)
                cVekscan(ufficio.sessione, chiave).aggiungi(QImage(8, 8, QImage::Format_RGB32));
        };
        const auto pagineDi = [&](const Chiave &chiave) { return cVekscan(ufficio.sessione, chiave).NumPagine(); };
        abbandona({2026, 0, 42, u"OUT"_s});
        QCOMPARE(pagineDi(ufficio.salva(ufficio.lettera())), 0);

        abbandona({2026, 0, 43, u"IN"_s});
        cVekscan sue(ufficio.sessione);
        sue.aggiungi(QImage(8, 8, QImage::Format_RGB32));
        QCOMPARE(pagineDi(ufficio.salva(ufficio.lettera(), {.immagini = &sue})), 1);

        // Numbered month by month, an incoming and an outgoing entry have their pages under one name.
        ufficio.impostazioni.imposta(Impostazioni::AnnoProtocolloNumerazioneUnica, 2027);
        const Chiave inUscita = ufficio.salva(ufficio.lettera(u"OUT"_s));
        abbandona(inUscita);
        QCOMPARE(ufficio.salva(ufficio.lettera()).numero, inUscita.numero);
        QCOMPARE(pagineDi(inUscita), 3);
    }

    void whatAKilledSavePreparedIsClearedADayLater()
    {
        Ufficio ufficio;
        const Cartelle &cartelle = ufficio.sessione.cartelle;
        const QString cartella = cartelle.scan() + u"voce/"_s;
        creaCartella(cartella);
        scriviFile(cartella + u"vecchio.txt"_s, "unico");
        const auto uccisoDopo = [&](const std::function<void(Deposito &)> &lavoro) {
            if (const pid_t figlio = fork()) {
                waitpid(figlio, nullptr, 0);
                return;
            }
            Deposito deposito(cartelle, cartella);
            lavoro(deposito);
            _exit(0);
        };
        uccisoDopo([](Deposito &deposito) { deposito.aggiungi(u"nuovo.txt"_s, "preparato"); });
        uccisoDopo([](Deposito &deposito) {
            deposito.togli(u"vecchio.txt"_s);
            deposito.metti();
        });
        const auto rimasti = [&] {
            Deposito(cartelle, cartella).prepara("di un altro");
            QByteArrayList contenuti;
            for (QDirIterator file(cartelle.scan(), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
                 file.hasNext();)
                contenuti << leggiFile(file.next());
            return contenuti;
        };
        QCOMPARE(rimasti().size(), 2);
        for (const auto &attesa : std::filesystem::directory_iterator((cartelle.scan() + u".attesa"_s).toStdString()))
            last_write_time(attesa, last_write_time(attesa) - std::chrono::days(2));
        QCOMPARE(rimasti(), QByteArrayList{"unico"});
        {
            Deposito deposito(cartelle, cartella);
            scriviFile(cartella + u"altro.txt"_s, "unico anche lui");
            deposito.togli(u"altro.txt"_s);
            deposito.metti();
            creaCartella(cartella + u"altro.txt"_s); // it can't be put back
        }
        QVERIFY(rimasti().contains("unico anche lui"));
    }

    void twoProcessesLeaveNoGapAndNoDouble_data()
    {
        QTest::addColumn<QString>("cliente");
        QTest::newRow("with the lock") << QString();
        QTest::newRow("without") << u"QZA-11"_s;
    }
    void twoProcessesLeaveNoGapAndNoDouble()
    {
        QFETCH(QString, cliente);
        Ufficio ufficio(cliente);
        const auto lavora = [&](const QString &tipo) {
            Database db(ufficio.db.percorso());
            clsVekGenerali impostazioni(db);
            const Sessione &s = ufficio.sessione;
            const Sessione sua{db, s.schema, s.edizione, s.collegio, s.cartelle, impostazioni, s.dialogo, s.utente};
            Voce voce = Voce::diOggi(sua, tipo);
            for (int salvate = 0, tentativi = 0; salvate < 25 && tentativi < 100'000; ++tentativi) {
                cDocumento documento(sua, voce.chiave, {}, true);
                salvate += rifiutoDi([&] { salvaVoce(sua, voce, documento, {}); }).isEmpty();
            }
        };
        const pid_t altro = fork();
        lavora(altro == 0 ? u"IN"_s : u"OUT"_s);
        if (altro == 0)
            _exit(0);
        waitpid(altro, nullptr, 0);
        QCOMPARE(ufficio.leggi(u"SELECT count(*) || ' ' || count(DISTINCT id_prot) || ' ' || max(id_prot) "
                               "FROM prot_registrazione"_s),
                 QStringList{u"51 51 91"_s});
    }
};

PROVA(TestEntrySave)
#include "test_entry_save.moc"
