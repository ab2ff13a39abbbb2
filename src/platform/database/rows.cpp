/*
 * Finds columns by name and copies a row out of its running query. Colonne sorts positions instead
 * of the names themselves, so cerca can search by halves while the names stay in the order of the
 * result.
 */
#include "platform/database/rows.h"

#include "platform/database/errors.h"
#include "platform/database/statement.h"

namespace {

int confronta(QStringView a, QStringView b)
{
    return a.compare(b, Qt::CaseInsensitive);
}

} // namespace

// The extra place in m_seguente is for a result without columns: posizione reads place 0 before it
// knows whether the name exists.
Colonne::Colonne(const QStringList &nomi, bool importiInEuro)
    : m_nomi(nomi), m_importiInEuro(importiInEuro), m_ordine(size_t(nomi.size())), m_seguente(size_t(nomi.size()) + 1)
{
    std::iota(m_ordine.begin(), m_ordine.end(), 0);
    // Stable, so of two columns with the same name the first is found: Id, Nome, ID are sorted as
    // 0, 2, 1, and "id" gives 0.
    std::ranges::stable_sort(m_ordine, [this](int a, int b) { return confronta(m_nomi[a], m_nomi[b]) < 0; });
}

int Colonne::cerca(QStringView nome) const
{
    const auto trovata = std::ranges::lower_bound(
        m_ordine, nome, [](QStringView a, QStringView b) { return confronta(a, b) < 0; },
        [this](int i) { return QStringView(m_nomi[i]); });
    return trovata != m_ordine.end() && confronta(m_nomi[*trovata], nome) == 0 ? *trovata : -1;
}

int Colonne::cercaOLancia(QStringView nome) const
{
    const int trovata = cerca(nome);
    if (trovata < 0)
        throw ErroreDatabase(3265, u"Elemento non trovato in questa raccolta: "_s + nome.toString());
    return trovata;
}

Record::Record(const Riga &riga) : m_colonne(riga.forma())
{
    const qsizetype quante = m_colonne->nomi().size();
    m_valori.reserve(quante);
    for (int i = 0; i < quante; ++i)
        m_valori << riga.leggi(i);
}
