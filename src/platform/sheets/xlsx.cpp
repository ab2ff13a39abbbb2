/*
 * Reads the first sheet of an .xlsx package into rows of values. The Lettura constructor follows
 * the workbook's relations to the shared texts, the date styles and the sheet; righe() then cuts
 * the sheet's text into rows, parses one row at a time and lets celle() and valoreDi() turn it
 * into values. Shared texts and styles are loaded first because cells carry only positions in
 * them. A broken structure throws an Errore instead of giving part of the rows.
 */
#include "platform/documents/office_xml.h"
#include "platform/sheets/sheet_formats.h"
#include "platform/values/error.h"

using pugi::xml_node;

namespace {

constexpr qsizetype colonneMassime = 16384; // what a spreadsheet has
constexpr size_t righeMassime = 1048576;
constexpr qsizetype celleMassime = 10'000'000; // the empty ones between others included: they take memory too

[[noreturn]] void danneggiato(size_t riga)
{
    throw Errore(u"è danneggiato (riga %1)."_s.arg(riga + 1));
}

// Names without the prefix that some programs write before them.
bool detto(auto nodo, std::string_view nome)
{
    const std::string_view intero = nodo.name();
    const size_t duepunti = intero.find(':');
    return nome == (duepunti == std::string_view::npos ? intero : intero.substr(duepunti + 1));
}

// A null node when there is none; pugixml lets callers read attributes and children of that, and
// they come out empty.
xml_node figlio(xml_node nodo, std::string_view nome)
{
    return nodo.find_child([nome](xml_node uno) { return detto(uno, nome); });
}

// "_x000D_" is a character that XML cannot hold, "_x005F_" the underscore of a text that looks like one.
QString decodifica(xml_node nodo)
{
    QString testo = QString::fromUtf8(nodo.text().get());
    if (!testo.contains(u"_x"_s))
        return testo;
    static const QRegularExpression codice(u"_x([0-9A-Fa-f]{4})_"_s);
    QString risultato;
    qsizetype da = 0;
    for (const QRegularExpressionMatch &trovato : codice.globalMatch(testo)) {
        // The search goes on behind each match, so what was decoded is not decoded again:
        // "_x005F_x000D_" gives the text "_x000D_".
        risultato += testo.mid(da, trovato.capturedStart() - da) + QChar(trovato.captured(1).toUShort(nullptr, 16));
        da = trovato.capturedEnd();
    }
    return risultato + testo.mid(da);
}

// The texts of an entry with several formats, without the reading aid of Asian writing.
QString testoDi(xml_node voce)
{
    QString testo;
    for (const xml_node parte : voce.children()) {
        if (detto(parte, "t"))
            testo += decodifica(parte);
        else if (detto(parte, "r"))
            testo += testoDi(parte);
    }
    return testo;
}

QStringList testiComuni(const Pacchetto &pacchetto, const QString &parte)
{
    // Each child gives an entry, even an empty one: cells name a shared text by its position here.
    QStringList testi;
    const pugi::xml_document documento = leggiXml(pacchetto.leggi(parte), parte);
    for (const xml_node voce : documento.document_element().children())
        testi << testoDi(voce);
    return testi;
}

// A number format that shows a day or a time.
bool eData(int codice, const QString &formato)
{
    static const QRegularExpression parteFissa(uR"("[^"]*"|\\.|\[[^\]]*\])"_s);
    static const QRegularExpression partiData(u"[dmyhs]"_s, QRegularExpression::CaseInsensitiveOption);
    // Quoted, escaped and bracketed parts go first, or the d of "[Red]0.00" would make a date of
    // an amount. The ranges of codes count only where the file gives no format of its own.
    if (!formato.isEmpty())
        return QString(formato).remove(parteFissa).contains(partiData);
    return (codice >= 14 && codice <= 22) || (codice >= 27 && codice <= 36) || (codice >= 45 && codice <= 47)
           || (codice >= 50 && codice <= 58);
}

// Which cell styles show dates.
std::vector<bool> stiliData(const Pacchetto &pacchetto, const QString &parte)
{
    const pugi::xml_document documento = leggiXml(pacchetto.leggi(parte), parte);
    std::map<int, QString> formati;
    for (const xml_node formato : figlio(documento.document_element(), "numFmts").children())
        formati[formato.attribute("numFmtId").as_int()] = QString::fromUtf8(formato.attribute("formatCode").value());
    // In the order of cellXfs, since a cell's "s" is a position in this list.
    std::vector<bool> date;
    for (const xml_node stile : figlio(documento.document_element(), "cellXfs").children()) {
        const int codice = stile.attribute("numFmtId").as_int();
        date.push_back(eData(codice, formati.contains(codice) ? formati[codice] : QString()));
    }
    return date;
}

// Cuts the text of a sheet into its rows, since the whole of it as a tree would take many times its size.
std::vector<QByteArrayView> righeDi(const QByteArray &testo)
{
    const qsizetype elenco = testo.indexOf("sheetData");
    qsizetype da = elenco < 0 ? 0 : testo.indexOf('>', elenco) + 1;
    // Both a missing sheetData and a tag that never closes end up as 0 here.
    if (da == 0)
        danneggiato(0);
    std::vector<QByteArrayView> righe;
    // The character before the '>' tells "<sheetData/>", a sheet without rows.
    if (testo[da - 2] == '/')
        return righe;
    while (true) {
        da = testo.indexOf('<', da);
        const qsizetype chiusa = da < 0 ? -1 : testo.indexOf('>', da);
        if (chiusa < 0)
            danneggiato(righe.size());
        const QByteArray apertura = testo.mid(da + 1, chiusa - da - 1).simplified();
        if (apertura.startsWith('/') && apertura.endsWith("sheetData"))
            return righe;
        qsizetype a = chiusa + 1;
        if (!apertura.endsWith('/')) {
            // The closing tag repeats the opening name, prefix included: x:row r="1" looks for
            // "</x:row>".
            const QByteArray fine = "</" + (apertura + ' ').left((apertura + ' ').indexOf(' ')) + '>';
            const qsizetype trovata = testo.indexOf(fine, chiusa);
            if (trovata < 0)
                danneggiato(righe.size());
            a = trovata + fine.size();
        }
        // Views into testo, not copies: the caller keeps testo alive while it uses them.
        righe.push_back(QByteArrayView(testo).sliced(da, a - da));
        da = a;
    }
}

// "AB12" is the 28th column; 0 when the cell doesn't say.
qsizetype colonnaDi(xml_node cella)
{
    // For "AB12", A makes 1, B makes 1 * 26 + 2 = 28, and the digit ends the loop. Passing
    // colonneMassime ends it too, before the number can overflow, and celle() then refuses the
    // column.
    qsizetype colonna = 0;
    for (const char *c = cella.attribute("r").value(); *c >= 'A' && *c <= 'Z' && colonna <= colonneMassime; ++c)
        colonna = colonna * 26 + (*c - 'A' + 1);
    return colonna;
}

// Serves for one reading: righe() moves the collected rows out.
class Lettura
{
public:
    explicit Lettura(const QString &percorso) : m_pacchetto(percorso)
    {
        const QString libro = partePrincipale(m_pacchetto);
        const pugi::xml_document fogli = leggiXml(m_pacchetto.leggi(libro), libro);
        const pugi::xml_document relazioni = leggiXml(m_pacchetto.leggi(relazioniDi(libro)), relazioniDi(libro));
        const xml_node primo = figlio(fogli.document_element(), "sheets").first_child();
        // The attribute is usually "r:id"; "sheetId" is another name and doesn't match.
        const QByteArray chiave =
            primo.find_attribute([](pugi::xml_attribute uno) { return detto(uno, "id"); }).value();
        m_dal1904 = figlio(fogli.document_element(), "workbookPr").attribute("date1904").as_bool();
        for (const xml_node relazione : relazioni.document_element().children()) {
            const QString parte = parteIndicata(libro, relazione);
            const QByteArray tipo = valore(relazione, "Type");
            // Only the end is compared, because the URI before it differs between the strict and
            // the transitional form of the format.
            if (tipo.endsWith("/sharedStrings"))
                m_testi = testiComuni(m_pacchetto, parte);
            else if (tipo.endsWith("/styles"))
                m_date = stiliData(m_pacchetto, parte);
            else if (valore(relazione, "Id") == chiave)
                m_foglio = parte;
        }
        if (!m_pacchetto.contiene(m_foglio))
            throw Errore(u"non contiene fogli."_s);
    }

