/*
 * Shows the attachments and page images of one entry and runs the buttons that manage, scan, stamp
 * and sign them. mostra() builds m_documento and m_immagini for the entry, and elenca() redraws
 * the list and the labels from those two. The actions that may change them call elenca() again
 * afterwards. adatta() records the mode, which the actions later consult to know whether they may
 * write.
 */
#include "protocol/entries/card/attachments_panel.h"

#include "core/setting_names.h"
#include "protocol/documents/attachment_use.h"
#include "protocol/entries/entry_actions.h"
#include "protocol/entries/stamp_file.h"
#include "protocol/service/scanning.h"
#include "protocol/service/visibility.h"

namespace Protocollo {

PannelloAllegati::PannelloAllegati(Finestra &finestra)
    : QGroupBox(u"Allegati"_s),
      m_finestra(finestra),
      m_sessione(finestra.sessione()),
      m_allegati(finestra.pulsante(u"cmdAllegati"_s, u"All&egati"_s, [this] { gestisci(); })),
      m_immagine(finestra.pulsante(u"cmdImmagine"_s, u"Immagine"_s, [this] { mostraImmagini(); })),
      m_protocollatore(finestra.pulsante(u"cmdProtocollatore"_s, u"Protocollatore"_s, [this] { scansiona(); })),
      m_segnatura(finestra.pulsante(u"cmdSegnatura"_s, u"&Genera Segnatura"_s, [this] { generaSegnatura(); }))
{
    // Only the caption is settled here; scansiona() and adatta() read the setting again for
    // themselves.
    if (m_sessione.impostazioni(Impostazioni::ProtocolloScanner) != 0)
        m_protocollatore->setText(u"Scansiona Documento"_s);
    disponi(this, Colonna{m_elenco, Fila{m_allegati, m_immagine, m_protocollatore, m_segnatura, Spazio()}});
    finestra.quando(m_elenco, &QListWidget::itemDoubleClicked, [this](QListWidgetItem *voce) { apri(voce->text()); });
}

void PannelloAllegati::mostra(const std::optional<Voce> &voce)
{
    m_voce = voce;
    // Both are emptied first, so that without an entry they stay empty and elenca() shows a blank
    // list.
    m_documento.reset();
    m_immagini.reset();
    if (voce) {
        m_documento.emplace(m_sessione, voce->chiave, voce->dt_protocollo, voce->nuova);
        voce->nuova ? m_immagini.emplace(m_sessione) : m_immagini.emplace(m_sessione, voce->chiave);
    }
    elenca();
}

// Needs an entry on show, since m_documento is used without a check.
void PannelloAllegati::aggiungi(const QString &nome, const QByteArray &contenuto)
{
    m_documento->NuovoAllegato(nome, contenuto);
    elenca();
}

void PannelloAllegati::elenca()
{
    const int pagine = m_immagini ? m_immagini->NumPagine() : 0;
    m_immagine->setText(pagine > 0 ? u"Immagine (%1)"_s.arg(pagine) : u"Immagine"_s);
    m_elenco->clear();
    m_elenco->addItems(m_documento ? m_documento->nomi() : QStringList());
    // Selecting the first row gives timbra() a current item to propose; in an empty list there is
    // still none.
    m_elenco->setCurrentRow(0);
    m_segnatura->setEnabled(segnabile());
    // Brings the stored Image mark into line with the pages really found. With Image false and 3
    // pages, true goes both to the database and to m_voce, so the next call finds them equal and
    // writes nothing.
    if (m_voce && !m_voce->nuova && m_voce->Image != (pagine > 0))
        impostaSegno(m_sessione.db, m_voce->chiave, u"Image"_s, m_voce->Image = pagine > 0);
}

// The test on m_voce must come first, because the later ones dereference it and m_documento. The
// entry must be in view mode, have no segnatura yet and pass conRecapiti(), and the user must be
// allowed to change it.
bool PannelloAllegati::segnabile() const
{
    return m_voce && solaLettura() && !m_documento->flSegnatura() && conRecapiti(*m_voce)
           && m_sessione.utente.puo(Area::Protocollo, Modificare) && puoCambiare(m_sessione, m_voce->chiave);
}

void PannelloAllegati::adatta(Modo modo, bool conSegnatura)
{
    // Stored before anything else, since solaLettura() and segnabile() below read it.
    m_modo = modo;
    const Utente &utente = m_sessione.utente;
    const bool suoi = m_voce && documentiAccessibili(utente, *m_voce);
    m_elenco->setEnabled(suoi); // a double click opens one
    m_allegati->setEnabled(suoi);
    m_immagine->setEnabled(suoi);
    // With the scanner setting at 0 the button shows only while modifying an entry whose document
    // has flMicroREI(); with another value it shows while inserting too.
    m_protocollatore->setVisible(m_voce && !solaLettura()
                                 && (m_sessione.impostazioni(Impostazioni::ProtocolloScanner) != 0
                                     || (modo == Modo::Modifica && m_documento->flMicroREI())));
    m_segnatura->setVisible(conSegnatura && utente.livello != u"3");
    m_segnatura->setEnabled(segnabile());
}

void PannelloAllegati::gestisci()
{
    // The window gets a pointer to this panel's own m_documento, so elenca() afterwards lists what
    // was done there.
    Catalogo::apri(m_sessione, u"frmAllegati"_s, {.dati = AllegatiDaGestire{&*m_documento, solaLettura()}},
                   &m_finestra);
    elenca();
    if (m_modo == Modo::Modifica && !m_documento->inArchivio())
        impostaSegno(m_sessione.db, m_voce->chiave, u"allegati"_s, false); // a removal is not undone by "Annulla"
}

void PannelloAllegati::apri(const QString &nome)
{
    const auto mostra = [this](const QString &copia) { m_sessione.dialogo.mostraDocumento(copia); };
    UsoAllegati(m_sessione, *m_documento).visualizza(nome, mostra, !m_voce->nuova);
}

void PannelloAllegati::mostraImmagini()
{
    if (!m_voce->nuova)
        riprendiPagineDiGennaio(m_sessione, m_voce->chiave);
    // The window works on this panel's m_immagini; elenca() then renews the page count and, if
    // needed, the stored Image mark.
    Catalogo::apri(m_sessione, u"frmPagine"_s,
                   {.dati = PagineDaMostrare{&*m_immagini, solaLettura(), m_voce->dt_protocollo}}, &m_finestra);
    elenca();
}

// The two parts are independent: with the setting on and flMicroREI() true, a stored entry gets
// the scan first and the stamping question after it.
void PannelloAllegati::scansiona()
{
    if (m_sessione.impostazioni(Impostazioni::ProtocolloScanner) != 0) {
        // The folder must last until NuovoAllegato() has taken the PDF in, so both stay in this
        // block. An empty path adds nothing.
        const CartellaProvvisoria cartella;
        if (const QString pdf = scansionaDocumento(m_sessione, cartella.path(), &m_finestra); !pdf.isEmpty())
            m_documento->NuovoAllegato(pdf);
        elenca();
    }
    if (m_documento->flMicroREI() && !m_voce->nuova) // a new one is stamped when it gets its number
        timbra();
}

void PannelloAllegati::timbra()
{
    Dialogo &dialogo = m_sessione.dialogo;
    proseguiSe(
        dialogo.domanda(u"Vuoi attivare la protocollazione del documento?"_s, {}, {Risposta::Ok, Risposta::Annulla})
        == Risposta::Ok);
    const QString scelto = m_elenco->currentItem() ? m_elenco->currentItem()->text() : QString();
    // The question is asked only if the selected name contains ".pdf" in any case. For
    // "lettera.PDF" a yes passes that name on; for "foto.jpg" nothing is asked and an empty name
    // is passed.
    const Risposta suQuello =
        scelto.contains(u".pdf", Qt::CaseInsensitive)
            ? dialogo.domanda(u"Vuoi aggiungere la scansione del protocollatore al documento selezionato?"_s, {},
                              {Risposta::Si, Risposta::No, Risposta::Annulla}, Icona::Domanda, Risposta::Annulla)
            : Risposta::No;
    proseguiSe(suQuello != Risposta::Annulla);
    esigi(m_documento->AttivaProtocollazione(suQuello == Risposta::Si ? scelto : QString()), erroreMicroREI);
    impostaSegno(m_sessione.db, m_voce->chiave, u"allegati"_s, true);
    elenca();
}

void PannelloAllegati::generaSegnatura()
{
    // Checked again because this method is public and can be reached without the button that
    // segnabile() disables.
    proseguiSe(segnabile());
    GeneraSegnatura(m_sessione, m_voce->chiave);
    // GeneraSegnatura() was given the key and not m_documento, so this comes before the list is
    // redrawn.
    m_documento->TrovaAllegati();
    elenca();
    m_sessione.dialogo.mostra(u"Segnatura generata correttamente"_s);
}

} // namespace Protocollo
