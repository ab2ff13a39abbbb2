/*
 * Turns clicks on the bar and menu into formatting of the selected text, and shows the selection's
 * look in the same controls. Check boxes and alignment buttons trigger their menu action, which
 * does the work; font, size and colour act directly. Changes end in fatto, which calls segui to
 * read the selection back, so the controls show what the text really has and not what was clicked.
 * segui also runs when the cursor or the selection moves.
 */
#include "registers/discipline/notes/format_bar.h"

#include <QFontDatabase>
#include <QTextBlock>
#include <QTextList>

namespace {

// In the order of the buttons that allineamenti creates, since both are reached by the same index.
constexpr Qt::AlignmentFlag versi[]{Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight};

QList<QTextBlock> paragrafi(const QTextCursor &scelta)
{
    QList<QTextBlock> scelti;
    // A paragraph counts as soon as the selection touches its start: with paragraphs at 0 and 6, a
    // selection from 0 to 6 gives both. Without a selection it is the cursor's paragraph, so the
    // list is not empty.
    for (QTextBlock blocco = scelta.document()->findBlock(scelta.selectionStart());
         blocco.isValid() && blocco.position() <= scelta.selectionEnd(); blocco = blocco.next())
        scelti << blocco;
    return scelti;
}

// Of every selected run; without a selection, of what would be typed.
QList<QFont> caratteri(const QTextCursor &scelta)
{
    QList<QFont> trovati;
    // Attributes a run leaves unset are filled from the default font, so that an unset size and
    // the same size set by hand compare as equal.
    const QFont solito = scelta.document()->defaultFont();
    for (const QTextBlock &blocco : paragrafi(scelta)) {
        for (auto voce = blocco.begin(); scelta.hasSelection() && !voce.atEnd(); ++voce) {
            const QTextFragment brano = voce.fragment();
            // Runs that merely touch the selection are left out: for 3 to 6, a run from 0 to 3 and
            // one from 6 to 9 do not count.
            if (brano.position() < scelta.selectionEnd() && brano.position() + brano.length() > scelta.selectionStart())
                trovati << brano.charFormat().font().resolve(solito);
        }
    }
    // Also the way out when the selection covers nothing but empty paragraphs, which have no runs.
    return trovati.isEmpty() ? QList{scelta.charFormat().font().resolve(solito)} : trovati;
}

// What they all have in common; nothing when they differ.
template<class T, class F> auto comune(const QList<T> &tutti, F proprieta)
{
    // Needs at least one element; both caratteri and paragrafi see to that.
    const auto primo = std::invoke(proprieta, tutti.front());
    const bool uguali = std::ranges::all_of(tutti, [&](const T &uno) { return std::invoke(proprieta, uno) == primo; });
    return uguali ? std::optional(primo) : std::nullopt;
}

} // namespace

BarraFormato::BarraFormato(Finestra &finestra, QTextEdit *testo) : m_finestra(finestra), m_testo(testo)
{
    // Braces are evaluated left to right, so stili adds its menu entries and the separator before
    // allineamenti adds its own.
    disponi(this, Fila{carattere(), stili(), allineamenti(), colore(), Spazio{}});
    layout()->setContentsMargins({});
    finestra.quando(testo, &QTextEdit::cursorPositionChanged, [this] { segui(); });
    finestra.quando(testo, &QTextEdit::selectionChanged, [this] { segui(); });
}

QAction *BarraFormato::voce(const QString &nome, const QString &testo, const QString &tasti,
                            const std::function<void()> &azione)
{
    QAction *nuova = m_finestra.azione(nome, testo, azione);
    // A checkable action flips its mark before the callback runs, so the callback reads the new
    // state.
    nuova->setCheckable(true);
    nuova->setShortcut(QKeySequence(tasti));
    m_menu->addAction(nuova);
    return nuova;
}

