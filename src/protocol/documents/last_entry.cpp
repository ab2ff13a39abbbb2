#include "protocol/documents/last_entry.h"

#include "core/set_aside.h"
#include "core/setting_names.h"
#include "platform/values/files.h"
#include "protocol/service/entry.h"
#include "protocol/service/folders.h"
#include "protocol/service/logs.h"
#include "protocol/service/numbering.h"
#include "protocol/service/page_images.h"
#include "protocol/service/register_days.h"

namespace Protocollo {

namespace {

// Its day is closed, or a register lists a change of it, made before the entry was dated anew.
bool inRegistro(const Sessione &sessione, const Ultimo &ultimo)
{
    const Condizione dove = ultimo.chiave.doveConTipo();
    return giornoChiuso(sessione, ultimo.data)
           || sessione.db.esiste(u"SELECT 1 FROM prot_reg_mod WHERE id_rgp IS NOT NULL AND "_s + dove.testo,
                                 dove.valori);
}

void eliminaRighe(const Sessione &sessione, const Chiave &chiave)
{
    const auto elimina = [&](const QString &tabella, const Condizione &dove) {
        sessione.db.esegui(u"DELETE FROM %1 WHERE %2"_s.arg(tabella, dove.testo), dove.valori);
    };
    if (informatico(sessione))
        RegProtAttivita(sessione, {chiave.anno, chiave.mese, chiave.numero, u"DEL"_s},
                        u"Attivato eliminazione dell'ultimo protocollo inserito"_s);
    elimina(chiave.tabellaArgomenti(), chiave.dove());
    elimina(chiave.tabella(), chiave.dove());
    // Numbered month by month, an incoming entry would take those of the outgoing one with its number.
    if (chiave.tipo == u"OUT" || (!chiave.interno() && numerazioneUnica(sessione, chiave.anno)))
        elimina(u"prot_sviluppo_liste"_s, chiave.doveSenzaTipo());
    elimina(u"prot_reg_mod"_s, chiave.doveConTipo());
    elimina(u"prot_reg_att"_s, chiave.doveConTipo());
    elimina(u"prot_reg_fascicoli"_s, chiave.doveConTipo()); // else the next entry of that number would be in its files
}

// A file that stays doesn't keep the others. Returns what went wrong.
QStringList eliminaIFile(const Sessione &sessione, const Chiave &chiave)
{
    QStringList errori;
    const auto tenta = [&](const std::function<void()> &azione) {
        try {
            azione();
        } catch (const Errore &errore) {
            errori << QString::fromUtf8(errore.what());
        }
    };
    const QDir cartella(cartellaAllegati(sessione, chiave));
    // The intake folder has it no longer: it can be registered again from there.
    QStringList messaggi;
    if (chiave.tipo == u"IN" && sessione.impostazioni(Impostazioni::ProtocolloEliminaFileDopoConferma) > 0) {
        for (const QFileInfo &messaggio : cartella.entryInfoList({u"*.eml"_s}, QDir::Files))
            messaggi << messaggio.filePath();
        tenta([&] { accantona(sessione.cartelle, cartella.dirName(), messaggi); });
    }
    for (const QFileInfo &file : cartella.entryInfoList(QDir::Files)) {
        if (!messaggi.contains(file.filePath())) // else it couldn't be set aside
            tenta([&] { eliminaFile(file.filePath()); });
    }
    QDir().rmdir(cartella.path());
    tenta([&] { cVekscan(sessione, chiave).Elimina(); });
    return errori;
}

} // namespace

std::optional<Ultimo> CercaUltimo(const Sessione &sessione, const Sequenza &sequenza)
{
    Condizione dove{u"anno = ?"_s, {sequenza.anno}};
    if (!numerazioneUnica(sessione, sequenza.anno)) {
        dove += {u" AND mese = ?"_s, {sequenza.mese}};
        if (!sequenza.interna)
            dove += {u" AND tipo = ?"_s, {sequenza.tipo}};
    }
    const auto riga = sessione.db.primaRiga(u"SELECT * FROM %1 WHERE %2 ORDER BY mese DESC, id_prot DESC LIMIT 1"_s.arg(
                                                sequenza.interna ? u"prot_interno" : u"prot_registrazione", dove.testo),
                                            dove.valori);
    if (!riga)
        return std::nullopt;
    return Ultimo{Chiave::di(*riga), riga->data(u"dt_protocollo"), riga->testo(u"cd_utente"), riga->testo(u"dataora")};
}

void controllaEliminabile(const Sessione &sessione, const Ultimo &ultimo)
{
    const int modo = sessione.impostazioni(Impostazioni::ProtocolloInformatico);
    if (modo > 0 && ultimo.data.isValid()) {
        const QDate oggi = Protocollo::oggi(sessione);
        if (inRegistro(sessione, ultimo))
            throw Rifiuto(u"Non è consentita l'eliminazione del protocollo già inviato in conservazione!"_s);
        if (ultimo.data.addDays(modo == 1 ? MaxGiorniDataProtocollo(oggi) : 0) < oggi)
            throw Rifiuto(u"Non è consentita l'eliminazione dei protocolli relativi a periodi passati!"_s);
    }
    if (sessione.utente.soloProprie && !ultimo.utente.isEmpty()
        && ultimo.utente.compare(sessione.utente.codice, Qt::CaseInsensitive) != 0)
        throw Rifiuto(u"L'utente non è autorizzato a cancellare protocolli inseriti da altri utenti"_s, {},
                      Icona::Nessuna);
}

bool eliminaUltimo(const Sessione &sessione, const Sequenza &sequenza, const Ultimo &ultimo)
{
    QStringList errori;
    {
        // Held until the files are gone: the next entry gets the same folder.
        const BloccoNumerazione blocco(sessione.db);
        // Who is modifying it would save his changes into the next entry of that number.
        const BloccoRecord voce(sessione.db, ultimo.chiave.tabella(), chiaveBlocco(ultimo.chiave));
        Transazione transazione(sessione.db);
        if (CercaUltimo(sessione, sequenza) != ultimo)
            return false;
        controllaEliminabile(sessione, ultimo); // the day may have been closed while the user thought it over
        eliminaRighe(sessione, ultimo.chiave);
        transazione.conferma();
        errori = eliminaIFile(sessione, ultimo.chiave);
    }
    for (const QString &errore : errori)
        sessione.dialogo.mostra(u"Errore:\n"_s + errore, Icona::Avviso, u"Rimozione allegato"_s);
    return true;
}

} // namespace Protocollo
