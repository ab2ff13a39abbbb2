/*
 * Encodes text as windows-1252, first as a whole and, only if a character is missing there, one
 * character at a time.
 */
#include "platform/values/ansi.h"

#include "platform/values/plain_letters.h"

#include <QStringEncoder>

QByteArray inAnsi(const QString &testo)
{
    if (std::ranges::all_of(testo, [](QChar c) { return c.unicode() < 0x80; }))
        return testo.toLatin1(); // nearly all texts: a codec takes far longer
    // Stands in the encoder's output for each character that the code page lacks.
    constexpr char manca = '\x1a';
    QStringEncoder codifica("windows-1252", QStringConverter::Flag::Stateless);
    const QString composto = testo.normalized(QString::NormalizationForm_C);
    QByteArray byte = codifica(composto);
    if (!byte.contains(manca))
        return byte;
    byte.clear();
    for (const char32_t c : composto.toUcs4()) {
        const QString carattere = QString::fromUcs4(&c, 1);
        QByteArray suo = codifica(carattere);
        // Only letters get a second try without accents; lower case is restored afterwards.
        if (suo.contains(manca) && QChar::isLetter(c)) {
            const QString semplice = senzaAccenti(carattere);
            suo = codifica(QChar::isLower(c) ? semplice.toLower() : semplice);
        }
        // Combining marks left over after composing vanish instead of becoming question marks.
        byte += QChar::isMark(c) ? QByteArray() : suo.replace(manca, '?');
    }
    return byte;
}
