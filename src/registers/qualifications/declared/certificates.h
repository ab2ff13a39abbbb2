#pragma once

#include "core/session.h"
#include "platform/database/table_rows.h"
#include "ui/grid_model.h"

// The courses that members have attended, and the code table that they are chosen from.
namespace Attestati {

inline const QString duplicato = u"L'attestato di frequenza è già presente in archivio !"_s;
inline const QString daScegliere = u"Selezionare un attestato di frequenza."_s;
inline const QString avvisoFPC = u"L'attestato è stato inserito dalla procedura FPC e non può essere aggiornato"_s;

// A row of a member or of the code table that the continuing-training procedure owns.
inline bool daFPC(const Record &riga)
{
    return riga.vero(u"IDEdizioneFPC");
}

bool conTipi(const Edizione &edizione);
ColonnaGriglia colonnaTipo(const Edizione &edizione);
int tipoDi(Database &db, const QString &attestato);

RigheTabella tabella(const Sessione &sessione, int cdMatr);
Condizione elenco(const Edizione &edizione, int cdMatr, int tipo); // for the grid; type 0 is all
// A course that has a type can be attended again; any other certificate is held once. Both return the row.
qint64 aggiungi(const Sessione &sessione, int cdMatr, QVariantMap valori);
qint64 modifica(const Sessione &sessione, Record &letto, const QVariantMap &cambiati);

int titolari(const Sessione &sessione, const QString &attestato);
bool inUso(Database &db, const QString &attestato);
void togliATutti(Database &db, const QString &attestato);

} // namespace Attestati
