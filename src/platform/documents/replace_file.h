#pragma once

// Copies a finished file beside the target, which it then replaces: nobody ever meets half a file.
void sostituisciFile(const QString &da, const QString &a);
