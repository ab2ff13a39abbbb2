/*
 * Measures and breaks text for print styles, and draws finished pages on screen, PDF or printer.
 * Pages are lists of marks in millimetres; one drawing routine serves all outputs and only the
 * scale differs. Widths are added up letter by letter from the same font that draws, so lines
 * broken beforehand fit on the device. Pictures are read when first drawn and kept in a bounded
 * cache.
 */
#include "platform/reports/document.h"

#include "platform/reports/formula.h"
#include "platform/values/error.h"
#include "platform/values/files.h"
#include "platform/values/long_work.h"
#include "platform/values/picture_reader.h"

#include <QLibrary>
#include <QPdfWriter>
#include <QPrinter>

namespace {

// Fonts know whole sizes only; in hundredths of a millimetre that is exact enough.
constexpr double unita = 100;
constexpr int memoriaImmaginiKb = 64 * 1024;
constexpr double puntiStampati = 600 / 25.4; // to the millimetre: no printer shows more of a photo

// The blank at which a line ends. Where the column has room for it, a town keeps its postcode and its province, "40026
// IMOLA (BO)", a number its section, "A 12, B 5", and no line begins with a dash.
qsizetype puntoDiStacco(QStringView testo, qsizetype fine)
{
    // Says whether the blank at this index must not end a line. It looks at the word before it (a
    // single capital followed by a digit, or five digits) and at what follows (a dash, or two
    // characters in brackets).
    const auto legato = [testo](qsizetype spazio) {
        const QStringView seguito = testo.sliced(spazio + 1);
        const QStringView parola = testo.first(spazio).sliced(testo.first(spazio).lastIndexOf(u' ') + 1);
        const bool sezione = parola.size() == 1 && parola[0].isUpper() && !seguito.isEmpty() && seguito[0].isDigit();
        return sezione || seguito.startsWith(u"- ")
               || (seguito.startsWith(u'(') && seguito.sliced(1).indexOf(u')') == 2)
               || (parola.size() == 5 && std::ranges::all_of(parola, [](QChar c) { return c.isDigit(); }));
    };
    // A blank exactly at the edge counts too, as the word before it still fits.
    const qsizetype ultimo = testo.lastIndexOf(u' ', fine);
    qsizetype spazio = ultimo;
    // In "Via Roma 1 40026 IMOLA (BO)" with an edge inside the brackets, the blanks before the
    // bracket and after the postcode are both tied, so the line ends after "Via Roma 1". If all
    // are tied, the last blank is used after all; with no blank the result is -1.
    while (spazio > 0 && legato(spazio))
        spazio = testo.lastIndexOf(u' ', spazio - 1);
    return spazio > 0 ? spazio : ultimo;
}

void ritaglia(QPainter &pittore, const QRectF &area, const QImage &immagine)
{
    pittore.save();
    pittore.setClipRect(area, Qt::IntersectClip);
    // The picture fills the width and keeps its proportions. At 800 by 600 in an area of 40 by 20
    // it would be 30 high, and the lower 10 are clipped.
    pittore.drawImage(QRectF(area.topLeft(), QSizeF(immagine.size()) * area.width() / immagine.width()), immagine);
    pittore.restore();
}

} // namespace

void StileStampa::impostaCarattere(const QString &famiglia, double punti, bool grassetto, bool corsivo)
{
    m_carattere = QFont(famiglia);
    // 10 points are 3.53 mm, hence a pixel size of 353. Qt wants a size above zero, so 1 is the
    // least.
    m_carattere.setPixelSize(std::max(1, qRound(punti * 25.4 / 72 * unita)));
    m_carattere.setBold(grassetto);
    m_carattere.setItalic(corsivo);
    // A line is as wide as its letters together, on every device.
    m_carattere.setHintingPreference(QFont::PreferNoHinting);
    m_carattere.setKerning(false);
    const QFontMetricsF misure(m_carattere);
    m_altezzaRiga = misure.height() / unita;
    m_ascendente = misure.ascent() / unita;
}

// Zero in the table means not measured yet. Widths once noted are kept, so the font must be set
// before the first measurement.
double StileStampa::avanzamento(QChar c) const
{
    const auto misura = [&] { return QFontMetricsF(m_carattere).horizontalAdvance(c) / unita; };
    if (c.unicode() >= m_latini.size())
        return misura();
    float &nota = m_latini[c.unicode()];
    if (nota == 0)
        nota = float(misura());
    return nota;
}

double StileStampa::larghezza(QStringView testo) const
{
    double somma = 0;
    for (const QChar c : testo)
        somma += avanzamento(c);
    return somma;
}