    RigheFoglio righe()
    {
        const QByteArray testo = m_pacchetto.leggi(m_foglio);
        for (const QByteArrayView riga : righeDi(testo)) {
            const pugi::xml_document letta = leggiXml(QByteArray::fromRawData(riga.data(), riga.size()), m_foglio);
            const size_t detta = letta.first_child().attribute("r").as_uint(); // empty rows may be left out
            // A first row with r="5" gets four empty ones before it and lands at index 4. A number
            // that is missing, too low or above righeMassime is ignored, and the row follows the
            // last one.
            if (detta > m_righe.size() + 1 && detta <= righeMassime)
                m_righe.resize(detta - 1);
            m_righe.push_back(celle(letta.first_child()));
            // The 1 is for the row itself, so that rows without cells use up the limit too.
            m_celle += m_righe.back().size() + 1;
            if (m_celle > celleMassime)
                throw Errore(u"ha troppe celle."_s);
        }
        return std::move(m_righe);
    }

private:
    void pretendi(bool sano) const
    {
        // celle() runs before its row is added, so the size is the index of the row being read.
        if (!sano)
            danneggiato(m_righe.size());
    }

    QVariantList celle(xml_node riga) const
    {
        pretendi(detto(riga, "row"));
        QVariantList valori;
        qsizetype ultima = 0;
        for (const xml_node cella : riga.children()) {
            if (detto(cella, "extLst")
                || (cella.type() == pugi::node_pcdata && QByteArray(cella.value()).trimmed().isEmpty()))
                continue;
            const qsizetype detta = colonnaDi(cella); // cells without a value may be left out
            const qsizetype colonna = detta == 0 ? ultima + 1 : detta;
            // Columns must rise: a repeated or backward one counts as damage, since values are
            // only appended.
            pretendi(detto(cella, "c") && colonna > ultima && colonna <= colonneMassime);
            ultima = colonna;
            if (QVariant contenuto = valoreDi(cella); contenuto.isValid()) {
                // With values in A and D only, two blanks go between and D gets index 3. Empty
                // cells at the end add nothing, so rows differ in length.
                while (valori.size() < colonna - 1)
                    valori << QVariant();
                valori << std::move(contenuto);
            }
        }
        return valori;
    }

