/*
 * Builds the input boxes of a message and moves their contents to and from a Bozza. The window
 * calls testo() and, if it wants a fax cover, copertina() to create the optional boxes; until then
 * their pointers are null, and bozza() and imposta() check for that. The HTML text can also come
 * from the editor window, from a file or from an external program, and each of these ends in
 * m_html.
 */
#include "mail/sending/message/message_fields.h"

#include "platform/mail/html.h"
#include "platform/process/program.h"

namespace Spedizione {

CaselleMessaggio::CaselleMessaggio(Finestra &finestra, const Coda &coda)
    : m_finestra(finestra),
      m_conHtml(coda.tabella() == Coda::tmpMailFax),
      m_editorEsterno(Programma::cerca(u"kompozer"_s)),
      m_allegati(new PannelloAllegati(finestra, coda))
{
}

Elemento CaselleMessaggio::testo()
{
    const QString titolo = u"Testo messaggio Email/Pec"_s;
    QPushButton *zoom = m_finestra.pulsante(u"cmdZoom0"_s, u"Zoom"_s, [this] { ingrandisciTesto(); });
    auto *viste = new QStackedWidget;
    // The vertical size hint is ignored, so the stack takes the height left over, but not less
    // than the minimum set next.
    viste->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored);
    viste->setMinimumHeight(80);
    viste->addWidget(m_testo);
    if (!m_conHtml)
        return Gruppo{titolo, Colonna{viste, Fila{m_lettura, Spazio{}, zoom}}};

    m_html = conNome(u"MessaggioHTML"_s, new CampoHtml);
    m_inHtml = conNome(u"chkHTML"_s, new CampoSpunta(u"Messaggio con grafica HTML"_s));
    viste->addWidget(m_html);
    // The check box value serves as the page index: off is 0, the plain text, and on is 1, the
    // HTML field. The order of the addWidget() calls must match.
    m_finestra.quando(m_inHtml, &QCheckBox::toggled, [viste](bool si) { viste->setCurrentIndex(si); });
    QPushButton *esterno =
        m_finestra.pulsante(u"cmdZoom2"_s, m_editorEsterno.isEmpty() ? u"File Eml/Html"_s : u"KompoZer"_s, [this] {
            // Ticked first, so that the HTML page is in view and bozza() will take the text that
            // is about to be loaded.
            m_inHtml->setChecked(true);
            m_editorEsterno.isEmpty() ? daFile() : conEditorEsterno();
        });
    return Gruppo{titolo, Colonna{viste, Fila{m_inHtml, m_lettura, Spazio{}, esterno, zoom}}};
}

Elemento CaselleMessaggio::copertina()
{
    m_conCopertina = conNome(u"chkCopertina"_s, new CampoSpunta(u"Testo copertina per Fax"_s));
    m_copertina = conNome(u"txtCopertina"_s, new CampoMemo);
    m_copertina->setFixedHeight(3 * m_copertina->fontMetrics().lineSpacing());
    QPushButton *zoom = m_finestra.pulsante(u"cmdZoom1"_s, u"Zoom"_s,
                                            [this] { ingrandisci(m_copertina, u"Testo della copertina fax"_s); });
    const auto abilita = [this, zoom](bool si) {
        m_copertina->setEnabled(si);
        zoom->setEnabled(si);
        if (!si)
            m_copertina->clear();
    };
    m_finestra.quando(m_conCopertina, &QCheckBox::toggled, abilita);
    // The signal comes only with a change, so the initial state, unticked and disabled, is set by
    // hand.
    abilita(false);
    return Fila{m_conCopertina, m_copertina, zoom};
}

// Only the text of the chosen format is taken; what the other box holds is left out. An HTML page
// without visible content gives an empty text, so its bare tags do not pass for a message.
Bozza CaselleMessaggio::bozza() const
{
    const bool html = m_inHtml && m_inHtml->isChecked();
    return {.oggetto = m_oggetto->testo(),
            .testo = !html             ? m_testo->toPlainText()
                     : m_html->vuoto() ? QString()
                                       : m_html->html(),
            .html = html,
            .confermaLettura = m_lettura->isChecked(),
            .allegati = m_allegati->allegati(),
            .copertina = m_conCopertina && m_conCopertina->isChecked(),
            .testoCopertina = m_copertina ? m_copertina->toPlainText() : QString()};
}

