/*
 * Takes the program from its arguments to its exit code. avviaProgramma chooses between three
 * runs: the unattended updates, a picture of the main window and the ordinary start in avvia.
 * avvia opens the register, looks for updates, asks for the login, completes a first start and
 * shows the main window, in this order; each of these steps can end the run with 0. A downloaded
 * release is installed only after avvia has returned.
 */
#include "shell/startup.h"

#include "core/error_log.h"
#include "core/register_put_back.h"
#include "core/secrets.h"
#include "core/setting_names.h"
#include "core/unattended.h"
#include "core/users.h"
#include "core/window.h"
#include "mail/sender/queue_tables.h"
#include "platform/database/long_wait.h"
#include "shell/first_start.h"
#include "shell/login_window.h"
#include "shell/menu_entry.h"
#include "shell/new_day.h"
#include "shell/options_window.h"
#include "shell/updates.h"

namespace {

// Read anew at each call, because the remedies and the options window change the setting while the
// program runs. Without a setting it is the usual place, worked out from the program's folder.
QString databaseAttuale()
{
    const QString percorso = QSettings().value(PostazioneLocale::percorsoDatabase).toString();
    return percorso.isEmpty() ? PostazioneLocale::databaseUsuale(QCoreApplication::applicationDirPath()) : percorso;
}

// For the programs that start or replace this one. An edition may be a link, and is known by the link's name.
void registraProgramma(const QString &chiamato)
{
    // Called through a link named PROTOCOLLO, the program looks for a PROTOCOLLO in the folder of
    // the running executable. If there is none, the path it was called by is made absolute, so
    // that it still holds from another working directory.
    const QString accanto = QDir(QCoreApplication::applicationDirPath()).filePath(QFileInfo(chiamato).fileName());
    QSettings().setValue(PostazioneLocale::percorsoProgramma,
                         QFileInfo::exists(accanto) ? accanto : QFileInfo(chiamato).absoluteFilePath());
}

QString comeCrearlo(const QString &programma, const QString &percorso)
{
    // Where a file exists it was refused for some other reason than being absent, and a hint on
    // creating one would mislead.
    if (QFileInfo::exists(percorso) || Edizione::soloUnaFunzione(programma))
        return {};
    return u"\n\nSe l'ente non ha ancora un registro, crearne uno vuoto da un terminale con il comando\n"
           "%1 %2 [PERCORSO]"_s.arg(QSettings().value(PostazioneLocale::percorsoProgramma).toString(),
                                    opzioneNuovoRegistro);
}

// From here on he is the one whom others find at work on a record.
void entra(Sessione &sessione, const Utente &utente)
{
    sessione.utente = utente;
    sessione.db.impostaPostazione({utente.codice, sessione.postazione});
}

QString finestraPrincipale(const Sessione &sessione)
{
    // The edition comes before the setting: VecchioMenu has no effect in the two editions named
    // here.
    if (sessione.edizione.e({u"PROTOCOLLO"}))
        return u"frmProtMenu"_s;
    if (sessione.edizione.e({u"VEKMAILPEC"}))
        return u"frmVekMailFax"_s;
    return sessione.impostazioni(Impostazioni::VecchioMenu) ? u"frmMainOLD"_s : u"frmMain"_s;
}

// The support mode adds switches to some windows; whoever uses it logs in like everybody.
bool modoAssistenza(const Sessione &sessione)
{
    const QString codice = QSettings().value(u"DU/DEBUG"_s).toString();
    // Without a code in this workstation's settings the test stops here, and the register's code
    // is not revealed at all.
    return !codice.isEmpty()
           && codice == Segreti::rivela(sessione.cartelle, sessione.impostazioni(Impostazioni::CodiceAssistenza));
}

// A step that the day's work can do without: its error is reported and the program goes on.
void tenta(const Sessione &sessione, const QString &nome, const std::function<void()> &passo)
{
    try {
        passo();
    } catch (const std::exception &errore) {
        segnalaErrore(sessione.dialogo, errore, nome);
    }
}

// For a picture nobody sits at the desk: user and password come from the environment and are checked like any others.
int fotografa(const QString &programma, const QString &file)
{
    DialogoUtente dialogo;
    const auto registro = RegistroAperto::apri(databaseAttuale(), programma, dialogo);
    Sessione &sessione = registro->sessione();
    const auto accesso = Utenti::accedi(sessione.db, sessione.edizione, qEnvironmentVariable("TESSAVORNE_UTENTE"),
                                        qEnvironmentVariable("TESSAVORNE_PASSWORD"));
    if (!accesso)
        throw Errore(u"TESSAVORNE_UTENTE e TESSAVORNE_PASSWORD non danno accesso al registro."_s);
    entra(sessione, accesso->utente);
    const auto finestra = Catalogo::crea(sessione, finestraPrincipale(sessione), {}, nullptr);
    finestra->show();
    finestra->setGeometry(finestra->screen()->availableGeometry());
    bool salvata = false;
    // The event loop runs for 200 ms first, so that the window can take its new size and paint
    // itself. The lambda writes to salvata by reference, which works because exec() returns only
    // after quit().
    QTimer::singleShot(200, qApp, [&] {
        salvata = finestra->grab().save(file);
        QApplication::quit();
    });
    QApplication::exec();
    return salvata ? 0 : 1;
}

int avvia(const QString &programma)
{
    DialogoUtente dialogo;
    const auto registro = apriRegistro(programma, dialogo);
    if (!registro)
        return 0;
    Sessione &sessione = registro->sessione();
    tenta(sessione, u"DEBUG"_s, [&] { sessione.assistenza = modoAssistenza(sessione); });
    // True means that an update takes over. Returning destroys registro and so closes the
    // database, which installaScaricato needs before it lets Brunnak work on it.
    if (Aggiornamenti::controllaAllAvvio(sessione))
        return 0;
    const auto utente = chiediAccesso(sessione);
    if (!utente)
        return 0;
    entra(sessione, *utente);
    if (!completaPrimoAvvio(sessione))
        return 0;
    tenta(sessione, u"VoceMenu"_s, [&] {
        inserisciNelMenu(sessione.edizione, QSettings().value(PostazioneLocale::percorsoProgramma).toString());
    });
    tenta(sessione, u"PostaInAttesa"_s, [&] { Spedizione::raccogliPosta(sessione); });
    // Its timer needs the event loop below, so it must live until avvia returns. It refers to
    // sessione, and being declared after registro it is destroyed before it.
    const NuovoGiorno nuovoGiorno(sessione);
    Catalogo::mostra(sessione, finestraPrincipale(sessione), {}, nullptr);
    if (std::ranges::none_of(QApplication::topLevelWidgets(), &QWidget::isVisible))
        return 0; // it has declined to open, and nobody could end the program
    // avviaProgramma had turned this off. From here on closing the last window makes exec()
    // return.
    QApplication::setQuitOnLastWindowClosed(true);
    const int esito = QApplication::exec();
    try {
        RegistroRimesso::segna(sessione);
    } catch (const std::exception &errore) { // nobody at this desk can do anything about it
        qWarning("%s", errore.what());
    }
    return esito;
}

int aggiornaDaSolo(const QString &programma)
{
    AttesaLunga::mostraCon({}); // whoever sits at this screen is at other work
    const QString percorso = databaseAttuale();
    // Made before the register is opened, so that a failure to open it is reported through this
    // dialogue too.
    DialogoAutomatico dialogo(Cartelle::di(percorso).padre() + u"AggiornamentiAutomaticiLog.txt"_s);
    try {
        const auto registro = RegistroAperto::apri(percorso, programma, dialogo);
        Sessione &sessione = registro->sessione();
        sessione.automatico = true;
        // Nobody logs in: the session works as the user AUTOMATICO with the rights of level 2, and
        // this is the name others meet on a record it holds.
        entra(sessione, {.codice = u"AUTOMATICO"_s, .livello = u"2"_s, .diritti = Utenti::dirittiDelRuolo(u"2"_s)});
        eseguiAggiornamentiAutomatici(sessione, dialogo);
        return 0;
    } catch (const std::exception &errore) {
        segnalaErrore(dialogo, errore, u"AggiornamentiAutomatici"_s);
        return 1;
    }
}

} // namespace

