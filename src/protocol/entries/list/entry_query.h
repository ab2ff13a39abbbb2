#pragma once

#include "core/handover.h"
#include "protocol/service/parties.h"

// The rows of a register that the user may see: those of a period, or those that he searches.
namespace Protocollo {

struct Ordinamento
{
    bool perDenominazione = false;
    bool crescente = false;
};

// What is empty asks for nothing. In the texts "*" stands for anything.
struct Criteri
{
    QString riferimento;
    QString archivio;
    QString oggetto; // "||" between alternatives
    QString denominazione;
    QString codiceFiscale;
    QVariant idUo;
    Corrispondente destinazione;
    bool senzaListe = false; // not the entries that reached him as the member of a list
    QDate dal;
    QDate al;
    int annoDal = 0;
    int annoAl = 0;
    int numeroDal = 0;
    int numeroAl = 0;
    int mese = 0; // where the numbers start again each month
    QVariantList argomenti;
    QString notifica; // the user's: "S" to view, "L" viewed

    bool operator==(const Criteri &) const = default;
};

// The column "posto" of each tells the entries of a register apart.
Condizione sqlElenco(const Sessione &sessione, const Chiave &periodo, Ordinamento ordinamento = {});
// The same in the order of the numbers, with no "denominazione" for members: to name them all takes most of the time.
Condizione sqlElencoRapido(const Sessione &sessione, const Chiave &periodo, bool crescente);
Condizione sqlRicerca(const Sessione &sessione, const QString &tipo, const Criteri &criteri);
qint64 postoDi(const Chiave &chiave);

// The person or the entry that the opener wants to see; nothing when he wants the whole register.
std::optional<Criteri> criteriRichiesti(Database &db, const Passaggio &apertura);

Condizione comeModello(const QString &colonna, const QString &modello); // with "*" for anything

} // namespace Protocollo
