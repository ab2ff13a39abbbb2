#pragma once

// What an unloaded table is made of: columns, each saying where its value comes from.
namespace Scarico {

enum class Tipo { Testo, Intero, Data, Spunta };

// Rows that belong to persons. Columns of the same origin are read together, in one ordered pass.
struct Origine
{
    QString da; // tables and joins; empty for the person's own row. The keys being read stand in "scelti"
    QString chiave; // whose row it is
    QString ordine = {};
    QString dove = u"1"_s;

    bool operator==(const Origine &) const = default;
};

struct Dato
{
    enum Raccolta { UltimaRiga, PrimoValore, Elenco }; // the last two pass over Nulls
    using Ritocco = std::function<QVariant(int chiave, const QVariant &letto)>;

    QString nome;
    Tipo tipo = Tipo::Testo;
    QString valore; // in SQL
    QVariantList parametri = {};
    Origine origine = {};
    Raccolta raccolta = UltimaRiga;
    QString separatore = {};
    QString spunte = {}; // in SQL: each of its values in the register adds a Yes/No column at the table's end
    Ritocco ritocco = {}; // for what SQL can't say; no query runs meanwhile

    Dato da(const Origine &altra, Raccolta come = UltimaRiga) const;
    Dato conSpunte(QStringView espressione) const;
    Dato poi(const Ritocco &finale) const;
};
using Dati = QList<Dato>;

Dato testo(QStringView nome, QStringView valore = u"NULL");
Dato intero(QStringView nome, QStringView valore = u"NULL");
Dato data(QStringView nome, QStringView valore);
Dato spunta(QStringView nome, QStringView valore);
Dato siNo(QStringView nome, QStringView condizione); // the texts "Si" and "No"
Dato dataScritta(QStringView nome, QStringView valore); // the text dd/mm/yyyy
Dato elenco(QStringView nome, const Origine &origine, QStringView voce, QStringView separatore = u"; ");

// Expressions that are never Null, so that what is missing drops out of an entry and the rest stays.
QString oVuoto(QStringView valore);
QString conEtichetta(QStringView prima, QStringView valore, QStringView dopo = {}); // empty without a value
// What a code table says of a code; Null, or the code itself, when it doesn't hold it.
QString descrizione(QStringView codice, QStringView tabella, QStringView chiave, QStringView colonna);
QString descrizioneOCodice(QStringView codice, QStringView tabella, QStringView chiave, QStringView colonna);

} // namespace Scarico
