#pragma once

#include "fees/menu/defaulters_panel.h"
#include "ui/grid.h"

namespace Quote {

// The defaulters of the fee menu: their grid, the panel that fills it, and what is done with its rows.
class ElencoMorosi
{
public:
    explicit ElencoMorosi(Finestra &finestra);
    QWidget *riquadro() const { return m_riquadro; }
    QWidget *pannello() const { return m_pannello; }
    void azzera(); // after a yearly run
    void aggiorna(); // after anything else that may have changed the dues

    // The entries of the window's menus.
    void aggiungiSolleciti(QMenu *stampe);
    void aggiungiStrumenti(QMenu *strumenti);

private:
    void CaricaMorosi(const QString &classe, const QString &titolo);
    void rileggi(); // the same list, with its ticks
    void SvuotaGriglia();
    void AbilitaComandi();
    void estrattoConto();
    void etichette(bool tutti);

    QAction *voce(QMenu *menu, const QString &nome, const QString &testo, const std::function<void()> &azione);
    bool modifica() const { return m_finestra.sessione().utente.puo(Area::Quote, Modificare); }
    void assegna(int stato, bool dopoLettera);
    void sollecita(int tipo);
    DatiSolleciti datiSegnati(const QString &titolo);
    void escludiChiHaPagato(const QString &titolo);
    void unisci(int quale);
    void esporta();
    void controlla();
    void disciplinare();

    Finestra &m_finestra;
    Griglia *m_griglia;
    QGroupBox *m_riquadro;
    QPushButton *m_etichetteScelte;
    QGroupBox *m_etichette;
    PannelloMorosi *m_pannello;
    FiltriMorosi m_filtri; // of the list in sight
    QString m_titolo;
    QList<QAction *> m_perAnno; // work on ticked rows, each of one year
    QList<QAction *> m_unioni; // the same, and they print
    QAction *m_esporta = nullptr;
    QAction *m_disciplinare = nullptr;
    QAction *m_automatica = nullptr;
};

} // namespace Quote
