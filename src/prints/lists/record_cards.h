#pragma once

#include "core/session.h"
#include "platform/reports/report.h"

// One person's data with the history of his status, by his record key.
Report schedaIscritto(const Sessione &sessione, int cdMatr); // "rstatus.rpt"
Report schedaPraticante(const Sessione &sessione, int cdMatr); // "pstatus.rpt"
