/*
 * Lets the user choose which defaulters to print and passes that choice to the report. The
 * constructor lays out the fields and hides those meant for members when the window is opened for
 * trainees. Settaggi() checks the dates and turns the fields into a SceltaMorosi, from which
 * stampa() builds the report, for preview or paper. adattaDate() keeps the two event dates in step
 * with the kind of event chosen.
 */
#include "core/window.h"
#include "fees/common/fee_fields.h"
#include "fees/reminders/defaulters_report.h"
#include "fees/reminders/status_list.h"
#include "prints/data/report_printing.h"
#include "ui/period.h"
#include "ui/progress.h"

using namespace Quote;

// Prints the defaulters of the class that it is opened with: members, or trainees.
class frmStampaMorosi : public Finestra
{
public:
    frmStampaMorosi(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    SceltaMorosi Settaggi() const;
    void adattaDate();
    void stampa(bool anteprima);

    // Read through the base class, which is complete before this field is set; the constructor and
    // Settaggi() both depend on it.
    const bool m_praticanti = apertura().classe == u"P";
    CampoCifre *m_dallAnno = new CampoCifre(u"txtAnnoIni"_s);
    CampoCifre *m_allAnno = new CampoCifre(u"txtAnnoFin"_s);
    // The codes are cast to SceltaMorosi::Registro in Settaggi(), so they have to keep the numbers
    // of that enum; the same goes for m_ordine and m_evento with theirs.
    CampoOpzioni *m_archivio =
        conNome(u"archivio"_s,
                new CampoOpzioni({{u"Ravi"_s, u"2"_s}, {u"Elenco speciale"_s, u"1"_s}, {u"Tutti"_s, u"0"_s}}, u"0"_s));
    CampoOpzioni *m_ordine =
        conNome(u"ordinamento"_s,
                new CampoOpzioni({{u"Numero d'iscrizione"_s, u"1"_s}, {u"Cognome e Nome"_s, u"0"_s}}, u"0"_s));
    CampoLista *m_status = listaStatus();
    CampoData *m_situazione = nuovaData(u"txtDataAl"_s);
    CampoSpunta *m_perVersamento = conNome(u"chkTipVersamento"_s, new CampoSpunta(u"Raggruppa per tipo versamento"_s));
    CampoSpunta *m_indirizzo = conNome(u"chkIndirizzo"_s, new CampoSpunta(u"Stampa l'indirizzo di corrispondenza"_s));
    CampoSpunta *m_riepilogo = conNome(u"chkRiepilogo"_s, new CampoSpunta(u"Stampa solo il riepilogo"_s));
    CampoOpzioni *m_evento = conNome(u"optData"_s, new CampoOpzioni({{u"nessuna"_s, u"0"_s},
                                                                     {u"Data iscrizione"_s, u"1"_s},
                                                                     {u"Data cancellazione delibera"_s, u"2"_s},
                                                                     {u"Data cancellazione decorrenza"_s, u"3"_s}},
                                                                    u"0"_s));
    CampoData *m_dal = nuovaData(u"mskDataIni"_s);
    CampoData *m_al = nuovaData(u"mskDataFin"_s);
};

static const Catalogo::Voce<frmStampaMorosi> voce(u"frmStampaMorosi", Area::Quote);

frmStampaMorosi::frmStampaMorosi(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Stampa "_s + sessione.edizione.professionisti.toLower()
                   + (m_praticanti ? u" morosi praticanti"_s : u" morosi"_s));
    m_dallAnno->impostaIntero(dialogo().oggi().year());
    m_allAnno->impostaIntero(dialogo().oggi().year());
    QWidget *archivio = Gruppo{u"Archivio", m_archivio}.riquadro();
    QWidget *perData =
        Gruppo{u"Selezione anagrafiche per data", Colonna{m_evento, Quadro{{{u"dal", m_dal}, {u"al", m_al}}}}}
            .riquadro();
    QPushButton *anteprima = pulsante(u"cmdStampa0"_s, u"&Anteprima"_s, [this] { stampa(true); });
    disponi(this, Colonna{Gruppo{u"Anno", Quadro{{{u"Dal", m_dallAnno}, {u"Al", m_allAnno}}}},
                          Fila{archivio, Gruppo{u"Ordinamento", m_ordine}},
                          Modulo{{u"Stato Anagrafico", m_status}, {u"Situazione alla data", m_situazione}},
                          m_perVersamento, m_indirizzo, m_riepilogo, perData,
                          Pulsanti{{},
                                   {anteprima, pulsante(u"cmdStampa1"_s, u"&Stampa"_s, [this] { stampa(false); }),
                                    uscita(u"cmdUscita"_s, u"&Esci"_s)}}});
    // Hiding a field doesn't take it out of the choice: Settaggi() and stampa() still read it, so
    // for trainees the hidden fields count with the value they hold.
    for (QWidget *diIscritti :
         std::initializer_list<QWidget *>{archivio, m_perVersamento, m_indirizzo, m_riepilogo, perData})
        diIscritti->setVisible(!m_praticanti);
    quando(m_evento, &CampoOpzioni::cambiata, [this] { adattaDate(); });
    // The connection above reports later changes; this call sets the dates for the option that the
    // window opens with.
    adattaDate();
}

void frmStampaMorosi::adattaDate()
{
    const bool servono = m_evento->valore().toInt() != SceltaMorosi::Nessuno;
    for (CampoData *campo : {m_dal, m_al}) {
        campo->setEnabled(servono);
        // Emptied, so that a date from an earlier choice can't end up in eventoDal or eventoAl.
        if (!servono)
            campo->svuota();
    }
}

SceltaMorosi frmStampaMorosi::Settaggi() const
{
    const auto evento = SceltaMorosi::Evento(m_evento->valore().toInt());
    // Both dates are needed once an event is chosen; with none they are empty and disabled, and
    // must not be asked for.
    esigi(evento == SceltaMorosi::Nessuno || (m_dal->valida() && m_al->valida()), u"Data selezione non corretta"_s,
          m_dal, Icona::Avviso, u"Attenzione"_s);
    esigiPeriodo(m_dal, m_al);
    // Designated initializers have to follow the order in which SceltaMorosi declares its fields.
    // soloMorosi isn't set here because elencoMorosi() sets it.
    return {.classe = m_praticanti ? u"P"_s : u"C"_s,
            .ordine = SceltaMorosi::Ordine(m_ordine->valore().toInt()),
            .stato = SceltaMorosi::Stato(m_status->codice().toInt()),
            .dallAnno = m_dallAnno->intero(),
            .allAnno = m_allAnno->intero(),
            .perVersamento = m_perVersamento->isChecked(),
            .situazione = m_situazione->data(),
            .registro = SceltaMorosi::Registro(m_archivio->valore().toInt()),
            .evento = evento,
            .eventoDal = m_dal->data(),
            .eventoAl = m_al->data()};
}

void frmStampaMorosi::stampa(bool anteprima)
{
    // The fields are read before the Clessidra exists, so a refused date is reported without it.
    const SceltaMorosi scelta = Settaggi();
    const Clessidra attesa;
    const Report report = elencoMorosi(sessione(), scelta, m_riepilogo->isChecked(), m_indirizzo->isChecked());
    Stampe::stampa(sessione(), report, windowTitle(), anteprima, this);
}