QString StileStampa::tronca(const QString &testo, double colonna) const
{
    // The ellipsis gets its room first. With a column of 10, an ellipsis of 3 and letters of 2,
    // three letters remain. Too narrow a column still yields the ellipsis alone.
    double resta = colonna - avanzamento(u'…');
    qsizetype quanti = 0;
    while (quanti < testo.size() && (resta -= avanzamento(testo[quanti])) >= 0)
        ++quanti;
    return testo.left(quanti).trimmed() + u'…';
}

QStringList StileStampa::righe(const QString &testo, double colonna, int massimo) const
{
    QStringList trovate;
    bool divisa = false; // the last line goes on with the text of the one before
    QString resto = testo.trimmed().remove(u'\r');
    while (!resto.isEmpty()) {
        // The last permitted line takes all that is left, its line breaks turned into blanks, and
        // is shortened if needed. A massimo of 0 is never met, so it sets no limit.
        if (trovate.size() + 1 == massimo) {
            resto.replace(u'\n', u' ');
            return trovate << (larghezza(resto) <= colonna ? resto : tronca(resto, colonna));
        }
        double lunga = 0;
        qsizetype fine = 0;
        while (fine < resto.size() && resto[fine] != u'\n' && (lunga += avanzamento(resto[fine])) <= colonna)
            ++fine;
        // True when the width ended the line, not a line break or the end of the text.
        const bool piena = fine < resto.size() && resto[fine] != u'\n';
        if (piena) {
            const qsizetype spazio = puntoDiStacco(resto, fine);
            fine = spazio > 0 ? spazio : std::max<qsizetype>(fine, 1); // a word longer than the column is cut
        }
        trovate << resto.left(fine);
        // Only one separator is dropped, so an empty line in the text survives: "a\n\nb" gives
        // three lines. A word that was cut loses no letter.
        const bool separatore = fine < resto.size() && resto[fine].isSpace();
        resto.remove(0, fine + (separatore ? 1 : 0));
        if (!resto.isEmpty())
            divisa = piena;
    }
    // No short word stays alone on the last line, where the one before can spare some.
    while (divisa && larghezza(trovate.last()) < colonna / 4) {
        // There is a line before, since divisa is set only when text remained after a full line.
        QString &prima = trovate[trovate.size() - 2];
        const qsizetype spazio = prima.lastIndexOf(u' ');
        const QString parola = prima.sliced(spazio + 1);
        const QString insieme = parola + u' ' + trovate.last();
        // The line before must keep at least two words, the last line must not begin with a dash,
        // and the joined text must still fit.
        if (prima.count(u' ') < 2 || parola == u"-" || larghezza(insieme) > colonna)
            break;
        trovate.last() = insieme;
        prima.truncate(spazio);
    }
    return trovate;
}

// The cache sits behind a shared pointer, so copies of the document use the same pictures. Its
// limit is counted in kilobytes, like the cost given on insertion.
DocumentoStampa::DocumentoStampa(const QPageLayout &formato, std::vector<StileStampa> stili)
    : m_formato(formato),
      m_stili(std::move(stili)),
      m_immagini(std::make_shared<QCache<std::pair<QString, int>, QImage>>(memoriaImmaginiKb))
{
}

QImage DocumentoStampa::immagine(const Segno &segno) const
{
    // The longer side decides: 100 mm at 600 dots to the inch gives 2363 pixels. The size is part
    // of the key, so the same photo printed larger is read again.
    const int lato = qCeil(std::max(segno.area.width(), segno.area.height()) * puntiStampati);
    const std::pair chiave(segno.testo, lato);
    if (const QImage *nota = m_immagini->object(chiave))
        return *nota;
    LettoreImmagine lettore(segno.testo, lato);
    const QImage letta = lettore.read();
    if (letta.isNull())
        throw Errore(u"Impossibile leggere l'immagine %1: %2"_s.arg(segno.testo, lettore.errorString()));
    // The cache owns the new object and deletes it at once if it exceeds the limit. That is why
    // the local image is returned and not the cached one.
    m_immagini->insert(chiave, new QImage(letta), qsizetype(letta.sizeInBytes() / 1024));
    return letta;
}

