#pragma once

// What is typed on entering a box replaces what it shows: a click into "0,00" and a 70 must not make 700,00.
void scegliTuttoEntrando(QLineEdit *campo);
