/*
 * Counts documents with a condition that grows by one piece for each criterion given, where each
 * piece brings its own values so that they stay in the order of the placeholders.
 */
#include "core/documents.h"

QString contaDocumenti(Database &db, int cdMatr, const QString &classe, const QString &procedura, int idProcedura,
                       const QString &descrizione)
{
    // An empty class is searched as X.
    Condizione dove{u"cd_classe = ? AND cd_proc = ?"_s, {classe.isEmpty() ? u"X"_s : classe, procedura}};
    if (cdMatr != 0)
        dove += {u" AND cd_matr = ?"_s, {cdMatr}};
    if (idProcedura != 0)
        dove += {u" AND id_proc = ?"_s, {idProcedura}};
    if (!descrizione.trimmed().isEmpty())
        dove += eAnche(contiene(u"ds_documento"_s, descrizione.trimmed()));
    const int quanti = db.valore(u"SELECT COUNT(*) FROM documenti WHERE "_s + dove.testo, dove.valori).toInt();
    return quanti == 0 ? QString() : QString::number(quanti);
}
