#pragma once

#include "platform/reports/layout.h"

class Database;

// A section about to be printed: what its fields show, and which pictures stand in it.
class SezioneInStampa
{
public:
    SezioneInStampa(const SezioneReport &sezione, const QString &sottoreport, const std::vector<QVariant> &valori)
        : nome(sezione.nome), sottoreport(sottoreport), m_sezione(sezione), m_valori(valori)
    {
    }

    const QString &nome;
    const QString &sottoreport; // empty in the report itself

    // Both throw when the section has no such object.
    const QVariant &valore(const QString &campo) const; // as the database gives it
    void impostaImmagine(const QString &immagine, const QString &file);

    QString immagine(const OggettoReport &oggetto) const { return m_immagini.value(oggetto.nome, oggetto.contenuto); }

private:
    const OggettoReport &oggetto(const QString &nome, OggettoReport::Tipo tipo) const;

    const SezioneReport &m_sezione;
    const std::vector<QVariant> &m_valori;
    QHash<QString, QString> m_immagini;
};

// A report to print: its layout, and what the caller wants of it.
class Report
{
public:
    explicit Report(const QString &percorso) : m_layout(LayoutReport::leggi(percorso)) { }

    const LayoutReport &layout() const { return m_layout; }

    // Only these rows; the layout's own selection holds as well.
    void seleziona(const Condizione &formula) { m_selezione = formula; }
    // Only the outermost groups that this is true of: "Count({@ordine_stampa}, {@ordine_stampa}) > 3"
    void selezionaGruppi(const Condizione &formula) { m_selezioneGruppi = formula; }
    // "+{ragioniere.ds_cognome}", "-{...}", in place of the layout's order; rows stay in their groups.
    void ordina(const QStringList &campi) { m_layout.ordine = campi; }

    bool haFormula(const QString &nome) const { return m_layout.formule.contiene(nome); }
    // A value, a text in the formula language, an expression in SQL. All throw when the layout has no such formula.
    void imposta(const QString &nome, const QVariant &valore) { impostaFormula(nome, {u"?"_s, {valore}}); }
    void impostaFormula(const QString &nome, const Condizione &formula);
    void impostaSql(const QString &nome, const QString &espressione);
    void offri(const QString &nome, const QVariant &valore); // a value that a layout may do without
    // Wherever the layout joins this table it gets these rows instead, a query in brackets.
    void sostituisci(const QString &tabella, const QString &righe);

    // Called for every section before it is printed.
    std::function<void(SezioneInStampa &)> quandoStampa;

    // Reads the tables of this database and makes the pages.
    DocumentoStampa componi(Database &db) const;

private:
    void richiede(const QString &formula) const;

    LayoutReport m_layout;
    Condizione m_selezione;
    Condizione m_selezioneGruppi;
};
