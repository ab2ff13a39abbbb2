#include "mail/cards/designer.h"
#include "mail/cards/printer_list.h"
#include "registers/common/people/photos.h"
#include "registers/common/people/web_flag.h"

using namespace Tesserini;

// One card as it will be printed. It is handed the class, and the card's number as the row.
class frmTesserino : public Finestra
{
public:
    frmTesserino(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

protected:
    bool puoChiudere() override;

private:
    QMenuBar *menu();
    void CaricaTesserino();
    void stampa(Resa resa);
    void cambiaFoto();
    void eliminaFoto();

    const Tesserino m_tesserino;
    Impaginazione m_impaginazione;
    VistaTesserino *m_vista;
    Progettista m_progettista;
    CampoLista *m_stampanti = listaStampanti(*this);
    QLabel *m_aiuto =
        etichetta(u"Trascinare gli elementi; l'angolo pieno ne cambia la misura, il tasto destro apre i "
                  "comandi.\nDa tastiera: Spazio sceglie, le frecce spostano, con Maiusc cambiano la misura."_s);
};

static const Catalogo::Voce<frmTesserino> voce(u"frmTesserino", Area::Libera);

frmTesserino::frmTesserino(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_tesserino(Tesserino::leggi(sessione.db, apertura.classe, int(apertura.riga))),
      m_impaginazione(sessione.db, apertura.classe),
      m_vista(conNome(u"carta"_s, new VistaTesserino(sessione, m_tesserino, m_impaginazione))),
      m_progettista(*this, *m_vista, m_impaginazione, apertura.classe)
{
    setWindowTitle(u"Tesserino"_s);
    disponi(this, Colonna{m_stampanti, m_vista, m_aiuto, Pulsanti{{}, {uscita()}}});
    layout()->setMenuBar(menu());
    m_stampanti->hide();
    m_aiuto->hide();
    quando(m_stampanti, &QComboBox::activated, [this] { m_stampanti->hide(); });
    CaricaTesserino();
}

QMenuBar *frmTesserino::menu()
{
    QAction *apri = azione(u"mnuApri"_s, u"&Apri immagine ..."_s, [this] { cambiaFoto(); });
    QAction *elimina = azione(u"mnuElimina"_s, u"&Elimina immagine"_s, [this] { eliminaFoto(); });
    elimina->setEnabled(sessione().utente.puo(m_tesserino.praticante() ? Area::Praticanti : Area::Albo, Modificare));
    apri->setEnabled(elimina->isEnabled() && Catalogo::apribile(sessione(), u"frmScan"_s));
    QAction *progetta = azione(u"mnuModificaLayout"_s, u"Modifica Layout Tesserino"_s, [this] {
        if (!m_progettista.attivo())
            m_progettista.avvia();
        m_aiuto->show();
    });
    progetta->setVisible(sessione().utente.amministratore() && elimina->isEnabled());

    auto *barra = new QMenuBar(this);
    QMenu *file = barra->addMenu(u"&File"_s);
    file->addActions({apri, elimina});
    file->addSeparator();
    file->addActions({azione(u"mnuStampa"_s, u"Stampa &Tesserino"_s, [this] { stampa(Resa::Intero); }),
                      azione(u"mnuStampante"_s, u"&Stampante"_s,
                             [this] {
                                 m_stampanti->show();
                                 m_stampanti->setFocus();
                             }),
                      azione(u"mnuBadge"_s, u"&Magnetizza Badge"_s, [this] { stampa(Resa::SoloBanda); })});
    file->addSeparator();
    file->addAction(progetta);
    barra->addMenu(m_progettista.menuCampi());
    barra->addAction(azione(u"mnuBadge2"_s, u"&Magnetizza Badge"_s, [this] { stampa(Resa::SoloBanda); }));
    return barra;
}

void frmTesserino::CaricaTesserino()
{
    for (const QString &errore : m_vista->ricomponi())
        dialogo().mostra(errore, Icona::Errore, sessione().edizione.titoloEnte);
}

void frmTesserino::stampa(Resa resa)
{
    // Read again: another workstation may have annulled it, or given its number to somebody else.
    const Tesserino attuale = Tesserino::leggi(db(), m_tesserino.classe, int(apertura().riga));
    esigi(attuale.cdMatr() == m_tesserino.cdMatr() && !attuale.dati.vero(u"fl_annullato"),
          u"Il tesserino non è più valido."_s);
    if (stampanteScelta().isEmpty() && dialogo().stampantePredefinita().isEmpty())
        m_stampanti->show(); // he is about to be told to choose one
    stampa_tesserino(sessione(), attuale, m_impaginazione, resa);
}

void frmTesserino::cambiaFoto()
{
    if (Foto::cambia(sessione(), m_tesserino.classe, m_tesserino.cdMatr(), this))
        CaricaTesserino();
}

void frmTesserino::eliminaFoto()
{
    proseguiSe(!Foto::percorso(sessione(), m_tesserino.classe, m_tesserino.cdMatr()).isEmpty()
               && dialogo().confermaConNo(u"Vuoi cancellare l'immagine?"_s, u"Gestione Tesserini"_s));
    Foto::elimina(sessione(), m_tesserino.classe, m_tesserino.cdMatr());
    CaricaTesserino();
    FlagWeb::impostaClasse(sessione(), m_tesserino.classe, m_tesserino.cdMatr());
}

bool frmTesserino::puoChiudere()
{
    return tenta([this] { m_progettista.concludi(); }); // a layout that could not be stored is not lost
}