std::unique_ptr<RegistroAperto> apriRegistro(const QString &programma, Dialogo &dialogo)
{
    // Goes round until a register opens or the answer is empty. A remedy that has helped gives
    // back the same path, which is then simply tried again.
    for (QString percorso = databaseAttuale();;) {
        try {
            auto registro = RegistroAperto::apri(percorso, programma, dialogo);
            // A path typed in the dialogue is stored only now that it has opened, so a failed
            // choice is not remembered. A remedy stores its path by itself.
            if (percorso != databaseAttuale())
                QSettings().setValue(PostazioneLocale::percorsoDatabase, percorso);
            return registro;
        } catch (const Errore &errore) {
            // Only an Errore brings up the question; other exceptions go through to the caller.
            const QString scelto =
                chiediDatabase(dialogo, percorso, QString::fromUtf8(errore.what()) + comeCrearlo(programma, percorso),
                               rimedioPer(errore, percorso, programma, dialogo));
            if (scelto.isEmpty())
                return nullptr;
            percorso = scelto;
        }
    }
}

int avviaProgramma(const QStringList &argomenti)
{
    // Takes the file name up to its last dot: both PROTOCOLLO and PROTOCOLLO.exe give PROTOCOLLO.
    const QString programma = QFileInfo(argomenti.first()).completeBaseName();
    PostazioneLocale::presenta(programma);
    // Has to come before the runs below: the hint for a new register, the menu entry and the
    // updates all read the path stored here.
    registraProgramma(argomenti.first());
    // Between the first questions there are moments without a window.
    QApplication::setQuitOnLastWindowClosed(false);

    if (argomenti.contains(u"AggiornamentiAutomatici"_s))
        return aggiornaDaSolo(programma);
    const qsizetype immagine = argomenti.indexOf(u"--picture"_s);
    try {
        // value() gives an empty name when nothing follows --picture, where at() would go beyond
        // the end of the list.
        if (immagine >= 0)
            return fotografa(programma, argomenti.value(immagine + 1));
        const int esito = avvia(programma);
        DialogoUtente dialogo;
        // Called after each ordinary run, and returns at once when nothing was downloaded. The
        // register that avvia had open is closed by now.
        Aggiornamenti::installaScaricato(dialogo, databaseAttuale(), programma);
        return esito;
    } catch (const std::exception &errore) {
        // A box would wait for a click that nobody gives, so the error goes to the message output.
        if (immagine >= 0) {
            qCritical().noquote() << QString::fromUtf8(errore.what());
            return 1;
        }
        DialogoUtente dialogo;
        scriviErrorLog(dialogo, u"AvvioProcedura"_s, errore, true);
        return 1;
    }
}
