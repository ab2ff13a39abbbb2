/*
 * Asks how a list of people is to be reached and passes it on. The form calls back in turn:
 * controlla wants a choice, prenota() books labels or fills a queue, and concludi() tells the
 * outcome or opens the sending window. postale() divides the two ways: it finds a postal type for
 * the label options and none for the electronic channels. The request comes either from a list or
 * from a queue already filled.
 */
#include "core/editor.h"
#include "mail/labels/booking/bookings.h"
#include "mail/sender/hand_over.h"
#include "mail/sender/sent_mail.h"
#include "platform/values/short_list.h"
#include "ui/progress.h"

using namespace Etichette;
using Spedizione::Coda;

// Where the people of a list go: to the labels of a postal class, or to the sending window.
class frmetic : public Finestra
{
public:
    frmetic(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    const TipoPosta *postale() const; // none when an electronic channel is chosen
    // Meant for the electronic options, whose value is a single letter. There must be a choice,
    // since front() needs a text that is not empty.
    QChar canale() const { return m_opzioni->valore().toString().front(); }
    Coda codaRicevuta() const
    {
        // The queue this window was opened with, not the one in m_coda that prenota() fills.
        return Coda(sessione(), m_richiesta.vecchiaCoda ? Coda::tmppf : Coda::tmpMailFax, m_richiesta.elencoInCoda);
    }
    void limitaCanali();
    void adatta();
    void prenota();
    void concludi();

    const RichiestaEtichette m_richiesta;
    Coda::Tabella m_coda = Coda::tmpMailFax; // where the electronic list went
    int m_prenotate = 0;
    // limitaCanali() finds the buttons by their place in this list, so the order matters. The
    // values of the label options have to match TipoPosta::nomeCosto.
    CampoOpzioni *m_opzioni = conNome(u"optTipoSpedizione"_s, new CampoOpzioni({
                                                                  {u"Etichette &Posta prioritaria"_s, u"Postaord"_s},
                                                                  {u"Etichette &Raccomandata"_s, u"Racc"_s},
                                                                  {u"Etichette Raccomandata &AR"_s, u"RaccAR"_s},
                                                                  {u"Etichette A&ssicurata"_s, u"Assicurata"_s},
                                                                  {u"&Fax"_s, u"F"_s},
                                                                  {u"Posta &Elettronica"_s, u"E"_s},
                                                                  {u"Posta Elettronica &Certificata"_s, u"C"_s},
                                                                  {u"A&utomatica"_s, u"A"_s},
                                                              }));
    // Declared last because its callbacks use the members above.
    Maschera m_maschera;
};

static const Catalogo::Voce<frmetic> voce(u"frmetic", Area::Libera);

frmetic::frmetic(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre),
      m_richiesta(apertura.dati.come<RichiestaEtichette>()),
      m_maschera(this,
                 {
                     .area = Area::Libera,
                     .subito = Modo::Inserimento,
                     .poi = Maschera::Poi::Chiude,
                     .comandi = {.conferma = {u"butConferma"_s, u"OK"_s}, .annulla = {u"butAnnulla"_s, u"Annulla"_s}},
                     .adatta = [this] { adatta(); },
                     .controlla = [this] { proseguiSe(!m_opzioni->valore().isNull()); },
                     .salva = [this] { prenota(); },
                     .salvato = [this] { concludi(); },
                 })
{
    setWindowTitle(u"Prenotazione Etichetta"_s);
    m_opzioni->setMinimumWidth(280); // room for the window's title
    disponi(this, Colonna{Gruppo{u"Opzioni", m_opzioni}, m_maschera.pulsanti()});
    // Needs the buttons of m_opzioni, and comes before the form starts so that closed channels are
    // never on offer.
    limitaCanali();
    quando(m_opzioni, &CampoOpzioni::cambiata, [this] { m_maschera.aggiorna(); });
    m_maschera.avvia();
}

const TipoPosta *frmetic::postale() const
{
    const auto trovato = std::ranges::find(TipoPosta::tutti(), m_opzioni->valore().toString(), &TipoPosta::nomeCosto);
    // The result is a pointer into the list, and end() comes from a second call, so tutti() has to
    // return the same lasting container each time.
    return trovato == TipoPosta::tutti().end() ? nullptr : &*trovato;
}

void frmetic::limitaCanali()
{
    // Places in the list of m_opzioni, counted from 0: after four kinds of label, Fax is the fifth
    // button.
    enum { Fax = 4, Email, Pec, Automatica };
    // Electronic channels need a request that comes from a list and a configured mail account; a
    // queue can only go to labels.
    const bool possibili =
        m_richiesta.origine == RichiestaEtichette::Elenco && Spedizione::postaConfigurata(sessione());
    const auto scelte = m_opzioni->findChildren<QRadioButton *>();
    for (const int posto : {Email, Pec})
        scelte[posto]->setEnabled(possibili);
    // The class "P" is left with ordinary and certified mail among the electronic channels.
    for (const int posto : {Fax, Automatica})
        scelte[posto]->setEnabled(possibili && apertura().classe != u"P");
}

void frmetic::adatta()
{
    m_opzioni->setEnabled(m_maschera.scrive());
    // The button stays off until something is chosen; controlla makes the same test again on
    // confirming.
    findChild<QPushButton *>(u"butConferma"_s)->setEnabled(m_maschera.scrive() && !m_opzioni->valore().isNull());
}

void frmetic::prenota()
{
    const Clessidra attesa;
    if (!postale()) {
        // Kept in m_coda because concludi() chooses the window to open by it.
        m_coda = Spedizione::postaConfigurata(sessione()) ? Coda::tmpMailFax : Coda::tmppf;
        Coda(sessione(), m_coda).consegna(destinatari(sessione(), apertura().classe, m_richiesta, canale()));
    } else if (m_richiesta.origine == RichiestaEtichette::Elenco) {
        // The people are taken from the request itself, by class.
        m_prenotate = PrenotaDaElenco(sessione(), apertura().classe, m_richiesta, postale()->codice);
    } else {
        // The people are taken from the queue received; concludi() then lists those still in it.
        m_prenotate = PrenotaDaCoda(codaRicevuta(), postale()->codice);
    }
}

void frmetic::concludi()
{
    // A request that comes from a queue skips this notice.
    if (m_richiesta.origine == RichiestaEtichette::Elenco)
        avvisaDeceduti(sessione(), apertura().classe, m_richiesta);
    if (postale()) {
        // The first number is what this window has booked; the second comes from totali() over
        // every type, read after the booking.
        QString testo =
            u"Etichette prenotate: %1.\nIn attesa di stampa, con il pulsante \"Etichette\": %2."_s.arg(m_prenotate)
                .arg(totali(db())[ogniTipo].quante);
        QStringList rimasti;
        // Only a queue can have leftovers: the rows of channel "P" that are still there after the
        // booking are named in the message.
        if (m_richiesta.origine == RichiestaEtichette::Coda) {
            for (const Record &riga : codaRicevuta().righe(u"ds_dest"_s, Spedizione::diCanale(u"P"_s)))
                rimasti << riga.testo(0);
        }
        if (!rimasti.isEmpty())
            testo +=
                u"\nRestano nell'elenco, perché nessuna anagrafica ha questo nome e codice:\n"_s + elencoBreve(rimasti);
        // The label case ends here; what follows is for the electronic channels.
        return dialogo().mostra(testo, Icona::Informazione, windowTitle());
    }
    // This window is closing, so the next one gets parentWidget() as its parent.
    close();
    const QString &report = m_richiesta.generaAllegati;
    // The old queue has its own window, which receives the channel as its operation. The other one
    // also gets the report as an attachment, or an empty path if there is no such file.
    if (m_coda == Coda::tmppf)
        Catalogo::apri(sessione(), u"frmSpedizione"_s, {.operazione = canale()}, parentWidget());
    else
        Spedizione::mostraConsegna(sessione(), canale(), parentWidget(),
                                   {QFileInfo(report).isFile() ? report : QString()});
}