void CaselleMessaggio::imposta(const Bozza &bozza)
{
    m_oggetto->imposta(bozza.oggetto);
    m_lettura->setChecked(bozza.confermaLettura);
    m_allegati->imposta(bozza.allegati);
    // The box of the format not in use is emptied, so no text of an earlier draft lies behind the
    // check box.
    m_testo->setPlainText(bozza.html ? QString() : bozza.testo);
    if (m_html) {
        m_html->imposta(bozza.html ? bozza.testo : QString());
        m_inHtml->setChecked(bozza.html);
    }
    if (m_copertina) {
        // The check mark goes first: a change to unticked clears the cover text, and would wipe it
        // out if it had been set already.
        m_conCopertina->setChecked(bozza.copertina);
        m_copertina->setPlainText(bozza.testoCopertina);
    }
}

void CaselleMessaggio::PulisciMessaggio()
{
    m_oggetto->clear();
    m_testo->clear();
    m_lettura->setChecked(false);
    m_allegati->imposta({});
    // Unticking also empties and disables the cover text, through the handler set in copertina().
    if (m_conCopertina)
        m_conCopertina->setChecked(false);
}

void CaselleMessaggio::ingrandisci(CampoMemo *casella, const QString &titolo)
{
    const Passaggio esito = Catalogo::apri(m_finestra.sessione(), u"frmTextBox"_s,
                                           {.titolo = titolo, .testo = casella->toPlainText()}, &m_finestra);
    if (esito.confermato)
        casella->setPlainText(esito.testo);
}

void CaselleMessaggio::ingrandisciTesto()
{
    // This is true only when the HTML check box exists and is ticked, so m_html is not null
    // further down.
    if (!bozza().html)
        return ingrandisci(m_testo, u"Testo del messaggio"_s);
    const Passaggio esito =
        Catalogo::apri(m_finestra.sessione(), u"frmEditorHTML"_s, {.testo = m_html->html()}, &m_finestra);
    if (esito.confermato)
        m_html->imposta(esito.testo);
}

void CaselleMessaggio::daFile()
{
    const QString file = m_finestra.dialogo().apriFile(u"Apri file EML o HTML"_s, {},
                                                       u"Messaggio di posta EML (*.eml);;Pagina WEB (*.htm*)"_s);
    if (file.isEmpty())
        return;
    const Bozza letta = bozzaDaFile(m_finestra.sessione(), file);
    // The page replaces the current HTML text, while the attachments are added to those already in
    // the panel. The subject stays as it is.
    m_html->imposta(letta.testo);
    for (const FileAllegato &allegato : letta.allegati)
        m_finestra.tenta([&] { m_allegati->Inserisci_Allegato(allegato); });
}

void CaselleMessaggio::conEditorEsterno()
{
    Dialogo &dialogo = m_finestra.dialogo();
    QString file = QDir(Cartelle::temporanea())
                       .filePath(u"VekMailFax_"_s + dialogo.adesso().toString(u"yyyyMMdd_HHmmss"_s) + u".html"_s);
    // Yes swaps the temporary path for an existing page; No writes the current message to the
    // temporary file. The path can be empty only after a cancelled file dialog.
    if (dialogo.conferma(u"Vuoi aprire una pagina html esistente?\nRispondere 'No' per modificare il messaggio."_s))
        file = dialogo.apriFile(u"Apri pagina web"_s, {}, u"Pagina HTML (*.html);;Pagina HTM (*.htm)"_s);
    else
        Posta::salvaHtml(m_html->html(), file);
    if (file.isEmpty())
        return;
    // The limit of a day leaves the user time to edit before the question below.
    Programma{.nome = m_editorEsterno, .argomenti = {file}, .limite = std::chrono::hours(24)}.esegui();
    m_finestra.activateWindow();
    // Without a yes the field keeps its text, though the file itself may have changed.
    if (dialogo.conferma(u"Confermi la pagina modificata con KompoZer?"_s))
        m_html->imposta(Posta::leggiPagina(file));
}

} // namespace Spedizione
