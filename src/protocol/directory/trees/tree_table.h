#pragma once

#include "platform/database/database.h"

namespace Protocollo {

// A table whose rows hang under one another and can be closed: topics, files. Every change is one transaction, and is
// refused while another workstation edits the row. A parent of 0 is the top.
struct TabellaAlbero
{
    QString tabella;
    QString chiave;
    QString padre;
    QString nome;
    std::function<void(Database &, int id)> esigiEliminabile;

    static TabellaAlbero argomenti();
    static TabellaAlbero fascicoli();

    // id, id_padre, descr and fl_chiuso, by name.
    std::vector<Record> righe(Database &db, bool ancheChiuse) const;

    int aggiungi(Database &db, int sotto, const QString &testo) const;
    void rinomina(Database &db, int id, const QString &testo) const;
    void esigiSpostabile(Database &db, int id, int sotto) const; // not under itself
    void sposta(Database &db, int id, int sotto) const;
    void ChiudiRamo(Database &db, int id, bool chiuso) const; // with all that hangs under it
    void elimina(Database &db, int id) const;
};

// Incoming or outgoing entries carry the topic.
bool argomentoUsato(Database &db, int id);

} // namespace Protocollo
