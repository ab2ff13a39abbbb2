#pragma once

#include "registers/members/search/criteria.h"

// The search of the register: what the user asked for, and the statement that finds it.
struct RicercaAlbo
{
    enum Ordine { Cognome, Iscrizione, Anzianita };

    bool elencoSpeciale = false;
    QString stato = u"IS"_s; // IS, CA, SO, empty for all, I+S, ST past numbers, ON honorary, DP applicants
    int nrAlbo = 0; // 0 any of the college's registers
    CriteriPersona persona;
    QString settore; // "A", "A a", or "A a A b" for both
    QString nomeSettore;
    int numero = 0; // registration number
    Condizione altriCriteri; // WhereAgg: each condition begins with " AND "
    Condizione filtri; // of the grid's columns
    Ordine ordine = Cognome;
    bool discendente = false;

    bool domande() const { return stato == u"DP"; }

    // A column of the result and what stands behind it: the grid's filters use the expression.
    struct Colonna
    {
        QString nome;
        QString espressione;
    };
    std::vector<Colonna> colonne(const Sessione &sessione) const;

    Condizione istruzione(const Sessione &sessione) const;
    QVariantList trovati(const Sessione &sessione) const; // their keys
    // These members, each once, whatever search found them.
    Condizione istruzionePer(const Sessione &sessione, const QVariantList &membri) const;
    QString descrizione() const;

private:
    QString suoStato() const;
    Condizione registro() const;
    Condizione status() const;
    Condizione delSettore() const;
    Condizione delNumero(const Sessione &sessione) const;
    QString numeroSemplice(const Sessione &sessione) const;
    QString ordinamento(const Sessione &sessione) const;
};

// The sections and sectors that the edition's register can be searched by, as text and code; nothing where it has none.
std::vector<std::pair<QString, QString>> settoriRicerca(const Sessione &sessione);
