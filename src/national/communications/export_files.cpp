/*
 * Writes a file and its database record so that they stand or fall together, and looks up the
 * default register number.
 */
#include "national/communications/export_files.h"

#include "platform/values/files.h"
#include "ui/progress.h"

void Comunicazioni::salvaERegistra(Database &db, const QString &percorso, const QByteArray &contenuto,
                                   const std::function<void()> &registra)
{
    scriviFile(percorso, contenuto);
    // Set only after the write has succeeded and dismissed only after the commit, so a failure in
    // between removes the file.
    auto ritira = qScopeGuard([&] { QFile::remove(percorso); });
    Transazione transazione(db);
    registra();
    transazione.conferma();
    ritira.dismiss();
}

int Comunicazioni::registroPredefinito(Database &db)
{
    const QVariant numero = db.valore(u"SELECT nr_albo FROM tb_collegio_setup WHERE fl_default"_s);
    // Without a default register, or with one that has no number, the answer is 1.
    return numero.isNull() ? 1 : numero.toInt();
}
