// Some years of an office, day by day, checked at the end of each month.
#pragma once

#include "calendar.h"
#include "telling.h"

namespace Anni {

// Prints a line.
void stampa(const QString &riga);

class Corsa
{
public:
    Corsa(const Luogo &luogo, uint seme, bool diario); // which prints each deed as it happens

    void vivi(int mesi);
    // Prints what was done, refused and wrong.
    void riferisci() const;
    // Prints the shortest story of each fault, or of those named.
    void raccontaGuasti(const QStringList &soltanto) const;
    bool sana() const { return m_trovati.empty(); }
    const Ufficio &ufficio() const { return m_ufficio; }

private:
    struct Trovato
    {
        Guasto guasto;
        QDate giorno;
        size_t fatti; // told until then
        int volte = 1;
    };

    void compi(const Fatto &fatto);
    void annota(const Guasti &guasti, QDate giorno);

    const Luogo m_luogo;
    const uint m_seme;
    const bool m_diario;
    Ufficio m_ufficio;
    Calendario m_calendario;
    Storia m_storia;
    QMap<QString, int> m_compiuti;
    QMap<QString, std::pair<int, QString>> m_rifiuti; // how often, and the first such deed
    std::map<QString, Trovato> m_trovati;
};

} // namespace Anni
