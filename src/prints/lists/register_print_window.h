/*
 * Declares the window in which the user chooses who goes into the printed register, in what order
 * and with what contents. The controls themselves hold the choices: there is no separate copy, and
 * scelta reads them afresh for a print or an export. Fields with an initial value exist before the
 * constructor body starts; the other pointers are set by the four methods that return an Elemento,
 * and mustn't be used earlier.
 */
#pragma once

#include "core/window.h"
#include "prints/data/print_table.h"
#include "ui/fields.h"

// The register as it stood on a day.
class frmStampa3 : public Finestra
{
public:
    frmStampa3(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // Its controls, in register_print_controls.cpp.
    Elemento chi();
    Elemento selezione();
    Elemento ordinamento();
    Elemento contenuto();
    void riempi();
    void adatta(); // to the edition and the settings
    void abilita(); // after every change of a choice

    SceltaStampa scelta() const;
    // Returns the typed title when m_titoloSolito is off, otherwise one composed from the choices.
    QString titolo(const SceltaStampa &scelta) const;
    void StampaAlboAllaData();
    void esporta();

    // Code 1 is the Elenco Speciale.
    CampoOpzioni *m_registro;
    CampoLista *m_albo = conNome(u"cmbNrAlbo"_s, new CampoLista);
    CampoData *m_giorno = conNome(u"mskData"_s, new CampoData);
    CampoSpunta *m_iscritti = conNome(u"chkStato0"_s, new CampoSpunta(u"&1 - Iscritti"_s));
    CampoSpunta *m_sospesi = conNome(u"chkStato1"_s, new CampoSpunta(u"&2 - Sospesi"_s));
    CampoSpunta *m_cancellati = conNome(u"chkStato2"_s, new CampoSpunta(u"&3 - Cancellati"_s));
    QGroupBox *m_riquadroCancellati;
    // Counts only while m_cancellati is ticked; otherwise scelta passes an empty date.
    CampoData *m_cancellatiDal = conNome(u"mskCancDal"_s, new CampoData);
    CampoOpzioni *m_dataCancellazione;
    CampoOpzioni *m_lettere;
    CampoTesto *m_dalla;
    CampoTesto *m_alla;
    CampoLista *m_sezione = conNome(u"cmbSezioni"_s, new CampoLista);
    CampoLista *m_settore = conNome(u"cmbSettori"_s, new CampoLista);
    CampoOpzioni *m_ordine;
    CampoSpunta *m_conIndice = conNome(u"chkElenco"_s, new CampoSpunta(u"Prepara anche un elenco sintetico"_s));
    CampoOpzioni *m_ordineIndice;
    // Enabled together with m_conIndice.
    QGroupBox *m_riquadroIndice;
    CampoOpzioni *m_indirizzi;
    CampoLista *m_profilo = conNome(u"cmbPrivacy"_s, new CampoLista);
    CampoSpunta *m_conFoto = conNome(u"chkFoto"_s, new CampoSpunta(u"Stampa Ravi con Foto"_s));
    CampoSpunta *m_disciplina = conNome(u"chkStampaDisciplina"_s, new CampoSpunta(u"Stampa Disciplinare"_s));
    CampoSpunta *m_titoloSolito = conNome(u"ckIntestazione"_s, new CampoSpunta(u"Intestazione Predefinita"_s));
    CampoTesto *m_titolo = conNome(u"txtIntestazione"_s, new CampoTesto);
    // Export, preview and print, in that order; abilita switches them together.
    std::vector<QPushButton *> m_comandi;
};
