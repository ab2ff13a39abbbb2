#pragma once

#include "platform/database/database.h"

// A column of a print query. Its name is what templates and layouts know it by.
struct CampoStampa
{
    CampoStampa(QStringView nome, QStringView valore) : nome(nome.toString()), valore(valore.toString()) { }
    CampoStampa(QStringView colonna) : CampoStampa(colonna, identificatore(colonna.toString())) { }

    QString nome;
    QString valore; // in SQL
};
using CampiStampa = QList<CampoStampa>;

// A query with at most one row for each person, whose key is the column cd_matr. Making one reads and writes nothing:
//
//   const Condizione suo = Stampe::SQLIndProf().di(cdMatr);
//   lettera.InserisciFormFieldDaSQL(suo.testo, 1, suo.valori);
struct QueryStampa
{
    QString nome; // as it is stored: qIndProf
    CampiStampa campi; // the key first
    QString da; // the tables and their joins
    QString dove = u"1"_s;

    QString sql() const; // for everybody
    Condizione di(int cdMatr) const;
    std::optional<Record> riga(Database &db, int cdMatr) const;
    // Stores it for everybody under its name, so that other statements and the layouts can join it.
    void registra(Database &db) const;
};

// Expressions that print queries share. A Null makes each of them Null, unless it says otherwise.
namespace Espressioni {

QString giorno(QStringView data); // 09/03/2024
QString giornoConMese(QStringView data); // 09-mar-2024
QString anno(QStringView data); // empty without a date
// The day that a free text holds, typed or as the database writes it; Null for a year alone or anything else.
QString dataInTesto(QStringView testo);
// The parts that are there, with a separator between them; Null when there is none.
QString unite(const QStringList &parti, QStringView separatore);
// "VIA ROMA 1 - 40100 BOLOGNA (BO)"
QString recapito(QStringView via, QStringView cap, QStringView comune, QStringView provincia);
// The values of a query's only column, called voce, as one text.
QString elenco(QStringView sql, QStringView separatore = u", ");
// The text of a code that counts from 0 or from another first one.
QString perCodice(QStringView codice, const QStringList &testi, int primo = 0);
// A text of the program in a stored query, which takes no bound values.
QString letterale(QStringView testo);

} // namespace Espressioni
