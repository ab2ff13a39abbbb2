/*
 * Reads a table out of a file of another program and gives its cells as text, number, day or
 * amount. The first bytes choose one of three format readers, whose rows are then stripped of
 * blank ones and of the heading row. The lists righe and numeri run in parallel and have to change
 * together. The typed getters all take the cell through cella, so a missing column or a short row
 * reaches them as Null.
 */
#include "platform/sheets/sheet_reader.h"

#include "platform/sheets/sheet_formats.h"
#include "platform/values/format.h"
#include "platform/values/long_work.h"
#include "platform/values/unreadable_file.h"

namespace {

QString senzaSpazi(QStringView testo)
{
    return testo.toString().remove(u' ').toLower();
}

RigheFoglio leggiRighe(const QString &percorso)
{
    QFile file(percorso);
    if (!file.open(QIODevice::ReadOnly))
        throw Errore(file.errorString());
    // A peek leaves the position at the start, so readAll below still gets these four bytes.
    const QByteArray inizio = file.peek(4);
    if (inizio.startsWith("PK"))
        return leggiXlsx(percorso);
    if (inizio.startsWith("\xD0\xCF\x11\xE0"))
        return leggiXls(percorso);
    return leggiCsv(file.readAll());
}

// A row without cells counts as empty too.
bool vuota(const QVariantList &riga)
{
    return std::ranges::all_of(riga, [](const QVariant &cella) { return cella.toString().trimmed().isEmpty(); });
}

} // namespace

Foglio Foglio::leggi(const QString &percorso, PrimaRiga prima)
try {
    Foglio foglio;
    // The count includes the blank rows that are dropped: with the second one blank, numeri starts
    // 1, 3.
    for (int numero = 1; QVariantList & riga : leggiRighe(percorso)) {
        if (!vuota(riga)) {
            foglio.righe.push_back(std::move(riga));
            foglio.numeri.push_back(numero);
        }
        ++numero;
    }
    if (foglio.righe.empty() || prima == SenzaIntestazione)
        return foglio;
    // The headings come from the first row that isn't blank, and through testo, so a number or a
    // day can be a heading.
    for (int i = 0; i < int(foglio.righe.front().size()); ++i)
        foglio.colonne << foglio.testo(0, i).trimmed();
    foglio.righe.erase(foglio.righe.begin());
    foglio.numeri.erase(foglio.numeri.begin());
    return foglio;
} catch (const Interrotto &) {
    // A stop goes on as it is, not as an unreadable file.
    throw;
} catch (const std::exception &errore) {
    throw FileIllegibile(percorso, errore);
}

int Foglio::colonna(QStringView nome) const
{
    const QString cercata = senzaSpazi(nome);
    // Both sides are normalized, and of equal headings the first wins.
    const auto trovata = std::ranges::find(colonne, cercata, senzaSpazi);
    return trovata == colonne.end() ? -1 : int(trovata - colonne.begin());
}

QVariant Foglio::cella(size_t riga, int colonna) const
{
    // A column of -1 gives Null, as does one past the end of a short row; a wrong row throws.
    return colonna < 0 ? QVariant() : righe.at(riga).value(colonna);
}

QString Foglio::testo(size_t riga, int colonna) const
{
    const QVariant valore = cella(riga, colonna);
    switch (valore.typeId()) {
    // Fifteen digits hide the binary remainder: 0.1 + 0.2 gives "0,3".
    case QMetaType::Double: return QString::number(valore.toDouble(), 'g', 15).replace(u'.', u',');
    case QMetaType::QDate: return testoDi(valore, Formato::Data);
    case QMetaType::QDateTime: return testoDi(valore, Formato::DataOra);
    case QMetaType::Bool: return valore.toBool() ? u"1"_s : u"0"_s;
    default: return valore.toString();
    }
}

std::optional<double> Foglio::numero(size_t riga, int colonna) const
{
    const QVariant valore = cella(riga, colonna);
    if (valore.typeId() == QMetaType::Double)
        return valore.toDouble();
    static const QRegularExpression falseMigliaia(uR"(^\s*[+-]?0\d*\.)"_s); // "0.125" is not 125
    if (valore.toString().contains(falseMigliaia))
        return std::nullopt;
    bool numero = false;
    // In Italian the point parts thousands: "1.234,5" is 1234.5.
    const double letto = QLocale(QLocale::Italian, QLocale::Italy).toDouble(valore.toString().trimmed(), &numero);
    return numero && std::isfinite(letto) ? std::optional(letto) : std::nullopt; // Qt also reads "nan" and "inf"
}

QDate Foglio::data(size_t riga, int colonna) const
{
    const QVariant valore = cella(riga, colonna);
    if (valore.typeId() == QMetaType::QDate || valore.typeId() == QMetaType::QDateTime)
        return valore.toDate();
    static const QRegularExpression ora(uR"([ T]\d{1,2}[:.]\d\d.*$)"_s);
    static const QRegularExpression iso(uR"(^(\d{4})-(\d\d)-(\d\d)$)"_s);
    if (valore.typeId() != QMetaType::QString) // the digits of a number are no day
        return {};
    // The time goes first, since iso must match up to the end: "2025-12-31T10:30" becomes
    // "2025-12-31", then "31/12/2025".
    return dataDaTesto(valore.toString().trimmed().remove(ora).replace(iso, uR"(\3/\2/\1)"_s));
}

std::optional<Euro> Foglio::euro(size_t riga, int colonna) const
{
    // A spreadsheet saves all decimals of what it has computed. None ends in zero: "1,200" may be thousands.
    static const QRegularExpression nonArrotondato(uR"(^\s*-?\d+,(\d{4,}|\d\d[1-9])\s*$)"_s);
    const QVariant valore = cella(riga, colonna);
    // "1234,5678" and "12,345" go on to numero; "1,200" and "12,5" are left to Euro::daTesto.
    if (valore.typeId() != QMetaType::Double && !valore.toString().contains(nonArrotondato))
        return Euro::daTesto(valore.toString());
    constexpr double massimo = 1e13; // as for a text; the cents of a larger number would overflow
    // What numero can't read becomes massimo, which the next line turns into nothing.
    const double letto = numero(riga, colonna).value_or(massimo);
    return std::abs(letto) < massimo ? std::optional(Euro::arrotonda(letto)) : std::nullopt;
}