    QVariant valoreDi(xml_node cella) const
    {
        const QByteArrayView tipo = cella.attribute("t").value();
        if (tipo == "inlineStr")
            return testoDi(figlio(cella, "is"));
        const xml_node contenuto = figlio(cella, "v");
        const QByteArrayView scritto = contenuto.text().get();
        if (scritto.isEmpty() || tipo == "e") // an error shown by the spreadsheet
            return {};
        if (tipo == "b")
            return contenuto.text().as_bool();
        // Results of text formulas ("str") and other kinds are kept as text.
        if (!tipo.isEmpty() && tipo != "n" && tipo != "s")
            return decodifica(contenuto);
        bool letto = false;
        const double numero = scritto.toDouble(&letto);
        pretendi(letto && std::isfinite(numero));
        if (tipo == "s") {
            pretendi(numero >= 0 && numero < double(m_testi.size()));
            return m_testi[qsizetype(numero)];
        }
        const size_t stile = cella.attribute("s").as_uint();
        const bool giorno = stile < m_date.size() && m_date[stile] && std::abs(numero) < 3e6; // up to the year 9999
        if (giorno && numero == 0) // what a formula makes of an empty cell
            return {};
        return giorno ? dataDi(numero) : QVariant(numero);
    }

    QVariant dataDi(double giorni) const
    {
        // 45000.5 is 15 March 2023 at 12:00. Files that count from 1904 have their day 0 on 1
        // January 1904, 1462 days later.
        const QDate giorno = QDate(1899, 12, 30).addDays(qint64(giorni) + (m_dal1904 ? 1462 : 0));
        const int secondi = int(std::lround((giorni - std::floor(giorni)) * 86400));
        if (secondi == 0)
            return giorno;
        // Rounding can give 86400 seconds, which addSecs() carries into the next day.
        return QDateTime(giorno, QTime(0, 0)).addSecs(secondi);
    }

    Pacchetto m_pacchetto;
    QString m_foglio;
    QStringList m_testi;
    std::vector<bool> m_date;
    bool m_dal1904 = false;
    RigheFoglio m_righe;
    qsizetype m_celle = 0;
};

} // namespace

RigheFoglio leggiXlsx(const QString &percorso)
{
    return Lettura(percorso).righe();
}
