#pragma once

#include "programs/lindovar/variables.h"

// Looks at the rows of the daily protocol register as they are printed: no number may be missing, no day and no change
// may be out of line.
class ControlloRegistro
{
public:
    explicit ControlloRegistro(const Variabili &variabili) : m_variabili(variabili) { }

    void protocollo(int numero, QDate data);
    void modifica(int numero);
    void conclude(); // when the whole register is in its file

    const QString &errori() const { return m_errori; }

private:
    const Variabili &m_variabili;
    int m_atteso = -1; // no row yet
    int m_anno = 0; // of the entry before: with the next year the numbers begin again
    int m_modifiche = 0;
    QString m_errori;
};
