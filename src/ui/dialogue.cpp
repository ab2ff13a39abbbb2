/*
 * Puts questions to the user through Qt's boxes and returns his answers as plain values. The
 * methods of Dialogo hold the loops that ask until an answer is acceptable, and rest on the
 * virtual questions, so they work the same for every kind of dialogue. DialogoUtente supplies the
 * boxes themselves; its file choices start in m_cartella, which opening and saving move to the
 * folder last used.
 */
#include "ui/dialogue.h"

#include "platform/values/error.h"
#include "platform/values/format.h"
#include "ui/save_choice.h"

#include <QPrintDialog>
#include <QPrinter>

namespace {

QMessageBox::Icon icona(Icona quale)
{
    switch (quale) {
    case Icona::Informazione: return QMessageBox::Information;
    case Icona::Domanda: return QMessageBox::Question;
    case Icona::Avviso: return QMessageBox::Warning;
    case Icona::Errore: return QMessageBox::Critical;
    case Icona::Nessuna: break;
    }
    return QMessageBox::NoIcon;
}

struct Pulsante
{
    Risposta risposta;
    QMessageBox::StandardButton bottone;
    QString testo;
};

// Read in both directions by domanda: from answer to button and label, and from the pressed button
// back to the answer. The first lookup uses its result without a test, so each value of Risposta
// needs a row here.
const std::array pulsanti{
    Pulsante{Risposta::Ok, QMessageBox::Ok, u"OK"_s},
    Pulsante{Risposta::Si, QMessageBox::Yes, u"&Sì"_s},
    Pulsante{Risposta::No, QMessageBox::No, u"&No"_s},
    Pulsante{Risposta::Annulla, QMessageBox::Cancel, u"&Annulla"_s},
    Pulsante{Risposta::Interrompi, QMessageBox::Abort, u"&Interrompi"_s},
    Pulsante{Risposta::Riprova, QMessageBox::Retry, u"&Riprova"_s},
    Pulsante{Risposta::Ignora, QMessageBox::Ignore, u"I&gnora"_s},
};

// Giving up returns nothing, while a confirmed empty line returns an empty text; callers can tell
// the two apart.
std::optional<QString> chiedi(const QString &testo, const QString &titolo, QLineEdit::EchoMode modo,
                              const QString &proposta)
{
    QInputDialog box(QApplication::activeWindow());
    box.setWindowTitle(titolo);
    box.setLabelText(testo);
    box.setTextEchoMode(modo);
    box.setTextValue(proposta);
    box.setOkButtonText(u"&Conferma"_s);
    box.setCancelButtonText(u"&Annulla"_s);
    box.resize(box.sizeHint().expandedTo({360, 0})); // a short question would cut the title
    return box.exec() == QDialog::Accepted ? std::optional(box.textValue()) : std::nullopt;
}

// The ending that the name lacks: what follows the last point may be a part of it, as in "Elenco al 31.12".
QString estensioneMancante(const QString &percorso, const QString &partenza, const QString &filtri)
{
    // Collects the endings with their point: "File CSV (*.csv);;Tutti i file (*)" yields only
    // ".csv", as a bare "*" does not match.
    static const QRegularExpression delFiltro(uR"(\*(\.\w+))"_s);
    // "Elenco al 31.12" gives ".12", which is no offered ending, so one is added. A name without a
    // point gives "." alone, which matches none either.
    const QString finale = u'.' + QFileInfo(percorso).suffix();
    QStringList ammesse;
    for (const QRegularExpressionMatch &trovata : delFiltro.globalMatch(filtri))
        ammesse << trovata.captured(1);
    // .xlsx where .xls is offered is a workbook too.
    if (percorso.isEmpty() || ammesse.isEmpty() || std::ranges::any_of(ammesse, [&](const QString &una) {
            return finale.startsWith(una, Qt::CaseInsensitive);
        }))
        return {};
    // The ending of the proposed name wins if the filters offer it, else the first one offered.
    // With "*.csv *.xls" and the proposal "Elenco.xls" it is ".xls"; with "Elenco" it is ".csv".
    const QString proposta = u'.' + QFileInfo(partenza).suffix();
    return ammesse.contains(proposta, Qt::CaseInsensitive) ? proposta : ammesse.first();
}

} // namespace

