#pragma once

#include "core/session.h"
#include "protocol/service/entry_key.h"

// The senders and recipients of entries.
namespace Protocollo {

// The letters are not those of the person classes: A member, P trainee, C correspondent, L list, S external person.
struct Corrispondente
{
    QString tipo;
    int id = 0;

    bool operator==(const Corrispondente &) const = default;
    friend size_t qHash(const Corrispondente &parte, size_t seme = 0) { return qHashMulti(seme, parte.tipo, parte.id); }
};

// SQL to put right after a name, over ragioniere and praticante: " (Ravi 12)", " (Prat. 7)", nothing for an
// applicant.
struct SqlNumIscr
{
    QString strSQL_C;
    QString strSQL_P;
};
SqlNumIscr PreparaSQLNumIscr(const Sessione &sessione);

// SQL for the name of a party of any kind, from the expressions for its letter, its key and the name of a free-text
// party. It needs no join; name the columns with their table. Null for a party that no longer exists.
QString sqlNomeCorrispondente(const Sessione &sessione, const QString &tipo, const QString &id,
                              const QString &libero = u"NULL"_s);
// The same for the party of an entry; the table is prot_registrazione, prot_interno or their alias.
QString sqlMittDest(const Sessione &sessione, const QString &tabella);

// SQL for all whom an entry can name, with their letter, key and name: tipo, id, nome.
QString sqlCorrispondenti(const Sessione &sessione);

struct MittDest
{
    bool trovato = false;
    QString denominazione = u"*** anagrafica non trovata ***"_s;
    QString pec;
    QString email;
    QString indirizzo;
    QString localita;
    QString cap;
    QString provincia;
    QString codicefiscale;
};
MittDest LeggiMittDest(const Sessione &sessione, const Corrispondente &corrispondente);
MittDest LeggiMittDestDaProtocollo(const Sessione &sessione, const Chiave &chiave);
QStringList nomiDi(const Sessione &sessione, const QList<Corrispondente> &parti); // a list may have thousands

QList<Corrispondente> componentiDellaLista(Database &db, int lista); // as it is now

// Who owns an address, a tax code or a VAT number: members before trainees before correspondents. Within a class who
// has ended comes last; of the others first he who bears that name, then who is registered.
struct Titolare
{
    std::optional<Corrispondente> trovato;
    QString RicDenominazione;
    QString RicTrovati; // the others, one on each line. A practice only ever stands here: no entry can name it.
};
Titolare CercaEmailPEC(Database &db, const QString &EmailPec, const QString &codfisc, const QString &partitaIva,
                       const QString &nome = {});

// Up to twenty entries and lists that name the party, one on each line; empty when it is not in use.
QString ProtocolliDelCorrispondente(Database &db, const Corrispondente &corrispondente);
// "0000042/2025" when a message or file has been registered already, else empty. Of a message that several parties get
// each on his own, only the entry for that party counts.
QString LeggiIdOrigine(Database &db, const QString &IdOrigine, const QString &tipo,
                       const Corrispondente &copiaPer = {});

} // namespace Protocollo
