/*
 * Reads a PDF back as pages with their size and words, in millimetres, so that a test can ask what
 * stands where. pagineDelPdf matches the markup that pdftotext prints with -bbox, in order, and
 * each word joins the page begun last.
 */
#pragma once

#include "support/sample_pdf.h"

// A page as another program finds it, in millimetres.
struct PaginaPdf
{
    QSizeF misure;
    std::vector<std::pair<QString, QRectF>> parole;

    QRectF dove(QStringView parola) const // empty when it is not there
    {
        const auto trovata = std::ranges::find(parole, parola, &std::pair<QString, QRectF>::first);
        return trovata == parole.end() ? QRectF() : trovata->second;
    }
    QString testoIn(const QRectF &area) const // the words that lie wholly inside
    {
        QStringList dentro;
        for (const auto &[parola, sua] : parole) {
            if (area.contains(sua))
                dentro << parola;
        }
        return dentro.join(u' ');
    }
    bool misura(double larghezza, double altezza) const
    {
        // A4 is 595 points wide, which makes 209.9 mm: the tolerance lets it pass for 210.
        return std::abs(misure.width() - larghezza) < 0.3 && std::abs(misure.height() - altezza) < 0.3;
    }
};

inline std::vector<PaginaPdf> pagineDelPdf(const QByteArray &pdf)
{
    static const QRegularExpression voce(
        uR"re(<page width="(.+?)" height="(.+?)"|<word xMin="(.+?)" yMin="(.+?)" xMax="(.+?)" yMax="(.+?)">(.*?)</word>)re"_s);
    std::vector<PaginaPdf> pagine;
    for (const QRegularExpressionMatch &trovata : voce.globalMatch(testoDelPdf(pdf, u"-bbox"_s))) {
        const auto punto = [&trovata](int primo) {
            return QPointF(trovata.captured(primo).toDouble(), trovata.captured(primo + 1).toDouble()) * 25.4 / 72;
        };
        // The page alternative fills groups 1 and 2, the word alternative 3 to 7. back() needs a
        // page to have come before the word.
        if (trovata.hasCaptured(1))
            pagine.push_back({{punto(1).x(), punto(1).y()}, {}});
        else
            pagine.back().parole.emplace_back(trovata.captured(7), QRectF(punto(3), punto(5)));
    }
    return pagine;
}
