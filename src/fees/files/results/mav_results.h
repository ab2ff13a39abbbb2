#pragma once

#include "fees/files/results/mav_reader.h"

// The bank's results in a work table, each with its due and its state. Nothing here writes to the register.
namespace Quote {

// Drops the work tables of earlier readings and makes tmpStatoMav, the states' texts.
void CreaStatiMav(const Sessione &sessione);
QString nuovaTabellaMav(QDateTime adesso); // only its name

// Makes the table and fills it. After an error it holds what was read until then, without states; after a stop,
// nothing.
void LeggiFileMav(const Sessione &sessione, const QString &percorso, const QString &tabella);

// The dispositions with a known causal code, each led by Esito and StatoDisposizione.
QString sqlEsitiMav(const QString &tabella);

// A line for each causal code, then for each state; that of the updatable ones includes those that give a credit.
// Its columns: testo, conteggio, pagato, debito, differenza, commissioni.
QString sqlRiepiloghiMav(const QString &tabella);

// Dispositions that would be recorded although tb_causali_mav lacks their code, so that no list shows them.
struct CausaleIgnota
{
    QVariant codice; // Null where the file gives none
    int disposizioni = 0;
    Euro importo;
};
std::vector<CausaleIgnota> causaliIgnote(Database &db, const QString &tabella);
void escludiCausale(Database &db, const QString &tabella, const QVariant &codice);

// Over a disposition m and its due d: the payment is recorded already, from this file.
extern const QString sqlMavGiaInserita;
// The dispositions of a table whose payment is there already, typed by hand or from another file.
QString sqlMavPagateAltrove(const QString &tabella);

} // namespace Quote
