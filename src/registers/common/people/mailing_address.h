#pragma once

#include "platform/database/database.h"

// Where a person of any class gets his post: at the other address that is marked for it, else at the one of his record
// that he has chosen, else at home. An address without a street is none.
struct IndirizzoPostale
{
    enum Tipo { Nessuno, Altro, Studio, Residenza, Domicilio, Sede };
    enum Parte { Presso, Via, Frazione, Cap, Comune, Provincia, Nazione, Tel, Tel2, Tel3, Fax, Fax2, Fax3 };

    // What some readers want different.
    struct Regola
    {
        enum Segnato { Prima, SenzaScelta, Mai };

        Segnato altro = Prima; // the marked address: before his choice, only where he has made none, or never
        Tipo senzaScelta = Residenza; // where he gets it who has made no choice, and has no marked address that counts
        QString scelta = {}; // in SQL, in the place of the choice in his record
    };

    Tipo tipo = Nessuno; // there is no such person
    QString presso; // without "c/o"
    QString via;
    QString cap;
    QString comune;
    QString provincia;

    static QString colonnaScelta(QStringView classe); // of the record; NULL where there is nothing to choose
    static IndirizzoPostale di(Database &db, const QString &classe, int chiave, const Regola &regola);
    static IndirizzoPostale di(Database &db, const QString &classe, int chiave) { return di(db, classe, chiave, {}); }
};

// The same in SQL, for a statement that reads the person's record:
//
//   const SqlPosta posta(u"C"_s);
//   db.righe(u"SELECT %1, %2 FROM ragioniere"_s.arg(posta[IndirizzoPostale::Via], posta[IndirizzoPostale::Comune]));
class SqlPosta
{
public:
    using Tipo = IndirizzoPostale::Tipo;
    using Parte = IndirizzoPostale::Parte;
    using Regola = IndirizzoPostale::Regola;

    // "riga" is what the statement calls the record, when that isn't the name of its table.
    explicit SqlPosta(const QString &classe, const Regola &regola = {}, const QString &riga = {});

    QString operator[](Parte parte) const;
    // A value for each kind of address; Null for the others.
    QString secondo(const QMap<Tipo, QString> &valori) const;
    // The same by his choice alone, whether that address is filled in or not; a choice of none stays as it is.
    QString scelto(const QMap<Tipo, QString> &valori) const;
    // Of one of his addresses, wherever he gets his post.
    QString di(Tipo tipo, Parte parte) const;

private:
    const QString m_classe;
    const Regola m_regola;
    const QString m_scelta;
    const QString m_riga;
};
