#pragma once

namespace Etichette {

// The order in which this user wants his labels: a digit for each key, the weightiest first.
struct Ordinamento
{
    static constexpr char16_t Cap = u'0';
    static constexpr char16_t Nome = u'1';
    static constexpr char16_t Comune = u'2';

    QString chiavi;

    static Ordinamento letto();
    static QString descrizioneLetta(); // empty until he has chosen one
    static QString nomeDi(QChar chiave); // empty for a digit that is no key
    QString descrizione() const;
    void salva() const;
};

} // namespace Etichette
