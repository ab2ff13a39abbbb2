/*
 * Links the dialogue to the desktop around it: printers, clipboard, font and colour choosers, a
 * wait that keeps events running, and other programs that open documents. A document goes through
 * mostraDocumento, which first holds back programs, then tries LibreOffice for files it reads and
 * nothing else claims, and otherwise leaves the file to the desktop. Notices are kept in m_avvisi
 * and shown in one window that is reused while it stays open. A missing printer or reader ends in
 * an Errore with a text for the user.
 */
#include "ui/dialogue.h"

#include "platform/documents/libreoffice.h"
#include "platform/process/program.h"
#include "platform/values/files.h"
#include "ui/progress_input.h"

#include <QColorDialog>
#include <QFontDialog>
#include <QMimeData>
#include <QMimeDatabase>
#include <QPrinter>
#include <QPrinterInfo>

// What a desk has beside its message boxes: other programs, printers, clipboard, choosers, the board of notices.

namespace {

// The window in which the user works; one that only shows progress will soon be gone.
QWidget *finestraDiLavoro()
{
    QWidget *finestra = QApplication::activeModalWidget();
    if (!finestra)
        finestra = QApplication::activeWindow();
    // A progress dialog is replaced by its parent, because a child window would be destroyed along
    // with it. With no window open the result is null, and the new window gets no parent.
    return qobject_cast<QProgressDialog *>(finestra) ? finestra->parentWidget() : finestra;
}

QPlainTextEdit *nuovaBacheca(QWidget *padre)
{
    auto *finestra = new QDialog(padre);
    finestra->setWindowTitle(u"Avvisi Importanti"_s);
    // Closing destroys the dialog and with it the text box returned from here, so the caller has
    // to check that the box still exists before using it again.
    finestra->setAttribute(Qt::WA_DeleteOnClose);
    finestra->setAttribute(Qt::WA_ShowWithoutActivating);
    auto *testo = new QPlainTextEdit;
    testo->setReadOnly(true);
    auto *chiudi = new QPushButton(u"&Chiudi"_s);
    QObject::connect(chiudi, &QPushButton::clicked, finestra, &QDialog::close);
    // The keyboard stays with the window below.
    QObject::connect(new QShortcut(QKeySequence::Cancel, finestra, nullptr, nullptr, Qt::ApplicationShortcut),
                     &QShortcut::activated, finestra, &QDialog::close);
    auto *colonna = new QVBoxLayout(finestra);
    colonna->addWidget(testo);
    colonna->addWidget(chiudi, 0, Qt::AlignRight);
    finestra->resize(640, 320);
    finestra->show();
    return testo;
}

// The desk's opener reports success before it has found a program: ask first.
bool haProgramma(const QString &percorso)
{
    // xdg-mime prints the default application for the type, or nothing if there is none, so blank
    // output means no. Without xdg-mime the answer is no as well.
    const QString tipo = QMimeDatabase().mimeTypeForFile(percorso).name();
    return !Programma::cerca(u"xdg-mime"_s).isEmpty()
           && !Programma{u"xdg-mime"_s, {u"query"_s, u"default"_s, tipo}}.esegui().uscita.trimmed().isEmpty();
}

// The desk would run it. One goes by the name, another by the content.
bool eProgramma(const QFileInfo &file)
{
    // Scripts are executables too.
    static const QStringList programmi{u"application/x-desktop"_s,
                                       u"application/x-executable"_s,
                                       u"application/x-sharedlib"_s,
                                       u"application/vnd.appimage"_s,
                                       u"application/x-iso9660-appimage"_s,
                                       u"application/x-java-archive"_s,
                                       u"application/x-java-jnlp-file"_s,
                                       u"application/x-ms-dos-executable"_s,
                                       u"application/vnd.microsoft.portable-executable"_s,
                                       u"application/x-ms-shortcut"_s,
                                       u"application/x-msi"_s};
    // These endings decide by themselves, whatever type the database finds. Only the last one
    // counts, in either case: listino.pdf.SCR is caught.
    static const QStringList senzaTipo{u"bat"_s, u"cmd"_s, u"com"_s, u"scr"_s, u"pif"_s};
    const QMimeDatabase tipi;
    // Name and content are both asked because they can disagree: a shell script named lettera.pdf
    // is a PDF by name and a script by content. One match is enough.
    const QList<QMimeType> suoi =
        tipi.mimeTypesForFileName(file.fileName()) + QList{tipi.mimeTypeForFile(file, QMimeDatabase::MatchContent)};
    return senzaTipo.contains(file.suffix(), Qt::CaseInsensitive)
           || std::ranges::any_of(suoi, [](const QMimeType &tipo) {
                  return std::ranges::any_of(programmi, [&](const QString &nome) { return tipo.inherits(nome); });
              });
}

} // namespace

QStringList Dialogo::stampanti() const
{
    return QPrinterInfo::availablePrinterNames();
}

QString Dialogo::stampantePredefinita() const
{
    return QPrinterInfo::defaultPrinterName();
}

