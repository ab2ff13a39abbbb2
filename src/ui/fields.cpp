#include "ui/fields.h"

#include <QStylePainter>

namespace {

// Leaving a box puts what was typed into its usual form.
template<class C, class Azione> void quandoLascia(C *campo, Azione azione)
{
    QObject::connect(campo, &QLineEdit::editingFinished, campo, [campo, azione] {
        const bool dallUtente = campo->isModified();
        azione();
        campo->setModified(dallUtente); // who listens next still learns of it
    });
}

} // namespace

void Campo::soloLettura(bool si)
{
    QWidget *campo = widget();
    campo->setProperty("readOnly", si);
    campo->setFocusPolicy(si ? Qt::ClickFocus : Qt::StrongFocus); // the keyboard passes over it
    campo->setAttribute(Qt::WA_TransparentForMouseEvents, si && qobject_cast<QAbstractButton *>(campo));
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
    const int lettere = std::clamp(maxLength(), 3, 18);
    return {lettere * fontMetrics().horizontalAdvance(u'N') * 9 / 10 + 16, QLineEdit::sizeHint().height()};
}

void CampoTesto::soloMaiuscole()
{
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
    return scritto.trimmed().isEmpty() ? QVariant() : QVariant(scritto);
}

CampoData::CampoData(QWidget *padre) : QLineEdit(padre)
{
    setMaxLength(10);
    setPlaceholderText(u"gg/mm/aaaa"_s);
    setFixedWidth(fontMetrics().horizontalAdvance(u"00/00/0000"_s) + 24);
    quandoLascia(this, [this] {
        if (const QDate giorno = data(); giorno.isValid())
            impostaData(giorno);
    });
}

QVariant CampoData::valore() const
{
    const QDate giorno = data();
    return giorno.isValid() ? QVariant(giorno.toString(Qt::ISODate)) : QVariant();
}

void CampoData::imposta(const QVariant &valore)
{
    impostaData(QDate::fromString(valore.toString().left(10), Qt::ISODate));
}

void CampoData::soloLettura(bool si)
{
    Campo::soloLettura(si);
    setPlaceholderText(si ? QString() : u"gg/mm/aaaa"_s);
}

CampoEuro::CampoEuro(QWidget *padre) : QLineEdit(padre)
{
    setAlignment(Qt::AlignRight);
    quandoLascia(this, [this] {
        if (const auto letto = importo())
            impostaImporto(*letto);
    });
}

QVariant CampoEuro::valore() const
{
    const auto letto = importo();
    return letto ? QVariant(letto->centesimi()) : QVariant();
}

void CampoEuro::imposta(const QVariant &valore)
{
    setText(valore.isNull() ? QString() : Euro::daCentesimi(valore.toLongLong()).testo());
}

CampoNumero::CampoNumero(int decimali, QWidget *padre) : QLineEdit(padre), m_decimali(decimali)
{
    setFixedWidth(fontMetrics().horizontalAdvance(u"000.000.000"_s) + 16);
    setAlignment(Qt::AlignRight);
    setValidator(new QRegularExpressionValidator(
        QRegularExpression(decimali > 0 ? u"-?\\d{0,12}([.,]\\d{0,%1})?"_s.arg(decimali) : u"-?\\d{0,9}"_s), this));
}

QVariant CampoNumero::valore() const
{
    const QString scritto = text().trimmed().replace(u',', u'.');
    if (scritto.isEmpty())
        return {};
    return m_decimali > 0 ? QVariant(scritto.toDouble()) : QVariant(scritto.toInt());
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
}

QVariant CampoLista::valore() const
{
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
    setCurrentIndex(codice.isNull() ? -1 : findData(codice));
}

void CampoLista::soloLettura(bool si)
{
    m_soloLettura = si;
    if (lineEdit())
        lineEdit()->setVisible(!si);
    setFocusPolicy(si ? Qt::NoFocus : Qt::StrongFocus);
    setAttribute(Qt::WA_TransparentForMouseEvents, si);
    update();
}

