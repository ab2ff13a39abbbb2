#pragma once

// What windows remember of a workstation goes into this folder. Its scanners are SANE's two make-believe ones: a feeder
// gives ten pages.
void preparaPostazione(const QString &cartella);
