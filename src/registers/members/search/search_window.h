#pragma once

#include "registers/members/search/search_base.h"
#include "registers/members/search/search_grid.h"

// The search of the register: criteria on top, the members found below, and everything that is done with them. Opened
// for the Ravi or for the Elenco Speciale.
class frmRicAlbo : public FinestraRicerca
{
public:
    frmRicAlbo(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // search_window.cpp: the criteria and the search
    void preparaStato();
    RicercaAlbo daCampi() const;
    void ricerca();
    Condizione accoda(const RicercaAlbo &ricerca);
    void mostraElenco(const RicercaAlbo &ricerca, const Condizione &istruzione);
    void imposta(bool perAltriCriteri);
    void chiediAnzianita();
    void conta();
    void mostraComandi(bool conElenco);

    // search_actions.cpp: what is done with the list
    Elemento barraElenco();
    Elemento barraAzioni();
    Elemento barraEtichette();
    QPushButton *opzioni();
    QPushButton *strumenti();
    void apriScheda();
    void filtra();
    void applicaCampi();
    void selezioneAvanzata();
    void escludiSelezionati();
    void escludi(const QList<int> &righe);
    void sorteggio();
    void soloNonInRegola();
    void cella(const QModelIndex &indice);
    void esportaFoto();
    void esportaCasellario();
    QVariantList membri() const override;
    QString descrizione() const override;
    void offriMagnetizzazione(QMenu *menu);

    RicercaAlbo m_ultima; // the search whose result is in the list
    Condizione m_istruzione; // its statement
    Condizione m_filtri; // FiltroCampi
    claCampi m_campi;
    bool m_filtriAttivi = false;
    std::optional<QVariantList> m_accodati; // the members piled up since the box was ticked
    QStringList m_cercati; // each search that the list is made of, in words
    std::optional<bool> m_controlloAnzianita; // asked once after each reset

    BarraScelte *m_stato;
    BarraScelte *m_ordine;
    BarraScelte *m_verso;
    CampoSpunta *m_accoda;
    CampoLista *m_autocertificazioni;

    QLabel *m_conteggio; // and what was searched, and who is chosen
    QLabel *m_legenda; // of the rows' colours
    QWidget *m_barraElenco; // these are in sight while there is a list
    QWidget *m_barraAzioni;
    QWidget *m_barraEtichette;
    QWidget *m_stampe; // not for applicants
    QPushButton *m_filtra;
    QPushButton *m_avanzata;
    QPushButton *m_escludi;
    QPushButton *m_etichetteSelezionati;
    std::map<QString, QAction *> m_opzioni; // by name
};
