#pragma once

#include "core/record_editor.h"
#include "registers/practices/company_events.h"
#include "ui/grid.h"

// The tab "Status STP" of the practices' window, and the menu that begins a new event.
class PannelloStatus
{
public:
    PannelloStatus(Finestra &finestra, const std::function<void()> &cambiato); // after the company's status was written

    Elemento contenuto();
    QMenu *menu(QMenuBar *barra);
    void avvia() { m_maschera.avvia(); }

    void CaricaStatus(int gruppo); // 0: none
    const Stp::Storia &storia() const { return m_storia; }
    bool scrive() const { return m_maschera.scrive(); }

private:
    Maschera::Regole regole(const std::function<void()> &cambiato);
    Elemento dettaglio();
    CampoData *data(const QString &colonna, const QString &nome, const QString &seErrata);
    CampoLista *ordini(const QString &colonna, const QString &nome);
    void carica();
    void mostraEvento();
    void PreparaEvento(const QString &evento);
    void nuovo();
    void motivoScelto();
    void ImpostaModoEvento();
    QVariantMap valori() const;
    bool conOrdine() const; // it comes from another order, or goes to one
    bool aTermine() const;
    QWidget *casella(const QString &colonna) const { return m_campi.campo(colonna)->widget(); }

    Finestra &m_finestra;
    Stp::Storia m_storia;
    QString m_evento; // the one in the frame
    QString m_chiesto; // from the menu
    CampiTabella m_campi;
    Griglia *m_elenco;
    QGroupBox *m_cornice = nullptr;
    QMap<QString, QAction *> m_pratiche; // by event
    MascheraSulRecord m_maschera;
};
