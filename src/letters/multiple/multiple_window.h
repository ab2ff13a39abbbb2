/*
 * Drives a window that goes from search criteria to a list of people and from the ticked ones to
 * documents. A change of mode, type or reason runs down to the templates on offer and empties the
 * grid, so list and templates belong to the same criteria. The search then shown is kept apart
 * from the controls, and a new sort order repeats it. Rows ticked in the grid are gathered into a
 * Lotto, from which the letters, the address sheet, the report PDFs and the pension export are
 * made.
 */
#pragma once

#include "core/window.h"
#include "letters/engine/outputs_panel.h"
#include "letters/multiple/merge_rows.h"
#include "letters/multiple/merge_templates.h"
#include "ui/grid.h"

namespace StampeMultiple {

// One print for many members or, with class P, trainees: those of an ElencoScelto, else those whose applications it
// searches.
class frmStampeMultiple : public Finestra
{
public:
    frmStampeMultiple(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // multiple_window.cpp: how it is built.
    Elemento riquadroRicerca();
    Elemento riquadroElenco();
    Elemento riquadroStampa();
    Elemento riquadroPersonalizzata();
    Elemento pulsanti();
    void creaMenu();
    void riempiListe();

    // multiple_window_search.cpp
    Ricerca criteri() const;
    void modoScelto();
    void tipoScelto();
    void motivoScelto();
    void cerca();
    void mostraElenco();
    void riordina();
    void segna(const QList<int> &righe, bool si);
    void adatta();

    // multiple_window_prints.cpp
    Lotto lotto() const;
    Lotto destinatari() const; // without those who have died
    void stampaUnione();
    void mostraFoglio();
    void stampaRiepilogo();
    void esportaPerLaCassa();
    UsciteDocumenti uscitePdf() const;
    void generaDaReport();
    void generaDaFoglio();
    void concludi(const Protocollo::DocumentiInUscita &documenti, const UsciteDocumenti &uscite);

    const QString m_classe;
    const bool m_daElenco; // LinkRicerca
    // Empty from a change of criteria until the next search; riordina() does nothing in the
    // meantime.
    std::optional<Ricerca> m_cercata; // what the grid shows
    // In the order of the entries of m_stampe, whose current index picks from it.
    std::vector<Modello> m_modelli;
    // While it is set adatta() returns at once; segna() calls it again when the last tick is done.
    bool m_segnando = false; // many ticks are changing at once

    // The ids of the buttons are values of Ricerca::Modo, because criteri() casts the checked one.
    QButtonGroup *m_modi = new QButtonGroup(this);
    CampoLista *m_dal = conNome(u"cmbDate0"_s, new CampoLista);
    CampoLista *m_al = conNome(u"cmbDate1"_s, new CampoLista);
    CampoLista *m_tipo = conNome(u"cmbTipo"_s, new CampoLista);
    CampoLista *m_motivo = conNome(u"cmbMotivo"_s, new CampoLista);
    CampoLista *m_disponibilita = conNome(u"cmbDisponibilita"_s, new CampoLista);
    // Its index is cast to Ricerca::Ordine, so the entries must follow the order of that
    // enumeration.
    CampoLista *m_ordine = conNome(u"cmbOrdinamento"_s, new CampoLista);
    Griglia *m_elenco = conNome(u"grdElenco"_s, new Griglia);
    CampoLista *m_stampe = conNome(u"cmbStampe"_s, new CampoLista);
    CampoLista *m_profilo = conNome(u"cmbPrivacy"_s, new CampoLista);
    CampoData *m_data = conNome(u"mskDataDocumento"_s, new CampoData);
    CampoTesto *m_protocollo = conNome(u"txtProtocollo"_s, new CampoTesto(9));
    CampoTesto *m_progressivo = conNome(u"txtProgressivo"_s, new CampoTesto(9));
    CampoSpunta *m_suCarta =
        conNome(u"chkStampaAutomatica"_s, new CampoSpunta(u"Stampa in automatico i documenti di Word"_s));
    CampoTesto *m_fileModello = conNome(u"txtDOC"_s, new CampoTesto);
    CampoTesto *m_fileDati = conNome(u"txtXLS"_s, new CampoTesto);
    RiquadroUscite *m_uscite = new RiquadroUscite(sessione(), RiquadroUscite::ConStampa);
    QGroupBox *m_riquadroRicerca = nullptr;
    QGroupBox *m_riquadroElenco = nullptr;
    QGroupBox *m_riquadroStampa = nullptr;
    // Whether it is hidden is also a state: generaDaFoglio() shows it first and works once it is
    // visible, and adatta() then turns off what needs ticked people.
    QGroupBox *m_personalizzata = nullptr;
    QPushButton *m_riepilogo = nullptr;
    QPushButton *m_cassa = nullptr;
    QPushButton *m_foglio = nullptr;
    QPushButton *m_unione = nullptr;
};

} // namespace StampeMultiple
