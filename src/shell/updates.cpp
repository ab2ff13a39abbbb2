/*
 * Looks for a newer release, first in a shared folder and then on the update site, and gets it
 * installed. From either search true means that this program must end. For the folder Ferrumac is
 * started at once; for the site the signed archive is only unpacked and kept in scaricato.
 * installaScaricato comes later, when the register is closed: it runs Brunnak on the register and
 * starts the program again.
 */
#include "shell/updates.h"

#include "core/error_log.h"
#include "core/report_error.h"
#include "core/setting_names.h"
#include "core/signature.h"
#include "core/signed_copy.h"
#include "core/temporary_files.h"
#include "core/workstation.h"
#include "platform/documents/package.h"
#include "platform/process/program.h"
#include "platform/values/files.h"
#include "platform/values/long_work.h"
#include "update/applications.h"

#include <QEventLoop>
#include <QNetworkAccessManager>
#include <QNetworkReply>

namespace {

constexpr int attesaMassimaMs = 5000; // without a byte from the site
// 64 << 10 is 65536 bytes, or 64 KiB; 1 << 30 below is 1 GiB and still fits an int.
constexpr qint64 testoMassimo = 64 << 10;
constexpr qint64 archivioMassimo = 1 << 30;

// Held: its files are as old as the release, and another program of this user would clear them away.
std::unique_ptr<CartellaProvvisoria> scaricato;

// Program file of this edition in another folder.
QString programmaIn(const QString &cartella)
{
    return QDir(cartella).filePath(QFileInfo(QCoreApplication::applicationFilePath()).fileName());
}

QVersionNumber versioneAttuale()
{
    return QVersionNumber::fromString(QCoreApplication::applicationVersion());
}

bool aggiornaDaCartella(const Sessione &sessione)
{
    const QString condivisa = QSettings().value(u"DBSECTION/dbshare"_s).toString();
    const QString attuale =
        QSettings().value(PostazioneLocale::percorsoProgramma, QCoreApplication::applicationFilePath()).toString();
    const QString nuovo = programmaIn(condivisa);
    // The test for an empty folder is needed because programmaIn would then look in the current
    // directory. An equal date counts as no news.
    if (condivisa.isEmpty() || !QFileInfo::exists(nuovo)
        || QFileInfo(nuovo).lastModified() <= QFileInfo(attuale).lastModified())
        return false;
    // Anybody can give a file a new date; only the signed version says that it is newer.
    const QVersionNumber versione = verificaFirma(sessione.cartelle, nuovo);
    // Versions are compared number by number, so 2.10 is newer than 2.9; the version already in
    // use is not offered.
    if (versione <= versioneAttuale()
        || !sessione.dialogo.conferma(u"È disponibile una nuova versione del programma.\nVuoi aggiornarlo ora?"_s))
        return false;
    const QString ferrumac = copiaDaEseguire(sessione.cartelle, QDir(condivisa).filePath(u"Ferrumac"_s));
    Programma{ferrumac, {nuovo, attuale, versione.toString()}}.avvia();
    return true;
}

// No more than so many bytes, however long the site goes on.
QByteArray scarica(const QString &indirizzo, qint64 massimo = testoMassimo,
                   const QString &titolo = u"Controllo aggiornamenti ..."_s)
{
    int percento = 0;
    QNetworkAccessManager rete;
    QNetworkRequest richiesta{QUrl(indirizzo)};
    richiesta.setTransferTimeout(attesaMassimaMs);
    const std::unique_ptr<QNetworkReply> risposta(rete.get(richiesta));
    LavoroLungo lavoro(titolo, 100);
    QObject::connect(risposta.get(), &QNetworkReply::downloadProgress, [&percento](qint64 ricevuti, qint64 totale) {
        // totale is -1 while the size is unknown, and the percentage then stays at 0. The product
        // is a qint64: at 1 GiB it is about 107 thousand million, too much for an int.
        percento = totale > 0 ? int(100 * ricevuti / totale) : 0;
    });
    while (!risposta->isFinished() && risposta->bytesAvailable() < massimo) {
        // Each round waits for the end of the answer or for 100 ms, whichever comes first, so that
        // the progress moves and the size is looked at again. User input is held back meanwhile.
        QEventLoop attesa;
        QObject::connect(risposta.get(), &QNetworkReply::finished, &attesa, &QEventLoop::quit);
        QTimer::singleShot(100, &attesa, &QEventLoop::quit);
        attesa.exec(QEventLoop::ExcludeUserInputEvents);
        lavoro.vaiA(percento);
    }
    if (risposta->error() != QNetworkReply::NoError)
        throw Errore(u"Il sito degli aggiornamenti non risponde: "_s + risposta->errorString());
    // Reaching the limit is no error: of a longer text just the first massimo bytes are returned.
    return risposta->read(massimo);
}

void estrai(const QString &archivio, const QString &cartella)
{
    const Pacchetto pacchetto(archivio);
    for (const QString &parte : pacchetto.parti()) {
        // cleanPath resolves the dots in a part's name: with the folder /tmp/a the part ../b
        // becomes /tmp/b, which does not begin with /tmp/a/ and is refused. Without the slash in
        // the test /tmp/ab would pass.
        const QString percorso = QDir::cleanPath(cartella + u'/' + parte);
        if (!percorso.startsWith(cartella + u'/'))
            throw Errore(u"L'archivio dell'aggiornamento non è valido."_s);
        // A name that ends in a slash is a folder. Folders are made when a file inside them is
        // written, so an empty one does not appear.
        if (parte.endsWith(u'/'))
            continue;
        QDir().mkpath(QFileInfo(percorso).path());
        scriviFile(percorso, pacchetto.leggi(parte));
        // By the date of its reference database a register knows the release.
        QFile file(percorso);
        // Must follow scriviFile, because writing sets the date to the present. ReadWrite opens
        // the file without emptying it, as WriteOnly would. A part without a valid date keeps the
        // present one.
        if (const QDateTime data = pacchetto.data(parte); data.isValid() && file.open(QIODevice::ReadWrite))
            file.setFileTime(data, QFile::FileModificationTime);
    }
}

} // namespace

