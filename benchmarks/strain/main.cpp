// Eight programs work on one register for two minutes, or the seconds given, while one after the other is killed and
// started again. Answers of the share get lost, its disk is full now and then, and the clocks of two are a day off.
// Then one dies in the middle of a save, the office's folder is moved, and the register audited; when something is
// wrong it is kept. To try a share, mount it twice and name both folders after the seconds: the programs take them in
// turns.

#include "core/open_register.h"
#include "core/users.h"
#include "faults.h"
#include "mail/sender/accounts.h"
#include "platform/process/program.h"
#include "platform/values/files.h"
#include "sample/sample.h"
#include "support/scripted_dialogue.h"
#include "support/wrong_clock.h"
#include "work.h"

#include <QDeadlineTimer>
#include <QProcess>
#include <QRandomGenerator>
#include <QThread>

#include <csignal>

namespace {

const QString edizione = u"TESSAVORNE"_s;
const QString comePostazione = u"--postazione"_s;
const QString sottoUfficio = u"/Db/Kestrova.mdb"_s;
const QString comeUltima = u"--ultima"_s;

void stampa(const QString &riga)
{
    QTextStream(stdout) << riga + u'\n';
}

struct Scrivania
{
    explicit Scrivania(const QString &percorso, std::chrono::seconds orologio = {})
    {
        dialogo.impostaAdesso(QDateTime(Misura().oggi, QTime(10, 0)).addSecs(orologio.count()));
        registro = RegistroAperto::apri(percorso, edizione, dialogo);
        sessione().utente = {.codice = u"PROVA"_s, .livello = u"1"_s, .diritti = Utenti::dirittiDelRuolo(u"1"_s)};
        std::ignore = Spedizione::accountAttivi(sessione()); // from now on sent mail has been open
    }
    Sessione &sessione() { return registro->sessione(); }

