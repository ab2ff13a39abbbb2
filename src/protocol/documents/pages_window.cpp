/*
 * Shows the page images of an entry one at a time and, unless they are read-only, adds scanned
 * pages or removes the current one. The pages are the caller's: scansiona() and elimina() change
 * them directly and set m_esito.confermato, without waiting for the window to close. Both end in
 * mostra(), which takes the list afresh and sets position and buttons from it.
 */
#include "core/window.h"
#include "protocol/documents/picture_view.h"
#include "protocol/service/page_images.h"
#include "protocol/service/scanning.h"

using namespace Protocollo;

// The page images of one entry. Takes PagineDaMostrare, and comes back confirmed when they have changed.
class frmPagine : public Finestra
{
public:
    frmPagine(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void mostra(int pagina);
    void scansiona();
    void elimina();

    // Belongs to the caller and has to outlive the window.
    cVekscan &m_pagine;
    const bool m_modificabili;
    // Counted from 0, and -1 when there are no pages.
    int m_corrente = 0;
    VistaImmagine *m_vista = conNome(u"imgPagina"_s, new VistaImmagine);
    QLabel *m_posizione = conNome(u"lblPagina"_s, new Scritta);
    QPushButton *m_prima = pulsante(u"cmdPrecedente"_s, u"&Precedente"_s, [this] { mostra(m_corrente - 1); });
    QPushButton *m_dopo = pulsante(u"cmdSuccessiva"_s, u"Su&ccessiva"_s, [this] { mostra(m_corrente + 1); });
    QPushButton *m_scansiona = pulsante(u"cmdScansiona"_s, u"&Scansiona"_s, [this] { scansiona(); });
    QPushButton *m_elimina = pulsante(u"cmdElimina"_s, u"&Elimina pagina"_s, [this] { elimina(); });
};

static const Catalogo::Voce<frmPagine> voce(u"frmPagine", Area::Protocollo);

frmPagine::frmPagine(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_pagine(*apertura.dati.come<PagineDaMostrare>().pagine),
      m_modificabili(!apertura.dati.come<PagineDaMostrare>().ReadOnly)
{
    const QDate data = apertura.dati.come<PagineDaMostrare>().DataProtocollo;
    setWindowTitle(u"Immagini del protocollo"_s + (data.isValid() ? u" del "_s + testoData(data) : QString()));
    // Multiplies the present percentage: from 80, a factor of 2 gives 160 and 0.5 gives 40. The
    // fit button passes Intera, which is 0, and the product 0 is again the code for the whole
    // picture.
    const auto zoom = [this](const QString &nome, const QString &testo, double volte) {
        return pulsante(nome, testo, [this, volte] { m_vista->impostaZoom(m_vista->zoom() * volte); });
    };
    disponi(this, Colonna{Fila{m_prima, m_dopo, m_posizione, Spazio{}, zoom(u"cmdAvanti"_s, u"Zoom &avanti"_s, 2),
                               zoom(u"cmdIndietro"_s, u"Zoom &indietro"_s, 0.5),
                               zoom(u"cmdAdatta"_s, u"A&datta"_s, VistaImmagine::Intera)},
                          m_vista, Pulsanti({m_scansiona, m_elimina}, {uscita()})});
    m_scansiona->setEnabled(m_modificabili);
    // Kept apart from the next step, so that a failed count still lets mostra() set up the window.
    tenta([this] { m_pagine.riconta(); });
    tenta([this] { mostra(0); });
}

void frmPagine::mostra(int pagina)
{
    const QStringList pagine = m_pagine.pagine();
    // Callers may ask for a page past the end. After deleting the last of three, index 2 becomes
    // 1; with no pages it becomes -1, which disables both arrows.
    m_corrente = std::min(pagina, int(pagine.size()) - 1);
    m_posizione->setText(pagine.isEmpty() ? u"Documento vuoto"_s
                                          : u"Pagina %1 di %2"_s.arg(m_corrente + 1).arg(pagine.size()));
    m_prima->setEnabled(m_corrente > 0);
    m_dopo->setEnabled(m_corrente + 1 < pagine.size());
    m_elimina->setEnabled(m_modificabili && !pagine.isEmpty());
    m_vista->mostra({}); // a page that can't be read doesn't look like the one before
    if (!pagine.isEmpty())
        m_vista->mostra(leggiImmagine(pagine[m_corrente]));
}

void frmPagine::scansiona()
{
    const Scanner::Opzioni opzioni = chiediOpzioni(sessione(), {.alimentatore = true}, this);
    // The count before scanning is also the index of the first new page: with 4 pages, 0 to 3, it
    // is 4. If nothing is added, mostra() falls back to the last one.
    const int primaNuova = m_pagine.NumPagine();
    tenta([&] { // the sheets before a jam are kept
        Protocollo::scansiona(sessione(), opzioni, [this](const QImage &pagina) {
            m_pagine.aggiungi(pagina);
            // Set page by page, so the caller hears of the change even when a later sheet fails.
            m_esito.confermato = true;
        });
    });
    mostra(primaNuova);
}

void frmPagine::elimina()
{
    proseguiSe(dialogo().confermaConNo(u"Confermi l'eliminazione della pagina %1?"_s.arg(m_corrente + 1)));
    m_pagine.togli(m_corrente);
    m_esito.confermato = true;
    // The same index now holds the page that followed, or the new last one.
    mostra(m_corrente);
}
