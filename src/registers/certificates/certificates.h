#pragma once

#include "letters/engine/letters.h"

// What the college certifies about a member or a trainee.
namespace Certificati {

// The person as he stands now.
struct Intestatario
{
    bool praticante = false;
    int cdMatr = 0;
    QString nominativo;
    bool elencoSpeciale = false;
    bool conStato = false; // some event is recorded for him
    QString stato; // the code that a certificate must fit
    QString motivo; // of a member's state
    QString testoStato;
    QDate dataCertificato; // of a finished traineeship, once it is stored
    QDate validita; // of that certificate

    bool tirocinioFinito() const { return praticante && stato == u"FP"; }
};
// A member as he stands on one of the registers: he may have left it for the other.
Intestatario leggi(const Sessione &sessione, bool praticante, int cdMatr, bool elencoSpeciale);

struct Tipo
{
    QString nome;
    QString modello;
    QString stato; // empty: any

    bool adatto(const Intestatario &chi) const;
};
std::vector<Tipo> tipi(Database &db, bool praticante);

// The options that the print windows share: cd_intestazione, cd_carta. A user who only looks leaves them as they are.
bool opzione(Database &db, const QString &colonna);
void ricordaOpzione(const Sessione &sessione, const QString &colonna, bool valore);
void memorizzaDataCertificato(const Sessione &sessione, int praticante);

struct Richiesta
{
    QString modello; // its name selects the wording; with stamp duty it begins with "b"
    Firma firma = Firma::Presidente;
    bool usoBollo = false;
    bool cartaLegale = false;
    bool elencoSpeciale = false; // the register that a member's certificate speaks of
};
// What the member's record holds against a certificate that fits his state; empty when nothing does.
QString riserva(Database &db, const Intestatario &chi, const QString &modello);
// Both refuse when what is to be certified is not on record.
Lettera certificatoIscritto(const Sessione &sessione, int cdMatr, const Richiesta &richiesta);
Lettera certificatoPraticante(const Sessione &sessione, const Intestatario &chi, const Richiesta &richiesta);

} // namespace Certificati
