/*
 * Gives the application its look, and Qt's own dialogs their Italian texts. impostaStile sets it
 * all up: icon folder, translation, style, font, palette and style sheet. The look has three
 * layers: StileCasa changes how Fusion paints certain elements, the palette supplies the colours,
 * and the style sheet covers what is picked by class or by a property of the widget. The functions
 * of Stile build on this: their titles carry the property that the style sheet looks for, and
 * their icons come from the registered folder.
 */
#include "ui/style.h"

#include "ui/enter_key.h"
#include "ui/fields.h"

#include <QLibraryInfo>
#include <QProxyStyle>
#include <QTranslator>

namespace {

// The style sheet in regole can't refer to these and repeats some as text, such as accento as
// #1F78B8 and testoSpento as #7E8A96. A change here has to be made there too.
const QColor testo(0x1F, 0x2A, 0x35);
const QColor testoLieve(0x62, 0x6E, 0x7A); // still read without effort
const QColor testoSpento(0x7E, 0x8A, 0x96); // of a command that can't be given now
const QColor fondo(0xF3, 0xF5, 0xF8);
const QColor riga(0xD5, 0xDC, 0xE3);
const QColor accento(0x1F, 0x78, 0xB8);
const QColor richiamo(0xE0, 0x7B, 0x1A);
const QColor allarme(0xB3, 0x26, 0x1E);

// Painted once at 96 pixels, which leaves a circle 80 across; QIcon scales it down to the size
// asked for.
QIcon tondo(QChar segno, const QColor &colore)
{
    QPixmap immagine(96, 96);
    immagine.fill(Qt::transparent);
    QPainter pittore(&immagine);
    pittore.setRenderHint(QPainter::Antialiasing);
    pittore.setPen(Qt::NoPen);
    pittore.setBrush(colore);
    pittore.drawEllipse(immagine.rect().adjusted(8, 8, -8, -8));
    QFont carattere;
    carattere.setPixelSize(56);
    carattere.setBold(true);
    pittore.setFont(carattere);
    pittore.setPen(Qt::white);
    pittore.drawText(immagine.rect(), Qt::AlignCenter, segno);
    return immagine;
}

// Qt's Italian still has the kinds of file ("Folder") under the name of the class that used to show them.
class Traduzione : public QTranslator
{
public:
    using QTranslator::QTranslator;

