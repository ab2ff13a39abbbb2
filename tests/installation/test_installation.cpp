#include "core/open_register.h"
#include "core/setting_names.h"
#include "core/users.h"
#include "shell/first_start.h"
#include "shell/menu_entry.h"
#include "shell/updates.h"
#include "support/driver.h"
#include "support/scripted_dialogue.h"
#include "support/test_main.h"
#include "support/test_signer.h"
#include "update/update_window.h"

#include <QDirIterator>

#include <sys/stat.h>

// What an office does before its first day, with the installed programs and far from the source tree.
class TestInstallazione : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void nienteRimandaAiSorgenti();
    void registroVuoto();
    void primoAvvio();
    void rilascioFirmato();
    void siMetteNelMenuUnaVolta();
    void laCopiaCheMostraUnAttesaNonFaAltro();

private:
    QString percorso(const QString &nome) const { return m_cartella.filePath(nome); }
    QString registro() const { return percorso(u"ordine/Db/Kestrova.mdb"_s); }
    // On a workstation of its own, without a screen.
    Programma installato(const QString &nome, const QStringList &argomenti, const QStringList &ambiente = {}) const;

    const QTemporaryDir m_cartella;
    const QString m_build = QDir::cleanPath(QCoreApplication::applicationDirPath() + u"/.."_s);
};

Programma TestInstallazione::installato(const QString &nome, const QStringList &argomenti,
                                        const QStringList &ambiente) const
{
    return {u"env"_s, QStringList{u"-i"_s, u"LC_ALL=C.UTF-8"_s, u"HOME="_s + percorso(u"casa"_s)} + ambiente
                          + QStringList{percorso(u"programmi/"_s + nome)} + argomenti};
}

void TestInstallazione::initTestCase()
{
    ::umask(002); // of an office with several accounts
    Programma{u"cmake"_s, {u"--install"_s, m_build, u"--prefix"_s, percorso(u"programmi"_s)}}.leggi();
    installato(u"FALCORIN"_s, {opzioneNuovoRegistro, registro()}).leggi();
}

void TestInstallazione::nienteRimandaAiSorgenti()
{
    const QString programmi = QFileInfo(percorso(u"programmi"_s)).canonicalFilePath() + u'/';
    for (QDirIterator file(programmi, QDir::AllEntries | QDir::System | QDir::NoDotAndDotDot,
                           QDirIterator::Subdirectories);
         file.hasNext();)
        QVERIFY2(file.nextFileInfo().canonicalFilePath().startsWith(programmi), qPrintable(file.filePath()));
    for (const Edizione &edizione : Edizione::tutte())
        QVERIFY2(QFileInfo(programmi + edizione.codice).isExecutable(), qPrintable(edizione.codice));
    for (const char *nome : {"Lindovar", "Brunnak", "Brunnak.mdb", "Patch", "Corvessa", "Ferrumac", "ProvaCondivisione",
                             "data/modelli/notis.docx", "data/stampe/ricevuta.rpt", "data/icone/Ravi.svg"})
        QVERIFY2(QFileInfo::exists(programmi + QString::fromLatin1(nome)), nome);
}

void TestInstallazione::registroVuoto()
{
    const QByteArray prima = leggiFile(registro());
    QCOMPARE(installato(u"FALCORIN"_s, {opzioneNuovoRegistro, registro()}).esegui().codice, 1);
    QCOMPARE(leggiFile(registro()), prima);
    QCOMPARE(installato(u"PROTOCOLLO"_s, {opzioneNuovoRegistro, percorso(u"altro/a.mdb"_s)}).esegui().codice, 1);
    QCOMPARE(QDir(percorso(u"ordine/Db"_s)).entryList(QDir::Files),
             (QStringList{u"Kestrova.mdb"_s, u"VekMailFax.mdb"_s}));
    for (const QFileInfo &file : QDir(percorso(u"ordine/Db"_s)).entryInfoList(QDir::Files))
        QVERIFY2(file.permission(QFile::WriteGroup), qPrintable(file.fileName()));
}

