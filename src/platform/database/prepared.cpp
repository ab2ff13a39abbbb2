/*
 * Keeps prepared statements for reuse under the text of their query. prendi looks for the shelf of
 * a text, takes a free statement from it or has the connection prepare a new one, and hands it out
 * with a deleter that stops it and puts it back. That deleter shares ownership of the shelf, so a
 * statement still in use when svuota runs can come back, and goes with its shelf.
 */
#include "platform/database/prepared.h"

namespace {

constexpr size_t testiDiversi = 300;

// Only these are worth keeping.
bool riutilizzabile(QStringView sql)
{
    const QStringView inizio = sql.trimmed().left(6);
    return std::ranges::any_of(
        std::array{u"SELECT", u"INSERT", u"UPDATE", u"DELETE", u"REPLAC", u"WITH"},
        [inizio](const char16_t *parola) { return inizio.startsWith(parola, Qt::CaseInsensitive); });
}

} // namespace

void IstruzioniPronte::Riponi::operator()(Istruzione *istruzione) const
{
    std::unique_ptr<Istruzione> tornata(istruzione);
    tornata->ferma();
    if (scaffale)
        scaffale->libere.push_back(std::move(tornata));
}

IstruzioniPronte::Presa IstruzioniPronte::prendi(Connessione &connessione, const QString &sql)
{
    // A text that stands in the code keeps its place in memory: most queries are found without reading theirs.
    std::shared_ptr<Scaffale> &recente = m_recenti[(quintptr(sql.constData()) / 16) % m_recenti.size()];
    // Address and length are enough: the shelf's copy of the QString shares the buffer and keeps
    // it alive, so no other text can come to stand there meanwhile.
    if (!recente || recente->sql.constData() != sql.constData() || recente->sql.size() != sql.size()) {
        // The empty deleter has no shelf, so such a statement is destroyed on its return.
        if (!m_scaffali.contains(sql) && !riutilizzabile(sql))
            return Presa(connessione.prepara(sql).release(), Riponi{});
        recente = scaffale(sql);
    }
    Riponi riponi{recente};
    if (recente->libere.empty())
        return Presa(connessione.prepara(sql).release(), std::move(riponi));
    Istruzione *libera = recente->libere.back().release();
    recente->libere.pop_back();
    return Presa(libera, std::move(riponi));
}

const std::shared_ptr<IstruzioniPronte::Scaffale> &IstruzioniPronte::scaffale(const QString &sql)
{
    if (const auto trovato = m_scaffali.find(sql); trovato != m_scaffali.end())
        return trovato->second;
    if (m_scaffali.size() >= testiDiversi)
        svuota();
    return m_scaffali.emplace(sql, std::make_shared<Scaffale>(Scaffale{sql, {}})).first->second;
}

void IstruzioniPronte::svuota()
{
    m_scaffali.clear();
    m_recenti.fill({});
}
