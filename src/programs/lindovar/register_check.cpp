/*
 * Checks the register row by row and collects messages instead of stopping at the first error. The
 * two row methods keep running counters, which conclude compares with ProtFin and NumRec, so it
 * has to come after the last row.
 */
#include "programs/lindovar/register_check.h"

void ControlloRegistro::protocollo(int numero, QDate data)
{
    if (numero <= 0) { // a period without entries has one row without a number
        m_atteso = 0;
        return;
    }
    const bool annoNuovo = std::exchange(m_anno, data.year()) < data.year() && numero == 1;
    // The first row must carry ProtIni. After number 57 of 2023, a number 1 dated 2024 is expected
    // as 1; any other row is expected as 58.
    m_atteso = m_atteso == -1 ? m_variabili.ProtIni : annoNuovo ? 1 : m_atteso + 1;
    if (m_atteso != numero)
        m_errori += u"Protocollo nr. %1 non in sequenza\r\n"_s.arg(m_atteso);
    if (data < m_variabili.DataRegIni || data > m_variabili.DataRegFin)
        m_errori += u"Data del Protocollo nr. %1 non in sequenza\r\n"_s.arg(m_atteso);
}

void ControlloRegistro::modifica(int numero)
{
    if (numero > 0 && ++m_modifiche != numero)
        m_errori += u"Modifiche Protocollo %1 non in sequenza\r\n"_s.arg(m_modifiche);
}

void ControlloRegistro::conclude()
{
    if (m_atteso == -1 || m_atteso != m_variabili.ProtFin) {
        m_errori += u"Errore sul controllo del Protocollo\r\n[Progr]=%1  [ProtFin]=%2\r\n"_s.arg(m_atteso).arg(
            m_variabili.ProtFin);
    }
    if (m_modifiche != m_variabili.NumRec) {
        m_errori += u"Errore sul controllo dei Protocolli modificati\r\n[Progr]=%1  [Parametro NumRec]=%2\r\n"_s
                        .arg(m_modifiche)
                        .arg(m_variabili.NumRec);
    }
}
