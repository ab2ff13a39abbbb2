#include "prints/data/work_rows.h"

#include "prints/data/print_data.h"

void Stampe::creaTabellaCon(const Sessione &sessione, const QString &nome, const std::vector<QVariantMap> &righe)
{
    Database &db = sessione.db;
    creaTabella(sessione, nome);
    db.eseguiTutti(u"SAVEPOINT righe"_s); // a Transazione would take the write lock of every attached file
    try {
        for (const QVariantMap &riga : righe)
            db.inserisci(nome, riga);
    } catch (const Errore &) {
        db.eseguiTutti(u"ROLLBACK TO righe; RELEASE righe"_s);
        throw;
    }
    db.eseguiTutti(u"RELEASE righe"_s);
}
