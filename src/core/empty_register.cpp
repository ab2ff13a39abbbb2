/*
 * Makes a new register file with the rows an office starts from. creaRegistroVuoto() builds it
 * under a temporary name, lets arreda() add payment types, settings and card lines in one
 * transaction, and renames it last. A failure on the way therefore leaves no file under the final
 * name.
 */
#include "core/empty_register.h"

#include "core/new_register.h"
#include "core/session.h"
#include "core/setting_names.h"
#include "platform/values/files.h"

#include <sys/stat.h>

namespace {

// What no office does without; from here on the rows are its own.
void arreda(const QString &percorso)
{
    Database db(percorso);
    Transazione transazione(db);
    db.eseguiTutti(u"INSERT OR IGNORE INTO tb_tip_pagamento (cd_tip_pagamento, ds_tip_pagamento) "
                   "VALUES ('1', 'Contanti'), ('2', 'Bonifico');"
                   "INSERT OR IGNORE INTO tb_pagamento VALUES ('1', 'Contanti'), ('2', 'Bonifico');"
                   "UPDATE collegio_provinciale SET ente_reginde = '';"
                   "INSERT INTO tab_note VALUES (0, '-');"
                   "INSERT INTO tb_mandamenti VALUES (0, '-');"
                   "INSERT INTO tb_lavori (cd_lavoro, ds_lavoro) VALUES (2, 'Prestazioni professionali');"
                   "INSERT INTO prot_contenuti (id, descr) VALUES (1, 'Affari generali')"_s);
    disegnaTesserini(db);
    clsVekGenerali impostazioni(db);
    impostazioni.imposta(Impostazioni::OperazioniMultiple, true);
    impostazioni.imposta(Impostazioni::AutomazioneProtEmail, 1);
    impostazioni.imposta(Impostazioni::CtrlCapComuneProv, 3);
    transazione.conferma();
}

} // namespace

void disegnaTesserini(Database &db)
{
    // Joins 2 classes with 7 lines and adds numero_registro for C alone, 15 rows in all. That one
    // stands at 28, in the gap between 21 and 33.
    db.esegui(u"INSERT INTO tb_tesserini_setup (Classe, Tipo, Visualizza, MargineSin, MargineSup, NomeCampo, "
              "Descrizione, FontName, FontSize, FontBold) "
              "SELECT classe.column1, riga.column1, 1, 4, riga.column2, riga.column3, "
              "iif(riga.column1 = 'Descrizione', riga.column3, NULL), 'Arial', riga.column4, riga.column5 "
              "FROM (VALUES ('C'), ('P')) AS classe, (VALUES ('Campo', 3, 'ente', 7, 1), "
              "('Descrizione', 16, 'Tesserino di riconoscimento', 8, 1), ('Campo', 21, 'professione', 8, 0), "
              "('Campo', 33, 'cognome_nome', 10, 1), ('Campo', 38.5, 'dati_nascita', 7, 0), "
              "('Campo', 42.5, 'cd_fiscale', 7, 0), ('Campo', 46.5, 'dati_tesserino', 7, 0)) AS riga "
              "UNION ALL SELECT 'C', 'Campo', 1, 4, 28, 'numero_registro', NULL, 'Arial', 7, 0"_s);
}

void creaRegistroVuoto(const QString &percorso, const Edizione &edizione)
{
    if (QFileInfo::exists(percorso))
        throw Errore(u"Il file esiste già: "_s + percorso);
    // The people in it concern this account and its group, and nobody else, from the first byte.
    const auto solita = qScopeGuard([prima = ::umask(0007)] { ::umask(prima); });
    // Comes after the umask, which takes away the rights of others: a folder asked for with 0777
    // is made as 0770, a file with 0666 as 0660.
    creaCartella(QFileInfo(percorso).absolutePath());
    const QString inCorso = percorso + u".vuoto"_s; // whoever finds the register finds it complete
    // Left over from an attempt that was cut short.
    QFile::remove(inCorso);
    // Removes the unfinished file on an exception; after the rename no file has this name and it
    // does nothing.
    const auto pulisci = qScopeGuard([&inCorso] { QFile::remove(inCorso); });
    creaRegistro(inCorso, Cartelle::di(percorso).dati, {edizione, {}, edizione.nomeEnte().toUpper(), u""_s, u""_s});
    arreda(inCorso);
    // QFile::rename() does not overwrite, so a register that appeared since the first check is
    // kept and this throws.
    if (!QFile::rename(inCorso, percorso))
        throw Errore(u"Impossibile creare il file "_s + percorso);
}
