/*
 * Filters, recases and tags short texts. The filters hand a test to one helper that copies the
 * accepted characters in their order. The two case rules walk over a lowered text with a flag that
 * says whether the next character begins a word. Reading and writing a tag share one search, so
 * both agree on where a value begins and ends.
 */
#include "platform/values/texts.h"

#include "platform/values/plain_letters.h"

namespace {

bool letteraAscii(QChar c)
{
    return (c >= u'A' && c <= u'Z') || (c >= u'a' && c <= u'z');
}

bool cifra(QChar c)
{
    return c >= u'0' && c <= u'9';
}

template<class Regola> QString tieni(const QString &testo, Regola regola)
{
    QString risultato;
    std::ranges::copy_if(testo, std::back_inserter(risultato), regola);
    return risultato;
}

// The value of a tag: from behind the tag to the next one or to the end.
std::optional<std::pair<qsizetype, qsizetype>> posto(const QString &testo, const QString &nome)
{
    // The tag is found in any case, and its value ends at the first "<" behind it, whatever that
    // opens. In "<Tel>051<Fax>02" the name "tel" gives start 5 and length 3.
    const QString tag = u'<' + nome + u'>';
    const qsizetype trovato = testo.indexOf(tag, 0, Qt::CaseInsensitive);
    if (trovato < 0)
        return std::nullopt;
    const qsizetype inizio = trovato + tag.size();
    const qsizetype fine = testo.indexOf(u'<', inizio);
    return std::pair(inizio, (fine < 0 ? testo.size() : fine) - inizio);
}

} // namespace

QString Testi::normalizzaLettere(const QString &testo, bool conSpazi)
{
    // Accents go first: the filter knows plain letters only and would drop an accented one.
    return tieni(senzaAccenti(testo),
                 [conSpazi](QChar c) { return letteraAscii(c) || c == u'*' || (conSpazi && c == u' '); });
}

QString Testi::filtraCaratteri(const QString &testo, Ammessi ammessi)
{
    return tieni(testo, [ammessi](QChar c) {
        // Ascii keeps blanks but drops tabs and line breaks; the other two drop blanks as well.
        if (ammessi == Ammessi::Ascii)
            return c >= u' ' && c <= QChar(127);
        return letteraAscii(c) || cifra(c) || (ammessi == Ammessi::NomeFile && u".-_"_s.contains(c));
    });
}

QString Testi::soloCifre(const QString &testo)
{
    return tieni(testo, cifra);
}

QString Testi::inizialiMaiuscole(const QString &testo)
{
    QString risultato = testo.trimmed().toLower();
    bool iniziale = true;
    bool traParentesi = false;
    for (QChar &c : risultato) {
        // Worked out before the letter is raised, so "(bo)" becomes "(BO)". Without a closing
        // bracket the rest is raised to the end.
        traParentesi = c == u'(' || (traParentesi && c != u')');
        if (iniziale || traParentesi)
            c = c.toUpper();
        iniziale = c.isSpace();
    }
    return risultato;
}

QString Testi::capitalizzaTesto(const QString &testo)
{
    const qsizetype parentesi = testo.indexOf(u'(');
    // Only the part before the bracket is lowered, so capitals behind it survive: "D'ANGELO (BO)"
    // gives "D'Angelo (BO)".
    QString risultato = parentesi < 0 ? testo.toLower() : testo.left(parentesi).toLower() + testo.mid(parentesi);
    bool iniziale = true;
    for (QChar &c : risultato) {
        if (iniziale)
            c = c.toUpper();
        iniziale = u" '."_s.contains(c);
    }
    return risultato;
}

QString Testi::siNo(const QVariant &valore)
{
    if (valore.isNull())
        return {};
    return valore.toInt() != 0 ? u"Sì"_s : u"No"_s;
}

QString Testi::testoModifica(const QString &etichetta, const QString &vecchio, const QString &nuovo,
                             bool ancheInvariato)
{
    const QString prima = vecchio.trimmed();
    const QString dopo = nuovo.trimmed();
    if (prima != dopo)
        return etichetta + u": sostituito ["_s + prima + u"] con ["_s + dopo + u']';
    return ancheInvariato ? etichetta + u": invariato ["_s + dopo + u']' : QString();
}

std::optional<QString> Testi::leggiTag(const QString &testo, const QString &nome)
{
    const auto dove = posto(testo, nome);
    return dove ? std::optional(testo.mid(dove->first, dove->second)) : std::nullopt;
}

QString Testi::scriviTag(const QString &testo, const QString &nome, const QString &valore, bool conChiusura)
{
    // The replaced stretch stops before the next "<", so a closing tag that is already there stays
    // and conChiusura plays no part.
    if (const auto dove = posto(testo, nome))
        return QString(testo).replace(dove->first, dove->second, valore.trimmed());
    return testo.trimmed() + u'<' + nome + u'>' + valore.trimmed() + (conChiusura ? u"</"_s + nome + u'>' : QString());
}
