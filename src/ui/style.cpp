#include "ui/style.h"

#include <QProxyStyle>

namespace {

class Stile : public QProxyStyle
{
public:
    Stile() : QProxyStyle(u"Fusion"_s) { }

    // A field that only shows its value is a line on a page, not a box.
    void drawPrimitive(PrimitiveElement elemento, const QStyleOption *opzione, QPainter *pittore,
                       const QWidget *widget) const override
    {
        if (elemento != PE_PanelLineEdit || !(opzione->state & State_ReadOnly))
            return QProxyStyle::drawPrimitive(elemento, opzione, pittore, widget);
        pittore->setPen(QColor(0xD5, 0xDC, 0xE3));
        pittore->drawLine(opzione->rect.bottomLeft(), opzione->rect.bottomRight());
    }
};

} // namespace

void impostaStile(QApplication &app)
{
    QApplication::setStyle(new Stile);
    QFont carattere = QApplication::font();
    carattere.setPointSize(10);
    QApplication::setFont(carattere);

    QPalette colori;
    colori.setColor(QPalette::Window, QColor(0xF4, 0xF6, 0xF8));
    colori.setColor(QPalette::Base, Qt::white);
    colori.setColor(QPalette::AlternateBase, QColor(0xF7, 0xFA, 0xFC));
    colori.setColor(QPalette::Highlight, QColor(0x1F, 0x6F, 0xB2));
    colori.setColor(QPalette::HighlightedText, Qt::white);
    QApplication::setPalette(colori);

    app.setStyleSheet(
        u"QGroupBox { font-weight: 600; background: white; border: 1px solid #DDE4EA; border-radius: 4px;"
        " margin-top: 1.5em; padding-top: 2px; }"
        "QGroupBox::title { subcontrol-origin: margin; left: 2px; }"
        "QGroupBox > * { font-weight: normal; }"
        "QLabel[etichetta=\"true\"] { color: #5B6B7A; }"
        "QPushButton { padding: 4px 14px; }"
        // A list of commands beside a record.
        "QPushButton[flat=\"true\"] { text-align: left; border: 0; border-radius: 3px; padding: 5px 10px; }"
        "QPushButton[flat=\"true\"]:hover, QPushButton[flat=\"true\"]:focus { background: #DCE8F3; }"
        "QPushButton[flat=\"true\"]:disabled { color: #A9B4BE; }"
        "QHeaderView::section { padding: 4px 6px; border: 0; border-bottom: 1px solid #C9D3DC;"
        " background: #E9EEF3; }"_s);
}
