#pragma once

#include "platform/database/condition.h"

// The formula language of the reports, for selections, sort fields and everything a report computes:
//
//   {ragioniere.cd_stato_attuale} = 'CA' and {stato_attuale.dt_evento_al} >= date(2024,1,1)
//   If IsNull({quote_dovute.nr_ricevuta}) Then '' Else 'Ricevuta ' + ToText({quote_dovute.nr_ricevuta}, 0)
//
// A formula becomes SQL with bound values, so the database selects, sorts and computes; "?" stands for a value that the
// caller hands over. Texts compare without regard to case and to blanks at their end. Null is an empty text, a flag
// that is False, a day in the year 0. Amounts of money are whole cents, as in the tables.
class Formule
{
public:
    enum Uso {
        PerRiga, // totals stand beside each row
        PerGruppo, // a condition on whole groups
        SenzaRighe, // there are no rows: every field is Null
    };

    struct Formula
    {
        Condizione testo;
        bool sql = false; // written in SQL already
    };
    void imposta(const QString &nome, const Condizione &formula) { m_formule[nome] = {formula}; }
    void impostaSql(const QString &nome, const Condizione &sql) { m_formule[nome] = {sql, true}; }
    bool contiene(const QString &nome) const { return m_formule.contains(nome); }
    const std::map<QString, Formula> &tutte() const { return m_formule; }

    // What the rows are grouped by, from the outermost group inwards.
    void impostaGruppi(std::vector<Condizione> gruppi) { m_gruppi = std::move(gruppi); }
    const std::vector<Condizione> &gruppi() const { return m_gruppi; }

    // Throws in words that an office understands when the formula is at fault.
    Condizione sql(const Condizione &formula, Uso uso = PerRiga) const;
    // "+{table.column}" or "-{@formula}", as it stands in ORDER BY.
    Condizione sqlOrdine(const QString &campo) const;

private:
    std::map<QString, Formula> m_formule;
    std::vector<Condizione> m_gruppi;
};

// Characters that stand for what is only known while the pages are made.
namespace Segnaposto {

constexpr QChar pagina(0xE000);
constexpr QChar pagine(0xE001);
constexpr QChar riga(0xE002);
constexpr QChar rigaNelGruppo(int livello) // 0 the outermost group
{
    return QChar(char16_t(0xE003 + livello));
}
constexpr QChar ultimo(0xE0FF);

} // namespace Segnaposto
