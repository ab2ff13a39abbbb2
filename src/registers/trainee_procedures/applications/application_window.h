#pragma once

#include "registers/common/people/person_fields.h"
#include "registers/trainee_procedures/applications/applications.h"
#include "registers/trainee_procedures/window_parts.h"

// An application to the register of trainees: a new registration or cancellation, or the one whose row it is
// given, to change or to look at.
class domprat : public Finestra
{
public:
    domprat(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // application_form.cpp
    void disponiFinestra();
    Elemento anagrafica();
    Elemento iscrizione();
    Elemento allegati();
    void preparaMenu();
    void collega();
    void caricaListe();

    Maschera::Regole regole();
    std::vector<Obbligatorio> obbligatori() const;
    void carica();
    void adatta();
    void scegliPraticante();
    void controlla();
    void controllaIscrizione();
    DomandePrat::Domanda domanda() const;
    void salva();
    bool nuova() const { return apertura().riga == 0; }

    const bool m_cancellazione;
    int m_cdMatr = 0;
    CampiTabella m_persona;
    CampiTabella m_dati; // of every application
    CampiTabella m_ingresso; // of a registration
    CampiTabella m_uscita; // of a cancellation
    std::optional<CampiPersona> m_aiuto;
    CampoLista *m_istituto = new CampoLista;
    CampoLista *m_requisito = new CampoLista;
    Scritta *m_cittaIstituto = conNome(u"lblCittaTitoloStudio"_s, new Scritta);
    CampoSpunta *m_diretto = conNome(u"chkAccessoDiretto"_s, new CampoSpunta(u"Accesso &diretto"_s));
    QPushButton *m_ricerca = pulsante(u"Ricerca"_s, u"&Ricerca"_s, [this] { scegliPraticante(); });
    QPushButton *m_calcola = pulsante(u"cmdCalcola"_s, u"Ca&lcola CF"_s, [this] { m_aiuto->calcolaCodice(); });
    Maschera m_maschera;
};
