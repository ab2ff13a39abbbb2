#include "run.h"

#include <sqlite3.h>

namespace Anni {

Corsa::Corsa(const Luogo &luogo, uint seme, const QStringList &parole)
    : m_luogo(luogo),
      m_seme(seme),
      m_parole(parole),
      m_ufficio(luogo.edizione, luogo.usi),
      m_calendario(m_ufficio, seme)
{
}

void Corsa::vivi(int mesi)
{
    for (QDate giorno = primoGiorno; giorno < QDate(primoGiorno.year(), 1, 1).addMonths(mesi);
         giorno = giorno.addDays(1)) {
        for (const Calendario::Scelta &scegli : m_calendario.giorno(giorno)) {
            const std::optional<Fatto> fatto = scegli();
            if (!fatto)
                continue;
            try {
                compi(*fatto);
            } catch (const Saltato &) {
            }
        }
        if (giorno.addDays(1).day() == 1)
            controlla(giorno);
    }
}

void Corsa::compi(const Fatto &fatto)
{
    std::map<Ufficio::Chi, size_t> mostrati;
    if (dice(u"marks")) {
        mostrati = m_ufficio.pubblicato();
        m_ufficio.togliSegni();
    }
    const int prima = sqlite3_total_changes(m_ufficio.db.maniglia());
    const QString rifiuto = m_ufficio.compi(fatto);
    m_storia.push_back(fatto);
    const QString riga = fatto.riga();
    if (dice(u"log"))
        stampa(rifiuto.isEmpty() ? riga : riga + u"  !! "_s + rifiuto);
    if (!rifiuto.isEmpty()) {
        static const QRegularExpression cifre(u"\\d+"_s);
        auto &[volte, primo] = m_rifiuti[fatto.cosa + u": "_s + QString(rifiuto).replace(cifre, u"#"_s).left(120)];
        if (volte++ == 0)
            primo = riga;
        return;
    }
    ++m_compiuti[fatto.cosa];
    if (sqlite3_total_changes(m_ufficio.db.maniglia()) == prima)
        m_ufficio.stranezze << riga + u" -> fatto, e nulla è scritto"_s;
    if (dice(u"steady")) {
        for (const Guasto &guasto : Controlli(m_ufficio).stabile())
            m_ufficio.stranezze << riga + u" -> poi una ricostruzione "_s + guasto.testo;
    }
    if (dice(u"marks")) {
        for (const auto &[classe, chiave] : m_ufficio.nonSegnati(mostrati))
            if (classe != u"P") // a trainee's record isn't marked
                m_ufficio.stranezze << riga + u" -> cambia ciò che si pubblica di "_s + m_ufficio.sigla(chiave, classe)
                                           + u", che non è segnato"_s;
    }
}

void Corsa::controlla(QDate giorno)
{
    m_ufficio.mattina(giorno);
    for (const Guasto &guasto : Controlli(m_ufficio).tutti()) {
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
    constexpr int massime = 15;
    for (const QString &stranezza : m_ufficio.stranezze.first(std::min<qsizetype>(m_ufficio.stranezze.size(), massime)))
        stampa(u"strano: "_s + stranezza);
    if (m_ufficio.stranezze.size() > massime)
        stampa(u"... e altre %1 stranezze"_s.arg(m_ufficio.stranezze.size() - massime));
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
        const Storia finAllora(m_storia.begin(), m_storia.begin() + long(caso.fatti));
        const Storia minima = riduci(m_luogo, finAllora, caso.giorno, caso.guasto);
        stampa(u"-- %1, al %2:"_s.arg(controllo, iso(caso.giorno)));
        for (const Fatto &fatto : minima)
            stampa(u"   "_s + fatto.riga());
        for (const Guasto &guasto : racconta(m_luogo, minima, caso.giorno).guasti)
            stampa(u"   => %1 %2: %3"_s.arg(guasto.controllo, guasto.chi, guasto.testo));
    }
}

} // namespace Anni
