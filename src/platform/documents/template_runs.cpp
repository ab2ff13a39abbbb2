/*
 * Turns one line of template text into runs, each with the look that holds where it stands.
 * leggiBrani cuts the line with one expression, and the number of the group that matched decides
 * who reads the piece: braces go to traGraffe, angle brackets to traAngoli. The latter gets the
 * look by reference, so its marks change it for the pieces that follow. What can't be read throws
 * Errore.
 */
#include "platform/documents/template_runs.h"

#include "platform/values/error.h"

using Word::Brano;

namespace {

Brano con(Brano aspetto, Brano::Tipo tipo, const QString &testo, const QStringList &voci = {})
{
    aspetto.tipo = tipo;
    aspetto.testo = testo;
    aspetto.voci = voci;
    return aspetto;
}

// {nome} {nome=proposta} {nome: una; altra} {nome?} {#segnalibro} {#segnalibro=testo} {$Variabile}
Brano traGraffe(const QString &testo, const Brano &aspetto)
{
    static const QRegularExpression forma(u"^([#$]?)(\\w+)(?:(\\?)|([=:])(.*))?$"_s);
    const QRegularExpressionMatch parti = forma.match(testo);
    const QString nome = parti.captured(2);
    const QString segno = parti.captured(1);
    // A name alone goes with either sign, but only the bookmark may take a text too:
    // {#firma=Rossi} passes, {$Nome=x} and {#firma?} don't.
    const bool siPuo =
        segno.isEmpty() || parti.capturedEnd(2) == testo.size() || (segno == u"#" && parti.captured(4) == u"=");
    if (!parti.hasMatch() || !siPuo)
        throw Errore(u"campo non valido {%1}"_s.arg(testo));
    if (segno == u"#")
        return con(aspetto, Brano::Segnalibro, nome, {parti.captured(5)});
    if (segno == u"$")
        return con(aspetto, Brano::Istruzione, u"DOCVARIABLE "_s + nome, {u"{$%1}"_s.arg(nome)});
    if (parti.captured(3) == u"?")
        return con(aspetto, Brano::Casella, nome);
    if (parti.captured(4) == u":") {
        static const QRegularExpression separatore(u"\\s*;\\s*"_s);
        return con(aspetto, Brano::Elenco, nome, parti.captured(5).trimmed().split(separatore, Qt::SkipEmptyParts));
    }
    return con(aspetto, Brano::Campo, nome, parti.captured(4) == u"=" ? QStringList(parti.captured(5)) : QStringList());
}

// A mark that changes the look gives no run.
std::optional<Brano> traAngoli(const QString &segno, Brano &aspetto)
{
    static const QHash<QString, bool Brano::*> aspetti{
        {u"b"_s, &Brano::grassetto}, {u"i"_s, &Brano::corsivo}, {u"u"_s, &Brano::sottolineato}};
    const bool chiude = segno.startsWith(u'/');
    // mid(1) drops the slash of a closing mark. A name that isn't in the table gives a null member
    // pointer, and the tests below then see the whole mark, so a closing tab is refused.
    if (const auto membro = aspetti.value(segno.mid(chiude))) {
        aspetto.*membro = !chiude;
        return {};
    }
    if (segno == u"tab" || segno == u"br")
        return con(aspetto, Brano::Testo, segno == u"tab" ? u"\t"_s : u"\n"_s);
    if (segno == u"pagina")
        return con(aspetto, Brano::Istruzione, Word::numeroPagina.testo, Word::numeroPagina.voci);
    if (segno == u"prossimo")
        return con(aspetto, Brano::Istruzione, u"NEXT"_s);
    throw Errore(u"segno sconosciuto <%1>"_s.arg(segno));
}

} // namespace

std::vector<Brano> leggiBrani(const QString &riga, Brano aspetto)
{
    static const QRegularExpression forma(uR"(([^\\{}«»<]+)|\\(.)|\{([^{}]*)\}|«([^«»]+)»|<([^<>]*)>|.)"_s);
    std::vector<Brano> brani;
    for (const QRegularExpressionMatch &trovato : forma.globalMatch(riga)) {
        // Groups 1 to 5 are the alternatives in their order. 0 means that only the last dot
        // matched, as with a brace or a backslash that has no partner.
        const int quale = trovato.lastCapturedIndex();
        const QString testo = trovato.captured(quale);
        if (quale == 0)
            throw Errore(u"il segno %1 è rimasto solo"_s.arg(testo));
        if (quale <= 2) {
            // Only in plain text does ~ become a space that doesn't break; \~ comes from group 2
            // and stays a tilde.
            const QString unito = quale == 1 ? QString(testo).replace(u'~', QChar::Nbsp) : testo;
            brani.push_back(con(aspetto, Brano::Testo, unito));
        } else if (quale == 3) {
            brani.push_back(traGraffe(testo, aspetto));
        } else if (quale == 4) {
            // The switches behind the first backslash belong to the field but aren't shown:
            // «Cognome \* Upper» shows «Cognome».
            brani.push_back(con(aspetto, Brano::Istruzione, u"MERGEFIELD "_s + testo,
                                {u'«' + testo.section(u" \\"_s, 0, 0) + u'»'}));
        } else if (const auto brano = traAngoli(testo, aspetto)) {
            brani.push_back(*brano);
        }
    }
    return brani;
}