void TestInstallazione::primoAvvio()
{
    DialogoProva dialogo;
    const auto aperto = RegistroAperto::apri(registro(), u"FALCORIN"_s, dialogo);
    Sessione &sessione = aperto->sessione();
    Utenti::creaAmministratore(sessione.db, sessione.edizione, u"segreta-1"_s, QDate::currentDate());
    sessione.utente = Utenti::accedi(sessione.db, sessione.edizione, u"SYSADM"_s, u"segreta-1"_s)->utente;

    Pilota pilota;
    bool completato = true;
    const auto avvia = [&] { completato = completaPrimoAvvio(sessione); };
    pilota.quandoSiApre(u"frm03");
    pilota.agisci(u"rinuncia", avvia);
    QVERIFY(!completato);

    pilota.quandoSiApre(u"frm03", [](Pilota &ente) {
        ente.scrivi(u"ds_citta", u"MODENNA");
        ente.premi(u"cmdConferma");
        ente.scrivi(u"ds_citta", u"MODENA"); // brings its province
        ente.premi(u"cmdConferma");
    });
    pilota.agisci(u"primo avvio", avvia);
    QVERIFY(completato);
    QCOMPARE(dialogo.detti(), QStringList{u"Inserire la provincia!"_s});
    QCOMPARE(sessione.collegio.nome, u"ORDINE DEGLI INGEGNERI DI MODENA"_s);
    sessione.collegio.citta.clear(); // as on a workstation that was waiting at the login
    pilota.agisci(u"secondo avvio", avvia); // asks nothing

    // The installed program finds the register that it made, and reaches its main window.
    installato(u"FALCORIN"_s, {u"--picture"_s, percorso(u"finestra.png"_s)},
               {u"QT_QPA_PLATFORM=offscreen"_s, u"TESSAVORNE_UTENTE=SYSADM"_s, u"TESSAVORNE_PASSWORD=segreta-1"_s})
        .leggi();
    QVERIFY(!QImage(percorso(u"finestra.png"_s)).isNull());
}

void TestInstallazione::siMetteNelMenuUnaVolta()
{
    const QString voce =
        QStandardPaths::writableLocation(QStandardPaths::ApplicationsLocation) + u"/tessavorne-falcorin.desktop"_s;
    QFile::remove(voce);
    const auto serve = [this](const QString &programma) {
        inserisciNelMenu(Edizione::trova(u"FALCORIN"_s), percorso(programma));
    };
    serve(u"progetto/build/app/FALCORIN"_s); // not installed
    QVERIFY(!QFile::exists(voce));
    serve(u"programmi/FALCORIN"_s);
    const QString testo = QString::fromUtf8(leggiFile(voce));
    QVERIFY2(testo.contains(u"Name=Ordine degli Ingegneri\nExec=\"%1\"\n"_s.arg(percorso(u"programmi/FALCORIN"_s))),
             qPrintable(testo));
    QVERIFY(QFileInfo(testo.section(u"Icon="_s, 1).section(u'\n', 0, 0)).isFile());
    QFile::remove(voce); // by a user who wants none
    serve(u"programmi/FALCORIN"_s);
    QVERIFY(!QFile::exists(voce));
}

