#pragma once

#include "platform/values/euro.h"

#include <atomic>

// The names of a result's columns, found without regard to case.
class Colonne
{
public:
    Colonne() : Colonne(QStringList()) { }
    explicit Colonne(const QStringList &nomi, bool importiInEuro = false);

    int posizione(QStringView nome) const // throws when there is none
    {
        // Row after row is read in the same order, so the column is mostly the one that followed the last time.
        std::atomic_int &attesa = m_seguente[size_t(m_ultima.load(std::memory_order_relaxed))];
        int trovata = attesa.load(std::memory_order_relaxed);
        if (trovata >= m_nomi.size() || m_nomi[trovata] != nome) {
            trovata = cercaOLancia(nome);
            attesa.store(trovata, std::memory_order_relaxed);
        }
        m_ultima.store(trovata, std::memory_order_relaxed);
        return trovata;
    }
    bool contiene(QStringView nome) const { return cerca(nome) >= 0; }
    const QStringList &nomi() const { return m_nomi; }
    bool importiInEuro() const { return m_importiInEuro; } // else in cents

private:
    int cerca(QStringView nome) const;
    int cercaOLancia(QStringView nome) const;

    QStringList m_nomi;
    bool m_importiInEuro;
    std::vector<int> m_ordine; // positions, sorted by name
    mutable std::vector<std::atomic_int> m_seguente; // after each column, the one that was asked for next
    mutable std::atomic_int m_ultima = 0;
};

// Typed reading of one row, by column name or by position. Null reads as empty text, 0, False.
template<class Riga> class LetturaRiga
{
public:
    template<class C> QVariant valore(const C &colonna) const { return riga().leggi(posizione(colonna)); }
    template<class C> bool nullo(const C &colonna) const { return valore(colonna).isNull(); }
    template<class C> QString testo(const C &colonna) const { return riga().leggiTesto(posizione(colonna)); }
    template<class C> int intero(const C &colonna) const { return int(lungo(colonna)); }
    template<class C> qint64 lungo(const C &colonna) const { return riga().leggiIntero(posizione(colonna)); }
    template<class C> double reale(const C &colonna) const { return valore(colonna).toDouble(); }
    template<class C> bool vero(const C &colonna) const { return lungo(colonna) != 0; }
    template<class C> Euro euro(const C &colonna) const
    {
        return riga().importiInEuro() ? Euro::arrotonda(reale(colonna)) : Euro::daCentesimi(lungo(colonna));
    }
    template<class C> QDate data(const C &colonna) const
    {
        return QDate::fromString(QStringView(testo(colonna)).left(10), Qt::ISODate);
    }
    template<class C> QDateTime dataOra(const C &colonna) const
    {
        return QDateTime::fromString(testo(colonna), Qt::ISODate);
    }

    bool contiene(QStringView nome) const { return riga().colonne().contiene(nome); }

private:
    const Riga &riga() const { return static_cast<const Riga &>(*this); }
    int posizione(int numero) const { return numero; }
    int posizione(QStringView nome) const { return riga().cerca(nome); }
};

class Istruzione;

// The current row of a running query. Its values are read from the engine only when asked for.
class Riga : public LetturaRiga<Riga>
{
public:
    explicit Riga(Istruzione &istruzione) : m_istruzione(istruzione) { }

    QVariant leggi(int posizione) const;
    QString leggiTesto(int posizione) const;
    qint64 leggiIntero(int posizione) const;
    bool importiInEuro() const;
    int cerca(QStringView nome) const;
    const Colonne &colonne() const { return *forma(); }
    std::shared_ptr<const Colonne> forma() const;

private:
    Istruzione &m_istruzione;
};

// A row that outlives its query.
class Record : public LetturaRiga<Record>
{
public:
    Record() = default;
    explicit Record(const Riga &riga);

    QVariant leggi(int posizione) const { return m_valori.at(posizione); }
    QString leggiTesto(int posizione) const { return m_valori.at(posizione).toString(); }
    qint64 leggiIntero(int posizione) const { return m_valori.at(posizione).toLongLong(); }
    bool importiInEuro() const { return m_colonne->importiInEuro(); }
    int cerca(QStringView nome) const { return m_colonne->posizione(nome); }
    const Colonne &colonne() const { return *m_colonne; }
    const QVariantList &valori() const { return m_valori; }
    void imposta(QStringView nome, const QVariant &valore) { m_valori[m_colonne->posizione(nome)] = valore; }

private:
    std::shared_ptr<const Colonne> m_colonne = std::make_shared<const Colonne>();
    QVariantList m_valori;
};
