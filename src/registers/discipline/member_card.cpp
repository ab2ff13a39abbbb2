/*
 * Builds the controls for a member's traffic light, notes and documents and fills them from the
 * database. modulo creates the buttons and mostra then fills them, so modulo must run first: until
 * then m_note and m_documenti are null. mostra also stores the member number that the buttons act
 * on.
 */
#include "registers/discipline/member_card.h"

#include "core/documents.h"
#include "protocol/service/requests.h"
#include "registers/discipline/notes/rich_text.h"
#include "registers/discipline/procedures.h"

using namespace Procedimenti;

void Procedimenti::apriDocumenti(Finestra &finestra, int cdMatr, int procedimento)
{
    Catalogo::apri(finestra.sessione(), u"frmDocumenti"_s,
                   {.classe = u"C"_s,
                    .cdMatr = cdMatr,
                    .nominativo = nominativo(finestra.db(), cdMatr),
                    .dati = RichiestaDocumenti{.archivio = archivio, .modifica = true, .idProcedura = procedimento}},
                   &finestra);
}

Elemento PannelloIscritto::modulo()
{
    // Annulla just empties the field on screen; the stored light stays until Conferma passes the
    // field's value to impostaSemaforo.
    QPushButton *annulla =
        m_finestra.pulsante(u"cmdAnnullaSemaforo"_s, u" Annulla Semaforo"_s, [this] { m_semaforo->svuota(); });
    QPushButton *conferma = m_finestra.pulsante(u"cmdConferma"_s, u"&Conferma"_s, [this] {
        impostaSemaforo(m_finestra.sessione(), m_cdMatr, m_semaforo->valore().toString());
    });
    m_note = m_finestra.pulsante(u"cmdRTF"_s, u"&Note"_s, [this] { note(); });
    m_documenti = m_finestra.pulsante(u"cmdDocumenti"_s, u"&Documenti"_s, u"frmDocumenti"_s, [this] {
        apriDocumenti(m_finestra, m_cdMatr, 0);
        // Read again so that the count on the button matches what was done in the other window.
        mostra(m_cdMatr);
    });
    return Colonna{Fila{Gruppo{u"Semaforo", Colonna{m_semaforo, Fila{conferma, annulla}}}, Spazio{}},
                   Fila{m_note, m_documenti, Spazio{}}, Spazio{}};
}

void PannelloIscritto::mostra(int cdMatr)
{
    m_cdMatr = cdMatr;
    Database &db = m_finestra.db();
    // The notes are merely tested for Null, not fetched. A member without a row gets an empty
    // light and the icon for no notes.
    const auto iscritto = db.primaRiga(
        u"SELECT cd_disciplinare, SchedaDisciplinare IS NOT NULL FROM ragioniere WHERE cd_matr = ?"_s, cdMatr);
    m_semaforo->imposta(iscritto ? iscritto->valore(0) : QVariant());
    const bool scritta = iscritto && iscritto->vero(1);
    m_note->setIcon(m_note->style()->standardIcon(scritta ? QStyle::SP_FileDialogDetailedView : QStyle::SP_FileIcon));
    m_note->setToolTip(scritta ? u"Sono presenti informazioni"_s : u"Non ci sono informazioni"_s);
    // With "3" the button reads "Documenti (3)"; an empty answer drops the parentheses.
    const QString quanti = contaDocumenti(db, cdMatr, u"C"_s, archivio);
    m_documenti->setText(quanti.isEmpty() ? u"&Documenti"_s : u"&Documenti (%1)"_s.arg(quanti));
}

void PannelloIscritto::note()
{
    // The same column that mostra tests, so the icon follows what the editor stores.
    const TestoRicco testo{u"C"_s, m_cdMatr, u"SchedaDisciplinare"_s, Area::Albo, u"Disciplinare.rtf"_s};
    Catalogo::apri(m_finestra.sessione(), u"frmRTF"_s, {.titolo = titolo, .dati = testo}, &m_finestra);
    mostra(m_cdMatr);
}
