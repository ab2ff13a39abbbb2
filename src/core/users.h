#pragma once

#include "core/session.h"

// The users of the program, in the table that the edition uses.
namespace Utenti {

inline constexpr int lunghezzaMinimaPassword = 8;

QString tabella(const Edizione &edizione);
// The codes of all users, or of those who may log in.
QStringList elenco(Database &db, const Edizione &edizione, bool soloAbilitati);

struct Accesso
{
    Utente utente;
    bool cambiaPassword = false; // someone else chose it
};
// Nothing for an unknown or disabled user and for a wrong password alike.
std::optional<Accesso> accedi(Database &db, const Edizione &edizione, const QString &codice, const QString &password);

// Nobody could log in and mend it: the program then asks for the password of the administrator SYSADM.
bool senzaAmministratore(Database &db, const Edizione &edizione);
void creaAmministratore(Database &db, const Edizione &edizione, const QString &password, QDate oggi);

// What is wrong with a new password, in words for the user; empty when it will do.
QString difetto(const QString &nuova, const QString &vecchia = {});
// Without a date the user has to choose another one at his next login.
void impostaPassword(Database &db, const Edizione &edizione, const QString &codice, const QString &password,
                     QDate scelta);

std::optional<Utente> leggi(Database &db, const Edizione &edizione, const QString &codice);
// A new user. Where rights don't stand per area they follow the role.
void crea(Database &db, const Edizione &edizione, const Utente &utente, const QString &password, QDate scelta = {});
// Refuses to leave the program without an administrator. An empty password leaves the old one.
void modifica(Database &db, const Edizione &edizione, const Utente &utente, const QString &password = {});

// The areas with rights of their own, each with its column of sicurezza and its name for the user.
struct AreaConDiritti
{
    Area area;
    QString colonna;
    QString titolo;
};
const std::vector<AreaConDiritti> &aree();
// The right to print is given by itself in a few areas only. In the others it comes, with that to export, to whoever
// may open them.
bool stampaAParte(Area area);
// The rights of a role, the same in every area.
std::map<Area, int> dirittiDelRuolo(const QString &livello);

} // namespace Utenti