Elemento BarraFormato::stili()
{
    static const std::tuple<QString, QString, QString> dati[]{{u"G"_s, u"&Grassetto"_s, u"Ctrl+G"_s},
                                                              {u"I"_s, u"Cors&ivo"_s, u"Ctrl+I"_s},
                                                              {u"S"_s, u"&Sottolineato"_s, u"Ctrl+S"_s},
                                                              {u":="_s, u"Elenco &Puntato"_s, {}}};
    auto *fila = new QHBoxLayout;
    for (const auto &[sigla, testo, tasti] : dati) {
        // The position in the table is the Stile, so the rows must keep the order of the enum, as
        // must the array in segui.
        const Stile stile = Stile(m_stili.size());
        auto *casella = conNome(u"chkStile%1"_s.arg(int(stile)), new QCheckBox(sigla));
        casella->setToolTip(QString(testo).remove(u'&'));
        // m_stili is looked up when the action runs; the pair is appended after this lambda is
        // made.
        QAction *nelMenu = voce(u"mnuStile%1"_s.arg(int(stile)), testo, tasti,
                                [this, stile] { applica(stile, m_stili[stile].second->isChecked()); });
        // The action's mark decides, not the box's. On a half bold selection the box is partial
        // and the action off, so a click turns the action on and makes it all bold. The clicked
        // signal does not fire when segui sets the box, so there is no loop.
        m_finestra.quando(casella, &QCheckBox::clicked, [nelMenu] { nelMenu->trigger(); });
        m_stili.append({casella, nelMenu});
        fila->addWidget(casella);
    }
    m_menu->addSeparator();
    return fila;
}

Elemento BarraFormato::allineamenti()
{
    static const std::tuple<QString, QString, QString> dati[]{
        {u"Sinistra"_s, u"&Allineamento a sinistra"_s, u"Ctrl+T"_s},
        {u"Centro"_s, u"Allineamento al &centro"_s, u"Ctrl+A"_s},
        {u"Destra"_s, u"Allineamento a &destra"_s, u"Ctrl+R"_s}};
    auto *fila = new QHBoxLayout;
    for (const auto &[breve, testo, tasti] : dati) {
        const qsizetype quale = m_allineamenti.size();
        auto *tasto = conNome(u"optAlign%1"_s.arg(quale), new QToolButton);
        tasto->setText(breve);
        tasto->setCheckable(true);
        QAction *nelMenu = voce(u"mnuAlign%1"_s.arg(quale), testo, tasti, [this, quale] {
            m_testo->setAlignment(versi[quale]);
            // Triggering the alignment already in force would uncheck its action; segui inside
            // fatto checks it again.
            fatto();
        });
        m_finestra.quando(tasto, &QToolButton::clicked, [nelMenu] { nelMenu->trigger(); });
        m_allineamenti.append({tasto, nelMenu});
        fila->addWidget(tasto);
    }
    return fila;
}

Elemento BarraFormato::carattere()
{
    m_carattere->addItems(QFontDatabase::families());
    m_carattere->setToolTip(u"Carattere"_s);
    m_finestra.quando(m_carattere, &QComboBox::textActivated, [this](const QString &famiglia) {
        QTextCharFormat formato;
        formato.setFontFamilies({famiglia});
        applica(formato);
    });

    for (const int corpo : {8, 9, 10, 12, 14, 16, 18, 20, 22, 24, 26, 28, 36, 48, 72})
        m_corpo->addItem(QString::number(corpo));
    m_corpo->ancheAltro();
    m_corpo->setMinimumContentsLength(4);
    m_corpo->setToolTip(u"Dimensione"_s);
    // Up to three digits and one decimal after a comma, such as "10,5". An empty field passes too
    // and is dealt with below.
    m_corpo->setValidator(new QRegularExpressionValidator(QRegularExpression(u"\\d{0,3}(,\\d?)?"_s), m_corpo));
    const auto dimensiona = [this] {
        QTextCharFormat formato;
        formato.setFontPointSize(m_corpo->currentText().replace(u',', u'.').toDouble());
        formato.fontPointSize() >= 1 ? applica(formato) : fatto();
    };
    m_finestra.quando(m_corpo, &QComboBox::activated, dimensiona);
    m_finestra.quando(m_corpo->lineEdit(), &QLineEdit::returnPressed, dimensiona);
    return Fila{m_carattere, m_corpo};
}

