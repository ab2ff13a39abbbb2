/*
 * Shows one stored rich text in an editor and writes it back, saves it to a file or prints it. The
 * constructor works out the right to write, locks the record if there is one, builds the controls
 * and then loads the text. m_lettura remembers how well the stored text was read, so that salva
 * can warn before replacing what was not understood. The document's modified mark decides whether
 * closing asks to save, and m_esito carries the result to the caller.
 */
#include "platform/database/locks.h"
#include "platform/values/ansi.h"
#include "platform/values/files.h"
#include "registers/common/people/person_class.h"
#include "registers/discipline/notes/format_bar.h"
#include "registers/discipline/notes/rich_text.h"
#include "registers/discipline/notes/rtf.h"
#include "ui/save_choice.h"

#include <QPrinter>

namespace {

// Ctrl+A belongs to the menu here.
class CasellaTesto : public QTextEdit
{
    bool event(QEvent *evento) override
    {
        // QTextEdit would accept this override and select everything. Left unaccepted, Ctrl+A
        // reaches the menu, where it centres the paragraph.
        const bool delMenu = evento->type() == QEvent::ShortcutOverride
                             && static_cast<QKeyEvent *>(evento)->matches(QKeySequence::SelectAll);
        return !delMenu && QTextEdit::event(evento);
    }
};

} // namespace

