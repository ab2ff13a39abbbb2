/*
 * Implements the boxes of a form and the set that ties each of them to a table column. A value
 * enters through imposta, is edited, in dates and amounts takes its usual form when the box is
 * left, and comes out of valore as a QVariant, null if the box is empty. Dates, amounts and
 * numbers pass esigiLeggibile first, which demands a readable text while the user can still
 * correct it. CampiTabella keeps in m_mostrati what the boxes held at the last ricorda, and
 * cambiati compares with that, so ricorda has to follow each loading of values.
 */
#include "ui/fields.h"

#include "ui/overtyping.h"

#include <QStylePainter>

namespace {

// Leaving a box puts what was typed into its usual form.
template<class C, class Azione> void quandoLascia(C *campo, Azione azione)
{
    QObject::connect(campo, &QLineEdit::editingFinished, campo, [campo, azione] {
        // The action may call setText, which clears the modified flag, so the flag is read first
        // and put back afterwards. The colour comes last, because a rewritten text would at once
        // remove it through textChanged.
        const bool dallUtente = campo->isModified();
        azione();
        campo->setModified(dallUtente); // who listens next still learns of it
        if (campo->errato())
            campo->setStyleSheet(u"QLineEdit { color: #B3261E; }"_s);
    });
    // Red appears only on leaving the box, so a half-typed date is not marked, and the first
    // change takes it away.
    QObject::connect(campo, &QLineEdit::textChanged, campo, [campo] {
        if (!campo->styleSheet().isEmpty())
            campo->setStyleSheet({});
    });
}

// Separators, and what comes with a pasted amount, stay.
void senzaLettere(QLineEdit *campo)
{
    // The pattern refuses letters and lets the rest through: 1.234,50 € can be pasted, 12a can't
    // be typed. Whether the text makes sense is decided when it is read.
    campo->setValidator(new QRegularExpressionValidator(QRegularExpression(u"\\P{L}*"_s), campo));
}

// The mark of a required field: a small corner at its top left.
class Segno : public QWidget
{
public:
    explicit Segno(QWidget *campo) : QWidget(campo)
    {
        setGeometry(1, 1, 8, 8);
        if (QLayout *scelte = campo->layout())
            scelte->setContentsMargins(12, 0, 0, 0); // it covers no option
        setToolTip(u"Campo obbligatorio"_s);
    }

protected:
    void paintEvent(QPaintEvent *) override
    {
        QPainter pittore(this);
        pittore.setRenderHint(QPainter::Antialiasing);
        pittore.setPen(Qt::NoPen);
        // Qt disables a child along with its parent, so the corner vanishes by itself when the box
        // is switched off.
        pittore.setBrush(isEnabled() ? QColor(0xE0, 0x7B, 0x1A) : QColor(Qt::transparent));
        pittore.drawPolygon(QPolygon({{0, 0}, {width(), 0}, {0, height()}}));
    }
};

} // namespace

void Campo::soloLettura(bool si)
{
    m_soloLettura = si;
    QWidget *campo = widget();
    // Setting the property on a control that doesn't declare it would only attach a dynamic one
    // without effect, so the class is asked first.
    if (campo->metaObject()->indexOfProperty("readOnly") >= 0)
        campo->setProperty("readOnly", si);
    campo->setFocusPolicy(si ? Qt::ClickFocus : Qt::StrongFocus); // the keyboard passes over it
    // Buttons have no read-only state in Qt. Cutting off mouse and focus has the same effect
    // without the grey look of a disabled control.
    if (qobject_cast<QAbstractButton *>(campo)) {
        campo->setAttribute(Qt::WA_TransparentForMouseEvents, si);
        campo->setFocusPolicy(si ? Qt::NoFocus : Qt::StrongFocus);
    }
    if (auto *testo = qobject_cast<QAbstractScrollArea *>(campo))
        testo->viewport()->setAutoFillBackground(!si); // the page shows through
    mostraSegno();
    campo->update();
}

