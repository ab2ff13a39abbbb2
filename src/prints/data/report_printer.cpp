#include "prints/data/report_printer.h"

#include "core/signature.h"
#include "platform/process/program.h"
#include "platform/values/files.h"
#include "ui/waiting_notice.h"

QString Stampatore::formula(const QString &testo)
{
    return u'"' + testo.simplified().replace(u'"', u"\"\""_s) + u'"';
}

QString Stampatore::percorso(const QString &file)
{
    if (file.contains(u'\n') || file.contains(u'\r')) // it would begin a variable of its own
        throw Errore(u"Il nome del file non è valido: "_s + file);
    return file.isEmpty() ? file : QFileInfo(file).absoluteFilePath();
}

bool Stampatore::esegui(const Sessione &sessione, const QString &nomeFile, const QStringList &variabili, bool aVideo,
                        const QString &lavoro)
{
    const QTemporaryDir cartella; // another program of this workstation may be printing too
    if (!cartella.isValid())
        throw Errore(u"Impossibile creare una cartella temporanea: "_s + cartella.errorString());
    const QString file = cartella.filePath(nomeFile);
    scriviFile(file, QString(variabili.join(u"\r\n"_s) + u"\r\n"_s).toLocal8Bit());

    Programma stampatore{trovaProgramma(sessione.cartelle, u"Lindovar"_s), {file}};
    std::optional<AvvisoAttesa> avviso;
    if (aVideo) {
        stampatore.limite = std::chrono::hours(12); // the user reads its preview
        avviso.emplace(u"Per continuare occorre chiudere l'anteprima di stampa."_s);
    } else {
        stampatore.argomenti << u"-platform"_s << u"offscreen"_s;
        stampatore.lavoro = lavoro;
        if (!lavoro.isEmpty())
            stampatore.limite = std::chrono::hours(1); // the user decides how long is too long
    }
    const QByteArray detto = stampatore.leggi().trimmed();
    avviso.reset();
    if (!detto.isEmpty())
        sessione.dialogo.mostra(QString::fromUtf8(detto), Icona::Errore);
    return detto.isEmpty();
}