void CampoLista::paintEvent(QPaintEvent *evento)
{
    if (!m_soloLettura)
        return QComboBox::paintEvent(evento);
    QStylePainter pittore(this);
    QStyleOptionFrame riquadro;
    riquadro.initFrom(this);
    riquadro.state |= QStyle::State_ReadOnly;
    pittore.drawPrimitive(QStyle::PE_PanelLineEdit, riquadro);
    pittore.drawItemText(rect().adjusted(4, 0, -4, 0), Qt::AlignVCenter, palette(), isEnabled(), currentText(),
                         QPalette::Text);
}

void CampiTabella::svuota() const
{
    for (const auto &[colonna, campo] : m_campi)
        campo->svuota();
}

QVariantMap CampiTabella::valori() const
{
    QVariantMap risultato;
    for (const auto &[colonna, campo] : m_campi)
        risultato.insert(colonna, campo->valore());
    return risultato;
}

CampoOpzioni::CampoOpzioni(const std::vector<std::pair<QString, QString>> &scelte, const QString &usuale,
                           Qt::Orientation verso)
{
    auto *colonna = new QBoxLayout(verso == Qt::Vertical ? QBoxLayout::TopToBottom : QBoxLayout::LeftToRight, this);
    colonna->setContentsMargins({});
    for (const auto &[testo, codice] : scelte) {
        auto *scelta = new QRadioButton(testo);
        m_gruppo.addButton(scelta, int(m_codici.size()));
        colonna->addWidget(scelta);
        m_codici << codice;
    }
    m_usuale = int(m_codici.indexOf(usuale));
    imposta({});
    connect(&m_gruppo, &QButtonGroup::idToggled, this, [this](int, bool scelta) {
        if (scelta)
            emit cambiata();
    });
}

QVariant CampoOpzioni::valore() const
{
    return m_gruppo.checkedId() < 0 ? QVariant() : QVariant(m_codici[m_gruppo.checkedId()]);
}

void CampoOpzioni::imposta(const QVariant &codice)
{
    const int posto = int(m_codici.indexOf(codice.toString()));
    const int scelta = posto < 0 ? m_usuale : posto;
    m_gruppo.setExclusive(false); // so that none can be chosen
    for (QAbstractButton *pulsante : m_gruppo.buttons())
        pulsante->setChecked(m_gruppo.id(pulsante) == scelta);
    m_gruppo.setExclusive(true);
}

void CampoOpzioni::soloLettura(bool si)
{
    setAttribute(Qt::WA_TransparentForMouseEvents, si);
    for (QAbstractButton *pulsante : m_gruppo.buttons())
        pulsante->setFocusPolicy(si ? Qt::NoFocus : Qt::StrongFocus);
}

QVariantMap CampiTabella::cambiati() const
{
    QVariantMap risultato = valori();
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
    const ColonnaSchema *descritta = m_tabella ? m_tabella->colonna(colonna) : nullptr;
    Q_ASSERT_X(descritta, "CampiTabella", qPrintable(colonna));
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
    return new CampoTesto(descritta->dimensione);
}

CampoData *CampiTabella::dataErrata() const
{
    for (const auto &[colonna, campo] : m_campi) {
        if (auto *data = dynamic_cast<CampoData *>(campo); data && data->errato())
            return data;
    }
    return nullptr;
}

Campo *CampiTabella::aggiungi(const QString &colonna, Campo *campo, const QString &nome)
{
    if (!nome.isEmpty())
        campo->widget()->setObjectName(nome);
    else if (campo->widget()->objectName().isEmpty())
        campo->widget()->setObjectName(colonna);
    m_campi[colonna] = campo;
    return campo;
}

void applicaModo(QWidget *finestra, Modo modo)
{
    for (QWidget *controllo : finestra->findChildren<QWidget *>()) {
        const QString nome = controllo->objectName();
        if (nome.size() < 2 || nome[1] != u'_')
            continue;
        const QChar tipo = nome[0].toUpper();
        controllo->setEnabled((tipo == u'S' && modo != Modo::Vista) || (tipo == u'F' && modo == Modo::Inserimento));
    }
}
