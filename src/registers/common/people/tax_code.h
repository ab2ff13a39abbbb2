#pragma once

class Database;

// The Italian tax code by its published rules, and the check digit of the VAT number.
namespace CodiceFiscale {

struct Persona
{
    QString cognome;
    QString nome;
    QString sesso; // M or F
    QDate nascita;
    QString comune; // of birth
    QString provincia;
    QString stato;
};

// An empty text, a VAT number of eleven digits, or a tax code whose control letter is right.
bool valido(const QString &codice);
bool partitaIvaValida(const QString &numero);

// What is wrong with a person's code as it was typed; empty when nothing is.
QString errore(const QString &codice, const QString &cognome, const QString &nome);

// The code of the place of birth: of the municipality that was valid on that day, or of the foreign state; empty when
// neither is known.
QString codiceLuogo(Database &db, const Persona &persona);
inline QString codiceLuogo(const QString &codiceFiscale)
{
    return codiceFiscale.mid(11, 4);
}

// Throws when data are missing or a name has no letters.
QString calcola(const Persona &persona, const QString &codiceLuogo);

// Persons who would have the same code get letters in place of digits; this puts the digits back, control letter too.
QString senzaOmocodia(const QString &codice);

struct DatiNascita
{
    QString comune; // the state for those born abroad
    QString provincia; // EE abroad
    QString stato;
    QDate data;
    QString sesso;
};
// What a valid code says about its owner. Of the two possible centuries the one that makes him an adult today.
DatiNascita datiNascita(Database &db, const QString &codice, QDate oggi);

} // namespace CodiceFiscale
