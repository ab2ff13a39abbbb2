/*
 * Turns sound sample files into damaged ones, each fixed by its number alone, so that a failure
 * can be made again. mutante picks a seed and hands its bytes to a Guastatore, which strikes them
 * a few times at random places. The damage goes mostly into the pieces before they are wrapped
 * into a file, and at times into the finished file. Since the random draws form one sequence,
 * adding, removing or reordering a draw changes the files behind the numbers.
 */
#include "platform/documents/package.h"
#include "platform/values/files.h"
#include "reader.h"

namespace {

// Values at and just past the limits of 32 and 64 bits and of floating point, and one with a
// decimal comma.
const QByteArrayList numeriEstremi =
    QByteArray(
        "0 -1 00 13 32 255 9999 65536 2147483647 2147483648 -2147483648 4294967295 9999999999999 "
        "9223372036854775807 -9223372036854775808 99999999999999999999999 1e17 1e308 -1e308 1e-320 nan inf 0,005")
        .split(' ');
// The bar separates the entries, so it can't be one of them. A real zero byte would end the
// literal; colpisci writes those itself.
const QByteArrayList segni =
    QByteArray("\r\n|\n|\n\n|\t| |;|,|\"|'|\\|/|../|%1|%|*|[|<|>|&|&#0;|{|}|(|=|=?|--|:|@|\xFF\xFE|"
               "\xEF\xBB\xBF|\xC3|\xED\xA0\x80|\xF0\x9F\x98\x80|\xD9\xA3|\xC3\x9F|\x1A")
        .split('|');

class Guastatore
{
public:
    explicit Guastatore(int numero) : m_caso(quint32(numero)) { }

    // Gives 0 to limite - 1, and 0 for an empty range, so empty data needs no check by the
    // callers.
    qsizetype sotto(qsizetype limite) { return limite > 0 ? m_caso.bounded(qint64(limite)) : 0; }
    void guasta(QByteArray &dati)
    {
        // The upper bound is 1, 2, 4 or 8, so few blows are likelier than many.
        for (qsizetype volte = 1 + sotto(1 << sotto(4)); volte > 0; --volte)
            colpisci(dati, sotto(dati.size()));
    }

private:
    const QByteArray &uno(const QByteArrayList &tra) { return tra[sotto(tra.size())]; }
    void colpisci(QByteArray &dati, qsizetype dove);
    void cambiaNumero(QByteArray &dati, qsizetype dove);
    void cambiaElemento(QByteArray &dati, qsizetype dove);

    QRandomGenerator m_caso;
};

void Guastatore::colpisci(QByteArray &dati, qsizetype dove)
{
    const qsizetype quanti = 1 + sotto(1 << sotto(9));
    // Near the end the data grows by what doesn't fit.
    const auto sovrascrivi = [&](const QByteArray &altro) { dati.replace(dove, altro.size(), altro); };
    switch (sotto(16)) {
    case 0: return sovrascrivi(QByteArray(1, char(sotto(256))));
    case 1: return sovrascrivi(QByteArray(1 + sotto(4), "\0\x7F\x80\xFF"[sotto(4)]));
    case 2: return sovrascrivi(QByteArray(quanti, " 09"[sotto(3)]));
    case 3: return sovrascrivi(dati.mid(sotto(dati.size()), quanti));
    case 4: return sovrascrivi(uno(numeriEstremi));
    case 5: dati.remove(dove, quanti); return;
    case 6: dati.insert(dove, uno(segni)); return;
    case 7: dati.insert(dove, dati.mid(sotto(dati.size()), quanti)); return;
    case 8: return sotto(2) ? dati.truncate(dove) : sovrascrivi(uno(segni));
    case 9:
    case 10:
    case 11: return cambiaNumero(dati, dove);
    default: return cambiaElemento(dati, dove);
    }
}

void Guastatore::cambiaNumero(QByteArray &dati, qsizetype dove)
{
    const auto cifra = [](char c) { return c >= '0' && c <= '9'; };
    // Without a digit from here on, the search stops at the end and the new number is appended.
    // Starting at the 3 of 13, only the 3 is replaced.
    const auto inizio = std::find_if(dati.cbegin() + dove, dati.cend(), cifra);
    dati.replace(inizio - dati.cbegin(), std::find_if_not(inizio, dati.cend(), cifra) - inizio, uno(numeriEstremi));
}

// A line, a tag, a group or a word goes, moves or is repeated, at times by the thousand: that finds deep nesting and
// work that grows with the square.
void Guastatore::cambiaElemento(QByteArray &dati, qsizetype dove)
{
    constexpr qsizetype massimo = 200'000;
    // The tag bracket is listed twice to be drawn twice as often.
    const char confine = "\n<<{\\ "[sotto(6)];
    const qsizetype inizio = std::max<qsizetype>(dati.lastIndexOf(confine, dove), 0);
    qsizetype fine = inizio;
    for (qsizetype elementi = 1 + sotto(1 << sotto(4)); elementi > 0 && fine >= 0; --elementi)
        fine = dati.indexOf(confine, fine + 1);
    // With no further boundary, up to 64 bytes are taken instead of all the rest.
    const QByteArray elemento = dati.mid(inizio, fine < 0 ? 1 + sotto(64) : fine - inizio);
    if (sotto(2) == 0) {
        // One time in sixteen the element is repeated en masse, within massimo bytes: 3 bytes
        // allow at most 49999 copies.
        dati.insert(inizio, elemento.repeated(sotto(16) ? 1 : sotto(massimo / (elemento.size() + 1))));
        return;
    }
    dati.remove(inizio, elemento.size());
    if (sotto(2) == 0)
        dati.insert(std::max<qsizetype>(dati.indexOf(confine, sotto(dati.size())), 0), elemento);
}

} // namespace

QByteArray mutante(const Semi &semi, int numero)
{
    Seme seme = semi[size_t(numero) % semi.size()];
    // The first numbers give the seeds unharmed, so a reader is also tried on sound files.
    if (size_t(numero) < semi.size())
        return seme.avvolgi(seme.contenuti);
    Guastatore guastatore(numero);
    if (guastatore.sotto(5) == 0) {
        QByteArray file = seme.avvolgi(seme.contenuti);
        guastatore.guasta(file);
        return file;
    }
    // The longer of two: there is more in it to read.
    QByteArray &uno = seme.contenuti[guastatore.sotto(seme.contenuti.size())];
    QByteArray &altro = seme.contenuti[guastatore.sotto(seme.contenuti.size())];
    guastatore.guasta(uno.size() > altro.size() ? uno : altro);
    return seme.avvolgi(seme.contenuti);
}

Seme Seme::daPacchetto(const QString &percorso)
{
    const Pacchetto pacchetto(percorso);
    QStringList nomi = pacchetto.parti();
    // Left out of the rebuilt package too, so damage isn't spent on them.
    nomi.removeIf([](const QString &nome) { return nome.contains(u"theme") || nome.startsWith(u"docProps"); });
    QByteArrayList contenuti;
    for (const QString &nome : nomi)
        contenuti << pacchetto.leggi(nome);
    // The names are copied, since the function outlives this call. They pair with the contents by
    // position, and the zip is written anew around the damaged parts.
    return {contenuti, [nomi](const QByteArrayList &guasti) {
                Pacchetto nuovo;
                for (qsizetype i = 0; i < nomi.size(); ++i)
                    nuovo.scrivi(nomi[i], guasti[i]);
                nuovo.salva(fileDiLavoro(u"pacchetto.zip"_s));
                return leggiFile(fileDiLavoro(u"pacchetto.zip"_s));
            }};
}
