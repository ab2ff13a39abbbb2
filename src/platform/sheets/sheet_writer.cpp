#include "platform/sheets/sheet_writer.h"

#include "platform/documents/libreoffice.h"
#include "platform/documents/replace_file.h"
#include "platform/values/error.h"
#include "platform/values/euro.h"

#include <xlsxwriter.h>

namespace {

constexpr int testoMassimo = 32767; // what a cell takes
constexpr quint32 righeMassime = 1048576;
constexpr quint32 righeMassimeXls = 65536;

int larghezza(const ColonnaFoglio &colonna)
{
    if (colonna.larghezza > 0)
        return colonna.larghezza;
    const int minima = colonna.formato == Formato::DataOra ? 17 : colonna.formato == Formato::Testo ? 16 : 11;
    return std::max(minima, int(colonna.titolo.size()) + 2);
}

lxw_datetime istanteDi(const QDateTime &giorno, bool conOra)
{
    const QTime ora = conOra ? giorno.time() : QTime(0, 0);
    return {giorno.date().year(), giorno.date().month(), giorno.date().day(),
            ora.hour(),           ora.minute(),          double(ora.second())};
}

} // namespace

ScrittoreFogli::ScrittoreFogli(const QString &percorso)
    : m_percorso(percorso), m_vecchio(QFileInfo(percorso).suffix().compare(u"xls", Qt::CaseInsensitive) == 0)
{
    // Row after row goes to the disk: the size of a list is no matter of memory.
    QByteArray cartella = QFile::encodeName(m_cartella.path());
    lxw_workbook_options opzioni{.constant_memory = LXW_TRUE, .tmpdir = cartella.data()};
    m_libro = workbook_new_opt(QFile::encodeName(m_cartella.filePath(u"nuovo.xlsx"_s)).constData(), &opzioni);
    if (!m_libro)
        throw Errore(u"Impossibile scrivere il file %1."_s.arg(QDir::toNativeSeparators(percorso)));
    const std::pair<Formato, const char *> formati[]{
        {Formato::Data, "dd/mm/yyyy"}, {Formato::DataOra, "dd/mm/yyyy hh:mm"}, {Formato::Euro, "€ #,##0.00"}};
    for (const auto &[formato, codice] : formati)
        format_set_num_format(m_aspetti[formato] = workbook_add_format(m_libro), codice);
    format_set_bold(m_titolo = workbook_add_format(m_libro));
}

ScrittoreFogli::~ScrittoreFogli()
{
    if (m_libro)
        workbook_close(m_libro); // frees it; the file goes with its folder
}

void ScrittoreFogli::foglio(const QString &nome, std::vector<ColonnaFoglio> colonne)
{
    m_foglio = workbook_add_worksheet(m_libro, nome.toUtf8().constData());
    if (!m_foglio)
        throw Errore(u"Il nome del foglio non è valido: %1."_s.arg(nome));
    m_colonne = std::move(colonne);
    m_riga = 0;
    for (quint16 i = 0; i < m_colonne.size(); ++i) {
        worksheet_set_column(m_foglio, i, i, larghezza(m_colonne[i]), nullptr);
        scriviTesto(i, m_colonne[i].titolo, m_titolo);
    }
}

void ScrittoreFogli::riga(const QVariantList &valori)
{
    if (++m_riga >= (m_vecchio ? righeMassimeXls : righeMassime))
        throw Errore(u"Le righe sono troppe per un foglio %1."_s.arg(m_vecchio ? u".xls"_s : u".xlsx"_s));
    for (quint16 i = 0; i < m_colonne.size() && i < valori.size(); ++i) {
        if (!valori[i].isNull())
            cella(i, valori[i], m_colonne[i].formato);
    }
}

void ScrittoreFogli::cella(quint16 colonna, const QVariant &valore, Formato formato)
{
    const auto numero = [&](double importo) {
        worksheet_write_number(m_foglio, m_riga, colonna, importo, m_aspetti[formato]);
    };
    bool eNumero = false;
    if (formato == Formato::Numero) {
        if (const double letto = valore.toDouble(&eNumero); eNumero)
            return numero(letto);
    } else if (formato == Formato::Euro) {
        if (valore.metaType() == QMetaType::fromType<Euro>())
            return numero(valore.value<Euro>().importo());
        if (const qint64 centesimi = valore.toLongLong(&eNumero); eNumero)
            return numero(Euro::daCentesimi(centesimi).importo());
    } else if (formato == Formato::Data || formato == Formato::DataOra) {
        const QDateTime giorno = valore.toDateTime();
        if (giorno.isValid() && giorno.date().year() >= 1900) { // a spreadsheet knows no earlier days
            lxw_datetime istante = istanteDi(giorno, formato == Formato::DataOra);
            worksheet_write_datetime(m_foglio, m_riga, colonna, &istante, m_aspetti[formato]);
            return;
        }
    }
    scriviTesto(colonna, testoDi(valore, formato));
}

void ScrittoreFogli::scriviTesto(quint16 colonna, const QString &testo, lxw_format *aspetto)
{
    worksheet_write_string(m_foglio, m_riga, colonna, testo.left(testoMassimo).toUtf8().constData(), aspetto);
}

void ScrittoreFogli::concludi()
{
    const QString nuovo = m_cartella.filePath(u"nuovo.xlsx"_s);
    if (const lxw_error esito = workbook_close(std::exchange(m_libro, nullptr)); esito != LXW_NO_ERROR) {
        throw Errore(u"Impossibile scrivere il file %1: %2"_s.arg(QDir::toNativeSeparators(m_percorso),
                                                                  QString::fromUtf8(lxw_strerror(esito))));
    }
    if (m_vecchio)
        return LibreOffice::converti(nuovo, m_percorso);
    sostituisciFile(nuovo, m_percorso);
}