Elemento BarraFormato::colore()
{
    // Reads m_colore when it runs, so the sample button applies the colour chosen last.
    const auto colora = [this] {
        QTextCharFormat formato;
        formato.setForeground(m_colore);
        applica(formato);
    };
    impostaColore(palette().color(QPalette::WindowText));
    m_campione->setToolTip(u"Applica questo colore"_s);
    m_finestra.quando(m_campione, &QToolButton::clicked, colora);
    const auto scegli = [this, colora] {
        // Cancelling gives no colour and leaves both sample and text as they were.
        if (const auto scelto = m_finestra.dialogo().scegliColore(m_colore)) {
            impostaColore(*scelto);
            colora();
        }
    };
    return Fila{m_finestra.pulsante(u"cmdColore"_s, u"Colore..."_s, scegli), m_campione};
}

void BarraFormato::impostaColore(const QColor &colore)
{
    m_colore = colore;
    QPixmap campione(16, 16);
    campione.fill(colore);
    m_campione->setIcon(campione);
}

void BarraFormato::applica(const QTextCharFormat &formato)
{
    // Merging touches just the properties set in formato, so making a text bold keeps its fonts
    // and colours. Without a selection it applies to what is typed next.
    m_testo->mergeCurrentCharFormat(formato);
    fatto();
}

void BarraFormato::applica(Stile stile, bool si)
{
    QTextCharFormat formato;
    switch (stile) {
    case Grassetto: formato.setFontWeight(si ? QFont::Bold : QFont::Normal); break;
    case Corsivo: formato.setFontItalic(si); break;
    case Sottolineato: formato.setFontUnderline(si); break;
    // Bullets belong to paragraphs, not characters, so this case leaves before the character
    // format is merged.
    case Puntato: return punta(si);
    }
    applica(formato);
}

void BarraFormato::punta(bool si)
{
    QTextCursor scelta = m_testo->textCursor();
    if (si) {
        scelta.createList(QTextListFormat::ListDisc);
        return fatto();
    }
    // Makes the whole removal a single undo step.
    scelta.beginEditBlock();
    for (const QTextBlock &blocco : paragrafi(scelta)) {
        // Copied before the removal, because QTextList::remove adds the list's indent to the
        // paragraph. Writing the copy back without its list index keeps the paragraph at its
        // former indent.
        QTextBlockFormat libero = blocco.blockFormat();
        if (QTextList *elenco = blocco.textList())
            elenco->remove(blocco);
        libero.setObjectIndex(-1);
        QTextCursor(blocco).setBlockFormat(libero);
    }
    scelta.endEditBlock();
    fatto();
}

void BarraFormato::fatto()
{
    // A change of format need not move the cursor, so no signal can be relied on here.
    segui();
    m_testo->setFocus();
}

void BarraFormato::segui()
{
    const QList<QFont> brani = caratteri(m_testo->textCursor());
    const QList<QTextBlock> blocchi = paragrafi(m_testo->textCursor());
    // In the order of Stile. An empty entry means that the selection is mixed.
    const std::optional<bool> stili[]{comune(brani, &QFont::bold), comune(brani, &QFont::italic),
                                      comune(brani, &QFont::underline),
                                      comune(blocchi, [](const QTextBlock &uno) { return uno.textList() != nullptr; })};
    for (qsizetype i = 0; i < m_stili.size(); ++i) {
        m_stili[i].first->setCheckState(!stili[i] ? Qt::PartiallyChecked : *stili[i] ? Qt::Checked : Qt::Unchecked);
        m_stili[i].second->setChecked(stili[i].value_or(false));
    }

    const auto verso = comune(blocchi, [](const QTextBlock &uno) { return uno.blockFormat().alignment(); });
    for (qsizetype i = 0; i < m_allineamenti.size(); ++i) {
        // An alignment missing from versi, such as justified, leaves all three buttons off, as
        // does a mixed selection.
        m_allineamenti[i].first->setChecked(verso && verso->testFlag(versi[i]));
        m_allineamenti[i].second->setChecked(m_allineamenti[i].first->isChecked());
    }

    // A font that this workstation lacks is named all the same.
    const auto famiglia = comune(brani, &QFont::family);
    if (famiglia && m_carattere->findText(*famiglia) < 0)
        m_carattere->addItem(*famiglia);
    // Index -1 leaves the list without a choice when the fonts differ; the size below is then
    // blank for the same reason.
    m_carattere->setCurrentIndex(famiglia ? m_carattere->findText(*famiglia) : -1);
    const auto corpo = comune(brani, &QFont::pointSize);
    m_corpo->setEditText(corpo ? QString::number(*corpo) : QString());
}