std::optional<QDate> Dialogo::chiediData(const QString &testo, const QString &titolo, const QString &errata)
{
    // After a wrong entry today is proposed again, not what was typed.
    const QString proposta = testoDi(oggi(), Formato::Data);
    for (;;) {
        const auto risposta = chiediTesto(testo, titolo, proposta);
        if (!risposta || risposta->trimmed().isEmpty())
            return {};
        if (const QDate giorno = dataDaTesto(*risposta); giorno.isValid())
            return giorno;
        mostra(errata, Icona::Errore, u"Attenzione!"_s);
    }
}

QString Dialogo::salvaFile(const QString &titolo, const QString &partenza, const QString &filtri)
{
    for (;;) {
        // An empty path, when the user gave up, gets no extension and passes the check below, so
        // it is returned at once.
        const QString scelto = chiediDoveSalvare(titolo, partenza, filtri);
        const QString estensione = estensioneMancante(scelto, partenza, filtri);
        QString perche;
        try {
            // Checks the name with its extension, since that is the file that will be written.
            rifiutaFileUfficio(scelto + estensione, filtri);
            // Qt's save box has already asked about replacing the name it returned. With an
            // extension added here it is a different file, so sostituibili has to decide; a
            // refusal leads back to the choice without a message.
            if (estensione.isEmpty() || sostituibili(*this, {scelto + estensione}))
                return scelto + estensione;
            continue;
        } catch (const Errore &rifiuto) {
            // Copied, because the exception is gone once the handler ends and the message is shown
            // after it.
            perche = QString::fromUtf8(rifiuto.what());
        }
        mostra(perche, Icona::Avviso);
    }
}

void Dialogo::rifiutaFileUfficio(const QString &percorso, const QString &filtri) const
{
    if (percorso.isEmpty())
        return;
    // Until affida has been called m_custode is empty, and calling it then would throw.
    if (m_custode && m_custode(percorso))
        throw Errore(u"Il file %1 è conservato dall'ufficio: scegliere un altro nome."_s.arg(
            QDir::toNativeSeparators(percorso)));
    // The filter "*.mdb" lifts only the ban on databases; the question to m_custode above applies
    // to it as well.
    if (!filtri.contains(u"*.mdb"))
        rifiutaDatabase(percorso);
}

void DialogoUtente::mostra(const QString &testo, Icona icona, const QString &titolo)
{
    domanda(testo, titolo, {Risposta::Ok}, icona, {});
}

Risposta DialogoUtente::domanda(const QString &testo, const QString &titolo, std::initializer_list<Risposta> risposte,
                                Icona quale, std::optional<Risposta> predefinita)
{
    // A wait cursor left by the caller would make the box look dead.
    const bool inAttesa = QApplication::overrideCursor() != nullptr;
    // Override cursors form a stack: the arrow lies over the wait cursor, and the guard takes off
    // just that one, even when an exception leaves the method.
    if (inAttesa)
        QApplication::setOverrideCursor(Qt::ArrowCursor);
    const auto ripristina = qScopeGuard([inAttesa] {
        if (inAttesa)
            QApplication::restoreOverrideCursor();
    });

    QMessageBox box(icona(quale), titolo.isEmpty() ? u"Attenzione!"_s : titolo, testo, QMessageBox::NoButton,
                    QApplication::activeWindow());
    // Otherwise Qt might take a text with angle brackets, such as a name or a path, for HTML.
    box.setTextFormat(Qt::PlainText);
    for (const Risposta risposta : risposte) {
        const auto &pulsante = *std::ranges::find(pulsanti, risposta, &Pulsante::risposta);
        box.addButton(pulsante.bottone)->setText(pulsante.testo);
        // There must be at least one answer, as the first stands in for a missing default.
        if (risposta == predefinita.value_or(*risposte.begin()))
            box.setDefaultButton(pulsante.bottone);
    }
    // Wide enough for its title beside the buttons of the title bar.
    auto *griglia = static_cast<QGridLayout *>(box.layout());
    // A title 200 pixels wide asks for 200 * 5 / 4 + 160 = 410; one of 100 would need 285 and gets
    // the minimum of 320.
    const int larghezza = std::max(320, box.fontMetrics().horizontalAdvance(box.windowTitle()) * 5 / 4 + 160);
    // A message box fixes its size from its layout, so resizing it has no lasting effect. An empty
    // item in a new last row, across all columns, widens it instead. This relies on Qt using a
    // grid layout there.
    griglia->addItem(new QSpacerItem(larghezza, 0), griglia->rowCount(), 0, 1, griglia->columnCount());
    const int scelto = box.exec();
    const auto trovato = std::ranges::find(pulsanti, QMessageBox::StandardButton(scelto), &Pulsante::bottone);
    // Whatever is not a button of the table counts as Annulla, even if that was not among the
    // answers offered.
    return trovato == pulsanti.end() ? Risposta::Annulla : trovato->risposta;
}

