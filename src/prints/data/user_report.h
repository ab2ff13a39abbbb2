#pragma once

// What the window of the user's reports hands back.
struct ReportUtente
{
    QString NomeFile; // without its folder; empty when none was chosen
};
