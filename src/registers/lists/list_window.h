#pragma once

#include "core/window.h"
#include "ui/grid.h"

// A window with a list of people of one class, their keys in the column cd_matr, and the ways to hand them on.
class FinestraElenco : public Finestra
{
protected:
    FinestraElenco(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, const QString &classe);

    Passaggio passaggio(const DatiPassati &dati = {}) const; // says who is listed
    QList<int> tutteLeRighe() const;
    // Labels, letters and mail for some rows of the list.
    void prenota(const QList<int> &righe);
    QPushButton *pulsanteEtichette(const QString &nome, const QString &testo, const std::function<QList<int>()> &righe);
    // Lets the user tick or draw who stays in the list; each is shown by these two columns.
    void restringi(const QString &nome, const QString &numero);

    Griglia *m_elenco;
    QString m_sorteggio; // heading of the last draw, until the next search

private:
    const QString m_classe;
};
