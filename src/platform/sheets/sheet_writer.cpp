/*
 * Streams rows through libxlsxwriter into a workbook in a working folder, and brings it to the
 * target path only at the end. A caller opens a sheet with foglio, adds rows from top to bottom,
 * and ends with concludi; without that the destructor throws the work away. Each cell is written
 * as a typed value where its format allows, else as text, and its length is noted so that the
 * column widths can be set when the sheet is closed. An .xls target is made by converting the
 * finished .xlsx.
 */
#include "platform/sheets/sheet_writer.h"

#include "platform/documents/libreoffice.h"
#include "platform/documents/replace_file.h"
#include "platform/values/error.h"
#include "platform/values/euro.h"
#include "platform/values/files.h"
#include "platform/values/waiting.h"

#include <xlsxwriter.h>

#include <fcntl.h>
#include <thread>

namespace {

constexpr int testoMassimo = 32767; // what a cell takes
constexpr quint32 righeMassime = 1048576;
constexpr quint32 righeMassimeXls = 65536;
// Caps the measured widths only; a width that the column itself asks for is not cut.
constexpr qsizetype larghezzaMassima = 60;

// The longest single line, since a cell with line breaks needs no more width than that.
qsizetype lunghezza(const QString &testo)
{
    qsizetype massima = 0;
    for (const QStringView riga : testo.tokenize(u'\n'))
        massima = std::max(massima, riga.size());
    return massima;
}

// With nullptr, aspetto sets no number format. The codes use the file format's own signs, whatever
// the language: a spreadsheet set to Italian shows 1234.5 as € 1.234,50.
const char *codiceDi(Formato formato)
{
    switch (formato) {
    case Formato::Data: return "dd/mm/yyyy";
    case Formato::DataOra: return "dd/mm/yyyy hh:mm";
    case Formato::Euro: return "€ #,##0.00";
    default: return nullptr;
    }
}

lxw_datetime istanteDi(const QDateTime &giorno, bool conOra)
{
    // A day alone gets midnight, or the cell would hold a hidden fraction of a day.
    const QTime ora = conOra ? giorno.time() : QTime(0, 0);
    return {giorno.date().year(), giorno.date().month(), giorno.date().day(),
            ora.hour(),           ora.minute(),          double(ora.second())};
}

// The library writes each row to a working file, which it copies to zip it, and doesn't ask whether the disk has taken
// either. What else it writes is small.
bool spazioSufficiente(lxw_workbook *libro, const QDir &cartella)
{
    // The starting amount stands for the small files; the size of each sheet's rows is added to
    // it.
    off_t byte = 64 * 1024;
    for (lxw_worksheet *foglio = STAILQ_FIRST(libro->worksheets); foglio; foglio = STAILQ_NEXT(foglio, list_pointers)) {
        lxw_worksheet_write_single_row(foglio); // the last one waits for the next
        // Flushing brings out a write error that the buffer still hides.
        if (std::fflush(foglio->optimize_tmpfile) != 0 || std::ferror(foglio->optimize_tmpfile))
            return false;
        byte += ::ftello(foglio->optimize_tmpfile);
    }
    QTemporaryFile prova(cartella.filePath(u"spazio"_s));
    // EINTR as the first value makes the loop run at least once; a file that can't be opened
    // counts as a full disk. The call returns its error instead of setting errno, and the trial
    // file goes away with prova.
    int esito = prova.open() ? EINTR : ENOSPC;
    while (esito == EINTR) // another program of ours has ended meanwhile
        esito = ::posix_fallocate(prova.handle(), 0, byte);
    return esito == 0;
}

// The library cannot be stopped while it zips. Left alone it soon ends, for want of its folder.
lxw_error comprimi(lxw_workbook *libro)
{
    // A future from std::async would wait for its thread when destroyed, and a stop would have no
    // effect. This one lets go, while the thread keeps using the workbook: the caller must have
    // given it up.
    std::packaged_task chiusura([libro] { return workbook_close(libro); });
    std::future<lxw_error> esito = chiusura.get_future();
    std::thread(std::move(chiusura)).detach();
    if (!arrivaInTempo(esito, u"Scrittura del foglio di calcolo"_s))
        throw Interrotto();
    return esito.get();
}

// Closing it would first zip all its rows.
void scarta(lxw_workbook *libro)
{
    // The row files are closed by hand, before the structures that hold their handles are freed.
    for (lxw_worksheet *foglio = STAILQ_FIRST(libro->worksheets); foglio; foglio = STAILQ_NEXT(foglio, list_pointers)) {
        if (foglio->optimize_tmpfile)
            std::fclose(foglio->optimize_tmpfile);
    }
    lxw_workbook_free(libro);
}

} // namespace

