/*
 * Finds the templates that suit a search by trying file name prefixes from the most exact to the
 * most general, and keeps the first of each readable name.
 */
#include "letters/multiple/merge_templates.h"

#include "letters/engine/letter_templates.h"

namespace StampeMultiple {

namespace {

QStringList inizi(const Ricerca &ricerca)
{
    if (ricerca.modo == Ricerca::SuAlbo)
        return {u"X_"_s};
    const QString modo = ricerca.modo == Ricerca::Presentate ? u"P_"_s : u"D_"_s;
    if (ricerca.tipo == Ricerca::Tutti)
        return {modo + u"XX_"_s, u"X_XX_"_s};
    const QString tipo = modo + ricerca.codiceTipo() + u'_';
    return {tipo + ricerca.codiceMotivo() + u'_', tipo + u"XX_"_s, modo + u"XX_XX_"_s, u"X_XX_XX_"_s};
}

} // namespace

std::vector<Modello> modelliPer(const Sessione &sessione, const Ricerca &ricerca)
{
    std::vector<Modello> modelli;
    QStringList nomi;
    for (const QString &inizio : inizi(ricerca)) {
        const QString prefisso = (ricerca.praticanti() ? u"PU_"_s : u"SU_"_s) + inizio;
        for (const QString &resto : ModelliLettera::elenco(sessione, prefisso)) {
            const Modello modello{prefisso + resto + u".doc"_s};
            // SU_D_CA_RI_L_ is 13 characters, so a name no longer than that leaves nothing for the
            // user to read. The length is tested before modo() looks at position 11. Mode D marks
            // the wrappers of catalogues, which are not for choosing.
            if (prefisso.size() + resto.size() <= 13 || modello.modo() == u'D'
                || nomi.contains(modello.nome(), Qt::CaseInsensitive))
                continue;
            nomi << modello.nome();
            modelli.push_back(modello);
        }
    }
    return modelli;
}

} // namespace StampeMultiple
