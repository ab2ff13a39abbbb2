#pragma once

// What a message calls a field: its accessible name, else its label; may be empty.
QString nomeDi(const QWidget *campo);
