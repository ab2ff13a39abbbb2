#pragma once

#include "prints/lists/list_period.h"

// The trainees by status and period ("elprat.rpt"), or grouped by their supervisors ("elpraprf.rpt").
struct ElencoPraticanti
{
    enum Ordine { PerNumero, PerCognome, PerDataIscrizione, PerProfessionista };

    QString stato; // IS, CA, PD, IN, FP; empty: all, as of today
    PeriodoLista periodo;
    Iniziali iniziali;
    Ordine ordine = PerNumero;
    bool oltreTre = false; // only the supervisors with more than three

    // The report with its rows, order and heading. Refuses without anybody.
    Report prepara(const Sessione &sessione) const;
};

// Those whose report on their traineeship is overdue ("elprsca.rpt"). Refuses without anybody.
Report ElencoDaSollecitare(const Sessione &sessione);
