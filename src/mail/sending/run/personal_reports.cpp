/*
 * Gathers the files that belong to one recipient: letters already made for him and reports
 * generated on the spot. For a message they come back as a list of paths, or as nothing if he is
 * to be skipped. For labels the letters are joined into a PDF to print, and the reports are run
 * one by one. When a report fails, the user decides whether the work goes on.
 */
#include "mail/sending/run/personal_reports.h"

#include "platform/pdf/pdf_stamp.h"
#include "platform/values/files.h"
#include "platform/values/long_work.h"
#include "platform/values/short_list.h"
#include "prints/data/person_report.h"

namespace Spedizione {
namespace {

// For a class other than C and P the report is left out with a warning; in allegatiPer the message
// still goes, with the remaining files.
bool compatibile(Dialogo &dialogo, const Destinatario &destinatario)
{
    if (destinatario.classe == u"C" || destinatario.classe == u"P")
        return true;
    dialogo.mostra(u"Attenzione, l'anagrafica %1 non è compatibile con la generazione allegati selezionata!"_s.arg(
                       destinatario.nome),
                   Icona::Avviso);
    return false;
}

bool genera(const Sessione &sessione, const Destinatario &destinatario, const QString &report, const QString &pdf,
            bool stampaSubito)
{
    if (Stampe::GeneraPdfReport(sessione, destinatario.classe, destinatario.id, report, pdf, stampaSubito,
                                destinatario.parametri))
        return true;
    // proseguiSe doesn't return when the user wants to stop, so false means that this report
    // failed and the work goes on.
    proseguiSe(sessione.dialogo.conferma(
        u"Attenzione, si è verificato un errore durante la generazione dell'allegato per [%1]. Continuo?"_s.arg(
            destinatario.nome),
        {}, Icona::Avviso));
    return false;
}

} // namespace

QString tipoDeiReport(const Coda &coda)
{
    const QStringList classi = coda.totali().perClasse.keys();
    // A list with both classes has two keys and equals neither of these, so it is refused. An
    // empty list passes and gets DUV_P below.
    esigi(classi.isEmpty() || classi == QStringList{u"C"_s} || classi == QStringList{u"P"_s},
          u"La selezione effettuata comprende categorie anagrafiche differenti che non risultano compatibili con la "
          "funzionalità richiesta!"_s);
    return classi.contains(u"C") ? u"DUV_C"_s : u"DUV_P"_s;
}

std::optional<QStringList> allegatiPer(const Sessione &sessione, const Destinatario &destinatario,
                                       const QList<FileAllegato> &allegati, const QString &cartella)
{
    // Checked before a report is run, so that no PDFs are made for a message that can't leave.
    for (const QString &documento : destinatario.documenti) {
        if (!QFileInfo(documento).isFile()) {
            sessione.dialogo.mostra(
                u"Il documento %1 non esiste più: %2 resta nell'elenco."_s.arg(documento, destinatario.nome),
                Icona::Avviso);
            return std::nullopt;
        }
    }
    QStringList file;
    for (qsizetype i = 0; i < allegati.size(); ++i) {
        if (!allegati[i].generato) {
            file << allegati[i].percorso;
        } else if (compatibile(sessione.dialogo, destinatario)) {
            // The index keeps the names apart when two reports start within the same second: the
            // third attachment ends in DUV_2.
            file << QDir(cartella).filePath(
                u"Doc_%1_DUV_%2.pdf"_s.arg(sessione.dialogo.adesso().toString(u"yyyyMMdd_HHmmss"_s)).arg(i));
            if (!genera(sessione, destinatario, allegati[i].percorso, file.last(), false))
                return std::nullopt;
        }
    }
    return file + destinatario.documenti;
}

void apriLettereDelleEtichette(const Coda &coda)
{
    Dialogo &dialogo = coda.sessione().dialogo;
    std::vector<QByteArray> lettere;
    QStringList mancanti;
    for (const Record &riga : coda.righe(u"ds_dest, FilesAuto"_s, diCanale(QChar(Canale::Etichetta)))) {
        for (const QString &documento : riga.testo(1).split(u"\r\n"_s, Qt::SkipEmptyParts)) {
            const QFileInfo file(documento);
            const QString tipo = file.suffix().toLower();
            const QByteArray lettera =
                file.isFile() && tipo == u"pdf" ? Pdf::daStampare(leggiFile(documento)) : QByteArray();
            // An existing p7m or xml is passed over without a word, but a missing one is listed
            // like other lost documents.
            if (!lettera.isEmpty())
                lettere.push_back(lettera);
            else if (!file.isFile() || (tipo != u"p7m" && tipo != u"xml")) // signed copy and stamp of a protocol entry
                mancanti << u"%1 [%2]"_s.arg(file.fileName(), riga.testo(0));
        }
    }
    if (!mancanti.isEmpty())
        dialogo.mostra(u"Questi documenti non sono PDF leggibili o non esistono più, e non vengono stampati:\n"_s
                           + elencoBreve(mancanti),
                       Icona::Avviso);
    const auto apri = [&dialogo](const QByteArray &pdf) {
        const QString file = Cartelle::perDaFuori() + u"Lettere.pdf"_s;
        scriviFile(file, pdf);
        dialogo.mostraDocumento(file);
    };
    // Two by two: behind one file that grows, each page would be read again for all that follow.
    LavoroLungo lavoro(u"Preparazione delle lettere da stampare"_s, int(lettere.size()));
    // Five letters become 3, then 2, then 1, and the order of the rows is kept. A round leaves
    // half the list, rounded up, so the loop ends even when some pairs can't be joined.
    for (int unite = 0; lettere.size() > 1;) {
        std::vector<QByteArray> insieme;
        for (size_t i = 0; i < lettere.size(); i += 2) {
            lavoro.vaiA(unite++);
            insieme.push_back(lettere[i]);
            // With an odd number the last letter has no partner and enters the next round as it
            // is.
            if (i + 1 == lettere.size())
                break;
            try {
                insieme.back() = Pdf::accoda(lettere[i], lettere[i + 1]);
            } catch (const Pdf::NonModificabile &) { // a damaged letter stays by itself
                // The left one is opened at once and the right one takes its place for the next
                // round, so neither is lost.
                apri(std::exchange(insieme.back(), lettere[i + 1]));
            }
        }
        lettere = std::move(insieme);
    }
    if (!lettere.empty())
        apri(lettere.front());
}

void stampaAllegatiDelleEtichette(const Coda &coda, const QList<FileAllegato> &allegati)
{
    const Sessione &sessione = coda.sessione();
    // Empty until the first report that can be run: the question comes once for all of them, and
    // not at all if there is none.
    std::optional<bool> subito;
    for (const Record &riga : coda.righe(u"tClasse, id_dest, ds_dest, Parametri"_s, diCanale(u"P"_s))) {
        const Destinatario destinatario{
            .classe = riga.testo(0), .id = riga.intero(1), .nome = riga.testo(2), .parametri = riga.testo(3)};
        for (const FileAllegato &allegato : allegati) {
            // generato is tested first, so that ordinary files don't bring up the warning about
            // the class.
            if (!allegato.generato || !compatibile(sessione.dialogo, destinatario))
                continue;
            if (!subito)
                subito = sessione.dialogo.conferma(u"Procedo con la stampa immediata di tutti gli allegati?"_s);
            // A failure here costs this one report: unless the user stops, the loop goes on with
            // the next.
            genera(sessione, destinatario, allegato.percorso, {}, *subito);
        }
    }
}

} // namespace Spedizione
