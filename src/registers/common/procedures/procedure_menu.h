#pragma once

#include "core/window.h"

// The procedures of a register: each entry opens the window that does the work, often by way of a picker.
class FinestraPratiche : public Finestra
{
protected:
    struct Passo
    {
        QString nome;
        QString testo;
        QString finestra;
        QString operazione = {};
        bool scrive = true; // closed to those who may only look
        QString titolo = {};
        DatiPassati dati = {};
    };

    FinestraPratiche(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, Area area);

    Elemento gruppo(const char16_t *titolo, const std::vector<Passo> &passi);
    QMenu *menu(QMenuBar *barra, const QString &titolo, const std::vector<Passo> &passi);
    bool puoScrivere() const { return sessione().utente.puo(m_area, Modificare); }

    virtual bool apribile(const Passo &passo) const;
    virtual Passaggio passaggio(const Passo &passo) const = 0; // what its window is handed

private:
    void apri(const Passo &passo);

    const Area m_area;
};
