// A story is a list of deeds, one a line: "2023-03-12 suspend M12 until=2023-05-30". Lines can be taken out, and the
// rest still makes sense: whoever was never entered is passed over.
#pragma once

namespace Anni {

struct Fatto
{
    QDate giorno;
    QString cosa;
    QString chi = u"-"_s; // M12 a member, T3 a trainee, S1 a practice or company, G2 a group
    QMap<QString, QString> con = {};

    QString testo(const QString &nome, const QString &altrimenti = {}) const { return con.value(nome, altrimenti); }
    int numero(const QString &nome) const { return con.value(nome).toInt(); }
    QDate data(const QString &nome) const { return QDate::fromString(con.value(nome), Qt::ISODate); }

    QString riga() const;
    static Fatto leggi(const QString &riga);
};
using Storia = std::vector<Fatto>;

inline const QDate primoGiorno{2021, 1, 4}; // on which every office opens

inline QString iso(QDate giorno)
{
    return giorno.toString(Qt::ISODate);
}

struct Guasto
{
    QString controllo; // the name of the check, or the deed: one story is told for each
    QString chi;
    QString testo;
};
using Guasti = std::vector<Guasto>;

} // namespace Anni
