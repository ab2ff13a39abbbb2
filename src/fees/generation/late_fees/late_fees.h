#pragma once

#include "fees/common/dues.h"

// Late fees: a further due for each member who did not pay one in time. Each run is a row of tb_quote_mora.
namespace Quote {

inline const QString scadenzaMoraErrata = u"La data di scadenza della mora non è corretta!"_s;
inline const QString scadenzaPenaleErrata = u"La data di scadenza della penale non è corretta!"_s;

enum class RegolaMora {
    ImportoFisso,
    Percentuale,
    Ritardo, // a penalty by the day of payment, and legal interest
    Regolamento2005, // 5 or 10 per cent, and legal interest
    Regolamento2015, // 5 per cent
};
// What edition and settings ask for. The rule of 2005 applies only when the user chooses it.
RegolaMora regolaMora(const Sessione &sessione);
// The values that the user types are percentages, not amounts.
bool moreInPercentuale(const Sessione &sessione);

// For payments up to a day. A percentage is kept like an amount, with two decimals.
struct Penale
{
    QDate fino;
    Euro valore;
};

struct RichiestaMore
{
    RegolaMora regola = RegolaMora::ImportoFisso;
    bool penaliInPercentuale = false;
    int anno = 0;
    int nrAlbo = 0; // 0: every register
    bool elencoSpeciale = false;
    QDate scadenza; // of the dues that were to be paid
    QDate scadenzaMora;
    Euro importo; // the fixed amount, the percentage, or what the two Regolamenti add
    Euro interessi; // per cent a year
    QDate scadenzaPenale; // 2005: the last day for the lower penalty
    std::array<Penale, 3> penali;
    bool anchePagate = false; // also dues paid on the following day or later
    QDate pagateDal; // without one, the day after they were due
    bool soloSaldate = false;
    bool senzaSospesi = false;
    QString tipoPagamento;
    QString tipoVersamento;
    DatiRuolo ruolo; // of the late fees that go on one
    QString causale;

    bool dalPagamento() const { return regola == RegolaMora::Ritardo || regola == RegolaMora::Regolamento2005; }
    bool conDettagli() const { return dalPagamento() || regola == RegolaMora::Regolamento2015; }
};

struct Mora
{
    int cdMatr = 0;
    QString cognome;
    QString nome;
    QString tipoPagamento; // the member's own
    Euro quota; // the due that was late
    Euro quotaNazionale;
    QDate pagamento;
    Euro penale;
    Euro interessi;
    Euro aggiunta;
    Euro penaleNazionale; // the national council's part of the penalty

    Euro importo() const { return penale + interessi + aggiunta; }
};

// Both refuse at the control that holds the fault; the window asks for the roll between them.
void verificaMore(const RichiestaMore &richiesta, QDate oggi);
void verificaPenali(const RichiestaMore &richiesta);

// The payment kind that goes on a roll, the run's or that of a member whom it would charge; empty without one.
QString tipoARuolo(const Sessione &sessione, const RichiestaMore &richiesta);

// How many of those whom it would charge have a late fee of the year from a run with the same two due dates.
int conLaStessaMora(const Sessione &sessione, const RichiestaMore &richiesta);

// Charges them, all or none, and says whom.
std::vector<Mora> GeneraMore(const Sessione &sessione, const RichiestaMore &richiesta);

// Refuses a run of which a late fee has been paid or transferred.
void verificaMoreEliminabili(Database &db, int idMora);
void eliminaMore(const Sessione &sessione, int idMora);

// The late fees of a run, as a condition on quote_dovute.
Condizione moreDi(int idMora);

} // namespace Quote
