/*
 * Lives through the office's days one by one, keeps the story of the facts done, and tells what
 * went wrong. vivi takes facts from the calendar and passes them to compi, which counts successes
 * and refusals and hands failures to annota. riferisci prints the totals, and raccontaGuasti cuts
 * the story at each failure and replays a reduced one, so both are of use only after vivi.
 */
#include "run.h"

namespace Anni {

Corsa::Corsa(const Luogo &luogo, uint seme, bool diario)
    : m_luogo(luogo),
      m_seme(seme),
      m_diario(diario),
      m_ufficio(luogo.edizione, luogo.usi),
      m_calendario(m_ufficio, seme)
{
}

void Corsa::vivi(int mesi)
{
    // The end counts from 1 January of the first year and is left out: 12 months stop at 31
    // December, even if primoGiorno falls later than January.
    for (QDate giorno = primoGiorno; giorno < QDate(primoGiorno.year(), 1, 1).addMonths(mesi);
         giorno = giorno.addDays(1)) {
        for (const Calendario::Scelta &scegli : m_calendario.giorno(giorno)) {
            // Each choice is made only when its turn comes, so it can see what the day's earlier
            // facts have done.
            std::optional<Fatto> fatto = scegli();
            if (!fatto)
                continue;
            m_calendario.disturba(*fatto);
            try {
                compi(*fatto);
            } catch (const Saltato &) {
            }
        }
        // True on the last day of a month, when tomorrow is the 1st; the full checks run only
        // then.
        if (giorno.addDays(1).day() == 1) {
            m_ufficio.mattina(giorno);
            annota(Controlli(m_ufficio).tutti(), giorno);
        }
    }
}

void Corsa::compi(const Fatto &fatto)
{
    const QString rifiuto = Anni::compi(m_ufficio, fatto);
    // A skipped fact leaves by exception before this line, so the story holds facts done or
    // refused, but none skipped.
    m_storia.push_back(fatto);
    const QString riga = fatto.riga();
    if (m_diario)
        stampa(rifiuto.isEmpty() ? riga : riga + u"  !! "_s + rifiuto);
    if (rifiuto.isEmpty()) {
        ++m_compiuti[fatto.cosa];
    } else {
        static const QRegularExpression cifre(u"\\d+"_s);
        // Digits become # so that refusals differing only in their numbers are counted together:
        // "12" and "345" both give "#". The first fact refused is kept as the example.
        auto &[volte, primo] = m_rifiuti[fatto.cosa + u": "_s + QString(rifiuto).replace(cifre, u"#"_s).left(120)];
        if (volte++ == 0)
            primo = riga;
    }
    annota(std::exchange(m_ufficio.guasti, {}), fatto.giorno);
}

void Corsa::annota(const Guasti &guasti, QDate giorno)
{
    for (const Guasto &guasto : guasti) {
        // The first case of each check is kept with its day and the length of the story so far,
        // which already includes the fact just done. Later cases only raise the count.
        const auto [trovato, nuovo] = m_trovati.try_emplace(guasto.controllo, Trovato{guasto, giorno, m_storia.size()});
        if (!nuovo)
            ++trovato->second.volte;
    }
}

void Corsa::riferisci() const
{
    stampa(u"== %1, seme %2: %3 fatti, %4 persone"_s.arg(m_luogo.edizione)
               .arg(m_seme)
               .arg(m_storia.size())
               .arg(m_ufficio.taccuino.persone.size()));
    QStringList conti;
    for (const auto &[cosa, volte] : m_compiuti.asKeyValueRange())
        conti << cosa + u' ' + QString::number(volte);
    stampa(u"compiuti: "_s + conti.join(u", "_s));
    for (const auto &[rifiuto, casi] : m_rifiuti.asKeyValueRange())
        stampa(u"rifiutato %1 x %2   (%3)"_s.arg(casi.first).arg(rifiuto, casi.second));
    for (const auto &[controllo, caso] : m_trovati)
        stampa(u"GUASTO %1 (%2 volte, dal %3) %4: %5"_s.arg(controllo)
                   .arg(caso.volte)
                   .arg(iso(caso.giorno), caso.guasto.chi, caso.guasto.testo));
}

void Corsa::raccontaGuasti(const QStringList &soltanto) const
{
    for (const auto &[controllo, caso] : m_trovati) {
        if (!soltanto.isEmpty() && !soltanto.contains(controllo))
            continue;
        // Cuts the story after the last fact known when the failure first appeared; what came
        // later cannot have caused it.
        const Storia finAllora(m_storia.begin(), m_storia.begin() + long(caso.fatti));
        const Storia minima = riduci(m_luogo, finAllora, caso.giorno, caso.guasto);
        stampa(u"-- %1, al %2:"_s.arg(controllo, iso(caso.giorno)));
        constexpr size_t massimi = 25;
        for (const Fatto &fatto : std::span(minima).first(std::min(minima.size(), massimi)))
            stampa(u"   "_s + fatto.riga());
        // At most 25 facts are printed: of 30, the last line says 5 more.
        if (minima.size() > massimi)
            stampa(u"   ... e altri %1"_s.arg(minima.size() - massimi));
        // The reduced story is lived again, so the failures printed are those it brings about by
        // itself.
        for (const Guasto &guasto : racconta(m_luogo, minima, caso.giorno).guasti)
            stampa(u"   => %1 %2: %3"_s.arg(guasto.controllo, guasto.chi, guasto.testo));
    }
}

} // namespace Anni
