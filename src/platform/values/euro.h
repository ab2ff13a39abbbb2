#pragma once

// An amount of money, exact to the cent.
class Euro
{
public:
    constexpr Euro() = default;
    static constexpr Euro daCentesimi(qint64 centesimi) { return Euro(centesimi); }
    // Half a cent rounds up, as the fees have always been computed.
    static Euro arrotonda(double importo) { return Euro(qint64(std::floor(importo * 100 + 0.5 + 1e-7))); }
    // Reads what people type ("1.234,50", "€ 12", "12.5"); nothing when it is no amount.
    static std::optional<Euro> daTesto(QStringView testo);
    static Euro daLire(double lire) { return arrotonda(lire / 1936.27); }

    constexpr qint64 centesimi() const { return m_centesimi; }
    constexpr double importo() const { return double(m_centesimi) / 100; }

    // "1.234,50"
    QString testo() const;
    // "€ 1.234,50"
    QString conSimbolo() const { return u"€ "_s + testo(); }

    constexpr Euro operator-() const { return Euro(-m_centesimi); }
    constexpr Euro &operator+=(Euro altro)
    {
        m_centesimi += altro.m_centesimi;
        return *this;
    }
    constexpr Euro &operator-=(Euro altro)
    {
        m_centesimi -= altro.m_centesimi;
        return *this;
    }
    friend constexpr Euro operator+(Euro a, Euro b) { return a += b; }
    friend constexpr Euro operator-(Euro a, Euro b) { return a -= b; }
    friend constexpr Euro operator*(Euro a, qint64 volte) { return Euro(a.m_centesimi * volte); }
    constexpr auto operator<=>(const Euro &) const = default;

private:
    explicit constexpr Euro(qint64 centesimi) : m_centesimi(centesimi) { }

    qint64 m_centesimi = 0;
};

Q_DECLARE_METATYPE(Euro)
