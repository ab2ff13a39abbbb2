#include "platform/mail/message.h"

#include "platform/mail/html.h"
#include "platform/values/error.h"
#include "platform/values/file_copy.h"
#include "platform/values/files.h"

#include <QMimeDatabase>
#include <QTextDocumentFragment>

namespace Posta {
Allegato Allegato::daFile(const QString &percorso)
{
    return {QFileInfo(percorso).fileName(), QMimeDatabase().mimeTypeForFile(percorso).name(), ::leggiFile(percorso)};
}

QString Allegato::nomeFile() const
{
    static const QRegularExpression cartelle(uR"(^.*[/\\])"_s, QRegularExpression::DotMatchesEverythingOption);
    static const QRegularExpression vietati(uR"([\p{Cc}\p{Cf}<>:"|?*])"_s);
    static const QRegularExpression bordi(uR"(^[. ]+|[. ]+$)"_s);
    constexpr int massimo = 120;
    const QString pulito = QString(nome).remove(cartelle).replace(vietati, u"_"_s).right(massimo).remove(bordi);
    return pulito.isEmpty() ? u"allegato"_s : pulito;
}

QString Allegato::salvaIn(const QString &cartella) const
{
    return aggiungiFile(cartella, nomeFile(), dati);
}

Messaggio Messaggio::leggiFile(const QString &percorso)
{
    const QByteArray eml = ::leggiFile(percorso);
    try {
        return leggi(eml);
    } catch (const Errore &) {
        throw Errore(u"Il file %1 non è un messaggio di posta."_s.arg(percorso));
    }
}

QString Messaggio::testoSemplice() const
{
    if (!testo.isEmpty() || html.isEmpty())
        return testo;
    // Qt's time grows with the square of their number.
    static const QRegularExpression immagine(uR"(<img\b(?:"[^"]*"|'[^']*'|[^<>"'])*+>)"_s,
                                             QRegularExpression::CaseInsensitiveOption);
    // A cell may span thousands of rows and columns, each of which Qt lays out: a plain text needs no table.
    static const QRegularExpression diTabella(uR"((<[\s/"']*)(table|thead|tbody|tfoot|tr|td|th)\b)"_s,
                                              QRegularExpression::CaseInsensitiveOption
                                                  | QRegularExpression::UseUnicodePropertiesOption);
    return QTextDocumentFragment::fromHtml(pocoAnnidata(QString(html).remove(immagine).replace(diTabella, uR"(\1p)"_s)))
        .toPlainText()
        .remove(QChar::ObjectReplacementCharacter);
}

QString Messaggio::intestazione(QStringView nome) const
{
    for (const auto &[chiave, valore] : intestazioni) {
        if (nome.compare(chiave, Qt::CaseInsensitive) == 0)
            return valore;
    }
    return {};
}

bool Messaggio::eRicevuta() const
{
    return !intestazione(u"X-Ricevuta").isEmpty();
}

std::optional<Messaggio> Messaggio::messaggioCertificato() const
{
    for (const Allegato &allegato : eRicevuta() ? QList<Allegato>() : allegati) {
        if (allegato.nome.contains(u"postacert.eml", Qt::CaseInsensitive))
            return leggi(allegato.dati);
    }
    return std::nullopt;
}

} // namespace Posta
