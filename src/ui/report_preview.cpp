/*
 * Shows a print document page by page in a scrolling window, from which it can be printed or saved
 * as PDF. The page box and the size list hold the state: leafing and zooming set one of them, and
 * its change signal runs adatta, which works out the scale and has the sheet drawn anew. Resizing
 * runs adatta too, because two of the sizes depend on the room there is. Actions started by a
 * button or a shortcut pass through tenta, which turns an exception into a message.
 */
#include "ui/report_preview.h"

#include "ui/layout.h"

#include <QPrinter>

namespace {

// Both share the size list with the percentages as its codes, so neither may equal one of them.
enum Misura { LarghezzaPagina = 0, PaginaIntera = -1 }; // else per cent
// Must stay in ascending order: ingrandisci searches it by halves.
constexpr std::array percentuali{50, 75, 100, 125, 150, 200, 300};

// Draws straight from the document it refers to, without a copy, so that document must stay in
// place as long as pages are painted.
class Foglio : public QWidget
{
public:
    explicit Foglio(const DocumentoStampa &documento) : m_documento(documento) { }

    void mostra(int pagina, double puntiPerMillimetro)
    {
        m_pagina = pagina;
        m_scala = puntiPerMillimetro;
        setFixedSize((m_documento.dimensioni() * m_scala).toSize());
        // A page of the same size brings no resize, so the repaint has to be asked for.
        update();
    }

protected:
    void paintEvent(QPaintEvent *) override
    {
        QPainter pittore(this);
        pittore.fillRect(rect(), Qt::white);
        pittore.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
        m_documento.disegna(pittore, m_pagina, m_scala);
    }

private:
    const DocumentoStampa &m_documento;
    int m_pagina = 0;
    double m_scala = 1;
};

} // namespace

// The sheet gets a reference to the member m_documento, not to the parameter that was moved from;
// that member is declared first and so is already built.
AnteprimaReport::AnteprimaReport(DocumentoStampa documento, const QString &titolo, Dialogo &dialogo, QWidget *padre)
    : QDialog(padre, Qt::Window),
      m_documento(std::move(documento)),
      m_dialogo(dialogo),
      m_vista(new QScrollArea),
      m_foglio(new Foglio(m_documento)),
      m_pagina(new QSpinBox),
      m_misura(new CampoLista)
{
    setWindowTitle(titolo);
    m_vista->setWidget(m_foglio);
    m_vista->setAlignment(Qt::AlignCenter);
    m_vista->setBackgroundRole(QPalette::Dark);
    m_pagina->setRange(1, m_documento.pagine());
    m_pagina->setSuffix(u" di %1"_s.arg(m_documento.pagine()));
    m_misura->aggiungi(u"Larghezza pagina"_s, LarghezzaPagina);
    m_misura->aggiungi(u"Pagina intera"_s, PaginaIntera);
    for (const int percento : percentuali)
        m_misura->aggiungi(u"%1%"_s.arg(percento), percento);
    m_misura->setCurrentIndex(0);

    const Colonna contenuto{
        Fila{
            pulsante(u"cmdStampa"_s, u"&Stampa..."_s, u"Ctrl+P"_s, [this] { stampa(); }),
            pulsante(u"cmdSalva"_s, u"Salva PD&F..."_s, u"Ctrl+S"_s, [this] { salva(); }),
            Spazio{},
            pulsante(u"cmdPrima"_s, u"|<"_s, u"Prima pagina (Inizio)"_s, [this] { vaiA(0); }),
            pulsante(u"cmdPrecedente"_s, u"<"_s, u"Pagina precedente"_s, [this] { vaiA(pagina() - 1); }),
            u"Pagina",
            m_pagina,
            pulsante(u"cmdSuccessiva"_s, u">"_s, u"Pagina successiva"_s, [this] { vaiA(pagina() + 1); }),
            pulsante(u"cmdUltima"_s, u">|"_s, u"Ultima pagina (Fine)"_s, [this] { vaiA(m_documento.pagine() - 1); }),
            Spazio{},
            m_misura,
            pulsante(u"cmdChiudi"_s, u"&Chiudi"_s, u"Esc"_s, [this] { close(); }),
        },
        m_vista,
    };
    disponi(this, contenuto);

    // A new page starts at its top. When leafing back, scorri moves to the bottom afterwards.
    connect(m_pagina, &QSpinBox::valueChanged, this, [this] {
        adatta();
        m_vista->verticalScrollBar()->setValue(0);
    });
    connect(m_misura, &QComboBox::currentIndexChanged, this, [this] { adatta(); });
    tasto(Qt::Key_PageDown, [this] { scorri(1); });
    tasto(Qt::Key_PageUp, [this] { scorri(-1); });
    tasto(Qt::Key_Home, [this] { vaiA(0); });
    tasto(Qt::Key_End, [this] { vaiA(m_documento.pagine() - 1); });
    tasto(Qt::Key_Plus, [this] { ingrandisci(1); });
    tasto(Qt::Key_Minus, [this] { ingrandisci(-1); });
    tasto(QKeySequence::Print, [this] { stampa(); });
    tasto(QKeySequence::Save, [this] { salva(); });
    m_vista->setFocus();
    // Wheel events reach the viewport, not the window, so they have to be caught there.
    m_vista->viewport()->installEventFilter(this);
    resize(952, 686);
    mettiSulloSchermo(this);
}