bool Campo::scrivibile() const
{
    const QWidget *campo = const_cast<Campo *>(this)->widget();
    // Climbs from the box to its window, since a hidden container puts the box out of reach too.
    // The attribute tells a deliberate hide from a window not shown yet. Pages of a QStackedWidget
    // are exempt: the user can still turn to them.
    for (const QWidget *dentro = campo; !dentro->isWindow(); dentro = dentro->parentWidget()) {
        if (dentro->isHidden() && dentro->testAttribute(Qt::WA_WState_ExplicitShowHide)
            && !qobject_cast<QStackedWidget *>(dentro->parentWidget()))
            return false;
    }
    return !m_soloLettura && campo->isEnabled();
}

void Campo::segnaObbligatorio(bool si)
{
    m_obbligatorio = si;
    widget()->setAccessibleDescription(si ? u"obbligatorio"_s : QString());
    if (si && !m_segno)
        m_segno = new Segno(widget());
    mostraSegno();
}

void Campo::mostraSegno()
{
    // Both soloLettura and segnaObbligatorio end here, so they may be called in either order. The
    // mark shows only on a required box that isn't read-only.
    if (m_segno)
        m_segno->setVisible(m_obbligatorio && !m_soloLettura);
}

void Campo::esigiLeggibile() const
{
    // An unreadable text in a box the user can't reach is let through, as he could not correct it.
    // Callers must then cope with it, as valori does.
    esigi(!errato() || !scrivibile(), m_seErrato, const_cast<Campo *>(this));
}

bool siChiama(const QObject *controllo, const QString &nome)
{
    // Without the test for an empty name, every control that has no object name would match.
    return !nome.isEmpty() && (controllo->objectName() == nome || controllo->property("colonna") == nome);
}

CampoTesto::CampoTesto(int dimensione, QWidget *padre) : QLineEdit(padre)
{
    if (dimensione > 0)
        setMaxLength(dimensione);
    if (dimensione > 0 && dimensione <= 16)
        setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed); // a code is seen whole
}

QSize CampoTesto::sizeHint() const
{
    // Room for 3 to 18 letters at nine tenths of an N, plus 16 pixels. With an N of 10 pixels, a
    // limit of 5 gives 5 * 10 * 9 / 10 + 16 = 61, and a limit of 50 counts as 18 and gives 178.
    const int lettere = std::clamp(maxLength(), 3, 18);
    return {lettere * fontMetrics().horizontalAdvance(u'N') * 9 / 10 + 16, QLineEdit::sizeHint().height()};
}

void CampoTesto::soloMaiuscole()
{
    // textEdited is sent for typing but not for setText, so the slot doesn't call itself. setText
    // moves the cursor to the end, hence the saved position.
    connect(this, &QLineEdit::textEdited, this, [this](const QString &testo) {
        const int posizione = cursorPosition();
        setText(testo.toUpper());
        setModified(true); // by the user all the same
        setCursorPosition(posizione);
    });
}

void CampoTesto::accetta(const QString &forma)
{
    setValidator(new QRegularExpressionValidator(QRegularExpression(forma), this));
}

void CampoTesto::imposta(const QVariant &valore)
{
    setText(valore.toString());
    setCursorPosition(0); // a long text shows its beginning
}

QVariant CampoTesto::valore() const
{
    const QString scritto = testo();
    return scritto.isEmpty() ? QVariant() : QVariant(scritto);
}

CampoMemo::CampoMemo(QWidget *padre) : QPlainTextEdit(padre)
{
    setTabChangesFocus(true);
}

QVariant CampoMemo::valore() const
{
    const QString scritto = toPlainText();
    // Blanks alone count as empty. Any other text is returned untrimmed, with its indentation and
    // line ends.
    return scritto.trimmed().isEmpty() ? QVariant() : QVariant(scritto);
}

