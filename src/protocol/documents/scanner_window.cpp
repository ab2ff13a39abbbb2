/*
 * Lets the user pick a scanner from the list of devices and, when the opening data is not empty,
 * the resolution, colour and feeder options too. The constructor fills the boxes from the current
 * scanner and from the data handed in. conferma() stores the scanner through
 * Protocollo::scegliScanner and leaves the options in m_esito, where the opener finds them.
 */
#include "core/window.h"
#include "protocol/service/scanning.h"
#include "ui/lists.h"

// Chooses this workstation's scanner. Handed Scanner::Opzioni it shows those too, and hands them back.
class frmScanner : public Finestra
{
public:
    frmScanner(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void conferma();

    CampoLista *m_scanner = conNome(u"cmbScanner"_s, new CampoLista);
    CampoLista *m_risoluzione = conNome(u"cmbRisoluzione"_s, new CampoLista);
    CampoSpunta *m_colori = conNome(u"chkColori"_s, new CampoSpunta(u"A c&olori"_s));
    CampoSpunta *m_alimentatore = conNome(u"chkAlimentatore"_s, new CampoSpunta(u"Dall'a&limentatore automatico"_s));
};

static const Catalogo::Voce<frmScanner> voce(u"frmScanner", Area::Libera);

frmScanner::frmScanner(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Scanner"_s);
    if (apertura.dati.vuoti()) // he comes to choose, maybe one that is new
        Scanner::dimentica();
    const auto corrente = Protocollo::scannerCorrente();
    // corrente is dereferenced further down, so this check must stay ahead of that.
    esigi(corrente.has_value(), u"Scanner assente"_s);
    // The user reads "description (name)", while the name alone is the code that conferma() passes
    // on.
    for (const auto &[nome, descrizione] : Scanner::dispositivi())
        m_scanner->aggiungi(descrizione + u" ("_s + nome + u')', nome);
    m_scanner->imposta(corrente->nome);

    const auto opzioni = apertura.dati.comeOVuoto<Scanner::Opzioni>();
    for (const int punti : {100, 150, 200, 300, 600})
        m_risoluzione->aggiungi(u"%1 dpi"_s.arg(punti), punti);
    m_risoluzione->imposta(opzioni.risoluzione);
    m_colori->setChecked(opzioni.colori);
    m_alimentatore->setChecked(opzioni.alimentatore);

    QPushButton *confermare = pulsante(u"cmdConferma"_s, u"&Conferma"_s, [this] { conferma(); });
    const Gruppo scansione{u"Scansione",
                           Modulo{{u"&Risoluzione", m_risoluzione}, {u"", m_colori}, {u"", m_alimentatore}}};
    disponi(this, Colonna{Modulo{{u"&Scanner", m_scanner}}, scansione,
                          Pulsanti({}, {confermare, uscita(u"cmdAnnulla"_s, u"&Annulla"_s)})});
    // The boxes are filled even when hidden, because conferma() reads all three either way.
    scansione.riquadro()->setVisible(!apertura.dati.vuoti());
}

void frmScanner::conferma()
{
    Protocollo::scegliScanner(m_scanner->codice().toString());
    // The values go in by position: feeder, colours, resolution. The first two are both booleans,
    // so swapping them would still compile.
    m_esito.dati =
        Scanner::Opzioni{m_alimentatore->isChecked(), m_colori->isChecked(), m_risoluzione->codice().toInt()};
    m_esito.confermato = true;
    close();
}
