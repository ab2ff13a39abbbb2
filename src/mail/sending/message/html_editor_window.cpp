/*
 * Edits one HTML document in two stacked views, a design field and a plain code field, and returns
 * the text to whoever opened the window. Edits reach only the view on screen, so the other may be
 * stale: the current text is read through html(), and a new text is loaded into both through
 * imposta(). Switching views copies the text across first. Formatting commands pass through
 * secondoLaVista(), which picks the view when the command runs. The result travels back in
 * m_esito, filled by conferma() or puoChiudere(), with a flag that tells whether the text is to be
 * used.
 */
#include "core/window.h"
#include "mail/sending/message/html_field.h"
#include "platform/mail/html.h"
#include "ui/save_choice.h"

#include <QFontDatabase>
#include <QPrinter>
#include <QTextList>

namespace {

// Takes an HTML document as the text of the Passaggio, and hands it back when confirmed.
class frmEditorHTML : public Finestra
{
public:
    frmEditorHTML(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    bool puoChiudere() override;
    Elemento creaBarre();
    QMenuBar *creaMenu();
    // One thing to do in the design view, and one text to insert in the code view.
    std::function<void()> secondoLaVista(std::function<void()> nelDisegno, const QString &nelCodice = {});
    bool inCodice() const { return m_viste->currentWidget() == m_codice; }
    // In the design view an unedited text comes back exactly as it was set; after an edit it is
    // what Qt writes from its own document.
    QString html() const { return inCodice() ? m_codice->toPlainText() : m_disegno->html(); }
    void imposta(const QString &html);
    void cambiaVista();
    void nuovaPagina();
    void apri();
    void salva();
    void stampa();
    void inserisciImmagine();
    void inserisciCollegamento();
    void conferma();

    Spedizione::CampoHtml *m_disegno = conNome(u"htmlnocode"_s, new Spedizione::CampoHtml);
    QPlainTextEdit *m_codice = conNome(u"txtcode"_s, new QPlainTextEdit);
    QStackedWidget *m_viste = new QStackedWidget;
    QString m_ultimoFile;
};

// CaselleMessaggio::ingrandisciTesto() opens the window by this name, so the two strings must stay
// the same.
const Catalogo::Voce<frmEditorHTML> voce(u"frmEditorHTML", Area::Libera);

QString elencoHtml(const QString &segno)
{
    // Both markers %1 take the same tag: "ol" gives an opening <ol>, three sample items on lines
    // of their own, and the closing </ol>.
    return u"<%1>\n%2</%1>"_s.arg(segno, u"<li>List here</li>\n"_s.repeated(3));
}

frmEditorHTML::frmEditorHTML(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"HTML Editor"_s);
    m_codice->setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
    m_codice->setTabChangesFocus(true);
    // The order fixes the indexes, design 0 and code 1. The window therefore starts in the design
    // view, and cambiaVista() counts on there being just these two.
    m_viste->addWidget(m_disegno);
    m_viste->addWidget(m_codice);
    disponi(this, Colonna{creaBarre(), m_viste,
                          Pulsanti{{}, {pulsante(u"cmdTbrOK"_s, u"&OK"_s, [this] { conferma(); }), uscita()}}});
    layout()->setMenuBar(creaMenu());
    resize(900, 640);
    // An empty text from the caller means a new document, so the editor never starts without a
    // page skeleton.
    apertura.testo.isEmpty() ? nuovaPagina() : imposta(apertura.testo);
    m_disegno->setFocus();
}

Elemento frmEditorHTML::creaBarre()
{
    auto *sopra = new QToolBar;
    QToolBar *barra = sopra;
    // The bar is captured by reference: once barra points to the second toolbar, the same lambda
    // adds its buttons there. The parameter azione hides the method of that name, hence the
    // explicit this.
    const auto comando = [&](const QString &nome, const QString &testo, std::function<void()> azione) {
        barra->addAction(this->azione(u"cmdTbr"_s + nome, testo, azione));
    };
    const auto allinea = [this](Qt::Alignment dove, const QString &nome) {
        return secondoLaVista([this, dove] { m_disegno->setAlignment(dove); }, u"<p align='%1'>"_s.arg(nome));
    };
    const auto elenco = [this](QTextListFormat::Style stile, const QString &segno) {
        return secondoLaVista([this, stile] { m_disegno->textCursor().createList(stile); }, elencoHtml(segno));
    };
    comando(u"NewFile"_s, u"Nuova"_s, [this] { nuovaPagina(); });
    comando(u"Open"_s, u"Apri"_s, [this] { apri(); });
    comando(u"Save"_s, u"Salva"_s, [this] { salva(); });
    comando(u"Print"_s, u"Stampa"_s, [this] { stampa(); });
    barra->addSeparator();
    comando(u"Cut"_s, u"Taglia"_s, secondoLaVista([this] { m_disegno->cut(); }));
    comando(u"Copy"_s, u"Copia"_s, secondoLaVista([this] { m_disegno->copy(); }));
    comando(u"Paste"_s, u"Incolla"_s, secondoLaVista([this] { m_disegno->paste(); }));
    barra->addSeparator();
    // This one does not go through secondoLaVista(), because the text for the code view depends on
    // the file chosen and cannot be given beforehand.
    comando(u"Image"_s, u"Immagine"_s, [this] { inserisciImmagine(); });
    comando(u"Link"_s, u"Link"_s,
            secondoLaVista([this] { inserisciCollegamento(); }, u"<a href='https://www.esempio.it'>Link</a>"_s));
    barra = new QToolBar;
    // Any weight above normal counts as bold, so a half-bold selection becomes normal at the first
    // click.
    comando(u"Bold"_s, u"Grassetto"_s, secondoLaVista([this] {
                m_disegno->setFontWeight(m_disegno->fontWeight() > QFont::Normal ? QFont::Normal : QFont::Bold);
            }));
    comando(u"Italic"_s, u"Corsivo"_s, secondoLaVista([this] { m_disegno->setFontItalic(!m_disegno->fontItalic()); }));
    comando(u"Underline"_s, u"Sottolineato"_s,
            secondoLaVista([this] { m_disegno->setFontUnderline(!m_disegno->fontUnderline()); }));
    barra->addSeparator();
    comando(u"Left"_s, u"Sinistra"_s, allinea(Qt::AlignLeft, u"left"_s));
    comando(u"Centre"_s, u"Centro"_s, allinea(Qt::AlignHCenter, u"center"_s));
    comando(u"Right"_s, u"Destra"_s, allinea(Qt::AlignRight, u"right"_s));
    barra->addSeparator();
    comando(u"NumbersList"_s, u"Numeri"_s, elenco(QTextListFormat::ListDecimal, u"ol"_s));
    comando(u"List"_s, u"Punti"_s, elenco(QTextListFormat::ListDisc, u"ul"_s));
    return Colonna{sopra, barra};
}

QMenuBar *frmEditorHTML::creaMenu()
{
    auto *barra = new QMenuBar;
    // Returns the action it was given, so that the shortcut can be set inside the list passed to
    // addActions().
    const auto conTasto = [](QKeySequence::StandardKey tasto, QAction *voce) {
        voce->setShortcut(tasto);
        return voce;
    };
    barra->addMenu(u"&File"_s)
        ->addActions({conTasto(QKeySequence::New, azione(u"mnuNuova"_s, u"&Nuova Pagina"_s, [this] { nuovaPagina(); })),
                      conTasto(QKeySequence::Open, azione(u"mnuApri"_s, u"&Apri"_s, [this] { apri(); })),
                      conTasto(QKeySequence::Save, azione(u"mnuSalva"_s, u"&Salva"_s, [this] { salva(); })),
                      conTasto(QKeySequence::Print, azione(u"mnuStampa"_s, u"Stam&pa"_s, [this] { stampa(); }))});
    // No shortcuts are set on these three: the text fields handle the usual keys themselves, in
    // the code view too.
    barra->addMenu(u"&Modifica"_s)
        ->addActions({azione(u"mnuCopia"_s, u"&Copia"_s, secondoLaVista([this] { m_disegno->copy(); })),
                      azione(u"mnuTaglia"_s, u"&Taglia"_s, secondoLaVista([this] { m_disegno->cut(); })),
                      azione(u"mnuIncolla"_s, u"&Incolla"_s, secondoLaVista([this] { m_disegno->paste(); }))});
    // The check mark starts off, as the design view starts on top, and Qt flips it at each click.
    // It stays in step with the view only as long as nothing else calls cambiaVista().
    QAction *dettagli = azione(u"mnuDettagli"_s, u"&Dettagli HTML"_s, [this] { cambiaVista(); });
    dettagli->setCheckable(true);
    barra->addMenu(u"&Visualizza"_s)->addAction(dettagli);
    return barra;
}

// Returns a closure that asks for the view each time it runs, not when the bars are built. In the
// code view an empty nelCodice means that the command does nothing there; otherwise the text goes
// in at the cursor, replacing a selection.
std::function<void()> frmEditorHTML::secondoLaVista(std::function<void()> nelDisegno, const QString &nelCodice)
{
    return [this, nelDisegno, nelCodice] {
        if (!inCodice())
            nelDisegno();
        else if (!nelCodice.isEmpty())
            m_codice->insertPlainText(nelCodice);
    };
}

void frmEditorHTML::imposta(const QString &html)
{
    m_disegno->imposta(html);
    m_codice->setPlainText(html);
}

void frmEditorHTML::cambiaVista()
{
    // Must come before the switch: html() reads the view still on screen, and imposta() hands its
    // text to the other. It also resets both fields, so their undo history does not survive a
    // change of view.
    imposta(html());
    // With two pages, 1 - 0 gives the code view and 1 - 1 the design view.
    m_viste->setCurrentIndex(1 - m_viste->currentIndex());
    m_viste->currentWidget()->setFocus();
}

void frmEditorHTML::nuovaPagina()
{
    // The body shows nothing, so a message confirmed with just this page counts as empty in
    // CampoHtml::vuoto(), and CaselleMessaggio::bozza() gives no text for it.
    imposta(u"<html>\n<head>\n<title>made by me</title>\n</head>\n"
            "<body text='#000000'bgcolor='#ffffff'link='#0000ff'vlink='#800080'>\n</body>\n</html>"_s);
}

void frmEditorHTML::apri()
{
    const QString file = dialogo().apriFile(u"Apri pagina web"_s, m_ultimoFile, u"Pagina WEB (*.htm*)"_s);
    // Covers a cancelled dialog, whose path is empty, as well as a folder or a file that does not
    // exist; the document in the editor then stays.
    if (!QFileInfo(file).isFile())
        return;
    imposta(Posta::leggiPagina(file));
    m_ultimoFile = file;
}

void frmEditorHTML::salva()
{
    Posta::salvaHtml(html(), fileDaSalvare(dialogo(), u"Salva pagina web"_s, {}, u"Pagina WEB (*.html)"_s));
}

void frmEditorHTML::stampa()
{
    dialogo().mostra(u"This will print the document"_s);
    // Without a default printer the user chooses another, or a file.
    const auto stampante = dialogo().stampantePredefinita().isEmpty()
                               ? std::make_unique<QPrinter>(QPrinter::HighResolution)
                               : dialogo().apriStampante();
    // Printing is done by the design field, which may lag behind the code view. Only that field is
    // refreshed, so the code being written keeps its cursor and undo history.
    if (inCodice())
        m_disegno->imposta(html());
    constexpr int pagineMassime = 999; // on the screen the text has no pages
    if (dialogo().scegliStampante(*stampante, pagineMassime))
        m_disegno->print(stampante.get());
}

void frmEditorHTML::inserisciImmagine()
{
    const QString file = dialogo().apriFile(u"Inserisci immagine"_s, {},
                                            u"File di immagine (*.gif *.jpg *.jpeg *.png *.bmp);;Tutti i file (*)"_s);
    if (file.isEmpty())
        return;
    // Qt's encoding leaves the apostrophe as it is, and it would end the src attribute below,
    // which is quoted with apostrophes. A file "it's me.png" thus ends in "it%27s%20me.png".
    const QString indirizzo = QUrl::fromLocalFile(file).toString(QUrl::FullyEncoded).replace(u'\'', u"%27"_s);
    if (inCodice())
        m_codice->insertPlainText(u"<img src='"_s + indirizzo + u"'>"_s);
    else
        m_disegno->textCursor().insertImage(indirizzo);
}

void frmEditorHTML::inserisciCollegamento()
{
    // A cancelled question and a blank answer both become an empty string, and nothing is
    // inserted.
    const QString indirizzo =
        dialogo().chiediTesto(u"Indirizzo del collegamento"_s, {}, u"https://"_s).value_or(QString()).trimmed();
    if (indirizzo.isEmpty())
        return;
    QTextCursor cursore = m_disegno->textCursor();
    // Without a selection the address itself becomes the visible text; with one, insertHtml()
    // replaces the selection by the link.
    const QString testo = cursore.hasSelection() ? cursore.selectedText() : indirizzo;
    // Both values are escaped, so that a quote or "&" cannot break the tag. They are passed in one
    // arg() call because an address may hold "%2F": a second call would take its "%2" for the
    // marker of the text.
    cursore.insertHtml(u"<a href=\"%1\">%2</a>"_s.arg(indirizzo.toHtmlEscaped(), testo.toHtmlEscaped()));
}

void frmEditorHTML::conferma()
{
    m_esito.testo = html();
    m_esito.confermato = true;
    accept();
}

// Yes closes with the text confirmed, No closes with it unconfirmed, and Annulla keeps the window
// open. The text is filled in each time, so a caller must look at confermato before using it.
bool frmEditorHTML::puoChiudere()
{
    const Risposta risposta =
        dialogo().domanda(u"Confermi il messaggio?"_s, {}, {Risposta::Si, Risposta::No, Risposta::Annulla});
    m_esito.testo = html();
    m_esito.confermato = risposta == Risposta::Si;
    return risposta != Risposta::Annulla;
}

} // namespace
