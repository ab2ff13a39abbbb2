/*
 * Turns register entries into things to hand out: a receipt report, a mail message, and a workbook
 * with copies of the attachments. The three read the party or the attachments afresh from the
 * entry's key where they need them, and none of them writes to the entry itself. The export walks
 * the rows once, moving a single document object from entry to entry and copying its files beside
 * the workbook.
 */
#include "protocol/entries/entry_outputs.h"

#include "core/mail_link.h"
#include "core/setting_names.h"
#include "mail/sender/email.h"
#include "platform/sheets/sheet_writer.h"
#include "platform/values/file_copy.h"
#include "platform/values/files.h"
#include "platform/values/long_work.h"
#include "prints/data/report_printing.h"
#include "protocol/service/attachments.h"
#include "protocol/service/register_data.h"

namespace Protocollo {

namespace {

// The mail program gets a copy, which stays for as long as it may want it.
QString copiaProvvisoria(const QString &file)
{
    const QString copia = Cartelle::perDaFuori() + QFileInfo(file).fileName();
    scriviFile(copia, leggiFile(file));
    return copia;
}

// Returns their names, one on each line. Another entry's file may have the same: of the other register, or of a month
// in which the numbers began again.
QString copiaAllegati(const cDocumento &documento, const QDir &cartella)
{
    const Chiave &chiave = documento.chiave();
    QString nomi;
    for (const cAllegato &allegato : documento.allegati()) {
        // Read whole into memory, because the content is both compared with a file already there
        // and written out.
        const QByteArray contenuto = leggiFile(allegato.FullPathName);
        QString nome = u"%1-%2-%3"_s.arg(QString::number(chiave.anno), numeroTesto(chiave.numero), allegato.Key);
        // A file of the same name and content is used again, so exporting twice into one folder
        // adds no copies. If the content differs, aggiungiFile settles the name, and that is the
        // one listed in the workbook.
        if (!cartella.exists(nome) || leggiFile(cartella.filePath(nome)) != contenuto)
            nome = QFileInfo(aggiungiFile(cartella.path(), nome, contenuto)).fileName();
        nomi += nome + u"\r\n"_s;
    }
    return nomi;
}

} // namespace

VociDaStampare soloLaVoce(const Voce &voce)
{
    // Both ends of the date and number ranges are the same: entry 15 becomes the range from 15 to
    // 15 on its own day.
    return {.parDataIni = voce.dt_protocollo,
            .parDataFin = voce.dt_protocollo,
            .parNumIni = voce.chiave.numero,
            .parNumFin = voce.chiave.numero,
            .tipo = voce.chiave.tipo};
}

Report ricevutaDi(const Sessione &sessione, const Voce &voce)
{
    // The entry's data is prepared before the report is opened. The selection further down then
    // narrows ProtGG to the same year, number and type.
    ancheSenzaImpronta(sessione.dialogo, [&](const QStringList &senzaImpronta) {
        ElaboraProt(sessione, soloLaVoce(voce), {u"FALSE"_s, {}}, senzaImpronta);
    });
    Report report = Stampe::apriReport(sessione, u"prot_ricevuta.rpt"_s);
    report.offri(u"Titolo"_s, sessione.collegio.nome.trimmed());
    report.seleziona({u"{ProtGG.flag} = 'P' AND {ProtGG.anno} = ? AND {ProtGG.id_prot} = ? AND {ProtGG.tipo} = ?"_s,
                      {voce.chiave.anno, voce.chiave.numero, voce.chiave.tipo}});
    return report;
}

bool etichetteDirette(const Sessione &sessione)
{
    // Both must agree: the office's setting and the choice stored on this workstation. Where
    // nothing has been stored, the empty value reads as false.
    return sessione.impostazioni(Impostazioni::ProtocolloEtichetteWord) != 0
           && QSettings().value(postoStampaDiretta).toBool();
}

void preparaEmail(const Sessione &sessione, const Voce &voce)
{
    const MittDest parte = LeggiMittDest(sessione, voce.corrispondente);
    QStringList indirizzi{parte.email.trimmed(), parte.pec.trimmed()};
    // A party may lack either address; dropping the blanks avoids a separator with nothing beside
    // it.
    indirizzi.removeAll(QString());
    const QString testo = u"PROT. %1 DEL %2"_s.arg(numeroTesto(voce.chiave.numero), testoData(voce.dt_protocollo));
    const cDocumento documento(sessione, voce.chiave);
    QStringList allegati;
    for (const cAllegato &allegato : documento.allegati())
        allegati << allegato.FullPathName;

    // With the setting at 1 the message is a mailto link, carrying at most the last attachment;
    // otherwise a full message file is made, with all of them.
    if (sessione.impostazioni(Impostazioni::ProtocolloMailto) == 1) // a link takes one file only
        return sessione.dialogo.apriIndirizzo(
            collegamentoMail(indirizzi.join(u';'), voce.note, testo,
                             allegati.isEmpty() ? QString() : copiaProvvisoria(allegati.last())));
    // An internal entry gets no recipient here, even if its party has an address.
    sessione.dialogo.mostraDocumento(
        Spedizione::CreaEML({}, voce.chiave.interno() ? QString() : indirizzi.join(u'?'), {}, {},
                            {.oggetto = voce.note, .messaggio = testo, .allegati = allegati}));
}

QString esportaVoci(const Sessione &sessione, const QString &tipo, const std::vector<Record> &voci,
                    const QString &cartella)
{
    // The folder comes first, since both the workbook and the copies are written into it.
    creaCartella(cartella);
    const QString percorso = QDir(cartella).filePath(fileEsportazione);
    ScrittoreFogli fogli(percorso);
    fogli.foglio(u"Protocollo"_s, {{u"Tipo"_s},
                                   {u"NumProt"_s, Formato::Numero},
                                   {u"DataProt"_s, Formato::Data},
                                   {u"Oggetto"_s},
                                   {u"Nominativo"_s},
                                   {u"CodiceFiscale"_s},
                                   {.titolo = u"Allegati"_s, .aCapo = true}});
    // Starts without an entry; numera points it at each row's key in turn.
    cDocumento documento(sessione, {});
    LavoroLungo lavoro(u"Esportazione dei protocolli"_s, int(voci.size()));
    for (int fatte = 0; const Record &voce : voci) {
        // The bar is given the number of rows already finished, so it starts at 0.
        lavoro.vaiA(fatte++);
        // The type comes from the caller and not from the row, so all rows must belong to that one
        // register.
        const Chiave chiave{voce.intero(u"anno"), voce.intero(u"mese"), voce.intero(u"id_prot"), tipo};
        documento.numera(chiave, {});
        // The stored flag is tested first, which spares a search for files on rows that have none.
        // A flag with no file behind it gives an empty cell.
        const bool conAllegati = voce.vero(u"allegati") && documento.TrovaAllegati() > 0;
        // The seven values must follow the order of the columns declared above; the last one holds
        // one file name on each line, hence its wrapped column.
        fogli.riga({tipo, chiave.numero, voce.valore(u"dt_protocollo"), voce.valore(u"Nota"),
                    voce.valore(u"denominazione"), LeggiMittDestDaProtocollo(sessione, chiave).codicefiscale,
                    conAllegati ? copiaAllegati(documento, cartella) : QString()});
    }
    fogli.concludi();
    return percorso;
}

} // namespace Protocollo
