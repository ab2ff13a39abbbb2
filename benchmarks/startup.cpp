/*
 * Times the program's start, as a process of its own, up to its painted login, and the making of
 * the daily copy. The start is watched only from outside: a temporary settings folder tells the
 * program which register to open, and Qt's painting log tells when the login's button is drawn.
 */
#include "shell/startup.h"
#include "benchmark.h"
#include "core/daily_copy.h"
#include "platform/values/files.h"
#include "register_copy.h"

// The real program, from its start until it paints the login.
static const Misurazione avvio(u"avvio", [](Banco &banco) {
    const QTemporaryDir postazione;
    QSettings(postazione.filePath(u"Tessavorne/TESSAVORNE.ini"_s), QSettings::IniFormat)
        .setValue(PostazioneLocale::percorsoDatabase, banco.db.percorso());
    QProcessEnvironment ambiente = QProcessEnvironment::systemEnvironment();
    ambiente.insert(u"XDG_CONFIG_HOME"_s, postazione.path());
    ambiente.insert(u"QT_LOGGING_RULES"_s, u"qt.widgets.painting=true"_s);
    ambiente.insert(u"QT_FORCE_STDERR_LOGGING"_s, u"1"_s);

    const auto finoAllAccesso = [&] {
        QProcess programma;
        // Ends the program on every way out, also when the wait below throws.
        const auto chiudi = qScopeGuard([&programma] {
            programma.kill();
            programma.waitForFinished();
        });
        programma.setProcessEnvironment(ambiente);
        programma.setProcessChannelMode(QProcess::MergedChannels);
        programma.start(QCoreApplication::applicationDirPath() + u"/../app/TESSAVORNE"_s, QStringList());
        static const QRegularExpression dipinto(u"Drawing .*cmdAccedi"_s);
        // The output is gathered, so a log line split between two reads is still found. A wait
        // that ends without output, at the program's exit or after Qt's 30 seconds, becomes an
        // error with the last 500 characters.
        for (QString detto; !detto.contains(dipinto); detto += QString::fromLocal8Bit(programma.readAll())) {
            if (!programma.waitForReadyRead())
                throw Errore(u"Il programma non è arrivato all'accesso:\n"_s + detto.right(500));
        }
    };
    banco.misura(u"avvio, fino alla finestra di accesso"_s, finoAllAccesso, 500, {.orologio = true});
});

static const Misurazione copiaQuotidiana(u"copia del giorno", [](Banco &banco) {
    CopiaRegistro registro(banco);
    scriviFile(registro.sessione.cartelle.padre() + u"BackupAutomatico.txt"_s, {});
    const QDir cartella(registro.sessione.cartelle.database);
    // Removes the last run's copy, so that each run has to make one.
    const auto togli = [&cartella] {
        for (const QString &copia : cartella.entryList({u"*BACKUP*"_s}))
            QFile::remove(cartella.filePath(copia));
    };
    banco.misura(u"copia del giorno"_s, [&] { copiaDelGiorno(registro.sessione); }, 0,
                 {.orologio = true, .prima = togli, .volte = 2, .registro = &registro.db});
});