QVersionNumber Aggiornamenti::versioneDichiarata(const QString &readMe)
{
    // Whatever stands between the word and the first digit is skipped, even over line ends: from
    // Vers. n. 4.12 comes 4.12. Without a match the result is a null version.
    static const QRegularExpression riga(u"Vers\\.\\D*(\\d+(?:\\.\\d+)*)"_s);
    return QVersionNumber::fromString(riga.match(readMe).captured(1));
}

bool Aggiornamenti::controllaAllAvvio(const Sessione &sessione)
{
    // The mere presence of this file turns the check off; its content is not read.
    if (QFileInfo::exists(sessione.cartelle.padre() + u"NoControlloAggiornamenti.txt"_s))
        return false;
    try {
        return aggiornaDaCartella(sessione) || controllaSito(sessione);
    } catch (const std::exception &errore) {
        // The day's work does not wait for an update that cannot be had.
        segnalaErrore(sessione.dialogo, errore, u"ControllaAggiornamenti"_s);
        return false;
    }
}

bool Aggiornamenti::controllaSito(const Sessione &sessione, const QString &senzaNovita)
{
    const QString sito = sessione.impostazioni(Impostazioni::SitoAggiornamenti);
    if (sito.isEmpty())
        return false;
    const QString base = sito + u'/' + Aggiornamento::edizioneDelRegistro(sessione.db, sessione.edizione.codice) + u'/';
    const QVersionNumber nuova = versioneDichiarata(QString::fromUtf8(scarica(base + u"ReadMe.txt"_s)));
    // A ReadMe without a version gives a null number, which is not above any other and so counts
    // as no news.
    if (nuova <= versioneAttuale()) {
        if (!senzaNovita.isEmpty())
            sessione.dialogo.mostra(senzaNovita);
        return false;
    }
    if (!sessione.dialogo.conferma(
            u"È disponibile la versione %1 del programma.\nVuoi aggiornarlo ora?"_s.arg(nuova.toString())))
        return false;

    // Tried before the download, which may be long, and not after it.
    provaScrittura(sessione.cartelle.programma);
    // Goes with the archive and its signature when the function returns; only the unpacked files
    // are kept.
    const QTemporaryDir cartella;
    const QString archivio = cartella.filePath(u"aggiornamento.zip"_s);
    scriviFile(archivio, scarica(base + u"aggiornamento.zip"_s, archivioMassimo, u"Download in corso ..."_s));
    scriviFile(archivio + u".sig"_s, scarica(base + u"aggiornamento.zip.sig"_s));
    // The signed version must be exactly the announced one, to the number of its parts: 2.1 and
    // 2.1.0 differ here.
    if (verificaFirma(sessione.cartelle, archivio) != nuova)
        throw Errore(
            u"Il file aggiornamento.zip non è della versione annunciata e non viene usato.\nAvvisa l'assistenza."_s);
    // Unpacked under a local pointer first: if estrai throws halfway, scaricato is left as it was
    // and no incomplete release gets installed.
    auto contenuto = std::make_unique<CartellaProvvisoria>();
    estrai(archivio, contenuto->path());
    scaricato = std::move(contenuto);
    return true;
}

