/*
 * Declares the panel that turns its controls into a FiltriMorosi for the list and a LottoSolleciti
 * for the reminders. It runs no list query itself: it reports to its owner through Azioni, and the
 * owner asks back for the filters.
 */
#pragma once

#include "core/window.h"
#include "fees/common/fee_fields.h"
#include "fees/reminders/defaulters_list.h"
#include "fees/reminders/reminder_data.h"

namespace Quote {

// The right-hand side of the fee menu: who is to be listed as a defaulter, and what goes into his reminder.
class PannelloMorosi : public QWidget
{
public:
    // Copied into the signal handlers, so whatever the functions capture must live as long as the
    // panel can emit signals.
    struct Azioni
    {
        std::function<void(const QString &classe, const QString &titolo)> elenca;
        std::function<void()> svuota; // what is listed no longer answers the filters
    };

    PannelloMorosi(Finestra &finestra, QWidget *etichette, const Azioni &azioni);
    void azzeraFiltri();

    // Reads the controls at the moment of the call; classe is "C", "P" or "A", as passed to
    // elenca.
    FiltriMorosi filtri(const QString &classe) const;
    LottoSolleciti lotto() const;
    // The bare state of the box; filtri also requires piuAnni before it groups.
    bool raggruppa() const { return m_raggruppa->isChecked(); }
    // False for equal years and for a reversed range.
    bool piuAnni() const { return m_annoAl->intero() > m_annoDal->intero(); }

private:
    void collega(Finestra &finestra, const Azioni &azioni);
    void intitolaPulsanti();
    void CaricaDatiProfessionali();

    // Held by reference, so the session must outlive the panel.
    const Sessione &m_sessione;
    CampoCifre *m_annoDal = new CampoCifre(u"txtAnnoIni"_s);
    CampoCifre *m_annoAl = new CampoCifre(u"txtAnnoFin"_s);
    CampoData *m_scadenza = nuovaData(u"txtScadenzaAl"_s);
    CampoLista *m_status;
    CampoLista *m_sollecito = conNome(u"cmbStato"_s, new CampoLista);
    CampoLista *m_datiProfessionali = conNome(u"cmbDatiProf"_s, new CampoLista);
    CampoSpunta *m_soloMorosi = conNome(u"chkSoloMorosi"_s, new CampoSpunta(u"Solo nominativi morosi"_s));
    CampoSpunta *m_scoperto = conNome(u"chkScoperto"_s, new CampoSpunta(u"Includi scoperto non scaduto"_s));
    CampoSpunta *m_senzaParziali =
        conNome(u"chkNoParziali"_s, new CampoSpunta(u"Escludi i nominativi parzialmente Morosi"_s));
    CampoSpunta *m_senzaDeceduti = conNome(u"chkNoDeceduti"_s, new CampoSpunta(u"Escludi deceduti"_s));
    CampoSpunta *m_raggruppa = conNome(u"chkRaggruppaAnni"_s, new CampoSpunta(u"Raggruppa gli anni"_s));
    CampoData *m_dataDocumento = nuovaData(u"txtDataDocumento"_s);
    CampoTesto *m_protocollo = conNome(u"txtProtocollo"_s, new CampoTesto(20));
    CampoCifre *m_numeroDocumento = new CampoCifre(u"txtNrDocumento"_s, 9);
    std::vector<QPushButton *> m_elenchi; // of members, trainees, companies
};

} // namespace Quote
