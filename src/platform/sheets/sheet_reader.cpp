#include "platform/sheets/sheet_reader.h"

#include "platform/sheets/sheet_formats.h"
#include "platform/values/error.h"
#include "platform/values/format.h"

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
    const QByteArray inizio = file.peek(4);
    if (inizio.startsWith("PK"))
        return leggiXlsx(percorso);
    if (inizio.startsWith("\xD0\xCF\x11\xE0"))
        return leggiXls(percorso);
    return leggiCsv(file.readAll());
}

bool vuota(const QVariantList &riga)
{
    return std::ranges::all_of(riga,
                               [](const QVariant &cella) { return cella.isNull() || cella.toString().isEmpty(); });
}

} // namespace

Foglio Foglio::leggi(const QString &percorso)
try {
    Foglio foglio;
    foglio.righe = leggiRighe(percorso);
    std::erase_if(foglio.righe, vuota);
    if (foglio.righe.empty())
        return foglio;
    for (int i = 0; i < int(foglio.righe.front().size()); ++i)
        foglio.colonne << foglio.testo(0, i).trimmed();
    foglio.righe.erase(foglio.righe.begin());
    return foglio;
} catch (const std::exception &errore) {
    throw Errore(u"Impossibile leggere il file %1: %2"_s.arg(QDir::toNativeSeparators(percorso),
                                                             QString::fromUtf8(errore.what())));
}

int Foglio::colonna(QStringView nome) const
{
    const QString cercata = senzaSpazi(nome);
    const auto trovata = std::ranges::find(colonne, cercata, senzaSpazi);
    return trovata == colonne.end() ? -1 : int(trovata - colonne.begin());
}

QVariant Foglio::cella(size_t riga, int colonna) const
{
    return colonna < 0 ? QVariant() : righe.at(riga).value(colonna);
}

QString Foglio::testo(size_t riga, int colonna) const
{
    const QVariant valore = cella(riga, colonna);
    switch (valore.typeId()) {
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
    bool numero = false;
    const double letto = QLocale(QLocale::Italian, QLocale::Italy).toDouble(valore.toString().trimmed(), &numero);
    return numero ? std::optional(letto) : std::nullopt;
}

QDate Foglio::data(size_t riga, int colonna) const
{
    const QVariant valore = cella(riga, colonna);
    if (valore.typeId() == QMetaType::QDate || valore.typeId() == QMetaType::QDateTime)
        return valore.toDate();
    const QString testo = valore.toString().trimmed().left(10);
    const QDate italiana = QDate::fromString(testo, u"d/M/yyyy"_s);
    return italiana.isValid() ? italiana : QDate::fromString(testo, Qt::ISODate);
}

std::optional<Euro> Foglio::euro(size_t riga, int colonna) const
{
    const QVariant valore = cella(riga, colonna);
    return valore.typeId() == QMetaType::Double ? std::optional(Euro::arrotonda(valore.toDouble()))
                                                : Euro::daTesto(valore.toString());
}
