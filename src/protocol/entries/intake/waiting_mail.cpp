/*
 * Builds the grid rows of the mail that waits to be registered, from a folder of files or from an
 * IMAP mailbox. Both ways look up the Message-ID in the register to fill the "Protocollo" column.
 * The folder's files are read one by one through emlDelFile, while the mailbox hands over messages
 * already parsed. Columns and row values are matched by position alone, so the two lists in each
 * function must change together.
 */
#include "protocol/entries/intake/waiting_mail.h"

#include "core/report_error.h"
#include "platform/values/long_work.h"
#include "protocol/entries/intake/intake.h"

namespace Protocollo {

namespace {

const ColonnaGriglia protocollo{u"Protocollo"_s, u"Protocollo"_s, 13};
const ColonnaGriglia dataOra{u"Data"_s, u"Data e Ora"_s, 17, Formato::DataOra};
const ColonnaGriglia mittente{u"Mittente"_s, u"Mittente"_s, 28};
const ColonnaGriglia destinatario{u"Destinatario"_s, u"Destinatario"_s, 20};
const ColonnaGriglia oggetto{u"Oggetto"_s, u"Oggetto"_s, 40};

QString destinatariDi(const Posta::Messaggio &messaggio)
{
    // The separator follows the last address too: two recipients give "a; b; ".
    QString indirizzi;
    for (const Posta::Indirizzo &uno : messaggio.a)
        indirizzi += uno.indirizzo + u"; "_s;
    return indirizzi;
}

QString numeroDi(Database &db, const QString &tipo, const Posta::Messaggio &messaggio)
{
    return LeggiIdOrigine(db, messaggio.intestazione(u"Message-ID"), tipo);
}

QString comeTesto(const QDateTime &momento)
{
    return momento.toString(u"yyyy-MM-dd HH:mm:ss");
}

Posta::Messaggio messaggioDi(Dialogo &dialogo, const QString &percorso)
{
    // Either failure ends in an empty message instead of stopping the list, so the caller can
    // still show the file's name, date and type.
    try {
        return Posta::Messaggio::leggi(emlDelFile(percorso));
    } catch (const Rifiuto &conversione) {
        segnalaErrore(dialogo, conversione, {});
        return {};
    } catch (const Errore &) {
        return {}; // he is told when he takes it
    }
}

} // namespace

PostaInAttesa ElencoFileDaProtocollare(const Sessione &sessione, const QString &tipo, const QString &cartella)
{
    // QDir gives an empty list for a folder that doesn't exist, which would look like no mail
    // waiting.
    esigi(QFileInfo(cartella).isDir(),
          u"Il percorso configurato (%1) non esiste oppure non è al momento raggiungibile!"_s.arg(cartella));
    PostaInAttesa posta{{{u"chiave"_s, u"Nome File"_s, 22},
                         protocollo,
                         dataOra,
                         {u"Tipo"_s, u"Tipo"_s},
                         mittente,
                         destinatario,
                         oggetto,
                         {u"Contenuto"_s, u"Contenuto"_s}}};
    const QFileInfoList tutti = QDir(cartella).entryInfoList(QDir::Files);
    LavoroLungo lavoro(u"Lettura dei file da protocollare"_s, int(tutti.size()));
    for (int letti = 0; const QFileInfo &file : tutti) {
        // Counted before the filter, because the total covers all the files in the folder and not
        // just the messages.
        lavoro.vaiA(letti++);
        if (!eMessaggio(file.fileName()))
            continue;
        const Posta::Messaggio messaggio = messaggioDi(sessione.dialogo, file.filePath());
        // The date is that of the file's last change, not the message's, so a file that can't be
        // read has one as well.
        posta.righe << QVariantList{file.fileName(),
                                    numeroDi(sessione.db, tipo, messaggio),
                                    comeTesto(file.lastModified()),
                                    file.suffix(),
                                    messaggio.mittente.testo(),
                                    destinatariDi(messaggio),
                                    messaggio.oggetto,
                                    messaggio.allegati.isEmpty() ? QString()
                                                                 : u"Allegati: %1"_s.arg(messaggio.allegati.size())};
    }
    // Column 1 is "Protocollo", compared as text: an empty one sorts before any number, which puts
    // the unregistered mail on top. The sort is stable, so rows with equal text stay in the order
    // of the folder. Moving the column means changing this index.
    std::ranges::stable_sort(posta.righe, {}, [](const QVariantList &riga) { return riga[1].toString(); });
    return posta;
}

PostaInAttesa LeggiCasellaImap(Database &db, const QString &tipo, Posta::Imap &casella, const QString &cartella,
                               QDate dal)
{
    PostaInAttesa posta{
        {oggetto, protocollo, dataOra, mittente, destinatario, {.chiave = u"chiave"_s, .nascosta = true}}};
    // Prepending reverses the order of elenco, so the newest come first only as long as elenco
    // gives the oldest first. A message without a valid date of its own shows when it was
    // received.
    for (const auto &[uid, ricevuto, messaggio] : casella.elenco(cartella, dal))
        posta.righe.prepend({messaggio.oggetto, numeroDi(db, tipo, messaggio),
                             comeTesto(messaggio.data.isValid() ? messaggio.data : ricevuto),
                             messaggio.mittente.testo(), destinatariDi(messaggio), uid});
    return posta;
}

} // namespace Protocollo
