#pragma once

#include "catalogue/visit.h"

// What must hold for every window, tried on one of them in every edition.
class Ispezione
{
public:
    // Its faults, each with the first edition that shows it.
    static QStringList difetti(const QString &finestra, const QString &campioni);
    // Whether its buttons are still in sight in larger letters, in one edition.
    static QStringList aLettereGrandi(const QString &finestra, const QString &campioni);
    static bool lettereGrandi(); // on this screen

private:
    void esamina(const Visita::Caso &caso, const QString &inDisordine);
    void siApre(Visita &visita);
    void staSulloSchermo(const Visita &visita);
    void conserva(const Visita::Caso &caso);
    void segnaPerIlWeb(const Visita::Caso &caso);
    void invioInnocuo(const Visita::Caso &caso);
    bool premeTutto(std::unique_ptr<Visita> visita); // False when there was nothing new to press
    bool premi(Visita &visita, const QString &controllo); // False when it isn't there
    void controlla(Visita &visita, const QString &dopo);
    void annota(const Visita::Caso &caso, const QString &difetto);

    std::array<QSet<QString>, 2> m_premuti; // by user; a further edition presses only what is new in it
    QMap<QString, QString> m_difetti;
};
