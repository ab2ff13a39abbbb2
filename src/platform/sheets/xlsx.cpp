#include "platform/documents/office_xml.h"
#include "platform/sheets/sheet_formats.h"
#include "platform/values/error.h"

using pugi::xml_node;

namespace {

// Names without the prefix that some programs write before them.
bool detto(xml_node nodo, std::string_view nome)
{
    const std::string_view intero = nodo.name();
    const size_t duepunti = intero.find(':');
    return nome == (duepunti == std::string_view::npos ? intero : intero.substr(duepunti + 1));
}

xml_node figlio(xml_node nodo, std::string_view nome)
{
    return nodo.find_child([nome](xml_node uno) { return detto(uno, nome); });
}

// The texts of an entry with several formats, without the reading aid of Asian writing.
QString testoDi(xml_node voce)
{
    QString testo;
    for (const xml_node parte : voce.children()) {
        if (detto(parte, "t"))
            testo += QString::fromUtf8(parte.text().get());
        else if (detto(parte, "r"))
            testo += testoDi(parte);
    }
    return testo;
}

QStringList testiComuni(const Pacchetto &pacchetto, const QString &parte)
{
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
    std::vector<bool> date;
    for (const xml_node stile : figlio(documento.document_element(), "cellXfs").children()) {
        const int codice = stile.attribute("numFmtId").as_int();
        date.push_back(eData(codice, formati.contains(codice) ? formati[codice] : QString()));
    }
    return date;
}

class Lettura
{
public:
    explicit Lettura(const QString &percorso) : m_pacchetto(percorso)
    {
        const QString libro = partePrincipale(m_pacchetto);
        const pugi::xml_document fogli = leggiXml(m_pacchetto.leggi(libro), libro);
        const pugi::xml_document relazioni = leggiXml(m_pacchetto.leggi(relazioniDi(libro)), relazioniDi(libro));
        const xml_node primo = figlio(fogli.document_element(), "sheets").first_child();
        m_dal1904 = figlio(fogli.document_element(), "workbookPr").attribute("date1904").as_bool();
        for (const xml_node relazione : relazioni.document_element().children()) {
            const QString parte = parteIndicata(libro, relazione);
            const QByteArray tipo = valore(relazione, "Type");
            if (tipo.endsWith("/sharedStrings"))
                m_testi = testiComuni(m_pacchetto, parte);
            else if (tipo.endsWith("/styles"))
                m_date = stiliData(m_pacchetto, parte);
            else if (valore(relazione, "Id") == valore(primo, "r:id"))
                m_foglio = parte;
        }
        if (!m_pacchetto.contiene(m_foglio))
            throw Errore(u"non contiene fogli."_s);
    }

    // Row by row, since the whole sheet as a tree would take many times its size.
    RigheFoglio righe() const
    {
        QByteArray testo = m_pacchetto.leggi(m_foglio);
        const qsizetype radice = testo.indexOf("worksheet");
        const qsizetype minore = testo.lastIndexOf('<', radice);
        const QByteArray nome = testo.mid(minore + 1, radice - minore - 1) + "row";
        const QByteArray inizio = '<' + nome;
        const QByteArray fine = "</" + nome + '>';

        RigheFoglio trovate;
        for (qsizetype da = testo.indexOf(inizio); da >= 0; da = testo.indexOf(inizio, da)) {
            const qsizetype chiusa = testo.indexOf('>', da);
            const bool senzaCelle = chiusa > 0 && testo[chiusa - 1] == '/';
            const qsizetype a = senzaCelle ? chiusa + 1 : testo.indexOf(fine, da) + fine.size();
            if (chiusa < 0 || a <= da)
                throw Errore(u"è danneggiato."_s);
            pugi::xml_document riga;
            riga.load_buffer_inplace(testo.data() + da, size_t(a - da),
                                     pugi::parse_default | pugi::parse_ws_pcdata_single, pugi::encoding_utf8);
            trovate.push_back(celle(riga.first_child()));
            da = a;
        }
        return trovate;
    }

private:
    QVariantList celle(xml_node riga) const
    {
        QVariantList valori;
        for (const xml_node cella : riga.children()) {
            qsizetype colonna = 0; // "AB12": cells without a value may be left out
            for (const char *c = cella.attribute("r").value(); *c >= 'A' && *c <= 'Z'; ++c)
                colonna = colonna * 26 + (*c - 'A' + 1);
            while (valori.size() < colonna - 1)
                valori << QVariant();
            valori << valoreDi(cella);
        }
        return valori;
    }

    QVariant valoreDi(xml_node cella) const
    {
        const QByteArrayView tipo = cella.attribute("t").value();
        if (tipo == "inlineStr")
            return testoDi(figlio(cella, "is"));
        const xml_node contenuto = figlio(cella, "v");
        if (!contenuto)
            return {};
        if (tipo == "s")
            return m_testi.value(contenuto.text().as_int());
        if (tipo == "b")
            return contenuto.text().as_bool();
        if (tipo == "e") // an error shown by the spreadsheet
            return {};
        if (!tipo.isEmpty() && tipo != "n")
            return QString::fromUtf8(contenuto.text().get());
        const double numero = contenuto.text().as_double();
        const size_t stile = cella.attribute("s").as_uint();
        return stile < m_date.size() && m_date[stile] ? dataDi(numero) : QVariant(numero);
    }

    QVariant dataDi(double giorni) const
    {
        const QDate giorno = QDate(1899, 12, 30).addDays(qint64(giorni) + (m_dal1904 ? 1462 : 0));
        const int secondi = int(std::lround((giorni - std::floor(giorni)) * 86400));
        if (secondi == 0)
            return giorno;
        return QDateTime(giorno, QTime(0, 0)).addSecs(secondi);
    }

    Pacchetto m_pacchetto;
    QString m_foglio;
    QStringList m_testi;
    std::vector<bool> m_date;
    bool m_dal1904 = false;
};

} // namespace

RigheFoglio leggiXlsx(const QString &percorso)
{
    return Lettura(percorso).righe();
}