CampoData::CampoData(QWidget *padre) : QLineEdit(padre)
{
    m_seErrato = u"Data non valida !"_s;
    scegliTuttoEntrando(this);
    setMaxLength(10);
    senzaLettere(this);
    setPlaceholderText(u"gg/mm/aaaa"_s);
    setFixedWidth(fontMetrics().horizontalAdvance(u"00/00/0000"_s) + 24);
    quandoLascia(this, [this] {
        // The check comes first because data() makes demands on an unreadable text. Such a text
        // stays as typed, for the user to correct.
        if (valida())
            impostaData(data());
    });
}

QDate CampoData::data() const
{
    esigiLeggibile();
    return dataDaTesto(text());
}

QVariant CampoData::valore() const
{
    const QDate giorno = data();
    return giorno.isValid() ? QVariant(giorno.toString(Qt::ISODate)) : QVariant();
}

void CampoData::imposta(const QVariant &valore)
{
    // Ten characters are the date part of an ISO value, so a time behind it is ignored.
    impostaData(QDate::fromString(valore.toString().left(10), Qt::ISODate));
}

void CampoData::soloLettura(bool si)
{
    Campo::soloLettura(si);
    setPlaceholderText(si ? QString() : u"gg/mm/aaaa"_s);
}

CampoEuro::CampoEuro(QWidget *padre) : QLineEdit(padre)
{
    m_seErrato = u"Importo non valido !"_s;
    scegliTuttoEntrando(this);
    senzaLettere(this);
    setAlignment(Qt::AlignRight);
    quandoLascia(this, [this] {
        if (const auto letto = Euro::daTesto(text()))
            impostaImporto(*letto);
    });
}

std::optional<Euro> CampoEuro::importo() const
{
    esigiLeggibile();
    return Euro::daTesto(text());
}

QVariant CampoEuro::valore() const
{
    const auto letto = importo();
    // Amounts travel as whole cents, which avoids rounding: 12,50 is 1250 here, and imposta takes
    // 1250 back.
    return letto ? QVariant(letto->centesimi()) : QVariant();
}

void CampoEuro::imposta(const QVariant &valore)
{
    setText(valore.isNull() ? QString() : Euro::daCentesimi(valore.toLongLong()).testo());
}

CampoNumero::CampoNumero(int decimali, QWidget *padre) : QLineEdit(padre), m_decimali(decimali)
{
    m_seErrato = u"Numero non valido !"_s;
    scegliTuttoEntrando(this);
    setFixedWidth(fontMetrics().horizontalAdvance(u"000.000.000"_s) + 16);
    setAlignment(Qt::AlignRight);
    // No sign is accepted, so a negative number can't be typed. Nine digits is the most that fits
    // an int whatever the digits are: 999999999 is below 2147483647, while ten digits could exceed
    // it.
    setValidator(new QRegularExpressionValidator(
        QRegularExpression(decimali > 0 ? u"\\d{0,12}([.,]\\d{0,%1})?"_s.arg(decimali) : u"\\d{0,9}"_s), this));
}

QVariant CampoNumero::letto() const
{
    // Comma and point both mark the decimals, never thousands: 12,5 is read as 12.5, and 1.234 as
    // a little over one. An empty text fails the conversion and gives null.
    const QString scritto = text().trimmed().replace(u',', u'.');
    bool numero = false;
    const QVariant valore = m_decimali > 0 ? QVariant(scritto.toDouble(&numero)) : QVariant(scritto.toInt(&numero));
    return numero ? valore : QVariant();
}

QVariant CampoNumero::valore() const
{
    esigiLeggibile();
    return letto();
}

void CampoNumero::imposta(const QVariant &valore)
{
    setText(valore.isNull() ? QString() : valore.toString().replace(u'.', u','));
}

CampoLista::CampoLista(QWidget *padre) : QComboBox(padre)
{
    setSizeAdjustPolicy(QComboBox::AdjustToContents);
    setMinimumContentsLength(10);
    setPlaceholderText(u" "_s);
    // Qt's usual policy for a combo box also gives it the focus on a turn of the wheel, which
    // would defeat the test in wheelEvent.
    setFocusPolicy(Qt::StrongFocus);
}

