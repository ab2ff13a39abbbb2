#pragma once

#include "core/session.h"
#include "platform/reports/report.h"

// The days a register list is about. With only one of them given, the list runs up to it.
struct PeriodoLista
{
    QDate dal;
    QDate al;

    bool valido() const { return dal.isValid() || al.isValid(); }
    // " and {ragioniere.dt_iscrizione} >= ? and ..." in the formula language of the reports.
    Condizione formula(const QString &campo) const;

    // The heading of a list: into the register's one row for it, and into the report itself, since another workstation
    // may print meanwhile. Without a kind that column stays as it is.
    void scriviTestata(Database &db, Report &report, std::optional<int> tipo = {}) const;

private:
    QVariantMap testata(std::optional<int> tipo) const;
};

// The first letters of the surnames on a list; either may be missing.
struct Iniziali
{
    QString dalla;
    QString alla;

    Condizione formula(const QString &cognome) const;
};
