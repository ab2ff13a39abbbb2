/*
 * Collects the choices for a workbook of refresher courses, has the table computed by elabora()
 * and writes it to the file the user names. The choices depend on each other: a new course type
 * resets the status and the period tick, and adatta() then decides which of the two may be
 * changed. A run goes from the checks on the fields to the path, then to the question about
 * invalid courses, and last to the warnings, which appear on the second page of the window.
 */
#include "national/communications/courses.h"
#include "national/communications/export_window.h"
#include "registers/common/codes/courses.h"
#include "ui/save_choice.h"

using namespace EsportazioneCorsi;

// The refresher courses of the members of a list, as a workbook. The opener has written them into the selection.
class frmParametri0 : public FinestraComunicazione
{
public:
    frmParametri0(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // The codes in m_stato are the numbers of Quali, so "1" becomes InRegola and "2" NonInRegola.
    // Reordering the enum without changing those codes would export the wrong courses.
    Quali quali() const { return Quali(m_stato->valore().toInt()); }
    void tipoScelto();
    void adatta();
    void esporta();

    CampoLista *m_tipo = conNome(u"cmbTipAttFreq"_s, new CampoLista);
    CampoData *m_controllo = conNome(u"mskDataCorsiAl"_s, new CampoData);
    CampoSpunta *m_sessioneCorsi =
        conNome(u"chkUltimaSessione"_s, new CampoSpunta(u"Solo sessione che comprende la Data controllo"_s));
    CampoOpzioni *m_stato =
        conNome(u"optStatoCorsi"_s, new CampoOpzioni({{u"In regola con corsi di aggiornamento"_s, u"1"_s},
                                                      {u"Non in regola con corsi di aggiornamento"_s, u"2"_s},
                                                      {u"Tutti"_s, u"0"_s}},
                                                     u"0"_s));
};

// Both catalogue names open the same class, which makes no difference between them.
static const Catalogo::Voce<frmParametri0> daElenco(u"frmParametri0", Area::Export);
static const Catalogo::Voce<frmParametri0> daRicerca(u"frmParametri1", Area::Export);

frmParametri0::frmParametri0(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : FinestraComunicazione(sessione, apertura, padre)
{
    setWindowTitle(u"Esportazione Corsi"_s);
    riempiLista(m_tipo, Corsi::voci(sessione.edizione));
    m_controllo->impostaData(dialogo().oggi());
    const Gruppo stato{u"Stato corsi", m_stato};
    QPushButton *avvio = pulsante(u"cmdAvvio"_s, u"A&vvio"_s, [this] { esporta(); });
    avvio->setDefault(true);
    componi(u"Corsi"_s,
            Colonna{Modulo{{u"&Tipo corso", m_tipo}, {u"&Data controllo corsi", m_controllo}}, m_sessioneCorsi, stato,
                    Spazio{}},
            Pulsanti{{}, {avvio, uscita()}});
    // The only type is chosen here because its row is then hidden and the user could not choose
    // it, while esporta() insists on one. The signals are connected further down, so this choice
    // does not run tipoScelto().
    if (m_tipo->count() == 1) { // this edition tells no types apart
        m_tipo->setCurrentIndex(0);
        mostraRiga(m_tipo, false);
        m_sessioneCorsi->hide();
        stato.riquadro()->hide();
    }
    quando(m_tipo, &CampoLista::currentIndexChanged, [this] { tipoScelto(); });
    quando(m_stato, &CampoOpzioni::cambiata, [this] { adatta(); });
    // Nothing has fired a signal yet, so the first state of the fields has to be set by hand.
    adatta();
}

// Status and period tick have a meaning only for the type they were chosen for, so both are
// cleared before adatta() looks at the new one.
void frmParametri0::tipoScelto()
{
    m_stato->svuota();
    m_sessioneCorsi->setChecked(false);
    adatta();
}

// Being in order is a matter of one refresher period.
void frmParametri0::adatta()
{
    // The code of the type is also its index in Corsi::tipi(), so each code in the list needs its
    // place there.
    const Corsi::Tipo &tipo = Corsi::tipi().at(m_tipo->codice().toUInt());
    m_stato->setEnabled(tipo.ore > 0);
    // The user decides about the period only when all courses are wanted and the type has a
    // reference day. In other cases the tick is disabled and follows the status: "In regola" sets
    // it, and "Tutti" with a type that has no reference day removes it. Going back from "In
    // regola" to "Tutti" with a reference day leaves it set, but free to change.
    m_sessioneCorsi->setEnabled(tipo.riferimento.isValid() && quali() == Quali::Tutti);
    if (quali() != Quali::Tutti || !tipo.riferimento.isValid())
        m_sessioneCorsi->setChecked(quali() != Quali::Tutti);
}

void frmParametri0::esporta()
{
    // Empties the second page first, so that a run that stops halfway does not leave the warnings
    // of the one before.
    mostraEsito({}, {});
    esigi(m_tipo->scelto(), u"Occorre selezionare una tipologia di corso!"_s, m_tipo, Icona::Avviso);
    if (!m_controllo->valida())
        dialogo().mostra(u"Occorre selezionare la data di fine controllo corsi!"_s, Icona::Avviso);
    Opzioni opzioni{m_tipo->codice().toInt(), dataDaTesto(m_controllo->text()), m_sessioneCorsi->isChecked(), quali()};
    const QString percorso = fileDaSalvare(dialogo(), u"Esportazione Excel"_s, {});
    // The question comes up only when there are invalid courses of this type; otherwise
    // senzaNonValidi stays false. The remark about the total hours is added only when the export
    // is limited to one period.
    opzioni.senzaNonValidi =
        conNonValidi(sessione(), opzioni.tipo)
        && dialogo().conferma(
            u"Attenzione, sono stati trovati corsi con data e/o ore non valide.\n%1Vuoi escluderli dall'esportazione?"_s
                .arg(opzioni.soloSessione ? u"(Non è stato possibile conteggiarli nel totale ore effettuate)\n"_s
                                          : QString()));
    const Esito esito = elabora(sessione(), opzioni);
    esito.tabella.scrivi(percorso);
    // With no warnings the text is empty, and the window stays on its first page.
    mostraEsito(u"Esito"_s, esito.avvisi);
    dialogo().mostra(u"Esportazione terminata correttamente!"_s);
}
