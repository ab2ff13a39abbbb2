#pragma once

#include "fees/generation/yearly/run.h"

namespace Quote {

// A member, trainee or company, with all that a fee can depend on.
struct Contribuente
{
    int cdMatr = 0;
    QString nome;
    QString numero;
    QDate nascita;
    QDate iscrizione;
    QDate primaIscrizione;
    QDate anzianita;
    QDate finePratica;
    QString valoreChiave; // his court, section, fund state or category, whichever the set splits by; empty when unknown
    QString tipoPagamento; // his own
    QString codiceContribuente;
    bool quotaRidotta = false;
    bool perPosta = false; // his correspondence goes by post or fax
    int annoAbilitazione = 0;
    int annoLaurea = 0;
};

// Who owes a year's fee is settled on its first day, or today once it has begun.
QDate giornoDelleQuote(const Sessione &sessione, int anno);
// Of members: not who died before the year. He stays registered until the council decides his cancellation.
QString sqlVivi(int anno);

// Those whom a run is for; refuses when there is nobody.
std::vector<Contribuente> leggiContribuenti(const Sessione &sessione, const Emissione &emissione);
// The names of those whom the run passes over because they are suspended.
QStringList sospesiEsclusi(const Sessione &sessione, Emissione emissione,
                           const std::vector<Contribuente> &contribuenti);
// These members alone, on whichever register they are.
std::vector<Contribuente> leggiIscritti(const Sessione &sessione, const Emissione &emissione, const QSet<int> &chi);

// What to tell the user when there is no registered trainee or company at all; else empty.
QString nessunIscritto(Database &db, Soggetti soggetti);

} // namespace Quote
