/*
 * Passes finished documents on to registration, printer and mail queue. inoltraDocumenti runs the
 * steps in order; printing and sending can also be called alone. Both take their files from
 * fileDi, where the flag for registered documents chooses between the stored copies and the
 * original file, and both first let completi drop the documents whose files are not there. A
 * failed print does not hold up the sending, while a failed registration ends everything.
 */
#include "letters/engine/outputs.h"

#include "letters/engine/pdf_documents.h"
#include "mail/sender/hand_over.h"
#include "platform/process/program.h"
#include "platform/values/long_work.h"
#include "platform/values/short_list.h"
#include "protocol/automatic/automatic_registration.h"

#include <QProcess>

using namespace Protocollo;

namespace {

const QString segnaposto = u"%%PathName%%"_s;
const QString titoloStampa = u"Stampa Automatica"_s;

QStringList fileDi(const DocumentoDaProtocollare &documento, bool protocollato)
{
    return protocollato ? documento.AllegatiSalvati : QStringList{documento.FileDocumento};
}

// Works on its own copy of the list, so a document left out of printing is still examined anew for
// sending.
DocumentiInUscita completi(Dialogo &dialogo, DocumentiInUscita documenti, bool protocollati, const QString &esclusi)
{
    QStringList nomi;
    std::erase_if(documenti, [&](const DocumentoDaProtocollare &documento) {
        const QStringList file = fileDi(documento, protocollati);
        // The test for an empty list is needed because all_of is true of no files at all: a
        // document without stored copies would pass as complete.
        if (!file.isEmpty() && std::ranges::all_of(file, [](const QString &uno) { return QFile::exists(uno); }))
            return false;
        nomi << u"%1 [%2]"_s.arg(documento.NomeStampa, documento.destinatari.value(0).nome);
        return true;
    });
    if (!nomi.isEmpty())
        dialogo.mostra(u"Attenzione, questi documenti non sono protocollati o non si trovano più, e non vengono "
                       "%1:\n%2"_s.arg(esclusi, elencoBreve(nomi)),
                       Icona::Avviso);
    return documenti;
}

// The path stays one argument, whatever it holds.
void stampaFile(const QString &comando, const QString &percorso)
{
    // The command is split before the path goes in. From "lp -o fit %%PathName%%" and "/tmp/a
    // b.pdf" come the arguments "-o", "fit" and "/tmp/a b.pdf", with the blank kept inside the
    // last.
    QStringList parole = QProcess::splitCommand(comando);
    const auto parola = std::ranges::find_if(parole, [](const QString &una) { return una.contains(segnaposto); });
    if (parola != parole.end())
        parola->replace(parola->indexOf(segnaposto), segnaposto.size(), percorso);
    Programma{parole.front(), parole.mid(1), {}, std::chrono::minutes(10), titoloStampa}.leggi();
}

// The letters of the protocol's parties are not those of the person classes.
QString classeDi(const Corrispondente &parte)
{
    static const QHash<QString, QString> classi{{u"A"_s, u"C"_s}, {u"P"_s, u"P"_s}, {u"C"_s, u"D"_s}, {u"S"_s, u"S"_s}};
    // The same letter can mean different things on the two sides: a party of type C becomes class
    // D, while type A becomes class C. A type not in the table becomes E.
    return classi.value(parte.tipo, u"E"_s);
}

} // namespace

void Stampe::inoltraDocumenti(const Sessione &sessione, DocumentiInUscita documenti, const UsciteDocumenti &uscite,
                              QWidget *padre)
{
    // PreparaInvioDocumenti reads the way of sending from each document, not from uscite, and
    // skips a recipient whose document has none.
    for (DocumentoDaProtocollare &documento : documenti)
        documento.TipoSpedizione = uscite.TipoSpedizione;
    if (uscite.protocollo) {
        const bool registrati = ProtocollazioneAutomatica(sessione, documenti, padre);
        // The originals go whether or not the registration succeeded, and only after it. From here
        // on the flag uscite.protocollo has to be passed along, so that the later steps look for
        // the stored copies.
        PdfInUscita::scarta(documenti);
        if (!registrati)
            return;
    }
    if (!uscite.comandoStampa.isEmpty())
        StampaAutomaticaPdf(sessione, documenti, uscite.protocollo, uscite.comandoStampa);
    if (!uscite.TipoSpedizione.isEmpty())
        PreparaInvioDocumenti(sessione, documenti, uscite.protocollo, padre);
}

void Stampe::StampaAutomaticaPdf(const Sessione &sessione, const DocumentiInUscita &documenti, bool protocollati,
                                 const QString &comando)
{
    // stampaFile relies on this check: a command that holds the placeholder also has at least one
    // word to start as the program.
    if (!comando.contains(segnaposto))
        return sessione.dialogo.mostra(u"Attenzione, il comando di stampa PDF non è stato inserito correttamente!"_s,
                                       Icona::Errore);
    const DocumentiInUscita daStampare = completi(sessione.dialogo, documenti, protocollati, u"stampati"_s);
    try {
        LavoroLungo lavoro(titoloStampa, int(daStampare.size()));
        // Progress counts documents, not files: a registered one may have several stored copies,
        // all printed in the same step.
        for (int stampati = 0; const DocumentoDaProtocollare &documento : daStampare) {
            lavoro.vaiA(stampati++);
            for (const QString &file : fileDi(documento, protocollati))
                stampaFile(comando, file);
        }
    } catch (const Interrotto &) { // registered documents are still to be sent
        sessione.dialogo.mostra(u"Stampa interrotta."_s, Icona::Informazione);
    } catch (const Errore &errore) {
        // An error ends the printing of the remaining documents but is not passed on, so
        // inoltraDocumenti still comes to the sending.
        sessione.dialogo.mostra(QString::fromUtf8(errore.what()), Icona::Avviso, u"Errore"_s);
    }
}

void Stampe::PreparaInvioDocumenti(const Sessione &sessione, const DocumentiInUscita &documenti, bool protocollati,
                                   QWidget *padre)
{
    std::vector<Spedizione::Destinatario> righe;
    for (const DocumentoDaProtocollare &documento : completi(sessione.dialogo, documenti, protocollati, u"inviati"_s)) {
        // One row for each recipient: a document with three of them gives three rows with the same
        // files.
        for (const DestinatarioDocumento &destinatario : documento.destinatari) {
            if (!destinatario.nessuno() && !documento.TipoSpedizione.isEmpty())
                righe.push_back({.classe = classeDi(destinatario.chi),
                                 .id = destinatario.chi.id,
                                 .nome = destinatario.nome,
                                 .canale = documento.TipoSpedizione.front(),
                                 .documenti = fileDi(documento, protocollati),
                                 .automatico = true});
        }
    }
    // Besides telling the user, this return makes sure that righe.front() below has a row to read.
    if (righe.empty())
        return sessione.dialogo.mostra(u"Nessun documento ha un destinatario a cui inoltrarlo."_s, Icona::Avviso);
    Spedizione::Coda(sessione).consegna(righe);
    Spedizione::mostraConsegna(sessione, righe.front().canale, padre);
}
