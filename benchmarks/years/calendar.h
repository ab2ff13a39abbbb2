// What happens in an office, at random but plausibly: chosen from what the notebook says today.
#pragma once

#include "office.h"

#include <random>

namespace Anni {

class Calendario
{
public:
    Calendario(Ufficio &ufficio, uint seme) : m_ufficio(ufficio), m_dadi(seme) { }

    // The deeds of one day, chosen one after the other: each sees what the one before has done.
    using Scelta = std::function<std::optional<Fatto>()>;
    std::vector<Scelta> giorno(QDate oggi);
    // Now and then, when the command line wants it, another desk does it or the engine fails.
    void disturba(Fatto &fatto);

private:
    bool percento(int parte) { return int(m_dadi() % 100) < parte; }
    int aCaso(int quanti) { return quanti <= 0 ? 0 : int(m_dadi() % uint(quanti)); }
    QString numero() { return QString::number(++m_numero); }
    const Persona *chiunque(const std::function<bool(const Persona &)> &quali)
    {
        const std::vector<Persona *> alcune = m_ufficio.taccuino.tutte(quali);
        return alcune.empty() ? nullptr : alcune[size_t(aCaso(int(alcune.size())))];
    }

    std::optional<Fatto> iscritto(QDate oggi);
    std::optional<Fatto> praticante(QDate oggi);
    std::optional<Fatto> soldi(QDate oggi);
    std::optional<Fatto> posta(QDate oggi);
    std::optional<Fatto> altri(QDate oggi);
    void protocollo(QDate oggi, std::vector<Scelta> &fatti);

    Ufficio &m_ufficio;
    std::mt19937 m_dadi;
    int m_numero = 0;
    int m_iscritti = 0;
    int m_praticanti = 0;
    int m_scritti = 0;
    int m_gruppi = 0;
    QString m_ultimoPromosso; // applies, perhaps at this very moment at another desk
};

} // namespace Anni