// A small word processor for one TestoRicco. Who may change it holds the person's record while it is open.
class frmRTF : public Finestra
{
public:
    frmRTF(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    bool puoChiudere() override;
    void creaMenu();
    void carica();
    void salva();
    void salvaConNome();
    void stampa();

    // Must stay declared before m_scrive, whose initialiser reads m_dove.area.
    const TestoRicco m_dove;
    const bool m_scrive;
    std::optional<BloccoRecord> m_blocco;
    Rtf::Lettura m_lettura = Rtf::Lettura::Intera; // of what is stored
    QTextEdit *m_testo = nullptr;
    BarraFormato *m_formato = nullptr;
};

static const Catalogo::Voce<frmRTF> voce(u"frmRTF", Area::Libera);

frmRTF::frmRTF(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_dove(apertura.dati.come<TestoRicco>()),
      m_scrive(sessione.utente.puo(m_dove.area, Modificare))
{
    // Taken before carica reads the text, so that a writer edits what is already locked. A reader
    // takes no lock.
    if (m_scrive)
        m_blocco.emplace(db(), tabellaPersona(m_dove.classe).nome, m_dove.chiave);
    setWindowTitle(u"Editor di Testo - "_s + apertura.titolo);
    m_testo = conNome(u"rtfTesto"_s, new CasellaTesto);
    m_testo->setAcceptRichText(false); // a pasted picture or table could not be saved
    m_testo->setReadOnly(!m_scrive);
    m_testo->setMinimumHeight(fontMetrics().lineSpacing() * 24);
    m_formato = new BarraFormato(*this, m_testo);
    m_formato->setEnabled(m_scrive);
    QPushButton *salvaEChiudi = pulsante(u"cmdSalva"_s, u"&Salva"_s, [this] {
        // salva clears the modified mark, so the close that follows does not ask again.
        salva();
        close();
    });
    salvaEChiudi->setEnabled(m_scrive);
    disponi(this, Colonna{m_formato, m_testo,
                          Pulsanti{{pulsante(u"cmdStampa"_s, u"Stam&pa"_s, [this] { stampa(); })},
                                   {salvaEChiudi, uscita(u"cmdEsci"_s, u"&Esci"_s)}}});
    creaMenu();
    carica();
    m_testo->setFocus();
}

void frmRTF::creaMenu()
{
    auto *barra = new QMenuBar;
    QAction *salvataggio = azione(u"mnuSalva"_s, u"&Salva"_s, [this] { salva(); });
    salvataggio->setShortcut(QKeySequence(u"Shift+F12"_s));
    salvataggio->setEnabled(m_scrive);
    barra->addMenu(u"&File"_s)
        ->addActions({salvataggio, azione(u"mnuSalvaConNome"_s, u"Sa&lva con nome ..."_s, [this] { salvaConNome(); }),
                      azione(u"mnuStampa"_s, u"Stam&pa"_s, [this] { stampa(); }),
                      azione(u"mnuEsci"_s, u"&Esci"_s, [this] { close(); })});
    barra->addMenu(m_formato->menu());
    // The menu does not belong to the bar, so disabling the bar leaves these actions and their
    // shortcuts alive; they are switched off one by one.
    for (QAction *formato : m_formato->menu()->actions())
        formato->setEnabled(m_scrive);
    layout()->setMenuBar(barra);
}

void frmRTF::carica()
{
    QTextDocument &documento = *m_testo->document();
    documento.setDefaultFont(QFont(u"Arial"_s, 10));
    const std::optional<QString> scritto = m_dove.leggi(db());
    const QString modello =
        m_dove.NomeFileRTF.isEmpty() ? QString() : sessione().cartelle.trovaFileStampa(m_dove.NomeFileRTF);
    // A stored text wins over the template. The template's reading result is dropped, because
    // m_lettura speaks of the stored text and salva would otherwise warn about a loss that cannot
    // happen.
    if (scritto)
        m_lettura = Rtf::leggi(*scritto, documento);
    else if (!modello.isEmpty())
        Rtf::leggi(daAnsi(leggiFile(modello)), documento);
    m_esito.dati = EsitoTestoRicco{!scritto};
    // Loading must neither be undoable nor count as a change, or closing an untouched text would
    // ask to save it.
    documento.clearUndoRedoStacks();
    documento.setModified(false);
    m_testo->moveCursor(QTextCursor::Start);
    // The cursor may already have been at the start, and then no signal updates the bar.
    m_formato->segui();
    if (m_lettura == Rtf::Lettura::Danneggiata)
        dialogo().mostra(u"Il testo memorizzato è danneggiato: ne viene mostrata la parte leggibile."_s, Icona::Avviso);
}

void frmRTF::salva()
{
    // Asked before anything is written. After one successful save the stored text is the editor's
    // own, so m_lettura becomes Intera and the question does not return.
    if (m_lettura != Rtf::Lettura::Intera) {
        const QString perche = m_lettura == Rtf::Lettura::Parziale
                                   ? u"Il testo memorizzato contiene immagini o tabelle che andranno perse."_s
                                   : u"Il testo memorizzato è danneggiato e la parte non leggibile andrà persa."_s;
        proseguiSe(dialogo().confermaConNo(perche + u"\nVuoi sostituirlo?"_s));
    }
    // A text of nothing but spaces and blank lines is stored as Null, which makes the next opening
    // start from the template again.
    const bool vuoto = m_testo->toPlainText().trimmed().isEmpty();
    m_dove.scrivi(db(), vuoto ? std::nullopt : std::optional(Rtf::scrivi(*m_testo->document())));
    // Changed after scrivi has returned, so that a failed write leaves the text marked as
    // modified.
    m_lettura = Rtf::Lettura::Intera;
    m_testo->document()->setModified(false);
    m_esito.dati = EsitoTestoRicco{vuoto};
    m_esito.confermato = true;
}

// After a save that failed the text is still there.
bool frmRTF::puoChiudere()
{
    // The order matters: a reader or an unchanged text closes without a question, a No closes
    // without saving, and a Yes closes if the save succeeds.
    return !m_scrive || !m_testo->document()->isModified()
           || !dialogo().conferma(u"Vuoi salvare le modifiche?"_s, u"Chiusura finestra"_s)
           || tenta([this] { salva(); });
}

void frmRTF::salvaConNome()
{
    const QString file = fileDaSalvare(dialogo(), u"Salva con nome"_s, QDir::homePath(),
                                       u"Rich Text Format (*.rtf);;File di testo (*.txt)"_s);
    // The ending decides the format: "nota.TXT" gives plain UTF-8, any other name RTF, which is
    // ASCII and so loses nothing in Latin-1. The modified mark stays, since the database has not
    // changed.
    scriviFile(file, file.endsWith(u".txt", Qt::CaseInsensitive) ? m_testo->toPlainText().toUtf8()
                                                                 : Rtf::scrivi(*m_testo->document()).toLatin1());
}

void frmRTF::stampa()
{
    // Qt would crash on a document that is only an empty list.
    esigi(!m_testo->toPlainText().trimmed().isEmpty(), u"Non c'è testo da stampare."_s, m_testo, Icona::Informazione);
    const std::unique_ptr<QPrinter> stampante = dialogo().apriStampante();
    // With a selection the dialog starts from printing just that, otherwise from all pages.
    stampante->setPrintRange(m_testo->textCursor().hasSelection() ? QPrinter::Selection : QPrinter::AllPages);
    if (dialogo().scegliStampante(*stampante, 9999))
        m_testo->print(stampante.get());
}
