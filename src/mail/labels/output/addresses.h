#pragma once

#include "core/session.h"
#include "platform/reports/report.h"
#include "registers/common/people/mailing_address.h"

namespace Etichette {

inline const QString agliEredi = u"Agli eredi di"_s; // instead of the salutation of who has died

// What is written on an envelope. No text holds a tab or a line break.
struct Indirizzo
{
    QString classe;
    IndirizzoPostale::Tipo tipo = IndirizzoPostale::Nessuno;
    QString numero;
    QString numeroEsteso; // with the letter of the section, as the member's letters have it
    QString egrGent;
    QString titolo; // with the salutation
    QString cognome;
    QString nome;
    QString titoloProfessionale;
    QString presso;
    QString via;
    QString frazione;
    QString cap;
    QString localita;
    QString provincia;
    QString stato;
    QDate iscrizione;

    // The merge fields, and their values.
    static const QStringList &colonne();
    QStringList riga() const;
};

// The addresses of the bookings of a postal class, in their order. The user is told of those whose addressee is gone,
// which are left out, and, where numbers are wanted, of those that have none. Refuses when nothing is left.
enum class Numeri { Senza, Con };
std::vector<Indirizzo> indirizzi(const Sessione &sessione, const QString &tipoPosta, Numeri numeri = Numeri::Con);

// Names the bookings whose addressee is gone.
void avvisaScomparsi(const Sessione &sessione, const Condizione &quali);

// The list of registered letters that goes to the post office.
Report distinta(const Sessione &sessione);

// "0" is a digit, "#" one that may be missing; all else stays as it is.
QString formattaNumero(int numero, const QString &modello);
QString suUnaRiga(QString testo);

} // namespace Etichette