bool Aggiornamenti::cercaPerRegistro(const QString &percorso, const QString &programma, const Cartelle &installazione,
                                     Dialogo &dialogo)
{
    Database db(percorso);
    clsVekGenerali impostazioni(db, &dialogo);
    if (impostazioni(Impostazioni::SitoAggiornamenti).isEmpty() && QSettings().value(u"DBSECTION/dbshare"_s).isNull())
        throw Rifiuto(u"Il sito degli aggiornamenti non è configurato."_s);
    // The register was refused, so there is no open session. This one is put together for the two
    // searches and refers to the locals above, which must outlive it.
    const Schema senzaSchema;
    const Sessione sessione{.db = db,
                            .schema = senzaSchema,
                            .edizione = Edizione::perRegistro(programma, {}),
                            .cartelle = installazione,
                            .impostazioni = impostazioni,
                            .dialogo = dialogo};
    return aggiornaDaCartella(sessione)
           || controllaSito(sessione, u"Sul sito degli aggiornamenti non c'è ancora una versione più recente."_s);
}

QString Aggiornamenti::cartellaScaricato()
{
    return scaricato ? scaricato->path() : QString();
}

void Aggiornamenti::installaScaricato(Dialogo &dialogo, const QString &database, const QString &programma)
{
    if (!scaricato)
        return;
    {
        // Leaves scaricato null, so a second call does nothing. The block ends the folder's object
        // before the program is started again.
        const auto contenuto = std::move(scaricato);
        const QString brunnak = contenuto->filePath(u"Brunnak"_s);
        // estrai restores dates but no permissions, so Brunnak has to be made executable here.
        QFile::setPermissions(brunnak, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
        aggiornaRegistro(brunnak, database, programma);
        // This file lies in the temporary folder, so its text is taken over into the error log
        // before the block ends.
        if (const QString errori = contenuto->filePath(u"error.log"_s); QFileInfo::exists(errori))
            annotaErrorLog(dialogo, u"Brunnak"_s, QString::fromUtf8(leggiFile(errori)));
    }
    Programma{QSettings().value(PostazioneLocale::percorsoProgramma).toString()}.avvia();
}

void Aggiornamenti::aggiornaRegistro(const QString &brunnak, const QString &database, const QString &programma)
{
    QString edizione;
    {
        // The block closes the database again before Brunnak starts to work on it.
        Database db(database);
        edizione = Aggiornamento::edizioneDelRegistro(db, programma);
    }
    const QString installato = QSettings().value(PostazioneLocale::percorsoProgramma).toString();
    // The callers go on as if the update were finished, reading error.log or trying the register
    // again, so this has to wait for Brunnak and must not merely start it.
    Programma{brunnak, {database, edizione, installato}, {}, std::chrono::days(30)}.esegui();
}
