#pragma once

#include "core/window.h"

class CampoOpzioni;
class Griglia;

// The row under a list that hands all its rows, or the selected ones, to the labels or to a workbook.
class BarraInoltro : public QWidget
{
public:
    struct Regole
    {
        QString file; // the workbook that is proposed
        std::function<void(Database &, const QVariantList &chiavi, const QString &percorso)> esporta;
        std::function<void(const QList<int> &righe)> prenota;
        QWidget *perEtichette = nullptr; // what only the labels ask
    };
    BarraInoltro(Finestra &finestra, Griglia *elenco, Regole regole); // the keys are in the column cd_matr

private:
    bool suFile() const;
    void adatta();
    void inoltra(const QList<int> &righe);

    Finestra &m_finestra;
    Griglia *m_elenco;
    Regole m_regole;
    CampoOpzioni *m_uso;
    QPushButton *m_tutti;
    QPushButton *m_scelti;
};
