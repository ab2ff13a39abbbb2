/*
 * Shows a text in a window, to be edited or only read, and enters three such windows in the
 * catalogue. frmTextBox does all the work; frmShow and frmParametri8 hand it the caller's text
 * with a fixed title and the read-only operation. An edited text leaves the window through
 * m_esito, which conferma() fills.
 */
#include "core/operations.h"
#include "core/window.h"

// A text to change, which "OK" hands back, or only to read.
class frmTextBox : public Finestra
{
public:
    frmTextBox(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void conferma();

    QPlainTextEdit *m_testo;
};

// Notices that the user should not miss.
class frmShow : public frmTextBox
{
public:
    // Only the text of apertura is passed on; a title or operation set by the caller has no
    // effect.
    frmShow(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : frmTextBox(sessione,
                     {.operazione = Operazioni::SolaLettura, .titolo = u"Avvisi Importanti"_s, .testo = apertura.testo},
                     padre)
    {
    }
};

// What is too long for a message box.
class frmParametri8 : public frmTextBox
{
public:
    frmParametri8(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
        : frmTextBox(sessione,
                     {.operazione = Operazioni::SolaLettura, .titolo = u"Attenzione!"_s, .testo = apertura.testo},
                     padre)
    {
        // m_testo is private to the base, so the box is found by its type. That works only because
        // the base constructor has already laid it out as a child of the window.
        findChild<QPlainTextEdit *>()->setObjectName(u"txtWarning"_s);
    }
};

static const Catalogo::Voce<frmParametri8> voceAttenzione(u"frmParametri8", Area::Libera);
static const Catalogo::Voce<frmTextBox> voceTesto(u"frmTextBox", Area::Libera);
static const Catalogo::Voce<frmShow> voceAvvisi(u"frmShow", Area::Libera);

frmTextBox::frmTextBox(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre), m_testo(conNome(u"txtTesto"_s, new QPlainTextEdit(apertura.testo)))
{
    if (apertura.titolo.isEmpty())
        setWindowTitle(u"Finestra di testo"_s);
    const bool soloLettura = apertura.operazione == Operazioni::SolaLettura;
    m_testo->setReadOnly(soloLettura);
    // Tab moves on to the buttons instead of entering a tab character, so the keyboard can leave
    // the box.
    m_testo->setTabChangesFocus(true);
    // The read-only form has no OK button, so conferma() is never called there.
    const Pulsanti pulsanti = soloLettura ? Pulsanti{{}, {uscita(u"cmdChiudi"_s, u"&Chiudi"_s)}}
                                          : Pulsanti{{},
                                                     {pulsante(u"cmdOk"_s, u"&OK"_s, [this] { conferma(); }),
                                                      uscita(u"cmdAnnulla"_s, u"&Annulla"_s)}};
    disponi(this, Colonna{m_testo, pulsanti});
    resize(640, 420);
}

void frmTextBox::conferma()
{
    // The result is complete before accept() closes the window.
    m_esito.testo = m_testo->toPlainText();
    m_esito.confermato = true;
    accept();
}
