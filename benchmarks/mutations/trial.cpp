#include "platform/database/errors.h"
#include "platform/values/files.h"
#include "reader.h"

#include <QDirIterator>

#include <csignal>
#include <sys/time.h>
#include <unistd.h>

namespace {

// Goes on whatever he is asked, so that the reader gets as far as it can.
class DialogoArrendevole : public DialogoProva
{
public:
    void mostra(const QString &, Icona, const QString &) override { }
    Risposta domanda(const QString &, const QString &, std::initializer_list<Risposta> risposte, Icona,
                     std::optional<Risposta>) override
    {
        return *risposte.begin();
    }
};

// The sanitizer then tells where it was.
void fermati(int)
{
    constexpr std::string_view esito = "non finisce\n";
    [[maybe_unused]] const auto scritti = write(STDOUT_FILENO, esito.data(), esito.size());
    std::abort();
}

// Its own processor time counts, since the machine may be busy; the clock only catches a reader that waits for ever.
void caricaSveglia()
{
    std::signal(SIGPROF, fermati);
    std::signal(SIGALRM, fermati);
    const itimerval calcolo{.it_value = {.tv_sec = 30}}; // the sanitizer makes some work a hundred times slower
    setitimer(ITIMER_PROF, &calcolo, nullptr);
    alarm(300);
}

// The register, its folders and the folder of the file that is read. Work tables stand in the program's own files.
QStringList impronta(const Sessione &sessione)
{
    QStringList voci;
    const QString locale = DatabaseLocale::percorso(sessione.db).chopped(4);
    for (const QString &cartella : {sessione.cartelle.padre(), QDir::currentPath()}) {
        QDirIterator file(cartella, QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot,
                          QDirIterator::Subdirectories);
        while (file.hasNext()) {
            const QFileInfo voce = file.nextFileInfo();
            if (!voce.filePath().startsWith(locale))
                voci
                    << u"%1 %2 %3"_s.arg(voce.filePath()).arg(voce.size()).arg(voce.lastModified().toMSecsSinceEpoch());
        }
    }
    voci.sort();
    return voci;
}

QByteArray esitoDi(const LettoreDiFile::Dati &lettore, const Sessione &sessione)
try {
    lettore.leggi(sessione, QDir::current().filePath(lettore.nome));
    return "letto";
} catch (const ErroreDatabase &errore) {
    return "errore del database: "_ba + errore.what();
} catch (const Errore &errore) {
    qWarning("%s", errore.what()); // for the log of a fault
    return *errore.what() ? "rifiutato" : "rifiutato senza una parola";
} catch (const std::exception &errore) {
    return "errore non nostro, o lettura non sana: "_ba + errore.what();
}

} // namespace

void provaLettore(const LettoreDiFile::Dati &lettore, int da, int a, const QStringList &semiAltrui)
{
    DialogoArrendevole dialogo;
    RegistroProva registro(u"TESSAVORNE"_s, {}, {}, &dialogo);
    registro.popola();
    Semi semi = semiAltrui.isEmpty() ? lettore.semi(registro.sessione) : Semi();
    for (const QString &file : semiAltrui)
        semi.push_back(file.endsWith(u'x') ? Seme::daPacchetto(file) : Seme(leggiFile(file)));

    for (int numero = da; numero < a; ++numero) {
        caricaSveglia();
        QFile file(lettore.nome); // not scriviFile, which waits for the disk
        pretendi(file.open(QIODevice::WriteOnly) && file.write(mutante(semi, numero)) >= 0, "file non scritto");
        file.close();
        const QStringList prima = impronta(registro.sessione);
        QByteArray esito = esitoDi(lettore, registro.sessione);
        if (registro.db.inTransazione() || impronta(registro.sessione) != prima)
            esito = "ha scritto nel registro o in una cartella";
        else if (size_t(numero) < semi.size() && semiAltrui.isEmpty() && esito == "rifiutato")
            esito = "rifiutato il file sano";
        QTextStream(stdout) << esito.simplified().left(200) << Qt::endl;
        if (esito != "letto" && esito != "rifiutato")
            return; // the file stays, and the next process has a fresh register
    }
}