void DocumentoStampa::disegna(QPainter &pittore, const Segno &segno) const
{
    const StileStampa &stile = m_stili[size_t(segno.stile)];
    const QRectF area(segno.area.topLeft() * unita, segno.area.size() * unita);
    if (segno.tipo == Segno::Immagine)
        return pittore.drawImage(area, immagine(segno));
    if (segno.tipo == Segno::Ritaglio)
        return ritaglia(pittore, area, immagine(segno));
    if (segno.tipo != Segno::Testo) {
        // A thickness of zero means no outline; it must not reach QPen, where zero is a hairline.
        pittore.setPen(stile.spessore > 0 ? QPen(stile.colore, stile.spessore * unita) : QPen(Qt::NoPen));
        if (segno.tipo == Segno::Linea)
            return pittore.drawLine(area.topLeft(), area.bottomRight());
        pittore.setBrush(stile.sfondo.isValid() ? QBrush(stile.sfondo) : QBrush());
        return pittore.drawRect(area);
    }
    if (stile.sfondo.isValid())
        pittore.fillRect(area, stile.sfondo);
    QString testo = segno.testo;
    // The number of pages is known only when the document is complete, so it is put in at drawing
    // time, and before the width is measured, or the alignment would be off.
    if (testo.contains(Segnaposto::pagine))
        testo.replace(Segnaposto::pagine, QString::number(pagine()));
    // A text 30 wide in an area of 50 leaves 20: aligned right it starts 20 further in, centred
    // 10.
    const double libero = stile.allineamento == Qt::AlignLeft ? 0 : segno.area.width() - stile.larghezza(testo);
    const double sinistra = segno.area.left() + (stile.allineamento == Qt::AlignHCenter ? libero / 2 : libero);
    pittore.setFont(stile.carattere());
    pittore.setPen(stile.colore);
    // drawText expects the baseline, which lies one ascent below the top of the area.
    pittore.drawText(QPointF(sinistra, segno.area.top() + stile.ascendente()) * unita, testo);
}

void DocumentoStampa::disegna(QPainter &pittore, int pagina, double puntiPerMillimetro) const
{
    pittore.save();
    // Marks are drawn in hundredths of a millimetre, so the scale is divided by the same factor.
    // Restoring the painter afterwards keeps the scales of successive pages from multiplying.
    pittore.scale(puntiPerMillimetro / unita, puntiPerMillimetro / unita);
    for (const Segno &segno : m_pagine[size_t(pagina)])
        disegna(pittore, segno);
    pittore.restore();
}

void DocumentoStampa::salvaPdf(const QString &percorso, const QString &titolo) const
{
    componiFile(percorso, [&](QIODevice &file) {
        QPdfWriter pdf(&file);
        pdf.setTitle(titolo);
        pdf.setPageLayout(m_formato);
        QPainter pittore(&pdf);
        LavoroLungo lavoro(u"Scrittura del PDF"_s, pagine());
        for (int pagina = 0; pagina < pagine(); ++pagina) {
            lavoro.vaiA(pagina);
            // The writer opens with a first page of its own; another call here would leave it
            // blank. The layout is set before the painter begins so that it holds for that page
            // too.
            if (pagina > 0)
                pdf.newPage();
            disegna(pittore, pagina, pdf.resolution() / 25.4);
        }
    });
}

// Qt hands the job to CUPS and drops the answer, which the library keeps until its next request.
static bool lavoroRifiutato()
{
    constexpr int primoErrore = 0x0400;
    // Looked up while running, so the program works without CUPS; if the function is not found,
    // the job counts as accepted.
    const auto risposta = reinterpret_cast<int (*)()>(QLibrary::resolve(u"cups"_s, 2, "cupsLastError"));
    return risposta && risposta() >= primoErrore;
}

void DocumentoStampa::stampa(QPrinter &stampante) const
{
    stampante.setPageLayout(m_formato);
    // Puts the origin at the corner of the sheet instead of the printable area, as the positions
    // of the marks expect.
    stampante.setFullPage(true);
    QPainter pittore;
    if (!pittore.begin(&stampante))
        throw Errore(u"La stampante non risponde: "_s + stampante.printerName());
    // Zero means that no range was chosen. Pages 2 to 9 of a document of 5 become 2 to 5, so tutte
    // is 4.
    const int prima = std::max(1, stampante.fromPage());
    const int ultima = stampante.toPage() > 0 ? std::min(stampante.toPage(), pagine()) : pagine();
    const int tutte = ultima - prima + 1;
    LavoroLungo lavoro(u"Invio alla stampante"_s, tutte);
    int fatte = 0;
    // The first page is drawn without asking, so a stop leaves at least one page in the job.
    for (; fatte < tutte && (fatte == 0 || lavoro.prosegue(fatte)); ++fatte) {
        if (fatte > 0)
            stampante.newPage();
        disegna(pittore, prima - 1 + fatte, stampante.resolution() / 25.4);
    }
    pittore.end(); // Qt cannot take back a job that it has begun
    // Only native output goes through CUPS; when printing to a file its last error would belong to
    // something else.
    if (stampante.outputFormat() == QPrinter::NativeFormat && lavoroRifiutato())
        throw Errore(u"La stampante ha rifiutato il documento: "_s + stampante.printerName());
    // Comes after the check for refusal, so a refused job is not reported as partly received.
    if (fatte < tutte)
        throw Interrotto(u"Stampa interrotta: la stampante ha ricevuto %1 pagine su %2."_s.arg(fatte).arg(tutte));
}
