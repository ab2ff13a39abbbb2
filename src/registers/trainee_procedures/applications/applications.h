#pragma once

#include "core/session.h"
#include "registers/common/procedures/namesake.h"

// Applications to the register of trainees, until they are decided. One is known by its row: numbers can repeat.
namespace DomandePrat {

// Columns of praticante and of tb_domande_prat. The documents are those handed in.
struct Domanda
{
    QVariantMap persona;
    QVariantMap dati;
};

Record leggi(Database &db, qint64 riga); // with "riga"
Record leggiInAttesa(Database &db, qint64 riga); // refuses one that is already decided
// Whether an application of his waits (cd_domanda): after every change of them.
void segnaInAttesa(Database &db, int cdMatr);
// Self-certified documents are stored as those still to verify: this turns one form into the other.
void invertiAutocertificati(QVariantMap &dati);

void esigiProtocolloLibero(Database &db, const QVariantMap &dati); // columns of tb_domande_prat

std::optional<Omonimo> omonimo(Database &db, const QVariantMap &persona);

// A registration, by transfer (fl_prov) or not, or a direct admission to the exam. Returns the applicant's key.
int SalvaDomandaIscrizione(Database &db, Domanda domanda, bool accessoDiretto);
qint64 SalvaDomandaCancellazione(Database &db, int cdMatr, QVariantMap dati); // returns its row
void SalvaModificaDomanda(Database &db, qint64 riga, Domanda domanda);
// An applicant who never was anything else goes with his application; one by transfer stays without it.
void elimina(const Sessione &sessione, qint64 riga);

} // namespace DomandePrat
