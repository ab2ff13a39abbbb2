/*
 * Plays a start with a register that the program refuses, and checks that the button in the
 * refusal window leads to the right remedy: an update of the database, an update of the program or
 * the database utility. The programs to be started are shell scripts made by finto(), which write
 * their arguments to a file that avviatoCon() reads back. init() lays out a good register, each
 * test spoils it, and apri() makes the start and presses the button.
 */
#include "core/temporary_files.h"
#include "platform/documents/package.h"
#include "shell/startup.h"
#include "shell/updates.h"
#include "support/driver.h"
#include "support/test_main.h"
#include "support/test_register.h"
#include "support/test_signer.h"

// Whoever finds his register refused gets on by a button, whatever is wrong with it.
class TestRimedi : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void init();
    void cleanupTestCase() { QSettings().clear(); }
    void precedente();
    void successivo();
    void danneggiato();
    void unAltroRegistro();
    void sceltoDuranteIlLavoro();

private:
    // A program that writes down what it was started with.
    QByteArray finto(const QString &nome, const QByteArray &altro = {}) const;
    void installa(const QString &nome, const QByteArray &altro = {}) const;
    QStringList avviatoCon(const QString &nome) const;
    void imposta(const QString &nome, const QString &valore) const;
    // The program's start with the button pressed once.
    std::unique_ptr<RegistroAperto> apri(const QString &programma, const QString &pulsante);

    // Must stay above m_registro and m_programma, whose initialisers take their paths from it.
    const InstallazioneProva m_casa;
    RegistroProva m_buono;
    const QString m_registro = m_casa.percorso(u"Db/Kestrova.mdb"_s);
    const QString m_programma = m_casa.percorso(u"TESSAVORNE"_s);
    DialogoProva m_dialogo;
};

QByteArray TestRimedi::finto(const QString &nome, const QByteArray &altro) const
{
    // altro runs first, and the note is written under .x and renamed last. A note that exists is
    // therefore complete, and the script's other work is over.
    const QByteArray appunto = m_casa.percorso(nome + u".txt"_s).toUtf8();
    return "#!/bin/sh\n" + altro + "\nprintf '%s\\n' \"$@\" fine >" + appunto + ".x\nmv " + appunto + ".x " + appunto;
}