std::optional<QString> DialogoUtente::chiediTesto(const QString &testo, const QString &titolo, const QString &proposta)
{
    return chiedi(testo, titolo, QLineEdit::Normal, proposta);
}

std::optional<QString> DialogoUtente::chiediPassword(const QString &testo, const QString &titolo)
{
    return chiedi(testo, titolo, QLineEdit::Password, {});
}

QString DialogoUtente::apriFile(const QString &titolo, const QString &partenza, const QString &filtri)
{
    // A bare file name is placed in m_cartella, while an absolute path in partenza stays as it is.
    const QString scelto = QFileDialog::getOpenFileName(QApplication::activeWindow(), titolo,
                                                        QDir(m_cartella).absoluteFilePath(partenza), filtri);
    if (!scelto.isEmpty())
        m_cartella = QFileInfo(scelto).path();
    return scelto;
}

QString DialogoUtente::chiediDoveSalvare(const QString &titolo, const QString &partenza, const QString &filtri)
{
    QFileDialog scelta(QApplication::activeWindow(), titolo, QDir(m_cartella).absoluteFilePath(partenza), filtri);
    scelta.setAcceptMode(QFileDialog::AcceptSave);
    // A name typed without an extension gets that of the proposal, or else that of the chosen filter.
    const auto seguiFiltro = [&scelta](const QString &filtro) {
        // Takes the first ending of the filter, "csv" from "File CSV (*.csv)". A filter with "*"
        // alone gives an empty suffix, and the box then adds none; salvaFile still adds one if
        // another filter names an ending.
        scelta.setDefaultSuffix(QRegularExpression(u"\\*\\.(\\w+)"_s).match(filtro).captured(1));
    };
    const QString proposta = QFileInfo(partenza).suffix();
    // filtri is the whole list here, so its first ending counts until the user picks another
    // filter. From then on the filter decides, even over the ending of the proposal.
    proposta.isEmpty() ? seguiFiltro(filtri) : scelta.setDefaultSuffix(proposta);
    QObject::connect(&scelta, &QFileDialog::filterSelected, &scelta, seguiFiltro);
    if (scelta.exec() != QDialog::Accepted)
        return {};
    m_cartella = scelta.directory().path();
    return scelta.selectedFiles().value(0);
}

QString DialogoUtente::scegliCartella(const QString &titolo, const QString &partenza)
{
    // Starts from m_cartella but leaves it unchanged.
    return QFileDialog::getExistingDirectory(QApplication::activeWindow(), titolo,
                                             QDir(m_cartella).absoluteFilePath(partenza));
}

void DialogoUtente::apriIndirizzo(const QUrl &indirizzo)
{
    if (!QDesktopServices::openUrl(indirizzo))
        throw Errore(u"Nessun programma apre l'indirizzo "_s + indirizzo.toDisplayString());
}

bool DialogoUtente::scegliStampante(QPrinter &stampante, int pagine)
{
    QPrintDialog scelta(&stampante, QApplication::activeWindow());
    scelta.setMinMax(1, pagine);
    // Printing a selection is offered only if the caller has already set the printer to that
    // range.
    scelta.setOption(QPrintDialog::PrintSelection, stampante.printRange() == QPrinter::Selection);
    return scelta.exec() == QDialog::Accepted;
}
