#pragma once

#include "core/session.h"
#include "registers/common/procedures/namesake.h"

// The applications to the register: what is refused, and what is written. The council decides them later.
namespace Domande {

enum class Tipo { Iscrizione, Reiscrizione, Cancellazione, Passaggio };

struct Domanda
{
    Tipo tipo = Tipo::Iscrizione;
    qint64 riga = 0; // the application that is changed, 0 for a new one
    bool elencoSpeciale = false; // the register entered, or the one left by a cancellation or a passage
    int nrAlbo = 1; // for a new person
    int cdMatr = 0; // who applies; 0 for a new person
    int praticante = 0; // whose data a new person's were taken from
    QVariantMap persona; // columns of ragioniere, for a new person
    QVariantMap dati; // columns of tb_domande_rag
};

inline const QString nonIscritto = u"Il nominativo non è attualmente iscritto nel registro!"_s;
inline const QString senzaDestinazione = u"Occorre inserire la provincia in cui si trasferisce!"_s;
inline const QString inAttesa = u"st_istruttoria IN ('DP', 'O1', 'O2')"_s;

QStringList obbligatori(Tipo tipo); // the columns that must be filled
// These two throw a Rifiuto that names the column at fault.
void controlla(Database &db, const Domanda &domanda);
void controllaIstituto(const Domanda &domanda);
std::optional<Omonimo> omonimo(Database &db, const QVariantMap &persona);

// Writes the application, with the applicant when he is new; returns his key.
int registra(Database &db, const Domanda &domanda);

// One application as it stands, with the person who made it.
struct Presentata
{
    qint64 riga; // rowid: nothing else tells two applications of one number apart
    Record dati;
    Record persona;

    QString tipo() const { return dati.testo(u"cd_tipo_domanda"); }
    QString motivo() const { return dati.testo(u"cd_mot_evento"); }
    bool passaggio() const { return motivo() == u"TE" || motivo() == u"TA"; }
    Tipo genere() const;
    bool elencoSpeciale() const { return dati.vero(u"fl_iscritto_elenco"); }
    int cdMatr() const { return persona.intero(u"cd_matr"); }
};
// Throws when it is gone.
Presentata leggi(Database &db, qint64 riga);
// Without a row the latest application of the member.
Presentata leggi(Database &db, qint64 riga, int cdMatr);
// The same, and throws when the council has decided it: for use inside the transaction that changes it.
Presentata leggiInAttesa(Database &db, qint64 riga);
// The other half of a passage: the cancellation for the registration, and the reverse.
Presentata altraMeta(Database &db, const Presentata &domanda);

void modifica(Database &db, const Domanda &domanda);
// The applicant goes with his last application. Refuses when the protocol, a due or a payment names him.
void elimina(const Sessione &sessione, qint64 riga);

// The marks "has applied" of a member follow from his pending applications.
void aggiornaSegni(Database &db, int cdMatr);

} // namespace Domande
