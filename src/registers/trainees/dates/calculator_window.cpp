/*
 * Shows a calculator with one box for each form of traineeship, each working on its own. Leaving a
 * date field makes its box recompute every period, the total and the worth in the other form, so
 * no partial sums are kept between edits. The arithmetic is left to Tirocinio::Durata; the code
 * here reads the dates, handles incomplete or wrong ones and fills in the figures.
 */
#include "core/window.h"
#include "registers/trainees/dates/calculator.h"
#include "ui/fields.h"

namespace {

// Four periods of one form, their total, and its worth in the other form.
class Periodi : public QGroupBox
{
public:
    Periodi(Finestra &finestra, const Edizione &edizione, bool biennale);

private:
    void lasciata(CampoData *casella);
    void mostra(size_t riga, const std::optional<Tirocinio::Durata> &durata);

    // Held by reference, so the edition must outlive the box.
    const Edizione &m_edizione;
    const bool m_biennale;
    std::array<std::array<CampoData *, 2>, 4> m_date;
    // Rows 0 to 3 belong to the periods, row 4 to the total and row 5 to its worth in the other
    // form. The columns are months, days and calendar days.
    std::array<std::array<QLabel *, 3>, 6> m_cifre;
};

Periodi::Periodi(Finestra &finestra, const Edizione &edizione, bool biennale)
    : QGroupBox(biennale ? u"Praticantato in forma Biennale"_s
                         : u"Praticantato in forma di Attività Tecnica Subordinata"_s),
      m_edizione(edizione),
      m_biennale(biennale)
{
    const QString forma = biennale ? u"B"_s : u"ATS"_s;
    auto *griglia = new QGridLayout(this);
    griglia->setHorizontalSpacing(16);
    for (int colonna = 0; const QString &titolo : {u"Dal"_s, u"Al"_s, u"Mesi"_s, u"Giorni"_s, u"Giorni Effettivi"_s}) {
        griglia->addWidget(etichetta(titolo), 0, colonna, colonna < 2 ? Qt::AlignLeft : Qt::AlignRight);
        griglia->setColumnMinimumWidth(colonna, colonna < 2 ? 150 : 60);
        ++colonna;
    }
    for (int riga = 0; auto &date : m_date) {
        for (int colonna = 0; CampoData * &casella : date) {
            // The names combine form, column and row counted from zero: the first start date of
            // the biennial box is mskBdal0.
            casella = conNome(u"msk%1%2%3"_s.arg(forma, colonna ? u"al"_s : u"dal"_s).arg(riga), new CampoData);
            casella->setAccessibleName((colonna ? u"Al, periodo %1"_s : u"Dal, periodo %1"_s).arg(riga + 1));
            finestra.quando(casella, &QLineEdit::editingFinished, [this, casella] { lasciata(casella); });
            griglia->addWidget(casella, riga + 1, colonna++, Qt::AlignLeft);
        }
        ++riga;
    }
    // Grid row 0 holds the headings, so the total with index 4 in m_cifre stands in grid row 5,
    // and the converted one in row 6.
    griglia->addWidget(etichetta(biennale ? u"Totale praticantato biennale"_s : u"Totale praticantato ATS"_s), 5, 0, 1,
                       2);
    griglia->addWidget(etichetta(biennale ? u"Equivalgono al periodo di praticantato ATS"_s
                                          : u"Equivalgono al periodo di praticantato Biennale"_s),
                       6, 0, 1, 2);
    const QStringList nomi{u"mm"_s, u"gg"_s, u"tot"_s};
    for (int riga = 0; auto &cifre : m_cifre) {
        for (int colonna = 0; QLabel * &cifra : cifre) {
            cifra = conNome(u"txt%1%2%3"_s.arg(forma, nomi[colonna]).arg(riga), new Scritta);
            griglia->addWidget(cifra, riga + 1, 2 + colonna++, Qt::AlignRight);
        }
        ++riga;
    }
}

void Periodi::lasciata(CampoData *casella)
{
    // Must be read before the field is cleared, since the complaint at the end depends on it.
    const bool errata = casella->errato();
    if (errata)
        casella->clear();
    Tirocinio::Durata totale;
    for (size_t riga = 0; const auto &[dal, al] : m_date) {
        // A period with one date missing shows blank figures and adds nothing to the total.
        const bool completo = dal->valida() && al->valida();
        const auto durata = completo ? std::optional(Tirocinio::Durata::tra(dal->data(), al->data())) : std::nullopt;
        totale = totale + durata.value_or(Tirocinio::Durata{});
        mostra(riga++, durata);
    }
    mostra(4, totale);
    mostra(5, totale.nellAltraForma(m_edizione, m_biennale));
    // Comes after the redrawing, so the figures already leave out the cleared date when the
    // message appears.
    esigi(!errata, u"La data digitata non è corretta!"_s, casella, Icona::Nessuna);
}

// No duration blanks the three labels, while a duration of zero is written as 0.
void Periodi::mostra(size_t riga, const std::optional<Tirocinio::Durata> &durata)
{
    const auto &[mesi, giorni, effettivi] = m_cifre[riga];
    mesi->setText(durata ? QString::number(durata->mesi) : QString());
    giorni->setText(durata ? QString::number(durata->giorni) : QString());
    effettivi->setText(durata ? QString::number(durata->effettivi) : QString());
}

} // namespace

// A calculator: it neither reads nor writes the register.
class frmCalcola : public Finestra
{
public:
    frmCalcola(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : Finestra(sessione, apertura, padre)
    {
        setWindowTitle(u"Calcola la scadenza del Tirocinio"_s);
        disponi(this, Colonna{new Periodi(*this, sessione.edizione, true), new Periodi(*this, sessione.edizione, false),
                              Pulsanti{{}, {uscita()}}});
    }
};

static const Catalogo::Voce<frmCalcola> voce(u"frmCalcola", Area::Libera);
