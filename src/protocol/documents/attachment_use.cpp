/*
 * Copies attachments out of an entry for viewing or export, checks their fingerprints, and turns a
 * mail message into attachments. Most file work runs through passo(), which puts an error to the
 * user and can repeat the step, so each step is written to bear being run again. Results pass
 * between steps in local variables that stay empty when a step is ignored, and the code after them
 * allows for that.
 */
#include "protocol/documents/attachment_use.h"

#include "platform/documents/replace_file.h"
#include "platform/values/files.h"
#include "protocol/service/fingerprint.h"
#include "protocol/service/invoice_view.h"
#include "protocol/service/logs.h"
#include "ui/save_choice.h"

namespace Protocollo {

// Runs the action until it succeeds or the user stops retrying. Ignoring ends the loop normally,
// so the caller goes on as if the step were done; stopping leaves through proseguiSe. A retry runs
// the whole action from its start.
void UsoAllegati::passo(const std::function<void()> &azione) const
{
    for (Risposta risposta = Risposta::Riprova; risposta == Risposta::Riprova;) {
        try {
            return azione();
        } catch (const Rifiuto &) {
            // A refusal goes up unchanged, without the question about retrying.
            throw;
        } catch (const Errore &errore) {
            const auto *database = dynamic_cast<const ErroreDatabase *>(&errore);
            risposta = m_sessione.dialogo.domanda(
                u"Errore:"_s + (database ? QString::number(database->numero()) : QString()) + u'\n'
                    + QString::fromUtf8(errore.what()),
                {}, {Risposta::Interrompi, Risposta::Riprova, Risposta::Ignora}, Icona::Avviso);
        }
        proseguiSe(risposta == Risposta::Riprova || risposta == Risposta::Ignora);
    }
}

void UsoAllegati::registra(const QString &azione, const QString &nome) const
{
    if (informatico(m_sessione))
        RegProtAttivita(m_sessione, m_documento.chiave(), u"Attivato "_s + azione + u" dell'allegato "_s + nome);
}

void UsoAllegati::visualizza(const QString &nome, const std::function<void(const QString &)> &apri,
                             bool conTraccia) const
{
    const QString percorso = m_documento.allegato(nome).FullPathName;
    QString copia;
    passo([&] { copia = AllegatoFatturaPA(m_sessione, percorso); });
    passo([&] {
        // An empty name means that the step above gave no view of its own, so the file itself is
        // copied. The name is set only after the copy succeeds: if apri then fails, a retry opens
        // the existing copy without making it again.
        if (copia.isEmpty()) {
            const QString sua = Cartelle::perDaFuori() + nome;
            sostituisciFile(percorso, sua);
            copia = sua;
        }
        apri(copia);
    });
    // Logged last, so a viewing stopped at an earlier step leaves no entry.
    if (conTraccia)
        passo([&] { registra(u"visualizzazione"_s, nome); });
}

void UsoAllegati::esporta(const QStringList &nomi, const QString &cartella) const
{
    const QDir dove(cartella);
    QStringList copie;
    for (const QString &nome : nomi)
        copie << dove.filePath(nome);
    // Asks about all the targets together, before the first file is written.
    chiediSeSostituire(m_sessione.dialogo, copie);
    for (const QString &nome : nomi) {
        passo([&] { sostituisciFile(m_documento.allegato(nome).FullPathName, dove.filePath(nome)); });
        // Outside passo(), so a failed log entry can't be ignored: the error ends the loop before
        // the next file is copied.
        registra(u"esportazione"_s, nome); // nothing more leaves without a trace
    }
}

void UsoAllegati::esportaTutto(const QString &cartella) const
{
    const Chiave &chiave = m_documento.chiave();
    const QString mese = chiave.mese != 0 ? u"%1-"_s.arg(chiave.mese) : QString();
    // Year 2024, month 3, number 15 give a name ending in -2024-3-15; with month 0 that part drops
    // out and it ends in -2024-15.
    const QString propria =
        QDir(cartella).filePath(u"%1-%2-%3%4"_s.arg(chiave.tipo).arg(chiave.anno).arg(mese).arg(chiave.numero));
    passo([&] { creaCartella(propria); });
    esporta(m_documento.nomi(), propria);
    QStringList messaggi;
    for (const cAllegato &allegato : m_documento.allegati()) {
        if (allegato.Key.trimmed().endsWith(u".eml", Qt::CaseInsensitive))
            messaggi << allegato.FullPathName;
    }
    // Last, so that a message's file gives way to an attachment of the same name.
    if (messaggi.isEmpty()
        || !m_sessione.dialogo.conferma(u"Vuoi estrarre anche gli allegati de documento di tipo EML?"_s))
        return;
    for (const QString &messaggio : messaggi) {
        QList<Posta::Allegato> contenuti;
        // If reading is ignored, the list stays empty and the loop below has nothing to save for
        // this message.
        passo([&] { contenuti = Posta::Messaggio::leggiFile(messaggio).allegati; });
        for (const Posta::Allegato &contenuto : contenuti)
            passo([&] { contenuto.salvaIn(propria); });
    }
}

QString UsoAllegati::controllaImpronta(const QString &nome) const
{
    const QString percorso = m_documento.allegato(nome).FullPathName;
    passo([&] { registra(u"controllo impronta"_s, nome); });
    QString impronta;
    passo([&] {
        impronta = CalcolaImpronta(percorso);
        // Without an archived fingerprint the current one is compared with itself, so no warning
        // appears.
        if (improntaArchiviata(percorso).value_or(impronta) != impronta)
            m_sessione.dialogo.mostra(
                u"Attenzione, l'impronta del file in archivio non corriponde all'impronta attuale!"_s, Icona::Errore);
    });
    return impronta;
}

void importaMessaggio(cDocumento &documento, const Posta::Messaggio &messaggio, const QDateTime &ricevuto)
{
    // The text comes first, under a name made from the time of receipt: 5 March 2024 at 14:07:09
    // gives Email240305140709.txt.
    FileNominati file{{u"Email"_s + ricevuto.toString(u"yyMMddHHmmss") + u".txt"_s,
                       QString(messaggio.testoSemplice() + u'\n').replace(u'\n', u"\r\n"_s).toUtf8()}};
    for (const Posta::Allegato &allegato : messaggio.allegati + messaggio.immagini)
        aggiungiNumerato(file, allegato.nomeFile(), allegato.dati);
    // The parts are collected beforehand and handed over in one call, not added to the entry one
    // by one.
    documento.sostituisciTutti(file);
}

} // namespace Protocollo