// Who scrolls past a list doesn't mean to change it.
void CampoLista::wheelEvent(QWheelEvent *evento)
{
    hasFocus() ? QComboBox::wheelEvent(evento) : evento->ignore();
}

QVariant CampoLista::valore() const
{
    // A fixed list answers with the code stored behind the entry, one opened by ancheAltro with
    // the text itself. imposta makes the same distinction.
    if (!isEditable())
        return currentData();
    const QString scritto = currentText().trimmed();
    return scritto.isEmpty() ? QVariant() : QVariant(scritto);
}

void CampoLista::ancheAltro()
{
    setEditable(true);
    setInsertPolicy(NoInsert);
}

void CampoLista::imposta(const QVariant &codice)
{
    if (isEditable())
        return setEditText(codice.toString());
    // findData gives -1 for an unknown code, so that leaves the list without a choice, just as
    // null does.
    setCurrentIndex(codice.isNull() ? -1 : findData(codice));
}

void CampoLista::soloLettura(bool si)
{
    Campo::soloLettura(si);
    // The inner box of an editable list would cover what paintEvent draws, so it is hidden while
    // the list is read-only.
    if (lineEdit())
        lineEdit()->setVisible(!si);
    // The base class has just allowed focus by click, so this must come after it.
    setFocusPolicy(si ? Qt::NoFocus : Qt::StrongFocus);
    setAttribute(Qt::WA_TransparentForMouseEvents, si);
}

void CampoLista::paintEvent(QPaintEvent *evento)
{
    // A read-only list is painted as a plain line box, without the arrow that would promise a
    // choice.
    if (!inSolaLettura())
        return QComboBox::paintEvent(evento);
    QStylePainter pittore(this);
    QStyleOptionFrame riquadro;
    riquadro.initFrom(this);
    riquadro.state |= QStyle::State_ReadOnly;
    pittore.drawPrimitive(QStyle::PE_PanelLineEdit, riquadro);
    pittore.drawItemText(rect().adjusted(4, 0, -4, 0), Qt::AlignVCenter, palette(), isEnabled(), currentText(),
                         QPalette::Text);
}

void CampiTabella::svuota()
{
    for (const auto &[colonna, campo] : m_campi)
        campo->svuota();
    // The emptied state becomes the new reference, so cambiati doesn't report the emptying as a
    // change.
    ricorda();
}

void CampiTabella::ricorda()
{
    // errato is asked before valore, which would otherwise make its demand while the form is only
    // being loaded. An unreadable box is remembered as null.
    for (const auto &[colonna, campo] : m_campi)
        m_mostrati[colonna] = campo->errato() ? QVariant() : campo->valore();
}

std::vector<Campo *> CampiTabella::tutti() const
{
    const auto campi = std::views::values(m_campi);
    return {campi.begin(), campi.end()};
}

QVariantMap CampiTabella::valori() const
{
    QVariantMap risultato;
    for (const auto &[colonna, campo] : m_campi) {
        // valore has to come first: it is what objects to an unreadable box within reach. One out
        // of reach passes, and its remembered value replaces the text.
        const QVariant valore = campo->valore();
        risultato.insert(colonna, campo->errato() ? m_mostrati.value(colonna) : valore); // a box out of reach
    }
    return risultato;
}

CampoOpzioni::CampoOpzioni(const std::vector<std::pair<QString, QString>> &scelte, const QString &usuale,
                           Qt::Orientation verso)
{
    auto *colonna = new QBoxLayout(verso == Qt::Vertical ? QBoxLayout::TopToBottom : QBoxLayout::LeftToRight, this);
    colonna->setContentsMargins({});
    colonna->setAlignment(verso == Qt::Vertical ? Qt::AlignTop : Qt::AlignLeft); // together, however much room there is
    for (const auto &[testo, codice] : scelte) {
        auto *scelta = new QRadioButton(testo);
        // The id of a button is its place in m_codici, so button and code must be added in step:
        // the third option has id 2 and its code is m_codici[2].
        m_gruppo.addButton(scelta, int(m_codici.size()));
        colonna->addWidget(scelta);
        m_codici << codice;
    }
    setFocusProxy(m_gruppo.button(0));
    connect(&m_gruppo, &QButtonGroup::idToggled, this, [this](int, bool scelta) {
        QAbstractButton *scelto = m_gruppo.checkedButton();
        setFocusProxy(scelto ? scelto : m_gruppo.button(0)); // an arrow key goes on from there
        // The group reports both the button that goes off and the one that comes on. Only the
        // second is passed on, so one choice gives one signal.
        if (scelta)
            emit cambiata();
    });
    m_usuale = int(m_codici.indexOf(usuale));
    imposta({});
}