// The suffix alone decides for .xls, in capitals too. It lowers the row limit and adds the
// conversion at the end; the rows are written in the same way.
ScrittoreFogli::ScrittoreFogli(const QString &percorso, const QString &carattere, double corpo)
    : m_percorso(percorso),
      m_vecchio(QFileInfo(percorso).suffix().compare(u"xls", Qt::CaseInsensitive) == 0),
      m_carattere(carattere.toUtf8()),
      m_corpo(corpo)
{
    rifiutaDatabaseAperto(percorso);
    // Row after row goes to the disk: the size of a list is no matter of memory.
    QByteArray cartella = QFile::encodeName(m_cartella.path());
    // In this mode a row is gone from memory once the next one begins, so cells must be written
    // row by row. The option tmpdir is a bare pointer: cartella has to live through the call
    // below.
    lxw_workbook_options opzioni{.constant_memory = LXW_TRUE, .tmpdir = cartella.data()};
    m_libro = workbook_new_opt(QFile::encodeName(m_cartella.filePath(u"nuovo.xlsx"_s)).constData(), &opzioni);
    if (!m_libro)
        throw Errore(u"Impossibile scrivere il file %1."_s.arg(QDir::toNativeSeparators(percorso)));
}

ScrittoreFogli::~ScrittoreFogli()
{
    // Null after concludi has handed the workbook over, so it isn't freed twice.
    if (m_libro)
        scarta(m_libro);
}

void ScrittoreFogli::foglio(const QString &nome, std::vector<ColonnaFoglio> colonne)
{
    // Comes first, while m_foglio and m_colonne still belong to the previous sheet.
    chiudiFoglio();
    m_foglio = workbook_add_worksheet(m_libro, nome.toUtf8().constData());
    if (!m_foglio)
        throw Errore(u"Il nome del foglio non è valido: %1."_s.arg(nome));
    m_colonne = std::move(colonne);
    // Must match m_colonne before the headings are written, because cella looks up both by column.
    // The headings, in row 0, count for the widths too.
    m_lunghezze.assign(m_colonne.size(), 0);
    m_riga = 0;
    for (quint16 i = 0; i < m_colonne.size(); ++i)
        cella(i, {m_colonne[i].titolo, Formato::Testo, true});
}

void ScrittoreFogli::chiudiFoglio()
{
    // Done last, as the longest text is known only after all rows.
    for (quint16 i = 0; i < m_colonne.size(); ++i) {
        const ColonnaFoglio &colonna = m_colonne[i];
        // Widths count digits of 11 points; capitals are wider.
        const double adatta = double(std::min(m_lunghezze[i], larghezzaMassima)) * 1.2 * m_corpo / 11 + 2;
        // Twenty characters at 11 points give 20 * 1.2 + 2 = 26. A positive larghezza takes
        // precedence.
        lxw_row_col_options opzioni{.hidden = colonna.nascosta};
        worksheet_set_column_opt(m_foglio, i, i, colonna.larghezza > 0 ? colonna.larghezza : adatta, nullptr, &opzioni);
    }
}

// Acts on the current sheet, so foglio must have been called.
void ScrittoreFogli::impostaAltezzaRighe(double punti)
{
    worksheet_set_default_row(m_foglio, punti, LXW_FALSE);
}

void ScrittoreFogli::nuovaRiga()
{
    m_lavoro->vaiA();
    // Rows count from 0, which the headings take: an .xls sheet holds 65535 rows below them.
    if (++m_riga >= (m_vecchio ? righeMassimeXls : righeMassime))
        throw Errore(u"Le righe sono troppe per un foglio %1."_s.arg(m_vecchio ? u".xls"_s : u".xlsx"_s));
}

void ScrittoreFogli::riga(const QVariantList &valori)
{
    nuovaRiga();
    // Values beyond the last column are dropped, and missing ones leave their cells blank. The
    // format is the column's.
    for (quint16 i = 0; i < m_colonne.size() && i < valori.size(); ++i)
        cella(i, {valori[i]});
}

// Like riga, but each cell may bring its own format, bold or italic.
void ScrittoreFogli::rigaLibera(const std::vector<CellaFoglio> &celle)
{
    nuovaRiga();
    for (quint16 i = 0; i < m_colonne.size() && i < celle.size(); ++i)
        cella(i, celle[i]);
}

