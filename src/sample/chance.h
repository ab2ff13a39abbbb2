#pragma once

// The dice of the sample. They fall the same way at every run, so that a picture or a measurement can be repeated.
class Caso
{
public:
    explicit Caso(quint32 seme) : m_dadi(seme) { }

    int tra(int minimo, int massimo) { return int(m_dadi.bounded(minimo, massimo + 1)); } // both included
    bool ogni(int quante) { return m_dadi.bounded(quante) == 0; } // true once in so many times
    bool percento(int parte) { return m_dadi.bounded(100) < parte; }
    QDate tra(QDate inizio, QDate fine)
    {
        return inizio.addDays(tra(0, int(std::max<qint64>(0, inizio.daysTo(fine)))));
    }
    template<class Elenco> const auto &uno(const Elenco &elenco)
    {
        return elenco[m_dadi.bounded(int(std::size(elenco)))];
    }
    template<class Elenco> void mescola(Elenco &elenco)
    {
        for (int i = int(std::size(elenco)) - 1; i > 0; --i)
            std::swap(elenco[i], elenco[tra(0, i)]);
    }

private:
    QRandomGenerator m_dadi;
};