QPushButton *AnteprimaReport::pulsante(const QString &nome, const QString &testo, const QString &aiuto,
                                       const std::function<void()> &azione)
{
    auto *nuovo = new QPushButton(testo);
    nuovo->setObjectName(nome);
    nuovo->setToolTip(aiuto);
    // In a dialog, push buttons are auto-default, and Enter would press one of them.
    nuovo->setAutoDefault(false);
    connect(nuovo, &QPushButton::clicked, this, [this, azione] { tenta(azione); });
    return nuovo;
}

void AnteprimaReport::tasto(const QKeySequence &quale, const std::function<void()> &azione)
{
    connect(new QShortcut(quale, this), &QShortcut::activated, this, [this, azione] { tenta(azione); });
}

void AnteprimaReport::vaiA(int pagina)
{
    // The box counts from 1 and keeps to its range: asking for -1 sets 0, which becomes page 1.
    // Callers need not check for the ends.
    m_pagina->setValue(pagina + 1);
}

// Moves by one screenful, and turns the page only if the bar could not move, being at its end
// already. A page that fits whole is therefore turned at once.
void AnteprimaReport::scorri(int verso)
{
    QScrollBar *barra = m_vista->verticalScrollBar();
    const int partenza = barra->value();
    barra->setValue(partenza + verso * barra->pageStep());
    if (barra->value() != partenza)
        return;
    const int prima = pagina();
    vaiA(prima + verso);
    // Leafing back goes on from the bottom of the page before. On the first page nothing was
    // turned, and the view stays at the top.
    if (verso < 0 && pagina() != prima)
        barra->setValue(barra->maximum());
}

// At the end of a page the wheel goes on to the next.
bool AnteprimaReport::eventFilter(QObject *vista, QEvent *evento)
{
    if (evento->type() != QEvent::Wheel)
        return QDialog::eventFilter(vista, evento);
    const int giro = static_cast<QWheelEvent *>(evento)->angleDelta().y();
    const QScrollBar *barra = m_vista->verticalScrollBar();
    const bool alMargine = giro != 0 && barra->value() == (giro < 0 ? barra->maximum() : barra->minimum());
    // Fine wheels send small turns, which are added up: with 40 at a time, the third makes 120,
    // one full step, and turns the page. A turn that can still scroll clears the sum.
    m_rotella = alMargine ? m_rotella + giro : 0;
    if (std::abs(m_rotella) >= QWheelEvent::DefaultDeltasPerStep)
        scorri(std::exchange(m_rotella, 0) < 0 ? 1 : -1);
    // At the edge the event ends here; elsewhere the scroll area gets it and scrolls.
    return alMargine;
}

// Starts from the size now on the screen, even one that came from fitting the page: at 87 per
// cent, a step up picks 100 and a step down 75. From 300 upwards or 50 downwards there is no
// further step and nothing changes.
void AnteprimaReport::ingrandisci(int verso)
{
    const auto maggiore = std::ranges::upper_bound(percentuali, m_percento);
    const auto minore = std::ranges::lower_bound(percentuali, m_percento);
    if (verso > 0 && maggiore != percentuali.end())
        m_misura->imposta(*maggiore);
    else if (verso < 0 && minore != percentuali.begin())
        m_misura->imposta(*std::prev(minore));
}

void AnteprimaReport::adatta()
{
    constexpr int bordo = 24;
    const QSizeF carta = m_documento.dimensioni();
    // The scroll bar's width is taken off even when the bar is hidden, so the fit does not change
    // as it comes and goes.
    const double perLarghezza =
        (m_vista->width() - m_vista->verticalScrollBar()->sizeHint().width() - bordo) / carta.width();
    // Dots per millimetre at true size: 96 dpi gives about 3.78, and 150 per cent of that 5.67.
    const double naturale = logicalDpiX() / 25.4;
    const int misura = m_misura->codice().toInt();
    double scala = naturale * misura / 100;
    if (misura == LarghezzaPagina)
        scala = perLarghezza;
    else if (misura == PaginaIntera)
        scala = std::min(perLarghezza, (m_vista->height() - bordo) / carta.height());
    // In a window with hardly any room the fit could come out at zero or below.
    scala = std::max(scala, 0.1);
    m_percento = qRound(scala / naturale * 100);
    static_cast<Foglio *>(m_foglio)->mostra(pagina(), scala);
}

void AnteprimaReport::resizeEvent(QResizeEvent *evento)
{
    QDialog::resizeEvent(evento);
    // adatta measures m_vista, so the layout has to be up to date first.
    layout()->activate();
    adatta();
}

void AnteprimaReport::stampa()
{
    QPrinter stampante(QPrinter::HighResolution);
    if (!m_stampante.isEmpty())
        stampante.setPrinterName(m_stampante);
    stampante.setDocName(windowTitle());
    if (m_dialogo.scegliStampante(stampante, m_documento.pagine()))
        m_documento.stampa(stampante);
}

void AnteprimaReport::salva()
{
    const QString file = m_dialogo.salvaFile(u"Salva PDF"_s, windowTitle() + u".pdf"_s, u"File PDF (*.pdf)"_s);
    if (!file.isEmpty())
        m_documento.salvaPdf(file, windowTitle());
}

// Qt does not support exceptions that leave a slot and run into its event loop, so they stop here.
void AnteprimaReport::tenta(const std::function<void()> &azione)
{
    try {
        azione();
    } catch (const std::exception &errore) {
        m_dialogo.mostra(QString::fromUtf8(errore.what()), Icona::Errore);
    }
}