    QString translate(const char *contesto, const char *originale, const char *nota, int quanti) const override
    {
        // Only the context is swapped. The text and its note must still match an entry under the
        // other name, or the lookup finds nothing.
        const bool traslocato = qstrcmp(contesto, "QAbstractFileIconProvider") == 0;
        return QTranslator::translate(traslocato ? "QFileDialog" : contesto, originale, nota, quanti);
    }
};

// The texts of Qt's own dialogs and menus.
void parlaItaliano(QApplication &app)
{
    // The application owns it, since installing a translator does not hand it over. If the file
    // can't be loaded it is never installed, and Qt's texts stay as they were.
    auto *traduzione = new Traduzione(&app);
    if (traduzione->load(u"qtbase_it"_s, QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        QApplication::installTranslator(traduzione);
}

// The box only shows its value; or it is an option of a group that does.
bool soloMostra(const QWidget *widget)
{
    // Takes a null pointer too: the cast then gives null and the answer is false, so a widget
    // without a parent needs no check of its own.
    const auto mostra = [](const QWidget *uno) {
        const auto *campo = dynamic_cast<const Campo *>(uno);
        return campo && campo->inSolaLettura();
    };
    return mostra(widget) || (widget && mostra(widget->parentWidget()));
}

// A tick or a chosen option, without the box that invites a click.
void segnoFermo(QPainter *pittore, const QStyleOption &opzione, bool tondo)
{
    // The painter is in use for the rest of the widget, so its pen, brush and hint are put back at
    // the end.
    pittore->save();
    pittore->setRenderHint(QPainter::Antialiasing);
    // The edges fall on half pixels, which keeps the thin outline sharp in spite of antialiasing.
    const QRectF posto = QRectF(opzione.rect).adjusted(1.5, 1.5, -1.5, -1.5);
    const QColor colore = opzione.palette.color(QPalette::WindowText);
    pittore->setPen(riga);
    tondo ? pittore->drawEllipse(posto) : pittore->drawRect(posto);
    if (opzione.state & QStyle::State_On && tondo) {
        pittore->setPen(Qt::NoPen);
        pittore->setBrush(colore);
        // The radius goes with the size: an indicator of 13 pixels leaves 10 for posto, and a dot
        // with a radius of about 2.8.
        pittore->drawEllipse(posto.center(), posto.width() / 3.6, posto.width() / 3.6);
    } else if (opzione.state & QStyle::State_On) {
        // Turns fractions of the box into points, so the tick grows with it: in a box 10 wide that
        // starts at 1.5, an x of 0.4 lands on 5.5.
        const auto punto = [&posto](qreal x, qreal y) {
            return QPointF(posto.left() + x * posto.width(), posto.top() + y * posto.height());
        };
        pittore->setPen(QPen(colore, 2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        pittore->drawPolyline(QPolygonF({punto(0.15, 0.5), punto(0.4, 0.8), punto(0.9, 0.15)}));
    }
    pittore->restore();
}

class StileCasa : public QProxyStyle
{
public:
    // Fusion takes its colours from the palette, so those set in tavolozza show in whatever is not
    // drawn here.
    StileCasa() : QProxyStyle(u"Fusion"_s) { }

    // Buttons are words alone, in message boxes too.
    int styleHint(StyleHint quale, const QStyleOption *opzione, const QWidget *widget,
                  QStyleHintReturn *risposta) const override
    {
        if (quale == SH_DialogButtonBox_ButtonsHaveIcons)
            return false;
        if (quale == SH_DialogButtonLayout)
            return QDialogButtonBox::WinLayout;
        return QProxyStyle::styleHint(quale, opzione, widget, risposta);
    }

    // Room between a figure and the next column.
    int pixelMetric(PixelMetric quale, const QStyleOption *opzione, const QWidget *widget) const override
    {
        // Item views pad the text of their cells by this metric. The cast limits the wider padding
        // to tables; lists and trees keep Fusion's.
        if (quale == PM_FocusFrameHMargin && qobject_cast<const QTableView *>(widget))
            return 5;
        return QProxyStyle::pixelMetric(quale, opzione, widget);
    }

    // Warning and error share the same mark and differ only in colour. Icons other than these four
    // come from the base style.
    QIcon standardIcon(StandardPixmap quale, const QStyleOption *opzione, const QWidget *widget) const override
    {
        switch (quale) {
        case SP_MessageBoxInformation: return tondo(u'i', accento);
        case SP_MessageBoxQuestion: return tondo(u'?', accento);
        case SP_MessageBoxWarning: return tondo(u'!', richiamo);
        case SP_MessageBoxCritical: return tondo(u'!', allarme);
        default: return QProxyStyle::standardIcon(quale, opzione, widget);
        }
    }

    // Takes over three cases: the panel of a push button, the mark of a check box or option that
    // only shows its value, and the frame of a field that does. The rest goes on to Fusion, and
    // the order matters, as each case returns before the next is tried.
    void drawPrimitive(PrimitiveElement elemento, const QStyleOption *opzione, QPainter *pittore,
                       const QWidget *widget) const override
    {
        const auto *pulsante = qobject_cast<const QPushButton *>(widget);
        const auto *aspetto = qstyleoption_cast<const QStyleOptionButton *>(opzione);
        if (elemento == PE_PanelButtonCommand && pulsante && aspetto) {
            // The option is const, so the flag is changed in a copy. It is set or cleared by what
            // TastoInvio says, whatever Qt had put there.
            QStyleOptionButton suo = *aspetto;
            suo.features.setFlag(QStyleOptionButton::DefaultButton, TastoInvio::inRisalto(pulsante));
            return QProxyStyle::drawPrimitive(elemento, &suo, pittore, widget);
        }
        const bool opzioneTonda = elemento == PE_IndicatorRadioButton;
        if ((opzioneTonda || elemento == PE_IndicatorCheckBox) && soloMostra(widget))
            return segnoFermo(pittore, *opzione, opzioneTonda);
        // A field that only shows its value is a line on a page, not a box.
        if (!(elemento == PE_PanelLineEdit && opzione->state & State_ReadOnly)
            && !(elemento == PE_Frame && soloMostra(widget)))
            return QProxyStyle::drawPrimitive(elemento, opzione, pittore, widget);
        // Qt sets this attribute on a widget that was given a palette of its own. Other fields are
        // not filled and let the page show through.
        if (widget && widget->testAttribute(Qt::WA_SetPalette))
            pittore->fillRect(opzione->rect, opzione->palette.base()); // a colour that means something
        pittore->setPen(riga);
        pittore->drawLine(opzione->rect.bottomLeft(), opzione->rect.bottomRight());
    }

    // Where whole rows are chosen, a frame around one cell means something only if that cell can be changed.
    void drawControl(ControlElement elemento, const QStyleOption *opzione, QPainter *pittore,
                     const QWidget *widget) const override
    {
        // Either cast gives null for an option or a widget of another kind, which is then drawn as
        // usual.
        const auto *cella = qstyleoption_cast<const QStyleOptionViewItem *>(opzione);
        const auto *vista = qobject_cast<const QAbstractItemView *>(widget);
        if (elemento != CE_ItemViewItem || !cella || !vista || vista->selectionBehavior() != QTableView::SelectRows
            || cella->index.flags() & Qt::ItemIsEditable)
            return QProxyStyle::drawControl(elemento, opzione, pittore, widget);
        QStyleOptionViewItem sua = *cella;
        // Only the focus is taken away. The selected state stays, so the row is still highlighted.
        sua.state.setFlag(State_HasFocus, false);
        QProxyStyle::drawControl(elemento, &sua, pittore, widget);
    }
};

QPalette tavolozza()
{
    // This constructor derives the roles not set below, such as the shades of buttons and edges,
    // from the one colour.
    QPalette colori(fondo);
    colori.setColor(QPalette::Window, fondo);
    colori.setColor(QPalette::Base, Qt::white);
    colori.setColor(QPalette::AlternateBase, QColor(0xF6, 0xF9, 0xFB));
    colori.setColor(QPalette::Highlight, accento);
    colori.setColor(QPalette::HighlightedText, Qt::white);
    colori.setColor(QPalette::PlaceholderText, testoLieve);
    colori.setColor(QPalette::Link, accento);
    for (const auto ruolo : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText}) {
        // Without a group the colour goes to all of them, Disabled included, so the disabled one
        // has to be set after it.
        colori.setColor(ruolo, testo);
        colori.setColor(QPalette::Disabled, ruolo, testoSpento);
    }
    // Must follow the loop, which has just given this role testoSpento. Captions of labels and
    // buttons keep that fainter colour.
    colori.setColor(QPalette::Disabled, QPalette::Text, testoLieve); // data stay readable
    colori.setColor(QPalette::Disabled, QPalette::Base, QColor(0xEE, 0xF1, 0xF4));
    colori.setColor(QPalette::Disabled, QPalette::Highlight, QColor(0xB8, 0xC4, 0xCF));
    colori.setColor(QPalette::Disabled, QPalette::HighlightedText, testo); // whom the user is changing
    return colori;
}

// Names in square brackets are properties of the widget, and etichetta, intestazione, avvisi and
// ruolo have to be set on it by code. Changing one on a widget already styled shows only once the
// style is applied to it again. The dot in .QPushButton keeps that rule from subclasses such as
// QCommandLinkButton, which has a disabled look of its own.
const QString regole = uR"(
QGroupBox { font-weight: 600; background: white; border: 1px solid #DDE4EA; border-radius: 4px; margin-top: 1.5em; padding-top: 2px; }
QGroupBox::title { subcontrol-origin: margin; left: 2px; color: #3B5166; }
QGroupBox > * { font-weight: normal; }
QLabel[etichetta="true"] { color: #5B6B7A; }
QLabel[intestazione="true"] { font-size: 11pt; font-weight: 600; color: #25384A; }
QPushButton { padding: 4px 14px; }
.QPushButton[flat="false"]:disabled { color: #7E8A96; background: #EEF1F4; border: 1px solid #DDE3E9; border-radius: 2px; }
QMessageBox { background: white; }
QMessageBox QPushButton { min-width: 52px; }
QPushButton[flat="true"] { text-align: left; color: #1B5E9B; border: 0; border-radius: 3px; padding: 5px 10px; }
QPushButton[flat="true"]:hover, QPushButton[flat="true"]:focus { background: #DCE8F3; }
QPushButton[flat="true"]:disabled { color: #7E8A96; }
QHeaderView::section { padding: 5px 6px; border: 0; border-bottom: 1px solid #C9D3DC; background: #E9EEF3; }
QMenuBar { background: white; }
QMenuBar::item:selected { background: #DCE8F3; }
QMenuBar::item:pressed { background: #1F78B8; color: white; }
QToolBar { background: white; border: 0; border-bottom: 1px solid #D5DDE5; padding: 4px 6px; spacing: 2px; }
QToolBar QToolButton { padding: 4px 6px; border: 1px solid transparent; border-radius: 6px; }
QToolBar QToolButton:hover, QToolBar QToolButton:focus { background: #E8F1F9; border-color: #BFD8EC; }
QToolBar #qt_toolbar_ext_button { padding: 0; background: #E8F1F9; border-color: #BFD8EC; }
QStatusBar { background: white; border-top: 1px solid #D5DDE5; }
QStatusBar::item { border: 0; }
QStatusBar QLabel { padding: 2px 10px; color: #3B5166; }
QFrame[avvisi="true"] { background: white; border: 1px solid #D5DDE5; border-radius: 8px; }
QCommandLinkButton { background: white; border: 1px solid #D5DDE5; border-radius: 8px; padding: 10px; }
QCommandLinkButton:hover, QCommandLinkButton:focus { background: #F2F8FD; border-color: #7FB2D9; }
QCommandLinkButton:disabled { background: #F7F9FA; }
QLabel[ruolo="titolo"] { font-size: 18pt; font-weight: 600; color: #25384A; }
QLabel[ruolo="sottotitolo"] { font-size: 11pt; color: #5F6C79; padding-bottom: 12px; }
)"_s;

QLabel *etichetta(const QString &testo, const QString &ruolo)
{
    auto *etichetta = new QLabel(testo);
    // Otherwise QLabel guesses the format, and a text with angle brackets could be taken for
    // markup.
    etichetta->setTextFormat(Qt::PlainText);
    // The last two rules of the style sheet find the label by this value, so the names must agree
    // with those there.
    etichetta->setProperty("ruolo", ruolo);
    etichetta->setIndent(0);
    return etichetta;
}

} // namespace

// The data folder is joined to the name as it is, so it must end with a separator. The search path
// has to be set before the window icon is asked for, because icona finds its files through it.
void impostaStile(QApplication &app, const QString &cartellaDati)
{
    QDir::setSearchPaths(u"icone"_s, {cartellaDati + u"icone"_s});
    parlaItaliano(app);
    // QApplication takes ownership of the style.
    QApplication::setStyle(new StileCasa);
    QFont carattere = QApplication::font();
    // Text for which the style sheet gives no size of its own uses this; titles there have 11 or
    // 18 points.
    carattere.setPointSize(10);
    QApplication::setFont(carattere);
    QApplication::setPalette(tavolozza());
    QApplication::setWindowIcon(Stile::icona(u"programma"_s));
    app.setStyleSheet(regole);
}

QLabel *Stile::marchio()
{
    auto *marchio = new QLabel;
    marchio->setPixmap(icona(u"programma"_s).pixmap(56, 56));
    // Keeps a layout from stretching the label beyond its picture.
    marchio->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    return marchio;
}

QLabel *Stile::titolo(const QString &testo)
{
    return etichetta(testo, u"titolo"_s);
}

QLabel *Stile::sottotitolo(const QString &testo)
{
    return etichetta(testo, u"sottotitolo"_s);
}

// Takes the file's name without its ending. A missing file gives a null icon, which is returned as
// it is even when the dot was asked for.
QIcon Stile::icona(const QString &nome, bool daVedere)
{
    const QString file = u"icone:"_s + nome + u".svg"_s;
    const QIcon icona = QFile::exists(file) ? QIcon(file) : QIcon();
    if (!daVedere || icona.isNull())
        return icona;
    // From here on the icon is a fixed picture of this size, no longer drawn from the SVG for each
    // use.
    QPixmap immagine = icona.pixmap(64, 64);
    QPainter pittore(&immagine);
    pittore.setRenderHint(QPainter::Antialiasing);
    pittore.setPen(QPen(Qt::white, 3));
    pittore.setBrush(richiamo);
    // Spans 42 to 62 across and 2 to 22 down, the upper right corner. Half of the 3 wide outline
    // lies outside that and reaches 63.5, still within the 64.
    pittore.drawEllipse(QRectF(42, 2, 20, 20));
    return immagine;
}
