#pragma once

#include "platform/values/euro.h"

// The names of a result's columns, found without regard to case.
class Colonne
{
public:
    Colonne() = default;
    explicit Colonne(const QSqlRecord &forma);

    int posizione(QStringView nome) const; // throws when there is none
    bool contiene(QStringView nome) const { return cerca(nome) >= 0; }
    const QStringList &nomi() const { return m_nomi; }

private:
    int cerca(QStringView nome) const;

    QStringList m_nomi;
    std::vector<int> m_ordine; // positions, sorted by name
};

// Typed reading of one row, by column name or by position. Null reads as empty text, 0, False.
template<class Riga> class LetturaRiga
{
public:
    template<class C> bool nullo(C colonna) const { return valore(colonna).isNull(); }
    template<class C> QString testo(C colonna) const { return valore(colonna).toString(); }
    template<class C> int intero(C colonna) const { return valore(colonna).toInt(); }
    template<class C> qint64 lungo(C colonna) const { return valore(colonna).toLongLong(); }
    template<class C> double reale(C colonna) const { return valore(colonna).toDouble(); }
    template<class C> bool vero(C colonna) const { return valore(colonna).toInt() != 0; }
    template<class C> Euro euro(C colonna) const { return Euro::daCentesimi(valore(colonna).toLongLong()); }
    template<class C> QDate data(C colonna) const
    {
        return QDate::fromString(QStringView(testo(colonna)).left(10), Qt::ISODate);
    }
    template<class C> QDateTime dataOra(C colonna) const { return QDateTime::fromString(testo(colonna), Qt::ISODate); }

    QVariant valore(int posizione) const { return riga().leggi(posizione); }
    QVariant valore(QStringView nome) const { return riga().leggi(riga().colonne().posizione(nome)); }
    bool contiene(QStringView nome) const { return riga().colonne().contiene(nome); }

private:
    const Riga &riga() const { return static_cast<const Riga &>(*this); }
};

// The current row of a running query.
class Riga : public LetturaRiga<Riga>
{
public:
    Riga(const QSqlQuery &query, const Colonne &colonne) : m_query(query), m_colonne(colonne) { }

    QVariant leggi(int posizione) const { return m_query.value(posizione); }
    const Colonne &colonne() const { return m_colonne; }

private:
    const QSqlQuery &m_query;
    const Colonne &m_colonne;
};

// A row that outlives its query.
class Record : public LetturaRiga<Record>
{
public:
    Record() = default;
    explicit Record(const Riga &riga);

    QVariant leggi(int posizione) const { return m_valori.at(posizione); }
    const Colonne &colonne() const { return *m_colonne; }
    const QVariantList &valori() const { return m_valori; }
    void imposta(QStringView nome, const QVariant &valore) { m_valori[m_colonne->posizione(nome)] = valore; }

private:
    std::shared_ptr<const Colonne> m_colonne = std::make_shared<const Colonne>();
    QVariantList m_valori;
};