QVariant CampoOpzioni::valore() const
{
    return m_gruppo.checkedId() < 0 ? QVariant() : QVariant(m_codici[m_gruppo.checkedId()]);
}

void CampoOpzioni::imposta(const QVariant &codice)
{
    const int posto = int(m_codici.indexOf(codice.toString()));
    // An unknown code falls back to the usual one. With codes A, B, C and B as usual, C selects
    // place 2 and X selects place 1. If the usual code isn't in the list either, m_usuale is -1
    // and no button is checked.
    const int scelta = posto < 0 ? m_usuale : posto;
    m_gruppo.setExclusive(false); // so that none can be chosen
    for (QAbstractButton *pulsante : m_gruppo.buttons())
        pulsante->setChecked(m_gruppo.id(pulsante) == scelta);
    m_gruppo.setExclusive(true);
}

void CampoOpzioni::soloLettura(bool si)
{
    Campo::soloLettura(si);
    // The base class gave a focus policy to the container, which would add a stop of its own for
    // the Tab key.
    setFocusPolicy(Qt::NoFocus); // its buttons take it
    setAttribute(Qt::WA_TransparentForMouseEvents, si);
    for (QAbstractButton *pulsante : m_gruppo.buttons())
        pulsante->setFocusPolicy(si ? Qt::NoFocus : Qt::StrongFocus);
}

QVariantMap CampiTabella::cambiati() const
{
    QVariantMap risultato = valori();
    // A column never remembered counts as null, so an empty box there is no change. A box that the
    // user has emptied stays in the result with a null value, so the deletion isn't lost.
    risultato.removeIf([this](const auto &voce) { return voce.value() == m_mostrati.value(voce.key()); });
    return risultato;
}

void CampiTabella::soloLettura(bool si) const
{
    for (const auto &[colonna, campo] : m_campi)
        campo->soloLettura(si);
}

Campo *CampiTabella::nuovo(const QString &colonna) const
{
    // The column must exist in m_tabella, as its description is used at once.
    const ColonnaSchema *descritta = m_tabella->colonna(colonna);
    switch (descritta->tipo) {
    case TipoColonna::Data:
    case TipoColonna::DataOra: return new CampoData;
    case TipoColonna::Euro: return new CampoEuro;
    case TipoColonna::Intero:
    case TipoColonna::Contatore: return new CampoNumero;
    case TipoColonna::Reale: return new CampoNumero(4);
    case TipoColonna::Logico: return new CampoSpunta;
    case TipoColonna::Memo: return new CampoMemo;
    case TipoColonna::Testo:
    case TipoColonna::Binario: break;
    }
    // Text and binary columns leave the switch and get a text box limited to the column's size; a
    // size of zero sets no limit.
    return new CampoTesto(descritta->dimensione);
}

Campo *CampiTabella::aggiungi(const QString &colonna, Campo *campo, const QString &nome)
{
    // A name given here wins over one the control already has, and the column name is the last
    // resort. The property below keeps the column findable through siChiama in each case.
    if (!nome.isEmpty())
        campo->widget()->setObjectName(nome);
    else if (campo->widget()->objectName().isEmpty())
        campo->widget()->setObjectName(colonna);
    campo->widget()->setProperty("colonna", colonna);
    // A second box for the same column takes the place of the first, which then no longer takes
    // part in loading or saving.
    m_campi[colonna] = campo;
    return campo;
}