std::unique_ptr<QPrinter> Dialogo::apriStampante(const QString &nome)
{
    const QString scelta = nome.isEmpty() ? stampantePredefinita() : nome;
    if (scelta.isEmpty())
        throw Errore(u"Nessuna stampante predefinita."_s);
    // QPrinterInfo gives an empty description for an unknown name, not an error, so the name is
    // checked before collegaStampante uses it.
    if (!stampanti().contains(scelta))
        throw Errore(u"La stampante %1 non è installata."_s.arg(scelta));
    return collegaStampante(scelta);
}

std::unique_ptr<QPrinter> Dialogo::collegaStampante(const QString &nome)
{
    // At HighResolution the page is measured in the printer's own dots, so whoever draws on it
    // can't assume screen pixels.
    return std::make_unique<QPrinter>(QPrinterInfo::printerInfo(nome), QPrinter::HighResolution);
}

void Dialogo::copia(const QString &testo)
{
    QGuiApplication::clipboard()->setText(testo);
}

void Dialogo::copia(const QImage &immagine)
{
    QGuiApplication::clipboard()->setImage(immagine);
}

QStringList Dialogo::fileCopiati() const
{
    // The clipboard may have no data at all, hence the empty list. Copied web addresses are left
    // out, as they have no path on this machine.
    const QMimeData *appunti = QGuiApplication::clipboard()->mimeData();
    QStringList file;
    for (const QUrl &indirizzo : appunti ? appunti->urls() : QList<QUrl>()) {
        if (indirizzo.isLocalFile())
            file << indirizzo.toLocalFile();
    }
    return file;
}

void Dialogo::attendi(std::chrono::milliseconds durata)
{
    QEventLoop attesa;
    QTimer::singleShot(durata, Qt::PreciseTimer, &attesa, &QEventLoop::quit);
    // Under a progress window the user can reach nothing but its button, which must work.
    const auto *avanzamento = qobject_cast<QProgressDialog *>(QApplication::activeModalWidget());
    const SoloAvanzamento ascolto(avanzamento);
    // Without a progress window, clicks and keys are held until the wait is over, not lost, so
    // they can't start a second action in the middle of this one. Timers and repaints still run in
    // both cases.
    attesa.exec(avanzamento ? QEventLoop::AllEvents : QEventLoop::ExcludeUserInputEvents);
}

void Dialogo::avvisa(const QString &testo)
{
    m_avvisi << testo;
    mostraAvviso(testo);
}

void DialogoUtente::mostraDocumento(const QString &percorso)
{
    // A program is dealt with entirely in this block, saved or not. It must not reach openUrl
    // below, which could start it.
    if (const QFileInfo file(percorso); eProgramma(file)) {
        mostra(
            u"Il file %1 non è un documento ma un programma, e aprendolo verrebbe eseguito: si può solo salvare."_s.arg(
                file.fileName()),
            Icona::Avviso, {});
        if (const QString dove = salvaFile(u"Salva file"_s, file.fileName(), u"Tutti i file (*)"_s); !dove.isEmpty())
            scriviFile(dove, leggiFile(percorso));
        return;
    }
    // The preparation comes before the question about a default program, since that default may
    // itself be LibreOffice. Only a file without a default is opened directly; the others go on to
    // openUrl.
    if (LibreOffice::legge(percorso)) {
        LibreOffice::preparaPrimoAvvio();
        if (!haProgramma(percorso))
            return LibreOffice::apri(percorso);
    }
    static const QHash<QString, QString> lettori{{u"pdf"_s, u"un lettore di PDF"_s},
                                                 {u"eml"_s, u"un programma di posta"_s}};
    // Only these two endings are checked for a program beforehand. For Fattura.PDF the key is pdf,
    // and without a reader the error gets a second line that names what is needed. For other
    // endings serve is empty and the result of openUrl decides alone.
    const QString serve = lettori.value(QFileInfo(percorso).suffix().toLower());
    if ((!serve.isEmpty() && !haProgramma(percorso)) || !QDesktopServices::openUrl(QUrl::fromLocalFile(percorso)))
        throw Errore(u"Nessun programma apre il documento "_s + QDir::toNativeSeparators(percorso)
                     + (serve.isEmpty() ? QString() : u"\nServe "_s + serve + u'.'));
}

std::optional<QFont> DialogoUtente::scegliCarattere(const QFont &proposta)
{
    // getFont returns a font even when the user cancels, so only this flag tells the two apart.
    bool scelto = false;
    const QFont carattere = QFontDialog::getFont(&scelto, proposta, QApplication::activeWindow(), u"Carattere"_s);
    return scelto ? std::optional(carattere) : std::nullopt;
}

std::optional<QColor> DialogoUtente::scegliColore(const QColor &proposta)
{
    const QColor colore = QColorDialog::getColor(proposta, QApplication::activeWindow(), u"Colore"_s);
    // A cancelled chooser returns an invalid colour, which becomes nullopt.
    return colore.isValid() ? std::optional(colore) : std::nullopt;
}

void DialogoUtente::mostraAvviso(const QString &testo)
{
    // While the window is open, new notices are added below the earlier ones. Once it is closed,
    // the next notice opens a fresh one over the window in use at that moment.
    if (!m_bacheca || !m_bacheca->isVisible())
        m_bacheca = nuovaBacheca(finestraDiLavoro());
    m_bacheca->appendPlainText(testo);
}