    DialogoProva dialogo;
    std::unique_ptr<RegistroAperto> registro;
};

// Being refused is part of working together, and so is failing when the share does. Any other error ends the program,
// and that is a fault.
[[noreturn]] void lavora(const QString &percorso, std::chrono::seconds orologio)
{
    spostaOrologio(orologio);
    Scrivania scrivania(percorso, orologio);
    for (Sforzo::giocaGuasti();; QThread::msleep(QRandomGenerator::global()->bounded(40))) {
        Sforzo::guastoIncontrato();
        try {
            for (const QString &fatto : Sforzo::unLavoroACaso(scrivania.sessione()))
                stampa(fatto);
        } catch (const Rifiuto &) {
            stampa(u"rifiuto"_s);
        } catch (const RecordInUso &) {
            stampa(u"rifiuto"_s);
        } catch (const DatabaseOccupato &) {
            stampa(u"occupato"_s);
        } catch (const EsitoIncerto &) {
            stampa(u"incerto"_s);
        } catch (const Errore &) {
            if (!Sforzo::guastoIncontrato())
                throw;
            stampa(u"fallito "_s + Sforzo::tentativo());
        }
    }
}

[[noreturn]] void muori(const QString &percorso)
{
    Scrivania scrivania(percorso);
    for (Sforzo::muoriSalvando();;)
        std::ignore = Sforzo::protocolla(scrivania.sessione());
}

// Returns the faults of the programs themselves; what they did stands in the diary.
QStringList lavoraInOtto(const QStringList &percorsi, const QString &diario, std::chrono::seconds durata)
{
    QStringList guasti;
    const auto abbatti = [&](QProcess &postazione) {
        postazione.kill();
        postazione.waitForFinished();
        if (postazione.exitStatus() == QProcess::NormalExit || postazione.exitCode() != SIGKILL)
            guasti << u"una postazione si è fermata: "_s + QString::fromUtf8(postazione.readAllStandardError());
    };
    constexpr int unGiorno = 24 * 60 * 60;
    const QList<int> orologi{unGiorno, -unGiorno}; // the others' are right
    std::array<QProcess, 8> postazioni;
    for (size_t i = 0; i < postazioni.size(); ++i) {
        postazioni[i].setStandardOutputFile(diario, QIODevice::Append);
        postazioni[i].start(
            QCoreApplication::applicationFilePath(),
            {comePostazione, percorsi[qsizetype(i) % percorsi.size()], QString::number(orologi.value(qsizetype(i)))});
    }
    int abbattute = 0;
    for (const QDeadlineTimer fine(durata); !fine.hasExpired(); ++abbattute) {
        QThread::msleep(QRandomGenerator::global()->bounded(400));
        QProcess &vittima = postazioni[QRandomGenerator::global()->bounded(8u)];
        abbatti(vittima);
        vittima.start();
    }
    std::ranges::for_each(postazioni, abbatti);
    // Nobody is left to take back what this one leaves half written.
    if (QProcess::execute(QCoreApplication::applicationFilePath(), {comeUltima, percorsi.first()}) != -1)
        guasti << u"l'ultima postazione non è morta salvando"_s;
    stampa(u"%1 postazioni abbattute"_s.arg(abbattute));
    return guasti;
}

// Prints how often each work was done; one that never was has not been tried.
QStringList lavoriMancati(const QStringList &riferiti)
{
    std::map<QString, int> volte;
    for (const QString &lavoro :
         u"voce versamento saldo emissione domanda delibera scelta incerto fallito"_s.split(u' '))
        volte[lavoro] = 0;
    for (const QString &riga : riferiti)
        ++volte[riga.section(u' ', 0, 0)];
    QStringList guasti;
    for (const auto &[lavoro, quante] : volte) {
        stampa(u"%1 %2"_s.arg(lavoro, -12).arg(quante, 6));
        if (quante == 0)
            guasti << u"mai riuscito: "_s + lavoro;
    }
    return guasti;
}

// Made here and copied: on a share the register alone would take longer than the trial.
void prepara(const QString &ufficio)
{
    const QTemporaryDir qui;
    const QString locale = qui.filePath(u"ufficio"_s);
    creaCartella(locale + u"/Db"_s);
    creaCampione(locale + sottoUfficio, Cartelle::di({}).dati, Edizione::trova(edizione),
                 {.iscritti = Sforzo::iscritti});
    Sforzo::prepara(Scrivania(locale + sottoUfficio).sessione());
    Programma{u"cp"_s, {u"-r"_s, locale, ufficio}, {}, std::chrono::minutes(10)}.leggi();
}

int prova(std::chrono::seconds durata, const QStringList &condivise)
{
    QTemporaryDir cartella(condivise.first() + u"/sforzo-XXXXXX"_s);
    const QString ufficio = cartella.filePath(u"ufficio"_s);
    QStringList percorsi; // one file
    for (const QString &condivisa : condivise)
        percorsi << condivisa + u'/' + QFileInfo(cartella.path()).fileName() + u"/ufficio"_s + sottoUfficio;
    const QString diario = cartella.filePath(u"diario"_s);
    prepara(ufficio);

    QStringList guasti = lavoraInOtto(percorsi, diario, durata);
    // The next morning, on a server with another name: the last save is taken back all the same, no lock of the dead is
    // in the way, and the number that they last tried is given.
    const QString spostato = cartella.filePath(u"spostato"_s);
    if (!QDir().rename(ufficio, spostato))
        throw Errore(u"La cartella non si sposta: "_s + ufficio);
    Scrivania scrivania(spostato + sottoUfficio);
    const QStringList riferiti = QString::fromUtf8(leggiFile(diario)).split(u'\n', Qt::SkipEmptyParts)
                                 + Sforzo::protocolla(scrivania.sessione());
    guasti += lavoriMancati(riferiti) + Sforzo::verifica(scrivania.sessione(), riferiti);
    cartella.setAutoRemove(guasti.isEmpty());
    stampa(guasti.isEmpty() ? u"Il registro è in ordine."_s : guasti.join(u'\n') + u"\nVedi "_s + cartella.path());
    return guasti.isEmpty() ? 0 : 1;
}

} // namespace

int main(int argc, char **argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication app(argc, argv);
    const QStringList argomenti = QCoreApplication::arguments();
    try {
        if (argomenti.value(1) == comePostazione)
            lavora(argomenti.value(2), std::chrono::seconds(argomenti.value(3).toInt()));
        if (argomenti.value(1) == comeUltima)
            muori(argomenti.value(2));
        return prova(std::chrono::seconds(argomenti.value(1, u"120"_s).toInt()),
                     argomenti.size() > 2 ? argomenti.mid(2) : QStringList{QDir::tempPath()});
    } catch (const std::exception &errore) {
        qCritical("%s", errore.what());
        return 2;
    }
}
