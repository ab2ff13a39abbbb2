#pragma once

#include "benchmark.h"
#include "support/test_register.h"

#include <sqlite3.h>

// A copy of the bench's register, for work that an open transaction would hide from the other workstations.
class CopiaRegistro : public RegistroProva
{
public:
    explicit CopiaRegistro(const Banco &banco) : RegistroProva(banco.edizione.codice, {}, banco.db.percorso())
    {
        dialogo.impostaAdesso(banco.dialogo.adesso());
    }

    void segna() { versa(db, m_segnato); }
    void ripristina() { versa(m_segnato, db); } // as it was then

private:
    static void versa(Database &da, Database &in)
    {
        sqlite3_backup *copia = sqlite3_backup_init(in.maniglia(), "main", da.maniglia(), "main");
        sqlite3_backup_step(copia, -1);
        esigi(sqlite3_backup_finish(copia) == SQLITE_OK, u"La copia del registro non riesce."_s);
    }

    const QTemporaryDir m_cartella;
    Database m_segnato{m_cartella.filePath(u"segnato.mdb"_s), Database::CreaSeManca};
};
