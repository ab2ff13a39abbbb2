#pragma once

#include "core/list_editor.h"
#include "registers/exam/selection_panel.h"

// The qualifying exams and their candidates. Opened with class P and a key it shows that trainee's exams and cards.
class frmEsami_Abilitazione : public Finestra
{
public:
    frmEsami_Abilitazione(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    enum Pagina { Ricerca, Dettaglio, Scheda, Ricalcolo };

    // Its rows are looked at on another tab before they are changed, and Annulla asks.
    struct Elenco : MascheraElenco
    {
        Elenco(Finestra *finestra, Regole regole);
    };

    // exams_form.cpp
    MascheraElenco::Regole regoleEsami();
    MascheraElenco::Regole regoleCandidati();
    CampoLista *istituti(bool primo = false) const;
    Elemento dettaglio();
    Elemento candidati();
    Elemento scheda();
    Elemento ricalcolo();
    QMenuBar *creaMenu();

    int esame() { return m_esami.corrente() ? m_esami.corrente()->intero(u"ID") : 0; }
    void mostra(Pagina pagina);
    void adatta();
    void confermaDati() const;
    void cerca();
    void aggiungi();
    void togli();
    void eliminaScheda(const Record &candidato);
    void ricalcola();

    const int m_cdMatr = apertura().classe == u"P" ? apertura().cdMatr : 0;
    Elenco m_esami;
    Elenco m_candidati;
    PannelloSelezione *m_selezione;
    QGroupBox *m_iscritti = nullptr;
    QTabWidget *m_pagine = nullptr;
    std::vector<QPushButton *> m_perEsame; // of no use without an exam
    CampoTesto *m_cognome = conNome(u"txtCognome"_s, new CampoTesto(60));
    QLabel *m_iscritto = conNome(u"txtIscritto"_s, new Scritta);
    QLabel *m_descrizione = conNome(u"txtEsame"_s, new Scritta);
    CampoOpzioni *m_calcolo =
        conNome(u"optCalcolo"_s, new CampoOpzioni({{u"Calcolo in giorni"_s, u"G"_s}, {u"Calcolo in mesi"_s, u"M"_s}}));
};
