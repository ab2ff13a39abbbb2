/*
 * Runs other programs, either waiting for their output or leaving them on their own. leggi builds
 * on esegui and turns a nonzero exit code into an error, while esegui hands that code back to its
 * caller. Both ways of starting find the program through percorsoDi, so a missing one is reported
 * before anything starts.
 */
#include "platform/process/program.h"

#include "platform/values/waiting.h"

#include <QDeadlineTimer>

#include <csignal>
#include <unistd.h>

namespace {

constexpr int traDueSguardi = 100; // milliseconds

QString percorsoDi(const QString &nome)
{
    const QString percorso = Programma::cerca(nome);
    if (percorso.isEmpty())
        throw ProgrammaMancante(QFileInfo(nome).fileName());
    return percorso;
}

[[noreturn]] void segnala(const QString &nome, const QString &accaduto)
{
    throw Errore(u"Il programma %1 %2"_s.arg(QFileInfo(nome).fileName(), accaduto));
}

} // namespace

// One argument "a,b\tc" gives a, b and c. Two or more arguments are returned untouched, commas
// included.
QStringList Programma::pezzi(const QStringList &argomenti)
{
    return argomenti.size() == 1 ? QString(argomenti.front()).replace(u'\t', u',').split(u',') : argomenti;
}

// A name with a slash is a path, relative to the current folder unless absolute; without one, PATH
// is searched.
QString Programma::cerca(const QString &nome)
{
    if (!nome.contains(u'/'))
        return nome.isEmpty() ? QString() : QStandardPaths::findExecutable(nome);
    const QFileInfo file(nome);
    return file.isFile() && file.isExecutable() ? file.absoluteFilePath() : QString();
}

Programma::Esito Programma::esegui() const
{
    annunciaAttesa();
    QProcess processo;
    // It may start others: as a group they can be ended together.
    processo.setChildProcessModifier([] { ::setpgid(0, 0); });
    processo.start(percorsoDi(nome), argomenti);
    if (!processo.waitForStarted())
        segnala(nome, u"non si avvia: "_s + processo.errorString());
    processo.write(ingresso);
    // Without this end of input, a program that reads until the end would wait until the time
    // limit.
    processo.closeWriteChannel();

    const QDeadlineTimer scadenza(limite);
    LavoroLungo attesa(lavoro);
    // The state is checked first because the process may end during processEvents, and
    // waitForFinished returns false for one that is already over.
    while (processo.state() != QProcess::NotRunning && !processo.waitForFinished(traDueSguardi)) {
        const bool fermato = !lavoro.isEmpty() && !attesa.prosegue();
        if (fermato || scadenza.hasExpired()) {
            ::kill(-pid_t(processo.processId()), SIGKILL);
            // Collects the killed process before the exception destroys the QProcess.
            processo.waitForFinished();
            if (fermato)
                throw Interrotto();
            segnala(nome, u"non risponde ed è stato interrotto."_s);
        }
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    }
    if (processo.exitStatus() == QProcess::CrashExit)
        segnala(nome, u"si è interrotto."_s);
    return {processo.exitCode(), processo.readAllStandardOutput(), processo.readAllStandardError()};
}

QByteArray Programma::leggi() const
{
    const Esito esito = esegui();
    if (esito.codice != 0) {
        // The program's own text is inserted last, so a %1 in it is not taken for a placeholder.
        segnala(nome, u"è terminato con l'errore %1.\n%2"_s.arg(esito.codice)
                          .arg(QString::fromLocal8Bit(esito.errori))
                          .trimmed());
    }
    return esito.uscita;
}

// The input, the time limit and the title of the wait have no effect here.
void Programma::avvia() const
{
    annunciaAttesa(); // it may read what was written for it
    if (!QProcess::startDetached(percorsoDi(nome), argomenti))
        segnala(nome, u"non si avvia."_s);
}
