#include "platform/documents/libreoffice.h"
#include "platform/sheets/sheet_formats.h"
#include "platform/sheets/sheet_reader.h"
#include "platform/values/error.h"
#include "platform/values/files.h"

#include <QStringDecoder>
#include <QtEndian>

#pragma push_macro("signals")
#undef signals
#include <gsf/gsf.h>
#pragma pop_macro("signals")

namespace {

// The workbook's records; nothing when the file around them is broken.
QByteArray flussoDelLibro(const QByteArray &file)
{
    using Ingresso = std::unique_ptr<GsfInput, decltype(&g_object_unref)>;
    gsf_init();
    const Ingresso memoria(gsf_input_memory_new(reinterpret_cast<const guint8 *>(file.constData()), file.size(), false),
                           g_object_unref);
    const Ingresso radice(GSF_INPUT(gsf_infile_msole_new(memoria.get(), nullptr)), g_object_unref);
    if (!radice)
        return {};
    for (const char *nome : {"Workbook", "Book", "WORKBOOK", "BOOK", "workbook", "book"}) {
        const Ingresso libro(gsf_infile_child_by_name(GSF_INFILE(radice.get()), nome), g_object_unref);
        if (!libro || gsf_input_size(libro.get()) > file.size())
            continue;
        QByteArray letto(gsf_input_size(libro.get()), '\0');
        if (gsf_input_read(libro.get(), size_t(letto.size()), reinterpret_cast<guint8 *>(letto.data())))
            return letto;
    }
    return {};
}

struct Pezzo
{
    quint16 tipo;
    QByteArrayView dati;
};

// Takes the next record off the rest; nothing at the end, or where the chain is broken.
std::optional<Pezzo> prossimo(QByteArrayView &resto)
{
    constexpr quint16 ultimoTipo = 0x10FF, lunghezzaMassima = 8224;
    if (resto.size() < 4)
        return {};
    const auto tipo = qFromLittleEndian<quint16>(resto.data());
    const auto lunghezza = qFromLittleEndian<quint16>(resto.data() + 2);
    if (tipo > ultimoTipo || lunghezza > lunghezzaMassima || 4 + lunghezza > resto.size())
        return {};
    const Pezzo pezzo{tipo, resto.sliced(4, lunghezza)};
    resto = resto.sliced(4 + lunghezza);
    return pezzo;
}

// The format has no checksum, and LibreOffice skips what it can't read without a word. But each record says where the
// next begins, and a stretch that was overwritten breaks that chain before the end of the first sheet.
bool integro(QByteArrayView resto)
{
    constexpr quint16 inizio = 0x0809, fine = 0x000A;
    int aperti = 0;
    int conclusi = 0; // what all sheets share, then the first sheet
    int vuoti = 0; // some programs leave one
    while (const auto pezzo = prossimo(resto)) {
        vuoti = pezzo->tipo == 0 && aperti > 0 ? vuoti + 1 : 0;
        if (vuoti > 2)
            return false;
        if (pezzo->tipo == inizio)
            ++aperti;
        else if (pezzo->tipo == fine && --aperti == 0 && ++conclusi == 2)
            return true;
    }
    return false;
}

} // namespace

// The old binary format is left to LibreOffice: it knows the results of formulas, and a damaged file can only bring
// down a process of its own.
RigheFoglio leggiXls(const QString &percorso)
{
    const QString nonValido = u"non è un foglio valido, è danneggiato, o una password lo protegge."_s;
    if (!integro(flussoDelLibro(leggiFile(percorso))))
        throw Errore(nonValido);
    const QTemporaryDir cartella;
    const QString convertito = cartella.filePath(u"foglio.xlsx"_s);
    // Left to guess, it would read a damaged file as a text.
    for (const QString &filtro : {u"MS Excel 97"_s, u"MS Excel 95"_s}) {
        try {
            LibreOffice::converti({{percorso, convertito, filtro}});
        } catch (const LibreOffice::NonConvertiti &) {
            continue;
        }
        return leggiXlsx(convertito);
    }
    throw Errore(nonValido);
}

QStringList nomiFogli(const QString &percorso)
{
    constexpr quint16 foglio = 0x0085;
    constexpr int inizioNome = 8; // the byte before it says whether its letters take one byte or two
    QStringList nomi;
    const QByteArray libro = flussoDelLibro(leggiFile(percorso));
    QByteArrayView resto(libro);
    while (const auto pezzo = prossimo(resto)) {
        if (pezzo->tipo != foglio || pezzo->dati.size() < inizioNome)
            continue;
        const QByteArrayView nome = pezzo->dati.sliced(inizioNome);
        if (pezzo->dati[inizioNome - 1] & 1)
            nomi << QStringDecoder(QStringDecoder::Utf16LE)(nome);
        else
            nomi << QString::fromLatin1(nome);
    }
    return nomi;
}
