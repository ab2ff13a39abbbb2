#include "platform/mail/message.h"

#include "platform/mail/html.h"
#include "platform/values/error.h"
#include "platform/values/files.h"

#include <QMimeDatabase>
#include <QTextDocumentFragment>

namespace Posta {
namespace {

Errore nonScritto(const QFileDevice &file)
{
    return Errore(u"Impossibile scrivere il file %1: %2"_s.arg(file.fileName(), file.errorString()));
}

} // namespace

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
    const QString pulito = nomeFile();
    const qsizetype punto = pulito.contains(u'.') ? pulito.lastIndexOf(u'.') : pulito.size();
    QFile file(QDir(cartella).filePath(pulito));
    for (int copia = 2; !file.open(QIODevice::WriteOnly | QIODevice::NewOnly); ++copia) {
        if (!file.exists())
            throw nonScritto(file);
        file.setFileName(QDir(cartella).filePath(QString(pulito).insert(punto, u" (%1)"_s.arg(copia))));
    }
    if (file.write(dati) != dati.size() || !file.flush())
        throw nonScritto(file);
    return file.fileName();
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
    return QTextDocumentFragment::fromHtml(pocoAnnidata(QString(html).remove(immagine)))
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

std::optional<Messaggio> Messaggio::messaggioCertificato() const
{
    for (const Allegato &allegato : allegati) {
        if (allegato.nome.contains(u"postacert.eml", Qt::CaseInsensitive))
            return leggi(allegato.dati);
    }
    return std::nullopt;
}

} // namespace Posta
