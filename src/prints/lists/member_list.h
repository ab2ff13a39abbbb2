#pragma once

#include "prints/lists/list_period.h"

// The members of the Ravi or of the Elenco Speciale, by status and period ("elenco.rpt").
struct ElencoIscritti
{
    enum Ordine { PerNumero, PerCognome, PerDataIscrizione };

    bool elencoSpeciale = false;
    int nrAlbo = 0; // one of several registers; 0 all
    QString stato; // IS, CA, SO; empty: all
    PeriodoLista periodo;
    Iniziali iniziali;
    Ordine ordine = PerNumero;

    // The report with its rows, order and heading, for those who also meet a further formula. Refuses without anybody.
    Report prepara(const Sessione &sessione, const QString &file = u"elenco.rpt"_s,
                   const Condizione &criterio = {}) const;

private:
    // Somebody has the status in the period; without a status, somebody is registered at all.
    bool esiste(Database &db) const;
    Condizione selezione(Database &db) const;
    QStringList campiOrdine(const Edizione &edizione) const;
    int tipo() const; // as the heading knows it
    QString registro() const;
    Condizione statoNelPeriodo() const;
};