lxw_format *ScrittoreFogli::aspetto(Formato formato, const CellaFoglio &cella, bool aCapo)
{
    // One format object for each combination, shared by all cells that have it. The reference
    // points into the map, so the assignment below also stores it; the workbook owns the object.
    lxw_format *&aspetto = m_aspetti[{formato, cella.grassetto, cella.corsivo, aCapo}];
    if (aspetto)
        return aspetto;
    aspetto = workbook_add_format(m_libro);
    format_set_font_name(aspetto, m_carattere.constData());
    format_set_font_size(aspetto, m_corpo);
    if (const char *codice = codiceDi(formato))
        format_set_num_format(aspetto, codice);
    if (cella.grassetto)
        format_set_bold(aspetto);
    if (cella.corsivo)
        format_set_italic(aspetto);
    if (aCapo)
        format_set_text_wrap(aspetto);
    return aspetto;
}

// Tries the value in its format first and falls back to text, so "n.d." in a column of numbers
// still appears.
void ScrittoreFogli::cella(quint16 colonna, const CellaFoglio &cella)
{
    if (cella.valore.isNull())
        return;
    const Formato formato = cella.formato.value_or(m_colonne[colonna].formato);
    // "31/12/2025 10:30" has 16 characters; 11 is the allowance for other typed values, whose
    // shown text isn't measured.
    qsizetype lunga = formato == Formato::DataOra ? 16 : 11;
    if (!scriviValore(colonna, cella.valore, formato, aspetto(formato, cella, false))) {
        const QString testo = testoDi(cella.valore, formato).left(testoMassimo);
        if (testo.isEmpty())
            return; // a blank cell looks like none, and costs as much as a full one
        // Without wrapping, a heading with line breaks would show on one line.
        const bool aCapo = m_colonne[colonna].aCapo || (m_riga == 0 && testo.contains(u'\n'));
        worksheet_write_string(m_foglio, m_riga, colonna, testo.toUtf8().constData(),
                               aspetto(Formato::Testo, cella, aCapo));
        lunga = lunghezza(testo);
    }
    m_lunghezze[colonna] = std::max(m_lunghezze[colonna], lunga);
}

// A number, an amount or a day as such; False when it is none.
bool ScrittoreFogli::scriviValore(quint16 colonna, const QVariant &valore, Formato formato, lxw_format *aspetto)
{
    if (formato == Formato::Data || formato == Formato::DataOra) {
        // A plain day needs no time zone, which is slow to look up.
        const QDate solo = formato == Formato::Data ? valore.toDate() : QDate();
        const QDateTime giorno = solo.isValid() ? QDateTime(solo, QTime(0, 0), Qt::UTC) : valore.toDateTime();
        // False sends the day back to cella, which writes it as text.
        if (!giorno.isValid() || giorno.date().year() < 1900) // a spreadsheet knows no earlier days
            return false;
        lxw_datetime istante = istanteDi(giorno, formato == Formato::DataOra);
        worksheet_write_datetime(m_foglio, m_riga, colonna, &istante, aspetto);
        return true;
    }
    // An amount comes as Euro or as a whole number of cents: 123456 is written as 1234.56.
    bool letto = formato == Formato::Euro && valore.metaType() == QMetaType::fromType<Euro>();
    double numero = 0;
    if (letto)
        numero = valore.value<Euro>().importo();
    else if (formato == Formato::Euro)
        numero = Euro::daCentesimi(valore.toLongLong(&letto)).importo();
    else if (formato == Formato::Numero)
        numero = valore.toDouble(&letto);
    // For Formato::Testo nothing above sets letto, so a code such as "00123" stays text and keeps
    // its zeros.
    if (letto)
        worksheet_write_number(m_foglio, m_riga, colonna, numero, aspetto);
    return letto;
}

void ScrittoreFogli::concludi()
{
    // Ends the long work on every way out, errors included; nuovaRiga needs it, so no row may
    // follow.
    const auto finito = qScopeGuard([this] { m_lavoro.reset(); });
    // The widths must be set before the workbook is closed, which writes them out.
    chiudiFoglio();
    if (!spazioSufficiente(m_libro, m_cartella.path()))
        throw Errore(u"Impossibile scrivere il file %1: lo spazio per i file temporanei è esaurito."_s.arg(
            QDir::toNativeSeparators(m_percorso)));
    const QString nuovo = m_cartella.filePath(u"nuovo.xlsx"_s);
    // The workbook is given away before the call: closing frees it even on failure, and after a
    // stop the thread still uses it. The destructor must no longer find it.
    if (const lxw_error esito = comprimi(std::exchange(m_libro, nullptr)); esito != LXW_NO_ERROR) {
        throw Errore(u"Impossibile scrivere il file %1: %2"_s.arg(QDir::toNativeSeparators(m_percorso),
                                                                  QString::fromUtf8(lxw_strerror(esito))));
    }
    if (m_vecchio)
        return LibreOffice::converti(nuovo, m_percorso);
    sostituisciFile(nuovo, m_percorso);
}