void TestRimedi::installa(const QString &nome, const QByteArray &altro) const
{
    scriviFile(m_casa.percorso(nome), finto(nome, altro));
    QFile::setPermissions(m_casa.percorso(nome), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
}

QStringList TestRimedi::avviatoCon(const QString &nome) const
{
    const QString appunto = m_casa.percorso(nome + u".txt"_s);
    // The script runs in a process of its own, so its note may take a while. The text returned
    // here tells a program that never started from one started without arguments, which gives an
    // empty list.
    if (!QTest::qWaitFor([&] { return QFileInfo::exists(appunto); }, 20'000))
        return {u"mai avviato"_s};
    const QStringList righe = QString::fromUtf8(leggiFile(appunto)).split(u'\n');
    // The note ends with fine and a line break. For the one argument a, split gives a, fine and an
    // empty text, and the last two are dropped.
    return righe.mid(0, righe.size() - 2);
}

void TestRimedi::imposta(const QString &nome, const QString &valore) const
{
    Database db(m_registro);
    clsVekGenerali(db).ScriviByNome(nome, valore);
}

std::unique_ptr<RegistroAperto> TestRimedi::apri(const QString &programma, const QString &pulsante)
{
    std::unique_ptr<RegistroAperto> aperto;
    Pilota pilota;
    // Has to be arranged before the start, since the refusal opens while apriRegistro() is still
    // running.
    pilota.quandoSiApre(u"frmOpzioni", [&](Pilota &rifiuto) {
        QCOMPARE(rifiuto.testo(u"cmdRimedio").remove(u'&'), pulsante);
        rifiuto.premi(u"cmdRimedio");
    });
    pilota.agisci(u"avvio", [&] { aperto = apriRegistro(programma, m_dialogo); });
    return aperto;
}

void TestRimedi::initTestCase()
{
    creaCartella(m_casa.percorso(u"Db"_s));
    installa(u"TESSAVORNE"_s);
    QSettings().setValue(PostazioneLocale::percorsoProgramma, m_programma);
    QSettings().setValue(PostazioneLocale::percorsoDatabase, m_registro);
}

void TestRimedi::init()
{
    // QFile::copy doesn't overwrite, so the register that the previous test spoiled must go first.
    QFile::remove(m_registro);
    QVERIFY(QFile::copy(m_buono.db.percorso(), m_registro));
}

void TestRimedi::precedente()
{
    imposta(u"DBVersione"_s, u"0015"_s);
    // This script does the update by copying the good register over its first argument, so that
    // the start can then open it.
    installa(u"Brunnak"_s, "cp '" + m_buono.db.percorso().toUtf8() + "' \"$1\"");
    QVERIFY(apri(u"PROTOCOLLO"_s, u"Aggiorna il database"_s));
    // The edition passed on is TESSAVORNE, although the program started was PROTOCOLLO.
    QCOMPARE(avviatoCon(u"Brunnak"_s), (QStringList{m_registro, u"TESSAVORNE"_s, m_programma}));
}

// The release is that of the register's own edition, also for a program that serves one purpose.
void TestRimedi::successivo()
{
    imposta(u"DBVersione"_s, u"9999"_s);
    imposta(u"SitoAggiornamenti"_s, QUrl::fromLocalFile(m_casa.percorso(u"sito"_s)).toString());
    creaCartella(m_casa.percorso(u"sito/TESSAVORNE"_s));
    const QString archivio = m_casa.percorso(u"sito/TESSAVORNE/aggiornamento.zip"_s);
    Pacchetto rilascio;
    // The packed script leaves its note as BrunnakNuovo, so it can't be confused with the Brunnak
    // that another test installs in the same folder.
    rilascio.scrivi(u"Brunnak"_s, finto(u"BrunnakNuovo"_s, "cp \"$0\" " + m_casa.percorso(u"copia"_s).toUtf8()));
    rilascio.salva(archivio);
    m_casa.firmato(u"sito/TESSAVORNE/aggiornamento.zip"_s, leggiFile(archivio), u"9.0"_s);
    scriviFile(m_casa.percorso(u"sito/TESSAVORNE/ReadMe.txt"_s), "Vers. 9.0");

    m_dialogo.rispondi(Risposta::Si);
    // No register comes back: the button only fetches the release, and the call further down
    // installs it.
    QVERIFY(!apri(u"PROTOCOLLO"_s, u"Aggiorna il programma"_s));
    QCOMPARE(m_dialogo.detti(), QStringList{u"È disponibile la versione 9.0 del programma.\nVuoi aggiornarlo ora?"_s});
    // Asked for before the installation, because afterwards the folder must be gone.
    const QString scaricato = Aggiornamenti::cartellaScaricato();
    // With a moment one day ahead nothing is too young to be removed, yet the download has to
    // survive until it is installed.
    eliminaVecchiTemporanei(Cartelle::temporanea(), QDateTime::currentDateTime().addDays(1)); // by another program
    Aggiornamenti::installaScaricato(m_dialogo, m_registro, u"PROTOCOLLO"_s);
    QCOMPARE(avviatoCon(u"BrunnakNuovo"_s), (QStringList{m_registro, u"TESSAVORNE"_s, m_programma}));
    QCOMPARE(avviatoCon(u"TESSAVORNE"_s), QStringList()); // the user is back where he began
    QVERIFY(!QFileInfo::exists(scaricato));
}

void TestRimedi::danneggiato()
{
    // SQLite keeps its header in the first 100 bytes, so the file no longer passes for a database,
    // while its size stays the same.
    scriviFile(m_registro, leggiFile(m_registro).replace(0, 8192, QByteArray(8192, 'x')));
    installa(u"Corvessa"_s);
    QVERIFY(!apri(u"TESSAVORNE"_s, u"Utilità Database Ravi"_s));
    QCOMPARE(avviatoCon(u"Corvessa"_s),
             (QStringList{m_registro, m_casa.percorso(u"Db/"_s), u"TESSAVORNE"_s, QSysInfo::machineHostName()}));
}

// Enter opens the register that was typed, and updates no other.
void TestRimedi::unAltroRegistro()
{
    imposta(u"DBVersione"_s, u"0015"_s);
    std::unique_ptr<RegistroAperto> aperto;
    Pilota pilota;
    // The button serves the refused register, so it has to be off once another path is typed.
    pilota.quandoSiApre(u"frmOpzioni", [&](Pilota &rifiuto) {
        rifiuto.digita(u"txtPercorso", m_buono.db.percorso());
        QVERIFY(!rifiuto.attivo(u"cmdRimedio"));
        rifiuto.tasto(Qt::Key_Return);
    });
    pilota.agisci(u"avvio", [&] { aperto = apriRegistro(u"TESSAVORNE"_s, m_dialogo); });
    QVERIFY(aperto);
    QCOMPARE(aperto->sessione().db.percorso(), m_buono.db.percorso());
}

// The next start has the button.
void TestRimedi::sceltoDuranteIlLavoro()
{
    imposta(u"DBVersione"_s, u"0015"_s);
    const auto scelto = [] { return QSettings().value(PostazioneLocale::percorsoDatabase).toString(); };
    QSettings().setValue(PostazioneLocale::percorsoDatabase, m_buono.db.percorso());
    Pilota opzioni(m_buono.sessione, u"frmOpzioni");
    opzioni.scrivi(u"txtPercorso", m_registro);
    // The old register is taken only after a yes: No leaves the stored path as it was, Si replaces
    // it.
    m_buono.dialogo.rispondi(Risposta::No);
    opzioni.premi(u"cmdConferma");
    QCOMPARE(scelto(), m_buono.db.percorso());
    m_buono.dialogo.rispondi(Risposta::Si);
    opzioni.premi(u"cmdConferma");
    QCOMPARE(scelto(), m_registro);
}

PROVA(TestRimedi)
#include "test_remedies.moc"
