#include "core/empty_register.h"

#include "core/new_register.h"
#include "core/session.h"
#include "core/setting_names.h"
#include "platform/values/files.h"

namespace {

// What no office does without; from here on the rows are its own.
void arreda(const QString &percorso)
{
    Database db(percorso);
    Transazione transazione(db);
    db.eseguiTutti(u"INSERT OR IGNORE INTO tb_tip_pagamento (cd_tip_pagamento, ds_tip_pagamento) "
                   "VALUES ('1', 'Contanti'), ('2', 'Bonifico');"
                   "INSERT OR IGNORE INTO tb_pagamento VALUES ('1', 'Contanti'), ('2', 'Bonifico');"
                   "INSERT INTO tab_note VALUES (0, '-');"
                   "INSERT INTO tb_mandamenti VALUES (0, '-');"
                   "INSERT INTO prot_contenuti (id, descr) VALUES (1, 'Affari generali')"_s);
    clsVekGenerali impostazioni(db);
    impostazioni.imposta(Impostazioni::OperazioniMultiple, true);
    impostazioni.imposta(Impostazioni::AutomazioneProtEmail, 1);
    transazione.conferma();
}

} // namespace

void creaRegistroVuoto(const QString &percorso, const Edizione &edizione)
{
    if (QFileInfo::exists(percorso))
        throw Errore(u"Il file esiste già: "_s + percorso);
    creaCartella(QFileInfo(percorso).absolutePath());
    const QString inCorso = percorso + u".vuoto"_s; // whoever finds the register finds it complete
    QFile::remove(inCorso);
    const auto pulisci = qScopeGuard([&inCorso] { QFile::remove(inCorso); });
    creaRegistro(inCorso, Cartelle::di(percorso).dati, {edizione, {}, edizione.nomeEnte().toUpper(), u""_s, u""_s});
    arreda(inCorso);
    if (!QFile::rename(inCorso, percorso))
        throw Errore(u"Impossibile creare il file "_s + percorso);
}
