#pragma once

#include "mail/sender/queue.h"
#include "registers/lists/requests.h"

// The postal items that wait for their labels, in etichette_prenotate.
namespace Etichette {

struct TipoPosta
{
    QString codice; // tipo_posta
    QString nomeCosto; // its row of costi_ufficio
    QString descrizioneCosto;
    Euro costoIniziale;

    static const std::array<TipoPosta, 4> &tutti(); // R, AR, A, OR
    static const TipoPosta &di(const QString &codice);
    Euro costo(Database &db) const;
};
void salvaCosti(Database &db, const std::array<Euro, 4> &costi); // in the order of TipoPosta::tutti()

// Where a postal class is asked for, this stands for all.
inline const QString ogniTipo = u"*"_s;
Condizione diTipo(const QString &tipo);

// Both return how many were booked. All rows or none. Groups and practices bring their members, but nobody twice; who
// has died is left out (registers/lists/deceased.h).
int PrenotaDaElenco(const Sessione &sessione, const QString &classe, const RichiestaEtichette &richiesta,
                    const QString &tipo);
// The queue's postal rows leave it in the same transaction. Those whose record is gone, or somebody else's by now,
// stay.
int PrenotaDaCoda(const Spedizione::Coda &coda, const QString &tipo);
// The same people for the sending queue; who has no record is left out.
std::vector<Spedizione::Destinatario> destinatari(const Sessione &sessione, const QString &classe,
                                                  const RichiestaEtichette &richiesta, QChar canale);
// Names those who were left out because they have died.
void avvisaDeceduti(const Sessione &sessione, const QString &classe, const RichiestaEtichette &richiesta);

// In their order, with the addressee's name as "destinatario": Null when he is gone.
Condizione elenco(const Condizione &quali);

// A booking as the user saw it. Its number alone says nothing: others renumber.
struct Prenotazione
{
    int progressivo = 0;
    QString classe;
    int cdMatr = 0;
    QString tipo;
    Euro costo;

    static Prenotazione da(const Record &riga);
    QString nome() const; // for one whose addressee is gone
};
void elimina(Database &db, const std::vector<Prenotazione> &prenotazioni); // the others are numbered from 1 again
// Refuses when there are others than those that were seen.
void eliminaTutte(Database &db, const QString &tipo, const std::vector<Prenotazione> &viste);
void cambiaCosto(Database &db, const Prenotazione &prenotazione, Euro costo);

struct Totale
{
    int quante = 0;
    Euro importo;
};
// By postal class; under ogniTipo all bookings, and the postage of those of a known class.
QMap<QString, Totale> totali(Database &db);

} // namespace Etichette
