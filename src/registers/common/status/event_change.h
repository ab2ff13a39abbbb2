#pragma once

#include "core/session.h"
#include "registers/common/status/history.h"

// Whoever changes a member's registrations, cancellations or suspensions does it between these two, in one transaction:
//
//   const CambioEventi cambio(sessione, cdMatr);
//   ... // rows of status_ragioniere
//   cambio.concludi();
class CambioEventi
{
public:
    CambioEventi(const Sessione &sessione, int cdMatr);

    // Writes what follows from them: his states, his seniority and his category where they change, the copies that his
    // trainees keep of his record, the mark for publication. An applicant has another key by now.
    void concludi(int nuovaChiave = 0) const;

private:
    const Sessione &m_sessione;
    const int m_cdMatr;
    const QDate m_anzianita; // before
    const QString m_sezione; // before
};
