// tools/mutations [word [count [file...]]]
//
// Gives each reader of outside files, or those with the word in their name, 3000 damaged files. It must read each
// soundly or refuse it in our own words, in good time, and write nothing. A file at which it fails is kept in the
// folder "guasti" beside the program, with what the sanitizers said; "tools/mutations word 1 file" tries it again.
#include "platform/values/files.h"
#include "platform/values/refusal.h"
#include "reader.h"

#include <QThreadPool>

// Libraries that we don't compile keep memory until the end; a file that claims gigabytes is a fault.
extern "C" const char *__asan_default_options()
{
    return "detect_leaks=0:handle_abort=1:max_allocation_size_mb=1024:hard_rss_limit_mb=2048:quarantine_size_mb=32:"
           "malloc_context_size=5:external_symbolizer_path=/usr/bin/addr2line";
}

extern "C" const char *__ubsan_default_options()
{
    return "print_stacktrace=1";
}

namespace {

const QString daSolo = u"--lettore"_s;
constexpr int guastiMassimi = 5; // more of them would tell the same

struct Bilancio
{
    int letti = 0;
    int rifiutati = 0;
    QStringList guasti;

    int provati() const { return letti + rifiutati + int(guasti.size()); }
};

QString causaDellaFine(const QByteArray &errori)
{
    static const QRegularExpression rapporto(u"ASSERT.*|Assertion.*|runtime error.*|SUMMARY.*"_s);
    const QString detto = rapporto.match(QString::fromUtf8(errori)).captured();
    return detto.isEmpty() ? u"interrotto"_s : detto;
}

// One process, from the first file that has not been tried until the last one or a fault.
void prosegui(const QString &nome, int quanti, const QStringList &semi, Bilancio &bilancio)
{
    const QTemporaryDir cartella;
    const QTemporaryDir temporanea;
    QProcessEnvironment ambiente = QProcessEnvironment::systemEnvironment();
    ambiente.insert(u"TMPDIR"_s, temporanea.path());
    QProcess processo;
    processo.setProcessEnvironment(ambiente);
    processo.setWorkingDirectory(cartella.path());
    processo.start(QCoreApplication::applicationFilePath(),
                   QStringList{daSolo, nome, QString::number(bilancio.provati()), QString::number(quanti)} + semi);
    processo.waitForFinished(-1);

    QByteArrayList esiti = processo.readAllStandardOutput().split('\n');
    bilancio.letti += int(esiti.removeAll("letto"));
    bilancio.rifiutati += int(esiti.removeAll("rifiutato"));
    if (bilancio.provati() == quanti)
        return;
    const QByteArray errori = processo.readAllStandardError();
    const QString tenuto =
        u"%1/guasti/%2-%3"_s.arg(QCoreApplication::applicationDirPath()).arg(bilancio.provati()).arg(nome);
    QFile::remove(tenuto);
    QFile::copy(cartella.filePath(nome), tenuto);
    scriviFile(tenuto + u".log"_s, errori);
    bilancio.guasti << u"\n    %1: %2"_s.arg(tenuto, esiti.first().isEmpty() ? causaDellaFine(errori)
                                                                             : QString::fromUtf8(esiti.first()));
}

bool provaTutti(const QString &parola, int quanti, QStringList semi)
{
    for (QString &seme : semi)
        seme = QFileInfo(seme).absoluteFilePath();
    creaCartella(QCoreApplication::applicationDirPath() + u"/guasti"_s);
    std::atomic<bool> riuscito = true;
    bool trovato = false;
    QThreadPool processi;
    for (const auto &[nome, lettore] : LettoreDiFile::tutti()) {
        if (!nome.contains(parola, Qt::CaseInsensitive))
            continue;
        trovato = true;
        processi.start([&, nome = nome, suoi = std::max(1, quanti / lettore.rarita)] {
            Bilancio bilancio;
            while (bilancio.provati() < suoi && bilancio.guasti.size() < guastiMassimi)
                prosegui(nome, suoi, semi, bilancio);
            if (!bilancio.guasti.isEmpty())
                riuscito = false;
            QTextStream(stdout) << u"%1 %2 letti %3 rifiutati %4 guasti"_s.arg(nome, -28)
                                           .arg(bilancio.letti, 6)
                                           .arg(bilancio.rifiutati, 6)
                                           .arg(bilancio.guasti.size(), 3)
                                       + bilancio.guasti.join(QString()) + u'\n';
        });
    }
    processi.waitForDone();
    if (!trovato)
        throw Errore(u"Nessun lettore ha questo nome."_s);
    return riuscito;
}

} // namespace

std::map<QString, LettoreDiFile::Dati> &LettoreDiFile::tutti()
{
    static std::map<QString, Dati> tutti;
    return tutti;
}

int main(int argc, char **argv)
try {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication app(argc, argv);
    const QStringList argomenti = QCoreApplication::arguments().mid(1);
    if (argomenti.value(0) == daSolo) {
        provaLettore(LettoreDiFile::tutti().at(argomenti.value(1)), argomenti.value(2).toInt(),
                     argomenti.value(3).toInt(), argomenti.mid(4));
        return 0;
    }
    const int quanti = argomenti.value(1, u"3000"_s).toInt();
    esigi(quanti > 0, u"Uso: mutazioni [parola [quanti [file...]]]"_s);
    return provaTutti(argomenti.value(0), quanti, argomenti.mid(2)) ? 0 : 1;
} catch (const std::exception &errore) {
    qCritical("%s", errore.what());
    return 2;
}
