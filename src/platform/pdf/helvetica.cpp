#include "platform/pdf/helvetica.h"

#include "platform/values/ansi.h"

namespace {

// In thousandths of the size, from the blank to the tilde.
constexpr std::array<short, 95> larghezze{
    278, 278, 355, 556, 556, 889, 667, 191, 333, 333, 389, 584, 278, 333,  278, 278, 556, 556, 556,
    556, 556, 556, 556, 556, 556, 556, 278, 278, 584, 584, 584, 556, 1015, 667, 667, 722, 722, 667,
    611, 778, 722, 278, 500, 667, 556, 833, 722, 778, 667, 778, 722, 667,  611, 722, 667, 944, 667,
    667, 611, 278, 278, 278, 469, 556, 333, 556, 556, 500, 556, 556, 278,  556, 556, 222, 222, 500,
    222, 833, 556, 556, 556, 556, 333, 500, 278, 556, 500, 722, 500, 500,  500, 334, 260, 334, 584};

constexpr int larghezzaIgnota = 667;

} // namespace

double Pdf::Helvetica::larghezza(const QString &testo)
{
    int somma = 0;
    for (const QChar c : testo.normalized(QString::NormalizationForm_D)) { // an accent takes no room of its own
        const size_t posto = size_t(c.unicode() - u' ');
        if (!c.isMark())
            somma += posto < larghezze.size() ? larghezze[posto] : larghezzaIgnota;
    }
    return somma / 1000.0;
}

QByteArray Pdf::Helvetica::stringa(const QString &testo)
{
    return '<' + inAnsi(testo).toHex() + '>';
}
