/*
 * Fills the work table ProtGG for a print. Entries come from PreparaQueryStampa, pass through
 * righeDelleVoci, which reads their attachments and spells out lists of correspondents, and become
 * rows flagged P; changes from prot_reg_mod follow as rows flagged M. The reading of files ends
 * before the write transaction opens. When a file without fingerprint has not been accepted yet,
 * ImprontaNonCalcolabile leaves with the paths, and ancheSenzaImpronta starts the whole run again
 * once the user agrees.
 */
#include "protocol/service/register_data.h"

#include "core/setting_names.h"
#include "platform/values/long_work.h"
#include "prints/data/print_data.h"
#include "protocol/service/attachments.h"
#include "protocol/service/parties.h"
#include "ui/progress.h"

namespace Protocollo {

namespace {

const QString aCapo = u"\r\n"_s;

// Adds to these whose fingerprint can't be computed.
QString elencoAllegati(cDocumento &documento, const Chiave &chiave, QStringList &illeggibili)
{
    if (chiave.anno == 0 || chiave.numero == 0)
        return {};
    // One cDocumento serves all the entries, so it must be given the new key before its
    // attachments are looked up.
    documento.numera(chiave, {});
    documento.TrovaAllegati(true);
    QStringList righe;
    for (const cAllegato &allegato : documento.allegati()) {
        righe << allegato.Key
                     + (allegato.Impronta.isEmpty() ? u" [impronta non calcolabile]"_s
                                                    : u" [Impronta:"_s + allegato.Impronta + u']');
        if (allegato.Impronta.isEmpty())
            illeggibili << QDir::toNativeSeparators(allegato.FullPathName);
    }
    return righe.join(aCapo);
}

// A negative limit is none.
QString componenti(const Sessione &sessione, const Chiave &chiave, int limite)
{
    const Condizione dove = chiave.doveSenzaTipo();
    QStringList nomi;
    for (const Riga &riga :
         sessione.db.righe(u"SELECT %1 FROM prot_sviluppo_liste WHERE %2 ORDER BY rowid LIMIT ?"_s.arg(
                               sqlNomeCorrispondente(sessione, u"tipo_componente"_s, u"id_componente"_s), dove.testo),
                           dove.valori, limite))
        nomi << riga.testo(0);
    return nomi.join(aCapo);
}

// Files are read here, so no query may be running: it would keep the other workstations from writing.
QList<QVariantMap> righeDelleVoci(const Sessione &sessione, const std::vector<Record> &voci,
                                  const QStringList &senzaImpronta)
{
    const int sviluppo = sessione.impostazioni(Impostazioni::ProtSviluppoListe);
    cDocumento documento(sessione, {});
    QList<QVariantMap> righe;
    QStringList illeggibili;
    LavoroLungo lavoro(u"Calcolo delle impronte degli allegati"_s, int(voci.size()));
    for (const Record &voce : voci) {
        lavoro.vaiA(int(righe.size()));
        const Chiave chiave = Chiave::di(voce);
        esigi(chiave.mese == 0, u"Attenzione, numerazione protocollo doppia"_s);
        // With the setting at 5 a list prints its first five members by rowid, at -1 all of them,
        // since SQLite takes a negative LIMIT as none; at 0 the name from the query stays.
        const bool sviluppata = voce.testo(u"tipo_corrispondente") == u"L" && (sviluppo == -1 || sviluppo > 0);
        QVariantMap riga{{u"flag"_s, u"P"_s},
                         {u"archivio"_s, voce.testo(u"archivio").trimmed()},
                         {u"mezzo_sped"_s, voce.valore(u"MezziSpedizione")},
                         {u"allegatiE"_s, elencoAllegati(documento, chiave, illeggibili)},
                         {u"mittente_destinatario"_s,
                          sviluppata ? componenti(sessione, chiave, sviluppo) : voce.testo(u"mittente_destinatario")},
                         {u"dataora"_s, testoDi(voce.valore(u"dataora"), Formato::DataOra)}};
        // These keep their name in ProtGG. The space that ends the first piece counts: without it
        // riferimento and dt_riferimento would join into one name.
        static const QStringList copiate =
            u"anno mese id_prot tipo dt_protocollo dt_ricev_sped riferimento "
            "dt_riferimento annullato cd_utente allegati Note UnitaOrganizzativa"_s.split(u' ');
        for (const QString &colonna : copiate)
            riga[colonna] = voce.valore(QStringView(colonna));
        righe << riga;
    }
    // Checked after the loop, so that the user hears of all the unreadable files at once instead
    // of one per attempt.
    if (!std::ranges::all_of(illeggibili, [&](const QString &file) { return senzaImpronta.contains(file); }))
        throw ImprontaNonCalcolabile(illeggibili);
    return righe;
}

} // namespace

Condizione modificheTra(QDate dal, QDate al)
{
    return Condizione{u"tipo <> 'INT' AND "_s} + traDate(u"dataora"_s, dal, al);
}

// Keeps the paths beside the message, because ancheSenzaImpronta adds them to the accepted ones.
ImprontaNonCalcolabile::ImprontaNonCalcolabile(const QStringList &allegati)
    : Rifiuto(u"Attenzione, questi allegati non si possono leggere:\r\n"_s + allegati.join(aCapo)), allegati(allegati)
{
}

int ElaboraProt(const Sessione &sessione, const VociDaStampare &voci, const Condizione &modifiche,
                const QStringList &senzaImpronta)
{
    const Clessidra attesa;
    Database &db = sessione.db;
    Stampe::creaTabella(sessione, u"ProtGG"_s);
    const Condizione sql = PreparaQueryStampa(sessione, voci);
    QList<QVariantMap> righe = righeDelleVoci(sessione, db.tutte(sql.testo, sql.valori), senzaImpronta);
    if (righe.isEmpty()) // an empty period prints too
        righe << QVariantMap{{u"flag"_s, u"P"_s}, {u"anno"_s, voci.parDataIni.year()}};

    Transazione transazione(db);
    for (const QVariantMap &riga : std::as_const(righe))
        db.inserisci(u"ProtGG"_s, riga);
    // A change borrows the columns of an entry: its time goes into dt_protocollo, its description
    // into allegatiE. The default condition FALSE adds none.
    db.esegui(u"INSERT INTO ProtGG (flag, anno, mese, id_prot, tipo, dt_protocollo, cd_utente, allegatiE) "
              "SELECT 'M', anno, mese, id_prot, tipo, dataora, cd_utente, modifica FROM prot_reg_mod "
              "WHERE %1 ORDER BY dataora"_s.arg(modifiche.testo),
              modifiche.valori);
    transazione.conferma();
    // The row made for an empty period has no id_prot, and so yields 0.
    return righe.first().value(u"id_prot"_s).toInt();
}

} // namespace Protocollo