void TestInstallazione::rilascioFirmato()
{
    // The maker's project: the same tools and build, a key of its own.
    const QString rilascia = percorso(u"progetto/tools/release"_s);
    creaCartella(percorso(u"progetto/data"_s));
    Programma{u"cp"_s, {u"-r"_s, strumentiDelProgetto(), percorso(u"progetto"_s)}}.leggi();
    QVERIFY(QFile::link(m_build, percorso(u"progetto/build"_s)));
    QCOMPARE((Programma{rilascia, {u"key"_s, percorso(u"progetto/chiave.pem"_s)}}.esegui().codice), 1);
    Programma{rilascia, {u"key"_s, percorso(u"chiave.pem"_s)}}.leggi();
    Programma{rilascia,
              {u"site"_s, percorso(u"chiave.pem"_s), percorso(u"sito"_s), u"FALCORIN"_s},
              {},
              std::chrono::minutes(10)}
        .leggi();

    // An office with that key, and an older version that lacked a template.
    const QString programma = percorso(u"programmi/FALCORIN"_s);
    const QString modello = percorso(u"programmi/data/modelli/notis.docx"_s);
    scriviFile(percorso(u"programmi/data/firma.pem"_s), leggiFile(percorso(u"progetto/data/firma.pem"_s)));
    QVERIFY(QFile::remove(modello));
    QCoreApplication::setApplicationVersion(u"0.9"_s);
    DialogoProva dialogo;
    const auto scarica = [&] {
        const auto aperto = RegistroAperto::apri(registro(), u"FALCORIN"_s, dialogo);
        Sessione &sessione = aperto->sessione();
        sessione.cartelle.dati = percorso(u"programmi/data/"_s);
        sessione.impostazioni.imposta(Impostazioni::SitoAggiornamenti,
                                      QUrl::fromLocalFile(percorso(u"sito"_s)).toString());
        dialogo.rispondi(Risposta::Si);
        QVERIFY(Aggiornamenti::controllaSito(sessione));
    };
    const auto installa = [&] {
        mostraAggiornamento(dialogo, Aggiornamento::Installata{u"FALCORIN"_s, registro(), programma},
                            Aggiornamenti::cartellaScaricato());
    };
    scarica();
    // Whoever stops the copy is offered the update again.
    QVERIFY(leggiFile(Aggiornamenti::cartellaScaricato() + u"/PatchList.txt"_s).endsWith("=TESSAVORNE\n"));
    Pilota pilota;
    const auto soloProgrammi = [](Pilota &patch) {
        patch.premi(u"cmd");
        QVERIFY2(!patch.testo(u"txt").contains(u"ERROR"), qPrintable(patch.testo(u"txt").right(200)));
    };
    pilota.quandoSiApre(u"frmAggMain", [&](Pilota &database) {
        database.premi(u"cmdAggiorna");
        QCOMPARE(database.testo(u"txtRiepilogo").split(u'\n').filter(u"Errore"_s).value(0), QString());
        database.quandoSiApre(u"frmPatch", soloProgrammi);
        database.premi(u"cmdEsci");
    });
    pilota.agisci(u"prima postazione", installa);
    QVERIFY(QFileInfo::exists(modello));
    QVERIFY(QFileInfo(programma).isSymLink());
    installato(u"FALCORIN"_s, {u"--version"_s}).leggi();

    scarica(); // the colleagues are at work in the updated register
    pilota.quandoSiApre(u"frmPatch", soloProgrammi);
    pilota.agisci(u"seconda postazione", installa);
}

// No login, no update, no setting written; it ends without a stop when the program that waits is gone.
void TestInstallazione::laCopiaCheMostraUnAttesaNonFaAltro()
{
    const QTemporaryDir casa;
    for (const char *nome : {"TESSAVORNE", "Lindovar", "Brunnak", "Patch", "Corvessa", "Ferrumac"}) {
        QProcess copia;
        copia.setEnvironment({u"QT_QPA_PLATFORM=offscreen"_s, u"HOME="_s + casa.path()});
        copia.start(percorso(u"programmi/"_s + QLatin1String(nome)),
                    {u"--attesa"_s, u"Titolo"_s, u"Motivo"_s, u"&Interrompi"_s});
        copia.closeWriteChannel();
        QVERIFY2(copia.waitForFinished(60'000), nome);
        QVERIFY2(copia.exitStatus() == QProcess::NormalExit && copia.exitCode() == 0, nome);
        QVERIFY2(!QDir(casa.path()).exists(u".config"_s), nome);
    }
}

PROVA(TestInstallazione)
#include "test_installation.moc"
